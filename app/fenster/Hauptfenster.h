#pragma once

#include "app/fenster/Anordnung.h"
#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/ErweiterungsFenster.h"
#include "app/fenster/Erweiterungsansichten.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/StudioOptionen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/SprachDienste.h"
#include "app/werkzeuge/AusgabeFenster.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/leisten/StatusBar.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/palette/CommandPalette.h"

namespace Tervan::Studio::App {

/// The studio's main window. It owns all services, and ends them before it closes.
class Hauptfenster final : public UI::Controls::Window, public IStudio {
    TERVAN_KLASSE(Hauptfenster, Window, u"Tervan.Studio.App")

public:
    explicit Hauptfenster(StudioOptionen optionen);

    // As its tools see it ------------------------------------------------------------------

    Arbeitsbereich& Ordner() override { return arbeitsbereich_; }
    KontextWerte& Kontext() override { return kontext_; }
    Einstellungen& Einstellung() const override { return *einstellungen_; }
    void SpeichereEinstellungen() override;
    BefehlsRegister& Befehle() const override { return *befehle_; }
    BeitragsRegister& Beitraege() const override { return *beitraege_; }
    DiagnosenSammlung& Diagnosen() const override { return *diagnosen_; }
    SprachDienste& Sprachen() const override { return *sprachen_; }
    HostAnschluss& Host() const override { return *host_; }
    ErweiterungsVerwaltung& Erweiterungen() const override { return *erweiterungen_; }
    Erweiterungsansichten& Ansichten() const override { return *ansichten_; }
    Aufgabenwerk& Aufgaben() const override { return *aufgaben_; }
    const std::shared_ptr<Oberflaeche>& Bruecke() const override { return ui_; }

    using IStudio::Biete;
    void Biete(const Befehlsangabe& befehl, Befehlshandler handler) override;
    void FuehreAus(const std::u16string& befehl) override;
    using Befehlslauf = std::function<void(const std::u16string& befehl)>;
    void HaengeKontextmenue(UI::UIElement& element, std::function<std::vector<MenueEintrag>()> eintraege,
                            Befehlslauf lauf) override;

    Ref<Window> Fenster() override { return Ref<Window>(this); }
    UI::Controls::DockManager& Andockung() const override { return *anordnung_->Manager; }
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt) const override { anordnung_->Zeige(inhalt); }
    void ZeigeNebenbei(UI::Controls::DockContent& inhalt) const override;
    void SetzeZustand(std::u16string_view text) override;
    void SetzeStatus(const std::u16string& id, std::u16string_view text) override;
    void Melde(std::u16string_view kanal, std::u16string_view text) override;

    Ref<EditorDokument> OeffneDatei(std::u16string_view pfad) override;
    void Springe(const std::u16string& uri, const Global::Lsp::Range& bereich) override;
    Ref<EditorDokument> AktiverEditor() const override;
    std::vector<Ref<EditorDokument>> Editoren() const override;
    void PruefeFremdeAenderungen() override;

    // The rest ---------------------------------------------------------------------------------

    AusgabeFenster& Ausgabe() { return Werkzeug<AusgabeFenster>(); }
    Ref<EditorDokument> OffenesDokument(std::u16string_view pfad) const;
    /// Asks first when somebody else has changed the file. False when it isn't saved; the user knows why.
    Aufgabe<bool> SpeichereAsync(Ref<EditorDokument> dokument);
    /// The desktop looks different now. Matters for the accent colour and the font, and to who wants light or
    /// dark as there.
    void FolgeSystem(const UI::Hosts::SystemDarstellung& system);
    /// To be called once, when the window is there.
    Aufgabe<> StarteErweiterungenAsync();
    /// Closes the studio, if the user agrees, to start it again.
    void LadeNeu();
    /// What the new one is to be started with; nothing when the studio is over.
    std::optional<std::vector<std::u16string>> Neustart() const;
    /// Whether the key is a command, or part of a chord.
    bool VerarbeiteTaste(UI::Eingabe::Key taste, UI::Eingabe::ModifierKeys modifikatoren);

protected:
    void Aufbau() override;
    void OnClosing(UI::CancelEventArgs& e) override;
    Werkzeugfenster& HoleWerkzeug(const Typ& klasse) override { return anordnung_->Hole(klasse); }

private:
    /// Nothing to say.
    static constexpr std::u16string_view Bereit = u"Bereit";

    // Construction, in this order
    void RichteDiensteEin();
    void RichteBeitraegeEin();
    void RichteInhaltEin();
    void RichteKontextEin();
    void RichteAnordnungEin();
    void LadeAnordnung();
    void SpeichereAnordnung();
    std::u16string Anordnungsdatei() const;
    void OrdnerGewechselt();
    void AktualisiereTitel();

    // Commands
    void MeldeKernbefehleAn();
    void Erklaere(const Befehlsangabe& befehl);
    template <auto Handler>
    void Kern(std::u16string_view id);
    void KernAsync(std::u16string_view id, Aufgabe<> (*handler)(Ref<Hauptfenster>, Argumente));
    void MeldeSprachbefehleAn();
    void MeldeAufgabenbefehleAn();
    void MeldeDateibefehleAn();
    void MeldeAnsichtsbefehleAn();
    void BieteWerkzeugeAn();
    void SchalteThemaUm();
    void ZeigeErweiterungen();
    Ref<ErweiterungsFenster> VerwalteErweiterungen();
    std::u16string Startordner() const;

    // What language servers can do
    struct Sprachziel {
        Ref<EditorDokument> Dokument;
        Ref<LspKunde> Kunde;
        std::u16string Uri;
        Global::Lsp::Position Stelle; // of the caret
    };
    std::optional<Sprachziel> HoleSprachziel() const;
    void SetzeSprachkontext();
    std::u16string Zeile(const Global::Lsp::Location& ort) const;
    static Aufgabe<bool> WendeAn(Ref<Bearbeitungen> bearbeitungen, Global::Lsp::LspBearbeitung edit);
    static Aufgabe<> GzDefinitionAsync(Ref<Hauptfenster> ich, Argumente);
    std::optional<std::u16string> NurImEditor(const Global::Lsp::LspBearbeitung& edit,
                                              std::u16string_view sprache) const;
    static Aufgabe<> UmbenennenAsync(Ref<Hauptfenster> ich, Argumente);
    static Aufgabe<> FormatierenAsync(Ref<Hauptfenster> ich, Argumente);

    // Menus, keys, theme
    void BaueMenues();
    void PlaneMenues();
    void BaueLeiste();
    void ZeigePalette();
    Ref<UI::Controls::Button> Leistenknopf(const std::u16string& befehl);
    Ref<UI::Controls::MenuItem> Menuepunkt(const MenueEintrag& eintrag, const Befehlslauf& lauf);
    void FuegeEin(UI::Controls::ItemCollection& menue, const std::vector<MenueEintrag>& eintraege,
                  const Befehlslauf& lauf);
    void WaehleThema();
    void SetzeThema();
    void AktualisiereKontext();

    // Files and the end
    void BindeSprache(EditorDokument& dokument);
    void DokumentSchliesst(EditorDokument& dokument, UI::CancelEventArgs& e);
    static Aufgabe<> FrageSpeichernAsync(Ref<Hauptfenster> ich, Ref<EditorDokument> dokument);
    static Aufgabe<> SchliesseAsync(Ref<Hauptfenster> ich);
    static Aufgabe<bool> DarfSchliessenAsync(Ref<Hauptfenster> ich);
    static Aufgabe<> BeendeDiensteAsync(Ref<Hauptfenster> ich);
    std::vector<Ref<EditorDokument>> Geaenderte() const;

    const StudioOptionen optionen_;
    std::optional<UI::Hosts::SystemDarstellung> system_{optionen_.System};
    const Ref<UI::Dispatcher> dispatcher_{UI::Dispatcher::Aktuell()};

    // Services
    Arbeitsbereich arbeitsbereich_;
    KontextWerte kontext_;
    const Ref<DiagnosenSammlung> diagnosen_ = Neu<DiagnosenSammlung>();
    const Ref<BefehlsRegister> befehle_ = Neu<BefehlsRegister>();
    const Ref<BeitragsRegister> beitraege_ = Neu<BeitragsRegister>(befehle_);
    std::shared_ptr<Oberflaeche> ui_;
    Ref<Einstellungen> einstellungen_;
    std::optional<ErweiterungsSchalter> schalter_;
    Ref<HostAnschluss> host_;
    Ref<ErweiterungsVerwaltung> erweiterungen_;
    Ref<SprachDienste> sprachen_;
    Ref<Bearbeitungen> bearbeitungen_;
    Ref<Aufgabenwerk> aufgaben_;

    // What the user sees
    const Ref<UI::Controls::Menu> menue_ = Neu<UI::Controls::Menu>();
    Ref<Anordnung> anordnung_;
    Ref<Erweiterungsansichten> ansichten_;
    std::vector<Ref<Objekt>> bausteine_;
    const Ref<UI::Controls::CommandPalette> palette_ = Neu<UI::Controls::CommandPalette>();
    const Ref<UI::Controls::ToolBar> leiste_ = Neu<UI::Controls::ToolBar>();
    const Ref<UI::Controls::StatusBar> statusleiste_ = Neu<UI::Controls::StatusBar>();
    const Ref<UI::Controls::StatusBarItem> zustand_ = Neu<UI::Controls::StatusBarItem>();
    std::map<std::u16string, Ref<UI::Controls::StatusBarItem>> status_;

    std::vector<MenueEintrag> gezeigteMenues_; // and tools: nothing is built anew that stays as it is
    std::vector<std::pair<std::u16string, bool>> gezeigteWerkzeuge_;
    bool menuesGeplant_ = false;
    bool akkord_ = false;   // waits for its second key
    bool schluckt_ = false; // the character of that key
    bool dunkel_ = true;
    bool neuLaden_ = false;
    std::vector<std::u16string> wiederzuoeffnende_; // the folder and the files, when the studio has ended
    bool schliesst_ = false;                        // asks, or ends the services
    bool beendet_ = false;                          // nothing keeps the window
};

} // namespace Tervan::Studio::App
