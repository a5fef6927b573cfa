#pragma once

#include "ui/core/CancelEventArgs.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

enum class TeachingTipPlacementMode : uint8_t { Auto, Top, Bottom, Left, Right, Center };
TERVAN_AUFZAEHLUNG(TeachingTipPlacementMode, Auto, Top, Bottom, Left, Right, Center)

enum class TeachingTipCloseReason : uint8_t {
    CloseButton,
    LightDismiss, // a press elsewhere, Escape or the way back
    Programmatic,
};
TERVAN_AUFZAEHLUNG(TeachingTipCloseReason, CloseButton, LightDismiss, Programmatic)

struct TeachingTipClosingEventArgs : CancelEventArgs {
    explicit TeachingTipClosingEventArgs(TeachingTipCloseReason grund) : Reason(grund) {}
    const TeachingTipCloseReason Reason;
};
struct TeachingTipClosedEventArgs {
    const TeachingTipCloseReason Reason;
};

/// Explains an element on a card beside it; without a Target, in a corner of the window. It takes no room
/// itself.
///
///     tipp->SetTarget(knopf);
///     tipp->SetTitle(u"Neu: Suchen und Ersetzen");
///     tipp->SetIsOpen(true);
class TeachingTip : public ContentControl {
    TERVAN_KLASSE(TeachingTip, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Closed)

public:
    /// Outside of a window it stays closed.
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(std::u16string, Subtitle)
    /// Without a text there is no such button; in place of the second one there is a cross then.
    TERVAN_EIGENSCHAFT(std::u16string, ActionButtonContent)
    TERVAN_EIGENSCHAFT(std::u16string, CloseButtonContent)
    TERVAN_EIGENSCHAFT(Schwach<FrameworkElement>, Target)
    TERVAN_EIGENSCHAFT(TeachingTipPlacementMode, PreferredPlacement)
    /// It closes with a press elsewhere, Escape or the way back.
    TERVAN_EIGENSCHAFT(bool, IsLightDismissEnabled)

    Ereignis<TeachingTip&> ActionButtonClick, CloseButtonClick;
    Ereignis<TeachingTip&, TeachingTipClosingEventArgs&> Closing;
    Ereignis<TeachingTip&, const TeachingTipClosedEventArgs&> Closed;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override { return nullptr; }
    Size MeasureOverride(Size) override { return {}; }
    Size ArrangeOverride(Size endgueltig) override { return endgueltig; }
    bool HitTestCore(Point) override { return false; }
    void OnContentChanged(Objekt*) override {}

private:
    class Karte;
    class Eintrag;
    static void RichteKlasseEin();
    void OffenGeaendert(bool alt, bool neu);
    void TextGeaendert();
    void OrtGeaendert();
    void SchreibeOffen(bool offen);
    void Zeige();
    bool Schliesse(TeachingTipCloseReason grund);
    void Beende(TeachingTipCloseReason grund);
    void ZuGeklickt();
    Point Lage(Size ebene, Size karte) const;

    Ref<Karte> karte_;         // since it was first open
    Schwach<Eintrag> eintrag_; // while open; it holds this tip
    bool schreibtSelbst_ = false;
};

} // namespace Tervan::UI::Controls
