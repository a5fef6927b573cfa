/*
 * Turns the element tree of a window into nodes for assistive programs and keeps them current.
 * Merke collects changed places in offen_; Lies reads those again through LiesOffene, or
 * everything through LiesAlles when that is not enough. Both rest on Sammle, which walks depth
 * first with kinder_ as a stack of ids, and on Setze, which stores a node and notes its id in
 * geaendert_ if it differs. lauf_ numbers the readings, so an entry with an older number has not
 * been met by the present one. After Lies, NimmGeaenderte hands out the ids collected.
 */
#include "ui/hosts/barriere/Barriereaufnahme.h"

#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/barriere/IDialogfenster.h"

namespace Tervan::UI::Hosts {

using namespace Automation;
using Peers::AutomationPeer;
using Peers::UIElementAutomationPeer;

namespace {

constexpr size_t MaxOffene = 1'000; // more marks than these are dearer than reading everything

bool IstFenster(const UIElement& inhalt) { return inhalt.Automation().Rolle() == AutomationRolle::Fenster; }

bool IstVerborgen(const Visual& v) {
    auto* element = Als<UIElement>(&v);
    return v.Visibility() != Visibility::Visible || (element && element->Automation().Verborgen());
}

/// From the top down, as the walk over all elements multiplies: the results must be equal to the last bit.
Matrix ZuFenster(const Visual* v) { return v ? v->LokalZuEltern() * ZuFenster(v->VisualParent()) : Matrix(); }

/// A picture that says nothing is decoration.
bool IstLeeresBild(const BarriereKnoten& knoten) {
    return knoten.Rolle == AutomationRolle::Bild && knoten.Kinder.empty() && knoten.Name.empty();
}

bool OrdnetKinder(AutomationRolle rolle) {
    return rolle == AutomationRolle::Tabelle || rolle == AutomationRolle::Tabellenzeile;
}

/// The peer, or null when the element fails to make one.
Ref<AutomationPeer> PeerVon(UIElement& element) {
    return Anwendung::Versuche(
        [&] { return Ref<AutomationPeer>(&UIElementAutomationPeer::CreatePeerForElement(element)); },
        nullptr);
}

/// Puts those that have a key, which is 0 or more, in its order; the others keep their places.
template <typename F>
void OrdneStellen(std::span<int32_t> ids, F&& schluessel) {
    // Remembers the slots apart from the keys, so that sorted ids go back only into slots that
    // held a keyed one. With ids 7, 8, 9 and keys 2, -1, 0 the slots of 7 and 9 are refilled with
    // 9 and 7, which gives 9, 8, 7.
    std::vector<int32_t*> plaetze;
    std::vector<std::pair<int64_t, int32_t>> geordnet;
    for (int32_t& id : ids)
        if (const int64_t stelle = schluessel(id); stelle >= 0) {
            plaetze.push_back(&id);
            geordnet.push_back({stelle, id});
        }
    std::ranges::stable_sort(geordnet, {}, &std::pair<int64_t, int32_t>::first);
    for (size_t i = 0; i < plaetze.size(); i++)
        *plaetze[i] = geordnet[i].second;
}

} // namespace

// Nodes -------------------------------------------------------------------------------------

const Barriereaufnahme::Eintrag* Barriereaufnahme::Finde(int32_t id) const {
    auto ort = eintraege_.find(id);
    return ort == eintraege_.end() ? nullptr : &ort->second;
}

int32_t Barriereaufnahme::KnotenAb(const Visual* v, int64_t lauf) const {
    for (int i = 0; v && i < MaxEbenen; i++, v = v->RoutenEltern()) {
        auto* element = Als<UIElement>(v);
        auto* peer = element ? UIElementAutomationPeer::VorhandenerPeer(*element) : nullptr;
        auto* eintrag = peer ? Finde(peer->Id()) : nullptr;
        // With lauf 0 every entry will do. SammleOverlays passes the current lauf_ instead,
        // because entries of nodes that have gone stay in the map until the end of LiesAlles.
        if (eintrag && eintrag->Lauf >= lauf)
            return peer->Id();
    }
    return 0;
}

std::vector<int32_t> Barriereaufnahme::NimmGeaenderte() {
    // An id can stand here twice, even for a node that ends up as it was: a full reading sets an
    // anchor first without its overlays and then with them, which counts as two changes.
    std::vector<int32_t> ids = std::exchange(geaendert_, {});
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    return ids;
}

void Barriereaufnahme::Setze(BarriereKnoten knoten, Ref<AutomationPeer> peer, int tiefe) {
    const int32_t id = knoten.Id;
    Eintrag& eintrag = eintraege_[id];
    eintrag.Peer = std::move(peer);
    eintrag.Tiefe = tiefe;
    eintrag.Lauf = lauf_;
    if (eintrag.Knoten && *eintrag.Knoten == knoten)
        return;
    // A new object instead of a change in place, because snapshots may still share the old one.
    eintrag.Knoten = std::make_shared<const BarriereKnoten>(std::move(knoten));
    geaendert_.push_back(id);
}

void Barriereaufnahme::Verwirf(int32_t id) {
    eintraege_.erase(id);
    geaendert_.push_back(id);
}

// The flag set at the start also makes Merke return at once, so offen_ keeps its contents while
// LiesOffene loops over it. When everything was open already, the partial reading is skipped.
bool Barriereaufnahme::Lies() {
    // Until the end, whatever fails leaves everything open.
    const bool alles = std::exchange(allesOffen_, true) || !LiesOffene();
    if (alles)
        LiesAlles();
    offen_.clear();
    fokus_ = SucheFokus();
    allesOffen_ = false;
    return alles;
}

// All elements ------------------------------------------------------------------------------

void Barriereaufnahme::LiesAlles() {
    lauf_++;
    anzahl_ = 1;
    gekuerzt_ = false;
    kinder_.clear();
    wurzelId_ = UIElementAutomationPeer::CreatePeerForElement(wurzel_).Id();
    if (const Ref<UIElement> inhalt = wurzel_.Inhalt()) {
        // Sammle multiplies in the matrix of the element it is given. A window as content is
        // passed over, so its own matrix has to be put in here before its children are walked.
        const Matrix zuFenster = ZuFenster(&wurzel_);
        if (IstFenster(*inhalt))
            SammleKinder(*inhalt, wurzelId_, 1, inhalt->LokalZuEltern() * zuFenster);
        else
            Sammle(*inhalt, wurzelId_, 1, zuFenster);
    }
    // After the content, because an overlay looks for its anchor among the nodes already met in
    // this reading, and before the root, because overlays without an anchor add themselves to the
    // root's children in kinder_.
    SammleOverlays();
    LiesWurzel(kinder_);

    std::erase_if(eintraege_, [&](const auto& eintrag) {
        const bool fehlt = eintrag.second.Lauf != lauf_;
        if (fehlt)
            geaendert_.push_back(eintrag.first);
        return fehlt;
    });
    leser_.BeendeLesung();
}

/// The window itself: its content is no node of its own, but gives the root its name.
void Barriereaufnahme::LiesWurzel(std::vector<int32_t> kinder) {
    BarriereKnoten knoten{
        .Kinder = std::move(kinder),
        .Id = wurzelId_,
        .Zustand = AutomationZustand::Aktiv,
        .Rolle = AutomationRolle::Fenster,
        .Rechteck = {0, 0, AlsLaenge(wurzel_.ActualWidth()), AlsLaenge(wurzel_.ActualHeight())}};
    const Ref<UIElement> inhalt = wurzel_.Inhalt();
    const Ref<AutomationPeer> peer = inhalt && IstFenster(*inhalt) ? PeerVon(*inhalt) : nullptr;
    if (peer)
        knoten.Name = leser_.Name(*peer);
    if (auto* dialog = Als<IDialogfenster>(inhalt); peer && dialog && dialog->HatBesitzer()) {
        knoten.Rolle = AutomationRolle::Dialog;
        knoten.Modal = dialog->IstModal();
        knoten.Hilfetext = leser_.Hilfetext(*peer);
    }
    Setze(std::move(knoten), &UIElementAutomationPeer::CreatePeerForElement(wurzel_), 0);
}

/// What is open over the window belongs to the node for which it was opened, behind its other children.
void Barriereaufnahme::SammleOverlays() {
    std::map<int32_t, std::vector<int32_t>> angehaengte;
    const Matrix zuFenster = ZuFenster(&wurzel_.Overlays());
    for (OverlayEintrag& eintrag : wurzel_.Overlays().Kinder<OverlayEintrag>()) {
        // Nodes from overlays handled earlier in this loop count as well, so an overlay opened out
        // of one of them hangs below it.
        const int32_t anker = KnotenAb(eintrag.Besitzer(), lauf_);
        if (anker == 0 || anker == wurzelId_) {
            Sammle(eintrag, wurzelId_, 1, zuFenster);
            continue;
        }
        const size_t start = kinder_.size();
        Sammle(eintrag, anker, Finde(anker)->Tiefe + 1, zuFenster);
        auto& ziel = angehaengte[anker];
        ziel.insert(ziel.end(), kinder_.begin() + start, kinder_.end());
        kinder_.resize(start);
    }
    for (const auto& [id, ids] : angehaengte) {
        const Eintrag eintrag = *Finde(id);
        BarriereKnoten knoten = *eintrag.Knoten;
        knoten.Kinder.insert(knoten.Kinder.end(), ids.begin(), ids.end());
        Setze(std::move(knoten), eintrag.Peer, eintrag.Tiefe);
    }
}

void Barriereaufnahme::SammleKinder(Visual& v, int32_t eltern, int tiefe, const Matrix& zuFenster) {
    for (Visual& kind : v.Kinder())
        Sammle(kind, eltern, tiefe, zuFenster);
}

void Barriereaufnahme::Sammle(Visual& v, int32_t eltern, int tiefe, const Matrix& elternZuFenster) {
    if (IstVerborgen(v))
        return;
    // tiefe counts elements, also those without a role, while anzahl_ counts nodes. An element at
    // level 256, or one met once 10,000 nodes are counted, is left out with everything below it.
    if (tiefe >= MaxEbenen || anzahl_ >= MaxKnoten) {
        gekuerzt_ = true;
        return;
    }
    const Matrix zuFenster = v.LokalZuEltern() * elternZuFenster;
    auto* element = Als<UIElement>(&v);
    const Ref<AutomationPeer> peer = element ? PeerVon(*element) : nullptr;
    const AutomationRolle rolle = peer ? leser_.Rolle(*peer) : AutomationRolle::Keine;
    if (rolle == AutomationRolle::Keine)
        return SammleKinder(v, eltern, tiefe + 1, zuFenster);

    anzahl_++;
    // Everything from start on will be this node's children. If kinder_ is {3, 4} and the walk
    // below adds 5 and 6, node 7 takes {5, 6}, the list shrinks to {3, 4} and ends as {3, 4, 7}.
    const size_t start = kinder_.size();
    BarriereKnoten knoten{.Name = leser_.Name(*peer), .Id = peer->Id(), .Eltern = eltern, .Rolle = rolle};
    SammleKinder(v, knoten.Id, tiefe + 1, zuFenster);
    if (rolle == AutomationRolle::Spaltenkopf)
        StreicheKopftext(start, knoten.Name);
    if (OrdnetKinder(rolle))
        OrdneNachLage(std::span(kinder_).subspan(start));
    knoten.Kinder.assign(kinder_.begin() + start, kinder_.end());
    kinder_.resize(start);
    if (IstLeeresBild(knoten)) {
        anzahl_--;
        return;
    }
    kinder_.push_back(knoten.Id);
    leser_.Lies(knoten, *peer, zuFenster);
    Setze(std::move(knoten), peer, tiefe);
}

/// Texts in a column header that only repeat its name.
void Barriereaufnahme::StreicheKopftext(size_t start, std::u16string_view name) {
    auto wiederholt = [&](int32_t id) {
        const BarriereKnoten& kind = *Finde(id)->Knoten;
        if (kind.Rolle != AutomationRolle::Text || !kind.Kinder.empty() || kind.Name != name)
            return false;
        // The text was stored during the walk with the current number, so the clean-up by number
        // would keep it; it has to be thrown out here.
        Verwirf(id);
        anzahl_--;
        return true;
    };
    kinder_.erase(std::remove_if(kinder_.begin() + start, kinder_.end(), wiederholt), kinder_.end());
}

/// The children of tables and rows stand in the tree of elements as they were made; here they come in the
/// order in which one reads them.
void Barriereaufnahme::OrdneNachLage(std::span<int32_t> ids) const {
    // The row fills the upper 32 bits, the column the lower ones. Row 2, column 3 gives 2 * 2^32 +
    // 3 = 8589934595, behind every cell of row 1. A negative column counts as 0; a negative row
    // leaves the id in its place.
    OrdneStellen(ids, [&](int32_t id) -> int64_t {
        const BarriereKnoten& k = *Finde(id)->Knoten;
        return k.Zeile < 0 ? -1 : int64_t(k.Zeile) << 32 | std::max(k.Spalte, 0);
    });
    for (AutomationRolle rolle : {AutomationRolle::Spaltenkopf, AutomationRolle::Tabellenzeile})
        OrdneStellen(ids, [&](int32_t id) -> int64_t {
            const BarriereKnoten& k = *Finde(id)->Knoten;
            return k.Rolle == rolle ? k.PositionImSatz : -1;
        });
}

// Only what has changed ---------------------------------------------------------------------

void Barriereaufnahme::Merke(const Visual& v, Anlass anlass) {
    if (allesOffen_)
        return;
    const int32_t id = KnotenAb(&v);
    // An element that answers differently and is no node may become one; the window is the root already.
    const bool wirdKnoten = id && anlass == Anlass::Antwort && &Finde(id)->Peer->Owner() != &v &&
                            !(&v == wurzel_.Inhalt() && IstFenster(*wurzel_.Inhalt()));
    const bool teilbaum = anlass == Anlass::Aufbau || wirdKnoten;
    // The root cannot be read as a subtree, and without a node above there is no place to start.
    // Otherwise a mark for the subtree survives later ones without it.
    if (id == 0 || (id == wurzelId_ && teilbaum) || offen_.size() >= MaxOffene)
        allesOffen_ = true;
    else
        offen_[id] |= teilbaum;
}

/// What stands above a changed element may answer differently, too.
void Barriereaufnahme::MerkeDarueber() {
    // A copy, because try_emplace below may rehash offen_ and would invalidate the iterators of a
    // loop over it.
    const std::vector<std::pair<int32_t, bool>> gemerkte(offen_.begin(), offen_.end());
    for (auto [id, ganz] : gemerkte)
        for (auto* eintrag = Finde(id); eintrag; eintrag = Finde(eintrag->Knoten->Eltern)) {
            // An ancestor that is already marked ends the climb, since its own walk, or the one
            // that marked it, covers the rest. With 8 and 9 below 5, and 5 below 1, the walk from
            // 8 marks 5 and 1, and the one from 9 ends at 5.
            const auto [ort, neu] = offen_.try_emplace(eintrag->Knoten->Id, false);
            // Its texts are nodes or not, depending on its name.
            ort->second |= eintrag->Knoten->Rolle == AutomationRolle::Spaltenkopf;
            if (!neu && ort->first != id)
                break;
        }
}

/// False when a change reaches further than what was marked.
bool Barriereaufnahme::LiesOffene() {
    // A shortened tree lacks nodes, and whatever becomes free could make room for them anywhere.
    if (gekuerzt_)
        return false;
    lauf_++;
    MerkeDarueber();
    std::vector<int32_t> teilbaeume, bisherige;
    for (auto [id, ganz] : offen_)
        if (ganz && !LiegtInOffenem(id)) {
            teilbaeume.push_back(id);
            SammleIds(id, bisherige);
        }
    // Starts from the nodes that stay, as Sammle counts those it meets. With 50 entries, 12 of
    // them in the subtrees, it begins at 38; if 14 are found there, it ends at 52.
    anzahl_ = int(eintraege_.size() - bisherige.size());
    for (int32_t id : teilbaeume)
        if (!LiesTeilbaum(id))
            return false;
    // Subtrees come first: what they met has the current number and is passed over here, and marks
    // inside them that were not met are left to the loop below.
    for (auto [id, ganz] : offen_)
        if (auto* eintrag = Finde(id); eintrag && eintrag->Lauf != lauf_ && !LiegtInOffenem(id))
            if (!LiesEinzeln(id))
                return false;
    // Waits until all subtrees are read, because a node may have moved from one into another and
    // has been met there.
    for (int32_t id : bisherige)
        if (auto* eintrag = Finde(id); eintrag && eintrag->Lauf != lauf_)
            Verwirf(id);
    return true;
}

/// Whether a node above it is read with all that is below.
bool Barriereaufnahme::LiegtInOffenem(int32_t id) const {
    for (auto* eintrag = Finde(id); eintrag; eintrag = Finde(eintrag->Knoten->Eltern))
        if (auto ort = offen_.find(eintrag->Knoten->Eltern); ort != offen_.end() && ort->second)
            return true;
    return false;
}

void Barriereaufnahme::SammleIds(int32_t id, std::vector<int32_t>& ids) const {
    ids.push_back(id);
    for (int32_t kind : Finde(id)->Knoten->Kinder)
        SammleIds(kind, ids);
}

bool Barriereaufnahme::LiesTeilbaum(int32_t id) {
    const Eintrag alt = *Finde(id);
    UIElement& element = alt.Peer->Owner();
    // Nodes of overlays hang behind the children of their anchor, but a walk over its element does
    // not find them, and they would be dropped as gone.
    if (id == wurzelId_ || TraegtOverlay(element))
        return false;
    kinder_.clear();
    Sammle(element, alt.Knoten->Eltern, alt.Tiefe, ZuFenster(element.VisualParent()));
    // The parent keeps its list of children, so the element must give exactly its own id. An empty
    // list can mean that it is hidden now, other ids that it lost its role and let its children
    // through.
    return !gekuerzt_ && kinder_ == std::vector{id} && LaesstElternWieSieSind(*alt.Knoten);
}

bool Barriereaufnahme::LiesEinzeln(int32_t id) {
    const Eintrag alt = *Finde(id);
    if (id == wurzelId_) {
        LiesWurzel(alt.Knoten->Kinder);
        return true;
    }
    const UIElement& element = alt.Peer->Owner();
    BarriereKnoten knoten{.Kinder = alt.Knoten->Kinder,
                          .Name = leser_.Name(*alt.Peer),
                          .Id = id,
                          .Eltern = alt.Knoten->Eltern,
                          .Rolle = leser_.Rolle(*alt.Peer)};
    leser_.Lies(knoten, *alt.Peer, ZuFenster(&element));
    Setze(std::move(knoten), alt.Peer, alt.Tiefe);
    return !IstVerborgen(element) && LaesstElternWieSieSind(*alt.Knoten);
}

/// Whether a node that was read again still has the same place among the children of its parent.
bool Barriereaufnahme::LaesstElternWieSieSind(const BarriereKnoten& alt) const {
    const BarriereKnoten& neu = *Finde(alt.Id)->Knoten;
    // A new role can decide whether children are sorted or a header loses its texts, and a picture
    // may come or go with its name.
    if (neu.Rolle != alt.Rolle ||
        (neu.Rolle == AutomationRolle::Bild && neu.Name.empty() != alt.Name.empty()))
        return false;
    return !OrdnetKinder(Finde(alt.Eltern)->Knoten->Rolle) ||
           std::tie(neu.Zeile, neu.Spalte, neu.PositionImSatz) ==
               std::tie(alt.Zeile, alt.Spalte, alt.PositionImSatz);
}

/// Whether something is open over the window for an element in there.
bool Barriereaufnahme::TraegtOverlay(const Visual& v) const {
    for (OverlayEintrag& eintrag : wurzel_.Overlays().Kinder<OverlayEintrag>())
        if (v.Umfasst(eintrag.Besitzer()))
            return true;
    return false;
}

// Focus -------------------------------------------------------------------------------------

int32_t Barriereaufnahme::SucheFokus() {
    constexpr int maxSchritte = 4;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(wurzel_);
    int32_t fokus = eingabe ? KnotenAb(eingabe->FokusElement()) : 0;
    for (int i = 0; i < maxSchritte && fokus; i++) {
        const Ref<AutomationPeer> peer = Finde(fokus)->Peer;
        auto* innen =
            leser_.Sicher(*peer, static_cast<UIElement*>(nullptr), [&] { return peer->GetFokusNachfahre(); });
        auto* seiner = innen ? UIElementAutomationPeer::VorhandenerPeer(*innen) : nullptr;
        // A descendant without a node cannot be told, so the focus stays at the last one that has
        // an entry.
        if (!seiner || !Finde(seiner->Id()))
            break;
        fokus = seiner->Id();
    }
    return fokus;
}

} // namespace Tervan::UI::Hosts
