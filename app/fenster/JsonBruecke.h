#pragma once

#include "basis/json/Json.h"
#include "ui/larix/LarixObjekt.h"

/// Between the data that the extension host sends and the data that a view in markup shows.
namespace Tervan::Studio::App::JsonBruecke {

using UI::Markup::Laufzeit::LarixObjekt;

/// Objects and lists become observable.
Ref<Objekt> Wandle(const Json& wert);
/// The reverse. An ArgumentException for data that lie too deep.
Json Roh(const Objekt* wert, int32_t tiefe = 0);
/// Puts the value where the path leads, and makes the objects that are missing on the way. The empty path
/// replaces everything. False when that can't be.
bool Setze(LarixObjekt& wurzel, std::u16string_view pfad, const Ref<Objekt>& wert);

} // namespace Tervan::Studio::App::JsonBruecke
