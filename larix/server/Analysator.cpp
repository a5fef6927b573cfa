/*
 * Turns open pages into analyses with diagnostics and finds, and repeats only the steps whose
 * inputs have changed. A request fetches the project, declares the classes of its pages to the
 * compilation, gathers the tables of these pages, chooses the translator's input from them and
 * translates. That order matters, because declaring the classes can replace the compilation that
 * the later steps use. Results are kept with stamps of the state they were made from, and counters
 * tell when these must be looked at again. Requests about a place in a broken text use the finds
 * of a mended copy.
 */
#include "larix/server/Analysator.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Textdatei.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/server/Reparatur.h"
#include "plattform/csharp/Aufwand.h"

#include <chrono>

#include <sys/stat.h>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr int MaxFunde = 200'000;
constexpr int64_t MaxDatei = 8'388'608;
constexpr size_t MaxNachgesehen = 100'000, MaxErsetzte = 8, MaxKurz = 500'000,
                 MaxNachgebessert = 2'000'000; // characters, in all attempts together

const std::shared_ptr<const Fundbuch>& KeineFunde() {
    static const auto leer = std::make_shared<const Fundbuch>(0, 0);
    return leer;
}

std::u16string Ausgelassenes(const std::set<std::u16string>& dateien) {
    constexpr size_t MaxGenannte = 3;
    std::u16string text = u"Das Projekt wird ohne diese Dateien geprüft, denn sie zu lesen kostet zu viel: ";
    size_t genannte = 0;
    // The separator goes before each name but the first, and counting goes on past the third name.
    // With five files genannte ends at 5, so the text lists three and closes with 2 more.
    for (const std::u16string& datei : dateien)
        if (genannte++ < MaxGenannte)
            text += (genannte > 1 ? u", " : u"") + std::u16string(Pfad::Name(datei));
    return genannte > MaxGenannte ? Verbinde(text, u" und ", genannte - MaxGenannte, u" weitere.")
                                  : text + u".";
}

int64_t JetztMs() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(
               std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

} // namespace

Analysator::Analysator(Dokumentablage& dokumente, Arbeitsbereich& bereich)
    : dokumente_(dokumente), bereich_(bereich) {
    dokumente_.Geoeffnet += [this](const std::u16string&) { bereich_.VergissOrdner(); };
    dokumente_.Geaendert += [this](const std::u16string& uri) {
        Faellig.insert(uri);
        generation_++;
        MarkiereAlle(); // its resources may be used in the others
    };
    bereich_.Geaendert += [this](Projektstand&) { MarkiereAlle(); };
    bereich_.ProjektGeaendert += [this] {
        generation_++;
        plattenstand_++;
        MarkiereAlle();
    };
}

void Analysator::MarkiereAlle() {
    for (const auto& dokument : dokumente_.Alle())
        Faellig.insert(dokument->Uri);
}

void Analysator::DateiGeaendert(const std::u16string& pfad) {
    generation_++;
    plattenstand_++;
    // Erased rather than left to the stamps, since a rewritten file can have the same time and
    // length as before.
    gelesene_.erase(pfad);
    tabellen_.erase(pfad);
    MarkiereAlle();
}

void Analysator::SiehNach() {
    generation_++;
    plattenstand_++;
    geprueft_.clear();
    MarkiereAlle();
}

std::vector<std::u16string> Analysator::OffeneDateien() const {
    std::vector<std::u16string> dateien;
    for (const auto& dokument : dokumente_.Alle())
        if (!dokument->Pfad.empty())
            dateien.push_back(dokument->Pfad);
    return dateien;
}

// Files -----------------------------------------------------------------------------------------

std::u16string Analysator::LiesDatei(const std::u16string& pfad) {
    try {
        return TextVon(Tervan::LiesDatei(pfad, MaxDatei));
    } catch (const Ausnahme&) {
        return {};
    }
}

Analysator::Kennung Analysator::Inspiziere(const std::u16string& pfad) {
    struct stat angaben; // projects have thousands of them
    if (stat(Pfad::FuerSystem(pfad).c_str(), &angaben) != 0 || !S_ISREG(angaben.st_mode))
        return {}; // it counts as missing
    return {angaben.st_mtim.tv_sec * 1'000'000'000 + angaben.st_mtim.tv_nsec, angaben.st_size};
}

Analysator::Kennung Analysator::KennungVon(const std::u16string& pfad) {
    if (auto bekannt = platte_.find(pfad);
        bekannt != platte_.end() && bekannt->second.Plattenstand == plattenstand_)
        return bekannt->second.Kennung;
    zaehler_.Nachgesehene++;
    const Kennung kennung = Inspiziere(pfad);
    if (platte_.size() >= MaxNachgesehen)
        platte_.clear();
    Nachgesehen& alte = platte_[pfad];
    // Must come before the assignment below. A path seen for the first time starts as missing, so
    // finding a file there raises dateistand_, while finding none doesn't. The same holds after
    // the map was emptied.
    dateistand_ += alte.Kennung != kennung;
    alte = {kennung, plattenstand_};
    return kennung;
}

Dokument Analysator::Lies(std::u16string pfad, std::u16string text) {
    zaehler_.Gelesene++;
    return LarixLeser::Lies(std::move(pfad), std::move(text));
}

const Dokument& Analysator::LiesOffenes(const OffenesDokument& offen) {
    const std::u16string pfad = GeneratorPfad(offen);
    // The open and the saved state of a page share one entry by path. Their stamps differ, since
    // an open one has the length Offen, so opening or closing a page makes it be read again. The
    // reference that is returned ends when the entry is erased.
    Gelesen& gelesen = gelesene_[pfad];
    if (gelesen.Kennung != KennungVon(offen))
        gelesen = {KennungVon(offen), Lies(pfad, offen.Stand()->Text)};
    return gelesen.Dokument;
}

const Dokument& Analysator::LiesVonPlatte(const std::u16string& pfad) {
    const Kennung kennung = KennungVon(pfad);
    const auto [gelesen, neu] = gelesene_.try_emplace(pfad);
    // A new entry has the stamp of a missing file. Without the check of neu such a file would keep
    // a document that was never read.
    if (neu || gelesen->second.Kennung != kennung)
        gelesen->second = {kennung, Lies(pfad, LiesDatei(pfad))};
    return gelesen->second.Dokument;
}

// The project -----------------------------------------------------------------------------------

/// Few clients tell of files that others have changed, so the disk is looked at now and then.
Arbeitsbereich::Antwort Analysator::Projekt(const std::u16string& pfad, const CancellationToken& abbruch) {
    CSharp::Aufwand::Beginne();
    const Arbeitsbereich::Antwort antwort = bereich_.Fuer(pfad, abbruch);
    constexpr int64_t pause = 1000;
    // This reference is written again at the end, so nothing called in between may clear
    // geprueft_. Documents without a project share one entry.
    int64_t& geprueft = geprueft_[antwort.Stand ? antwort.Stand->Info.ProjektDatei : std::u16string()];
    if (JetztMs() < geprueft + pause)
        return antwort;
    plattenstand_++;
    bereich_.SiehNach();
    if (antwort.Stand) {
        // Comparing the version afterwards raises one event here for all that LiesNach and the
        // watched files have changed, and none if it stayed the same.
        const int32_t version = antwort.Stand->Version;
        Projektbau::LiesNach(*antwort.Stand);
        for (const auto& [datei, art] : wache_.Sieh(std::u16string(antwort.Stand->Info.Ordner())))
            bereich_.DateiGeaendert(datei, art);
        if (antwort.Stand->Version != version)
            bereich_.Geaendert(*antwort.Stand);
    }
    // The pause counts from the end of the look, so a slow one isn't followed by another at once.
    // The project is then asked for again, because the look may have changed the answer.
    geprueft = JetztMs();
    return bereich_.Fuer(pfad, abbruch);
}

const Woerterbuch& Analysator::HoleTabelle(const std::u16string& pfad, const Kennung& kennung,
                                           const Dokument& dokument, const Projektstand& projekt,
                                           const CancellationToken& abbruch) {
    const auto bekannt = tabellen_.find(pfad);
    // A table depends on the page and on the compilation it was read with, so both must match.
    if (bekannt != tabellen_.end() && bekannt->second.Kennung == kennung &&
        bekannt->second.Kompilation == projekt.Kompilation)
        return bekannt->second.Woerterbuch;
    zaehler_.Tabellen++;
    Tabelle neue{kennung, projekt.Kompilation,
                 Uebersetzer::LiesWoerterbuch(dokument, *projekt.Kompilation, abbruch)};
    return (tabellen_[pfad] = std::move(neue)).Woerterbuch;
}

/// The other pages of a project with their states: the open ones first, then those on the disk.
template <typename F>
void Analysator::FuerAndere(const Projektstand& projekt, const std::u16string& pfad,
                            const CancellationToken& abbruch, F&& besuche) {
    // Each page is visited at most once, because erase returns 1 only for a path that is still in
    // the set. With A, B and C in the project, B open and pfad A, the visits are B and then C. An
    // empty pfad, which both callers pass, keeps out open documents without a path. The views need
    // the project's list to stay unchanged during the visits.
    std::unordered_set<std::u16string_view> uebrige(projekt.Info.LarixDateien.begin(),
                                                    projekt.Info.LarixDateien.end());
    const auto istNeu = [&](const std::u16string& datei) { // it isn't saved yet
        return datei.ends_with(u".larix") && Arbeitsbereich::GehoertDazu(projekt.Info.Ordner(), datei) &&
               KennungVon(datei).Laenge == Kennung::Fehlt;
    };
    for (const auto& offen : dokumente_.Alle())
        if (offen->Pfad != pfad && (uebrige.erase(offen->Pfad) || istNeu(offen->Pfad)))
            besuche(offen->Pfad, KennungVon(*offen), LiesOffenes(*offen));
    uebrige.erase(pfad);
    for (const std::u16string& datei : projekt.Info.LarixDateien)
        if (uebrige.erase(datei)) {
            abbruch.Pruefe();
            besuche(datei, KennungVon(datei), LiesVonPlatte(datei));
        }
}

/// Whether no page has become another class since the last time. Somebody types in the open ones alone.
bool Analysator::SindErklaert(const Projektstand& projekt, Seitenwissen& bekannt) {
    // The checks go from cheap to costly. Another project state or disk state calls for a full
    // pass, an unchanged generation_ answers at once, and only after that are the open pages read
    // and compared.
    if (bekannt.Projekt.get() != &projekt || bekannt.Plattenstand != plattenstand_)
        return false;
    if (bekannt.Generation == generation_)
        return true;
    if (bekannt.Offene != OffeneDateien())
        return false;
    // A page without a root is skipped: its class can't be read at the moment, and the one
    // remembered goes on counting.
    for (const auto& offen : dokumente_.Alle())
        if (const auto klasse = seitenklassen_.find(offen->Pfad); klasse != seitenklassen_.end())
            if (const Dokument& dokument = LiesOffenes(*offen);
                dokument.Wurzel && Uebersetzer::LiesKlasse(dokument) != klasse->second)
                return false;
    bekannt.Generation = generation_;
    return true;
}

/// Pages use each other's classes, but only their translations declare them.
void Analysator::ErklaereSeiten(Projektstand& projekt, const CancellationToken& abbruch) {
    Seitenwissen& bekannt = seiten_[projekt.Info.ProjektDatei];
    if (SindErklaert(projekt, bekannt))
        return;
    std::vector<Uebersetzer::Seitenklasse> klassen;
    FuerAndere(projekt, {}, abbruch,
               [&](const std::u16string& pfad, const Kennung&, const Dokument& dokument) {
                   // The entry outlives the pass. While a page is broken, its last readable class
                   // stays declared, so the other pages don't lose it at each unfinished tag. A
                   // page that was never readable is left out.
                   auto& klasse = seitenklassen_[pfad];
                   if (dokument.Wurzel) // else somebody is typing
                       klasse = Uebersetzer::LiesKlasse(dokument);
                   if (klasse)
                       klassen.push_back(*klasse);
               });
    // The visits begin with the open pages, so opening one can change the order. Sorted, the same
    // classes compare equal and no new tree is made.
    std::ranges::sort(klassen, {}, &Uebersetzer::Seitenklasse::Klasse);
    if (bekannt.Projekt.get() != &projekt || bekannt.Klassen != klassen) {
        auto baum = CSharp::SyntaxTree::ParseText(Uebersetzer::Erklaere(klassen, *projekt.Kompilation));
        // The old tree is replaced where there is one, since two of them would declare the same
        // classes twice. The higher version then makes analyses of the old compilation stale.
        projekt.Kompilation = projekt.Seiten ? projekt.Kompilation->ReplaceSyntaxTree(projekt.Seiten, baum)
                                             : projekt.Kompilation->AddSyntaxTrees({baum});
        projekt.Seiten = std::move(baum);
        projekt.Version++;
        MarkiereAlle();
    }
    bekannt.Projekt = Ref(&projekt);
    bekannt.Generation = generation_;
    bekannt.Plattenstand = plattenstand_;
    bekannt.Offene = OffeneDateien();
    bekannt.Klassen = std::move(klassen);
}

/// Of all pages. What somebody types on one of them seldom changes them, and then the same list comes back.
const EquatableArray<Woerterbuch>& Analysator::Tabellen(const Projektstand& projekt,
                                                        const CancellationToken& abbruch) {
    auto& bekannt = seiten_[projekt.Info.ProjektDatei].Tabellen;
    // Documents up to Dokumentstand have been compared already. With 7 there and documents
    // numbered 5, 7 and 9, only the last one's table is fetched and compared. This counts on
    // numbers that rise across all documents together.
    const auto sagtNeues = [&](const auto& offen) {
        if (offen->Aenderungsnummer <= bekannt.Dokumentstand)
            return false;
        const auto alte = std::ranges::find(bekannt.Alle, offen->Pfad, &Woerterbuch::Pfad);
        return alte != bekannt.Alle.end() &&
               *alte != HoleTabelle(offen->Pfad, KennungVon(*offen), LiesOffenes(*offen), projekt, abbruch);
    };
    std::vector<std::u16string> offene = OffeneDateien();
    // The tables are compared last because that may mean building one; the conditions before it
    // are plain comparisons.
    if (bekannt.Kompilation != projekt.Kompilation || bekannt.Plattenstand != plattenstand_ ||
        bekannt.Offene != offene || std::ranges::any_of(dokumente_.Alle(), sagtNeues)) {
        std::vector<Woerterbuch> tabellen;
        FuerAndere(projekt, {}, abbruch,
                   [&](const std::u16string& datei, const Kennung& k, const Dokument& d) {
                       tabellen.push_back(HoleTabelle(datei, k, d, projekt, abbruch));
                   });
        if (EquatableArray neue(std::move(tabellen)); neue != bekannt.Alle)
            bekannt.Alle = std::move(neue);
        bekannt.Kompilation = projekt.Kompilation;
        bekannt.Plattenstand = plattenstand_;
        bekannt.Offene = std::move(offene);
    }
    // Raised even if the list stayed the same, so that an edit without effect on it is compared
    // just once. In the example above it goes from 7 to 9.
    for (const auto& offen : dokumente_.Alle())
        bekannt.Dokumentstand = std::max(bekannt.Dokumentstand, offen->Aenderungsnummer);
    return bekannt.Alle;
}

// With dateistand_ at 4, this page at 7 and two others at 5 and 9, the result is 4, 5, 9, so the
// page's own edits don't change it. dateistand_ is up to date only after an analysis, because that
// is what looks at the disk.
std::vector<int32_t> Analysator::StandDerAnderen(std::u16string_view pfad) const {
    std::vector<int32_t> stand{dateistand_};
    for (const auto& offen : dokumente_.Alle())
        if (offen->Pfad != pfad)
            stand.push_back(offen->Aenderungsnummer);
    return stand;
}

// Documents -------------------------------------------------------------------------------------

void Analysator::Uebersetze(DokumentAnalyse& analyse, const CancellationToken& abbruch) {
    // Without a root Ausgabe stays empty, which makes Diagnosen() return the reader's findings and
    // SichtAuf mend the text.
    if (!analyse.Dokument.Wurzel)
        return;
    zaehler_.Uebersetzungen++;
    const auto buch = std::make_shared<Fundbuch>(MaxFunde, MaxFunde);
    // What takes milliseconds is never given up: whoever interrupts it wants the same.
    const bool kurz = analyse.Stand->Text.size() < MaxKurz;
    analyse.Ausgabe = Uebersetzer::Uebersetze(*analyse.Eingabe, *analyse.Projekt->Kompilation,
                                              kurz ? CancellationToken() : abbruch, buch.get());
    analyse.Funde = buch;
    if (buch->Abgeschnitten() && analyse.Fehler.empty())
        analyse.Fehler = Verbinde(u"Diese Seite ist sehr gross: Was hinter den ersten ", MaxFunde,
                                  u" Namen und Verweisen steht, findet der Editor nicht.");
}

Analysator::Ergebnis Analysator::Merke(DokumentAnalyse neue) {
    neue.Generation = generation_;
    Ergebnis& platz = analysen_[neue.Uri];
    // The replaced analysis is moved aside, so that its destruction doesn't delay this answer and
    // can wait for Raeume(). If eight have gathered, they are freed here after all, which bounds
    // the memory.
    if (ersetzte_.size() >= MaxErsetzte) // there is never time
        ersetzte_.clear();
    ersetzte_.push_back(std::move(platz));
    return platz = std::make_shared<const DokumentAnalyse>(std::move(neue));
}

/// The old analysis of a document that has the same content, as one of its present text.
Analysator::Ergebnis Analysator::Behalte(const Ergebnis& alte, const OffenesDokument& offen,
                                         const Dokument& dokument) {
    // Text, document and Unbrauchbar are taken from the present state. What the translator made of
    // the equal input is kept.
    DokumentAnalyse neue = *alte;
    neue.Stand = offen.Stand();
    neue.Dokument = dokument;
    neue.Unbrauchbar = offen.Unbrauchbar;
    return Merke(std::move(neue));
}

Analysator::Ergebnis Analysator::Analyse(const std::u16string& uri, const CancellationToken& abbruch) {
    const OffenesDokument* offen = dokumente_.Hole(uri);
    if (!offen) {
        analysen_.erase(uri);
        reparaturen_.erase(uri);
        return nullptr;
    }
    // A project that proves too costly goes to LassAus and is fetched again for the next round.
    // The loop ends once Analysiere returns or throws something else. Projekt stands outside the
    // try, so its exceptions reach the caller.
    while (true) {
        Arbeitsbereich::Antwort projekt{{}, u"Das Dokument ist keine Datei; nur die Form wird geprüft."};
        if (!offen->Pfad.empty())
            projekt = Projekt(offen->Pfad, abbruch);
        try {
            return Analysiere(*offen, projekt, abbruch);
        } catch (const CSharp::ZuAufwendig&) {
            bereich_.LassAus(projekt.Stand);
        }
    }
}

Analysator::Ergebnis Analysator::Analysiere(const OffenesDokument& offen,
                                            const Arbeitsbereich::Antwort& projekt,
                                            const CancellationToken& abbruch) {
    // Comes before the version is read, because it may raise it. A number taken earlier would be
    // outdated in the stored analysis, and the next call would take that for one of another state.
    if (projekt.Stand)
        ErklaereSeiten(*projekt.Stand, abbruch);
    const int32_t projektnummer = projekt.Stand ? projekt.Stand->Version : 0;
    const Ergebnis alte = analysen_[offen.Uri];
    const bool imSelbenProjekt =
        alte && alte->Projekt == projekt.Stand && alte->Projektnummer == projektnummer;
    // The quickest way out. An edit on another page raises generation_ too, and then the
    // comparison of inputs below decides.
    if (imSelbenProjekt && alte->Stand == offen.Stand() && alte->Generation == generation_)
        return alte;

    DokumentAnalyse neue{.Uri = offen.Uri,
                         .Stand = offen.Stand(),
                         .GeneratorPfad = GeneratorPfad(offen),
                         .Dokument = LiesOffenes(offen),
                         .Unbrauchbar = offen.Unbrauchbar,
                         .Funde = KeineFunde()};
    if (!projekt.Stand || !neue.Unbrauchbar.empty()) {
        neue.Fehler = projekt.Meldung;
        return Merke(std::move(neue));
    }
    neue.Projekt = projekt.Stand;
    neue.Projektnummer = projektnummer;
    neue.Fehler = projekt.Stand->Info.Hinweis;
    if (const ProjektInfo& info = projekt.Stand->Info;
        std::ranges::find(info.LarixDateien, offen.Pfad) == info.LarixDateien.end() &&
        KennungVon(offen.Pfad).Laenge != Kennung::Fehlt) // a new page isn't saved yet
        neue.Fehler = Verbinde(u"Diese Seite gehört nicht zum Projekt. In ", Pfad::Name(info.ProjektDatei),
                               u" fehlt: <AdditionalFiles Include=\"**/*.larix\" />");
    if (!projekt.Stand->ZuAufwendige.empty())
        neue.Fehler = Ausgelassenes(projekt.Stand->ZuAufwendige);
    neue.Tabellen = Tabellen(*projekt.Stand, abbruch);
    neue.Eingabe = Abhaengigkeiten::Waehle(neue.Dokument, neue.Tabellen);
    // After an edit on another page the input may still be equal, and translating is spared. The
    // project must be the same too, because the result also depends on its compilation.
    if (imSelbenProjekt && alte->Eingabe && *alte->Eingabe == *neue.Eingabe)
        return Behalte(alte, offen, neue.Dokument);
    Uebersetze(neue, abbruch);
    return Merke(std::move(neue));
}

Analysator::Ergebnis Analysator::AnalyseDatei(const std::u16string& pfad, const Ref<Projektstand>& projekt,
                                              const CancellationToken& abbruch) {
    // An open page counts with its unsaved text. Others are read and translated anew at each call,
    // and the result isn't kept in analysen_.
    if (const OffenesDokument* offen = dokumente_.HolePfad(pfad))
        return Analyse(offen->Uri, abbruch);
    const Kennung kennung = KennungVon(pfad);
    if (kennung.Laenge == Kennung::Fehlt)
        return nullptr;
    const std::u16string text = LiesDatei(pfad);
    DokumentAnalyse analyse{.Uri = Dateiuri::Von(pfad),
                            .Stand = std::make_shared<const Schnappschuss>(text, 0, 0),
                            .GeneratorPfad = pfad,
                            .Dokument = Lies(pfad, text),
                            .Projekt = projekt,
                            .Projektnummer = projekt->Version,
                            .Funde = KeineFunde()};
    analyse.Tabellen = Tabellen(*projekt, abbruch);
    analyse.Eingabe = Abhaengigkeiten::Waehle(analyse.Dokument, analyse.Tabellen);
    Uebersetze(analyse, abbruch);
    return std::make_shared<const DokumentAnalyse>(std::move(analyse));
}

std::optional<Eingabe> Analysator::EingabeDatei(const std::u16string& pfad, const Ref<Projektstand>& projekt,
                                                const CancellationToken& abbruch) {
    if (const OffenesDokument* offen = dokumente_.HolePfad(pfad)) {
        const Ergebnis analyse = Analyse(offen->Uri, abbruch);
        return analyse ? analyse->Eingabe : std::nullopt;
    }
    // A page on the disk needs no translation here, only its document and the tables, and both
    // come from the caches while their stamps match.
    return Abhaengigkeiten::Waehle(LiesVonPlatte(pfad), Tabellen(*projekt, abbruch));
}

// Places ----------------------------------------------------------------------------------------

std::optional<Sicht> Analysator::SichtAuf(const std::u16string& uri, Lsp::Position stelle,
                                          const CancellationToken& abbruch) {
    const Ergebnis analyse = Analyse(uri, abbruch);
    if (!analyse)
        return std::nullopt;
    const Schnappschuss& stand = *analyse->Stand;
    Sicht sicht{.Analyse = analyse, .Offset = stand.Offset(stelle), .Funde = analyse->Funde};
    sicht.Kontext = Kontextleser::Lies(stand.Text, stand.Stuecke(), sicht.Offset);
    // A project without an output means that the text has no root. The finds then come from a
    // mended copy that depends on the place asked about.
    if (analyse->Projekt && !analyse->Ausgabe)
        sicht.Funde = FundeNachReparatur(analyse, sicht.Kontext, sicht.Offset, abbruch);

    const Tag* tag = sicht.Kontext.Tag ? &*sicht.Kontext.Tag : nullptr;
    if (!tag || sicht.Kontext.Art == KontextArt::Starttag)
        tag = sicht.Kontext.Eltern();
    if (tag) {
        // The finds know elements by the place of their name. Those of a mended text match only if
        // mending left that place where it was. Element points into the book that sicht.Funde
        // keeps alive.
        const Ort ort = stand.Ort(tag->NameAnfang);
        for (const ElementKontext& element : sicht.Funde->Elemente())
            if (element.Ort == ort)
                sicht.Element = &element; // the last one counts
    }
    return sicht;
}

std::shared_ptr<const Fundbuch> Analysator::FundeIn(const DokumentAnalyse& analyse,
                                                    std::u16string reparierter,
                                                    const CancellationToken& abbruch) {
    // Each round below costs the length of the text plus one, so even an empty text uses the
    // budget up. At about 600'000 characters there are three rounds: 2'000'000 falls to about
    // 1'400'000, 800'000 and 200'000, which is less than the text.
    Dokument dokument = Lies(analyse.GeneratorPfad, reparierter);
    // Each time without what the reader has stumbled over, such as a prefix that isn't declared yet.
    for (size_t frei = MaxNachgebessert; !dokument.Wurzel && frei > reparierter.size();
         frei -= reparierter.size() + 1) {
        // Made anew in each round, because the diagnosis names a place in the text as it is now.
        const Schnappschuss stand(reparierter, 0, 0);
        if (dokument.Diagnosen.empty() ||
            !Reparatur::LoescheAn(reparierter, stand.Offset(dokument.Diagnosen[0].Ort)))
            break;
        dokument = Lies(analyse.GeneratorPfad, reparierter);
    }
    const auto buch = std::make_shared<Fundbuch>(MaxFunde, MaxFunde);
    // The output is dropped; only the finds are wanted. Without a root the book stays empty, which
    // FundeNachReparatur takes as a reason for its second try.
    if (dokument.Wurzel) {
        zaehler_.Reparaturen++;
        Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(dokument, analyse.Tabellen),
                                *analyse.Projekt->Kompilation, abbruch, buch.get());
    }
    return buch;
}

std::shared_ptr<const Fundbuch> Analysator::FundeNachReparatur(const Ergebnis& analyse,
                                                               const Kontext& kontext, size_t offset,
                                                               const CancellationToken& abbruch) {
    const auto repariere = [&](bool mitRest) {
        const Schnappschuss& stand = *analyse->Stand;
        return Reparatur::Repariere(stand.Text, stand.Stuecke(), kontext, offset, mitRest);
    };
    std::u16string text = repariere(true);
    // One entry per document. It holds while neither the analysis nor the mended text changes, so
    // a request at another place that yields the same text costs no translation.
    Repariert& bekannt = reparaturen_[analyse->Uri];
    if (bekannt.Analyse != analyse || bekannt.Text != text) {
        auto funde = FundeIn(*analyse, text, abbruch);
        if (funde->Elemente().empty())
            funde = FundeIn(*analyse, repariere(false), abbruch);
        // The first text stays the key even when the second try gave the finds, so that try isn't
        // repeated either.
        bekannt = {analyse, std::move(text), std::move(funde)};
    }
    return bekannt.Funde;
}

std::shared_ptr<const Fundbuch> Analysator::AlleFunde(const Ergebnis& analyse,
                                                      const CancellationToken& abbruch) {
    // A translated page has its finds already, and without a project there is no compilation to
    // find any with. Otherwise the text is mended without regard to a place, and the result isn't
    // kept.
    if (!analyse->Projekt || analyse->Ausgabe)
        return analyse->Funde;
    return FundeIn(*analyse, Reparatur::OhneHalbes(analyse->Stand->Text, analyse->Stand->Stuecke()), abbruch);
}

} // namespace Tervan::UI::Larix::Sprachserver
