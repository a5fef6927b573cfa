#include "ui/controls/listen/Auswahlmodell.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"

#include <random>
#include <set>
#include <thread>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::ModifierKeys;
using enum Eingabe::ModifierKeys;
using Zahlen = std::vector<int>;

/// A model over numbers, with what it tells: "+3 -5".
struct Probe {
    explicit Probe(int anzahl) {
        for (int i = 0; i < anzahl; i++)
            elemente.push_back(Verpacke(i));
        modell.Geaendert += [this](const auto& dazu, const auto& weg) {
            meldungen++;
            for (const auto& element : dazu)
                spur += "+" + NachUtf8(WertText(element)) + " ";
            for (const auto& element : weg)
                spur += "-" + NachUtf8(WertText(element)) + " ";
        };
    }
    Zahlen Gewaehlt() const {
        Zahlen zahlen;
        for (const auto& element : modell.Auswahl())
            zahlen.push_back(*Entpacke<int>(element));
        return zahlen;
    }
    std::string Spur() { return std::exchange(spur, ""); }

    std::vector<Ref<Objekt>> elemente;
    int kaputt = -1; // reading this one fails
    std::string spur;
    int meldungen = 0;
    Auswahlmodell modell{[this] { return int32_t(elemente.size()); },
                         [this](int32_t i) {
                             if (i == kaputt)
                                 throw InvalidOperationException(u"kaputt");
                             return elemente.at(i);
                         }};
};

TEST(Auswahlmodell, WaehltBereicheVomAnkerAus) {
    Probe p(10);
    p.modell.SetModus(SelectionMode::Extended);
    p.modell.Klicke(4, Shift); // no anchor yet
    EXPECT_EQ(p.Gewaehlt(), Zahlen{4});
    p.modell.Klicke(2, None);
    p.modell.Klicke(5, Shift);
    EXPECT_EQ(p.Gewaehlt(), (Zahlen{2, 3, 4, 5}));
    p.modell.Klicke(3, Control | Shift);
    EXPECT_EQ(p.Gewaehlt(), (Zahlen{2, 3, 4, 5}));
    p.Spur();
    p.modell.Klicke(3, Shift);
    EXPECT_EQ(p.Spur(), "-4 -5 ");
    p.modell.Navigiere(7, Control); // goes there, no more
    EXPECT_EQ(p.Gewaehlt(), (Zahlen{2, 3}));
    EXPECT_EQ(p.modell.Aktuell(), 7);
    EXPECT_EQ(p.modell.Anker(), 2);
    p.modell.Leertaste(Control);
    p.modell.SetModus(SelectionMode::Single);
    EXPECT_EQ(p.Gewaehlt(), Zahlen{2}); // the earliest one stays
}

TEST(Auswahlmodell, VerschiebtSeineOrte) {
    Probe p(10);
    const std::pair<int, int> faelle[][2] = {// at, by how many → from, to
                                             {{3, -2}, {3, 2}},
                                             {{3, -2}, {4, 2}},
                                             {{3, -2}, {6, 4}},
                                             {{3, -2}, {1, 1}},
                                             {{3, 2}, {3, 5}}};
    for (const auto& [um, ort] : faelle) {
        p.modell.SetzeAktuell(ort.first);
        p.modell.Verschiebe(um.first, um.second);
        EXPECT_EQ(p.modell.Aktuell(), ort.second) << ort.first;
    }
}

TEST(Auswahlmodell, LaesstBeiFehlernAllesWieEsWar) {
    Probe p(10);
    p.modell.SetModus(SelectionMode::Extended);
    p.modell.Klicke(7, None);
    p.modell.Klicke(2, Control);
    p.Spur();
    p.kaputt = 5;
    EXPECT_THROW(p.modell.Klicke(9, Shift), InvalidOperationException);
    EXPECT_THROW(p.modell.AlleAuswaehlen(), InvalidOperationException);
    EXPECT_EQ(p.Gewaehlt(), (Zahlen{7, 2}));
    EXPECT_EQ(p.modell.Aktuell(), 2);
    EXPECT_EQ(p.Spur(), "");
    // A handler that fails changes nothing about the selection.
    p.modell.Geaendert += [](const auto&, const auto&) { throw InvalidOperationException(u"Handler"); };
    EXPECT_THROW(p.modell.Klicke(1, None), InvalidOperationException);
    EXPECT_EQ(p.Gewaehlt(), Zahlen{1});
    std::thread([&] { EXPECT_THROW(p.modell.Leere(), InvalidOperationException); }).join();
}

/// The same rules on a plain list, as slow as they come.
struct Vorbild {
    SelectionMode modus = SelectionMode::Single;
    Zahlen gewaehlt;
    int anker = -1;

    bool Hat(int i) const { return std::count(gewaehlt.begin(), gewaehlt.end(), i); }
    void Setze(int i, bool soll) {
        if (soll && !Hat(i))
            gewaehlt.push_back(i);
        else if (!soll)
            std::erase(gewaehlt, i);
    }
    void Nur(int von, int bis) {
        std::erase_if(gewaehlt, [&](int i) { return i < von || i > bis; });
        for (int i = von; i <= bis; i++)
            Setze(i, true);
    }
    void Klicke(int i, bool strg, bool umschalt) {
        const bool erweitert = modus == SelectionMode::Extended;
        const bool bereich = erweitert && umschalt && anker >= 0;
        const int von = std::min(anker, i), bis = std::max(anker, i);
        if (bereich && strg)
            for (int j = von; j <= bis; j++)
                Setze(j, true);
        else if (bereich)
            Nur(von, bis);
        else if (modus == SelectionMode::Multiple || (strg && (erweitert || Hat(i))))
            Setze(i, !Hat(i));
        else
            Nur(i, i);
        if (!bereich)
            anker = i;
    }
};

TEST(Auswahlmodell, TutDasselbeWieEinVorbild) {
    for (const bool wartet : {false, true}) {
        std::mt19937 zufall(5);
        auto zahl = [&](int grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall); };
        Probe p(300);
        p.modell.DarfWarten = [=] { return wartet; };
        Vorbild vorbild;
        for (int schritt = 0; schritt < 5000; schritt++) {
            const Zahlen vorher = vorbild.gewaehlt;
            const int i = zahl(300);
            switch (zahl(12)) {
            case 0:
                p.modell.SetModus(vorbild.modus = SelectionMode(zahl(10) ? 1 + zahl(2) : 0));
                if (vorbild.modus == SelectionMode::Single && !vorher.empty())
                    vorbild.gewaehlt.resize(1);
                break;
            case 1:
                p.modell.AlleAuswaehlen();
                if (vorbild.modus != SelectionMode::Single)
                    vorbild.Nur(0, 299);
                break;
            case 2:
                p.modell.Entferne(Verpacke(i));
                vorbild.Setze(i, false);
                break;
            default:
                const bool strg = zahl(2), umschalt = zahl(2);
                p.modell.Klicke(i, (strg ? Control : None) | (umschalt ? Shift : None));
                vorbild.Klicke(i, strg, umschalt);
            }
            if (zahl(3) == 0) { // otherwise several steps without a look
                ASSERT_EQ(p.Gewaehlt(), vorbild.gewaehlt) << schritt;
            }
            ASSERT_EQ(p.modell.IstLeer(), vorbild.gewaehlt.empty());
            // What was told is the difference, no more.
            std::set<int> jetzt(vorbild.gewaehlt.begin(), vorbild.gewaehlt.end()),
                davor(vorher.begin(), vorher.end());
            size_t unterschied = 0;
            for (int j = 0; j < 300; j++) {
                unterschied += jetzt.contains(j) != davor.contains(j);
                ASSERT_EQ(p.modell.IstGewaehlt(p.elemente[j]), jetzt.contains(j)) << schritt;
            }
            const std::string spur = p.Spur();
            ASSERT_EQ(size_t(std::count(spur.begin(), spur.end(), ' ')), unterschied) << schritt;
        }
    }
}

} // namespace
} // namespace Tervan::UI::Controls
