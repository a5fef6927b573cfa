#include "ui/controls/listen/ListBox.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/CheckedListBox.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Automation::Peers::UIElementAutomationPeer;
using Eingabe::Key;
using enum Eingabe::ModifierKeys;

/// Refuses one item.
class Waehlerisch : public ObservableCollection {
    TERVAN_KLASSE(Waehlerisch, ObservableCollection, u"Test")
public:
    void Insert(int32_t index, const Objektgabe& wert) override {
        if (WertText(Ref<Objekt>(wert)) == u"Zeile 3")
            throw ArgumentException(u"wert", u"Nicht hier.");
        ObservableCollection::Insert(index, wert);
    }
};

/// A list of 100 rows, each 20 high, of which ten are in sight.
class ListBoxTest : public testing::Test {
protected:
    ListBoxTest() {
        for (int i = 0; i < 100; i++)
            zeilen->Add(u"Zeile " + WertText(i));
        auto stil = Stil<ListBoxItem>(
            {{FrameworkElement::HeightProperty, 20.0}, {FrameworkElement::MinHeightProperty, 0.0}});
        liste->SetPadding({});
        liste->SetItemContainerStyle(stil);
        liste->SetItemsSource(zeilen);
        liste->AddHandler(Selector::SelectionChangedEvent, [&](UIElement&, SelectionChangedEventArgs& e) {
            spur +=
                "+" + std::to_string(e.AddedItems.size()) + "-" + std::to_string(e.RemovedItems.size()) + " ";
            // By then everything says what holds.
            const auto& auswahl = liste->Auswahl.Auswahl();
            EXPECT_TRUE(Gleich(Ref<Objekt>(liste->SelectedItem()), auswahl.empty() ? nullptr : auswahl[0]));
        });
        fenster->Bild();
    }
    void Klicke(int zeile, Eingabe::ModifierKeys tasten = None) {
        fenster->Gehalten = tasten;
        fenster->Klicke({50, 20.0 * zeile + 10});
        fenster->Gehalten = None;
    }
    /// The selected rows, and what was told meanwhile: "2 3 4 (+3-0 )".
    std::string Gewaehlt() {
        std::string text;
        for (const auto& element : liste->Auswahl.Auswahl())
            text += NachUtf8(element->ToString()).substr(6) + " ";
        return text + "(" + std::exchange(spur, "") + ")";
    }
    ListBoxItem& Zeile(int32_t index) {
        return *Als<ListBoxItem>(liste->ItemContainerGenerator.ContainerFromIndex(index));
    }

    Ref<ObservableCollection> zeilen = Neu<ObservableCollection>();
    Ref<ListBox> liste = Neu<ListBox>();
    Hosts::Probefenster fenster{liste, 120, 200};
    std::string spur;
};

/// Of a row that has the focus already, readers say nothing themselves.
TEST_F(ListBoxTest, SagtWasDieTastenWaehlen) {
    auto& baum = fenster.Bindung().Barriere();
    baum.Aktiviere();
    std::u16string gesagt;
    baum.Ereignisse += [&](const Hosts::BarriereStand&, std::span<const Hosts::BarriereEreignis> ereignisse) {
        for (const auto& e : ereignisse)
            if (e.Art == Hosts::BarriereEreignisArt::Meldung)
                gesagt += e.Text;
    };
    liste->Focus();
    fenster->Taste(Key::Home);
    fenster->Bilder();
    EXPECT_EQ(gesagt, u"Zeile 0");
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Down);
    fenster->Bilder();
    EXPECT_EQ(gesagt, u"Zeile 0");
}

TEST_F(ListBoxTest, EinFingerRolltOhneZuWaehlen) {
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    auto wische = [&](double von, double nach) {
        fenster->Druecke({50, von});
        for (int i = 1; i <= 10; i++)
            fenster->Bewege({50, von + (nach - von) * i / 10});
        fenster->Lasse({50, nach});
        fenster->Bilder(100);
        return liste->Roller()->Offset().Y;
    };
    EXPECT_EQ(wische(50, 150), 0); // there is nothing above
    EXPECT_GE(wische(150, 50), 100);
    EXPECT_EQ(Gewaehlt(), "()");
    Klicke(3);
    EXPECT_EQ(liste->Auswahl.Auswahl().size(), 1u);
    const int32_t vorher = liste->SelectedIndex();
    fenster->Druecke({50, 110}); // and stays there
    fenster->Bild(fenster->Zeit() + 300);
    EXPECT_EQ(liste->SelectedIndex(), vorher);
    fenster->Bild(fenster->Zeit() + 200);
    EXPECT_EQ(liste->SelectedIndex(), vorher + 2);
    fenster->Lasse({50, 110});
}

TEST_F(ListBoxTest, EinDruckKommtEinmalAuchWennDerFokuswechselBilderBraucht) {
    int gedrueckt = 0;
    liste->AddHandler(UIElement::GotFocusEvent, [&](UIElement&, RoutedEventArgs&) {
        fenster->Bild(fenster->Zeit() + 500); // as a question does that waits for its answer
    });
    liste->AddHandler(
        UIElement::PointerPressedEvent, [&](UIElement&, Eingabe::PointerEventArgs&) { gedrueckt++; }, true);
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    fenster->Klicke({50, 50});
    EXPECT_EQ(gedrueckt, 1);
}

TEST_F(ListBoxTest, WaehltMitZeigerUndTasten) {
    Klicke(2);
    EXPECT_EQ(Gewaehlt(), "2 (+1-0 )");
    EXPECT_EQ(fenster.Fokus(), &Zeile(2));
    Klicke(2, Control);
    EXPECT_EQ(Gewaehlt(), "(+0-1 )");
    fenster->Taste(Key::Down);
    fenster->Taste(Key::PageDown);
    EXPECT_EQ(Gewaehlt(), "12 (+1-0 +1-1 )"); // ten rows fit, one of them stays
    fenster->Taste(Key::End);
    fenster->Bild();
    EXPECT_EQ(Gewaehlt(), "99 (+1-1 )");
    EXPECT_EQ(fenster.Fokus(), &Zeile(99)); // as soon as there was such a row
    fenster->Taste(Key::Space, Shift);
    fenster->Taste(Key::A, Control);
    EXPECT_EQ(Gewaehlt(), "99 ()");

    liste->SetSelectionMode(SelectionMode::Multiple);
    fenster->Taste(Key::Up);
    EXPECT_EQ(Gewaehlt(), "99 ()");
    fenster->Taste(Key::Space);
    EXPECT_EQ(Gewaehlt(), "99 98 (+1-0 )");
}

TEST_F(ListBoxTest, GetippteBuchstabenFuehrenZurZeile) {
    liste->SetSelectionMode(SelectionMode::Multiple);
    Klicke(2);
    fenster->Tippe(u"zeile");
    fenster->Taste(Key::Space); // belongs to them, too
    fenster->Tippe(u"4");
    zeilen->Insert(0, u"Zeile 42");
    fenster->Bild();
    fenster->Tippe(u"2");
    EXPECT_EQ(liste->FokusIndex(), 43);
    EXPECT_EQ(Gewaehlt(), "2 (+1-0 )");
}

TEST_F(ListBoxTest, WerBeimWaehlenZeilenEntferntBehaeltDenFokus) {
    while (zeilen->Count() > 3)
        zeilen->RemoveAt(3);
    Klicke(2);
    liste->SetSelectedIndex(-1);
    liste->AddHandler(Selector::SelectionChangedEvent, [&](UIElement&, RoutedEventArgs&) {
        if (zeilen->Count() == 3)
            zeilen->RemoveAt(0);
    });
    fenster->Taste(Key::End);
    EXPECT_EQ(Gewaehlt(), "2 (+1-0 +0-1 +1-0 )");
    EXPECT_EQ(fenster.Fokus(), &Zeile(1));
}

TEST_F(ListBoxTest, GetippteBuchstabenMeinenAuchDieErsteZeile) {
    liste->Focus();
    fenster->Tippe(u"zeile");
    EXPECT_EQ(Gewaehlt(), "0 (+1-0 )") << "which had the focus, but nobody had selected it";
}

TEST_F(ListBoxTest, WaehltMehrere) {
    liste->SetSelectionMode(SelectionMode::Extended);
    Klicke(2);
    Klicke(5, Shift);
    EXPECT_EQ(Gewaehlt(), "2 3 4 5 (+1-0 +3-0 )");
    fenster->Klicke(Zeile(3), Eingabe::ZeigerTasten::Rechts); // a menu would be for all of them
    EXPECT_EQ(Gewaehlt(), "2 3 4 5 ()");
    EXPECT_EQ(liste->FokusIndex(), 3);
    Klicke(8, Control | Shift);
    Klicke(4, Control);
    EXPECT_EQ(Gewaehlt(), "2 3 5 6 7 8 (+3-0 +0-1 )");
    fenster->Klicke(Zeile(1), Eingabe::ZeigerTasten::Rechts);
    EXPECT_EQ(Gewaehlt(), "1 (+1-6 )");
    fenster->Taste(Key::A, Control);
    EXPECT_EQ(liste->Auswahl.Auswahl().size(), 100u);
    liste->SetSelectionMode(SelectionMode::Single);
    EXPECT_EQ(Gewaehlt(), "1 (+99-0 +0-99 )");
}

/// Nobody reads a long list just because all of it is selected; but when it changes, it is known what was.
TEST_F(ListBoxTest, MerktSichLangeAuswahlen) {
    auto viele = Neu<ObservableCollection>();
    for (int i = 0; i < 20'000; i++)
        viele->Add(u"Zeile " + WertText(i));
    liste->SetItemsSource(viele);
    liste->SetSelectionMode(SelectionMode::Extended);
    auto waehleAlle = [&] {
        liste->SetSelectedIndex(3);
        fenster->Taste(Key::A, Control);
        fenster->Bild();
        EXPECT_TRUE(Selector::GetIsSelected(Zeile(5)));
        EXPECT_EQ(liste->SelectedIndex(), 3);
        std::exchange(spur, "");
    };
    Klicke(0);
    waehleAlle();
    Klicke(1);
    EXPECT_EQ(Gewaehlt(), "1 (+0-19999 )");
    waehleAlle();
    viele->Insert(0, u"Zeile neu");
    fenster->Bild();
    EXPECT_FALSE(Selector::GetIsSelected(Zeile(0)));
    EXPECT_EQ(liste->Auswahl.Auswahl().size(), 20'000u);
    waehleAlle();
    viele->Clear();
    EXPECT_EQ(Gewaehlt(), "(+0-20001 )");
    liste->SetItemsSource(zeilen);
}

TEST_F(ListBoxTest, DerFokusBleibtBeiSeinerZeile) {
    Klicke(2);
    zeilen->Insert(0, u"Zeile neu");
    fenster->Bild();
    EXPECT_EQ(fenster.Fokus(), &Zeile(3));
    liste->BringIndexIntoView(60);
    fenster->Bild();
    EXPECT_EQ(fenster.Fokus(), liste.get());
    fenster->Taste(Key::Down);
    fenster->Bild();
    EXPECT_EQ(fenster.Fokus(), &Zeile(4));
    EXPECT_EQ(Gewaehlt(), "3 (+1-0 +1-1 )");
    fenster->Taste(Key::End);
    Eingabe::EingabeVerwaltung::Von(*liste)->Fokussiere(nullptr); // before there is such a row
    fenster->Bild();
    EXPECT_EQ(fenster.Fokus(), nullptr);
}

TEST_F(ListBoxTest, EigenschaftenUndModellGehenZusammen) {
    liste->SetSelectedIndex(7);
    EXPECT_TRUE(Selector::GetIsSelected(Zeile(7)));
    EXPECT_EQ(Gewaehlt(), "7 (+1-0 )");
    liste->SetSelectedIndex(500);
    EXPECT_EQ(Gewaehlt(), "(+0-1 )");
    liste->SetSelectedIndex(500);
    EXPECT_EQ(liste->SelectedIndex(), -1);
    EXPECT_THROW(liste->SetSelectedIndex(-2), ArgumentException);
    liste->SetSelectedItem(Verpacke(u"Zeile 9"));
    EXPECT_EQ(liste->SelectedIndex(), 9);
    liste->SetSelectedItem(Verpacke(u"anderswo"));
    EXPECT_FALSE(liste->SelectedItem());
    Selector::SetIsSelected(Zeile(4), true);
    EXPECT_EQ(liste->SelectedIndex(), 4);
    EXPECT_EQ(Gewaehlt(), "4 (+1-0 +0-1 +1-0 )");
    EXPECT_THROW(liste->WaehleNur(*Neu<ListBoxItem>()), InvalidOperationException);
}

TEST_F(ListBoxTest, BleibtBeiSeinenElementen) {
    liste->SetSelectedIndex(3);
    zeilen->Insert(0, u"Zeile neu");
    EXPECT_EQ(liste->SelectedIndex(), 4);
    zeilen->Move(4, 1);
    EXPECT_EQ(liste->SelectedIndex(), 1);
    EXPECT_EQ(Gewaehlt(), "3 (+1-0 )");
    zeilen->RemoveAt(1);
    EXPECT_EQ(Gewaehlt(), "(+0-1 )");

    // After a change that says nothing, those stay selected that are still there: by search or, if there are
    // many, by a set.
    liste->SetSelectionMode(SelectionMode::Extended);
    for (const int ende : {12, 60}) {
        Klicke(9);
        liste->Auswahl.Klicke(ende, Shift);
        auto andere = Neu<ObservableCollection>();
        andere->Add(u"Zeile 10");
        andere->Add(u"Zeile 0");
        andere->Add(u"Zeile 11");
        liste->SetItemsSource(andere);
        EXPECT_EQ(Gewaehlt().substr(0, 6), "10 11 ");
        liste->SetItemsSource(zeilen);
    }
}

TEST_F(ListBoxTest, LaesstSichUmordnen) {
    auto folge = [&] {
        std::string text;
        for (int i = 0; i < 8; i++)
            text += NachUtf8(WertText(zeilen->Item(i))).substr(6) + " ";
        return text;
    };
    liste->SetCanReorderItems(true);
    liste->SetSelectionMode(SelectionMode::Extended);
    Klicke(2);
    Klicke(3, Shift);
    fenster->Druecke({50, 50});
    fenster->Bewege({53, 53}); // not far enough
    fenster->Lasse({53, 53});
    EXPECT_EQ(Gewaehlt(), "2 (+1-0 +1-0 +0-1 )"); // a click after all
    fenster->Druecke({50, 50});
    zeilen->Insert(0, u"Zeile neu");
    fenster->Lasse({50, 50});
    EXPECT_EQ(WertText(Ref<Objekt>(liste->SelectedItem())), u"Zeile 2");
    zeilen->RemoveAt(0);
    Klicke(3, Shift);
    fenster->Druecke({50, 50});
    fenster->Bewege({50, 60});
    fenster->Bewege({50, 122}); // between 5 and 6
    fenster->BehalteBild(u"liste-ziehen");
    fenster->Lasse({50, 122});
    EXPECT_EQ(folge(), "0 1 4 5 2 3 6 7 ");
    EXPECT_EQ(liste->Auswahl.Auswahl().size(), 2u);
}

TEST(Listenziehen, NichtsKommtInSichSelbst) {
    auto gruppen = Neu<ObservableCollection>();
    gruppen->Add(u"Haus");
    gruppen->Add(u"Garten");
    Ref<ListBox> innere;
    auto liste = Neu<ListBox>();
    liste->SetCanReorderItems(true);
    liste->SetItemTemplate(Neu<DataTemplate>([&](Objekt*) {
        auto rahmen = Neu<Border>();
        rahmen->SetPadding({0, 20, 0, 0});
        auto eigene = Neu<ListBox>();
        eigene->SetHeight(60);
        rahmen->SetChild(eigene);
        innere = innere ? innere : eigene;
        return rahmen;
    }));
    liste->SetItemsSource(gruppen);
    Hosts::Probefenster fenster(liste, 200, 300);
    fenster->Bilder();
    const Point ziel = fenster->Mitte(*innere);
    fenster->Druecke({ziel.X, ziel.Y - 40});
    fenster->Bewege({ziel.X, ziel.Y - 10});
    fenster->Bewege(ziel);
    fenster->Lasse(ziel);
    EXPECT_EQ(gruppen->Count(), 2);
    EXPECT_EQ(innere->Items().Count(), 0);
}

TEST(Listenziehen, VerliertNichtsWennDasZielSichWehrt) {
    auto quelle = Neu<ObservableCollection>();
    auto ziel = Neu<Waehlerisch>();
    std::vector<ListenEintraege::Eintrag> eintraege;
    for (int i = 0; i < 5; i++) {
        quelle->Add(u"Zeile " + WertText(i));
        eintraege.push_back({quelle->Item(i), quelle});
    }
    ziel->Add(u"da");
    auto ladung = Neu<ListenEintraege>(*Neu<ListBox>(), eintraege);
    EXPECT_THROW(Listenziehen::Lege(*ziel, 0, *ladung, true), ArgumentException);
    EXPECT_EQ(ziel->Count(), 1);
    ASSERT_EQ(quelle->Count(), 5);
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(quelle->Item(i), eintraege[i].Element);
}

TEST_F(ListBoxTest, WirdVorgelesen) {
    zeilen->Clear();
    zeilen->Add(u"Apfel");
    zeilen->Add(u"Birne");
    Klicke(1);
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Liste
    Listeneintrag "Apfel" [Auswaehlen]
      Text "Apfel"
    Listeneintrag "Birne" Fokussiert, Ausgewaehlt [Auswaehlen]
      Text "Birne"
    Bildlaufleiste = 0 Inaktiv, Schreibgeschuetzt
)");
    auto& peer = UIElementAutomationPeer::CreatePeerForElement(Zeile(0));
    auto* eintrag = dynamic_cast<Automation::Provider::ISelectionItemProvider*>(
        peer.GetPattern(Automation::PatternInterface::SelectionItem));
    ASSERT_TRUE(eintrag);
    EXPECT_EQ(peer.GetSizeOfSet(), 2);
    EXPECT_THROW(eintrag->AddToSelection(), InvalidOperationException);
    eintrag->Select();
    EXPECT_EQ(liste->SelectedIndex(), 0);
    eintrag->RemoveFromSelection();
    EXPECT_EQ(liste->SelectedIndex(), -1);
}

TEST(CheckedListBox, HaktAbUnabhaengigVonDerAuswahl) {
    auto liste = Neu<CheckedListBox>();
    for (const char16_t* name : {u"Brot", u"Milch", u"Salz"})
        liste->Items().Add(name);
    Hosts::Probefenster fenster(liste, 200, 120);
    fenster->Bild();
    auto zustaende = [&] {
        std::string text;
        for (int32_t i = 0; i < liste->Items().Count(); i++)
            text += "-x?"[int(liste->GetItemCheckState(i))];
        return text + (liste->SelectedItem() ? " " + NachUtf8(liste->SelectedItem()->ToString()) : "");
    };
    auto& milch = *liste->ItemContainerGenerator.ContainerFromIndex(1);
    fenster->Klicke(fenster->Mitte(milch));
    EXPECT_EQ(zustaende(), "--- Milch");
    fenster->Klicke(fenster->Mitte(milch));
    EXPECT_EQ(zustaende(), "-x- Milch");
    fenster->Klicke({15, fenster->Mitte(milch).Y + 34});
    EXPECT_EQ(zustaende(), "-xx Salz");
    fenster->Taste(Key::Space);
    EXPECT_EQ(zustaende(), "-x- Salz");
    fenster->Tippe(u"b");
    fenster->Taste(Key::Space); // none has a name with a space
    EXPECT_EQ(zustaende(), "xx- Brot");
    fenster->Taste(Key::Space);
    fenster->Taste(Key::End);
    fenster->Bilder();
    fenster->BehalteBild(u"abgehakt");
    liste->ItemCheck += [](CheckedListBox&, ItemCheckEventArgs& e) { e.NewValue = e.CurrentValue; };
    liste->SetItemCheckState(0, CheckState::Checked);
    EXPECT_EQ(zustaende(), "-x- Salz");
    liste->Items().RemoveAt(1);
    liste->Items().Add(u"Milch");
    EXPECT_EQ(zustaende(), "--- Salz");
    EXPECT_THROW(liste->GetItemCheckState(-1), ArgumentOutOfRangeException);

    auto feld = Neu<Layout::StackPanel>(); // takes keys, as a text field does
    feld->SetFocusable(true);
    liste->Items().Add(feld);
    fenster->Bilder();
    ASSERT_TRUE(feld->Focus());
    int gehakt = 0;
    liste->ItemCheck += [&](CheckedListBox&, ItemCheckEventArgs&) { gehakt++; };
    fenster->Taste(Key::Space);
    EXPECT_EQ(gehakt, 0);
}

/// It has the keyboard, and gets it back from the button.
TEST(ListBox, BleibtWoSieIstWennEinFingerAnderswoRollt) {
    using Eingabe::EingabeArt;
    auto beide = Neu<Layout::StackPanel>();
    auto liste = Neu<ListBox>(), andere = Neu<ListBox>();
    for (const auto& eine : {liste, andere}) {
        eine->SetHeight(100);
        beide->Children.Add(eine);
    }
    for (int i = 0; i < 30; i++) {
        liste->Items().Add(Verpacke(std::u16string(u"Zeile")));
        auto knopf = Neu<Button>();
        knopf->SetContent(u"Mehr");
        knopf->SetWidth(180);
        andere->Items().Add(knopf);
    }
    Hosts::Probefenster fenster(beide, 200, 200);
    fenster->Klicke({50, 20});
    fenster->Rolle({50, 20}, -9);
    fenster->Bilder();
    const auto* rolle = liste->GetTemplateChild<Layout::ScrollViewer>(u"PART_ScrollViewer");
    const double vorher = rolle->Offset().Y;
    EXPECT_GT(vorher, 300);
    auto finger = [&](EingabeArt art, double y, int64_t zeit) {
        const auto taste = Eingabe::ZeigerTasten::Links, keine = Eingabe::ZeigerTasten::Keine;
        fenster->Eingabe(Eingabe::EingabeEreignis::Zeiger(
            art, 5, Eingabe::ZeigerArt::Touch, {50, y}, art == EingabeArt::ZeigerLosgelassen ? keine : taste,
            art == EingabeArt::ZeigerBewegt ? keine : taste, None, zeit));
    };
    finger(EingabeArt::ZeigerGedrueckt, 120, 10'000);
    finger(EingabeArt::ZeigerBewegt, 170, 10'100);
    finger(EingabeArt::ZeigerLosgelassen, 170, 11'000);
    fenster->Bilder();
    EXPECT_EQ(rolle->Offset().Y, vorher);
}

TEST(CheckedListBox, EinWackligerKlickAufDenKastenVerschiebtNichts) {
    auto liste = Neu<CheckedListBox>();
    liste->SetCanReorderItems(true);
    for (const char16_t* name : {u"Brot", u"Milch", u"Salz"})
        liste->Items().Add(name);
    Hosts::Probefenster fenster(liste, 200, 120);
    fenster->Bilder();
    auto ziehe = [&](double x) { // Brot behind Milch
        const double oben = fenster->Mitte(*liste->ItemContainerGenerator.ContainerFromIndex(0)).Y;
        const double unten = fenster->Mitte(*liste->ItemContainerGenerator.ContainerFromIndex(1)).Y + 5;
        fenster->Druecke({x, oben});
        fenster->Bewege({x, oben + 10});
        fenster->Bewege({x, unten});
        fenster->Lasse({x, unten});
        fenster->Bilder();
        return NachUtf8(liste->Items().Item(0)->ToString());
    };
    EXPECT_EQ(ziehe(12), "Brot");
    EXPECT_EQ(liste->GetItemCheckState(0), CheckState::Checked);
    liste->SetSelectedIndex(-1); // so that the press on its text leaves the box alone
    EXPECT_EQ(ziehe(100), "Milch");
    EXPECT_EQ(liste->GetItemCheckState(1), CheckState::Checked);
    liste->SetSelectedIndex(0); // a click would switch its box
    EXPECT_EQ(ziehe(100), "Brot");
    EXPECT_EQ(liste->GetItemCheckState(1), CheckState::Unchecked);
}

/// Whatever happens to a long list while it scrolls, it looks as if all its rows existed.
/// Until the next frame, the rows of items that have gone can still be seen.
TEST(CheckedListBox, EinKlickTrifftWasDortSteht) {
    auto liste = Neu<CheckedListBox>();
    auto daten = Neu<ObservableCollection>();
    for (const char16_t* name : {u"a", u"b", u"c"})
        daten->Add(name);
    liste->SetItemsSource(daten);
    Hosts::Probefenster fenster(liste, 200, 200);
    fenster->Bilder();
    auto druecke = [&](double y) {
        Lebensbereich leben;
        fenster->Eingabe(Eingabe::EingabeEreignis::Zeiger(
            Eingabe::EingabeArt::ZeigerGedrueckt, 1, Eingabe::ZeigerArt::Maus, {12, y},
            Eingabe::ZeigerTasten::Links, Eingabe::ZeigerTasten::Links, Eingabe::ModifierKeys::None,
            fenster->Zeit()));
    };
    const double hoehe = liste->ZeilenHoehe(0);
    daten->RemoveAt(0);
    druecke(hoehe / 2);     // a
    druecke(hoehe * 3 / 2); // b
    EXPECT_EQ(liste->GetItemCheckState(0), CheckState::Checked);
    EXPECT_EQ(liste->GetItemCheckState(1), CheckState::Unchecked);
    daten->Clear();
    druecke(hoehe * 3 / 2);
}

TEST(ListBoxAussehen, GleichtEinemEinfachenPanel) {
    constexpr int Breite = 100, Hoehe = 200; // without the scroll bar
    std::mt19937 zufall(7);
    auto zahl = [&](int grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall); };
    int32_t naechste = 0;
    auto neue = [&] { return Verpacke(u"Zeile " + WertText(naechste++)); };
    auto zeilen = Neu<ObservableCollection>();
    while (zeilen->Count() < 100'000)
        zeilen->Add(neue());

    const auto ganzePixel = Stil<ListBoxItem>({{FrameworkElement::HeightProperty, 34.0}});
    auto liste = Neu<ListBox>();
    liste->SetItemContainerStyle(ganzePixel);
    liste->SetSelectionMode(SelectionMode::Extended);
    liste->SetItemsSource(zeilen);
    Hosts::Probefenster fenster(liste, Breite + 20, Hoehe);
    fenster->Bilder();
    for (int schritt = 0; schritt < 60; schritt++) {
        const int32_t anzahl = zeilen->Count();
        const int32_t nah = std::clamp(liste->FokusIndex() + zahl(12) - 4, 0, anzahl - 1);
        const int32_t ort = zahl(2) ? nah : zahl(anzahl);
        switch (zahl(8)) {
        case 0:
            zeilen->Insert(ort, neue());
            break;
        case 1:
            zeilen->RemoveAt(ort);
            break;
        case 2:
            zeilen->Move(ort, zahl(anzahl));
            break;
        case 3:
            zeilen->Replace(ort, neue());
            break;
        case 4:
            liste->Auswahl.Klicke(ort, zahl(2) ? Control : None);
            liste->BringIndexIntoView(ort);
            break;
        case 5:
            if (zahl(4) == 0)
                liste->Auswahl.AlleAuswaehlen();
            break;
        default:
            fenster->Rolle({50, 50}, zahl(21) - 10);
            fenster->Bewege({-10, -10}); // a row under the pointer would look different
        }
        fenster->Bilder();

        // Only the rows in sight, all of them there, and moved to where they stand.
        auto einfache = Neu<ListBox>();
        einfache->SetItemContainerStyle(ganzePixel);
        einfache->SetSelectionMode(SelectionMode::Multiple);
        einfache->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<Layout::StackPanel>(); }));
        int32_t erste = -1;
        double rest = 0;
        for (int32_t i = 0; i < zeilen->Count(); i++)
            if (auto* zeile = liste->ItemContainerGenerator.ContainerFromIndex(i)) {
                if (erste < 0)
                    erste = i, rest = -zeile->Lage().Y;
                einfache->Items().Add(zeilen->Item(i));
                if (liste->Auswahl.IstGewaehlt(zeilen->Item(i)))
                    einfache->Auswahl.Fuege(zeilen->Item(i));
            } else if (erste >= 0) {
                break;
            }
        Hosts::Probefenster vorbild(einfache, Breite + 20, Hoehe);
        vorbild->Bilder();
        einfache->Roller()->ScrolleZu({0, rest});
        vorbild->Bilder();
        for (int y = 0; y < Hoehe; y++)
            for (int x = 0; x < Breite; x++)
                ASSERT_EQ(fenster->Farbe(x, y), vorbild->Farbe(x, y)) << schritt << ": " << x << ", " << y;
    }
}

TEST(ListBoxAussehen, InHellUndDunkel) {
    for (const bool dunkel : {false, true}) {
        auto liste = Neu<ListBox>();
        liste->SetTheme(&(dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell()));
        for (const char16_t* name : {u"Apfel", u"Birne", u"Kirsche", u"Pflaume", u"Quitte"})
            liste->Items().Add(name);
        liste->SetSelectionMode(SelectionMode::Extended);
        liste->SetBackground(Neu<Media::SolidColorBrush>(dunkel ? Media::Color{255, 32, 32, 32}
                                                                : Media::Color{255, 255, 255, 255}));
        Hosts::Probefenster fenster(liste, 220, 200);
        fenster->Taste(Key::Tab);
        fenster->Taste(Key::Down);
        fenster->Taste(Key::Down, Shift);
        fenster->Bewege({60, 130});
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"liste-dunkel" : u"liste-hell");
    }
}

} // namespace
} // namespace Tervan::UI::Controls
