/*
 * Runs a task as a process, passes its output on line by line, and gathers diagnostics and compile
 * commands from it. FuehreAusAsync enters a Lauf in the list, starts the process in the background
 * and gives each of the two output streams a thread of its own. What these find is published in
 * one go under the source name of the run, after both streams have ended. The lock of the Lauf
 * guards what the threads gather and the start of the process; the lock of the service guards the
 * list of runs and the sources whose findings still count.
 */
#include "app/kern/AufgabenDienst.h"

#include "app/kern/Baubefehle.h"
#include "app/kern/Drossel.h"
#include "app/kern/Fundleser.h"
#include "app/protokoll/Baudaten.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Prozess.h"
#include "basis/text/Zeilenleser.h"

#include <unordered_set>

namespace Tervan::Studio {

constexpr size_t MaxDiagnosen = 5000;
// In milliseconds, counted from the end of the process, and shared by both streams.
constexpr int64_t Nachlauf = 2000;

/// Programs colour their messages even where nobody can show that. "ESC [ … m" is a colour, "ESC ] … ESC \" a
/// link.
static std::u16string OhneFarben(std::u16string_view zeile) {
    std::u16string text;
    // In "ESC [ 1 m f" the search for the end starts after the bracket, since "[" itself lies
    // between "@" and "~". It stops at "m", and "f" remains. A sequence that never ends takes the
    // rest of the line with it.
    for (size_t ort; (ort = zeile.find(u'\x1b')) != zeile.npos;) {
        text += zeile.substr(0, ort);
        const bool istVerweis = zeile.substr(ort + 1).starts_with(u']');
        const auto istEnde = [&](char16_t c) {
            return istVerweis ? c == u'\a' || c == u'\\' : c >= u'@' && c <= u'~';
        };
        const auto ende = std::ranges::find_if(zeile.substr(std::min(ort + 2, zeile.size())), istEnde);
        zeile = {ende, zeile.end()};
        zeile.remove_prefix(std::min<size_t>(1, zeile.size()));
    }
    std::erase(text.append(zeile), u'\0'); // terminals ignore it, and no path has one
    return text;
}

/// Under which name it reports what it finds.
static std::u16string Fundquelle(const StudioAufgabe& aufgabe) {
    // A task "neu" with BautWie "a" reports as "erstellen:a", so its findings replace those of "a"
    // instead of standing beside them.
    return u"erstellen:" + aufgabe.BautWie.value_or(aufgabe.Id);
}

/// One run, shared by those who read its output.
struct AufgabenDienst::Lauf : Objekt {
    Lauf(const StudioAufgabe& aufgabe, std::u16string projekt, std::shared_ptr<IAufgabenAusgabe> ausgabe,
         const std::function<int64_t()>& uhr)
        : id(aufgabe.Id), quelle(Fundquelle(aufgabe)), projekt(std::move(projekt)),
          ausgabe(std::move(ausgabe)), leser(aufgabe.Fehlermuster), drossel(uhr) {}

    /// To be called where one can wait for a disk.
    void Beginne(const Prozessstart& start) {
        // Has to be there before the streams are read, for Zeile and Lies use it without asking.
        ordner.emplace(EchterPfad(start.Ordner));
        const auto neuer = Neu<Prozess>(start);
        std::unique_lock halt(sperre);
        prozess = neuer;
        // Read under the same lock under which the process is made known. Whichever of Beginne and
        // Ende comes second sees what the other has done, so a run that is stopped while it starts
        // is killed as well.
        const bool endet = sollEnden;
        halt.unlock();
        if (endet)
            neuer->Toete();
    }

    /// Also one that has yet to begin.
    void Ende() {
        std::unique_lock halt(sperre);
        sollEnden = true;
        const auto laufender = prozess;
        halt.unlock();
        if (laufender)
            laufender->Toete();
    }

    void Zeile(std::u16string_view rohe, Fundleser& funde) {
        const std::u16string zeile = OhneFarben(rohe);
        // The throttle holds lines back from the display only. Folders, commands and errors are
        // still read from them.
        if (drossel.Durch())
            ausgabe->Zeile(zeile);
        else if (drossel.HinweisFaellig())
            ausgabe->Zeile(
                Verbinde(u"… mehr als ", Drossel::MaxZeilen,
                         u" Zeilen in einer Minute; die weitere Ausgabe dieser Minute ist ausgelassen."));
        ordner->Folge(zeile);
        LiesBefehl(zeile);
        if (!leser.IstLeer() && !voll)
            funde.Lies(zeile);
    }

    void LiesBefehl(std::u16string_view zeile) {
        std::lock_guard halt(sperre);
        befehle.Lies(zeile, *ordner);
    }

    void Sammle(const SprachDiagnose& diagnose) {
        std::lock_guard halt(sperre);
        // Both threads come here, and a message that appears on both streams counts once. The size
        // is checked first, so nothing is counted beyond the limit.
        if (diagnosen.size() == MaxDiagnosen || !bekannte.insert(diagnose).second)
            return;
        diagnosen.push_back(diagnose);
        fehler += diagnose.Schwere == DiagnoseSchwere::Fehler;
        warnungen += diagnose.Schwere == DiagnoseSchwere::Warnung;
        // From here on Zeile spares itself the search for errors; lines are still shown and read
        // for commands.
        voll = diagnosen.size() == MaxDiagnosen;
    }

    /// Ends when the stream does.
    Aufgabe<> Lies(Strom& strom) {
        Aufgabenquelle<> quelle;
        // The thread holds references to the run and the stream, so neither can go away while it
        // reads.
        StarteFaden("Aufgabe", [ich = Ref<Lauf>(this), s = Ref<Strom>(&strom), quelle] {
            // One reader for each stream, so that lines of the two don't mix in it. Their findings
            // meet in Sammle.
            Fundleser funde(ich->leser, *ich->ordner, ich->quelle, EchterPfad(ich->projekt),
                            [&](const SprachDiagnose& diagnose) { ich->Sammle(diagnose); });
            Zeilenleser::LiesAlles(*s, [&](std::u16string_view zeile) { ich->Zeile(zeile, funde); });
            // Before the task is set, because FuehreAusAsync reads the findings without the lock
            // once both tasks are done.
            funde.Schliesse();
            quelle.Setze();
        });
        return quelle.HoleAufgabe();
    }

    const std::u16string id, quelle, projekt;
    std::optional<Makeordner> ordner; // there as soon as it has begun
    const std::shared_ptr<IAufgabenAusgabe> ausgabe;
    const Fehlerleser leser;
    Drossel drossel;
    std::atomic<bool> abgebrochen = false, voll = false;

    std::mutex sperre;
    Ref<Prozess> prozess;
    bool sollEnden = false;
    std::vector<SprachDiagnose> diagnosen;
    std::unordered_set<SprachDiagnose, WertHash, WertGleich> bekannte;
    int32_t fehler = 0, warnungen = 0;
    Baubefehle befehle;
};

AufgabenDienst::AufgabenDienst(Ref<DiagnosenSammlung> diagnosen,
                               std::function<std::u16string()> arbeitsordner, std::function<int64_t()> uhr)
    : diagnosen_(std::move(diagnosen)), arbeitsordner_(std::move(arbeitsordner)), uhr_(std::move(uhr)) {}

namespace {

Prozessstart StartVon(const StudioAufgabe& aufgabe, const std::u16string& ordner) {
    Prozessstart start{.Programm = aufgabe.Programm, .Argumente = aufgabe.Argumente, .Ordner = ordner};
    if (aufgabe.Umgebung)
        start.Umgebung.assign(aufgabe.Umgebung->begin(), aufgabe.Umgebung->end());
    return start;
}

} // namespace

Aufgabe<AufgabenLauf> AufgabenDienst::FuehreAusAsync(StudioAufgabe aufgabe,
                                                     std::shared_ptr<IAufgabenAusgabe> ausgabe,
                                                     CancellationToken abbruch) {
    // Keeps the service alive across every co_await below.
    const Ref ich(this);
    const std::u16string offener = arbeitsordner_(); // by the end, it may be another one
    const auto lauf = Neu<Lauf>(aufgabe, offener, ausgabe, uhr_);
    // What the last run found under this name goes at once, even if the new one then fails to
    // start.
    diagnosen_->SetzeQuelle(lauf->quelle, {});
    {
        std::lock_guard halt(sperre_);
        laeufe_.push_back(lauf);
        quellen_.insert(lauf->quelle);
    }
    auto anmeldung = abbruch.BeiAbbruch([lauf] {
        // Set before the process is killed, so that its end is already known as a cancellation.
        lauf->abgebrochen = true;
        lauf->Ende();
    });
    const auto beginne = [lauf, start = StartVon(aufgabe, aufgabe.Arbeitsordner.value_or(offener))] {
        lauf->Beginne(start);
    };
    const auto beginn = ImHintergrundAsync(beginne);
    co_await Erste(beginn);
    if (beginn.Fehler()) {
        {
            std::lock_guard halt(sperre_);
            std::erase(laeufe_, lauf);
        }
        ausgabe->Zeile(Verbinde(u"„", aufgabe.Programm, u"“ liess sich nicht starten: ",
                                Beschreibe(beginn.Fehler()).Nachricht));
        ausgabe->Fertig({});
        co_return AufgabenLauf();
    }
    const Prozess& prozess = *lauf->prozess;
    // A task that reads its input meets the end of it at once instead of waiting for ever.
    prozess.Eingabe().Schliesse();
    Aufgabe<> ausgabeEnde = lauf->Lies(prozess.Ausgabe()), fehlerEnde = lauf->Lies(prozess.Fehlerausgabe());

    int32_t code = co_await prozess.Ende();
    Aufgabe<> frist = Verzoegerung(Nachlauf);
    // Both waits share one deadline. If a child left behind holds the streams open, the first may
    // use up the two seconds, and the second then returns at once.
    co_await Erste(ausgabeEnde, frist);
    co_await Erste(fehlerEnde, frist);
    prozess.Ausgabe().Schliesse(); // something that it left behind may still hold them
    prozess.Fehlerausgabe().Schliesse();
    // The threads must be through before their results are read below without the lock.
    co_await ausgabeEnde;
    co_await fehlerEnde;
    bool gilt;
    {
        std::lock_guard halt(sperre_);
        std::erase(laeufe_, lauf);
        // VergissFunde empties the set while a run is going on. Its findings are then counted in
        // the result, but not published.
        gilt = quellen_.contains(lauf->quelle);
    }
    bool abgebrochen = lauf->abgebrochen || abbruch.IstAbgebrochen();
    if (gilt)
        diagnosen_->SetzeQuelle(lauf->quelle, lauf->diagnosen);
    bool neu = false;
    if (const Json::Liste befehle = lauf->befehle.Eintraege(); !befehle.empty()) {
        // Writes to the folder that was open at the start, in the background because of the disk.
        const auto merke = [befehle, offener] { return Baudaten::Ergaenze(EchterPfad(offener), befehle); };
        neu = co_await ImHintergrundAsync(merke);
    }
    co_return AufgabenLauf{code, abgebrochen, lauf->fehler, lauf->warnungen, neu};
}

void AufgabenDienst::Breche(std::u16string_view id) {
    Breche([&](const Lauf& lauf) { return lauf.id == id; });
}

void AufgabenDienst::BrecheAlle() {
    Breche([](const Lauf&) { return true; });
}

void AufgabenDienst::VergissFunde() {
    std::unique_lock halt(sperre_);
    // Taking the names out also tells the runs still going on that their findings no longer count.
    const auto quellen = std::exchange(quellen_, {});
    halt.unlock();
    for (const std::u16string& quelle : quellen)
        diagnosen_->SetzeQuelle(quelle, {});
}

void AufgabenDienst::BehalteFunde(const std::vector<AufgabenEintrag>& aufgaben) {
    std::set<std::u16string> bleiben;
    for (const AufgabenEintrag& a : aufgaben)
        bleiben.insert(Fundquelle(*a.Aufgabe));
    std::unique_lock halt(sperre_);
    // A run that is going on keeps its source even if its task is no longer listed, or its
    // findings would be lost at the end.
    for (const Ref<Lauf>& lauf : laeufe_)
        bleiben.insert(lauf->quelle);
    std::vector<std::u16string> andere;
    // Needs both sides in order, which the two sets are.
    std::ranges::set_difference(quellen_, bleiben, std::back_inserter(andere));
    for (const std::u16string& quelle : andere)
        quellen_.erase(quelle);
    halt.unlock();
    for (const std::u16string& quelle : andere)
        diagnosen_->SetzeQuelle(quelle, {});
}

void AufgabenDienst::Breche(std::function<bool(const Lauf&)> welche) {
    std::unique_lock halt(sperre_);
    // The copy keeps the runs alive while they are ended without the lock, even if FuehreAusAsync
    // takes them off the list meanwhile.
    auto laeufe = laeufe_;
    halt.unlock();
    for (const Ref<Lauf>& lauf : laeufe)
        if (welche(*lauf))
            lauf->Ende();
}

} // namespace Tervan::Studio
