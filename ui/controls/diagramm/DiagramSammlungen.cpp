/*
 * Puts nodes and edges into a diagram and takes them out, keeping the list, the item's pointer
 * back and the state of the surface in step. Insert checks first, then changes the list and the
 * pointer, and tells the surface last. Remove and Clear take the item out of the list before Loese
 * cuts the pointer and reports the loss.
 */
#include "ui/controls/diagramm/DiagramSammlungen.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

namespace {

// Runs before anything changes, so a refused item leaves the collection as it was. Because an item
// with a surface is refused, it can't stand in two diagrams, or twice in one. An index equal to
// the count is allowed and appends.
template <typename T>
void Pruefe(const Ref<T>& item, size_t index, size_t anzahl, size_t hoechstens, const char16_t* vergeben,
            const char16_t* was) {
    if (!item)
        throw ArgumentNullException(u"item");
    if (item->Surface())
        throw InvalidOperationException(vergeben);
    if (anzahl >= hoechstens)
        throw InvalidOperationException(Verbinde(u"Höchstens ", hoechstens, u" ", was, u"."));
    if (index > anzahl)
        throw ArgumentOutOfRangeException(u"index");
}

} // namespace

// Nodes -----------------------------------------------------------------------------------------------------

DiagramNodeCollection::~DiagramNodeCollection() {
    // Others may still hold the node, so the plain pointer must not outlive the surface.
    for (const auto& knoten : teile_)
        knoten->flaeche_ = nullptr;
}

void DiagramNodeCollection::PruefeSchreibbar() const {
    // While erzeugt_ is set, the surface itself is filling the list from the source and may write.
    if (flaeche_.NodesSource() && !flaeche_.erzeugt_)
        throw InvalidOperationException(u"Mit NodesSource sind die Knoten nur zu lesen.");
}

void DiagramNodeCollection::Insert(size_t index, const Ref<DiagramNode>& item) {
    PruefeSchreibbar();
    Pruefe(item, index, teile_.size(), Hoechstens, u"Der Knoten steht schon in einer Diagrammfläche.",
           u"Knoten");
    SignalArgs::Bereich bereich;
    teile_.insert(teile_.begin() + ptrdiff_t(index), item);
    item->flaeche_ = &flaeche_;
    flaeche_.KnotenDazu(*item);
}

void DiagramNodeCollection::Loese(DiagramNode& knoten) {
    knoten.flaeche_ = nullptr;
    flaeche_.KnotenWeg(knoten);
}

bool DiagramNodeCollection::Remove(DiagramNode* item) {
    PruefeSchreibbar();
    const auto ort = std::find(teile_.begin(), teile_.end(), item);
    if (ort == teile_.end())
        return false;
    SignalArgs::Bereich bereich;
    // Keeps the node alive past the erase, for the list may have held the last reference.
    const Ref<DiagramNode> knoten = *ort;
    teile_.erase(ort);
    Loese(*knoten);
    return true;
}

void DiagramNodeCollection::Clear() {
    PruefeSchreibbar();
    SignalArgs::Bereich bereich;
    flaeche_.Setze({}, flaeche_.kanten_); // at once, not one by one
    // The list is empty before the first call of Loese, and the old one keeps the nodes alive
    // until the loop ends.
    for (const auto& knoten : std::exchange(teile_, {}))
        Loese(*knoten);
}

// Edges -----------------------------------------------------------------------------------------------------

DiagramEdgeCollection::~DiagramEdgeCollection() {
    for (const auto& kante : teile_)
        kante->flaeche_ = nullptr;
}

void DiagramEdgeCollection::PruefeSchreibbar() const {
    if (flaeche_.EdgesSource() && !flaeche_.erzeugt_)
        throw InvalidOperationException(u"Mit EdgesSource sind die Kanten nur zu lesen.");
}

void DiagramEdgeCollection::Insert(size_t index, const Ref<DiagramEdge>& item) {
    PruefeSchreibbar();
    Pruefe(item, index, teile_.size(), Hoechstens, u"Die Kante steht schon in einer Diagrammfläche.",
           u"Kanten");
    SignalArgs::Bereich bereich;
    teile_.insert(teile_.begin() + ptrdiff_t(index), item);
    item->flaeche_ = &flaeche_;
    // Also creates the label and puts it into the panel, so a new edge needs no call of its own.
    flaeche_.KanteGeaendert(*item);
}

void DiagramEdgeCollection::Loese(DiagramEdge& kante) {
    kante.flaeche_ = nullptr;
    flaeche_.KanteWeg(kante);
}

bool DiagramEdgeCollection::Remove(DiagramEdge* item) {
    PruefeSchreibbar();
    const auto ort = std::find(teile_.begin(), teile_.end(), item);
    if (ort == teile_.end())
        return false;
    SignalArgs::Bereich bereich;
    const Ref<DiagramEdge> kante = *ort;
    teile_.erase(ort);
    Loese(*kante);
    return true;
}

void DiagramEdgeCollection::Clear() {
    PruefeSchreibbar();
    SignalArgs::Bereich bereich;
    // Selected nodes stay selected. The edges lose their mark here, so AusAuswahl finds nothing
    // more to do for them.
    flaeche_.Setze(flaeche_.knoten_, {});
    for (const auto& kante : std::exchange(teile_, {}))
        Loese(*kante);
}

} // namespace Tervan::UI::Controls
