/*
 * Runs MSBuild as a child process on a background thread and hands its evaluated answer to whoever
 * asks for the project. Lade starts a Lauf or joins the one already in `laeufe_`; its thread goes
 * through WerteAus, which asks once and, if that fails, again for the first target framework.
 * Starte does a single run with limits on time and output. Cancelling Lade ends only the waiting,
 * whereas Verwirf cancels the runs themselves. `laeufe_` and `erlaubte_` have no lock; the threads
 * touch only their own Lauf.
 */
#include "larix/projekt/MsBuildProjektQuelle.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/dateien/Datei.h"
#include "basis/prozesse/Prozess.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "larix/projekt/MsBuildAuswertung.h"

#include <filesystem>

namespace Tervan::UI::Larix {

namespace {

// In milliseconds: three minutes for the run, then ten seconds for what is left in its outputs.
constexpr int64_t Laufzeitgrenze = 180'000, Lesegrenze = 10'000;
constexpr size_t MaxAusgabe = 67'108'864, MaxMeldung = 500;

/// One run of MSBuild.
struct Ergebnis {
    std::u16string StartFehler;
    bool Fertig = false;      // it ended in time
    bool AusgabeEnde = false; // both of its outputs could be read to their end
    // Stays -1 when the program didn't start or didn't end in time, so a test for 0 also rules out
    // those runs.
    int32_t ExitCode = -1;
    std::string Ausgabe, Meldung;
};

/// Reads an output in the background.
class Mitleser {
public:
    // Each output needs a thread of its own: a child that fills one pipe while only the other is
    // read would stand still. The thread holds the stream and the state but not the Mitleser, so
    // it can outlast it when a grandchild keeps the pipe open.
    explicit Mitleser(Strom& strom) {
        StarteFaden("MSBuild-Ausgabe", [strom = Ref<Strom>(&strom), stand = stand_] {
            std::vector<uint8_t> block(8192);
            // Beyond MaxAusgabe the text no longer grows, as the minimum becomes 0, but reading
            // goes on so that the child isn't blocked by a full pipe.
            while (size_t n = strom->Lies(block))
                stand->Text.append(block.begin(),
                                   block.begin() + std::min(n, MaxAusgabe - stand->Text.size()));
            // Set after the last append; whoever has seen it may take the text.
            stand->Ende.Setze();
        });
    }
    bool Warte(int64_t hoechstens) const { return stand_->Ende.Warte(hoechstens); }
    /// Only at the end.
    std::string Nimm() const { return std::move(stand_->Text); }

private:
    struct Stand {
        std::string Text;
        Warteereignis Ende{Warteereignis::Bleibend};
    };
    const std::shared_ptr<Stand> stand_ = std::make_shared<Stand>();
};

Ergebnis Starte(const std::u16string& dotnet, const std::u16string& projekt,
                std::vector<std::u16string> fragen, const CancellationToken& ct) {
    Ergebnis e;
    // The fixed arguments go in front of the questions: dotnet msbuild a.csproj -nologo -v:q and
    // then the rest.
    fragen.insert(fragen.begin(), {u"msbuild", projekt, u"-nologo", u"-v:q"});
    Ref<Prozess> prozess;
    try {
        // The launcher looks for a global.json from its working folder upwards, so it runs in the
        // project's. Without node reuse, MSBuild's worker processes end with it instead of staying
        // on, possibly with the outputs open.
        prozess = Neu<Prozess>(Prozessstart{.Programm = dotnet,
                                            .Argumente = std::move(fragen),
                                            .Ordner = std::u16string(Pfad::Ordner(projekt)),
                                            .Umgebung = {{u"MSBUILDDISABLENODEREUSE", u"1"},
                                                         {u"DOTNET_CLI_TELEMETRY_OPTOUT", u"1"},
                                                         {u"DOTNET_NOLOGO", u"1"}},
                                            .NurVolleSuchpfade = true});
    } catch (...) {
        e.StartFehler = u"„" + dotnet + u"“ liess sich nicht starten (" +
                        Beschreibe(std::current_exception()).Typname +
                        u"); der Sprachserver braucht das .NET SDK im Pfad.";
        return e;
    }
    // A child that reads its input gets the end at once instead of waiting for somebody to type.
    prozess->Eingabe().Schliesse();
    const Mitleser ausgabe(prozess->Ausgabe()), meldung(prozess->Fehlerausgabe());
    {
        // The registration lives only for this wait. Killing the process ends it, so a cancelled
        // run can come out as finished; the callers therefore ask the token before they look at
        // the result.
        const auto abbruch = ct.BeiAbbruch([prozess] { prozess->Toete(); });
        e.Fertig = prozess->Ende().Warte(Laufzeitgrenze);
    }
    if (e.Fertig) {
        e.ExitCode = prozess->Ende().Ergebnis();
        // Both outputs share one limit: if the first takes 7 of the 10 seconds, the second gets 3.
        // The maximum keeps the rest from going below zero.
        const int64_t bis = JetztMs() + Lesegrenze;
        e.AusgabeEnde = ausgabe.Warte(Lesegrenze) && meldung.Warte(std::max<int64_t>(0, bis - JetztMs()));
    }
    prozess->Toete(); // with what it may have left behind
    // As long as a reader may still append, its text must not be taken; without both ends the
    // texts stay empty.
    if (e.AusgabeEnde) {
        e.Ausgabe = ausgabe.Nimm();
        e.Meldung = meldung.Nimm();
    }
    return e;
}

Projektantwort Werte(const std::u16string& dotnet, const std::u16string& projekt,
                     const std::u16string& rahmen, const CancellationToken& ct) {
    // The targets run before the items are read: they resolve the references and add the generated
    // global usings to Compile. Referenced projects are not built along the way.
    std::vector<std::u16string> fragen{
        u"-t:ResolveAssemblyReferences;FindReferenceAssembliesForReferences;GenerateGlobalUsings",
        u"-p:BuildProjectReferences=false"};
    // A property from the command line outranks what the project sets itself.
    if (!rahmen.empty())
        fragen.push_back(u"-p:TargetFramework=" + rahmen);
    for (const char16_t* posten : {u"ReferencePathWithRefAssemblies", u"Compile", u"AdditionalFiles",
                                   u"ReferenceCopyLocalPaths", u"Ungelesen"})
        fragen.push_back(std::u16string(u"-getItem:") + posten);
    for (const char16_t* wert : {u"AssemblyName", u"DefineConstants", u"LangVersion", u"Nullable",
                                 u"AllowUnsafeBlocks", u"TargetFramework", u"TargetFrameworks"})
        fragen.push_back(std::u16string(u"-getProperty:") + wert);

    const Ergebnis e = Starte(dotnet, projekt, std::move(fragen), ct);
    // Has to come before the checks below, or a run killed by cancelling would be reported as a
    // failure of MSBuild.
    ct.Pruefe();
    if (!e.StartFehler.empty())
        return {{}, e.StartFehler};
    if (!e.Fertig)
        return {{}, u"MSBuild hat zu lange gebraucht und wurde beendet."};
    if (!e.AusgabeEnde)
        return {{}, u"MSBuild hat seine Ausgabe nicht beendet (ein Kindprozess hält sie offen)."};
    if (e.ExitCode != 0) {
        // MSBuild writes its errors to the standard output; the error output counts only when that
        // is empty. `ganz` must outlive the trimmed view of it.
        const std::u16string ganz = VonUtf8(e.Ausgabe.empty() ? e.Meldung : e.Ausgabe);
        const std::u16string_view text = Trimme(ganz);
        return {{},
                u"MSBuild konnte das Projekt nicht auswerten: " + std::u16string(Kuerze(text, MaxMeldung)) +
                    (text.size() > MaxMeldung ? u" …" : u"")};
    }
    return MsBuildAuswertung::Lies(projekt, e.Ausgabe);
}

// The text becomes part of a -p: argument, where a semicolon would begin another property.
// net8.0-windows passes, "net 9" does not.
bool IstRahmen(std::u16string_view text) {
    return !text.empty() && text.size() <= 64 && std::all_of(text.begin(), text.end(), [](char16_t c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
               c == '.';
    });
}

// Up to three runs: the full questions, the two framework properties, and the full questions again
// for the first framework. Asked for two properties, MSBuild answers in JSON; for a single one it
// prints the bare value.
Projektantwort WerteAus(const std::u16string& dotnet, const std::u16string& projekt,
                        const CancellationToken& ct) {
    Projektantwort antwort = Werte(dotnet, projekt, {}, ct);
    if (antwort.Info)
        return antwort;
    // Whoever builds for several frameworks has no references of its own, only those of each framework.
    const Ergebnis e =
        Starte(dotnet, projekt, {u"-getProperty:TargetFramework", u"-getProperty:TargetFrameworks"}, ct);
    ct.Pruefe();
    const std::u16string rahmen =
        e.ExitCode == 0 ? MsBuildAuswertung::ErsterZielrahmen(e.Ausgabe) : std::u16string();
    // With no framework to choose, the message of the first run is the one that explains the
    // failure.
    if (rahmen.empty())
        return antwort;
    if (!IstRahmen(rahmen))
        return {
            {},
            u"Der erste Zielrahmen des Projekts hat eine ungewöhnliche Schreibweise und wird nicht benutzt."};
    return Werte(dotnet, projekt, rahmen, ct);
}

/// Whoever only runs programs has the launcher without an SDK beside it.
bool IstOhneSdk(const std::u16string& dotnet) {
    std::error_code egal;
    // The launcher in the search path is often a symbolic link, and the folders lie beside its
    // target. Only `shared` without `sdk` counts as lacking the SDK; a launcher with neither
    // beside it is accepted.
    const auto ordner = std::filesystem::canonical(dotnet, egal).parent_path();
    return std::filesystem::is_directory(ordner / "shared", egal) &&
           !std::filesystem::is_directory(ordner / "sdk", egal);
}

/// Without relative folders of the search path: in the project's folder they would lead to its own files.
std::u16string ImSuchpfad() {
    const std::u16string suchpfad = Umgebungsvariable(u"PATH").value_or(u"");
    // The first match wins, as in a shell. An empty entry means the current folder and is left out
    // with the relative ones.
    for (std::u16string_view ordner : Teile(suchpfad, u':'))
        if (std::u16string pfad = Pfad::Verbinde(ordner, u"dotnet");
            Pfad::IstVoll(ordner) && ArtVon(pfad) == Dateiart::Datei && !IstOhneSdk(pfad))
            return pfad;
    return {};
}

} // namespace

// The map and the thread both hold it, so it outlives whichever lets go first. The thread writes
// Antwort before it sets Ende, and Lade reads it only after that.
struct MsBuildProjektQuelle::Lauf {
    CancellationTokenSource Abbruch;
    Warteereignis Ende{Warteereignis::Bleibend};
    Projektantwort Antwort; // at the end
};

std::u16string MsBuildProjektQuelle::DotnetHost() {
    // Taken as it stands, ahead of the search path and without the check for an SDK.
    if (auto pfad = Umgebungsvariable(u"DOTNET_HOST_PATH"); pfad && !pfad->empty())
        return *pfad;
    std::u16string pfad = ImSuchpfad();
    return pfad.empty() ? EigenerHost() : pfad;
}

std::u16string MsBuildProjektQuelle::EigenerHost() {
    return Pfad::Voll(Pfad::Verbinde(Programmordner(), u"../../plattform/dotnet/dotnet"));
}

// Tells whether the next answer could differ: the permission must have changed, and there must be
// two launchers to choose between. A run already under way keeps the launcher it began with.
bool MsBuildProjektQuelle::Erlaube(const std::u16string& projektDatei, bool erlaubt) {
    const bool geaendert =
        erlaubt ? erlaubte_.insert(projektDatei).second : erlaubte_.erase(projektDatei) > 0;
    return geaendert && dotnet_ != harmlos_;
}

Projektantwort MsBuildProjektQuelle::Lade(const std::u16string& projektDatei, const CancellationToken& ct) {
    ct.Pruefe();
    if (!laeufe_.contains(projektDatei)) {
        const auto neuer = std::make_shared<Lauf>();
        // The launcher is chosen here, by the permission at this moment, and copied along with the
        // path, so the thread needs nothing of this object.
        StarteFaden("MSBuild", [lauf = neuer, dotnet = erlaubte_.contains(projektDatei) ? dotnet_ : harmlos_,
                                projektDatei] {
            try {
                lauf->Antwort = WerteAus(dotnet, projektDatei, lauf->Abbruch.Token());
            } catch (const OperationCanceledException&) {
                // Nobody asks any more.
            } catch (...) { // such as too many open files
                lauf->Antwort.Fehler = u"Das Projekt liess sich nicht auswerten: " +
                                       Beschreibe(std::current_exception()).Nachricht;
            }
            // Every way through the thread must come here, because Lade waits without a time
            // limit. That is why no exception gets past the handlers above.
            lauf->Ende.Setze();
        });
        // Entered only once the thread has started; if starting throws, no entry is left that
        // would never end.
        laeufe_.emplace(projektDatei, neuer);
    }
    const std::shared_ptr<Lauf> lauf = laeufe_.at(projektDatei);
    // Shared with the callback, which can then still set it when this call is already over.
    const auto abbruch = std::make_shared<Warteereignis>(Warteereignis::Bleibend);
    const auto anmeldung = ct.BeiAbbruch([abbruch] { abbruch->Setze(); });
    const int warten[] = {lauf->Ende.Deskriptor(), abbruch->Deskriptor()};
    WarteAufEinen(warten);
    // An answer that is ready wins over a cancellation that comes at the same time. Otherwise this
    // throws and leaves the entry in the map, where the next call finds it.
    if (!lauf->Ende.Warte(0))
        ct.Pruefe();
    // An answer is handed out once; the next call for this project evaluates it afresh.
    laeufe_.erase(projektDatei);
    return std::move(lauf->Antwort);
}

// Cancelling makes Starte kill its child. Nobody waits for the threads: they keep their Lauf until
// they are done, and a new Lade no longer finds them.
void MsBuildProjektQuelle::Verwirf() {
    for (const auto& [projekt, lauf] : laeufe_)
        lauf->Abbruch.BrichAb();
    laeufe_.clear();
}

} // namespace Tervan::UI::Larix
