/*
 * Builds the window that lists extensions and the commands that open and feed it. The rows come
 * from what the studio has found, less what was removed and plus what was installed since it
 * started, and they are built anew after each installation or removal. Checking, unpacking and
 * deleting folders run in the background on copied values, and their outcome comes back to the two
 * member lists and the hint line. Erweiterungsbefehle finds the window by its id, so it creates
 * one only if none is there.
 */
#include "app/fenster/Baustein.h"
#include "app/fenster/Dialoge.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/StudioOptionen.h"
#include "app/fenster/Werkzeugfenster.h"
#include "app/kern/ErweiterungsPaket.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Kollation.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::Dock;
using UI::Layout::DockPanel;
using UI::Layout::StackPanel;

// NeuLaden follows a switch, an installation and a removal alike. Fehlertext serves twice in
// Schalte: as the name handed over with the write, and as the start of the hint if the write
// fails.
constexpr std::u16string_view NeuLaden = u"Neu laden, damit die Änderung wirkt.",
                              Fehlertext = u"Welche Erweiterungen aus sind, liess sich nicht speichern";

/// Lists the extensions, switches them on and off, installs and removes them. What changes takes effect when
/// the studio starts again.
class ErweiterungsFenster final : public UI::Controls::DockDocument {
    TERVAN_KLASSE(ErweiterungsFenster, DockDocument, u"Tervan.Studio.App")

public:
    explicit ErweiterungsFenster(IStudio& studio);

    void Aktualisiere();
    /// With an empty path, the user chooses the file.
    Aufgabe<> InstalliereAsync(std::u16string paket);

protected:
    void Aufbau() override;

private:
    // What one row needs, copied out of a manifest so that it depends on no list that may change.
    // Ordner is there for the removal, and Mitgeliefert decides whether the row gets a button for
    // it.
    struct Eintrag {
        std::u16string Id, Name, Version, Ordner;
        bool Mitgeliefert;
    };
    bool IstMitgeliefert(const Manifest& manifest) const;
    std::vector<Eintrag> Eintraege() const;
    Ref<UI::UIElement> Zeile(const Eintrag& eintrag);
    void Schalte(const std::u16string& id, bool an);
    // True only if the user chose the button named `knopf`. `wobei` is put into the sentence of
    // the question.
    Aufgabe<bool> DarfWegAsync(std::u16string ordner, std::u16string wobei, std::u16string knopf) const;
    Aufgabe<> EntferneAsync(std::u16string id, std::u16string ordner);

    IStudio& studio_; // owns this
    /// Where packages are installed; only what is there can be removed.
    const std::u16string benutzerordner_;
    // At most one manifest for an id: InstalliereAsync drops the older one before it adds the new
    // one.
    std::vector<Manifest> installierte_; // since the studio was started
    // Ids are added and not taken out again. If one is installed again in the same session, its
    // found entry stays hidden and the row comes from installierte_, with the new version.
    std::set<std::u16string> entfernte_; // since then, though some still run
    const Ref<UI::Layout::StackPanel> zeilen_ = Neu<UI::Layout::StackPanel>();
    const Ref<UI::Controls::TextBlock> hinweis_ = Neu<UI::Controls::TextBlock>();
};

// The last folder in the options wins. If they name none, packages go to "erweiterungen" below the
// configuration folder.
static std::u16string Benutzerordner(const StudioOptionen& optionen) {
    return optionen.Erweiterungsordner.empty() ? Pfad::Verbinde(optionen.Konfiguration, u"erweiterungen")
                                               : optionen.Erweiterungsordner.back();
}

ErweiterungsFenster::ErweiterungsFenster(IStudio& studio)
    : studio_(studio), benutzerordner_(Benutzerordner(studio.Optionen())) {}

namespace {

// The click handler keeps its own copy of `klick`, so whatever that captures must be valid for as
// long as the button can be clicked. Here that is `this` and copied strings.
template <typename F>
Ref<Button> Knopf(const std::u16string& text, F klick) {
    auto knopf = Neu<Button>();
    knopf->SetContent(text);
    knopf->AddHandler(Button::ClickEvent, [klick](UI::UIElement&, UI::RoutedEventArgs&) { klick(); });
    return knopf;
}

} // namespace

void ErweiterungsFenster::Aufbau() {
    DockDocument::Aufbau();
    // Erweiterungsbefehle::Zeige looks for the window under this very id. If the two differ, each
    // call makes another window.
    SetId(u"studio.erweiterungen");
    SetTitle(u"Erweiterungen");
    zeilen_->SetSpacing(4);
    hinweis_->SetMargin({0, 4, 0, 4});
    hinweis_->SetTextWrapping(TextWrapping::Wrap);

    auto knoepfe = Neu<StackPanel>();
    knoepfe->SetOrientation(UI::Layout::Orientation::Horizontal);
    knoepfe->SetSpacing(8);
    // A click handler can't wait for a task, so Nebenbei lets it run by itself.
    knoepfe->FuegeHinzu(Knopf(u"Aus Datei installieren…", [this] { Nebenbei(InstalliereAsync({})); }));
    knoepfe->FuegeHinzu(Knopf(u"Neu laden", [this] { studio_.FuehreAus(u"studio.neuLaden"); }));
    auto seite = Neu<StackPanel>();
    seite->SetMargin({12, 12, 12, 12});
    seite->SetSpacing(8);
    // From top to bottom: buttons, hint, rows. The last two are members, so later changes fill
    // them without building the page again.
    for (const Ref<UIElement>& teil :
         {Ref<UIElement>(knoepfe), Ref<UIElement>(hinweis_), Ref<UIElement>(zeilen_)})
        seite->FuegeHinzu(teil);
    auto roller = Neu<UI::Layout::ScrollViewer>();
    roller->SetContent(seite);
    SetContent(Ref<Objekt>(roller));
    // The first filling. Erweiterungsbefehle::Zeige refreshes only a window that was there before.
    Aktualisiere();
}

// The list ------------------------------------------------------------------------------------------

bool ErweiterungsFenster::IstMitgeliefert(const Manifest& manifest) const {
    // With a single folder in the options, benutzerordner_ is that same folder, and the comparison
    // below would take everything in it for installed. So the count is asked first. Otherwise the
    // parent decides: with benutzerordner_ "/k/erw", the folder "/k/erw/foo/" loses its separator,
    // its parent is "/k/erw", and the extension counts as installed.
    return studio_.Optionen().Erweiterungsordner.size() <= 1 || // the program's own
           Pfad::Voll(Pfad::Ordner(Pfad::OhneEndtrenner(manifest.Ordner))) != Pfad::Voll(benutzerordner_);
}

// Found extensions come first, sorted by name. Those installed since the start follow in the order
// of their installation.
std::vector<ErweiterungsFenster::Eintrag> ErweiterungsFenster::Eintraege() const {
    std::vector<Eintrag> eintraege;
    for (const auto& gefundene : studio_.Erweiterungen().Gefundene()) {
        const Manifest& m = gefundene.Manifest;
        if (!entfernte_.contains(m.Id))
            eintraege.push_back({m.Id, m.Name, m.Version, m.Ordner, IstMitgeliefert(m)});
    }
    // Stable, so extensions whose names compare equal stay in the order in which they were found.
    std::ranges::stable_sort(
        eintraege, [](const Eintrag& a, const Eintrag& b) { return VergleicheWoerter(a.Name, b.Name) < 0; });
    // An id that already has a row gets no second one. These are never bundled, because
    // InstalliereAsync puts packages into benutzerordner_.
    for (const Manifest& m : installierte_)
        if (std::ranges::find(eintraege, m.Id, &Eintrag::Id) == eintraege.end())
            eintraege.push_back({m.Id, m.Name, m.Version, m.Ordner, false});
    return eintraege;
}

// Makes all rows anew, so no control of an old row may be kept outside it. The hint is left alone,
// which lets callers set it before they call this.
void ErweiterungsFenster::Aktualisiere() {
    zeilen_->Children.Clear();
    for (const Eintrag& eintrag : Eintraege())
        zeilen_->FuegeHinzu(Zeile(eintrag));
}

Ref<UI::UIElement> ErweiterungsFenster::Zeile(const Eintrag& e) {
    auto an = Neu<CheckBox>();
    an->SetContent(u"An");
    // Every checkbox reads just "An". The name tells them apart for screen readers and other
    // automation.
    an->Automation().SetName(e.Name);
    an->SetIsChecked(!studio_.Schalter().IstAus(e.Id));
    an->SetMargin({0, 0, 8, 0});
    // The id is copied because the entry lives only as long as the loop in Aktualisiere. The
    // checkbox is held as a plain pointer: a Ref to it in its own handler would keep it alive for
    // good.
    an->AddHandler(ButtonBase::ClickEvent, [this, id = e.Id, k = an.get()](UIElement&, UI::RoutedEventArgs&) {
        Schalte(id, k->IsChecked() == true);
    });
    auto text = Neu<TextBlock>();
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    text->SetText(Verbinde(e.Name, u" ", e.Version, u"  ·  ", e.Id, u"  ·  ",
                           e.Mitgeliefert ? u"mitgeliefert" : u"installiert"));

    auto zeile = Neu<DockPanel>();
    zeile->SetMargin({0, 2, 0, 2});
    DockPanel::SetDock(*an, Dock::Left);
    zeile->FuegeHinzu(an);
    // Bundled extensions can be switched off but not removed, so their rows lack the button.
    if (!e.Mitgeliefert) {
        auto weg = Knopf(u"Entfernen",
                         [this, id = e.Id, ordner = e.Ordner] { Nebenbei(EntferneAsync(id, ordner)); });
        weg->Automation().SetName(Verbinde(e.Name, u" entfernen"));
        DockPanel::SetDock(*weg, Dock::Right);
        zeile->FuegeHinzu(weg);
    }
    // Added last and without a side, so that the text gets the room between the checkbox and the
    // button.
    zeile->FuegeHinzu(text);
    return zeile;
}

// What the user does -----------------------------------------------------------------------------------

void ErweiterungsFenster::Schalte(const std::u16string& id, bool an) {
    // Set before anything is written. If the write fails later, the error takes the place of this
    // text.
    hinweis_->SetText(std::u16string(NeuLaden));
    // Nothing is written if Setze returns false.
    if (!studio_.Schalter().Setze(id, an))
        return;
    // The function that saves is fetched here, before the write is handed over. The job holds the
    // window only weakly, so a slow write doesn't keep a closed window alive.
    const auto schreibe = [speichere = studio_.Schalter().Speicherung(), ui = studio_.Bruecke(),
                           ich = Schwach<ErweiterungsFenster>(this)] {
        try {
            speichere();
        } catch (const Ausnahme& fehler) {
            // The hint is changed through the bridge, not from within the job. The window may be
            // gone by then, in which case the text is dropped.
            ui->Auf([ich, text = Verbinde(Fehlertext, u": ", fehler.Nachricht())](IStudio&) {
                if (const auto fenster = ich.Hole())
                    fenster->hinweis_->SetText(text);
            });
            // Thrown on, so that SchreibeNebenher learns of the failure too and not just the hint.
            throw;
        }
    };
    studio_.SchreibeNebenher(std::u16string(Fehlertext), schreibe);
}

/// Whether the user lets a folder go that holds more than a package has brought.
Aufgabe<bool> ErweiterungsFenster::DarfWegAsync(std::u16string ordner, std::u16string wobei,
                                                std::u16string knopf) const {
    const std::vector<std::u16string> knoepfe{u"Abbrechen", knopf};
    const auto antwort = co_await Dialoge::MeldungAsync(
        studio_.Fenster(), MeldungsArt::Warnung,
        Verbinde(u"In diesem Ordner steht, was kein Paket gebracht hat:\n", ordner, u"\nBeim ", wobei,
                 u" wird er mit allem darin gelöscht."),
        knoepfe, Dialoge::Anlass::Gefragt);
    // Any other answer than the second button counts as a no, and the folder stays.
    co_return antwort == knopf;
}

// Chooses a file if need be, tries to install it, asks if a folder is in the way, and tries once
// more if the user agrees. Either way the outcome ends up in the output and in the hint.
Aufgabe<> ErweiterungsFenster::InstalliereAsync(std::u16string paket) {
    // Holds the window through every co_await below. The user may close it while a dialog is open
    // or the package is being unpacked, and the members are used afterwards.
    const Ref ich(this);
    const auto fenster = studio_.Fenster();
    if (paket.empty()) {
        const std::vector<UI::Dienste::Dateityp> typen{{u"Erweiterungen", {u"*.tstudioext"}},
                                                       {u"Alle Dateien", {u"*"}}};
        const auto gewaehltes =
            co_await Dialoge::DateiAsync(fenster, u"Erweiterung installieren (.tstudioext)", {}, typen);
        // Cancelling the dialog leaves list and hint as they were.
        if (!gewaehltes)
            co_return;
        paket = *gewaehltes;
    }
    // Gathered before the background work starts, which then gets a copy and needn't ask the
    // studio.
    std::set<std::u16string> mitgelieferte;
    for (const auto& gefundene : studio_.Erweiterungen().Gefundene())
        if (IstMitgeliefert(gefundene.Manifest))
            mitgelieferte.insert(gefundene.Manifest.Id);
    // May run twice, so it takes as a parameter what is to happen to a folder of the user's own.
    // The inner lambda copies all it uses, the target folder included, and doesn't touch the
    // window.
    const auto installiere = [&](ErweiterungsPaket::Eigenes eigenes) {
        return ImHintergrundAsync([=, ordner = benutzerordner_] {
            return ErweiterungsPaket::Installiere(paket, ordner, mitgelieferte, eigenes);
        });
    };
    // The first try leaves such a folder alone and only names it in EigenerOrdner. Only after a
    // yes does the second try replace it. After a no, the first result stands and is reported
    // below.
    auto ergebnis = co_await installiere(ErweiterungsPaket::Eigenes::Bleibt);
    if (!ergebnis.EigenerOrdner.empty()) {
        const bool darf = co_await DarfWegAsync(ergebnis.EigenerOrdner, u"Installieren", u"Ersetzen");
        if (darf)
            ergebnis = co_await installiere(ErweiterungsPaket::Eigenes::Weicht);
    }
    if (const auto& m = ergebnis.Manifest) {
        // Installing the same id twice, say 1.0 and then 1.1, leaves one entry with 1.1.
        std::erase_if(installierte_, [&](const Manifest& alte) { return alte.Id == m->Id; });
        installierte_.push_back(*m);
        studio_.Melde(u"Erweiterungen", Verbinde(u"Installiert: ", m->Name, u" ", m->Version, u" (", m->Id,
                                                 u") in ", m->Ordner));
        hinweis_->SetText(Verbinde(u"„", m->Name, u"“ ", m->Version, u" ist installiert. ", NeuLaden));
    } else {
        studio_.Melde(u"Erweiterungen", Verbinde(paket, u": ", ergebnis.Fehler));
        hinweis_->SetText(ergebnis.Fehler);
    }
    Aktualisiere();
}

Aufgabe<> ErweiterungsFenster::EntferneAsync(std::u16string id, std::u16string ordner) {
    // As in InstalliereAsync, holds the window while the question is open and the folder is being
    // deleted.
    const Ref ich(this);
    const auto fenster = studio_.Fenster();
    const auto istWieEntpackt = [ordner] { return ErweiterungsPaket::IstWieEntpackt(ordner); };
    // A folder that is still as it was unpacked goes without a question. Only one that holds
    // something else needs the user's consent.
    bool darf = co_await ImHintergrundAsync(istWieEntpackt);
    if (!darf)
        darf = co_await DarfWegAsync(ordner, u"Entfernen", u"Entfernen");
    if (!darf)
        co_return;
    // An empty text means success, any other is the reason shown to the user. Exceptions are
    // turned into text here, so the code after the co_await has just one case to tell apart.
    const auto entferne = [ordner, aus = benutzerordner_]() -> std::u16string {
        try {
            return ErweiterungsPaket::Entferne(ordner, aus) ? u"" : u"Sie ist nicht mehr da.";
        } catch (const Ausnahme& fehler) {
            return fehler.Nachricht();
        }
    };
    const std::u16string hindernis = co_await ImHintergrundAsync(entferne);
    if (hindernis.empty()) {
        // Must come before the hint is set below, because Schalte writes its own text there.
        Schalte(id, true); // for when it is installed again
        std::erase_if(installierte_, [&](const Manifest& m) { return m.Id == id; });
        // The studio may still list the extension as found. This keeps it out of the rows.
        entfernte_.insert(id);
        hinweis_->SetText(Verbinde(u"„", id, u"“ ist entfernt. ", NeuLaden));
    } else {
        hinweis_->SetText(Verbinde(u"„", id, u"“ liess sich nicht entfernen: ", hindernis));
    }
    Aktualisiere();
}

// Commands ---------------------------------------------------------------------------------------------

class Erweiterungsbefehle final : public Objekt {
    TERVAN_KLASSE(Erweiterungsbefehle, Objekt, u"Tervan.Studio.App")

public:
    explicit Erweiterungsbefehle(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        studio_.Biete({.Id = u"studio.erweiterungen.zeigen"}, this, &Erweiterungsbefehle::NenneGeladene);
        studio_.Biete({.Id = u"studio.erweiterungenVerwalten"}, [this] { Zeige(); });
        studio_.Biete({.Id = u"studio.erweiterungen.abbrechen",
                       .Titel = u"Befehle von Erweiterungen abbrechen",
                       .Kategorie = u"Erweiterungen",
                       .Menue = u"hauptmenue/erweiterungen",
                       .Gruppe = u"9_abbrechen"},
                      [this] { studio_.Erweiterungen().BrecheBefehleAb(); });
        // Each change in the state of an extension's command goes to ZeigeStand.
        studio_.Erweiterungen().BefehlGewechselt += {this, &Erweiterungsbefehle::ZeigeStand};
        // The first argument, if there is one, is the path of the package. The window is shown
        // first, since the result appears in it.
        studio_.Biete({.Id = u"studio.erweiterungInstallieren"}, [this](IStudio::Argumente a) {
            return Zeige()->InstalliereAsync(a.empty() ? std::u16string() : a[0]);
        });
    }

private:
    Ref<ErweiterungsFenster> Zeige();
    void NenneGeladene();
    void ZeigeStand(const std::u16string& erweiterung, const std::u16string& befehl,
                    std::u16string_view stand);

    IStudio& studio_; // owns this
};

static const Baustein<Erweiterungsbefehle> baustein;

// Returns the open window, refreshed, or a new one, which fills itself in Aufbau. Both are brought
// to the front.
Ref<ErweiterungsFenster> Erweiterungsbefehle::Zeige() {
    Ref<ErweiterungsFenster> fenster(
        Als<ErweiterungsFenster>(studio_.Andockung().Find(u"studio.erweiterungen")));
    if (fenster)
        fenster->Aktualisiere();
    else
        fenster = Neu<ErweiterungsFenster>(studio_);
    studio_.Zeige(fenster);
    return fenster;
}

void Erweiterungsbefehle::NenneGeladene() {
    constexpr std::u16string_view Kanal = u"Erweiterungen";
    // One line for each manifest, whether its extension runs or not. The channel is then chosen
    // and shown, so the user sees the lines at once.
    for (const Manifest& m : studio_.Erweiterungen().Manifeste())
        studio_.Melde(Kanal, Verbinde(m.Name, u" (", m.Id, u" ", m.Version, u") – ",
                                      studio_.Host().IstAktiv(m.Id) ? u"aktiv" : u"nicht geladen", u" – ",
                                      m.Ordner));
    auto& ausgabe = studio_.Werkzeug<Ausgabe>();
    ausgabe.Waehle(Kanal);
    studio_.Zeige(Ref(&ausgabe));
}

void Erweiterungsbefehle::ZeigeStand(const std::u16string& erweiterung, const std::u16string& befehl,
                                     std::u16string_view stand) {
    // With the title "Formatieren" and the state "läuft", the output gets "------ „Formatieren“
    // läuft ------", and the status line gets the same text with the name of the channel.
    const std::u16string text = Verbinde(u"„", studio_.Beitraege().BefehlsTitel(befehl), u"“ ", stand);
    studio_.Melde(erweiterung, Verbinde(u"------ ", text, u" ------"));
    studio_.Werkzeug<Ausgabe>().Waehle(erweiterung); // where its programs write
    studio_.SetzeZustand(Verbinde(text, u" – Ausgabe: ", erweiterung));
}

} // namespace Tervan::Studio::App
