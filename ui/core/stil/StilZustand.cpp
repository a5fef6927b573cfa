/*
 * Keeps the values of one style on one element up to date. Wende writes them all; when a property
 * changes that the style depends on, BedingungGeaendert evaluates the triggers again and goes only
 * through the values that have some. Such writes can change further properties and lead back here,
 * so tiefe_ limits the nesting to 16. After Loese nothing more is written.
 */
#include "ui/core/stil/StilZustand.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI {

StilZustand::StilZustand(FrameworkElement& element, Ref<Style> stil, Vorrang basis, Vorrang trigger)
    : element_(element), stil_(std::move(stil)), basis_(basis), trigger_(trigger) {
    stil_->Versiegle();
    aktiv_.resize(stil_->trigger_.size());
}

void StilZustand::Wende() { Schreibe(false); }

void StilZustand::Schreibe(bool nurTrigger) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    for (size_t i = 0; i < aktiv_.size(); i++) {
        // False comes first, so that a trigger whose check throws counts as inactive.
        aktiv_[i] = false;
        SignalArgs::Versuche(fehler, [&] { aktiv_[i] = stil_->trigger_[i]->IstAktiv(element_); });
    }
    for (const Stilwert& wert : stil_->werte_) {
        // A write can lead to Loese, which empties aktiv_; the remaining values must not be
        // written then.
        if (abgeloest_)
            break;
        if (!nurTrigger || wert.HatTrigger())
            SignalArgs::Versuche(fehler, [&] { wert.Wende(element_, aktiv_, basis_, trigger_); });
    }
    fehler.Wirf();
}

void StilZustand::BedingungGeaendert() {
    constexpr int maxStufen = 16;
    if (abgeloest_)
        return;
    if (tiefe_ >= maxStufen) {
        auto fehler = std::make_exception_ptr(
            InvalidOperationException(Formatiere(u"Die Trigger des Styles für {0} lösen einander über {1} "
                                                 u"Stufen aus; die weitere Auswertung entfällt.",
                                                 stil_->TargetType().Name(), maxStufen)));
        if (!SignalArgs::MeldeEinmal(fehler))
            std::rethrow_exception(fehler);
        return;
    }
    tiefe_++;
    Endlich([&] { Schreibe(true); }, [&] { tiefe_--; });
}

void StilZustand::Loese(Style* neu) {
    SignalArgs::Bereich bereich;
    // Set before anything is removed: if a removal reports a change, BedingungGeaendert returns at
    // once, and a Schreibe still running stops.
    abgeloest_ = true;
    aktiv_.clear();
    Sammler fehler;
    for (const Stilwert& wert : stil_->werte_)
        if (!neu || !neu->Setzt(wert.Property()))
            SignalArgs::Versuche(fehler, [&] { wert.Entferne(element_, basis_, trigger_); });
    fehler.Wirf();
}

} // namespace Tervan::UI
