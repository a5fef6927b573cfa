#include "ui/controls/listen/ItemCollection.h"

#include "basis/aufgaben/SynchronizationContext.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

using Aktion = NotifyCollectionChangedAction;

ItemCollection::~ItemCollection() {
    if (quelle_)
        quelle_->CollectionChanged -= horcher_;
}

// Reading ---------------------------------------------------------------------------------

int32_t ItemCollection::Count() const {
    if (!liste_)
        return int32_t(elemente_.size());
    return Anwendung::Versuche([&] { return std::max(liste_->Count(), 0); }, 0);
}

Ref<Objekt> ItemCollection::Item(int32_t index) const {
    if (index < 0 || index >= Count())
        throw ArgumentOutOfRangeException(u"index", u"Index ausserhalb der Elemente.");
    if (!liste_)
        return elemente_[index];
    return Anwendung::Versuche([&] { return liste_->Item(index); }, nullptr);
}

int32_t ItemCollection::IndexOf(const Objektgabe& wert) const {
    if (liste_)
        return Anwendung::Versuche([&] { return liste_->IndexOf(wert); }, -1);
    auto ort = std::find_if(elemente_.begin(), elemente_.end(),
                            [&](const Ref<Objekt>& element) { return Gleich<Ref<Objekt>>(element, wert); });
    return ort != elemente_.end() ? int32_t(ort - elemente_.begin()) : -1;
}

// The source ----------------------------------------------------------------------------------

void ItemCollection::PruefeSchreiben() const {
    PruefeZugriff();
    if (quelle_)
        throw InvalidOperationException(u"ItemsSource ist gesetzt: die Elemente sind nur lesbar.");
}

void ItemCollection::PruefeQuelle(const IEnumerable* quelle) const {
    if (quelle && !quelle_ && !elemente_.empty())
        throw InvalidOperationException(
            u"Items ist nicht leer: vor dem Setzen von ItemsSource zuerst Items leeren.");
}

void ItemCollection::SetzeQuelle(Ref<IEnumerable> quelle) {
    PruefeQuelle(quelle.get());
    VorAenderung();
    if (quelle_)
        quelle_->CollectionChanged -= horcher_;
    elemente_.clear();
    quelle_ = std::move(quelle);
    liste_ = Als<IList>(quelle_);
    heimweg_ = SynchronizationContext::Aktuell();
    if (quelle_) {
        horcher_ = {this, &ItemCollection::QuelleGeaendert};
        quelle_->CollectionChanged += horcher_;
    }
    LiesNeu();
}

void ItemCollection::Neuaufbau() {
    if (quelle_)
        LiesNeu();
}

void ItemCollection::LiesNeu() {
    Endlich(
        [&] {
            if (quelle_ && !liste_)
                Kopiere();
        },
        [&] { Melde({}); });
}

void ItemCollection::Kopiere() {
    elemente_.clear();
    bool zuViele = false;
    auto nimm = [&](const Ref<Objekt>& element) {
        zuViele = elemente_.size() == MaxKopie;
        if (!zuViele)
            elemente_.push_back(element);
        return !zuViele;
    };
    Anwendung::Versuche([&] { quelle_->Durchlaufe(nimm); });
    if (zuViele)
        Anwendung::MeldeGrenze(
            Formatiere(u"Die Quelle hat mehr als {0} Elemente; der Rest wird nicht gezeigt "
                       u"(eine IList wird ohne Deckel gelesen).",
                       MaxKopie));
}

void ItemCollection::QuelleGeaendert(IEnumerable& quelle, const Args& e) {
    if (FadenId() != Heimatfaden())
        return FremdGemeldet();
    if (&quelle != quelle_.get())
        return;
    if (const auto& weg = SynchronizationContext::Aktuell())
        heimweg_ = weg;
    if (liste_ || Uebernimm(e))
        Melde(e);
    else
        LiesNeu();
}

/// Runs on a thread to which nothing here belongs.
void ItemCollection::FremdGemeldet() {
    Anwendung::MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(Formatiere(
        u"ItemsSource hat auf Thread {0} gemeldet; die Elemente werden auf dem Thread des Controls "
        u"neu gelesen.",
        FadenId()))));
    if (const auto weg = heimweg_.load())
        weg->Post([selbst = Schwach<ItemCollection>(this)] {
            if (const auto sammlung = selbst.Hole())
                sammlung->Neuaufbau();
        });
}

/// Does to the copy what was done to the source; false when the report doesn't fit the copy.
bool ItemCollection::Uebernimm(const Args& e) {
    if (!e.Passt())
        return false;
    const size_t anzahl = elemente_.size(), neu = size_t(e.NewStartingIndex),
                 alt = size_t(e.OldStartingIndex);
    const auto anfang = elemente_.begin();
    switch (e.Action) {
    case Aktion::Add:
        if (neu > anzahl || anzahl + e.NewItems.size() > MaxKopie)
            return false;
        elemente_.insert(anfang + neu, e.NewItems.begin(), e.NewItems.end());
        return true;
    case Aktion::Remove:
        if (alt + e.OldItems.size() > anzahl)
            return false;
        elemente_.erase(anfang + alt, anfang + alt + e.OldItems.size());
        return true;
    case Aktion::Replace:
        if (neu + e.NewItems.size() > anzahl)
            return false;
        std::copy(e.NewItems.begin(), e.NewItems.end(), anfang + neu);
        return true;
    default:
        if (alt >= anzahl || neu >= anzahl)
            return false;
        if (alt < neu)
            std::rotate(anfang + alt, anfang + alt + 1, anfang + neu + 1);
        else
            std::rotate(anfang + neu, anfang + alt, anfang + alt + 1);
        return true;
    }
}

} // namespace Tervan::UI::Controls
