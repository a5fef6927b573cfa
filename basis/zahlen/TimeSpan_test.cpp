/*
 * Sends values through ToString and Lies and back, then reads texts that ToString wouldn't write.
 * The first table includes both ends of the range and a single negative tick, where sign and
 * overflow matter most.
 */
#include "basis/zahlen/TimeSpan.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace Tervan {

TEST(TimeSpan, TextHinUndZurueck) {
    struct {
        TimeSpan dauer;
        std::u16string text;
    } faelle[] = {
        {60s, u"00:01:00"},
        {-TimeSpan(1), u"-00:00:00.0000001"},
        {24h * 3 + 1h + 2min + 3s + 40ms, u"3.01:02:03.0400000"},
        {TimeSpan::max(), u"10675199.02:48:05.4775807"},
        {TimeSpan::min(), u"-10675199.02:48:05.4775808"},
    };
    for (auto& f : faelle) {
        EXPECT_EQ(f.dauer.ToString(), f.text);
        EXPECT_EQ(TimeSpan::Lies(f.text), f.dauer);
    }
}

TEST(TimeSpan, LesenVonKurzenUndFalschenTexten) {
    EXPECT_EQ(TimeSpan::Lies(u" 0:0:1 "), TimeSpan(1s));
    EXPECT_EQ(TimeSpan::Lies(u"1.2:3"), TimeSpan(24h + 2h + 3min));
    // A number alone means days, not hours or seconds.
    EXPECT_EQ(TimeSpan::Lies(u"-7"), TimeSpan(-24h * 7));
    EXPECT_EQ(TimeSpan::Lies(u"00:00:00.5"), TimeSpan(500ms));
    // The long ones lie just beyond the range: 10675200 days is one day too many, …4775808 one
    // tick more than max() without a minus.
    for (auto text :
         {u"", u"-", u"+1:00", u"24:00", u"1:60", u"1:00:60", u"1:", u"1.2", u"1:2:3.", u"1:2:3.12345678",
          u"1: 2", u"1:2:3:4", u"10675200", u"10675199.02:48:05.4775808", u"99999999999999999999"})
        EXPECT_EQ(TimeSpan::Lies(text), std::nullopt) << testing::PrintToString(std::u16string(text));
}

} // namespace Tervan
