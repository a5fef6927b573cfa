#pragma once

#include "ui/core/CancelEventArgs.h"
#include "ui/core/UIElement.h"

namespace Tervan::UI::Controls {

enum class FlyoutPlacementMode : uint8_t { Auto, Top, Bottom, Left, Right, Full };
TERVAN_AUFZAEHLUNG(FlyoutPlacementMode, Auto, Top, Bottom, Left, Right, Full)

/// Something that opens beside an element for a while: details, a few choices, a
/// menu. It closes with a press elsewhere, with Escape, and with its element's
/// window.
///
///     knopf->SetFlyout(flyout);              // opens with a click
///     FlyoutBase::SetContextFlyout(*liste, flyout); // with the right button
///     flyout->ZeigeAn(*element);
class FlyoutBase : public TervanObject {
    TERVAN_KLASSE(FlyoutBase, TervanObject, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Opened)

public:
    /// Where it opens, as seen from its element. It changes sides when there is no room.
    TERVAN_EIGENSCHAFT(FlyoutPlacementMode, Placement)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsOpen)
    /// Takes the place of an element's context menu.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<FlyoutBase>, ContextFlyout)

    /// Opens beside the element, or with the left top corner at a point of the window. Does nothing for an
    /// element that stands in no window.
    void ZeigeAn(UIElement& ziel, std::optional<Point> punkt = std::nullopt);
    /// `fragen`: handlers of Closing may keep it open.
    void Schliesse(bool fragen = true);

    /// Lets the right button and the menu key open context flyouts. The menus fill it in.
    static inline void (*Kontextdienst)() = nullptr;

    Ereignis<FlyoutBase&> Opening, Opened, Closed;
    Ereignis<FlyoutBase&, CancelEventArgs&> Closing;

protected:
    // What kinds of flyouts decide ------------------------------------------------------------

    /// False when there is nothing to show.
    virtual bool OeffneAn(UIElement& ziel, std::optional<Point> punkt) = 0;
    virtual void SchliesseInhalt() = 0;

    /// For flyouts whose content closes by itself.
    void SelbstGeschlossen();
    /// The element at which it opened last, or null.
    Ref<UIElement> Ziel() const { return ziel_.Hole(); }

private:
    static void RichteKlasseEin();

    Schwach<UIElement> ziel_;
};

} // namespace Tervan::UI::Controls
