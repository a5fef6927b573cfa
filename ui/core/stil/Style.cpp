#include "ui/core/stil/Style.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/FrameworkElement.h"

#include <mutex>

namespace Tervan::UI {

// One property ------------------------------------------------------------------------

const Ref<Objekt>* Stilwert::LiesTrigger(const FrameworkElement& element, const Aktive& aktiv) const {
    for (size_t i = trigger_.size(); i-- > 0;)
        if (aktiv[trigger_[i].Trigger])
            if (auto* wert = trigger_[i].Wert->Lies(element))
                return wert;
    return nullptr;
}

void Stilwert::Wende(FrameworkElement& element, const Aktive& aktiv, Vorrang basis, Vorrang trigger) const {
    auto schreibe = [&](const Ref<Objekt>* wert, Vorrang stufe) {
        if (wert)
            eigenschaft_->SchreibeIn(element, *wert, stufe);
        else
            element.ClearValue(*eigenschaft_, stufe);
    };
    const Ref<Objekt>* wert = basis == trigger ? LiesTrigger(element, aktiv) : nullptr;
    if (!wert && grund_)
        wert = grund_->Lies(element);
    schreibe(wert, basis);
    // The first value may have made somebody take the style away.
    if (basis != trigger && !(HatTrigger() && aktiv.empty()))
        schreibe(LiesTrigger(element, aktiv), trigger);
}

void Stilwert::Entferne(FrameworkElement& element, Vorrang basis, Vorrang trigger) const {
    element.ClearValue(*eigenschaft_, basis);
    if (basis != trigger)
        element.ClearValue(*eigenschaft_, trigger);
}

// The whole style -----------------------------------------------------------------------

Style::Style(const Typ& targetType, Ref<Style> basedOn) : zieltyp_(targetType), grund_(std::move(basedOn)) {
    constexpr int maxKette = 32;
    if (!zieltyp_.IstEin(FrameworkElement::Klasse()))
        throw ArgumentException(Formatiere(u"{0} ist kein FrameworkElement.", zieltyp_.Name()),
                                u"targetType");
    if (grund_ && !zieltyp_.IstEin(grund_->zieltyp_))
        throw ArgumentException(Formatiere(u"Der Grund-Style für {0} passt nicht auf {1}.",
                                           grund_->zieltyp_.Name(), zieltyp_.Name()),
                                u"basedOn");
    int kette = 1;
    for (const Style* stil = grund_.get(); stil; stil = stil->grund_.get())
        if (++kette > maxKette)
            throw ArgumentException(Formatiere(u"Die BasedOn-Kette ist länger als {0}.", maxKette),
                                    u"basedOn");
}

void Style::Versiegle() {
    static std::mutex sperre; // styles share what they are built on
    if (versiegelt_.load(std::memory_order_acquire))
        return;
    std::lock_guard wache(sperre);
    if (versiegelt_.load(std::memory_order_relaxed))
        return;

    std::vector<Style*> kette;
    for (Style* stil = this; stil; stil = stil->grund_.get())
        kette.insert(kette.begin(), stil);
    std::vector<Stilwert> werte;
    std::vector<const Trigger*> alleTrigger;
    for (const Style* stil : kette)
        Sammle(*stil, werte, alleTrigger);

    for (Style* stil : kette) {
        stil->Setters.Versiegle();
        stil->Triggers.Versiegle();
        for (const auto& trigger : stil->Triggers)
            trigger->Versiegle();
    }
    werte_ = std::move(werte);
    trigger_ = std::move(alleTrigger);
    versiegelt_.store(true, std::memory_order_release);
}

void Style::Sammle(const Style& stil, std::vector<Stilwert>& werte,
                   std::vector<const Trigger*>& alleTrigger) const {
    auto eintrag = [&](const Setter& setter) -> Stilwert& {
        const TervanProperty<>& eigenschaft = setter.Property();
        Pruefe(eigenschaft);
        for (Stilwert& wert : werte)
            if (&wert.Property() == &eigenschaft)
                return wert;
        return werte.emplace_back(eigenschaft);
    };
    for (const Setter& setter : stil.Setters)
        eintrag(setter).Uebernimm(setter);
    for (const auto& trigger : stil.Triggers) {
        for (const Bedingung& bedingung : trigger->Bedingungen)
            Pruefe(bedingung.Property());
        for (const Setter& setter : trigger->Setters)
            eintrag(setter).NimmTrigger(alleTrigger.size(), setter);
        alleTrigger.push_back(trigger.get());
    }
}

void Style::Pruefe(const TervanProperty<>& eigenschaft) const {
    if (!eigenschaft.Attached() && !zieltyp_.IstEin(eigenschaft.OwnerType()))
        throw InvalidOperationException(Formatiere(
            u"{0} gehört nicht zu {1}; der Style kann sie nicht setzen.", eigenschaft, zieltyp_.Name()));
}

bool Style::Setzt(const TervanProperty<>& eigenschaft) {
    Versiegle();
    return std::any_of(werte_.begin(), werte_.end(),
                       [&](const Stilwert& wert) { return &wert.Property() == &eigenschaft; });
}

bool Style::HaengtAb(const TervanProperty<>& eigenschaft) const {
    return std::any_of(trigger_.begin(), trigger_.end(), [&](const Trigger* trigger) {
        return std::any_of(trigger->Bedingungen.begin(), trigger->Bedingungen.end(),
                           [&](const Bedingung& bedingung) { return &bedingung.Property() == &eigenschaft; });
    });
}

} // namespace Tervan::UI
