/*
 * Feeds made-up pointer events into an EingabeVerwaltung and checks which gestures the one element
 * in its window reports. Handlers added before each test write a word per gesture into a shared
 * trace, and Spur() hands that out and empties it, so an expectation sees just what came since the
 * last one. Events and frames bring their own time, so no test has to wait. The last test needs no
 * window: it checks how recognizers widen the ManipulationMode of an element.
 */
#include "ui/core/eingabe/Gesten.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestureRecognizer.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Eingabe {
namespace {

class Tafel : public FrameworkElement {
    TERVAN_KLASSE(Tafel, FrameworkElement, u"Test")
};

class GestenTest : public testing::Test {
protected:
    // The order matters: members are built as they are declared, and the window needs the element,
    // the input the window.
    Ref<Tafel> tafel = Neu<Tafel>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*tafel);
    EingabeVerwaltung eingabe{*fenster};
    std::u16string spur;

    void SetUp() override {
        LayoutManager::Aktualisiere(*fenster, {1000, 1000});
        tafel->AddHandler(UIElement::TappedEvent, [&](UIElement&, TappedEventArgs&) { spur += u"tipp "; });
        tafel->AddHandler(UIElement::DoubleTappedEvent,
                          [&](UIElement&, TappedEventArgs&) { spur += u"doppelt "; });
        tafel->AddHandler(UIElement::GewischtEvent, [&](UIElement&, GewischtEventArgs& e) {
            spur += AufzaehlungsText(e.Richtung) + u" ";
        });
        tafel->AddHandler(UIElement::ManipulationStartedEvent,
                          [&](UIElement&, ManipulationStartedEventArgs&) { spur += u"los "; });
        tafel->AddHandler(UIElement::ManipulationDeltaEvent, [&](UIElement&, ManipulationDeltaEventArgs& e) {
            // These values count from the start of the manipulation, so the latest replace the
            // earlier ones, while traege stays true after a single inertial step.
            summe = {e.Verschiebung, e.Skalierung, e.Drehung};
            traege |= e.Traege;
        });
        tafel->AddHandler(UIElement::ManipulationCompletedEvent,
                          [&](UIElement&, ManipulationCompletedEventArgs& e) {
                              spur += e.Traege ? u"ausgerollt " : u"fertig ";
                          });
    }
    void Sende(EingabeArt art, Point ort, int64_t zeit, uint32_t id = 1,
               ZeigerArt zeiger = ZeigerArt::Touch) {
        // A moving finger holds its button without changing it; a release, a cancel and a leave
        // report it as changed and no longer held.
        const auto tasten = art == EingabeArt::ZeigerBewegt || art == EingabeArt::ZeigerGedrueckt
                                ? ZeigerTasten::Links
                                : ZeigerTasten::Keine;
        const auto geaendert = art == EingabeArt::ZeigerBewegt ? ZeigerTasten::Keine : ZeigerTasten::Links;
        eingabe.Verarbeite(
            EingabeEreignis::Zeiger(art, id, zeiger, ort, tasten, geaendert, ModifierKeys::None, zeit));
    }
    void Druecke(Point ort, int64_t zeit, uint32_t id = 1) {
        Sende(EingabeArt::ZeigerGedrueckt, ort, zeit, id);
    }
    void Bewege(Point ort, int64_t zeit, uint32_t id = 1) { Sende(EingabeArt::ZeigerBewegt, ort, zeit, id); }
    void Hebe(Point ort, int64_t zeit, uint32_t id = 1) {
        Sende(EingabeArt::ZeigerLosgelassen, ort, zeit, id);
    }
    std::u16string Spur() { return std::exchange(spur, u""); }

    struct {
        Point Verschiebung;
        double Skalierung = 1, Drehung = 0;
    } summe;
    bool traege = false;
};

// A press of 499 ms that strays 8 units is still a tap; one of 500 ms or 9 units is none, so that
// just the second press counts. Two taps make a double one when they are 500 ms and 16 units
// apart, but stay single at 501 ms or 17 units.
TEST_F(GestenTest, TippenHatGrenzenInZeitUndWeg) {
    struct {
        int64_t dauer; // of the press
        Point weg;     // moved while pressed
        int64_t pause; // until the next press
        Point daneben; // where that is
        std::u16string erwartet;
    } const faelle[] = {
        {499, {8, 0}, 500, {0, 16}, u"tipp doppelt "},
        {499, {8, 0}, 501, {0, 16}, u"tipp tipp "},
        {100, {}, 100, {0, 17}, u"tipp tipp "},
        {500, {}, 100, {}, u"tipp "},
        {100, {9, 0}, 100, {}, u"tipp "},
    };
    int64_t t = 10'000;
    for (const auto& f : faelle) {
        Druecke({100, 100}, t);
        if (f.weg != Point())
            Bewege(Point{100, 100} + f.weg, t + 400);
        Hebe(Point{100, 100} + f.weg, t += f.dauer);
        Druecke(Point{100, 100} + f.daneben, t += f.pause);
        Hebe(Point{100, 100} + f.daneben, t += 50);
        EXPECT_EQ(Spur(), f.erwartet);
        // The gap keeps the last tap of a row from pairing with the first one of the next.
        t += 10'000;
    }
}

TEST_F(GestenTest, WasVorDemLoslassenGesperrtWirdTipptNiemand) {
    Druecke({100, 100}, 0);
    tafel->SetIsEnabled(false);
    Hebe({100, 100}, 50);
    EXPECT_EQ(Spur(), u"");
    tafel->SetIsEnabled(true);
    // A handler of the release itself comes too late to stop the tap: what counts is the state
    // before the elements learn of the event.
    tafel->AddHandler(UIElement::PointerReleasedEvent,
                      [&](UIElement&, PointerEventArgs&) { tafel->SetIsEnabled(false); });
    Druecke({100, 100}, 10'000);
    Hebe({100, 100}, 10'050);
    EXPECT_EQ(Spur(), u"tipp ") << "was still enabled";
}

TEST_F(GestenTest, EinSchnellerFingerWischt) {
    // The finger goes 100 units left and 20 down within 40 ms; the longer way names the direction,
    // and no tap is reported.
    Druecke({300, 300}, 0);
    Bewege({250, 310}, 20);
    Bewege({200, 320}, 40);
    Hebe({200, 320}, 50);
    EXPECT_EQ(Spur(), u"Links ");
}

TEST_F(GestenTest, EinFingerSchiebtUndEsRolltAus) {
    tafel->SetManipulationMode(ManipulationModes::TranslateX | ManipulationModes::TranslateInertia);
    Druecke({100, 100}, 0);
    // 8 units are still within what a tap may stray, so nothing starts yet.
    Bewege({108, 100}, 10);
    EXPECT_EQ(Spur(), u"");
    Bewege({130, 150}, 20); // mostly down
    EXPECT_EQ(Spur(), u"");
    // Seen from the press it is now 60 right and 50 down, so sideways leads and the manipulation
    // starts. Its way counts from the press, not from here, and the 50 are dropped because the
    // mode allows movement along X only.
    Bewege({160, 150}, 30);
    EXPECT_EQ(Spur(), u"los ");
    EXPECT_EQ(summe.Verschiebung, (Point{60, 0}));
    Bewege({190, 150}, 40);
    Hebe({190, 150}, 50);
    EXPECT_EQ(Spur(), u"");
    int bilder = 0;
    // Frames follow every 16 ms until nothing moves; the bound ends the loop even if that never
    // happens.
    while (eingabe.Takt(50 + 16 * ++bilder) && bilder < 1'000) {
    }
    EXPECT_TRUE(traege);
    EXPECT_EQ(Spur(), u"ausgerollt ");
    // The finger itself accounts for 90, so inertia has to add more than 110.
    EXPECT_GT(summe.Verschiebung.X, 200);
    EXPECT_LT(bilder, 200);
}

TEST_F(GestenTest, WerAnhaeltWasRolltSchiebtEsWeiter) {
    tafel->SetManipulationMode(ManipulationModes::TranslateX | ManipulationModes::TranslateInertia);
    Druecke({100, 100}, 0);
    Bewege({200, 100}, 20);
    Bewege({300, 100}, 40);
    Hebe({300, 100}, 50);
    eingabe.Takt(66);
    EXPECT_EQ(Spur(), u"los ");
    // The press ends the rolling at once. The next move starts a new manipulation that counts from
    // this press: 200 - 300 = -100.
    Druecke({300, 100}, 80);
    EXPECT_EQ(Spur(), u"ausgerollt ");
    Bewege({200, 100}, 100);
    EXPECT_EQ(Spur(), u"los ");
    EXPECT_EQ(summe.Verschiebung, (Point{-100, 0}));
}

TEST_F(GestenTest, ZweiFingerDehnenUndDrehen) {
    tafel->SetManipulationMode(ManipulationModes::Scale | ManipulationModes::Rotate);
    Druecke({400, 500}, 0, 1);
    Druecke({600, 500}, 0, 2);
    // The distance between the fingers grows from 200 to 400, hence a scale of 2.
    Bewege({300, 500}, 10, 1);
    Bewege({700, 500}, 20, 2);
    EXPECT_NEAR(summe.Skalierung, 2, 1e-9);
    // The line between the fingers turns from level to upright; the test leaves the direction
    // open.
    Bewege({500, 300}, 30, 1);
    Bewege({500, 700}, 40, 2);
    EXPECT_NEAR(std::abs(summe.Drehung), 90, 1e-9);
    // The fingers leave one after the other, yet there is one start and one end in all.
    Hebe({500, 300}, 500, 1);
    Hebe({500, 700}, 900, 2);
    EXPECT_EQ(Spur(), u"los fertig ");
}

TEST_F(GestenTest, WerOhneLoslassenGehtHinterlaesstNichts) {
    tafel->SetManipulationMode(ManipulationModes::All);
    // Gesten has room for 16 contacts, so 20 that were not given back would leave none for the
    // press after the loop.
    for (int i = 0; i < 20; i++) {
        Druecke({100, 100}, i, 100 + i);
        Sende(i % 2 ? EingabeArt::ZeigerAbgebrochen : EingabeArt::ZeigerVerlassen, {-5, 100}, i, 100 + i);
    }
    Druecke({100, 100}, 1'000);
    Bewege({150, 100}, 1'010);
    EXPECT_EQ(Spur(), u"los ");
    // A reset in the middle still reports the end, and the same pointer id can tap afterwards
    // although it was never released.
    eingabe.SetzeZurueck();
    EXPECT_EQ(Spur(), u"fertig ");
    Druecke({100, 100}, 2'000);
    Hebe({100, 100}, 2'010);
    EXPECT_EQ(Spur(), u"tipp ");
}

TEST_F(GestenTest, EinVerschwundenesElementBeendetSie) {
    tafel->SetManipulationMode(ManipulationModes::All);
    // The element leaves the window while a step is being reported. The end must still reach it,
    // once, and the second move must add nothing.
    tafel->AddHandler(UIElement::ManipulationDeltaEvent,
                      [&](UIElement&, ManipulationDeltaEventArgs&) { fenster->LoeseInhalt(); });
    Druecke({100, 100}, 0);
    Bewege({150, 100}, 10);
    Bewege({160, 100}, 20);
    EXPECT_EQ(Spur(), u"los fertig ");
}

TEST(Gestenerkennerliste, ErlaubtDemElementWasDieErkennerBrauchen) {
    struct Erkenner : GestureRecognizer {
        TERVAN_KLASSE(Erkenner, GestureRecognizer, u"Test")

    public:
        explicit Erkenner(ManipulationModes modi) : modi(modi) {}
        ManipulationModes Modi() const override { return modi; }
        void Verbinde(UIElement&) override { verbunden++; }
        void Trenne() override { verbunden--; }
        const ManipulationModes modi;
        int verbunden = 0;
    };
    using enum ManipulationModes;
    auto tafel = Neu<Tafel>();
    tafel->SetManipulationMode(TranslateX);
    auto dehner = Neu<Erkenner>(Scale | TranslateX), dreher = Neu<Erkenner>(Rotate | Scale);
    auto& erkenner = tafel->GestureRecognizers();
    erkenner.Add(dehner);
    // Goes in front of the other one, so RemoveAt(0) below takes out this one. Rotate then goes
    // with it, but Scale stays, as the remaining recognizer asks for it too.
    erkenner.Insert(0, dreher);
    EXPECT_EQ(tafel->ManipulationMode(), TranslateX | Scale | Rotate);
    erkenner.RemoveAt(0);
    EXPECT_EQ(tafel->ManipulationMode(), TranslateX | Scale);
    EXPECT_EQ(dreher->verbunden, 0);
    erkenner.Clear();
    EXPECT_EQ(tafel->ManipulationMode(), TranslateX); // its own stays
    EXPECT_EQ(dehner->verbunden, 0);
}

} // namespace
} // namespace Tervan::UI::Eingabe
