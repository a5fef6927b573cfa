/*
 * Moves the opacity of an element with invented frame times and checks what shows after each
 * frame. Nach hands a time in milliseconds to the input manager and reads the opacity, so no test
 * waits for a real clock. The first frame after a start only fixes the start time, and the value
 * moves from the second one on. The tests at the end call the interpolations and the constructor
 * of Uebergang directly, without a window.
 */
#include "ui/core/animation/Animator.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/media/Brush.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Animation {
namespace {

using namespace std::chrono_literals;

class Ding : public FrameworkElement {
    TERVAN_KLASSE(Ding, FrameworkElement, u"Test")
};

class AnimatorTest : public testing::Test {
protected:
    Ref<Ding> wurzel = Neu<Ding>();
    Ref<Ding> ding = Neu<Ding>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*wurzel);
    // Built last, because it needs the window, which in turn needs the root.
    Eingabe::EingabeVerwaltung eingabe{*fenster};
    const Uebergang<double> langsam{100ms, Interpolationen::Zahl};

    void SetUp() override { wurzel->AddVisualChild(ding); }
    void Blende(double nach, Vorrang stufe = Vorrang::Lokal) {
        Animator::Animiere(*ding, Visual::OpacityProperty, nach, langsam, stufe);
    }
    double Nach(int64_t zeit) {
        eingabe.Takt(zeit);
        return ding->Opacity();
    }
};

TEST_F(AnimatorTest, EinWertFolgtSeinerFormel) {
    Animator::Animiere(*ding, Visual::OpacityProperty, 0,
                       Uebergang<double>(1s, Interpolationen::Zahl, Beschleunigungen::Abbremsend),
                       Vorrang::Lokal);
    for (int64_t t = 0; t < 1000; t += 50)
        EXPECT_DOUBLE_EQ(Nach(5000 + t), 1 - (1 - std::pow(1 - t / 1000.0, 3)));
    EXPECT_FALSE(eingabe.Takt(6000));
    EXPECT_EQ(ding->Opacity(), 0);
}

TEST_F(AnimatorTest, EinNeuesZielUebernimmtDenLauf) {
    Blende(0);
    Nach(0);
    EXPECT_DOUBLE_EQ(Nach(50), 0.5);
    // The same target leaves the run and its start alone; a restart would still show 0.5 at 60.
    Blende(0); // on its way already
    EXPECT_DOUBLE_EQ(Nach(60), 0.4);
    // The run goes on from 0.4 and takes its new start from the frame at 70. At 120 it is halfway:
    // 0.4 + 0.6 * 0.5 = 0.7.
    Blende(1);
    Nach(70);
    EXPECT_DOUBLE_EQ(Nach(120), 0.7);
    EXPECT_DOUBLE_EQ(Nach(170), 1);
    EXPECT_FALSE(eingabe.Takt(180));
}

TEST_F(AnimatorTest, DieStufeAnimationVerschwindetAmEnde) {
    Blende(0, Vorrang::Animation);
    ding->SetOpacity(0.8); // the local value is above it
    Nach(0);
    EXPECT_EQ(Nach(50), 0.8);
    Nach(100);
    // The end of the run has cleared its level, so without the local value the default 1 shows. A
    // target left behind would show 0.
    ding->ClearValue(Visual::OpacityProperty);
    EXPECT_EQ(ding->Opacity(), 1);
}

TEST_F(AnimatorTest, WerMittenInEinemBildNeuBeginntLaeuftEinmal) {
    int schritte = 0;
    Blende(0);
    Nach(0);
    ding->Abonniere(Visual::OpacityProperty, [&](TervanObject&, double, double wert) {
        if (schritte++ == 0) { // stops the run and begins another
            Animator::Animiere(*ding, Visual::OpacityProperty, 1,
                               Uebergang<double>(0ms, Interpolationen::Zahl), Vorrang::Lokal);
            // The jump to 1 has removed the old run, so this one is new and goes from 1 to 0.5.
            // The current frame walks over a copy of the list and does not reach it; its first
            // frame is the one at 60.
            Blende(0.5);
        }
        EXPECT_GE(wert, 0.5);
    });
    Nach(50);
    EXPECT_EQ(Nach(60), 1);
    EXPECT_EQ(Nach(110), 0.75);
    EXPECT_EQ(Nach(160), 0.5);
    EXPECT_FALSE(eingabe.Takt(170));
}

TEST_F(AnimatorTest, WerDasFensterVerlaesstIstSofortAmZiel) {
    Blende(0.25);
    Nach(0);
    Nach(50);
    wurzel->RemoveVisualChild(ding.get());
    EXPECT_EQ(ding->Opacity(), 0.25);
    // Without a window there is no animator, and the target is written at once.
    Blende(0.5);
    EXPECT_EQ(ding->Opacity(), 0.5);
    EXPECT_FALSE(eingabe.Takt(60));
}

TEST_F(AnimatorTest, WasAngehaltenIstKommtBeimVerlassenNichtWieder) {
    Blende(0.25);
    // The value is still 1, so the run is removed rather than turned round. With no frame since,
    // it still stands in the list, and leaving must pass over it instead of writing 0.25.
    Blende(1); // back before the first frame
    wurzel->RemoveVisualChild(ding.get());
    EXPECT_EQ(ding->Opacity(), 1);
}

TEST_F(AnimatorTest, EinFehlerLaesstNichtsAufHalbemWeg) {
    // Static, so that the lambda needs no capture and still converts to a function pointer.
    static bool wirf;
    const Uebergang<double> fehlerhaft(100ms, [](const double& von, const double& nach, double t) {
        return wirf ? throw InvalidOperationException(u"nein") : Interpolationen::Zahl(von, nach, t);
    });
    // After the failure the level Animation is cleared and the default 1 shows; the local level
    // gets its target 0.
    for (const auto& [stufe, ende] : {std::pair(Vorrang::Animation, 1.0), std::pair(Vorrang::Lokal, 0.0)}) {
        wirf = false;
        Animator::Animiere(*ding, Visual::OpacityProperty, 0, fehlerhaft, stufe);
        Nach(0);
        EXPECT_DOUBLE_EQ(Nach(30), 0.7);
        wirf = true;
        EXPECT_THROW(Nach(60), InvalidOperationException);
        EXPECT_EQ(ding->Opacity(), ende);
        EXPECT_FALSE(eingabe.Takt(70));
    }
}

TEST_F(AnimatorTest, EinRueckrufDarfNeuBeginnen) {
    int wechsel = 0;
    ding->Abonniere(Visual::OpacityProperty, [&](TervanObject&, double, double neu) {
        // Called while the frame writes the final 0. The run is still in the map and is taken
        // over, and its changed generation keeps the frame from removing it afterwards.
        if (neu == 0 && wechsel++ == 0)
            Blende(1);
    });
    Blende(0);
    Nach(0);
    EXPECT_EQ(Nach(100), 0);
    Nach(200);
    EXPECT_DOUBLE_EQ(Nach(250), 0.5);
}

TEST(Interpolationen, FarbenMischenWieLicht) {
    using Media::Color;
    // The transparent side has no weight, so its 9s leave no trace; alpha 127.5 rounds to the even
    // 128.
    EXPECT_EQ(Interpolationen::Farbe({0, 9, 9, 9}, {255, 200, 100, 50}, 0.5), (Color{128, 200, 100, 50}));
    EXPECT_EQ(Interpolationen::Farbe({255, 0, 0, 0}, {255, 255, 255, 255}, 0.25), (Color{255, 64, 64, 64}));
    Ref<Media::Brush> rot = Neu<Media::SolidColorBrush>(Color{255, 255, 0, 0});
    auto halb = Interpolationen::Pinsel(rot, nullptr, 0.5);
    EXPECT_EQ(Als<Media::SolidColorBrush>(halb)->Color(), (Color{128, 255, 0, 0}));
}

TEST(Uebergang, BrauchtEineDauerUndEineInterpolation) {
    Uebergang<double>(60s, Interpolationen::Zahl);
    EXPECT_EQ(Fehlertext([] { Uebergang<double>(TimeSpan(600'000'001), Interpolationen::Zahl); }),
              "ArgumentOutOfRangeException dauer: Die Dauer muss zwischen 0 und 00:01:00 liegen.");
    EXPECT_EQ(Fehlertext([] { Uebergang<double>(60s, nullptr); }),
              "ArgumentNullException interpolation: Der Wert darf nicht fehlen.");
}

} // namespace
} // namespace Tervan::UI::Animation
