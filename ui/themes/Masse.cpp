#include "ui/themes/Masse.h"

#include "ui/core/stil/Theme.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Themes::Masse {

const Masswert fokusDicke{Theme::FokusDicke, 2};
const Masswert icongroesse{Controls::PathIcon::Groesse, 16};

const Mass<UI::CornerRadius> Eckenradius{u"Theme.Eckenradius", {4, 4, 4, 4}};
const Mass<double> Schaltflaechenhoehe{u"Theme.Schaltflaechenhoehe", 32};
const Mass<Thickness> Innenabstand{u"Theme.Innenabstand", {11, 5, 11, 6}};
const Mass<Thickness> Randdicke{u"Theme.Randdicke", {1, 1, 1, 1}};
const Mass<double> FokusInnenDicke{u"Theme.FokusInnenDicke", 1};
const Mass<double> FokusAbstand{u"Theme.FokusAbstand", 3};

const Mass<double> FeldHoehe{u"Theme.FeldHoehe", 32};
const Mass<Thickness> FeldAbstand{u"Theme.FeldAbstand", {10, 5, 6, 6}};
const Mass<UI::CornerRadius> FeldRadius{u"Theme.FeldRadius", {4, 4, 4, 4}};

const Mass<double> ZeileHoehe{u"Theme.ZeileHoehe", 32};
const Mass<double> MarkeBreite{u"Theme.MarkeBreite", 3};
const Mass<double> MarkeHoehe{u"Theme.MarkeHoehe", 16};
const Mass<Thickness> ZeileAbstand{u"Theme.ZeileAbstand", {12, 5, 12, 6}};
const Mass<UI::CornerRadius> ZeileRadius{u"Theme.ZeileRadius", {4, 4, 4, 4}};
const Mass<UI::CornerRadius> KlappRadius{u"Theme.KlappRadius", {8, 8, 8, 8}};
const Mass<Thickness> KlappAbstand{u"Theme.KlappAbstand", {0, 2, 0, 2}};

} // namespace Tervan::UI::Themes::Masse
