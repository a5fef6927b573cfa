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

void Hauptfenster::FuehreAus(const std::u16string& befehl) { Nebenbei(befehle_->AusfuehrenAsync(befehl)); }

void Hauptfenster::KernAsync(std::u16string_view id, Aufgabe<> (*handler)(Ref<Hauptfenster>, Argumente)) {
    const auto& befehle = StudioManifest().Beitraege.Befehle;
    const auto beitrag = std::ranges::find(befehle, id, &BefehlsBeitrag::Id);
    if (beitrag == befehle.end())
        throw InvalidOperationException(Verbinde(u"Den Befehl „", id, u"“ gibt es nicht."));
    befehle_->Registriere(
        {.Id = beitrag->Id,
         .Titel = beitrag->Titel,
         .Kategorie = beitrag->Kategorie,
         .Symbol = beitrag->Symbol,
         .Ausfuehren = [handler, ich = Schwach<Hauptfenster>(this)](Argumente argumente) -> Aufgabe<> {
             if (auto fenster = ich.Hole())
                 return handler(std::move(fenster), std::move(argumente));
             return []() -> Aufgabe<> { co_return; }();
         }});
}

template <auto Handler>
void Hauptfenster::Kern(std::u16string_view id) {
    KernAsync(id, [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        std::invoke(Handler, *ich);
        co_return;
    });
}

void Hauptfenster::MeldeKernbefehleAn() {
    MeldeSprachbefehleAn();
    MeldeAufgabenbefehleAn();
    MeldeDateibefehleAn();
    MeldeAnsichtsbefehleAn();
}

// Files -----------------------------------------------------------------------------------------------

void Hauptfenster::MeldeDateibefehleAn() {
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
        constexpr size_t Hoechstens = 1'048'576;
        auto* ablage = UI::Eingabe::EingabeVerwaltung::Von(*ich)->Zwischenablage;
        if (ablage && !argumente.empty() && argumente[0].size() <= Hoechstens)
            ablage->SchreibeText(argumente[0]);
        co_return;
    });

    KernAsync(u"studio.ordnerOeffnen", [](Ref<Hauptfenster> ich, Argumente argumente) -> Aufgabe<> {
        std::optional<std::u16string> ordner;
        if (!argumente.empty())
            ordner = argumente[0];
        else
            ordner = co_await Dialoge::OrdnerAsync(ich, u"Ordner öffnen", ich->Startordner());
        if (!ordner)
            co_return;
        if (ArtVon(*ordner) == Dateiart::Ordner)
            ich->arbeitsbereich_.Oeffne(*ordner);
        else
            co_await Dialoge::MeldungAsync(ich, MeldungsArt::Fehler, u"Den Ordner gibt es nicht: " + *ordner);
    });
    Kern<[](Hauptfenster& ich) { ich.arbeitsbereich_.Oeffne({}); }>(u"studio.ordnerSchliessen");
    KernAsync(u"studio.dateiOeffnen", [](Ref<Hauptfenster> ich, Argumente argumente) -> Aufgabe<> {
        std::optional<std::u16string> datei;
        if (!argumente.empty())
            datei = argumente[0];
        else
            datei = co_await Dialoge::DateiAsync(ich, u"Datei öffnen", ich->Startordner());
        if (datei)
            ich->OeffneDatei(*datei);
    });
    KernAsync(u"studio.speichern", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        if (const auto editor = ich->AktiverEditor())
            co_await ich->SpeichereAsync(editor);
    });
    KernAsync(u"studio.alleSpeichern", [](Ref<Hauptfenster> ich, Argumente) -> Aufgabe<> {
        for (const auto& editor : ich->Geaenderte())
            co_await ich->SpeichereAsync(editor);
    });
    Kern<[](Hauptfenster& ich) {
        if (const auto dokument = ich.anordnung_->Manager->ActiveDocument())
            dokument->Close();
    }>(u"studio.schliessen");
    Kern<[](Hauptfenster& ich) { ich.Close(); }>(u"studio.beenden");
}

/// Where the user is likely to look for a file; with a separator at the end.
std::u16string Hauptfenster::Startordner() const {
    const auto& ordner = arbeitsbereich_.Ordner();
    return std::u16string(Pfad::OhneEndtrenner(ordner.empty() ? Heimordner() : ordner)) + u"/";
}

// Tasks -----------------------------------------------------------------------------------------------

void Hauptfenster::MeldeAufgabenbefehleAn() {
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
        return a.size() < 2 ? Aufgabenwerk::ErstelleAsync(ich->aufgaben_, {})
                            : Aufgabenwerk::FuehreBenannteAusAsync(ich->aufgaben_, a[0], a[1]);
    });
    KernAsync(u"starten.profilWaehlen", [](Ref<Hauptfenster> ich, Argumente a) -> Aufgabe<> {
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
    Kern<[](Hauptfenster& ich) {
        ich.fehler_->Aktualisiere();
        ich.Zeige(ich.fehler_);
    }>(u"studio.ansicht.fehlerliste");
    Kern<[](Hauptfenster& ich) { ich.Zeige(ich.ausgabe_); }>(u"studio.ansicht.ausgabe");
    Kern<[](Hauptfenster& ich) {
        if (ich.terminal_->IstLeer())
            ich.NeuesTerminal();
        ich.Zeige(ich.terminal_);
    }>(u"studio.ansicht.terminal");
    Kern<&Hauptfenster::NeuesTerminal>(u"terminal.neu");
    Kern<[](Hauptfenster& ich) { ich.Zeige(ich.eigenschaften_); }>(u"studio.ansicht.eigenschaften");
    Kern<[](Hauptfenster& ich) { ich.anordnung_->BaueStandard(); }>(u"studio.anordnungZuruecksetzen");
    Kern<&Hauptfenster::SchalteThemaUm>(u"studio.thema.umschalten");
    Kern<&Hauptfenster::ZeigeErweiterungen>(u"studio.erweiterungen.zeigen");
    Kern<&Hauptfenster::VerwalteErweiterungen>(u"studio.erweiterungenVerwalten");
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

Prozessstart Hauptfenster::Shell() const {
    Prozessstart start = Global::Terminal::Pseudokonsole::StandardShell();
    if (const auto shell = einstellungen_->LiesText(u"terminal.shell"); shell && !shell->empty()) {
        start.Programm = *shell;
        start.Argumente.clear();
    }
    start.Ordner = arbeitsbereich_.Ordner().empty() ? Heimordner() : arbeitsbereich_.Ordner();
    return start;
}

static std::u16string Kurzname(const Prozessstart& start) {
    std::u16string_view name = Pfad::Name(start.Programm);
    name.remove_suffix(Pfad::Endung(name).size());
    return std::u16string(name);
}

void Hauptfenster::NeuesTerminal() {
    const Prozessstart start = Shell();
    StarteImTerminal(Kurzname(start), start);
}

/// Where terminals are in sight, there is one. The keyboard stays where it is.
void Hauptfenster::BelebeTerminal() {
    const auto* gruppe = terminal_->Gruppe();
    if (!gruppe || gruppe->SelectedContent() != terminal_.get() || !terminal_->IstLeer())
        return;
    const Prozessstart start = Shell();
    terminal_->Oeffne(Kurzname(start), start);
}

void Hauptfenster::SchalteThemaUm() {
    dunkel_ = !dunkel_;
    SetzeThema();
    einstellungen_->Setze(u"studio.thema", dunkel_ ? u"dunkel" : u"hell");
    SpeichereEinstellungen();
}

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
    if (optionen_.Neustart)
        return Nebenbei(optionen_.Neustart());
    neuLaden_ = true;
    Close();
}

std::optional<std::vector<std::u16string>> Hauptfenster::Neustart() const {
    return neuLaden_ && beendet_ ? std::optional(wiederzuoeffnende_) : std::nullopt;
}

void Hauptfenster::ZeigeErweiterungen() {
    for (const Manifest& m : erweiterungen_->Manifeste())
        Melde(u"Erweiterungen",
              Verbinde(m.Name, u" (", m.Id, u" ", m.Version, u") – ",
                       host_->IstAktiv(m.Id) ? u"aktiv" : u"nicht geladen", u" – ", m.Ordner));
    ausgabe_->Waehle(u"Erweiterungen");
    Zeige(ausgabe_);
}

} // namespace Tervan::Studio::App
