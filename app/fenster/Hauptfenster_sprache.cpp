/*
 * Carries out the language commands for the editor in front: going to a definition, renaming,
 * formatting and restarting the server. HoleSprachziel first sends the current text and then fixes
 * document, client and caret position, with which the request goes out. The user can go on typing
 * while the answer is under way, so renaming and formatting note the state of the text before the
 * request and use it when applying the edits. bearbeitungen_ serves both renaming and the edits
 * that servers send by themselves.
 */
#include "app/fenster/Dialoge.h"
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

namespace Tervan::Studio::App {

using Global::Lsp::Location;
using Global::Lsp::Position;

void Hauptfenster::MeldeSprachbefehleAn() {
    // The open documents are asked for when needed, not listed once. The pointers own nothing and
    // hold only as long as the documents stay open.
    bearbeitungen_ = Neu<Bearbeitungen>([this] {
        std::vector<IOffenesDokument*> offene;
        for (const auto& editor : Editoren())
            offene.push_back(editor.get());
        return offene;
    });
    // Captures the shared object and not the window, so the callback itself doesn't depend on the
    // window.
    sprachen_->BearbeitungenAnwenden = [b = bearbeitungen_](Global::Lsp::LspBearbeitung bearbeitung) {
        return WendeAn(b, std::move(bearbeitung));
    };
    KernAsync(u"editor.gzDefinition", &GzDefinitionAsync);
    KernAsync(u"editor.umbenennen", &UmbenennenAsync);
    KernAsync(u"editor.formatieren", &FormatierenAsync);
    KernAsync(u"sprache.neuStarten", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        if (const auto editor = ich->AktiverEditor(); editor && editor->Anbindung)
            co_await ich->sprachen_->NeuStartenAsync(editor->Anbindung->Sprache());
    });
}

Aufgabe<bool> Hauptfenster::WendeAn(Ref<Bearbeitungen> bearbeitungen, Global::Lsp::LspBearbeitung edit) {
    // The inner call gives an error text or nothing; the caller here learns only whether it
    // worked.
    const auto fehler = co_await bearbeitungen->AnwendenAsync(std::move(edit));
    co_return !fehler;
}

/// The document in front, if its language server answers.
std::optional<Hauptfenster::Sprachziel> Hauptfenster::HoleSprachziel() const {
    // There is no target if no editor is in front, its language is unknown, or no client is there
    // at the moment. The commands then end without a message.
    const auto editor = AktiverEditor();
    if (!editor || !editor->Anbindung)
        return std::nullopt;
    const auto kunde = editor->Anbindung->Kunde();
    if (!kunde)
        return std::nullopt;
    // Sent before the position is taken, so that the server counts lines and columns in the same
    // text as the editor.
    editor->Anbindung->Sende();
    const auto& dokument = editor->Editor().Document();
    const auto stelle = dokument.Position(editor->Editor().CaretIndex());
    return Sprachziel{editor, kunde, editor->Anbindung->Uri(), {stelle.Zeile, stelle.Spalte}};
}

void Hauptfenster::SetzeSprachkontext() {
    const auto editor = AktiverEditor();
    const auto kunde = editor && editor->Anbindung ? editor->Anbindung->Kunde() : nullptr;
    // Without a client the default capabilities are written, so the keys don't keep what the
    // previous editor's server could do.
    const auto kann = kunde ? kunde->Faehigkeiten() : Global::Lsp::ServerFaehigkeiten();
    kontext_.Setze(u"sprache.definition", kann.Definition);
    kontext_.Setze(u"sprache.umbenennen", kann.Umbenennen);
    kontext_.Setze(u"sprache.formatieren", kann.Formatieren);
}

// Definitions -------------------------------------------------------------------------------------

/// The line at a place, for a list to choose from.
std::u16string Hauptfenster::Zeile(const Location& ort) const {
    constexpr size_t Breite = 80;
    const auto pfad = Dateiuri::Pfad(ort.Uri);
    if (!pfad)
        return {};
    std::u16string text;
    // The text of an open document goes first, since the file on disk may lack its unsaved
    // changes.
    if (const auto offenes = OffenesDokument(*pfad)) {
        text = offenes->Text();
    } else {
        try {
            // Bound by the same size limit as the editor. If reading fails, the entry in the list
            // merely stays without its line, and the choice remains possible.
            const Bytes bytes = LiesDatei(*pfad, EditorDokument::HoechsteGroesse);
            text = VonUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        } catch (const Ausnahme&) {
            return {};
        }
    }
    const auto zeilen = Teile(text, u'\n');
    const int32_t nummer = ort.Range.Start.Line;
    // Lines count from 0, so a text of 10 lines allows 0 to 9. The negative case must be ruled out
    // before the cast, which would turn it into a huge number.
    if (nummer < 0 || size_t(nummer) >= zeilen.size())
        return {};
    const std::u16string_view zeile = Trimme(zeilen[size_t(nummer)]);
    // A line of 80 units stays whole; from 81 on it is shortened and marked with dots.
    return zeile.size() > Breite ? Verbinde(Kuerze(zeile, Breite), u"…") : std::u16string(zeile);
}

Aufgabe<> Hauptfenster::GzDefinitionAsync(Ref<Hauptfenster> ich, Argumente) {
    const auto ziel = ich->HoleSprachziel();
    if (!ziel)
        co_return;
    const auto orte = co_await ziel->Kunde->DefinitionAsync(ziel->Uri, ziel->Stelle, {});
    if (!orte || orte->empty()) {
        ich->SetzeZustand(u"Keine Definition gefunden");
        co_return;
    }
    size_t index = 0;
    // A single place is jumped to without a question.
    if (orte->size() > 1) {
        std::vector<std::u16string> zeilen;
        for (const Location& ort : *orte)
            zeilen.push_back(Verbinde(Pfad::Name(Dateiuri::Pfad(ort.Uri).value_or(ort.Uri)), u":",
                                      ort.Range.Start.Line + 1, u" ", ich->Zeile(ort)));
        const auto wahl = co_await Dialoge::AuswahlAsync(ich, u"Gehe zu Definition", zeilen);
        if (!wahl)
            co_return;
        index = size_t(*wahl);
    }
    ich->Springe((*orte)[index].Uri, (*orte)[index].Range);
}

// Edits ---------------------------------------------------------------------------------------------

/// A file that the server would edit but knows only as it was saved: its places are others by now.
std::optional<std::u16string> Hauptfenster::NurImEditor(const Global::Lsp::LspBearbeitung& edit,
                                                        std::u16string_view sprache) const {
    // Looks for a changed document that the edit touches and whose language isn't the server's
    // own. Documents of that language were bound to the server and may be unsaved. The first hit
    // is named, and UmbenennenAsync then gives up before anything has been changed.
    for (const auto& aenderung : edit.Aenderungen)
        for (const auto& editor : Editoren()) {
            const SprachBeitrag* eigene = erweiterungen_->Sprachen()->NachPfad(editor->Pfad());
            if (editor->Geaendert() && Dateiuri::Pfad(aenderung.Uri) == editor->Pfad() &&
                !(eigene && eigene->Id == sprache))
                return std::u16string(Pfad::Name(editor->Pfad()));
        }
    return std::nullopt;
}

Aufgabe<> Hauptfenster::UmbenennenAsync(Ref<Hauptfenster> ich, Argumente) {
    const auto ziel = ich->HoleSprachziel();
    if (!ziel)
        co_return;
    const auto& puffer = ziel->Dokument->Editor().Document().Puffer();
    auto wortBei = [&](int32_t stelle) {
        const auto wort = puffer.WortBei(stelle);
        // Room that Teil may use for its result; the word is copied into a string before this goes
        // out of scope.
        Zeichenfeld ablage;
        return std::u16string(Trimme(puffer.Teil(wort.Anfang, wort.Ende, ablage)));
    };
    std::u16string alter = wortBei(puffer.Caret());
    // For "foo(" with the caret at 3, the place itself gives no name, so the one before it, 2, is
    // tried and gives "foo". At the start of the text, max keeps the index at 0. The word only
    // fills the input field; the server goes by the position in ziel.
    if (alter.empty() || (alter[0] != u'_' && !IstBuchstabe(alter[0]))) // the caret stands behind the name
        alter = wortBei(std::max(puffer.Caret() - 1, 0));
    const auto neuer = co_await Dialoge::EingabeAsync(ich, u"Umbenennen", alter);
    if (!neuer || neuer->empty())
        co_return;
    // Noted before the request and handed to AnwendenAsync with the edit, as documents may change
    // until the answer is there.
    const auto staende = ich->bearbeitungen_->Merke();
    auto edit = co_await ziel->Kunde->UmbenennenAsync(ziel->Uri, ziel->Stelle, *neuer, {});
    // No answer means that nothing can be renamed at this place, which is a note in the status
    // line and not an error.
    if (!edit) {
        ich->SetzeZustand(u"Hier lässt sich nichts umbenennen");
        co_return;
    }
    if (const auto datei = ich->NurImEditor(*edit, ziel->Kunde->Sprache)) {
        co_await Dialoge::MeldungAsync(
            ich, MeldungsArt::Fehler, u"Umbenennen ging nicht.\n" + *datei + u" ist noch nicht gespeichert.");
        co_return;
    }
    if (const auto fehler = co_await ich->bearbeitungen_->AnwendenAsync(std::move(*edit), staende))
        co_await Dialoge::MeldungAsync(ich, MeldungsArt::Fehler, u"Umbenennen ging nicht.\n" + *fehler);
}

/// What was typed meanwhile counts more.
Aufgabe<> Hauptfenster::FormatierenAsync(Ref<Hauptfenster> ich, Argumente) {
    const auto ziel = ich->HoleSprachziel();
    if (!ziel)
        co_return;
    const auto& editor = ziel->Dokument->Editor();
    // Compared again after the answer. If the document has changed meanwhile, the edits would
    // point to wrong places, so they are dropped without a message.
    const int64_t stand = ziel->Dokument->Stand();
    const auto edits =
        co_await ziel->Kunde->FormatierenAsync(ziel->Uri, editor.TabSize(), editor.InsertSpaces(), {});
    // The server's edits are turned into ranges of the current text and handed over in one call,
    // so none of them has to allow for shifts caused by the others.
    if (edits && ziel->Dokument->Stand() == stand)
        ziel->Dokument->ErsetzeMehrere(Bearbeitungen::Bereiche(ziel->Dokument->Text(), *edits));
}

} // namespace Tervan::Studio::App
