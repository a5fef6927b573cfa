#pragma once

#include "ui/core/UIElement.h"

#include <iterator>

namespace Tervan::UI::Layout {

class Panel;

/// The children of a panel, as code and markup deal with them. Indexes count all
/// visuals, also those that are no elements and take no part in the layout.
class UIElementCollection {
public:
    explicit UIElementCollection(Panel& panel) : panel_(panel) {}
    UIElementCollection(const UIElementCollection&) = delete;

    size_t Count() const;
    UIElement& operator[](size_t index) const;
    /// -1 for what is no child of the panel.
    int32_t IndexOf(const UIElement* kind) const;

    void Add(const Ref<UIElement>& kind);
    void Insert(size_t index, const Ref<UIElement>& kind);
    bool Remove(UIElement* kind);
    void RemoveAt(size_t index);
    void Clear();

    /// Walks the elements as they stood at the start, whatever is added or removed meanwhile.
    class Enumerator {
    public:
        explicit Enumerator(const Panel& panel);
        UIElement& operator*() const { return *hier_; }
        Enumerator& operator++() {
            ++hier_;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return hier_ == kinder_.end(); }

    private:
        Kinderfolge<UIElement> kinder_;
        Kinderfolge<UIElement>::Ort hier_;
    };
    Enumerator begin() const { return Enumerator(panel_); }
    std::default_sentinel_t end() const { return {}; }

private:
    Panel& panel_;
};

} // namespace Tervan::UI::Layout
