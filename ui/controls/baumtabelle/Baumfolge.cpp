/*
 * Turns a tree of nodes into a flat list of rows, each with its node, depth and whether it is
 * open, and keeps that list in step with the data. Sammle builds rows from the top down and has
 * each node watched on the way; a change then comes back through its Abo to Folge, which alters
 * just the rows concerned, or to Erneuere, which reads again what is below a row. Data that change
 * while they are read only set `veraltet_`, and everything is read once more afterwards. Listeners
 * hear of the difference from Tausche, or of a larger change from MeldeUmstellung, during which
 * Verbleib tells where old rows have gone.
 */
#include "ui/controls/baumtabelle/Baumfolge.h"

#include "ui/controls/baeume/Geschwister.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

/// Watches one node, in however many rows it stands.
class Baumfolge::Abo final : public Objekt {
    TERVAN_KLASSE(Abo, Objekt, u"Tervan.UI.Controls")

public:
    Abo(Baumfolge& folge, const Ref<Objekt>& knoten) : folge_(&folge), knoten_(knoten) {}
    // Counted up by Beobachte and down by Vergiss; at 0 the watch ends.
    int32_t Zeilen = 0;

    // Runs within Versuche, so data that throw are reported and reading goes on. The list is kept,
    // so that Loese takes the handler from the very list that got it.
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
        // Stops a message that is already on its way to this object when its watch ends.
        gilt_ = false;
    }

private:
    void KinderGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
        // Holds the node and a copy of the list during the call: Folge or Erneuere may end this
        // watch, which sets `kinder_` to null while further rows still need the list.
        if (const auto knoten = gilt_ ? knoten_.Hole() : nullptr)
            folge_->FuerZeilenVon(knoten, [&, kinder = kinder_](int32_t index) {
                if (!folge_->Folge(index, *kinder, e))
                    folge_->Erneuere(index);
            });
    }
    void OffenGeaendert() {
        // What SetzeOffen writes itself comes back here and is ignored, as its callers bring the
        // rows up to date afterwards.
        if (const auto knoten = gilt_ && !folge_->schreibt_ ? knoten_.Hole() : nullptr)
            folge_->Aktualisiere(knoten);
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

// Searches from the top, so a node that stands in several rows gives the first of them, and one
// without a row gives -1.
int32_t Baumfolge::IndexOf(const Objektgabe& knoten) const {
    const Ref<Objekt> gesucht = knoten;
    const auto ort = std::find_if(zeilen_.begin(), zeilen_.end(),
                                  [&](const Zeile& zeile) { return zeile.Knoten == gesucht; });
    return ort == zeilen_.end() ? -1 : int32_t(ort - zeilen_.begin());
}

/// Behind everything below the row.
int32_t Baumfolge::Ende(int32_t index) const {
    const int32_t stufe = An(index).Tiefe;
    // What is below a row follows it without a gap and is deeper. With depths 0 1 2 1 0, Ende(1)
    // is 3 and Ende(0) is 4.
    while (++index < Count() && zeilen_[size_t(index)].Tiefe > stufe) {
    }
    return index;
}

int32_t Baumfolge::ElternZeile(int32_t index) const {
    const int32_t stufe = An(index).Tiefe;
    if (stufe == 0)
        return -1;
    // Needs no check for the start of the list: a row with a depth above 0 has its parent
    // somewhere before it.
    while (zeilen_[size_t(--index)].Tiefe >= stufe) {
    }
    return index;
}

void Baumfolge::PruefeSchreiben() const {
    throw NotSupportedException(u"Die Zeilen eines Baums ändern sich über den Baum.");
}

// The data -----------------------------------------------------------------------------------------

template <typename F>
auto Baumfolge::Versuche(const Ref<Objekt>& knoten, F&& lies) const -> decltype(lies()) {
    // An exception in the data is reported once for each node, however often it is read, and the
    // caller gets an empty value: false, null or nothing.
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
    // What the data say counts first. The set kept here answers when they say nothing, which is
    // also the case when reading them failed.
    return wert ? *wert : offene_.contains(knoten);
}

bool Baumfolge::HatKinder(const Ref<Objekt>& knoten) const {
    return Versuche(knoten, [&] { return Baum && Baum->AnzahlKinder(knoten.get()) > 0; });
}

Baumfolge::Knotenliste Baumfolge::Kinder(const Ref<Objekt>& knoten) const {
    Knotenliste kinder;
    Versuche(knoten, [&] {
        const Ref<IList> liste = Baum ? Baum->KinderListe(knoten.get()) : nullptr;
        // Asks for the count at each step, as the list may change while it is read. Null entries
        // are left out, and if reading fails halfway, the children found so far remain.
        for (int32_t i = 0; liste && i < liste->Count(); i++)
            if (Ref<Objekt> kind = liste->Item(i))
                kinder.push_back(std::move(kind));
    });
    if (Ordne)
        Ordne(kinder);
    return kinder;
}

void Baumfolge::SetzeOffen(const Ref<Objekt>& knoten, bool offen) {
    // Puts the earlier value back instead of false, so that a call within another one doesn't end
    // the protection too early.
    const bool vorher = std::exchange(schreibt_, true);
    const bool geschrieben =
        Versuche(knoten, [&] { return Baum && Baum->SchreibeAufgeklappt(knoten.get(), offen); });
    schreibt_ = vorher;
    if (geschrieben)
        return;
    // Reached when the data can't store the state: then it is remembered here, where IstOffen
    // looks for it.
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

void Baumfolge::WurzelnGeaendert(IEnumerable& wurzeln, const NotifyCollectionChangedEventArgs& e) {
    // A source that isn't a list can't be followed place by place, so all of it is read again.
    const auto* liste = Als<IList>(&wurzeln);
    if (!liste || !Folge(-1, *liste, e))
        LiesNeu();
}

/// The data may change while they are read; the rows don't.
template <typename F>
void Baumfolge::Lesend(F&& schritt) {
    liest_ = true;
    // The flag is also taken back when the step throws. Otherwise all later changes would only be
    // noted and never shown.
    Endlich(schritt, [&] { liest_ = false; });
}

void Baumfolge::LiesNeu() {
    constexpr int hoechstens = 10; // some data change whenever they are read
    // Set before the check: a call that comes during reading leaves its mark here and returns, and
    // the reading further out then goes another round.
    veraltet_ = true;
    if (liest_)
        return;
    std::vector<Zeile> neue;
    // A round that ends without a new mark is the last one. After ten, the rows are taken as they
    // are.
    for (int runde = 0; runde < hoechstens && std::exchange(veraltet_, false); runde++)
        Lesend([&] { neue = LiesZeilen(); });
    veraltet_ = false;
    auto alte = std::exchange(zeilen_, std::move(neue));
    MeldeUmstellung(0, std::move(alte), zeilen_.size());
}

std::vector<Baumfolge::Zeile> Baumfolge::LiesZeilen() {
    // All watches start afresh with each reading, or the row counts of an earlier round would be
    // added to those of the next.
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
    // Keeps a node that contains itself from going on without end. The same node in another branch
    // is allowed and gets a row there, too.
    if (std::find(pfad.begin(), pfad.end(), knoten) != pfad.end() || ziel.size() == MaxZeilen)
        return;
    const auto stufe = int32_t(pfad.size());
    // Remembers the place and not a reference, as the vector may move its rows when the calls
    // below append to it.
    const size_t hier = ziel.size();
    ziel.push_back({knoten, stufe, false});
    Beobachte(knoten);
    // The row stays marked as closed when it has no children or is at the deepest level, even if
    // the data call it open.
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
    // A node in three rows is watched once, with a count of 3, so a change in its list arrives
    // once and not three times.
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

/// Reads again what stands below a row.
void Baumfolge::Erneuere(int32_t index) {
    // Copies the row, because the vector is changed below while node and depth are still needed.
    const auto [knoten, stufe, warOffen] = An(index);
    const int32_t ende = Ende(index);
    for (int32_t i = index + 1; i < ende; i++)
        Vergiss(zeilen_[size_t(i)].Knoten);
    // Contains the row itself, so its children get a depth one greater. Sammle uses only the
    // length of the path and what is in it, so it doesn't matter that it runs upwards.
    Knotenliste pfad = Pfad(index);
    std::vector<Zeile> neue;
    Lesend([&] {
        const bool offen = stufe < TiefsteStufe && IstOffen(knoten) && HatKinder(knoten);
        zeilen_[size_t(index)].Offen = offen;
        if (offen)
            for (const auto& kind : Kinder(knoten))
                Sammle(kind, pfad, neue);
    });
    Tausche(index + 1, ende, std::move(neue));
    // Something changed while this part was being read, and it may have been anywhere in the tree.
    if (veraltet_)
        LiesNeu();
}

/// FindeGeschwister for sorted children.
std::optional<std::pair<int32_t, int32_t>>
Baumfolge::FindeGeordnete(int32_t ab, int32_t ende, const IList& kinder,
                          const NotifyCollectionChangedEventArgs& e) {
    using enum NotifyCollectionChangedAction;
    const int32_t tiefe = ab < ende ? zeilen_[size_t(ab)].Tiefe : 0;
    const bool dazu = e.Action == Add && e.NewItems.size() == 1 && e.NewItems[0];
    const bool weg = e.Action == Remove && e.OldItems.size() == 1;
    // The list already has its new state, so the count before is worked out: 5 children after one
    // was added were 4.
    const int32_t vorher = kinder.Count() - dazu + weg;
    const auto erste = zeilen_.begin() + ab, letzte = zeilen_.begin() + ende;
    // Goes on only if the rows match the list as it was. When nothing below is open, the number of
    // rows is enough; otherwise those at the children's depth are counted. Null entries or
    // left-out nodes make the numbers differ, and then everything is read again.
    if (!e.Passt() || (!dazu && !weg) ||
        (ende - ab != vorher && std::ranges::count(erste, letzte, tiefe, &Zeile::Tiefe) != vorher))
        return std::nullopt;
    if (weg) {
        const auto alte = std::find_if(erste, letzte, [&](const Zeile& zeile) {
            return zeile.Knoten == e.OldItems[0] && zeile.Tiefe == tiefe;
        });
        // The range covers the removed child with all that is shown below it.
        const auto ort = int32_t(alte - zeilen_.begin());
        return alte == letzte ? std::nullopt : std::optional(std::pair(ort, Ende(ort)));
    }
    // Equal ones have the order of the data.
    auto stehtInDatenDavor = [&](const Ref<Objekt>& knoten) {
        // The new one was appended, so all others stand before it and the search can be spared.
        if (e.NewStartingIndex == vorher)
            return true;
        int32_t i = 0;
        while (i < e.NewStartingIndex && kinder.Item(i) != knoten)
            i++;
        return i < e.NewStartingIndex;
    };
    // Halves the range, but only children of this level are compared. Sorted by name, c comes
    // among a, b, lib, x, y in rows 1 to 5: the middle is lib in row 3, so the end becomes 3; then
    // b in row 2 puts the start at 3, and c goes there.
    while (ab < ende) {
        int32_t mitte = ab + (ende - ab) / 2;
        // The middle may hit something further down; going back leads to the child it belongs to.
        // It can't pass `ab`, which is itself a child's row.
        while (zeilen_[size_t(mitte)].Tiefe > tiefe)
            mitte--;
        const Ref<Objekt> knoten = zeilen_[size_t(mitte)].Knoten;
        const int ergebnis = Vergleiche(knoten.get(), e.NewItems[0].get());
        if (ergebnis < 0 || (ergebnis == 0 && stehtInDatenDavor(knoten)))
            ab = Ende(mitte);
        else
            ende = mitte;
    }
    return std::pair(ab, ab);
}

/// Does to the rows below one, or with -1 to the roots, what was done to the list of their nodes. False when
/// they must be read again.
bool Baumfolge::Folge(int32_t oben, const IList& kinder, const NotifyCollectionChangedEventArgs& e) {
    // A closed row may just have got its first child, and an empty list means that the row is no
    // longer open. Both change the row itself, which only Erneuere does.
    if (liest_ || (oben >= 0 && (!An(oben).Offen || kinder.Count() == 0)))
        return false;
    const int32_t ende = oben < 0 ? Count() : Ende(oben);
    const auto ort = Ordne ? FindeGeordnete(oben + 1, ende, kinder, e)
                           : FindeGeschwister(zeilen_, oben + 1, ende, kinder, e);
    if (!ort)
        return false;
    const auto [ab, bis] = *ort;
    for (int32_t i = ab; i < bis; i++)
        Vergiss(zeilen_[size_t(i)].Knoten);
    // For the roots, with -1, the path is empty, which gives them depth 0.
    Knotenliste pfad = Pfad(oben);
    std::vector<Zeile> neue;
    Lesend([&] {
        for (const auto& neuer : e.NewItems)
            Sammle(neuer, pfad, neue);
    });
    Tausche(ab, bis, std::move(neue));
    // Nodes that take their own places are to be shown anew.
    int32_t zeile = ab;
    // With the same nodes on both sides Tausche sees no difference and says nothing, so each one
    // is told here. Ende leads past what is below a node to the next one.
    for (size_t i = 0; i < e.NewItems.size() && e.NewItems == e.OldItems; i++, zeile = Ende(zeile)) {
        const Ref<Objekt>& knoten = e.NewItems[i];
        // Listeners may have changed the rows in the meantime; then the places no longer hold.
        if (zeile >= Count() || zeilen_[size_t(zeile)].Knoten != knoten)
            break;
        Melde({NotifyCollectionChangedAction::Replace, {knoten}, zeile, {knoten}, zeile});
    }
    if (veraltet_)
        LiesNeu();
    return true;
}

/// The node in a row and those above it.
Baumfolge::Knotenliste Baumfolge::Pfad(int32_t index) const {
    Knotenliste pfad;
    for (; index >= 0; index = ElternZeile(index))
        pfad.push_back(zeilen_[size_t(index)].Knoten);
    return pfad;
}

/// Others take the place of some rows. Those that stay at the beginning and at the end need no word.
void Baumfolge::Tausche(int32_t ab, int32_t bis, std::vector<Zeile> neue) {
    umstellung_ = nullptr; // what is still being told of it no longer holds
    // Leaves out whether a row is open; FuerZeilenVon tells of the row itself.
    auto gleich = [](const Zeile& a, const Zeile& b) { return a.Knoten == b.Knoten && a.Tiefe == b.Tiefe; };
    const auto erste = zeilen_.begin() + ab, letzte = zeilen_.begin() + bis;
    std::vector<Zeile> alte(std::make_move_iterator(erste), std::make_move_iterator(letzte));
    const auto vorn =
        std::mismatch(alte.begin(), alte.end(), neue.begin(), neue.end(), gleich).first - alte.begin();
    // Compares from the end, but not into what already matched in front. From "a" to "a a" the
    // first a counts once, and exactly one new row is told. From "a b c" to "a x b c" one row is
    // the same in front and two behind, so only x is new, at `ab` + 1.
    const auto hinten =
        std::mismatch(alte.rbegin(), alte.rend() - vorn, neue.rbegin(), neue.rend() - vorn, gleich).first -
        alte.rbegin();
    NotifyCollectionChangedEventArgs e;
    for (auto i = neue.begin() + vorn; i != neue.end() - hinten; i++)
        e.NewItems.push_back(i->Knoten);
    for (auto i = alte.begin() + vorn; i != alte.end() - hinten; i++)
        e.OldItems.push_back(i->Knoten);
    const size_t anzahl = neue.size();
    // The rows are exchanged before anything is told, so listeners already find the new state.
    zeilen_.insert(zeilen_.erase(erste, letzte), std::make_move_iterator(neue.begin()),
                   std::make_move_iterator(neue.end()));
    // Rows both came and went, which a single Add or Remove can't express. If neither happened,
    // nobody is told.
    if (!e.NewItems.empty() && !e.OldItems.empty())
        return MeldeUmstellung(ab, std::move(alte), anzahl);
    if (!e.NewItems.empty()) {
        e.Action = NotifyCollectionChangedAction::Add;
        e.NewStartingIndex = ab + int32_t(vorn);
        Melde(e);
    } else if (!e.OldItems.empty()) {
        e.Action = NotifyCollectionChangedAction::Remove;
        e.OldStartingIndex = ab + int32_t(vorn);
        Melde(e);
    }
}

void Baumfolge::MeldeUmstellung(int32_t ab, std::vector<Zeile> alte, size_t neue) {
    // Shared, as the function that Verbleib returns may be kept after the message is over. The
    // member itself is cleared even if a listener throws.
    umstellung_ = std::make_shared<Umstellung>(Umstellung{ab, std::move(alte), neue});
    Endlich([&] { Melde({}); }, [&] { umstellung_ = nullptr; });
}

// Gives a function from old to new row numbers, or an empty one when no such message is being
// told. With `ab` 2, three old and five new rows, row 1 stays 1 and row 6 becomes 8; rows 2 to 4
// are looked up by their node, and -1 means gone.
Zeilenverbleib Baumfolge::Verbleib() const {
    if (!umstellung_)
        return {};
    std::unordered_map<const Objekt*, int32_t> orte;
    for (int32_t i = umstellung_->Ab; i < std::min(umstellung_->Ab + int32_t(umstellung_->Neue), Count());
         i++)
        orte.emplace(zeilen_[size_t(i)].Knoten.get(), i);
    return [umstellung = umstellung_, orte = std::move(orte)](int32_t vorher) {
        const auto& [ab, alte, neue] = *umstellung;
        if (vorher < ab)
            return vorher;
        if (size_t(vorher - ab) >= alte.size())
            return vorher + int32_t(neue) - int32_t(alte.size());
        const auto ort = orte.find(alte[size_t(vorher - ab)].Knoten.get());
        return ort == orte.end() ? -1 : ort->second;
    };
}

/// From the bottom up, as rows below may come and go. The row itself is shown anew, too.
template <typename F>
void Baumfolge::FuerZeilenVon(const Ref<Objekt>& knoten, F&& schritt) {
    if (liest_) {
        // The rows aren't complete yet, so the change is only noted; whoever is reading then
        // starts again.
        veraltet_ = true;
        return;
    }
    for (int32_t i = Count() - 1; i >= 0; i--) {
        // The step before may have removed more rows than expected, so the index is checked
        // against the count each time.
        if (i >= Count() || zeilen_[size_t(i)].Knoten != knoten)
            continue;
        schritt(i);
        if (i < Count() && zeilen_[size_t(i)].Knoten == knoten)
            Melde({NotifyCollectionChangedAction::Replace, {knoten}, i, {knoten}, i});
    }
}

/// The children of a node have changed, or whether they are shown.
void Baumfolge::Aktualisiere(const Ref<Objekt>& knoten) {
    FuerZeilenVon(knoten, [&](int32_t index) { Erneuere(index); });
}

void Baumfolge::Klappe(const Ref<Objekt>& knoten, bool offen) {
    PruefeZugriff();
    // The message that this write may cause is ignored by the watch, so the rows are brought up to
    // date here, once.
    SetzeOffen(knoten, offen);
    Aktualisiere(knoten);
}

void Baumfolge::KlappeGanzAuf(const Ref<Objekt>& knoten) {
    PruefeZugriff();
    // First all states are set and then the rows are read once, so listeners don't hear of every
    // single node.
    OeffneAlle(knoten);
    Aktualisiere(knoten);
}

void Baumfolge::OeffneAlle(const Ref<Objekt>& knoten) {
    constexpr size_t hoechstens = 1'000'000; // some data make new nodes as long as they are asked
    // Also keeps nodes that contain each other from being visited again.
    std::unordered_set<Ref<Objekt>> gesehene{knoten};
    Knotenliste ebene{knoten};
    // Goes down level by level: each pass takes the nodes of one level and leaves the list empty
    // for their children. Once the limit is reached no more are added, and the remaining passes
    // find nothing to do.
    for (int32_t stufe = 0; stufe <= TiefsteStufe; stufe++)
        for (const auto& offener : std::exchange(ebene, {})) {
            SetzeOffen(offener, true);
            for (const auto& kind : Kinder(offener))
                if (gesehene.size() < hoechstens && gesehene.insert(kind).second)
                    ebene.push_back(kind);
        }
}

} // namespace Tervan::UI::Controls
