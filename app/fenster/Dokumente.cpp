/*
 * Looks after the files that are open in editors, from reading them to the rescue of what nobody
 * has saved. OeffneAsync reads in the background and hands the result to Richte, which builds the
 * editor and connects its events; placeholders from the last session go the same way.
 * SpeichereAsync compares the file with what is known of it and asks before it overwrites the work
 * of others, while FolgeDateiAsync takes in changes from outside. A timer writes rescue copies of
 * changed texts, and saving or closing discards them. After each wait the state is looked at
 * again, since the user may have typed, saved or closed meanwhile.
 */
#include "app/fenster/Dokumente.h"

#include "app/debuggen/Haltepunkte.h"
#include "app/fenster/Dateiplatz.h"
#include "app/fenster/Dialoge.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Werkzeugfenster.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/BeitragsRegister.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/kern/Zustimmungen.h"
#include "app/protokoll/Baudaten.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/Nebenbei.h"
#include "ui/editor/Stellenansage.h"

#include <array>
#include <ctime>
#include <filesystem>

#include <malloc.h>

namespace Tervan::Studio::App {

constexpr std::u16string_view Speichern = u"Speichern", NichtSpeichern = u"Nicht speichern",
                              Abbrechen = u"Abbrechen";
constexpr int64_t Frist = 10'000; // for a disk

static std::u16string Namen(const std::vector<Ref<EditorDokument>>& dokumente) {
    std::u16string namen;
    for (const auto& dokument : dokumente)
        (namen += namen.empty() ? u"" : u", ") += Anzeigename(Pfad::Name(dokument->Pfad()));
    return namen;
}

/// Whoever just presses Enter doesn't bring back what somebody has deleted.
static Aufgabe<Dialoge::Wahltext> FrageObSpeichernAsync(Dialoge::Besitzer fenster, std::u16string frage,
                                                        std::vector<Ref<EditorDokument>> dokumente) {
    std::vector<std::u16string> knoepfe{std::u16string(Speichern), std::u16string(NichtSpeichern),
                                        std::u16string(Abbrechen)};
    std::erase_if(dokumente, [](const auto& dokument) { return !dokument->Fehlt(); });
    // The first button is the default. The rotation makes "Abbrechen, Speichern, Nicht speichern"
    // of the usual order, so Enter cancels as soon as one of the files is missing.
    if (!dokumente.empty())
        std::ranges::rotate(knoepfe, knoepfe.end() - 1);
    // Saving can't bring back documents that are read-only, so the added line doesn't name them.
    // The order of the buttons stays changed all the same.
    std::erase_if(dokumente, [](const auto& dokument) { return dokument->NurLesend(); });
    if (!dokumente.empty())
        frage += Verbinde(u"\nGelöscht oder verschoben, Speichern legt wieder an: ", Namen(dokumente));
    return Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, frage, knoepfe, Dialoge::Anlass::Gefragt);
}

/// Its text is safe, or the user doesn't want it.
static Aufgabe<> VergissAsync(EditorDokument& dokument) {
    // The copy leaves the document at once, and only its removal from the disk happens in the
    // background. A second call finds nothing and does no harm.
    return ImHintergrundAsync([kopie = std::exchange(dokument.Kopie, nullptr)] {
        if (kopie)
            kopie->Verwirf();
    });
}

void Dokumente::Aufbau() {
    studio_.Beitraege().Fuege(
        {.Beitraege = {.Einstellungen = {
                           {u"editor.tabweite", u"zahl", 4, u"Tabulatorweite"},
                           {u"editor.leerzeichen", u"bool", false, u"Neue Dateien mit Leerzeichen einrücken"},
                       }}});
    studio_.Biete({.Id = u"studio.dateiOeffnen"}, this, &Dokumente::WaehleAsync);
    studio_.Biete({.Id = u"studio.speichern"}, this, &Dokumente::SpeichereAktivesAsync);
    studio_.Biete({.Id = u"studio.alleSpeichern"}, this, &Dokumente::SpeichereAlleAsync);
    studio_.Biete({.Id = u"studio.schliessen"}, this, &Dokumente::SchliesseAktives);
    // An empty key counts as a change of everything, so the indentation is set anew then, too.
    studio_.Einstellung().Geaendert += [this](const std::u16string& schluessel) {
        if (schluessel.empty() || schluessel.starts_with(u"editor."))
            for (const auto& dokument : Alle())
                RueckeEin(*dokument);
    };
    studio_.Zustimmung().Geaendert += [this] { // language servers may read more beside a file, or less
        for (const auto& dokument : Alle())
            Nebenbei(FolgeDateiAsync(dokument));
    };
    studio_.Sprachen().OhneVertrautes = [this](Baudaten::Umfeld umfeld) {
        return OhneVertrautesAsync(std::move(umfeld));
    };
    // Two tasks for each document go to whoever collects them for the end: one discards the rescue
    // copy, the other waits until the document has finished its work on the file.
    studio_.Endet += [this](std::vector<Aufgabe<>>& enden) {
        for (const auto& dokument : Alle()) {
            enden.push_back(VergissAsync(*dokument));
            enden.push_back(dokument->RuheAsync());
        }
    };
    // Only set up here. The timer starts with the first change of a text or after a look at a
    // file, and Sichere stops it when nothing is left to do.
    uhr_->SetInterval(std::chrono::seconds(3));
    uhr_->Tick += {this, &Dokumente::Sichere};
    studio_.Begonnen += [this] {
        Nebenbei(HoleZurueckAsync());
        Nebenbei(BieteGerettetesAsync());
    };
}

// Which are open ---------------------------------------------------------------------------------

std::vector<Ref<EditorDokument>> Dokumente::Alle() const {
    // A fresh list whose Refs keep the documents alive, so callers may wait or close some while
    // they go through it. Placeholders of files not read yet aren't in it.
    std::vector<Ref<EditorDokument>> editoren;
    for (UI::Controls::DockContent* inhalt : studio_.Andockung().Contents())
        if (auto* editor = Als<EditorDokument>(inhalt))
            editoren.emplace_back(editor);
    return editoren;
}

std::vector<Ref<EditorDokument>> Dokumente::Geaenderte() const {
    auto editoren = Alle();
    std::erase_if(editoren, [](const auto& editor) { return !editor->Geaendert(); });
    return editoren;
}

// Null if nothing is active, or if what is active isn't an editor.
Ref<EditorDokument> Dokumente::Aktives() const {
    return Ref(Als<EditorDokument>(studio_.Andockung().ActiveDocument()));
}

Ref<EditorDokument> Dokumente::Finde(std::u16string_view pfad) const {
    const std::u16string voll = Pfad::Voll(pfad);
    // A placeholder has the same id as the editor of its file. If that is what is found, the cast
    // gives null and the search goes on.
    if (auto* dokument = Als<EditorDokument>(studio_.Andockung().Find(EditorDokument::IdVon(voll))))
        return Ref(dokument);
    // Finds a file that was opened through a link when it is asked for by its real path. The given
    // path itself isn't resolved here, so OeffneAsync asks again with the real place once it has
    // read the file.
    for (const auto& dokument : Alle())
        if (dokument->EchterPfad() == voll)
            return dokument;
    return nullptr;
}

/// Files of the same name are told apart by the folders in which they differ. Read from behind, the paths
/// that have most in common stand side by side.
void Dokumente::UnterscheideNamen(std::u16string_view name) {
    auto alle = Alle();
    std::erase_if(alle, [&](const auto& dokument) { return Pfad::Name(dokument->Pfad()) != name; });
    std::ranges::sort(alle, [](const auto& a, const auto& b) {
        return std::lexicographical_compare(a->Pfad().rbegin(), a->Pfad().rend(), b->Pfad().rbegin(),
                                            b->Pfad().rend());
    });
    // How many characters two paths share, counted from the end. For the first document, i - 1
    // wraps to a huge number, which the bounds test turns into 0.
    const auto gemeinsam = [&](std::u16string_view pfad, size_t i) -> size_t {
        if (i >= alle.size())
            return 0;
        const std::u16string_view anderer = alle[i]->Pfad();
        return std::mismatch(pfad.rbegin(), pfad.rend(), anderer.rbegin(), anderer.rend()).first -
               pfad.rbegin();
    };
    for (size_t i = 0; i < alle.size(); i++) {
        const std::u16string_view pfad = alle[i]->Pfad();
        // The neighbours are enough, because sorting has put the closest relatives next to each
        // other. Of "/a/x/m.cpp" and "/b/x/m.cpp" the last 8 of 10 characters are the same, and
        // ordner is 5.
        const size_t gleich = std::max(gemeinsam(pfad, i - 1), gemeinsam(pfad, i + 1));
        const size_t ordner = pfad.size() - name.size();
        // The search for a slash goes backwards from the first difference, here from index 1, and
        // finds index 0. The addition then takes 5 - 0 - 2 = 3 characters from index 1 on: "a/x".
        // A file that shares its name with no other ends at its last slash and gets none.
        const size_t trenner = gleich < pfad.size() ? pfad.rfind(u'/', pfad.size() - gleich - 1) : 0;
        const bool allein = trenner + 1 >= ordner;
        alle[i]->SetzeZusatz(allein ? u"" : std::u16string(pfad.substr(trenner + 1, ordner - trenner - 2)));
    }
}

// Opening -----------------------------------------------------------------------------------------

Aufgabe<> Dokumente::WaehleAsync(Argumente argumente) {
    std::optional<std::u16string> datei;
    // A path given with the command spares the dialog. If the dialog is cancelled, datei stays
    // empty and nothing is opened.
    if (!argumente.empty())
        datei = argumente[0];
    else
        datei =
            co_await Dialoge::DateiAsync(studio_.Fenster(), u"Datei öffnen", studio_.Ordner().Startordner());
    if (datei)
        co_await OeffneAsync(*datei);
}

/// The user hears of a disk that takes its time, and isn't kept by one that doesn't answer.
template <typename T>
Aufgabe<T> Dokumente::Erwarte(Aufgabe<T> arbeit, std::u16string pfad) {
    constexpr int64_t Geduld = 500;
    // Not used any further: the Ref keeps the window alive while this waits. Other coroutines here
    // do the same.
    const auto fenster = studio_.Fenster();
    const std::u16string name(Pfad::Name(pfad));
    // Erste tells which task was done first, and 0 is the work. After half a second the status bar
    // names the file, and after another ten seconds the wait ends with an exception.
    if (co_await Erste(arbeit, Verzoegerung(Geduld)) != 0) {
        studio_.SetzeZustand(Verbinde(u"Warten auf ", name, u"…"));
        const bool fertig = co_await Erste(arbeit, Verzoegerung(Frist)) == 0;
        studio_.SetzeZustand(u"Bereit");
        if (!fertig)
            throw IOException(u"Der Datenträger antwortet nicht.");
    }
    // Finished by now, so this only passes on its result or its error.
    co_return co_await arbeit;
}

/// From now on the studio hears of changes of the file, or of the folder in which those that it lacks may
/// come. The window is going to ask for its breakpoints, and can't wait for the disk.
static void Beobachte(const std::u16string& pfad, const Ordnerwaechter& waechter) {
    // Both the name as given and the one behind all links are watched, since either can change. If
    // "/a/b" is gone, the watch for "/a/b/c.h" goes to "/a", where the folder would come back.
    for (const std::u16string& name : {pfad, EchterPfad(pfad)}) {
        std::u16string_view ordner = Pfad::Ordner(name);
        while (!ordner.empty() && ArtVon(ordner) != Dateiart::Ordner)
            ordner = Pfad::Ordner(ordner);
        waechter.Beobachte(std::u16string(ordner));
    }
    Haltepunkte::Normalisiere(pfad);
}

static Dateitext LiesBeobachtet(const std::u16string& pfad, const Ordnerwaechter& waechter,
                                SprachRegister& sprachen, bool hatOrdner) {
    // Watching begins before reading. The other way round, a change between the two would go
    // unnoticed.
    Beobachte(pfad, waechter);
    Dateitext datei = Dateitext::Lies(pfad);
    datei.Umfeld = Baudaten::SucheUmfeld(datei.Programmort);
    const SprachBeitrag* sprache = sprachen.NachText(pfad, datei.Text);
    // The copy is made only for C++ files, and only while no folder is open.
    if (!hatOrdner && sprache && sprache->Id == u"cpp")
        Baudaten::KopiereFuer(datei.Programmort);
    return datei;
}

Aufgabe<Dateitext> Dokumente::LiesAsync(std::u16string pfad) {
    const auto fenster = studio_.Fenster();
    // Everything that the other thread needs is captured by value or as a shared object, so it
    // doesn't touch the studio itself.
    const auto lies = [pfad, waechter = studio_.Waechter(), sprachen = studio_.Erweiterungen().Sprachen(),
                       hatOrdner = !studio_.Ordner().Ordner().empty()] {
        return LiesBeobachtet(pfad, *waechter, *sprachen, hatOrdner);
    };
    Dateitext datei = co_await ImHintergrundAsync(lies);
    datei.Umfeld = co_await OhneVertrautesAsync(datei.Umfeld);
    co_return datei;
}

Aufgabe<Baudaten::Umfeld> Dokumente::OhneVertrautesAsync(Baudaten::Umfeld umfeld) {
    const auto fenster = studio_.Fenster();
    // The pointers lead into the parameter, which is a copy of its own in the frame of the
    // coroutine and so outlasts the waits.
    const std::array beide{&umfeld.Einstellungen, &umfeld.Bau};
    for (std::u16string* ordner : beide) {
        // Where consent holds, the folder is emptied. What is left over names the places that the
        // user doesn't trust.
        const bool vertraut = co_await studio_.Zustimmung().GiltDarueberAsync(*ordner);
        if (vertraut)
            ordner->clear();
    }
    co_return umfeld;
}

Aufgabe<Ref<EditorDokument>> Dokumente::OeffneAsync(std::u16string pfad, bool nebenbei) {
    const auto fenster = studio_.Fenster();
    pfad = Pfad::Voll(pfad);
    // A document that is open already is only shown; its file isn't read again.
    auto dokument = Finde(pfad);
    const Anliegen anliegen(studio_);
    if (!dokument) {
        Dateitext datei;
        std::u16string fehler;
        try {
            datei = co_await Erwarte(LiesAsync(pfad), pfad);
        } catch (...) { // such as too little memory
            fehler = Beschreibe(std::current_exception()).Nachricht;
        }
        if (!fehler.empty()) {
            studio_.Melde(u"Allgemein", Verbinde(pfad, u": ", fehler));
            studio_.SetzeZustand(Verbinde(u"Nicht geöffnet: ", Pfad::Name(pfad), u" – ", fehler));
            // Nobody waits for this message: the caller gets null at once and can go on.
            Nebenbei(Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler,
                                           u"Die Datei lässt sich nicht öffnen.\n" + fehler, {},
                                           Dialoge::Anlass::VonSelbst, anliegen));
            co_return nullptr;
        }
        dokument = Finde(datei.Ort); // under another name, or somebody has been quicker
        if (!dokument)
            dokument = Richte(pfad, datei);
    }
    // Asked before anything is shown. If the user has done something else since, the document
    // opens without coming to the front, and the status bar tells him instead.
    const bool wartet = anliegen.Gilt();
    if (nebenbei || !wartet)
        studio_.ZeigeNebenbei(*dokument);
    else
        studio_.Zeige(dokument);
    if (!wartet)
        studio_.SetzeZustand(u"Geöffnet: " + std::u16string(Pfad::Name(pfad)));
    // The new document may share its name with others, and then all of them need their folders in
    // the title.
    UnterscheideNamen(Pfad::Name(pfad));
    co_return dokument;
}

Ref<EditorDokument> Dokumente::Richte(std::u16string_view pfad, const Dateitext& datei) {
    auto dokument = Neu<EditorDokument>(std::u16string(pfad));
    const SprachBeitrag* sprache = studio_.Erweiterungen().Sprachen()->NachText(pfad, datei.Text);
    if (const auto farben = sprache ? SprachAnbindung::Hervorhebung(*sprache) : nullptr)
        dokument->Editor().SetLanguage(farben);
    // The indentation comes before the text, and the handler for changes after it: what Zeige puts
    // in is no change by the user and needn't start the timer.
    RueckeEin(*dokument);
    dokument->Zeige(datei);
    dokument->Schreibort = datei.Ort;
    dokument->Editor().TextChanged += [uhr = uhr_] { uhr->Start(); };
    // Closing can still be called off, and BeimSchliessen does so while something is unsaved.
    // Closed comes when it is settled, and clears up.
    dokument->Closing += [this](UI::Controls::DockContent& d, UI::CancelEventArgs& e) {
        BeimSchliessen(static_cast<EditorDokument&>(d), e);
    };
    dokument->Closed += [this](UI::Controls::DockContent& d) {
        auto& dokument = static_cast<EditorDokument&>(d);
        if (dokument.Anbindung)
            dokument.Anbindung->Dispose();
        Nebenbei(VergissAsync(dokument));
        studio_.DokumentGeschlossen(dokument);
        ZeigeVermisste();
        // Those that remain may now be the only ones of their name and lose their additions.
        UnterscheideNamen(Pfad::Name(dokument.Pfad()));
        // What a big file has taken would stay with the program.
        studio_.Bruecke()->Spaeter([](IStudio&) { ImHintergrund([] { malloc_trim(0); }); });
    };
    // Without a known language there is no link to a server. Other methods therefore test
    // Anbindung before they use it.
    if (sprache)
        dokument->Anbindung =
            Neu<SprachAnbindung>(dokument->Editor(), dokument->Programmpfad(), *sprache,
                                 Ref(&studio_.Sprachen()), Ref(&studio_.Diagnosen()), datei.Umfeld);
    studio_.HaengeKontextmenue(
        dokument->Editor(),
        [this] { return studio_.Beitraege().Menue(u"kontext/editor", studio_.Kontext()); },
        [this](const std::u16string& befehl) { studio_.FuehreAus(befehl); });
    studio_.DokumentGeoeffnet(*dokument);
    Nebenbei(studio_.Erweiterungen().DateiGeoeffnetAsync(dokument->Pfad()));
    NimmPlatz(*dokument);
    // Weak references, so that the delayed look keeps neither the document nor this object alive.
    Nebenbei(SiehNachAsync(Schwach<Dokumente>(this), Schwach<EditorDokument>(dokument)));
    return dokument;
}

/// What was made just before it was opened, and deleted just afterwards, nobody tells as gone.
Aufgabe<> Dokumente::SiehNachAsync(Schwach<Dokumente> dokumente, Schwach<EditorDokument> dokument) {
    constexpr int64_t Weile = 2'000;
    co_await Verzoegerung(Weile);
    const auto ich = dokumente.Hole();
    const auto offenes = dokument.Hole();
    // A document without a group has been closed in the meantime, and its file is of no more
    // interest.
    if (ich && offenes && offenes->Gruppe())
        co_await ich->FolgeDateiAsync(offenes);
}

/// Where one was kept for it.
void Dokumente::NimmPlatz(EditorDokument& dokument) {
    // The new document isn't docked yet, so a search for the id that both share can only find the
    // placeholder.
    const Ref<UI::Controls::DockContent> platz(studio_.Andockung().Find(dokument.Id()));
    auto* gruppe = platz ? platz->Gruppe() : nullptr;
    if (!gruppe)
        return;
    const bool vorn = gruppe->SelectedContent() == platz;
    // Put in before the placeholder goes: the group is at no time empty, and the selection can
    // pass over directly. The new document takes exactly the index of the old one.
    gruppe->Contents.Insert(gruppe->Contents.IndexOf(platz.get()), Ref(&dokument));
    if (vorn)
        gruppe->SetSelectedContent(Ref(&dokument));
    gruppe->Contents.Remove(platz.get());
}

Aufgabe<> Dokumente::HoleZurueckAsync() {
    const auto fenster = studio_.Fenster();
    const Anliegen anliegen(studio_);
    // Collected first, because Richte changes the contents of the groups while the files are being
    // read.
    std::vector<Ref<Dateiplatz>> plaetze;
    for (UI::Controls::DockContent* inhalt : studio_.Andockung().Contents())
        if (auto* platz = Als<Dateiplatz>(inhalt))
            plaetze.emplace_back(platz);
    // The placeholders in front in their groups are moved ahead, and the rest keep their order.
    // With tabs A, B, C and B selected, B is read first, then A and C.
    std::ranges::stable_partition(plaetze, [](const auto& platz) { // what is seen comes first
        return platz->Gruppe()->SelectedContent() == platz.get();
    });
    for (const auto& platz : plaetze) {
        std::optional<Dateitext> datei;
        try {
            datei = co_await Erwarte(LiesAsync(platz->Pfad), platz->Pfad);
        } catch (const Ausnahme& fehler) {
            // At the start a file that has gone only loses its tab and leaves a line in the log; a
            // dialog for each would be in the way.
            platz->Close();
            studio_.Melde(u"Allgemein", fehler.Nachricht());
        }
        if (!datei || !platz->Gruppe())
            continue; // the user has closed it, or opened it himself
        // Has to be worked out before Richte, which removes the placeholder. The document gets the
        // focus only if the user has done nothing since the start or has the keyboard in that very
        // tab.
        const bool vorn =
            studio_.Andockung().ActiveDocument() == platz.get() && (anliegen.Gilt() || platz->HatTastatur());
        const auto dokument = Richte(platz->Pfad, *datei);
        dokument->Editor().Waehle(platz->Caret, platz->Caret, true);
        if (vorn)
            studio_.Zeige(dokument);
        UnterscheideNamen(Pfad::Name(dokument->Pfad()));
    }
}

void Dokumente::RueckeEin(EditorDokument& dokument) const {
    const Einstellungen& einstellung = studio_.Einstellung();
    // What isn't a number counts as 4, and the rest is brought into range: 0 becomes 1, and 40
    // becomes 16.
    const double weite = einstellung.Roh(u"editor.tabweite").AlsZahl().value_or(4);
    const SprachBeitrag* sprache = studio_.Erweiterungen().Sprachen()->NachPfad(dokument.Pfad());
    // A language that wants spaces gets them only while the user has set nothing. If he has chosen
    // tabs himself, his value holds for that language, too.
    const bool vorgabe = sprache && sprache->Leerzeichen &&
                         einstellung.Von(u"editor.leerzeichen") == Einstellungen::Herkunft::Vorgabe;
    dokument.SetzeEinzug(int32_t(std::clamp(weite, 1.0, 16.0)),
                         vorgabe ||
                             einstellung.Roh(u"editor.leerzeichen").AlsWahrheitswert().value_or(false));
}

Aufgabe<> Dokumente::SpringeAsync(std::u16string uri, Global::Lsp::Range bereich) {
    const auto fenster = studio_.Fenster();
    // An address that doesn't lead to a file has no path, and the jump quietly comes to nothing.
    const auto pfad = Dateiuri::Pfad(uri);
    if (!pfad)
        co_return;
    const auto dokument = co_await OeffneAsync(*pfad);
    if (!dokument)
        co_return;
    auto& editor = dokument->Editor();
    // The server names line and character, the editor wants an index into the whole text. Start
    // and end are the same, so only the caret moves.
    const int32_t ort = editor.Document().Index({bereich.Start.Line, bereich.Start.Character});
    editor.RevealLine(bereich.Start.Line);
    editor.Waehle(ort, ort, true);
    UI::Controls::SageStelleAn(editor);
}

// Saving --------------------------------------------------------------------------------------------

/// A value that is being typed for a page reaches its text by way of the language server.
static Aufgabe<> UebernimmWerteAsync(IStudio& studio) {
    constexpr int64_t Geduld = 2'000;
    // If there is nothing to take over, this is finished without a wait, and BeimSchliessen relies
    // on that. Otherwise two seconds are the limit, so a silent server can't block saving.
    const Aufgabe<> ende = studio.Werkzeug<Eigenschaften>().UebernimmAsync();
    if (!ende.IstFertig())
        co_await Erste(ende, Verzoegerung(Geduld));
}

Aufgabe<> Dokumente::SpeichereAktivesAsync() {
    // Chosen before the wait: if the user changes the tab meanwhile, the document that he meant is
    // still the one that is saved.
    const auto dokument = Aktives();
    if (!dokument)
        co_return;
    co_await UebernimmWerteAsync(studio_);
    co_await SpeichereAsync(dokument);
}

Aufgabe<> Dokumente::SpeichereAlleAsync() {
    co_await UebernimmWerteAsync(studio_);
    // A file that can't be saved doesn't keep the others from it. SpeichereBearbeiteteAsync, by
    // contrast, stops at the first failure, because its caller needs to know whether all are on
    // the disk.
    for (const auto& dokument : Alle())
        if (dokument->Bearbeitet())
            co_await SpeichereAsync(dokument, Fehlende::Auslassen);
}

Aufgabe<bool> Dokumente::SpeichereBearbeiteteAsync() {
    co_await UebernimmWerteAsync(studio_);
    for (const auto& dokument : Alle())
        if (dokument->Bearbeitet() && !co_await SpeichereAsync(dokument, Fehlende::Auslassen))
            co_return false;
    co_return true;
}

/// As long as there is a text that nobody has saved, and no file for it.
void Dokumente::ZeigeVermisste() const {
    auto vermisste = Alle();
    std::erase_if(vermisste, [](const auto& d) { return !d->Fehlt() || !d->Bearbeitet(); });
    studio_.SetzeStatus(
        u"dateien.vermisste",
        vermisste.empty() ? u""
                          : Verbinde(u"Nicht gespeichert, da gelöscht oder verschoben: ", Namen(vermisste)));
}

/// Language servers read from the disk what isn't of their own language: projects, code behind a page.
/// Without any change they only know that others have been at work.
static void MeldeGeschriebenes(const std::vector<Ref<EditorDokument>>& offene,
                               const Ordnerwaechter::Aenderungen& aenderungen) {
    Json::Liste liste;
    for (const auto& [pfad, art] : aenderungen)
        liste.push_back(Json::Objekt{{u"uri", Dateiuri::Von(pfad)}, {u"type", int32_t(art)}});
    const Json meldung = Json::Objekt{{u"changes", std::move(liste)}};
    // Several documents can share a client. The set lets each one hear of the changes just once;
    // its pointers serve only for comparing.
    std::set<LspKunde*> kunden;
    for (const auto& dokument : offene)
        if (const auto kunde = dokument->Anbindung ? dokument->Anbindung->Kunde() : nullptr)
            if (kunden.insert(kunde.get()).second)
                kunde->Melde(u"workspace/didChangeWatchedFiles", meldung);
}

/// The question also stands in the status bar, for a user who is typing elsewhere when it opens. Nothing if
/// the same file is being asked about already.
Aufgabe<std::optional<std::u16string>> Dokumente::FrageAsync(Ref<EditorDokument> dokument,
                                                             std::u16string text,
                                                             std::vector<std::u16string> knoepfe,
                                                             Anliegen befehl) {
    const auto fenster = studio_.Fenster();
    studio_.SetzeZustand(text);
    // The callers take the empty answer as a cancel, so a second attempt to save ends while the
    // first question is still open.
    if (!gefragte_.insert(dokument.get()).second)
        co_return std::nullopt;
    const auto frage = Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, text, knoepfe,
                                             Dialoge::Anlass::VonSelbst, befehl);
    // Waits without passing on an error, so the document is struck off the list in any case. The
    // last line then hands over the answer or the error.
    co_await Erste(frage);
    gefragte_.erase(dokument.get());
    co_return co_await frage;
}

/// Where the file is behind all links, or would come to be, with the folders that have gone with it.
static std::u16string Schreibort(const std::u16string& pfad) {
    std::error_code fehler; // then saving fails, too, and says why
    // Resolves the part of the path that exists and appends the rest as it is, so it also works
    // for a file that is gone. On an error the result is empty, and SpeichereAsync then doesn't
    // compare the places.
    return Pfad::VonSystem(
        std::filesystem::weakly_canonical(Pfad::FuerSystem(EchterPfad(pfad)), fehler).string());
}

Aufgabe<bool> Dokumente::SpeichereAsync(Ref<EditorDokument> dokument, Fehlende fehlende) {
    const auto fenster = studio_.Fenster();
    if (dokument->NurLesend()) {
        if (dokument->Fehlt()) // else there is nothing to be saved
            co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler,
                                           Verbinde(Anzeigename(dokument->Pfad()),
                                                    u" lässt sich nicht speichern.\n",
                                                    dokument->Sperrgrund()),
                                           {}, Dialoge::Anlass::Gefragt);
        co_return false;
    }
    const std::u16string pfad = dokument->Pfad(), name = Anzeigename(Pfad::Name(pfad));
    const Anliegen befehl(studio_);
    const std::u16string ueberschreiben = u"Überschreiben", neuLaden = u"Neu laden", abbrechen(Abbrechen);
    std::u16string fehler;
    try {
        // A write that is still running has to end first, or its half-done state would look like
        // the work of another program.
        co_await Erwarte(dokument->RuheAsync(), pfad); // what is being written here isn't foreign
        // All questions to the disk go together into one background task, with copies of what they
        // need.
        const auto sieh = [pfad, bekannt = dokument->Bekannt()] {
            return std::tuple(Dateistand::Von(pfad, bekannt), IstSchreibgeschuetzt(pfad), Schreibort(pfad));
        };
        const auto [stand, geschuetzt, ort] = co_await Erwarte(ImHintergrundAsync(sieh), pfad);
        // Counts as a success, so that one deleted file doesn't stop the saving of all.
        // FolgeDateiAsync makes the loss known to the document.
        if (!stand.IstDa() && fehlende == Fehlende::Auslassen) {
            co_await FolgeDateiAsync(dokument);
            co_return true;
        }
        // Say a link led to "/a/x.h" when the file was read and leads to "/b/x.h" now: writing
        // would hit a file that the user hasn't seen. If either place is unknown, no such claim is
        // made.
        const bool woanders = !ort.empty() && !dokument->Schreibort.empty() && dokument->Schreibort != ort;
        if (woanders || dokument->IstFremd(stand)) {
            // Cancelling comes first and is what Enter does. Reloading is offered only if there is
            // a file to load.
            std::vector<std::u16string> knoepfe{abbrechen, ueberschreiben};
            if (stand.IstDa())
                knoepfe.push_back(neuLaden);
            const std::u16string frage =
                woanders ? Verbinde(name, u" führt jetzt woandershin:\n", Namenszeile(ort))
                         : name + u" wurde von einem anderen Programm geändert.";
            const auto antwort = co_await FrageAsync(dokument, frage, knoepfe, befehl);
            // Either answer accepts the new place, so the next saving doesn't ask about it again.
            if (antwort == neuLaden || antwort == ueberschreiben)
                dokument->Schreibort = ort;
            // After reloading, the result is false as well: the text of the editor hasn't been
            // written, and a caller that wants to close has to stop.
            if (antwort == neuLaden) {
                co_await Erwarte(dokument->LadeNeuAsync(), pfad);
                studio_.SetzeZustand(u"Neu geladen: " + name);
            }
            if (antwort != ueberschreiben)
                co_return false;
        }
        auto schutz = Schreibschutz::Achten;
        if (geschuetzt) {
            // Here overwriting comes first: the text on the disk is the known one, or the user has
            // just agreed to replace it.
            const std::vector<std::u16string> knoepfe{ueberschreiben, abbrechen};
            if (co_await FrageAsync(dokument, name + u" ist schreibgeschützt.", knoepfe, befehl) !=
                ueberschreiben)
                co_return false;
            schutz = Schreibschutz::Uebergehen;
        }
        // Who overwrites what others have written means it, whatever that is by now.
        const auto ueber = dokument->IstFremd(stand) ? std::nullopt : std::optional(stand);
        co_await Erwarte(dokument->SpeichereAsync(schutz, ueber), pfad);
        // Looked at only after writing, since typing goes on while the disk works. The rescue copy
        // may go only if nothing has been added.
        if (!dokument->Geaendert()) // else the copy has what was typed meanwhile
            Nebenbei(VergissAsync(*dokument));
        if (dokument->Anbindung)
            dokument->Anbindung->Gespeichert();
        // The servers hear of it at once. The path is also noted, so that UebernimmFremdes doesn't
        // tell them a second time when the watcher reports the same write.
        MeldeGeschriebenes(Alle(), {{pfad, Dateiaenderung::Geaendert}});
        selbstGemeldete_.insert(pfad);
        studio_.SetzeZustand(u"Gespeichert: " + name);
        ZeigeVermisste();
        co_return true;
    } catch (const Dateiwechsel&) {
        // There is something else to be asked now, or nothing to be saved.
    } catch (const Ausnahme& e) {
        fehler = e.Nachricht();
    }
    // Without a message only the change of the file during saving leads here, and everything is
    // checked again from the start. This stands outside the handlers because C++ allows no
    // co_await within them.
    if (fehler.empty())
        co_return co_await SpeichereAsync(dokument, fehlende);
    co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler,
                                   Verbinde(Anzeigename(pfad), u" liess sich nicht speichern.\n", fehler), {},
                                   Dialoge::Anlass::VonSelbst, befehl);
    co_return false;
}

void Dokumente::UebernimmFremdes(Ordnerwaechter::Aenderungen aenderungen) {
    // An empty list means that anything may have changed. It has to be noted now: once the
    // studio's own files are struck out below, the list can be empty for another reason.
    const bool alles = aenderungen.empty();
    const bool umfeld = std::ranges::any_of(
        aenderungen, [](const auto& datei) { return Baudaten::IstUmfeld(Pfad::Name(datei.first)); });
    // Looks at the files before its own writes are struck out, so documents that were just saved
    // are compared, too. Missing ones are looked at each time, since they may have come back under
    // any change.
    for (const auto& dokument : Alle())
        if (alles || umfeld || dokument->Fehlt() || aenderungen.contains(dokument->Pfad()) ||
            aenderungen.contains(dokument->EchterPfad()))
            Nebenbei(FolgeDateiAsync(dokument));
    // The exchange empties the note, so each entry holds for one round only. A later change of the
    // same file by others is passed on as usual.
    for (const std::u16string& pfad : std::exchange(selbstGemeldete_, {}))
        aenderungen.erase(pfad);
    if (alles || !aenderungen.empty())
        MeldeGeschriebenes(Alle(), aenderungen);
    constexpr size_t hoechstens = 200; // at a time: the next renaming waits until they are read
    std::vector<std::u16string> pfade;
    for (const auto& [pfad, art] : aenderungen)
        if (studio_.Erweiterungen().Sprachen()->NachPfad(pfad))
            pfade.push_back(pfad);
    // All or nothing: with 201 paths none is handed on, not the first 200.
    if (pfade.size() <= hoechstens)
        studio_.Sprachen().MerkeGeschriebene(pfade);
}

Aufgabe<> Dokumente::FolgeDateiAsync(Ref<EditorDokument> dokument) {
    const auto fenster = studio_.Fenster();
    try {
        const std::function<void()> beobachte = [pfad = dokument->Pfad(), waechter = studio_.Waechter()] {
            Beobachte(pfad, *waechter);
        };
        // Held by a Ref of its own, because the user may close the document during the waits.
        const auto anbindung = dokument->Anbindung;
        if (anbindung && anbindung->Sprache() == u"cpp") {
            const auto suche = [ort = dokument->Programmpfad()] { return Baudaten::SucheUmfeld(ort); };
            const Baudaten::Umfeld gefundenes = co_await ImHintergrundAsync(suche);
            const Baudaten::Umfeld umfeld = co_await OhneVertrautesAsync(gefundenes);
            // True means that the link has really changed, and then the commands on offer are
            // worked out anew.
            if (anbindung->SetzeUmfeld(umfeld))
                studio_.AktivGewechselt(); // what it can has changed
        }
        co_await dokument->FolgeDateiAsync(beobachte);
        // The next tick finds out whether the text now needs a rescue copy, and stops the timer if
        // not.
        uhr_->Start(); // the file may be gone
        ZeigeVermisste();
    } catch (const Ausnahme& fehler) {
        studio_.Melde(u"Allgemein", Verbinde(dokument->Pfad(), u": ", fehler.Nachricht()));
    }
}

// Closing -------------------------------------------------------------------------------------------

void Dokumente::SchliesseAktives() {
    if (const auto dokument = studio_.Andockung().ActiveDocument())
        dokument->Close();
}

void Dokumente::BeimSchliessen(EditorDokument& dokument, UI::CancelEventArgs& e) {
    // Set by FrageSpeichernAsync just before it closes the document itself. Without this way out
    // that second attempt would be called off again, and the question would come in a circle.
    if (dokument.SchliessenBestaetigt)
        return;
    const bool fertig = UebernimmWerteAsync(studio_).IstFertig();
    if (fertig && !dokument.Geaendert() && !dokument.Speichert())
        return;
    // The event wants its answer now, but the question takes time. So the closing is called off
    // first and made up for later, once everything is settled.
    e.Cancel = true;
    Nebenbei(FrageSpeichernAsync(Ref(&dokument)));
}

Aufgabe<> Dokumente::FrageSpeichernAsync(Ref<EditorDokument> dokument) {
    const auto fenster = studio_.Fenster();
    co_await UebernimmWerteAsync(studio_);
    // Waits for a write that is under way, but no longer than ten seconds, so that a dead disk
    // doesn't keep the tab open for ever.
    co_await Erste(dokument->RuheAsync(), Verzoegerung(Frist));
    if (dokument->Geaendert()) {
        const std::vector<Ref<EditorDokument>> dieses{dokument};
        const auto antwort = co_await FrageObSpeichernAsync(
            fenster, Verbinde(u"Änderungen an ", Namen(dieses), u" speichern?"), dieses);
        if (!antwort || antwort == Abbrechen)
            co_return;
        if (antwort == Speichern) {
            if (!co_await SpeichereAsync(dokument))
                co_return;
            // Saving took time, and what was typed during it isn't in the file. The document stays
            // open then.
            if (dokument->Geaendert()) // the user has typed on
                co_return;
        }
    }
    // Reached when nothing was changed, when saving has worked, or when the user doesn't want his
    // changes.
    dokument->SchliessenBestaetigt = true;
    dokument->Close();
}

Aufgabe<bool> Dokumente::DuerfenSchliessenAsync() {
    const auto fenster = studio_.Fenster();
    co_await UebernimmWerteAsync(studio_);
    for (const auto& dokument : Alle())
        co_await Erste(dokument->RuheAsync(), Verzoegerung(Frist));
    // Asks again as long as there are changes, since the user can type while the files are being
    // written. Only an empty list or "Nicht speichern" leads out towards the end.
    for (auto geaenderte = Geaenderte(); !geaenderte.empty(); geaenderte = Geaenderte()) {
        const auto antwort = co_await FrageObSpeichernAsync(
            fenster, Verbinde(u"Änderungen speichern an: ", Namen(geaenderte), u"?"), geaenderte);
        if (!antwort || antwort == Abbrechen)
            co_return false;
        if (antwort != Speichern)
            break;
        for (const auto& dokument : geaenderte)
            if (!co_await SpeichereAsync(dokument))
                co_return false;
    }
    // From now on no new rescue copies are begun: what is unsaved here is unwanted.
    endet_ = true;
    co_return true;
}

// An end in a hurry ---------------------------------------------------------------------------------

void Dokumente::Sichere(UI::DispatcherTimer& uhr) {
    // Copies of texts that have been saved or taken back since are out of date, and at the next
    // start they would offer something that nobody misses.
    for (const auto& dokument : Alle())
        if (dokument->Kopie && !dokument->Geaendert())
            Nebenbei(VergissAsync(*dokument));
    ZeigeVermisste();
    auto offene = Geaenderte();
    std::erase_if(offene, [](const auto& dokument) { return dokument->IstGerettet(); });
    // The next change of a text starts the timer again. While a backup is still running, a tick
    // begins no second one, and what is left waits for the next.
    if (offene.empty() || endet_)
        uhr.Stop();
    else if (!sicherung_ || sicherung_->IstFertig())
        sicherung_ = SichereAsync(std::move(offene));
}

/// Nobody can ask after a crash: by then the last seconds are all that is lost.
Aufgabe<> Dokumente::SichereAsync(std::vector<Ref<EditorDokument>> dokumente) {
    for (const auto& dokument : dokumente) {
        // Tested for each document anew, because the one before it may have taken a long time on
        // the disk. A search that finds another document, or none, shows that this one was closed.
        if (endet_ || dokument->IstGerettet() || Finde(dokument->Pfad()) != dokument)
            continue; // saved or closed meanwhile
        // The work is put together on this thread, where the document may be read, and only
        // carried out on the other.
        const auto rette = dokument->Rettung();
        const auto rettung = ImHintergrundAsync(rette);
        co_await Erste(rettung);
        // Reports only the step from good to bad. Of the results good, bad, bad, good, bad, the
        // second and the last are reported.
        if (const auto fehler = rettung.Fehler();
            bool(fehler) != std::exchange(ungesichert_, bool(fehler)) && fehler)
            studio_.Melde(u"Allgemein",
                          Verbinde(u"Was nicht gespeichert ist, überlebt im Moment keinen Absturz: ",
                                   Beschreibe(fehler).Nachricht));
    }
}

void Dokumente::Rette() {
    endet_ = true;
    for (const auto& dokument : Geaenderte())
        try {
            // Asked for before the copy is taken out of the document. From then on VergissAsync
            // finds none there, so closing can't discard what has just been rescued. All this runs
            // without waiting, on the calling thread.
            const auto rette = dokument->Rettung();
            gerettete_.push_back(std::move(dokument->Kopie));
            rette();
        } catch (const Ausnahme&) {
            // The others are still to be kept.
        }
}

/// What a studio has left that couldn't ask any more.
struct Dokumente::Nachlass {
    std::vector<Notablage> Ablagen;
    std::u16string Namen;
    bool IstUeberholt = false; // somebody has worked on one of the files since

    Nachlass();
};

static std::u16string Zeittext(int64_t schreibzeit) {
    constexpr int64_t Sekunde = 10'000'000, Jahr1970 = 62'135'596'800;
    // Ticks become seconds, and the years before 1970 are taken off: 621'355'968'000'000'000 gives
    // 0. The text is in local time.
    const std::time_t zeit = schreibzeit / Sekunde - Jahr1970;
    std::tm ort{};
    std::array<char, 64> text;
    localtime_r(&zeit, &ort);
    return VonUtf8({text.data(), std::strftime(text.data(), text.size(), "%d.%m.%Y %H:%M", &ort)});
}

Dokumente::Nachlass::Nachlass() {
    // Reads every copy and its file, and is therefore built in the background. What is left in
    // Ablagen at the end is what the user is asked about.
    for (Notablage& ablage : Notablage::Verwaiste()) {
        std::u16string zeile = u"\n" + Anzeigename(ablage.Pfad());
        try {
            const std::u16string kennung = Dateistand::Mit(AlsZeichen(ablage.Inhalt())).Kennung();
            const Dateistand datei = Dateitext::Lies(ablage.Pfad()).Stand;
            // The file holds exactly the rescued text already, so the copy goes without a
            // question.
            if (datei.Kennung() == kennung) { // it is safe
                ablage.Verwirf();
                continue;
            }
            // Grundlage begins with the mark of the content on which the changes were made. If the
            // file has another one now, somebody has written it since, and the user sees both
            // times.
            if (!ablage.Grundlage().starts_with(datei.Kennung())) {
                IstUeberholt = true;
                zeile +=
                    Verbinde(u"\nDie Datei ist inzwischen eine andere, vom ", Zeittext(datei.Zeit),
                             u". Die ungespeicherten Änderungen sind vom ", Zeittext(ablage.Zeit()), u".");
            }
        } catch (const Ausnahme&) { // there is no file that could lose anything
            // The entry stays in the list even without a file; only a folder that is gone gets a
            // line of explanation.
            if (ArtVon(Pfad::Ordner(ablage.Pfad())) == Dateiart::Fehlt)
                zeile += u"\nDiesen Ordner gibt es nicht mehr; wer die Datei speichert, legt ihn wieder an.";
        }
        Namen += zeile;
        Ablagen.push_back(std::move(ablage));
    }
}

/// Whoever just presses Enter loses no newer text.
Aufgabe<> Dokumente::BieteGerettetesAsync() {
    const auto fenster = studio_.Fenster();
    const auto suche = [] { return std::make_shared<Nachlass>(); };
    const auto nachlass = co_await ImHintergrundAsync(suche);
    if (nachlass->Ablagen.empty())
        co_return;
    const std::u16string wiederherstellen = u"Wiederherstellen", verwerfen = u"Verwerfen",
                         spaeter = u"Später";
    std::vector<std::u16string> knoepfe{wiederherstellen, verwerfen, spaeter};
    // "Später" moves to the front and becomes what Enter does, because restoring could displace
    // newer work.
    if (nachlass->IstUeberholt)
        std::ranges::rotate(knoepfe, knoepfe.end() - 1);
    const auto antwort = co_await Dialoge::MeldungAsync(
        fenster, MeldungsArt::Warnung,
        u"Das Studio wurde beendet, bevor diese Änderungen gespeichert waren:" + nachlass->Namen, knoepfe);
    if (antwort == wiederherstellen)
        co_await StelleWiederHerAsync(nachlass);
    // After restoring, the copies belong to the documents, and after "Später" or a closed window
    // they stay on the disk. Only an express "Verwerfen" goes on from here.
    if (antwort != verwerfen)
        co_return;
    const auto verwirf = [nachlass] {
        for (Notablage& ablage : nachlass->Ablagen)
            ablage.Verwirf();
    };
    co_await ImHintergrundAsync(verwirf);
}

/// As changes that can be taken back, and that are still to be saved.
Aufgabe<> Dokumente::StelleWiederHerAsync(std::shared_ptr<Nachlass> nachlass) {
    const auto fenster = studio_.Fenster();
    for (Notablage& ablage : nachlass->Ablagen) {
        const std::u16string pfad = ablage.Pfad();
        // The reference to ablage points into nachlass, which is captured along with it so that it
        // lives as long as the background work.
        const auto lies = [pfad, &ablage, nachlass, waechter = studio_.Waechter()] {
            Beobachte(pfad, *waechter);
            Dateitext text = Dateitext::Von(AlsZeichen(ablage.Inhalt()));
            text.Umfeld = Baudaten::SucheUmfeld(pfad);
            text.Ort = Schreibort(pfad);
            // If the path led somewhere else when the copy was made, the plain path is noted.
            // Should it contain links, it differs from the real place, and SpeichereAsync asks
            // before it writes there.
            if (!ablage.Grundlage().ends_with(Rettungskopie::Ortszeichen(text.Ort)))
                text.Ort = pfad; // if that has links, somebody may have put them there since
            // Compared with an empty stamp, whose length is -1, any existing file differs at once.
            // So this only finds out whether it is there and doesn't read its content.
            return std::pair(Dateistand::Von(pfad, {}).IstDa(), text);
        };
        const auto [gibtEs, text] = co_await ImHintergrundAsync(lies);
        Ref<EditorDokument> dokument = Finde(pfad);
        // An existing file is opened as usual, so that the rescued text comes on top of it as a
        // change. Without a file an empty document is set up in its place.
        if (!dokument && gibtEs) {
            dokument = co_await OeffneAsync(pfad);
        } else if (!dokument) { // who has it open already stays where he was
            dokument = Richte(pfad, {.Umfeld = text.Umfeld});
            studio_.Zeige(dokument);
        }
        // A document with a copy of its own has newer changes, which the old ones mustn't replace.
        if (!dokument || dokument->NurLesend() || dokument->Kopie)
            continue; // it comes again with the next start
        dokument->StelleWiederHer(text, ablage.Grundlage());
        dokument->Schreibort = text.Ort;
        // Comes last, as moving takes the contents out of ablage, and Grundlage is still needed
        // above. The document now owns the copy, and saving or closing it will discard it.
        dokument->Kopie = std::make_shared<Rettungskopie>(std::move(ablage), dokument->Stand());
    }
}

} // namespace Tervan::Studio::App
