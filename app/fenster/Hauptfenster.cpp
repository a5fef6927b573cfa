#include "app/fenster/Hauptfenster.h"

#include "app/fenster/Baustein.h"
#include "app/fenster/Nebenbei.h"
#include "app/kern/StudioManifest.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

using UI::Layout::Dock;
using UI::Layout::DockPanel;

constexpr std::u16string_view Allgemein = u"Allgemein", Erweiterungskanal = u"Erweiterungen";

Hauptfenster::Hauptfenster(StudioOptionen optionen) : optionen_(std::move(optionen)) {}

void Hauptfenster::Aufbau() {
    Window::Aufbau();
    SetWidth(1400);
    SetHeight(900);
    anordnung_ = Neu<Anordnung>(*this);
    RichteDiensteEin();
    RichteBeitraegeEin();
    RichteInhaltEin();
    RichteKontextEin();
    BaueMenues();
    arbeitsbereich_.Geaendert += {this, &Hauptfenster::OrdnerGewechselt};
    AktualisiereTitel();
    if (!optionen_.Arbeitsordner.empty() && ArtVon(optionen_.Arbeitsordner) == Dateiart::Ordner)
        arbeitsbereich_.Oeffne(optionen_.Arbeitsordner);
}

// Services ------------------------------------------------------------------------------------

namespace {

std::u16string Statustext(const SprachRegister& sprachen, std::u16string_view sprache,
                          std::u16string_view zustand) {
    if (zustand == u"startet")
        zustand = u"startet…";
    else if (zustand == u"neugestartet")
        zustand = u"neu gestartet";
    return Verbinde(sprachen.Anzeigename(sprache), u": ", zustand);
}

} // namespace

void Hauptfenster::RichteDiensteEin() {
    const auto& ordner = optionen_.Konfiguration;
    ui_ = std::make_shared<Oberflaeche>(*this, dispatcher_);
    try {
        LegeOrdnerAn(ordner);
    } catch (const Ausnahme& fehler) {
        Melde(Allgemein, fehler.Nachricht());
    }
    einstellungen_ = Neu<Einstellungen>(Pfad::Verbinde(ordner, u"einstellungen.json"));
    for (const auto& meldung : einstellungen_->Meldungen())
        Melde(Allgemein, meldung);
    schalter_.emplace(Pfad::Verbinde(ordner, u"erweiterungen.json"));
    if (!schalter_->Fehler().empty())
        Melde(Erweiterungskanal, schalter_->Fehler());

    host_ = Neu<HostAnschluss>(optionen_.Host, ui_, befehle_);
    erweiterungen_ = Neu<ErweiterungsVerwaltung>(befehle_, beitraege_, host_, einstellungen_);
    erweiterungen_->Meldung +=
        [ui = ui_](const std::u16string& text) { ui->Schreibe(Erweiterungskanal, text + u"\r\n"); };
    befehle_->Fehlgeschlagen += [ui = ui_](const std::u16string& id, const std::exception_ptr& fehler) {
        ui->Schreibe(Erweiterungskanal, Verbinde(u"Befehl „", id, u"“: ", Grund(fehler), u"\r\n"));
    };

    sprachen_ = Neu<SprachDienste>(ui_, diagnosen_);
    sprachen_->Einstellung = [e = einstellungen_](std::u16string_view schluessel) {
        return e->Roh(schluessel);
    };
    sprachen_->Verbinde(*host_, erweiterungen_->Sprachen());
    sprachen_->ZustandGeaendert += [this, ui = ui_, sprachen = erweiterungen_->Sprachen()](
                                       const std::u16string& sprache, const std::u16string& zustand,
                                       const std::optional<std::u16string>&) {
        ui->SetzeStatus(u"sprache." + sprache, Statustext(*sprachen, sprache, zustand));
        ui->Auf([this](IStudio&) { AktualisiereKontext(); });
    };
    aufgaben_ = Neu<Aufgabenwerk>(*this, host_, diagnosen_);
    ansichten_ = Neu<Erweiterungsansichten>(*this);
}

/// The studio's own come first, so nobody can take their names.
void Hauptfenster::RichteBeitraegeEin() {
    for (const auto& problem : beitraege_->Fuege(StudioManifest()))
        Melde(Erweiterungskanal, problem);
    for (const auto& einstellung : StudioManifest().Beitraege.Einstellungen)
        einstellungen_->SetzeVorgabe(einstellung.Schluessel, einstellung.Vorgabe);
    MeldeKernbefehleAn();
    anordnung_->MacheAnfaengliche();
    for (const Bausteinart* art : Bausteinart::Alle())
        bausteine_.push_back(art->Erzeuge(*this));
    erweiterungen_->Lade(optionen_.Erweiterungsordner, &*schalter_);
    WaehleThema();
}

// The window ------------------------------------------------------------------------------------

void Hauptfenster::RichteInhaltEin() {
    RichteAnordnungEin();
    zustand_->SetContent(u"Bereit");
    zustand_->SetSpring(true);
    statusleiste_->Items().Add(zustand_);

    for (UIElement* leiste : {static_cast<UIElement*>(menue_.get()), static_cast<UIElement*>(leiste_.get())})
        DockPanel::SetDock(*leiste, Dock::Top);
    DockPanel::SetDock(*palette_, Dock::Top);
    DockPanel::SetDock(*statusleiste_, Dock::Bottom);
    auto rahmen = Neu<DockPanel>();
    for (const Ref<UIElement>& teil : {Ref<UIElement>(palette_), Ref<UIElement>(menue_),
                                       Ref<UIElement>(leiste_), Ref<UIElement>(statusleiste_)})
        rahmen->FuegeHinzu(teil);
    rahmen->FuegeHinzu(anordnung_->Manager);
    SetContent(Ref<Objekt>(rahmen));

    palette_->ItemInvoked +=
        [this](UI::Controls::CommandPalette&, UI::Controls::CommandPaletteItem&) { SetzeZustand(u"Bereit"); };
    AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        e.Handled = e.Handled || tasten_.Verarbeite(e);
    });
    Abonniere(IsActiveProperty, Rueckruf<>(this, &Hauptfenster::PruefeFremdeAenderungen));
}

// Where everything stands -------------------------------------------------------------------------

std::u16string Hauptfenster::Anordnungsdatei() const {
    return Pfad::Verbinde(optionen_.Konfiguration, u"anordnung.json");
}

void Hauptfenster::RichteAnordnungEin() {
    ansichten_->Stelle(*anordnung_);
    anordnung_->BaueStandard();
    LadeAnordnung();
    AktualisiereKontext();
    anordnung_->Manager->ActiveContentChanged += [this](UI::Controls::DockManager&) {
        AktualisiereKontext();
        AktivGewechselt();
    };
}

void Hauptfenster::LadeAnordnung() {
    if (ArtVon(Anordnungsdatei()) != Dateiart::Datei)
        return;
    constexpr int64_t Hoechstens = 1 << 20;
    std::vector<std::u16string> meldungen;
    try {
        const Bytes text = LiesDatei(Anordnungsdatei(), Hoechstens);
        meldungen = anordnung_->Lade({reinterpret_cast<const char*>(text.data()), text.size()});
    } catch (const Ausnahme& fehler) {
        meldungen.push_back(fehler.Nachricht());
    }
    for (const auto& meldung : meldungen)
        Melde(Allgemein, Verbinde(u"Die Fensteranordnung liess sich nicht laden: ", meldung));
}

void Hauptfenster::SpeichereAnordnung() {
    const std::string text = anordnung_->Manager->SaveLayout();
    try {
        ErsetzeDatei(Anordnungsdatei(), {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    } catch (const Ausnahme& fehler) {
        Melde(Allgemein, Verbinde(u"Die Fensteranordnung liess sich nicht speichern: ", fehler.Nachricht()));
    }
}

void Hauptfenster::ZeigeNebenbei(UI::Controls::DockContent& inhalt) const {
    if (auto* gruppe = inhalt.Gruppe())
        gruppe->SetSelectedContent(Ref(&inhalt));
    else
        anordnung_->Manager->Show(Ref(&inhalt));
}

void Hauptfenster::SetzeZustand(std::u16string_view text) { zustand_->SetContent(std::u16string(text)); }

void Hauptfenster::SetzeStatus(const std::u16string& id, std::u16string_view text) {
    auto eintrag = status_.find(id);
    if (text.empty()) {
        if (eintrag == status_.end())
            return;
        statusleiste_->Items().Remove(eintrag->second);
        status_.erase(eintrag);
        return;
    }
    if (eintrag == status_.end()) {
        eintrag = status_.emplace(id, Neu<UI::Controls::StatusBarItem>()).first;
        statusleiste_->Items().Add(eintrag->second);
    }
    eintrag->second->SetContent(std::u16string(text));
}

void Hauptfenster::Melde(std::u16string_view kanal, std::u16string_view text) {
    Ausgabe().Schreibe(kanal, Verbinde(text, u"\r\n"));
}

void Hauptfenster::AktualisiereTitel() {
    const auto& ordner = arbeitsbereich_.Ordner();
    SetTitle(ordner.empty() ? std::u16string(u"Tervan.Studio")
                            : Verbinde(Pfad::Name(Pfad::OhneEndtrenner(ordner)), u" – Tervan.Studio"));
}

void Hauptfenster::OrdnerGewechselt() {
    const std::u16string ordner = arbeitsbereich_.Ordner();
    AktualisiereTitel();
    host_->MeldeArbeitsordner(ordner);
    sprachen_->SetzeArbeitsordner(ordner);
    AktualisiereKontext();
    einstellungen_->WechsleArbeitsbereich(arbeitsbereich_.Einstellungsdatei());
    aufgaben_->OrdnerGewechselt();
    Nebenbei(erweiterungen_->ArbeitsordnerGeoeffnetAsync(ordner));
}

/// Whatever goes wrong with them, the studio goes on.
Aufgabe<> Hauptfenster::StarteErweiterungenAsync() {
    constexpr int64_t Frist = 10'000;
    Ref<Hauptfenster> ich(this);
    Begonnen();
    SetzeZustand(u"Erweiterungen werden geladen…");
    const auto start = erweiterungen_->StarteAsync(arbeitsbereich_.Ordner());
    if (co_await Erste(start, Verzoegerung(Frist)) != 0)
        Melde(Erweiterungskanal, u"Die Erweiterungen brauchen lange; das Studio wartet nicht auf sie.");
    else if (start.Fehler())
        Melde(Erweiterungskanal, Grund(start.Fehler()));
    else
        co_await Erweiterungsansichten::LadeBaeumeAsync(ansichten_);
    ansichten_->LadeSeiten();
    aufgaben_->Plane();
    SetzeZustand(u"Bereit");
}

} // namespace Tervan::Studio::App
