/*
 * Finds where the focus can go below an element, and makes a running input complete by taking the
 * focus away and giving it back.
 */
#include "ui/controls/ueberlagerung/FokusHilfe.h"

#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

UIElement* FokusHilfe::Suche(Visual& wurzel) {
    constexpr size_t maxBesuche = 10'000;
    std::vector<Visual*> stapel{&wurzel};
    for (size_t besuche = 0; !stapel.empty() && besuche < maxBesuche; besuche++) {
        Visual& v = *stapel.back();
        stapel.pop_back();
        if (v.Visibility() != Visibility::Visible)
            continue;
        if (auto* element = Als<UIElement>(&v); element && element->Focusable() && element->IsEnabled())
            return element;
        // Pushed from last to first, so the first child is popped first and the search follows the
        // order of the children.
        for (size_t i = v.VisualChildrenCount(); i-- > 0;)
            stapel.push_back(&v.GetVisualChild(i));
    }
    return nullptr;
}

void FokusHilfe::VollendeEingabe(const Visual& wurzel) {
    SignalArgs::Bereich bereich;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(wurzel);
    Visual* v = eingabe ? eingabe->FokusElement() : nullptr;
    if (!wurzel.Umfasst(v))
        return;
    // The references keep these elements alive while losing the focus changes the tree.
    std::vector<Ref<UIElement>> kette; // the editor of a cell goes with the focus
    for (; v != &wurzel; v = v->RoutenEltern())
        if (auto* element = Als<UIElement>(v))
            kette.emplace_back(element);
    eingabe->Fokussiere(nullptr);
    // Tries from the inside out and stops at the first element that takes the focus.
    std::ranges::any_of(kette, [](const auto& element) { return element->Focus(); });
}

} // namespace Tervan::UI::Controls
