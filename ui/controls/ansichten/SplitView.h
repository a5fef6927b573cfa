#pragma once

#include "ui/controls/ansichten/Ablauf.h"
#include "ui/core/CancelEventArgs.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// Compact ones leave a narrow strip of the pane.
enum class SplitViewDisplayMode : uint8_t {
    Overlay, // the pane lies over the content
    Inline,  // the content makes room
    CompactOverlay,
    CompactInline,
};
TERVAN_AUFZAEHLUNG(SplitViewDisplayMode, Overlay, Inline, CompactOverlay, CompactInline)

enum class SplitViewPanePlacement : uint8_t { Left, Right };
TERVAN_AUFZAEHLUNG(SplitViewPanePlacement, Left, Right)

/// Content, and a pane at its side that opens and closes.
class SplitView : public Control, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(SplitView, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)
    TERVAN_STANDARDEREIGNIS(PaneOpened)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Pane)
    TERVAN_EIGENSCHAFT(bool, IsPaneOpen)
    TERVAN_EIGENSCHAFT(SplitViewDisplayMode, DisplayMode)
    TERVAN_EIGENSCHAFT(SplitViewPanePlacement, PanePlacement)
    TERVAN_EIGENSCHAFT(double, OpenPaneLength)
    TERVAN_EIGENSCHAFT(double, CompactPaneLength)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, PaneBackground)
    /// Over the content while the pane lies there, too. A press on it closes the pane.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, LightDismissOverlayBrush)

    Ereignis<SplitView&> PaneOpening, PaneOpened, PaneClosed;
    Ereignis<SplitView&, CancelEventArgs&> PaneClosing;

    /// False when a handler keeps it open.
    bool Schliesse();
    bool Takt(int64_t zeit) override;

protected:
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    class Flaeche;
    class Ausschnitt;
    static void RichteKlasseEin();
    Ref<Objekt> NimmInhalt(Objekt* neu) { return PruefeInhalt(neu), neu; }

    bool LiegtDarueber() const;
    double Geschlossen() const;
    double Offen() const { return std::max(OpenPaneLength(), Geschlossen()); }
    double SichtbareBreite() const { return Geschlossen() + (Offen() - Geschlossen()) * oeffnung_; }
    /// What the content gives up.
    double Platz() const;

    void OffenGeaendert(bool alt, bool neu);
    void GibFokusZurueck();
    void VerdeckeInhalt();
    void Bewege(double ziel);
    void Fertig();
    void Stelle();

    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiZurueck(RoutedEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimWischen(Eingabe::GewischtEventArgs& e);

    Schwach<UIElement> fokusVorher_; // that of the window when the pane opened
    double oeffnung_ = 0;            // from 0, closed, to 1
    double von_ = 0, nach_ = 0;
    Ablauf ablauf_;
    bool unterdrueckt_ = false; // a close was cancelled
};

} // namespace Tervan::UI::Controls
