/*
 * Checks the reading of MSBuild's answers on fixed JSON, and the running of it with small shell
 * scripts in the place of `dotnet`. Such a script notes each call in the file `rufe` before it
 * answers, so the tests can compare arguments and count processes. The last two tests also
 * evaluate real project files with our own launcher, which has to lie where EigenerHost expects
 * it.
 */
#include "larix/projekt/MsBuildProjektQuelle.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "larix/projekt/MsBuildAuswertung.h"

#include <cstdlib>

#include <sys/stat.h>

namespace Tervan::UI::Larix {
namespace {

// Usable and useless entries are mixed on purpose: an empty name, an empty symbol, a reference
// without a path, a number in place of an entry and a source with a foreign ending. It must end
// with the two braces of Items and of the whole, because a test below inserts before them.
constexpr std::string_view Antwort =
    R"({"Properties": {"AssemblyName": "", "DefineConstants": " A ;; B", "LangVersion": "12",
    "AllowUnsafeBlocks": "True"}, "Items": {
    "ReferencePathWithRefAssemblies": [{"Identity": "ref/X.dll", "OriginalPath": "/x/X.dll"}, {"Identity": ""}, 5],
    "Compile": [{"FullPath": "/q/a.cs", "Identity": "b.cs"}, {"Identity": "c.CS"}, {"Identity": "d.txt"}],
    "AdditionalFiles": [{"Identity": "a.larix"}], "ReferenceCopyLocalPaths": [{"Identity": "../y.dll"}]}})";

TEST(MsBuildAuswertung, LiestWerteUndPosten) {
    const ProjektInfo info = MsBuildAuswertung::Lies(u"/p/Werk.csproj", Antwort).Info.value();
    EXPECT_EQ(info.AssemblyName, u"Werk");
    EXPECT_EQ(info.Defines, (std::vector<std::u16string>{u"A", u"B"}));
    // Nullable doesn't occur in the answer and so comes out empty.
    EXPECT_TRUE(info.Unsafe && info.Nullable.empty() && info.LangVersion == u"12");
    // Of three entries, the one with an empty Identity and the number 5 fall away.
    ASSERT_EQ(info.Referenzen.size(), 1u);
    EXPECT_EQ(info.Referenzen[0].Pfad, u"/p/ref/X.dll");
    EXPECT_EQ(info.Referenzen[0].Implementierung, u"/x/X.dll");
    // FullPath goes before Identity, so b.cs never shows up; d.txt has the wrong ending.
    EXPECT_EQ(info.Quellen, (std::vector<std::u16string>{u"/q/a.cs", u"/p/c.CS"}));
    EXPECT_EQ(info.LarixDateien, std::vector<std::u16string>{u"/p/a.larix"});
    EXPECT_EQ(info.Laufzeit, std::vector<std::u16string>{u"/y.dll"});
}

TEST(MsBuildAuswertung, NenntUngeleseneProjekte) {
    const auto lies = [](std::string_view ungelesen) {
        std::string antwort(Antwort);
        // Two characters before the end is still inside Items, so the list becomes one more kind
        // of item.
        antwort.insert(antwort.size() - 2, ", \"Ungelesen\": " + std::string(ungelesen));
        const ProjektInfo info = MsBuildAuswertung::Lies(u"/p/Werk.csproj", antwort).Info.value();
        // The flag comes first as 0 or 1, with the hint right behind it.
        return std::to_string(info.VerweiseFehlen) + NachUtf8(info.Hinweis);
    };
    EXPECT_EQ(lies("[]"), "0");
    EXPECT_EQ(lies(R"([{"Identity": "Paket"}])"), "1");
    // The first entry gives no reason, so the hint names the second, by its file name alone.
    EXPECT_EQ(lies(R"([{"Identity": "Paket"}, {"Identity": "/q/Alt.csproj", "Grund": "Zu alt."}])"),
              "1Das Projekt Alt.csproj, auf das dieses verweist, liess sich nicht laden, und was daraus "
              "stammt, wird nicht geprüft: Zu alt.");
}

// The cases follow the order in which Lies checks: syntax, shape, references.
TEST(MsBuildAuswertung, SagtWasFehlt) {
    auto fehler = [](std::string_view json) {
        return NachUtf8(MsBuildAuswertung::Lies(u"/p/a.csproj", json).Fehler);
    };
    EXPECT_EQ(fehler("{"), "Die Ausgabe von MSBuild ist kein gültiges JSON.");
    EXPECT_EQ(fehler(R"({"Properties": {}, "Items": 1})"),
              "Die Ausgabe von MSBuild hat nicht die erwartete Form (Properties, Items).");
    EXPECT_EQ(fehler(R"({"Properties": {}, "Items": {}})"),
              "MSBuild hat keine Referenzen geliefert (ist das Projekt wiederhergestellt? „dotnet restore“ "
              "oder einmal "
              "bauen).");
}

// Each test gets a folder with a launcher of its own and an empty project beside it in p.
class MsBuild : public Probeordner {
protected:
    /// A launcher that notes its calls and then runs `befehle`.
    Ref<MsBuildProjektQuelle> Quelle(const std::string& befehle) {
        // `rufe` is found through $0 and so lies beside the script, while $PWD notes the folder in
        // which it was started.
        Schreibe(u"dotnet", "#!/bin/sh\necho \"$PWD $*\" >> \"$(dirname \"$0\")/rufe\"\n" + befehle);
        chmod(Pfad::FuerSystem(In(u"dotnet")).c_str(), 0700);
        Schreibe(u"p/a.csproj", "");
        return Neu<MsBuildProjektQuelle>(In(u"dotnet"));
    }
    // The quoted end mark keeps the shell from replacing anything in the text.
    static std::string Gib(std::string_view text) {
        return "cat <<'ENDE'\n" + std::string(text) + "\nENDE\n";
    }
    std::u16string Fehler(const std::string& befehle) {
        return Quelle(befehle)->Lade(In(u"p/a.csproj"), {}).Fehler;
    }
};

// The script gives the full answer only when net9.0 is set by argument. Any other call learns just
// the list of frameworks and gets no items, which fails for lack of references and leads to the
// further questions.
TEST_F(MsBuild, FragtBeiMehrerenZielrahmenNachDemErsten) {
    auto quelle = Quelle(
        "case \"$*\" in\n *TargetFramework=net9.0*)\n" + Gib(Antwort) + ";;\n *)\n" +
        Gib(R"({"Properties": {"TargetFramework": "", "TargetFrameworks": "; net9.0 ;net8.0"}, "Items": {}})") +
        ";;\nesac");
    EXPECT_TRUE(quelle->Lade(In(u"p/a.csproj"), {}).Info);
    const std::string p = NachUtf8(In(u"p")), immer = p + " msbuild " + p + "/a.csproj -nologo -v:q ";
    const std::string ziele = immer + "-t:ResolveAssemblyReferences;FindReferenceAssembliesForReferences;"
                                      "GenerateGlobalUsings -p:BuildProjectReferences=false ";
    const std::string fragen =
        "-getItem:ReferencePathWithRefAssemblies -getItem:Compile -getItem:AdditionalFiles "
        "-getItem:ReferenceCopyLocalPaths -getItem:Ungelesen -getProperty:AssemblyName "
        "-getProperty:DefineConstants "
        "-getProperty:LangVersion -getProperty:Nullable -getProperty:AllowUnsafeBlocks "
        "-getProperty:TargetFramework "
        "-getProperty:TargetFrameworks\n";
    // Three calls in this order: everything, only the frameworks, everything for net9.0. The
    // framework stands between the targets and the questions.
    EXPECT_EQ(Lies(u"rufe"), ziele + fragen + immer +
                                 "-getProperty:TargetFramework -getProperty:TargetFrameworks\n" + ziele +
                                 "-p:TargetFramework=net9.0 " + fragen);
}

TEST_F(MsBuild, MeldetWasSchiefGeht) {
    // Nothing is on the standard output here, so the message comes from the error output. The
    // question about frameworks fails too, and the first message stays.
    EXPECT_EQ(Fehler("echo Nein >&2; exit 3"), u"MSBuild konnte das Projekt nicht auswerten: Nein");
    // printf pads the x to 600 characters and tr turns the 599 blanks into y; the cut at 500
    // leaves only y and adds the dots.
    EXPECT_EQ(Fehler("printf '%600s' x | tr ' ' y; exit 1"),
              u"MSBuild konnte das Projekt nicht auswerten: " + std::u16string(500, u'y') + u" …");
    // The script gives every call the same answer: without references the first fails, and the
    // second then finds "net 9", whose blank is not allowed.
    EXPECT_EQ(
        Fehler(Gib(R"({"Properties": {"TargetFrameworks": "net 9"}, "Items": {}})")),
        u"Der erste Zielrahmen des Projekts hat eine ungewöhnliche Schreibweise und wird nicht benutzt.");
    EXPECT_EQ(Neu<MsBuildProjektQuelle>(u"/gibt/es/nicht")->Lade(In(u"p/a.csproj"), {}).Fehler,
              u"„/gibt/es/nicht“ liess sich nicht starten (FileNotFoundException); der Sprachserver braucht "
              u"das .NET SDK "
              u"im Pfad.");
}

TEST_F(MsBuild, WerAbbrichtBekommtDieAntwortBeimNaechstenMal) {
    auto quelle = Quelle("sleep 0.5\n" + Gib(Antwort));
    CancellationTokenSource abbruch;
    // 50 ms lie well within the half second that the script sleeps, so the cancellation meets a
    // run still under way.
    abbruch.BrichAbNach(50);
    EXPECT_THROW(quelle->Lade(In(u"p/a.csproj"), abbruch.Token()), OperationCanceledException);
    EXPECT_TRUE(quelle->Lade(In(u"p/a.csproj"), {}).Info);
    const std::string rufe = Lies(u"rufe");
    // One line in `rufe` means one process: the second call took over the run that the first had
    // left.
    EXPECT_EQ(std::count(rufe.begin(), rufe.end(), '\n'), 1);
}

TEST_F(MsBuild, LaeuftErstWennDerBenutzerEsErlaubt) {
    // Called for the files it writes; the source it returns is not used.
    Quelle(Gib(Antwort));
    Schreibe(u"p/a.csproj",
             "<Project Sdk='Microsoft.NET.Sdk'><PropertyGroup><TargetFramework>net8.0</TargetFramework>"
             "</PropertyGroup></Project>");
    const auto quelle = Neu<MsBuildProjektQuelle>(In(u"dotnet"), MsBuildProjektQuelle::EigenerHost());
    EXPECT_TRUE(quelle->Lade(In(u"p/a.csproj"), {}).Info);
    // The answer came although the script never ran, so it was our own launcher that gave it.
    EXPECT_EQ(ArtVon(In(u"rufe")), Dateiart::Fehlt);
    // True, because the permission is new and the two launchers differ.
    EXPECT_TRUE(quelle->Erlaube(In(u"p/a.csproj"), true));
    EXPECT_TRUE(quelle->Lade(In(u"p/a.csproj"), {}).Info);
    EXPECT_NE(Lies(u"rufe"), "");
}

// DotnetHost asks DOTNET_HOST_PATH before the search path, so this holds only where that variable
// isn't set.
TEST_F(MsBuild, OhneSdkAntwortetUnserEigenesProgramm) {
    const std::string vorher = std::getenv("PATH");
    Schreibe(u"relativ/dotnet", "");  // in the project's own folder
    Schreibe(u"laufzeit/dotnet", ""); // for programs alone
    LegeOrdnerAn(In(u"laufzeit/shared"));
    // None of the three folders will do: one is relative, one doesn't exist and one has `shared`
    // without `sdk`. What remains is our own launcher.
    setenv("PATH", NachUtf8(u"relativ:/gibt/es/nicht:" + In(u"laufzeit")).c_str(), 1);
    const std::u16string eigenes = MsBuildProjektQuelle::DotnetHost();
    // With `sdk` beside it, the launcher just refused is now accepted.
    LegeOrdnerAn(In(u"laufzeit/sdk"));
    EXPECT_EQ(MsBuildProjektQuelle::DotnetHost(), In(u"laufzeit/dotnet"));
    // The variable belongs to the whole process, so later tests would otherwise search the altered
    // path.
    setenv("PATH", vorher.c_str(), 1);

    Schreibe(u"p/A.cs", "");
    Schreibe(
        u"p/a.csproj",
        R"(<Project Sdk="Microsoft.NET.Sdk"><PropertyGroup><TargetFrameworks>net8.0;net9.0</TargetFrameworks>
        </PropertyGroup></Project>)");
    // The project names two frameworks, and our own launcher has to come to an answer for it as
    // well.
    const Projektantwort antwort = Neu<MsBuildProjektQuelle>(eigenes)->Lade(In(u"p/a.csproj"), {});
    ASSERT_TRUE(antwort.Info) << NachUtf8(antwort.Fehler);
    EXPECT_EQ(antwort.Info->Quellen, std::vector{In(u"p/A.cs")});
    ASSERT_EQ(antwort.Info->Referenzen.size(), 2u);
    // Here the references are C# texts, not assemblies.
    EXPECT_EQ(Pfad::Name(antwort.Info->Referenzen[0].Pfad), u"System.cs");
}

} // namespace
} // namespace Tervan::UI::Larix
