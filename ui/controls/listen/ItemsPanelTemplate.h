#pragma once

#include "ui/layout/Panel.h"

#include <functional>

namespace Tervan::UI::Controls {

/// Makes the panel in which an items control puts the containers of its items.
class ItemsPanelTemplate final : public Objekt {
    TERVAN_KLASSE(ItemsPanelTemplate, Objekt, u"Tervan.UI.Controls")

public:
    /// `baue` makes a new, empty panel with each call.
    explicit ItemsPanelTemplate(std::function<Ref<Layout::Panel>()> baue) : baue_(std::move(baue)) {
        if (!baue_)
            throw ArgumentNullException(u"baue");
    }
    Ref<Layout::Panel> Baue() const {
        Ref<Layout::Panel> panel = baue_();
        if (!panel)
            throw InvalidOperationException(u"Die Panel-Vorlage hat kein Panel geliefert.");
        return panel;
    }

private:
    const std::function<Ref<Layout::Panel>()> baue_;
};

} // namespace Tervan::UI::Controls
