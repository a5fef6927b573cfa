#pragma once

#include "ui/controls/terminal/TerminalPuffer.h"
#include "ui/controls/terminal/TerminalZeichner.h"

namespace Tervan::UI::Controls {

enum class TerminalAuswahlArt : uint8_t { Zeichenweise, Wortweise, Zeilenweise, Rechteck };

/// A cell by the number of its line, which stays the same while lines scroll, and its column.
struct TerminalStelle {
    int64_t Zeile = 0;
    int Spalte = 0;
    friend auto operator<=>(const TerminalStelle&, const TerminalStelle&) = default;
};

/// What the user has selected in a terminal. All calls with a buffer need its lock.
class TerminalAuswahl {
public:
    /// Characters that belong to words, besides letters and digits.
    std::u16string Wortzeichen = u"-_./~:@";

    /// Whole words and lines are selected at once, the rest when the end moves.
    void Beginne(const TerminalPuffer& puffer, TerminalStelle stelle, TerminalAuswahlArt art);
    void SetzeEnde(const TerminalPuffer& puffer, TerminalStelle stelle);
    /// Selects from one cell to the other.
    void Waehle(const TerminalPuffer& puffer, TerminalStelle von, TerminalStelle bis);
    void Entferne() { aktiv_ = false; }

    explicit operator bool() const { return aktiv_; }
    TerminalStelle Von() const { return von_; }
    TerminalStelle Bis() const { return bis_; } ///< the last cell
    /// The selected columns of a line.
    TerminalSpanne In(const TerminalZeile& zeile, int64_t nummer) const;
    std::u16string Text(const TerminalPuffer& puffer) const;

private:
    void Begrenze(const TerminalPuffer& puffer);
    bool IstWortzeichen(const TerminalZelle& zelle) const;
    int Wortgrenze(const TerminalZeile& zeile, int spalte, int richtung) const;

    TerminalStelle anker_, ende_;
    TerminalStelle von_, bis_;
    TerminalAuswahlArt art_ = TerminalAuswahlArt::Zeichenweise;
    bool aktiv_ = false;
};

} // namespace Tervan::UI::Controls
