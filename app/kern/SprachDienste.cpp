/*
 * Starts a server process for a language, connects it over RPC, hands it the open documents and
 * reports its state through ZustandGeaendert. An Eintrag outlives its servers: Start, documents
 * and crash times stay while Server is exchanged. Starts, stops and the handling of crashes queue
 * up in the entry's Reihe; sperre_ guards the fields for moments only and is released before
 * anything is awaited. Each start and stop raises Generation, so work begun for an older server
 * notices and gives up. Until a server is Bereit, opened documents only gather in the entry, and
 * Initialisiere passes them on.
 */
#include "app/kern/SprachDienste.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Zeilenleser.h"

namespace Tervan::Studio {

namespace {

// Times are in milliseconds, as the default clock JetztMs gives them.
constexpr int64_t Absturzfenster = 60'000;
constexpr int64_t Absturzgrenze = 3;
// Holds for the arguments and for the environment separately: 256 of each still pass.
constexpr size_t HoechstensArgumente = 256;
constexpr int64_t Stopfrist = 1'500; // in all: the studio may be waiting to end
// How long a document must stay unchanged before its diagnostics are asked for.
constexpr int64_t Ziehpause = 250;
constexpr int64_t Lesefrist = 30'000; // for one file
// 64 << 20 is 67,108,864 bytes.
constexpr int64_t Lesegrenze = 64 << 20;
constexpr int64_t Ausgabefenster = 60'000;
constexpr int32_t Ausgabezeilen = 1'000;
// Counted in UTF-16 units, not in bytes.
constexpr size_t Zeilenlaenge = 4'000;
/// Below what to install.
constexpr std::u16string_view Danach = u"Wenn es da ist: „Extras“ > „Sprachserver neu starten“.";

} // namespace

SprachDienste::SprachDienste(std::shared_ptr<IStudioOberflaeche> ui, Ref<DiagnosenSammlung> diagnosen,
                             std::function<int64_t()> uhr)
    : ui_(std::move(ui)), diagnosen_(std::move(diagnosen)), uhr_(std::move(uhr)) {}

// Only drops the connections, because a destructor can't await an orderly stop; that is the work
// of DisposeAsync. An entry may have no server, hence the test.
SprachDienste::~SprachDienste() {
    for (auto& [sprache, eintrag] : eintraege_)
        if (eintrag->Server.Rpc)
            eintrag->Server.Rpc->Dispose();
}

Aufgabe<> SprachDienste::DisposeAsync() {
    // A coroutine doesn't keep its object alive by itself. This reference does, until the last
    // await is over; the other coroutines with such a line need it for the same reason.
    const Ref ich(this);
    std::vector<Aufgabe<>> stopps;
    std::vector<Ref<Eintrag>> eintraege;
    {
        std::lock_guard halt(sperre_);
        // Set before the stops begin: a start that still waits in a Reihe then gets a refusal from
        // Starte, and BeiTrennung brings nothing back.
        beendet_ = true;
        for (auto& [sprache, eintrag] : eintraege_)
            eintraege.push_back(eintrag);
    }
    // The stops are begun together and awaited afterwards, so their deadlines run side by side:
    // four stubborn servers cost about 1.5 s, not 6 s.
    for (auto& eintrag : eintraege)
        stopps.push_back(StoppeFuerImmer(eintrag));
    for (auto& stopp : stopps)
        co_await stopp;
}

Aufgabe<> SprachDienste::StoppeFuerImmer(Ref<Eintrag> eintrag) {
    const Ref ich(this);
    // Waits for a start or stop that is under way. The place is given back when platz goes out of
    // scope, here after the stop.
    auto platz = co_await eintrag->Reihe.Nimm();
    co_await Stoppe(eintrag);
}

// Stops no process. The raised Generation silences what still runs for the old servers, and
// without Bereit Kunde() gives null. Server stays in the entry, so that the next Stoppe finds the
// process and ends it.
void SprachDienste::SetzeArbeitsordner(std::u16string ordner) {
    std::lock_guard halt(sperre_);
    if (ordner == arbeitsordner_)
        return;
    arbeitsordner_ = std::move(ordner);
    for (const auto& [sprache, eintrag] : eintraege_) { // what was started with trust in the other one
        eintrag->Generation++;
        eintrag->Bereit = false;
    }
}

Ref<SprachDienste::Eintrag> SprachDienste::Finde(const std::u16string& sprache) const {
    std::lock_guard halt(sperre_);
    auto eintrag = eintraege_.find(sprache);
    return eintrag != eintraege_.end() ? eintrag->second : nullptr;
}

// Makes an entry also for a language without a server, so that documents opened early are
// remembered for a later one. The empty Ref that the map creates is filled under the same lock, so
// nobody else sees it.
Ref<SprachDienste::Eintrag> SprachDienste::FindeOderLege(const std::u16string& sprache) {
    std::lock_guard halt(sperre_);
    auto& eintrag = eintraege_[sprache];
    if (!eintrag)
        eintrag = Neu<Eintrag>(sprache);
    return eintrag;
}

// Starting and stopping -----------------------------------------------------------

Aufgabe<SprachDienste::Wahltext> SprachDienste::StarteAsync(SprachStartParameter start) {
    const Ref ich(this);
    if (start.Argumente.size() > HoechstensArgumente ||
        (start.Umgebung && start.Umgebung->size() > HoechstensArgumente))
        co_return u"Zu viele Argumente oder Umgebungsvariablen.";
    auto eintrag = FindeOderLege(start.Sprache);
    // The folder is read before the wait for Reihe, on purpose. If the user opens another one
    // meanwhile, Startordner differs from arbeitsordner_ and Starte declines, instead of carrying
    // this request over to a folder it wasn't made for.
    std::unique_lock jetzt(sperre_);
    std::u16string ordner = arbeitsordner_;
    jetzt.unlock();
    auto platz = co_await eintrag->Reihe.Nimm();
    co_await Stoppe(eintrag);
    {
        std::lock_guard halt(sperre_);
        eintrag->Start = std::move(start);
        eintrag->Startordner = std::move(ordner);
        // A start that somebody asked for begins with a fresh count; the restart after a crash
        // keeps the old one.
        eintrag->Abstuerze.clear();
    }
    co_return Starte(eintrag, false);
}

Aufgabe<> SprachDienste::NeuStartenAsync(std::u16string sprache) {
    const Ref ich(this);
    auto eintrag = Finde(sprache);
    if (!eintrag)
        co_return;
    // Start is looked at only after the wait, since a StarteAsync ahead in the queue may just be
    // setting it. An entry that only collected documents has none, and nothing happens.
    auto platz = co_await eintrag->Reihe.Nimm();
    {
        std::lock_guard halt(sperre_);
        if (!eintrag->Start)
            co_return;
    }
    co_await Stoppe(eintrag);
    {
        std::lock_guard halt(sperre_);
        eintrag->Abstuerze.clear();
    }
    const auto starte = [ich, eintrag] { ich->Starte(eintrag, false); }; // the folder's disk may be slow
    // Awaited, so that the place in Reihe stays taken until the background work is done.
    co_await ImHintergrundAsync(starte);
}

// Needs the entry's Reihe and no running server in the entry. Gives a reason only on failure;
// nothing means that the process runs, or that the start belongs to another folder and was
// dropped.
SprachDienste::Wahltext SprachDienste::Starte(const Ref<Eintrag>& eintrag, bool neustart) {
    SprachStartParameter start;
    std::u16string ordner;
    int32_t generation;
    {
        std::lock_guard halt(sperre_);
        if (beendet_)
            return u"Tervan.Studio wird beendet.";
        if (eintrag->Startordner != arbeitsordner_) // what it may do there says the next start
            return std::nullopt;
        // Copied, because the lock is released before the process is started, which may take long.
        start = *eintrag->Start;
        ordner = start.Arbeitsordner.value_or(arbeitsordner_);
        // The number this server is known by. If the old one had 4, Stoppe made it 5 and this
        // start makes it 6; a late disconnection that carries 4 then does nothing.
        generation = ++eintrag->Generation;
    }
    Ref<Prozess> prozess;
    // The first candidate that is an existing folder wins, as Ordner is no longer empty after it.
    // If the project folder has been deleted, the server starts in the home folder, and failing
    // that in the root.
    try {
        // A relative part of PYTHONPATH and the like would lead into the folder.
        Prozessstart angaben{
            .Programm = start.Programm, .Argumente = start.Argumente, .NurVolleSuchpfade = !start.Vertraut};
        // Never where the studio was started: that may be anybody's folder, and servers run what they find.
        for (const std::u16string& einer : {ordner, Heimordner(), std::u16string(u"/")})
            if (angaben.Ordner.empty() && ArtVon(einer) == Dateiart::Ordner)
                angaben.Ordner = einer;
        if (start.Umgebung)
            angaben.Umgebung.assign(start.Umgebung->begin(), start.Umgebung->end());
        prozess = Neu<Prozess>(angaben);
    } catch (const Ausnahme& e) {
        auto grund = Tervan::Verbinde(u"Der Sprachserver liess sich nicht starten (", start.Programm, u"): ",
                                      e.Nachricht());
        Schreibe(eintrag->Sprache, grund);
        // Gaps without a Zeile have no output to be recognised by, so SucheLuecke passes them
        // over. They are told here, when the program itself couldn't be started.
        for (const Sprachluecke& luecke : start.Luecken)
            if (luecke.Zeile.empty())
                Schreibe(eintrag->Sprache, Tervan::Verbinde(luecke.Hinweis, u"\r\n", Danach));
        Setze(eintrag, u"angehalten", grund);
        return grund;
    }

    {
        // Has to come before Verbinde: its thread reads output at once and may find a gap, which a
        // later reset would wipe out again.
        std::lock_guard halt(sperre_);
        eintrag->Bereit = false;
        eintrag->Luecke.reset();
        eintrag->Geschriebene.clear(); // it reads them all
    }
    Server server = Verbinde(eintrag, prozess, generation);
    {
        // A server that dies before this point isn't missed: BeiTrennung first waits for Reihe,
        // which the caller of Starte still holds, and then finds Server filled.
        std::lock_guard halt(sperre_);
        eintrag->Server = server;
    }
    // Started only now that the handlers are registered and the entry knows the server.
    server.Rpc->Starte();
    // Announced before Initialisiere begins, so that "bereit" can't come ahead of "startet".
    Setze(eintrag, u"startet");
    (void)Initialisiere(eintrag, server.Kunde, std::move(start), generation, neustart);
    // Initialisiere isn't awaited and doesn't hold Reihe, so a stop needn't wait for a server that
    // is slow to answer. How it went, the state tells.
    return std::nullopt;
}

SprachDienste::Server SprachDienste::Verbinde(const Ref<Eintrag>& eintrag, const Ref<Prozess>& prozess,
                                              int32_t generation) {
    // Whoever listens to a server only watches what holds it.
    auto ausgabe = [ich = Schwach(this), eintrag = Schwach<Eintrag>(eintrag)](std::u16string_view zeile) {
        // Turns the weak references into strong ones for the length of the call; if either object
        // is gone, the line is dropped.
        Ref<SprachDienste> dienste = ich.Hole();
        Ref<Eintrag> e = eintrag.Hole();
        if (dienste && e) {
            dienste->SchreibeGedrosselt(*e, zeile);
            dienste->SucheLuecke(e, zeile);
        }
    };
    // Error output needs a reader of its own: a server blocks as soon as the pipe is full and
    // nobody empties it.
    StarteFaden("Sprachserver", [strom = Ref(&prozess->Fehlerausgabe()), ausgabe] {
        Zeilenleser::LiesAlles(*strom, ausgabe);
    });
    auto rpc = Neu<Global::RpcGegenstelle>(Ref(&prozess->Ausgabe()), Ref(&prozess->Eingabe()), ausgabe);
    MeldeAn(*rpc, eintrag);
    // Hangs on the connection and on the process, so one death may be reported twice. The second
    // report finds no server in the entry, or a newer Generation, and does nothing.
    const auto beiTrennung = [ich = Schwach(this), eintrag = Schwach<Eintrag>(eintrag), generation] {
        // Comes in the middle of sending or reading, so the work is done elsewhere.
        ImHintergrund([ich, eintrag, generation] {
            Ref<SprachDienste> dienste = ich.Hole();
            Ref<Eintrag> e = eintrag.Hole();
            if (dienste && e)
                (void)dienste->BeiTrennung(std::move(e), generation);
        });
    };
    rpc->Getrennt += beiTrennung;
    prozess->Ende().BeiEnde(beiTrennung); // a helper that lives on may hold the connection open
    return {prozess, rpc, Neu<LspKunde>(rpc, eintrag->Sprache)};
}

// Runs beside Reihe, so a stop or a new start may overtake it at each await. It therefore compares
// its generation before it reports a failure or makes the server ready.
Aufgabe<> SprachDienste::Initialisiere(Ref<Eintrag> eintrag, Ref<LspKunde> kunde, SprachStartParameter start,
                                       int32_t generation, bool neustart) {
    const Ref ich(this);
    std::u16string ordner;
    {
        std::lock_guard halt(sperre_);
        ordner = eintrag->Startordner;
    }
    try {
        co_await kunde->InitialisiereAsync(std::move(start), std::move(ordner), {});
    } catch (...) {
        // Stopping a server also makes its pending initialize fail; nobody needs to hear of that.
        if (!IstAktuell(*eintrag, generation))
            co_return;
        const std::u16string grund =
            u"initialize ging nicht: " + Beschreibe(std::current_exception()).Nachricht;
        Schreibe(eintrag->Sprache, grund);
        std::unique_lock halt(sperre_);
        const auto rpc = eintrag->Server.Rpc;
        halt.unlock();
        if (rpc && !rpc->IstGetrennt()) // else it is started again
            Setze(eintrag, u"angehalten", grund);
        co_return;
    }
    // Nobody asks the server before it has all documents.
    std::vector<Ref<LspDokument>> dokumente;
    // With A open, the first round compares the empty list with {A}, fails and hands over A. If B
    // was opened meanwhile, {A} differs from {A, B} and another round follows, which passes A
    // again along with B. Once nothing has changed since the last round, the server is ready.
    // Without open documents that is at once.
    while (!WirdBereit(*eintrag, generation, dokumente)) {
        if (!IstAktuell(*eintrag, generation))
            co_return;
        for (auto& dokument : dokumente)
            kunde->Geoeffnet(*dokument);
    }
    // Aendere got no client while the server wasn't ready, so what was typed in that time is sent
    // here.
    for (auto& dokument : dokumente) {
        kunde->Geaendert(*dokument); // since it was opened
        Ziehe(kunde, dokument);
    }
    Wahltext luecke;
    {
        // Read after Bereit was set. A gap found earlier is reported from here, a later one by
        // SucheLuecke itself, so none is lost between them.
        std::lock_guard halt(sperre_);
        luecke = eintrag->Luecke;
    }
    Setze(eintrag, neustart ? u"neugestartet" : u"bereit", luecke);
}

/// Only with the documents that are open now; otherwise it tells which.
bool SprachDienste::WirdBereit(Eintrag& eintrag, int32_t generation,
                               std::vector<Ref<LspDokument>>& dokumente) {
    // Comparing and setting Bereit share one lock. Oeffne adds its document under the same lock
    // and asks for the client afterwards, so a document is either in this list or finds the server
    // ready.
    std::lock_guard halt(sperre_);
    if (eintrag.Generation != generation)
        return false;
    eintrag.Bereit = dokumente == eintrag.Dokumente;
    dokumente = eintrag.Dokumente;
    return eintrag.Bereit;
}

// The answer may be out of date once the lock is released; it is good for giving up early. What
// must not go wrong tests Generation under the same lock as the change, as WirdBereit and
// BeiTrennung do.
bool SprachDienste::IstAktuell(const Eintrag& eintrag, int32_t generation) const {
    std::lock_guard halt(sperre_);
    return eintrag.Generation == generation;
}

/// The server has closed its output, or died.
Aufgabe<> SprachDienste::BeiTrennung(Ref<Eintrag> eintrag, int32_t generation) {
    const Ref ich(this);
    // If a stop that was asked for is ahead in the queue, it raises Generation, and the end of
    // that server doesn't count as a crash.
    auto platz = co_await eintrag->Reihe.Nimm();
    Server server;
    bool aufgeben;
    {
        std::lock_guard halt(sperre_);
        if (beendet_ || eintrag->Generation != generation || !eintrag->Server.Programm)
            co_return;
        eintrag->Bereit = false;
        server = std::exchange(eintrag->Server, {});
        int64_t jetzt = uhr_();
        eintrag->Abstuerze.push_back(jetzt);
        // Crashes at 0, 50 and 70 s: at the third, the first is 70 s old and drops out, two remain
        // and the server is started again. At 0, 20 and 60 s all three remain, since exactly 60 s
        // still counts, and it stays stopped.
        std::erase_if(eintrag->Abstuerze, [&](int64_t zeit) { return jetzt - zeit > Absturzfenster; });
        aufgeben = eintrag->Abstuerze.size() >= Absturzgrenze;
    }
    // The process may still live, having only closed its output.
    server.Programm->Toete();
    Trenne(eintrag, server);
    // What the dead server found goes, also when no new one follows to replace it.
    diagnosen_->LoescheSprache(eintrag->Sprache);
    if (!aufgeben) {
        Schreibe(eintrag->Sprache, u"Der Sprachserver ist abgestürzt und wird neu gestartet.");
        // Reihe is still held through platz, as Starte requires; sperre_ is free again, because
        // Starte takes it itself.
        Starte(eintrag, true);
        co_return;
    }
    auto grund = Tervan::Verbinde(u"Der Sprachserver ist ", Absturzgrenze, u"-mal in ", Absturzfenster / 1000,
                                  u" s abgestürzt und bleibt angehalten.");
    Schreibe(eintrag->Sprache, grund);
    Setze(eintrag, u"angehalten", grund);
}

// Needs the entry's Reihe. Does its bookkeeping even without a server, and gives no error when the
// server has to be killed.
Aufgabe<> SprachDienste::Stoppe(Ref<Eintrag> eintrag) {
    Server server;
    {
        std::lock_guard halt(sperre_);
        // Raised before the server is asked to end, so that BeiTrennung doesn't take the orderly
        // end for a crash.
        eintrag->Generation++;
        eintrag->Bereit = false;
        server = std::exchange(eintrag->Server, {});
    }
    if (!server.Programm)
        co_return;
    // Both deadlines start together and cover the request and the exit as one: if the server takes
    // 1 s to answer the request, 0.5 s remain for the process to end before it is killed.
    const Aufgabe<> frist = Verzoegerung(Stopfrist);
    CancellationTokenSource abbruch;
    abbruch.BrichAbNach(Stopfrist);
    co_await server.Kunde->StoppeAsync(abbruch.Token());
    co_await Erste(server.Programm->Ende(), frist);
    if (!server.Programm->Ende().IstFertig())
        server.Programm->Toete();
    Trenne(eintrag, server);
}

// Expects that the server has already been taken out of the entry, so that nobody gets its client
// from there any more.
void SprachDienste::Trenne(const Ref<Eintrag>& eintrag, const Server& server) {
    server.Rpc->Dispose();
    std::vector<Ref<LspDokument>> dokumente;
    Json lesevorgang;
    {
        std::lock_guard halt(sperre_);
        dokumente = eintrag->Dokumente;
        lesevorgang = std::exchange(eintrag->Lesevorgang, {});
    }
    // A server that is gone can't report the end of its reading, so the state is taken back here.
    if (lesevorgang.IstDa())
        SetzeLesestand(*eintrag, {});
    for (auto& dokument : dokumente)
        server.Kunde->Geschlossen(*dokument);
}

// Call it without sperre_: listeners run right here and may call back into this object, and a
// std::mutex can't be locked twice by one thread.
void SprachDienste::Setze(const Ref<Eintrag>& eintrag, std::u16string_view zustand, const Wahltext& grund) {
    ZustandGeaendert(eintrag->Sprache, std::u16string(zustand), grund);
}

// Looks into the map itself, because Finde would take sperre_ a second time. Bereit and the client
// are read under one lock and so belong to the same server.
Ref<LspKunde> SprachDienste::Kunde(const std::u16string& sprache) const {
    std::lock_guard halt(sperre_);
    auto eintrag = eintraege_.find(sprache);
    return eintrag != eintraege_.end() && eintrag->second->Bereit ? eintrag->second->Server.Kunde : nullptr;
}

bool SprachDienste::LiestOrdner(const std::u16string& sprache) const {
    std::lock_guard halt(sperre_);
    auto eintrag = eintraege_.find(sprache);
    return eintrag != eintraege_.end() && eintrag->second->Lesevorgang.IstDa();
}

// Documents ---------------------------------------------------------------------------

/// Comes when the server has read the document as it is now.
static Aufgabe<> WarteAufAntwort(Ref<LspKunde> kunde, std::u16string uri) {
    // The hover's answer is thrown away. It is asked because a server that works through its
    // messages in order answers only after it has taken in the notices sent before. After 30 s the
    // token calls the question off.
    const CancellationTokenSource frist;
    frist.BrichAbNach(Lesefrist);
    (void)co_await kunde->HoverAsync(std::move(uri), {}, frist.Token());
}

// Adds the document to the entry first and asks for the client second. In the other order, a
// server becoming ready in between would miss it.
void SprachDienste::Oeffne(Ref<LspDokument> dokument) {
    auto eintrag = FindeOderLege(dokument->Sprache);
    std::vector<Ref<LspDokument>> gelesene;
    {
        std::lock_guard halt(sperre_);
        if (std::ranges::find(eintrag->Dokumente, dokument) == eintrag->Dokumente.end())
            eintrag->Dokumente.push_back(dokument);
        // A copy, since Schliesse takes sperre_ and removes from Gelesene while the loop below
        // runs.
        gelesene = eintrag->Gelesene;
    }
    for (const auto& gelesenes : gelesene) // no server has a file open twice
        if (gelesenes->Uri == dokument->Uri)
            Schliesse(gelesenes);
    if (auto kunde = Kunde(dokument->Sprache)) {
        kunde->Geoeffnet(*dokument);
        Ziehe(kunde, dokument);
    }
}

// Without a ready server nothing is sent and nothing is lost: Initialisiere sends the changes
// later.
void SprachDienste::Aendere(const Ref<LspDokument>& dokument) {
    if (auto kunde = Kunde(dokument->Sprache); kunde && kunde->Geaendert(*dokument))
        Ziehe(kunde, dokument);
}

void SprachDienste::Speichere(const Ref<LspDokument>& dokument) {
    if (auto kunde = Kunde(dokument->Sprache))
        kunde->Gespeichert(*dokument);
}

void SprachDienste::Schliesse(const Ref<LspDokument>& dokument) {
    // Marked as closed first, so that diagnostics still being fetched are dropped when they
    // arrive.
    dokument->Schliesse();
    auto eintrag = Finde(dokument->Sprache);
    if (!eintrag)
        return;
    Ref<LspKunde> kunde; // it may have the document before it is ready for anything else
    {
        std::lock_guard halt(sperre_);
        std::erase(eintrag->Dokumente, dokument);
        std::erase(eintrag->Gelesene, dokument);
        kunde = eintrag->Server.Kunde;
    }
    if (!kunde)
        return;
    kunde->Geschlossen(*dokument);
    // Setting a list with only the Uri replaces the findings with none.
    if (kunde->Faehigkeiten().DiagnosenAbruf) // nobody else takes back what was asked for
        diagnosen_->Setze(dokument->Sprache, {.Uri = dokument->Uri});
}

// Passes over paths whose language is unknown or has no entry. Geschriebene is a set, so a file
// written five times is opened for the server only once.
void SprachDienste::MerkeGeschriebene(const std::vector<std::u16string>& pfade) {
    for (const std::u16string& pfad : pfade) {
        const SprachBeitrag* sprache = sprachen_->NachPfad(pfad);
        const auto eintrag = sprache ? Finde(sprache->Id) : nullptr;
        std::lock_guard halt(sperre_);
        if (eintrag)
            eintrag->Geschriebene.insert(pfad);
    }
}

Aufgabe<> SprachDienste::LasseLesenAsync(std::u16string sprache) {
    const Ref ich(this);
    const auto eintrag = Finde(sprache);
    if (!eintrag)
        co_return;
    // A second caller may find Geschriebene already emptied, but it waits here until the first
    // one's files have been read.
    const auto platz = co_await eintrag->Lesereihe.Nimm();
    const auto kunde = Kunde(sprache);
    if (!kunde)
        co_return;
    std::set<std::u16string> geschriebene;
    std::vector<Ref<LspDokument>> dokumente;
    {
        std::lock_guard halt(sperre_);
        // Taken out in one step; a path noted from now on waits for the next call.
        geschriebene = std::exchange(eintrag->Geschriebene, {});
        dokumente = eintrag->Dokumente;
    }
    std::vector<Aufgabe<>> alle;
    for (const auto& dokument : dokumente)
        if (dokument->Version() > 1) // the server may still be busy with what was typed there
            alle.push_back(WarteAufAntwort(kunde, dokument->Uri));
    for (const std::u16string& pfad : geschriebene)
        alle.push_back(LasseLesenAsync(eintrag, kunde, pfad));
    // The reads were all begun before the first is awaited. Leseplaetze lets four work at a time:
    // with ten files, six wait until a place is free.
    for (const auto& eine : alle)
        co_await eine;
}

Aufgabe<> SprachDienste::LasseLesenAsync(Ref<Eintrag> eintrag, Ref<LspKunde> kunde, std::u16string pfad) {
    const Ref ich(this);
    const auto platz = co_await eintrag->Leseplaetze.Nimm();
    // Reads the disk in the background. A file that can't be read gives a null document and is
    // skipped, so the others are still read.
    const auto lies = [pfad, sprache = eintrag->Sprache]() -> std::pair<Ref<LspDokument>, Baudaten::Umfeld> {
        const std::u16string ort = OhneOrdnerverweise(pfad); // as open ones are called
        try {
            return {Neu<LspDokument>(Dateiuri::Von(ort), sprache,
                                     VonUtf8(AlsZeichen(LiesDatei(ort, Lesegrenze)))),
                    Baudaten::SucheUmfeld(ort)};
        } catch (const Ausnahme&) { // it may be gone
            return {};
        }
    };
    auto [dokument, umfeld] = co_await ImHintergrundAsync(lies);
    if (!dokument)
        co_return;
    if (OhneVertrautes && Kunde(eintrag->Sprache)) // else the studio may have ended
        umfeld = co_await OhneVertrautes(umfeld);
    dokument->SetzeUmfeld(umfeld);
    {
        std::lock_guard halt(sperre_);
        // Compared by Uri, as the editor's document is another object. Oeffne enters its document
        // under this lock before it looks at Gelesene, so whichever of the two comes second sees
        // the other.
        const auto istDieses = [&](const auto& offenes) { return offenes->Uri == dokument->Uri; };
        if (std::ranges::any_of(eintrag->Dokumente, istDieses))
            co_return;
        eintrag->Gelesene.push_back(dokument);
    }
    // Opening, waiting for an answer and closing is enough to make the server look at the file
    // again. The place in Leseplaetze stays taken until then.
    kunde->Geoeffnet(*dokument);
    co_await WarteAufAntwort(kunde, dokument->Uri);
    Schliesse(dokument);
}

/// For servers that don't tell of themselves what they find.
void SprachDienste::Ziehe(const Ref<LspKunde>& kunde, const Ref<LspDokument>& dokument) {
    if (kunde->Faehigkeiten().DiagnosenAbruf)
        ImHintergrund(
            [ich = Ref(this), kunde, dokument] { (void)ich->ZieheDiagnosenAsync(kunde, dokument); });
}

// Typing at 0, 100 and 200 ms starts three of these. Those that wake at 250 and 350 ms see a newer
// version and leave; the one at 450 ms asks. The version is compared again after the answer, whose
// positions fit only the text they were asked for.
Aufgabe<> SprachDienste::ZieheDiagnosenAsync(Ref<LspKunde> kunde, Ref<LspDokument> dokument) {
    const Ref ich(this);
    int32_t version = dokument->Version();
    co_await Verzoegerung(Ziehpause);
    if (dokument->Version() != version)
        co_return; // the next change asks again
    auto liste = co_await kunde->DiagnosenAbrufenAsync(dokument->Uri, {});
    if (liste && dokument->Version() == version && !dokument->IstGeschlossen())
        diagnosen_->Setze(dokument->Sprache, *liste);
}

std::u16string SprachDienste::OhneFormat(const std::u16string& sprache) const {
    std::lock_guard halt(sperre_);
    const auto eintrag = eintraege_.find(sprache);
    return eintrag != eintraege_.end() && eintrag->second->Start ? eintrag->second->Start->OhneFormat : u"";
}

/// Servers begin with what there is, and only mention the rest.
void SprachDienste::SucheLuecke(const Ref<Eintrag>& eintrag, std::u16string_view zeile) {
    Sprachluecke luecke;
    bool bereit;
    {
        std::lock_guard halt(sperre_);
        if (!eintrag->Start || eintrag->Luecke)
            return;
        const auto& alle = eintrag->Start->Luecken;
        // Gaps with an empty Zeile are left out, because find would see them in any line.
        const auto diese = std::ranges::find_if(alle, [&](const Sprachluecke& l) {
            return !l.Zeile.empty() && zeile.find(l.Zeile) != zeile.npos;
        });
        if (diese == alle.end())
            return;
        luecke = *diese;
        eintrag->Luecke = luecke.Status;
        // If the server isn't ready yet, only the hint is written here, and Initialisiere adds the
        // status to its "bereit".
        bereit = eintrag->Bereit;
    }
    Schreibe(eintrag->Sprache, Tervan::Verbinde(luecke.Hinweis, u"\r\n", Danach));
    if (bereit)
        Setze(eintrag, u"bereit", luecke.Status);
}

// Output ------------------------------------------------------------------------------

std::u16string SprachDienste::KanalVon(std::u16string_view sprache) const {
    return u"Sprache: " + sprachen_->Anzeigename(sprache);
}

void SprachDienste::Schreibe(std::u16string_view sprache, std::u16string_view zeile) {
    ui_->Schreibe(KanalVon(sprache), std::u16string(zeile) + u"\r\n");
}

/// A server may write without end.
void SprachDienste::SchreibeGedrosselt(Eintrag& eintrag, std::u16string_view zeile,
                                       Eintrag::Ausgabemenge Eintrag::*menge) {
    int32_t nummer;
    {
        // Counting under the lock gives each line its own number, even when the error thread and
        // the connection write at once. The window begins with its first line, not with the
        // clock's minute.
        std::lock_guard halt(sperre_);
        auto& [beginn, zeilen] = eintrag.*menge;
        int64_t jetzt = uhr_();
        if (zeilen == 0 || jetzt - beginn >= Ausgabefenster) {
            beginn = jetzt;
            zeilen = 0;
        }
        nummer = ++zeilen;
    }
    if (nummer == Ausgabezeilen + 1)
        Schreibe(eintrag.Sprache, u"(weitere Ausgaben des Servers in dieser Minute gekürzt)");
    if (nummer > Ausgabezeilen)
        return;
    // The ellipsis marks only lines that were really cut.
    std::u16string text(Kuerze(zeile, Zeilenlaenge));
    Schreibe(eintrag.Sprache, text.size() < zeile.size() ? text + u"…" : text);
}

} // namespace Tervan::Studio
