/*
 * Joins an editor to a file: shows the text, tracks whether it was changed here, takes over what
 * others have written and writes the text back. Text read from outside comes in through Ersetze.
 * stand_ holds the state of the file that the text rests on, and following the file compares
 * against it. Reading and writing run in the background on copied values; the document's own
 * fields change only after the co_await. Saves form a chain, and following the file waits for that
 * chain before it reads.
 */
#include "app/fenster/EditorDokument.h"

#include "app/fenster/Lesestil.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/dateien/TauscheDatei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "global/sprachen/CodeSprachen.h"
#include "global/sprachen/Einrueckung.h"
#include "global/sprachen/SqlSprache.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"

#include <sys/stat.h>

namespace Tervan::Studio::App {

using Global::Sprachen::SqlDialekt;
using Global::Sprachen::SqlSprache;
using UI::Controls::TextPuffer;
using UI::Layout::DockPanel;

void EditorDokument::Aufbau() {
    DockDocument::Aufbau();
    SetId(IdVon(pfad_));
    hinweis_->SetMargin({12, 6, 12, 6});
    hinweis_->SetTextWrapping(UI::Controls::TextWrapping::Wrap);
    hinweis_->SetVisibility(UI::Visibility::Collapsed);
    DockPanel::SetDock(*hinweis_, UI::Layout::Dock::Top);
    auto flaeche = Neu<DockPanel>();
    flaeche->FuegeHinzu(hinweis_);
    flaeche->FuegeHinzu(editor_);
    SetContent(Ref<Objekt>(flaeche));
    editor_->SetStyle(Lesestil());
    editor_->Automation().SetName(std::u16string(Tervan::Pfad::Name(pfad_)));
    editor_->SetLanguage(Global::Sprachen::CodeSprachen::NachDateiname(pfad_));
    editor_->TextChanged += {this, &EditorDokument::TextGeaendert};
    ZeigeTitel();
}

// What is shown -------------------------------------------------------------------------------------

/// Only what differs is replaced, so the caret stays where it was in the text. False when the text is too
/// long and was cut off.
bool EditorDokument::Ersetze(const std::u16string& neu) {
    const bool passt = neu.size() <= size_t(TextPuffer::HoechsteLaenge);
    kenntEinzug_ = false; // others may indent it differently
    if (editor_->Document().Laenge() == 0 || !passt) {
        // The text decides the dialect only while the shared T-SQL language is set; one chosen
        // otherwise stays.
        if (editor_->Language() == SqlSprache::Gemeinsame(SqlDialekt::TSql).get())
            editor_->SetLanguage(SqlSprache::Fuer(neu));
        editor_->SetText(neu);
    } else
        editor_->Document().GleicheAn(neu);
    return passt;
}

void EditorDokument::Zeige(const Dateitext& datei) {
    const bool ganz = Ersetze(datei.Text);
    hatMarke_ = datei.HatMarke;
    stand_ = datei.Stand;
    ort_ = datei.Ort;
    programmort_ = datei.Programmort;
    if (!datei.IstUtf8)
        Sperre(u"Die Datei ist nicht in UTF-8 geschrieben und lässt sich hier nur lesen.");
    else if (!ganz)
        Sperre(u"Der Text ist zu lang. Zu sehen sind die ersten 16,7 Millionen Zeichen, und nur zum Lesen.");
    else if (NurLesend())
        Sperre({}, false);
    // Has to come after Ersetze: a changed text reaches TextGeaendert, which marks the document as
    // edited, and this takes the mark back.
    SetzeStand(false, !datei.Stand.IstDa());
}

// The text counts as edited, since the file doesn't hold it. If it was based on another state than
// stand_, that state is dropped, so it no longer passes for the basis of this text.
void EditorDokument::StelleWiederHer(const Dateitext& datei, std::u16string_view grundlage) {
    if (!grundlage.starts_with(stand_.Kennung()))
        stand_ = {};
    Ersetze(datei.Text);
    hatMarke_ = datei.HatMarke;
    SetzeStand(true, fehlt_);
}

void EditorDokument::Sperre(std::u16string_view grund, bool gesperrt) {
    editor_->SetIsReadOnly(gesperrt);
    hinweis_->SetText(std::u16string(grund));
    hinweis_->SetVisibility(grund.empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    ZeigeTitel();
}

std::u16string EditorDokument::Sperrgrund() const {
    if (!NurLesend())
        return {};
    return hinweis_->Text().empty() ? u"Die Datei lässt sich hier nur lesen."
                                    : std::u16string(hinweis_->Text());
}

std::string EditorDokument::Inhalt() const {
    return Dateitext{.Text = editor_->Text(), .HatMarke = hatMarke_}.Inhalt();
}

// Text in a read-only editor never counts as edited, whoever replaces it.
void EditorDokument::TextGeaendert() {
    FolgeEinzug();
    SetzeStand(!NurLesend(), fehlt_);
}

// The given values are only the default: they are set first, then FolgeEinzug overrides them with
// whatever the text itself shows.
void EditorDokument::SetzeEinzug(int32_t weite, bool mitLeerzeichen) {
    editor_->SetTabSize(weite);
    editor_->SetInsertSpaces(mitLeerzeichen);
    kenntEinzug_ = false;
    FolgeEinzug();
}

/// The Tab key does what the rest of the text does.
void EditorDokument::FolgeEinzug() {
    constexpr int32_t Anfang = 20'000; // tells enough
    // Runs on every change until the text has shown its indentation; after that only Ersetze or
    // SetzeEinzug starts the search again.
    if (kenntEinzug_)
        return;
    Zeichenfeld ablage;
    const auto einzug = Global::Sprachen::Einrueckung::Von(
        editor_->Document().Puffer().Teil(0, Anfang, ablage), editor_->Language());
    kenntEinzug_ = einzug.has_value();
    if (!einzug)
        return;
    editor_->SetInsertSpaces(einzug->MitLeerzeichen);
    // A width of 0 leaves the tab size as it was set before.
    if (einzug->Weite > 0)
        editor_->SetTabSize(einzug->Weite);
}

void EditorDokument::SetzeStand(bool bearbeitet, bool fehlt) {
    const bool vorher = Geaendert();
    bearbeitet_ = bearbeitet;
    // A document without a full path has no file, so none can be missing.
    fehlt_ = fehlt && HatDatei();
    if (Geaendert() != vorher)
        ZeigeTitel();
}

void EditorDokument::SetzeZusatz(const std::u16string& zusatz) {
    if (std::exchange(zusatz_, zusatz) != zusatz)
        ZeigeTitel();
}

// With the name a.sql, the addition src, a lock and changes, this gives "a.sql – src
// [schreibgeschützt] *", if Anzeigename leaves both names as they are.
void EditorDokument::ZeigeTitel() {
    std::u16string titel = Anzeigename(Tervan::Pfad::Name(pfad_));
    if (!zusatz_.empty())
        titel += u" – " + Anzeigename(zusatz_);
    if (NurLesend())
        titel += u" [schreibgeschützt]";
    SetTitle(titel + (Geaendert() ? u" *" : u""));
}

// The file ------------------------------------------------------------------------------------------

bool EditorDokument::HatDatei() const { return Tervan::Pfad::IstVoll(pfad_); }

Aufgabe<> EditorDokument::FolgeDateiAsync(std::function<void()> davor) {
    const Ref ich(this);
    if (!HatDatei())
        co_return;
    // Only one call reads at a time. The first finds liest_ false and goes on; a second one
    // meanwhile sets nochmals_ and leaves, and the first then reads once more at its end.
    nochmals_ = std::exchange(liest_, true);
    if (nochmals_)
        co_return;
    co_await RuheAsync();
    const auto lies = [pfad = pfad_, bekannt = stand_, davor] {
        davor();
        // The text is read only when the file is there and holds something else than what is
        // known. Otherwise Text stays empty and only Stand means anything.
        Dateitext datei{.Stand = Dateistand::Von(pfad, bekannt)};
        return datei.Stand.IstDa() && !datei.Stand.HaeltDasselbe(bekannt) ? Dateitext::Lies(pfad) : datei;
    };
    const Dateistand bekannt = stand_;
    const auto gelesen = ImHintergrundAsync(lies);
    co_await Erste(gelesen);
    // Reset before the result is taken, so that a read that fails there doesn't keep later calls
    // out.
    liest_ = false;
    const Dateitext datei = co_await gelesen;
    if (Speichert() || stand_ != bekannt)
        nochmals_ = true; // it was saved meanwhile
    else if (IstFremd(datei.Stand) && !bearbeitet_)
        Zeige(datei);
    else {
        // Same content, perhaps with other details: the newer state is taken. If the content
        // differs but there are changes here, stand_ stays old, so the difference can still be
        // noticed later.
        if (datei.Stand.HaeltDasselbe(stand_))
            stand_ = datei.Stand;
        SetzeStand(bearbeitet_, !datei.Stand.IstDa());
    }
    if (std::exchange(nochmals_, false))
        co_await FolgeDateiAsync(davor);
}

// Replaces the text even if it was edited, and clears that mark through Zeige.
Aufgabe<> EditorDokument::LadeNeuAsync() {
    const Ref ich(this);
    const auto lies = [pfad = pfad_] { return Dateitext::Lies(pfad); };
    const Dateitext datei = co_await ImHintergrundAsync(lies);
    Zeige(datei);
}

/// One that has gone comes back with its rights. It is empty until then: nobody else reads it meanwhile.
static void Schreibe(const std::u16string& pfad, const std::string& inhalt, Schreibschutz schutz,
                     uint32_t rechte, const std::optional<Dateistand>& ueber) {
    // Without ueber anything may be overwritten; with it, the file must still hold what ueber
    // describes. Asked here first, and handed to TauscheDatei as well.
    const auto gilt = [&] { return !ueber || Dateistand::Von(pfad, *ueber).HaeltDasselbe(*ueber); };
    const Dateiwechsel wechsel(u"Ein anderes Programm schreibt gerade: " + pfad);
    if (!gilt())
        throw wechsel;
    LegeOrdnerAn(Tervan::Pfad::Ordner(pfad)); // it may have gone with the file
    const std::u16string ort = Tervan::EchterPfad(pfad);
    const bool warDa = ueber && ueber->IstDa(); // then who deletes it now wants that
    // For example, rights 0640, no ueber and no file at ort: an empty file gets 0640 first, then
    // the content. If ueber says the file was there, its absence counts as a change by others and
    // it isn't brought back here.
    const bool kommtWieder = rechte != 0 && !warDa && ArtVon(ort) == Dateiart::Fehlt;
    if (kommtWieder) {
        const Neudatei leere(ort);
        chmod(Tervan::Pfad::FuerSystem(ort).c_str(), rechte);
    }
    try {
        // gilt isn't asked again here, because the empty file made above would itself look like a
        // change.
        if (kommtWieder)
            ErsetzeDatei(pfad, AlsBytes(inhalt), Schreibschutz::Uebergehen);
        else if (!TauscheDatei(pfad, AlsBytes(inhalt), schutz, gilt))
            throw wechsel;
    } catch (const Ausnahme&) {
        // Otherwise a failed write would leave an empty file where there was none.
        if (kommtWieder)
            Loesche(ort);
        throw;
    }
}

/// That of a file which was just written. Programs that wait for that may have written it again since: then
/// it is none of ours.
static Dateistand StandNach(const std::u16string& pfad, const std::string& inhalt) {
    const Dateistand eigener = Dateistand::Mit(inhalt), jetziger = Dateistand::Von(pfad, eigener);
    // With eigener as the known state, a later FolgeDateiAsync finds the other program's text to
    // be different.
    return jetziger.HaeltDasselbe(eigener) ? jetziger : eigener;
}

/// One after the other.
Aufgabe<> EditorDokument::SpeichereAsync(Schreibschutz schutz, std::optional<Dateistand> ueber) {
    // Each save gets its predecessor: of three, the third waits for the second, which waits for
    // the first. speicherung_ is the newest, and the caller gets the same task, with its failure.
    speicherung_ = SchreibeNach(speicherung_, schutz, ueber);
    return *speicherung_;
}

Aufgabe<> EditorDokument::SchreibeNach(std::optional<Aufgabe<>> vorige, Schreibschutz schutz,
                                       std::optional<Dateistand> ueber) {
    const Ref ich(this);
    if (vorige)
        co_await Erste(*vorige);
    // Comes before Stand() and Inhalt(), so that input still being composed is part of what is
    // written.
    editor_->UebernimmKomposition();
    const int64_t stand = Stand();
    const auto schreibe = [pfad = pfad_, inhalt = Inhalt(), schutz, rechte = stand_.Rechte, ueber] {
        Schreibe(pfad, inhalt, schutz, rechte, ueber);
        return StandNach(pfad, inhalt);
    };
    // If writing fails, the co_await throws and both stand_ and the edited mark stay as they were.
    stand_ = co_await ImHintergrundAsync(schreibe);
    // stand counts the text, stand_ describes the file. If it was 7 when the content was taken and
    // is 8 now, the document remains edited.
    SetzeStand(Stand() != stand, false); // the user may have typed on
}

// Takes the text now and leaves the writing to whoever calls the result, who needs neither the
// editor nor this document for it. The text is shared, so copying the function doesn't copy it.
std::function<void()> EditorDokument::Rettung() {
    if (!Kopie)
        Kopie = std::make_shared<Rettungskopie>();
    return [kopie = Kopie, pfad = pfad_, stand = Stand(),
            text = std::make_shared<Dateitext>(Dateitext{
                .Text = editor_->Text(), .HatMarke = hatMarke_, .Stand = stand_, .Ort = Schreibort})] {
        kopie->Lege(pfad, stand, *text);
    };
}

Aufgabe<> EditorDokument::RuheAsync() {
    const Ref ich(this);
    // A loop, since another save may have joined the chain during the wait.
    while (Speichert())
        co_await Erste(*speicherung_);
}

} // namespace Tervan::Studio::App
