/*
 * Builds the path under which the marker folders lie, and picks the identifier out of a path that
 * names one. Kennung compares the parent folder with what Marken returns, so a folder with a
 * fitting name elsewhere isn't accepted.
 */
#include "ui/core/eingabe/Ziehordner.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::UI::Eingabe {

namespace {

constexpr std::u16string_view Vorsilbe = u"Tervan.UI.Ziehen.";
constexpr size_t Ziffern = 32;

bool IstHex(char16_t c) {
    return (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F');
}

} // namespace

std::u16string Ziehordner::Marken() {
    return Pfad::Verbinde(Pfad::Verbinde(Zwischenordner(), u"Tervan.UI"), u"Ziehen");
}

std::optional<std::u16string> Ziehordner::Kennung(std::u16string_view pfad) {
    pfad = Pfad::OhneEndtrenner(pfad);
    const std::u16string_view name = Pfad::Name(pfad);
    // 17 characters of prefix and 32 digits make a name of exactly 49; with the length settled
    // here, substr below leaves just the digits.
    if (name.size() != Vorsilbe.size() + Ziffern || !name.starts_with(Vorsilbe))
        return std::nullopt;
    const std::u16string_view kennung = name.substr(Vorsilbe.size());
    if (!std::all_of(kennung.begin(), kennung.end(), IstHex) || Pfad::Ordner(pfad) != Marken())
        return std::nullopt;
    return NachKlein(kennung);
}

} // namespace Tervan::UI::Eingabe
