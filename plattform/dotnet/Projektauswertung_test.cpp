#include "plattform/dotnet/Projektauswertung.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "plattform/dotnet/Dateimuster.h"

namespace Tervan::Dotnet {
namespace {

TEST(Dateimuster, PassenAufPfade) {
    const struct {
        std::u16string_view muster, pfad;
        bool passt;
    } faelle[] = {
        {u"**/*.cs", u"a.cs", true},
        {u"**/*.cs", u"a/b/c.cs", true},
        {u"**/*.cs", u"a.cs/b", false},
        {u"*.cs", u"a/b.cs", false},
        {u"a/**", u"a/b/c", true},
        {u"a/**", u"b/a/c", false},
        {u"**/a/**/b?.x", u"a/a/c/b1.x", true},
        {u"**/a/*", u"a/b/a/c", true},
        {u"a/**/b", u"a/b", true},
        {u"a*b*c", u"abbcbc", true},
        {u"a*b*c", u"abbcb", false},
        {u"/x/**/obj/**", u"/x/obj/1", true},
        {u"a/b", u"a", false},
        {u"a", u"a/b", false},
        {u"", u"a", false},
    };
    for (const auto& f : faelle)
        EXPECT_EQ(Passt(f.muster, f.pfad), f.passt) << NachUtf8(f.muster) << " " << NachUtf8(f.pfad);
}

TEST(Projektwerte, Bedingungen) {
    Projektwerte werte;
    werte.Setze(u"Configuration", u"Debug");
    werte.SetzeFest(u"TargetFramework", u"net8.0");
    werte.Setze(u"targetframework", u"net6.0"); // the command line has the last word
    werte.SetzeUnmoeglich(u"Fern", u"zu fern");
    const std::pair<std::u16string_view, std::optional<bool>> faelle[] = {
        {u"", true},
        {u" '$(configuration)' == 'DEBUG' ", true},
        {u"'$(Configuration)|$(Platform)'=='Debug|' and !('$(TargetFramework)' != 'net8.0')", true},
        {u"$(Configuration) == Release or Exists('/') And '8.0' >= '7'", true},
        {u"Exists('$(Nichts)')", false},
        {u"false or 'true'", true},
        {u"'$(Nichts)' != '' and '$(Nichts)' > '5' or '$(Fern)' == '' and false", std::nullopt},
        {u"('$(Nichts)' != '' and '$(Nichts)' > '5') or 'a' == 'a' or '$(Fern)' == ''", true},
        {u"'8.0' == '8' and 'Yes' == 'true' and 'on' and 'no' != 'true'", true},
        {u"'$(Configuration' == '$(Configuration'", true},
        {u"'$(Fern)' == ''", std::nullopt},
        {u"$([MSBuild]::VersionEquals('1', '1'))", std::nullopt},
        {u"'a' == ", std::nullopt},
        {u"('a' == 'a'", std::nullopt},
        {u"'a' == 'a' 'b'", std::nullopt},
        {u"'abc", std::nullopt},
        {u"'a' < 'b'", std::nullopt},
    };
    for (const auto& [bedingung, gilt] : faelle)
        if (gilt)
            EXPECT_EQ(werte.Gilt(bedingung, u"/"), *gilt) << NachUtf8(bedingung);
        else
            EXPECT_THROW(werte.Gilt(bedingung, u"/"), Unmoeglich) << NachUtf8(bedingung);
}

class Auswertung : public Probeordner {
protected:
    Projektauswertung Werte(std::string_view inhalt) {
        Schreibe(u"P/P.csproj", "<Project Sdk=\"Microsoft.NET.Sdk\"><PropertyGroup>"
                                "<TargetFramework>net8.0</TargetFramework></PropertyGroup>" +
                                    std::string(inhalt) + "</Project>");
        return Projektauswertung(In(u"P/P.csproj"), In(u"lib"));
    }
    /// The items as seen from the folder of the test.
    std::string Posten(Projektauswertung& auswertung, std::u16string_view art) {
        std::string alle;
        const Json liste = auswertung.Posten(art);
        for (const Json& posten : liste.AlsListe())
            alle += NachUtf8(posten[u"FullPath"].AlsText()->substr(ordner.size() + 1)) + " ";
        return alle;
    }
    std::string Fehler(std::string_view inhalt, std::u16string_view art = u"Compile") {
        try {
            Werte(inhalt).Posten(art);
        } catch (const Ausnahme& fehler) {
            return fehler.what();
        }
        return {};
    }
};

TEST_F(Auswertung, Quellen) {
    for (const char16_t* datei : {u"P/A.cs", u"P/B/C.cs", u"P/B/C.larix", u"P/bin/X.cs", u"P/obj/Y.cs",
                                  u"P/obj/Y.larix", u"P/.git/Z.cs", u"Q/D.cs", u"Q/E.cs"})
        Schreibe(datei, "");
    const struct {
        const char *posten, *quellen;
    } faelle[] = {
        {"", "P/A.cs P/B/C.cs "},
        {R"(<Compile Remove="B/**" /><Compile Include="..\Q\*.cs" Exclude="..\Q\E.cs" />)", "P/A.cs Q/D.cs "},
        {R"(<Compile Remove="**/*.cs;fehlt" /><Compile Include="Fehlt.cs" Condition="'$(TargetFramework)'!=''" />)",
         "P/Fehlt.cs "},
        {R"(<Compile Update="A.cs" DependentUpon="B.cs" />)", "P/A.cs P/B/C.cs "},
    };
    for (const auto& f : faelle) {
        auto auswertung = Werte(std::string("<ItemGroup>") + f.posten + "</ItemGroup>");
        EXPECT_EQ(Posten(auswertung, u"Compile"), f.quellen);
    }
    auto ohne = Werte("<PropertyGroup><DefaultItemExcludes>$(DefaultItemExcludes);B\\**</DefaultItemExcludes>"
                      "</PropertyGroup>");
    EXPECT_EQ(Posten(ohne, u"Compile"), "P/A.cs ");
    auto larix =
        Werte(R"(<ItemGroup><AdditionalFiles Include="**/*.larix" Exclude="bin/**;obj/**" /></ItemGroup>)");
    EXPECT_EQ(Posten(larix, u"AdditionalFiles"), "P/B/C.larix ");
    auto paket = Werte(R"(<ItemGroup><PackageReference Include="Tervan.UI" Version="1" /></ItemGroup>)");
    EXPECT_EQ(Posten(paket, u"AdditionalFiles"), "P/B/C.larix ");
}

TEST_F(Auswertung, EinfuhrenStehenInEinerEigenenQuelle) {
    setenv("XDG_STATE_HOME", NachUtf8(In(u"zustand")).c_str(), 1);
    auto auswertung = Werte(R"(<PropertyGroup><ImplicitUsings>enable</ImplicitUsings></PropertyGroup>
        <ItemGroup><Using Remove="System.Net.Http" /><Using Include="System.Math" Static="true" /></ItemGroup>)");
    std::u16string datei = VonUtf8(Posten(auswertung, u"Compile"));
    datei.pop_back();
    EXPECT_TRUE(datei.starts_with(u"zustand/")) << "the project's folder stays as it is";
    EXPECT_EQ(Lies(datei),
              "// <auto-generated/>\nglobal using global::System.Collections.Generic;\nglobal using "
              "global::System.IO;\n"
              "global using global::System.Linq;\nglobal using global::System.Threading.Tasks;\n"
              "global using global::System.Threading;\nglobal using global::System;\n"
              "global using static global::System.Math;\n");
}

TEST_F(Auswertung, DateienVonObenUndEingebundene) {
    Schreibe(
        u"Directory.Build.props",
        "<Project><PropertyGroup><Nullable>enable</Nullable><A>oben</A><Wo>$(MSBuildThisFileDirectory)</Wo>"
        "</PropertyGroup></Project>");
    Schreibe(u"Directory.Build.targets", "<Project><PropertyGroup><B>$(A)</B></PropertyGroup></Project>");
    Schreibe(u"P/Mehr.props",
             "<Project><PropertyGroup><A Condition=\"'$(A)'=='oben'\">$(A)-mehr</A></PropertyGroup>"
             "</Project>");
    auto auswertung =
        Werte("<Import Project=\"Mehr.props\" /><Import Project=\"Fehlt.props\" "
              "Condition=\"Exists('Fehlt.props')\" /><PropertyGroup><AssemblyName>Q</AssemblyName>"
              "<DefineConstants>$(DefineConstants);EIGEN</DefineConstants></PropertyGroup>");
    EXPECT_EQ(auswertung.Wert(u"Nullable"), u"enable");
    EXPECT_EQ(auswertung.Wert(u"B"), u"oben-mehr");
    EXPECT_EQ(auswertung.Wert(u"Wo"), ordner + u"/");
    EXPECT_EQ(auswertung.Wert(u"AssemblyName"), u"Q");
    EXPECT_NE(auswertung.Wert(u"DefineConstants").find(u";EIGEN;NET;"), std::u16string::npos);

    Schreibe(u"P/Directory.Build.props",
             "<Project><PropertyGroup><Vor>$(A)</Vor></PropertyGroup><Import Project=\"$([MSBuild]::"
             "GetPathOfFileAbove('$(MSBuildThisFile)', '$(MSBuildThisFileDirectory)..\\'))\" Condition=\"'"
             "$([MSBuild]::GetPathOfFileAbove('Fehlt', '..'))' == ''\" /><PropertyGroup><Nach>$(A) "
             "$(MSBuildThisFileDirectory)</Nach></PropertyGroup></Project>");
    auto geschachtelt = Werte("");
    EXPECT_EQ(geschachtelt.Wert(u"Vor"), u"");
    EXPECT_EQ(geschachtelt.Wert(u"Nach"), u"oben " + ordner + u"/P/");
    Loesche(In(u"P/Directory.Build.props"));

    auto zweimal = Werte("<Import Project=\"Mehr.props\" /><PropertyGroup><A>oben</A></PropertyGroup>"
                         "<Import Project=\"Mehr.props\" />");
    EXPECT_EQ(zweimal.Wert(u"A"), u"oben") << "as with MSBuild, only the first time counts";

    auto gruppe = Werte("<PropertyGroup Condition=\"'$(A)'=='oben'\"><A>neu</A><C>auch</C></PropertyGroup>");
    EXPECT_EQ(gruppe.Wert(u"C"), u"auch") << "what a group asks for was true when it began";
}

TEST_F(Auswertung, Bibliotheken) {
    Schreibe(u"lib/Tervan.UI.cs", "");
    Schreibe(u"P/fremd/X.dll", "");
    auto auswertung = Werte(R"(<ItemGroup><Reference Include="Tervan.UI" HintPath="fehlt.dll" />
        <Reference Include="X"><HintPath>fremd\X.dll</HintPath></Reference>
        <PackageReference Include="Pruefer" Version="1" IncludeAssets="analyzers" />
        <PackageReference Include="Nicht.Da" Version="1" /></ItemGroup>)");
    EXPECT_EQ(Posten(auswertung, u"ReferencePathWithRefAssemblies"),
              "lib/System.cs lib/Tervan.UI.cs P/fremd/X.dll ");
    EXPECT_EQ(Posten(auswertung, u"ReferenceCopyLocalPaths"), "P/fremd/X.dll ");

    Schreibe(u"R/R.csproj",
             "<Project Sdk='Microsoft.NET.Sdk'><PropertyGroup><TargetFramework>net8.0</TargetFramework>"
             "<AssemblyName>Kern</AssemblyName></PropertyGroup></Project>");
    const char* verweis = R"(<ItemGroup><ProjectReference Include="..\R\R.csproj" /></ItemGroup>)";
    auto ungebaut = Werte(verweis);
    Schreibe(u"R/Kern.cs", "");
    EXPECT_EQ(Posten(ungebaut, u"ReferencePathWithRefAssemblies"), "lib/System.cs ");
    EXPECT_NE(Posten(ungebaut, u"Compile").find("R/Kern.cs "), std::string::npos) << "read as one's own";
    Schreibe(u"R/bin/Debug/net8.0/Kern.dll", "");
    auto mitProjekt = Werte(verweis);
    EXPECT_EQ(Posten(mitProjekt, u"ReferencePathWithRefAssemblies"),
              "lib/System.cs R/bin/Debug/net8.0/Kern.dll ");
    EXPECT_EQ(Posten(mitProjekt, u"Compile").find("R/Kern.cs "), std::string::npos);
}

TEST_F(Auswertung, NenntWasSieNichtLesenKann) {
    const char* anfang = "<Project Sdk='Microsoft.NET.Sdk'><PropertyGroup><TargetFramework>net8.0"
                         "</TargetFramework></PropertyGroup><ItemGroup>";
    Schreibe(u"Alt/Alt.csproj", "<Project ToolsVersion='4.0' />");
    Schreibe(u"Mitte/Mitte.csproj", std::string(anfang) +
                                        "<PackageReference Include='Fern' /><ProjectReference "
                                        "Include='../Alt/Alt.csproj' /></ItemGroup></Project>");
    Schreibe(u"lib/Tervan.UI.cs", "");
    auto auswertung = Werte(R"(<ItemGroup><Reference Include="Tervan.UI" /><Reference Include="System.Xml" />
        <Reference Include="Nah" /><ProjectReference Include="../Mitte/Mitte.csproj" /></ItemGroup>)");
    std::string alle;
    const Json ungelesene = auswertung.Posten(u"Ungelesen");
    for (const Json& posten : ungelesene.AlsListe())
        alle += NachUtf8(*posten[u"Identity"].AlsText()) + ":" +
                NachUtf8(posten[u"Grund"].AlsText().value_or(u"")) + "\n";
    EXPECT_EQ(alle, "Nah:\nFern:\n" + NachUtf8(In(u"Alt/Alt.csproj")) +
                        ":Es ist kein Projekt im SDK-Stil (<Project Sdk=\"Microsoft.NET.Sdk\">).\n");
}

TEST_F(Auswertung, WasNurMsBuildKannStehtInDerMeldung) {
    EXPECT_EQ(Fehler("<Choose />"), "„Choose“ kann nur MSBuild ausführen.");
    EXPECT_EQ(Fehler("<ItemGroup><Compile Include=\"@(Andere)\" /></ItemGroup>"),
              "„@(Andere)“ kann nur MSBuild berechnen.");
    EXPECT_EQ(Fehler("<PropertyGroup><TargetFramework>net48</TargetFramework></PropertyGroup>"),
              "Für den Zielrahmen „net48“ braucht es das .NET SDK.");
    EXPECT_EQ(Fehler("<Import Project=\"P.csproj\" />"), "Die Projektdateien binden sich im Kreis ein.");
    Schreibe(u"P/gross.props", std::string(16 << 20, ' '));
    EXPECT_EQ(Fehler("<Import Project=\"gross.props\" />"), "Das Projekt auszuwerten dauert zu lange.");
    std::string viele;
    for (int i = 0; i < 50'000; i++)
        viele += "a/";
    EXPECT_EQ(Fehler("<Import Project=\"$([MSBuild]::GetPathOfFileAbove(x, " + viele + "))\" />"),
              "Das Projekt auszuwerten dauert zu lange.");
    EXPECT_NE(Fehler("<Import Project=\"x\" Condition=\"" + std::string(1 << 20, '(') + "\" />"), "");
    std::string tief;
    for (int i = 0; i < 2'000; i++)
        tief.insert(0, "<a>") += "</a>";
    Schreibe(u"P/tief.props", tief);
    EXPECT_EQ(Fehler("<Import Project=\"tief.props\" />"),
              "In der Projektdatei stehen zu viele Elemente ineinander.");
    std::string immer = "<PropertyGroup><A>aaaaaaaaaa</A>"; // ten times as long with each line
    for (int i = 0; i < 14; i++)
        immer += "<A>$(A)$(A)$(A)$(A)$(A)$(A)$(A)$(A)$(A)$(A)</A>";
    EXPECT_EQ(Fehler(immer + "</PropertyGroup><ItemGroup><Compile Include=\"$(A)\" /></ItemGroup>"),
              "Der Wert, in den $(A) eingesetzt wird, ist zu lang.");
    // What doesn't matter for the answer isn't looked at.
    EXPECT_EQ(Fehler("<PropertyGroup><V>$([System.DateTime]::Now)</V></PropertyGroup>"
                     "<Target Name=\"Nach\" AfterTargets=\"Build\"><Exec Command=\"x\" /></Target>"),
              "");
    EXPECT_EQ(Fehler("<PropertyGroup><V>$([System.DateTime]::Now)</V></PropertyGroup>"
                     "<ItemGroup><Compile Include=\"$(V).cs\" /></ItemGroup>"),
              "„$([System.DateTime]::Now)“ kann nur MSBuild berechnen.");
}

} // namespace
} // namespace Tervan::Dotnet
