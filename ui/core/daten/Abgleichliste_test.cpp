#include "ui/core/daten/Abgleichliste.h"

#include "basis/objekte/Wert.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

using Elemente = Abgleichliste::Elemente;

class AbgleichlisteTest : public testing::Test {
protected:
    AbgleichlisteTest() {
        liste->CollectionChanged += [this](IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
            using enum NotifyCollectionChangedAction;
            meldungen++;
            const auto ort = mitgeschrieben.begin();
            if (e.Action == Add)
                mitgeschrieben.insert(ort + e.NewStartingIndex, e.NewItems.begin(), e.NewItems.end());
            else if (e.Action == Remove)
                mitgeschrieben.erase(ort + e.OldStartingIndex,
                                     ort + e.OldStartingIndex + ptrdiff_t(e.OldItems.size()));
            else
                mitgeschrieben = liste->Stand();
            EXPECT_EQ(mitgeschrieben, liste->Stand());
        };
    }
    /// How often that was told.
    int Uebernimm(const Elemente& neue) {
        meldungen = 0;
        liste->Uebernimm(neue, [](Objekt& a, Objekt& b) { return a.ToString() < b.ToString(); });
        EXPECT_EQ(liste->Stand(), neue);
        return meldungen;
    }

    const Ref<Abgleichliste> liste = Neu<Abgleichliste>();
    Elemente mitgeschrieben;
    int meldungen = 0;
};

TEST_F(AbgleichlisteTest, WerMitschreibtHatDasselbe) {
    std::mt19937 zufall(3);
    Elemente alle;
    for (int i = 100; i < 400; i++)
        alle.push_back(Verpacke(i));
    for (int runde = 0; runde < 300; runde++) {
        Elemente neue;
        const unsigned jede = runde % 3 ? 2 + zufall() % 60 : 1; // few differences, or many
        for (const auto& element : alle)
            if (std::ranges::count(liste->Stand(), element) != int(zufall() % jede == 0))
                neue.push_back(element);
        if (runde % 10 == 0)
            std::ranges::shuffle(neue, zufall);
        Uebernimm(neue);
    }
}

TEST_F(AbgleichlisteTest, SagtNurWasSichGeaendertHat) {
    Elemente stand;
    for (int i = 100; i < 400; i++)
        stand.push_back(Verpacke(i));
    EXPECT_EQ(Uebernimm(stand), 1);
    EXPECT_EQ(Uebernimm(stand), 0);
    stand.erase(stand.begin() + 3, stand.begin() + 50);
    stand.insert(stand.end() - 9, {Verpacke(u"3902"), Verpacke(u"3903")});
    EXPECT_EQ(Uebernimm(stand), 2);

    liste->CollectionChanged +=
        [this, einmal = true](IEnumerable&, const NotifyCollectionChangedEventArgs&) mutable {
            if (std::exchange(einmal, false))
                liste->RemoveAt(0);
        };
    stand.resize(100);
    Uebernimm(stand);
}

} // namespace
} // namespace Tervan::UI
