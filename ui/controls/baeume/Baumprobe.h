/*
 * Builds small trees for tests: a parent keeps its children alive through its list, while a child
 * points back with a plain pointer that holds only as long as the parent lives.
 */
#pragma once

#include "basis/text/Text.h"
#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::UI::Controls {

/// For tests: a node with a name, children and states.
class Knoten : public TervanObject {
    TERVAN_KLASSE(Knoten, TervanObject, u"Test")

public:
    explicit Knoten(std::u16string name, std::initializer_list<Ref<Knoten>> kinder = {})
        : Name(std::move(name)) {
        for (const auto& kind : kinder)
            Fuege(kind);
    }
    std::u16string ToString() const override { return Name; }
    const Ref<Knoten>& Fuege(const Ref<Knoten>& kind) {
        // Set before Add, so that whoever hears of the new child from the collection already finds
        // its parent.
        kind->Eltern = this;
        Kinder->Add(kind);
        return kind;
    }

    const std::u16string Name;
    const Ref<ObservableCollection> Kinder = Neu<ObservableCollection>();
    Knoten* Eltern = nullptr;
    std::optional<bool> Haken = false;
    std::u16string Sperre;
};

} // namespace Tervan::UI::Controls
