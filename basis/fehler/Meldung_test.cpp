/*
 * Checks German number texts in Verbinde and the places in Formatiere: an inserted "{1}" stays as
 * it is, and so does {2} without a value.
 */
#include "basis/fehler/Meldung.h"

#include "basis/zahlen/Kultur.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Meldung, WerteInTexten) {
    Kulturwechsel deutsch(u"de-DE");
    EXPECT_EQ(Verbinde(u"Der Wert ", 0.5, u" liegt nicht in 1 … ", 1048576, u"."),
              u"Der Wert 0,5 liegt nicht in 1 … 1048576.");
    EXPECT_EQ(Formatiere(u"{1} von {0}: {{0}} {2} {x} {", 10, std::u16string(u"{1}")),
              u"{1} von 10: {10} {2} {x} {");
}

} // namespace Tervan
