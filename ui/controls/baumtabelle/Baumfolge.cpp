#include "ui/controls/baumtabelle/Baumfolge.h"

#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

/// Watches one node, in however many rows it stands.
class Baumfolge::Abo final : public Objekt {
    TERVAN_KLASSE(Abo, Objekt, u"Tervan.UI.Controls")

public:
    Abo(Baumfolge& folge, const Ref<Objekt>& knoten) : folge_(&folge), knoten_(knoten) {}
    int32_t Zeilen = 0;

    void Beginne(const Baumdaten& daten) {
        folge_->Versuche(knoten_.Hole(), [&] {
            kinder_ = daten.KinderListe(knoten_.Hole().get());
            if (kinder_)
                kinder_->CollectionChanged += {this, &Abo::KinderGeaendert};
            offen_ = daten.AbonniereAufgeklappt(knoten_.Hole().get(), {this, &Abo::OffenGeaendert});
        });
    }
    void Loese() {
        if (kinder_)
            kinder_->CollectionChanged -= {this, &Abo::KinderGeaendert};
        if (offen_)
            offen_->Dispose();
        kinder_ = nullptr;
        offen_ = nullptr;
        gilt_ = false;
    }

private:
    void KinderGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) { Melde(true); }
    void OffenGeaendert() {
        if (gilt_ && !folge_->schreibt_)
            Melde(false);
    }
    void Melde(bool kinder) {
        if (const auto knoten = gilt_ ? knoten_.Hole() : nullptr)
            folge_->Aktualisiere(knoten, kinder);
    }

    Baumfolge* const folge_; // ends this before it dies
    const Schwach<Objekt> knoten_;
    Ref<IList> kinder_;
    Ref<Griff> offen_;
    bool gilt_ = true;
};

Baumfolge::~Baumfolge() {
    for (const auto& [knoten, abo] : abos_)
        abo->Loese();
}

// Reading rows -------------------------------------------------------------------------------------

const Baumfolge::Zeile& Baumfolge::An(int32_t index) const {
    PruefeIndex(index, Count());
    return zeilen_[size_t(index)];
}

int32_t Baumfolge::IndexOf(const Objektgabe& knoten) const {
    const Ref<Objekt> gesucht = knoten;
    const auto ort = std::find_if(zeilen_.begin(), zeilen_.end(),
                                  [&](const Zeile& zeile) { return zeile.Knoten == gesucht; });
    return ort == zeilen_.end() ? -1 : int32_t(ort - zeilen_.begin());
}

int32_t Baumfolge::ElternZeile(int32_t index) const {
    const int32_t stufe = An(index).Stufe;
    while (--index >= 0 && zeilen_[size_t(index)].Stufe >= stufe) {
    }
    return index;
}

void Baumfolge::PruefeSchreiben() const {
    throw NotSupportedException(u"Die Zeilen eines Baums ändern sich über den Baum.");
}

// The data -----------------------------------------------------------------------------------------

template <typename F>
auto Baumfolge::Versuche(const Ref<Objekt>& knoten, F&& lies) const -> decltype(lies()) {
    try {
        return lies();
    } catch (...) {
        if (gemeldete_.insert(knoten).second)
            Anwendung::MeldeAusnahme(std::current_exception());
    }
    return decltype(lies())();
}

bool Baumfolge::IstOffen(const Ref<Objekt>& knoten) const {
    const auto wert =
        Versuche(knoten, [&] { return Baum ? Baum->LiesAufgeklappt(knoten.get()) : std::nullopt; });
    return wert ? *wert : offene_.contains(knoten);
}

bool Baumfolge::HatKinder(const Ref<Objekt>& knoten) const {
    return Versuche(knoten, [&] { return Baum && Baum->AnzahlKinder(knoten.get()) > 0; });
}

Baumfolge::Knotenliste Baumfolge::Kinder(const Ref<Objekt>& knoten) const {
    Knotenliste kinder;
    Versuche(knoten, [&] {
        const Ref<IList> liste = Baum ? Baum->KinderListe(knoten.get()) : nullptr;
        for (int32_t i = 0; liste && i < liste->Count(); i++)
            if (Ref<Objekt> kind = liste->Item(i))
                kinder.push_back(std::move(kind));
    });
    if (Ordne)
        Ordne(kinder);
    return kinder;
}

void Baumfolge::SetzeOffen(const Ref<Objekt>& knoten, bool offen) {
    const bool vorher = std::exchange(schreibt_, true);
    const bool geschrieben =
        Versuche(knoten, [&] { return Baum && Baum->SchreibeAufgeklappt(knoten.get(), offen); });
    schreibt_ = vorher;
    if (geschrieben)
        return;
    if (offen)
        offene_.insert(knoten);
    else
        offene_.erase(knoten);
}

// Building rows ------------------------------------------------------------------------------------

void Baumfolge::Lies(Ref<IEnumerable> wurzeln) {
    if (wurzeln_)
        wurzeln_->CollectionChanged -= {this, &Baumfolge::WurzelnGeaendert};
    wurzeln_ = std::move(wurzeln);
    if (wurzeln_)
        wurzeln_->CollectionChanged += {this, &Baumfolge::WurzelnGeaendert};
    LiesNeu();
}

void Baumfolge::WurzelnGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) { LiesNeu(); }

/// The data may change while they are read; the rows don't.
template <typename F>
void Baumfolge::Lesend(F&& schritt) {
    liest_ = true;
    Endlich(schritt, [&] { liest_ = false; });
}

void Baumfolge::LiesNeu() {
    constexpr int hoechstens = 10; // some data change whenever they are read
    veraltet_ = true;
    if (liest_)
        return;
    std::vector<Zeile> neue;
    for (int runde = 0; runde < hoechstens && std::exchange(veraltet_, false); runde++)
        Lesend([&] { neue = LiesZeilen(); });
    veraltet_ = false;
    zeilen_ = std::move(neue);
    Melde({});
}

std::vector<Baumfolge::Zeile> Baumfolge::LiesZeilen() {
    for (const auto& [knoten, abo] : std::exchange(abos_, {}))
        abo->Loese();
    Knotenliste wurzeln;
    if (const Ref<IEnumerable> quelle = wurzeln_)
        Versuche(nullptr, [&] {
            quelle->Durchlaufe([&](const Ref<Objekt>& wurzel) {
                if (wurzel)
                    wurzeln.push_back(wurzel);
                return true;
            });
        });
    if (Ordne)
        Ordne(wurzeln);
    std::vector<Zeile> neue;
    Knotenliste pfad;
    for (const auto& wurzel : wurzeln)
        Sammle(wurzel, pfad, neue);
    return neue;
}

/// Appends a node with what is shown below it, unless it stands above itself. `pfad`: the nodes above.
void Baumfolge::Sammle(const Ref<Objekt>& knoten, Knotenliste& pfad, std::vector<Zeile>& ziel) {
    if (std::find(pfad.begin(), pfad.end(), knoten) != pfad.end() || ziel.size() == MaxZeilen)
        return;
    const auto stufe = int32_t(pfad.size());
    const size_t hier = ziel.size();
    ziel.push_back({knoten, stufe, false});
    Beobachte(knoten);
    if (stufe == TiefsteStufe || !IstOffen(knoten) || !HatKinder(knoten))
        return;
    ziel[hier].Offen = true;
    pfad.push_back(knoten);
    for (const auto& kind : Kinder(knoten))
        Sammle(kind, pfad, ziel);
    pfad.pop_back();
}

void Baumfolge::Beobachte(const Ref<Objekt>& knoten) {
    if (!Baum)
        return;
    Ref<Abo>& abo = abos_[knoten];
    if (!abo) {
        abo = Neu<Abo>(*this, knoten);
        abo->Beginne(*Baum);
    }
    abo->Zeilen++;
}

void Baumfolge::Vergiss(const Ref<Objekt>& knoten) {
    const auto eintrag = abos_.find(knoten);
    if (eintrag == abos_.end() || --eintrag->second->Zeilen > 0)
        return;
    eintrag->second->Loese();
    abos_.erase(eintrag);
}

// Expanding and collapsing -------------------------------------------------------------------------

/// Shows the children below a row, if that is to be.
void Baumfolge::Zeige(int32_t index) {
    Zeile& zeile = zeilen_[size_t(index)];
    if (zeile.Offen || zeile.Stufe == TiefsteStufe)
        return;
    Knotenliste pfad{zeile.Knoten};
    for (int32_t eltern = ElternZeile(index); eltern >= 0; eltern = ElternZeile(eltern))
        pfad.push_back(zeilen_[size_t(eltern)].Knoten);
    std::vector<Zeile> neue;
    Lesend([&] {
        zeile.Offen = IstOffen(zeile.Knoten) && HatKinder(zeile.Knoten);
        if (zeile.Offen)
            for (const auto& kind : Kinder(zeile.Knoten))
                Sammle(kind, pfad, neue);
    });
    NotifyCollectionChangedEventArgs e{NotifyCollectionChangedAction::Add, {}, index + 1};
    for (const Zeile& neueZeile : neue)
        e.NewItems.push_back(neueZeile.Knoten);
    zeilen_.insert(zeilen_.begin() + index + 1, std::make_move_iterator(neue.begin()),
                   std::make_move_iterator(neue.end()));
    if (!e.NewItems.empty())
        Melde(e);
    if (veraltet_)
        LiesNeu();
}

void Baumfolge::Verberge(int32_t index) {
    if (!std::exchange(zeilen_[size_t(index)].Offen, false))
        return;
    int32_t ende = index + 1;
    NotifyCollectionChangedEventArgs e{NotifyCollectionChangedAction::Remove, {}, -1, {}, ende};
    for (; ende < Count() && zeilen_[size_t(ende)].Stufe > zeilen_[size_t(index)].Stufe; ende++)
        e.OldItems.push_back(zeilen_[size_t(ende)].Knoten);
    zeilen_.erase(zeilen_.begin() + index + 1, zeilen_.begin() + ende);
    for (const auto& knoten : e.OldItems)
        Vergiss(knoten);
    if (!e.OldItems.empty())
        Melde(e);
}

/// From the bottom up, as rows below may come and go. The row itself is shown anew, too.
template <typename F>
void Baumfolge::FuerZeilenVon(const Ref<Objekt>& knoten, F&& schritt) {
    if (liest_) {
        veraltet_ = true;
        return;
    }
    for (int32_t i = Count() - 1; i >= 0; i--) {
        if (i >= Count() || zeilen_[size_t(i)].Knoten != knoten)
            continue;
        schritt(i);
        if (i < Count() && zeilen_[size_t(i)].Knoten == knoten)
            Melde({NotifyCollectionChangedAction::Replace, {knoten}, i, {knoten}, i});
    }
}

/// The children of a node have changed, or only whether they are shown.
void Baumfolge::Aktualisiere(const Ref<Objekt>& knoten, bool kinder) {
    const bool zu = kinder || !IstOffen(knoten);
    FuerZeilenVon(knoten, [&](int32_t index) {
        if (zu)
            Verberge(index);
        if (index < Count() && zeilen_[size_t(index)].Knoten == knoten)
            Zeige(index);
    });
}

void Baumfolge::Klappe(const Ref<Objekt>& knoten, bool offen) {
    PruefeZugriff();
    SetzeOffen(knoten, offen);
    Aktualisiere(knoten, false);
}

void Baumfolge::KlappeGanzAuf(const Ref<Objekt>& knoten) {
    PruefeZugriff();
    FuerZeilenVon(knoten, [&](int32_t index) { Verberge(index); });
    OeffneAlle(knoten);
    Aktualisiere(knoten, false);
}

void Baumfolge::OeffneAlle(const Ref<Objekt>& knoten) {
    constexpr size_t hoechstens = 1'000'000; // some data make new nodes as long as they are asked
    std::unordered_set<Ref<Objekt>> gesehene{knoten};
    Knotenliste ebene{knoten};
    for (int32_t stufe = 0; stufe <= TiefsteStufe; stufe++)
        for (const auto& offener : std::exchange(ebene, {})) {
            SetzeOffen(offener, true);
            for (const auto& kind : Kinder(offener))
                if (gesehene.size() < hoechstens && gesehene.insert(kind).second)
                    ebene.push_back(kind);
        }
}

} // namespace Tervan::UI::Controls
