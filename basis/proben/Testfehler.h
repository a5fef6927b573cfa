#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan {

/// For tests: the error that a step raises, such as "ArgumentException wert: Der Wert ist ungültig." with the
/// parameter behind the kind, or an empty text when it raises none.
template <typename F>
std::string Fehlertext(F&& schritt) {
    try {
        schritt();
        return "";
    } catch (const ArgumentException& fehler) {
        return std::string(fehler.Typname()) + " " + NachUtf8(fehler.Parameter()) + ": " +
               NachUtf8(fehler.Nachricht());
    } catch (...) {
        auto [typ, nachricht] = Beschreibe(std::current_exception());
        return NachUtf8(typ) + ": " + NachUtf8(nachricht);
    }
}

} // namespace Tervan
