/*
 * Provides cursors of two sorts: one shared object for each system kind, and new ones made from
 * checked pictures.
 */
#include "ui/core/eingabe/Cursor.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/media/ImageSource.h"

namespace Tervan::UI::Eingabe {

Cursor::Cursor(CursorArt art) : art_(art) {}
Cursor::Cursor(Ref<Media::BitmapSource> bild, int32_t hotspotX, int32_t hotspotY)
    : bild_(std::move(bild)), hotspotX_(hotspotX), hotspotY_(hotspotY) {}
// Defined here because the header only declares BitmapSource, while this file knows the whole
// type.
Cursor::~Cursor() = default;

Cursor& Cursor::Von(CursorArt art) {
    // The array is made on the first call and never freed, so references to its cursors stay valid
    // until the process ends. Its size comes from None being the last kind: 13 + 1 = 14 entries. A
    // new kind must therefore go before None.
    static const auto& alle = *[] {
        auto* cursor = new std::array<Ref<Cursor>, size_t(CursorArt::None) + 1>;
        for (size_t i = 0; i < cursor->size(); i++)
            (*cursor)[i] = Neu<Cursor>(CursorArt(i));
        return cursor;
    }();
    return *alle[size_t(art)];
}

Ref<Cursor> Cursor::AusBild(const Ref<Media::BitmapSource>& bild, int32_t x, int32_t y) {
    constexpr int32_t MaxPixel = 256;
    if (!bild)
        throw ArgumentNullException(u"bild");
    const int32_t breite = bild->PixelWidth(), hoehe = bild->PixelHeight();
    if (breite < 1 || breite > MaxPixel || hoehe < 1 || hoehe > MaxPixel)
        throw ArgumentOutOfRangeException(u"bild",
                                          Verbinde(u"Ein Cursor-Bild hat 1 bis ", MaxPixel,
                                                   u" Pixel je Seite, nicht ", breite, u" × ", hoehe, u"."));
    // A hotspot outside the picture moves to the nearest edge: at a width of 32, x = 40 becomes 31
    // and -5 becomes 0.
    return Neu<Cursor>(bild, std::clamp(x, 0, breite - 1), std::clamp(y, 0, hoehe - 1));
}

std::u16string Cursor::ToString() const {
    if (!bild_)
        return AufzaehlungsText(art_);
    return Verbinde(u"Bild ", bild_->PixelWidth(), u" × ", bild_->PixelHeight(), u" (", hotspotX_, u", ",
                    hotspotY_, u")");
}

} // namespace Tervan::UI::Eingabe
