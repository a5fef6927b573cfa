#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Makes elements the children of a panel, behind the first few that it has of its own. Those that stand
/// there already stay in the tree, with focus and all.
template <typename T>
void StelleIn(Panel& panel, const std::vector<Ref<T>>& elemente, size_t eigene = 0) {
    for (size_t i = panel.Children.Count(); i-- > eigene;) {
        const UIElement* kind = &panel.Children[i];
        if (std::none_of(elemente.begin(), elemente.end(), [&](const auto& e) { return e.get() == kind; }))
            panel.Children.RemoveAt(i);
    }
    for (size_t i = 0; i < elemente.size(); i++) {
        UIElement& element = *elemente[i];
        if (element.VisualParent() == &panel) {
            panel.MoveVisualChild(size_t(panel.Children.IndexOf(&element)), eigene + i);
            continue;
        }
        if (auto* frueheres = Als<Panel>(element.VisualParent()))
            frueheres->Entferne(&element);
        panel.FuegeEin(eigene + i, elemente[i]);
    }
    panel.InvalidateMeasure();
}

/// What an element is told to show, all of one class: its tabs, its pages, its sections. Who has such a list
/// reads it anew after each change.
template <typename T>
class TeileCollection {
public:
    TeileCollection() = default;
    TeileCollection(const TeileCollection&) = delete;
    Ereignis<> Geaendert;

    int32_t Count() const { return int32_t(teile_.size()); }
    T& operator[](int32_t index) const { return *teile_[Geprueft(index, Count())]; }
    /// -1 for what doesn't stand here.
    int32_t IndexOf(const T* teil) const {
        const auto ort = std::find(teile_.begin(), teile_.end(), teil);
        return ort == teile_.end() ? -1 : int32_t(ort - teile_.begin());
    }
    bool Contains(const T* teil) const { return IndexOf(teil) >= 0; }
    /// As they stand now, whatever becomes of them meanwhile.
    std::vector<Ref<T>> Stand() const { return teile_; }

    void Add(Ref<T> item) { Insert(Count(), std::move(item)); }
    void Insert(int32_t index, Ref<T> item) {
        if (!item)
            throw ArgumentNullException(u"item");
        if (Contains(item.get()))
            throw InvalidOperationException(u"Der Eintrag steht schon in der Liste.");
        teile_.insert(teile_.begin() + Geprueft(index, Count() + 1), std::move(item));
        Geaendert();
    }
    bool Remove(const T* item) {
        const int32_t index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int32_t index) {
        Lebensbereich bereich;
        teile_.erase(teile_.begin() + Geprueft(index, Count()));
        Geaendert();
    }
    void Clear() {
        Lebensbereich bereich;
        teile_.clear();
        Geaendert();
    }

private:
    static size_t Geprueft(int32_t index, int32_t grenze) {
        if (index < 0 || index >= grenze)
            throw ArgumentOutOfRangeException(u"index");
        return size_t(index);
    }

    std::vector<Ref<T>> teile_;
};

} // namespace Tervan::UI::Layout
