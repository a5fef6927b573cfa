#pragma once

#include "ui/controls/menues/MenuBase.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/dienste/NativesMenue.h"

namespace Tervan::UI::Controls {

/// A menu that opens over the window, at an element or at a point.
/// ContextMenuService::SetContextMenu gives one to an element.
class ContextMenu : public MenuBase, public Dienste::INativesMenue {
    TERVAN_KLASSE(ContextMenu, MenuBase, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Opened)

public:
    /// Needs a PlacementTarget in a window.
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    /// The element to which the menu belongs.
    TERVAN_EIGENSCHAFT(Schwach<UIElement>, PlacementTarget)
    TERVAN_EIGENSCHAFT(PlacementMode, Placement)
    TERVAN_EIGENSCHAFT(double, HorizontalOffset)
    TERVAN_EIGENSCHAFT(double, VerticalOffset)

    Ereignis<ContextMenu&> Opened, Closed;

    void SchliesseAlle(bool) override { SetIsOpen(false); }
    std::vector<Dienste::NativerMenueeintrag> NativeEintraege() override;

protected:
    bool IstOffen() const override { return IsOpen(); }
    ControlTemplate* StandardVorlage() const override;

private:
    class KontextEintrag;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void IsOpenGeaendert(bool alt, bool neu);
    void OrtGeaendert();
    void Zeige();
    void Verberge();
    void GeheHinaus();
    Point Lage(Size ebene, Size& menue) const;
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);

    Schwach<OverlayEintrag> eintrag_; // while open; it holds this menu
};

} // namespace Tervan::UI::Controls
