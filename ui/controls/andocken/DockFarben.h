#pragma once

#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

/// What the bars of the docking controls have in common.
struct DockFarben {
    /// For assistive programs: "Ausgabe schliessen".
    static std::u16string Name(Standardtext text, std::u16string_view titel);
    /// A button that shows only a sign says what it does.
    static void Benenne(UIElement& knopf, const std::u16string& name);
    /// The bar over a tool window, and the text on it.
    static Themes::Pinsel Titel(const Control& control, bool aktiv);
    static Themes::Pinsel TitelText(const Control& control, bool aktiv);

    static const Themes::Farbe TitelAktiv, TitelAktivText, TitelRuhend, ReiterGewaehlt, Leiste;
    static const Themes::Mass<double> Linie;
    static const Themes::Mass<UI::CornerRadius> ReiterRadius, FensterRadius;
};

} // namespace Tervan::UI::Controls
