/*
 * Reads the JSON of a language server into typed records, whatever its shape. The small readers at
 * the top give an empty optional when a needed part is missing, and the public functions build on
 * them, dropping single entries or filling in defaults. A workspace edit goes another way:
 * Sammlung gathers its edits by document and remembers the first limit that was passed, and then
 * the whole edit is emptied and carries that reason instead.
 */
#include "global/lsp/LspLeser.h"

#include "global/lsp/LspHelfer.h"

namespace Tervan::Global::Lsp::LspLeser {

namespace {

// In UTF-16 units. A longer address is refused or emptied, not cut, since a cut one could name
// another document.
constexpr size_t Urilaenge = 2048;

/// A value or an object with options offers something, false doesn't.
bool Bietet(const Json& wert) { return Wahr(wert) || wert.IstObjekt(); }

/// Short texts of a list; where they are counted, an empty one takes the place of what is none.
std::vector<std::u16string> Texte(const Json& wert, size_t hoechstens, bool mitLuecken) {
    std::vector<std::u16string> texte;
    for (auto& eintrag : wert.AlsListe()) {
        // The limit counts what was kept, so without gaps a skipped entry uses up none of it.
        if (texte.size() == hoechstens)
            break;
        auto text = eintrag.AlsText().value_or(u"");
        if (text.size() > 64)
            text = {};
        // With gaps the places stay right: ["a",3,"b"] gives "a", "", "b", and "b" keeps index 2.
        if (!text.empty() || mitLuecken)
            texte.emplace_back(text);
    }
    return texte;
}

std::optional<Position> Stelle(const Json& wert) {
    // Both numbers are needed: a missing one isn't taken as 0, which would point to a real but
    // wrong place.
    auto zeile = Zahl(wert[u"line"]), zeichen = Zahl(wert[u"character"]);
    return zeile && zeichen ? std::optional<Position>({*zeile, *zeichen}) : std::nullopt;
}

std::optional<Range> Bereich(const Json& wert) {
    auto start = Stelle(wert[u"start"]), ende = Stelle(wert[u"end"]);
    return start && ende ? std::optional<Range>({*start, *ende}) : std::nullopt;
}

std::optional<TextEdit> TextAenderung(const Json& wert) {
    // An empty text is a deletion and counts; only a missing one, or one of another kind, makes
    // the edit unreadable.
    auto text = wert[u"newText"].AlsText();
    auto bereich = Bereich(wert[u"range"]);
    return text && bereich ? std::optional<TextEdit>({*bereich, std::u16string(*text)}) : std::nullopt;
}

/// Where a document is synchronised, and how.
void LiesAbgleich(const Json& sync, ServerFaehigkeiten& f) {
    auto abgleich = [](const Json& wert) { return std::clamp(Zahl(wert).value_or(0), 0, 2); };
    // The short form is a bare number, which also decides about opening but says nothing of
    // saving. 7 is clamped to 2. 1.5 is no whole number, so it falls through to the object form,
    // has no fields there and ends as 0.
    if (Zahl(sync)) {
        f.Abgleich = abgleich(sync);
        f.Oeffnen = f.Abgleich > 0;
        return;
    }
    f.Abgleich = abgleich(sync[u"change"]);
    f.Oeffnen = Wahr(sync[u"openClose"]);
    f.Speichern = Bietet(sync[u"save"]);
    f.SpeichernMitText = Wahr(sync[u"save"][u"includeText"]);
}

std::optional<SemanticTokensLegend> Farblegende(const Json& anbieter) {
    const Json& legende = anbieter[u"legend"];
    if (!Bietet(anbieter[u"full"]) || !legende.IstObjekt())
        return std::nullopt;
    // Tokens refer to these lists by index and by bit, so gaps must be kept.
    return SemanticTokensLegend{Texte(legende[u"tokenTypes"], 512, true),
                                Texte(legende[u"tokenModifiers"], 64, true)};
}

CompletionItem Vorschlag(const Json& wert, std::u16string_view label) {
    const Json& edit = wert[u"textEdit"];
    auto neu = edit[u"newText"].AlsText();
    auto bereich = Bereich(edit[u"range"]);
    // An edit may carry an "insert" and a "replace" range instead of one "range"; then the insert
    // range is taken.
    if (!bereich)
        bereich = Bereich(edit[u"insert"]);
    CompletionItem eintrag{.Label = std::u16string(label),
                           .Kind = Zahl(wert[u"kind"]).value_or(0),
                           .Detail = Text(wert[u"detail"]),
                           .SortText = Text(wert[u"sortText"]),
                           .FilterText = Text(wert[u"filterText"]),
                           .InsertTextFormat = Zahl(wert[u"insertTextFormat"]).value_or(1),
                           .InsertText = Text(wert[u"insertText"]),
                           .AdditionalTextEdits = TextEdits(wert[u"additionalTextEdits"])};
    if (neu && bereich)
        eintrag.TextEdit = {*bereich, std::u16string(*neu)};
    return eintrag;
}

/// A location, or a link to one.
std::optional<Location> Ort(const Json& wert) {
    // Called once for each shape, so a URI of one is never joined with a range of the other.
    auto baue = [](const Json& uri, std::optional<Range> bereich) -> std::optional<Location> {
        auto text = uri.AlsText();
        if (!text || text->size() > Urilaenge || !bereich)
            return std::nullopt;
        return Location{std::u16string(*text), *bereich};
    };
    if (auto ort = baue(wert[u"uri"], Bereich(wert[u"range"])))
        return ort;
    // The selection range of a link is the narrower one, usually the name itself, so it goes
    // first; if it can't be read, the whole target range serves.
    auto auswahl = Bereich(wert[u"targetSelectionRange"]);
    return baue(wert[u"targetUri"], auswahl ? auswahl : Bereich(wert[u"targetRange"]));
}

Diagnostic Befund(const Json& wert, Range bereich) {
    auto kurz = [](std::u16string_view text, size_t laenge) { return std::u16string(Kuerze(text, laenge)); };
    auto schwere = Zahl(wert[u"severity"]).value_or(1);
    const Json& code = wert[u"code"];
    // A number is written back as JSON, so 1e3 stays "1e3". A code that is neither number nor text
    // ends up empty, but present.
    std::u16string nummer = code.IstZahl() ? VonUtf8(code.Schreibe()) : Text(code).value_or(u"");
    return {.Range = bereich,
            .Severity = schwere >= 1 && schwere <= 4 ? schwere : 1,
            .Code = kurz(nummer, 100),
            .Source = kurz(wert[u"source"].AlsText().value_or(u""), 100),
            .Message = kurz(wert[u"message"].AlsText().value_or(u""), 4000)};
}

/// Puts the edits of a server together, document by document.
class Sammlung {
public:
    // Entries without a URI or a list of edits are skipped. Passing a limit only records the
    // reason; it is Ergebnis that then throws everything away.
    void Nimm(std::optional<std::u16string_view> uri, const Json& edits, const Json& version = {}) {
        if (!uri || !edits.IstListe())
            return;
        if (uri->size() > Urilaenge) // half an edit is worse than none
            return Melde(u"Die Bearbeitung betrifft eine Datei, deren Adresse zu lang ist.");
        auto* dokument = Dokument(*uri);
        if (!dokument)
            return;
        // A later entry for the same document replaces the version only if it brings one.
        if (const auto zahl = Zahl(version))
            dokument->Version = zahl;
        for (auto& edit : edits.AlsListe()) {
            auto aenderung = TextAenderung(edit);
            if (!aenderung)
                continue;
            // Counts over all documents together, and only readable edits: the 50,000th is still
            // taken, the next one refuses the whole.
            if (++anzahl_ > 50'000)
                return Melde(Verbinde(u"Die Bearbeitung hat mehr als ", 50'000, u" Änderungen."));
            dokument->Edits.push_back(std::move(*aenderung));
        }
    }
    // To be called once, at the end, as it moves the documents and the reason out. After an error
    // no document is left, so the caller can't apply half an edit.
    LspBearbeitung Ergebnis(bool dateiOperationen) {
        if (fehler_)
            dokumente_.clear();
        return {std::move(dokumente_), dateiOperationen, std::move(fehler_)};
    }

private:
    // A URI that comes again gets its old entry, which keeps the order of first appearance. The
    // pointer holds only until the next document is appended, as the vector may then move its
    // elements.
    Dokumentaenderung* Dokument(std::u16string_view uri) {
        for (auto& dokument : dokumente_)
            if (dokument.Uri == uri)
                return &dokument;
        // Only a new URI can pass this limit; the 500 known ones still take edits.
        if (dokumente_.size() == 500) {
            Melde(Verbinde(u"Die Bearbeitung betrifft mehr als ", 500, u" Dateien."));
            return nullptr;
        }
        return &dokumente_.emplace_back(Dokumentaenderung{.Uri = std::u16string(uri)});
    }
    /// The first reason stays.
    void Melde(std::u16string fehler) {
        if (!fehler_)
            fehler_ = std::move(fehler);
    }

    std::vector<Dokumentaenderung> dokumente_;
    size_t anzahl_ = 0;
    std::optional<std::u16string> fehler_;
};

} // namespace

ServerFaehigkeiten Faehigkeiten(const Json& capabilities) {
    ServerFaehigkeiten f;
    LiesAbgleich(capabilities[u"textDocumentSync"], f);
    const Json& vorschlaege = capabilities[u"completionProvider"];
    f.Vorschlaege = Bietet(vorschlaege);
    f.VorschlagAusloeser = Texte(vorschlaege[u"triggerCharacters"], 32, false);
    const Json& signaturen = capabilities[u"signatureHelpProvider"];
    f.Signaturen = Bietet(signaturen);
    f.SignaturAusloeser = Texte(signaturen[u"triggerCharacters"], 32, false);
    f.Hover = Bietet(capabilities[u"hoverProvider"]);
    f.Definition = Bietet(capabilities[u"definitionProvider"]);
    f.Umbenennen = Bietet(capabilities[u"renameProvider"]);
    // Only the object form can say this; a plain true leaves it false.
    f.UmbenennenVorher = Wahr(capabilities[u"renameProvider"][u"prepareProvider"]);
    f.Formatieren = Bietet(capabilities[u"documentFormattingProvider"]);
    f.Farblegende = Farblegende(capabilities[u"semanticTokensProvider"]);
    f.DiagnosenAbruf = Bietet(capabilities[u"diagnosticProvider"]);
    return f;
}

Vorschlagsliste Vorschlaege(const Json& ergebnis, size_t hoechstens) {
    Vorschlagsliste liste{.Unvollstaendig = Wahr(ergebnis[u"isIncomplete"])};
    const Json& eintraege = ergebnis.IstObjekt() ? ergebnis[u"items"] : ergebnis;
    for (auto& eintrag : eintraege.AlsListe()) {
        auto label = eintrag[u"label"].AlsText();
        // Past the limit the loop goes on just to count: 60 items with a limit of 50 give 50
        // elements and 10 dropped.
        if (label && liste.Elemente.size() < hoechstens)
            liste.Elemente.push_back(Vorschlag(eintrag, *label));
        else
            liste.Verworfen++;
    }
    return liste;
}

std::vector<Location> Orte(const Json& ergebnis) {
    std::vector<Location> orte;
    // A single object is looked at as a list of one, without a copy; null is no list and gives
    // nothing.
    for (auto& wert : ergebnis.IstObjekt() ? std::span(&ergebnis, 1) : ergebnis.AlsListe()) {
        if (orte.size() == 1000)
            break;
        if (auto ort = Ort(wert))
            orte.push_back(std::move(*ort));
    }
    return orte;
}

Diagnosenliste Diagnosen(const Json& parameter, size_t hoechstens) {
    auto uri = parameter[u"uri"].AlsText().value_or(u"");
    Diagnosenliste liste{.Uri = std::u16string(uri.size() > Urilaenge ? u"" : uri),
                         .Version = Zahl(parameter[u"version"])};
    for (auto& wert : parameter[u"diagnostics"].AlsListe()) {
        auto bereich = Bereich(wert[u"range"]);
        if (bereich && liste.Diagnostics.size() < hoechstens)
            liste.Diagnostics.push_back(Befund(wert, *bereich));
        else
            liste.Verworfen++;
    }
    return liste;
}

std::optional<Diagnosenliste> DiagnosenAbruf(const Json& bericht, std::u16string_view uri,
                                             size_t hoechstens) {
    if (bericht[u"kind"].AlsText() != u"full" || !bericht[u"items"].IstListe())
        return std::nullopt;
    // Takes the shape of a published notification, so that both ways share one reader. The URI
    // comes from the caller, and no version is set. A full report with an empty list still gives a
    // result, which is not the same as nothing.
    return Diagnosen(Json::Objekt{{u"uri", uri}, {u"diagnostics", bericht[u"items"]}}, hoechstens);
}

LspBearbeitung Bearbeitung(const Json& edit) {
    Sammlung sammlung;
    // An entry with a "kind" is an operation on a file. It is only noted, and the text edits
    // around it are still gathered, so the caller has to look at the flag before applying them.
    bool dateiOperationen = false;
    if (edit[u"documentChanges"].IstListe()) {
        // Even an empty list hides what stands in "changes".
        for (auto& dokument : edit[u"documentChanges"].AlsListe())
            if (Vorhanden(dokument[u"kind"]))
                dateiOperationen = true;
            else
                sammlung.Nimm(dokument[u"textDocument"][u"uri"].AlsText(), dokument[u"edits"],
                              dokument[u"textDocument"][u"version"]);
    } else {
        for (auto& [uri, edits] : edit[u"changes"].AlsObjekt())
            sammlung.Nimm(uri, edits);
    }
    return sammlung.Ergebnis(dateiOperationen);
}

std::vector<TextEdit> TextEdits(const Json& ergebnis) {
    std::vector<TextEdit> edits;
    for (auto& wert : ergebnis.AlsListe()) {
        // Cuts the list without an error, whereas Sammlung refuses everything at the same number.
        if (edits.size() == 50'000)
            break;
        if (auto edit = TextAenderung(wert))
            edits.push_back(std::move(*edit));
    }
    return edits;
}

std::vector<int32_t> Farben(const Json& ergebnis, size_t hoechstens) {
    auto daten = ergebnis[u"data"].AlsListe();
    // Whole tokens only: 12 numbers and a limit of 9 give min(9, 2) * 5 = 10. Taking the minimum
    // before multiplying keeps the product within the data and from overflowing.
    daten = daten.first(std::min(hoechstens, daten.size() / 5) * 5);
    std::vector<int32_t> zahlen;
    zahlen.reserve(daten.size());
    for (auto& wert : daten) {
        // What is no whole number becomes -1 and so fails the same test as a negative one. Numbers
        // cut off above aren't looked at.
        int32_t zahl = Zahl(wert).value_or(-1);
        if (zahl < 0)
            return {}; // each place counts from the one before: nothing behind a gap would be right
        zahlen.push_back(zahl);
    }
    return zahlen;
}

} // namespace Tervan::Global::Lsp::LspLeser
