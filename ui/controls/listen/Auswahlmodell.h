#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Wert.h"
#include "ui/core/eingabe/Tasten.h"

#include <functional>

namespace Tervan::UI::Controls {

enum class SelectionMode : uint8_t {
    Single,
    Multiple, // each click turns one item round
    Extended, // Shift selects ranges, Control single items
};
TERVAN_AUFZAEHLUNG(SelectionMode, Single, Multiple, Extended)

/// All items that a list has at a moment. Reading a million takes a while, so that waits
/// until somebody needs them, or until the list is about to change.
class Gesamtheit final : public Objekt {
    TERVAN_KLASSE(Gesamtheit, Objekt, u"Tervan.UI.Controls")

public:
    Gesamtheit(int32_t anzahl, std::function<Ref<Objekt>(int32_t)> element)
        : anzahl_(anzahl), element_(std::move(element)) {}
    const std::vector<Ref<Objekt>>& Lies();

private:
    const int32_t anzahl_;
    std::function<Ref<Objekt>(int32_t)> element_; // empty once they are read
    std::vector<Ref<Objekt>> elemente_;
};

/// The items that an operation has selected, or deselected.
class Auswahlliste {
public:
    using Elemente = std::vector<Ref<Objekt>>;

    /// They must last as long as this.
    Auswahlliste(const Elemente& elemente) : elemente_(&elemente) {}
    Auswahlliste(Ref<Gesamtheit> alle, Elemente ohne) : alle_(std::move(alle)), ohne_(std::move(ohne)) {}

    bool empty() const { return !alle_ && elemente_->empty(); }
    size_t size() const { return Liste().size(); }
    const Ref<Objekt>& operator[](size_t i) const { return Liste()[i]; }
    auto begin() const { return Liste().begin(); }
    auto end() const { return Liste().end(); }

private:
    const Elemente& Liste() const;
    const Elemente* elemente_ = nullptr; // or else all but some:
    Ref<Gesamtheit> alle_;
    Elemente ohne_;
    mutable std::optional<Elemente> gelesene_;
};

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

    Ereignis<const Auswahlliste& /*dazu*/, const Auswahlliste& /*weg*/> Geaendert;

    /// In the order in which they were selected.
    const Elemente& Auswahl() const;
    size_t Anzahl() const { return LoeseAuf(), gewaehlte_; }
    bool Enthaelt(const Ref<Objekt>& element) const;

    // The same for long lists of which all items may be selected: these don't count them one by one.

    bool IstLeer() const { return !alle_ && gewaehlte_ == 0; }
    /// The item that was selected first; null for none.
    Ref<Objekt> Erstes() const;
    /// For an item that the list has.
    bool IstGewaehlt(const Ref<Objekt>& element) const { return alle_ || Enthaelt(element); }

    /// Whether AlleAuswaehlen may leave the items unread. Who answers so calls LiesAusstehende before the
    /// list changes.
    std::function<bool()> DarfWarten;
    void LiesAusstehende();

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
    /// One has got another place.
    void Bewege(int32_t von, int32_t nach);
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
        bool Leer;     // there is none any more
    };

    void Pruefe() const;
    bool Gueltig(int32_t index) const { return index >= 0 && index < anzahl_(); }
    bool Setze(int32_t& ort, int32_t index);

    template <typename F>
    void Aktion(F&& schritt);
    void MeldeAktion();
    void Schliesse();
    void Vergiss(int32_t ort);
    void Verdichte() const;
    void BaueTafel(size_t platz) const;
    void HaengeAn(Ref<Objekt> element, uint32_t streuwert, bool gewaehlt) const;
    void LoeseAuf() const;
    Ref<Gesamtheit> Alle();
    int32_t Finde(const Ref<Objekt>& element, uint32_t streuwert) const;

    // Steps inside an operation
    void Merke(int32_t ort, bool gewaehlt);
    void Nimm(Ref<Objekt> element);
    void Lass(const Ref<Objekt>& element);
    void LassAlle();
    void NurNoch(const Ref<Objekt>& element, int32_t index);
    void Schalte(int32_t index);
    void NimmBereich(int32_t von, int32_t bis, bool behalte);
    void NimmNeuenBereich(int32_t von, int32_t bis, bool behalte);
    struct Bereich {
        int32_t Von, Bis;
    };
    void AendereBereich(Bereich alt, Bereich neu);

    const std::function<int32_t()> anzahl_;
    const std::function<Ref<Objekt>(int32_t)> element_;
    const int32_t faden_ = FadenId();
    SelectionMode modus_ = SelectionMode::Single;
    Orte orte_;
    std::optional<Bereich> bereich_; // while just these are selected, and no two of them are equal

    // Of all items, only those are entered that were selected before; the others when somebody asks for them.
    mutable Ref<Gesamtheit> alle_;
    mutable Elemente folge_; // while an operation runs, also what is no longer selected
    mutable std::vector<Merkmal> merkmale_;
    static constexpr int32_t Frei = -1, Geraeumt = -2;
    mutable std::vector<int32_t> tafel_; // finds an item in folge_ by its hash
    mutable size_t erstes_ = 0;          // in folge_; none before it is selected
    mutable size_t gewaehlte_ = 0;       // in folge_

    std::vector<int32_t> beruehrt_; // the places that the running operation has changed, as it did
    Ref<Gesamtheit> abgewaehlte_;   // all items were selected, and the running operation has begun anew
    std::vector<Schwach<Gesamtheit>> ausstehende_;
    bool laeuft_ = false;
};

} // namespace Tervan::UI::Controls
