#pragma once

#include "ui/layout/TableLayoutPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Masse.h"

/// Colours and sizes that the parts of a data grid share.
namespace Tervan::UI::Themes::Tabelle {

inline constexpr const Farbschluessel& Linie = Layout::TableLayoutPanel::Gitterlinie;
inline const Farbschluessel& Kopf = Farben::GitterKopf;
extern const Farbe Flaeche, ZeileAbwechselnd;
extern const Farbe KopfText, KopfUeber, KopfGedrueckt;
extern const Mass<double> ZeileHoehe, KopfHoehe;
extern const Mass<Thickness> ZellAbstand;

} // namespace Tervan::UI::Themes::Tabelle
