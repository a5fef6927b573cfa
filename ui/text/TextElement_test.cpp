#include "ui/text/TextElement.h"

#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/zahlen/Zahl.h"
#include "global/fonts/Testschrift.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/Brush.h"
#include "ui/text/Projektschriften.h"

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

TEST(TextElement, OhneAngabenGiltDasTheme) {
    auto element = Neu<FrameworkElement>();
    EXPECT_EQ(TextElement::WirksameGroesse(*element), 14);
    for (auto [angabe, gilt] : {std::pair(20.0, 20.0), {20'000, 10'000}, {-3, 14}}) {
        element->Resources().Setze(Theme::Schriftgroesse, angabe);
        EXPECT_EQ(TextElement::WirksameGroesse(*element), gilt);
    }
    const Ref<Media::Brush> rot = Neu<Media::SolidColorBrush>(Media::Color{255, 255, 0, 0});
    EXPECT_NE(TextElement::WirksamerVordergrund(*element), nullptr);
    element->Resources().Setze(Theme::Textfarbe, rot);
    EXPECT_EQ(TextElement::WirksamerVordergrund(*element), rot);
}

TEST(TextElement, WaehltDieSchriftNachAllenEigenschaften) {
    auto element = Neu<FrameworkElement>();
    auto merkmale = [&] { return TextElement::LoeseSchrift(*element)->Merkmale(); };
    element->Resources().Setze(Theme::Schriftfamilie, u"Noto Sans");
    EXPECT_EQ(merkmale().Familie, u"Noto Sans");
    TextElement::SetFontWeight(*element, 700);
    EXPECT_EQ(merkmale().Gewicht, 700);
    TextElement::SetFontStyle(*element, FontStyle::Italic);
    EXPECT_TRUE(merkmale().Kursiv);
    TextElement::SetFontFamily(*element, u"Gibt es nicht");
    EXPECT_FALSE(merkmale().Familie.empty());
}

TEST(Projektschriften, LadenSichNebenDenInstallierten) {
    const auto ressourcen = Pfad::Verbinde(Pfad::Verbinde(Zwischenordner(), u"test"), ZufallsId());
    const auto ordner = Pfad::Verbinde(ressourcen, u"TervanUI.Schrift");
    LegeOrdnerAn(ordner);
    auto lege = [&](int nummer, const Bytes& inhalt) {
        std::ofstream(Pfad::FuerSystem(Pfad::Verbinde(ordner, ZahlText(1000 + nummer))))
            .write(reinterpret_cast<const char*>(inhalt.data()), std::streamsize(inhalt.size()));
    };
    auto bibliothek = Neu<Media::Schriftbibliothek>(1000, 10, 20);
    Projektschriften::Verbinde(bibliothek);

    const Bytes schrift = Global::Fonts::Testschrift().Datei();
    lege(0, schrift);
    lege(1, {});
    std::filesystem::resize_file(Pfad::FuerSystem(Pfad::Verbinde(ordner, u"1001")), (64 << 20) + 1);
    lege(2, schrift);
    Projektschriften::FuegeHinzu(ressourcen);
    using Media::SchriftMeldung;
    EXPECT_EQ(bibliothek->Meldungen(),
              (std::vector<SchriftMeldung>{{u"TervanUI.Schrift/1001", u"Grösser als 64 MB; übergangen."}}));
    EXPECT_EQ(Projektschriften::LadeIn(ressourcen, *bibliothek), 2);

    for (int i = 3; i <= 256; i++)
        lege(i, {});
    Projektschriften::LadeIn(ressourcen, *bibliothek);
    EXPECT_EQ(bibliothek->Meldungen().back(),
              (SchriftMeldung{ressourcen, u"Mehr als 256 Schriften im Projekt; die weiteren werden "
                                          u"übergangen."}));
    EXPECT_EQ(Projektschriften::LadeIn(u"/gibt/es/nicht", *bibliothek), 0);
    std::filesystem::remove_all(Pfad::FuerSystem(ressourcen));
}

} // namespace
} // namespace Tervan::UI::Controls
