#pragma once

#include "ui/themes/Themenwert.h"

/// What the fields for dates and times take from the theme, besides their templates.
namespace Tervan::UI::Controls::Zeitfeldthema {

extern const Themes::Farbe SegmentAuswahlFlaeche, SegmentAuswahlText, SegmentPlatzhalterText;
extern const Themes::Farbe WalzeAuswahlFlaeche, WalzeAuswahlText, WalzeText, WalzeTextAus;
extern const Themes::Mass<double> WalzeZeilenHoehe;
extern const Themes::Mass<int32_t> WalzeZeilen;
extern const Themes::Mass<bool> ZeitklappeKnopfleiste;

} // namespace Tervan::UI::Controls::Zeitfeldthema
