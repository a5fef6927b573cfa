#pragma once

#include "app/fenster/Anordnung.h"
#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/AusgabeFenster.h"
#include "app/fenster/BaumAnsicht.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/ErweiterungsFenster.h"
#include "app/fenster/FehlerListe.h"
#include "app/fenster/LarixAnsicht.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Ordnerbaum.h"
#include "app/fenster/StudioOptionen.h"
#include "app/fenster/TerminalFenster.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/SprachDienste.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/leisten/StatusBar.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/palette/CommandPalette.h"

namespace Tervan::Studio::App {

/// The studio's main window. It owns all services, and ends them before it closes.
class Hauptfenster final : public UI::Controls::Window {
    TERVAN_KLASSE(Hauptfenster, Window, u"Tervan.Studio.App")

public:
    explicit Hauptfenster(StudioOptionen optionen);

    // What stands in it ------------------------------------------------------------------

    AusgabeFenster& Ausgabe() const { return *ausgabe_; }
    /// Brings a tool or a document to the front.
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt) const { anordnung_->Zeige(inhalt); }
    Arbeitsbereich& Ordner() { return arbeitsbereich_; }
    BefehlsRegister& Befehle() const { return *befehle_; }
    Aufgabenwerk& Aufgaben() const { return *aufgaben_; }
    HostAnschluss& Host() const { return *host_; }
    ErweiterungsVerwaltung& Erweiterungen() const { return *erweiterungen_; }
    KontextWerte& Kontext() { return kontext_; }
    Einstellungen& Einstellung() const { return *einstellungen_; }
    void SpeichereEinstellungen();
    /// The desktop looks different now. Matters for the accent colour and the font, and to who wants light or
    /// dark as there.
    void FolgeSystem(const UI::Hosts::SystemDarstellung& system);
    /// For what other threads want of this window.
    const std::shared_ptr<Oberflaeche>& Bruecke() const { return ui_; }

    /// The same, but the keyboard stays where it is.
    void ZeigeNebenbei(UI::Controls::DockContent& inhalt) const;
    /// With what has been found just now.
    void ZeigeFehlerliste();

    /// Null if no extension shows a tree of that id.
    Ref<BaumAnsicht> Baum(std::u16string_view id) const;
    /// A view in markup as a document: the id of the new instance, or nothing if there is no such view.
    std::optional<std::u16string> OeffneLarixDokument(const OeffnenParameter& parameter);

    /// What stands in a menu now.
    std::vector<MenueEintrag> Menue(std::u16string_view ort) { return beitraege_->Menue(ort, kontext_); }
    /// Gives an element a menu that is made anew each time it opens.
    using Befehlslauf = std::function<void(const std::u16string& befehl)>;
    void HaengeKontextmenue(UI::UIElement& element, std::function<std::vector<MenueEintrag>()> eintraege,
                            Befehlslauf lauf);

    /// The main entry of the status bar.
    void SetzeZustand(std::u16string_view text);
    /// A further entry; an empty text removes it.
    void SetzeStatus(const std::u16string& id, std::u16string_view text);
    /// One line for the channel.
    void Melde(std::u16string_view kanal, std::u16string_view text);

    // Files --------------------------------------------------------------------------------

    /// Shows the file. Null, and the user knows why, when it can't be read.
    Ref<EditorDokument> OeffneDatei(std::u16string_view pfad);
    void Springe(const std::u16string& uri, const Global::Lsp::Range& bereich);
    Ref<EditorDokument> OffenesDokument(std::u16string_view pfad) const;
    std::vector<Ref<EditorDokument>> Editoren() const;
    /// Null when no file is in front.
    Ref<EditorDokument> AktiverEditor() const;
    /// Asks first when somebody else has changed the file. False when it isn't saved; the user knows why.
    Aufgabe<bool> SpeichereAsync(Ref<EditorDokument> dokument);
    /// Other programs have been at work: shows what is in the folder and in the open files now. What the user
    /// has changed stays.
    void PruefeFremdeAenderungen();

    // The rest ---------------------------------------------------------------------------------

    /// To be called once, when the window is there.
    Aufgabe<> StarteErweiterungenAsync();
    /// Closes the studio, if the user agrees, to start it again.
    void LadeNeu();
    /// What the new one is to be started with; nothing when the studio is over.
    std::optional<std::vector<std::u16string>> Neustart() const;
    /// The process id; nothing when it could not be started.
    std::optional<int32_t> StarteImTerminal(const std::u16string& titel, const Prozessstart& start);
    /// Whether the key is a command, or part of a chord.
    bool VerarbeiteTaste(UI::Eingabe::Key taste, UI::Eingabe::ModifierKeys modifikatoren);

protected:
    void Aufbau() override;
    void OnClosing(UI::CancelEventArgs& e) override;

private:
    // Construction, in this order
    void RichteDiensteEin();
    void RichteBeitraegeEin();
    void RichteInhaltEin();
    void RichteKontextEin();
    void RichteAnordnungEin();
    std::vector<Anordnung::Werkzeug> RichteAnsichtenEin();
    void RichteLarixEin();
    void LadeLarixNeu();
    void LadeAnordnung();
    void SpeichereAnordnung();
    std::u16string Anordnungsdatei() const;
    void OrdnerGewechselt();
    void AktualisiereTitel();

    // Commands
    using Argumente = std::vector<std::u16string>;
    void MeldeKernbefehleAn();
    template <auto Handler>
    void Kern(std::u16string_view id);
    void KernAsync(std::u16string_view id, Aufgabe<> (*handler)(Ref<Hauptfenster>, Argumente));
    void MeldeSprachbefehleAn();
    void MeldeAufgabenbefehleAn();
    void MeldeDateibefehleAn();
    void MeldeAnsichtsbefehleAn();
    void FuehreAus(const std::u16string& befehl);
    Prozessstart Shell() const;
    void NeuesTerminal();
    void BelebeTerminal();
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
    const Ref<AusgabeFenster> ausgabe_ = Neu<AusgabeFenster>();
    const Ref<Ordnerbaum> ordner_ = Neu<Ordnerbaum>();
    const Ref<FehlerListe> fehler_ = Neu<FehlerListe>(diagnosen_);
    const Ref<TerminalFenster> terminal_ = Neu<TerminalFenster>();
    const Ref<UI::Controls::DockPane> eigenschaften_;
    std::vector<Ref<BaumAnsicht>> baeume_;
    std::map<std::u16string, Ref<LarixAnsicht>> larix_; // by instance
    Ref<Anordnung> anordnung_;
    const Ref<UI::Controls::CommandPalette> palette_ = Neu<UI::Controls::CommandPalette>();
    const Ref<UI::Controls::ToolBar> leiste_ = Neu<UI::Controls::ToolBar>();
    const Ref<UI::Controls::StatusBar> statusleiste_ = Neu<UI::Controls::StatusBar>();
    const Ref<UI::Controls::StatusBarItem> zustand_ = Neu<UI::Controls::StatusBarItem>();
    std::map<std::u16string, Ref<UI::Controls::StatusBarItem>> status_;

    std::vector<MenueEintrag> gezeigteMenues_; // and tools: nothing is built anew that stays as it is
    std::vector<std::pair<std::u16string, bool>> gezeigteWerkzeuge_;
    bool menuesGeplant_ = false;
    bool akkord_ = false;     // waits for its second key
    bool imTerminal_ = false; // the user works there
    bool dunkel_ = true;
    bool neuLaden_ = false;
    std::vector<std::u16string> wiederzuoeffnende_; // the folder and the files, when the studio has ended
    bool schliesst_ = false;                        // asks, or ends the services
    bool beendet_ = false;                          // nothing keeps the window
};

} // namespace Tervan::Studio::App
