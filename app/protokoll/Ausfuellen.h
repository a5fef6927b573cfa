#pragma once

#include "basis/json/JsonForm.h"

#include <set>

namespace Tervan::Studio {

/// What stands for "${name}" in the texts of an offer.
using Fuellwerte = std::map<std::u16string, Json>;

/// Unknown names stay as they are. A text that is nothing but a name becomes the value itself, which may be a
/// number.
Json Fuelle(const Json& json, const Fuellwerte& werte);

template <Verbund T>
T Fuelle(const T& angebot, const Fuellwerte& werte) {
    return VonJson<T>(Fuelle(NachJson(angebot), werte));
}

/// Whether a text has this name in it.
bool Nennt(const Json& json, std::u16string_view name);
/// All names in the texts.
std::set<std::u16string> Namen(const Json& json);

/// A value as it stands between other letters.
std::u16string AlsTeil(const Json& wert);

} // namespace Tervan::Studio
