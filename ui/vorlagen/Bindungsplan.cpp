#include "ui/vorlagen/Bindungsplan.h"

namespace Tervan::UI::Controls {

Bindungsart::~Bindungsart() {
    for (auto* a = gelesene_.load(); a;)
        delete std::exchange(a, a->Naechste);
}

void Bindungsart::MerkeGelesene(const TervanProperty<>& eigenschaft) const {
    if (HaengtAb(eigenschaft))
        return;
    auto* neue = new Abhaengigkeit{eigenschaft, gelesene_.load()};
    while (!gelesene_.compare_exchange_weak(neue->Naechste, neue))
        ;
}

void Bindungsschritt::GibFrei() const {
    if (Art.Weg.Gehe)
        Animation::Animator::HalteAn(Ziel, Art.Eigenschaft, Vorrang::Lokal);
    Ziel.ClearValue(Art.Eigenschaft);
}

Bindungsplan::~Bindungsplan() {
    for (Bindungsart* art = erste_.load(); art;)
        delete std::exchange(art, art->naechste_.load());
}

Bindungsplan::Leser::~Leser() = default;

const Bindungsart& Bindungsplan::Leser::Naechste(const Bindungsart& art) {
    Bindungsart* vorhandene = stelle_->load(std::memory_order_acquire);
    if (!vorhandene) {
        auto neue = std::make_unique<Bindungsart>(art);
        if (stelle_->compare_exchange_strong(vorhandene, neue.get(), std::memory_order_acq_rel))
            vorhandene = neue.release();
    }
    stelle_ = &vorhandene->naechste_;
    if (vorhandene->IstWie(art))
        return *vorhandene;
    return *eigene_.emplace_back(std::make_unique<Bindungsart>(art));
}

} // namespace Tervan::UI::Controls
