/*
 * Tests the direction of languages and the rule that a failure is reported once per signal. The
 * second test counts the calls of one handler across several signals, so its steps depend on their
 * order.
 */
#include "ui/core/Anwendung.h"

#include "basis/proben/Testfehler.h"
#include "basis/zahlen/Kultur.h"
#include "ui/core/SignalArgs.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

TEST(Anwendung, SprachenHabenEineSchreibrichtung) {
    for (std::u16string_view name : {u"ar-SA", u"AR", u"iw", u"sd_Arab", u"uz-Arab-AF"})
        EXPECT_TRUE(Anwendung::RichtungDerSprache(name)) << NachUtf8(name);
    // Comes to 86 characters, one above the limit, and so is refused although it begins with ar.
    const std::u16string lang = u"ar-" + std::u16string(83, u'x');
    for (std::u16string_view name : {u"en-US", u"zh-Hant-TW", u"ks-Deva", u"", u"-ar", lang.c_str()})
        EXPECT_FALSE(Anwendung::RichtungDerSprache(name)) << NachUtf8(name);

    Kulturwechsel hebraeisch(u"he-IL");
    EXPECT_EQ(Anwendung::WirksameFlowDirection(), FlowDirection::RightToLeft);
    Kulturwechsel deutsch(u"de-DE");
    EXPECT_EQ(Anwendung::WirksameFlowDirection(), FlowDirection::LeftToRight);
}

TEST(Anwendung, EinFehlerWirdJeSignalEinmalGemeldet) {
    int meldungen = 0;
    bool nimmt = false;
    Rueckruf<UnbehandelteAusnahmeEventArgs&> handler([&](UnbehandelteAusnahmeEventArgs& args) {
        meldungen++;
        args.Handled = nimmt;
    });
    auto fehler = std::make_exception_ptr(InvalidOperationException());
    EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
    Anwendung::UnhandledException += handler;

    // Outside a signal each call stands alone, hence two reports.
    EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
    EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
    EXPECT_EQ(meldungen, 2);
    {
        SignalArgs::Bereich signal;
        EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
        nimmt = true;
        // Same signal: the handler is not asked again, so its new willingness changes nothing.
        EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
        EXPECT_EQ(meldungen, 3);
    }
    EXPECT_TRUE(Anwendung::MeldeAusnahme(fehler));
    {
        SignalArgs::Bereich signal;
        // Marked beforehand, the failure never reaches the handler, and the count stays at 4.
        SignalArgs::MerkeUnbehandelt(fehler);
        EXPECT_FALSE(Anwendung::MeldeAusnahme(fehler));
    }
    EXPECT_EQ(meldungen, 4);
    // The event is static and would outlive the locals that the handler refers to.
    Anwendung::UnhandledException -= handler;
}

} // namespace
} // namespace Tervan::UI
