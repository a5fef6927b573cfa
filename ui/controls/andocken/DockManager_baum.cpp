/*
 * Inserts elements at a side of the whole layout or beside one group, and takes them out again. An
 * insertion joins a panel that already runs along the needed axis and otherwise wraps what is
 * there in a new panel; a removal dissolves a panel left with one child. Lengths belong to the
 * elements, so a node that takes another's place also takes over its length. While nodes move,
 * BehalteFokus saves the keyboard focus and wirdUmgebaut_ marks a root that is missing only
 * briefly.
 */
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

// The tree of a docking layout: how it grows and shrinks.

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::GridLength;
using Layout::Orientation;

namespace {

Orientation Achse(Dock seite) {
    return seite == Dock::Top || seite == Dock::Bottom ? Orientation::Vertical : Orientation::Horizontal;
}
bool StehtVorn(Dock seite) { return seite == Dock::Left || seite == Dock::Top; }

DockSplitPanel* AlsTeilung(UIElement* knoten) {
    return IstGenau<DockSplitPanel>(knoten) ? static_cast<DockSplitPanel*>(knoten) : nullptr;
}

/// The nodes of one kind, parents first.
template <typename T>
void Sammle(UIElement* knoten, std::vector<T*>& liste) {
    // Children follow in panel order: a root holding group A and a panel with B and C gives A, B,
    // C. Saved layouts number their groups this way, so a change here would misdirect them.
    if (IstGenau<T>(knoten))
        liste.push_back(static_cast<T*>(knoten));
    if (auto* teilung = AlsTeilung(knoten))
        for (UIElement& kind : teilung->Children)
            Sammle(&kind, liste);
}

/// A panel for what stands at that side of something else.
Ref<DockSplitPanel> NeueTeilung(Dock seite) {
    auto neue = Neu<DockSplitPanel>();
    neue->SetOrientation(Achse(seite));
    return neue;
}

// Left and Top put the new element first, Right and Bottom last. Both callers have taken the old
// one out of the tree by then.
void Fuelle(DockSplitPanel& teilung, const Ref<UIElement>& alt, const Ref<UIElement>& neu, Dock seite) {
    teilung.FuegeHinzu(StehtVorn(seite) ? neu : alt);
    teilung.FuegeHinzu(StehtVorn(seite) ? alt : neu);
}

} // namespace

std::vector<DockTabGroup*> DockManager::GruppenIn(UIElement* knoten) {
    std::vector<DockTabGroup*> gruppen;
    Sammle(knoten, gruppen);
    return gruppen;
}

std::vector<DockSplitPanel*> DockManager::TeilungenIn(UIElement* knoten) {
    std::vector<DockSplitPanel*> teilungen;
    Sammle(knoten, teilungen);
    return teilungen;
}

DockSplitPanel* DockManager::ElternVon(const UIElement& element) const {
    // Only panels of the tree are compared, so the root itself and a group in a floating window
    // get null.
    for (DockSplitPanel* teilung : TeilungenIn(Root()))
        if (teilung == element.VisualParent())
            return teilung;
    return nullptr;
}

Ref<DockTabGroup> DockManager::NeueGruppe(bool fuerDokumente) {
    auto neue = Neu<DockTabGroup>();
    neue->SetIsDocumentGroup(fuerDokumente);
    return neue;
}

double DockManager::Vorgabelaenge(Dock seite) { return Achse(seite) == Orientation::Vertical ? 160 : 250; }

void DockManager::TrennerGeaendert() {
    if (trenner_)
        trenner_->Gleiche(TeilungenIn(Root()));
}

/// Elements leave the window for a moment while their place in the tree changes. What had the focus gets it
/// back.
template <typename F>
void DockManager::BehalteFokus(F&& umbau) {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // The Ref keeps the element alive during the change. Focus outside the manager is left alone,
    // as Enthaelt then fails.
    const Ref<UIElement> fokus = eingabe ? eingabe->FokusElement() : nullptr;
    umbau();
    if (fokus && !fokus->IsFocused() && Enthaelt(fokus.get()))
        eingabe->Fokussiere(fokus.get());
}

void DockManager::LoeseWurzel() {
    // The former value is put back rather than false, so a call inside another rebuild doesn't end
    // the outer one's mark.
    const bool vorher = std::exchange(wirdUmgebaut_, true);
    Endlich([&] { SetRoot(nullptr); }, [&] { wirdUmgebaut_ = vorher; });
}

void DockManager::AnDieSeite(const Ref<UIElement>& element, Dock seite) {
    const Ref<UIElement> alte = Root();
    if (!alte)
        return SetRoot(element);
    // In a horizontal root with three children, Left inserts at 0 and Right at 3; Top or Bottom
    // needs the new panel below.
    if (auto* teilung = AlsTeilung(alte.get()); teilung && teilung->Orientation() == Achse(seite))
        return teilung->FuegeEin(StehtVorn(seite) ? 0 : teilung->Children.Count(), element);
    BehalteFokus([&] {
        LoeseWurzel();
        DockSplitPanel::SetLength(*alte, GridLength::Star());
        auto neue = NeueTeilung(seite);
        Fuelle(*neue, alte, element, seite);
        SetRoot(neue);
    });
}

void DockManager::Neben(DockTabGroup& gruppe, const Ref<UIElement>& element, Dock seite) {
    auto* eltern = ElternVon(gruppe);
    // The group must stand in the tree: without a parent panel it is taken for the root, which the
    // new panel then replaces.
    if (!eltern || eltern->Orientation() != Achse(seite))
        return BehalteFokus([&] {
            const Ref<UIElement> halt = &gruppe;
            auto neue = NeueTeilung(seite);
            // Comes before the lengths are set, because the new panel inherits the group's old
            // length, which Star then overwrites.
            Ersetze(gruppe, neue, eltern);
            DockSplitPanel::SetLength(gruppe, GridLength::Star());
            DockSplitPanel::SetLength(*element, GridLength::Star());
            Fuelle(*neue, halt, element, seite);
        });
    const GridLength alt = DockSplitPanel::GetLength(gruppe);
    const double jetzt =
        eltern->Orientation() == Orientation::Vertical ? gruppe.ActualHeight() : gruppe.ActualWidth();
    // The two share the group's former length, so its neighbours keep theirs: a star of 2 becomes
    // 1 and 1. For pixels the shown length counts, so 300 shown as 240 gives 120 each; before the
    // first layout pass it is 150 each.
    const GridLength halb = alt.IsStar() ? GridLength::Star(alt.Value / 2)
                                         : GridLength::Pixel((jetzt > 0 ? jetzt : alt.Value) / 2);
    DockSplitPanel::SetLength(gruppe, halb);
    DockSplitPanel::SetLength(*element, halb);
    eltern->FuegeEin(size_t(eltern->Children.IndexOf(&gruppe)) + (StehtVorn(seite) ? 0 : 1), element);
}

void DockManager::Ersetze(UIElement& alt, const Ref<UIElement>& neu, DockSplitPanel* panel) {
    DockSplitPanel::SetLength(*neu, DockSplitPanel::GetLength(alt));
    DockSplitPanel::SetMinLength(*neu, DockSplitPanel::GetMinLength(alt));
    if (!panel) {
        LoeseWurzel();
        return SetRoot(neu);
    }
    // Read before the removal, after which the old element has no index and may be gone.
    const size_t index = size_t(panel->Children.IndexOf(&alt));
    panel->Entferne(&alt);
    panel->FuegeEin(index, neu);
}

void DockManager::Entferne(UIElement& element) {
    auto* eltern = ElternVon(element);
    if (!eltern) {
        if (Root() == &element)
            SetRoot(nullptr);
        return;
    }
    eltern->Entferne(&element);
    // Of two children one remains and moves up into the panel's place, with the panel's length.
    // With more left, the panel stays.
    if (eltern->Children.Count() != 1)
        return;
    BehalteFokus([&] {
        const Ref<UIElement> letztes = &eltern->Children[0];
        eltern->Entferne(letztes.get());
        Ersetze(*eltern, letztes, ElternVon(*eltern));
    });
}

Ref<DockTabGroup> DockManager::DokumentbereichImBaum() {
    for (DockTabGroup* gruppe : GruppenIn(Root()))
        if (gruppe->IsDocumentGroup())
            return gruppe;
    auto neue = NeueGruppe(true);
    // Appended at the end whatever the axis, so in a vertical root the documents come to stand at
    // the bottom.
    if (auto* teilung = AlsTeilung(Root()))
        teilung->FuegeHinzu(neue);
    else
        AnDieSeite(neue, Dock::Right);
    return neue;
}

} // namespace Tervan::UI::Controls
