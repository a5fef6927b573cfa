/*
 * Offers going to a definition, renaming, formatting and restarting a server, and applies edits
 * that servers ask for by themselves. The commands that question a server begin with
 * HoleSprachziel, which sends pending text and fixes document, server and caret position for the
 * rest of the way. They are coroutines, so the user can type, switch or close at each wait;
 * Anliegen, Stand and Staende carry the earlier moment across it. A renaming passes from the
 * server's consent and the new name through several checks of the edit to Bearbeitungen, and the
 * files written on disk are then reported to the servers. Between commands only the stopped
 * languages, the last wanted name and the renamings done are remembered.
 */
#include "app/fenster/Anliegen.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/Dialoge.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Ordnervertrauen.h"
#include "app/fenster/Umbenennungen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/KontextWerte.h"
#include "app/protokoll/Baudaten.h"
#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/dateien/TauscheDatei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Ausdruck.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/sprachen/CodeSuche.h"

#include <set>

namespace Tervan::Studio::App {

using Global::Lsp::Location;

/// What language servers can do for the document in front: definitions, renaming, formatting.
class Sprachbefehle final : public Objekt {
    TERVAN_KLASSE(Sprachbefehle, Objekt, u"Tervan.Studio.App")

public:
    explicit Sprachbefehle(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override;

private:
    // A picture of one moment. The references keep document and server alive across waits, but the
    // position doesn't follow the caret.
    struct Sprachziel {
        Ref<EditorDokument> Dokument;
        Ref<LspKunde> Kunde;
        std::u16string Uri;
        Global::Lsp::Position Stelle; // of the caret
    };
    std::optional<Sprachziel> HoleSprachziel() const;
    // Tells apart the two reasons for which HoleSprachziel gives nothing: no server, or one that
    // may not hear of the document yet.
    std::u16string FremderOrdner() const;
    // The command isn't repeated after the answer; the user calls it again.
    Aufgabe<> FrageNachFremdemAsync();
    void SetzeKontext();
    // The result has one line for each place, in the same order, and GzDefinitionAsync relies on
    // that. The places come by value, as the coroutine may outlive the caller's expression.
    Aufgabe<std::vector<std::u16string>> ZeilenAsync(std::vector<Location> orte) const;
    // Gives the name of the first such file, or nothing when the edit can go ahead.
    std::optional<std::u16string> NurImEditor(const Global::Lsp::LspBearbeitung& edit,
                                              std::u16string_view sprache) const;
    std::u16string Dateizahl(const Global::Lsp::LspBearbeitung& edit) const;
    // A reference is enough here: this is no coroutine, and it copies what it needs before it
    // returns.
    Aufgabe<std::vector<std::u16string>> FindeFremdeAsync(const Global::Lsp::LspBearbeitung& edit) const;
    Aufgabe<bool> DarfUmbenennenAsync(std::u16string sprache);
    Aufgabe<bool> DarfAuslassenAsync(Global::Lsp::LspBearbeitung edit, Sprachziel ziel, std::u16string name,
                                     Anliegen befehl);
    // Gives the edit back whole or cut down to the files the user sees, or nothing when he calls
    // it off.
    Aufgabe<std::optional<Global::Lsp::LspBearbeitung>>
    FrageNachProgrammenAsync(Global::Lsp::LspBearbeitung edit, Anliegen befehl);
    // The outer optional is empty only when the user gave up. What the server answered, even
    // nothing, stands inside it, and a failed request throws.
    template <typename T>
    Aufgabe<std::optional<T>> ErwarteAsync(Aufgabe<T> antwort, CancellationTokenSource abbruch,
                                           std::u16string was, Anliegen anliegen);
    Aufgabe<> GzDefinitionAsync();
    Aufgabe<> UmbenennenAsync();
    Aufgabe<bool> LaesstUmbenennenAsync(Sprachziel ziel, std::u16string name);
    Aufgabe<std::optional<Global::Lsp::LspBearbeitung>>
    HoleUmbenennungAsync(Sprachziel ziel, std::u16string neuer, Aufgabe<> gelesen, Anliegen anliegen);
    // The order inside matters: refusals come before questions, and the files are read before the
    // first question.
    Aufgabe<bool> BenenneUmAsync(Global::Lsp::LspBearbeitung edit, Bearbeitungen::Staende staende,
                                 Sprachziel ziel, std::u16string name, Anliegen befehl);
    Aufgabe<> MeldeUmbenennenAsync(std::u16string grund, Anliegen befehl);
    Aufgabe<> FormatierenAsync();
    Aufgabe<> NeuStartenAsync();

    IStudio& studio_; // owns this
    Ref<Bearbeitungen> bearbeitungen_;
    // Follows the reports of the services and is read by SetzeKontext for the language in front.
    std::set<std::u16string> angehaltene_; // languages whose server stands
    /// What was typed for a name, as long as that hasn't changed: nobody types it twice.
    std::pair<std::u16string, std::u16string> gewollter_;
    // Takes studio_ while being built, so it has to stay declared after it.
    const Ref<Umbenennungen> umbenennungen_ = Neu<Umbenennungen>(studio_);
};

static const Baustein<Sprachbefehle> baustein;

static void MerkeGeschriebene(SprachDienste& sprachen, const Dateiaenderungen& dateien) {
    std::vector<std::u16string> geschriebene;
    // Files in an editor are left out, as the server hears of their text through the binding.
    for (const Dateitausch& datei : dateien.Alle())
        if (!datei.ImEditor)
            geschriebene.push_back(datei.Pfad);
    sprachen.MerkeGeschriebene(geschriebene);
}

// Stands outside the class and holds both references itself, so it needs nothing of Sprachbefehle
// while it waits.
static Aufgabe<std::optional<std::u16string>>
WendeAn(Ref<SprachDienste> sprachen, Ref<Bearbeitungen> bearbeitungen, Global::Lsp::LspBearbeitung edit) {
    const auto geaenderte = std::make_shared<Dateiaenderungen>();
    // No states are handed over: the server asks by itself, and no earlier moment was noted.
    auto fehler = co_await bearbeitungen->AnwendenAsync(std::move(edit), {}, geaenderte);
    // Reported even when there is an error, since part of the files may have been written by then.
    MerkeGeschriebene(*sprachen, *geaenderte);
    co_return fehler;
}

void Sprachbefehle::Aufbau() {
    // The list is built anew at each call, so edits meet the editors that are open then. This
    // comes first in Aufbau because the function below copies the reference.
    bearbeitungen_ = Neu<Bearbeitungen>([&studio = studio_] {
        std::vector<IOffenesDokument*> offene;
        for (const auto& editor : studio.Editoren())
            offene.push_back(editor.get());
        return offene;
    });
    // The services hold this function. A strong reference to them inside it would be a circle that
    // never lets them go.
    studio_.Sprachen().BearbeitungenAnwenden = [s = Schwach(&studio_.Sprachen()),
                                                b = bearbeitungen_](Global::Lsp::LspBearbeitung bearbeitung) {
        return WendeAn(s.Hole(), b, std::move(bearbeitung)); // they are asking
    };
    studio_.Sprachen().ZustandGeaendert +=
        [this, ui = studio_.Bruecke()](const std::u16string& sprache, const std::u16string& zustand, auto&&) {
            // The step runs later than the event, whose strings are only lent, so the language is
            // copied and the state reduced to a bool.
            ui->Auf([this, sprache, steht = zustand == u"angehalten"](IStudio&) {
                // insert and erase return different types, which the two branches can't share;
                // hence void on both sides.
                steht ? void(angehaltene_.insert(sprache)) : void(angehaltene_.erase(sprache));
                SetzeKontext();
            });
        };
    studio_.AktivGewechselt += {this, &Sprachbefehle::SetzeKontext};
    // A document that is in front already causes no switch, so the context is set once by hand.
    SetzeKontext();
    studio_.Biete({.Id = u"editor.gzDefinition"}, this, &Sprachbefehle::GzDefinitionAsync);
    studio_.Biete({.Id = u"editor.umbenennen"}, this, &Sprachbefehle::UmbenennenAsync);
    studio_.Biete({.Id = u"editor.formatieren"}, this, &Sprachbefehle::FormatierenAsync);
    studio_.Biete({.Id = u"sprache.neuStarten"}, this, &Sprachbefehle::NeuStartenAsync);
}

Aufgabe<> Sprachbefehle::NeuStartenAsync() {
    const auto editor = studio_.AktiverEditor();
    if (!editor || !editor->Anbindung)
        co_return;
    // A copy, since the binding may go with its document while the restart is awaited.
    const std::u16string sprache = editor->Anbindung->Sprache();
    // The services restart the server only when the host says that it hasn't done so.
    if (!studio_.Host().StarteServerNeu(sprache)) // who asks wants what he has just installed to count
        co_await studio_.Sprachen().NeuStartenAsync(sprache);
}

/// The document in front, if its language server answers.
std::optional<Sprachbefehle::Sprachziel> Sprachbefehle::HoleSprachziel() const {
    const auto editor = studio_.AktiverEditor();
    if (!editor || !editor->Anbindung)
        return std::nullopt;
    const auto kunde = editor->Anbindung->Kunde();
    if (!kunde)
        return std::nullopt;
    // Typing is sent only after a pause. Without this the position below would be looked up in an
    // older text.
    editor->Anbindung->Sende();
    const auto& dokument = editor->Editor().Document();
    // Taken over unchanged into the protocol's position, so the editor has to count lines and
    // columns from zero and in UTF-16 units as well.
    const auto stelle = dokument.Position(editor->Editor().CaretIndex());
    return Sprachziel{editor, kunde, editor->Anbindung->Uri(), {stelle.Zeile, stelle.Spalte}};
}

/// What the server would read beside the document in front, and nobody trusts; mostly empty.
std::u16string Sprachbefehle::FremderOrdner() const {
    const auto editor = studio_.AktiverEditor();
    return editor && editor->Anbindung ? editor->Anbindung->BrauchtOrdner() : std::u16string();
}

/// Whoever wants something of the server there, and doesn't only look, is asked.
Aufgabe<> Sprachbefehle::FrageNachFremdemAsync() {
    // Empty when there is simply no server; then the command ends without a word.
    const std::u16string ordner = FremderOrdner();
    if (!ordner.empty())
        co_await FrageNachVertrauenAsync(
            studio_, ordner,
            u"Ein Sprachserver fragt nach Einstellungen, die dieser Ordner mitbringt. Sie können Programme "
            u"nennen, die er dann startet.",
            Dialoge::Anlass::Gefragt);
}

void Sprachbefehle::SetzeKontext() {
    KontextWerte& kontext = studio_.Kontext();
    const auto editor = studio_.AktiverEditor();
    const auto kunde = editor && editor->Anbindung ? editor->Anbindung->Kunde() : nullptr;
    // Without a server the default capabilities count, and only an untrusted folder can switch a
    // command on.
    const auto kann = kunde ? kunde->Faehigkeiten() : Global::Lsp::ServerFaehigkeiten();
    kontext.Setze(u"sprache.angehalten",
                  editor && editor->Anbindung && angehaltene_.contains(editor->Anbindung->Sprache()));
    const bool fremd = !FremderOrdner().empty();
    // Definition and renaming stay on offer for an untrusted folder, because calling them is what
    // asks for trust. Formatting doesn't ask, so it depends on the server alone.
    kontext.Setze(u"sprache.definition", kann.Definition || fremd);
    kontext.Setze(u"sprache.umbenennen", kann.Umbenennen || fremd);
    kontext.Setze(u"sprache.formatieren", kann.Formatieren);
    // Set at each call, also to the empty text, or the hint would stay after a switch to another
    // document.
    studio_.SetzeStatus(u"sprache.fremde",
                        fremd ? u"Vorschläge erst, wenn der Ordner der Datei geöffnet ist" : u"");
}

/// The user hears of a server that takes its time. Nothing when he gives it up.
template <typename T>
Aufgabe<std::optional<T>> Sprachbefehle::ErwarteAsync(Aufgabe<T> antwort, CancellationTokenSource abbruch,
                                                      std::u16string was, Anliegen anliegen) {
    constexpr int64_t Geduld = 500;
    const auto fenster = studio_.Fenster();
    // Each round waits up to 500 ms. An answer after 1200 ms ends the third round: the notice
    // appeared at 500 and "Bereit" replaces it at 1200. A quick answer never touches the state
    // line, and giving up is noticed when the current round ends.
    for (bool gesagt = false;; gesagt = true) {
        const bool da = co_await Erste(antwort, Verzoegerung(Geduld)) == 0;
        if (da || anliegen.IstAbgebrochen()) {
            if (gesagt)
                studio_.SetzeZustand(da ? u"Bereit" : Verbinde(was, u": Abgebrochen"));
            // The task is done, so this doesn't wait again; it gives the value or throws what the
            // request failed with.
            if (da)
                co_return std::optional<T>(co_await antwort);
            // Only a request that nobody awaits any more is withdrawn from the server.
            abbruch.BrichAb();
            co_return std::nullopt;
        }
        if (!gesagt)
            studio_.SetzeZustand(Verbinde(was, u": Warten auf den Sprachserver… Esc bricht ab."));
    }
}

// Definitions -------------------------------------------------------------------------------------

/// Without what stands around it.
static std::u16string Zeile(std::u16string_view text, int32_t nummer) {
    constexpr size_t Breite = 80;
    const auto zeilen = Teile(text, u'\n');
    // The sign is checked before the cast, which would turn -1 into a huge number. The file may
    // also have become shorter than the server thinks.
    if (nummer < 0 || size_t(nummer) >= zeilen.size())
        return {};
    // Trimming also removes the \r that splitting at \n leaves behind.
    const std::u16string_view zeile = Trimme(zeilen[size_t(nummer)]);
    return zeile.size() > Breite ? Verbinde(Kuerze(zeile, Breite), u"…") : std::u16string(zeile);
}

/// The lines at those places, for a list to choose from. What a slow disk doesn't have in time stays empty.
Aufgabe<std::vector<std::u16string>> Sprachbefehle::ZeilenAsync(std::vector<Location> orte) const {
    constexpr int64_t Geduld = 500;
    const auto fenster = studio_.Fenster();
    std::vector<Aufgabe<std::u16string>> gelesene;
    for (const Location& ort : orte) {
        // A URI that names no file gives an empty path. Its reading fails later and its line stays
        // empty.
        const std::u16string pfad = Dateiuri::Pfad(ort.Uri).value_or(u"");
        const auto offenes = studio_.OffenesDokument(pfad);
        // The editor's text is copied here, before the work moves to the background. It goes
        // before the file, because the server's places count in what was typed.
        const auto lies = [pfad, nummer = ort.Range.Start.Line,
                           text = offenes ? std::optional(offenes->Text()) : std::nullopt] {
            return Zeile(text ? *text : VonUtf8(AlsZeichen(LiesDatei(pfad, Dateitext::HoechsteGroesse))),
                         nummer);
        };
        // All readings start before the first is awaited, so they can run side by side.
        gelesene.push_back(ImHintergrundAsync(lies));
    }
    // One deadline for all together: ten files on a slow disk cost half a second, not five. Once
    // it has passed, the remaining rounds don't wait.
    const Aufgabe<> frist = Verzoegerung(Geduld);
    std::vector<std::u16string> zeilen;
    for (const auto& eine : gelesene) {
        co_await Erste(eine, frist);
        // A failed or unfinished reading still adds an empty line, or the lines after it would
        // belong to the wrong places.
        zeilen.push_back(eine.Stand() == Aufgabenstand::Erfuellt ? eine.Ergebnis() : std::u16string());
    }
    co_return zeilen;
}

Aufgabe<> Sprachbefehle::GzDefinitionAsync() {
    const auto ziel = HoleSprachziel();
    if (!ziel)
        co_return co_await FrageNachFremdemAsync();
    const Anliegen anliegen(studio_);
    const CancellationTokenSource abbruch;
    const auto frage = ziel->Kunde->DefinitionAsync(ziel->Uri, ziel->Stelle, abbruch.Token());
    const auto antwort = co_await ErwarteAsync(frage, abbruch, u"Gehe zu Definition", anliegen);
    if (!antwort)
        co_return;
    const auto& orte = *antwort;
    // A server may answer with nothing or with an empty list; front() below needs at least one
    // place.
    if (!orte || orte->empty()) {
        studio_.SetzeZustand(u"Keine Definition gefunden");
        co_return;
    }
    std::vector<std::u16string> zeilen;
    // A single place is jumped to without a list, so its file needn't be read.
    if (orte->size() > 1)
        zeilen = co_await ZeilenAsync(*orte);
    // The user has turned to something else, so neither a jump nor a list gets in his way; the
    // state line names the first place. The protocol counts lines from zero, so 41 is shown as 42.
    if (!anliegen.Gilt()) {
        const Location& ort = orte->front();
        co_return studio_.SetzeZustand(Verbinde(u"Die Definition steht in ",
                                                Pfad::Name(Dateiuri::Pfad(ort.Uri).value_or(ort.Uri)),
                                                u", Zeile ", ort.Range.Start.Line + 1));
    }
    size_t index = 0;
    if (orte->size() > 1) {
        for (size_t i = 0; i < zeilen.size(); i++) {
            // Line and place share the index, which is also what the choice gives back.
            const Location& ort = (*orte)[i];
            zeilen[i] = Verbinde(Pfad::Name(Dateiuri::Pfad(ort.Uri).value_or(ort.Uri)), u":",
                                 ort.Range.Start.Line + 1, u" ", zeilen[i]);
        }
        const auto wahl =
            co_await Dialoge::AuswahlAsync(studio_.Fenster(), u"Gehe zu Definition", zeilen, u"Gehe zu");
        if (!wahl)
            co_return;
        index = size_t(*wahl);
    }
    const Location& ort = (*orte)[index];
    // Told before the jump, so that the language is known by the time the target opens.
    if (const auto pfad = Dateiuri::Pfad(ort.Uri))
        studio_.Erweiterungen().Sprachen()->MerkeZiel(*pfad, ziel->Kunde->Sprache);
    studio_.Springe(ort.Uri, ort.Range);
}

// Edits ---------------------------------------------------------------------------------------------

/// A file that the server would edit but knows only as it was saved: its places are others by now.
std::optional<std::u16string> Sprachbefehle::NurImEditor(const Global::Lsp::LspBearbeitung& edit,
                                                         std::u16string_view sprache) const {
    for (const auto& aenderung : edit.Aenderungen) {
        const auto pfad = Dateiuri::Pfad(aenderung.Uri);
        const auto editor = pfad ? studio_.OffenesDokument(*pfad) : nullptr;
        const auto* eigene = editor ? studio_.Erweiterungen().Sprachen()->NachPfad(editor->Pfad()) : nullptr;
        // The server knows the typed text only if the file is of its language and no untrusted
        // folder holds it back.
        const bool kennt = eigene && eigene->Id == sprache &&
                           !(editor->Anbindung && !editor->Anbindung->BrauchtOrdner().empty());
        // All three have to hold. A file of another language that is open but saved doesn't stop
        // the edit, as disk and editor agree.
        if (editor && editor->Geaendert() && !kennt)
            return std::u16string(Pfad::Name(editor->Pfad()));
    }
    return std::nullopt;
}

/// The URIs of files around the open folder that the user can only read, if they belong to what is in the
/// folder: a library can be installed as well, with headers of the same names.
Aufgabe<std::vector<std::u16string>>
Sprachbefehle::FindeFremdeAsync(const Global::Lsp::LspBearbeitung& edit) const {
    std::vector<std::u16string> uris;
    std::set<std::u16string> offene;
    // URIs and open paths are collected here, because the work below runs in the background and
    // shouldn't touch the editors.
    for (const auto& aenderung : edit.Aenderungen)
        uris.push_back(aenderung.Uri);
    for (const auto& editor : studio_.Editoren())
        offene.insert(editor->EchterPfad());
    return ImHintergrundAsync([uris, offene, ordner = studio_.Ordner().Ordner()] {
        std::vector<std::u16string> fremde;
        // The slash keeps /a/bc from counting as inside /a/b. Both sides are real paths, so links
        // don't hide that a file lies in the folder.
        const std::u16string hier = EchterPfad(ordner) + u'/';
        for (const std::u16string& uri : uris) {
            const std::u16string pfad = EchterPfad(Dateiuri::Pfad(uri).value_or(u""));
            const bool istPython = Pfad::Endung(pfad).starts_with(u".py"); // which has no headers
            // The look at the file's rights comes last, so it is spared for files that the other
            // conditions rule out.
            if (!ordner.empty() && !pfad.empty() && !pfad.starts_with(hier) && !offene.contains(pfad) &&
                !istPython && IstNurLesbar(pfad))
                fremde.push_back(uri);
        }
        // Compares file names only. If the edit holds an installed x.h that can't be written and
        // the folder's own x.h, the installed one counts as a copy.
        const auto hatHier = [&](const std::u16string& fremder) {
            return std::ranges::any_of(uris, [&](const std::u16string& uri) {
                return Pfad::Name(uri) == Pfad::Name(fremder) &&
                       std::ranges::find(fremde, uri) == fremde.end();
            });
        };
        // One match is enough for all of them to be left out. Without any, the list is emptied and
        // BenenneUmAsync takes nothing out of the edit.
        if (std::ranges::none_of(fremde, hatHier))
            fremde.clear(); // the name is another library's, and can't be changed
        return fremde;
    });
}

Aufgabe<> Sprachbefehle::MeldeUmbenennenAsync(std::u16string grund, Anliegen befehl) {
    co_await Dialoge::MeldungAsync(studio_.Fenster(), MeldungsArt::Fehler,
                                   u"Umbenennen ging nicht.\n" + grund, {}, Dialoge::Anlass::VonSelbst,
                                   befehl);
}

/// Half a renaming breaks the program, and only the user knows whether it would be half.
Aufgabe<bool> Sprachbefehle::DarfUmbenennenAsync(std::u16string sprache) {
    if (!studio_.Sprachen().LiestOrdner(sprache))
        co_return true;
    const std::vector<std::u16string> knoepfe{u"Später", u"Trotzdem umbenennen"};
    const auto antwort = co_await Dialoge::MeldungAsync(
        studio_.Fenster(), MeldungsArt::Warnung,
        u"Der Sprachserver liest den Ordner noch. Was er noch nicht kennt, behielte den alten Namen.\n"
        u"Wie weit er ist, steht in der Statusleiste.",
        knoepfe, Dialoge::Anlass::Gefragt);
    // Closing the question without a button counts as "Später".
    co_return antwort == knoepfe[1];
}

/// The server for Python looks on the disk for files that hold the name, and leaves out those that have it
/// only in their editor.
Aufgabe<bool> Sprachbefehle::DarfAuslassenAsync(Global::Lsp::LspBearbeitung edit, Sprachziel ziel,
                                                std::u16string name, Anliegen befehl) {
    if (ziel.Kunde->Sprache != u"python")
        co_return true;
    // Case and word borders count: for "lang", neither "Lang" nor "langsam" is a hit.
    const Global::Sprachen::CodeSuche suche(name, {.GrossKlein = true, .GanzesWort = true});
    const auto hatName = [suche](std::u16string_view text) {
        // The limit of 1 ends the search at the first hit, as only its existence matters.
        return !suche.Alle(text, 0, int32_t(text.size()), 1).empty();
    };
    std::vector<std::u16string> pfade;
    for (const auto& editor : studio_.Editoren()) {
        // Goes through the open document instead of comparing paths, since a server may name the
        // same file differently.
        const auto istDieses = [&](const Global::Lsp::Dokumentaenderung& aenderung) {
            return studio_.OffenesDokument(Dateiuri::Pfad(aenderung.Uri).value_or(u"")) == editor;
        };
        // Candidates are changed files of the same language that hold the name and that the edit
        // doesn't touch. The one being renamed in is left out, as the server has its text.
        if (editor != ziel.Dokument && editor->Geaendert() && editor->Anbindung &&
            editor->Anbindung->Sprache() == ziel.Kunde->Sprache && hatName(editor->Text()) &&
            std::ranges::none_of(edit.Aenderungen, istDieses))
            pfade.push_back(editor->Pfad());
    }
    // Drops the files whose saved text has the name too: the server could find those, and left
    // them out for a reason of its own. What remains has the name only in the editor.
    const auto ohneGespeicherte = [pfade, hatName] {
        auto uebrige = pfade;
        std::erase_if(uebrige, [&](const std::u16string& pfad) {
            try {
                return hatName(Dateitext::Lies(pfad).Text);
            } catch (const Ausnahme&) { // it is gone
                // Nothing on disk holds the name, so the file stays among those the user is warned
                // of.
                return false;
            }
        });
        return uebrige;
    };
    if (!pfade.empty())
        pfade = co_await ImHintergrundAsync(ohneGespeicherte);
    if (pfade.empty())
        co_return true;
    const std::vector<std::u16string> knoepfe{u"Später", u"Trotzdem umbenennen"};
    const auto antwort = co_await Dialoge::MeldungAsync(
        studio_.Fenster(), MeldungsArt::Warnung,
        Verbinde(u"Diese Dateien behielten „", Anzeigename(name),
                 u"“, denn der Sprachserver findet es dort erst, wenn sie gespeichert sind:",
                 Dialoge::Zeilen(pfade)),
        knoepfe, Dialoge::Anlass::VonSelbst, befehl);
    co_return antwort == knoepfe[1];
}

static bool HatHauptfunktion(const std::u16string& pfad) {
    // The word border keeps "domain(" from matching, while "main (" does. The expression is built
    // once and shared by later calls.
    static const auto anfang = Ausdruck::Baue(uR"(\bmain\s*\()", {.Linear = true});
    try {
        const Bytes bytes = LiesDatei(pfad, Dateitext::HoechsteGroesse);
        return anfang->Finde(VonUtf8(AlsZeichen(bytes))).has_value();
    } catch (const Ausnahme&) {
        // A file that can't be read counts as having no main function, so it alone never leads to
        // a question.
        return false;
    }
}

/// A server takes all sources of a folder for one program. Where there are several, the user says whether
/// files change that he doesn't see, and in which nothing can be undone.
Aufgabe<std::optional<Global::Lsp::LspBearbeitung>>
Sprachbefehle::FrageNachProgrammenAsync(Global::Lsp::LspBearbeitung edit, Anliegen befehl) {
    const std::u16string ordner = studio_.Ordner().Ordner();
    std::vector<std::u16string> alle, namen;
    // Unseen is what has no editor, and also what is open but lies outside the folder.
    const auto istUngesehen = [&](const Global::Lsp::Dokumentaenderung& aenderung) {
        const auto pfad = Dateiuri::Pfad(aenderung.Uri);
        const auto offenes = pfad ? studio_.OffenesDokument(*pfad) : nullptr;
        return !offenes || !offenes->Pfad().starts_with(ordner + u'/');
    };
    for (const auto& aenderung : edit.Aenderungen) {
        alle.push_back(Dateiuri::Pfad(aenderung.Uri).value_or(u""));
        if (istUngesehen(aenderung))
            namen.push_back(alle.back());
    }
    // Asks only when more than one file has a main function. If a header is in the edit and the
    // folder has no build data of its own, the first condition fails and nothing is asked. Reading
    // the files is slow, so this runs in the background on copies.
    const auto sindMehrere = [ordner, alle] {
        // Where builds tell which sources there are, programs that share a name have it from a header.
        return (std::ranges::all_of(alle, Uebersetzeraufruf::IstQuelle) ||
                Baudaten::HatEigene(EchterPfad(ordner))) &&
               std::ranges::count_if(alle, HatHauptfunktion) > 1;
    };
    // Without unseen files there is nothing to ask, and the reading is spared.
    if (namen.empty() || ordner.empty())
        co_return edit;
    const bool fragt = co_await ImHintergrundAsync(sindMehrere);
    if (!fragt)
        co_return edit;
    const std::vector<std::u16string> knoepfe{u"Nur in den geöffneten", u"Überall umbenennen", u"Abbrechen"};
    const auto antwort = co_await Dialoge::MeldungAsync(
        studio_.Fenster(), MeldungsArt::Warnung,
        Verbinde(u"Diesen Namen gibt es in mehreren Programmen. Auch in diesen Dateien umbenennen? Sie sind "
                 u"nicht geöffnet:",
                 Dialoge::Zeilen(namen)),
        knoepfe, Dialoge::Anlass::VonSelbst, befehl);
    // The same test as for the list, run again now: a file opened while the question stood counts
    // as seen and stays.
    if (antwort == knoepfe[0])
        std::erase_if(edit.Aenderungen, istUngesehen);
    else if (antwort != knoepfe[1])
        co_return std::nullopt;
    co_return edit;
}

namespace {

/// What is renamed, and where in it the caret stands.
struct Name {
    std::u16string Text;
    // Counted from the start of the name; it equals the length when the caret stands right behind
    // it.
    int32_t Caret;
};

Name NameBeiCaret(const UI::Controls::TextPuffer& puffer) {
    const auto wortBei = [&](int32_t stelle) {
        const auto wort = puffer.WortBei(stelle);
        Zeichenfeld ablage;
        // The part may point into ablage, which ends with this function, so the result is a copy.
        return std::u16string(Trimme(puffer.Teil(wort.Anfang, wort.Ende, ablage)));
    };
    int32_t ort = puffer.Caret();
    std::u16string text = wortBei(ort);
    // With "foo(" and the caret at 3, the word there is "(". One step back gives "foo", and Caret
    // becomes 3 - 0 = 3. At the very start the step stays at 0.
    if (text.empty() || (text[0] != u'_' && !IstBuchstabe(text[0]))) // the caret stands behind the name
        text = wortBei(ort = std::max(ort - 1, 0));
    return {std::move(text), puffer.Caret() - puffer.WortBei(ort).Anfang};
}

} // namespace

/// Whether the server can do it there. If not, the user has heard of it.
Aufgabe<bool> Sprachbefehle::LaesstUmbenennenAsync(Sprachziel ziel, std::u16string name) {
    const Anliegen anliegen(studio_);
    std::u16string grund; // of a refusal
    try {
        const CancellationTokenSource abbruch;
        const auto frage = ziel.Kunde->LaesstUmbenennenAsync(ziel.Uri, ziel.Stelle, abbruch.Token());
        const auto geht = co_await ErwarteAsync(frage, abbruch, u"Umbenennen", anliegen);
        // The outer value is missing when the user gave up; the inner one is the server's yes or
        // no.
        if (!geht)
            co_return false;
        if (!*geht) {
            studio_.SetzeZustand(u"Hier lässt sich nichts umbenennen");
            co_return false;
        }
    } catch (const Ausnahme& fehler) {
        // co_await isn't allowed in a handler, so the reason is only kept here and shown below.
        grund = fehler.Nachricht();
    }
    // Even a yes no longer counts when the user has moved on: no dialog opens, and the result is
    // false.
    if (!anliegen.Gilt())
        studio_.SetzeZustand(Verbinde(u"„", name, u"“ wird nicht umbenannt"));
    else if (!grund.empty())
        co_await MeldeUmbenennenAsync(grund, anliegen);
    co_return anliegen.Gilt() && grund.empty();
}

static Aufgabe<std::optional<Global::Lsp::LspBearbeitung>>
FrageNachUmbenennungAsync(Aufgabe<> gelesen, Ref<LspKunde> kunde, std::u16string uri,
                          Global::Lsp::Position stelle, std::u16string neuer, CancellationToken abbruch) {
    // Reading and asking form one task, so that the caller's patience and Esc cover both.
    co_await gelesen;
    co_return co_await kunde->UmbenennenAsync(uri, stelle, neuer, abbruch);
}

/// What the server would edit. Nothing when the user gives it up, or when there is nothing to rename.
Aufgabe<std::optional<Global::Lsp::LspBearbeitung>> Sprachbefehle::HoleUmbenennungAsync(Sprachziel ziel,
                                                                                        std::u16string neuer,
                                                                                        Aufgabe<> gelesen,
                                                                                        Anliegen anliegen) {
    const CancellationTokenSource abbruch;
    const auto frage =
        FrageNachUmbenennungAsync(gelesen, ziel.Kunde, ziel.Uri, ziel.Stelle, neuer, abbruch.Token());
    auto antwort = co_await ErwarteAsync(frage, abbruch, u"Umbenennen", anliegen);
    if (!antwort)
        co_return std::nullopt;
    // The server answered but has no edit. The caller gets nothing, as after giving up, so the
    // user is told here.
    if (!*antwort)
        studio_.SetzeZustand(u"Hier lässt sich nichts umbenennen");
    co_return *std::move(antwort);
}

/// In all files, as one step to take back. False when nothing has changed.
Aufgabe<bool> Sprachbefehle::BenenneUmAsync(Global::Lsp::LspBearbeitung edit, Bearbeitungen::Staende staende,
                                            Sprachziel ziel, std::u16string name, Anliegen befehl) {
    // Checked before anything is asked: in such a file the edit would hit wrong places.
    if (const auto datei = NurImEditor(edit, ziel.Kunde->Sprache)) {
        co_await MeldeUmbenennenAsync(Anzeigename(*datei) + u" ist noch nicht gespeichert.", befehl);
        co_return false;
    }
    const auto geaenderte = std::make_shared<Dateiaenderungen>();
    // Takes its own copy of the changes, since the edit is cut down further below.
    const auto lies = [geaenderte, aenderungen = edit.Aenderungen] {
        for (const auto& aenderung : aenderungen)
            if (const auto pfad = Dateiuri::Pfad(aenderung.Uri))
                geaenderte->Lies(EchterPfad(*pfad));
    };
    co_await ImHintergrundAsync(lies); // others may write them while the user is asked
    const bool darf = co_await DarfAuslassenAsync(edit, ziel, name, befehl);
    if (!darf)
        co_return false;
    const auto fremde = co_await FindeFremdeAsync(edit);
    // These files are named in the final message, so the user learns where the old name remains.
    std::erase_if(edit.Aenderungen, [&](const auto& aenderung) {
        return std::ranges::find(fremde, aenderung.Uri) != fremde.end();
    });
    auto gefragte = co_await FrageNachProgrammenAsync(std::move(edit), befehl);
    if (!gefragte)
        co_return false;
    // Written before the edit is applied, because that takes the edit away.
    std::u16string ergebnis = u"Umbenannt in " + Dateizahl(*gefragte);
    for (const std::u16string& uri : fremde)
        ergebnis += Verbinde(uri == fremde[0] ? u". Den alten Namen behalten: " : u", ",
                             Anzeigename(*Dateiuri::Pfad(uri)));
    // staende comes from before the server was asked, so the edit can be held against what the
    // editors contained then.
    const auto fehler = co_await bearbeitungen_->AnwendenAsync(*std::move(gefragte), staende, geaenderte);
    if (fehler) {
        co_await MeldeUmbenennenAsync(*fehler, befehl);
        co_return false;
    }
    // Only after success, or a renaming that never happened would be remembered.
    umbenennungen_->Merke(geaenderte->Alle());
    MerkeGeschriebene(studio_.Sprachen(), *geaenderte);
    studio_.SetzeZustand(ergebnis);
    co_return true;
}

Aufgabe<> Sprachbefehle::UmbenennenAsync() {
    const auto ziel = HoleSprachziel();
    if (!ziel)
        co_return co_await FrageNachFremdemAsync();
    auto& editor = ziel->Dokument->Editor();
    // Read before the first wait, so that name and position belong to the same caret.
    const Name name = NameBeiCaret(editor.Document().Puffer());
    const bool geht = co_await LaesstUmbenennenAsync(*ziel, name.Text);
    if (!geht)
        co_return;
    const Aufgabe<> gelesen = studio_.Sprachen().LasseLesenAsync(ziel->Kunde->Sprache); // while he types
    // Emptied at once, so an old wish is offered one time at most unless it is noted again below.
    const auto [alter, gewollter] = std::exchange(gewollter_, {});
    // If renaming foo to bar was refused, the next try at foo proposes bar. For another name the
    // wish is dropped.
    const std::u16string vorgabe = alter == name.Text ? gewollter : name.Text;
    const auto neuer = co_await Dialoge::EingabeAsync(studio_.Fenster(), u"Umbenennen", vorgabe);
    if (!neuer || neuer->empty() || *neuer == name.Text)
        co_return;
    gewollter_ = {name.Text, *neuer};
    const bool darf = co_await DarfUmbenennenAsync(ziel->Kunde->Sprache);
    if (!darf)
        co_return;
    const Anliegen anliegen(studio_);
    // Noted after the dialogs and before the server is asked, so that typing from here on can be
    // told apart.
    const auto staende = bearbeitungen_->Merke();
    std::optional<Global::Lsp::LspBearbeitung> edit;
    std::u16string grund; // of a refusal
    try {
        edit = co_await HoleUmbenennungAsync(*ziel, *neuer, gelesen, anliegen);
    } catch (const Ausnahme& fehler) {
        grund = fehler.Nachricht();
    }
    if (!grund.empty()) {
        co_await MeldeUmbenennenAsync(grund, anliegen);
        // Begins anew with a fresh target. gewollter_ still holds what was typed, so the dialog
        // proposes it for correction.
        co_return co_await UmbenennenAsync(); // most can be corrected
    }
    if (!edit)
        co_return;
    // Noted before the questions that follow: the caret is moved only for a user who was still
    // waiting when the answer came.
    const bool wartet = anliegen.Gilt();
    const bool umbenannt = co_await BenenneUmAsync(*std::move(edit), staende, *ziel, name.Text, anliegen);
    if (umbenannt)
        gewollter_ = {};
    if (!umbenannt || !wartet)
        co_return;
    // Some servers replace the whole text. The caret stays in the name.
    const int32_t spalte =
        ziel->Stelle.Character - name.Caret + std::min(name.Caret, static_cast<int32_t>(neuer->size()));
    // With the caret at column 10 behind foo, renaming to ab gives 10 - 3 + 2 = 9, right behind
    // the new name. With a longer new name it keeps its distance from the start.
    editor.SetCaretIndex(editor.Document().Index({ziel->Stelle.Line, spalte}));
}

/// What isn't open is written at once.
std::u16string Sprachbefehle::Dateizahl(const Global::Lsp::LspBearbeitung& edit) const {
    // Sets, because an edit can name one file several times.
    std::set<std::u16string> alle, geschlossene;
    for (const auto& aenderung : edit.Aenderungen) {
        // A URI that is no file counts under its own text.
        std::u16string pfad = Dateiuri::Pfad(aenderung.Uri).value_or(aenderung.Uri);
        if (const auto offenes = studio_.OffenesDokument(pfad))
            pfad = offenes->Pfad(); // a server may know it by another name, too
        else
            geschlossene.insert(pfad);
        alle.insert(std::move(pfad));
    }
    // With one file open and two closed this reads "3 Dateien; 2 davon nicht geöffnet und schon
    // gespeichert".
    std::u16string text = Verbinde(alle.size(), alle.size() == 1 ? u" Datei" : u" Dateien");
    if (!geschlossene.empty())
        text += Verbinde(u"; ", geschlossene.size(), u" davon nicht geöffnet und schon gespeichert");
    return text;
}

/// What was typed meanwhile counts more.
Aufgabe<> Sprachbefehle::FormatierenAsync() {
    const auto ziel = HoleSprachziel();
    if (!ziel)
        co_return;
    const auto& editor = ziel->Dokument->Editor();
    // Noted right after the text was sent, so it marks the version the server formats.
    const int64_t stand = ziel->Dokument->Stand();
    const auto edits =
        co_await ziel->Kunde->FormatierenAsync(ziel->Uri, editor.TabSize(), editor.InsertSpaces(), {});
    // The edits point into the older text and would land in wrong places, so they are dropped. An
    // empty list still counts as an answer and changes nothing; only a missing one leads to the
    // last message.
    if (ziel->Dokument->Stand() != stand)
        studio_.SetzeZustand(u"Nicht formatiert: Inzwischen wurde weitergeschrieben.");
    else if (edits)
        ziel->Dokument->ErsetzeMehrere(Bearbeitungen::Bereiche(ziel->Dokument->Text(), *edits));
    else
        studio_.SetzeZustand(
            Verbinde(u"Nicht formatiert. ", studio_.Sprachen().OhneFormat(ziel->Kunde->Sprache)));
}

} // namespace Tervan::Studio::App
