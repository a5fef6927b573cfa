#include "basis/text/Text.h"
#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/inhalt/Expander.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/controls/leisten/StatusBar.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/suche/SearchBox.h"
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/DomainUpDown.h"
#include "ui/controls/zahlen/NumberBox.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::Dock;

/// A window with something of everything.
struct RundgangTest : testing::Test {
    RundgangTest() {
        auto datei = Neu<MenuItem>();
        datei->SetHeader(u"_Datei");
        auto neu = Neu<MenuItem>();
        neu->SetHeader(u"_Neu");
        datei->Items().Add(neu);
        menue->Items().Add(datei);
        for (const char16_t* name : {u"Öffnen", u"Speichern", u"Starten"}) {
            auto knopf = Neu<Button>();
            knopf->SetContent(name);
            leiste->Items().Add(knopf);
        }
        for (const char16_t* name : {u"Apfel", u"Birne", u"Kirsche"})
            liste->Items().Add(name);
        for (const char16_t* name : {u"Code", u"Vorschau"}) {
            auto tab = Neu<TabItem>();
            tab->SetHeader(name);
            reiter->Items().Add(tab);
        }
        auto inhalt = Neu<Layout::StackPanel>();
        auto mehr = Neu<Expander>();
        mehr->SetHeader(u"Mehr");
        mehr->SetContent(Neu<TextBox>()); // closed: nobody gets there
        auto aus = Neu<Button>();
        aus->SetIsEnabled(false);
        for (const Ref<UIElement>& element : std::initializer_list<Ref<UIElement>>{
                 Neu<TextBox>(), aus, Neu<Slider>(), mehr, Neu<DropDownButton>()})
            inhalt->FuegeHinzu(element);
        static_cast<TabItem&>(*reiter->Items().Item(0)).SetContent(Ref<Objekt>(inhalt));
        teiler->SetPanel1(Ref<Objekt>(liste));
        teiler->SetPanel2(Ref<Objekt>(reiter));
        teiler->SetSplitterDistance(150);
        status->Items().Add(u"Bereit");

        stelle(menue, Dock::Top);
        stelle(leiste, Dock::Top);
        stelle(status, Dock::Bottom);
        wurzel->FuegeHinzu(teiler);
        fenster->Bilder();
    }
    void stelle(const Ref<UIElement>& element, Dock seite) {
        Layout::DockPanel::SetDock(*element, seite);
        wurzel->FuegeHinzu(element);
    }
    /// Who has the focus after each press, until it comes round.
    std::vector<UIElement*> Gehe(Key taste, ModifierKeys tasten = ModifierKeys::None) {
        std::vector<UIElement*> weg;
        for (int i = 0; i < 50; i++) {
            fenster->Taste(taste, tasten);
            fenster->Bilder();
            if (!weg.empty() && fenster.Fokus() == weg.front())
                return weg;
            weg.push_back(fenster.Fokus());
        }
        ADD_FAILURE() << "it never comes round";
        return weg;
    }
    static std::string Namen(const std::vector<UIElement*>& weg) {
        std::string text;
        for (const UIElement* element : weg)
            text += (element ? NachUtf8(element->GetType().Name()) : "-") + " ";
        return text;
    }

    Ref<Menu> menue = Neu<Menu>();
    Ref<ToolBar> leiste = Neu<ToolBar>();
    Ref<ListBox> liste = Neu<ListBox>();
    Ref<TabControl> reiter = Neu<TabControl>();
    Ref<SplitContainer> teiler = Neu<SplitContainer>();
    Ref<StatusBar> status = Neu<StatusBar>();
    Ref<Layout::DockPanel> wurzel = Neu<Layout::DockPanel>();
    Hosts::Probefenster fenster{wurzel, 640, 400};
};

TEST_F(RundgangTest, DieTabtasteKommtUeberallEinmalHin) {
    auto hin = Gehe(Key::Tab);
    EXPECT_EQ(
        Namen(hin),
        "Button Button Button ListBoxItem TabItem TextBox Slider Expander DropDownButton GridSplitter ");
    fenster->BehalteBild(u"Rundgang_hell");
    auto zurueck = Gehe(Key::Tab, ModifierKeys::Shift);
    std::reverse(zurueck.begin(), zurueck.end());
    std::rotate(zurueck.begin(), std::find(zurueck.begin(), zurueck.end(), hin.front()), zurueck.end());
    EXPECT_EQ(Namen(zurueck), Namen(hin));
    EXPECT_EQ(zurueck, hin);
    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    fenster->BehalteBild(u"Rundgang_dunkel");
}

TEST_F(RundgangTest, PfeiletastenGehenInnerhalbWeiter) {
    static_cast<UIElement&>(*leiste->Items().Item(0)).Focus();
    EXPECT_EQ(Gehe(Key::Right).size(), 3u) << "round the tool bar";
    EXPECT_EQ(Gehe(Key::Left).size(), 3u);
}

TEST_F(RundgangTest, EinKlickInsLeereVerlaesstDieMenueleiste) {
    fenster->Taste(Key::Tab);
    const UIElement* vorher = fenster.Fokus();
    fenster->Taste(Key::F10);
    EXPECT_TRUE(Als<MenuItem>(fenster.Fokus()));
    fenster->Klicke(*status);
    EXPECT_EQ(fenster.Fokus(), vorher);
}

TEST_F(RundgangTest, TabGehtImDialogAnJedemFeldVorbei) {
    auto felder = Neu<Layout::StackPanel>();
    auto wahl = Neu<ComboBox>();
    wahl->SetIsEditable(true);
    auto eins = Neu<RadioButton>(), zwei = Neu<RadioButton>();
    zwei->SetIsChecked(true);
    // Some of them hand the focus on to a field inside.
    for (const Ref<UIElement>& feld : std::initializer_list<Ref<UIElement>>{
             Neu<SearchBox>(), wahl, Neu<DomainUpDown>(), Neu<NumberBox>(), eins, zwei})
        felder->FuegeHinzu(feld);
    auto dialog = Neu<ContentDialog>();
    dialog->SetContent(Ref<Objekt>(felder));
    dialog->SetCloseButtonText(u"Gut");
    const auto antwort = dialog->ZeigeAsync(*wurzel);
    fenster->Bilder();
    const auto hin = Gehe(Key::Tab);
    EXPECT_EQ(Namen(hin), "Bearbeitungsfeld TextBox TextBox RadioButton Dialogknopf TextBox ");
    auto zurueck = Gehe(Key::Tab, ModifierKeys::Shift);
    std::reverse(zurueck.begin(), zurueck.end());
    std::rotate(zurueck.begin(), std::find(zurueck.begin(), zurueck.end(), hin.front()), zurueck.end());
    EXPECT_EQ(zurueck, hin);
    EXPECT_TRUE(zwei->Focus());
    fenster->BehalteBild(u"Rundgang_Dialog");
    dialog->Schliesse();
    EXPECT_TRUE(antwort.IstFertig());
}

TEST_F(RundgangTest, NichtsFuehrtAusEinemDialogHinaus) {
    auto dialog = Neu<ContentDialog>();
    dialog->SetTitle(u"Frage");
    dialog->SetCloseButtonText(u"Gut");
    fenster->Taste(Key::LeftAlt);
    EXPECT_TRUE(Als<MenuItem>(fenster.Fokus()));
    fenster->Taste(Key::LeftAlt);
    const auto antwort = dialog->ZeigeAsync(*wurzel);
    fenster->Bilder();
    const UIElement* knopf = fenster.Fokus();
    EXPECT_TRUE(dialog->Enthaelt(knopf));
    fenster->Taste(Key::LeftAlt);
    fenster->Taste(Key::F10);
    fenster->Taste(Key::D, ModifierKeys::Alt);
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    fenster->Taste(Key::Right);
    EXPECT_EQ(fenster.Fokus(), knopf);
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(antwort.IstFertig());
}

} // namespace
} // namespace Tervan::UI::Controls
