#include "ui/core/daten/Abgleichliste.h"

#include <ranges>

namespace Tervan::UI {

using Aktion = NotifyCollectionChangedAction;

namespace {
/// Of more ranges, those who listen are quicker reading everything.
constexpr size_t Hoechstens = 32;
} // namespace

void Abgleichliste::Uebernimm(Elemente neue, const Ordnung& stehtVor) {
    PruefeSchreiben();
    const auto abschnitte = Vergleiche(neue, stehtVor);
    bool folgt = abschnitte.size() <= Hoechstens;
    for (const Abschnitt& abschnitt : std::views::reverse(abschnitte)) // those in front keep their places
        folgt = folgt && Tausche(abschnitt, neue);
    if (folgt)
        return;
    VorAenderung();
    elemente_ = std::move(neue);
    Melde({});
}

/// Where the states differ, up to one range too many.
auto Abgleichliste::Vergleiche(const Elemente& neue, const Ordnung& stehtVor) const
    -> std::vector<Abschnitt> {
    std::vector<Abschnitt> abschnitte;
    size_t alt = 0, neu = 0;
    const size_t alteBis = elemente_.size(), neueBis = neue.size();
    while (abschnitte.size() <= Hoechstens) {
        while (alt < alteBis && neu < neueBis && elemente_[alt] == neue[neu])
            alt++, neu++;
        if (alt == alteBis && neu == neueBis)
            break;
        const size_t ab = alt, von = neu;
        while ((alt < alteBis || neu < neueBis) &&
               (alt == alteBis || neu == neueBis || elemente_[alt] != neue[neu]))
            if (neu == neueBis || (alt < alteBis && stehtVor(*elemente_[alt], *neue[neu])))
                alt++;
            else
                neu++;
        abschnitte.push_back({ab, alt - ab, von, neu - von});
    }
    return abschnitte;
}

/// False when somebody has changed the list on hearing of it.
bool Abgleichliste::Tausche(const Abschnitt& abschnitt, const Elemente& neue) {
    const auto [ab, weg, von, dazu] = abschnitt;
    const uint32_t version = Version();
    uint32_t schritte = 0;
    if (weg > 0) {
        VorAenderung();
        const auto erstes = elemente_.begin() + ptrdiff_t(ab), ende = erstes + ptrdiff_t(weg);
        const Elemente alte(erstes, ende);
        elemente_.erase(erstes, ende);
        Melde({.Action = Aktion::Remove, .OldItems = alte, .OldStartingIndex = int32_t(ab)});
        schritte++;
    }
    if (dazu > 0 && Version() == version + schritte) {
        VorAenderung();
        const auto erstes = neue.begin() + ptrdiff_t(von), ende = erstes + ptrdiff_t(dazu);
        elemente_.insert(elemente_.begin() + ptrdiff_t(ab), erstes, ende);
        Melde({.Action = Aktion::Add, .NewItems = {erstes, ende}, .NewStartingIndex = int32_t(ab)});
        schritte++;
    }
    return Version() == version + schritte;
}

} // namespace Tervan::UI
