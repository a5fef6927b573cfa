#include "app/fenster/Dokumente.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/Nebenbei.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/BeitragsRegister.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/controls/andocken/DockManager.h"

namespace Tervan::Studio::App {

using UI::Controls::CodeEditor;

constexpr std::u16string_view Speichern = u"Speichern", NichtSpeichern = u"Nicht speichern",
                              Abbrechen = u"Abbrechen";

static std::vector<std::u16string> Speicherfrage() {
    return {std::u16string(Speichern), std::u16string(NichtSpeichern), std::u16string(Abbrechen)};
}

void Dokumente::Aufbau() {
    studio_.Biete({.Id = u"studio.ausschneiden"}, [this] { Bearbeite(&CodeEditor::Cut); });
    studio_.Biete({.Id = u"studio.kopieren"}, [this] { Bearbeite(&CodeEditor::Copy); });
    studio_.Biete({.Id = u"studio.einfuegen"}, [this] { Bearbeite(&CodeEditor::Paste); });
    studio_.Biete({.Id = u"studio.dateiOeffnen"}, this, &Dokumente::OeffneAsync);
    studio_.Biete({.Id = u"studio.speichern"}, this, &Dokumente::SpeichereAktivesAsync);
    studio_.Biete({.Id = u"studio.alleSpeichern"}, this, &Dokumente::SpeichereAlleAsync);
    studio_.Biete({.Id = u"studio.schliessen"}, this, &Dokumente::SchliesseAktives);
}

// Which are open ---------------------------------------------------------------------------------

std::vector<Ref<EditorDokument>> Dokumente::Alle() const {
    std::vector<Ref<EditorDokument>> editoren;
    for (UI::Controls::DockContent* inhalt : studio_.Andockung().Contents())
        if (auto* editor = Als<EditorDokument>(inhalt))
            editoren.emplace_back(editor);
    return editoren;
}

std::vector<Ref<EditorDokument>> Dokumente::Geaenderte() const {
    auto editoren = Alle();
    std::erase_if(editoren, [](const auto& editor) { return !editor->Geaendert(); });
    return editoren;
}

Ref<EditorDokument> Dokumente::Aktives() const {
    return Ref(Als<EditorDokument>(studio_.Andockung().ActiveDocument()));
}

Ref<EditorDokument> Dokumente::Finde(std::u16string_view pfad) const {
    return Ref(Als<EditorDokument>(studio_.Andockung().Find(EditorDokument::IdVon(Pfad::Voll(pfad)))));
}

void Dokumente::Bearbeite(bool (CodeEditor::*befehl)()) {
    if (const auto dokument = Aktives())
        (dokument->Editor().*befehl)();
}

// Opening -----------------------------------------------------------------------------------------

Aufgabe<> Dokumente::OeffneAsync(Argumente argumente) {
    std::optional<std::u16string> datei;
    if (!argumente.empty())
        datei = argumente[0];
    else
        datei =
            co_await Dialoge::DateiAsync(studio_.Fenster(), u"Datei öffnen", studio_.Ordner().Startordner());
    if (datei)
        Oeffne(*datei);
}

Ref<EditorDokument> Dokumente::Oeffne(std::u16string_view pfad) {
    auto dokument = Finde(pfad);
    if (!dokument) {
        try {
            dokument = EditorDokument::Lies(pfad);
        } catch (const Ausnahme& fehler) {
            studio_.Melde(u"Allgemein", Verbinde(Pfad::Voll(pfad), u": ", fehler.Nachricht()));
            Nebenbei(Dialoge::MeldungAsync(studio_.Fenster(), MeldungsArt::Fehler,
                                           u"Die Datei lässt sich nicht öffnen.\n" + fehler.Nachricht()));
            return nullptr;
        }
        dokument->Closing += [this](UI::Controls::DockContent& d, UI::CancelEventArgs& e) {
            BeimSchliessen(static_cast<EditorDokument&>(d), e);
        };
        dokument->Closed += [this](UI::Controls::DockContent& d) {
            auto& dokument = static_cast<EditorDokument&>(d);
            if (dokument.Anbindung)
                dokument.Anbindung->Dispose();
            studio_.DokumentGeschlossen(dokument);
        };
        BindeSprache(*dokument);
        studio_.HaengeKontextmenue(
            dokument->Editor(),
            [this] { return studio_.Beitraege().Menue(u"kontext/editor", studio_.Kontext()); },
            [this](const std::u16string& befehl) { studio_.FuehreAus(befehl); });
        studio_.DokumentGeoeffnet(*dokument);
        Nebenbei(studio_.Erweiterungen().DateiGeoeffnetAsync(dokument->Pfad()));
    }
    studio_.Zeige(dokument);
    return dokument;
}

void Dokumente::BindeSprache(EditorDokument& dokument) {
    const SprachBeitrag* sprache = studio_.Erweiterungen().Sprachen()->NachPfad(dokument.Pfad());
    if (!sprache)
        return;
    if (const auto farben = SprachAnbindung::Hervorhebung(*sprache))
        dokument.Editor().SetLanguage(farben);
    dokument.Anbindung = Neu<SprachAnbindung>(dokument.Editor(), dokument.Pfad(), *sprache,
                                              Ref(&studio_.Sprachen()), Ref(&studio_.Diagnosen()));
}

void Dokumente::Springe(const std::u16string& uri, const Global::Lsp::Range& bereich) {
    const auto pfad = Dateiuri::Pfad(uri);
    const auto dokument = pfad ? Oeffne(*pfad) : nullptr;
    if (!dokument)
        return;
    const int32_t ort = dokument->Editor().Document().Index({bereich.Start.Line, bereich.Start.Character});
    dokument->Editor().Waehle(ort, ort, true);
}

// Saving --------------------------------------------------------------------------------------------

Aufgabe<> Dokumente::SpeichereAktivesAsync() {
    if (const auto dokument = Aktives())
        co_await SpeichereAsync(dokument);
}

Aufgabe<> Dokumente::SpeichereAlleAsync() {
    for (const auto& dokument : Geaenderte())
        co_await SpeichereAsync(dokument);
}

Aufgabe<bool> Dokumente::SpeichereAsync(Ref<EditorDokument> dokument) {
    const auto fenster = studio_.Fenster();
    const std::u16string name(Pfad::Name(dokument->Pfad()));
    auto ueberschreiben = [&](std::u16string_view weshalb) -> Aufgabe<bool> {
        const std::vector<std::u16string> knoepfe{u"Überschreiben", std::u16string(Abbrechen)};
        co_return co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, Verbinde(name, weshalb),
                                                 knoepfe) == knoepfe[0];
    };
    auto schutz = Schreibschutz::Achten;
    if (!dokument->NurLesend() && dokument->IstFremdGeaendert() &&
        !co_await ueberschreiben(u" wurde von einem anderen Programm geändert."))
        co_return false;
    if (!dokument->NurLesend() && IstSchreibgeschuetzt(dokument->Pfad())) {
        if (!co_await ueberschreiben(u" ist schreibgeschützt."))
            co_return false;
        schutz = Schreibschutz::Uebergehen;
    }
    std::u16string fehler;
    try {
        if (!dokument->Speichere(schutz))
            co_return false;
        if (dokument->Anbindung)
            dokument->Anbindung->Gespeichert();
        studio_.SetzeZustand(u"Gespeichert: " + name);
        co_return true;
    } catch (const Ausnahme& e) {
        fehler = e.Nachricht();
    }
    co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler,
                                   Verbinde(dokument->Pfad(), u" liess sich nicht speichern.\n", fehler));
    co_return false;
}

void Dokumente::UebernimmFremdes() {
    for (const auto& dokument : Alle()) {
        if (dokument->Geaendert() || !dokument->IstFremdGeaendert())
            continue;
        try {
            dokument->LiesNeu();
        } catch (const Ausnahme& fehler) {
            studio_.Melde(u"Allgemein", Verbinde(dokument->Pfad(), u": ", fehler.Nachricht()));
        }
    }
}

// Closing -------------------------------------------------------------------------------------------

void Dokumente::SchliesseAktives() {
    if (const auto dokument = studio_.Andockung().ActiveDocument())
        dokument->Close();
}

void Dokumente::BeimSchliessen(EditorDokument& dokument, UI::CancelEventArgs& e) {
    if (!dokument.Geaendert() || dokument.SchliessenBestaetigt)
        return;
    e.Cancel = true;
    Nebenbei(FrageSpeichernAsync(Ref(&dokument)));
}

Aufgabe<> Dokumente::FrageSpeichernAsync(Ref<EditorDokument> dokument) {
    const auto fenster = studio_.Fenster();
    const auto antwort = co_await Dialoge::MeldungAsync(
        fenster, MeldungsArt::Warnung,
        Verbinde(u"Änderungen an ", Pfad::Name(dokument->Pfad()), u" speichern?"), Speicherfrage());
    if (!antwort || antwort == Abbrechen)
        co_return;
    if (antwort == Speichern && !co_await SpeichereAsync(dokument))
        co_return;
    dokument->SchliessenBestaetigt = true;
    dokument->Close();
}

Aufgabe<bool> Dokumente::DuerfenSchliessenAsync() {
    const auto fenster = studio_.Fenster();
    const auto geaenderte = Geaenderte();
    if (geaenderte.empty())
        co_return true;
    std::u16string namen;
    for (const auto& dokument : geaenderte)
        namen += (namen.empty() ? u"" : u", ") + std::u16string(Pfad::Name(dokument->Pfad()));
    const auto antwort = co_await Dialoge::MeldungAsync(
        fenster, MeldungsArt::Warnung, Verbinde(u"Änderungen speichern an: ", namen, u"?"), Speicherfrage());
    if (!antwort || antwort == Abbrechen)
        co_return false;
    if (antwort == Speichern)
        for (const auto& dokument : geaenderte)
            if (!co_await SpeichereAsync(dokument))
                co_return false;
    co_return true;
}

} // namespace Tervan::Studio::App
