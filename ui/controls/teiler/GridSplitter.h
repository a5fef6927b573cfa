#pragma once

#include "ui/controls/rollen/Thumb.h"
#include "ui/core/OverlayEintrag.h"
#include "ui/layout/Grid.h"

namespace Tervan::UI::Controls {

enum class GridResizeDirection : uint8_t { Auto, Columns, Rows };
TERVAN_AUFZAEHLUNG(GridResizeDirection, Auto, Columns, Rows)

enum class GridResizeBehavior : uint8_t {
    BasedOnAlignment,
    CurrentAndNext,
    PreviousAndCurrent,
    PreviousAndNext,
};
TERVAN_AUFZAEHLUNG(GridResizeBehavior, BasedOnAlignment, CurrentAndNext, PreviousAndCurrent, PreviousAndNext)

/// Stands in a cell of a grid and moves the border between two of its columns or
/// rows, by dragging or with the arrow keys.
class GridSplitter : public Thumb {
    TERVAN_KLASSE(GridSplitter, Thumb, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Width=\"5\" HorizontalAlignment=\"Stretch\"")

public:
    /// Auto goes by the alignment and the shape of the splitter.
    TERVAN_EIGENSCHAFT(GridResizeDirection, ResizeDirection)
    TERVAN_EIGENSCHAFT(GridResizeBehavior, ResizeBehavior)
    /// A bar follows the pointer; the tracks change when it is let go.
    TERVAN_EIGENSCHAFT(bool, ShowsPreview)
    /// For that bar, a Control.
    TERVAN_EIGENSCHAFT(Ref<UI::Style>, PreviewStyle)
    TERVAN_EIGENSCHAFT(double, DragIncrement)
    TERVAN_EIGENSCHAFT(double, KeyboardIncrement)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IstSpaltenTeiler)

    /// The size of the track before the border, and between what and what it can be.
    struct Bereich {
        double Jetzt = 0, Minimum = 0, Maximum = 0;
        TERVAN_VERBUND(Bereich, Jetzt, Minimum, Maximum)
    };
    /// Nothing when there are no tracks that the splitter could move.
    std::optional<Bereich> LiesBereich() const;
    /// As far as the limits allow; not during a drag.
    void SetzeBereich(double groesse);
    /// Brings the splitter to a point of the window.
    void VerschiebeNach(Point ort);

    // For the control whose part the splitter is.

    /// Gets the new size of the first track; false leaves everything as it is.
    std::function<bool(double)> VorBewegung;
    std::function<void()> NachBewegung;

    /// How wide the strip is that can be grabbed; themes set it.
    static constexpr RessourcenSchluessel<double> Trefferbreite{u"Theme.TeilerTreffer"};
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Vorschaufarbe{u"Theme.TeilerVorschau"};

protected:
    void Aufbau() override;
    bool HitTestCore(Point lokal) override;
    Eingabe::Cursor* StandardCursor() const override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    class Vorschauleiste;

    /// Two neighbouring tracks as they are now, and how far the border between them can go.
    struct Plan {
        Ref<Layout::Grid> Raster;
        bool Spalten;
        size_t Index; // of the first
        Ref<Layout::DefinitionBase> Erste, Zweite;
        Layout::GridLength LaengeErste, LaengeZweite;
        double GroesseErste, GroesseZweite;
        double Gewicht; // of both, as shares
        double Unten, Oben;

        bool Gilt() const;
        double Begrenzt(double versatz) const;
        double Entlang(Point weg) const;
        void Verschiebe(double versatz) const;
        void StelleWiederHer() const;
    };
    std::optional<Plan> Plane() const;
    bool TeiltSpalten(Size groesse) const;
    GridResizeBehavior Verhalten(bool spalten) const;
    void RichtungGeaendert();
    bool Bewege(const Plan& plan, double versatz);
    void BewegeUm(double versatz);

    void ZugBegonnen(ZiehArgs& e);
    void Gezogen(ZiehArgs& e);
    void ZugBeendet(ZiehArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void ZeigeVorschau();
    void StelleVorschau();
    void SchliesseVorschau();

    std::optional<Plan> zug_; // while dragging
    double versatz_ = 0;      // how far the border is from where the drag began
    bool geaendert_ = false;
    Ref<OverlayEintrag> vorschau_;
};

} // namespace Tervan::UI::Controls
