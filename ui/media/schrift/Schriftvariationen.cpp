/*
 * Parses a comma-separated list of axis settings into a map from tag to value, skipping each entry
 * whose tag or number is not valid.
 */
#include "ui/media/schrift/Schriftvariationen.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Media {

namespace {

/// Takes the tag from the front of `text`: up to the closing quote, or else to the first blank.
std::u16string_view NimmTag(std::u16string_view& text) {
    bool inZeichen = text.starts_with(u'\'') || text.starts_with(u'"');
    size_t anfang = inZeichen ? 1 : 0;
    size_t ende = inZeichen ? text.find(text[0], 1) : text.find_first_of(u" \t");
    if (ende == text.npos)
        return {};
    // For "'wght' 650" the closing quote is at 5: the tag is the 4 characters from 1, and 6 are
    // removed. Without an end, the empty tag makes Lies skip the entry.
    auto tag = text.substr(anfang, ende - anfang);
    text.remove_prefix(ende + anfang);
    return tag;
}

bool IstTag(std::u16string_view text) {
    return text.size() == 4 &&
           std::all_of(text.begin(), text.end(), [](char16_t c) { return c >= 0x20 && c <= 0x7E; });
}

} // namespace

Achswerte Schriftvariationen::Lies(std::u16string_view text) {
    constexpr size_t hoechstens = 64;
    Achswerte werte;
    auto angaben = Teile(text, u',');
    for (auto angabe : std::span(angaben).first(std::min(angaben.size(), hoechstens))) {
        angabe = Trimme(angabe);
        auto tag = NimmTag(angabe);
        auto wert = LiesZahl(angabe, Kultur::Invariant());
        if (!IstTag(tag) || !wert || !std::isfinite(*wert))
            continue;
        std::array<uint8_t, 4> bytes;
        // IstTag has made sure of exactly four ASCII characters, so each fits its byte. A tag
        // given twice keeps its last value.
        std::copy(tag.begin(), tag.end(), bytes.begin());
        werte[Global::Fonts::Tag::AusBytes(bytes)] = *wert;
    }
    return werte;
}

} // namespace Tervan::UI::Media
