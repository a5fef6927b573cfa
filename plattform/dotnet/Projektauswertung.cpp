#include "plattform/dotnet/Projektauswertung.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/dotnet/Dateimuster.h"

#include <set>

namespace Tervan::Dotnet {

namespace {

constexpr int MaxTiefe = 32;
constexpr size_t MaxDateien = 1000, MaxEintraege = 100'000;

bool Heisst(std::u16string_view name, std::u16string_view gesucht) {
    return Gleich(name, gesucht, GrossKlein::EgalAscii);
}
bool IstWahr(std::u16string_view wert) {
    return Heisst(wert, u"true") || Heisst(wert, u"enable") || Heisst(wert, u"enabled");
}

/// Whether a target runs for our questions, and changes their answers.
bool AendertAntwort(const XmlElement& ziel) {
    bool laeuft = false;
    for (const char16_t* wann : {u"BeforeTargets", u"AfterTargets"})
        for (const char16_t* unseres :
             {u"ResolveAssemblyReferences", u"FindReferenceAssembliesForReferences", u"GenerateGlobalUsings",
              u"PrepareForBuild", u"ResolvePackageAssets", u"ResolveTargetingPackAssets"})
            laeuft |= ziel.Merkmal(wann).find(unseres) != std::u16string_view::npos;
    for (const XmlElement& gruppe : ziel.Kinder)
        for (const XmlElement& posten : gruppe.Kinder)
            if (laeuft && (Heisst(posten.Name, u"Compile") || Heisst(posten.Name, u"AdditionalFiles") ||
                           Heisst(posten.Name, u"Reference") || Heisst(posten.Name, u"Using")))
                return true;
    return false;
}

/// Whoever doesn't ask for what is missing does without it.
constexpr auto Egal = [](const auto&...) {};

/// The base library is there anyway.
bool GehoertZumSdk(std::u16string_view name) { return name == u"System" || name.starts_with(u"System."); }

Json AlsPosten(const std::u16string& pfad) { return Json::Objekt{{u"Identity", pfad}, {u"FullPath", pfad}}; }

} // namespace

Projektauswertung::Projektauswertung(std::u16string projekt, std::u16string bibliotheken,
                                     const std::vector<std::pair<std::u16string, std::u16string>>& feste,
                                     std::shared_ptr<Aufwand> aufwand)
    : projekt_(Pfad::Voll(projekt)), ordner_(Pfad::Ordner(projekt_)), bibliotheken_(std::move(bibliotheken)),
      aufwand_(std::move(aufwand)) {
    for (const auto& [name, wert] : feste)
        werte_.SetzeFest(name, wert);
    SetzeVorgaben();
    LiesVonOben(u"Directory.Build.props");
    const size_t ort = dateien_.size();
    LiesDatei(projekt_);
    if (ort == dateien_.size())
        throw Unmoeglich(u"Die Projektdateien binden sich im Kreis ein.");
    LiesVonOben(u"Directory.Build.targets");
    SetzeSymbole();
}

// Properties ----------------------------------------------------------------------------------

void Projektauswertung::SetzeVorgaben() {
    const std::u16string_view name = Pfad::Name(projekt_), endung = Pfad::Endung(name);
    const std::u16string_view kurz = name.substr(0, name.size() - endung.size());
    const std::pair<std::u16string_view, std::u16string_view> vorgaben[] = {
        {u"MSBuildProjectFullPath", projekt_},
        {u"MSBuildProjectDirectory", ordner_},
        {u"MSBuildProjectFile", name},
        {u"MSBuildProjectExtension", endung},
        {u"MSBuildProjectName", kurz},
        {u"MSBuildRuntimeType", u"Core"},
        {u"OS", u"Unix"},
        {u"Configuration", u"Debug"},
        {u"Platform", u"AnyCPU"},
        {u"EnableDefaultItems", u"true"},
        {u"EnableDefaultCompileItems", u"true"},
        {u"BaseIntermediateOutputPath", u"obj/"},
        {u"BaseOutputPath", u"bin/"},
        {u"AssemblyName", kurz},
        {u"RootNamespace", kurz},
        {u"DefineConstants", u"TRACE;DEBUG"},
    };
    for (const auto& [eigenschaft, wert] : vorgaben)
        werte_.Setze(eigenschaft, std::u16string(wert));
}

/// The symbols that tell sources for which framework they are compiled.
void Projektauswertung::SetzeSymbole() {
    const std::u16string rahmen = werte_.Hole(u"TargetFramework");
    if (rahmen.empty())
        return; // for several frameworks: each has its own
    const auto punkt = rahmen.find(u'.');
    const auto haupt = rahmen.starts_with(u"net") && punkt != rahmen.npos
                           ? LiesGanzzahl<int>(std::u16string_view(rahmen).substr(3, punkt - 3))
                           : std::nullopt;
    if (!haupt || *haupt < 5 || *haupt > 99)
        throw Unmoeglich(u"Für den Zielrahmen „" + rahmen + u"“ braucht es das .NET SDK.");
    std::u16string symbole =
        werte_.Hole(u"DefineConstants") + u";NET;NETCOREAPP;NET" + ZahlText(*haupt) + u"_0";
    for (int i = 5; i <= *haupt; i++)
        symbole += u";NET" + ZahlText(i) + u"_0_OR_GREATER";
    for (const char16_t* alt : {u"1_0", u"1_1", u"2_0", u"2_1", u"2_2", u"3_0", u"3_1"})
        symbole += std::u16string(u";NETCOREAPP") + alt + u"_OR_GREATER";
    if (rahmen.find(u"-windows") != rahmen.npos)
        symbole += u";WINDOWS";
    werte_.Setze(u"DefineConstants", symbole);
}

void Projektauswertung::LiesVonOben(std::u16string_view name) {
    for (std::u16string_view ordner = ordner_; !ordner.empty(); ordner = Pfad::Ordner(ordner))
        if (const std::u16string pfad = Pfad::Verbinde(ordner, name); ArtVon(pfad) == Dateiart::Datei)
            return LiesDatei(pfad);
}

/// A second time, the same file says nothing new.
void Projektauswertung::LiesDatei(const std::u16string& pfad) {
    constexpr size_t JeByte = 4;
    if (offene_.size() == MaxTiefe || std::ranges::count(offene_, pfad))
        throw Unmoeglich(u"Die Projektdateien binden sich im Kreis ein.");
    if (!gelesene_.insert(pfad).second)
        return;
    if (dateien_.size() == MaxDateien)
        throw Unmoeglich(u"Das Projekt besteht aus zu vielen Dateien.");
    const std::u16string ordner(Pfad::Ordner(pfad));
    const auto betritt = [this](std::u16string_view datei) {
        werte_.Setze(u"MSBuildThisFile", std::u16string(Pfad::Name(datei)));
        werte_.Setze(u"MSBuildThisFileDirectory", std::u16string(Pfad::Ordner(datei)) + u"/");
    };
    betritt(pfad);
    aufwand_->Zaehle(JeByte * Lesedatei(pfad).Laenge());
    offene_.push_back(pfad);
    const XmlElement& wurzel = dateien_.emplace_back(XmlElement::Lies(pfad));
    if (pfad == projekt_)
        PruefeSdk(wurzel.Merkmal(u"Sdk")); // others import what nobody here has
    LiesInhalt(wurzel, ordner);
    offene_.pop_back();
    betritt(offene_.empty() ? projekt_ : offene_.back());
}

void Projektauswertung::PruefeSdk(std::u16string_view sdk) {
    if (sdk.empty())
        throw Unmoeglich(u"Es ist kein Projekt im SDK-Stil (<Project Sdk=\"Microsoft.NET.Sdk\">).");
    if (sdk.substr(0, sdk.find(u'/')) != u"Microsoft.NET.Sdk")
        throw Unmoeglich(u"Das SDK „" + std::u16string(sdk) + u"“ fehlt.");
}

void Projektauswertung::LiesInhalt(const XmlElement& wurzel, std::u16string_view ordner) {
    for (const XmlElement& teil : wurzel.Kinder)
        if (Heisst(teil.Name, u"PropertyGroup"))
            LiesWerte(teil, ordner);
        else if (Heisst(teil.Name, u"ItemGroup"))
            gruppen_.push_back(&teil);
        else if (Heisst(teil.Name, u"Import"))
            LiesEinfuhr(teil, ordner);
        else if (Heisst(teil.Name, u"ImportGroup") && werte_.Gilt(teil.Attribut(u"Condition"), ordner))
            LiesInhalt(teil, ordner);
        else if (Heisst(teil.Name, u"Choose") || Heisst(teil.Name, u"Sdk") ||
                 (Heisst(teil.Name, u"Target") && AendertAntwort(teil)))
            throw Unmoeglich(u"„" + teil.Name + u"“ kann nur MSBuild ausführen.");
}

void Projektauswertung::LiesWerte(const XmlElement& gruppe, std::u16string_view ordner) {
    std::u16string grund;
    try {
        if (!werte_.Gilt(gruppe.Attribut(u"Condition"), ordner))
            return;
    } catch (const Unmoeglich& fehler) {
        grund = fehler.Nachricht();
    }
    for (const XmlElement& wert : gruppe.Kinder)
        try {
            if (!grund.empty())
                werte_.SetzeUnmoeglich(wert.Name, grund);
            else if (werte_.Gilt(wert.Attribut(u"Condition"), ordner))
                werte_.Setze(wert.Name, std::u16string(Trimme(werte_.Ersetze(wert.Text))));
        } catch (const Unmoeglich& fehler) {
            werte_.SetzeUnmoeglich(wert.Name, fehler.Nachricht());
        }
}

void Projektauswertung::LiesEinfuhr(const XmlElement& einfuhr, std::u16string_view ordner) {
    if (!werte_.Gilt(einfuhr.Attribut(u"Condition"), ordner))
        return;
    if (!einfuhr.Merkmal(u"Sdk").empty())
        throw Unmoeglich(u"„Import“ aus einem SDK kann nur MSBuild ausführen.");
    const std::u16string muster = MitSchraegstrichen(werte_.Ersetze(einfuhr.Merkmal(u"Project")));
    for (const std::u16string& pfad : suche_.Finde(ordner, muster))
        LiesDatei(pfad);
}

// Items ---------------------------------------------------------------------------------------

bool Projektauswertung::Nimmt(const std::vector<std::u16string>& muster, std::u16string_view name,
                              bool (*passt)(std::u16string_view muster, std::u16string_view name)) {
    constexpr size_t JeVergleich = 16; // characters
    aufwand_->Zaehle(muster.size() * (1 + name.size() / JeVergleich));
    return std::ranges::any_of(muster, [&](const std::u16string& m) { return passt(m, name); });
}

/// Adds what the groups say of a kind of items, and takes away what they remove.
Projektauswertung::Eintraege Projektauswertung::Sammle(std::u16string_view art, Eintraege eintraege) {
    constexpr size_t JeSchritt = 4; // characters that are kept
    const bool dateien = art == u"Compile" || art == u"AdditionalFiles" || art == u"ProjectReference";
    auto namen = [&](const XmlElement& posten, std::u16string_view merkmal) {
        const std::u16string text = werte_.Ersetze(posten.Merkmal(merkmal));
        if (text.find(u"@(") != text.npos || text.find(u"%(") != text.npos)
            throw Unmoeglich(u"„" + text + u"“ kann nur MSBuild berechnen.");
        std::vector<std::u16string> alle;
        for (std::u16string_view name : Teile(text, u';'))
            if (name = Trimme(name); !name.empty())
                alle.push_back(dateien ? MitSchraegstrichen(name) : std::u16string(name));
        aufwand_->Zaehle(alle.size() + text.size() / JeSchritt);
        return alle;
    };
    auto musterVon = [&](const XmlElement& posten, std::u16string_view merkmal) {
        std::vector<std::u16string> alle = namen(posten, merkmal);
        for (std::u16string& muster : alle)
            if (dateien)
                muster = Pfad::Voll(Pfad::Verbinde(ordner_, muster));
        return alle;
    };
    auto nimmt = [&](const std::vector<std::u16string>& muster, std::u16string_view name) {
        return Nimmt(muster, name, dateien ? Passt : Heisst);
    };
    for (const XmlElement* gruppe : gruppen_) {
        const std::u16string_view bedingung = gruppe->Attribut(u"Condition");
        for (const XmlElement& posten : gruppe->Kinder) {
            if (!Heisst(posten.Name, art) || !werte_.Gilt(bedingung, ordner_) ||
                !werte_.Gilt(posten.Attribut(u"Condition"), ordner_))
                continue;
            const auto weg = musterVon(posten, u"Remove"), ohne = musterVon(posten, u"Exclude");
            if (!weg.empty())
                std::erase_if(eintraege, [&](const Eintrag& e) { return nimmt(weg, e.Name); });
            for (const std::u16string& name : namen(posten, u"Include"))
                for (std::u16string& voll : dateien ? suche_.Finde(ordner_, name) : std::vector{name})
                    if (!nimmt(ohne, voll)) {
                        aufwand_->Zaehle(voll.size() / JeSchritt);
                        eintraege.push_back({std::move(voll), &posten});
                    }
            if (eintraege.size() > MaxEintraege)
                throw Unmoeglich(u"Das Projekt nennt zu viele Dateien.");
        }
    }
    return eintraege;
}

/// What a pattern finds in the project's folder, except for what was built there, what is hidden, and what
/// the project doesn't want.
Projektauswertung::Eintraege Projektauswertung::Alle(std::u16string_view muster) {
    std::vector<std::u16string> ausser;
    const std::u16string ausnahmen = MitSchraegstrichen(werte_.Hole(u"DefaultItemExcludes"));
    for (std::u16string_view eine : Teile(ausnahmen, u';'))
        if (eine = Trimme(eine); !eine.empty())
            ausser.push_back(Pfad::Voll(Pfad::Verbinde(ordner_, eine)));
    Eintraege alle;
    for (std::u16string& pfad : suche_.Finde(ordner_, muster)) {
        const std::u16string_view rest = std::u16string_view(pfad).substr(ordner_.size());
        if (!rest.starts_with(u"/bin/") && !rest.starts_with(u"/obj/") && rest.find(u"/.") == rest.npos &&
            !Nimmt(ausser, pfad))
            alle.push_back({std::move(pfad), nullptr});
    }
    return alle;
}

Projektauswertung::Eintraege Projektauswertung::Quellen() {
    const bool alle =
        IstWahr(werte_.Hole(u"EnableDefaultItems")) && IstWahr(werte_.Hole(u"EnableDefaultCompileItems"));
    Eintraege quellen = Sammle(u"Compile", alle ? Alle(u"**/*.cs") : Eintraege());
    if (std::u16string einfuhren = Einfuhren(); !einfuhren.empty())
        quellen.push_back({std::move(einfuhren), nullptr});
    return quellen;
}

/// The framework's package, which isn't here, makes a project's pages known by itself.
Projektauswertung::Eintraege Projektauswertung::Beilagen() {
    Eintraege beilagen = Sammle(u"AdditionalFiles");
    for (const Eintrag& paket : Sammle(u"PackageReference"))
        if (beilagen.empty() && Heisst(paket.Name, u"Tervan.UI"))
            return Alle(u"**/*.larix");
    return beilagen;
}

/// Writes the `using` lines that hold in all sources; gives the file. Not where the project says: that may
/// come from elsewhere, and the lines may hold what only this user knows.
std::u16string Projektauswertung::Einfuhren() {
    Eintraege raeume;
    if (IstWahr(werte_.Hole(u"ImplicitUsings")))
        for (const char16_t* raum : {u"System", u"System.Collections.Generic", u"System.IO", u"System.Linq",
                                     u"System.Net.Http", u"System.Threading", u"System.Threading.Tasks"})
            raeume.push_back({raum, nullptr});
    std::set<std::u16string> zeilen;
    for (const Eintrag& raum : Sammle(u"Using", std::move(raeume))) {
        const std::u16string alias(raum.Element ? raum.Element->Merkmal(u"Alias") : u"");
        const bool statisch = raum.Element && IstWahr(raum.Element->Merkmal(u"Static"));
        zeilen.insert(u"global using " + std::u16string(statisch ? u"static " : u"") +
                      (alias.empty() ? u"" : alias + u" = ") + u"global::" + raum.Name + u";\n");
    }
    if (zeilen.empty())
        return {};
    std::u16string text = u"// <auto-generated/>\n";
    for (const std::u16string& zeile : zeilen)
        text += zeile;
    const std::u16string fuer =
        projekt_ + u"\n" + werte_.Hole(u"Configuration") + u"\n" + werte_.Hole(u"TargetFramework");
    const std::u16string oben = Pfad::Verbinde(Zustandsordner(), u"Tervan.Studio");
    LegeOrdnerAn(oben);
    const std::u16string datei =
        Pfad::Verbinde(PrivaterOrdner(Pfad::Verbinde(oben, u"einfuhren")),
                       HexText(std::hash<std::u16string>()(fuer), 16) + u".GlobalUsings.g.cs");
    const std::string neu = NachUtf8(text);
    if (ArtVon(datei) == Dateiart::Datei) {
        const Bytes alt = Tervan::LiesDatei(datei, 1 << 20);
        if (std::equal(alt.begin(), alt.end(), neu.begin(), neu.end()))
            return datei;
    }
    ErsetzeDatei(datei, AlsBytes(neu));
    return datei;
}

// Libraries -----------------------------------------------------------------------------------

Projektauswertung::Eintraege Projektauswertung::Bibliotheken() {
    Eintraege alle = Sammle(u"Reference");
    for (Eintrag& e : Sammle(u"PackageReference")) {
        const std::u16string_view wozu = e.Element->Merkmal(u"IncludeAssets");
        if (wozu.empty() || Finde(wozu, u"compile", GrossKlein::EgalAscii) != wozu.npos ||
            Finde(wozu, u"all", GrossKlein::EgalAscii) != wozu.npos)
            alle.push_back(std::move(e));
    }
    return alle;
}

/// The file of a library, or the text that stands for it where it isn't installed.
std::optional<std::u16string> Projektauswertung::Bibliothek(const Eintrag& eintrag) const {
    const std::u16string hinweis = MitSchraegstrichen(werte_.Ersetze(eintrag.Element->Merkmal(u"HintPath")));
    for (const std::u16string& pfad : {hinweis, MitSchraegstrichen(eintrag.Name)})
        if (const auto voll = Pfad::Verbinde(ordner_, pfad); !pfad.empty() && ArtVon(voll) == Dateiart::Datei)
            return Pfad::Voll(voll);
    const std::u16string name = eintrag.Name.substr(0, eintrag.Name.find(u','));
    if (const auto text = Pfad::Verbinde(bibliotheken_, name + u".cs");
        !GehoertZumSdk(name) && ArtVon(text) == Dateiart::Datei)
        return text;
    return std::nullopt;
}

/// Where building it puts its library.
std::u16string Projektauswertung::Ergebnis() const {
    return Pfad::Voll(ordner_ + u"/" + MitSchraegstrichen(Wert(u"BaseOutputPath")) + u"/" +
                      Wert(u"Configuration") + u"/" + Wert(u"TargetFramework") + u"/" +
                      Wert(u"AssemblyName") + u".dll");
}

/// Calls `nimm` with each project that this one refers to, or `scheitert` with its path and the reason why
/// nobody here can evaluate it.
template <typename F, typename G>
void Projektauswertung::FuerProjekte(std::set<std::u16string>& bekannte, F&& nimm, G&& scheitert) {
    bekannte.insert(projekt_);
    for (const Eintrag& e : Sammle(u"ProjectReference"))
        try {
            if (bekannte.insert(e.Name).second)
                nimm(Projektauswertung(e.Name, bibliotheken_,
                                       {{u"Configuration", werte_.Hole(u"Configuration")}}, aufwand_));
        } catch (const Ausnahme& fehler) {
            scheitert(e.Name, fehler.Nachricht());
        }
}

/// Of all projects behind this one too: their types can be used here.
void Projektauswertung::SammleUngelesenes(std::set<std::u16string>& bekannte, Json::Liste& posten) {
    for (const Eintrag& e : Bibliotheken())
        if (!GehoertZumSdk(e.Name) && !Bibliothek(e))
            posten.push_back(Json::Objekt{{u"Identity", e.Name}});
    FuerProjekte(
        bekannte,
        [&](Projektauswertung&& anderes) {
            if (ArtVon(anderes.Ergebnis()) != Dateiart::Datei)
                anderes.Sammle(u"Compile"); // fails where its sources can't be found
            anderes.SammleUngelesenes(bekannte, posten);
        },
        [&](const std::u16string& projekt, const std::u16string& grund) {
            posten.push_back(Json::Objekt{{u"Identity", projekt}, {u"Grund", grund}});
        });
}

/// What stands in a project that nobody has built yet is read as one's own.
void Projektauswertung::SammleUngebaute(std::u16string_view art, std::set<std::u16string>& bekannte,
                                        Json::Liste& posten) {
    const auto nimm = [&](Projektauswertung&& anderes) {
        if (ArtVon(anderes.Ergebnis()) == Dateiart::Datei)
            return;
        for (const Eintrag& e : art == u"Compile" ? anderes.Quellen() : anderes.Beilagen())
            posten.push_back(AlsPosten(e.Name));
        anderes.SammleUngebaute(art, bekannte, posten);
    };
    FuerProjekte(bekannte, nimm, Egal);
}

const Json::Liste& Projektauswertung::Verweise() {
    return verweise_ ? *verweise_ : verweise_.emplace(SucheVerweise());
}

Json::Liste Projektauswertung::SucheVerweise() {
    Json::Liste verweise;
    if (werte_.Hole(u"TargetFramework").empty())
        return verweise;
    verweise.push_back(AlsPosten(Pfad::Verbinde(bibliotheken_, u"System.cs")));
    if (const auto mehr = Pfad::Verbinde(bibliotheken_, u"System.Mehr.cs"); ArtVon(mehr) == Dateiart::Datei)
        verweise.push_back(AlsPosten(mehr));
    for (const Eintrag& e : Bibliotheken())
        if (const auto pfad = Bibliothek(e))
            verweise.push_back(AlsPosten(*pfad));
    std::set<std::u16string> bekannte;
    const auto nimm = [&](const Projektauswertung& anderes) {
        if (const std::u16string pfad = anderes.Ergebnis(); ArtVon(pfad) == Dateiart::Datei)
            verweise.push_back(AlsPosten(pfad));
    };
    FuerProjekte(bekannte, nimm, Egal);
    return verweise;
}

Json::Liste Projektauswertung::Kopien() {
    Json::Liste kopien;
    for (const Json& verweis : Verweise())
        if (Endet(verweis[u"FullPath"].AlsText().value_or(u""), u".dll", GrossKlein::Egal))
            kopien.push_back(verweis);
    return kopien;
}

Json Projektauswertung::Posten(std::u16string_view art) {
    if (art == u"ReferencePathWithRefAssemblies")
        return Verweise();
    if (art == u"ReferenceCopyLocalPaths")
        return Kopien();
    Json::Liste posten;
    std::set<std::u16string> bekannte;
    if (art == u"Ungelesen") {
        SammleUngelesenes(bekannte, posten);
        return posten;
    }
    for (const Eintrag& e : art == u"Compile"           ? Quellen()
                            : art == u"AdditionalFiles" ? Beilagen()
                                                        : Sammle(art))
        posten.push_back(AlsPosten(e.Name));
    if (art == u"Compile" || art == u"AdditionalFiles")
        SammleUngebaute(art, bekannte, posten);
    return posten;
}

} // namespace Tervan::Dotnet
