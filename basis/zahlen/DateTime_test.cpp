/*
 * Checks DateTime at the ends of its calendar, in month arithmetic and as text, and Ortszeit
 * across a change of the clocks. The last test changes TZ for the whole process, so it takes the
 * variable back at its end.
 */
#include "basis/zahlen/DateTime.h"

#include "basis/zahlen/Ortszeit.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace Tervan {

using namespace std::chrono_literals;

TEST(DateTime, RechnetBisAnDieEndenDesKalenders) {
    static_assert(DateTime(1, 1, 1) == DateTime::Min() &&
                  DateTime(2000, 2, 29).Wochentag() == DayOfWeek::Tuesday);
    const DateTime silvester(9999, 12, 31), schalttag(2024, 2, 29, 90min);
    EXPECT_EQ(DateTime::Max().Datum(), silvester);
    EXPECT_FALSE(silvester.PlusTage(1) || silvester.PlusMonate(1) || DateTime::Min().PlusTage(-1) ||
                 DateTime::Min().PlusMonate(-1) || DateTime::Max().Plus(TimeSpan(1)));
    // 2025 has no 29 February, so the day drops to 28 while the time of day stays.
    EXPECT_EQ(schalttag.PlusMonate(12), DateTime(2025, 2, 28, 90min));
    EXPECT_EQ(schalttag.PlusMonate(-1), DateTime(2024, 1, 29, 90min));
    EXPECT_EQ(DateTime(2024, 1, 31).PlusMonate(1), DateTime(2024, 2, 29));
}

TEST(DateTime, GehtAlsTextHinUndHer) {
    for (const char16_t* text : {u"2026-12-24", u"0001-01-01", u"2024-02-29T14:05:09"})
        EXPECT_EQ(DateTime::Lies(text)->ToString(), text);
    EXPECT_EQ(DateTime::Lies(u"2024-02-29T14:05"), DateTime(2024, 2, 29, 14h + 5min));
    // Refused in turn for length, a missing leap day, month 13, length again, hour 24, the space
    // instead of T and the year 0.
    for (const char16_t* text : {u"", u"2023-02-29", u"2026-13-01", u"2026-1-1", u"2026-12-24T24:00",
                                 u"2026-12-24 14:05", u"0000-01-01"})
        EXPECT_FALSE(DateTime::Lies(text));
}

/// Chile puts its clocks forward at midnight, so a day begins at 1:00.
TEST(Ortszeit, FindetDenNaechstenTagAuchOhneMitternacht) {
    // Summer time starts here on the first Saturday of September at 24:00, in 2026 on the 5th, so
    // an hour after 23:00 it is 1:00.
    setenv("TZ", "<-04>4<-03>,M9.1.6/24,M4.1.6/24", 1);
    tzset();
    {
        const Zeithalt halt(1'788'663'600); // 5.9.2026, 23:00
        EXPECT_EQ(Ortszeit::Jetzt(), DateTime(2026, 9, 5, 23h));
        EXPECT_EQ(Ortszeit::BisMorgen(), TimeSpan(1h));
    }
    const Zeithalt halt(1'788'663'600 + 3600);
    EXPECT_EQ(Ortszeit::Jetzt(), DateTime(2026, 9, 6, 1h));
    EXPECT_EQ(Ortszeit::BisMorgen(), TimeSpan(23h));
    unsetenv("TZ");
    tzset();
}

} // namespace Tervan
