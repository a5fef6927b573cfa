/*
 * Connects one open editor with the server of its language. Changes of the text are noted at once
 * and sent after a short pause, and whatever asks the server sends them first, so that both speak
 * of the same text. Colours and findings come back by events, completion, signatures and hover
 * texts as answers to the editor. What waits is guarded by counters, the text's version and
 * `beendet_`, since the text, the editor or the server can change meanwhile. Aufbau must run
 * before all this, and Dispose ends it.
 */
#include "app/fenster/SprachAnbindung.h"

#include "app/kern/Farbtabelle.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Unicode.h"
#include "global/sprachen/CodeSprachen.h"
#include "global/sprachen/RegelSprache.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

using namespace Global::Sprachen;
using UI::Controls::CodeDiagnose;
using UI::Controls::CodeDokument;
using UI::Controls::CodeEditor;
using UI::Controls::CodeSchwere;

// Only gathers the parts; nothing reaches the services before Aufbau. The editor is held weakly,
// so later steps have to check whether it is still there.
SprachAnbindung::SprachAnbindung(CodeEditor& editor, std::u16string_view pfad, const SprachBeitrag& sprache,
                                 Ref<SprachDienste> dienste, Ref<DiagnosenSammlung> diagnosen,
                                 Baudaten::Umfeld umfeld)
    : editor_(&editor), text_(&editor.Document()),
      lsp_(Neu<LspDokument>(Dateiuri::Von(pfad), sprache.Id, editor.Text(), std::move(umfeld))),
      dienste_(std::move(dienste)), diagnosen_(std::move(diagnosen)) {}

void SprachAnbindung::Aufbau() {
    const auto editor = editor_.Hole();
    editor->SetCompletionProvider(Ref<Objekt>(this));
    editor->SetSignatureProvider(Ref<Objekt>(this));
    editor->SetQuickInfoProvider(Ref<Objekt>(this));
    text_->Geaendert += {this, &SprachAnbindung::TextGeaendert};
    diagnosen_->Geaendert += {this, &SprachAnbindung::DiagnosenGeaendert};
    dienste_->ZustandGeaendert += {this, &SprachAnbindung::ZustandGeaendert};
    dienste_->Oeffne(lsp_);
    // Findings for this file may have been collected before it was opened, and no event would come
    // for them.
    ZeigeDiagnosen();
    HoleFarben();
}

void SprachAnbindung::Dispose() {
    // Set before all else: steps that wait in the queue or for an answer see it and do nothing. A
    // second call returns here.
    if (std::exchange(beendet_, true))
        return;
    text_->Geaendert -= {this, &SprachAnbindung::TextGeaendert};
    diagnosen_->Geaendert -= {this, &SprachAnbindung::DiagnosenGeaendert};
    dienste_->ZustandGeaendert -= {this, &SprachAnbindung::ZustandGeaendert};
    farbabbruch_.BrichAb();
    // Changes still in their pause go out before the document is closed.
    Sende();
    dienste_->Schliesse(lsp_);
}

// A built-in highlighting wins over the rules of the contribution. Null means that there is
// neither.
Ref<ICodeSprache> SprachAnbindung::Hervorhebung(const SprachBeitrag& sprache) {
    if (auto eingebaute = CodeSprachen::NachName(sprache.Hervorhebung))
        return eingebaute;
    if (!sprache.Regeln)
        return nullptr;
    const RegelBeitrag& r = *sprache.Regeln;
    CodeRegeln regeln{.Name = sprache.Name,
                      .Schluesselwoerter = r.Schluesselwoerter,
                      .Typen = r.Typen,
                      .GrossKleinEgal = r.GrossKleinEgal,
                      .Fluchtzeichen = r.Fluchtzeichen,
                      .Namen = {r.NeuerName, r.VielleichtNeuerName}};
    if (!r.Zeilenkommentar.empty())
        regeln.Zeilenkommentar = r.Zeilenkommentar;
    // A block comment needs both ends; with just one of them there is none.
    if (!r.BlockAnfang.empty() && !r.BlockEnde.empty())
        regeln.Blockkommentar = {r.BlockAnfang, r.BlockEnde};
    for (const ZeichenkettenBeitrag& z : r.Zeichenketten)
        regeln.Zeichenketten.push_back({z.Begrenzer, z.MehrereZeilen, z.Roh});
    std::u16string meldung;
    return RegelSprache::Baue(std::move(regeln), meldung);
}

/// The services call from any thread.
void SprachAnbindung::Auf(void (SprachAnbindung::*schritt)()) {
    try {
        // The queue holds this object weakly and doesn't keep it alive. Whether it has ended is
        // asked when the step runs, as Dispose may come in between.
        dispatcher_->Post(UI::DispatcherPrioritaet::Normal, [ich = Schwach<SprachAnbindung>(this), schritt] {
            if (const auto anbindung = ich.Hole(); anbindung && !anbindung->beendet_)
                (anbindung.get()->*schritt)();
        });
    } catch (const InvalidOperationException&) {
        // The studio is closing.
    }
}

// To the server ---------------------------------------------------------------------------------

void SprachAnbindung::TextGeaendert(const UI::Controls::CodeAenderung& a) {
    // The text is already the new one. When 3 characters at 10 give way to 5, the old length is 3
    // and the new text is read from 10 to 15.
    lsp_->Aendere(a.Von, a.AltLaenge, text_->Text(a.Von, a.Von + a.NeuLaenge));
    // Findings move with their lines at once instead of waiting for the server's next report.
    // Changes within a line need no shift.
    for (const auto& s : text_->Stellen())
        if (s.ZeilenDelta)
            diagnosen_->Verschiebe(Uri(), Sprache(), Stelle(size_t(s.Von + s.Versatz)), s.ZeilenDelta);
    // Each change makes the waiting rounds before it out of date. Three letters typed within one
    // pause start three rounds, but only the last one sends.
    Nebenbei(SendeNach(++sendungen_));
    HoleFarben();
}

Aufgabe<> SprachAnbindung::SendeNach(int32_t generation) {
    // Holds this object across the wait, which a coroutine doesn't do for `this` by itself.
    const Ref ich(this);
    co_await Verzoegerung(150);
    if (sendungen_ == generation && !beendet_)
        Sende();
}

bool SprachAnbindung::SetzeUmfeld(Baudaten::Umfeld umfeld) {
    // Taken before the change, since the result tells only whether the new surroundings made a
    // difference to BrauchtOrdner being empty.
    const bool vorher = BrauchtOrdner().empty();
    lsp_->SetzeUmfeld(std::move(umfeld));
    // Comes after the new surroundings are set, so that the server's side sees the document with
    // them. After Dispose nobody is told.
    if (const auto kunde = beendet_ ? nullptr : dienste_->Kunde(Sprache()))
        kunde->Geoeffnet(*lsp_);
    return BrauchtOrdner().empty() != vorher;
}

void SprachAnbindung::Gespeichert() {
    // The server must have the saved text before it hears of the saving.
    Sende();
    dienste_->Speichere(lsp_);
    HoleFarben(); // the server may read the same text otherwise now, as after a build
}

// Counts in the text as it is now, so a place kept across an edit may mean another character.
SprachAnbindung::Position SprachAnbindung::Stelle(size_t ort) const {
    const auto stelle = text_->Position(int32_t(ort));
    return {stelle.Zeile, stelle.Spalte};
}

// Colours and findings ------------------------------------------------------------------------------

void SprachAnbindung::ZustandGeaendert(const std::u16string& sprache, const std::u16string& zustand,
                                       const std::optional<std::u16string>&) {
    // A server that has just come up has coloured nothing yet, and earlier requests may have found
    // none to ask. The event can come from another thread, hence Auf.
    if (sprache == Sprache() && (zustand == u"bereit" || zustand == u"neugestartet"))
        Auf(&SprachAnbindung::HoleFarben);
}

void SprachAnbindung::HoleFarben() {
    // Stops a request that is already with the server; the counter stops one that still waits for
    // its pause.
    farbabbruch_.BrichAb();
    Nebenbei(HoleFarbenNach(++farbfragen_));
}

Aufgabe<> SprachAnbindung::HoleFarbenNach(int32_t generation) {
    const Ref ich(this);
    co_await Verzoegerung(300);
    // Asked for after the pause, because the server may have come or gone during it.
    const auto kunde = Kunde();
    if (farbfragen_ != generation || beendet_ || !kunde)
        co_return;
    // The server sends its colours as numbers, which mean nothing without this legend.
    const auto legende = kunde->Faehigkeiten().Farblegende;
    if (!legende)
        co_return;
    Sende();
    // HoleFarben has cancelled the old one, and its token would end this request at once.
    farbabbruch_ = {};
    // Taken after sending, so it belongs to the text that the server colours. If it differs when
    // the answer comes, the ranges no longer fit; the change has then asked for new colours
    // itself.
    const int64_t version = text_->Puffer().Version();
    const auto daten = co_await kunde->FarbenAsync(Uri(), farbabbruch_.Token());
    const auto editor = editor_.Hole();
    if (daten && editor && !beendet_ && text_->Puffer().Version() == version)
        editor->SetSemanticTokens(Farbtabelle::Abschnitte(text_->Text(), *daten, *legende));
}

void SprachAnbindung::DiagnosenGeaendert(const std::u16string& uri) {
    // However many reports arrive before the window gets to them, one step is queued. The flag is
    // touched only for this file's own findings.
    if (Dateiuri::Gleich(uri, Uri()) && !zeigtBald_.exchange(true))
        Auf(&SprachAnbindung::ZeigeDiagnosen);
}

void SprachAnbindung::ZeigeDiagnosen() {
    // Cleared before the findings are read: a report that comes during the reading queues another
    // round and isn't lost.
    zeigtBald_ = false;
    const auto editor = editor_.Hole();
    if (!editor)
        return;
    std::vector<CodeDiagnose> diagnosen;
    for (const SprachDiagnose& d : diagnosen_->Von(Uri())) {
        auto index = [&](const Position& p) { return text_->Index({p.Line, p.Character}); };
        const int32_t anfang = index(d.Bereich.Start), ende = index(d.Bereich.End);
        // Whatever is neither an error nor a warning shows as a hint.
        const CodeSchwere schwere = d.Schwere == DiagnoseSchwere::Fehler    ? CodeSchwere::Fehler
                                    : d.Schwere == DiagnoseSchwere::Warnung ? CodeSchwere::Warnung
                                                                            : CodeSchwere::Hinweis;
        // An end before its start gives an empty range: from 12 to 10 has length 0. A code goes in
        // front of the message, as in "E1: text".
        diagnosen.push_back({anfang, std::max(ende, anfang) - anfang, schwere,
                             d.Code ? Verbinde(*d.Code, u": ", d.Meldung) : d.Meldung});
    }
    // Findings that start at the same place keep their order. Only with the editor's own order can
    // the comparison below find that nothing has changed.
    std::ranges::stable_sort(diagnosen, {}, &CodeDiagnose::Anfang); // as the editor keeps them
    if (diagnosen != editor->Diagnostics())
        editor->SetDiagnostics(diagnosen);
}

// Completion -------------------------------------------------------------------------------------------

bool SprachAnbindung::IstAusloeser(char16_t zeichen) const {
    // Without a server no character triggers anything.
    const auto kunde = Kunde();
    return kunde &&
           std::ranges::count(kunde->Faehigkeiten().VorschlagAusloeser, std::u16string_view(&zeichen, 1)) > 0;
}

namespace {

// The numbers are the CompletionItemKind of the Language Server Protocol. Kinds that the editor
// has no counterpart for, such as files and colours, show as text.
CodeVorschlagArt Art(int32_t lspArt) {
    switch (lspArt) {
    case 2: // method, function, constructor
    case 3:
    case 4:
        return CodeVorschlagArt::Funktion;
    case 5: // field, variable, property, enum member, constant
    case 6:
    case 10:
    case 20:
    case 21:
        return CodeVorschlagArt::Variable;
    case 7: // class, interface, module, enum, struct, type parameter
    case 8:
    case 9:
    case 13:
    case 22:
    case 25:
        return CodeVorschlagArt::Typ;
    case 14:
        return CodeVorschlagArt::Schluesselwort;
    case 15:
        return CodeVorschlagArt::Ausschnitt;
    default:
        return CodeVorschlagArt::Text;
    }
}

/// Where the user completes something.
struct Wortstelle {
    int32_t Zeile;
    std::u16string Text; // of the line, up to the caret
    // An index into `Text`. It equals the length when no word stands before the caret.
    size_t Wort;         // where the word begins that the editor replaces

    /// What takes the place of the word, when the server has a text for what stands from `von` on. The two
    /// can begin at different places: "#inc" is one word here, and two for a server of C++.
    std::optional<std::u16string> Angepasst(std::u16string_view neu, size_t von) const {
        // The server leaves more standing than the editor does, so that part is put in front. For
        // "#inc" the word begins at 0 and the server at 1: "include" becomes "#include".
        if (von >= Wort)
            return Verbinde(std::u16string_view(Text).substr(Wort, von - Wort), neu);
        // The server begins earlier, so what stands before the word must not come twice. In
        // "std::ve" the word begins at 5 and the server at 0: "std::vector" becomes "vector". A
        // text that doesn't begin with "std::" has no such form.
        const auto davor = std::u16string_view(Text).substr(von, Wort - von);
        return neu.starts_with(davor) ? std::optional(std::u16string(neu.substr(davor.size())))
                                      : std::nullopt;
    }
};

CodeVorschlag AlsVorschlag(const Global::Lsp::CompletionItem& item, const Wortstelle& stelle) {
    auto klar = [&](const std::u16string& text) {
        // Format 2 is a snippet in the protocol; its placeholders must not end up in the text.
        return item.InsertTextFormat == 2 ? Global::Lsp::LspLeser::OhneSchnipsel(text) : text;
    };
    CodeVorschlag v{.Text = item.Label,
                    .Art = Art(item.Kind),
                    .Beschreibung = item.Detail,
                    .Sortierung = item.SortText,
                    .Filter = item.FilterText};
    // Usable only within the caret's line and when it begins no later than the caret. Otherwise
    // the insert text or the label has to do.
    if (const auto& edit = item.TextEdit; edit && edit->Range.Start.Line == stelle.Zeile &&
                                          edit->Range.End.Line == stelle.Zeile &&
                                          size_t(edit->Range.Start.Character) <= stelle.Text.size()) {
        auto von = size_t(edit->Range.Start.Character);
        // A start behind a letter or an underscore lies inside a word. In "foob" with a start at
        // 3, the new text takes the place of all four letters; in "#inc" the start at 1 stays, as
        // "#" is no letter.
        if (von > stelle.Wort && (IstBuchstabe(stelle.Text[von - 1]) || stelle.Text[von - 1] == u'_'))
            von = stelle.Wort; // clangd doesn't see the word where it can't read the code
        v.Einfuegen = stelle.Angepasst(klar(edit->NewText), von);
        // The editor compares its whole word with the filter, so "#inc" has to meet "#include" and
        // not "include".
        if (von != stelle.Wort)
            v.Filter = stelle.Angepasst(item.FilterText.value_or(item.Label), von);
        if (!v.Einfuegen) { // it begins otherwise than what stands there
            v.Einfuegen = klar(edit->NewText);
            // So many characters before the word go as well. In "p.si" the word begins at 2 and an
            // edit to "->size" at 1: it doesn't begin with ".", so one character more is replaced.
            v.Davor = int32_t(stelle.Wort - von);
        }
    }
    if (!v.Einfuegen && item.InsertText)
        v.Einfuegen = klar(*item.InsertText);
    // A text that only repeats the label needn't be kept twice.
    if (v.Einfuegen == v.Text)
        v.Einfuegen.reset();
    return v;
}

} // namespace

Aufgabe<Vorschlagsantwort> SprachAnbindung::VorschlaegeAsync(std::u16string_view text, size_t ort,
                                                             bool weiter, CancellationToken abbruch) {
    const Ref ich(this);
    // The caret sent below counts in the current text, so the server must have that first.
    Sende();
    const auto kunde = Kunde();
    if (!kunde)
        co_return Vorschlagsantwort();
    ort = std::min(ort, text.size());
    // In the protocol 1 is a request by the user or by typing, 3 one that continues an incomplete
    // list, and 2, set below, one after a trigger character.
    Global::Lsp::CompletionContext anlass{weiter ? 3 : 1, {}};
    if (!weiter && ort > 0 && IstAusloeser(text[ort - 1]))
        anlass = {2, std::u16string(1, text[ort - 1])};
    size_t wort = ort;
    while (wort > 0 && IstStandardWortzeichen(text[wort - 1]))
        wort--;
    const Position caret = Stelle(ort);
    const size_t zeile = size_t(text_->Anfang(caret.Line));
    // Copied before the wait, since `text` is only a view and isn't read after it. With the line
    // at 100, the word at 104 and the caret at 107, it holds 7 characters and the word begins at
    // 4.
    const Wortstelle stelle{caret.Line, std::u16string(text.substr(zeile, ort - zeile)), wort - zeile};
    const auto liste = co_await kunde->VorschlaegeAsync(Uri(), caret, anlass, abbruch);
    Vorschlagsantwort antwort;
    if (!liste)
        co_return antwort;
    // Once there were too many, clangd also leaves names out that one or two letters fit, and doesn't say so.
    constexpr size_t genug = 3;
    // When the list is continued, two letters still make it incomplete; from three on the server's
    // own word counts.
    antwort.Unvollstaendig = liste->Unvollstaendig || (weiter && ort - wort < genug);
    for (const auto& item : liste->Elemente) {
        antwort.Liste.push_back(AlsVorschlag(item, stelle));
        // Worked out now, while the server's places can still be turned into indices. The user may
        // type on before choosing.
        antwort.Liste.back().Zusaetze = Zusaetze(item, caret.Line);
    }
    co_return antwort;
}

/// All or none, and only what no typing in this line moves.
std::vector<CodeErsetzung> SprachAnbindung::Zusaetze(const Global::Lsp::CompletionItem& item,
                                                     int32_t zeile) const {
    std::vector<CodeErsetzung> zusaetze;
    for (const auto& [bereich, neu] : item.AdditionalTextEdits) {
        if (bereich.End.Line > zeile || (bereich.End.Line == zeile && bereich.End.Character > 0))
            return {};
        zusaetze.push_back({text_->Index({bereich.Start.Line, bereich.Start.Character}),
                            text_->Index({bereich.End.Line, bereich.End.Character}),
                            text_->Angeglichen(neu)});
    }
    return zusaetze;
}

// Asks only by the place: the text that the editor passes along isn't used, since the server has
// its own after Sende. No server and no answer look the same to the editor.
Aufgabe<SprachAnbindung::Signaturhilfe> SprachAnbindung::SignaturenAsync(std::u16string_view, size_t ort,
                                                                         std::u16string_view,
                                                                         CancellationToken abbruch) {
    const Ref ich(this);
    Sende();
    const auto kunde = Kunde();
    if (!kunde)
        co_return std::nullopt;
    const auto antwort = co_await kunde->SignaturenAsync(Uri(), Stelle(ort), abbruch);
    if (!antwort)
        co_return std::nullopt;
    CodeSignaturHilfe hilfe{.Aktiv = antwort->Aktiv, .Parameter = antwort->Parameter};
    for (const auto& s : antwort->Signaturen)
        hilfe.Signaturen.push_back({s.Name, s.Parameter, s.Beschreibung});
    co_return hilfe;
}

Aufgabe<std::u16string> SprachAnbindung::KurzinfoAsync(CodeDokument&, int32_t ort,
                                                       CancellationToken abbruch) {
    const Ref ich(this);
    Sende();
    const auto kunde = Kunde();
    if (!kunde)
        co_return std::u16string();
    const auto text = co_await kunde->HoverAsync(Uri(), Stelle(size_t(ort)), abbruch);
    // The editor gets an empty text both without a server and when that has nothing to say.
    co_return text.value_or(u"");
}

} // namespace Tervan::Studio::App
