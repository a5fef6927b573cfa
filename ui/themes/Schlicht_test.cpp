#include "ui/themes/Schlicht.h"

#include "ui/controls/inhalt/GroupBox.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Themes {
namespace {

TEST(Schlicht, GibtElementenOhneThemeEinAussehen) {
    Theme::SetzeStandard(Schlicht);
    auto kasten = Neu<Controls::GroupBox>();
    auto fenster = Neu<Fensterwurzel>(*kasten);
    Eingabe::EingabeVerwaltung eingabe{*fenster};
    LayoutManager::Aktualisiere(*fenster, {100, 100});
    const Ref<Media::Brush> rand = kasten->BorderBrush();
    EXPECT_TRUE(rand);
    eingabe.Verarbeite(Eingabe::EingabeEreignis::Zeiger(
        Eingabe::EingabeArt::ZeigerBewegt, 1, Eingabe::ZeigerArt::Maus, {50, 50},
        Eingabe::ZeigerTasten::Keine, Eingabe::ZeigerTasten::Keine, Eingabe::ModifierKeys::None, 0));
    EXPECT_NE(rand, kasten->BorderBrush());
}

} // namespace
} // namespace Tervan::UI::Themes
