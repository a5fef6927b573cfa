#pragma once

#include "basis/json/Json.h"

/// Free data between the views of extensions and the host: texts, truth values, finite numbers, lists and
/// objects, all within limits.
namespace Tervan::Studio::DatenWerte {

/// Why a received value can't be taken; empty if it can.
std::u16string Pruefe(const Json& wert);

/// The value, if it may be sent; else an ArgumentException.
Json ZuJson(Json wert);

/// Whether the text leads to a part of the data: names joined by dots. The empty path means all of it.
bool IstPfad(std::u16string_view pfad);

} // namespace Tervan::Studio::DatenWerte
