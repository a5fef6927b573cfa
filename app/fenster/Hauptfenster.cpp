/*
 * Builds the studio's main window, connects its services, switches the open folder and ends
 * everything in order. Aufbau makes the services, then what they contribute, then the layout and
 * the content, because each stage uses members of the one before. Slow disk work runs in the
 * background, and callbacks from services come back to the window through ui_. A folder change
 * runs from WechsleOrdnerAsync through arbeitsbereich_ to OrdnerGewechselt, and ordnerwunsch_
 * tells whether a result still counts. Closing takes two passes through OnClosing: the first is
 * cancelled and starts SchliesseAsync, the second comes once beendet_ is set.
 */
#include "app/fenster/Hauptfenster.h"

#include "app/fenster/Anliegen.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/Dialoge.h"
#include "app/kern/StudioManifest.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/IstVerwehrt.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

using UI::Layout::Dock;
using UI::Layout::DockPanel;

// Channels for Melde: the first takes trouble with settings and saving, the second what concerns
// extensions, their contributions and failed commands.
constexpr std::u16string_view Allgemein = u"Allgemein", Erweiterungskanal = u"Erweiterungen";

// No service exists yet after this. Accessors such as Einstellung() dereference pointers that
// Aufbau fills, so they mustn't be called earlier. zustimmungen_ may read optionen_ here because
// optionen_ is declared before it.
Hauptfenster::Hauptfenster(StudioOptionen optionen)
    : optionen_(std::move(optionen)),
      zustimmungen_(Pfad::Verbinde(optionen_.Konfiguration, u"zustimmungen.json")) {}

void Hauptfenster::RichteKlasseEin() { Anliegen::Beobachte(); }

void Hauptfenster::Aufbau() {
    Window::Aufbau();
    SetWidth(1400);
    SetHeight(900);
    // What is on disks is read side by side, so that the window waits only for the slowest answer.
    const auto erweiterungen = ImHintergrundAsync(
        [ordner = optionen_.Erweiterungsordner] { return ErweiterungsVerwaltung::Suche(ordner); });
    // Started here, waited for further down, so the folder is read while the window is being
    // built.
    const auto ordner = LiesOrdnerAsync(optionen_.Arbeitsordner);
    // Has to exist before the services: they may report problems through Melde, and its output
    // tool is fetched from the layout.
    anordnung_ = Neu<Anordnung>(*this);
    RichteDiensteEin();
    RichteBeitraegeEin(erweiterungen);
    RichteAnordnungEin();
    RichteInhaltEin();
    // Subscribed only now, because OrdnerGewechselt uses sprachen_, host_, aufgaben_ and
    // dokumente_, which the steps above create.
    arbeitsbereich_.Geaendert += {this, &Hauptfenster::OrdnerGewechselt};
    AktualisiereTitel();
    // Gives the folder a limited time to be read, so that the window can come up with it already
    // open. On a slower disk the window appears first, and WechsleOrdnerAsync opens the folder
    // when the same task is done.
    ordner.Warte(optionen_.Ordnergeduld);
    Nebenbei(WechsleOrdnerAsync(optionen_.Arbeitsordner, ordner));
}

// Services ------------------------------------------------------------------------------------

namespace {

// A gap, if there is one, takes the place of the state. For a language shown as C++, "startet"
// without a gap gives "C++: startet…"; with the gap "Server fehlt" it gives "C++: Server fehlt".
std::u16string Statustext(const SprachRegister& sprachen, std::u16string_view sprache,
                          std::u16string_view zustand, std::u16string_view luecke) {
    if (zustand == u"startet")
        zustand = u"startet…";
    else if (zustand == u"neugestartet")
        zustand = u"neu gestartet";
    return Verbinde(sprachen.Anzeigename(sprache), u": ", luecke.empty() ? zustand : luecke);
}

} // namespace

// ui_ comes before the services because their callbacks capture it. After that the order follows
// the constructors: the host needs ui_, the extensions need the host, and the languages are
// connected to both.
void Hauptfenster::RichteDiensteEin() {
    const auto& ordner = optionen_.Konfiguration;
    // This task and the next two run side by side, and their results are collected below, after
    // ui_ and waechter_ have been made.
    const auto anlage = ImHintergrundAsync([ordner] { LegeOrdnerAn(ordner); });
    const auto einstellungen = ImHintergrundAsync(
        [datei = Pfad::Verbinde(ordner, u"einstellungen.json")] { return Neu<Einstellungen>(datei); });
    const auto schalter = ImHintergrundAsync(
        [datei = Pfad::Verbinde(ordner, u"erweiterungen.json")] { return ErweiterungsSchalter(datei); });
    ui_ = std::make_shared<Oberflaeche>(*this, Ref(UI::Dispatcher::Aktuell()));
    // Changes are handed to ui_ instead of being handled in the watcher's own callback, so
    // Uebernimm works on the window where its other code does.
    waechter_ = std::make_shared<Ordnerwaechter>([this, ui = ui_](const Ordnerwaechter::Aenderungen& neue) {
        ui->Auf([this, neue](IStudio&) { Uebernimm(neue); });
    });
    try {
        // Throws what went wrong in the background. A configuration folder that can't be made is
        // reported, and the studio starts all the same.
        anlage.Ergebnis();
    } catch (const Ausnahme& fehler) {
        Melde(Allgemein, fehler.Nachricht());
    }
    einstellungen_ = einstellungen.Ergebnis();
    for (const auto& meldung : einstellungen_->Meldungen())
        Melde(Allgemein, meldung);
    schalter_.emplace(schalter.Ergebnis());
    if (!schalter_->Fehler().empty())
        Melde(Erweiterungskanal, schalter_->Fehler());

    // Holds the window weakly, because the window owns befehle_ and a strong reference would keep
    // both alive for good. Once the window has gone, no command is enabled.
    befehle_->IstFreigegeben = [ich = Schwach<Hauptfenster>(this)](std::u16string_view id) {
        const auto fenster = ich.Hole();
        return fenster && fenster->beitraege_->IstFreigegeben(id, fenster->kontext_);
    };
    // A failure is told twice: with the command's id in the output channel, and with its title in
    // the status line. The title is looked up inside Auf, where the contributions can be reached
    // through the studio.
    befehle_->Fehlgeschlagen += [ui = ui_](const std::u16string& id, const std::exception_ptr& fehler) {
        const std::u16string grund = Beschreibe(fehler).Nachricht;
        ui->Schreibe(Erweiterungskanal, Verbinde(u"Befehl „", id, u"“: ", grund, u"\r\n"));
        ui->Auf([id, grund](IStudio& studio) {
            studio.SetzeZustand(Verbinde(u"„", studio.Beitraege().BefehlsTitel(id), u"“: ", grund));
        });
    };
    host_ = Neu<HostAnschluss>(optionen_.Host, ui_, befehle_);
    // Key and value are copied into the inner function, since the references may be gone by the
    // time it runs.
    host_->KontextGesetzt += [ui = ui_](const std::u16string& schluessel, const Kontextwert& wert) {
        ui->Auf([=](IStudio& studio) { studio.Kontext().Setze(schluessel, wert); });
    };
    erweiterungen_ = Neu<ErweiterungsVerwaltung>(befehle_, beitraege_, host_, einstellungen_);
    erweiterungen_->Meldung +=
        [ui = ui_](const std::u16string& text) { ui->Schreibe(Erweiterungskanal, text + u"\r\n"); };

    sprachen_ = Neu<SprachDienste>(ui_, diagnosen_);
    sprachen_->Verbinde(*host_, erweiterungen_->Sprachen());
    sprachen_->ZustandGeaendert += [ui = ui_, sprachen = erweiterungen_->Sprachen()](
                                       const std::u16string& sprache, const std::u16string& zustand,
                                       const std::optional<std::u16string>& grund) {
        // When a server is stopped, the reason is dropped and the state itself is shown. In other
        // states a given reason wins over the state, as Statustext decides.
        const std::u16string luecke = zustand == u"angehalten" ? u"" : grund.value_or(u"");
        // The language is part of the id, so two languages don't overwrite each other's status.
        ui->SetzeStatus(u"sprache." + sprache, Statustext(*sprachen, sprache, zustand, luecke));
    };
}

/// The studio's own come first, so nobody can take their names.
void Hauptfenster::RichteBeitraegeEin(const Aufgabe<std::vector<ManifestErgebnis>>& erweiterungen) {
    for (const auto& problem : beitraege_->Fuege(StudioManifest()))
        Melde(Erweiterungskanal, problem);
    leisten_ = Neu<Befehlsleisten>(*this);
    dokumente_ = Neu<Dokumente>(*this);
    // Needs the studio's manifest to be added already: these commands are offered by id alone, and
    // Erklaere throws for one that has neither an entry nor a title.
    BieteBefehle();
    erscheinung_ = Neu<Erscheinung>(*this, optionen_.System);
    aufgaben_ = Neu<Aufgabenwerk>(*this, host_, diagnosen_);
    ansichten_ = Neu<Erweiterungsansichten>(*this);
    anordnung_->MacheWerkzeuge();
    // The window keeps what each kind creates, so the features live as long as it does.
    for (const Bausteinart* art : Bausteinart::Alle())
        bausteine_.push_back(art->Erzeuge(*this));
    // Waits here for the search that Aufbau started. The switches are passed by address, so
    // schalter_ mustn't be filled anew afterwards.
    erweiterungen_->Lade(erweiterungen.Ergebnis(), &*schalter_);
    erscheinung_->Waehle();
}

/// Whatever goes wrong with them, the studio goes on.
Aufgabe<> Hauptfenster::StarteErweiterungenAsync() {
    constexpr int64_t Frist = 10'000;
    // Keeps the window alive while the coroutine waits. The other coroutines with this line do it
    // for the same reason.
    const Ref ich(this);
    Begonnen();
    SetzeZustand(u"Erweiterungen werden geladen…");
    const auto start = erweiterungen_->StarteAsync(arbeitsbereich_.Ordner());
    // Erste gives the index of the task that is done first, so anything but 0 means that the ten
    // seconds ran out. The start isn't cancelled then; it goes on in the background while the
    // steps below run.
    if (co_await Erste(start, Verzoegerung(Frist)) != 0)
        Melde(Erweiterungskanal, u"Die Erweiterungen brauchen lange; das Studio wartet nicht auf sie.");
    else if (start.Fehler())
        Melde(Erweiterungskanal, Beschreibe(start.Fehler()).Nachricht);
    // Reached after success, failure and timeout alike, so views and tasks are set up even without
    // working extensions.
    ansichten_->WeckeBaeume();
    ansichten_->LadeSeiten();
    aufgaben_->Plane();
    SetzeZustand(u"Bereit");
}

void Hauptfenster::SpeichereEinstellungen() {
    SchreibeNebenher(u"Die Einstellungen liessen sich nicht speichern", einstellungen_->Speicherung());
}

// Keeps one queue per error text, with room for a single waiting job. If B and then C arrive while
// A is being written, C replaces B, and only A and C are run. A job must therefore write the whole
// state, not just a change to it.
void Hauptfenster::SchreibeNebenher(const std::u16string& fehlertext, std::function<void()> arbeit) {
    Schreibfolge& folge = schreibfolgen_[fehlertext];
    folge.Naechste = std::move(arbeit);
    // A running SchreibeAsync picks up the new job by itself. A second one would let two writes of
    // the same queue overlap.
    if (!folge.Lauf || folge.Lauf->IstFertig())
        folge.Lauf = SchreibeAsync(fehlertext);
}

// Takes the text by value, because the coroutine may outlive the caller's string.
Aufgabe<> Hauptfenster::SchreibeAsync(std::u16string fehlertext) {
    const Ref ich(this);
    // The reference stays valid across the waits: a std::map doesn't move its entries when others
    // are added.
    Schreibfolge& folge = schreibfolgen_[fehlertext];
    while (folge.Naechste) {
        // Empties the slot before the write begins, so a job that arrives meanwhile is seen as new
        // by the loop.
        const auto lauf = ImHintergrundAsync(std::exchange(folge.Naechste, nullptr));
        folge.Arbeit = lauf;
        // Waits for the end without throwing; the failure is read from the task afterwards, and
        // the loop can go on with the next job.
        co_await Erste(lauf);
        const std::u16string fehler = lauf.Fehler() ? Beschreibe(lauf.Fehler()).Nachricht : std::u16string();
        // The same error in a row is reported once. A successful write stores an empty text, so if
        // that error comes back later, it is reported again.
        if (std::exchange(folge.Fehler, fehler) != fehler && !fehler.empty())
            Melde(Allgemein, Verbinde(fehlertext, u": ", fehler));
    }
}

void Hauptfenster::Melde(std::u16string_view kanal, std::u16string_view text) {
    Werkzeug<Ausgabe>().Schreibe(kanal, Verbinde(text, u"\r\n"));
}

// Commands ------------------------------------------------------------------------------------

void Hauptfenster::Biete(const Befehlsangabe& befehl, Befehlshandler handler) {
    // A command that no manifest knows is declared from the given details first, so that the
    // lookup below finds it.
    if (!beitraege_->Befehl(befehl.Id))
        Erklaere(befehl);
    const BefehlsBeitrag& beitrag = *beitraege_->Befehl(befehl.Id);
    // Title, category and symbol come from the contribution. If the manifest already has the
    // command, those given in befehl are ignored.
    befehle_->Registriere({.Id = beitrag.Id,
                           .Titel = beitrag.Titel,
                           .Kategorie = beitrag.Kategorie,
                           .Symbol = beitrag.Symbol,
                           .Ausfuehren = [handler = std::move(handler), ich = Schwach<Hauptfenster>(this)](
                                             Argumente argumente) -> Aufgabe<> {
                               // The strong reference lasts until the handler is done, so the
                               // window can't go in the middle of a command. If it has gone
                               // already, nothing happens.
                               if (const auto fenster = ich.Hole())
                                   co_await handler(std::move(argumente));
                           }});
}

/// What the manifest would say, if it knew the command.
void Hauptfenster::Erklaere(const Befehlsangabe& befehl) {
    // Without a title there is nothing to show, so an id that stands alone must already be in the
    // manifest.
    if (befehl.Titel.empty())
        throw InvalidOperationException(Verbinde(u"Den Befehl „", befehl.Id, u"“ gibt es nicht."));
    // Carries the studio's own id, so the command counts as one of the studio's.
    Manifest manifest{.Id = StudioManifest().Id};
    Studio::Beitraege& neu = manifest.Beitraege;
    neu.Befehle = {{befehl.Id, befehl.Titel, befehl.Kategorie, {}, befehl.Freigabe}};
    if (!befehl.Menue.empty())
        neu.Menues = {{befehl.Menue, befehl.Id, befehl.Gruppe, {}}};
    if (!befehl.Taste.empty())
        neu.Kuerzel = {{befehl.Id, befehl.Taste, {}}};
    for (const auto& problem : beitraege_->Fuege(manifest))
        Melde(Erweiterungskanal, problem);
}

void Hauptfenster::FuehreAus(const std::u16string& befehl) { Nebenbei(befehle_->AusfuehrenAsync(befehl)); }

void Hauptfenster::HaengeKontextmenue(UIElement& element,
                                      std::function<std::vector<MenueEintrag>()> eintraege,
                                      Befehlsleisten::Befehlslauf lauf) {
    leisten_->HaengeKontextmenue(element, std::move(eintraege), std::move(lauf));
}

/// Those that mean the studio as a whole.
void Hauptfenster::BieteBefehle() {
    Biete({.Id = u"studio.ordnerOeffnen"}, this, &Hauptfenster::OeffneOrdnerAsync);
    Biete({.Id = u"studio.ordnerSchliessen"}, [this] {
        // Makes readings and checks that are still under way outdated. Otherwise a slow disk could
        // open its folder after the user has closed the folder.
        ordnerwunsch_++;
        arbeitsbereich_.Oeffne({});
    });
    Biete({.Id = u"studio.beenden"}, [this] { Close(); });
    Biete({.Id = u"studio.anordnungZuruecksetzen"}, [this] { anordnung_->BaueStandard(); });
    Biete({.Id = u"studio.neuLaden"}, this, &Hauptfenster::LadeNeu);
    Biete({.Id = u"studio.info"}, this, &Hauptfenster::ZeigeInfoAsync);
    Biete({.Id = u"studio.textKopieren"}, [this](Argumente argumente) -> Aufgabe<> {
        constexpr size_t Hoechstens = 1'048'576;
        auto* ablage = UI::Eingabe::EingabeVerwaltung::Von(*this)->Zwischenablage;
        // Without a clipboard or an argument nothing happens, and neither does it for a text of
        // more than 1,048,576 UTF-16 units; one of exactly that size is still copied.
        if (ablage && !argumente.empty() && argumente[0].size() <= Hoechstens)
            ablage->SchreibeText(argumente[0]);
        co_return;
    });
}

/// Why it can't be opened; empty if it can.
static std::u16string Hindernis(const std::u16string& ordner) {
    // A folder to which access is denied passes this test on purpose of the second condition: the
    // attempt to read it below gives the real reason.
    if (ArtVon(ordner) != Dateiart::Ordner && !IstVerwehrt(ordner))
        return u"Den Ordner gibt es nicht: " + Anzeigename(ordner);
    try {
        // The listing itself isn't needed, only whether reading it throws.
        LiesOrdner(ordner);
        return {};
    } catch (const Ausnahme& e) {
        return u"Der Ordner lässt sich nicht lesen.\n" + e.Nachricht();
    }
}

Aufgabe<> Hauptfenster::OeffneOrdnerAsync(Argumente argumente) {
    std::optional<std::u16string> ordner;
    // A caller that passes a folder skips the dialog.
    if (!argumente.empty())
        ordner = argumente[0];
    else
        ordner = co_await Dialoge::OrdnerAsync(Fenster(), u"Ordner öffnen", arbeitsbereich_.Startordner());
    if (!ordner)
        co_return;
    // Counted only after the choice, so a cancelled dialog leaves an earlier wish alone. If A gets
    // 4 and the user asks for B during the check, the count is 5, and A ends here silently, even
    // if there was an error to show.
    const int wunsch = ++ordnerwunsch_;
    const auto pruefe = [pfad = *ordner] { return Hindernis(pfad); };
    const std::u16string grund = co_await ImHintergrundAsync(pruefe);
    if (wunsch != ordnerwunsch_)
        co_return;
    if (grund.empty())
        co_await WechsleOrdnerAsync(*ordner);
    else
        co_await Dialoge::MeldungAsync(Fenster(), MeldungsArt::Fehler, grund, {}, Dialoge::Anlass::Gefragt);
}

Aufgabe<Hauptfenster::Ordnerstand> Hauptfenster::LiesOrdnerAsync(std::u16string_view ordner) {
    return ImHintergrundAsync([ordner = std::u16string(ordner)] {
        // Works on an Arbeitsbereich of its own, so the background never touches the window's.
        Arbeitsbereich neuer;
        neuer.Oeffne(ordner);
        return Ordnerstand(neuer);
    });
}

Aufgabe<> Hauptfenster::WechsleOrdnerAsync(std::u16string ordner) {
    return WechsleOrdnerAsync(ordner, LiesOrdnerAsync(ordner));
}

/// Disks take their time. Whoever asks for another folder meanwhile gets that.
Aufgabe<> Hauptfenster::WechsleOrdnerAsync(std::u16string ordner, Aufgabe<Ordnerstand> lesung) {
    const Ref ich(this);
    // Remembers the count without raising it; whoever acts on a new wish of the user raises it
    // beforehand.
    const int wunsch = ordnerwunsch_;
    auto stand = co_await lesung;
    if (wunsch != ordnerwunsch_)
        co_return;
    // Lies ready for OrdnerGewechselt, which takes it when Oeffne reports the change, and so
    // needn't read the disk itself.
    gelesener_ = std::move(stand);
    arbeitsbereich_.Oeffne(ordner);
    // If Oeffne reported no change, nobody has taken the reading, and it mustn't be mistaken for
    // that of the next folder.
    gelesener_.reset();
}

Aufgabe<> Hauptfenster::ZeigeInfoAsync() {
    co_await Dialoge::MeldungAsync(
        Fenster(), MeldungsArt::Info,
        Verbinde(u"Tervan.Studio ", StudioManifest().Version, u"\nEine IDE mit Tervan.UI für Linux."), {},
        Dialoge::Anlass::Gefragt);
}

// The window ------------------------------------------------------------------------------------

void Hauptfenster::RichteAnordnungEin() {
    ansichten_->Stelle(*anordnung_);
    anordnung_->BaueStandard();
    anordnung_->Lade(optionen_.Arbeitsordner);
    anordnung_->Manager->ActiveContentChanged += [this](UI::Controls::DockManager&) {
        SetzeKontext();
        status_.VornGewechselt();
        AktivGewechselt();
    };
    // The handler above was attached after the layout had been built and loaded, so the first
    // state has to be set by hand.
    SetzeKontext();
    AktivGewechselt();
}

void Hauptfenster::RichteInhaltEin() {
    leisten_->Baue();
    auto rahmen = Neu<DockPanel>();
    for (const Ref<UIElement>& oben : {Ref<UIElement>(leisten_->Palette), Ref<UIElement>(leisten_->Menue),
                                       Ref<UIElement>(leisten_->Leiste)}) {
        DockPanel::SetDock(*oben, Dock::Top);
        rahmen->FuegeHinzu(oben);
    }
    DockPanel::SetDock(*status_.Leiste, Dock::Bottom);
    rahmen->FuegeHinzu(status_.Leiste);
    rahmen->FuegeHinzu(anordnung_->Manager);
    SetContent(Ref<Objekt>(rahmen));

    AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        // A key that is handled already isn't passed to tasten_, and it stays handled.
        e.Handled = e.Handled || tasten_.Verarbeite(e);
    });
    Abonniere(IsActiveProperty, [this] {
        if (IsActive()) // the user comes back from other programs
            PruefeFremdeAenderungen();
    });
}

void Hauptfenster::Uebernimm(const Ordnerwaechter::Aenderungen& aenderungen) {
    // The window is passed as a parameter, not captured: a coroutine keeps its parameters, but the
    // captures of this temporary lambda are gone at the end of the statement.
    Nebenbei([](Ref<Hauptfenster> ich) -> Aufgabe<> { // they are its own
        co_await ich->zustimmungen_.LiesNeuAsync();
    }(Ref(this)));
    DateienGeaendert();
    dokumente_->UebernimmFremdes(aenderungen);
    // Counts what lies directly in the folder and is more than a change of content. With /p/ open,
    // a new /p/Makefile counts, but /p/src/a.cpp and an edited /p/Makefile don't. The end
    // separator is removed so that both sides compare equal.
    const auto betrifft = [ordner = Pfad::OhneEndtrenner(arbeitsbereich_.Ordner())](const auto& aenderung) {
        return aenderung.second != Dateiaenderung::Geaendert && Pfad::Ordner(aenderung.first) == ordner;
    };
    if (std::ranges::any_of(aenderungen, betrifft))
        aufgaben_->Plane(); // there may be a Makefile now, or a program
}

// Fills the values against which commands are checked for being enabled. Keys without a value get
// an empty Kontextwert, so nothing is left over from the content that was active before.
void Hauptfenster::SetzeKontext() {
    const auto editor = AktiverEditor();
    const auto aktiver = anordnung_->Manager->ActiveContent();
    kontext_.Setze(u"editorOffen", bool(editor));
    kontext_.Setze(u"editorFokus", editor && aktiver == editor.get());
    kontext_.Setze(u"dateiendung",
                   editor ? Kontextwert(NachKlein(Pfad::Endung(editor->Pfad()))) : Kontextwert());
    kontext_.Setze(u"ansichtFokus", aktiver && !aktiver->Id().empty()
                                        ? Kontextwert(std::u16string(aktiver->Id()))
                                        : Kontextwert());
    kontext_.Setze(u"arbeitsordnerOffen", !arbeitsbereich_.Ordner().empty());
}

void Hauptfenster::AktualisiereTitel() {
    const auto& ordner = arbeitsbereich_.Ordner();
    // For /p/demo/ the end separator goes first, then the last part is taken: "demo –
    // Tervan.Studio".
    SetTitle(ordner.empty()
                 ? std::u16string(u"Tervan.Studio")
                 : Verbinde(Anzeigename(Pfad::Name(Pfad::OhneEndtrenner(ordner))), u" – Tervan.Studio"));
}

// Reads the disk twice, for the real path and for the folder's settings, which is why
// LiesOrdnerAsync creates it in the background.
Hauptfenster::Ordnerstand::Ordnerstand(const Arbeitsbereich& bereich)
    : Ort(EchterPfad(bereich.Ordner())), Einstellung(Einstellungen::LiesOrdner(bereich.Einstellungsdatei())) {
}

void Hauptfenster::OrdnerGewechselt() {
    const std::u16string ordner = arbeitsbereich_.Ordner();
    // Uses the prepared reading and empties gelesener_. When the folder changes without one, as on
    // closing it, the state is read right here.
    Ordnerstand stand = gelesener_ ? *std::exchange(gelesener_, {}) : Ordnerstand(arbeitsbereich_);
    AktualisiereTitel();
    sprachen_->SetzeArbeitsordner(stand.Ort);
    host_->MeldeArbeitsordner(ordner); // starts the servers anew
    SetzeKontext();
    // Messages of earlier folders stay in the list. With 2 known and 3 after the switch, only the
    // third is reported.
    const size_t bekannte = einstellungen_->Meldungen().size();
    // What the previous folder's settings still have to save is written in the background. Its
    // path is part of the error text and thus of the queue's key, so folders don't replace each
    // other's jobs.
    if (const auto alte = einstellungen_->WechsleArbeitsbereich(std::move(stand.Einstellung)))
        SchreibeNebenher(Verbinde(u"Einstellungen liessen sich nicht speichern, in ", alte->Pfad()),
                         [alte] { alte->Speichere(); });
    for (const auto& meldung : std::span(einstellungen_->Meldungen()).subspan(bekannte))
        Melde(Allgemein, meldung);
    aufgaben_->OrdnerGewechselt();
    Nebenbei(erweiterungen_->ArbeitsordnerGeoeffnetAsync(ordner));
    Nebenbei(WechsleDateienAsync());
}

Aufgabe<> Hauptfenster::WechsleDateienAsync() {
    const Ref ich(this);
    // Documents are brought back only if the layout reports that the switch took place.
    if (co_await anordnung_->WechsleAsync(arbeitsbereich_.Ordner()))
        co_await dokumente_->HoleZurueckAsync();
}

// The end -----------------------------------------------------------------------------------------

void Hauptfenster::LadeNeu() {
    // If the options bring a way to restart, it is used and the window isn't closed here.
    // Otherwise the window closes, and Neustart() tells the caller which folder to start with.
    if (optionen_.Neustart)
        return Nebenbei(optionen_.Neustart());
    neuLaden_ = true;
    Close();
}

std::optional<std::u16string> Hauptfenster::Neustart() const {
    // The wish alone isn't enough, since the user can still refuse to close; beendet_ shows that
    // the services have ended.
    return neuLaden_ && beendet_ ? std::optional(arbeitsbereich_.Ordner()) : std::nullopt;
}

/// First the user has a say, then the services end; only then the window goes.
void Hauptfenster::OnClosing(UI::CancelEventArgs& e) {
    Window::OnClosing(e);
    // Nothing to do if the base class has refused, or if the services have ended and this is the
    // second pass.
    if (e.Cancel || beendet_)
        return;
    e.Cancel = true;
    // While a question is open or the services are ending, a further attempt to close is cancelled
    // without asking again.
    if (!std::exchange(schliesst_, true))
        ui_->Spaeter([this](IStudio&) { Nebenbei(SchliesseAsync()); });
}

Aufgabe<> Hauptfenster::SchliesseAsync() {
    const Ref ich(this);
    const auto frage = dokumente_->DuerfenSchliessenAsync();
    // Waits without throwing, so that the flags below are set right even if the question fails.
    // The later co_await passes the failure on.
    co_await Erste(frage);
    // After a no or a failure it is false again, so the next attempt to close asks anew.
    schliesst_ = frage.Stand() == Aufgabenstand::Erfuellt && frage.Ergebnis();
    // A refused close also ends the wish to reload; a later plain close would otherwise restart
    // the studio.
    neuLaden_ = neuLaden_ && schliesst_;
    const bool darf = co_await frage;
    if (darf)
        co_await BeendeAsync();
}

/// What would be typed while the services end would be lost, so nothing can be.
Aufgabe<> Hauptfenster::BeendeAsync() {
    const Ref ich(this);
    // Lets the end run once, even if BeendeSofort comes while SchliesseAsync is already on its way
    // here.
    if (std::exchange(endet_, true))
        co_return;
    static_cast<UIElement&>(*Als<UIElement>(Content())).SetIsEnabled(false);
    SetzeZustand(u"Das Studio wird beendet…");
    co_await Erste(BeendeDiensteAsync()); // whatever fails, the window goes
    beendet_ = true;
    // Comes through OnClosing again, which lets it pass now that beendet_ is set.
    Close();
}

void Hauptfenster::Rette() {
    if (!endet_)
        dokumente_->Rette();
}

void Hauptfenster::BeendeSofort() {
    // Must come before BeendeAsync, which sets endet_ and so turns Rette into a step without
    // effect.
    Rette();
    // Keeps a close that arrives meanwhile from asking the user.
    schliesst_ = true;
    Nebenbei(BeendeAsync());
}

Aufgabe<> Hauptfenster::BeendeDiensteAsync() {
    constexpr int64_t Frist = 2'000;     // for all together
    constexpr int64_t Textfrist = 6'000; // for texts that are being saved, and programs to be let go
    const Ref ich(this);
    anordnung_->Speichere();
    SpeichereEinstellungen();
    aufgaben_->Beende();
    std::vector<Aufgabe<>> enden;
    // Collects the tasks of those who have something to finish; they are waited for below.
    Endet(enden);
    const Aufgabe<> frist = Verzoegerung(Frist);
    // Both services begin to end at once and share one timer, so with 1.5 and 1.8 seconds the wait
    // is 1.8, not 3.3.
    const Aufgabe<> dienste[] = {sprachen_->DisposeAsync(), host_->DisposeAsync()};
    // Each of these gets a timer of its own, unlike the services, because unsaved texts matter
    // more than a quick end.
    for (const auto& ende : enden)
        co_await Erste(ende, Verzoegerung(Textfrist));
    for (const auto& ende : dienste)
        co_await Erste(ende, frist);
    // Writes that aren't done when the shared time is up are left to SchreibeRest.
    for (const auto& [fehlertext, folge] : schreibfolgen_)
        co_await Erste(*folge.Lauf, frist);
}

void Hauptfenster::SchreibeRest() {
    constexpr int64_t Frist = 10'000; // for all together
    // A fixed end for all queues: if the first takes 4 seconds, 6 are left for the others, and
    // after that the wait is 0.
    const int64_t ende = JetztMs() + Frist;
    const auto warte = [&](const Aufgabe<>& arbeit) {
        return arbeit.Warte(std::max<int64_t>(ende - JetztMs(), 0));
    };
    // Waits for the write itself, not for the coroutine around it, and starts the waiting job on
    // its own. That job is left out if the running write doesn't finish in time, so the two can't
    // overlap.
    for (auto& [fehlertext, folge] : schreibfolgen_)
        if (warte(*folge.Arbeit) && folge.Naechste)
            warte(ImHintergrundAsync(std::exchange(folge.Naechste, nullptr)));
}

} // namespace Tervan::Studio::App
