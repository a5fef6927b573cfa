#pragma once

#include <cstdint>

namespace Tervan::Global::Terminal {

/// Characters out of UTF-8 that arrives in pieces. Every maximal ill-formed part becomes one U+FFFD.
class Utf8Strom {
public:
    /// Whether a character has begun and not ended.
    bool IstAngefangen() const { return fehlend_ > 0; }

    /// Calls `gib` with every character that the byte completes: none, one, or U+FFFD and one.
    template <typename F>
    void Nimm(uint8_t byte, F&& gib) {
        if (fehlend_ > 0) {
            if (byte >= unten_ && byte <= oben_) {
                wert_ = wert_ << 6 | (byte & 0x3F);
                unten_ = 0x80;
                oben_ = 0xBF;
                if (--fehlend_ == 0)
                    gib(wert_);
                return;
            }
            fehlend_ = 0;
            gib(char32_t{0xFFFD});
        }
        if (byte < 0x80)
            gib(char32_t{byte});
        else if (byte < 0xC2 || byte > 0xF4)
            gib(char32_t{0xFFFD});
        else
            Beginne(byte);
    }

private:
    void Beginne(uint8_t byte) {
        fehlend_ = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : 1;
        wert_ = byte & (0x3F >> fehlend_);
        // The second byte's range excludes overlong forms, surrogates and what lies beyond U+10FFFF.
        unten_ = byte == 0xE0 ? 0xA0 : byte == 0xF0 ? 0x90 : 0x80;
        oben_ = byte == 0xED ? 0x9F : byte == 0xF4 ? 0x8F : 0xBF;
    }

    char32_t wert_ = 0;
    uint8_t fehlend_ = 0;
    uint8_t unten_ = 0, oben_ = 0;
};

} // namespace Tervan::Global::Terminal
