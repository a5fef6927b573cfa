#pragma once

#include "ui/layout/Panel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Masse.h"
#include "ui/vorlagen/ControlTemplate.h"

/// What the templates of the Fluent look have in common.
namespace Tervan::UI::Controls {
class Border;
}

namespace Tervan::UI::Themes {

using Pinsel = Ref<Media::Brush>;

/// The brush that the control finds under a key; null when there is none.
Pinsel Suche(const Controls::Control& control, const Farbschluessel& schluessel);
/// A number: what is missing, not finite or negative gives the default, and 1000 is the most.
double Suche(const Controls::Control& control, const RessourcenSchluessel<double>& schluessel, double sonst);
template <typename T>
T Suche(const Controls::Control& control, const RessourcenSchluessel<T>& schluessel,
        std::type_identity_t<T> sonst = {}) {
    return control.TryFindResource(schluessel).value_or(std::move(sonst));
}
/// The same, with the theme's own value as the default.
template <typename T>
T Suche(const Controls::Control& control, const Mass<T>& mass) {
    return Suche(control, mass, mass.Wert());
}

/// A line in that brush; null, which draws nothing, when there is none.
Ref<Media::Pen> Stift(const Pinsel& pinsel, double dicke);

/// The way from one brush to the next.
extern const Animation::Uebergang<Pinsel> Blende;
/// Takes pointers, shows nothing.
extern const Pinsel Durchsichtig;

/// What the items of menus and boxes drop down on.
Ref<Controls::Border> Klappflaeche(Controls::VorlagenKontext& kontext);

/// Puts two rings around the control when it shows the keyboard focus: PART_Fokus, the last child of the
/// template's root, which must be a panel.
void ZeigeFokus(Controls::VorlagenKontext& kontext);

inline UI::CornerRadius Ecken(double radius) { return {radius, radius, radius, radius}; }
inline Visibility WennSichtbar(bool sichtbar, Visibility sonst = Visibility::Collapsed) {
    return sichtbar ? Visibility::Visible : sonst;
}

} // namespace Tervan::UI::Themes
