#pragma once

#include "ui/controls/baeume/Hakenplan.h"

#include <functional>

namespace Tervan::UI::Controls {

class Baumzeilen;
class TreeView;

/// What came of an operation on check boxes.
enum class HakenErgebnis : uint8_t {
    Geschrieben,
    Unveraendert,
    Gesperrt,    // all nodes that would change are locked
    Abgebrochen, // by a rule
    Verworfen,   // it broke a rule; nothing has changed
};
TERVAN_AUFZAEHLUNG(HakenErgebnis, Geschrieben, Unveraendert, Gesperrt, Abgebrochen, Verworfen)

/// The check boxes of a tree. A change is planned first, with all that follows from
/// it and what the program's rules add, and then written whole or not at all.
class Baumhaken {
public:
    using Haken = std::optional<bool>;
    using Elemente = std::vector<Ref<Objekt>>;

    explicit Baumhaken(TreeView& baum) : baum_(baum) {}
    const Baumzeilen& Zeilen() const;

    Haken Lies(const Ref<Objekt>& knoten) const;
    /// The reason; empty when the node isn't locked.
    std::u16string LiesSperre(const Ref<Objekt>& knoten) const;
    /// As far as it can be known.
    Ref<Objekt> Eltern(const Ref<Objekt>& knoten);
    /// For nodes without a row.
    void MerkeEltern(const Ref<Objekt>& knoten, const Ref<Objekt>& eltern);

    /// For the program, which hears by an exception of what can't be. With `trotzSperre` also nodes that are
    /// locked.
    HakenErgebnis Setze(const Elemente& knoten, Haken neu, bool trotzSperre);
    /// For gestures: what can't be is only reported.
    HakenErgebnis Schalte(const Elemente& knoten, Haken neu);
    /// Forgets what the program's data don't keep.
    void Vergiss();

private:
    enum class Phase : uint8_t { Ruhe, Plan, Schreiben };
    using Ruecknahme = std::vector<std::function<void()>>;

    HakenErgebnis Beginne(const Elemente& knoten, Haken neu, bool trotzSperre);
    HakenErgebnis Fuehre(const std::vector<Hakenaenderung>& ausloeser, bool trotzSperre, int32_t maxFolgen);
    bool RufeRegeln(CheckRegelArgs& regeln);
    HakenErgebnis Schreibe(const Hakenplan& plan, const CheckRegelArgs& regeln, bool trotzSperre);
    HakenErgebnis Verwirf(std::u16string grund);
    HakenErgebnis Verstoss(std::u16string_view text);
    HakenErgebnis ZuVieleFolgen(int32_t maxFolgen);
    void SchreibeHaken(const Ref<Objekt>& knoten, Haken haken);
    void SchreibeSperre(const Ref<Objekt>& knoten, const std::u16string& grund);
    static void NimmZurueck(const Ruecknahme& schritte);
    std::unordered_map<Ref<Objekt>, Ref<Objekt>>& Elternkarte();

    TreeView& baum_; // owns this
    std::unordered_map<Ref<Objekt>, Haken> eigeneHaken_;
    std::unordered_map<Ref<Objekt>, std::u16string> eigeneSperren_;
    std::unordered_map<Ref<Objekt>, Ref<Objekt>> elternkarte_; // as far as met in one operation
    bool elternFehltGemeldet_ = false;

    Phase phase_ = Phase::Ruhe;
    std::u16string verstoss_; // why an operation was refused, until that is reported
    int verschachtelung_ = 0;
    bool verschachtelungGemeldet_ = false;
};

} // namespace Tervan::UI::Controls
