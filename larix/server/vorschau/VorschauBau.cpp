/*
 * Turns an analysed document into the C# trees that a preview host needs, or into a message that
 * says why it cannot. Baue first rules out obstacles, then brings the surroundings in umgebung_ up
 * to date, code before pages, and last translates the page itself. Each stage compares its inputs
 * with those of the last run and keeps the old objects if they match. That identity is what
 * FuerHost relies on to send a host only the difference.
 */
#include "larix/server/vorschau/VorschauBau.h"

#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "larix/server/vorschau/Ablage.h"
#include "larix/uebersetzer/Uebersetzer.h"
#include "larix/vorschau/VorschauEinstieg.h"

namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;
using Designer::Protokoll::Abbild;
using Designer::Protokoll::VorschauEinstieg;

namespace {

// MaxFehler limits both the list that Fehler returns for one call and the message that Baue puts
// together.
constexpr size_t MaxAbhaengigkeiten = 4096, MaxFehler = 3;

/// Why there is nothing to build; empty if there is.
std::u16string Hindernis(const DokumentAnalyse& analyse) {
    if (!analyse.Projekt)
        return analyse.Fehler.empty() ? u"Ohne Projekt gibt es keine Vorschau." : analyse.Fehler;
    if (analyse.Ausgabe && !analyse.Ausgabe->Diagnosen.empty()) {
        // A general error explains the messages better than the first of them does, unless it
        // merely repeats the project's own hint.
        if (!analyse.Fehler.empty() && analyse.Fehler != analyse.Projekt->Info.Hinweis)
            return analyse.Fehler; // which is why
        const auto& meldungen = analyse.Ausgabe->Diagnosen;
        const DiagnoseInfo& erste = meldungen[0];
        return Verbinde(u"Das LARIX hat ", meldungen.size(), u" Meldung(en), etwa ", erste.Id, u" in Zeile ",
                        erste.Ort.Zeile, u": ", erste.Text);
    }
    if (!analyse.Eingabe || !analyse.Ausgabe || analyse.Ausgabe->Quelltext.empty())
        return u"Das Dokument ist gerade nicht wohlgeformt.";
    return {};
}

// Needs analyse.Funde to be set. If several finds name a class the last one counts; without any
// the result is empty.
std::u16string KlasseVon(const DokumentAnalyse& analyse) {
    std::u16string klasse;
    for (const Fund& fund : analyse.Funde->Funde())
        if (fund.Art == FundArt::Klasse)
            klasse = fund.Text;
    return klasse;
}

/// Controls that only C# knows, each with the nearest class of the framework.
std::vector<Abbild::Klasse> Ersatzklassen(const Compilation& kompilation) {
    std::vector<Abbild::Klasse> klassen;
    for (const INamedTypeSymbol& typ : Ablage::Projekttypen(kompilation)) {
        // Climbs past bases from the project itself. If the project has B : A and A :
        // Tervan.UI.Button, both A and B are paired with Tervan.UI.Button. A class whose first
        // foreign base lies outside Tervan.UI is left out.
        INamedTypeSymbol basis = typ.BaseType();
        while (basis && basis.ContainingAssembly() == kompilation.Assembly())
            basis = basis.BaseType();
        if (typ.TypeKind() == TypeKind::Class && basis)
            if (std::u16string name = basis.ToDisplayString(); name.starts_with(u"Tervan.UI."))
                klassen.push_back({typ.ToDisplayString(), std::move(name)});
    }
    return klassen;
}

} // namespace

// Only for a successful result, since Andere, Eigene and NurInCs are dereferenced and a failed one
// carries nothing but Fehler.
Abbild Bauergebnis::FuerHost(const Bauergebnis* bekannt) const {
    const auto hat = [&](const auto& seite) { return Andere->contains(seite.first); };
    // A host forgets nothing, so one that knows too much begins anew.
    if (bekannt && (bekannt->Klasse != Klasse ||
                    (bekannt->Andere != Andere && !std::ranges::all_of(*bekannt->Andere, hat))))
        bekannt = nullptr;
    Abbild abbild{.Ergaenzt = bekannt != nullptr};
    // The same map object means that no page has changed, which saves the comparison page by page.
    if (!bekannt || bekannt->Andere != Andere)
        for (const auto& [klasse, seite] : *Andere)
            if (const auto alte = bekannt ? bekannt->Andere->find(klasse) : Andere->end();
                !bekannt || alte == bekannt->Andere->end() || alte->second != seite)
                abbild.Quellen.push_back({klasse, seite->Text()});
    if (!bekannt || bekannt->Eigene != Eigene)
        abbild.Quellen.push_back({Klasse, Eigene->Text()});
    if (!bekannt || bekannt->NurInCs != NurInCs)
        abbild.Klassen = *NurInCs;
    return abbild;
}

VorschauBau::Ergebnis VorschauBau::Baue(const DokumentAnalyse& analyse, Analysator& analysator,
                                        const CancellationToken& abbruch) {
    // A failure does not touch letztes_. If the page is broken for a moment and then restored,
    // Baue can therefore return the earlier object again.
    const auto scheitere = [](std::u16string fehler) {
        return std::make_shared<const Bauergebnis>(Bauergebnis{.Fehler = std::move(fehler)});
    };
    if (std::u16string hindernis = Hindernis(analyse); !hindernis.empty())
        return scheitere(std::move(hindernis));
    const std::u16string klasse = KlasseVon(analyse);
    const auto einstieg = VorschauEinstieg::Quelle(klasse);
    if (!einstieg)
        return scheitere(u"Die Wurzel braucht x:Class mit einem gültigen Klassennamen.");
    const Ref<Compilation>& kompilation = analyse.Projekt->Kompilation;
    const auto& quellen = kompilation->SyntaxTrees();
    // The added sources are parsed with the options of the project's own code, or with the
    // defaults if it has no trees.
    const ParseOptions optionen = quellen.empty() ? ParseOptions() : quellen[0]->Options();
    // Has to run before FolgeSeiten, which reads the class and the compilation from umgebung_ and
    // depends on being reset when either changes.
    FolgeCode(kompilation, klasse, *einstieg, optionen);
    FolgeSeiten(analyse, analysator, optionen, abbruch);
    if (!umgebung_.Doppelte.empty())
        return scheitere(u"Das Projekt lässt sich nicht übersetzen: " + umgebung_.Doppelte);
    Baum eigene = HoleBaum(analyse.GeneratorPfad, *analyse.Eingabe, kompilation, true, optionen, abbruch);
    // Callers compare results by pointer, so an unchanged build must be handed out as the same
    // object.
    if (letztes_ && letztes_->Eigene == eigene && letztes_->Andere == umgebung_.Seiten &&
        letztes_->NurInCs == umgebung_.NurInCs)
        return letztes_;

    // Nobody here makes machine code of C#. What can be told to be wrong stops the build as a compiler would.
    std::u16string fehler;
    size_t anzahl = 0;
    // Errors of the code come first, then those of the other pages, then those of this page. With
    // two in the code and two in the pages, the message shows both of the code and one of the
    // pages.
    for (const auto& meldungen :
         {umgebung_.Codefehler, umgebung_.Seitenfehler, Fehler(eigene->GetDiagnostics())})
        for (const std::u16string& meldung : meldungen)
            if (anzahl++ < MaxFehler)
                fehler.append(fehler.empty() ? u"" : u" · ").append(meldung);
    if (anzahl > 0)
        return scheitere(u"Das Projekt lässt sich nicht übersetzen: " + fehler);
    letztes_ = std::make_shared<const Bauergebnis>(
        Bauergebnis{.Eigene = std::move(eigene),
                    .Andere = umgebung_.Seiten,
                    .NurInCs = umgebung_.NurInCs,
                    .Klasse = klasse,
                    .Abhaengigkeiten = Abhaengigkeiten(analyse.Projekt->Info),
                    .Hinweis = analyse.Fehler});
    return letztes_;
}

void VorschauBau::FolgeCode(const Ref<Compilation>& kompilation, const std::u16string& klasse,
                            const std::u16string& einstieg, const ParseOptions& optionen) {
    // Checking the whole compilation is the costly part; it is repeated only for a new compilation
    // or another class.
    if (umgebung_.Kompilation == kompilation && umgebung_.Klasse == klasse)
        return;
    // The two extra trees serve this check alone; umgebung_ keeps the compilation without them.
    const auto alles = kompilation->AddSyntaxTrees(
        {SyntaxTree::ParseText(VorschauEinstieg::Herkunft(), optionen, VorschauEinstieg::Herkunftsname),
         SyntaxTree::ParseText(einstieg, optionen, VorschauEinstieg::Hinweisname)});
    // The assignment also empties Seiten, Tabellen and Stand, which makes the next FolgeSeiten go
    // through the pages again.
    umgebung_ = {.Kompilation = kompilation,
                 .Klasse = klasse,
                 .Codefehler = Fehler(alles->GetDiagnostics()),
                 .NurInCs = std::make_shared<const Bauergebnis::Klassen>(Ersatzklassen(*kompilation))};
}

/// Two pages may be one class, as after copying one to begin the next.
void VorschauBau::FolgeSeiten(const DokumentAnalyse& analyse, Analysator& analysator,
                              const ParseOptions& optionen, const CancellationToken& abbruch) {
    std::vector<int32_t> stand = analysator.StandDerAnderen(analyse.GeneratorPfad);
    if (umgebung_.Seiten && umgebung_.Tabellen == analyse.Tabellen && umgebung_.Stand == stand)
        return;
    // Starts with the shown page, so that another page with its class is noticed too.
    std::map<std::u16string, std::u16string> pfade{{umgebung_.Klasse, analyse.GeneratorPfad}}; // by class
    Bauergebnis::Seiten seiten;
    umgebung_.Doppelte.clear();
    umgebung_.Seitenfehler.clear();
    const auto& dateien = analyse.Projekt->Info.LarixDateien;
    // The set drops paths listed twice, which would otherwise look like two pages of one class,
    // and gives a fixed order.
    for (const std::u16string& pfad : std::set(dateien.begin(), dateien.end())) {
        abbruch.Pruefe();
        if (pfad == analyse.GeneratorPfad)
            continue;
        const auto eingabe = analysator.EingabeDatei(pfad, analyse.Projekt, abbruch);
        const auto klasse = eingabe ? Uebersetzer::LiesKlasse(eingabe->Dokument) : std::nullopt;
        if (!klasse)
            continue; // nobody can use it
        // Only the last clash found is kept. Baue stops at any, so it does not matter here that
        // emplace below keeps the first tree.
        if (const auto [andere, neu] = pfade.try_emplace(klasse->Klasse, pfad); !neu)
            umgebung_.Doppelte = Verbinde(Pfad::Name(andere->second), u" und ", Pfad::Name(pfad),
                                          u" haben dieselbe x:Class „", klasse->Klasse, u"“.");
        Baum baum = HoleBaum(pfad, *eingabe, umgebung_.Kompilation, false, optionen, abbruch);
        if (!baum)
            continue;
        std::ranges::move(Fehler(baum->GetDiagnostics()), std::back_inserter(umgebung_.Seitenfehler));
        seiten.emplace(klasse->Klasse, std::move(baum));
    }
    // Recorded after the loop, so that a pass broken off by abbruch is not taken for a finished
    // one when the same inputs come again.
    umgebung_.Tabellen = analyse.Tabellen;
    umgebung_.Stand = std::move(stand);
    // Compares the contents and keeps the old map if they are equal; Baue and FuerHost look only
    // at the pointer.
    if (!umgebung_.Seiten || *umgebung_.Seiten != seiten)
        umgebung_.Seiten = std::make_shared<const Bauergebnis::Seiten>(std::move(seiten));
}

VorschauBau::Baum VorschauBau::HoleBaum(const std::u16string& pfad, const Larix::Eingabe& eingabe,
                                        const Ref<Compilation>& kompilation, bool gezeigt,
                                        const ParseOptions& optionen, const CancellationToken& abbruch) {
    const auto bekannt = uebersetzte_.find(pfad);
    // There is one entry for each path, valid only for the same input, compilation and kind of
    // output.
    if (bekannt != uebersetzte_.end() && bekannt->second.Kompilation == kompilation &&
        bekannt->second.Gezeigt == gezeigt && bekannt->second.Eingabe == eingabe)
        return bekannt->second.Quelle;
    Larix::Ausgabe ausgabe = Uebersetzer::Uebersetze(eingabe, *kompilation, abbruch, nullptr, gezeigt);
    Baum baum;
    if (!ausgabe.Quelltext.empty())
        baum = SyntaxTree::ParseText(std::move(ausgabe.Quelltext), optionen, std::move(ausgabe.Hinweisname));
    // A null tree is stored as well, so that a page without C# text is not translated again for
    // the same input.
    uebersetzte_.insert_or_assign(pfad, Uebersetzt{eingabe, kompilation, gezeigt, baum});
    return baum;
}

std::vector<std::u16string> VorschauBau::Abhaengigkeiten(const ProjektInfo& info) {
    std::vector<std::u16string> pfade = info.Laufzeit;
    // A reference is replaced by its implementation where one is named.
    for (const Referenz& referenz : info.Referenzen)
        pfade.push_back(referenz.Implementierung.empty() ? referenz.Pfad : referenz.Implementierung);
    // The runtime's files stand in front, so the limit cuts references first. The minimum keeps
    // resize from adding empty paths.
    pfade.resize(std::min(pfade.size(), MaxAbhaengigkeiten));
    return pfade;
}

/// What has no file only declares pages; these have their own errors.
std::vector<std::u16string> VorschauBau::Fehler(const std::vector<Diagnostic>& meldungen) {
    std::vector<std::u16string> fehler;
    for (const Diagnostic& meldung : meldungen)
        if (meldung.Severity == DiagnosticSeverity::Error && !meldung.Place.Path.empty() &&
            fehler.size() < MaxFehler)
            fehler.push_back(Beschreibe(meldung));
    return fehler;
}

std::u16string VorschauBau::Beschreibe(const Diagnostic& meldung) {
    const FileLinePositionSpan& ort = meldung.Place;
    return Verbinde(ort.Path.empty() ? u"?" : Pfad::Name(ort.Path), u"(", ort.Span.StartLine + 1, u",",
                    ort.Span.StartColumn + 1, u"): ", meldung.Id, u" ", meldung.Message);
}

} // namespace Tervan::UI::Larix::Sprachserver
