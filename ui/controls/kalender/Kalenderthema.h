#pragma once

#include "ui/themes/Themenwert.h"

/// What calendars take from the theme, besides their templates.
namespace Tervan::UI::Controls::Kalenderthema {

/// 1: one letter, 2: two letters, more: short names.
extern const Themes::Mass<int32_t> WochentagLaenge;
extern const Themes::Mass<bool> WochentagGross;
/// Something stands above the numbers of the weeks.
extern const Themes::Mass<bool> WochenKopf;

} // namespace Tervan::UI::Controls::Kalenderthema
