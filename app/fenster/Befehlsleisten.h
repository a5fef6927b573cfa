#pragma once

#include "app/fenster/IStudio.h"
#include "app/kern/BeitragsRegister.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/palette/CommandPalette.h"

namespace Tervan::Studio::App {

/// Where commands are offered: the menu, the tool bar, the palette and the menus of single elements.
class Befehlsleisten final : public Objekt {
public:
    explicit Befehlsleisten(IStudio& studio) : studio_(studio) {}

    const Ref<UI::Controls::Menu> Menue = Neu<UI::Controls::Menu>();
    const Ref<UI::Controls::ToolBar> Leiste = Neu<UI::Controls::ToolBar>();
    const Ref<UI::Controls::CommandPalette> Palette = Neu<UI::Controls::CommandPalette>();

    /// Brings the menu and the tool bar in line with what can be done now.
    void Baue();
    using Befehlslauf = std::function<void(const std::u16string& befehl)>;
    void HaengeKontextmenue(UI::UIElement& element, std::function<std::vector<MenueEintrag>()> eintraege,
                            Befehlslauf lauf);

protected:
    void Aufbau() override;

private:
    /// Once, in a moment: conditions change in swarms.
    void Plane();
    void BaueLeiste();
    void ZeigePalette();
    void GibTastaturZurueck(UI::UIElement&, UI::RoutedEventArgs&);
    Ref<UI::Controls::Button> Leistenknopf(const std::u16string& befehl);
    Ref<UI::Controls::MenuItem> Menuepunkt(const MenueEintrag& eintrag, const Befehlslauf& lauf);
    void FuegeEin(UI::Controls::ItemCollection& menue, const std::vector<MenueEintrag>& eintraege,
                  const Befehlslauf& lauf);

    IStudio& studio_;                          // owns this
    std::vector<MenueEintrag> gezeigteMenues_; // and tools: nothing is built anew that stays as it is
    std::vector<std::pair<std::u16string, bool>> gezeigteWerkzeuge_;
    bool geplant_ = false;
};

} // namespace Tervan::Studio::App
