/*
 * Runs a whole server in a thread of its own and talks to it through two pipes, as an editor
 * would. The fixture writes a small project into a folder, opens one page and leaves its
 * diagnostics waiting in the pipe. Frage reads up to its own answer and keeps the last
 * notification on the way in `gemeldet`, while Meldungen takes exactly the next message. A test
 * must therefore call Meldungen just where diagnostics come next, and in the order in which the
 * server sends them.
 */
#include "larix/server/Sprachserver.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "larix/server/Faerbung.h"

namespace Tervan::UI::Larix::Sprachserver {
namespace {

// Describes the project without running dotnet. It lists files whether or not they exist:
// Neu.larix and Seite.larix are named here, but SetUp doesn't write them.
class Probequelle final : public IProjektQuelle {
    TERVAN_KLASSE(Probequelle, IProjektQuelle, u"Test")
public:
    explicit Probequelle(std::u16string ordner) : ordner_(std::move(ordner)) {}
    Projektantwort Lade(const std::u16string& datei, const CancellationToken&) override {
        const auto voll = [&](const char16_t* name) { return Pfad::Verbinde(ordner_, name); };
        // The framework comes in as a reference although it is C# source, so its internal members
        // are out of reach for the pages.
        return {ProjektInfo{.ProjektDatei = datei,
                            .AssemblyName = u"Werkstatt",
                            .Referenzen = {{voll(u"Rahmenwerk.cs"), {}}},
                            .Quellen = {voll(u"Seite.cs")},
                            .LarixDateien = {voll(u"Farben.larix"), voll(u"Kachel.larix"), voll(u"Neu.larix"),
                                             voll(u"Seite.larix")}},
                {}};
    }

private:
    const std::u16string ordner_;
};

// A framework in miniature, with what the pages below use. Some details carry tests: IsPressed has
// no setter and an internal key, so it must not be proposed; Visibility has no VisibilityProperty,
// so a Setter can't name it; GetRow and SetRow make Grid.Row an attribute for other elements.
const char* const Rahmenwerk = R"(#nullable enable
namespace System {
    public class Object { } public abstract class ValueType { } public abstract class Enum : ValueType { }
    public struct Boolean { } public struct Int32 { } public struct Double { } public struct Void { }
    public sealed class String { public String(int laenge) { } } public abstract class Delegate { } public abstract class MulticastDelegate : Delegate { }
    public class Attribute { } public class EventArgs { } public delegate void EventHandler(object? sender, EventArgs e);
}
namespace System.Collections.Generic { public class List<T> { public void Add(T item) { } } }
namespace Tervan.UI.Markup { public class ContentPropertyAttribute : System.Attribute { public ContentPropertyAttribute(string name) { } } }
namespace Tervan.UI {
    public sealed class TervanProperty<T> { } public sealed class TervanPropertyKey { }
    public class TervanObject { } public class Visual : TervanObject { } public class UIElement : Visual { }
    public enum Visibility { Visible, Hidden }
    public class FrameworkElement : UIElement {
        public static readonly TervanProperty<object?> DataContextProperty;
        public object? DataContext { get; set; }
        public Visibility Visibility { get; set; }
        public ResourceDictionary Resources { get; }
    }
    public class ResourceDictionary { public const int MaxEingebunden = 9; }
    public sealed class Style { }
}
namespace Tervan.UI.Media { public abstract class Brush { } public class SolidColorBrush : Brush { } public struct Color { } }
namespace Tervan.UI.Bindung { public class Binding<TSource, TTarget> { public const int MaxAncestorLevel = 9; } }
namespace Tervan.UI.Layout {
    [Markup.ContentProperty("Children")] public class Grid : FrameworkElement {
        public System.Collections.Generic.List<UIElement> Children { get; }
        public static readonly TervanProperty<int> RowProperty;
        public static int GetRow(TervanObject element) => 0;
        public static void SetRow(TervanObject element, int wert) { }
    }
}
namespace Tervan.UI.Controls {
    public abstract class Control : FrameworkElement { }
    public class Button : Control {
        /// <summary>What stands on it; see <see cref="P:Tervan.UI.Controls.Button.IsPressed"/>.</summary>
        public string Content { get; set; }
        public static readonly TervanProperty<string> ContentProperty;
        public Media.Brush? Background { get; set; }
        public static readonly TervanProperty<Media.Brush?> BackgroundProperty;
        public static readonly TervanProperty<bool> IsPressedProperty;
        internal static readonly TervanPropertyKey IsPressedPropertyKey;
        public bool IsPressed { get; }
        public event System.EventHandler Click;
    }
}
)";

const std::string Kopf = R"(xmlns="urn:tervan:larix" xmlns:x="urn:tervan:larix:x" xmlns:w="using:Werkstatt")";
const std::string Seite = "<Grid x:Class=\"Werkstatt.Seite\" " + Kopf + R"( x:DataType="w:Kunde">
  <Grid.Resources>
    <ResourceDictionary>
      <ResourceDictionary.MergedDictionaries><ResourceDictionary Source="Farben.larix" /></ResourceDictionary.MergedDictionaries>
    </ResourceDictionary>
  </Grid.Resources>
  <Button x:Name="Los" Grid.Row="1" Content="{Binding Name}" Background="{StaticResource Rand}" Click="Klick" />
  <Button Content="{Binding Content, ElementName=Los}" />
  <w:Kachel Visibility="Hidden" />
</Grid>
)";

/// A client of a whole server with a small project. Places are given as a piece of the page with "|".
class SprachserverTest : public Probeordner {
protected:
    // The files have to be there before the server starts and is told of the folder. The page is
    // opened last, so each test begins with its diagnostics, for version 1, still to be read.
    void SetUp() override {
        Probeordner::SetUp();
        Schreibe(u"Rahmenwerk.cs", Rahmenwerk);
        Schreibe(u"Werkstatt.csproj", "");
        Schreibe(u"Seite.cs", R"(namespace Werkstatt {
    public partial class Seite {
        void Klick(object? sender, System.EventArgs e) { Los.Content = Name(Farben.Schluessel.Rand); }
    }
    public class Kunde { public string Name { get; set; } public Kunde Nachbar { get; set; } }
})");
        Schreibe(u"Farben.larix", "<ResourceDictionary x:Class='Werkstatt.Farben' " + Kopf +
                                      ">\n  <SolidColorBrush x:Key='Rand' />\n</ResourceDictionary>");
        Schreibe(u"Kachel.larix", "<Grid x:Class='Werkstatt.Kachel' " + Kopf + " />");
        // The server reads where `hin` comes out and writes where `her` goes in.
        server.emplace(hin.Ausgang, her.Eingang, RpcOptionen{}, Neu<Probequelle>(ordner));
        faden = std::thread([this] { ergebnis = server->Lauf(); });
        // The options are an array instead of an object, which the server has to bear. No
        // capabilities are named, so proposals come as plain text and not as snippets.
        Frage(u"initialize",
              R"({"rootUri":")" + NachUtf8(Dateiuri::Von(ordner)) + R"(","initializationOptions":[]})");
        Oeffne(Seite);
    }
    // Closing the pipe ends the server's input, which lets Lauf return. Without it join would wait
    // forever. The folder goes last, when the server no longer reads from it.
    void TearDown() override {
        hin.Eingang->Schliesse();
        faden.join();
        Probeordner::TearDown();
    }

    void Sende(Json nachricht) {
        nachricht.Setze(u"jsonrpc", u"2.0");
        Global::NachrichtenSchreiber(hin.Eingang).Schreibe(nachricht.Schreibe());
    }
    /// Keeps what the server tells meanwhile.
    Json Frage(const std::u16string& methode, std::string_view parameter) {
        Sende(Json::Objekt{{u"id", ++id}, {u"method", methode}, {u"params", Json::Lies(parameter)}});
        // Whatever carries another id is a notification. It is used up here: diagnostics that
        // arrive before the answer can't be read by Meldungen afterwards, and `gemeldet` holds
        // just the latest. An error is returned in place of the result, so that tests can look at
        // its message.
        while (true) {
            Json antwort = Json::Lies(leser.Lies().Inhalt);
            if (antwort[u"id"] == Json(id))
                return antwort[u"error"].IstDa() ? antwort[u"error"] : antwort[u"result"];
            gemeldet = antwort[u"params"];
        }
    }
    // Sends version 1 and the same address again and again, without closing in between; the server
    // has to take the new text in place of the old. `text` is kept because An looks for places in
    // it.
    void Oeffne(const std::string& neu) {
        text = neu;
        Sende(Json::Objekt{
            {u"method", u"textDocument/didOpen"},
            {u"params", NachJson(Lsp::DidOpenTextDocumentParams{{Uri(), u"larix", 1, VonUtf8(text)}})}});
    }
    /// The diagnostics that follow the last change.
    std::string Meldungen() {
        // Waits for one message and takes it for diagnostics. The codes are joined with a space
        // after each, as in "LX0102 ", and an empty string means that the page has no diagnostics.
        gemeldet = Json::Lies(leser.Lies().Inhalt)[u"params"];
        std::string alle;
        for (const Json& d : gemeldet[u"diagnostics"].AlsListe())
            alle += NachUtf8(*d[u"code"].AlsText()) + " ";
        return alle;
    }
    std::u16string Uri(std::u16string_view name = u"Seite.larix") const { return Dateiuri::Von(In(name)); }

    // Asks about a place in the page opened last. For "Con|tent" it looks for "Content" and adds 3
    // to where that begins. The first match counts, so the piece must be long enough to be the
    // only one or the first. `mehr` is raw JSON that begins with a comma.
    Json An(const std::u16string& methode, const std::string& stelle, const std::string& mehr = {}) {
        const size_t strich = stelle.find('|');
        const size_t ort = text.find(stelle.substr(0, strich) + stelle.substr(strich + 1));
        EXPECT_NE(ort, text.npos) << stelle;
        // The offset was counted in UTF-8 but is used in UTF-16, so the page has to be plain ASCII
        // up to this place.
        const auto p = Schnappschuss(VonUtf8(text), 0, 0).Position(ort + strich);
        return Frage(methode, R"({"textDocument":{"uri":")" + NachUtf8(Uri()) + R"("},"position":{"line":)" +
                                  std::to_string(p.Line) + R"(,"character":)" + std::to_string(p.Character) +
                                  "}" + mehr + "}");
    }
    /// Puts a piece into the page and asks what can follow it.
    std::vector<std::string> Vorschlaege(const std::string& stueck) {
        std::string neu = Seite;
        // The piece gets a line of its own before the button Los, inside the Grid. What follows it
        // is the rest of a complete page, so a half tag is tested as it stands while someone types
        // in the middle.
        Oeffne(neu.insert(neu.find("  <Button x:Name"), stueck + "\n"));
        std::vector<std::string> namen;
        const Json liste = An(u"textDocument/completion", stueck + "|\n");
        for (const Json& item : liste[u"items"].AlsListe())
            namen.push_back(NachUtf8(*item[u"label"].AlsText()));
        return namen;
    }

    // `hin` leads to the server and `her` back from it. Both stand before the reader and the
    // server, which use them, so they are made earlier and destroyed later.
    Rohr hin, her;
    Global::NachrichtenLeser leser{her.Ausgang};
    // Can't be made before SetUp, since it needs the folder and its project.
    std::optional<Sprachserver> server;
    std::thread faden;
    int32_t ergebnis = -1, id = 0;
    std::string text;
    Json gemeldet;
};

TEST_F(SprachserverTest, MeldetFehlerBeimTippen) {
    EXPECT_EQ(Meldungen(), "");
    EXPECT_EQ(gemeldet[u"version"], Json(1));
    // Werkstatt has no type named Fehlt.
    Oeffne("<Grid x:Class='Werkstatt.Seite' " + Kopf + ">\n<w:Fehlt /></Grid>");
    EXPECT_EQ(Meldungen(), "LX0102 ");
    // In "<w:Fehlt" the name begins at 1, behind the bracket, and its 7 characters end before 8.
    EXPECT_EQ(gemeldet[u"diagnostics"].AlsListe()[0][u"range"],
              NachJson(Lsp::Range{{1, 1}, {1, 8}})); // with its prefix
    // The page was never written to the folder, so closing it leaves nothing to check. Its
    // diagnostics must be withdrawn with an empty list, and without a version, as the page is no
    // longer open.
    Sende(Json::Objekt{{u"method", u"textDocument/didClose"},
                       {u"params", Json::Objekt{{u"textDocument", Json::Objekt{{u"uri", Uri()}}}}}});
    EXPECT_EQ(Meldungen(), "");
    EXPECT_FALSE(gemeldet[u"version"].IstDa());
}

TEST_F(SprachserverTest, BeschreibtUndFindetNamen) {
    // A null answer has no contents, and so turns into "nichts".
    const auto hover = [&](const char* stelle) {
        return NachUtf8(
            An(u"textDocument/hover", stelle)[u"contents"][u"value"].AlsText().value_or(u"nichts"));
    };
    // The cref in the source names the property in full; the hover shortens it to its type and
    // name.
    EXPECT_EQ(hover("Con|tent=\"{Binding Name"),
              "```csharp\npublic string Tervan.UI.Controls.Button.Content { get; set; }\n```\n\n"
              "What stands on it; see `Button.IsPressed`.");
    EXPECT_EQ(hover("ElementName=L|os"), "```csharp\nx:Name Los : Tervan.UI.Controls.Button\n```");
    // Rand isn't in the page itself but in the dictionary that it merges, which is why the file is
    // named.
    EXPECT_EQ(hover("StaticResource Ra|nd"),
              "```csharp\nRessource Rand : Tervan.UI.Media.SolidColorBrush\n```\n\nAus Farben.larix.");
    // The end of the first line, behind the closing bracket, where no name stands.
    EXPECT_EQ(hover("|\n"), "nichts");

    // Takes the first location and reduces it to file name and start, for the folder differs from
    // run to run.
    const auto definition = [&](const char* stelle) {
        const Json ort = An(u"textDocument/definition", stelle)[0];
        return NachUtf8(Pfad::Name(ort[u"uri"].AlsText().value_or(u""))) + ":" +
               ort[u"range"][u"start"].Schreibe();
    };
    EXPECT_EQ(definition("ElementName=L|os"), R"(Seite.larix:{"line":6,"character":18})");
    EXPECT_EQ(definition("StaticResource Ra|nd"), R"(Farben.larix:{"line":1,"character":26})");
    EXPECT_EQ(definition("Click=\"Kl|ick"), R"(Seite.cs:{"line":2,"character":13})");
    EXPECT_EQ(definition("{Binding Na|me"), R"(Seite.cs:{"line":4,"character":39})");

    std::string halb = Seite;
    Oeffne(halb.insert(halb.rfind("</Grid>"), "<Button>"));
    EXPECT_EQ(definition("ElementName=L|os"), R"(Seite.larix:{"line":6,"character":18})");
    // The half tag runs into the one for Kachel. Stelle works with all findings here and not with
    // a mended tag.
    halb = Seite;
    Oeffne(halb.insert(halb.find("  <w:Kachel"), "  <Soli\n"));
    EXPECT_EQ(hover("So|li"), "nichts") << "rather than what follows";

    Oeffne("<Button x:Class='A.B' " + Kopf +
           "\nContent='{Binding Content, RelativeSource={RelativeSource AncestorType=Button}}' />");
    EXPECT_EQ(An(u"textDocument/hover", "AncestorType=But|ton")[u"range"].Schreibe(),
              R"({"start":{"line":1,"character":71},"end":{"line":1,"character":77}})");
}

TEST_F(SprachserverTest, SchlaegtVorWasPasst) {
    using Namen = std::vector<std::string>;
    // Wants each name exactly once, so a proposal made twice fails, while further names do no
    // harm.
    const auto enthaelt = [](const Namen& alle, const Namen& gesucht) {
        return std::ranges::all_of(gesucht, [&](const auto& n) { return std::ranges::count(alle, n) == 1; });
    };
    EXPECT_TRUE(enthaelt(Vorschlaege("<"), {"Grid.Children", "Style", "Button", "w:Kunde"}));
    // The prefix is declared in the unfinished piece itself and must count at once.
    EXPECT_TRUE(enthaelt(Vorschlaege("<Grid xmlns:s='using:System'><s:"), {"s:Int32", "s:String"}));
    // Of the elements still open, an end tag can close just the innermost one, the Grid.
    EXPECT_EQ(Vorschlaege("</"), (Namen{"Grid"}));
    const Namen attribute = Vorschlaege("<Button Content='1' ");
    EXPECT_TRUE(enthaelt(attribute, {"x:Name", "Background", "Click", "Grid.Row"}));
    // Content is already set on this button, IsPressed can't be written, and x:Class has no place
    // below the root.
    for (const char* nicht : {"Content", "IsPressed", "x:Class"})
        EXPECT_EQ(std::ranges::count(attribute, nicht), 0) << nicht;

    // Here the whole list is compared, with its order. What has been typed doesn't filter it:
    // after "V" Hidden comes too, and after "w:Ku" also w:Farben, for narrowing down is left to
    // the client. Directly behind a finished value, without a space, there is nothing to propose.
    const std::pair<const char*, Namen> faelle[] = {
        {"<Button Visibility='V", {"Visible", "Hidden"}},
        {"<Button Content='1'", {}},
        {"<Button Click='K", {"Klick"}},
        {"<Button Content='{",
         {"Binding", "StaticResource", "DynamicResource", "TemplateBinding", "RelativeSource", "x:Null",
          "x:Static", "x:Reference"}},
        {"<Button Content='{Binding Nachbar.", {"Name", "Nachbar"}},
        {"<Button Content='{Binding Name, Mode=", {"OneWay", "TwoWay", "OneTime", "OneWayToSource"}},
        {"<Button Content='{Binding Content, ElementName=", {"Los"}}, // which stands further down
        {"<Button Background='{StaticResource ", {"Rand"}},
        {"<Style TargetType='Button'><Setter Property='P",
         {"Content", "Background", "DataContext", "Grid.Row"}},
        {"<Style TargetType='Button'><Setter Property='Grid.", {"Grid.Row"}},
        {"<Style TargetType='Button'><Setter Property='Background' Value='{StaticResource ", {"Rand"}},
        {"<Halb\n<Button Background='{StaticResource ", {"Rand"}},
        {"<Button Grid.", {"Grid.Row"}},
        {"<ResourceDictionary.MergedDictionaries><ResourceDictionary S",
         {"x:Name", "x:Key", "x:DataType", "Source"}},
        {"<w:Ku", {"w:Farben", "w:Kachel", "w:Kunde", "w:Seite"}},
        {"<Grid x:DataType='w:Ku", {"w:Farben", "w:Kachel", "w:Kunde", "w:Seite"}},
        {"<Button Tag='{x:St", {"x:Null", "x:Static", "x:Reference"}},
        {"<Button Content='{RelativeSource ",
         {"Self", "TemplatedParent", "FindAncestor", "AncestorType=", "AncestorLevel="}},
    };
    for (const auto& [stueck, soll] : faelle)
        EXPECT_EQ(Vorschlaege(stueck), soll) << stueck;
}

/// After a proposal the user types on where the value goes.
TEST_F(SprachserverTest, SetztAttributeSoEinDassManWeitertippt) {
    // Visi and Mo already have an equals sign behind them, Cont doesn't. The first two must get
    // the bare name, or the sign would be there twice; Cont gets sign and quote, up to where the
    // value begins.
    Oeffne("<Button " + Kopf + " Visi='Hidden' Tag='{Binding A, Mo=TwoWay}' Cont />");
    const auto eingesetzt = [&](const char* stelle, std::u16string_view name) {
        const Json liste = An(u"textDocument/completion", stelle);
        for (const Json& item : liste[u"items"].AlsListe())
            if (item[u"label"].AlsText() == name)
                return NachUtf8(*item[u"textEdit"][u"newText"].AlsText());
        return std::string("nichts");
    };
    EXPECT_EQ(eingesetzt("Cont|", u"Content"), "Content=\"");
    EXPECT_EQ(eingesetzt("Visi|", u"Visibility"), "Visibility");
    EXPECT_EQ(eingesetzt("Mo|=", u"Mode="), "Mode");
}

/// Half a tag takes only its own colours away.
TEST_F(SprachserverTest, FaerbtAuchWasNichtFertigIst) {
    const auto farben = [&] {
        std::string alle;
        const Json antwort = Frage(u"textDocument/semanticTokens/full",
                                   R"({"textDocument":{"uri":")" + NachUtf8(Uri()) + R"("}})");
        const auto daten = antwort[u"data"].AlsListe();
        // The protocol packs each token into five numbers, of which the fourth is the index of its
        // type. The first letter of the type's name stands for the token, which keeps the expected
        // text short.
        for (size_t i = 3; i < daten.size(); i += 5)
            alle += *NachUtf8(Faerbung::Legende().TokenTypes.at(*daten[i].AlsGanzzahl<size_t>())).begin();
        return alle;
    };
    const std::string anfang = "<Grid x:Class='Werkstatt.Seite' " + Kopf + ">\n<Button x:Name='a' ";
    Oeffne(anfang + "Grid.Row='1' Content='{Binding X}'></Button>\n</Grid>");
    // Grid with x:Class and two namespaces, Button with what it has, the two end tags
    EXPECT_EQ(farben(), "ckckkckvcppkcc");
    Oeffne(anfang + "></Button>\n<But\n</Grid>");
    // The two end tags follow directly on each other in the result: "<But" adds nothing and costs
    // its neighbours nothing.
    EXPECT_EQ(farben(), "ckckkckvcc");
    Oeffne(anfang + "></Button>\n<neu:A /></Grid>"); // xmlns:neu follows
    // One letter more than before, between the end tags: the prefix gets its colour although it
    // isn't declared yet.
    EXPECT_EQ(farben(), "ckckkckvcnc");
}

TEST_F(SprachserverTest, BenenntUeberallUm) {
    // Gives the message, if there is one, and then file and line of each edit. These lines count
    // from 0, while the server's messages count from 1: "Zeile 3" in Seite.cs is the line that
    // shows here as 2.
    const auto um = [&](const char* stelle, const std::string& name) {
        const Json antwort = An(u"textDocument/rename", stelle, R"(,"newName":")" + name + "\"");
        std::string text = NachUtf8(antwort[u"message"].AlsText().value_or(u""));
        for (const auto& [uri, edits] : antwort[u"changes"].AlsObjekt())
            for (const Json& edit : edits.AlsListe())
                text += NachUtf8(Pfad::Name(uri)) + ":" +
                        std::to_string(*edit[u"range"][u"start"][u"line"].AlsGanzzahl()) + " ";
        return text;
    };
    // The declaration, the ElementName in the page and the use in Klick.
    EXPECT_EQ(um("x:Name=\"L|os", "Start"), "Seite.larix:6 Seite.larix:7 Seite.cs:2 ");
    EXPECT_EQ(um("StaticResource R|and", "Farbe"), "Farben.larix:1 Seite.larix:6 Seite.cs:2 ");
    // Without the spaces this is the old name, so there are neither edits nor a message.
    EXPECT_EQ(um("x:Name=\"L|os", " Los "), "");
    EXPECT_EQ(um("x:Name=\"L|os", "class"), "„class“ ist kein gültiger C#-Bezeichner.");
    EXPECT_EQ(um("x:Name=\"L|os", "Klick"),
              "„Klick“ kollidiert mit einem Mitglied der Klasse Werkstatt.Seite.");
    // The class Seite doesn't declare Children itself but gets it from Grid, its root element.
    EXPECT_EQ(um("x:Name=\"L|os", "Children"),
              "„Children“ kollidiert mit einem Mitglied der Klasse Werkstatt.Seite.");
    // Klick uses Los and has a parameter named sender, which would hide the renamed field there.
    EXPECT_EQ(um("x:Name=\"L|os", "sender"),
              "In Seite.cs, Zeile 3, ist „sender“ schon ein Parameter oder eine lokale Variable.");
    // In C# a member can't have the name of the class that it stands in.
    EXPECT_EQ(um("StaticResource R|and", "Schluessel"),
              "„Schluessel“ kollidiert mit einem Mitglied der Klasse Schluessel.");
    EXPECT_EQ(um("<But|ton", "A"), "Umbenennen lässt sich nur ein x:Name oder ein Ressourcenschlüssel.");

    // An editor has C# open, and hasn't saved it.
    Sende(Json::Objekt{
        {u"method", u"textDocument/didOpen"},
        {u"params",
         Json::Objekt{{u"textDocument", Json::Objekt{{u"uri", Uri(u"Seite.cs")},
                                                     {u"languageId", u"csharp"},
                                                     {u"version", 1},
                                                     {u"text", VonUtf8("\n" + Lies(u"Seite.cs"))}}}}}});
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(um("x:Name=\"L|os", "Start"), "Seite.larix:6 Seite.larix:7 Seite.cs:3 ");
        EXPECT_NE(gemeldet[u"uri"], Json(Uri(u"Seite.cs"))) << "it is no page";
    }
    Sende(
        Json::Objekt{{u"method", u"textDocument/didClose"},
                     {u"params", Json::Objekt{{u"textDocument", Json::Objekt{{u"uri", Uri(u"Seite.cs")}}}}}});

    std::string neu = Seite;
    Oeffne(neu.replace(neu.find(" ElementName"), 1, "\n "));
    EXPECT_EQ(um("x:Name=\"L|os", "Start"), "Seite.larix:6 Seite.larix:8 Seite.cs:2 ");
    Oeffne(neu.replace(neu.find("ElementName=Los"), 15, "ElementName=L&#111;s"));
    EXPECT_EQ(um("x:Name=\"L|os", "Start"),
              "In Seite.larix, Zeile 9, ist „Los“ mit Entitäten oder „\\“ geschrieben.");
    neu = Seite;
    // The new key stands in the page's own dictionary, so after the rename the reference would
    // find this brush and not the one from Farben.larix.
    Oeffne(neu.insert(neu.find("    </ResourceDictionary>"), "<SolidColorBrush x:Key=\"Farbe\" />\n"));
    EXPECT_EQ(um("StaticResource R|and", "Farbe"),
              "In Seite.larix gilt schon ein anderer Schlüssel „Farbe“.");
    Oeffne(Seite);
    // Two pages now share one x:Class, and with it the C# code, so a rename in one would break the
    // other. Type 1 in the message below means that the file was created.
    Schreibe(u"Neu.larix", Seite); // a copy to begin with
    Sende(Json::Objekt{
        {u"method", u"workspace/didChangeWatchedFiles"},
        {u"params",
         Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", Uri(u"Neu.larix")}, {u"type", 1}}}}}}});
    EXPECT_EQ(um("x:Name=\"L|os", "Start"),
              "Auch Neu.larix hat die x:Class „Werkstatt.Seite“. Erst braucht eine der beiden Seiten eine "
              "eigene, denn der C#-Code gehört zu beiden.");
    // The page ends before its tags are closed. The server isn't told of this change, yet the
    // answer must take it into account: where Rand occurs in a page that can't be read in full, a
    // reference could be missed.
    Schreibe(u"Kachel.larix", "<Grid x:Class='Werkstatt.Kachel' " + Kopf + "><Button Background='Rand'>");
    EXPECT_EQ(um("StaticResource R|and", "Farbe"),
              "Kachel.larix enthält „Rand“, lässt sich aber nicht übersetzen; erst muss diese Seite fertig "
              "sein.");
}

TEST_F(SprachserverTest, SagtWennEineSeiteZuGrossIst) {
    std::string felder, attribute;
    // A to T makes 20 properties for K and as many attributes for each use of it.
    for (char name = 'A'; name <= 'T'; name++) {
        felder += std::string(" public int ") + name + " { get; set; }";
        attribute += std::string(" ") + name + "='1'";
    }
    Schreibe(u"Seite.cs", Lies(u"Seite.cs") + "namespace Werkstatt { public class K : Tervan.UI.UIElement {" +
                              felder + " } }");
    Sende(Json::Objekt{
        {u"method", u"workspace/didChangeWatchedFiles"},
        {u"params",
         Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", Uri(u"Seite.cs")}, {u"type", 2}}}}}}});
    std::string neu = "<Grid x:Class='Werkstatt.Seite' " + Kopf + "><Button x:Name='Los' />";
    // 9600 elements with 20 attributes each are 192,000 attributes. The reference to Los comes
    // behind them, where the search no longer reaches, so the rename has to refuse instead of
    // leaving it out.
    for (int i = 0; i < 9'600; i++)
        neu += "<w:K" + attribute + "/>";
    Oeffne(neu + "<Button Content='{Binding Content, ElementName=Los}' /></Grid>");
    EXPECT_EQ(An(u"textDocument/rename", "x:Name='L|os", R"(,"newName":"Start")")[u"message"],
              Json(u"Seite.larix ist so gross, dass nicht alle Verweise gefunden werden."));
    // The page itself is told too, in its diagnostics, that it is too large.
    EXPECT_EQ(Meldungen(), "LX9001 ");
}

TEST_F(SprachserverTest, BemerktGeaenderteQuellen) {
    EXPECT_EQ(Meldungen(), "");
    std::string quelle = Lies(u"Seite.cs");
    // The first "Klick" is the method's name, so the Click in the open page now leads nowhere.
    Schreibe(u"Seite.cs", quelle.replace(quelle.find("Klick"), 5, "Druck"));
    // The null in the list has to be passed over without losing the entry after it. Type 2 means
    // changed.
    Sende(Json::Objekt{
        {u"method", u"workspace/didChangeWatchedFiles"},
        {u"params", Json::Objekt{{u"changes", Json::Liste{nullptr, Json::Objekt{{u"uri", Uri(u"Seite.cs")},
                                                                                {u"type", 2}}}}}}});
    // The page wasn't touched: a change in a C# file alone has to bring new diagnostics for it.
    EXPECT_NE(Meldungen(), "");
}

TEST_F(SprachserverTest, NenntQuellenDieZuVielKosten) {
    EXPECT_EQ(Meldungen(), "");
    std::string quelle = "enum E { ";
    // Grows by two characters a round up to half of MaxQuelle, as one enum with a great many tiny
    // members.
    while (quelle.size() < Projektbau::MaxQuelle / 2)
        quelle += "a,";
    Schreibe(u"Seite.cs", quelle + "}");
    Sende(Json::Objekt{
        {u"method", u"workspace/didChangeWatchedFiles"},
        {u"params",
         Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", Uri(u"Seite.cs")}, {u"type", 2}}}}}}});
    // More codes may follow, since without Seite.cs the page lacks Klick and Kunde. The cause has
    // to come first.
    EXPECT_TRUE(Meldungen().starts_with("LX9001 "));
    EXPECT_EQ(
        gemeldet[u"diagnostics"].AlsListe()[0][u"message"],
        Json(u"Das Projekt wird ohne diese Dateien geprüft, denn sie zu lesen kostet zu viel: Seite.cs."));
}

TEST_F(SprachserverTest, PrueftGeschlosseneSeitenBisSieWegSind) {
    EXPECT_EQ(Meldungen(), "");
    // `art` is the protocol's kind of change: 1 for created, 3 for deleted.
    const auto melde = [&](int32_t art) {
        Sende(Json::Objekt{
            {u"method", u"workspace/didChangeWatchedFiles"},
            {u"params", Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", Uri(u"Neu.larix")},
                                                                           {u"type", art}}}}}}});
    };
    // This page is never opened, so its diagnostics can come just from the check of closed pages.
    Schreibe(u"Neu.larix", "<Grid x:Class='Werkstatt.Neu' " + Kopf + "><Button Fehlt='1' /></Grid>");
    melde(1);
    EXPECT_NE(Meldungen(), "");
    // The file has to be gone before the server hears of it, or it would be checked once more.
    Loesche(In(u"Neu.larix"));
    melde(3);
    // An empty list for the page's address clears what the client still shows for it.
    EXPECT_EQ(Meldungen(), "");
    EXPECT_EQ(gemeldet[u"uri"], Json(Uri(u"Neu.larix")));
}

/// Clients escape more in addresses than is needed, and take both for the same file.
TEST_F(SprachserverTest, BehaeltFehlerGeschlossenerSeitenWieAuchImmerSieHeissen) {
    EXPECT_EQ(Meldungen(), "");
    const std::string seite = "<Grid x:Class='Werkstatt.Neu' " + Kopf + "><Button Fehlt='1' /></Grid>";
    Schreibe(u"Neu.larix", seite);
    const std::u16string eine = Uri(u"Neu.larix");
    std::u16string andere = eine;
    // %4E is the escaped N, so both addresses mean Neu.larix although the strings differ.
    andere.replace(andere.rfind(u'N'), 1, u"%4E");
    const auto melde = [&](const char16_t* methode, Json parameter) {
        Sende(Json::Objekt{{u"method", methode}, {u"params", std::move(parameter)}});
    };
    melde(u"workspace/didChangeWatchedFiles",
          Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", eine}, {u"type", 1}}}}});
    EXPECT_EQ(Meldungen(), "LX0200 ");
    melde(u"textDocument/didOpen",
          NachJson(Lsp::DidOpenTextDocumentParams{{andere, u"larix", 1, VonUtf8(seite)}}));
    // Opening the page under the other address takes two messages. The diagnostics are first
    // withdrawn under the address they were reported with, then reported under the new one;
    // otherwise the client would show them twice.
    EXPECT_EQ(Meldungen(), "");
    EXPECT_EQ(gemeldet[u"uri"], Json(eine));
    EXPECT_EQ(Meldungen(), "LX0200 ");
    EXPECT_EQ(gemeldet[u"uri"], Json(andere));
    melde(u"textDocument/didClose", Json::Objekt{{u"textDocument", Json::Objekt{{u"uri", andere}}}});
    // The same exchange backwards: the open page's diagnostics go, and as the file is still on
    // disk, the check of closed pages reports its error again.
    EXPECT_EQ(Meldungen(), "");
    EXPECT_EQ(Meldungen(), "LX0200 ");
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
