/*
 * Fuzzes the readers of server answers: bytes that parse as JSON must survive being written and
 * read again, and then go through one reader after another, whose results are mostly dropped
 * because only a crash or a trap counts.
 */
#include "basis/dateien/Dateiuri.h"
#include "global/lsp/LspLeser.h"

using namespace Tervan;
using namespace Tervan::Global::Lsp;

/// Whatever a server answers: it is read or refused, and what was read can be written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    Json json;
    try {
        json = Json::Lies({daten, laenge});
    } catch (const JsonException&) {
        return 0;
    }
    if (Json::Lies(json.Schreibe()) != json || Json::Lies(json.SchreibeEingerueckt()) != json)
        __builtin_trap();
    LspLeser::Faehigkeiten(json);
    LspLeser::Vorschlaege(json, 50);
    LspLeser::Orte(json);
    LspLeser::Diagnosen(json, 50);
    LspLeser::DiagnosenAbruf(json, u"file:///a", 50);
    LspLeser::TextEdits(json);
    LspLeser::Farben(json, 50);
    LspLeser::HoverText(json);
    LspLeser::Signaturen(json);
    // Paths are compared, not URIs, as one path can be spelled as several URIs.
    for (auto& [uri, edits] : LspLeser::Bearbeitung(json).Aenderungen)
        if (auto pfad = Dateiuri::Pfad(uri); pfad && Dateiuri::Pfad(Dateiuri::Von(*pfad)) != pfad)
            __builtin_trap();
    return 0;
}
