#pragma once

#include "ui/controls/menueband/RibbonGroup.h"

namespace Tervan::UI::Controls {

class Reiterkopf;
class Ribbon;

using RibbonGroupCollection = RibbonCollection<RibbonGroup>;

/// One of the pages of a ribbon.
class RibbonTab : public TervanObject {
    TERVAN_KLASSE(RibbonTab, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Groups)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Header)
    /// Only there while something is selected that its commands are for: its header has a colour.
    TERVAN_EIGENSCHAFT(bool, IsContextual)
    TERVAN_EIGENSCHAFT(bool, IsVisible)
    /// The key that selects it after Alt; otherwise the first letter of its header.
    TERVAN_EIGENSCHAFT(std::u16string, KeyTip)
    RibbonGroupCollection Groups{[](RibbonGroup&) {}, [](RibbonGroup&) {}, [this] { Geaendert(); }};

private:
    friend class Ribbon;
    void Geaendert();

    Schwach<Ribbon> ribbon_;
    Ref<Reiterkopf> kopf_;
};

/// An entry of the menu behind a ribbon's first button.
class RibbonApplicationMenuItem : public Button {
    TERVAN_KLASSE(RibbonApplicationMenuItem, Button, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Header)

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void KopfGeaendert() { SetContent(Header()); }
};
using RibbonApplicationMenuItemCollection = RibbonCollection<RibbonApplicationMenuItem>;

class RibbonApplicationMenu : public TervanObject {
    TERVAN_KLASSE(RibbonApplicationMenu, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Header)
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    RibbonApplicationMenuItemCollection Items{[](RibbonApplicationMenuItem&) {},
                                              [](RibbonApplicationMenuItem&) {}, [] {}};

private:
    friend class Ribbon;
    void Geaendert();
    void OffenGeaendert();

    Schwach<Ribbon> ribbon_;
};

enum class RibbonDarstellung : uint8_t {
    Klassisch,
    Vereinfacht, // all commands in one row
};
TERVAN_AUFZAEHLUNG(RibbonDarstellung, Klassisch, Vereinfacht)

using RibbonTabCollection = RibbonCollection<RibbonTab>;
using RibbonQuickAccessCollection = RibbonCollection<UIElement>;

/// Commands in groups, on several tabs:
///
///     <Ribbon>
///       <RibbonTab Header="Start">
///         <RibbonGroup Header="Ablage">
///           <RibbonButton Label="Einfügen" Icon="📋"/>
///         </RibbonGroup>
///       </RibbonTab>
///     </Ribbon>
///
/// Its groups get narrower until there is room for all of them. Alt shows a key for each tab, and then for
/// each command.
class Ribbon : public Control {
    TERVAN_KLASSE(Ribbon, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Tabs)

public:
    ~Ribbon() override;

    RibbonTabCollection Tabs{[this](RibbonTab& tab) { Nimm(tab); }, [this](RibbonTab& tab) { Lasse(tab); },
                             [this] { Aktualisiere(); }};
    /// Elements beside the tabs, which are always there.
    RibbonQuickAccessCollection QuickAccessItems{
        [](UIElement&) {}, [this](UIElement& teil) { Entlasse(teil); }, [this] { Aktualisiere(); }};
    RibbonApplicationMenu* ApplicationMenu() const { return menue_.get(); }
    void SetApplicationMenu(const Ref<RibbonApplicationMenu>& menue);

    TERVAN_EIGENSCHAFT(int32_t, SelectedIndex)
    /// Null without tabs.
    RibbonTab* SelectedTab() const;
    /// Only the headers are there. A double click on one turns this round, and so does Ctrl+F1.
    TERVAN_EIGENSCHAFT(bool, IsMinimized)
    TERVAN_EIGENSCHAFT(RibbonDarstellung, Darstellung)

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    friend class Reiterkopf;
    friend class RibbonTab;
    friend class RibbonApplicationMenu;
    class KeyTipEbene;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static Ref<UIElement> Vorlage(Ribbon& ribbon, VorlagenKontext& kontext);

    int32_t Begrenze(int32_t index) const;
    int32_t IndexVon(const RibbonTab& tab) const;
    void Nimm(RibbonTab& tab);
    void Lasse(RibbonTab& tab);
    void Entlasse(UIElement& teil);

    void Aktualisiere();
    void Baue();
    void FuelleKopfzeile();
    void FuelleGruppen();
    void MenueGeoeffnet();
    void MenueGeklickt(UIElement&, RoutedEventArgs& e);

    // Keys after Alt
    enum class Stufe : uint8_t { Keine, Reiter, Befehle };
    struct KeyTip {
        std::u16string Text;
        Ref<UIElement> Ziel;
    };
    void VergissKeyTips();
    void ZeigeKeyTips(Stufe stufe);
    void NimmReiter();
    void NimmBefehle();
    void Waehle(const KeyTip& tipp);
    bool WaehleMit(std::u16string_view taste);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);

    Ref<RibbonApplicationMenu> menue_;
    Ref<Button> anwendungsknopf_;
    bool baut_ = false, veraltet_ = false;
    Stufe stufe_ = Stufe::Keine;
    std::vector<KeyTip> keyTips_;
};

/// The header of a tab.
class Reiterkopf : public ToggleButton {
    TERVAN_KLASSE(Reiterkopf, ToggleButton, u"Tervan.UI.Controls")

public:
    explicit Reiterkopf(RibbonTab& tab) : tab_(&tab) {}
    /// The ribbon says which one is on.
    void OnToggle() override;
    TERVAN_EIGENSCHAFT(bool, Kontextuell)

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void DoppeltGetippt(RoutedEventArgs& e);

    const Schwach<RibbonTab> tab_; // holds this
};

} // namespace Tervan::UI::Controls
