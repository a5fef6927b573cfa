/*
 * Writes the docked, hidden, floating and closed contents of a manager as JSON and rebuilds a
 * layout from it. Contents appear only as ids, and groups of the tree are referred to by their
 * position in the order of GruppenIn, on which saving and loading must agree. Loading first reads
 * the text into a plan, then lets DockAufbau ask the application for the contents, and only after
 * that does Ordne clear the old layout and fill the new one. Contents or places that are missing
 * don't stop it; they are reported as messages.
 */
#include "basis/fehler/Meldung.h"
#include "basis/json/Json.h"
#include "ui/controls/andocken/DockAnordnung.h"
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitPanel.h"

#include <unordered_set>

// Saving a docking layout, and building one from what was saved.

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::GridLength;
using Layout::Orientation;

// Saving ------------------------------------------------------------------------------------

namespace {

Json IdVon(const DockContent* inhalt) {
    return inhalt && !inhalt->Id().empty() ? Json(inhalt->Id()) : Json(nullptr);
}

// Contents without an id are dropped from the list; if the selected one has none, the selection is
// written as null.
template <typename T>
void SchreibeInhalte(Json& ziel, const std::vector<Ref<T>>& inhalte, const DockContent* gewaehlter) {
    Json::Liste ids;
    for (const auto& inhalt : inhalte)
        if (!inhalt->Id().empty())
            ids.push_back(IdVon(inhalt.get()));
    ziel.Setze(u"items", std::move(ids));
    ziel.Setze(u"selected", IdVon(gewaehlter));
}

void SchreibeLaenge(Json& ziel, const UIElement& knoten) {
    // Whatever isn't absolute goes out as star: a share of 2 becomes unit star with value 2, 250
    // pixels become unit pixel with value 250.
    const GridLength laenge = DockSplitPanel::GetLength(knoten);
    ziel.Setze(u"length",
               Json::Objekt{{u"unit", laenge.IsAbsolute() ? u"pixel" : u"star"}, {u"value", laenge.Value}});
    ziel.Setze(u"min", DockSplitPanel::GetMinLength(knoten));
}

Json SchreibeKnoten(UIElement& knoten) {
    Json ziel = Json::Objekt{};
    // The exact class counts, as in GruppenIn, so the groups written here are those that have
    // numbers. Empty ones are written too: leaving one out would shift the numbers of those after
    // it.
    if (IstGenau<DockTabGroup>(&knoten)) {
        auto& gruppe = static_cast<DockTabGroup&>(knoten);
        ziel.Setze(u"type", u"group");
        ziel.Setze(u"document", gruppe.IsDocumentGroup());
        SchreibeLaenge(ziel, gruppe);
        SchreibeInhalte(ziel, gruppe.Contents.Stand(), gruppe.SelectedContent());
    } else if (IstGenau<DockSplitPanel>(&knoten)) {
        auto& teilung = static_cast<DockSplitPanel&>(knoten);
        ziel.Setze(u"type", u"split");
        ziel.Setze(u"orientation",
                   teilung.Orientation() == Orientation::Vertical ? u"vertical" : u"horizontal");
        SchreibeLaenge(ziel, teilung);
        Json::Liste kinder;
        for (UIElement& kind : teilung.Children)
            if (IstGenau<DockTabGroup>(&kind) || IstGenau<DockSplitPanel>(&kind))
                kinder.push_back(SchreibeKnoten(kind));
        ziel.Setze(u"children", std::move(kinder));
    }
    return ziel;
}

} // namespace

std::string DockManager::SaveLayout() const {
    PruefeZugriff();
    const auto gruppen = GruppenIn(Root());
    // Position in the tree, or -1 for null and for a group outside it, such as that of a floating
    // window. With the groups A, B and C, C gets 2.
    auto nummer = [&](const DockTabGroup* gruppe) {
        const auto ort = std::find(gruppen.begin(), gruppen.end(), gruppe);
        return gruppe && ort != gruppen.end() ? int32_t(ort - gruppen.begin()) : -1;
    };
    Json::Liste verstecke, fenster, geschlossene;
    for (const auto& versteck : rand_.Verstecke()) {
        Json eintrag = Json::Objekt{{u"side", DockAnordnung::Seitennamen[int(versteck.Seite)]},
                                    {u"group", nummer(versteck.Gruppe.Hole().get())},
                                    {u"size", versteck.Groesse}};
        SchreibeInhalte(eintrag, versteck.Panes, versteck.Gezeigte.Hole().get());
        verstecke.push_back(std::move(eintrag));
    }
    for (const auto& f : fenster_) {
        const Rect lage = f->FloatingBounds();
        Json eintrag = Json::Objekt{{u"bounds", Json::Liste{lage.X, lage.Y, lage.Width, lage.Height}},
                                    {u"document", f->Gruppe().IsDocumentGroup()}};
        SchreibeInhalte(eintrag, f->Gruppe().Contents.Stand(), f->Gruppe().SelectedContent());
        fenster.push_back(std::move(eintrag));
    }
    auto merke = [&](const std::u16string& id, const DockTabGroup* gruppe) {
        geschlossene.push_back(Json::Objekt{{u"id", id}, {u"group", nummer(gruppe)}});
    };
    // Only panes are noted, and only while the group they came from is still in the tree.
    for (const auto& f : fenster_) // those that float have a place, too
        for (const auto& inhalt : f->Gruppe().Contents.Stand())
            if (Als<DockPane>(inhalt) && !inhalt->Id().empty() && nummer(inhalt->VorigeGruppe()) >= 0)
                merke(inhalt->Id(), inhalt->VorigeGruppe());
    // A remembered place counts only while its content is out of the layout. The check also keeps
    // the floating panes from above from being listed twice.
    for (const Platz& platz : plaetze_)
        if (!Find(platz.Id))
            merke(platz.Id, platz.Gruppe.Hole().get());
    return Json(Json::Objekt{{u"format", DockAnordnung::Format},
                             {u"version", DockAnordnung::Version},
                             {u"root", Root() ? SchreibeKnoten(*Root()) : Json(nullptr)},
                             {u"autoHidden", std::move(verstecke)},
                             {u"floating", std::move(fenster)},
                             {u"closed", std::move(geschlossene)},
                             {u"active", IdVon(ActiveContent())}})
        .SchreibeEingerueckt();
}

// Loading -----------------------------------------------------------------------------------

/// Puts contents into the places that a saved layout has for them.
class DockAufbau {
public:
    DockAufbau(DockManager& manager, std::vector<std::u16string>& meldungen)
        : manager_(manager), meldungen_(meldungen) {}

    /// Asks for all contents, before anything changes.
    void Loese(const std::vector<std::u16string>& ids,
               const std::function<Ref<DockContent>(const std::u16string&)>& inhalt);
    Ref<UIElement> Baue(const DockAnordnung::Knoten& knoten);
    void Fuelle(DockTabGroup& gruppe, const DockAnordnung::Belegung& belegung);
    std::vector<Ref<DockPane>> NimmPanes(const DockAnordnung::Belegung& belegung);

private:
    void Melde(std::u16string_view davor, const std::u16string& id, std::u16string_view danach) {
        meldungen_.push_back(Verbinde(davor, u"„", id, u"“ ", danach));
    }
    // A content in this manager's own old layout passes, since BaueAb frees it before it gets its
    // new place.
    bool StehtAnderswo(const DockContent& inhalt) const {
        return (inhalt.Gruppe() || inhalt.VerstecktIn()) && !manager_.Gehoert(inhalt);
    }
    /// Each content has one place.
    Ref<DockContent> Nimm(const std::u16string& id) {
        // The entry stays behind with null, so a second request for the same id gets nothing, just
        // like an unknown one.
        const auto ort = inhalte_.find(id);
        return ort == inhalte_.end() ? nullptr : std::exchange(ort->second, nullptr);
    }

    DockManager& manager_;
    std::vector<std::u16string>& meldungen_;
    // Null marks an id without a usable content, or one already placed. The references also keep
    // the contents alive while BaueAb empties the old groups.
    std::unordered_map<std::u16string, Ref<DockContent>> inhalte_;
};

void DockAufbau::Loese(const std::vector<std::u16string>& ids,
                       const std::function<Ref<DockContent>(const std::u16string&)>& inhalt) {
    // Guards against two ids being answered with the same object: the second id is reported and
    // stays null.
    std::unordered_set<const DockContent*> vergebene;
    for (const std::u16string& id : ids) {
        // The entry is made before asking, so a repeated id isn't asked for again, even if the
        // first answer was null.
        const auto [ort, neu] = inhalte_.try_emplace(id);
        if (!neu) {
            Melde(u"", id, u"steht doppelt in der Anordnung; nur der erste Platz gilt.");
            continue;
        }
        const Ref<DockContent> gefunden = inhalt(id);
        if (!gefunden)
            Melde(u"Unbekannter Inhalt ", id, u"übersprungen.");
        else if (StehtAnderswo(*gefunden))
            Melde(u"", id, u"steht in einem anderen Andock-Bereich; übersprungen.");
        else if (!vergebene.insert(gefunden.get()).second)
            Melde(u"", id, u"liefert einen Inhalt, der schon einen Platz hat; übersprungen.");
        else
            ort->second = gefunden;
    }
}

Ref<UIElement> DockAufbau::Baue(const DockAnordnung::Knoten& knoten) {
    Ref<UIElement> element;
    // A node with a direction becomes a panel, one without a group. Children are added in their
    // saved order, which gives the groups the same numbers as at saving.
    if (knoten.Richtung) {
        auto teilung = Neu<DockSplitPanel>();
        teilung->SetOrientation(*knoten.Richtung);
        for (const auto& kind : knoten.Kinder)
            teilung->FuegeHinzu(Baue(kind));
        element = teilung;
    } else {
        auto gruppe = DockManager::NeueGruppe(knoten.Dokument);
        Fuelle(*gruppe, knoten.Belegung);
        element = gruppe;
    }
    if (knoten.Laenge)
        DockSplitPanel::SetLength(*element, *knoten.Laenge);
    if (knoten.Min)
        DockSplitPanel::SetMinLength(*element, *knoten.Min);
    return element;
}

void DockAufbau::Fuelle(DockTabGroup& gruppe, const DockAnordnung::Belegung& belegung) {
    for (const std::u16string& id : belegung.Inhalte) {
        // This uses the content up: a document refused below won't turn up in a later place
        // either.
        const auto inhalt = Nimm(id);
        if (!inhalt)
            continue;
        if (Als<DockDocument>(inhalt) && !gruppe.IsDocumentGroup())
            Melde(u"Das Dokument ", id, u"stand in einer Werkzeuggruppe; übersprungen.");
        else
            gruppe.Contents.Add(inhalt);
    }
    // Runs once all contents are in. If the saved selection didn't make it into the group, the
    // group's own choice stays.
    for (const auto& inhalt : gruppe.Contents.Stand())
        if (inhalt->Id() == belegung.Gewaehlt)
            return gruppe.SetSelectedContent(inhalt);
}

std::vector<Ref<DockPane>> DockAufbau::NimmPanes(const DockAnordnung::Belegung& belegung) {
    std::vector<Ref<DockPane>> panes;
    for (const std::u16string& id : belegung.Inhalte)
        if (const auto inhalt = Nimm(id)) {
            if (auto* pane = Als<DockPane>(inhalt))
                panes.push_back(pane);
            else
                Melde(u"", id, u"ist kein Werkzeugfenster und kann nicht ausgeblendet sein; übersprungen.");
        }
    return panes;
}

// Reading the text and calling the application's function both come before BaueUm, so a refused
// text or an exception from the function leaves the old layout standing. Success is also true when
// messages tell of contents that were left out.
DockLayoutResult
DockManager::LoadLayout(std::string_view json,
                        const std::function<Ref<DockContent>(const std::u16string&)>& inhalt) {
    if (!inhalt)
        throw ArgumentNullException(u"inhalt");
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    std::vector<std::u16string> meldungen;
    DockAnordnung plan;
    try {
        plan = DockAnordnung::Lies(json, meldungen);
    } catch (const DockAnordnung::Fehler& fehler) {
        return {false, {std::u16string(fehler.Nachricht())}};
    }
    DockAufbau aufbau(*this, meldungen);
    aufbau.Loese(plan.Ids(), inhalt);

    BaueUm([&] { Ordne(plan, aufbau, meldungen); });
    return {true, std::move(meldungen)};
}

// The order of the steps matters. The tree comes first, because hidden and closed windows name its
// groups by number; the closed list follows the floating windows, because it also tells those
// where they return to; the active content comes last, because it is looked up in the finished
// layout.
void DockManager::Ordne(const DockAnordnung& plan, DockAufbau& aufbau,
                        std::vector<std::u16string>& meldungen) {
    BaueAb();
    if (plan.Wurzel)
        SetRoot(aufbau.Baue(*plan.Wurzel));
    const auto gruppen = GruppenIn(Root());
    /// A tool group by its number.
    auto gruppe = [&](int32_t nummer) -> DockTabGroup* {
        // The number comes from the text, so both ends are checked: with three groups, -1 and 3
        // give null. A document group counts as missing, too.
        const bool gibtEs = nummer >= 0 && size_t(nummer) < gruppen.size();
        return gibtEs && !gruppen[size_t(nummer)]->IsDocumentGroup() ? gruppen[size_t(nummer)] : nullptr;
    };
    for (const auto& versteck : plan.Verstecke) {
        DockRand::Versteck neues{.Panes = aufbau.NimmPanes(versteck.Belegung),
                                 .Gruppe = gruppe(versteck.Gruppe),
                                 .Groesse = versteck.Groesse,
                                 .Seite = versteck.Seite};
        if (neues.Panes.empty())
            continue;
        if (!gruppe(versteck.Gruppe))
            meldungen.push_back(
                u"Der Platz eines ausgeblendeten Fensters fehlt; es kehrt an den Rand zurück.");
        // Without a size it takes the default of its side: 250 at the left or right, 160 at the
        // top or bottom.
        if (!neues.Groesse)
            neues.Groesse = Vorgabelaenge(versteck.Seite);
        neues.Gezeigte = neues.Panes[0];
        for (const auto& pane : neues.Panes)
            if (pane->Id() == versteck.Belegung.Gewaehlt)
                neues.Gezeigte = pane;
        rand_.Nimm(std::move(neues));
    }
    for (const auto& fenster : plan.SchwebendeFenster) {
        // Without saved bounds the window is centred: in a manager of 1000 by 600 it stands at
        // 350, 200 with 300 by 200.
        Rect lage = fenster.Lage.value_or(Rect{(ActualWidth() - Schwebegroesse.Width) / 2,
                                               (ActualHeight() - Schwebegroesse.Height) / 2,
                                               Schwebegroesse.Width, Schwebegroesse.Height});
        // Only the size is corrected, not the position: 120 by 300 becomes 160 by 300.
        lage.Width = std::max(lage.Width, KleinsteSchwebegroesse.Width);
        lage.Height = std::max(lage.Height, KleinsteSchwebegroesse.Height);
        auto neues = Neu<DockFloatingWindow>(*this, NeueGruppe(fenster.Dokument), lage);
        neues->KommtVonAnderswo = true;
        aufbau.Fuelle(neues->Gruppe(), fenster.Belegung);
        if (!neues->Gruppe().Contents.Count())
            continue;
        // Added in the saved order, so the window that was in front is the last one again.
        fenster_.push_back(neues);
        ZeigeFenster(*neues);
    }
    rand_.BaueLeisten();

    std::unordered_map<std::u16string, DockContent*> offene;
    for (DockContent* offener : Contents())
        offene.emplace(offener->Id(), offener);
    for (const auto& platz : plan.Geschlossene) {
        auto* seine = gruppe(platz.Gruppe);
        // An id that isn't open gets a remembered place. A content in a floating window gets the
        // group to which it returns. Otherwise, as for one docked in the tree, the entry is passed
        // over without a message.
        if (const auto offener = offene.find(platz.Id); offener == offene.end())
            MerkePlatz(platz.Id, seine);
        else if (auto* jetzige = offener->second->Gruppe(); seine && jetzige && jetzige->Fenster())
            offener->second->vorigeGruppe_ = seine;
        else
            continue;
        // Saving writes -1 where no group was known, so only a real number that leads to no tool
        // group is reported.
        if (!seine && platz.Gruppe >= 0)
            meldungen.push_back(Verbinde(u"Der Platz von „", platz.Id, u"“ fehlt."));
    }
    // Must wait until hidden, floating and closed windows have named their groups, or an empty one
    // that is still expected would look abandoned. Tool groups with contents pass through here as
    // well.
    for (DockTabGroup* leere : gruppen)
        if (!leere->IsDocumentGroup())
            RaeumeAuf(leere);

    auto* aktiver = plan.Aktiver ? Find(*plan.Aktiver) : nullptr;
    if (plan.Aktiver && !aktiver)
        meldungen.push_back(Verbinde(u"Der aktive Inhalt „", *plan.Aktiver, u"“ fehlt."));
    // The selected document steps in only if no active content was saved or found. Without either,
    // the null set by BaueAb stays.
    if (auto* dokumente = aktiver ? nullptr : DocumentGroup())
        aktiver = dokumente->SelectedContent();
    if (aktiver)
        SetActiveContent(aktiver);
}

/// Contents are neither closed nor told: they may come back with the next layout.
void DockManager::BaueAb() {
    // Drag and edge are dealt with while the contents still have their places. Hidden panes need
    // Leere, as the loop below goes only through groups of the tree and of floating windows.
    zug_.Beende();
    rand_.FahreEin();
    rand_.Leere();
    // The Ref keeps the group alive while clearing it closes the window around it.
    for (const Ref<DockTabGroup> gruppe : Groups())
        gruppe->Contents.Clear(); // which closes floating windows
    SetActiveContent(nullptr);
    SetActiveDocument(nullptr);
    LoeseWurzel();
    // These places point to groups of the old tree; Ordne enters those of the plan afterwards.
    plaetze_.clear();
    geschlosseneOhneId_.clear();
}

} // namespace Tervan::UI::Controls
