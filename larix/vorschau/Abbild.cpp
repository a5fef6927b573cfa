/*
 * Turns an Abbild into bytes and back: a fixed first line, then the fields as JSON.
 */
#include "larix/vorschau/Abbild.h"

#include "basis/json/JsonForm.h"
#include "larix/vorschau/VorschauRahmen.h"

namespace Tervan::UI::Designer::Protokoll {

namespace {

constexpr std::string_view Marke = "TERVAN-VORSCHAU 1\n";

} // namespace

std::vector<uint8_t> Abbild::Schreibe() const {
    const std::string text = NachJson(*this).Schreibe();
    std::vector<uint8_t> bytes(Marke.begin(), Marke.end());
    bytes.insert(bytes.end(), text.begin(), text.end());
    return bytes;
}

Abbild Abbild::Lies(std::span<const uint8_t> bytes) {
    // The size is compared first, since std::equal would otherwise read past the end of a shorter
    // input.
    if (bytes.size() < Marke.size() || !std::equal(Marke.begin(), Marke.end(), bytes.begin()))
        throw VorschauProtokollFehler(u"Das ist kein Abbild, das diese Vorschau zeigen kann.");
    // Broken JSON behind a valid first line becomes a VorschauProtokollFehler too, so callers
    // needn't handle FormatException.
    try {
        return VonJson<Abbild>(Json::Lies(bytes.subspan(Marke.size())));
    } catch (const FormatException&) {
        throw VorschauProtokollFehler(u"Das Abbild ist beschädigt.");
    }
}

} // namespace Tervan::UI::Designer::Protokoll
