/*
 * Runs the watcher against a real folder, once with messages from the system and once with looking
 * there itself. The callback collects on the watcher's thread, and the tests wait with Bald until
 * the expected result has come, as batches arrive late and may be split.
 */
#include "basis/dateien/Ordnerwaechter.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"

#include <mutex>

#include <unistd.h>

namespace Tervan {
namespace {

class OrdnerwaechterTest : public Probeordner, public testing::WithParamInterface<bool> {
protected:
    // Asks every 5 ms, for 30 s at most, and holds the lock while `gilt` reads what the callback
    // writes.
    bool Bald(const std::function<bool()>& gilt) {
        for (const int64_t ende = JetztMs() + 30'000; JetztMs() < ende; usleep(5'000))
            if (const std::lock_guard halt(schloss); gilt())
                return true;
        return false;
    }

    std::mutex schloss;
    bool alles = false;                    // may be different
    Ordnerwaechter::Aenderungen gemeldete; // all that have come
    // Declared last: its callback uses the members above, which must exist before it starts.
    Ordnerwaechter waechter{[this](const Ordnerwaechter::Aenderungen& neue) {
                                const std::lock_guard halt(schloss);
                                alles |= neue.empty();
                                for (const auto& [pfad, art] : neue)
                                    gemeldete[pfad] = art;
                            },
                            GetParam()};
};

TEST_P(OrdnerwaechterTest, ErzaehltWasAndereTun) {
    for (const char16_t* name : {u"alt", u"anders", u"unten/x"})
        Schreibe(name, "1");
    waechter.Beobachte(ordner);
    Schreibe(u"neu", "");
    Schreibe(u"anders", "12"); // another file takes its place
    // Lies in a subfolder that isn't watched, so it must not become a fourth entry.
    Schreibe(u"unten/x", "12");
    Loesche(In(u"alt"));
    EXPECT_TRUE(Bald([&] { return gemeldete.size() == 3; }));
    EXPECT_EQ(gemeldete[In(u"neu")], Dateiaenderung::Neu);
    // Neu or Geaendert, depending on how the change was noticed.
    EXPECT_NE(gemeldete[In(u"anders")], Dateiaenderung::Weg);
    EXPECT_EQ(gemeldete[In(u"alt")], Dateiaenderung::Weg);
}

/// Another folder or file may come by the name of one that is known.
TEST_P(OrdnerwaechterTest, FolgtDenNamen) {
    for (const char16_t* name : {u"alt", u"neu", u"unten/x"})
        Schreibe(name, "1");
    waechter.Beobachte(ordner);
    waechter.Beobachte(In(u"unten"));
    Verschiebe(In(u"neu"), In(u"alt"));
    Loesche(In(u"alt"));
    // The move makes "alt" Neu, and the deletion may fall into the same batch; the two must not
    // cancel out, since an older "alt" was there before.
    EXPECT_TRUE(Bald([&] { return gemeldete[In(u"alt")] == Dateiaenderung::Weg; }));

    Verschiebe(In(u"unten"), In(u"fort"));
    // Messages tell a renamed folder as an empty batch, while looking finds each of its files
    // gone.
    EXPECT_TRUE(Bald([&] { return alles || gemeldete[In(u"unten/x")] == Dateiaenderung::Weg; }));
    LegeOrdnerAn(In(u"unten"));
    // The name now belongs to another folder, which the system watches only when asked again.
    waechter.Beobachte(In(u"unten"));
    Schreibe(u"unten/y", "1");
    EXPECT_TRUE(Bald([&] { return gemeldete[In(u"unten/y")] == Dateiaenderung::Neu; }));
    Loesche(In(u"unten"));
    LegeOrdnerAn(In(u"unten"));
    waechter.Beobachte(In(u"unten"));
    Schreibe(u"unten/z", "1");
    EXPECT_TRUE(Bald([&] { return gemeldete[In(u"unten/z")] == Dateiaenderung::Neu; }));
}

INSTANTIATE_TEST_SUITE_P(GemeldetUndNachgesehen, OrdnerwaechterTest, testing::Bool());

} // namespace
} // namespace Tervan
