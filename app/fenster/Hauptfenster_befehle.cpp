/*
 * Registers the window's own commands under string ids and carries out several of them. Each
 * registration ends in Biete, which takes title, category and symbol from the contributed command
 * entry and adds such an entry first if there is none; KernAsync and Kern are thin layers over it
 * for commands given by id alone. A menu, button or palette entry later calls FuehreAus with the
 * id, and the handler runs on the window. LadeNeu and Neustart share neuLaden_ with the closing of
 * the window: the flag is set before Close and counts only once beendet_ holds, too.
 */
#include "app/fenster/Dialoge.h"
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "app/kern/StudioManifest.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "ui/core/dienste/Datei.h"

namespace Tervan::Studio::App {

// The started command goes to Nebenbei, so a click handler that calls this returns without waiting
// for its end.
void Hauptfenster::FuehreAus(const std::u16string& befehl) { Nebenbei(befehle_->AusfuehrenAsync(befehl)); }

// What gets registered holds the window weakly and takes a strong reference for the length of one
// run. A command called after the window is gone does nothing, while a running one keeps the
// window alive across its waits.
void Hauptfenster::Biete(const Befehlsangabe& befehl, Befehlshandler handler) {
    if (!beitraege_->Befehl(befehl.Id))
        Erklaere(befehl);
    // Looked up a second time because Erklaere may have added the entry just now.
    const BefehlsBeitrag& beitrag = *beitraege_->Befehl(befehl.Id);
    befehle_->Registriere({.Id = beitrag.Id,
                           .Titel = beitrag.Titel,
                           .Kategorie = beitrag.Kategorie,
                           .Symbol = beitrag.Symbol,
                           .Ausfuehren = [handler = std::move(handler), ich = Schwach<Hauptfenster>(this)](
                                             Argumente argumente) -> Aufgabe<> {
                               if (const auto fenster = ich.Hole())
                                   co_await handler(std::move(argumente));
                           }});
}

/// What the manifest would say, if it knew the command.
void Hauptfenster::Erklaere(const Befehlsangabe& befehl) {
    // An empty title means the caller gave only an id, as KernAsync does. A mistyped id therefore
    // fails here, at registration, and not at the first click.
    if (befehl.Titel.empty())
        throw InvalidOperationException(Verbinde(u"Den Befehl „", befehl.Id, u"“ gibt es nicht."));
    Manifest manifest{.Id = StudioManifest().Id};
    // The binding must name each part of Beitraege, so a new field there stops this from compiling
    // until it is listed here. Only commands, menus and shortcuts are filled; the other parts stay
    // empty.
    auto& [befehle, menues, leisten, kuerzel, ansichten, einstellungen, sprachen, debugger] =
        manifest.Beitraege;
    befehle = {{befehl.Id, befehl.Titel, befehl.Kategorie, {}, befehl.Freigabe}};
    // Menu place and shortcut are optional: an empty string leaves that part of the manifest
    // empty, and the command can still be run by its id.
    if (!befehl.Menue.empty())
        menues = {{befehl.Menue, befehl.Id, befehl.Gruppe, {}}};
    if (!befehl.Taste.empty())
        kuerzel = {{befehl.Id, befehl.Taste, {}}};
    // Problems with the entry go to the output and don't stop the registration.
    for (const auto& problem : beitraege_->Fuege(manifest))
        Melde(u"Erweiterungen", problem);
}

// The handler is a plain function pointer, so a lambda passed here may capture nothing. It gets
// the window as a parameter instead: a coroutine copies its parameters into its frame, and the Ref
// keeps the window alive until the handler has ended.
void Hauptfenster::KernAsync(std::u16string_view id, Aufgabe<> (*handler)(Ref<Hauptfenster>, Argumente)) {
    Biete({.Id = std::u16string(id)},
          [this, handler](Argumente argumente) { return handler(Ref(this), std::move(argumente)); });
}

// Wraps a synchronous handler. It is a template argument so that the inner lambda needs no capture
// and still converts to the function pointer KernAsync asks for. std::invoke takes member
// functions as well as lambdas with a window parameter; a returned value, such as that of
// VerwalteErweiterungen, is dropped.
template <auto Handler>
void Hauptfenster::Kern(std::u16string_view id) {
    KernAsync(id, [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        std::invoke(Handler, *ich);
        co_return;
    });
}

// MeldeSprachbefehleAn does more than register: it also creates bearbeitungen_, which renaming and
// the edits sent by language servers need.
void Hauptfenster::MeldeKernbefehleAn() {
    MeldeSprachbefehleAn();
    MeldeAufgabenbefehleAn();
    MeldeDateibefehleAn();
    MeldeAnsichtsbefehleAn();
}

// Files -----------------------------------------------------------------------------------------------

void Hauptfenster::MeldeDateibefehleAn() {
    // Without an editor in front, this and the next two commands do nothing; no message appears.
    Kern<[](Hauptfenster& ich) {
        if (const auto editor = ich.AktiverEditor())
            editor->Editor().Cut();
    }>(u"studio.ausschneiden");
    Kern<[](Hauptfenster& ich) {
        if (const auto editor = ich.AktiverEditor())
            editor->Editor().Copy();
    }>(u"studio.kopieren");
    Kern<[](Hauptfenster& ich) {
        if (const auto editor = ich.AktiverEditor())
            editor->Editor().Paste();
    }>(u"studio.einfuegen");
    KernAsync(u"studio.textKopieren", [](Ref<Hauptfenster> ich, Argumente argumente) -> Aufgabe<> {
        // Counted in UTF-16 units: a text of exactly 1'048'576 units is still copied, one unit
        // more and the call is ignored, just as it is without a clipboard or an argument.
        constexpr size_t Hoechstens = 1'048'576;
        auto* ablage = UI::Eingabe::EingabeVerwaltung::Von(*ich)->Zwischenablage;
        if (ablage && !argumente.empty() && argumente[0].size() <= Hoechstens)
            ablage->SchreibeText(argumente[0]);
        co_return;
    });

    KernAsync(u"studio.ordnerOeffnen", [](Ref<Hauptfenster> ich, Argumente argumente) -> Aufgabe<> {
        std::optional<std::u16string> ordner;
        // A given argument is taken as the path and skips the dialog. Only the dialog can leave
        // the value empty, namely when no folder was chosen.
        if (!argumente.empty())
            ordner = argumente[0];
        else
            ordner = co_await Dialoge::OrdnerAsync(ich, u"Ordner öffnen", ich->Startordner());
        if (!ordner)
            co_return;
        // Checked for both sources, so a path that is missing or names a file ends in the message
        // and leaves the workspace as it was.
        if (ArtVon(*ordner) == Dateiart::Ordner)
            ich->arbeitsbereich_.Oeffne(*ordner);
        else
            co_await Dialoge::MeldungAsync(ich, MeldungsArt::Fehler, u"Den Ordner gibt es nicht: " + *ordner);
    });
    // No folder is expressed as an empty path; Startordner and the context key for an open folder
    // test for just that.
    Kern<[](Hauptfenster& ich) { ich.arbeitsbereich_.Oeffne({}); }>(u"studio.ordnerSchliessen");
    KernAsync(u"studio.dateiOeffnen", [](Ref<Hauptfenster> ich, Argumente argumente) -> Aufgabe<> {
        std::optional<std::u16string> datei;
        if (!argumente.empty())
            datei = argumente[0];
        else
            datei = co_await Dialoge::DateiAsync(ich, u"Datei öffnen", ich->Startordner());
        // The result needs no check, since OeffneDatei reports a failed read itself.
        if (datei)
            ich->OeffneDatei(*datei);
    });
    KernAsync(u"studio.speichern", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        if (const auto editor = ich->AktiverEditor())
            co_await ich->SpeichereAsync(editor);
    });
    KernAsync(u"studio.alleSpeichern", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        // Geaenderte returns a list of references of its own, so documents may close while a
        // dialog waits. A save that fails or is refused doesn't stop the others here, unlike in
        // DarfSchliessenAsync.
        for (const auto& editor : ich->Geaenderte())
            co_await ich->SpeichereAsync(editor);
    });
    Kern<[](Hauptfenster& ich) {
        // For an editor, Close raises Closing, and DokumentSchliesst asks about unsaved changes
        // there.
        if (const auto dokument = ich.anordnung_->Manager->ActiveDocument())
            dokument->Close();
    }>(u"studio.schliessen");
    Kern<[](Hauptfenster& ich) { ich.Close(); }>(u"studio.beenden");
}

/// Where the user is likely to look for a file; with a separator at the end.
std::u16string Hauptfenster::Startordner() const {
    // A separator that is already there is taken off before one is added, so "/a/b" and "/a/b/"
    // both give "/a/b/". Without an open folder the home folder serves.
    const auto& ordner = arbeitsbereich_.Ordner();
    return std::u16string(Pfad::OhneEndtrenner(ordner.empty() ? Heimordner() : ordner)) + u"/";
}

// Tasks -----------------------------------------------------------------------------------------------

void Hauptfenster::MeldeAufgabenbefehleAn() {
    // This lambda is no coroutine; it hands on the task it gets. The window stays alive meanwhile
    // because the wrapper made in Biete holds it until the task has ended.
    KernAsync(u"erstellen.erstellen", [](Ref<Hauptfenster> ich, Argumente) {
        return Aufgabenwerk::ErstelleAsync(ich->aufgaben_, u"erstellen");
    });
    KernAsync(u"erstellen.neu", [](Ref<Hauptfenster> ich, Argumente) {
        return Aufgabenwerk::ErstelleAsync(ich->aufgaben_, u"neuErstellen");
    });
    KernAsync(u"erstellen.bereinigen", [](Ref<Hauptfenster> ich, Argumente) {
        return Aufgabenwerk::ErstelleAsync(ich->aufgaben_, u"bereinigen");
    });
    KernAsync(u"test.alle", [](Ref<Hauptfenster> ich, Argumente) {
        return Aufgabenwerk::ErstelleAsync(ich->aufgaben_, u"testen");
    });
    KernAsync(u"aufgaben.ausfuehren", [](Ref<Hauptfenster> ich, Argumente a) {
        // Both arguments are needed to run a named task. With none or just one, the call goes to
        // ErstelleAsync with an empty name, and a single argument is ignored.
        return a.size() < 2 ? Aufgabenwerk::ErstelleAsync(ich->aufgaben_, {})
                            : Aufgabenwerk::FuehreBenannteAusAsync(ich->aufgaben_, a[0], a[1]);
    });
    KernAsync(u"starten.profilWaehlen", [](Ref<Hauptfenster> ich, Argumente a) -> Aufgabe<> {
        // Here, too, a single argument counts as none, and the user is asked for the profile.
        if (a.size() < 2)
            co_await Aufgabenwerk::WaehleProfilAsync(ich->aufgaben_);
        else
            ich->aufgaben_->WaehleProfil(a[0], a[1]);
    });
    Kern<[](Hauptfenster& ich) { ich.aufgaben_->BrecheAufgabenAb(); }>(u"erstellen.abbrechen");
    KernAsync(u"starten.ohneDebuggen", [](Ref<Hauptfenster> ich, Argumente) {
        return Aufgabenwerk::StarteOhneDebuggenAsync(ich->aufgaben_);
    });
}

// Views -----------------------------------------------------------------------------------------------

void Hauptfenster::MeldeAnsichtsbefehleAn() {
    Kern<&Hauptfenster::ZeigePalette>(u"studio.befehlspalette");
    BieteWerkzeugeAn();
    Kern<[](Hauptfenster& ich) { ich.anordnung_->BaueStandard(); }>(u"studio.anordnungZuruecksetzen");
    Kern<&Hauptfenster::SchalteThemaUm>(u"studio.thema.umschalten");
    Kern<&Hauptfenster::ZeigeErweiterungen>(u"studio.erweiterungen.zeigen");
    Kern<&Hauptfenster::VerwalteErweiterungen>(u"studio.erweiterungenVerwalten");
    // The management window is opened or refreshed first, because the installation runs on it.
    // Without an argument it gets an empty source.
    KernAsync(u"studio.erweiterungInstallieren", [](Ref<Hauptfenster> ich, Argumente a) {
        return ErweiterungsFenster::InstalliereAsync(ich->VerwalteErweiterungen(),
                                                     a.empty() ? std::u16string() : a[0]);
    });
    Kern<&Hauptfenster::LadeNeu>(u"studio.neuLaden");
    KernAsync(u"studio.info", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        co_await Dialoge::MeldungAsync(ich, MeldungsArt::Info,
                                       Verbinde(u"Tervan.Studio ", StudioManifest().Version,
                                                u"\nEine IDE mit Tervan.UI für Windows, Linux und macOS."));
    });
}

void Hauptfenster::BieteWerkzeugeAn() {
    // Each kind of tool window that names a command gets one that shows it. Title, shortcut and
    // menu place are passed along, so Erklaere can add the command if no manifest has it. The
    // handler keeps the pointer to the kind, so the entries of Arten must outlive the
    // registration.
    for (const Werkzeugart* art : Anordnung::Arten()) {
        const Werkzeugangabe& a = art->Angabe;
        if (!a.Befehl.empty())
            Biete({.Id = a.Befehl,
                   .Titel = a.Titel,
                   .Kategorie = u"Ansicht",
                   .Taste = a.Taste,
                   .Menue = u"hauptmenue/ansicht",
                   .Gruppe = u"3_fenster@9"},
                  [this, art](Argumente) -> Aufgabe<> {
                      Werkzeugfenster& fenster = HoleWerkzeug(art->Klasse());
                      // Prepared before it is shown.
                      fenster.BereiteVor();
                      Zeige(Ref(&fenster));
                      co_return;
                  });
    }
}

void Hauptfenster::SchalteThemaUm() {
    // Flipped first, since SetzeThema reads it. What is stored is a fixed choice: if the setting
    // was "system", the window no longer follows the system after this.
    dunkel_ = !dunkel_;
    SetzeThema();
    einstellungen_->Setze(u"studio.thema", dunkel_ ? u"dunkel" : u"hell");
    SpeichereEinstellungen();
}

// Failure ends in a message and not in an exception, because BeendeDiensteAsync calls this too: an
// exception there would skip the ending of the services, and the window would stay open.
void Hauptfenster::SpeichereEinstellungen() {
    try {
        einstellungen_->Speichere();
    } catch (const Ausnahme& fehler) {
        Melde(u"Allgemein",
              Verbinde(u"Die Einstellungen liessen sich nicht speichern: ", fehler.Nachricht()));
    }
}

Ref<ErweiterungsFenster> Hauptfenster::VerwalteErweiterungen() {
    Ref<ErweiterungsFenster> fenster(
        Als<ErweiterungsFenster>(anordnung_->Manager->Find(u"studio.erweiterungen")));
    // An open management window is found by its id and refreshed, so a second one isn't made. A
    // new one gets the last of the extension folders in the options, {a, b} giving b, or the one
    // below the configuration if none is set.
    if (fenster)
        fenster->Aktualisiere();
    else
        fenster = Neu<ErweiterungsFenster>(*this, erweiterungen_, *schalter_,
                                           optionen_.Erweiterungsordner.empty()
                                               ? Pfad::Verbinde(optionen_.Konfiguration, u"erweiterungen")
                                               : optionen_.Erweiterungsordner.back());
    Zeige(fenster);
    return fenster;
}

void Hauptfenster::LadeNeu() {
    // If the options bring a restart of their own, it runs and the window stays open. Otherwise
    // the wish is noted and the window closes; SchliesseAsync takes the note back if the user
    // refuses, so a later ordinary close doesn't reload.
    if (optionen_.Neustart)
        return Nebenbei(optionen_.Neustart());
    neuLaden_ = true;
    Close();
}

std::optional<std::vector<std::u16string>> Hauptfenster::Neustart() const {
    // Has a value only after a finished close that was meant as a reload. An empty list is a
    // value, too: reload, but with nothing to open again.
    return neuLaden_ && beendet_ ? std::optional(wiederzuoeffnende_) : std::nullopt;
}

void Hauptfenster::ZeigeErweiterungen() {
    for (const Manifest& m : erweiterungen_->Manifeste())
        Melde(u"Erweiterungen",
              Verbinde(m.Name, u" (", m.Id, u" ", m.Version, u") – ",
                       host_->IstAktiv(m.Id) ? u"aktiv" : u"nicht geladen", u" – ", m.Ordner));
    Ausgabe().Waehle(u"Erweiterungen");
    Zeige(Ref(&Ausgabe()));
}

} // namespace Tervan::Studio::App
