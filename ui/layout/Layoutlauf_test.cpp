/*
 * Checks layout passes in which something goes wrong or changes on the way: a child that changes
 * another while being measured, a panel arranged in less room than it was measured for, and a
 * child that throws. Stoerer supplies the disturbance through Tue. The expected positions show
 * what one pass makes of it.
 */
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Layout {
namespace {

/// Does something while it is measured.
class Stoerer : public Klotz {
    TERVAN_KLASSE(Stoerer, Klotz, u"Test")

public:
    using Klotz::Klotz;
    std::function<void()> Tue;

protected:
    // Tue runs before the measure is counted, so one that throws leaves Messungen as it was.
    Size MeasureOverride(Size verfuegbar) override {
        if (Tue)
            Tue();
        return Klotz::MeasureOverride(verfuegbar);
    }
};

TEST(Layoutlauf, WerNachDemMessenWaechstVerdraengtDieAnderen) {
    auto erstes = K(4, 10);
    auto zweites = K<Stoerer>(6, 10);
    // The first child has already been measured at 4 by then. A single call of Lagen has to notice
    // the change and move the second child to 12.
    zweites->Tue = [&] { erstes->SetMinWidth(12); };
    EXPECT_EQ(Lagen(*Tafel<HorizontalStackLayout>({erstes, zweites}), 50, 10), "0 0 12 10, 12 0 6 10");
}

TEST(Layoutlauf, WerWenigerBekommtRichtetSichDanach) {
    auto absatz = K<Absatz>(100, 10);
    auto eng = Tafel<StackPanel>({absatz});
    eng->Measure({Unendlich, Unendlich});
    eng->Arrange({0, 0, 50, 100});
    EXPECT_EQ(absatz->Lage().Width, 50);
    EXPECT_EQ(eng->DesiredSize().Width, 100) << "its parent reckons with the same figures next time";
    const int messungen = absatz->Messungen;
    // The same measure and arrange again must find their results kept, although the arranged width
    // differs from the measured one.
    eng->Measure({Unendlich, Unendlich});
    eng->Arrange({0, 0, 50, 100});
    EXPECT_EQ(absatz->Messungen, messungen);
    eng->Arrange({0, 0, 200, 100});
    EXPECT_EQ(absatz->Lage().Width, 200);
}

TEST(Layoutlauf, WerScheitertVerliertNurSeinenPlatz) {
    // Has to exist before the layout, as it collects the report and marks it as handled.
    Meldungen meldungen;
    auto kaputt = K<Stoerer>(10, 10);
    kaputt->Tue = [] { throw InvalidOperationException(u"kaputt"); };
    auto stapel = Tafel<StackPanel>({kaputt, K(10, 20)});
    // The failed child counts as 0 high, so the next one moves up, but it still gets the full
    // width.
    EXPECT_EQ(Lagen(*stapel, 30, 100), "0 0 30 0, 0 0 30 20");
    EXPECT_EQ(meldungen.Texte.size(), 1u);
    kaputt->Tue = nullptr;
    // Setting Tue tells the layout nothing, so the child has to ask for the new measure itself.
    kaputt->InvalidateMeasure();
    EXPECT_EQ(Lagen(*stapel, 30, 100), "0 0 30 10, 0 10 30 20");
}

} // namespace
} // namespace Tervan::UI::Layout
