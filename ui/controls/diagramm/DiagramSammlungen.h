/*
 * Holds the nodes and edges of one surface in two lists of counted references. Reading goes by
 * index or range loop; changes go through Insert, Remove and Clear, which keep the surface
 * informed and refuse while a source feeds the list. Each list refers to its surface and must not
 * outlive it.
 */
#pragma once

#include "ui/controls/diagramm/DiagramEdge.h"

namespace Tervan::UI::Controls {

/// The nodes of a diagram. While it shows a source of data, they can only be read.
class DiagramNodeCollection {
public:
    explicit DiagramNodeCollection(DiagramSurface& flaeche) : flaeche_(flaeche) {}
    // A copy would clear the nodes' pointers to the surface when it is destroyed, while the first
    // list still holds them.
    DiagramNodeCollection(const DiagramNodeCollection&) = delete;
    ~DiagramNodeCollection();
    static constexpr size_t Hoechstens = 100'000;

    size_t Count() const { return teile_.size(); }
    // Throws std::out_of_range for an index past the end.
    DiagramNode& operator[](size_t index) const { return *teile_.at(index); }
    auto begin() const { return teile_.begin(); }
    auto end() const { return teile_.end(); }

    void Add(const Ref<DiagramNode>& item) { Insert(teile_.size(), item); }
    void Insert(size_t index, const Ref<DiagramNode>& item);
    // False when the item isn't in the list, which includes null, as Insert refuses that.
    bool Remove(DiagramNode* item);
    void Clear();

private:
    void PruefeSchreibbar() const;
    void Loese(DiagramNode& knoten);

    DiagramSurface& flaeche_; // owns this
    std::vector<Ref<DiagramNode>> teile_;
};

/// Its edges.
class DiagramEdgeCollection {
public:
    explicit DiagramEdgeCollection(DiagramSurface& flaeche) : flaeche_(flaeche) {}
    DiagramEdgeCollection(const DiagramEdgeCollection&) = delete;
    ~DiagramEdgeCollection();
    static constexpr size_t Hoechstens = 200'000;

    size_t Count() const { return teile_.size(); }
    DiagramEdge& operator[](size_t index) const { return *teile_.at(index); }
    auto begin() const { return teile_.begin(); }
    auto end() const { return teile_.end(); }

    void Add(const Ref<DiagramEdge>& item) { Insert(teile_.size(), item); }
    void Insert(size_t index, const Ref<DiagramEdge>& item);
    bool Remove(DiagramEdge* item);
    void Clear();

private:
    void PruefeSchreibbar() const;
    void Loese(DiagramEdge& kante);

    DiagramSurface& flaeche_; // owns this
    std::vector<Ref<DiagramEdge>> teile_;
};

} // namespace Tervan::UI::Controls
