#pragma once

#include "ui/controls/knoepfe/Button.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

/// A small button that shows only a sign, for title bars and search bars.
class DockSymbolKnopf : public Button {
    TERVAN_KLASSE(DockSymbolKnopf, Button, u"Tervan.UI.Controls")

public:
    /// The name is for assistive programs, and for the pointer that rests on it.
    explicit DockSymbolKnopf(Ref<Media::PathGeometry> symbol = nullptr, std::u16string name = {})
        : symbol_(std::move(symbol)), name_(std::move(name)) {}

    /// How much of the sign is seen, and of a title beside it.
    static double Deckkraft(const Control& control) { return control.IsEnabled() ? 1 : 0.35; }

protected:
    void Aufbau() override;

private:
    const Ref<Media::PathGeometry> symbol_;
    const std::u16string name_;
};

} // namespace Tervan::UI::Controls
