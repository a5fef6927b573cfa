#include "basis/text/Text.h"
#include "ui/controls/knoepfe/HyperlinkButton.h"
#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/core/Anwendung.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Hyperlink.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

template <typename T>
Ref<T> Mit(const char16_t* text) {
    auto knopf = Neu<T>();
    knopf->SetContent(text);
    return knopf;
}

TEST(ToggleButton, DerKlickSiehtDenNeuenZustand) {
    auto knopf = Neu<ToggleButton>();
    std::string spur;
    auto merke = [&](const RoutedEvent<RoutedEventArgs>& ereignis, char zeichen) {
        knopf->AddHandler(ereignis, [&spur, zeichen](UIElement&, RoutedEventArgs&) { spur += zeichen; });
    };
    merke(ToggleButton::CheckedEvent, 'A');
    merke(ToggleButton::UncheckedEvent, 'a');
    merke(ToggleButton::IndeterminateEvent, '?');
    merke(ButtonBase::ClickEvent, '.');
    for (int i = 0; i < 3; i++)
        knopf->OnClick();
    knopf->SetIsThreeState(true);
    for (int i = 0; i < 3; i++)
        knopf->OnClick();
    knopf->SetIsThreeState(false);
    knopf->SetIsChecked(std::nullopt); // by code, always
    knopf->OnClick();
    EXPECT_EQ(spur, "A.a.A.?.a.A.?a.");
}

/// Three of the group "g" in two panels, two unnamed neighbours in the second.
class RadioButtonTest : public testing::Test {
protected:
    RadioButtonTest() {
        for (int i = 0; i < 5; i++) {
            knoepfe[i]->SetGroupName(i < 3 ? u"g" : u"");
            (i < 2 ? oben : unten)->FuegeHinzu(knoepfe[i]);
        }
        alles->FuegeHinzu(oben);
        alles->FuegeHinzu(unten);
        fenster->Bild();
    }
    /// For each button "x" when it is checked and "o" when not; a capital letter when Tab stops there.
    std::string Stand() const {
        std::string stand;
        for (const auto& knopf : knoepfe)
            stand += knopf->IsChecked() == true ? (knopf->IsTabStop() ? 'X' : 'x')
                                                : (knopf->IsTabStop() ? 'O' : 'o');
        return stand;
    }

    Ref<RadioButton> knoepfe[5]{Mit<RadioButton>(u"0"), Mit<RadioButton>(u"1"), Mit<RadioButton>(u"2"),
                                Mit<RadioButton>(u"3"), Mit<RadioButton>(u"4")};
    Ref<Layout::StackPanel> oben = Neu<Layout::StackPanel>(), unten = Neu<Layout::StackPanel>(),
                            alles = Neu<Layout::StackPanel>();
    Hosts::Probefenster fenster{alles, 200, 300};
};

TEST_F(RadioButtonTest, JedeGruppeHatEinenGewaehlten) {
    EXPECT_EQ(Stand(), "OOOOO");
    fenster->Klicke(*knoepfe[0]);
    fenster->Klicke(*knoepfe[4]);
    fenster->Klicke(*knoepfe[4]);
    EXPECT_EQ(Stand(), "XoooX");
    fenster->Klicke(*knoepfe[2]);
    EXPECT_EQ(Stand(), "ooXoX");
    unten->Entferne(knoepfe[2].get());
    EXPECT_EQ(Stand(), "OOXoX") << "who leaves takes the choice along";
    knoepfe[3]->SetGroupName(u"g");
    EXPECT_EQ(Stand(), "OOXOX");
    fenster->Klicke(*knoepfe[0]);
    EXPECT_EQ(Stand(), "XoXoX");
    oben->SetVisibility(Visibility::Collapsed);
    EXPECT_EQ(Stand(), "XOXOX") << "Tab still leads to those that can be seen";
    oben->SetVisibility(Visibility::Visible);
    EXPECT_EQ(Stand(), "XoXoX");
    fenster->Klicke(*knoepfe[1]);
    fenster->Klicke(*knoepfe[4]);
    fenster->Bilder();
    oben->Entferne(knoepfe[1].get());
    knoepfe[0]->SetIsChecked(true);
    oben->FuegeHinzu(knoepfe[1]);
    fenster->Bild();
    EXPECT_EQ(Stand(), "XoXoX") << "who comes back, to the same place, finds another one chosen";
}

TEST_F(RadioButtonTest, PfeileTragenDieWahlWeiter) {
    fenster->Klicke(*knoepfe[0]);
    knoepfe[1]->SetIsEnabled(false);
    fenster->Taste(Key::Down);
    EXPECT_EQ(Stand(), "ooXOO");
    EXPECT_EQ(fenster.Fokus(), knoepfe[2].get());
    fenster->Taste(Key::Right);
    EXPECT_EQ(Stand(), "XooOO") << "round about";
    alles->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Left);
    EXPECT_EQ(Stand(), "ooXOO");
}

TEST(ToggleSwitch, GleitetUndWirdVorgelesen) {
    auto schalter = Mit<ToggleSwitch>(u"WLAN");
    schalter->SetOnContent(u"WLAN ist an");
    auto kasten = Mit<CheckBox>(u"Merken");
    kasten->SetIsChecked(std::nullopt);
    auto seite = Neu<Layout::StackPanel>();
    seite->FuegeHinzu(schalter);
    seite->FuegeHinzu(kasten);
    seite->FuegeHinzu(Mit<RadioButton>(u"Eins"));
    const Hosts::Probefenster fenster(seite, 200, 110);
    fenster->Bild();
    auto& knopf = *schalter->GetTemplateChild<Border>(u"PART_Knopf");
    EXPECT_EQ(knopf.Margin().Left, 4);
    fenster->Klicke(*schalter);
    fenster->Bilder();
    EXPECT_EQ(knopf.Margin().Left, 24);
    fenster->BehalteBild(u"Umschalter");
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Umschaltflaeche "WLAN" Fokussiert, Angekreuzt [Umschalten]
    Text "WLAN ist an"
  Kontrollkaestchen "Merken" Unbestimmt [Umschalten]
    Text "Merken"
  Optionsfeld "Eins" [Auswaehlen]
    Text "Eins"
)");
}

TEST(HyperlinkButton, GehtErstDorthinUndKlicktDann) {
    std::string spur;
    const auto vorher = Anwendung::Verweisoeffner;
    Anwendung::Verweisoeffner = [&](std::u16string_view uri) { spur += NachUtf8(uri) + " "; };
    auto knopf = Mit<HyperlinkButton>(u"Hilfe");
    knopf->AddHandler(Hyperlink::RequestNavigateEvent,
                      [&](UIElement&, RequestNavigateEventArgs&) { spur += "fragt "; });
    knopf->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { spur += "klickt "; });
    for (const char16_t* uri : {u"https://example.org/", u"file:///etc/passwd"}) {
        knopf->SetNavigateUri(uri);
        knopf->OnClick();
    }
    Anwendung::Verweisoeffner = vorher;
    EXPECT_EQ(spur, "fragt https://example.org/ klickt fragt klickt ");
    EXPECT_TRUE(knopf->IsVisited());
}

} // namespace
} // namespace Tervan::UI::Controls
