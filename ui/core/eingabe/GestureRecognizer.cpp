/*
 * Keeps the recognizers of an element connected while they are listed, and after each change works
 * out anew which manipulation modes the element has to allow for them.
 */
#include "ui/core/eingabe/GestureRecognizer.h"

#include "ui/core/UIElement.h"

namespace Tervan::UI::Eingabe {

void Gestenerkennerliste::Insert(size_t index, Ref<GestureRecognizer> item) {
    if (!item)
        throw ArgumentNullException(u"item");
    if (index > size())
        throw ArgumentOutOfRangeException(u"index");
    item->Verbinde(element_);
    erkenner_.insert(erkenner_.begin() + index, std::move(item));
    Manipulation();
}

void Gestenerkennerliste::RemoveAt(size_t index) {
    if (index >= size())
        throw ArgumentOutOfRangeException(u"index");
    erkenner_[index]->Trenne();
    erkenner_.erase(erkenner_.begin() + index);
    Manipulation();
}

void Gestenerkennerliste::Clear() {
    for (const auto& erkenner : erkenner_)
        erkenner->Trenne();
    erkenner_.clear();
    Manipulation();
}

void Gestenerkennerliste::Manipulation() {
    ManipulationModes alle = ManipulationModes::None;
    for (const auto& erkenner : erkenner_)
        alle = alle | erkenner->Modi();
    // Taking off the last contribution leaves the element's own modes. If it has TranslateX and a
    // recognizer wants Scale and TranslateX, just Scale is recorded as added, so TranslateX
    // survives the removal.
    const ManipulationModes eigen = element_.ManipulationMode() & ~beitrag_;
    beitrag_ = alle & ~eigen;
    element_.SetManipulationMode(eigen | beitrag_);
}

} // namespace Tervan::UI::Eingabe
