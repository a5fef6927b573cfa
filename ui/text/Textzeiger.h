#pragma once

#include "ui/core/eingabe/Klickzaehler.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/text/Wortgrenzen.h"

namespace Tervan::UI::Controls {

/// The pointer that is held in a text: it selects characters, words or lines, by the number of clicks.
class Textzeiger : public Eingabe::Zeigerfang {
public:
    using Zeigerfang::Zeigerfang;

    enum class Einheit : uint8_t { Zeichen, Wort, Zeile };
    struct Auswahl {
        int32_t Anker, Caret;
        bool operator==(const Auswahl&) const = default;
    };

    /// What it selects; words and lines are those of the character under the pointer, not those at the
    /// nearest place for the caret.
    Einheit Gewaehlte() const { return einheit_; }
    Einheit Zaehle(const Eingabe::PointerEventArgs& e) {
        return Einheit(klicks_.Zaehle(e.Position, e.Zeit) - 1);
    }
    /// What a press selects. `bereich(ort, einheit)` tells the word or the line at a place. With an anchor,
    /// the selection from there gets longer or shorter, unless it is of words or lines.
    template <typename F>
    Auswahl Beginne(Einheit einheit, int32_t ort, std::optional<int32_t> anker, F&& bereich) {
        einheit_ = einheit;
        const Textbereich ziel = einheit == Einheit::Zeichen ? Textbereich{ort, ort} : bereich(ort, einheit);
        ursprung_ = ziel.Anfang;
        return {einheit == Einheit::Zeichen ? anker.value_or(ort) : ziel.Anfang, ziel.Ende};
    }
    /// What it selects when it has gone on to another place.
    template <typename F>
    Auswahl Ziehe(int32_t ort, int32_t anker, F&& bereich) const {
        if (einheit_ == Einheit::Zeichen)
            return {anker, ort};
        const Textbereich ziel = bereich(ort, einheit_), anfang = bereich(ursprung_, einheit_);
        return ort < ursprung_ ? Auswahl{anfang.Ende, ziel.Anfang} : Auswahl{anfang.Anfang, ziel.Ende};
    }

private:
    Eingabe::Klickzaehler klicks_;
    Einheit einheit_ = Einheit::Zeichen;
    int32_t ursprung_ = 0; // where the press began
};

} // namespace Tervan::UI::Controls
