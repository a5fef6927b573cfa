/*
 * Checks what gradients do with their stops and which input they refuse. The first test builds
 * axial gradients and compares the stops as text; the second runs a table of faulty calls and
 * compares message and parameter name. Both go through the public factories, so the normalising is
 * tested only by its results.
 */
#include "global/grafik/Verlauf.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Grafik {
namespace {

using Stopps = std::vector<ColorStop>;

// Shows only the first component, which is enough for the grey stops used here. Each stop leaves a
// space behind it, also the last, as the expected texts do.
std::string Text(const Verlauf& verlauf) {
    std::ostringstream text;
    for (const ColorStop& s : verlauf.Stopps)
        text << s.Position << ':' << s.Components[0] << ' ';
    return text.str();
}

TEST(Verlauf, OrdnetStoppsUndErgaenztDieEnden) {
    // In the third entry 1.5 and -0.5 are clamped to the ends, so no stop is added, and the
    // components 2 and NaN become 1 and 0. The pair at 0.5 stays in the given order, 0.3 before
    // 0.2.
    const std::pair<Stopps, std::string_view> faelle[] = {
        {{{0.2, {0.1}}, {0.8, {0.9}}}, "0:0.1 0.2:0.1 0.8:0.9 1:0.9 "},
        {{{0.7, {1}}, {0.3, {0}}}, "0:0 0.3:0 0.7:1 1:1 "},
        {{{0.5, {0.3}}, {0.5, {0.2}}, {1.5, {2}}, {-0.5, {NAN}}}, "0:0 0.5:0.3 0.5:0.2 1:1 "},
    };
    for (auto& [stopps, text] : faelle)
        EXPECT_EQ(Text(*Verlauf::Achse(0, 0, 1, 1, Farbraum::DeviceGray(), stopps, true, true)), text);
}

TEST(Verlauf, NimmtNurWasSichZeichnenLaesst) {
    const Stopps zwei = {{0, {0}}, {1, {1}}};
    // The stops are taken by value, so `zwei` is unchanged for the next entry.
    auto kreis = [&](double r0, double x1, Stopps stopps, const std::shared_ptr<const Farbraum>& farbraum) {
        Verlauf::Kreis(0, 0, r0, x1, 0, 1, farbraum, std::move(stopps), true, true);
    };
    // The second entry has two faults, a negative r0 and a NaN x1. It expects x1, which pins down
    // that finiteness is checked before the sign.
    struct {
        std::function<void()> tue;
        std::u16string_view parameter, meldung;
    } faelle[] = {
        {[&] { kreis(-1, 0, zwei, Farbraum::DeviceGray()); }, u"r0",
         u"Ein Kreisradius darf nicht negativ sein."},
        {[&] { kreis(-1, NAN, zwei, Farbraum::DeviceGray()); }, u"x1",
         u"Die Geometrie eines Verlaufs muss endlich sein (weder NaN noch unendlich) — sonst stuende „NaN\" "
         u"im "
         u"Content-Stream."},
        {[&] {
             kreis(0, 0, {{0, {0}}}, Farbraum::DeviceGray());
         },
         u"stops", u"Ein Verlauf braucht mindestens zwei Farbstopps; angegeben sind 1."},
        {[&] { kreis(0, 0, zwei, Farbraum::DeviceRGB()); }, u"stops",
         u"Der Farbraum hat 3 Komponenten, ein Farbstopp hat aber 1."},
        {[&] { kreis(0, 0, zwei, nullptr); }, u"colorSpace", u"Der Wert darf nicht fehlen."},
        {[&] { ColorStop(INFINITY, {1}); }, u"position",
         u"Die Position eines Farbstopps muss endlich sein (weder NaN noch unendlich)."},
        {[&] { ColorStop(0, {}); }, u"components", u"Ein Farbstopp braucht mindestens eine Komponente."},
    };
    for (auto& f : faelle)
        try {
            f.tue();
            ADD_FAILURE() << NachUtf8(f.meldung);
        } catch (const ArgumentException& fehler) {
            EXPECT_EQ(NachUtf8(fehler.Nachricht()), NachUtf8(f.meldung));
            EXPECT_EQ(fehler.Parameter(), f.parameter);
        }
    // Any name can be constructed; only asking for the components fails.
    EXPECT_THROW(GeraeteFarbraum(u"DeviceN").Komponenten(), InvalidOperationException);
}

} // namespace
} // namespace Tervan::Global::Grafik
