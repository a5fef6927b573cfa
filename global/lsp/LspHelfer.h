/*
 * Reads single JSON values without throwing: a value of another kind gives false or an empty
 * optional.
 */
#pragma once

#include "basis/json/Json.h"
#include "basis/text/Text.h"

/// What the readers of server results share.
namespace Tervan::Global::Lsp::LspLeser {

inline bool Vorhanden(const Json& wert) { return wert.IstDa() && !wert.IstNull(); }
inline bool Wahr(const Json& wert) { return wert.AlsWahrheitswert() == true; }
inline std::optional<int32_t> Zahl(const Json& wert) { return wert.AlsGanzzahl<int32_t>(); }
// The text is copied, so the result doesn't depend on the JSON value.
inline std::optional<std::u16string> Text(const Json& wert) {
    auto text = wert.AlsText();
    return text ? std::optional<std::u16string>(*text) : std::nullopt;
}

} // namespace Tervan::Global::Lsp::LspLeser
