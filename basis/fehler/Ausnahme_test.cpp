/*
 * Checks how a thrown object becomes a description: an ArgumentNullException with its argument,
 * std::bad_alloc with a German text, an int as unknown, and nothing thrown as an empty text.
 */
#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>
#include <new>

namespace Tervan {
namespace {

TEST(Ausnahme, AuchFremdeFehlerLassenSichBeschreiben) {
    EXPECT_EQ(Fehlertext([] { throw ArgumentNullException(u"kind"); }),
              "ArgumentNullException kind: Der Wert darf nicht fehlen.");
    EXPECT_EQ(Fehlertext([] { throw std::bad_alloc(); }), "std::bad_alloc: Der Speicher reicht nicht.");
    EXPECT_EQ(Fehlertext([] { throw 5; }), "unbekannt: Ein unbekannter Fehler ist aufgetreten.");
    EXPECT_EQ(Fehlertext([] {}), "");
    // Nachricht and what() put the argument in brackets at the end, while Fehlertext puts it
    // behind the type.
    EXPECT_EQ(Beschreibe(std::make_exception_ptr(ArgumentNullException(u"kind"))).Nachricht,
              u"Der Wert darf nicht fehlen. (kind)");
    EXPECT_STREQ(ArgumentNullException(u"kind").what(), "Der Wert darf nicht fehlen. (kind)");
}

} // namespace
} // namespace Tervan
