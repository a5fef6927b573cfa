#pragma once

#include "ui/controls/menues/MenuBase.h"
#include "ui/core/dienste/NativesMenue.h"

namespace Tervan::UI::Controls {

/// The menu bar of a window. Alt and F10 lead into it and out again, Alt with an
/// access key opens one of its menus.
class Menu : public MenuBase, public Dienste::ISystemmenue {
    TERVAN_KLASSE(Menu, MenuBase, u"Tervan.UI.Controls")

public:
    /// The keys of the window go to the first main menu in it.
    TERVAN_EIGENSCHAFT(bool, IsMainMenu)
    /// Where the system has a menu bar of its own, the main menu stands there and not in the window.
    TERVAN_EIGENSCHAFT(bool, Systemleiste)

    static Menu* Hauptmenue(const Fensterwurzel& fenster);
    static Menu* Systemmenue(const Fensterwurzel& fenster);
    void SetzeImSystem(bool imSystem) override;
    std::vector<Dienste::NativerMenueeintrag> NativeEintraege() override;

    /// The window has lost the keyboard: an Alt key that was pressed in it leads nowhere.
    static void VergissAlt();

protected:
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static void TasteImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e);
    static void TasteUebrig(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e);
    static void TasteLosImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e);
    static void DruckImFenster(Fensterwurzel& fenster, Eingabe::PointerEventArgs& e);
    static void TextImFenster(Fensterwurzel& fenster, Eingabe::TextInputEventArgs& e);
    static bool ZugriffstasteImFenster(const Fensterwurzel& fenster, char16_t zeichen);
    static bool UmschaltenMenuemodus(const Fensterwurzel& fenster);
    static bool VerlasseMenuemodus(const Fensterwurzel& fenster);

    bool imSystem_ = false;
};

} // namespace Tervan::UI::Controls
