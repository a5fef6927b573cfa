/*
 * Works out what one operation does to the check boxes, without writing them. Wishes and derived
 * states share one entry for each node, while folge_ keeps the order of first planning and
 * protokoll_ the changes of planned states. GibWeiter hands wished states down first and then
 * computes the nodes above from their children. BeginneNeu drops what was derived but keeps the
 * wishes, so GibWeiter has to run again after it.
 */
#include "ui/controls/baeume/Hakenplan.h"

#include "ui/controls/baeume/Baumhaken.h"
#include "ui/controls/baeume/Baumzeilen.h"
#include "ui/controls/baeume/CheckRegelArgs.h"

namespace Tervan::UI::Controls {

namespace {
// Ends the walks up and down also when the data name a node as its own ancestor.
constexpr size_t MaxTiefe = 1024;
}

// Entries ------------------------------------------------------------------------------------------

void Hakenplan::Zaehle(const Ref<Objekt>& knoten, const Eintrag& eintrag, int wieviel) {
    // Setze counts the old entry out with -1 and the new one in with 1; one that changes nothing
    // is left out both times.
    if (eintrag.Alt == eintrag.Neu)
        return;
    abweichende_ += wieviel;
    if (IstAusloeser(knoten))
        abweichendeAusloeser_ += wieviel;
}

void Hakenplan::Setze(const Ref<Objekt>& knoten, const Eintrag& eintrag) {
    const auto [ort, neu] = eintraege_.try_emplace(knoten, eintrag);
    if (neu)
        folge_.push_back(knoten);
    else
        Zaehle(knoten, ort->second, -1);
    if (neu || ort->second.Neu != eintrag.Neu)
        protokoll_.push_back({knoten, neu ? eintrag.Alt : ort->second.Neu, eintrag.Alt});
    ort->second = eintrag;
    Zaehle(knoten, eintrag, 1);
}

bool Hakenplan::Ausdruecklich(const Ref<Objekt>& knoten, Haken alt, Haken neu, bool ausloeser) {
    if (ausloeser)
        ausloeser_.insert(knoten);
    wuensche_[knoten] = neu;
    const auto ort = eintraege_.find(knoten);
    if (ort != eintraege_.end() && ort->second.Explizit && ort->second.Neu == neu)
        return false;
    // The state before the operation comes from the first entry; `alt` counts only when there is
    // none.
    Setze(knoten, {true, ort != eintraege_.end() ? ort->second.Alt : alt, neu});
    return true;
}

bool Hakenplan::Abgeleitet(const Ref<Objekt>& knoten, Haken alt, Haken neu) {
    if (const auto ort = eintraege_.find(knoten); ort != eintraege_.end()) {
        if (const Eintrag bisher = ort->second; bisher.Neu != neu)
            Setze(knoten, {bisher.Explizit, bisher.Alt, neu});
    } else if (alt != neu) {
        // With a limit of 2 and two consequences counted, a third node is refused here, and
        // GibWeiter stops with an unfinished plan.
        if (Folgen() >= maxFolgen_)
            return false;
        Setze(knoten, {false, alt, neu});
    }
    return true;
}

Hakenplan::Haken Hakenplan::Geplant(const Ref<Objekt>& knoten) const {
    const auto ort = eintraege_.find(knoten);
    return ort != eintraege_.end() ? ort->second.Neu : baum_.Lies(knoten);
}

std::vector<Hakenaenderung> Hakenplan::Aenderungen() const {
    std::vector<Hakenaenderung> aenderungen;
    for (const auto& knoten : folge_)
        if (const Eintrag& eintrag = eintraege_.at(knoten); eintrag.Alt != eintrag.Neu)
            aenderungen.push_back({knoten, eintrag.Alt, eintrag.Neu});
    return aenderungen;
}

std::vector<Hakenaenderung> Hakenplan::Neuerungen(size_t seit) const {
    std::vector<Hakenaenderung> neuerungen;
    Menge gesehen;
    // Only the first step of each node counts, since it has the state planned at `seit`. A node
    // planned true, dropped by BeginneNeu and derived as true again gives davor = true and jetzt =
    // true: no news.
    for (size_t i = seit; i < protokoll_.size(); i++) {
        const auto& [knoten, davor, alt] = protokoll_[i];
        const auto ort = eintraege_.find(knoten);
        const Haken jetzt = ort != eintraege_.end() ? ort->second.Neu : alt;
        if (gesehen.insert(knoten).second && jetzt != davor)
            neuerungen.push_back({knoten, alt, jetzt});
    }
    return neuerungen;
}

// What follows --------------------------------------------------------------------------------------

/// Locked, and no rule has opened it.
bool Hakenplan::IstFest(const Ref<Objekt>& knoten) const {
    return !baum_.LiesSperre(knoten).empty() && !regeln_.IstEntsperrt(knoten);
}

bool Hakenplan::GibWeiter(const Menge* geaenderte, const Menge* verlangte) {
    // Parents are computed from the planned states of their children, so the way down must be
    // complete first.
    return GibHinab() && RechneHinauf(geaenderte, verlangte);
}

bool Hakenplan::GibHinab() {
    // SteigeHinab appends to folge_, so the end is fixed beforehand and `knoten` is a copy. What
    // is appended is derived and hands nothing down itself.
    for (size_t i = 0, anzahl = folge_.size(); i < anzahl; i++) {
        const Ref<Objekt> knoten = folge_[i];
        const Eintrag eintrag = eintraege_.at(knoten);
        // Undecided can't be handed down, and a locked node hands its state down only when it is a
        // trigger.
        if (!eintrag.Explizit || !eintrag.Neu || (IstFest(knoten) && !IstAusloeser(knoten)))
            continue;
        // On a later call, only nodes that are new here or have another state now walk down again.
        const auto [ort, neu] = weitergegeben_.try_emplace(knoten, *eintrag.Neu);
        if (!neu && ort->second == *eintrag.Neu)
            continue;
        ort->second = *eintrag.Neu;
        if (!SteigeHinab(knoten, *eintrag.Neu))
            return false;
    }
    return true;
}

bool Hakenplan::SteigeHinab(const Ref<Objekt>& wurzel, bool wert) {
    struct Ebene {
        Ref<Objekt> Knoten;
        int32_t Naechstes, Anzahl;
    };
    const Baumzeilen& daten = baum_.Zeilen();
    std::vector<Ebene> ebenen{{wurzel, 0, daten.AnzahlKinder(wurzel.get())}};
    while (!ebenen.empty()) {
        Ebene& ebene = ebenen.back();
        if (ebene.Naechstes >= ebene.Anzahl) {
            ebenen.pop_back();
            continue;
        }
        const Ref<Objekt> kind = daten.Kind(ebene.Knoten.get(), ebene.Naechstes++);
        if (!kind)
            continue;
        baum_.MerkeEltern(kind, ebene.Knoten);
        if (const auto ort = eintraege_.find(kind); ort != eintraege_.end() && ort->second.Explizit)
            continue; // it hands down its own
        if (IstFest(kind)) {
            // The locked child keeps its state and nothing below it is visited, so the parent may
            // turn out undecided and is computed on the way up.
            sperreltern_.insert(ebene.Knoten);
            continue;
        }
        if (!unten_[wert].insert(kind).second || ebenen.size() >= MaxTiefe)
            continue;
        if (!Abgeleitet(kind, baum_.Lies(kind), wert))
            return false;
        // This may move the stack, so `ebene` must not be used after it.
        ebenen.push_back({kind, 0, daten.AnzahlKinder(kind.get())});
    }
    return true;
}

/// Enters the node and what stands above it, each with its distance from the topmost one.
void Hakenplan::SammleEltern(Ref<Objekt> knoten, std::unordered_map<Ref<Objekt>, int>& tiefen) const {
    std::vector<Ref<Objekt>> weg;
    while (knoten && weg.size() < MaxTiefe && !tiefen.contains(knoten)) {
        weg.push_back(knoten);
        knoten = baum_.Eltern(knoten);
    }
    const auto oben = tiefen.find(knoten);
    // If the walk stopped at a node of depth 1, the one below it gets 2 and the next 3; otherwise
    // counting starts with 0.
    int tiefe = oben != tiefen.end() ? oben->second + 1 : 0;
    for (auto ort = weg.rbegin(); ort != weg.rend(); ++ort)
        tiefen[*ort] = tiefe++;
}

bool Hakenplan::RechneHinauf(const Menge* geaenderte, const Menge* verlangte) {
    std::unordered_map<Ref<Objekt>, int> tiefen;
    Menge erzwungen; // to be computed though somebody has asked for something else before
    for (const auto& knoten : folge_)
        if (eintraege_.at(knoten).Explizit)
            SammleEltern(baum_.Eltern(knoten), tiefen);
    for (const auto& knoten : sperreltern_)
        SammleEltern(knoten, tiefen);
    for (const auto& knoten : geaenderte ? *geaenderte : Menge()) {
        Ref<Objekt> eltern = baum_.Eltern(knoten);
        SammleEltern(eltern, tiefen);
        for (size_t i = 0; eltern && i < MaxTiefe && erzwungen.insert(eltern).second; i++)
            eltern = baum_.Eltern(eltern);
    }

    std::vector<std::pair<int, Ref<Objekt>>> reihe;
    for (const auto& [knoten, tiefe] : tiefen)
        reihe.emplace_back(tiefe, knoten);
    // Deepest first: with depths 0, 1 and 2, the node at 2 must have its new state before the one
    // at 1 looks at its children.
    std::sort(reihe.begin(), reihe.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (const auto& [tiefe, knoten] : reihe) {
        const auto ort = eintraege_.find(knoten);
        const bool explizit = ort != eintraege_.end() && ort->second.Explizit;
        // What rules asked for last stands. An older wish gives way only when something below it
        // was changed since.
        if ((verlangte && verlangte->contains(knoten)) || (explizit && !erzwungen.contains(knoten)) ||
            IstFest(knoten))
            continue;
        if (const auto neu = AusKindern(knoten))
            if (!Abgeleitet(knoten, ort != eintraege_.end() ? ort->second.Alt : baum_.Lies(knoten), *neu))
                return false;
    }
    return true;
}

/// Nothing for a node without children.
std::optional<Hakenplan::Haken> Hakenplan::AusKindern(const Ref<Objekt>& knoten) const {
    const int32_t anzahl = baum_.Zeilen().AnzahlKinder(knoten.get());
    if (anzahl == 0)
        return std::nullopt;
    bool mit = false, ohne = false;
    for (int32_t i = 0; i < anzahl && !(mit && ohne); i++)
        if (const Ref<Objekt> kind = baum_.Zeilen().Kind(knoten.get(), i)) {
            const Haken haken = Geplant(kind);
            // An undecided child sets both, so one is enough for an undecided parent.
            mit |= haken != false;
            ohne |= haken != true;
        }
    // Undecided is a result here and not the same as nothing. If the data give only null children,
    // the result is false.
    return mit && ohne ? Haken() : Haken(mit);
}

void Hakenplan::BeginneNeu() {
    // Left in place, these would make GibHinab and SteigeHinab skip what has to be derived again.
    weitergegeben_.clear();
    unten_[0].clear();
    unten_[1].clear();
    sperreltern_.clear();
    for (const auto& knoten : std::exchange(folge_, {})) {
        const Eintrag eintrag = eintraege_.at(knoten);
        if (eintrag.Explizit) {
            folge_.push_back(knoten);
            if (const Haken wunsch = wuensche_.at(knoten); eintrag.Neu != wunsch)
                Setze(knoten, {true, eintrag.Alt, wunsch});
            continue;
        }
        // The log grows on instead of being cleared, so a step number taken earlier stays valid
        // for Neuerungen.
        protokoll_.push_back({knoten, eintrag.Neu, eintrag.Alt});
        Zaehle(knoten, eintrag, -1);
        eintraege_.erase(knoten);
    }
}

} // namespace Tervan::UI::Controls
