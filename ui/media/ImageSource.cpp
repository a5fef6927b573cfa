/*
 * Makes pictures from pixels and refuses sizes and resolutions out of range. Each way to create
 * one ends in the constructor that takes over a field, and there the checks are made.
 */
#include "ui/media/ImageSource.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

namespace {

// The product is taken in 64 bits: in 32 bits, 65536 × 65536 would wrap to 0 and agree with an
// empty field. The count is compared last, when both sides are known to be positive.
void PruefeGroesse(int32_t breite, int32_t hoehe, size_t anzahl) {
    if (breite <= 0 || hoehe <= 0 || int64_t{breite} * hoehe > BitmapSource::HoechstePixelzahl ||
        anzahl != size_t(breite) * hoehe)
        throw ArgumentOutOfRangeException(u"breite", u"Unzulässiges Bild " + WertText(breite) + u" × " +
                                                         WertText(hoehe) + u" mit " + WertText(anzahl) +
                                                         u" Pixeln.");
}

void PruefeDpi(double wert, std::u16string parameter) {
    // NaN fails the negated test as well. The lower limit also keeps Width and Height from
    // dividing by zero.
    if (!(wert >= 1 && wert <= 100'000))
        throw ArgumentOutOfRangeException(
            std::move(parameter), u"Unzulässige Auflösung " + WertText(wert) + u" DPI.", WertText(wert));
}

} // namespace

BitmapSource::BitmapSource(int32_t breite, int32_t hoehe, Feld<uint32_t> pixel, double dpiX, double dpiY)
    : breite_(breite), hoehe_(hoehe), dpiX_(dpiX), dpiY_(dpiY), pixel_(std::move(pixel)) {
    // The count comes from the member, since the parameter has already been moved from.
    PruefeGroesse(breite, hoehe, pixel_.size());
    PruefeDpi(dpiX, u"dpiX");
    PruefeDpi(dpiY, u"dpiY");
}

BitmapSource::BitmapSource(int32_t breite, int32_t hoehe, std::span<const uint32_t> pixel, double dpiX,
                           double dpiY)
    : BitmapSource(breite, hoehe, Feld<uint32_t>::Kopie(pixel), dpiX, dpiY) {}

Ref<BitmapSource> BitmapSource::Create(int32_t breite, int32_t hoehe, std::span<const uint32_t> pixel,
                                       double dpiX, double dpiY) {
    return Neu<BitmapSource>(breite, hoehe, pixel, dpiX, dpiY);
}

} // namespace Tervan::UI::Media
