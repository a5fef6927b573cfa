#include "app/fenster/Hauptfenster.h"

#include "app/fenster/Nebenbei.h"
#include "app/kern/StudioManifest.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using UI::Layout::Dock;
using UI::Layout::DockPanel;

constexpr std::u16string_view Allgemein = u"Allgemein", Erweiterungskanal = u"Erweiterungen";

namespace {

Ref<UI::Controls::DockPane> Eigenschaften() {
    auto text = Neu<UI::Controls::TextBlock>();
    text->SetText(u"Keine Auswahl");
    text->SetMargin({8, 8, 8, 8});
    return UI::Controls::DockPane::Mit(u"studio.eigenschaften", u"Eigenschaften", text);
}

} // namespace

Hauptfenster::Hauptfenster(StudioOptionen optionen)
    : optionen_(std::move(optionen)), eigenschaften_(Eigenschaften()) {}

void Hauptfenster::Aufbau() {
    Window::Aufbau();
    SetWidth(1400);
    SetHeight(900);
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
    sprachen_->ZustandGeaendert += [ui = ui_, sprachen = erweiterungen_->Sprachen()](
                                       const std::u16string& sprache, const std::u16string& zustand,
                                       const std::optional<std::u16string>&) {
        ui->SetzeStatus(u"sprache." + sprache, Statustext(*sprachen, sprache, zustand));
        ui->Auf([](Hauptfenster& fenster) { fenster.AktualisiereKontext(); });
    };
    aufgaben_ = Neu<Aufgabenwerk>(*this, host_, diagnosen_);
}

/// The studio's own come first, so nobody can take their names.
void Hauptfenster::RichteBeitraegeEin() {
    for (const auto& problem : beitraege_->Fuege(StudioManifest()))
        Melde(Erweiterungskanal, problem);
    for (const auto& einstellung : StudioManifest().Beitraege.Einstellungen)
        einstellungen_->SetzeVorgabe(einstellung.Schluessel, einstellung.Vorgabe);
    MeldeKernbefehleAn();
    erweiterungen_->Lade(optionen_.Erweiterungsordner, &*schalter_);
    WaehleThema();
}

// The window ------------------------------------------------------------------------------------

void Hauptfenster::RichteInhaltEin() {
    RichteAnordnungEin();
    ordner_->Geoeffnet += [this](const std::u16string& pfad) { OeffneDatei(pfad); };
    fehler_->OffeneDateien = [this] {
        std::vector<std::u16string> pfade;
        for (const auto& editor : Editoren())
            pfade.push_back(editor->Pfad());
        return pfade;
    };
    fehler_->AktuelleDatei = [this] {
        const auto editor = AktiverEditor();
        return editor ? editor->Pfad() : std::u16string();
    };
    fehler_->Geoeffnet += [this](const SprachDiagnose& d) { Springe(d.Uri, d.Bereich); };
    diagnosen_->Geaendert += [ui = ui_](const std::u16string&) {
        ui->Auf([](Hauptfenster& fenster) { fenster.fehler_->AktualisiereSpaeter(); });
    };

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
        e.Handled = e.Handled || VerarbeiteTaste(e.Key, e.Modifikatoren);
    });
    Abonniere(IsActiveProperty, Rueckruf<>(this, &Hauptfenster::PruefeFremdeAenderungen));
}

// Where everything stands -------------------------------------------------------------------------

std::u16string Hauptfenster::Anordnungsdatei() const {
    return Pfad::Verbinde(optionen_.Konfiguration, u"anordnung.json");
}

void Hauptfenster::RichteAnordnungEin() {
    auto werkzeuge = RichteAnsichtenEin();
    werkzeuge.insert(werkzeuge.end(), {{ordner_, Anordnung::Links},
                                       {eigenschaften_, Anordnung::Rechts},
                                       {fehler_, Anordnung::Unten},
                                       {ausgabe_, Anordnung::Unten},
                                       {terminal_, Anordnung::Unten}});
    anordnung_ = Neu<Anordnung>(std::move(werkzeuge));
    anordnung_->BaueStandard();
    LadeAnordnung();
    AktualisiereKontext();
    anordnung_->Manager->ActiveContentChanged += [this](UI::Controls::DockManager& manager) {
        AktualisiereKontext();
        const bool imTerminal = manager.ActiveContent() == terminal_.get();
        if (std::exchange(imTerminal_, imTerminal) && !imTerminal)
            PruefeFremdeAenderungen();
        if (imTerminal && terminal_->IstLeer())
            NeuesTerminal();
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

void Hauptfenster::ZeigeFehlerliste() {
    fehler_->Aktualisiere();
    ZeigeNebenbei(*fehler_);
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
    ausgabe_->Schreibe(kanal, Verbinde(text, u"\r\n"));
}

void Hauptfenster::AktualisiereTitel() {
    const auto& ordner = arbeitsbereich_.Ordner();
    SetTitle(ordner.empty() ? std::u16string(u"Tervan.Studio")
                            : Verbinde(Pfad::Name(Pfad::OhneEndtrenner(ordner)), u" – Tervan.Studio"));
}

void Hauptfenster::OrdnerGewechselt() {
    const std::u16string ordner = arbeitsbereich_.Ordner();
    AktualisiereTitel();
    ordner_->SetOrdner(ordner);
    if (ordner.empty())
        ordner_->Close();
    else if (!anordnung_->Manager->Gehoert(*ordner_))
        anordnung_->Manager->Show(ordner_);
    host_->MeldeArbeitsordner(ordner);
    sprachen_->SetzeArbeitsordner(ordner);
    AktualisiereKontext();
    einstellungen_->WechsleArbeitsbereich(arbeitsbereich_.Einstellungsdatei());
    aufgaben_->OrdnerGewechselt();
    Nebenbei(erweiterungen_->ArbeitsordnerGeoeffnetAsync(ordner));
}

std::optional<int32_t> Hauptfenster::StarteImTerminal(const std::u16string& titel,
                                                      const Prozessstart& start) {
    if (start.Programm.empty())
        return std::nullopt;
    const auto reiter = terminal_->Oeffne(titel, start);
    Zeige(terminal_);
    return reiter->ProzessId();
}

} // namespace Tervan::Studio::App
