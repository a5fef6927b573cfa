/*
 * Lets the user drag selected nodes within the tree, or from elsewhere into it. BeiBewegung
 * collects the nodes together with their lists and starts the drag; while it lasts, BeimZiehen
 * shows the target, and BeimAblegen carries it out. Both ask Ablagestelle, so the mark and the
 * drop follow the same rules, and a target without a list means that nothing can be dropped there.
 * What is changed are the lists of the data.
 */
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::DragDropEffects;

/// The list in which the node of a row stands; null when it can't be changed.
Ref<IList> TreeView::Geschwister(int32_t index) const {
    // A root has no parent row, which gives -1; its list is that of the control itself.
    const int32_t eltern = zeilen_->ElternZeile(index);
    return eltern < 0 ? Listenziehen::Veraenderbar(*this) : Kinderliste(zeilen_->Item(eltern));
}

Ref<IList> TreeView::Kinderliste(const Ref<Objekt>& knoten) const {
    return Baum() ? Listenziehen::Veraenderbar(Baum()->KinderListe(knoten.get()).get()) : nullptr;
}

void TreeView::BeiBewegung(Eingabe::PointerEventArgs& e) {
    if (!ziehbeginn_.Ueberschritten(e.PositionIn(*this)) || !CanReorderItems())
        return;
    std::vector<ListenEintraege::Eintrag> eintraege;
    int32_t gezogene = INT32_MAX; // the level of the last one: what stands below it comes along
    for (int32_t i = 0; i < zeilen_->Count() && eintraege.size() < Listenziehen::MaxEintraege; i++) {
        const auto& [knoten, tiefe] = zeilen_->An(i);
        if (tiefe > gezogene)
            continue;
        // Selected nodes below a selected one are skipped, since they move with it. With lib at
        // depth 1 selected, x and y at depth 2 are passed over, and doc at depth 0 is looked at
        // again.
        gezogene = Auswahl.Enthaelt(knoten) ? tiefe : INT32_MAX;
        if (gezogene == tiefe)
            eintraege.push_back({knoten, Geschwister(i)});
    }
    if (!eintraege.empty())
        Eingabe::DragDrop::DoDragDrop(*this,
                                      Listenziehen::Daten(Neu<ListenEintraege>(*this, std::move(eintraege))),
                                      DragDropEffects::Copy | DragDropEffects::Move);
}

/// Whether the row or one above it is on its way: nothing can go into itself.
bool TreeView::WirdGezogen(int32_t index, const ListenEintraege& eintraege) const {
    std::unordered_set<Ref<Objekt>> gezogene;
    for (const auto& eintrag : eintraege.Eintraege)
        gezogene.insert(eintrag.Element);
    // Goes up from parent to parent. Row -1, the parent of the roots, gives false at once, so a
    // place between roots is open to all nodes.
    while (index >= 0 && !gezogene.contains(zeilen_->Item(index)))
        index = zeilen_->ElternZeile(index);
    return index >= 0;
}

TreeView::Ablageziel TreeView::Ablagestelle(const Eingabe::DragEventArgs& e,
                                            const ListenEintraege& eintraege) const {
    const TreeViewItem* zeile = nullptr;
    double r = 0; // how far down in the row the pointer is
    FuerContainer([&](UIElement& container) {
        const double y = e.GetPosition(container).Y;
        if (!zeile && y >= 0 && y < container.Lage().Height) {
            zeile = Als<TreeViewItem>(&container);
            r = y;
        }
    });
    const int32_t index = zeile ? ItemContainerGenerator.IndexFromContainer(*zeile) : -1;
    // Below the last row, or in an empty tree, the drop goes to the end of the roots.
    if (index < 0) {
        const Ref<IList> wurzeln = Listenziehen::Veraenderbar(*this);
        return {.Liste = wurzeln, .Index = wurzeln ? wurzeln->Count() : 0};
    }

    const auto& [knoten, tiefe] = zeilen_->An(index);
    const double hoehe = zeile->ActualHeight();
    Ablageziel ziel{.Oben = e.GetPosition(*this).Y - r, .Einzug = Einrueckung() * tiefe};
    // The middle half of a row means into it. With a height of 20 that is 5 to 15, and the node
    // goes behind the last child.
    if (r >= hoehe / 4 && r < hoehe * 3 / 4) {
        ziel.Knoten = knoten;
        ziel.Hoehe = hoehe;
        ziel.Liste = WirdGezogen(index, eintraege) ? nullptr : Kinderliste(knoten);
        ziel.Index = ziel.Liste ? ziel.Liste->Count() : 0;
        return ziel;
    }
    const bool danach = r >= hoehe / 2;
    ziel.Oben += danach ? hoehe : 0;
    // A deeper next row shows that this one is open, so its lower edge is the place of the first
    // child and not of the next sibling.
    if (danach && index + 1 < zeilen_->Count() && zeilen_->An(index + 1).Tiefe > tiefe) {
        ziel.Einzug += Einrueckung(); // between the row and its first child
        ziel.Liste = WirdGezogen(index, eintraege) ? nullptr : Kinderliste(knoten);
        return ziel;
    }
    // Asks about the parent and not the row itself: a node may be dropped beside itself, but not
    // anywhere below itself.
    ziel.Liste = WirdGezogen(zeilen_->ElternZeile(index), eintraege) ? nullptr : Geschwister(index);
    // `danach` counts as 0 or 1: behind the node at place 2 is place 3.
    ziel.Index = ziel.Liste ? Listenziehen::Stelle(*ziel.Liste, knoten) + danach : 0;
    return ziel;
}

void TreeView::VorLoslassen(Eingabe::PointerEventArgs&) {
    if (ziehbeginn_.Lasse() >= 0) // by now the row may stand elsewhere
        Auswahl.Klicke(Auswahl.Aktuell(), Eingabe::ModifierKeys::None);
}

void TreeView::BeimZiehen(Eingabe::DragEventArgs& e) {
    const auto* eintraege = Listenziehen::Eintraege(e, *this);
    const Ablageziel ziel = eintraege ? Ablagestelle(e, *eintraege) : Ablageziel();
    e.Handled = true;
    if (!ziel.Liste) {
        e.Wirkung = DragDropEffects::None;
        return ablagemarke_.Verberge();
    }
    constexpr double Linie = 2;
    // The line lies on the edge, half above and half below: an edge at 80 gives 79 to 81. For a
    // drop into a row, the mark covers the whole row.
    ablagemarke_.Zeige(*this, {ziel.Einzug, ziel.Knoten ? ziel.Oben : ziel.Oben - Linie / 2,
                               ActualWidth() - ziel.Einzug, ziel.Knoten ? ziel.Hoehe : Linie});
    if (auto* roller = Roller())
        roller->RolleBeimZiehen(e.GetPosition(*roller));
    if (eintraege->Quelle == this)
        e.Wirkung = e.Erlaubt & DragDropEffects::Move;
}

void TreeView::BeimVerlassen(Eingabe::DragEventArgs&) {
    ablagemarke_.Verberge();
    if (auto* roller = Roller())
        roller->RolleBeimZiehen(std::nullopt);
}

void TreeView::BeimAblegen(Eingabe::DragEventArgs& e) {
    // Comes first, so that mark and scrolling also end when the drop is refused below.
    BeimVerlassen(e);
    const Ref<ListenEintraege> eintraege = Listenziehen::Eintraege(e, *this);
    const Ablageziel ziel = eintraege ? Ablagestelle(e, *eintraege) : Ablageziel();
    if (!ziel.Liste)
        return;
    // Within the same tree nodes are moved in any case; from elsewhere only if that was the effect
    // chosen.
    const bool verschieben = eintraege->Quelle == this || e.Wirkung == DragDropEffects::Move;
    if (!Listenziehen::Lege(*ziel.Liste, ziel.Index, *eintraege, verschieben))
        return;
    e.Wirkung = verschieben ? DragDropEffects::Move : DragDropEffects::Copy;
    e.Handled = true;
    // Comes after the nodes were put in, as a folder that was empty has something to show only
    // now.
    if (ziel.Knoten)
        SetzeAufgeklappt(ziel.Knoten, true);
    Auswahl.Leere();
    for (const auto& eintrag : eintraege->Eintraege)
        if (Listenziehen::Stelle(*ziel.Liste, eintrag.Element) >= 0) // others were removed meanwhile
            Auswahl.Fuege(eintrag.Element);
    // The row is looked up at the end, since the drop and the opening have changed the row
    // numbers.
    Auswahl.SetzeAktuell(zeilen_->IndexVon(SelectedItem().get()));
    BringIndexIntoView(Auswahl.Aktuell());
}

} // namespace Tervan::UI::Controls
