/*
 * Checks that an older text never replaces a newer one, and that nothing is written after the copy
 * was discarded.
 */
#include "app/fenster/Rettungskopie.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App {
namespace {

class RettungskopieTest : public Probeordner {};

TEST_F(RettungskopieTest, HaeltDenNeuestenTextBisErSicherIst) {
    // Leads the copies into the test's own folder, so that the counts below see no others.
    setenv("XDG_STATE_HOME", Pfad::FuerSystem(ordner).c_str(), 1);
    const auto kopien = [&] { return LiesOrdner(In(u"Tervan/Notablage")); };
    Rettungskopie kopie;
    kopie.Lege(u"/a", 2, {.Text = u"neu"});
    kopie.Lege(u"/a", 1, {.Text = u"alt"}); // from a thread that was slower
    ASSERT_EQ(kopien().size(), 1u);
    const Bytes inhalt = LiesDatei(kopien()[0].pfad, 100);
    EXPECT_TRUE(AlsZeichen(inhalt).ends_with("neu"));
    kopie.Verwirf();
    // Newer than all before, so only the discarding can keep it out.
    kopie.Lege(u"/a", 3, {.Text = u"zu spät"});
    EXPECT_TRUE(kopien().empty());
}

} // namespace
} // namespace Tervan::Studio::App
