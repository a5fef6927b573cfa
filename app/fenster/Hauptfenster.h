#pragma once

#include "app/fenster/Anordnung.h"
#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/Befehlsleisten.h"
#include "app/fenster/Dokumente.h"
#include "app/fenster/Erscheinung.h"
#include "app/fenster/Erweiterungsansichten.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Statuszeile.h"
#include "app/fenster/StudioOptionen.h"
#include "app/fenster/Tastenbefehle.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/SprachDienste.h"
#include "app/kern/Zustimmungen.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

/// The studio's main window. It owns all services, and ends them before it closes. What the studio can do
/// stands elsewhere: in its tools (Werkzeugfenster.h), its features (Baustein.h) and the members below.
class Hauptfenster final : public UI::Controls::Window, public IStudio, public UI::Eingabe::IAkkordziel {
    TERVAN_KLASSE(Hauptfenster, Window, u"Tervan.Studio.App")

public:
    explicit Hauptfenster(StudioOptionen optionen);

    /// To be called once, when the window is there.
    Aufgabe<> StarteErweiterungenAsync();
    /// Opens a folder once what it says has been read.
    Aufgabe<> WechsleOrdnerAsync(std::u16string ordner);
    /// The desktop looks different now.
    void FolgeSystem(const UI::Hosts::SystemDarstellung& system) { erscheinung_->Folge(system); }
    /// The session ends, and nobody is asked: what isn't saved comes back with the next start.
    void BeendeSofort();
    /// For an end in which even that isn't possible any more.
    void Rette();
    /// With which folder the studio is to be started again, if it is; an empty text stands for none.
    std::optional<std::u16string> Neustart() const;
    /// Once the window has gone: settings and session that a slow disk hasn't taken yet.
    void SchreibeRest();

    // IStudio ------------------------------------------------------------------------------

    Arbeitsbereich& Ordner() override { return arbeitsbereich_; }
    KontextWerte& Kontext() override { return kontext_; }
    Einstellungen& Einstellung() const override { return *einstellungen_; }
    void SpeichereEinstellungen() override;
    void SchreibeNebenher(const std::u16string& fehlertext, std::function<void()> arbeit) override;
    BefehlsRegister& Befehle() const override { return *befehle_; }
    BeitragsRegister& Beitraege() const override { return *beitraege_; }
    DiagnosenSammlung& Diagnosen() const override { return *diagnosen_; }
    SprachDienste& Sprachen() const override { return *sprachen_; }
    HostAnschluss& Host() const override { return *host_; }
    ErweiterungsVerwaltung& Erweiterungen() const override { return *erweiterungen_; }
    Erweiterungsansichten& Ansichten() const override { return *ansichten_; }
    Aufgabenwerk& Aufgaben() const override { return *aufgaben_; }
    ErweiterungsSchalter& Schalter() override { return *schalter_; }
    Zustimmungen& Zustimmung() override { return zustimmungen_; }
    const StudioOptionen& Optionen() const override { return optionen_; }
    const std::shared_ptr<Oberflaeche>& Bruecke() const override { return ui_; }
    const std::shared_ptr<Ordnerwaechter>& Waechter() const override { return waechter_; }

    using IStudio::Biete;
    void Biete(const Befehlsangabe& befehl, Befehlshandler handler) override;
    void FuehreAus(const std::u16string& befehl) override;
    void HaengeKontextmenue(UI::UIElement& element, std::function<std::vector<MenueEintrag>()> eintraege,
                            Befehlsleisten::Befehlslauf lauf) override;

    Ref<Window> Fenster() override { return Ref<Window>(this); }
    UI::Controls::DockManager& Andockung() const override { return *anordnung_->Manager; }
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt) const override { anordnung_->Zeige(inhalt); }
    void ZeigeNebenbei(UI::Controls::DockContent& inhalt, bool auchHier) const override {
        anordnung_->ZeigeNebenbei(inhalt, auchHier);
    }
    void GibDokumenten(double hoehe) override { anordnung_->GibDokumenten(hoehe); }
    void SetzeZustand(std::u16string_view text, bool nurVorn = false) override {
        status_.SetzeZustand(text, nurVorn);
    }
    void SetzeStatus(const std::u16string& id, std::u16string_view text) override { status_.Setze(id, text); }
    void Melde(std::u16string_view kanal, std::u16string_view text) override;

    Aufgabe<Ref<EditorDokument>> OeffneDateiAsync(std::u16string pfad, bool nebenbei = false) override {
        return dokumente_->OeffneAsync(std::move(pfad), nebenbei);
    }
    void Springe(const std::u16string& uri, const Global::Lsp::Range& bereich) override {
        Nebenbei(dokumente_->SpringeAsync(uri, bereich));
    }
    Aufgabe<bool> SpeichereBearbeiteteAsync() override { return dokumente_->SpeichereBearbeiteteAsync(); }
    Ref<EditorDokument> OffenesDokument(std::u16string_view pfad) const override {
        return dokumente_->Finde(pfad);
    }
    Ref<EditorDokument> AktiverEditor() const override { return dokumente_->Aktives(); }
    std::vector<Ref<EditorDokument>> Editoren() const override { return dokumente_->Alle(); }
    void PruefeFremdeAenderungen() override { Uebernimm({}); }

protected:
    void Aufbau() override;
    void OnClosing(UI::CancelEventArgs& e) override;
    Werkzeugfenster& HoleWerkzeug(const Typ& klasse) override { return anordnung_->Hole(klasse); }
    bool Vollende(const UI::Eingabe::KeyGesture& erste, const UI::Eingabe::KeyGesture& zweite) override {
        return tasten_.Vollende(erste, zweite);
    }
    void AkkordWartet(const UI::Eingabe::KeyGesture* erste) override { tasten_.AkkordWartet(erste); }

private:
    static void RichteKlasseEin();
    // Construction, in this order
    void RichteDiensteEin();
    void RichteBeitraegeEin(const Aufgabe<std::vector<ManifestErgebnis>>& erweiterungen);
    void BieteBefehle();
    void RichteAnordnungEin();
    void RichteInhaltEin();

    void Erklaere(const Befehlsangabe& befehl);
    void SetzeKontext();
    struct Ordnerstand {
        std::u16string Ort; // where links lead to
        Einstellungen::Ordnerteil Einstellung;
        explicit Ordnerstand(const Arbeitsbereich& bereich);
    };
    static Aufgabe<Ordnerstand> LiesOrdnerAsync(std::u16string_view ordner);
    Aufgabe<> WechsleOrdnerAsync(std::u16string ordner, Aufgabe<Ordnerstand> lesung);
    void OrdnerGewechselt();
    void Uebernimm(const Ordnerwaechter::Aenderungen& aenderungen);
    void AktualisiereTitel();
    Aufgabe<> OeffneOrdnerAsync(Argumente argumente);
    Aufgabe<> ZeigeInfoAsync();
    Aufgabe<> WechsleDateienAsync();
    void LadeNeu();
    Aufgabe<> SchliesseAsync();
    Aufgabe<> BeendeAsync();
    Aufgabe<> BeendeDiensteAsync();
    Aufgabe<> SchreibeAsync(std::u16string fehlertext);

    const StudioOptionen optionen_;
    Zustimmungen zustimmungen_;

    // Services
    Arbeitsbereich arbeitsbereich_;
    int ordnerwunsch_ = 0;                 // grows with each folder that the user asks for
    std::optional<Ordnerstand> gelesener_; // of the folder that is about to be opened
    KontextWerte kontext_;
    const Ref<DiagnosenSammlung> diagnosen_ = Neu<DiagnosenSammlung>();
    const Ref<BefehlsRegister> befehle_ = Neu<BefehlsRegister>();
    const Ref<BeitragsRegister> beitraege_ = Neu<BeitragsRegister>(befehle_);
    std::shared_ptr<Oberflaeche> ui_;
    std::shared_ptr<Ordnerwaechter> waechter_;
    Ref<Einstellungen> einstellungen_;
    std::optional<ErweiterungsSchalter> schalter_;
    Ref<HostAnschluss> host_;
    Ref<ErweiterungsVerwaltung> erweiterungen_;
    Ref<SprachDienste> sprachen_;

    // What stands in the window, and what can be done there
    Statuszeile status_;
    Tastenbefehle tasten_{*this};
    Ref<Erscheinung> erscheinung_;
    Ref<Befehlsleisten> leisten_;
    Ref<Dokumente> dokumente_;
    Ref<Aufgabenwerk> aufgaben_;
    Ref<Erweiterungsansichten> ansichten_;
    std::vector<Ref<Objekt>> bausteine_;
    Ref<Anordnung> anordnung_;

    struct Schreibfolge {
        std::function<void()> Naechste;
        std::optional<Aufgabe<>> Lauf, Arbeit; // all of them, and the one that is being written
        std::u16string Fehler;                 // the last one, of which the user knows
    };
    std::map<std::u16string, Schreibfolge> schreibfolgen_;

    bool neuLaden_ = false;
    bool schliesst_ = false; // asks, or ends the services
    bool endet_ = false;     // nothing is left to be saved
    bool beendet_ = false;   // nothing keeps the window
};

} // namespace Tervan::Studio::App
