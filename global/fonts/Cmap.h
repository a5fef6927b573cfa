#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

class TrueTypeFont;

/// A font's character map: which glyph shows which code point. Looked up in two
/// steps, by page of 256 code points and by place in the page.
class Cmap {
public:
    explicit Cmap(const TrueTypeFont& font);
    /// `ort` is where the `cmap` table begins in `daten`; 0 when there is none.
    Cmap(std::span<const uint8_t> daten, size_t ort);
    /// Raises the error that reading this table would raise, without reading all of it.
    static void Pruefe(std::span<const uint8_t> daten, size_t ort);

    /// 0 when the font does not map the code point.
    int operator[](char32_t zeichen) const {
        size_t seite = zeichen / Seitenlaenge;
        return seite < seiten_.size() ? glyphen_[seiten_[seite] * Seitenlaenge + zeichen % Seitenlaenge] : 0;
    }

    /// Calls `was(code point, glyph)` for every mapping, in ascending order of code points.
    template <typename F>
    void FuerAlle(F&& was) const {
        for (size_t seite = 0; seite < seiten_.size(); seite++)
            for (size_t i = 0; seiten_[seite] != 0 && i < Seitenlaenge; i++)
                if (int glyphe = glyphen_[seiten_[seite] * Seitenlaenge + i])
                    was(static_cast<char32_t>(seite * Seitenlaenge + i), glyphe);
    }

private:
    static constexpr size_t Seitenlaenge = 256;

    void Lies(std::span<const uint8_t> tabelle);
    void LiesFormat0(std::span<const uint8_t> tabelle);
    void LiesFormat2(std::span<const uint8_t> tabelle);
    void LiesFormat4(std::span<const uint8_t> tabelle);
    void LiesFormat6(std::span<const uint8_t> tabelle);
    void LiesFormat12(std::span<const uint8_t> tabelle);
    void Setze(uint32_t zeichen, uint32_t glyphe);

    /// For each page its place in `glyphen_`; place 0 is the page that maps nothing.
    std::vector<uint16_t> seiten_;
    std::vector<uint16_t> glyphen_ = std::vector<uint16_t>(Seitenlaenge);
};

} // namespace Tervan::Global::Fonts
