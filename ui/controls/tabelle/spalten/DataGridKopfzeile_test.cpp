/*
 * Drives a grid with the columns name, count and price through a test window and checks what
 * sorting, moving, resizing and filtering in the header leave behind. Pointer, key and text input
 * go in through the window; the results are read back as the rows shown, the first letters of the
 * headers and the column widths. Within a test each step builds on the ones before, so the
 * sorting, order and filters they leave shape what the next one expects.
 */
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"

#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::CursorArt;
using Eingabe::Key;
using Eingabe::ModifierKeys;

class Kopfzeile : public Tabellenprobe {
protected:
    // The headers begin at 1, 111 and 221, and are 110 wide.
    void Ziehe(double von, double nach) {
        // The stop halfway makes the drag arrive in two moves, so a gesture begun by the first
        // must go on in the second.
        fenster->Druecke({von, 15});
        fenster->Bewege({(von + nach) / 2, 15});
        fenster->Bewege({nach, 15});
        fenster->Lasse({nach, 15});
        fenster->Bilder();
    }
    void Klicke(double x, ModifierKeys tasten = ModifierKeys::None) {
        fenster->Gehalten = tasten;
        fenster->Klicke({x, 15});
        fenster->Gehalten = ModifierKeys::None;
        fenster->Bilder();
    }
    std::u16string Koepfe() {
        std::u16string koepfe;
        for (const auto& spalte : grid->Anordnung.SichtbareSpalten())
            koepfe += WertText(Ref<Objekt>(spalte->Header()))[0];
        return koepfe;
    }
};

TEST_F(Kopfzeile, SortiertPerKlick) {
    Klicke(50);
    EXPECT_EQ(Gezeigte(), u"Äpfel Apfelsine Birne Quitte");
    fenster->BehalteBild(u"tabelle-sortiert");
    Klicke(50);
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel");
    EXPECT_EQ(name->Kopf()->SortDirection(), ListSortDirection::Descending);

    // By count, Quitte comes first, Birne and Apfelsine both have 3, and Äpfel comes last. A click
    // without Shift also drops the sorting by name.
    Klicke(160);
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel"); // equal rows keep their order
    EXPECT_FALSE(name->SortDirection());
    // Shift adds the name as a second key, which only swaps the two rows with 3.
    Klicke(50, ModifierKeys::Shift);
    EXPECT_EQ(Gezeigte(), u"Quitte Apfelsine Birne Äpfel");
    Klicke(160, ModifierKeys::Shift); // turned round, but still the first
    EXPECT_EQ(Gezeigte(), u"Äpfel Apfelsine Birne Quitte");

    grid->SetCanUserSortColumns(false);
    Klicke(50);
    EXPECT_EQ(Gezeigte(), u"Äpfel Apfelsine Birne Quitte");
}

TEST_F(Kopfzeile, VerschiebtUndVerbreitert) {
    // 110 lies one short of the first edge at 1 + 110 = 111 and so grabs it. After Escape the
    // release must not count as a drop.
    for (const double x : {50, 110}) { // a header, an edge
        fenster->Druecke({x, 15});
        fenster->Bewege({390, 15});
        fenster->Taste(Key::Escape);
        fenster->Lasse({390, 15});
        EXPECT_EQ(Koepfe(), u"NAP");
        EXPECT_EQ(name->Width(), Layout::GridLength::Pixel(110));
    }
    // At 250 the pointer is past the middle of the second header, 166, but not of the third, 276.
    Ziehe(50, 250);
    EXPECT_EQ(Koepfe(), u"ANP");
    Ziehe(50, 55); // too short for that
    EXPECT_EQ(Koepfe(), u"ANP");
    EXPECT_TRUE(anzahl->SortDirection());

    fenster->Bewege({112, 15});
    EXPECT_EQ(fenster->Cursor()->Art(), CursorArt::SizeWE);
    // The width follows the distance: 110 + 150 - 112 = 148. The 1 below is the index in the
    // collection, though that column is shown first by now.
    Ziehe(112, 150);
    EXPECT_EQ(grid->Anordnung.SpaltenBreite(1), 148);
    fenster->Klicke({149, 15});
    fenster->Klicke({149, 15}); // as wide as the content
    fenster->Bilder();
    EXPECT_LT(grid->Anordnung.SpaltenBreite(1), 100);
    EXPECT_GT(grid->Anordnung.SpaltenBreite(1), 60);

    grid->SetCanUserReorderColumns(false);
    Ziehe(20, 250);
    EXPECT_EQ(Koepfe(), u"ANP");
}

TEST_F(Kopfzeile, Filtert) {
    grid->SetShowFilterRow(true);
    fenster->Bilder();
    fenster->Klicke({160, 42});
    fenster->Tippe(u">= 3");
    EXPECT_EQ(Gezeigte(), u"Birne Äpfel Apfelsine");
    // Upper and lower case are the same here, but Ä is not A, so Äpfel drops out.
    name->SetFilterText(u"APFEL");
    EXPECT_EQ(Gezeigte(), u"Apfelsine");
    fenster->Bilder();
    fenster->BehalteBild(u"tabelle-filter");
    grid->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"tabelle-filter-dunkel");
    grid->Columns().Add(Neu<DataGridTextColumn>());
    EXPECT_TRUE(Als<TextBox>(fenster.Fokus())); // still there
    Klicke(50);
    // The rows are sorted by name since the click. With an operator the number counts, so 3,0
    // equals 3; without one it is enough that the text contains the filter, as two different
    // counts do for 1.
    const std::pair<std::u16string_view, std::u16string_view> faelle[] = {
        {u"<>3", u"Äpfel Quitte"},
        {u"= 3,0", u"Apfelsine Birne"},
        {u"<12", u"Apfelsine Birne Quitte"},
        {u"1", u"Äpfel Quitte"},
        {u"=", u""},
        {u" ", u"Äpfel Apfelsine Birne Quitte"}};
    name->SetFilterText(u"");
    for (const auto& [filter, namen] : faelle) {
        anzahl->SetFilterText(std::u16string(filter));
        EXPECT_EQ(Gezeigte(), namen) << NachUtf8(filter);
    }
    preis->SetWidth(Layout::GridLength::Pixel(500));
    fenster->Klicke({160, 42});
    fenster->Taste(Key::Tab); // to a field that lies partly out of sight
    fenster->Bilder();
    // The two columns before it are 110 wide each, so the column of the field now starts at the
    // left edge.
    EXPECT_EQ(grid->Flaeche().Offset().X, 220);

    anzahl->SetFilterText(u"");
    auto ernte = Spalte(u"Ernte", &Obst::Ernte);
    // The last date has a later month in an earlier year, so comparing months alone would let its
    // row through.
    const DateTime tage[] = {{2026, 9, 30}, {2026, 10, 1}, {2026, 10, 9}, {2025, 12, 1}};
    for (int i = 0; i < 4; i++)
        Im(i).Ernte = tage[i];
    ernte->SetFilterText(u">= 1. Okt 2026");
    EXPECT_EQ(Gezeigte(), u"Äpfel Quitte");
    ernte->SetFilterText(u"= 30.9.26");
    EXPECT_EQ(Gezeigte(), u"Birne");

    using namespace std::chrono_literals;
    ernte->SetFilterText(u"");
    ernte->SetBinding(
        Zellbindung::Aus(Bindung::BindingPath::Stufe<Obst, TimeOnly>(
                             u"Anlieferung", [](Obst& obst) { return TimeOnly{obst.Ernte.Uhrzeit()}; }),
                         false));
    for (int i = 0; i < 4; i++)
        Im(i).Ernte = DateTime(2026, 9, 30, 8h + i * 1h);
    ernte->SetFilterText(u"< 9:30");
    EXPECT_EQ(Gezeigte(), u"Äpfel Birne");
}

/// Whatever the type of the numbers, the filter "=" with the text of one cell finds that one.
TEST_F(Kopfzeile, FiltertZahlenMitAllenStellen) {
    auto finde = [&]<typename T>(const std::array<T, 4>& werte, std::u16string_view filter) {
        preis->SetBinding(Zellbindung::Aus(
            Bindung::BindingPath::Stufe<Obst, T>(
                u"",
                [werte](Obst& obst) { return werte[size_t(obst.Name[0] == u'Q' ? 3 : obst.Anzahl % 3)]; }),
            false));
        preis->SetFilterText(u"=" + std::u16string(filter));
        return Gezeigte();
    };
    anzahl->SetBinding(nullptr);
    Im(1).Anzahl = 1; // Birne 0, Äpfel 1, Apfelsine 0, Quitte 3
    // The nearest float to 7862.77 is about 7862.77002, so compared as a double with the typed
    // number it would be missed.
    EXPECT_EQ(finde(std::array{0.1f, 7862.77f, 0.f, 1e20f}, u"7.862,77"), u"Äpfel");
    // A double can't hold 2^53 + 1 and rounds it to 2^53, the value of two other rows.
    EXPECT_EQ(finde(std::array{1ll << 53, (1ll << 53) + 1, 0ll, 1ll}, u"9007199254740993"), u"Äpfel");
    const auto dezimal = [](std::u16string_view text) { return *Decimal::Lies(text, Kultur::Invariant()); };
    EXPECT_EQ(finde(std::array{dezimal(u"13410192341056.1885"), dezimal(u"13410192341056.1884"), Decimal(),
                               Decimal()},
                    u"13410192341056,1884"),
              u"Äpfel");
}

} // namespace
} // namespace Tervan::UI::Controls
