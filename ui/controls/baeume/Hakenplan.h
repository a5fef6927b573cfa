#pragma once

#include "basis/objekte/Wert.h"

#include <unordered_map>
#include <unordered_set>

namespace Tervan::UI::Controls {

class Baumhaken;
class CheckRegelArgs;

/// What becomes of the check box of a node.
struct Hakenaenderung {
    Ref<Objekt> Knoten;
    std::optional<bool> Alt, Neu;
    TERVAN_VERBUND(Hakenaenderung, Knoten, Alt, Neu)
};

/// All changes of one operation on the check boxes of a tree, before any of them is
/// written: what was asked for, and what follows from that. A node hands its state
/// down to everything below it; a parent is checked when all its children are, not
/// checked when none is, and undecided between.
class Hakenplan {
public:
    using Haken = std::optional<bool>;
    using Menge = std::unordered_set<Ref<Objekt>>;

    Hakenplan(Baumhaken& baum, const CheckRegelArgs& regeln, int32_t maxFolgen)
        : baum_(baum), regeln_(regeln), maxFolgen_(maxFolgen) {}

    /// Plans what somebody asks for. False when that was planned already.
    bool Ausdruecklich(const Ref<Objekt>& knoten, Haken alt, Haken neu, bool ausloeser);
    /// Derives what follows. False when that is more than allowed. After the first time, `geaenderte` and
    /// `verlangte` are the nodes that rules have asked for since: with another state, and at all.
    bool GibWeiter(const Menge* geaenderte = nullptr, const Menge* verlangte = nullptr);
    /// Drops everything that was derived.
    void BeginneNeu();

    /// The planned state, or the present one.
    Haken Geplant(const Ref<Objekt>& knoten) const;
    bool IstAusloeser(const Ref<Objekt>& knoten) const { return ausloeser_.contains(knoten); }
    bool SindZuViele() const { return Folgen() > maxFolgen_; }
    std::vector<Hakenaenderung> Aenderungen() const;

    /// Counts the steps of the plan, for Neuerungen.
    size_t Schritte() const { return protokoll_.size(); }
    /// The nodes whose planned state has changed since a step.
    std::vector<Hakenaenderung> Neuerungen(size_t seit) const;

private:
    struct Eintrag {
        bool Explizit; // asked for, not derived
        Haken Alt, Neu;
    };

    void Setze(const Ref<Objekt>& knoten, const Eintrag& eintrag);
    bool Abgeleitet(const Ref<Objekt>& knoten, Haken alt, Haken neu);
    int64_t Folgen() const { return std::max<int64_t>(0, abweichende_ - abweichendeAusloeser_); }
    void Zaehle(const Ref<Objekt>& knoten, const Eintrag& eintrag, int wieviel);
    bool IstFest(const Ref<Objekt>& knoten) const;

    bool GibHinab();
    bool SteigeHinab(const Ref<Objekt>& knoten, bool wert);
    bool RechneHinauf(const Menge* geaenderte, const Menge* verlangte);
    void SammleEltern(Ref<Objekt> knoten, std::unordered_map<Ref<Objekt>, int>& tiefen) const;
    std::optional<Haken> AusKindern(const Ref<Objekt>& knoten) const;

    Baumhaken& baum_;
    const CheckRegelArgs& regeln_;
    const int32_t maxFolgen_;

    std::unordered_map<Ref<Objekt>, Eintrag> eintraege_;
    std::vector<Ref<Objekt>> folge_;        // as they were first planned
    std::vector<Hakenaenderung> protokoll_; // Alt: planned before the step; Neu: before the operation
    std::unordered_map<Ref<Objekt>, Haken> wuensche_;
    Menge ausloeser_;
    int64_t abweichende_ = 0, abweichendeAusloeser_ = 0;

    // Of the derivation in progress
    std::unordered_map<Ref<Objekt>, bool> weitergegeben_;
    Menge unten_[2];    // set from above, to false and to true
    Menge sperreltern_; // a locked child was left out, so they don't follow from above alone
};

} // namespace Tervan::UI::Controls
