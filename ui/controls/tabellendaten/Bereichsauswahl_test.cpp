/*
 * Runs the range selection of a table side by side with a plain set of rows. Probe owns a
 * selection, the row count it asks for and a log of its reports; Modell repeats the rules for
 * clicks, keys and shifted rows without ranges. The first test drives both with the same random
 * steps and compares them after each one. The others use short fixed sequences for the reported
 * numbers, the limit on ranges, a list that has shrunk, and calls that must be refused.
 */
#include "ui/controls/tabellendaten/Bereichsauswahl.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"

#include <random>
#include <set>
#include <thread>

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::ModifierKeys;
using enum SelectionMode;
constexpr auto Strg = ModifierKeys::Control, Umschalt = ModifierKeys::Shift, Ohne = ModifierKeys::None;

struct Probe {
    int32_t Zeilen = 20;
    Bereichsauswahl Auswahl;
    std::vector<AuswahlAenderung> Gemeldet;

    explicit Probe(SelectionMode modus, int32_t maxBereiche = 1000)
        : Auswahl([this] { return Zeilen; }, maxBereiche) {
        // Set before the handler is attached, so Gemeldet starts empty whatever this reports.
        Auswahl.SetModus(modus);
        Auswahl.Geaendert += [this](const AuswahlAenderung& a) { Gemeldet.push_back(a); };
    }
    /// As "2-5 7".
    std::string Text() const {
        std::string text;
        for (auto [von, bis] : Auswahl.Bereiche()) {
            text += (text.empty() ? "" : " ") + std::to_string(von);
            // Bis is one past the end: {2, 6} becomes "2-5", and {7, 8} just "7".
            if (bis > von + 1)
                text += "-" + std::to_string(bis - 1);
        }
        return text;
    }
};

/// The same rules on a plain set of rows.
struct Modell {
    SelectionMode Modus;
    int32_t Zeilen = 20;
    std::set<int32_t> Gewaehlt{};
    int32_t Aktuell = -1, Anker = -1;

    void Schalte(int32_t zeile) {
        if (!Gewaehlt.erase(zeile))
            Gewaehlt.insert(zeile);
    }
    void BisAnker(int32_t zeile, bool dazu) {
        if (!dazu)
            Gewaehlt.clear();
        // An anchor behind the end counts as the last row: with anchor 15 and 4 rows, a zeile of 1
        // selects 1 to 3. Anker itself is left alone, so the next call spans from the same row
        // again.
        const int32_t anker = std::min(Anker, Zeilen - 1);
        for (int32_t i = std::min(zeile, anker); i <= std::max(zeile, anker); i++)
            Gewaehlt.insert(i);
        Aktuell = zeile;
    }
    void Klicke(int32_t zeile, ModifierKeys tasten) {
        const bool strg = Hat(tasten, Strg);
        // Without an anchor Shift has no effect, and the click goes on as if it were not held.
        if (Modus == Extended && Hat(tasten, Umschalt) && Anker >= 0)
            return BisAnker(zeile, strg);
        if (Modus == Multiple || (Modus == Extended && strg))
            Schalte(zeile);
        else if (Modus == Single && strg && Gewaehlt.contains(zeile))
            Gewaehlt.clear();
        else
            Gewaehlt = {zeile};
        Aktuell = Anker = zeile;
    }
    void Navigiere(int32_t zeile, ModifierKeys tasten) {
        if (Modus == Extended && Hat(tasten, Umschalt) && Anker >= 0)
            return BisAnker(zeile, Hat(tasten, Strg));
        // In Multiple mode moving selects nothing. In Extended mode Strg moves Aktuell alone and
        // leaves both the selection and the anchor.
        Aktuell = zeile;
        if (Modus == Multiple) {
            if (!Hat(tasten, Umschalt))
                Anker = zeile;
        } else if (Modus == Single || !Hat(tasten, Strg)) {
            Gewaehlt = {zeile};
            Anker = zeile;
        }
    }
    void Leertaste(ModifierKeys tasten) {
        if (Aktuell < 0)
            return;
        if (Modus == Multiple || (Modus == Extended && Hat(tasten, Strg)))
            Schalte(Aktuell);
        else
            Gewaehlt = {Aktuell};
        Anker = Aktuell;
    }
    void Verschiebe(int32_t ab, int32_t um) {
        // A negative um removes rows from ab on: with ab 4 and um -3, row 6 gives 3, which is
        // below ab, so it is gone, while row 7 becomes 4. A positive um cannot lead below ab.
        auto neu = [&](int32_t zeile) { return zeile < ab ? zeile : zeile + um < ab ? -1 : zeile + um; };
        std::set<int32_t> verschobene;
        for (int32_t zeile : Gewaehlt)
            if (neu(zeile) >= 0)
                verschobene.insert(neu(zeile));
        Gewaehlt = std::move(verschobene);
        // From a removed row they fall back to the row before the gap, which is -1 when the gap is
        // at the top.
        for (int32_t* ort : {&Aktuell, &Anker})
            if (*ort >= ab)
                *ort = neu(*ort) >= 0 ? neu(*ort) : ab - 1;
        Zeilen += um;
    }
};

TEST(Bereichsauswahl, VerhaeltSichWieEineMengeVonZeilen) {
    // The fixed seed repeats the same steps each time, so the run and step printed by a failure
    // lead back to it.
    std::mt19937 zufall(1);
    auto wuerfle = [&](int32_t grenze) { return int32_t(zufall() % uint32_t(grenze)); };
    for (int lauf = 0; lauf < 600; lauf++) {
        const auto modus = std::array{Single, Multiple, Extended}[size_t(lauf % 3)];
        Probe probe(modus);
        Modell modell{modus};
        auto& auswahl = probe.Auswahl;
        for (int schritt = 0; schritt < 60; schritt++) {
            const auto vorher = modell.Gewaehlt;
            const auto tasten = std::array{Ohne, Strg, Umschalt, Strg | Umschalt}[size_t(wuerfle(4))];
            const int32_t zeile = wuerfle(modell.Zeilen), anzahl = 1 + wuerfle(5);
            probe.Gemeldet.clear();
            switch (wuerfle(7)) {
            case 0:
                auswahl.Navigiere(zeile, tasten), modell.Navigiere(zeile, tasten);
                break;
            case 1:
                auswahl.Leertaste(tasten), modell.Leertaste(tasten);
                break;
            case 2:
                if (modus == Single)
                    break;
                auswahl.Fuege(zeile, zeile + anzahl);
                // Fuege stops at the end of the list, so the model must too. Erasing below needs
                // no limit, as a missing row changes nothing there.
                for (int32_t i = zeile; i < std::min(zeile + anzahl, modell.Zeilen); i++)
                    modell.Gewaehlt.insert(i);
                break;
            case 3:
                auswahl.Entferne(zeile, zeile + anzahl);
                for (int32_t i = zeile; i < zeile + anzahl; i++)
                    modell.Gewaehlt.erase(i);
                break;
            case 4: {
                // Above 12 rows some are removed, otherwise some are added, so the count stays
                // between 8 and 20 and wuerfle never divides by 0. A removal ends at the last row
                // at the latest.
                const int32_t um = modell.Zeilen > 12 ? -std::min(anzahl, modell.Zeilen - zeile) : anzahl;
                modell.Verschiebe(zeile, um);
                probe.Zeilen = modell.Zeilen;
                auswahl.Verschiebe(zeile, um);
                break;
            }
            default:
                auswahl.Klicke(zeile, tasten), modell.Klicke(zeile, tasten);
            }

            std::set<int32_t> gewaehlt;
            int32_t ende = -1;
            for (auto [von, bis] : auswahl.Bereiche()) {
                EXPECT_TRUE(von > ende && von < bis); // in order, and none touches the next
                for (int32_t i = von; i < bis; i++)
                    gewaehlt.insert(i);
                ende = bis;
            }
            ASSERT_EQ(gewaehlt, modell.Gewaehlt) << lauf << " " << schritt;
            ASSERT_EQ(auswahl.AnzahlGewaehlte(), int32_t(gewaehlt.size()));
            ASSERT_TRUE(auswahl.Aktuell() == modell.Aktuell && auswahl.Anker() == modell.Anker);
            ASSERT_LE(probe.Gemeldet.size(), 1u);
            if (!probe.Gemeldet.empty()) {
                // Only the balance is compared: three rows in and one out must leave two more than
                // before.
                const auto [neue, alte] = probe.Gemeldet[0];
                EXPECT_EQ(neue - alte, int(gewaehlt.size()) - int(vorher.size()));
            }
            // After a removal at the end this row may no longer exist; both sides then answer
            // false.
            EXPECT_EQ(auswahl.IstAusgewaehlt(zeile), gewaehlt.contains(zeile));
        }
    }
}

TEST(Bereichsauswahl, MeldetWasSichGeaendertHat) {
    Probe probe(Extended);
    auto& auswahl = probe.Auswahl;
    auswahl.Klicke(2, Ohne);
    auswahl.Klicke(5, Umschalt);
    auswahl.Klicke(9, Strg | Umschalt);
    EXPECT_EQ(probe.Text(), "2-9");
    auswahl.Klicke(9, Ohne);
    auswahl.Klicke(9, Ohne); // nothing new
    auswahl.Fuege(4, 5);
    auswahl.Fuege(1, 2);
    auswahl.SetModus(Single);
    EXPECT_EQ(probe.Text(), "1");
    // The fourth entry is the plain click on 9, which drops 2 to 8; repeating it adds no entry.
    // The last is the change to Single, which keeps row 1 and drops 4 and 9.
    const std::vector<AuswahlAenderung> erwartet{{1, 0}, {3, 0}, {4, 0}, {0, 7}, {1, 0}, {1, 0}, {0, 2}};
    EXPECT_EQ(probe.Gemeldet, erwartet);
}

TEST(Bereichsauswahl, TutNichtsWofuerDieBereicheNichtReichen) {
    Probe probe(Extended, 2);
    auto& auswahl = probe.Auswahl;
    auswahl.Fuege(0, 1);
    auswahl.Fuege(2, 8);
    // Row 10 would be a third range, and taking out row 4 would split 2-7 in two. Both calls leave
    // everything as it was, Aktuell included.
    auswahl.Klicke(10, Strg);
    auswahl.Entferne(4, 5);
    EXPECT_EQ(probe.Text(), "0 2-7");
    EXPECT_EQ(auswahl.Aktuell(), -1);
    auswahl.Verschiebe(5, 3); // new rows in the middle of a range that cannot be parted
    EXPECT_EQ(probe.Text(), "0 2-10");
    EXPECT_EQ(probe.Gemeldet.back(), (AuswahlAenderung{3, 0}));
    auswahl.Verschiebe(4, -3);
    EXPECT_EQ(probe.Text(), "0 2-7");
    // The range would end at 8 plus the maximum less 5, which does not fit, so it ends at the
    // maximum. From row 2 that makes the maximum less 2 rows, and row 0 adds one.
    auswahl.Verschiebe(3, std::numeric_limits<int32_t>::max() - 5);
    EXPECT_EQ(auswahl.AnzahlGewaehlte(), std::numeric_limits<int32_t>::max() - 1);
}

/// A list may get shorter without a word.
TEST(Bereichsauswahl, WaehltNurZeilenDieEsGibt) {
    Probe probe(Extended);
    probe.Auswahl.Klicke(15, Ohne);
    probe.Zeilen = 4;
    probe.Auswahl.Klicke(1, Umschalt);
    EXPECT_EQ(probe.Text(), "1-3");
}

TEST(Bereichsauswahl, WeistFalschesZurueck) {
    Probe probe(Extended);
    EXPECT_EQ(Fehlertext([] { Bereichsauswahl(nullptr, 1); }),
              "ArgumentNullException anzahl: Der Wert darf nicht fehlen.");
    EXPECT_THROW(Bereichsauswahl([] { return 0; }, 0), ArgumentOutOfRangeException);
    std::string fremd;
    std::thread([&] { fremd = Fehlertext([&] { probe.Auswahl.Leere(); }); }).join();
    EXPECT_EQ(fremd,
              "InvalidOperationException: Die Bereichsauswahl gehört dem Thread, der sie angelegt hat.");

    // Nobody knows how many rows there are: taken by the application, nothing happens.
    Bereichsauswahl blind([]() -> int32_t { throw IOException(); }, 1);
    EXPECT_THROW(blind.Klicke(0, Ohne), IOException);
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> nimmt = [](auto& e) { e.Handled = true; };
    Anwendung::UnhandledException += nimmt;
    blind.Klicke(0, Ohne);
    // The event belongs to the whole process, so a handler left here would also take exceptions
    // from later tests.
    Anwendung::UnhandledException -= nimmt;
    EXPECT_EQ(blind.Erste(), -1);
}

} // namespace
} // namespace Tervan::UI::Controls
