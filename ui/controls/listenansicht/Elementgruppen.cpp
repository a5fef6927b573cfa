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
        elemente_[Gruppe(schluessel(element))].push_back(element);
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

int32_t Elementgruppen::ReiheEin(const Ref<Objekt>& element, const Ref<Objekt>& schluessel) {
    const size_t gruppe = Gruppe(schluessel);
    elemente_[gruppe].push_back(element);
    gruppen_[gruppe].SetzeAnzahl(gruppen_[gruppe].Anzahl + 1);
    for (size_t i = gruppe + 1; i < gruppen_.size(); i++)
        gruppen_[i].Start++;
    anzahl_++;
    return gruppen_[gruppe].Start + gruppen_[gruppe].Anzahl - 1;
}

} // namespace Tervan::UI::Controls
