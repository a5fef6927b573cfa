/*
 * Checks how names lead to cultures, with fallbacks to the language and to de-DE, and that nested
 * changes end in order.
 */
#include "basis/zahlen/Kultur.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Kultur, NachNamen) {
    struct {
        std::u16string_view gesucht, gefunden;
    } faelle[] = {{u"de-CH", u"de-CH"}, {u"EN-us", u"en-US"}, {u"fr", u"fr-FR"},
                  {u"it-SM", u"it-IT"}, {u"he-IL", u"de-DE"}, {u"", u"de-DE"}};
    for (auto& f : faelle)
        EXPECT_EQ(Kultur::Fuer(f.gesucht).Name, f.gefunden);
}

TEST(Kultur, WechselGiltBisZumEnde) {
    Kulturwechsel aussen(u"en-US");
    {
        // The table has no he-IL: the name is kept for the interface, while numbers fall back to
        // the German comma.
        Kulturwechsel innen(u"he-IL");
        EXPECT_EQ(Kultur::Oberflaeche(), u"he-IL");
        EXPECT_EQ(Kultur::Aktuell().Dezimal, u",");
    }
    EXPECT_EQ(Kultur::Aktuell().Name, u"en-US");
}

} // namespace Tervan
