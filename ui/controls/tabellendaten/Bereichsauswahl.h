#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/objekte/Ereignis.h"
#include "ui/controls/listen/Auswahlmodell.h"

#include <span>

namespace Tervan::UI::Controls {

/// Rows from `Von` up to, not including, `Bis`.
struct Zeilenbereich {
    int32_t Von = 0, Bis = 0;
    TERVAN_VERBUND(Zeilenbereich, Von, Bis)
};

struct AuswahlAenderung {
    int32_t Hinzugekommen = 0, Weggefallen = 0; // numbers of rows
    TERVAN_VERBUND(AuswahlAenderung, Hinzugekommen, Weggefallen)
};

/// Which rows of a long table are selected, and what clicks and keys do about that. It keeps ranges, so all
/// of ten million rows cost as much as one.
///
/// Each operation tells once what it has changed. One that would need more ranges than allowed changes
/// nothing.
class Bereichsauswahl {
public:
    using ModifierKeys = Eingabe::ModifierKeys;

    Bereichsauswahl(std::function<int32_t()> anzahl, int32_t maxBereiche);
    Bereichsauswahl(const Bereichsauswahl&) = delete;

    Ereignis<const AuswahlAenderung&> Geaendert;

    SelectionMode Modus() const { return modus_; }
    /// Of several rows, Single leaves the first.
    void SetModus(SelectionMode modus);

    /// In order; none touches the next.
    std::span<const Zeilenbereich> Bereiche() const { return bereiche_; }
    int32_t AnzahlGewaehlte() const { return gewaehlte_; }
    int32_t Erste() const { return bereiche_.empty() ? -1 : bereiche_.front().Von; }
    bool IstAusgewaehlt(int32_t zeile) const;

    // Rows; -1 for none
    int32_t Aktuell() const { return aktuell_; }
    int32_t Anker() const { return anker_; }
    void SetzeAktuell(int32_t zeile);
    void SetzeAnker(int32_t zeile);

    // What the user does
    void Klicke(int32_t zeile, ModifierKeys tasten);
    void Navigiere(int32_t ziel, ModifierKeys tasten);
    void Leertaste(ModifierKeys tasten);

    // What programs do
    void AlleAuswaehlen();
    void Leere();
    /// That row alone; it becomes the current one.
    void Waehle(int32_t zeile);
    void Fuege(int32_t von, int32_t bis);
    void Entferne(int32_t von, int32_t bis);

    // What becomes of the rows
    /// So many were inserted at an index, or removed.
    void Verschiebe(int32_t ab, int32_t um);
    /// One has moved, and stays what it was.
    void Bewege(int32_t von, int32_t nach);
    /// There are fewer than before.
    void Begrenze();

private:
    void Pruefe() const;
    template <typename F>
    void Aktion(F&& schritt);
    template <typename F>
    void MitAnzahl(F&& schritt);
    void Schliesse();

    // The first range that ends behind a row, or that begins there or later; their number without one.
    size_t MitBisUeber(int64_t zeile) const;
    size_t MitVonAb(int64_t zeile) const;
    int32_t Schnitt(int32_t von, int32_t bis) const;
    /// Puts others into the place of some ranges.
    void Tausche(size_t von, size_t bis, std::span<const Zeilenbereich> neue);

    // Steps of an operation. Those that answer false would need too many ranges and have changed nothing.
    void NurNoch(int32_t von, int32_t bis);
    bool Nimm(int32_t von, int32_t bis);
    bool Lass(int32_t von, int32_t bis);
    bool Schalte(int32_t zeile);
    bool NimmBisAnker(int32_t zeile, int32_t anzahl, bool dazu);
    void Einfuegen(int32_t ab, int32_t anzahl);
    void Entfernen(int32_t ab, int32_t anzahl);
    void Rueck(size_t abBereich, int32_t um);

    const std::function<int32_t()> anzahl_;
    const size_t maxBereiche_;
    const int32_t faden_ = FadenId();
    SelectionMode modus_ = SelectionMode::Single;
    std::vector<Zeilenbereich> bereiche_;
    int32_t gewaehlte_ = 0;
    int32_t aktuell_ = -1, anker_ = -1;
    AuswahlAenderung ausstehend_; // of the running operation
};

} // namespace Tervan::UI::Controls
