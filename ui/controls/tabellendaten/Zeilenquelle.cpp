/*
 * Turns the notices of a list into row changes that a grid can follow, and works out where a row
 * stands after such a change. Listenquelle subscribes to the list in Aufbau, translates each
 * notice in ListeGeaendert and passes it to its listeners through MeldeAenderung. Failures while
 * reading or telling are reported to the application and don't reach the caller.
 */
#include "ui/controls/tabellendaten/Zeilenquelle.h"

#include "ui/core/Anwendung.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

int32_t ZeilenAenderung::Danach(int32_t zeile) const {
    // Added up in 64 bits, since Index + Anzahl could overflow an int32_t.
    const bool darin = zeile >= Index && zeile < int64_t(Index) + Anzahl;
    switch (Art) {
    case ZeilenAenderungsArt::Eingefuegt:
        return zeile < Index ? zeile : zeile + Anzahl;
    case ZeilenAenderungsArt::Entfernt:
        return darin ? -1 : zeile < Index ? zeile : zeile - Anzahl;
    case ZeilenAenderungsArt::Ersetzt:
        return darin ? -1 : zeile;
    case ZeilenAenderungsArt::Bewegt:
        // The row is first taken out, then put in at Ziel, which counts without it. With a move
        // from 0 to 2, row 1 becomes 0, row 2 becomes 1, and row 3 becomes 2 and then 3 again.
        return darin ? Ziel : zeile - (zeile > Index) + (zeile - (zeile > Index) >= Ziel);
    default:
        return zeile;
    }
}

void Zeilenquelle::MeldeAenderung(const ZeilenAenderung& aenderung) {
    Geaendert.FuerJeden([&](const auto& handler) {
        try {
            handler(aenderung);
        } catch (...) {
            Anwendung::MeldeAusnahme(std::current_exception());
        }
    });
}

Listenquelle::Listenquelle(Ref<IList> liste) : liste_(std::move(liste)) {
    if (!liste_)
        throw ArgumentNullException(u"liste");
}

void Listenquelle::Aufbau() {
    Zeilenquelle::Aufbau();
    liste_->CollectionChanged += {this, &Listenquelle::ListeGeaendert};
}

void Listenquelle::Trenne() { liste_->CollectionChanged -= {this, &Listenquelle::ListeGeaendert}; }

int32_t Listenquelle::Anzahl() const {
    try {
        // A negative count is taken as 0. When counting fails, the last count that was read stays
        // valid.
        letzteAnzahl_ = std::max(liste_->Count(), 0);
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
    }
    return letzteAnzahl_;
}

Zeilenquelle::Zeile Listenquelle::Zustand(int32_t index) const {
    // Counts anew for each row, as the list may have become shorter since the caller asked.
    if (index < 0 || index >= Anzahl())
        return {};
    try {
        return {ZeilenZustand::Vorhanden, liste_->Item(index)};
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
        return {ZeilenZustand::Fehlerhaft};
    }
}

Zeilenverbleib Listenquelle::Verbleib() const {
    // Without IUmstellbar the function returned is empty, which tells the caller that nobody knows
    // where the rows went.
    const auto* umstellbar = dynamic_cast<const IUmstellbar*>(liste_.get());
    return umstellbar ? umstellbar->Verbleib() : Zeilenverbleib();
}

void Listenquelle::Neugelesen() {
    // Once the list has told of a change itself, this does nothing; otherwise each change would be
    // told twice.
    if (!meldetSelbst_)
        MeldeAenderung({});
}

void Listenquelle::ListeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
    using enum ZeilenAenderungsArt;
    // Set before the notice is checked: even one that doesn't fit shows that the list tells of its
    // changes.
    meldetSelbst_ = true;
    const auto neue = int32_t(e.NewItems.size()), alte = int32_t(e.OldItems.size());
    // Positions that can't be relied on would put rows in wrong places, so everything is read
    // again.
    if (!e.Passt())
        return MeldeAenderung({});
    switch (e.Action) {
    case NotifyCollectionChangedAction::Add:
        return MeldeAenderung({Eingefuegt, e.NewStartingIndex, neue});
    case NotifyCollectionChangedAction::Remove:
        return MeldeAenderung({Entfernt, e.OldStartingIndex, alte});
    case NotifyCollectionChangedAction::Replace:
        // Rows that take their own places are only to be shown anew. They stay selected.
        return MeldeAenderung({e.NewItems == e.OldItems ? Geladen : Ersetzt, e.NewStartingIndex, neue});
    default:
        return MeldeAenderung({Bewegt, e.OldStartingIndex, 1, e.NewStartingIndex});
    }
}

} // namespace Tervan::UI::Controls
