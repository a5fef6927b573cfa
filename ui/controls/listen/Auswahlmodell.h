#pragma once

#include "basis/Ereignis.h"
#include "basis/Faden.h"
#include "basis/Wert.h"
#include "ui/core/eingabe/Tasten.h"

#include <functional>

namespace Tervan::UI::Controls {

enum class SelectionMode : uint8_t {
    Single,
    Multiple, // each click turns one item round
    Extended, // Shift selects ranges, Control single items
};
TERVAN_AUFZAEHLUNG(SelectionMode, Single, Multiple, Extended)

/// Which items of a list are selected, and what clicks and keys do about that. It
/// knows the items only by their number and by what stands at an index.
///
/// Whatever one operation changes is told once, at its end; if it fails, nothing
/// has changed. Equal items count as one.
class Auswahlmodell {
public:
    using Elemente = std::vector<Ref<Objekt>>;
    using Frage = std::function<bool(const Ref<Objekt>&)>;
    using ModifierKeys = Eingabe::ModifierKeys;

    Auswahlmodell(std::function<int32_t()> anzahl, std::function<Ref<Objekt>(int32_t)> element);
    Auswahlmodell(const Auswahlmodell&) = delete;
    Auswahlmodell& operator=(const Auswahlmodell&) = delete;

    Ereignis<const Elemente& /*dazu*/, const Elemente& /*weg*/> Geaendert;

    /// In the order in which they were selected.
    const Elemente& Auswahl() const { return folge_; }
    bool Enthaelt(const Ref<Objekt>& element) const;

    SelectionMode Modus() const { return modus_; }
    /// Of several items, Single leaves the one that was selected first.
    void SetModus(SelectionMode modus);

    // Places; -1 for none. An index out of range counts as none, and the answer is false.

    int32_t Aktuell() const { return orte_.Aktuell; }
    int32_t Anker() const { return orte_.Anker; }
    int32_t ZuletztGewaehlt() const { return orte_.Zuletzt; }
    bool SetzeAktuell(int32_t index) { return Setze(orte_.Aktuell, index); }
    bool SetzeAnker(int32_t index) { return Setze(orte_.Anker, index); }

    // What the user does

    void Klicke(int32_t index, ModifierKeys tasten);
    /// The keyboard moves to an item.
    void Navigiere(int32_t index, ModifierKeys tasten);
    void Leertaste(ModifierKeys tasten);
    void AlleAuswaehlen();

    // What programs do

    /// Selects the item alone. The index tells which of several equal ones is meant; -1 for any.
    void Waehle(const Ref<Objekt>& element, int32_t index);
    void Fuege(const Ref<Objekt>& element);
    void Entferne(const Ref<Objekt>& element);
    void Leere();

    // What becomes of the items

    /// So many were inserted at an index, or removed.
    void Verschiebe(int32_t ab, int32_t um);
    /// Deselects what is gone: of `entfernte`, or with null of all that is selected. When nothing remains,
    /// the item at `ersatz` is selected.
    void Bereinige(const Elemente* entfernte, const Frage& nochDa, const std::function<int32_t()>& ersatz);

private:
    struct Orte {
        int32_t Aktuell = -1, Anker = -1, Zuletzt = -1;
    };
    /// What is known of the item at the same place of folge_.
    struct Merkmal {
        uint32_t Streuwert;
        bool War, Ist; // selected before the running operation, and now
        bool Beruehrt; // stands in beruehrt_
    };

    void Pruefe() const;
    bool Gueltig(int32_t index) const { return index >= 0 && index < anzahl_(); }
    bool Setze(int32_t& ort, int32_t index);

    template <typename F>
    void Aktion(F&& schritt);
    void Schliesse();
    void BaueTafel(size_t platz);
    int32_t Finde(const Ref<Objekt>& element, uint32_t streuwert) const;

    // Steps inside an operation
    void Merke(int32_t ort, bool gewaehlt);
    void Nimm(Ref<Objekt> element);
    void Lass(const Ref<Objekt>& element);
    void LassAlle();
    void NurNoch(const Ref<Objekt>& element, int32_t index);
    void Schalte(int32_t index);
    void NimmBereich(int32_t von, int32_t bis, bool behalte);

    const std::function<int32_t()> anzahl_;
    const std::function<Ref<Objekt>(int32_t)> element_;
    const int32_t faden_ = FadenId();
    SelectionMode modus_ = SelectionMode::Single;
    Orte orte_;

    Elemente folge_; // while an operation runs, also what is no longer selected
    std::vector<Merkmal> merkmale_;
    std::vector<int32_t> tafel_;    // finds an item in folge_ by its hash; -1: free
    std::vector<int32_t> beruehrt_; // the places that the running operation has changed, as it did
    size_t gewaehlte_ = 0;
    bool laeuft_ = false;
};

} // namespace Tervan::UI::Controls
