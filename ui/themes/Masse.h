#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/themes/Themenwert.h"

/// The sizes that several families of controls share. What only one of them uses stands beside it.
namespace Tervan::UI::Themes::Masse {

extern const Mass<UI::CornerRadius> Eckenradius;
extern const Mass<double> Schaltflaechenhoehe;
extern const Mass<Thickness> Innenabstand, Randdicke;
extern const Mass<double> FokusInnenDicke, FokusAbstand;

// Fields that are typed into, and what looks like them
extern const Mass<double> FeldHoehe;
extern const Mass<Thickness> FeldAbstand;
extern const Mass<UI::CornerRadius> FeldRadius;

// Rows of lists, trees and menus
extern const Mass<double> ZeileHoehe, MarkeBreite, MarkeHoehe;
extern const Mass<Thickness> ZeileAbstand;
extern const Mass<UI::CornerRadius> ZeileRadius;
// What drops down
extern const Mass<UI::CornerRadius> KlappRadius;
extern const Mass<Thickness> KlappAbstand;

} // namespace Tervan::UI::Themes::Masse
