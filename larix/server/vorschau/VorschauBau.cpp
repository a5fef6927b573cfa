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

constexpr size_t MaxAbhaengigkeiten = 4096, MaxFehler = 3;

/// Why there is nothing to build; empty if there is.
std::u16string Hindernis(const DokumentAnalyse& analyse) {
    if (!analyse.Projekt)
        return analyse.Fehler.empty() ? u"Ohne Projekt gibt es keine Vorschau." : analyse.Fehler;
    if (analyse.Ausgabe && !analyse.Ausgabe->Diagnosen.empty()) {
        if (!analyse.Fehler.empty())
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

VorschauBau::Ergebnis VorschauBau::Baue(const DokumentAnalyse& analyse, Analysator& analysator,
                                        const CancellationToken& abbruch) {
    Bauergebnis ergebnis{.Fehler = Hindernis(analyse)};
    if (!ergebnis.Fehler.empty())
        return std::make_shared<const Bauergebnis>(std::move(ergebnis));
    ergebnis.Klasse = KlasseVon(analyse);
    const auto einstieg = VorschauEinstieg::Quelle(ergebnis.Klasse);
    if (!einstieg) {
        ergebnis = {.Fehler = u"Die Wurzel braucht x:Class mit einem gültigen Klassennamen."};
        return std::make_shared<const Bauergebnis>(std::move(ergebnis));
    }
    const Ref<Compilation>& kompilation = analyse.Projekt->Kompilation;
    const auto& quellen = kompilation->SyntaxTrees();
    const ParseOptions optionen = quellen.empty() ? ParseOptions() : quellen[0]->Options();
    std::u16string doppelte;
    std::vector<Baum> baeume = HoleBaeume(analyse, analysator, optionen, doppelte, abbruch);
    if (!doppelte.empty()) {
        ergebnis.Fehler = u"Das Projekt lässt sich nicht übersetzen: " + doppelte;
        return std::make_shared<const Bauergebnis>(std::move(ergebnis));
    }
    if (letztes_.Bau && letztes_.Kompilation == kompilation && letztes_.Klasse == ergebnis.Klasse &&
        letztes_.Baeume == baeume)
        return letztes_.Bau;

    ergebnis.Hinweis = analyse.Fehler;
    ergebnis.Abhaengigkeiten = Abhaengigkeiten(analyse.Projekt->Info);
    std::vector<Baum> alle = baeume;
    alle.push_back(
        SyntaxTree::ParseText(VorschauEinstieg::Herkunft(), optionen, VorschauEinstieg::Herkunftsname));
    alle.push_back(SyntaxTree::ParseText(*einstieg, optionen, VorschauEinstieg::Hinweisname));
    if (klassenVon_ != kompilation) {
        klassen_ = Ersatzklassen(*kompilation);
        klassenVon_ = kompilation;
    }
    Uebersetze(baeume, *kompilation->RemoveSyntaxTree(analyse.Projekt->Seiten)->AddSyntaxTrees(alle),
               ergebnis);
    letztes_ = {std::move(baeume), kompilation, ergebnis.Klasse,
                std::make_shared<const Bauergebnis>(std::move(ergebnis))};
    return letztes_.Bau;
}

/// `doppelte` tells of two pages that are one class, as after copying one to begin the next.
std::vector<VorschauBau::Baum> VorschauBau::HoleBaeume(const DokumentAnalyse& analyse, Analysator& analysator,
                                                       const ParseOptions& optionen, std::u16string& doppelte,
                                                       const CancellationToken& abbruch) {
    const Ref<Compilation>& kompilation = analyse.Projekt->Kompilation;
    std::vector<Baum> baeume;
    std::unordered_map<std::u16string, std::u16string> seiten; // by class
    const auto nimm = [&](const std::u16string& pfad, const Larix::Eingabe& eingabe, bool gezeigt) {
        if (const auto klasse = Uebersetzer::LiesKlasse(eingabe.Dokument))
            if (const auto [andere, neu] = seiten.try_emplace(klasse->Klasse, pfad); !neu)
                doppelte = Verbinde(Pfad::Name(andere->second), u" und ", Pfad::Name(pfad),
                                    u" haben dieselbe x:Class „", klasse->Klasse, u"“.");
        if (Baum baum = HoleBaum(pfad, eingabe, kompilation, gezeigt, optionen, abbruch))
            baeume.push_back(std::move(baum));
    };
    bool dabei = false;
    for (const std::u16string& pfad : analyse.Projekt->Info.LarixDateien) {
        abbruch.Pruefe();
        const bool gezeigt = Gleich(pfad, analyse.GeneratorPfad, GrossKlein::Egal);
        dabei |= gezeigt;
        if (const auto eingabe =
                gezeigt ? analyse.Eingabe : analysator.EingabeDatei(pfad, analyse.Projekt, abbruch))
            nimm(pfad, *eingabe, gezeigt);
    }
    if (!dabei)
        nimm(analyse.GeneratorPfad, *analyse.Eingabe, true);
    return baeume;
}

VorschauBau::Baum VorschauBau::HoleBaum(const std::u16string& pfad, const Larix::Eingabe& eingabe,
                                        const Ref<Compilation>& kompilation, bool gezeigt,
                                        const ParseOptions& optionen, const CancellationToken& abbruch) {
    const auto bekannt = uebersetzte_.find(pfad);
    if (bekannt != uebersetzte_.end() && bekannt->second.Kompilation == kompilation &&
        bekannt->second.Gezeigt == gezeigt && bekannt->second.Eingabe == eingabe)
        return bekannt->second.Quelle;
    Larix::Ausgabe ausgabe = Uebersetzer::Uebersetze(eingabe, *kompilation, abbruch, nullptr, gezeigt);
    Baum baum;
    if (!ausgabe.Quelltext.empty())
        baum = SyntaxTree::ParseText(std::move(ausgabe.Quelltext), optionen, std::move(ausgabe.Hinweisname));
    uebersetzte_.insert_or_assign(pfad, Uebersetzt{eingabe, kompilation, gezeigt, baum});
    return baum;
}

/// Nobody here makes machine code of C#. What can be told to be wrong stops the build as a compiler would.
void VorschauBau::Uebersetze(const std::vector<Baum>& seiten, const Compilation& kompilation,
                             Bauergebnis& ergebnis) const {
    std::u16string fehler;
    size_t anzahl = 0;
    for (const Diagnostic& meldung : kompilation.GetDiagnostics())
        if (meldung.Severity == DiagnosticSeverity::Error && anzahl++ < MaxFehler)
            fehler.append(fehler.empty() ? u"" : u" · ").append(Beschreibe(meldung));
    if (anzahl > 0) {
        ergebnis.Fehler = u"Das Projekt lässt sich nicht übersetzen: " + fehler;
        return;
    }
    Abbild abbild{.Klassen = klassen_};
    for (const Baum& baum : seiten)
        abbild.Quellen.push_back({baum->FilePath(), baum->Text()});
    ergebnis.Assembly = abbild.Schreibe();
}

std::vector<std::u16string> VorschauBau::Abhaengigkeiten(const ProjektInfo& info) {
    std::vector<std::u16string> pfade = info.Laufzeit;
    for (const Referenz& referenz : info.Referenzen)
        pfade.push_back(referenz.Implementierung.empty() ? referenz.Pfad : referenz.Implementierung);
    pfade.resize(std::min(pfade.size(), MaxAbhaengigkeiten));
    return pfade;
}

std::u16string VorschauBau::Beschreibe(const Diagnostic& meldung) {
    const FileLinePositionSpan& ort = meldung.Place;
    return Verbinde(ort.Path.empty() ? u"?" : Pfad::Name(ort.Path), u"(", ort.Span.StartLine + 1, u",",
                    ort.Span.StartColumn + 1, u"): ", meldung.Id, u" ", meldung.Message);
}

} // namespace Tervan::UI::Larix::Sprachserver
