#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Tervan::Global::Sprachen {

/// One change of a text, in offsets and in lines.
struct CodeAenderung {
    int32_t Von;
    int32_t AltLaenge;
    int32_t NeuLaenge;
    int32_t ErsteZeile; // the one that holds `Von`
    int32_t ZeilenDelta;
    bool operator==(const CodeAenderung&) const = default;
};

/// Where the lines of a text begin. LF, CR LF and a lone CR end a line; there is always at least one.
class Zeilentafel {
public:
    void Baue(std::u16string_view text);
    /// Follows a change; `text` is the new text, of which only the changed part is read.
    CodeAenderung Aendere(std::u16string_view text, int32_t von, int32_t altLaenge, int32_t neuLaenge);

    int32_t Zeilenzahl() const { return static_cast<int32_t>(anfaenge_.size()); }
    /// Lines beyond the ends count as the first and the last.
    int32_t Anfang(int32_t zeile) const;
    /// The line that holds an offset.
    int32_t ZeileVon(int32_t ort) const;
    /// Without the break.
    std::u16string_view Zeile(std::u16string_view text, int32_t zeile) const;

private:
    size_t HinterOrt(int32_t ort) const;

    std::vector<int32_t> anfaenge_{0};
    std::vector<int32_t> neue_; // of the current change
};

} // namespace Tervan::Global::Sprachen
