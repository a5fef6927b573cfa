#pragma once

#include "global/lsp/Lsp.h"

/// What the studio takes from language servers. They are programs of any origin, so nothing here fails: what
/// is missing or of another kind counts as absent, and every count and length has a limit.
namespace Tervan::Global::Lsp {

struct ServerFaehigkeiten {
    int32_t Abgleich = 0; ///< 0 nothing, 1 whole documents, 2 changes
    bool Oeffnen = false;
    bool Speichern = false, SpeichernMitText = false;
    bool Vorschlaege = false;
    std::vector<std::u16string> VorschlagAusloeser;
    bool Signaturen = false;
    std::vector<std::u16string> SignaturAusloeser;
    bool Hover = false, Definition = false, Umbenennen = false, Formatieren = false;
    bool UmbenennenVorher = false; // it says beforehand whether there is something to rename
    std::optional<SemanticTokensLegend> Farblegende; ///< there when the server colours whole documents
    bool DiagnosenAbruf = false;
    TERVAN_VERBUND(ServerFaehigkeiten, Abgleich, Oeffnen, Speichern, SpeichernMitText, Vorschlaege,
                   VorschlagAusloeser, Signaturen, SignaturAusloeser, Hover, Definition, Umbenennen,
                   UmbenennenVorher, Formatieren, Farblegende, DiagnosenAbruf)
};

struct Vorschlagsliste {
    std::vector<CompletionItem> Elemente;
    bool Unvollstaendig = false; ///< more will come as typing goes on
    int32_t Verworfen = 0;       ///< without a label, or too many
    TERVAN_VERBUND(Vorschlagsliste, Elemente, Unvollstaendig, Verworfen)
};

struct Diagnosenliste {
    std::u16string Uri;
    std::optional<int32_t> Version;
    std::vector<Diagnostic> Diagnostics;
    int32_t Verworfen = 0; ///< without a range, or too many
    TERVAN_VERBUND(Diagnosenliste, Uri, Version, Diagnostics, Verworfen)
};

struct Dokumentaenderung {
    std::u16string Uri;
    std::vector<TextEdit> Edits;
    std::optional<int32_t> Version = {}; ///< of the text that is meant; without one, any
    TERVAN_VERBUND(Dokumentaenderung, Uri, Edits, Version)
};

struct LspBearbeitung {
    std::vector<Dokumentaenderung> Aenderungen; ///< one for each URI, in the order of the server
    bool HatDateiOperationen = false;           ///< left out here
    std::optional<std::u16string> Fehler;       ///< why it was refused as a whole
    TERVAN_VERBUND(LspBearbeitung, Aenderungen, HatDateiOperationen, Fehler)
};

struct LspSignatur {
    std::u16string Name;
    std::vector<std::u16string> Parameter;
    std::optional<std::u16string> Beschreibung;
    TERVAN_VERBUND(LspSignatur, Name, Parameter, Beschreibung)
};

struct LspSignaturHilfe {
    std::vector<LspSignatur> Signaturen; ///< at least one
    int32_t Aktiv = 0;                   ///< always one of them
    int32_t Parameter = -1;              ///< as the server says; may be beyond them
    TERVAN_VERBUND(LspSignaturHilfe, Signaturen, Aktiv, Parameter)
};

namespace LspLeser {

/// Of the answer to "initialize"; undefined stands for a server that can nothing.
ServerFaehigkeiten Faehigkeiten(const Json& capabilities);
Vorschlagsliste Vorschlaege(const Json& ergebnis, size_t hoechstens);
std::vector<Location> Orte(const Json& ergebnis);
Diagnosenliste Diagnosen(const Json& parameter, size_t hoechstens);
/// Nothing if the server has nothing new to say.
std::optional<Diagnosenliste> DiagnosenAbruf(const Json& bericht, std::u16string_view uri, size_t hoechstens);
LspBearbeitung Bearbeitung(const Json& edit);
std::vector<TextEdit> TextEdits(const Json& ergebnis);
/// Five numbers for each token.
std::vector<int32_t> Farben(const Json& ergebnis, size_t hoechstens);

/// A snippet as plain text: of "${1:name}" only the name stays, of "${1}" and "$1" nothing.
std::u16string OhneSchnipsel(std::u16string_view text);
/// As plain text.
std::optional<std::u16string> HoverText(const Json& hover);
std::optional<LspSignaturHilfe> Signaturen(const Json& hilfe);

} // namespace LspLeser

} // namespace Tervan::Global::Lsp
