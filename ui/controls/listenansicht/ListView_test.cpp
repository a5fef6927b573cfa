#include "ui/controls/listenansicht/ListView.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/controls/listen/Reihenprobe.h"
#include "ui/controls/listenansicht/GridView.h"
#include "ui/controls/listenansicht/ListViewPanel.h"
#include "ui/hosts/Probefenster.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

Ref<Elementwert> Zeichen(size_t anfang, size_t anzahl) {
    return Neu<Elementwert>(
        [=](Objekt* element) { return Verpacke(element->ToString().substr(anfang, anzahl)); });
}

class ListViewTest : public testing::Test {
protected:
    ListViewTest() {
        liste->SetPadding({});
        liste->SetItemContainerStyle(Stil<ListViewItem>(
            {{FrameworkElement::MinHeightProperty, 0.0}, {FrameworkElement::HeightProperty, 20.0}}));
    }
    void Fuelle(std::initializer_list<const char16_t*> namen) {
        for (const char16_t* name : namen)
            liste->Items().Add(name);
        fenster->Bild();
    }
    /// What stands where, as it can be seen: "a1@28 a2@48".
    std::string Lagen() {
        fenster->Bilder();
        std::string text;
        for (int32_t i = 0; i < liste->AnzeigeAnzahl(); i++)
            if (auto* container = liste->ItemContainerGenerator.ContainerFromIndex(i)) {
                const Rect lage = container->Lage();
                text += NachUtf8(WertText(liste->LiesElement(i))) + "@" +
                        (lage.X ? std::to_string(int(lage.X)) + "," : "") + std::to_string(int(lage.Y)) + " ";
            }
        return text;
    }
    std::string Gewaehlt() const { return NachUtf8(WertText(Ref<Objekt>(liste->SelectedItem()))); }

    Ref<ListView> liste = Neu<ListView>();
    Hosts::Probefenster fenster{liste, 400, 200};
};

TEST_F(ListViewTest, Gruppiert) {
    liste->SetGroupBy(Zeichen(0, 1));
    Fuelle({u"a1", u"b1", u"a2", u"c1"});
    EXPECT_EQ(Lagen(), "a1@28 a2@48 b1@96 c1@144 ");
    EXPECT_EQ(liste->Gruppen()[0].Text, u"a (2)");
    liste->SetSelectedItem(Verpacke(u"b1"));
    EXPECT_EQ(liste->SelectedIndex(), 2);
    liste->SchalteGruppe(ListViewGruppe(liste->Gruppen()[1]));
    EXPECT_EQ(Lagen(), "a1@28 a2@48 c1@124 ");
    fenster->Klicke({100, 50}); // a2
    fenster->Taste(Key::Down);
    EXPECT_EQ(Gewaehlt(), "c1");
    // The groups change, the row that is current doesn't.
    liste->Items().Insert(0, u"c0");
    EXPECT_EQ(Lagen(), "c0@28 c1@48 a1@96 a2@116 ");
    fenster->Taste(Key::Up);
    EXPECT_EQ(Gewaehlt(), "c0");
    fenster->Klicke({100, 10}); // the header
    EXPECT_EQ(Lagen(), "a1@56 a2@76 ");
}

/// Whatever comes and goes, the groups are those that a new list would make.
TEST_F(ListViewTest, FolgtJederAenderungInGruppen) {
    std::mt19937 zufall(7);
    liste->SetGroupBy(Zeichen(0, 1));
    auto gezeigt = [](const ListView& l) {
        std::string text;
        for (const ListViewGruppe& gruppe : l.Gruppen())
            text += NachUtf8(gruppe.Text) + "@" + std::to_string(gruppe.Start) + " ";
        for (int32_t i = 0; i < l.AnzeigeAnzahl(); i++)
            text += NachUtf8(WertText(l.LiesElement(i))) + " ";
        return text;
    };
    for (int i = 0; i < 300; i++) {
        const int32_t anzahl = liste->Items().Count(), ort = int32_t(zufall() % (anzahl + 1));
        if (ort < anzahl && zufall() % 5 < 2)
            liste->Items().RemoveAt(ort);
        else
            liste->Items().Insert(ort, Verbinde(std::u16string(1, char16_t(u'a' + zufall() % 4)), i));
        if (i % 50 == 0)
            liste->SetSelectedIndex(liste->AnzeigeAnzahl() / 2);
        auto neue = Neu<ListView>();
        for (int32_t k = 0; k < liste->Items().Count(); k++)
            neue->Items().Add(liste->Items().Item(k));
        neue->SetGroupBy(Zeichen(0, 1));
        ASSERT_EQ(gezeigt(*liste), gezeigt(*neue)) << i;
    }
}

TEST_F(ListViewTest, StelltSymboleNebeneinander) {
    liste->SetItemContainerStyle(nullptr);
    auto symbole = Neu<IconView>();
    liste->SetView(symbole);
    Fuelle({u"a", u"b", u"c", u"d", u"e", u"f"});
    EXPECT_EQ(Lagen(), "a@0 b@96,0 c@192,0 d@288,0 e@96 f@96,96 ");
    liste->SetCanReorderItems(true);
    fenster->Druecke({50, 50}); // a
    fenster->Bewege({60, 50});
    fenster->Bewege({270, 60}); // between c and d
    fenster->Lasse({270, 60});
    EXPECT_EQ(Lagen(), "b@0 c@96,0 a@192,0 d@288,0 e@96 f@96,96 ");
    liste->Items().Move(2, 0);
    liste->SetCanReorderItems(false);
    fenster->Klicke({300, 50});
    fenster->Taste(Key::Right);
    EXPECT_EQ(Gewaehlt(), "e");
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Up);
    EXPECT_EQ(Gewaehlt(), "b");
    EXPECT_THROW(Neu<ListView>()->SetView(symbole), InvalidOperationException);
    liste->SetView(nullptr);
    Neu<ListView>()->SetView(symbole);
}

TEST_F(ListViewTest, HatSpalten) {
    auto spalten = Neu<GridView>();
    for (const size_t i : {0, 1}) {
        auto spalte = Neu<GridViewColumn>();
        spalte->SetHeader(i ? u"Zahl" : u"Name");
        spalte->SetDisplayMemberBinding(Zeichen(i, 1));
        spalten->Columns().Add(spalte);
    }
    liste->SetView(spalten);
    Fuelle({u"a1", u"b2", u"c3"});
    std::u16string geklickt;
    liste->AddHandler(ListView::ColumnHeaderClickEvent,
                      [&](UIElement&, GridViewColumnHeaderClickEventArgs& e) {
                          geklickt += WertText(Ref<Objekt>(e.Spalte.Header()));
                      });
    fenster->Klicke({150, 8});
    EXPECT_EQ(geklickt, u"Zahl");
    fenster->Druecke({98, 8}); // the edge of the first column
    fenster->Bewege({148, 8});
    fenster->Lasse({148, 8});
    EXPECT_EQ(spalten->Spalte(0).Width(), 150);
    EXPECT_EQ(geklickt, u"Zahl");
    liste->SetSelectedIndex(1);
    fenster->Bilder();
    fenster->BehalteBild(u"spalten");
    const std::string vorgelesen = fenster->Vorgelesen();
    EXPECT_EQ(vorgelesen.substr(0, vorgelesen.find("      Text \"b")), R"(Fenster
  Liste
    Spaltenkopf "Name"
    Spaltenkopf "Zahl"
    Listeneintrag "a1" [Auswaehlen]
      Text "a"
      Text "1"
    Listeneintrag "b2" Fokussiert, Ausgewaehlt [Auswaehlen]
)");
    liste->SetView(nullptr);
    EXPECT_EQ(Lagen(), "a1@0 b2@20 c3@40 ");
}

/// Shows the template in a cell.
class Spaltenliste : public ListView {
    TERVAN_KLASSE(Spaltenliste, ListView, u"Test")
public:
    void SetItemTemplate(const Ref<DataTemplate>& vorlage) {
        auto spalte = Neu<GridViewColumn>();
        spalte->SetCellTemplate(vorlage);
        auto spalten = Neu<GridView>();
        spalten->Columns().Add(spalte);
        SetView(spalten);
    }
};

TEST(ListView, WerTipptBehaeltSeineZeile) {
    EXPECT_EQ(TippeWaehrendSichAllesAendert<Spaltenliste>(), u"abcdefgh");
    EXPECT_EQ(TippeWaehrendSichAllesAendert<ListBox>(), u"abcdefgh");
    EXPECT_EQ(TippeWaehrendSichAllesAendert<ListView>(), u"abcdefgh");
}

TEST(ListView, IhreZeilenWachsenMitDerSchrift) {
    auto liste = Neu<ListView>();
    Hosts::Probefenster fenster(liste, 200, 150);
    fenster->Bilder(); // so far, there is nothing to measure
    for (int i = 0; i < 50; i++)
        liste->Items().Add(u"Zeile");
    auto hoehe = [&](int32_t zeile) {
        fenster->Bilder();
        auto* container = liste->ItemContainerGenerator.ContainerFromIndex(zeile);
        return container ? container->Lage().Height : 0;
    };
    const double vorher = hoehe(1);
    EXPECT_GT(vorher, 10);
    TextElement::SetFontSize(*liste, 40);
    EXPECT_GT(hoehe(1), 40);
    fenster->Klicke({50, 50});
    liste->Roller()->ScrolleZu({0, 1e9});
    liste->ClearValue(TextElement::FontSizeProperty);
    EXPECT_EQ(hoehe(49), vorher);
    // The row that was clicked doesn't call the view back.
    const double ort = liste->Roller()->Offset().Y;
    liste->Items().Add(u"neu");
    fenster->Bilder();
    EXPECT_EQ(liste->Roller()->Offset().Y, ort);
}

/// Whoever hears that a row has been arranged may change the items.
TEST(ListView, DarfSichBeimOrdnenAendern) {
    for (const bool leeren : {false, true}) {
        auto liste = Neu<ListView>();
        bool lief = false;
        for (int i = 0; i < 4; i++) {
            auto zeile = Neu<ListViewItem>();
            zeile->Angeordnet += [&] {
                if (std::exchange(lief, true))
                    return;
                if (leeren)
                    liste->Items().Clear();
                else
                    liste->Items().Insert(0, Neu<ListViewItem>());
            };
            liste->Items().Add(zeile);
        }
        Hosts::Probefenster fenster(liste, 300, 300);
        fenster->Bilder();
        EXPECT_EQ(liste->ItemContainerGenerator.ContainerFromIndex(4) != nullptr, !leeren);
    }
}

TEST(ListViewAussehen, InHellUndDunkel) {
    for (const bool dunkel : {false, true}) {
        auto liste = Neu<ListView>();
        liste->SetTheme(&(dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell()));
        liste->SetBackground(Neu<Media::SolidColorBrush>(dunkel ? Media::Color{255, 32, 32, 32}
                                                                : Media::Color{255, 255, 255, 255}));
        auto spalten = Neu<GridView>();
        for (const size_t i : {0, 1}) {
            auto spalte = Neu<GridViewColumn>();
            spalte->SetHeader(i ? u"Zahl" : u"Name");
            spalte->SetDisplayMemberBinding(Zeichen(i, 1));
            spalten->Columns().Add(spalte);
        }
        liste->SetView(spalten);
        liste->SetGroupBy(Zeichen(0, 1));
        for (const char16_t* name : {u"a1", u"b2", u"a3"})
            liste->Items().Add(name);
        liste->SetSelectedIndex(1);
        Hosts::Probefenster fenster(liste, 260, 220);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"listenansicht-dunkel" : u"listenansicht-hell");
        const auto amEnde = [&](int32_t zeile) { // where no text stands
            return fenster->Farbe(
                240, int(fenster->Mitte(*liste->ItemContainerGenerator.ContainerFromIndex(zeile)).Y));
        };
        EXPECT_NE(amEnde(1), amEnde(0));
    }
}

/// At any place of a long list with groups, just the rows in sight exist, each where it belongs.
TEST_F(ListViewTest, ZeigtVonVielenNurDieInSicht) {
    auto quelle = Neu<ObservableCollection>();
    for (int i = 0; i < 5000; i++)
        quelle->Add(i);
    liste->SetGroupBy(
        Neu<Elementwert>([](Objekt* element) { return Verpacke(*Entpacke<int>(element) % 7); }));
    liste->SetItemsSource(quelle);
    fenster->Bild();
    for (const int32_t i : {4999, 0, 2500, 717, 3000}) {
        liste->BringIndexIntoView(i);
        fenster->Bilder();
        auto* zeile = liste->ItemContainerGenerator.ContainerFromIndex(i);
        ASSERT_TRUE(zeile) << i;
        EXPECT_GE(zeile->Lage().Y, 0);
        EXPECT_LE(zeile->Lage().Bottom(), 200);
        int vorhandene = 0;
        liste->FuerContainer([&](UIElement&) { vorhandene++; });
        EXPECT_LE(vorhandene, 16);
    }
}

} // namespace
} // namespace Tervan::UI::Controls
