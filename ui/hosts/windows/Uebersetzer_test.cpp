#include "ui/hosts/windows/Uebersetzer.h"

#include "plattform/win32/Testanzeige.h"
#include "plattform/win32/Win32.h"
#include "ui/hosts/windows/WindowsZeiger.h"
#include "ui/hosts/windows/Zeichenpuffer.h"
#include "ui/media/raster/PixelFlaeche.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Hosts::Windows {
namespace {

using namespace Uebersetzer;
using Eingabe::EingabeArt;
using Eingabe::ZeigerTasten;

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();

TEST(Uebersetzer, Lengths) {
    for (auto [dpi, skalierung] : {std::pair(0u, 1.0), {24u, 0.25}, {120u, 1.25}, {2000u, 16.0}})
        EXPECT_EQ(SkalierungAusDpi(dpi), skalierung) << dpi;
    for (auto [laenge, pixel] : {std::pair(0.4, 1), {2.5, 2}, {3.5, 4}, {1e9, 32767}, {NaN, 1}})
        EXPECT_EQ(Pixel(laenge), pixel) << laenge;
    EXPECT_EQ(InEinheiten({3, 4}, NaN), (Point{3, 4}));
    EXPECT_EQ(GroesseAusWmSize(0xFFFF'0002, 2), (Size{1, 32767.5}));
}

TEST(Uebersetzer, Mouse) {
    // Dragged out of the window to the left.
    auto e = Maus(Win32::WM_MOUSEMOVE, Win32::MK_LBUTTON | Win32::MK_SHIFT, 20 << 16 | uint16_t(-10), 2,
                  ModifierKeys::Alt | ModifierKeys::Control, 7);
    EXPECT_EQ(e->Art, EingabeArt::ZeigerBewegt);
    EXPECT_EQ(e->Position, (Point{-5, 10}));
    EXPECT_EQ(e->Tasten, ZeigerTasten::Links);
    EXPECT_EQ(e->Druck, 0.5f);
    EXPECT_EQ(e->Modifikatoren, ModifierKeys::Alt | ModifierKeys::Shift);
    EXPECT_EQ(Maus(Win32::WM_XBUTTONDOWN, 2 << 16, 0, 1, {}, 0)->GeaenderteTaste, ZeigerTasten::X2);

    EXPECT_EQ(Rad(Win32::WM_MOUSEWHEEL, uintptr_t(uint16_t(-240)) << 16, {}, 1, {}, 0)->RadY, -2);
    EXPECT_EQ(Rad(Win32::WM_MOUSEHWHEEL, 60 << 16, {}, 1, {}, 0)->RadX, 0.5);
}

TEST(Uebersetzer, Pens) {
    for (auto [druck, erwartet] : {std::pair(512u, 0.5f), {1024u, 1.0f}, {2048u, 1.0f}})
        EXPECT_EQ(Stiftdruck(Win32::PEN_MASK_PRESSURE, druck, true), erwartet) << druck;
    EXPECT_EQ(Stiftdruck(0, 100, true), 0.5f);
    EXPECT_EQ(Stiftdruck(0, 100, false), 0);
}

TEST(Uebersetzer, Keys) {
    struct {
        uint32_t Virtuelle;
        intptr_t LParam;
        Key Erwartet;
    } const faelle[] = {
        {0x10, 0x36 << 16, Key::RightShift},
        {0x10, 0x2A << 16, Key::LeftShift},
        {0x12, 1 << 24, Key::RightAlt},
        {'0', 0, Key::D0},
        {'Z', 0, Key::Z},
        {0x69, 0, Key::NumPad9},
        {0x6F, 0, Key::Divide},
        {0x87, 0, Key::F24},
        {0xE2, 0, Key::OemBackslash},
        {0x07, 0, Key::None},
    };
    for (const auto& f : faelle)
        EXPECT_EQ(Taste(f.Virtuelle, f.LParam), f.Erwartet) << std::hex << f.Virtuelle;
}

TEST(Zeichenpuffer, JoinsHalves) {
    Zeichenpuffer puffer;
    std::u32string zeichen;
    for (char16_t einheit : {u'a', char16_t(0xD83D), char16_t(0xDE00), char16_t(0xD83D), u'A',
                             char16_t(0xDE00), u'\b', char16_t(0x7F), u'ß'}) {
        char32_t c[2];
        int anzahl = puffer.Nimm(einheit, c[0], c[1]);
        zeichen.append(c, size_t(anzahl));
    }
    EXPECT_EQ(zeichen, U"a\U0001F600\uFFFDA\uFFFDß");
}

TEST(WindowsZeiger, TakesTheAlphaOut) {
    for (auto [vorher, nachher] : {std::pair(0x80402010u, 0x80804020u),
                                   {0x00FFFFFFu, 0u},
                                   {0xFF123456u, 0xFF123456u},
                                   {0x10FFFFFFu, 0x10FFFFFFu}})
        EXPECT_EQ(Raster::PixelFlaeche::Entmultipliziert(vorher), nachher) << std::hex << vorher;
}

TEST(WindowsZeiger, BeginsWithAnArrow) {
    if (!Testanzeige::Hier())
        GTEST_SKIP() << Testanzeige::Fehlt;
    EXPECT_NE(WindowsZeiger().Aktueller(), nullptr); // even before there is a window
}

} // namespace
} // namespace Tervan::UI::Hosts::Windows
