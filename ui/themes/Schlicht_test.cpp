#include "ui/themes/Schlicht.h"

#include "ui/controls/inhalt/GroupBox.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Themes {
namespace {

TEST(Schlicht, GibtElementenOhneThemeEinAussehen) {
    Theme::SetzeStandard(Schlicht);
    auto kasten = Neu<Controls::GroupBox>();
    const Hosts::Probefenster fenster(kasten, 100, 100);
    fenster->Bild();
    const Ref<Media::Brush> rand = kasten->BorderBrush();
    EXPECT_TRUE(rand);
    fenster->Bewege({50, 50});
    EXPECT_NE(rand, kasten->BorderBrush());
}

} // namespace
} // namespace Tervan::UI::Themes
