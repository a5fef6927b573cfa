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

/// A line and a column in it, both from 0.
struct Textstelle {
    int32_t Zeile;
    int32_t Spalte;
    bool operator==(const Textstelle&) const = default;
};

/// Where the lines of a text begin. LF, CR LF and a lone CR end a line; there is always at least one.
class Zeilentafel {
public:
    void Baue(std::u16string_view text);
    /// Follows a change; `text` is the new text, of which only the changed part is read. It may begin at `ab`
    /// instead, and reaches from one character before the change to one behind it.
    CodeAenderung Aendere(std::u16string_view text, int32_t von, int32_t altLaenge, int32_t neuLaenge,
                          int32_t ab = 0);

    int32_t Zeilenzahl() const { return static_cast<int32_t>(anfaenge_.size()); }
    /// Lines beyond the ends count as the first and the last.
    int32_t Anfang(int32_t zeile) const;
    /// The line that holds an offset.
    int32_t ZeileVon(int32_t ort) const;
    /// The same for one on the line `ab` or not far behind it.
    int32_t ZeileVon(int32_t ort, int32_t ab) const;
    /// Without the break.
    std::u16string_view Zeile(std::u16string_view text, int32_t zeile) const;

    /// An offset within a break counts as the end of its line.
    Textstelle Position(std::u16string_view text, int32_t ort) const;
    /// The offset of a place, or the nearest one on its line; behind the last line the text's end.
    int32_t Index(std::u16string_view text, Textstelle stelle) const;

private:
    size_t HinterOrt(int32_t ort) const;

    std::vector<int32_t> anfaenge_{0};
    std::vector<int32_t> neue_; // of the current change
};

/// The column on the screen of a character of a line; tabs reach to the next multiple of `tabweite`.
int32_t SichtSpalte(std::u16string_view zeile, int32_t spalte, int32_t tabweite);
/// The character whose edge is nearest to a column on the screen.
int32_t ZeichenBeiSichtSpalte(std::u16string_view zeile, int32_t sichtSpalte, int32_t tabweite);

/// The break that most lines of a text end with: CR LF when none leads, and LF when there is none.
std::u16string_view HaeufigstesZeilenende(std::u16string_view text);

} // namespace Tervan::Global::Sprachen
