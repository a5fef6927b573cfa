#include "ui/hosts/PlattformMerkmale.h"
#include "ui/hosts/Systemfarben.h"

#include <cstdlib>

#include <gtest/gtest.h>

namespace Tervan::UI::Themes {
namespace {

TEST(Systemfarben, DarkIsLessThanMidGrey) {
    for (auto [grau, dunkel] : {std::pair(uint8_t(0), true), {127, true}, {128, false}, {255, false}})
        EXPECT_EQ((Systemfarben{.Fenster = {255, grau, grau, grau}}.IstDunkel()), dunkel) << int(grau);
}

TEST(PlattformMerkmale, DesktopComesFromTheFirstNameThatSaysSomething) {
    setenv("XDG_CURRENT_DESKTOP", "  ", 1);
    setenv("DESKTOP_SESSION", " xfce", 1);
    setenv("TERVAN_UI_THEME", " dunkel ", 1);
    auto merkmale = PlattformMerkmale::Aktuell();
    EXPECT_EQ(merkmale.Desktop, u" xfce");
    EXPECT_EQ(merkmale.ThemeAngabe, u" dunkel ");
    unsetenv("DESKTOP_SESSION");
    EXPECT_EQ(PlattformMerkmale::Aktuell().Desktop, std::nullopt);
}

} // namespace
} // namespace Tervan::UI::Themes
