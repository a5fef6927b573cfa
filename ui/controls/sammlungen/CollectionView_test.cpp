/*
 * Drives a CollectionView in a Probefenster by keys, scrolling and edits of its source, then
 * checks the selection, the events and the text the window reads out. Liste builds the observable
 * sources, nested for groups, and Text makes a selection comparable, so the edits run through the
 * same collections the view is following. One test compares a view that has lived through many
 * changes with a new one over the same groups, and another runs one typing probe over three
 * containers.
 */
#include "ui/controls/sammlungen/CollectionView.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/listen/ItemsRepeater.h"
#include "ui/controls/listen/Reihenprobe.h"
#include "ui/controls/sammlungen/Carousel.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

Ref<ObservableCollection> Liste(std::initializer_list<Objektgabe> elemente) {
    auto liste = Neu<ObservableCollection>();
    for (const Objektgabe& element : elemente)
        liste->Add(element);
    return liste;
}

// The lambda keeps only a view of the text, so the characters must outlive the template, as string
// literals do. The group has to be an ObservableCollection, because the result of the cast is used
// at once.
Ref<DataTemplate> Ueberschrift(std::u16string_view text) {
    return Neu<DataTemplate>([text](Objekt* gruppe) {
        auto block = Neu<TextBlock>();
        block->SetText(Verbinde(text, u" ", Als<ObservableCollection>(gruppe)->Count()));
        return block;
    });
}

// An empty selection becomes "-", so a failed comparison shows it instead of dereferencing null.
std::string Text(const Ref<Objekt>& wert) { return wert ? NachUtf8(wert->ToString()) : "-"; }

TEST(CollectionView, GruppenHabenKoepfeUeberDieTastenHinweggehen) {
    auto ansicht = Neu<CollectionView>();
    // Kept in a variable because the second half of the test edits this group while the view shows
    // it.
    auto obst = Liste({u"Apfel", u"Birne"});
    auto gruppen = Liste({obst.get(), Liste({u"Lauch"}).get()});
    ansicht->SetIsGrouped(true);
    ansicht->SetGroupHeaderTemplate(Ueberschrift(u"Gruppe mit"));
    ansicht->SetItemsSource(gruppen);
    ansicht->SetSelectionMode(ItemsSelectionMode::Single);
    ansicht->SetHeader(u"Markt");
    Hosts::Probefenster fenster(ansicht, 260, 260);
    fenster->Taste(Key::Tab);
    std::string weg;
    for (const Key taste :
         {Key::Down, Key::Down, Key::Down, Key::Down, Key::Up, Key::Home, Key::Up, Key::End}) {
        fenster->Taste(taste);
        weg += Text(ansicht->SelectedItem()) + " ";
    }
    // Eight keys, eight entries. The third Down goes from Birne to Lauch over the head between
    // them, the fourth stays on the last row, and Up after Home stays on Apfel instead of reaching
    // the first head.
    EXPECT_EQ(weg, "Apfel Birne Lauch Lauch Birne Apfel Apfel Lauch ");
    // Heads are read as plain text without the action to select, rows as list entries with it. The
    // counts 2 and 1 come from the template, which is given the group itself.
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Liste Fokussiert
    Text "Markt"
    Text "Gruppe mit 2"
      Text "Gruppe mit 2"
    Listeneintrag "Apfel" [Auswaehlen]
      Text "Apfel"
    Listeneintrag "Birne" [Auswaehlen]
      Text "Birne"
    Text "Gruppe mit 1"
      Text "Gruppe mit 1"
    Listeneintrag "Lauch" Ausgewaehlt [Auswaehlen]
      Text "Lauch"
)");
    fenster->BehalteBild(u"CollectionView_gruppen");

    // The selection has to follow the element, not its index: Ananas pushes Birne from 1 to 2, and
    // the two moves carry its whole group away and back. Only when Birne itself is removed, at
    // index 2, does the selection end.
    ansicht->SetSelectedItem(obst->Item(1));
    obst->Insert(0, u"Ananas");
    EXPECT_EQ(Text(ansicht->SelectedItem()), "Birne");
    gruppen->Move(0, 1);
    gruppen->Move(1, 0);
    EXPECT_EQ(Text(ansicht->SelectedItem()), "Birne");
    obst->RemoveAt(2);
    EXPECT_FALSE(ansicht->SelectedItem());
}

TEST(CollectionView, TastenGehenVomGewaehltenWeiterWoImmerEsSteht) {
    auto obst = Liste({u"Apfel", u"Birne"}), gemuese = Liste({u"Lauch", u"Kohl", u"Rettich"});
    auto gruppen = Liste({obst.get(), gemuese.get()});
    auto ansicht = Neu<CollectionView>();
    ansicht->SetIsGrouped(true);
    ansicht->SetItemsSource(gruppen);
    ansicht->SetSelectionMode(ItemsSelectionMode::Single);
    Hosts::Probefenster fenster(ansicht, 260, 260);
    ansicht->Focus();
    // Selects Kohl, makes the change and presses Up, so the result is the row before Kohl as the
    // view sees it after the change.
    auto danach = [&](const std::function<void()>& aenderung) {
        ansicht->SetSelectedItem(gemuese->Item(1));
        aenderung();
        fenster->Taste(Key::Up);
        return Text(ansicht->SelectedItem());
    };
    // With the heads counted, Kohl stands in row 5 before the change and in row 3 once obst is
    // empty. A step up from a stale row 5 would end on Rettich in row 4 instead of Lauch.
    EXPECT_EQ(danach([&] { obst->Clear(); }), "Lauch");
    // Here obst is already empty, and the group of the selected row itself changes its place, from
    // behind the other to the front.
    EXPECT_EQ(danach([&] { gruppen->Move(1, 0); }), "Lauch");
}

TEST(CollectionView, FragtAmEndeNachMehrUndZeigtWennNichtsDaIst) {
    auto ansicht = Neu<CollectionView>();
    auto quelle = Neu<ObservableCollection>();
    ansicht->SetEmptyView(u"Nichts da");
    ansicht->SetItemsSource(quelle);
    ansicht->SetRemainingItemsThreshold(2);
    int fragen = 0;
    // The handler adds to the source while the view is still asking, which the view has to bear.
    // The third question adds nothing, so the test can tell a question from its answer.
    ansicht->RemainingItemsThresholdReached += [&](CollectionView&) {
        if (++fragen < 3)
            for (int i = 0; i < 20; i++)
                quelle->Add(Verbinde(u"Zeile ", quelle->Count()));
    };
    Hosts::Probefenster fenster(ansicht, 200, 200);
    // An empty source shows the replacement text and asks for nothing; a question would already
    // have filled it.
    EXPECT_NE(fenster->Vorgelesen().find("Nichts da"), std::string::npos);
    quelle->Add(u"Zeile 0");
    fenster->Bilder();
    // One row added by hand and twenty by the first question. The new rows must not lead to a
    // second question before anybody scrolls.
    EXPECT_EQ(quelle->Count(), 21);
    EXPECT_EQ(fragen, 1);
    EXPECT_EQ(fenster->Vorgelesen().find("Nichts da"), std::string::npos);
    EXPECT_NE(fenster->Vorgelesen().find("Zeile 3"), std::string::npos);
    fenster->Rolle({100, 100}, -100);
    fenster->Bilder();
    EXPECT_EQ(fragen, 2);
    EXPECT_EQ(quelle->Count(), 41);
    // With 41 entries in both sources, a view that remembered only the count it last asked at
    // would stay silent here. The third question shows that a new source starts afresh.
    auto andere = Neu<ObservableCollection>(); // of just that length
    for (int i = 0; i < 41; i++)
        andere->Add(i);
    ansicht->SetItemsSource(andere);
    fenster->Rolle({100, 100}, -100);
    fenster->Bilder();
    EXPECT_EQ(fragen, 3);
}

TEST(CollectionView, WerTipptBehaeltSeineZeile) {
    // The same probe runs over each container and expects the same eight letters, so none may lose
    // typed text while its entries change.
    EXPECT_EQ(TippeWaehrendSichAllesAendert<ItemsRepeater>(), u"abcdefgh");
    EXPECT_EQ(TippeWaehrendSichAllesAendert<CollectionView>(), u"abcdefgh");
    EXPECT_EQ(TippeWaehrendSichAllesAendert<Carousel>(), u"abcdefgh");
}

/// Whatever becomes of the groups, the view reads as a new one would.
TEST(CollectionView, FolgtJederAenderungInGruppen) {
    // The fixed seed gives the same sequence of changes in each run, so a failing step can be
    // repeated.
    std::mt19937 zufall(3);
    auto zahl = [&](int grenze) { return int32_t(zufall() % unsigned(grenze)); };
    auto gruppen = Liste({});
    auto neue = [&](const Ref<IEnumerable>& quelle) {
        auto ansicht = Neu<CollectionView>();
        ansicht->SetIsGrouped(true);
        ansicht->SetGroupFooterTemplate(Neu<DataTemplate>([](Objekt*) { return Neu<Layout::Panel>(); }));
        ansicht->SetItemsSource(quelle);
        return ansicht;
    };
    auto ansicht = neue(gruppen);
    Hosts::Probefenster fenster(ansicht, 200, 400);
    int nummer = 0;
    auto aendere = [&](ObservableCollection& liste, const std::function<Ref<Objekt>()>& neu) {
        const int32_t anzahl = liste.Count();
        // An empty list has to be caught first, since the other branches would call zahl(0) and
        // divide by zero. Otherwise an insertion comes in 2 of 5 cases, and a move, a replacement
        // and a removal in 1 of 5 each, so the lists tend to grow.
        if (anzahl == 0 || zahl(5) < 2)
            liste.Insert(zahl(anzahl + 1), neu());
        else if (zahl(3) == 0)
            liste.Move(zahl(anzahl), zahl(anzahl));
        else if (zahl(2) == 0)
            liste.Replace(zahl(anzahl), neu());
        else
            liste.RemoveAt(zahl(anzahl));
    };
    for (int schritt = 0; schritt < 200; schritt++) {
        // About one step in four changes the row of groups, the others the items of one group, so
        // both kinds of notice mix.
        if (gruppen->Count() == 0 || zahl(4) == 0)
            aendere(*gruppen, [&] { return Liste({u"erstes", u"zweites"}); });
        else
            aendere(*Als<ObservableCollection>(gruppen->Item(zahl(gruppen->Count()))),
                    [&] { return Verpacke(Verbinde(u"Zeile ", nummer++)); });
        // Building a second window is costly, so only steps 0, 10, 20 and so on are compared,
        // twenty in all. A mistake made in between still shows if it lasts until the next
        // comparison.
        if (schritt % 10)
            continue;
        // The same size as the long-lived window, since both have to show the same stretch of rows
        // for their texts to agree.
        Hosts::Probefenster frisches(neue(gruppen), 200, 400);
        ASSERT_EQ(fenster->Vorgelesen(), frisches->Vorgelesen()) << schritt;
    }
}

TEST(CollectionView, WaehltMehrereAuchMitDerTastatur) {
    auto ansicht = Neu<CollectionView>();
    ansicht->SetItemsSource(Liste({u"a", u"b", u"c"}));
    ansicht->SetSelectionMode(ItemsSelectionMode::Multiple);
    auto layout = Neu<LinearItemsLayout>();
    layout->SetSenkrecht(false);
    layout->SetAbstand(8);
    ansicht->SetItemsLayout(layout);
    size_t gewaehlt = 0;
    ansicht->AddHandler(CollectionView::SelectionChangedEvent, [&](UIElement&, SelectionChangedEventArgs& e) {
        // The sum is unsigned: a removal wraps around in the difference, and adding it brings the
        // total back, as 2 + (0 - 2) gives 0.
        gewaehlt += e.AddedItems.size() - e.RemovedItems.size();
    });
    ansicht->SetTheme(&Themes::Fluent::Dunkel());
    Hosts::Probefenster fenster(ansicht, 200, 60);
    fenster->Taste(Key::Tab);
    for (const Key taste : {Key::Right, Key::Space, Key::Right, Key::Right, Key::Space})
        fenster->Taste(taste);
    // The first Right leads to a and Space selects it; two more lead to c, which is selected too.
    // Walking over b leaves it unselected, and SelectedItem stays the first of the two.
    EXPECT_EQ(gewaehlt, 2u);
    EXPECT_EQ(Text(ansicht->SelectedItem()), "a");
    fenster->Bilder();
    fenster->BehalteBild(u"CollectionView_mehrere_dunkel");
    ansicht->SetSelectionMode(ItemsSelectionMode::None);
    // Giving up selection has to report both rows as removed, else the sum would stay at 2.
    EXPECT_EQ(gewaehlt, 0u);
}

} // namespace
} // namespace Tervan::UI::Controls
