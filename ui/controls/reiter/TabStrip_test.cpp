#include "ui/controls/reiter/TabStrip.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/reiter/SelectorBar.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/vorlagen/Symbole.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ZeigerTasten;

Ref<TabStrip> Streifen(int anzahl) {
    auto streifen = Neu<TabStrip>();
    for (int i = 0; i < anzahl; i++) {
        auto tab = Neu<TabStripItem>();
        tab->SetContent(Verbinde(u"Reiter ", i));
        streifen->Items().Add(tab);
    }
    return streifen;
}

TEST(TabStrip, WaehltMitTastenUndKlicksUndFragtVorDemSchliessen) {
    auto streifen = Streifen(4);
    auto tab = [&](int i) { return static_cast<TabStripItem*>(streifen->Items().Item(i).get()); };
    Hosts::Probefenster fenster(streifen, 600, 40);
    EXPECT_EQ(streifen->SelectedIndex(), 0);
    tab(2)->SetIsEnabled(false);
    fenster->Klicke(*tab(1));
    fenster->Taste(Key::Right);
    EXPECT_EQ(streifen->SelectedIndex(), 3);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Right);
    EXPECT_EQ(streifen->SelectedIndex(), 0);
    EXPECT_EQ(fenster.Fokus(), tab(0));
    EXPECT_TRUE(tab(0)->IsTabStop() && !tab(3)->IsTabStop());
    tab(0)->SetIsEnabled(false);
    EXPECT_TRUE(tab(1)->IsTabStop() && !tab(0)->IsTabStop());
    tab(0)->SetIsEnabled(true);

    std::vector<std::u16string> gefragt;
    streifen->TabCloseRequested += [&](TabStrip& s, const TabCloseRequestedEventArgs& e) {
        gefragt.push_back(e.Tab->Content()->ToString());
        s.Items().Remove(e.Item);
    };
    tab(0)->SetIsClosable(true);
    fenster->Bilder();
    fenster->Klicke(*tab(0)->GetTemplateChild<UIElement>(u"PART_Schliessen"));
    fenster->Klicke(*tab(2), ZeigerTasten::Mitte);
    EXPECT_EQ(gefragt, (std::vector<std::u16string>{u"Reiter 0", u"Reiter 3"}));
    EXPECT_EQ(streifen->SelectedIndex(), 0);
}

TEST(TabStrip, DerStrichGleitetUndFesteReiterTeilenDieBreite) {
    auto streifen = Streifen(4);
    streifen->SetModus(TabStripModus::Fest);
    streifen->SetPadding({});
    streifen->SetUnterstrich(Neu<Media::SolidColorBrush>(Media::Color{255, 255, 0, 0}));
    Hosts::Probefenster fenster(streifen, 600, 40);
    fenster->Bilder();
    const int unten = int(streifen->Lage().Height) - 2;
    /// Where the stroke begins and ends.
    auto strich = [&] {
        std::pair von{-1, -1};
        for (int x = 0; x < 600; x++)
            if (fenster->Farbe(x, unten) == Media::Color{255, 255, 0, 0})
                von = {von.first < 0 ? x : von.first, x + 1};
        return von;
    };
    EXPECT_EQ(strich(), std::pair(0, 150));
    streifen->SetSelectedIndex(2);
    const int64_t beginn = fenster->Zeit() + 100;
    fenster->Bild(beginn);
    fenster->Bild(beginn + 100);
    EXPECT_EQ(strich().first, 263); // 7/8 of the way, on a whole pixel
    fenster->Bild(beginn + 200);
    EXPECT_EQ(strich(), std::pair(300, 450));
}

TEST(SelectorBar, EinEintragIstGewaehltUndAlleSindErreichbar) {
    auto leiste = Neu<SelectorBar>();
    std::vector<Ref<SelectorBarItem>> eintraege;
    int gewechselt = 0;
    leiste->SelectionChanged += [&](SelectorBar&) { gewechselt++; };
    for (const char16_t* text : {u"Zuletzt", u"Geteilt", u"Favoriten"}) {
        eintraege.push_back(Neu<SelectorBarItem>());
        eintraege.back()->SetText(text);
        eintraege.back()->SetIsSelected(eintraege.size() == 2);
        leiste->Items.Add(eintraege.back());
    }
    eintraege[2]->SetIcon(Symbole::Stern());
    EXPECT_EQ(leiste->SelectedItem(), eintraege[1].get());
    EXPECT_EQ(gewechselt, 1);
    Hosts::Probefenster fenster(leiste, 400, 50);
    fenster->Klicke(*eintraege[0]);
    fenster->Klicke(*eintraege[0]);
    EXPECT_EQ(gewechselt, 2);
    EXPECT_FALSE(eintraege[1]->IsSelected());
    fenster->Taste(Key::Left);
    fenster->Taste(Key::End);
    EXPECT_EQ(leiste->SelectedItem(), eintraege[2].get());
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Registerliste
    Registerkarte "Zuletzt" [Auswaehlen]
      Text "Zuletzt"
    Registerkarte "Geteilt" [Auswaehlen]
      Text "Geteilt"
    Registerkarte "Favoriten" Fokussiert, Ausgewaehlt [Auswaehlen]
      Text "Favoriten"
)");
    fenster->Bilder();
    fenster->BehalteBild(u"SelectorBar");
    leiste->Items.Remove(eintraege[2].get());
    EXPECT_FALSE(leiste->SelectedItem());
    EXPECT_THROW(leiste->SetSelectedItem(eintraege[2]), ArgumentException);

    auto andere = Neu<SelectorBar>();
    andere->Items.Add(eintraege[0]);
    EXPECT_FALSE(leiste->Enthaelt(eintraege[0].get()));
}

TEST(SelectorBar, UeberspringtWasSichNichtWaehlenLaesst) {
    auto leiste = Neu<SelectorBar>();
    for (int i = 0; i < 5; i++)
        leiste->Items.Add(Neu<SelectorBarItem>());
    leiste->Items[0].SetIsEnabled(false);
    leiste->Items[2].SetVisibility(Visibility::Collapsed);
    leiste->Items[4].SetIsEnabled(false);
    Hosts::Probefenster fenster(leiste, 400, 50);
    fenster->Bilder();
    fenster->Taste(Key::Tab);
    EXPECT_EQ(fenster.Fokus(), &leiste->Items[1]);
    for (const auto& [taste, ziel] : {std::pair(Key::Right, 3),
                                      {Key::Right, 3},
                                      {Key::Left, 1},
                                      {Key::Left, 1},
                                      {Key::End, 3},
                                      {Key::Home, 1}}) {
        fenster->Taste(taste);
        EXPECT_EQ(leiste->SelectedItem(), &leiste->Items[ziel]);
        EXPECT_EQ(fenster.Fokus(), &leiste->Items[ziel]);
    }
    auto neuer = Neu<SelectorBarItem>();
    neuer->SetIsSelected(true);
    leiste->Items.Add(neuer);
    EXPECT_EQ(leiste->SelectedItem(), neuer);
    EXPECT_FALSE(leiste->Items[1].IsSelected());
}

} // namespace
} // namespace Tervan::UI::Controls
