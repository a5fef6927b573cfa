/*
 * Groups five words by their first and second letters and checks the groups found, the headers at
 * each row and the limit of levels.
 */
#include "ui/controls/tabelle/zeilen/Gruppierung.h"

#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/core/daten/ObservableCollection.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Wort = Kiste<std::u16string>;

/// Groups by one letter of each word.
Ref<DataGridColumn> Buchstabe(size_t ort) {
    auto spalte = Neu<DataGridTextColumn>();
    // The header returns in the group texts, as in "Nr. 0: a (3)".
    spalte->SetHeader(Verpacke(u"Nr. " + ZahlText(ort)));
    spalte->SetBinding(Zellbindung::Aus(Bindung::BindingPath::Stufe<Wort, std::u16string>(
                                            u"", [ort](auto& w) { return w.Wert.substr(ort, 1); }),
                                        false));
    return spalte;
}

TEST(Gruppierung, ReihtGruppenInGruppen) {
    auto liste = Neu<ObservableCollection>();
    // Already sorted, as Gruppierung doesn't sort: level 0 has rows 0-3 and 3-5, level 1 has 0-2,
    // 2-3 and 3-5, ends excluded.
    for (auto wort : {u"ax", u"ax", u"ay", u"by", u"by"})
        liste->Add(wort);
    const auto quelle = Neu<Listenquelle>(liste);
    Sortierlauf lauf;
    const Ref<DataGridColumn> spalten[] = {Buchstabe(0), Buchstabe(1)};
    const Gruppierung gruppen(*quelle, spalten, lauf, Kultur::Invariant());

    const Gruppierung::Gruppe erwartet{0, 3, u"a", u"Nr. 0: a (3)"},
        innen{3, 5, u"b\u001Fy", u"Nr. 1: y (2)"};
    EXPECT_EQ(*gruppen.Suche(0, 2), erwartet);
    EXPECT_EQ(*gruppen.Suche(1, 4), innen);
    // Row 5 is behind the last group, and level 2 doesn't exist.
    EXPECT_EQ(gruppen.Suche(0, 5), nullptr);
    EXPECT_EQ(gruppen.Suche(2, 0), nullptr);

    // "01z": headers of both levels, then cells.
    auto lagen = [&](const Gruppierung::Schluesselmenge& zugeklappte) {
        std::string text;
        for (int32_t zeile = 0; zeile < 5; zeile++) {
            const auto lage = gruppen.Lage(zeile, zugeklappte);
            for (int32_t stufe = lage.Erste; stufe <= lage.Letzte; stufe++)
                text += std::to_string(stufe);
            text += lage.ZeigtZellen ? "z " : "- ";
        }
        return text;
    };
    // Rows 0 and 3 begin groups on both levels, row 2 only "ay" on the inner one.
    EXPECT_EQ(lagen({}), "01z z 1z 01z z ");
    // Collapsing "a" leaves just its own header; collapsing the inner "y" keeps both headers at
    // row 3.
    EXPECT_EQ(lagen({u"a", u"b\u001Fy"}), "0- - - 01- - ");

    // One column nine times is enough, since only the count is checked.
    const std::vector<Ref<DataGridColumn>> neun(9, Buchstabe(0));
    EXPECT_EQ(Gruppierung(*quelle, neun, lauf, Kultur::Invariant()).Stufen(), 8);
}

} // namespace
} // namespace Tervan::UI::Controls
