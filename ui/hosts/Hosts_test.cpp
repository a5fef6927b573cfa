/*
 * Checks the edges of three small rules: window sizes, dark system colours and the desktop's name.
 */
#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/PlattformMerkmale.h"
#include "ui/hosts/Systemfarben.h"

#include <cstdlib>

#include <gtest/gtest.h>

namespace Tervan::UI::Hosts {
namespace {

TEST(Hosts, WindowsHavePossibleSizes) {
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    // NaN takes the default of 800, while 0.5 is a number and is raised to 1.
    EXPECT_EQ((FensterOptionen{{}, NaN, 0.5}.BegrenzteGroesse()), (Media::Size{800, 1}));
    EXPECT_EQ((FensterOptionen{{}, 250'000, NaN}.BegrenzteGroesse()), (Media::Size{100'000, 600}));
}

TEST(Hosts, DarkIsLessThanMidGrey) {
    for (auto [grau, dunkel] : {std::pair(uint8_t(0), true), {127, true}, {128, false}, {255, false}})
        EXPECT_EQ((Themes::Systemfarben{.Fenster = {255, grau, grau, grau}}.IstDunkel()), dunkel)
            << int(grau);
}

TEST(Hosts, DesktopComesFromTheFirstNameThatSaysSomething) {
    setenv("XDG_CURRENT_DESKTOP", "  ", 1);
    // The blank name before it is skipped, and the leading space here is kept. Once this one is
    // unset, just the blank is left and Desktop is empty.
    setenv("DESKTOP_SESSION", " xfce", 1);
    setenv("TERVAN_UI_THEME", " dunkel ", 1);
    auto merkmale = Themes::PlattformMerkmale::Aktuell();
    EXPECT_EQ(merkmale.Desktop, u" xfce");
    EXPECT_EQ(merkmale.ThemeAngabe, u" dunkel ");
    unsetenv("DESKTOP_SESSION");
    EXPECT_EQ(Themes::PlattformMerkmale::Aktuell().Desktop, std::nullopt);
}

} // namespace
} // namespace Tervan::UI::Hosts
