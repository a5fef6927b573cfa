#pragma once

#include "ui/core/stil/Style.h"

namespace Tervan::UI {

/// One style on one element: writes its values, follows its triggers, and takes
/// everything back when another style comes.
///
/// The element holds it. Its writes call back into the element, which may drop it
/// meanwhile; then it stops.
class StilZustand final : public Objekt {
    TERVAN_KLASSE(StilZustand, Objekt, u"Tervan.UI")

public:
    /// Values go to the level `basis`, those of triggers to `trigger`. The levels may be the same.
    StilZustand(FrameworkElement& element, Ref<Style> stil, Vorrang basis, Vorrang trigger);

    const Style& Stil() const { return *stil_; }
    /// Writes the style's values: the first time, and again when resources may have changed.
    void Wende();
    /// The element tells of each change of its properties.
    void Geaendert(const TervanProperty<>& eigenschaft) {
        if (stil_->HaengtAb(eigenschaft))
            BedingungGeaendert();
    }
    /// Ends the state and clears what the next style, if there is one, does not set anyway.
    void Loese(Style* neu);

private:
    void BedingungGeaendert();
    void Schreibe(bool nurTrigger);

    FrameworkElement& element_;
    const Ref<Style> stil_;
    const Vorrang basis_, trigger_;
    bool abgeloest_ = false;
    int8_t tiefe_ = 0;
    Aktive aktiv_;
};

} // namespace Tervan::UI
