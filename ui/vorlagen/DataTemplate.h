#pragma once

#include "ui/core/UIElement.h"

#include <functional>

namespace Tervan::UI::Controls {

/// Builds the element that shows a piece of data.
class DataTemplate final : public Objekt {
    TERVAN_KLASSE(DataTemplate, Objekt, u"Tervan.UI.Controls")

public:
    /// `baue` gets the data, which may be null.
    explicit DataTemplate(std::function<Ref<UIElement>(Objekt* inhalt)> baue) : baue_(std::move(baue)) {
        if (!baue_)
            throw ArgumentNullException(u"baue");
    }
    Ref<UIElement> Baue(Objekt* inhalt) const {
        Ref<UIElement> element = baue_(inhalt);
        if (!element)
            throw InvalidOperationException(u"Die Datenvorlage hat kein Element geliefert.");
        return element;
    }

private:
    const std::function<Ref<UIElement>(Objekt*)> baue_;
};

} // namespace Tervan::UI::Controls
