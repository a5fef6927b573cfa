#pragma once

#include "app/protokoll/MeldungsArt.h"
#include "basis/aufgaben/Aufgabe.h"

#include <map>
#include <string>
#include <vector>

namespace Tervan::Studio {

/// The one way from the services to what the user sees. Any thread may call it: each call moves itself to the
/// UI thread.
class IStudioOberflaeche {
public:
    virtual ~IStudioOberflaeche() = default;

    /// Appends to an output channel, which is made when it is new. Callers end their lines themselves.
    virtual void Schreibe(std::u16string_view kanal, std::u16string_view text) = 0;

    /// The text of the chosen button, if one was. Without buttons there is an "OK".
    virtual Aufgabe<std::optional<std::u16string>> ZeigeMeldungAsync(MeldungsArt art, std::u16string text,
                                                                     std::vector<std::u16string> knoepfe) = 0;

    /// The tree view loads this node again, or all without one.
    virtual void BaumGeaendert(std::u16string_view ansicht, std::optional<std::u16string> knoten) = 0;

    /// An entry of the status bar; an empty text removes it.
    virtual void SetzeStatus(std::u16string_view id, std::u16string_view text) = 0;

    virtual Aufgabe<std::optional<std::u16string>> WaehleOrdnerAsync(std::u16string titel) = 0;
    virtual Aufgabe<std::optional<std::u16string>> FrageAsync(std::u16string titel,
                                                              std::u16string vorgabe) = 0;

    /// Runs a program with its arguments in a terminal tab; its process id, if it runs. Variables without a
    /// value are left out.
    virtual Aufgabe<std::optional<int32_t>>
    StarteImTerminalAsync(std::u16string titel, std::vector<std::u16string> befehlszeile,
                          std::u16string ordner,
                          std::map<std::u16string, std::optional<std::u16string>> umgebung) = 0;
};

} // namespace Tervan::Studio
