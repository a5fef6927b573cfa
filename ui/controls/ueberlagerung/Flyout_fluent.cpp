/*
 * Ties the resource keys for a flyout's surface to values: its two colours, corners of 8 and the
 * thicker lower edge switched on.
 */
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Masse.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Farbwert flaeche{Flyout::KlappeFlaeche, Farben::KlappFlaeche};
const Farbwert rand{Flyout::KlappeRand, Farben::KlappRand};
const Masswert<UI::CornerRadius> radius{Flyout::KlappeRadius, {8, 8, 8, 8}};
const Masswert<bool> schatten{Flyout::KlappeSchatten, true};

} // namespace

} // namespace Tervan::UI::Controls
