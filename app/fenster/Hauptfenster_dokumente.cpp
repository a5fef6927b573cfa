/*
 * Opens, saves and closes editor documents and takes the window through its own end. The docking
 * manager's contents serve as the list of open documents, and a new one gets its handlers,
 * language and context menu in OeffneDatei. Closing takes two rounds: the first is cancelled
 * because the question to the user runs asynchronously, and after the answer Close is called again
 * with a flag that lets it pass, SchliessenBestaetigt for a document and beendet_ for the window.
 * Both use SpeichereAsync, whose false stops the closing.
 */
#include "app/fenster/Dialoge.h"
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Studio::App {

// Dialog answers are compared with these texts, so the buttons from Speicherfrage and the
// comparisons must use the same constants.
constexpr std::u16string_view Speichern = u"Speichern", NichtSpeichern = u"Nicht speichern",
                              Abbrechen = u"Abbrechen";

static std::vector<std::u16string> Speicherfrage() {
    return {std::u16string(Speichern), std::u16string(NichtSpeichern), std::u16string(Abbrechen)};
}

// Which are open ---------------------------------------------------------------------------------

std::vector<Ref<EditorDokument>> Hauptfenster::Editoren() const {
    std::vector<Ref<EditorDokument>> editoren;
    // Contents that aren't editors, such as tool windows, drop out in the cast. The result is a
    // list of strong references, so callers may close documents or wait while they go through it.
    for (UI::Controls::DockContent* inhalt : anordnung_->Manager->Contents())
        if (auto* editor = Als<EditorDokument>(inhalt))
            editoren.emplace_back(editor);
    return editoren;
}

std::vector<Ref<EditorDokument>> Hauptfenster::Geaenderte() const {
    auto editoren = Editoren();
    std::erase_if(editoren, [](const auto& editor) { return !editor->Geaendert(); });
    return editoren;
}

Ref<EditorDokument> Hauptfenster::AktiverEditor() const {
    // Null if nothing is in front or if it isn't an editor.
    return Ref(Als<EditorDokument>(anordnung_->Manager->ActiveDocument()));
}

Ref<EditorDokument> Hauptfenster::OffenesDokument(std::u16string_view pfad) const {
    // The id is made from the full path, so a relative and an absolute spelling of one file find
    // the same document.
    return Ref(Als<EditorDokument>(anordnung_->Manager->Find(EditorDokument::IdVon(Pfad::Voll(pfad)))));
}

// Opening and saving --------------------------------------------------------------------------------

Ref<EditorDokument> Hauptfenster::OeffneDatei(std::u16string_view pfad) {
    // A file that is already open is only brought to the front: its text isn't read again, and its
    // handlers aren't attached twice.
    auto dokument = OffenesDokument(pfad);
    if (!dokument) {
        try {
            dokument = EditorDokument::Lies(pfad);
        } catch (const Ausnahme& fehler) {
            Melde(u"Allgemein", Verbinde(Pfad::Voll(pfad), u": ", fehler.Nachricht()));
            // The message is not waited for; the caller gets null at once, while the dialog may
            // still be open.
            Nebenbei(Dialoge::MeldungAsync(Ref<Window>(this), MeldungsArt::Fehler,
                                           u"Die Datei lässt sich nicht öffnen.\n" + fehler.Nachricht()));
            return nullptr;
        }
        dokument->Closing += [this](UI::Controls::DockContent& d, UI::CancelEventArgs& e) {
            DokumentSchliesst(static_cast<EditorDokument&>(d), e);
        };
        dokument->Closed += [this](UI::Controls::DockContent& d) {
            auto& dokument = static_cast<EditorDokument&>(d);
            // The language link ends before the window handles the closed document. Files without
            // a known language have none.
            if (dokument.Anbindung)
                dokument.Anbindung->Dispose();
            DokumentGeschlossen(dokument);
        };
        BindeSprache(*dokument);
        HaengeKontextmenue(
            dokument->Editor(), [this] { return beitraege_->Menue(u"kontext/editor", kontext_); },
            [this](const std::u16string& befehl) { FuehreAus(befehl); });
        DokumentGeoeffnet(*dokument);
        Nebenbei(erweiterungen_->DateiGeoeffnetAsync(dokument->Pfad()));
    }
    Zeige(dokument);
    return dokument;
}

void Hauptfenster::BindeSprache(EditorDokument& dokument) {
    const SprachBeitrag* sprache = erweiterungen_->Sprachen()->NachPfad(dokument.Pfad());
    // Without a known language, Anbindung stays null, which is why its users test for it.
    if (!sprache)
        return;
    // Highlighting is optional: a language without it still gets its link to the server.
    if (const auto farben = SprachAnbindung::Hervorhebung(*sprache))
        dokument.Editor().SetLanguage(farben);
    dokument.Anbindung =
        Neu<SprachAnbindung>(dokument.Editor(), dokument.Pfad(), *sprache, sprachen_, diagnosen_);
}

void Hauptfenster::Springe(const std::u16string& uri, const Global::Lsp::Range& bereich) {
    const auto pfad = Dateiuri::Pfad(uri);
    // An address that gives no file path, or a file that can't be read, ends the jump here.
    const auto dokument = pfad ? OeffneDatei(*pfad) : nullptr;
    if (!dokument)
        return;
    // Line and character become one index into the text. Used as both ends, it sets the caret
    // without selecting anything; the end of the range plays no part.
    const int32_t ort = dokument->Editor().Document().Index({bereich.Start.Line, bereich.Start.Character});
    dokument->Editor().Waehle(ort, ort, true);
}

Aufgabe<bool> Hauptfenster::SpeichereAsync(Ref<EditorDokument> dokument) {
    // Holds the window while the dialogs below wait.
    Ref<Window> ich(this);
    if (!dokument->NurLesend() && dokument->IstFremdGeaendert()) {
        const std::vector<std::u16string> knoepfe{u"Überschreiben", std::u16string(Abbrechen)};
        const auto antwort = co_await Dialoge::MeldungAsync(
            ich, MeldungsArt::Warnung,
            Verbinde(Pfad::Name(dokument->Pfad()), u" wurde von einem anderen Programm geändert."), knoepfe);
        // A dialog closed without an answer differs from the first button as well and so counts as
        // a refusal.
        if (antwort != knoepfe[0])
            co_return false;
    }
    // Kept outside the try because C++ allows no co_await inside a catch block; the message can
    // follow only after it.
    std::u16string fehler;
    try {
        if (!dokument->Speichere())
            co_return false;
        // The server hears of it only after the file has been written.
        if (dokument->Anbindung)
            dokument->Anbindung->Gespeichert();
        SetzeZustand(Verbinde(u"Gespeichert: ", Pfad::Name(dokument->Pfad())));
        co_return true;
    } catch (const Ausnahme& e) {
        fehler = e.Nachricht();
    }
    co_await Dialoge::MeldungAsync(ich, MeldungsArt::Fehler,
                                   Verbinde(dokument->Pfad(), u" liess sich nicht speichern.\n", fehler));
    co_return false;
}

/// When the user comes back from other programs: what they have written is shown, unless there are changes
/// here, too; then the question comes with saving.
void Hauptfenster::PruefeFremdeAenderungen() {
    if (!IsActive())
        return;
    DateienGeaendert();
    for (const auto& editor : Editoren()) {
        if (editor->Geaendert() || !editor->IstFremdGeaendert())
            continue;
        // A file that can't be read is reported, and the loop goes on with the next one.
        try {
            editor->LiesNeu();
        } catch (const Ausnahme& fehler) {
            Melde(u"Allgemein", Verbinde(editor->Pfad(), u": ", fehler.Nachricht()));
        }
    }
}

// Closing ------------------------------------------------------------------------------------------------

void Hauptfenster::DokumentSchliesst(EditorDokument& dokument, UI::CancelEventArgs& e) {
    if (!dokument.Geaendert() || dokument.SchliessenBestaetigt)
        return;
    // The event needs its answer now, but the user's comes later. So this round is cancelled, and
    // FrageSpeichernAsync closes again if the user agrees.
    e.Cancel = true;
    Nebenbei(FrageSpeichernAsync(Ref(this), Ref(&dokument)));
}

Aufgabe<> Hauptfenster::FrageSpeichernAsync(Ref<Hauptfenster> ich, Ref<EditorDokument> dokument) {
    const auto antwort = co_await Dialoge::MeldungAsync(
        ich, MeldungsArt::Warnung, Verbinde(u"Änderungen an ", Pfad::Name(dokument->Pfad()), u" speichern?"),
        Speicherfrage());
    if (!antwort || antwort == Abbrechen)
        co_return;
    // A failed or refused save leaves the document open with its changes.
    if (antwort == Speichern && !co_await ich->SpeichereAsync(dokument))
        co_return;
    // Must be set before Close: after "Nicht speichern" the document still counts as changed, and
    // without the flag the question would come again.
    dokument->SchliessenBestaetigt = true;
    dokument->Close();
}

/// First the user has a say, then the services end; only then the window goes.
void Hauptfenster::OnClosing(UI::CancelEventArgs& e) {
    // The base class goes first, so a cancel from there ends the matter before the user is asked
    // anything.
    Window::OnClosing(e);
    if (e.Cancel || beendet_)
        return;
    e.Cancel = true;
    // Several attempts in a row start just one SchliesseAsync. It is put off so that it doesn't
    // begin inside the event.
    if (!std::exchange(schliesst_, true))
        ui_->Spaeter([this](IStudio&) { Nebenbei(SchliesseAsync(Ref(this))); });
}

Aufgabe<> Hauptfenster::SchliesseAsync(Ref<Hauptfenster> ich) {
    // A refusal sets the flag back to false, so the next attempt to close asks again.
    ich->schliesst_ = co_await DarfSchliessenAsync(ich);
    if (!ich->schliesst_) {
        ich->neuLaden_ = false;
        co_return;
    }
    // Noted for Neustart while the documents are still open: the folder first, then the files.
    if (const auto& ordner = ich->arbeitsbereich_.Ordner(); !ordner.empty())
        ich->wiederzuoeffnende_.push_back(ordner);
    for (const auto& editor : ich->Editoren())
        ich->wiederzuoeffnende_.push_back(editor->Pfad());
    co_await BeendeDiensteAsync(ich);
    // Must come before Close, or OnClosing would cancel this round, too, and start nothing new,
    // since schliesst_ is still set.
    ich->beendet_ = true;
    ich->Close();
}

Aufgabe<bool> Hauptfenster::DarfSchliessenAsync(Ref<Hauptfenster> ich) {
    const auto geaenderte = ich->Geaenderte();
    if (geaenderte.empty())
        co_return true;
    std::u16string namen;
    for (const auto& dokument : geaenderte)
        namen += (namen.empty() ? u"" : u", ") + std::u16string(Pfad::Name(dokument->Pfad()));
    const auto antwort = co_await Dialoge::MeldungAsync(
        ich, MeldungsArt::Warnung, Verbinde(u"Änderungen speichern an: ", namen, u"?"), Speicherfrage());
    if (!antwort || antwort == Abbrechen)
        co_return false;
    // The first save that fails keeps the window open; documents saved before it stay saved. With
    // "Nicht speichern" the changes are passed over.
    if (antwort == Speichern)
        for (const auto& dokument : geaenderte)
            if (!co_await ich->SpeichereAsync(dokument))
                co_return false;
    co_return true;
}

Aufgabe<> Hauptfenster::BeendeDiensteAsync(Ref<Hauptfenster> ich) {
    constexpr int64_t Frist = 6'000; // for those that don't end by themselves
    // Layout and settings are stored before the services end, so one that hangs can't cost the
    // user either of them.
    ich->SpeichereAnordnung();
    ich->SpeichereEinstellungen();
    ich->aufgaben_->Beende();
    std::vector<Aufgabe<>> enden;
    ich->Endet(enden);
    enden.push_back(ich->sprachen_->DisposeAsync());
    enden.push_back(ich->host_->DisposeAsync());
    // The limit applies to each wait, not to the whole: three endings that hang would take 18'000
    // together. One that misses it is left behind, and closing goes on.
    for (const auto& ende : enden)
        co_await Erste(ende, Verzoegerung(Frist));
}

} // namespace Tervan::Studio::App
