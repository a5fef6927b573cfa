#pragma once

#include "basis/zahlen/Decimal.h"

#include <string>
#include <string_view>

namespace Tervan {

/// A number in a form that the caller chooses, here in German:
///
///     "F2" 1234,50      "N2" 1.234,50     "C" 1.234,50 €
///     "P1" 12,5 %       "E3" 1,235E+003   "G3" 1,23E+03
///     "0.##" 1234,5     "000" 007         "0.#%" 12,5%     "#,##0.00 km" 1.234,50 km
///
/// Text in a pattern may stand in quotes or behind a backslash. A format that means nothing gives the plain
/// form.
///
/// Rounds the digits of the plain form, halves away from zero: people who see 1.005 expect "1.01". What
/// rounds to zero has no sign.
std::u16string ZahlText(double wert, std::u16string_view format, const Kultur& kultur);
/// The same for whole numbers, with all their digits.
std::u16string GanzzahlText(int64_t wert, std::u16string_view format, const Kultur& kultur);
std::u16string GanzzahlText(uint64_t wert, std::u16string_view format, const Kultur& kultur);
std::u16string ZahlText(const Decimal& wert, std::u16string_view format, const Kultur& kultur);

/// A number as people type it, ready for LiesZahl and LiesGanzzahl: "1.234,5" becomes "1234,5" in German.
/// Separators that stand anywhere else than between groups of three digits stay: "1.5" isn't 15.
std::u16string OhneGruppen(std::u16string_view text, const Kultur& kultur);

} // namespace Tervan
