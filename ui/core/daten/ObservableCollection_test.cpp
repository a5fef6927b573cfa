/*
 * Writes each event as text into one trace, so that order, items and indexes are compared at once.
 * One test walks through the kinds of change and the refused writes, the other lets a handler
 * change the list during the event.
 */
#include "ui/core/daten/ObservableCollection.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>
#include <thread>

namespace Tervan::UI {
namespace {

using Args = NotifyCollectionChangedEventArgs;

std::u16string Text(const Args& e) {
    std::u16string text = WertText(e.Action);
    for (const auto& alt : e.OldItems)
        text += Verbinde(u" -", alt, e.OldStartingIndex);
    for (const auto& neu : e.NewItems)
        text += Verbinde(u" +", neu, e.NewStartingIndex);
    return text + u"; ";
}

TEST(ObservableCollection, ErzaehltJedeAenderung) {
    auto liste = Neu<ObservableCollection>();
    std::u16string spur;
    liste->CollectionChanged += [&](IEnumerable&, const Args& e) { spur += Text(e); };
    EXPECT_EQ(liste->Add(u"a"), 0);
    liste->Add(u"b");
    // From here the list runs a 7 b, then b a 7, then b c 7, so 7 is removed at index 2. The
    // missing value and the second Clear leave no trace.
    liste->Insert(1, 7);
    liste->Move(2, 0);
    liste->Replace(1, u"c");
    liste->Remove(7);
    liste->Remove(u"nicht da");
    liste->Clear();
    liste->Clear();
    EXPECT_EQ(spur, u"Add +a0; Add +b1; Add +71; Move -b2 +b0; Replace -a1 +c1; Remove -72; Reset; ");

    EXPECT_EQ(Fehlertext([&] { liste->Insert(1, u"x"); }),
              "ArgumentOutOfRangeException index: Der Wert liegt ausserhalb des gültigen Bereichs.");
    std::string fremd;
    std::thread([&] { fremd = Fehlertext([&] { liste->Add(u"x"); }); }).join();
    EXPECT_TRUE(fremd.starts_with("InvalidOperationException: Dieses Objekt gehört Thread")) << fremd;
    EXPECT_EQ(liste->Count(), 0);
}

TEST(ObservableCollection, WerVonEinerAenderungZuSpaetHoertLiestNeu) {
    auto liste = Neu<ObservableCollection>();
    liste->CollectionChanged += [&](IEnumerable&, const Args&) {
        if (liste->Count() < 3)
            liste->Insert(0, liste->Count());
    };
    std::u16string spur;
    liste->CollectionChanged += [&](IEnumerable&, const Args& e) { spur += Text(e); };
    // The first handler inserts 1 and then 2 before the second hears anything. The second thus
    // gets the innermost change first, 2 at index 0, and a Reset for each of the two outer ones.
    liste->Add(0);
    EXPECT_EQ(spur, u"Add +20; Reset; Reset; ");
}

} // namespace
} // namespace Tervan::UI
