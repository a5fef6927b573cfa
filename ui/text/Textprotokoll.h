#pragma once

#include "basis/text/Zeichenfeld.h"

#include <cstdint>
#include <deque>

namespace Tervan::UI::Controls {

enum class AenderungsArt : uint8_t { Eingabe, Loeschen, Ersetzen, Komposition };

/// One change of a text that can be taken back.
struct Textschritt {
    int32_t Start;
    int32_t AnkerVorher, CaretVorher;
    AenderungsArt Art;
    /// Of a deletion: it went backwards from the caret.
    bool Rueckwaerts;
    int32_t Nummer = 0; // no two in a log have the same

    int32_t EntferntLaenge = 0;
    Zeichenfeld Texte = {}; // the removed text, then the inserted one

    Zeichenfeld Entfernt() const;
    std::u16string_view Eingefuegt() const;
};

/// What a change does with its step.
enum class Schrittlauf : uint8_t { Neu, Zurueck, Wieder };

/// What can be taken back and done again. Unbroken typing makes one step, and so does unbroken deleting.
class Textprotokoll {
public:
    static constexpr size_t Standardgroesse = 0x100000;

    int32_t Grenze() const { return grenze_; }
    /// So many steps, and units in all of their texts.
    void SetzeGrenze(int32_t schritte, size_t einheiten = Standardgroesse);
    int32_t Schrittzahl() const { return static_cast<int32_t>(schritte_.size()); }
    /// So many of the steps are done now.
    int32_t Position() const { return position_; }

    /// Records a change, unless it is so large that it empties the log instead.
    void Merke(const Textschritt& schritt, Zeichenfeld entfernt, std::u16string_view neu);
    /// The next change is a step of its own.
    void Unterbrich() { verschmelzbar_ = false; }
    /// Of a change that isn't recorded: those up to the next recorded one count as one step.
    void Uebergehe(Schrittlauf lauf);
    void Leere();

    /// The step to take back or to do again; none at the log's ends.
    const Textschritt* Zurueck();
    const Textschritt* Vor();
    /// The number of the one that would come next; 0 at the log's ends.
    int32_t Naechster(Schrittlauf lauf) const;
    bool IstGetan(int32_t nummer) const;
    /// The number of the step that was recorded, taken back or done again last; 0 for none, and less for one
    /// that isn't recorded.
    int32_t Letzter() const { return letzter_; }
    Schrittlauf Lauf() const { return lauf_; }

private:
    bool Verschmelze(const Textschritt& schritt, Zeichenfeld& entfernt, std::u16string_view neu);
    void VerwirfWiederholen();
    void EntferneAeltesten();

    std::deque<Textschritt> schritte_;
    int32_t position_ = 0;
    int32_t grenze_ = 100;
    size_t hoechstens_ = Standardgroesse; // units in all steps
    size_t genutzt_ = 0;                  // units in all steps
    bool verschmelzbar_ = false;
    int32_t letzter_ = 0, nummern_ = 0;
    Schrittlauf lauf_ = Schrittlauf::Neu;
};

} // namespace Tervan::UI::Controls
