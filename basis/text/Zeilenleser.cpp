/*
 * Turns UTF-8 pieces of any size into lines for a callback. Nimm holds an incomplete character
 * back in rest_ and decodes what comes before it; Lies splits the text at line ends, Haenge
 * collects up to the limit, and Melde hands the line over and resets. Ende must come last, or a
 * line without a line end is never reported.
 */
#include "basis/text/Zeilenleser.h"

#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

#include <array>

namespace Tervan {

namespace {

/// How many bytes at the end begin a character that isn't complete.
size_t AngefangeneBytes(std::string_view text) {
    // Goes back over continuation bytes to the one that begins the character. For E2 82, n = 2
    // finds E2, which promises 3 bytes, so 2 are held back.
    for (size_t n = 1; n <= std::min<size_t>(3, text.size()); n++) {
        auto byte = static_cast<uint8_t>(text[text.size() - n]);
        if ((byte & 0xC0) == 0x80)
            continue;
        size_t laenge = byte >= 0xF0 ? 4 : byte >= 0xE0 ? 3 : byte >= 0xC0 ? 2 : 1;
        return laenge > n ? n : 0;
    }
    return 0;
}

} // namespace

void Zeilenleser::Nimm(std::string_view bytes) {
    rest_ += bytes;
    size_t ganze = rest_.size() - AngefangeneBytes(rest_);
    std::u16string text = VonUtf8(std::string_view(rest_).substr(0, ganze));
    rest_.erase(0, ganze);
    Lies(text);
}

void Zeilenleser::Lies(std::u16string_view text) {
    while (!text.empty()) {
        // The CR has already ended the line, so an LF behind it is dropped, even if it comes with
        // a later piece.
        if (std::exchange(nachCr_, false) && text[0] == u'\n') {
            text.remove_prefix(1);
            continue;
        }
        size_t ende = std::min(text.find_first_of(u"\r\n"), text.size());
        Haenge(text.substr(0, ende));
        if (ende == text.size())
            return;
        nachCr_ = text[ende] == u'\r';
        text.remove_prefix(ende + 1);
        Melde();
    }
}

void Zeilenleser::Haenge(std::u16string_view text) {
    if (gekuerzt_)
        return;
    // Can't underflow: as long as gekuerzt_ is false, zeile_ has at most MaxZeichen units.
    size_t platz = MaxZeichen - zeile_.size();
    zeile_ += text.substr(0, platz);
    gekuerzt_ = text.size() > platz;
    if (gekuerzt_)
        zeile_ += u'…';
}

void Zeilenleser::Melde() {
    behandler_(zeile_);
    zeile_.clear();
    gekuerzt_ = false;
}

void Zeilenleser::Ende() {
    Lies(VonUtf8(std::exchange(rest_, {})));
    if (!zeile_.empty())
        Melde();
}

void Zeilenleser::LiesAlles(Strom& strom, Behandler behandler) {
    Zeilenleser leser(std::move(behandler));
    std::array<uint8_t, 16'384> block;
    while (size_t anzahl = strom.Lies(block))
        leser.Nimm(AlsZeichen(std::span(block).first(anzahl)));
    leser.Ende();
}

} // namespace Tervan
