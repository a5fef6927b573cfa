#pragma once

#include "basis/json/Json.h"
#include "basis/objekte/Wert.h"

#include <map>

/// How debug adapters are chosen and started.
namespace Tervan::Studio {

/// What to debug.
struct DebugKonfiguration {
    std::u16string Typ;     ///< names the debugger
    std::u16string Anfrage; ///< "launch" or "attach"
    Json Argumente;         ///< an object, for the adapter alone
    TERVAN_VERBUND(DebugKonfiguration, Typ, Anfrage, Argumente)
};

/// How to reach the adapter: over its standard streams, or over a port of this machine.
struct DebugAdapterStart {
    std::optional<std::u16string> Programm;
    std::optional<std::vector<std::optional<std::u16string>>> Argumente; ///< each must be there
    std::optional<std::u16string> Arbeitsordner;
    std::optional<std::map<std::u16string, std::u16string>> Umgebung;
    std::optional<int32_t> Port;
    std::optional<DebugKonfiguration> Konfiguration; ///< takes the place of that of the start profile
    std::optional<std::u16string> OhneHalt; ///< why breakpoints may do nothing, if the adapter doesn't say it
    TERVAN_VERBUND(DebugAdapterStart, Programm, Argumente, Arbeitsordner, Umgebung, Port, Konfiguration,
                   OhneHalt)
};

struct DebugAdapterParameter {
    std::u16string Erweiterung;
    std::u16string Typ;
    DebugKonfiguration Konfiguration;
    TERVAN_VERBUND(DebugAdapterParameter, Erweiterung, Typ, Konfiguration)
};

struct DebugAdapterErgebnis {
    std::optional<DebugAdapterStart> Start;
    std::optional<std::u16string> Fehler;
    TERVAN_VERBUND(DebugAdapterErgebnis, Start, Fehler)

    /// When the user wants it no more, which is no error.
    static constexpr std::u16string_view Abgebrochen = u"Der Start wurde abgebrochen.";
};

namespace DebugGrenzen {

/// Whether the text can name a debugger: "coreclr", "node-2.x".
bool IstTyp(std::u16string_view text);

/// What is wrong, as a part of a sentence; empty if nothing is.
std::u16string Pruefe(const DebugKonfiguration& konfiguration);
std::u16string Pruefe(const DebugAdapterStart& start);

} // namespace DebugGrenzen

} // namespace Tervan::Studio
