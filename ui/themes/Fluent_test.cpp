#include "ui/themes/Fluent.h"

#include "ui/themes/Farben.h"
#include "ui/themes/Masse.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Themes {
namespace {

uint32_t Argb(Theme& theme, const Farbschluessel& schluessel) {
    const Ref<Media::Brush> pinsel = theme.Ressourcen->TryGet(schluessel).value();
    const Media::Color c = static_cast<Media::SolidColorBrush&>(*pinsel).Color();
    return uint32_t(c.A) << 24 | uint32_t(c.R) << 16 | uint32_t(c.G) << 8 | c.B;
}

TEST(Fluent, LeitetDenAkzentAbUndAllesWasIhmFolgt) {
    const Media::Color blau{255, 0x12, 0x34, 0x56};
    struct Fall {
        Ref<Theme> theme;
        uint32_t Akzent, Ueber, Text;
    };
    for (const Fall& fall : {Fall{&Fluent::Hell(), 0xFF005FB8, 0xE6005FB8, 0xE4000000},
                             Fall{&Fluent::Dunkel(), 0xFF60CDFF, 0xE660CDFF, 0xFFFFFFFF},
                             Fall{Fluent::Erzeuge(false, blau), 0xFF0E2A45, 0xE60E2A45, 0xE4000000},
                             Fall{Fluent::Erzeuge(true, blau), 0xFFA0AEBB, 0xE6A0AEBB, 0xFFFFFFFF}}) {
        EXPECT_EQ(Argb(*fall.theme, Farben::Akzent), fall.Akzent);
        EXPECT_EQ(Argb(*fall.theme, Farben::AkzentUeber), fall.Ueber);
        EXPECT_EQ(Argb(*fall.theme, Theme::Textfarbe), fall.Text);
        EXPECT_EQ(fall.theme->Ressourcen->TryGet(Farben::ZeileMarke),
                  fall.theme->Ressourcen->TryGet(Farben::Akzent))
            << "the very brush";
        EXPECT_EQ(fall.theme->Ressourcen->TryGet(Masse::Schaltflaechenhoehe), 32);
    }
}

TEST(Fluent, TextAufDemAkzentIstLesbar) {
    for (const auto& [dunkel, akzent, text] :
         {std::tuple{false, Media::Color{255, 0x00, 0x5F, 0xB8}, 0xFFFFFFFF},
          {false, {255, 0xF9, 0xD7, 0x1C}, 0xFF000000},
          {true, {255, 0x00, 0x5F, 0xB8}, 0xFF000000}})
        EXPECT_EQ(Argb(*Fluent::Erzeuge(dunkel, akzent), Farben::TextAufAkzent), text);
}

TEST(Fluent, BautNurWasEsNochNichtGibt) {
    EXPECT_EQ(Fluent::Erzeuge(false, {}, u"  "), &Fluent::Hell());
    EXPECT_EQ(Fluent::Erzeuge(true, {}, u"Segoe UI Variable"), &Fluent::Dunkel());
    EXPECT_EQ(&Theme::Standard(), &Fluent::Hell());
    const auto erstes = Fluent::Erzeuge(false, {}, u"Noto Sans");
    EXPECT_NE(erstes, &Fluent::Hell());
    for (uint8_t i = 0; i < 15; i++)
        Fluent::Erzeuge(false, Media::Color{255, i, 0, 0});
    EXPECT_EQ(Fluent::Erzeuge(false, {}, u"Noto Sans"), erstes);
    Fluent::Erzeuge(false, Media::Color{255, 15, 0, 0});
    EXPECT_NE(Fluent::Erzeuge(false, {}, u"Noto Sans"), erstes) << "16 are kept";
}

} // namespace
} // namespace Tervan::UI::Themes
