#pragma once

#include "basis/json/JsonForm.h"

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

} // namespace Tervan::Studio
