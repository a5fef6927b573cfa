/*
 * Keeps a tree as a flat list of rows, each node before its children and with its depth. BaueNeu
 * reads everything from the roots, Aktualisiere rereads the branch below one node, and Folge fits
 * in a single reported change. The latter two replace rows through Tausche, and the Ersatz they
 * hand back tells the caller which rows went and how many came. Reading a node's children also
 * subscribes to their list with an Abo, so nodes that leave the rows must go through Vergiss.
 */
#include "ui/controls/baeume/Baumzeilen.h"

#include "basis/aufgaben/SynchronizationContext.h"
#include "basis/fehler/Meldung.h"
#include "ui/controls/baeume/Geschwister.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

/// Watches the children of one node.
class Baumzeilen::Abo final : public Objekt {
    TERVAN_KLASSE(Abo, Objekt, u"Tervan.UI.Controls")

public:
    Abo(Baumzeilen& zeilen, Ref<Objekt> knoten, Ref<IList> kinder)
        : zeilen_(&zeilen), knoten_(std::move(knoten)), kinder_(std::move(kinder)), faden_(FadenId()),
          heimweg_(zeilen.heimweg_) {}
    void Beginne() { kinder_->CollectionChanged += {this, &Abo::Geaendert}; }
    // Unsubscribing alone isn't enough: a call posted by FremdGemeldet may still be on its way,
    // and gilt_ makes it end without effect.
    void Loese() {
        kinder_->CollectionChanged -= {this, &Abo::Geaendert};
        gilt_ = false;
    }

private:
    void Geaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
        if (FadenId() != faden_)
            return FremdGemeldet();
        const Ref<Baumzeilen> zeilen = zeilen_.Hole();
        if (zeilen && gilt_)
            zeilen->KinderGeaendert(knoten_, *kinder_, e);
    }
    /// Nothing here may be read on that thread.
    void FremdGemeldet() {
        Anwendung::MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(Formatiere(
            u"Eine Kinderliste hat auf Thread {0} gemeldet; der Knoten wird auf dem Thread des Controls neu "
            u"gelesen.",
            FadenId()))));
        // The details of the change are left out, since the list may have moved on before the post
        // runs; the node is read anew instead. The weak reference lets the Abo go in the meantime.
        if (heimweg_)
            heimweg_->Post([selbst = Schwach<Abo>(this)] {
                if (const auto abo = selbst.Hole())
                    abo->Geaendert(*abo->kinder_, {});
            });
    }

    const Schwach<Baumzeilen> zeilen_;
    const Ref<Objekt> knoten_;
    const Ref<IList> kinder_;
    const int32_t faden_;
    const std::shared_ptr<SynchronizationContext> heimweg_;
    bool gilt_ = true;
};

Baumzeilen::~Baumzeilen() {
    for (const auto& [knoten, abo] : abos_)
        abo->Loese();
}

// Reading rows -----------------------------------------------------------------------------------

const Baumzeilen::Zeile& Baumzeilen::An(int32_t index) const {
    if (index < 0 || index >= Count())
        throw ArgumentOutOfRangeException(u"index", Formatiere(u"Erlaubt ist 0 bis {0}.", Count() - 1),
                                          WertText(index));
    return zeilen_[index];
}

int32_t Baumzeilen::IndexVon(const Objekt* knoten) const {
    const auto ort = std::find_if(zeilen_.begin(), zeilen_.end(),
                                  [&](const Zeile& zeile) { return zeile.Knoten.get() == knoten; });
    return ort == zeilen_.end() ? -1 : int32_t(ort - zeilen_.begin());
}

int32_t Baumzeilen::IndexOf(const Objektgabe& knoten) const {
    const Ref<Objekt> gesucht = knoten;
    return gesucht ? IndexVon(gesucht.get()) : -1;
}

// Gives the parent's row, -1 for a root, and the number of siblings before this one. gemerkte_
// keeps the last answer for each depth, so going through neighbouring rows takes a few steps
// instead of a walk to the first sibling each time.
auto Baumzeilen::PlatzVon(int32_t index) const -> Platz {
    constexpr int32_t nah = 200;
    const int32_t tiefe = An(index).Tiefe;
    gemerkte_.resize(std::max(gemerkte_.size(), size_t(tiefe) + 1));
    Merker& merker = gemerkte_[size_t(tiefe)];

    int32_t davor = 0; // siblings between
    // The last answer lies a little further down. If it was row 9 with place 4, and rows 5 to 8
    // have depths 1, 2, 2, 1, there are two siblings from row 5 on, which gives row 5 place 2. A
    // shallower row in between means another parent, and the walk up has to decide.
    if (merker.Zeile > index && merker.Zeile - index < nah) {
        int32_t i = index;
        for (; i < merker.Zeile && zeilen_[i].Tiefe >= tiefe; i++)
            davor += zeilen_[i].Tiefe == tiefe;
        if (i == merker.Zeile)
            return (merker = {index, {merker.Wo.Eltern, merker.Wo.Stelle - davor}}).Wo;
        davor = 0;
    }
    // Goes up to the last answer or to the first sibling, which has the parent right above it.
    // With depths 0, 1, 2, 1, 1 in rows 3 to 7, row 7 passes its siblings 6 and 4 and gets parent
    // 3, place 2.
    int32_t i = index;
    for (; i != merker.Zeile && i > 0 && zeilen_[i - 1].Tiefe >= tiefe; i--)
        davor += zeilen_[i - 1].Tiefe == tiefe;
    const Platz erster = i == merker.Zeile ? merker.Wo : Platz{i - 1, 0};
    return (merker = {index, {erster.Eltern, erster.Stelle + davor}}).Wo;
}

int32_t Baumzeilen::Ende(int32_t index) const {
    const int32_t tiefe = An(index).Tiefe;
    while (++index < Count() && zeilen_[index].Tiefe > tiefe) {
    }
    return index;
}

// The data ------------------------------------------------------------------------------------------

int32_t Baumzeilen::AnzahlKinder(Objekt* knoten) const {
    return baum_ ? Anwendung::Versuche([&] { return std::max(baum_->AnzahlKinder(knoten), 0); }, 0) : 0;
}

Ref<Objekt> Baumzeilen::Kind(Objekt* knoten, int32_t index) const {
    return baum_ ? Anwendung::Versuche([&] { return baum_->Kind(knoten, index); }, nullptr) : nullptr;
}

bool Baumzeilen::IstAufgeklappt(const Ref<Objekt>& knoten) const {
    return Anwendung::Versuche(
        [&] {
            // What the data say comes first; offene_ decides only where they give no answer.
            const auto wert = baum_ ? baum_->LiesAufgeklappt(knoten.get()) : std::nullopt;
            return wert ? *wert : offene_.contains(knoten);
        },
        false);
}

bool Baumzeilen::SchreibeAufgeklappt(const Ref<Objekt>& knoten, bool wert) {
    bool geschrieben = false;
    auto schreibe = [&] {
        const bool vorher = std::exchange(schreibt_, true);
        Endlich([&] { geschrieben = baum_->SchreibeAufgeklappt(knoten.get(), wert); },
                [&] { schreibt_ = vorher; });
    };
    if (baum_ && !Anwendung::Versuche(schreibe))
        return false;
    if (geschrieben)
        return true;
    if (wert)
        offene_.insert(knoten);
    else
        offene_.erase(knoten);
    return true;
}

// BaueNeu leaves offene_ alone, so nodes opened there stay open over a rebuild until this is
// called.
void Baumzeilen::VergissOffene() { offene_.clear(); }

// Building rows ---------------------------------------------------------------------------------------

bool Baumzeilen::IstVoll(const std::vector<Zeile>& ziel) {
    const size_t anzahl = zeilen_.size() + (&ziel == &zeilen_ ? 0 : ziel.size());
    if (anzahl < size_t(Deckel))
        return false;
    if (!std::exchange(deckelGemeldet_, true))
        Anwendung::MeldeGrenze(
            Formatiere(u"Mehr als {0} sichtbare Knoten; der Rest wird nicht eingereiht.", Deckel));
    return true;
}

void Baumzeilen::Beobachte(const Ref<Objekt>& knoten) {
    if (!baum_ || abos_.contains(knoten))
        return;
    const Ref<IList> kinder = Anwendung::Versuche([&] { return baum_->KinderListe(knoten.get()); }, nullptr);
    if (!kinder)
        return;
    const Ref<Abo> abo = abos_[knoten] = Neu<Abo>(*this, knoten, kinder);
    abo->Beginne();
}

void Baumzeilen::Vergiss(const Ref<Objekt>& knoten) {
    if (const auto eintrag = abos_.find(knoten); eintrag != abos_.end()) {
        eintrag->second->Loese();
        abos_.erase(eintrag);
    }
}

/// Everything below a node, without recursion: trees may be deeper than the stack.
void Baumzeilen::Sammle(const Ref<Objekt>& knoten, int32_t tiefe, std::vector<Zeile>& ziel) {
    struct Ebene {
        Ref<Objekt> Knoten;
        int32_t Naechstes, Anzahl;
    };
    std::vector<Ebene> ebenen;
    auto steigeAb = [&](const Ref<Objekt>& k) {
        Beobachte(k);
        ebenen.push_back({k, 0, AnzahlKinder(k.get())});
    };
    steigeAb(knoten);
    while (!ebenen.empty()) {
        Ebene& ebene = ebenen.back();
        if (ebene.Naechstes >= ebene.Anzahl) {
            ebenen.pop_back();
            continue;
        }
        // Counted up before going down, so that the level resumes with its next child. ebene must
        // not be used after steigeAb, which may move the vector's contents.
        const Ref<Objekt> kind = Kind(ebene.Knoten.get(), ebene.Naechstes++);
        if (!kind)
            continue;
        if (IstVoll(ziel))
            return;
        // The stack includes the starting node: from depth 2, with two levels open, a child gets
        // depth 4. At MaxTiefe a node has a row but its children aren't read, which also brings
        // data that contain themselves to an end.
        const int32_t hier = tiefe + int32_t(ebenen.size());
        ziel.push_back({kind, hier});
        if (hier < MaxTiefe && IstAufgeklappt(kind))
            steigeAb(kind);
    }
}

Baumzeilen::Ersatz Baumzeilen::BaueNeu(const IList& wurzeln) {
    PruefeZugriff();
    // Has to come before the first Beobachte, since an Abo copies heimweg_ when it is made.
    // Without a current context the former one stays.
    if (const auto& weg = SynchronizationContext::Aktuell())
        heimweg_ = weg;
    for (const auto& [knoten, abo] : std::exchange(abos_, {}))
        abo->Loese();
    Ersatz ersatz{.Weg = Count()};
    for (Zeile& zeile : std::exchange(zeilen_, {}))
        ersatz.Alte.push_back(std::move(zeile.Knoten));
    gemerkte_.clear();
    for (int32_t i = 0; i < wurzeln.Count() && !IstVoll(zeilen_); i++) {
        const Ref<Objekt> wurzel = Anwendung::Versuche([&] { return wurzeln.Item(i); }, nullptr);
        if (!wurzel)
            continue;
        zeilen_.push_back({wurzel, 0});
        if (IstAufgeklappt(wurzel))
            Sammle(wurzel, 0, zeilen_);
    }
    ersatz.Dazu = Count();
    return ersatz;
}

Baumzeilen::Ersatz Baumzeilen::Aktualisiere(const Ref<Objekt>& knoten) {
    PruefeZugriff();
    const int32_t index = IndexVon(knoten.get());
    if (index < 0)
        return {};
    if (const auto& weg = SynchronizationContext::Aktuell())
        heimweg_ = weg;
    const int32_t ende = Ende(index);
    // Includes the node itself: while it has an Abo, Beobachte returns at once and wouldn't ask
    // for a list that has been exchanged. If the node is closed now, its children are no longer
    // watched.
    for (int32_t i = index; i < ende; i++)
        Vergiss(zeilen_[i].Knoten);
    std::vector<Zeile> neue;
    if (IstAufgeklappt(knoten))
        Sammle(knoten, zeilen_[index].Tiefe, neue);
    return Tausche(index + 1, ende, std::move(neue));
}

Baumzeilen::Ersatz Baumzeilen::Tausche(int32_t ab, int32_t bis, std::vector<Zeile> neue) {
    Ersatz ersatz{ab, bis - ab, int32_t(neue.size())};
    for (int32_t i = ab; i < bis; i++)
        ersatz.Alte.push_back(std::move(zeilen_[i].Knoten));
    // Overwrites as many rows as both sides have, then erases or inserts just the rest: with 5 old
    // and 2 new rows 3 are erased, with 2 old and 5 new ones 3 are inserted.
    const auto gleiche = ptrdiff_t(std::min(neue.size(), size_t(bis - ab)));
    const auto ort = std::move(neue.begin(), neue.begin() + gleiche, zeilen_.begin() + ab);
    zeilen_.erase(ort, zeilen_.begin() + bis);
    zeilen_.insert(zeilen_.begin() + ab + gleiche, std::make_move_iterator(neue.begin() + gleiche),
                   std::make_move_iterator(neue.end()));
    // Answers for rows above ab still hold, as parent and place depend only on rows further up.
    for (Merker& merker : gemerkte_)
        if (merker.Zeile >= ab)
            merker = {};
    return ersatz;
}

// Without eltern the change concerns the roots, and -1 makes the range begin at row 0. An empty
// result means that the change couldn't be fitted in; the rows are then still untouched.
std::optional<Baumzeilen::Ersatz> Baumzeilen::Folge(const Ref<Objekt>& eltern, const IList& kinder,
                                                    const NotifyCollectionChangedEventArgs& e) {
    PruefeZugriff();
    const int32_t oben = eltern ? IndexVon(eltern.get()) : -1;
    const int32_t tiefe = oben >= 0 ? zeilen_[oben].Tiefe + 1 : 0;
    if (tiefe > MaxTiefe || Count() + e.NewItems.size() > size_t(Deckel) ||
        (eltern && (oben < 0 || !IstAufgeklappt(eltern))))
        return std::nullopt;
    const auto ort = FindeGeschwister(zeilen_, oben + 1, eltern ? Ende(oben) : Count(), kinder, e);
    if (!ort)
        return std::nullopt;
    const auto [ab, bis] = *ort;

    // Comes before the new rows are read: a node that is both old and new would otherwise lose the
    // Abo that Sammle has just made.
    for (int32_t i = ab; i < bis; i++)
        Vergiss(zeilen_[i].Knoten);
    std::vector<Zeile> neue;
    for (const auto& kind : e.NewItems) {
        neue.push_back({kind, tiefe});
        if (tiefe < MaxTiefe && IstAufgeklappt(kind))
            Sammle(kind, tiefe, neue);
    }
    return Tausche(ab, bis, std::move(neue));
}

bool Baumzeilen::Stimmt(int32_t index) const {
    const auto& [knoten, tiefe] = An(index);
    // These rows count as right without a look: an open node without children shows nothing below
    // it, and at the limits children may be left out.
    if (tiefe + 1 >= MaxTiefe || Count() >= Deckel || AnzahlKinder(knoten.get()) == 0)
        return true;
    const bool zeigtKinder = index + 1 < Count() && zeilen_[index + 1].Tiefe > tiefe;
    return zeigtKinder == IstAufgeklappt(knoten);
}

} // namespace Tervan::UI::Controls
