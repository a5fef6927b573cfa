#pragma once

#include "basis/text/Unicode.h"

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

namespace Tervan::UI::Larix::Sprachserver {

enum class StueckArt : uint8_t {
    Text,
    Kommentar,
    CData,
    Anweisung, // also what else begins with "<!"
    TagAuf,    // "<"
    EndTagAuf, // "</"
    ElementName,
    AttributName,
    Gleich,
    Wert, // with its quotes
    TagZu,
    LeerTagZu, // "/>"
    Fremd,     // any other character in a tag
};

struct Stueck {
    StueckArt Art;
    bool Offen; // the text ends before its end
    uint32_t Anfang, Laenge;
    size_t Ende() const { return size_t{Anfang} + Laenge; }
    bool operator==(const Stueck&) const = default;
};

/// Cuts any text into pieces of markup, however broken it is.
class XmlZerleger {
public:
    static std::vector<Stueck> Zerlege(std::u16string_view text);
    static bool IstNamenszeichen(char16_t c) { return c < 128 ? Namenszeichen[c] : !IstWhiteSpace(c); }

    static constexpr size_t MaxStuecke = 1'000'000;

private:
    static constexpr std::array<bool, 128> Namenszeichen = [] {
        std::array<bool, 128> zeichen{};
        for (char16_t c = 0; c < 128; c++)
            zeichen[c] = std::u16string_view(u" \t\n\v\f\r\"'/<=>").find(c) == std::u16string_view::npos;
        return zeichen;
    }();

    explicit XmlZerleger(std::u16string_view text) : text_(text) {}
    void Lauf();
    void BisMarke(std::u16string_view marke, StueckArt art);
    void Tag();
    void Wert();
    void Neu(StueckArt art, size_t laenge, bool offen = false);
    bool Voll() const { return ort_ >= text_.size() || stuecke_.size() >= MaxStuecke; }
    size_t Namenslaenge() const;

    const std::u16string_view text_;
    size_t ort_ = 0;
    std::vector<Stueck> stuecke_;
};

} // namespace Tervan::UI::Larix::Sprachserver
