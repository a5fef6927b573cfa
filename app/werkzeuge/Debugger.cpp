/*
 * Joins the debug service to the studio: commands start, halt and step a program, and what the
 * service reports is brought into windows, status line and title. Beobachte hears of each change,
 * asks a stopped session for threads and frames ahead of time and sends one message to the
 * window's thread. There Folge decides whether to show the state at once or after a short wait,
 * and ZeigeZustand compares it with what is on the screen. The second task is the folder: its
 * breakpoints and watched expressions are loaded, saved and, where the folder brought them along,
 * held in Fremde until they are allowed.
 */
#include "app/werkzeuge/Debugger.h"

#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Ordnervertrauen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/Zustimmungen.h"
#include "app/werkzeuge/AusgabeFenster.h"
#include "app/werkzeuge/HaltepunkteFenster.h"
#include "app/werkzeuge/TerminalFenster.h"
#include "app/werkzeuge/VariablenFenster.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/fehler/Meldung.h"
#include "global/lsp/LspLeser.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

static const Baustein<Debugger> baustein;

// Ausdruckseinstellung is the key under which WechsleOrdner reads the watched expressions and
// MerkeAusdruecke writes them.
constexpr std::u16string_view Kanal = DebugAusgabe::Kanal, Ausdruckseinstellung = u"debuggen.ueberwachen";

// Set-up --------------------------------------------------------------------------------------------

void Debugger::Aufbau() {
    dienst_ = Neu<DebugDienst>(Ref(&studio_.Erweiterungen()), punkte_, studio_.Bruecke());
    // The hook captures its own Ref to the tasks rather than `this`, so it doesn't depend on the
    // life of the Debugger.
    dienst_->VorStart = [aufgaben = Ref(&studio_.Aufgaben())](StartprofilEintrag& eintrag,
                                                              CancellationToken abbruch) {
        return aufgaben->FuehreVorherAusAsync(eintrag, std::move(abbruch));
    };
    marken_ = Neu<Haltmarken>(studio_, punkte_,
                              [ich = Schwach<Debugger>(this)] { return ich.Hole()->Haltestelle(); });
    RichteFensterEin();
    RichteBefehleEin();
    Beobachte();
    // Loading or clearing may change many points in a row; bundled, that costs one refresh.
    punkte_->Geaendert +=
        [melde = Gebuendelt(&Debugger::HaltepunkteGeaendert)](const std::u16string&) { melde(); };
    // HaltepunkteGeaendert starts the clock afresh each time. Changes at 0 and 2 seconds are
    // therefore saved once, at 5.
    uhr_->SetInterval(std::chrono::seconds(3));
    uhr_->Tick += {this, &Debugger::Sichere};
    ZeigeStand(Stand::Aus);

    // The settings of a folder are there before this hears of it.
    studio_.Begonnen += [this] {
        studio_.Ordner().Geaendert += {this, &Debugger::WechsleOrdner};
        WechsleOrdner();
    };
    // The clock is stopped first, as the points are saved right here. Ending the service takes
    // time, so its task goes into the list of whoever raised the event.
    studio_.Endet += [this](std::vector<Aufgabe<>>& enden) {
        uhr_->Stop();
        SpeichereHaltepunkte();
        enden.push_back(dienst_->DisposeAsync());
    };
}

void Debugger::RichteFensterEin() {
    auto& aufrufe = studio_.Werkzeug<AufruflisteFenster>();
    aufrufe.RahmenGewaehlt += [this](const DebugRahmen& rahmen) { Nebenbei(ZeigeRahmen(this, rahmen)); };
    aufrufe.ThreadGewaehlt += [this](int32_t thread) { Nebenbei(ZeigeThread(this, thread)); };
    studio_.Werkzeug<LokalFenster>().Gesetzt += {this, &Debugger::ZeigeWerte};
    studio_.Werkzeug<UeberwachenFenster>().Gesetzt += {this, &Debugger::ZeigeWerte};
    studio_.Werkzeug<UeberwachenFenster>().AusdrueckeGeaendert += {this, &Debugger::MerkeAusdruecke};
    // Window and breakpoints share one Fremde: an expression struck off there counts as allowed in
    // both.
    studio_.Werkzeug<UeberwachenFenster>().Fremde = punkte_->Fremde;
    punkte_->Fremde->Eingegeben += {this, &Debugger::MerkeEingabe};
    studio_.Werkzeug<DirektFenster>().Ziel = [this] { return Haltestelle(); };
    studio_.Werkzeug<DirektFenster>().Ausgewertet += {this, &Debugger::ZeigeWerte};
    auto& punkte = studio_.Werkzeug<HaltepunkteFenster>();
    punkte.Setze(punkte_);
    punkte.Geoeffnet += [this](const Haltepunkt& punkt) {
        const Global::Lsp::Position ort{punkt.Zeile, 0};
        studio_.Springe(Dateiuri::Von(punkt.Datei), {ort, ort});
    };
}

void Debugger::RichteBefehleEin() {
    studio_.Biete({.Id = u"debuggen.starten"}, this, &Debugger::StarteAsync);
    studio_.Biete({.Id = u"debuggen.neuStarten"}, this, &Debugger::StarteNeuAsync);
    studio_.Biete({.Id = u"debuggen.alleUnterbrechen"}, this, &Debugger::HalteAnAsync);
    studio_.Biete({.Id = u"debuggen.haltepunktUmschalten"}, this, &Debugger::SchalteHaltepunkt);
    studio_.Biete({.Id = u"debuggen.beenden"}, dienst_.get(), &DebugDienst::BeendenAsync);
    studio_.Biete({.Id = u"debuggen.alleHaltepunkteLoeschen"}, punkte_.get(), &Haltepunkte::EntferneAlle);
    // The second names are requests of the Debug Adapter Protocol and must be spelled as there;
    // Laufe hands them on as they are.
    constexpr std::pair<const char16_t*, const char16_t*> Laeufe[] = {
        {u"debuggen.weiter", u"continue"},
        {u"debuggen.prozedurschritt", u"next"},
        {u"debuggen.einzelschritt", u"stepIn"},
        {u"debuggen.ausfuehrenBisRuecksprung", u"stepOut"},
    };
    for (const auto& [id, befehl] : Laeufe)
        studio_.Biete({.Id = id},
                      [ich = this, befehl = befehl](IStudio::Argumente) { return Laufe(ich, befehl); });
}

// Turns a step into a function that can be called often but runs once for each batch: three calls
// before the window's thread gets to it lead to one run. The flag is atomic and shared by all
// copies of the function, so two threads calling at once also plan just one.
std::function<void()> Debugger::Gebuendelt(void (Debugger::*schritt)()) {
    return [ui = studio_.Bruecke(), schwach = Schwach<Debugger>(this), schritt,
            geplant = std::make_shared<std::atomic<bool>>(false)] {
        if (!geplant->exchange(true))
            ui->Spaeter([=](IStudio&) {
                *geplant = false;
                // The flag is already down, so a change made during the step plans another run. If
                // the Debugger is gone by now, nothing happens.
                if (const auto ich = schwach.Hole())
                    (ich.get()->*schritt)();
            });
    };
}

// Commands ------------------------------------------------------------------------------------------

Aufgabe<> Debugger::StarteAsync() {
    befehlszeit_ = JetztMs();
    // With a session there, the same command means going on. Laufe ignores it if the program isn't
    // stopped.
    if (dienst_->Aktive()) {
        co_await Laufe(this, u"continue");
        co_return;
    }
    const auto gewaehlter = studio_.Aufgaben().HoleProfil();
    if (!gewaehlter)
        co_return;
    // Both references lead into gewaehlter, which lives in the coroutine's frame and so outlasts
    // each co_await below.
    const StartprofilEintrag& eintrag = *gewaehlter;
    const std::u16string& titel = eintrag.Profil->Titel;
    if (!eintrag.Profil->Debuggen) {
        const Ref<Aufgabenwerk> aufgaben(&studio_.Aufgaben());
        const bool laeuft = co_await aufgaben->StarteOhneDebuggenAsync();
        if (laeuft)
            studio_.SetzeZustand(
                Verbinde(u"„", titel, u"“ hat keinen Debugger und wurde ohne Debuggen gestartet."));
        co_return;
    }
    // Before the start, so that the user's answer is there when the session begins.
    co_await FrageNachFremden(this);
    studio_.Melde(Kanal, Verbinde(u"------ Debuggen: ", titel, u" ------"));
    studio_.SetzeZustand(Verbinde(u"„", titel, u"“ wird mit Debugger gestartet…"));
    co_await Begleite(this, dienst_->StarteAsync(eintrag));
}

Aufgabe<> Debugger::StarteNeuAsync() { return Begleite(this, dienst_->NeuStartenAsync()); }

/// The user can end it while his program is still being built.
Aufgabe<> Debugger::Begleite(Selbst ich, Aufgabe<std::optional<std::u16string>> start) {
    const auto fenster = ich->studio_.Fenster();
    // A counter, since a restart can overlap a start: when the first of two ends, 1 is left and
    // debuggen.startet stays true.
    ich->startende_++;
    ich->studio_.Kontext().Setze(u"debuggen.startet", true);
    // Waits for the end without taking the result. Counter and flag are put right before `co_await
    // start` takes it, so they hold even if that throws.
    co_await Erste(start);
    ich->startende_--;
    ich->studio_.Kontext().Setze(u"debuggen.startet", ich->startende_ > 0);
    ich->Begonnen(co_await start);
}

void Debugger::Begonnen(const std::optional<std::u16string>& fehler) {
    // No value means that the start worked. Otherwise the text goes to the status line, and unless
    // the user broke off, to the output channel as well.
    if (!fehler) {
        if (!Haltestelle().Sitzung) // else it says why it stands
            studio_.SetzeZustand(u"Bereit");
        return;
    }
    studio_.SetzeZustand(*fehler);
    if (*fehler == DebugAdapterErgebnis::Abgebrochen)
        return;
    studio_.Melde(Kanal, *fehler);
    if (studio_.Aufgaben().FandFehler())
        return; // the list of them stands in front
    auto& ausgabe = studio_.Werkzeug<AusgabeFenster>();
    ausgabe.Waehle(Kanal);
    studio_.ZeigeNebenbei(ausgabe, studio_.Aufgaben().BenutzerWartet());
}

Aufgabe<> Debugger::HalteAnAsync() {
    befehlszeit_ = JetztMs();
    if (const Sitzung sitzung = dienst_->Aktive())
        co_await sitzung->AnhaltenAsync();
}

Aufgabe<> Debugger::Laufe(Selbst ich, std::u16string befehl) {
    const Sitzung sitzung = ich->dienst_->Aktive();
    if (!sitzung || !sitzung->IstAngehalten())
        co_return;
    // What an earlier "continue" left behind doesn't count any more. Only a new "continue" can set
    // it again, so a step won't bring the terminal to the front; GibTastaturZurueck uses it up.
    ich->weiter_.reset();
    if (befehl == u"continue" && ich->ausTerminal_ && !Anliegen::Tippt(ich->studio_, ich->haltzeit_))
        ich->weiter_.emplace(ich->studio_);
    ich->befehlszeit_ = JetztMs();
    co_await sitzung->LaufeAsync(std::move(befehl));
}

void Debugger::SchalteHaltepunkt() {
    const auto dokument = studio_.AktiverEditor();
    if (!dokument || !dokument->Editor().ShowGlyphMargin()) // a text that only the adapter has
        return;
    const auto& text = dokument->Editor().Document();
    const auto& puffer = text.Puffer(); // a line is selected up to where the next one begins
    // If a line runs from 40 and the next begins at 60, selecting the whole line leaves the caret
    // at 60, one line too far; minus 1 gives 59. Without a selection, or with one drawn backwards,
    // the caret is at the start of it and nothing is taken off.
    const int32_t zeile = text.ZeileVon(puffer.Caret() - (puffer.Caret() > puffer.AuswahlAnfang()));
    const bool da = punkte_->Schalte(dokument->Pfad(), zeile);
    studio_.SetzeZustand(Verbinde(da ? u"Haltepunkt" : u"Kein Haltepunkt", u" in Zeile ", zeile + 1));
}

// What belongs to the folder ---------------------------------------------------------------------------

void Debugger::WechsleOrdner() {
    // Has to come before Lade, while the points and their folder are still the old ones.
    SpeichereHaltepunkte();
    punkte_->Lade({});
    punkte_->Fremde->Leere();
    // Reading goes on in the background; until it is done, the new folder has no points.
    Nebenbei(LadeHaltepunkte(this, studio_.Ordner().Ordner()));
    UeberwachenFenster::Texte ausdruecke;
    const Json gemerkte = studio_.Einstellung().Roh(Ausdruckseinstellung);
    // Only expressions from the folder's own settings become foreign. Those from elsewhere in the
    // settings are taken as they are, and entries that aren't text are passed over.
    const bool vomOrdner =
        studio_.Einstellung().Von(Ausdruckseinstellung) == Einstellungen::Herkunft::Arbeitsbereich;
    for (const Json& ausdruck : gemerkte.AlsListe())
        if (const auto text = ausdruck.AlsText()) {
            ausdruecke.emplace_back(*text);
            if (vomOrdner)
                punkte_->Fremde->Nimm(ausdruecke.back());
        }
    // The state that MerkeAusdruecke compares its next change with.
    gemerkte_ = NachJson(ausdruecke);
    studio_.Werkzeug<UeberwachenFenster>().SetzeAusdruecke(ausdruecke);
    ZeigeStand(stand_); // the title names another folder
}

Aufgabe<> Debugger::LadeHaltepunkte(Selbst ich, std::u16string ordner) {
    const auto fenster = ich->studio_.Fenster();
    const auto lies = [ordner] { return Haltepunkte::Lies(ordner); };
    // The background part only reads and returns a function; that function changes the points
    // afterwards, once the folder has been checked.
    const auto lade = co_await ImHintergrundAsync(lies);
    // If the user goes from folder A to B while A is being read, the result for A is dropped here.
    if (ordner != ich->studio_.Ordner().Ordner())
        co_return;
    const std::u16string meldung = lade(*ich->punkte_);
    if (!meldung.empty())
        ich->studio_.Melde(Kanal, meldung);
    if (ich->dienst_->Aktive()) // of another folder
        co_await ErlaubeBekannte(ich);
}

// What may be evaluated ---------------------------------------------------------------------------------

void Debugger::MerkeEingabe(const std::u16string& ausdruck) {
    if (const std::u16string& ordner = studio_.Ordner().Ordner(); !ordner.empty())
        studio_.SchreibeNebenher(u"Die Ausdrücke für den Debugger liessen sich nicht merken",
                                 studio_.Zustimmung().MerkeAusdruck(ordner, ausdruck));
}

// Looks at the watched expressions and at the breakpoints, as either can bring code of the folder
// into the debugger.
bool Debugger::HatFremde() const {
    const auto& ausdruecke = studio_.Werkzeug<UeberwachenFenster>().Ausdruecke();
    const auto punkte = punkte_->Alle();
    return std::ranges::any_of(ausdruecke, [this](auto& a) { return punkte_->Fremde->Enthaelt(a); }) ||
           std::ranges::any_of(punkte, [this](auto& p) { return punkte_->IstFremd(p); });
}

/// Those of a folder that the user trusts, and those that he has typed there himself.
Aufgabe<> Debugger::ErlaubeBekannte(Selbst ich) {
    const auto fenster = ich->studio_.Fenster();
    const std::u16string ordner = ich->studio_.Ordner().Ordner();
    const bool vertraut = co_await ich->studio_.Zustimmung().GiltAsync(ordner, ordner);
    const auto eigene = co_await ich->studio_.Zustimmung().AusdrueckeAsync(ordner);
    // Both answers were asked for the folder of a moment ago; if another is open by now, they must
    // not free its expressions.
    if (ordner != ich->studio_.Ordner().Ordner())
        co_return;
    for (const std::u16string& ausdruck : eigene)
        ich->punkte_->Fremde->Streiche(ausdruck);
    if (vertraut)
        ich->punkte_->Fremde->Leere();
    // The points are the same, but what may be evaluated isn't: listeners and shown values have to
    // be brought up to date.
    ich->punkte_->Geaendert(u"");
    ich->ZeigeWerte();
}

// Tries without the user first: ErlaubeBekannte may empty the list by what is already known. A
// question comes only if something foreign remains. Whatever the answer, the start goes on; after
// a no, the expressions stay in Fremde.
Aufgabe<> Debugger::FrageNachFremden(Selbst ich) {
    const auto fenster = ich->studio_.Fenster();
    const std::u16string ordner = ich->studio_.Ordner().Ordner();
    if (ich->HatFremde())
        co_await ErlaubeBekannte(ich);
    // The order matters: the folder is entered in gefragte_ only if there is something to ask. So
    // each is asked about once at most, and one without foreign expressions can still be asked
    // about later.
    if (!ich->HatFremde() || !ich->gefragte_.insert(ordner).second)
        co_return;
    const std::u16string frage =
        u"Dieser Ordner bringt Ausdrücke mit, die der Debugger auswerten soll. Sie stehen in "
        u"den Fenstern „Überwachen“ und „Haltepunkte“ und können alles ausführen.";
    const bool vertraut =
        co_await FrageNachVertrauenAsync(ich->studio_, ordner, frage, Dialoge::Anlass::Gefragt);
    // The question may stand open for long, so the folder is compared again before the list is
    // emptied.
    if (vertraut && ordner == ich->studio_.Ordner().Ordner())
        ich->punkte_->Fremde->Leere();
}

void Debugger::SpeichereHaltepunkte() {
    // Takes folder and content from punkte_ at the time of the call; the text is for the case that
    // writing fails.
    studio_.SchreibeNebenher(
        Verbinde(u"Die Haltepunkte liessen sich nicht speichern, in ", punkte_->Ordner()),
        punkte_->Speicherung());
}

void Debugger::MerkeAusdruecke() {
    const Json ausdruecke = NachJson(studio_.Werkzeug<UeberwachenFenster>().Ausdruecke());
    // exchange hands over the list known before this change and keeps the new one as the base for
    // the next.
    studio_.Einstellung().Setze(std::u16string(Ausdruckseinstellung), ausdruecke, true,
                                std::exchange(gemerkte_, ausdruecke));
    studio_.SpeichereEinstellungen();
}

void Debugger::HaltepunkteGeaendert() {
    marken_->Aktualisiere();
    studio_.Werkzeug<HaltepunkteFenster>().Aktualisiere();
    uhr_->Stop(); // not while the user types lines above them
    uhr_->Start();
}

/// A crash leaves no time.
void Debugger::Sichere(UI::DispatcherTimer& uhr) {
    // One shot; the next change starts the clock again.
    uhr.Stop();
    SpeichereHaltepunkte();
}

// Following the program -----------------------------------------------------------------------------------

Debugger::Haltbild::Haltbild(const Ref<DebugSitzung>& sitzung)
    : Sitzung(sitzung.get()), Nummer(sitzung->Haltnummer()), Rahmen(sitzung->RahmenAsync({}, 0, 1'000)),
      Threads(sitzung->ThreadsAsync()) {}

/// The window's thread spends much of its time waiting for the display: when it hears of a stop, the answers
/// to the first questions should be there. It waits a moment for them, not longer.
void Debugger::Beobachte() {
    constexpr int64_t Moment = 50;
    // The handler captures no `this`, only what it needs, with the Debugger held weakly. The
    // service is a plain pointer because the handler hangs on the service itself; a counted Ref
    // would keep it alive for good.
    dienst_->Geaendert +=
        [schwach = Schwach<Debugger>(this), ui = studio_.Bruecke(), dienst = dienst_.get(), post = post_] {
            const Sitzung sitzung = dienst->Aktive();
            const auto kennt = [&] { // one stop at a time, however many an adapter tells of
                return post->Bild && (post->Bild->IstVon(sitzung) || !post->Bild->Threads.IstFertig());
            };
            std::unique_lock halt(post->Sperre);
            const bool fragt = sitzung && sitzung->IstAngehalten() && !kennt();
            halt.unlock();
            std::optional<Haltbild> bild;
            // Building the Haltbild already puts the questions for frames and threads, which is
            // why the lock isn't held here.
            if (fragt)
                bild.emplace(sitzung);
            halt.lock();
            if (bild)
                post->Bild = bild;
            // If a message is on its way, this one isn't needed: Folge reads the state when it
            // runs, and the new Bild has been stored just before.
            if (std::exchange(post->Unterwegs, true))
                return;
            halt.unlock();
            const auto melde = [=] {
                ui->Spaeter([=](IStudio&) {
                    {
                        std::lock_guard halt(post->Sperre);
                        // Down before Folge looks at the state, so a change that comes while Folge
                        // is at work sends a message of its own.
                        post->Unterwegs = false;
                    }
                    if (const auto ich = schwach.Hole())
                        ich->Folge();
                });
            };
            // With questions under way, the message leaves when the threads are known or after 50
            // ms, whichever is first. Otherwise it leaves at once.
            if (bild)
                Erste(bild->Threads, Verzoegerung(Moment)).BeiEnde(melde);
            else
                melde();
        };
}

void Debugger::Folge() {
    const Sitzung sitzung = dienst_->Aktive();
    // Each call makes the delayed ones before it void. If a step takes 30 ms, its end calls Folge
    // again, the number goes from 7 to 8, and the FolgeNach waiting with 7 does nothing.
    const int32_t folge = ++folgen_;
    if (gezeigte_ && sitzung && !sitzung->IstAngehalten())
        Nebenbei(FolgeNach(this, folge)); // most steps are over in a moment; nothing need flicker
    else
        ZeigeZustand(sitzung);
    if (sitzung && !sitzung->IstAngehalten())
        Nebenbei(WendeNach(this, folge));
}

Aufgabe<> Debugger::FolgeNach(Selbst ich, int32_t folge) {
    constexpr int64_t Moment = 100;
    const auto fenster = ich->studio_.Fenster();
    co_await Verzoegerung(Moment);
    // Still the latest number: the program has been running for 100 ms without news, so the old
    // stop may now go from the screen.
    if (folge == ich->folgen_)
        ich->ZeigeZustand(ich->dienst_->Aktive());
}

/// Of several processes, one may stand unseen while the others wait for it. And a program that goes on may
/// want to hear something.
Aufgabe<> Debugger::WendeNach(Selbst ich, int32_t folge) {
    constexpr int64_t Weile = 500; // longer than most steps
    const auto fenster = ich->studio_.Fenster();
    co_await Verzoegerung(Weile);
    if (folge != ich->folgen_)
        co_return;
    // Either another process is stopped and comes into view, or all goes on and the terminal may
    // get the keyboard.
    if (ich->dienst_->WendeZuStehender())
        ich->ZeigeZustand(ich->dienst_->Aktive());
    else
        ich->GibTastaturZurueck();
}

void Debugger::GibTastaturZurueck() {
    auto& terminal = studio_.Werkzeug<TerminalFenster>();
    // The conditions run from left to right: WaehleDebuggtes changes the terminal's choice and
    // must not be reached unless weiter_ holds.
    if (weiter_ && weiter_->Gilt() && terminal.WaehleDebuggtes())
        studio_.Zeige(Ref(&terminal));
    weiter_.reset();
}

void Debugger::ZeigeZustand(const Sitzung& sitzung) {
    const bool steht = sitzung && sitzung->IstAngehalten();
    // The old state is taken first, because ZeigeStand overwrites stand_ and the last check below
    // still needs it.
    const Stand vorher = stand_, jetzt = steht ? Stand::Angehalten : sitzung ? Stand::Laeuft : Stand::Aus;
    if (jetzt != vorher)
        ZeigeStand(jetzt);
    // A quick step never shows as running, so the session alone wouldn't tell the stops apart.
    // Haltnummer does: 4 on the screen and 5 in the session means loading anew, while the same
    // number means that nothing is to be done.
    if (steht && (gezeigte_ != sitzung || haltnummer_ != sitzung->Haltnummer())) {
        gezeigte_ = sitzung;
        haltnummer_ = sitzung->Haltnummer();
        Nebenbei(ZeigeHalt(this, sitzung));
    } else if (!steht) {
        VergissHalt();
    }
    if (vorher != Stand::Aus && jetzt == Stand::Aus)
        BeendeAnzeige();
}

/// Only when it has changed: a step is on the screen with the next frame if nothing else wants one before.
void Debugger::ZeigeStand(Stand stand) {
    // Both tables are indexed by Stand, so their order has to follow that of its values.
    constexpr std::u16string_view Namen[] = {u"aus", u"laeuft", u"angehalten"};
    constexpr std::u16string_view Texte[] = {u"", u"Debuggen", u"Angehalten"};
    stand_ = stand;
    KontextWerte& kontext = studio_.Kontext();
    kontext.Setze(u"debuggen.laeuft", stand != Stand::Aus);
    kontext.Setze(u"debuggen.angehalten", stand == Stand::Angehalten);
    kontext.Setze(u"debuggen.zustand", std::u16string(Namen[size_t(stand)]));
    studio_.SetzeStatus(u"debuggen", Texte[size_t(stand)]);
    SetzeTitel(stand == Stand::Aus ? std::u16string() : Verbinde(u" (", Texte[size_t(stand)], u")"));
}

/// The rest of the title says which folder is open.
void Debugger::SetzeTitel(std::u16string_view zusatz) {
    const auto fenster = studio_.Fenster();
    std::u16string titel = fenster->Title();
    // Removes what an earlier state appended: "Projekt (Debuggen)" becomes "Projekt" and then
    // perhaps "Projekt (Angehalten)". The endings must match what ZeigeStand builds from its
    // texts, or they would pile up.
    for (const std::u16string_view alter : {u" (Angehalten)", u" (Debuggen)"})
        if (titel.ends_with(alter))
            titel.resize(titel.size() - alter.size());
    fenster->SetTitle(titel += zusatz);
}

void Debugger::VergissHalt() {
    // Nothing is shown, so nothing is to be cleared. The exchange makes this run once for each
    // shown stop, however often ZeigeZustand calls it.
    if (!std::exchange(gezeigte_, nullptr))
        return;
    threads_.clear();
    rahmen_.clear();
    gewaehlter_.reset();
    ausfuehrung_.reset();
    marken_->Setze({}, {});
    studio_.Werkzeug<AufruflisteFenster>().Leere();
    studio_.SetzeZustand(u"Bereit");
    ZeigeWerte();
}

void Debugger::BeendeAnzeige() {
    // The list is taken out before the first Close, so the loop isn't disturbed if closing leads
    // to a change of quellen_.
    for (const auto& quelle : std::exchange(quellen_, {}))
        quelle->Close(); // the next adapter has other texts under these names
    auto& terminal = studio_.Werkzeug<TerminalFenster>();
    const bool tippt = BenutzerTippt(JetztMs());
    // If the user is typing in the terminal that is in front, it is left as it is; WaehleDebuggtes
    // isn't even called then. In other cases the program's last output is brought up, if there is
    // a terminal for it.
    if (!(tippt && studio_.Andockung().ActiveContent() == &terminal) && terminal.WaehleDebuggtes())
        studio_.ZeigeNebenbei(terminal, !tippt);
    studio_.SetzeZustand(u"Bereit");
}

} // namespace Tervan::Studio::App
