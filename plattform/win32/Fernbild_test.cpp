/*
 * Draws generated pages of text through one Fernbild and checks two things each time: that the
 * screen shows exactly the page, and that few enough bytes went through the connection. The
 * picture and its store of pieces live through the whole test, so each limit builds on the pages
 * drawn before it and their order matters. Without a test display the test is skipped.
 */
#include "plattform/win32/Fernbild.h"

#include "plattform/win32/Testanzeige.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::Win32 {
namespace {

/// A picture of text: letters that come again at other places, on several backgrounds.
class Blatt {
public:
    Blatt(int breite, int hoehe)
        : Breite(breite), Hoehe(hoehe), Pixel(size_t(breite) * size_t(hoehe), Grund) {}
    void Schreibe(uint32_t saat) {
        std::mt19937 zufall(saat);
        std::ranges::fill(Pixel, Grund);
        // Needs a width above 60. With 700 the row's end lies between 40 and 679, so a letter 7
        // pixels wide stays inside the page.
        for (int y = 5; y + Schrift < Hoehe; y += Schrift + 4)
            for (int x = 40, ende = 40 + int(zufall() % uint32_t(Breite - 60)); x < ende; x += 8)
                Setze(x, y, zufall() % 60);
        Fuelle(0, 0, 30, Hoehe, 0xFFEEEEEE); // a margin
        Fuelle(30, 5, 1, Hoehe, 0xFF888888);
    }
    // Only the height is cut off at the edge of the page; the width has to fit.
    void Fuelle(int x, int y, int breite, int hoehe, uint32_t farbe) {
        for (int j = y; j < std::min(Hoehe, y + hoehe); j++)
            std::fill_n(&Pixel[size_t(j * Breite + x)], breite, farbe);
    }

    const int Breite, Hoehe;
    std::vector<uint32_t> Pixel;

private:
    static constexpr uint32_t Grund = 0xFFFFFFFF;
    static constexpr int Schrift = 12;
    void Setze(int x, int y, uint32_t buchstabe) {
        // Seeded by the letter alone, so the same letter has the same pixels on every page.
        std::mt19937 form(buchstabe);
        for (int i = 0; i < 7 * Schrift; i++)
            Pixel[size_t((y + i / 7) * Breite + x + i % 7)] = 0xFF000000 | form() % 0xFFFFFF;
    }
};

TEST(Fernbild, WasSchonDaWarKommtNichtNocheinmal) {
    Testanzeige* anzeige = Testanzeige::Hier();
    if (!anzeige)
        GTEST_SKIP() << Testanzeige::Fehlt;
    xcb_connection_t* verbindung = xcb_connect(nullptr, nullptr);
    const xcb_screen_t* schirm = xcb_setup_roots_iterator(xcb_get_setup(verbindung)).data;
    const xcb_window_t fenster = xcb_generate_id(verbindung);
    // The window manager leaves such a window alone, so it stays at 0, 0, where the screen is
    // read.
    const uint32_t frei = 1, stumm = 0;
    xcb_create_window(verbindung, XCB_COPY_FROM_PARENT, fenster, schirm->root, 0, 0, 900, 700, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT, &frei);
    xcb_map_window(verbindung, fenster);
    const xcb_gcontext_t stift = xcb_generate_id(verbindung);
    xcb_create_gc(verbindung, stift, fenster, XCB_GC_GRAPHICS_EXPOSURES, &stumm);
    {
        Stueckvorrat vorrat(verbindung, fenster, schirm->root_depth, stift);
        Fernbild bild(verbindung, fenster, schirm->root_depth, stift, vorrat);
        auto zeige = [&](const Blatt& blatt) { // and tells how much went over the wire for it
            const uint64_t vorher = xcb_total_written(verbindung);
            bild.Male({0, 0, blatt.Breite, blatt.Hoehe}, blatt.Pixel.data(), blatt.Breite);
            // The display works through requests in order, so its answer means that the picture is
            // finished before the screen is read.
            Besitze(xcb_get_input_focus_reply(verbindung, xcb_get_input_focus(verbindung), nullptr));
            std::vector<uint32_t> soll;
            for (const uint32_t pixel : blatt.Pixel)
                soll.push_back(pixel & 0xFFFFFF);
            EXPECT_TRUE(anzeige->Bild(0, 0, blatt.Breite, blatt.Hoehe) == soll);
            return xcb_total_written(verbindung) - vorher;
        };
        Blatt blatt(700, 500);
        blatt.Schreibe(1);
        EXPECT_LT(zeige(blatt), 100'000u) << "as it is, it has 1.4 million bytes";
        for (uint32_t seite = 2; seite < 6; seite++) {
            blatt.Schreibe(seite);
            EXPECT_LT(zeige(blatt), 60'000u);
        }
        // The same page again: little more than the question for the focus may be sent.
        EXPECT_LT(zeige(blatt), 100u);
        Blatt groesseres(900, 600);
        groesseres.Schreibe(6);
        EXPECT_LT(zeige(groesseres), 90'000u);

        std::mt19937 zufall;
        // Here nothing comes again, so the limit is the 1.4 million bytes of the pixels and
        // something for the requests.
        for (uint32_t& pixel : blatt.Pixel) // a photo, for example
            pixel = 0xFF000000 | zufall();
        EXPECT_LT(zeige(blatt), 1'600'000u);
        blatt.Schreibe(7);
        EXPECT_LT(zeige(blatt), 100'000u);
    }
    xcb_disconnect(verbindung);
}

} // namespace
} // namespace Tervan::Win32
