#include "ui/layout/UIElementCollection.h"

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

UIElementCollection::Enumerator::Enumerator(const Panel& panel)
    : kinder_(panel.NimmKinderStand()), hier_(kinder_.begin()) {}

size_t UIElementCollection::Count() const { return panel_.VisualChildrenCount(); }

UIElement& UIElementCollection::operator[](size_t index) const {
    auto* kind = Als<UIElement>(&panel_.GetVisualChild(index));
    if (!kind)
        throw InvalidOperationException(
            u"Das Kind an diesem Index ist ein reines Visual und kein UIElement.");
    return *kind;
}

int32_t UIElementCollection::IndexOf(const UIElement* kind) const {
    return kind && kind->VisualParent() == &panel_ ? int32_t(panel_.NimmKinderStand().Finde(*kind)) : -1;
}

void UIElementCollection::Add(const Ref<UIElement>& kind) { panel_.FuegeHinzu(kind); }

void UIElementCollection::Insert(size_t index, const Ref<UIElement>& kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    panel_.FuegeEin(index, kind);
}

bool UIElementCollection::Remove(UIElement* kind) {
    if (!kind || kind->VisualParent() != &panel_)
        return false;
    panel_.Entferne(kind);
    return true;
}

void UIElementCollection::RemoveAt(size_t index) { panel_.Entferne(&(*this)[index]); }

void UIElementCollection::Clear() {
    const KinderStand kinder = panel_.NimmKinderStand();
    for (size_t i = kinder.size(); i-- > 0;)
        if (auto* kind = Als<UIElement>(&kinder[i]))
            Remove(kind);
}

} // namespace Tervan::UI::Layout
