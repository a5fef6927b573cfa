/*
 * Finds out which tasks and start profiles the host offers, and runs them. Changes at the host, in
 * the settings or in the folder end in Plane, which gathers them into one AktualisiereAsync for
 * the start list and the context values. Build commands fetch the tasks afresh, save the editors
 * and go through FuehreAusAsync to LaufeAsync; a program start first runs the task its profile
 * names, by the same path, and then StarteProgramm. Running tasks stand in laufende_ and programs
 * outside the terminal in programme_, so that they can be aborted separately.
 */
#include "app/fenster/Aufgabenwerk.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Werkzeugfenster.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/KontextWerte.h"
#include "app/protokoll/Ausfuellen.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Prozess.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"

#include <csignal>

namespace Tervan::Studio::App {

namespace {

constexpr std::u16string_view Erstellen = u"Erstellen", Programm = u"Programm";
constexpr std::u16string_view Profileinstellung = u"starten.profil";
constexpr std::u16string_view OhneAntwort = u"Die Aufgaben liessen sich nicht holen.";
// Command and task group. BieteBefehle registers the commands from this table and Hindernis looks
// up the group of a command in it.
constexpr std::pair<std::u16string_view, std::u16string_view> Gruppenbefehle[] = {
    {u"erstellen.erstellen", u"erstellen"},
    {u"erstellen.neu", u"neuErstellen"},
    {u"erstellen.bereinigen", u"bereinigen"},
    {u"test.alle", u"testen"},
};

/// Takes the lines of a task to the output window, as many at a time as have come.
class KanalAusgabe final : public IAufgabenAusgabe, public std::enable_shared_from_this<KanalAusgabe> {
public:
    KanalAusgabe(std::shared_ptr<Oberflaeche> ui, std::u16string_view kanal)
        : ui_(std::move(ui)), kanal_(kanal) {}

    void Zeile(std::u16string_view text) override {
        {
            std::lock_guard halt(sperre_);
            (offene_ += text) += u"\r\n";
            // Only the first line since the last Leere plans a call; those that follow are taken
            // along by it. A thousand lines in one burst thus cost one call and not a thousand.
            if (std::exchange(geplant_, true))
                return;
        }
        // Holds the object until the call has run, even if the task has ended by then. This needs
        // an object made with make_shared.
        ui_->Spaeter([ich = shared_from_this()](IStudio& studio) { ich->Leere(studio); });
    }

    // Also called directly when a run ends. A call still planned then finds nothing and writes
    // nothing.
    void Leere(IStudio& studio) {
        std::u16string text;
        {
            std::lock_guard halt(sperre_);
            geplant_ = false;
            // Swapped out under the lock and written after it, so a thread with new lines doesn't
            // wait for the output window.
            text.swap(offene_);
        }
        if (!text.empty())
            studio.Werkzeug<Ausgabe>().Schreibe(kanal_, text);
    }

private:
    const std::shared_ptr<Oberflaeche> ui_;
    const std::u16string kanal_;
    std::mutex sperre_; // guards what follows
    std::u16string offene_;
    bool geplant_ = false;
};

std::u16string_view Wort(std::u16string_view gruppe) {
    constexpr std::pair<std::u16string_view, std::u16string_view> Woerter[] = {
        {u"erstellen", u"Erstellen"},
        {u"neuErstellen", u"Neu erstellen"},
        {u"bereinigen", u"Bereinigen"},
        {u"testen", u"Testen"},
    };
    for (const auto& [eine, wort] : Woerter)
        if (eine == gruppe)
            return wort;
    return u"Aufgabe";
}

std::u16string KeineAufgabe(std::u16string_view gruppe) {
    return Verbinde(u"Keine Aufgabe für „", Wort(gruppe), u"“.");
}

std::u16string NichtGestartet(std::u16string_view titel) {
    return Verbinde(u"„", titel, u"“ liess sich nicht starten.");
}

// Begins with a comma, to be hung on a result: 2 errors and 1 warning give ", 2 Fehler, 1
// Warnung". Zeros are left out, so a run without either adds nothing.
std::u16string Zahlen(const AufgabenLauf& lauf) {
    std::u16string text;
    if (lauf.Fehler > 0)
        text += Verbinde(u", ", lauf.Fehler, u" Fehler");
    if (lauf.Warnungen > 0)
        text += Verbinde(u", ", lauf.Warnungen, lauf.Warnungen == 1 ? u" Warnung" : u" Warnungen");
    return text;
}

/// Nothing when the host can't answer.
template <typename T>
Aufgabe<std::optional<T>> Hole(Aufgabe<T> frage) {
    try {
        co_return co_await frage;
    } catch (const Ausnahme&) {
        // An empty optional is not the same as an empty list: with the list the host has answered
        // and there is nothing to offer. Exceptions of other kinds go on to the caller.
        co_return std::nullopt;
    }
}

} // namespace

// The service gets a function instead of a path, so it can ask for the folder that is open at that
// moment. The function refers to studio, which must therefore outlive it.
Aufgabenwerk::Aufgabenwerk(IStudio& studio, Ref<HostAnschluss> host, const Ref<DiagnosenSammlung>& diagnosen)
    : studio_(studio), host_(std::move(host)),
      dienst_(Neu<AufgabenDienst>(diagnosen, [&studio] { return studio.Ordner().Ordner(); })) {}

void Aufgabenwerk::Aufbau() {
    BieteBefehle();
    // Holds the bridge and not this; the object is looked up through the studio once the call
    // runs.
    auto neu = [ui = studio_.Bruecke()](const std::u16string&) {
        ui->Auf([](IStudio& studio) { studio.Aufgaben().Plane(); });
    };
    host_->AufgabenGeaendert += neu;
    host_->Aktiviert += neu;
    studio_.Einstellung().Geaendert += neu; // profiles may name it
    host_->SchalterGeaendert += [ui = studio_.Bruecke()] {
        ui->Auf([](IStudio& studio) { Nebenbei(studio.Aufgaben().LassePruefen()); });
    };
    Leiste->Gewechselt += {this, &Aufgabenwerk::MerkeProfil};
    studio_.AktivGewechselt += {this, &Aufgabenwerk::MerkeVorn};
    // Only a file directly in the open folder counts. With /a/b open, /a/b/x.py leads to a refresh
    // and /a/b/c/x.py doesn't.
    studio_.DokumentGeoeffnet += [this](EditorDokument& dokument) {
        if (Pfad::Ordner(dokument.Pfad()) == Pfad::OhneEndtrenner(studio_.Ordner().Ordner()))
            Plane(); // it may be new, and a program
    };
    Leiste->Knopf->AddHandler(UI::Controls::Button::ClickEvent, [this](UI::UIElement&, UI::RoutedEventArgs&) {
        studio_.FuehreAus(u"debuggen.starten");
    });
    studio_.Kontext().Setze(u"aufgabeLaeuft", false);
}

void Aufgabenwerk::BieteBefehle() {
    for (const auto& [befehl, gruppe] : Gruppenbefehle)
        studio_.Biete({.Id = std::u16string(befehl)},
                      [this, g = std::u16string(gruppe)](Argumente) { return ErstelleEinmalAsync(g); });
    // With extension and id that one task runs. With fewer arguments the empty group makes
    // ErstelleAsync ask the user, with all tasks to choose from.
    studio_.Biete({.Id = u"aufgaben.ausfuehren"}, [this](Argumente a) {
        return a.size() < 2 ? ErstelleAsync({}) : FuehreBenannteAusAsync(a[0], a[1]);
    });
    studio_.Biete({.Id = u"starten.profilWaehlen"}, this, &Aufgabenwerk::WaehleProfilAsync);
    studio_.Biete({.Id = u"erstellen.abbrechen"}, this, &Aufgabenwerk::BrecheAufgabenAb);
    studio_.Biete({.Id = u"starten.ohneDebuggen"},
                  [this](Argumente) -> Aufgabe<> { co_await StarteOhneDebuggenAsync(); });
}

// What is offered --------------------------------------------------------------------------------

void Aufgabenwerk::OrdnerGewechselt() {
    // Findings and profiles of the old folder go at once. The refresh has to wait for the host,
    // and until then the button would still offer them.
    dienst_->VergissFunde();
    Leiste->Setze({}, {});
    Plane();
}

// Many changes in a row give one refresh.
void Aufgabenwerk::Plane() {
    if (std::exchange(geplant_, true))
        return;
    studio_.Bruecke()->Spaeter([](IStudio& studio) {
        // Cleared before the refresh begins, so a change that comes while it waits for the host
        // plans another one.
        studio.Aufgaben().geplant_ = false;
        Nebenbei(studio.Aufgaben().AktualisiereAsync());
    });
}

// Error texts that came with the answer are reported even when the list itself is missing.
Aufgabe<Aufgabenwerk::Aufgabenliste>
Aufgabenwerk::HoleAufgabenAsync(std::optional<std::u16string> erweiterung) {
    Texte fehler;
    auto aufgaben = co_await Hole(host_->AufgabenAsync(fehler, std::move(erweiterung)));
    MeldeFehler(fehler);
    co_return aufgaben;
}

Aufgabe<> Aufgabenwerk::AktualisiereAsync() {
    const auto fenster = studio_.Fenster();
    // Refreshes can overlap while they wait. If 6 begins while 5 still waits, 5 finds another
    // number after its waits and leaves without changing anything.
    const int32_t generation = ++generation_;
    // Asked before the wait: if the host becomes complete only in the meantime, this list may
    // still lack tasks and must not decide which findings stay.
    const bool vollstaendig = host_->IstVollstaendig();
    const auto aufgaben = co_await HoleAufgabenAsync();
    if (!aufgaben)
        co_return;
    Texte fehler;
    auto profile = co_await Hole(host_->StartprofileAsync(fehler));
    if (!profile || generation != generation_)
        co_return;
    MeldeFehler(fehler);
    if (vollstaendig)
        dienst_->BehalteFunde(*aufgaben);
    SetzeKontext(*aufgaben, !profile->empty());
    // Tells Hindernis that the context values are up to date. If a refresh fails, bekannte_ stays
    // behind generation_ and Hindernis keeps silent.
    bekannte_ = generation;
    Leiste->Setze(std::move(*profile), studio_.Einstellung().LiesText(Profileinstellung));
}

void Aufgabenwerk::SetzeKontext(const std::vector<AufgabenEintrag>& aufgaben, bool profile) {
    KontextWerte& kontext = studio_.Kontext();
    // Groups without a task are set to false too, or the values of the last folder would remain.
    for (std::u16string_view gruppe : AufgabenGruppen::Alle)
        kontext.Setze(Verbinde(u"aufgaben.", gruppe),
                      std::ranges::any_of(aufgaben, [&](auto& a) { return a.Aufgabe->Gruppe == gruppe; }));
    kontext.Setze(u"aufgaben.vorhanden", !aufgaben.empty());
    kontext.Setze(u"startprofile", profile);
}

// The reason why a build command has nothing to do, or an empty text. It is also empty while that
// isn't certain: a refresh is planned or under way, or a task is running that may bring new ones.
std::u16string Aufgabenwerk::Hindernis(std::u16string_view befehl) const {
    const auto gruppe =
        std::ranges::find(Gruppenbefehle, befehl, [](const auto& eintrag) { return eintrag.first; });
    const bool bekannt = !geplant_ && bekannte_ == generation_ && laufende_.empty();
    if (!bekannt || gruppe == std::end(Gruppenbefehle) ||
        studio_.Kontext().Lies(Verbinde(u"aufgaben.", gruppe->second)) == Kontextwert(true))
        return {};
    return KeineAufgabe(gruppe->second);
}

/// Each text once.
void Aufgabenwerk::MeldeFehler(const Texte& fehler) {
    constexpr size_t Hoechstens = 1000;
    // The size is tested before the insertion, so after 1000 different texts the set stops growing
    // and further ones go unreported.
    for (const std::u16string& text : fehler)
        if (gemeldete_.size() < Hoechstens && gemeldete_.insert(text).second)
            studio_.Melde(u"Erweiterungen", text);
}

// Tasks ------------------------------------------------------------------------------------------------

/// However often an impatient user asks before it runs.
Aufgabe<> Aufgabenwerk::ErstelleEinmalAsync(std::u16string gruppe) {
    const auto fenster = studio_.Fenster();
    auto lauf = gruppenlaeufe_.find(gruppe);
    // A second request joins the run that is still going, and a finished one gives way to a new
    // run. Each group has its own entry, so testing doesn't hold up building.
    if (lauf == gruppenlaeufe_.end() || lauf->second.IstFertig())
        lauf = gruppenlaeufe_.insert_or_assign(gruppe, ErstelleAsync(gruppe)).first;
    // A copy, because the entry may have been replaced by the time the wait is over.
    const Aufgabe<> dieser = lauf->second;
    co_await dieser;
}

// Fetches, chooses, saves and runs. Each step can end it, and nothing runs unless the files are
// saved.
Aufgabe<> Aufgabenwerk::ErstelleAsync(std::u16string gruppe) {
    const auto fenster = studio_.Fenster();
    wunsch_.emplace(studio_);
    auto aufgaben = co_await HoleAufgabenAsync();
    if (!aufgaben)
        co_return studio_.SetzeZustand(OhneAntwort);
    if (!gruppe.empty())
        std::erase_if(*aufgaben, [&](auto& a) { return a.Aufgabe->Gruppe != gruppe; });
    if (aufgaben->empty()) {
        studio_.SetzeZustand(gruppe.empty() ? u"Keine Aufgaben." : KeineAufgabe(gruppe));
        co_return;
    }
    auto gewaehlte = std::ranges::find_if(*aufgaben, [](auto& a) { return a.Aufgabe->Vorgabe; });
    // Asks when no group is given, or when several tasks fit and none is the default. Of two tests
    // without a default the user picks one; a single test, or a default among several, runs
    // without a question.
    if (gruppe.empty() || (gewaehlte == aufgaben->end() && aufgaben->size() > 1)) {
        Texte zeilen;
        for (const auto& a : *aufgaben)
            zeilen.push_back(Verbinde(a.Aufgabe->Titel, u" (", a.Aufgabe->Id, u")"));
        const std::u16string titel(gruppe.empty() ? u"Aufgabe ausführen" : Wort(gruppe));
        const auto index = co_await Dialoge::AuswahlAsync(fenster, titel, zeilen, u"Ausführen");
        if (!index)
            co_return;
        // Set anew, because the time in the dialog lies between the first request and the choice.
        wunsch_.emplace(studio_);
        gewaehlte = aufgaben->begin() + *index;
    } else if (gewaehlte == aufgaben->end()) {
        gewaehlte = aufgaben->begin();
    }
    if (co_await SpeichereAsync())
        co_await FuehreAusAsync(*gewaehlte->Aufgabe);
}

/// Programs read the files, and not what stands in the editors.
Aufgabe<bool> Aufgabenwerk::SpeichereAsync() {
    IStudio& studio = studio_;
    const auto fenster = studio.Fenster();
    const bool gespeichert = co_await studio.SpeichereBearbeiteteAsync();
    if (!gespeichert)
        studio.SetzeZustand(u"Nicht alles ist gespeichert; nichts wurde gestartet.");
    co_return gespeichert;
}

// Asks for the tasks of this extension only, as ids are compared without the name of the
// extension.
Aufgabe<> Aufgabenwerk::FuehreBenannteAusAsync(std::u16string erweiterung, std::u16string id) {
    const auto fenster = studio_.Fenster();
    wunsch_.emplace(studio_);
    const auto aufgaben = co_await HoleAufgabenAsync(erweiterung);
    if (!aufgaben)
        co_return studio_.SetzeZustand(OhneAntwort);
    const auto a = std::ranges::find_if(*aufgaben, [&](auto& a) { return a.Aufgabe->Id == id; });
    if (a == aufgaben->end())
        studio_.SetzeZustand(Verbinde(u"Die Aufgabe „", id, u"“ gibt es nicht."));
    else if (co_await SpeichereAsync())
        co_await FuehreAusAsync(*a->Aufgabe);
}

void Aufgabenwerk::ZeigeKanal(std::u16string_view kanal, const std::u16string& ersteZeile) {
    studio_.Melde(kanal, ersteZeile);
    auto& ausgabe = studio_.Werkzeug<Ausgabe>();
    ausgabe.Waehle(kanal);
    constexpr int64_t Weile = 1'000;
    // Whoever has typed within the last second is taken to be at work and not waiting. At 50 000
    // ms, anything typed since 49 000 counts.
    const bool wartet = BenutzerWartet() && !Anliegen::Tippt(studio_, JetztMs() - Weile);
    studio_.ZeigeNebenbei(ausgabe, wartet);
    if (wartet)
        wunsch_.emplace(studio_); // it has the keyboard if it stands where he was
}

/// Builds in one folder wait for each other: each would take for finished what the other has half written.
Aufgabe<AufgabenLauf> Aufgabenwerk::FuehreAusAsync(StudioAufgabe aufgabe, CancellationTokenSource abbruch) {
    constexpr std::u16string_view Bauende[] = {u"erstellen", u"neuErstellen", u"bereinigen"};
    // Other groups, such as tests, begin at once and leave bauten_ alone, so no build waits for
    // them.
    if (!std::ranges::count(Bauende, aufgabe.Gruppe))
        return LaufeAsync(std::move(aufgabe), {}, std::move(abbruch));
    // Read before aufgabe is moved on. A task without a working folder counts as one in the open
    // folder.
    const std::u16string ordner = aufgabe.Arbeitsordner.value_or(studio_.Ordner().Ordner());
    const auto davor = bauten_.find(ordner);
    // Each build waits for the one entered last, which makes a chain: with A running, B waits for
    // A and C for B. The entry must be read here, before the new run replaces it.
    auto lauf =
        LaufeAsync(std::move(aufgabe), davor == bauten_.end() ? std::nullopt : std::optional(davor->second),
                   std::move(abbruch));
    bauten_.insert_or_assign(ordner, lauf);
    return lauf;
}

Aufgabe<AufgabenLauf> Aufgabenwerk::LaufeAsync(StudioAufgabe aufgabe,
                                               std::optional<Aufgabe<AufgabenLauf>> davor,
                                               CancellationTokenSource abbruch) {
    const auto fenster = studio_.Fenster();
    const std::u16string_view wort = Wort(aufgabe.Gruppe);
    // Entered before the wait, so that an abort also reaches a build that hasn't had its turn.
    laufende_.push_back(abbruch);
    studio_.Kontext().Setze(u"aufgabeLaeuft", true);
    if (davor && !davor->IstFertig()) {
        studio_.SetzeZustand(Verbinde(wort, u" wartet, bis der Ordner frei ist…"));
        co_await Erste(*davor);
        // An abort doesn't shorten the wait, it is noticed after it. A third build that waits for
        // this one can therefore not run beside the first. The channel has no line of this run
        // yet, so none is needed to close it.
        if (abbruch.Token().IstAbgebrochen()) {
            Vergiss(abbruch);
            co_return AufgabenLauf{.Abgebrochen = true};
        }
    }
    ZeigeKanal(Erstellen, Verbinde(u"------ ", wort, u" gestartet: ", aufgabe.Titel, u" ------"));
    studio_.SetzeZustand(aufgabe.Gruppe == u"sonstige" ? Verbinde(u"Aufgabe wird ausgeführt: ", aufgabe.Titel)
                                                       : Verbinde(wort, u" wird gestartet…"));

    const auto ausgabe = std::make_shared<KanalAusgabe>(studio_.Bruecke(), Erstellen);
    const auto arbeit = dienst_->FuehreAusAsync(aufgabe, ausgabe, abbruch.Token());
    co_await Erste(arbeit);
    Vergiss(abbruch);
    // Lines may still be waiting for their planned call. They have to go out before the closing
    // line is written, or they would stand below it.
    ausgabe->Leere(studio_);
    const AufgabenLauf lauf = co_await arbeit;

    // An exit code of its own for a run in which there was nothing to test. With OhneTests 5 and
    // Code 5 the result is neither success nor failure; an aborted run is reported as aborted
    // whatever its code.
    const bool ohneTests = aufgabe.OhneTests && lauf.Code == aufgabe.OhneTests && !lauf.Abgebrochen;
    const std::u16string_view ergebnis = lauf.Abgebrochen     ? u"abgebrochen"
                                         : ohneTests          ? u"es lief kein Test"
                                         : lauf.Erfolgreich() ? u"erfolgreich"
                                                              : u"fehlgeschlagen";
    studio_.Melde(Erstellen, Verbinde(u"========== ", wort, u": ", ergebnis, Zahlen(lauf), u" =========="));
    // The number appears only for a failure with counted errors: 3 of them give "fehlgeschlagen (3
    // Fehler)". A run that failed without a recognised error shows the bare word.
    const bool mitZahl = !lauf.Abgebrochen && !lauf.Erfolgreich() && lauf.Fehler > 0;
    studio_.SetzeZustand(ohneTests ? u"Es lief kein Test."
                         : mitZahl ? Verbinde(wort, u" ", ergebnis, u" (", lauf.Fehler, u" Fehler)")
                                   : Verbinde(wort, u" ", ergebnis));
    if (lauf.Fehler > 0)
        FehlerGefunden();
    // The task may have written files that stand open in the editors.
    studio_.PruefeFremdeAenderungen();
    Plane(); // there may be new programs to start
    if (lauf.SchalterNeu)
        Nebenbei(LassePruefen());
    co_return lauf;
}

/// What language servers held for errors may be none. They look only now and then how sources are compiled.
Aufgabe<> Aufgabenwerk::LassePruefen() {
    constexpr int64_t Geduld = 6'000;
    const auto fenster = studio_.Fenster();
    // One wait serves all who ask during it: calls at 0 and at 4 seconds lead to one check, at 6
    // seconds.
    if (std::exchange(prueftBald_, true))
        co_return;
    co_await Verzoegerung(Geduld);
    // Reset before the documents are gone through, so a later change gets a wait of its own.
    prueftBald_ = false;
    for (const auto& dokument : studio_.Editoren())
        if (dokument->Anbindung)
            dokument->Anbindung->Gespeichert();
}

// With two tasks running, the end of the first leaves aufgabeLaeuft true; it turns false with the
// last.
void Aufgabenwerk::Vergiss(const CancellationTokenSource& abbruch) {
    std::erase(laufende_, abbruch);
    studio_.Kontext().Setze(u"aufgabeLaeuft", !laufende_.empty());
}

void Aufgabenwerk::BrecheAufgabenAb() {
    // Goes through a copy: a run that reacts at once takes itself out of laufende_, which would
    // upset a loop over the original.
    for (const auto& abbruch : std::vector(laufende_))
        abbruch.BrichAb();
}

// Unlike the abort command, this ends the started programs as well.
void Aufgabenwerk::Beende() {
    BrecheAufgabenAb();
    for (const auto& abbruch : std::vector(programme_))
        abbruch.BrichAb();
    dienst_->BrecheAlle();
}

// Start profiles ----------------------------------------------------------------------------------------

Aufgabe<> Aufgabenwerk::WaehleProfilAsync(Argumente argumente) {
    if (argumente.size() >= 2)
        co_return WaehleProfil(argumente[0], argumente[1]);
    const auto profile = Leiste->Profile(); // while the user chooses, a build may bring others
    Texte zeilen;
    for (const auto& eintrag : profile)
        zeilen.push_back(eintrag.Profil->Titel);
    const auto fenster = studio_.Fenster();
    // Passed on by extension and id and not by index, because the index belongs to the copy and
    // the list may have a different order by now.
    if (const auto index = co_await Dialoge::AuswahlAsync(fenster, u"Startprofil wählen", zeilen, u"Wählen"))
        WaehleProfil(profile[size_t(*index)].Erweiterung, profile[size_t(*index)].Profil->Id);
}

void Aufgabenwerk::WaehleProfil(std::u16string_view erweiterung, std::u16string_view id) {
    const auto& profile = Leiste->Profile();
    const auto ort = std::ranges::find_if(
        profile, [&](auto& p) { return p.Erweiterung == erweiterung && p.Profil->Id == id; });
    if (ort == profile.end())
        studio_.SetzeZustand(u"Das Startprofil gibt es nicht.");
    else
        Leiste->Waehle(int32_t(ort - profile.begin()));
}

// Stores the key that the next refresh hands to the list to find the same profile again, and that
// NimmGebautesAsync looks for after a build.
void Aufgabenwerk::MerkeProfil(const StartprofilEintrag& eintrag) {
    studio_.Einstellung().Setze(std::u16string(Profileinstellung), StartLeiste::Schluessel(eintrag), true);
    studio_.SpeichereEinstellungen();
}

/// Who looks something up in another file still works on the last one of the extension's language.
void Aufgabenwerk::MerkeVorn() {
    const auto dokument = studio_.AktiverEditor();
    const auto& sprachen = *studio_.Erweiterungen().Sprachen();
    const auto* sprache = dokument ? sprachen.NachPfad(dokument->Pfad()) : nullptr;
    // A file of a language that belongs to no extension changes nothing: after x.py and then a
    // plain text, x.py remains the one for the extension of Python.
    if (const auto* besitzer = sprache ? sprachen.Erweiterung(sprache->Id) : nullptr)
        vorn_[*besitzer] = dokument->Pfad();
}

/// Other files don't run in a folder that came from somewhere: it may bring a Python of its own, and more.
static bool LiegtIn(const EditorDokument& dokument, std::u16string_view ordner) {
    const auto in = [](std::u16string_view pfad, std::u16string_view ort) {
        // The slash at the end keeps neighbours apart: /work/app2/x.py doesn't lie in /work/app.
        return pfad.starts_with(Verbinde(Pfad::OhneEndtrenner(ort), u"/"));
    };
    // The second test compares the real paths of both, for a file that was opened by way of a
    // link.
    return in(dokument.Pfad(), ordner) || in(dokument.EchterPfad(), EchterPfad(ordner));
}

// The chosen profile, ready to start. One that names "vorn" gets the path of the last file of its
// extension's language; without such a file another profile steps in, or the status line says why
// nothing starts.
std::optional<StartprofilEintrag> Aufgabenwerk::HoleProfil() {
    const auto* gewaehlter = Leiste->Gewaehlt();
    if (!gewaehlter) {
        studio_.SetzeZustand(u"Kein Startprofil.");
        return std::nullopt;
    }
    const Json profil = NachJson(*gewaehlter->Profil);
    if (!Nennt(profil, u"vorn"))
        return *gewaehlter;
    MerkeVorn();
    const auto vorn = vorn_.find(gewaehlter->Erweiterung);
    // Remembered is only the path, and the document may have been closed since.
    const auto dokument = vorn == vorn_.end() ? nullptr : studio_.OffenesDokument(vorn->second);
    if (!dokument) {
        // A substitute must come from the same extension, start a program and do without a file in
        // front, or it would fail for the same reason.
        const auto passt = [&](const StartprofilEintrag& e) {
            return e.Erweiterung == gewaehlter->Erweiterung && StartLeiste::StartetProgramm(e) &&
                   !Nennt(NachJson(*e.Profil), u"vorn");
        };
        const auto anderes = std::ranges::find_if(Leiste->Profile(), passt);
        if (anderes != Leiste->Profile().end())
            return *anderes;
        studio_.SetzeZustand(Verbinde(u"„", gewaehlter->Profil->Titel, u"“: Es ist keine offen."));
        return std::nullopt;
    }
    const std::u16string& offener = studio_.Ordner().Ordner();
    // If the host doesn't report IstVertraut(), a file from elsewhere runs in its own folder: with
    // /work/app open, /tmp/x.py gets /tmp. A file at /work/app/sub/x.py still gets /work/app.
    const bool laeuftDort = !offener.empty() && (host_->IstVertraut() || LiegtIn(*dokument, offener));
    const std::u16string ordner(laeuftDort ? offener : Pfad::Ordner(dokument->Pfad()));
    return StartprofilEintrag{
        gewaehlter->Erweiterung,
        VonJson<Startprofil>(Fuelle(profil, {{u"vorn", dokument->Pfad()}, {u"vornOrdner", ordner}}))};
}

/// Once, however often an impatient user asks before the program runs.
Aufgabe<bool> Aufgabenwerk::StarteOhneDebuggenAsync() {
    const auto fenster = studio_.Fenster();
    const auto eintrag = HoleProfil();
    if (!eintrag)
        co_return false;
    if (!StartLeiste::StartetProgramm(*eintrag)) {
        studio_.SetzeZustand(
            Verbinde(u"„", eintrag->Profil->Titel, u"“ geht nur mit Debugger: „Debuggen starten“ (F5)."));
        co_return false;
    }
    // The key is the whole profile with the file filled in. The same profile with another file in
    // front is thus a start of its own, while the same one twice is joined.
    const std::u16string profil = VonUtf8(NachJson(*eintrag->Profil).Schreibe());
    auto start = starts_.find(profil);
    if (start == starts_.end() || start->second.IstFertig())
        start = starts_.insert_or_assign(profil, StarteAsync(*eintrag)).first;
    const Aufgabe<bool> dieser = start->second;
    co_return co_await dieser;
}

// True means that the program was set going, not that it has ended or succeeded.
Aufgabe<bool> Aufgabenwerk::StarteAsync(StartprofilEintrag eintrag) {
    const auto fenster = studio_.Fenster();
    // May put another profile into eintrag, the one that was just built, so what is started below
    // is read from there afterwards.
    const auto grund = co_await FuehreVorherAusAsync(eintrag);
    if (grund)
        studio_.SetzeZustand(*grund);
    else
        StarteProgramm(*eintrag.Profil);
    co_return !grund;
}

// Saves, runs the task the profile asks for, and returns the reason against a start, or nothing if
// it can go ahead.
Aufgabe<std::optional<std::u16string>> Aufgabenwerk::FuehreVorherAusAsync(StartprofilEintrag& eintrag,
                                                                          CancellationToken abbruch) {
    // Refers into eintrag, which NimmGebautesAsync may overwrite; after that call profil must not
    // be read.
    const Startprofil& profil = *eintrag.Profil;
    const bool gewuenscht = Leiste->IstGewuenscht(); // while it is built, the list may lack it
    wunsch_.emplace(studio_);
    // Reset before the first way out, so that an early end doesn't leave the answer of the last
    // start.
    fandFehler_ = false;
    if (!co_await studio_.SpeichereBearbeiteteAsync())
        co_return Verbinde(u"Nicht alles ist gespeichert – „", profil.Titel, u"“ wird nicht gestartet.");
    if (!profil.VorherAufgabe)
        co_return std::nullopt;
    const auto aufgaben = co_await HoleAufgabenAsync(eintrag.Erweiterung);
    if (!aufgaben)
        co_return std::u16string(OhneAntwort);
    const auto a =
        std::ranges::find_if(*aufgaben, [&](auto& a) { return a.Aufgabe->Id == *profil.VorherAufgabe; });
    if (a == aufgaben->end())
        co_return Verbinde(u"Die Aufgabe „", *profil.VorherAufgabe, u"“ vor dem Start von „", profil.Titel,
                           u"“ gibt es nicht.");
    // The build has a source of its own, which can also be aborted from laufende_. The caller's
    // abort is passed on to it, but aborting the build doesn't abort what the caller does besides.
    const CancellationTokenSource bauabbruch;
    const auto anmeldung = abbruch.BeiAbbruch([bauabbruch] { bauabbruch.BrichAb(); });
    const AufgabenLauf lauf = co_await FuehreAusAsync(*a->Aufgabe, bauabbruch);
    fandFehler_ = lauf.Fehler > 0;
    if (lauf.Erfolgreich())
        co_return co_await NimmGebautesAsync(eintrag, gewuenscht);
    const std::u16string grund =
        lauf.Abgebrochen ? u"Abgebrochen" : Verbinde(Wort(a->Aufgabe->Gruppe), u" fehlgeschlagen");
    co_return Verbinde(grund, u" – „", profil.Titel, u"“ wird nicht gestartet.");
}

/// What the button says is what starts. Only where there was no program before the build, or that is gone,
/// another one takes its place. Why there is none, or nothing.
Aufgabe<std::optional<std::u16string>> Aufgabenwerk::NimmGebautesAsync(StartprofilEintrag& eintrag,
                                                                       bool gewuenscht) {
    const auto nennt = [](const StartprofilEintrag& e, std::u16string_view name) {
        return Nennt(NachJson(*e.Profil), name);
    };
    const bool fehlt = nennt(eintrag, u"programm");
    Texte fehler;
    auto profile = co_await Hole(host_->StartprofileAsync(fehler, eintrag.Erweiterung));
    if (!profile)
        co_return std::nullopt;
    // Left are those that need the same task and whose program is known, as the others couldn't be
    // started now either.
    std::erase_if(*profile, [&](const StartprofilEintrag& e) {
        return e.Profil->VorherAufgabe != eintrag.Profil->VorherAufgabe || nennt(e, u"programm");
    });
    const auto gemerkter = studio_.Einstellung().LiesText(Profileinstellung);
    // Without a program in the profile, its own key leads nowhere, so the one stored in the
    // settings is looked for.
    const auto gesuchtes = std::ranges::find(*profile, fehlt ? gemerkter : StartLeiste::Schluessel(eintrag),
                                             StartLeiste::Schluessel);
    // Three cases: the profile is found again and taken with its new values; it isn't, and the
    // default steps in if there was no program before or nobody had wished for this one; otherwise
    // eintrag stays as it is.
    const auto* gebautes = gesuchtes != profile->end() ? &*gesuchtes
                           : fehlt || !gewuenscht      ? Leiste->Vorgabe(*profile)
                                                       : nullptr;
    if (gebautes && !nennt(*gebautes, u"vorn")) // the file in front is already filled in
        eintrag = *gebautes;
    else if (fehlt)
        co_return u"Im Ordner ist kein Programm, das sich starten liesse.";
    co_return std::nullopt;
}

// Returns at once: both ways run on by themselves, and a failure to start shows up later in the
// status line.
void Aufgabenwerk::StarteProgramm(const Startprofil& profil) {
    studio_.SetzeZustand(Verbinde(u"„", profil.Titel, u"“ gestartet")); // first: it may fail at once
    if (profil.ImTerminal) {
        Prozessstart start{.Programm = profil.Programm,
                           .Argumente = profil.Argumente,
                           .Ordner = profil.Arbeitsordner.value_or(studio_.Ordner().Ordner())};
        if (profil.Umgebung)
            start.Umgebung.assign(profil.Umgebung->begin(), profil.Umgebung->end());
        Nebenbei(StarteImTerminalAsync(profil.Titel, std::move(start)));
    } else {
        ZeigeKanal(Programm, Verbinde(u"------ ", profil.Titel, u" wird gestartet ------"));
        const StudioAufgabe aufgabe{.Id = u"start:" + profil.Id,
                                    .Titel = profil.Titel,
                                    .Gruppe = u"sonstige",
                                    .Programm = profil.Programm,
                                    .Argumente = profil.Argumente,
                                    .Arbeitsordner = profil.Arbeitsordner,
                                    .Umgebung = profil.Umgebung,
                                    .Fehlermuster = {}};
        // Not through FuehreAusAsync: a running program doesn't set aufgabeLaeuft, holds up no
        // build and isn't ended by the command that aborts tasks.
        Nebenbei(FuehreProgrammAusAsync(aufgabe));
    }
}

Aufgabe<> Aufgabenwerk::StarteImTerminalAsync(std::u16string titel, Prozessstart start) {
    const auto fenster = studio_.Fenster();
    const auto id = co_await studio_.Werkzeug<Terminals>().StarteAsync(titel, std::move(start));
    // Only the failure is told, as StarteProgramm has already announced the start.
    if (!id)
        studio_.SetzeZustand(NichtGestartet(titel));
}

void Aufgabenwerk::MeldeAbsturz(std::u16string_view titel, int32_t code) {
    constexpr std::pair<int, std::u16string_view> Abstuerze[] = {
        {SIGSEGV, u"SIGSEGV"}, {SIGABRT, u"SIGABRT"}, {SIGBUS, u"SIGBUS"},
        {SIGFPE, u"SIGFPE"},   {SIGILL, u"SIGILL"},
    };
    for (const auto& [signal, name] : Abstuerze)
        if (code == 128 + signal)
            studio_.SetzeZustand(Verbinde(u"„", titel, u"“ ist abgestürzt (", name, u")."));
}

Aufgabe<> Aufgabenwerk::FuehreProgrammAusAsync(StudioAufgabe aufgabe) {
    const auto fenster = studio_.Fenster();
    const CancellationTokenSource abbruch;
    programme_.push_back(abbruch);
    const auto ausgabe = std::make_shared<KanalAusgabe>(studio_.Bruecke(), Programm);
    const auto arbeit = dienst_->FuehreAusAsync(aufgabe, ausgabe, abbruch.Token());
    co_await Erste(arbeit);
    std::erase(programme_, abbruch);
    // As with tasks, the remaining lines go out before the closing one.
    ausgabe->Leere(studio_);
    const AufgabenLauf lauf = co_await arbeit;
    const std::u16string ende = lauf.Abgebrochen ? u"abgebrochen"
                                : lauf.Code      ? Verbinde(u"beendet (Code ", *lauf.Code, u")")
                                                 : u"nicht gestartet";
    // An exit code means that the program ran, and then only a crash is worth a word in the status
    // line. No code and no abort means that it never started.
    if (lauf.Code && !lauf.Abgebrochen)
        MeldeAbsturz(aufgabe.Titel, *lauf.Code);
    else if (!lauf.Abgebrochen)
        studio_.SetzeZustand(NichtGestartet(aufgabe.Titel));
    const std::u16string meldung = Verbinde(aufgabe.Titel, u" ", ende);
    studio_.Melde(Programm, Verbinde(u"------ ", meldung, u" ------"));
    // Announced to screen readers as well, politely, so that it waits until they have finished
    // speaking.
    fenster->Automation().Melde(meldung, UI::Automation::AutomationLiveSetting::Polite);
}

} // namespace Tervan::Studio::App
