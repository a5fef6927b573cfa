#pragma once

#include "basis/objekte/Wert.h"

#include <span>

/// Texts made of texts and values, each value as WertText shows it to people.
namespace Tervan {

/// All parts one behind the other: `Verbinde(u"Mehr als ", anzahl, u" Punkte.")`.
template <typename... T>
std::u16string Verbinde(const T&... teile) {
    std::u16string text;
    ((text += WertText(teile)), ...);
    return text;
}

/// Puts the texts where "{0}", "{1}" … stand; any other brace stands for itself.
std::u16string SetzeEin(std::u16string_view muster, std::span<const std::u16string> texte);

/// `Formatiere(u"{0} von {1}", stelle, anzahl)`
template <typename... T>
std::u16string Formatiere(std::u16string_view muster, const T&... werte) {
    const std::u16string texte[] = {WertText(werte)...};
    return SetzeEin(muster, texte);
}

} // namespace Tervan
