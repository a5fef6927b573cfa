/*
 * Checks that the picture surface forgets a drag whose release it never sees, and that it takes
 * unusable tile data without an exception. Both tests feed it a page of 200 by 100 through Nimm;
 * the first also gathers event names in one list, so that their order counts too.
 */
#include "app/designer/Bildflaeche.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/Probefenster.h"

namespace Tervan::Studio::App {
namespace {

/// Somebody presses in the picture, switches windows, releases there, comes back and clicks.
TEST(Bildflaeche, VergisstEinenVerlorenenZug) {
    auto flaeche = Neu<Bildflaeche>();
    const UI::Hosts::Probefenster fenster(flaeche, 300, 200);
    const std::u16string punkt =
        u"iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
    flaeche->Nimm({.Breite = 200, .Hoehe = 100, .Kacheln = {{.Png = punkt}}}, 1);
    flaeche->Umrahme(Rect{50, 20, 60, 40}, true);
    std::vector<std::u16string> ereignisse;
    flaeche->Verschoben += [&](Point) { ereignisse.push_back(u"verschoben"); };
    flaeche->Bedient += [&](const Bedienung& b) { ereignisse.push_back(b.Ereignis); };
    const auto wechsle = [&] {
        fenster->Druecke({130, 90});
        // The reset comes between press and release, so the surface has to end the drag without a
        // release from the pointer.
        fenster.Bindung().EingabeVerwaltung().SetzeZurueck();
    };
    fenster->Bild();
    wechsle();
    fenster->Bewege({200, 130});
    fenster->Klicke({200, 130});
    EXPECT_EQ(ereignisse, std::vector<std::u16string>());

    flaeche->SetBedienung(true);
    // A page that is operated has been told of the press, so the loss must yield a release as
    // well.
    wechsle();
    EXPECT_EQ(ereignisse, (std::vector<std::u16string>{u"druecken", u"loslassen"}));
}

/// What the preview sends may have been cut off.
TEST(Bildflaeche, UebergehtBeschaedigteKacheln) {
    auto flaeche = Neu<Bildflaeche>();
    for (const char16_t* png : {u"", u"!", u"iVBORw0KGgo="})
        EXPECT_NO_THROW(flaeche->Nimm({.Breite = 200, .Hoehe = 100, .Kacheln = {{.Png = png}}}, 1));
}

} // namespace
} // namespace Tervan::Studio::App
