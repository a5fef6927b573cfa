#include "ui/controls/listenansicht/Elementgruppen.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Controls {

void ListViewGruppe::SetzeAnzahl(int32_t anzahl) {
    Anzahl = anzahl;
    Text = Formatiere(u"{0} ({1})", WertText(Schluessel), anzahl);
}

Elementgruppen::Elementgruppen(const IList& elemente,
                               const std::function<Ref<Objekt>(const Ref<Objekt>&)>& schluessel) {
    for (int32_t i = 0; i < elemente.Count(); i++) {
        const Ref<Objekt> element = elemente.Item(i);
        const size_t gruppe = Gruppe(schluessel(element));
        elemente_[gruppe].push_back(element);
        gruppeVon_.push_back(uint32_t(gruppe));
    }
    for (size_t i = 0; i < gruppen_.size(); i++) {
        gruppen_[i].Start = anzahl_;
        gruppen_[i].SetzeAnzahl(int32_t(elemente_[i].size()));
        anzahl_ += gruppen_[i].Anzahl;
    }
}

/// Makes it when it is the first one with that key.
size_t Elementgruppen::Gruppe(const Ref<Objekt>& schluessel) {
    const auto [ort, neu] = orte_.try_emplace(schluessel, gruppen_.size());
    if (neu) {
        gruppen_.push_back({.Schluessel = schluessel, .Start = anzahl_});
        elemente_.emplace_back();
    }
    return ort->second;
}

Ref<Objekt> Elementgruppen::Item(int32_t index) const {
    PruefeIndex(index, anzahl_);
    const auto danach = std::ranges::upper_bound(gruppen_, index, {}, &ListViewGruppe::Start);
    const size_t gruppe = size_t(danach - gruppen_.begin()) - 1;
    return elemente_[gruppe][size_t(index - gruppen_[gruppe].Start)];
}

int32_t Elementgruppen::PlatzInGruppe(int32_t index, size_t gruppe) const {
    return int32_t(std::count(gruppeVon_.begin(), gruppeVon_.begin() + index, uint32_t(gruppe)));
}

void Elementgruppen::Zaehle(size_t gruppe, int32_t um) {
    gruppen_[gruppe].SetzeAnzahl(gruppen_[gruppe].Anzahl + um);
    for (size_t i = gruppe + 1; i < gruppen_.size(); i++)
        gruppen_[i].Start += um;
    anzahl_ += um;
}

std::optional<int32_t> Elementgruppen::Fuege(int32_t index, const Ref<Objekt>& element,
                                             const Ref<Objekt>& schluessel) {
    const size_t gruppe = Gruppe(schluessel);
    const int32_t platz = PlatzInGruppe(index, gruppe);
    if (platz == 0 && index < anzahl_)
        return std::nullopt;
    elemente_[gruppe].insert(elemente_[gruppe].begin() + platz, element);
    gruppeVon_.insert(gruppeVon_.begin() + index, uint32_t(gruppe));
    Zaehle(gruppe, 1);
    return gruppen_[gruppe].Start + platz;
}

std::optional<int32_t> Elementgruppen::Entferne(int32_t index) {
    const size_t gruppe = gruppeVon_[size_t(index)];
    const int32_t platz = PlatzInGruppe(index, gruppe);
    if (platz == 0)
        return std::nullopt;
    elemente_[gruppe].erase(elemente_[gruppe].begin() + platz);
    gruppeVon_.erase(gruppeVon_.begin() + index);
    Zaehle(gruppe, -1);
    return gruppen_[gruppe].Start + platz;
}

} // namespace Tervan::UI::Controls
