#include "ui/text/TextPuffer.h"

#include "basis/text/Text.h"

#include <cstdlib>
#include <cstring>
#include <deque>
#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

/// The same text as a plain string, with a copy of it for every step that can be taken back.
class Vergleichstext {
public:
    struct Stand {
        std::u16string Text;
        int32_t Anker = 0, Caret = 0;
    };
    enum Lauf { Keiner, Tippen, Zurueck, Vor };

    Stand Jetzt;

    void Waehle(int32_t anker, int32_t caret) {
        Jetzt.Anker = anker;
        Jetzt.Caret = caret;
        lauf_ = Keiner;
    }
    void Ersetze(int32_t von, int32_t bis, std::u16string_view neu, Lauf lauf) {
        bool weiter = lauf != Keiner && lauf == lauf_ && !(lauf == Tippen && von != bis);
        vor_.clear();
        if (!weiter)
            zurueck_.push_back(Jetzt);
        if (zurueck_.size() > 100)
            zurueck_.pop_front();
        Jetzt.Text.replace(von, bis - von, neu);
        Jetzt.Anker = Jetzt.Caret = von + static_cast<int32_t>(neu.size());
        lauf_ = lauf;
    }
    bool Rueckgaengig() {
        if (zurueck_.empty())
            return false;
        Stand& davor = zurueck_.back();
        vor_.push_back({std::move(Jetzt.Text), davor.Anker, davor.Caret});
        Jetzt = std::move(davor);
        zurueck_.pop_back();
        lauf_ = Keiner;
        return true;
    }
    /// Where the caret stands afterwards is the buffer's to say: behind the step's text.
    bool Wiederholen(int32_t caret) {
        if (vor_.empty())
            return false;
        Stand& danach = vor_.back();
        zurueck_.push_back({std::move(Jetzt.Text), danach.Anker, danach.Caret});
        Jetzt = std::move(danach);
        vor_.pop_back();
        Jetzt.Anker = Jetzt.Caret = caret;
        lauf_ = Keiner;
        return true;
    }

private:
    std::deque<Stand> zurueck_, vor_;
    Lauf lauf_ = Keiner;
};

bool Gleich(std::u16string_view a, std::u16string_view b) {
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), 2 * a.size()) == 0);
}

/// Millions of steps: TERVAN_SCHRITTE=10000000.
int Schrittzahl() {
    const char* zahl = std::getenv("TERVAN_SCHRITTE");
    return zahl ? std::atoi(zahl) : 20'000;
}

TEST(TextPuffer, ZufallGegenEinfachenText) {
    using V = Vergleichstext;
    std::mt19937 zufall(7);
    auto bis = [&](int32_t grenze) { return static_cast<int32_t>(zufall() % (grenze + 1u)); };
    const std::u16string zeichen[] = {u"a", u"b", u" ", u"_", u".", u"\r\n", u"\n", u"🙂", u"é", u"한"};
    auto wirr = [&](int32_t laenge) {
        std::u16string text;
        while (static_cast<int32_t>(text.size()) < laenge)
            text += zeichen[zufall() % std::size(zeichen)];
        return text;
    };
    const std::u16string lang = wirr(90'000);

    TextPuffer puffer;
    V soll;
    int64_t gemeldet = 0;
    puffer.Geaendert = [&](int32_t, int32_t alt, int32_t neu) { gemeldet += neu - alt; };
    for (int i = 0, ende = Schrittzahl(); i < ende; i++) {
        int32_t laenge = puffer.Laenge(), von = puffer.AuswahlAnfang(), nach = puffer.AuswahlEnde();
        int64_t schritte = 0;
        int wahl = bis(99);
        if (wahl < 35) {
            std::u16string text = wirr(1);
            ASSERT_TRUE(puffer.Ersetze(text, AenderungsArt::Eingabe));
            soll.Ersetze(von, nach, text, V::Tippen);
        } else if (wahl < 65) {
            bool wort = wahl % 2, zurueck = wahl < 50;
            int32_t ort = puffer.Caret();
            int32_t ziel = zurueck ? (wort ? Wortgrenzen::VorigesWort(soll.Jetzt.Text, ort, schritte)
                                           : Wortgrenzen::VorigeGrenze(soll.Jetzt.Text, ort, schritte))
                                   : (wort ? Wortgrenzen::NaechstesWort(soll.Jetzt.Text, ort, schritte)
                                           : Wortgrenzen::NaechsteGrenze(soll.Jetzt.Text, ort));
            bool auswahl = puffer.HatAuswahl();
            bool getan = zurueck ? puffer.LoescheRueckwaerts(wort) : puffer.LoescheVorwaerts(wort);
            ASSERT_EQ(getan, auswahl || ziel != ort);
            if (auswahl)
                soll.Ersetze(von, nach, {}, V::Keiner);
            else if (getan)
                soll.Ersetze(std::min(ort, ziel), std::max(ort, ziel), {}, zurueck ? V::Zurueck : V::Vor);
        } else if (wahl < 75) {
            int32_t anker = bis(laenge), caret = wahl < 70 ? anker : std::min(laenge, anker + bis(300));
            puffer.Waehle(anker, caret);
            soll.Waehle(puffer.Ausgerichtet(anker), puffer.Ausgerichtet(caret));
        } else if (wahl < 77) { // a long text comes and goes
            if (laenge > 250'000 || bis(3) == 0) {
                puffer.Waehle(bis(laenge / 2), laenge - bis(laenge / 4));
                soll.Waehle(puffer.Anker(), puffer.Caret());
                if (puffer.HatAuswahl())
                    soll.Ersetze(puffer.AuswahlAnfang(), puffer.AuswahlEnde(), {}, V::Keiner);
                puffer.Ersetze({}, AenderungsArt::Ersetzen);
            } else {
                // Recorded, ten of these would push older steps out.
                puffer.SetzeText(soll.Jetzt.Text + lang);
                soll = {};
                soll.Jetzt.Text = std::u16string(puffer.Text());
            }
        } else if (wahl < 90) {
            ASSERT_EQ(puffer.Rueckgaengig(), soll.Rueckgaengig());
        } else {
            bool getan = puffer.Wiederholen();
            ASSERT_EQ(getan, soll.Wiederholen(puffer.Caret()));
        }
        ASSERT_EQ(puffer.Anker(), soll.Jetzt.Anker) << i;
        ASSERT_EQ(puffer.Caret(), soll.Jetzt.Caret) << i;
        ASSERT_EQ(gemeldet, puffer.Laenge());
        ASSERT_TRUE(Gleich(puffer.Text(), soll.Jetzt.Text)) << i;
        int32_t ort = bis(puffer.Laenge()), ende2 = std::min(puffer.Laenge(), ort + bis(200));
        Zeichenfeld ablage;
        ASSERT_TRUE(puffer.Teil(ort, ende2, ablage) ==
                    std::u16string_view(soll.Jetzt.Text).substr(ort, ende2 - ort));
        size_t umbruch = soll.Jetzt.Text.find_first_of(u"\r\n", ort);
        ASSERT_EQ(puffer.ZeilenEnde(ort), umbruch == std::u16string::npos ? puffer.Laenge() : umbruch);
        umbruch = ort ? soll.Jetzt.Text.find_last_of(u"\r\n", ort - 1) : std::u16string::npos;
        ASSERT_EQ(puffer.ZeilenAnfang(ort), umbruch + 1);
    }
}

TEST(TextPuffer, UngebrochenesTippenIstEinSchritt) {
    TextPuffer puffer(u"x");
    auto tippe = [&](std::u16string_view text) { puffer.Ersetze(text, AenderungsArt::Eingabe); };
    puffer.Waehle(0, 1);
    tippe(u"a");
    tippe(u"b");
    puffer.Waehle(2, 2); // changes nothing, and yet
    tippe(u"c");
    EXPECT_EQ(puffer.Schrittzahl(), 2);
    EXPECT_TRUE(puffer.Rueckgaengig() && puffer.Rueckgaengig());
    EXPECT_EQ(puffer.ToString(), u"x");
    EXPECT_EQ(puffer.Anker(), 0);
    EXPECT_EQ(puffer.Caret(), 1);
    EXPECT_FALSE(puffer.Rueckgaengig());
    tippe(u"d");
    EXPECT_FALSE(puffer.Wiederholen());
}

TEST(TextPuffer, GrenzenDesTextes) {
    TextPuffer puffer(u"abcd");
    puffer.SetMaxLength(5);
    puffer.Waehle(4, 4);
    int64_t version = puffer.Version();
    EXPECT_FALSE(puffer.Ersetze(u"🙂", AenderungsArt::Eingabe));
    EXPECT_FALSE(puffer.Ersetze(u"e\x301", AenderungsArt::Eingabe));
    EXPECT_EQ(puffer.Version(), version);
    EXPECT_TRUE(puffer.Ersetze(u"efg", AenderungsArt::Ersetzen));
    EXPECT_EQ(puffer.ToString(), u"abcde");
    puffer.Waehle(1, 3);
    EXPECT_TRUE(puffer.Ersetze(puffer.Text(), AenderungsArt::Ersetzen)); // a part of itself
    EXPECT_EQ(puffer.ToString(), u"aabde");

    std::u16string lang(TextPuffer::HoechsteLaenge + 1, u'a');
    lang.replace(TextPuffer::HoechsteLaenge - 1, 2, u"🙂");
    puffer.SetzeText(lang);
    EXPECT_EQ(puffer.Laenge(), TextPuffer::HoechsteLaenge - 1);
}

TEST(TextPuffer, GrenzenDesProtokolls) {
    TextPuffer puffer;
    auto fuege = [&](std::u16string_view text) { return puffer.Ersetze(text, AenderungsArt::Ersetzen); };
    for (int i = 0; i < 101; i++)
        fuege(u"a");
    EXPECT_EQ(puffer.Schrittzahl(), 100);
    puffer.Rueckgaengig();
    puffer.SetRueckgaengigGrenze(3); // the step to do again goes first
    EXPECT_EQ(puffer.Schrittzahl(), 3);
    while (puffer.Rueckgaengig()) {
    }
    EXPECT_EQ(puffer.Laenge(), 97);

    const std::u16string halb(0x80000, u'b');
    fuege(halb);
    fuege(halb);
    EXPECT_EQ(puffer.Schrittzahl(), 2);
    fuege(u"c");
    EXPECT_EQ(puffer.Schrittzahl(), 2);
    fuege(halb + halb + u"d");
    EXPECT_FALSE(puffer.Rueckgaengig());
    puffer.SetRueckgaengigGrenze(0);
    fuege(u"e");
    EXPECT_EQ(puffer.Schrittzahl(), 0);
}

} // namespace
} // namespace Tervan::UI::Controls
