/*
 * Checks the markup tools, the examples in the guide and the preview requests. The tools are plain
 * functions over text, so their tests apply the changes and compare whole strings. The preview
 * tests share a fixture that plays the host: each question goes to the replaceable function
 * antworte, and an answer of nothing makes that host dead. Setze changes the open document and
 * marks the previews, but the host gets the new text only when Leerlauf runs, so tests that ask
 * about a point call it first.
 */
#include "larix/server/vorschau/Vorschauen.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Textdatei.h"
#include "basis/fehler/Meldung.h"
#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/server/Verbindung.h"
#include "larix/server/vorschau/Ablage.h"

#include <ranges>

namespace Tervan::UI::Larix::Sprachserver {
namespace {

using Designer::VorschauInhalt;
using Designer::VorschauKopf;
using Designer::Protokoll::Glied;
using Designer::Protokoll::Kachel;

// The order of the members matters, since Text is built from Stuecke. The string itself isn't
// copied here and has to outlive the object.
struct Markup {
    explicit Markup(std::u16string_view text) : Stuecke(XmlZerleger::Zerlege(text)), Text{text, Stuecke} {}
    const std::vector<Stueck> Stuecke;
    const Markuptext Text;
    // Gives the first occurrence, so the tests search for a tag's name with the space behind it:
    // "B " finds the tag and not the B of "{Binding X}".
    size_t An(std::u16string_view name) const { return Text.Text.find(name); }
};

// Works from the back to the front, so that the offsets of the changes still to come stay right.
// Of two insertions at the same offset, the later one in the list ends up in front.
std::u16string Nach(std::u16string text, std::vector<Aenderung> aenderungen) {
    std::ranges::stable_sort(aenderungen, std::greater(), &Aenderung::Von);
    for (const Aenderung& a : aenderungen)
        text.replace(a.Von, a.Bis - a.Von, a.Neu);
    return text;
}

// Offset 1 is the first character of the tag's name in each case. No expected text means that the
// call has to refuse.
TEST(Attributsetzer, SetztUndEntfernt) {
    struct Fall {
        std::u16string Vorher, Name;
        OptText Wert;
        OptText Nachher;
    };
    // The quotes in use are kept and decide what is escaped: between single quotes the apostrophe
    // becomes an entity and the double quote stays. Tab and line break are written as character
    // references, because XML would turn them into spaces in an attribute. Removing takes the
    // space before the attribute with it, and removing what isn't there is no failure.
    const Fall faelle[] = {
        {u"<A />", u"B", u"1", u"<A B=\"1\" />"},
        {u"<A\n  C='2'\n>", u"C", u"'\"<", u"<A\n  C='&apos;\"&lt;'\n>"},
        {u"<A B=\"1\" C=\"2\"/>", u"B", std::nullopt, u"<A C=\"2\"/>"},
        {u"<A/>", u"B", std::nullopt, u"<A/>"},
        {u"<A/>", u"x:B.C", u"\t\n", u"<A x:B.C=\"&#9;&#10;\"/>"},
        {u"<A/>", u"B.", u"1", std::nullopt},
        {u"<A/>", u"B", u"\v", std::nullopt}, // no document can hold it
        {u"<A B=\"1", u"B", u"2", std::nullopt},
        {u"<A B=\"1\" <C>", u"D", u"2", std::nullopt},
    };
    for (const Fall& f : faelle) {
        const auto a = Attributsetzer::Setze(Markup(f.Vorher).Text, 1, f.Name, f.Wert);
        EXPECT_EQ(a ? OptText(Nach(f.Vorher, {*a})) : std::nullopt, f.Nachher) << NachUtf8(f.Vorher);
    }
}

TEST(Verschieber, RechnetMitZahlenAllein) {
    const std::u16string text = u"<c:Canvas.Children><B Canvas.Left=\"10\" /><D Canvas.Left=\"{Binding X}\"/>"
                                u"</c:Canvas.Children>";
    const Markup markup(text);
    // 10 and 5.5 make 15.5, which is written as 16; the missing Canvas.Top counts from 0 and
    // becomes 3. The element lies in a property element with a prefix and still counts as a child
    // of the Canvas.
    EXPECT_EQ(Nach(text, *Verschieber::Verschiebe(markup.Text, markup.An(u"B "), 5.5, 3)),
              u"<c:Canvas.Children><B Canvas.Left=\"16\" Canvas.Top=\"3\" /><D Canvas.Left=\"{Binding X}\"/>"
              u"</c:Canvas.Children>");
    EXPECT_FALSE(Verschieber::Verschiebe(markup.Text, markup.An(u"D "), 5, 5)) << "a binding stays";
    // This offset is the property element itself, which has no position of its own.
    EXPECT_FALSE(Verschieber::Verschiebe(markup.Text, markup.An(u"c:"), 5, 5));
    // Halves round away from zero, a small negative number gives "0" without a sign, and large
    // values stop at a million.
    for (const auto& [zahl, erwartet] :
         {std::pair(2.5, u"3"), {-2.5, u"-3"}, {-0.4, u"0"}, {1e9, u"1000000"}})
        EXPECT_EQ(Verschieber::Zahl(zahl), erwartet);
}

// Width and height are decided separately: a bound side stays while the other is set, and only if
// both are bound is there nothing to do and the call refuses.
TEST(Verschieber, LaesstBindungenStehen) {
    // A value can also stand in a property element. Plain text there is replaced in place, 5 by
    // 50, while an element in it counts as a binding.
    const std::tuple<std::u16string, OptText> faelle[] = {
        {u"<A Width=\"{Binding B}\"/>", u"<A Width=\"{Binding B}\" Height=\"20\"/>"},
        {u"<A Width=\"{Binding B}\" Height=\"{Binding B}\"/>", std::nullopt},
        {u"<A><A.Width>5</A.Width></A>", u"<A Height=\"20\"><A.Width>50</A.Width></A>"},
        {u"<A Height=\"1\"><A.Width><Binding/></A.Width></A>",
         u"<A Height=\"20\"><A.Width><Binding/></A.Width></A>"},
    };
    for (const auto& [vorher, nachher] : faelle) {
        const auto neu = Verschieber::Groesse(Markup(vorher).Text, 1, 50, 20);
        EXPECT_EQ(neu ? OptText(Nach(vorher, *neu)) : std::nullopt, nachher) << NachUtf8(vorher);
    }
}

TEST(Attributsetzer, SchreibtZwischenTagsWasDortBleibt) {
    // The new value goes between the tags if it reads the same there. Text that looks like a
    // binding or begins with a space would not, so it moves to the attribute. The bracket after
    // "]]" is escaped because XML forbids that sequence in text. Without a value the old text goes
    // and the tags stay.
    const std::tuple<OptText, std::u16string> faelle[] = {
        {u"a]]>b", u"<A>a]]&gt;b</A>"},
        {u"{Binding B}", u"<A C=\"{Binding B}\"></A>"},
        {u" b", u"<A C=\" b\"></A>"},
        {std::nullopt, u"<A></A>"},
    };
    // Runs each case twice, with the old text directly in the element and inside a property
    // element.
    for (const auto& [wert, nachher] : faelle)
        for (const auto& [auf, zu] : {std::pair(u"", u""), {u"<A.C>", u"</A.C>"}}) {
            const std::u16string vorher = Verbinde(u"<A>", auf, u"alt", zu, u"</A>");
            const std::u16string neu =
                Nach(vorher, *Attributsetzer::SetzeWert(Markup(vorher).Text, 1, u"C", wert, u"C"));
            // Both forms are right: the value directly in the element, or still inside its
            // property element. For the second, 3 characters of "<A>" and 4 of "</A>" are cut from
            // the expected text, hence the 7.
            EXPECT_TRUE(neu == nachher ||
                        neu == Verbinde(u"<A>", auf, nachher.substr(3, nachher.size() - 7), zu, u"</A>"))
                << NachUtf8(neu);
        }
}

TEST(Ablage, PrueftVorgaben) {
    // Defaults are pasted into a tag as they are, so they have to be whole attributes, with
    // references and spaces as XML allows them.
    for (const char16_t* gut : {u"Width=\"1\"", u" A=\"&amp;&#x1F;\"  B-C=\"'\" "})
        EXPECT_TRUE(Ablage::GueltigeVorgabe(gut, u"L", u"T")) << NachUtf8(gut);
    // Each of these would break the tag or clash with something: a missing value, no space between
    // attributes, a bare bracket, an unknown entity, a duplicate, the name L that the caller has
    // reserved, a namespace declaration, a name for the element and an open quote.
    for (const char16_t* schlecht :
         {u"", u"A", u"A=\"1\"B=\"2\"", u"A=\"<\"", u"A=\"&x;\"", u"A=\"1\" A=\"2\"", u"L=\"1\"",
          u"xmlns:a=\"1\"", u"X:Name=\"a\"", u"A=\"1"})
        EXPECT_FALSE(Ablage::GueltigeVorgabe(schlecht, u"L", u"T")) << NachUtf8(schlecht);
}

/// Whoever begins copies them.
TEST(Anleitung, HatBeispieleOhneFehler) {
    const std::u16string wurzel = Pfad::Verbinde(Programmordner(), u"../../../../"),
                         texte = Pfad::Verbinde(Programmordner(), u"../../plattform/dotnet/"),
                         anleitung = TextVon(LiesDatei(wurzel + u"larix/README.md", 1 << 20));
    // Finds the file's name in backquotes at the start of a line, followed by a comma and a space,
    // then the next fence. The rest of the fence's line is skipped, so a language may stand there.
    // The guide has to keep this form.
    const auto beispiel = [&](std::u16string_view datei) {
        const size_t von =
            anleitung.find(u'\n', anleitung.find(u"```", anleitung.find(Verbinde(u"\n`", datei, u"`, "))));
        return anleitung.substr(von + 1, anleitung.find(u"```", von) - von - 1);
    };
    auto kompilation =
        CSharp::Compilation::Create(u"Notizen", {CSharp::SyntaxTree::ParseText(beispiel(u"Fenster.cs"))},
                                    {CSharp::MetadataReference::CreateFromFile(texte + u"System.cs"),
                                     CSharp::MetadataReference::CreateFromFile(texte + u"Tervan.UI.cs")});
    std::vector<Dokument> seiten;
    std::vector<Woerterbuch> tabellen;
    // All pages are read before the first is translated, because each translation chooses from the
    // tables of all of them.
    for (const char16_t* datei : {u"Fenster.larix", u"Stile.larix"}) {
        seiten.push_back(LarixLeser::Lies(datei, beispiel(datei)));
        tabellen.push_back(Uebersetzer::LiesWoerterbuch(seiten.back(), *kompilation));
    }
    for (const Dokument& seite : seiten) {
        const Ausgabe ausgabe =
            Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(seite, tabellen), *kompilation);
        for (const DiagnoseInfo& meldung : ausgabe.Diagnosen)
            ADD_FAILURE() << NachUtf8(meldung.Text);
        // The generated code joins the compilation, so that the next page and the final check see
        // its classes.
        kompilation = kompilation->AddSyntaxTrees({CSharp::SyntaxTree::ParseText(ausgabe.Quelltext)});
    }
    // The pages, the code-behind and the generated code have to fit together. Every diagnostic
    // fails the test, whatever its severity.
    for (const CSharp::Diagnostic& meldung : kompilation->GetDiagnostics())
        ADD_FAILURE() << NachUtf8(meldung.Message);
}

// The previews, with hosts that the test plays ------------------------------------------------

class Probequelle final : public IProjektQuelle {
    TERVAN_KLASSE(Probequelle, IProjektQuelle, u"Test")
    const std::u16string ordner_;

public:
    explicit Probequelle(std::u16string ordner) : ordner_(std::move(ordner)) {}
    // Builds its answer from Seiten on each call. A test that changes the list after the project
    // was loaded also has to report the project file as changed.
    Projektantwort Lade(const std::u16string& datei, const CancellationToken&) override {
        const std::u16string texte = Pfad::Verbinde(Programmordner(), u"../../plattform/dotnet/");
        return {ProjektInfo{.ProjektDatei = datei,
                            .AssemblyName = u"P",
                            .Referenzen = {{texte + u"System.cs", {}}, {texte + u"Tervan.UI.cs", {}}},
                            .Quellen = {Pfad::Verbinde(ordner_, u"Seite.larix.cs")},
                            .LarixDateien = Seiten},
                {}};
    }
    // Uses ordner_, which is declared before it and therefore already set.
    std::vector<std::u16string> Seiten{Pfad::Verbinde(ordner_, u"Seite.larix")};
};

// Each member below refers to earlier ones: the workspace to the source, the analyser to the
// documents and the workspace, the previews to the analyser. Their order is the order of
// construction and has to stay.
class VorschauenTest : public Probeordner {
protected:
    // One object for each start of a host. What it hears is kept in the test, so it outlasts a
    // host that dies.
    class Kanal final : public Designer::IVorschauKanal {
    public:
        explicit Kanal(VorschauenTest& test) : test_(test) {}
        std::optional<VorschauInhalt> Frage(VorschauKopf kopf, std::span<const uint8_t> nutzlast) override {
            test_.fragen += kopf.Art + u' ';
            test_.gesendet = AlsZeichen(nutzlast);
            auto antwort = test_.antworte(kopf);
            // No answer stands for a crash: from now on there is a reason for the death, and the
            // previews treat this host as gone.
            if (!antwort)
                tot_ = u"Kaputt.";
            return antwort;
        }
        const OptText& TotGrund() const override { return tot_; }
        void Schliesse() override {}

    private:
        VorschauenTest& test_;
        OptText tot_;
    };

    // The page's file stays empty on disk, because its text comes from the open document. Karte is
    // there as a page with its own content, for the test that pastes markup.
    void SetUp() override {
        Probeordner::SetUp();
        Schreibe(u"P.csproj", "<Project Sdk=\"Microsoft.NET.Sdk\" />");
        Schreibe(u"Seite.larix", "");
        Schreibe(u"Seite.larix.cs", "namespace P {\n    public partial class Seite {\n    }\n"
                                    "    public class Karte : Tervan.UI.Controls.UserControl { }\n}\n");
        Setze(u"<Canvas />", true);
    }
    void Setze(const std::u16string& inhalt, bool erstmals = false) {
        text =
            u"<UserControl x:Class=\"P.Seite\" xmlns=\"urn:tervan:larix\" xmlns:x=\"urn:tervan:larix:x\">\n" +
            inhalt + u"\n</UserControl>";
        if (erstmals)
            dokumente.Oeffne({.Uri = uri, .LanguageId = u"larix", .Version = 1, .Text = text});
        else
            dokumente.Aendere({{uri, ++version}, {{.Text = text}}});
        // Only marks; a test decides with Leerlauf when the host hears of the change.
        vorschauen.MarkiereAlle();
    }
    VorschauBild Oeffne() {
        // The size is that of the picture which Bild gives. Without the consent the request would
        // be refused.
        return vorschauen.Oeffne(
            {.TextDocument = dokument, .Breite = 9, .Hoehe = 9, .Skalierung = 1, .Zugestimmt = true}, {});
    }
    // Collects what one idle run sends, in that order; an empty list means that no picture was
    // due.
    std::vector<VorschauBild> Leerlauf() {
        std::vector<VorschauBild> bilder;
        vorschauen.Leerlauf([&](const VorschauBild& bild) { bilder.push_back(bild); }, {});
        return bilder;
    }
    // The single default tile covers the 9 by 9 picture and uses all 3 bytes of the payload. Tests
    // of bad pictures replace the tiles but keep these 3 bytes.
    static VorschauInhalt Bild(std::vector<std::optional<Kachel>> kacheln = {Kachel{0, 0, 9, 9, 3}}) {
        return {{.Ok = true, .BildBreite = 9, .BildHoehe = 9, .Voll = true, .Kacheln = std::move(kacheln)},
                {1, 2, 3}};
    }
    template <typename F>
    static std::string Fehler(F&& frage) {
        // An empty string means that nothing was thrown. Other exceptions pass through and fail
        // the test.
        try {
            frage();
            return "";
        } catch (const JsonRpcFehler& fehler) {
            return fehler.what();
        }
    }

    const std::u16string uri = Dateiuri::Von(In(u"Seite.larix"));
    const Lsp::TextDocumentIdentifier dokument{uri};
    std::u16string text, fragen;
    std::string gesendet; // with the last request
    int32_t version = 1, starts = 0;
    // Answers whatever is asked with a good picture until a test puts in something else. It is
    // looked up at each question, so the change also reaches a host that is already running.
    std::function<std::optional<VorschauInhalt>(const VorschauKopf&)> antworte = [](auto&) { return Bild(); };

    Dokumentablage dokumente;
    const Ref<Probequelle> quelle = Neu<Probequelle>(ordner);
    Arbeitsbereich bereich{quelle};
    Analysator analysator{dokumente, bereich};
    // Counts each start, by which the tests see whether a host was kept or replaced.
    Vorschauen vorschauen{analysator, [this] {
                              starts++;
                              return Designer::ProzessKanal::Antwort{std::make_unique<Kanal>(*this), {}};
                          }};
};

TEST_F(VorschauenTest, FolgtDemText) {
    // The parameters are empty throughout, so this also shows that the consent is checked before
    // the document.
    EXPECT_EQ(Fehler([&] { vorschauen.Oeffne({}, {}); }),
              "Die Vorschau führt Code des Projekts aus und braucht die Zustimmung des Benutzers.");
    const VorschauBild bild = Oeffne();
    EXPECT_EQ(bild.Status, u"aktuell") << NachUtf8(bild.Meldung.value_or(u""));
    // The bytes 1, 2, 3 in Base64.
    EXPECT_EQ(bild.Kacheln.at(0).Png, u"AQID");
    vorschauen.MarkiereAlle();
    EXPECT_TRUE(Leerlauf().empty()) << "nothing has changed";
    Setze(u"<Canvas><Button /></Canvas>");
    // The changed document has version 2, and the picture has to say which version it shows.
    EXPECT_EQ(Leerlauf().at(0).Fassung, 2);
    Setze(u"<Canvas><Knopf /></Canvas>");
    // The host still shows the text with the Button, so a point in it can't be matched with the
    // new text. The refusal comes before any question to the host, as the list at the end shows.
    EXPECT_EQ(Fehler([&] {
                  vorschauen.Treffer({dokument, 1, 1}, {});
              }),
              "Die Vorschau zeigt eine ältere Fassung des Textes; der Klick lässt sich keinem Tag zuordnen.");
    const auto danach = Leerlauf();
    // An earlier picture was good, so the state is "veraltet" and not "fehler". The editor keeps
    // that picture, and no tiles are sent.
    EXPECT_EQ(danach.at(0).Status, u"veraltet");
    EXPECT_TRUE(danach.at(0).Kacheln.empty());
    // Two loads for three texts: the page with the unknown element never reached the host.
    EXPECT_EQ(fragen, u"laden laden ");
}

/// A letter costs the same however many pages there are.
TEST_F(VorschauenTest, SendetNurWasNeuIst) {
    Schreibe(u"Andere.larix",
             "<Window x:Class='P.Andere' xmlns='urn:tervan:larix' xmlns:x='urn:tervan:larix:x' />");
    quelle->Seiten.push_back(In(u"Andere.larix"));
    const auto enthaelt = [&](std::string_view klasse) { return gesendet.find(klasse) != gesendet.npos; };
    Oeffne();
    // The first load brings the code of all pages, since one page may use another.
    EXPECT_TRUE(enthaelt("class Seite") && enthaelt("class Andere"));
    Setze(u"<Grid />");
    EXPECT_EQ(Leerlauf().size(), 1u);
    // The host still has the other page, so only the changed one is sent.
    EXPECT_TRUE(enthaelt("class Seite") && !enthaelt("class Andere"));

    // From here on, what the dead host had received must no longer count. The load after it has to
    // be complete again.
    antworte = [](auto&) { return std::nullopt; }; // the host dies
    Setze(u"<Canvas />");
    Leerlauf();
    antworte = [](auto&) { return Bild(); };
    Setze(u"<Border />");
    Leerlauf();
    EXPECT_TRUE(enthaelt("class Seite") && enthaelt("class Andere")) << "a new host knows nothing";
}

TEST_F(VorschauenTest, SagtWasDemProjektFehlt) {
    // The copy holds the same text and therefore the same x:Class, which would give two generated
    // halves of one class.
    Schreibe(u"Kopie.larix", NachUtf8(text));
    quelle->Seiten.push_back(In(u"Kopie.larix"));
    EXPECT_EQ(Oeffne().Meldung, u"Das Projekt lässt sich nicht übersetzen: Seite.larix und Kopie.larix haben "
                                u"dieselbe x:Class „P.Seite“.");
    // The page is still open but no longer part of the project. It is shown all the same, with a
    // hint about what the project file lacks.
    quelle->Seiten.clear();
    bereich.DateiGeaendert(In(u"P.csproj"), DateiAenderung::Geaendert);
    EXPECT_EQ(Oeffne().Hinweise,
              std::vector<std::u16string>{u"Diese Seite gehört nicht zum Projekt. In P.csproj "
                                          u"fehlt: <AdditionalFiles Include=\"**/*.larix\" />"});
}

TEST_F(VorschauenTest, GibtSchlechteHostsAuf) {
    antworte = [](auto&) { return std::nullopt; };
    EXPECT_EQ(Oeffne().Status, u"fehler");
    // One opening and eight more requests all meet a host that dies, yet it is started only
    // MaxStarts times.
    for (int i = 0; i < 8; i++)
        vorschauen.Bild({dokument}, {});
    EXPECT_EQ(starts, 5);
    EXPECT_EQ(
        vorschauen.Bild({dokument}, {}).Meldung,
        u"Die Vorschau ist 5-mal abgestürzt oder hängen geblieben; sie startet erst nach erneutem Öffnen "
        u"wieder. Zuletzt: Kaputt.");
    // The picture is 9 wide with 3 bytes of data. A tile from 5 with width 5 ends at 10; INT32_MAX
    // checks that the sum of position and width can't overflow; two tiles of 2 bytes need 4; 65
    // empty entries are refused for their number before any is looked at.
    const std::pair<std::vector<std::optional<Kachel>>, std::u16string> bilder[] = {
        {{Kachel{5, 0, 5, 1, 1}}, u"Eine Kachel liegt ausserhalb des Bildes."},
        {{Kachel{0, 0, INT32_MAX, 1, 1}}, u"Eine Kachel liegt ausserhalb des Bildes."},
        {{Kachel{0, 0, 1, 1, 2}, Kachel{0, 0, 1, 1, 2}},
         u"Die Kacheln brauchen mehr Daten, als geschickt wurden."},
        {{std::nullopt}, u"Eine Kachel fehlt."},
        {std::vector<std::optional<Kachel>>(65), u"Zu viele Kacheln."},
    };
    for (const auto& [kacheln, grund] : bilder) {
        antworte = [&](auto&) { return Bild(kacheln); };
        // Opening again is what gives the preview new starts after it had given up, so each case
        // begins afresh.
        EXPECT_EQ(Oeffne().Meldung, u"Die Vorschau hat ein unbrauchbares Bild geschickt: " + grund);
    }
    // A planned change of the host is no crash.
    antworte = [](auto&) { return Bild(); };
    Oeffne();
    starts = 0;
    // With at most 50 loads for each host, the open one takes the first of the 110 and two more
    // cover the rest. The changes must not show in the status.
    for (int i = 0; i < 110; i++) {
        // The text alternates so that each round really has something new to load.
        Setze(i % 2 ? u"<Canvas />" : u"<Grid />");
        EXPECT_EQ(Leerlauf().at(0).Status, u"aktuell");
    }
    EXPECT_EQ(starts, 2);
}

TEST_F(VorschauenTest, SetztWasDaSteht) {
    Oeffne();
    // The new value is always a single bracket, so each result also shows the escaping. The last
    // column is either the whole line afterwards or the message of the refusal.
    const std::tuple<std::u16string, std::u16string, std::string> faelle[] = {
        {u"<Button />", u"Name", "<Button x:Name=\"&lt;\" />"},
        {u"<Button x:Name=\"A\" />", u"Name", "<Button x:Name=\"&lt;\" />"},
        {u"<Button>Los</Button>", u"Content", "<Button>&lt;</Button>"},
        {u"<TextBlock>Los</TextBlock>", u"Text", "<TextBlock>&lt;</TextBlock>"},
        {u"<Button><Button.Content>Los</Button.Content></Button>", u"Content",
         "<Button><Button.Content>&lt;</Button.Content></Button>"},
        {u"<Button><Border /></Button>", u"Content",
         "„Content“ steht als Kindelement im Text und lässt sich nur dort ändern."},
        {u"<Button><Border /></Button>", u"Width", "<Button Width=\"&lt;\"><Border /></Button>"},
    };
    for (const auto& [vorher, name, nachher] : faelle) {
        Setze(vorher);
        // Success is thrown as well, with the edited line as its message, so that one comparison
        // serves both the results and the refusals.
        std::string neu = Fehler([&] {
            const VorschauSetzen antwort = vorschauen.Setze({dokument, Lsp::Position{1, 1}, name, u"<"}, {});
            const Json& edit = antwort.Edit[u"changes"][uri][0];
            const auto bereich = VonJson<Lsp::Range>(edit[u"range"]);
            std::u16string zeile = vorher;
            // The element's line holds nothing but the content under test, so the characters of
            // the range are offsets in it.
            zeile.replace(size_t(bereich.Start.Character),
                          size_t(bereich.End.Character - bereich.Start.Character),
                          *edit[u"newText"].AlsText());
            throw JsonRpcFehler(0, zeile);
        });
        EXPECT_EQ(neu, nachher);
    }
}

TEST_F(VorschauenTest, BearbeitetDasMarkup) {
    Oeffne();
    // Replaced after the first load, so this answer is only asked for points. The chain has the
    // Canvas alone.
    antworte = [](const VorschauKopf&) {
        return VorschauInhalt{{.Ok = true, .Kette = {{Glied{2, 2, 0, 0, 9, 9, u"Canvas"}}}}, {}};
    };
    const VorschauAblage ablage =
        vorschauen.Ablegen({dokument, u"Tervan.UI.Controls.Button", 2.5, 3.5, 2, true}, {});
    // The Canvas had no closing tag and gets one. The point becomes the position in it, with 2.5
    // written as 2 and 3.5 as 4.
    EXPECT_EQ(ablage.Edit[u"changes"][uri][0][u"newText"].AlsText(),
              u">\n  <Button Canvas.Left=\"2\" Canvas.Top=\"4\" Content=\"Button\" />\n</Canvas>");
    // The selection is the name of the new element: on the new line, behind two spaces and the
    // bracket, the 6 characters of Button.
    EXPECT_EQ(ablage.Auswahl, (Lsp::Range{{2, 3}, {2, 9}}));
    EXPECT_EQ(vorschauen.Ablegen({dokument, u"Tervan.UI.Layout.ScrollViewer", 0, 0, 2, true}, {})
                  .Edit[u"changes"][uri][0][u"newText"]
                  .AlsText(),
              u">\n  <ScrollViewer Canvas.Left=\"0\" Canvas.Top=\"0\" MinWidth=\"100\" MinHeight=\"60\" "
              u"/>\n</Canvas>");
    // A window can't be inside a page, so the toolbox doesn't offer it, and a request that names
    // it anyway is refused.
    EXPECT_EQ(Fehler([&] {
                  vorschauen.Ablegen({dokument, u"Tervan.UI.Controls.Window", 2, 3}, {});
              }),
              "Diesen Typ gibt es in der Werkzeugkiste nicht.");

    // Into the selection, or what is in it, whatever else stands at the point.
    antworte = [](const VorschauKopf& k) {
        const Glied innen{2, 9, 0, 0, 9, 9, u"StackPanel"}, aussen{2, 2, 0, 0, 9, 9, u"Canvas"},
            wurzel{1, 2, 0, 0, 9, 9, u"UserControl"};
        // The text is changed and loaded again below, so a load needs its picture here and the
        // other questions their chain.
        return k.Art == u"laden" ? Bild()
                                 : VorschauInhalt{{.Ok = true, .Kette = {{innen, aussen, wurzel}}}, {}};
    };
    Setze(u"<Canvas><StackPanel /></Canvas>");
    Leerlauf();
    // The first selection is the Canvas, which takes the button itself. The second is the root,
    // which already has its one child, so the search goes on to the Canvas. Both therefore give
    // the same edit.
    for (const Lsp::Position auswahl : {Lsp::Position{1, 1}, Lsp::Position{0, 1}})
        EXPECT_EQ(vorschauen.Ablegen({dokument, u"Tervan.UI.Controls.Button", 0, 0, 2, true, auswahl}, {})
                      .Edit[u"changes"][uri][0][u"newText"]
                      .AlsText(),
                  u"\n  <Button Canvas.Left=\"0\" Canvas.Top=\"0\" Content=\"Button\" />\n");

    // A copy goes into the selection, or behind it, or behind what is around it.
    Setze(u"<Canvas><Border><Button Content='x' /></Border><TextBox x:Name='T' /></Canvas>");
    // The first number is the character on the content's line: 1 is the Canvas, 17 the Button in
    // the Border, 48 the TextBox. No idle run is needed after the change, because pasting doesn't
    // ask the host. A copy loses x:Name and x:Class, which may exist only once.
    const std::tuple<int, std::u16string, std::string> kopien[] = {
        {1, u" <CheckBox />\n", "\n  <CheckBox />\n</Canvas>"},
        {1, u"<Canvas><Border><Button Content='x' /></Border><TextBox x:Name='T' /></Canvas>",
         "Hier nimmt kein Element ein Canvas auf."},
        {17, u"<CheckBox />", "<CheckBox /><TextBox"},           // a border has room for one
        {48, u"<TextBox x:Name='T' />", "<TextBox /></Canvas>"}, // the original keeps its name
        {48, u"x", "In der Zwischenablage steht kein Element."},
        {1, u"<UserControl x:Name='T' x:Class='P.Seite'><Border /></UserControl>",
         "\n  <UserControl><Border /></UserControl>\n</Canvas>"},
        {1, u"<Window x:Class='P.Seite' />", "Hier nimmt kein Element ein Window auf."},
    };
    for (const auto& [stelle, kopie, soll] : kopien) {
        const std::string neu = Fehler([&] {
            const Json edit =
                vorschauen.Ablegen({dokument, {}, 0, 0, 2, true, Lsp::Position{1, stelle}, kopie}, {})
                    .Edit[u"changes"][uri][0];
            // The expected strings show the new text together with up to 9 characters that follow
            // it, which proves the place of the insertion as well.
            const auto von = size_t(VonJson<Lsp::Range>(edit[u"range"]).End.Character);
            const std::u16string zeile = text.substr(text.find(u'\n') + 1);
            throw JsonRpcFehler(0, std::u16string(*edit[u"newText"].AlsText()).append(zeile, von, 9));
        });
        EXPECT_TRUE(neu.starts_with(soll)) << neu << " instead of " << soll;
    }
    // Behind what has its own content: a page, and lists that are bound.
    for (const char16_t* voll :
         {u"<k:Karte xmlns:k='using:P' />", u"<ListBox ItemsSource='{x:Null}' />",
          u"<ListBox><ListBox.ItemsSource><k:Karte /></ListBox.ItemsSource></ListBox>"}) {
        // Position 9 is the name of the element inside the Canvas. The expected text has no line
        // break, because the copy goes directly behind that element on the same line.
        Setze(Verbinde(u"<Canvas>", voll, u"</Canvas>"));
        EXPECT_EQ(vorschauen.Ablegen({dokument, {}, 0, 0, 2, true, Lsp::Position{1, 9}, u"<CheckBox />"}, {})
                      .Edit[u"changes"][uri][0][u"newText"]
                      .AlsText(),
                  u"<CheckBox />")
            << NachUtf8(voll);
    }

    antworte = [](const VorschauKopf& k) {
        return k.Art == u"laden"
                   ? Bild()
                   : VorschauInhalt{{.Ok = true, .Kette = {{Glied{2, 2, 0, 0, 9, 9, u"Button"}}}}, {}};
    };
    Setze(u"<Button x:Name=\"Ja\" />");
    Leerlauf();
    // Saved a moment ago, and nobody has told of it.
    Schreibe(u"Seite.larix.cs",
             "namespace P {\n    public partial class Seite {\n        int a;\n    }\n}\n");
    // The code-behind has just been written to disk without a notice, so this only works if the
    // sources are read again. The x:Name and the event make the name Ja_Click.
    const VorschauEreignis ereignis = vorschauen.Ereignis({dokument, 1, 1, 4, true}, {});
    EXPECT_EQ(ereignis.Handler, u"Ja_Click");
    EXPECT_EQ(ereignis.Edit[u"changes"][uri][0][u"newText"].AlsText(), u" Click=\"Ja_Click\"");
    EXPECT_EQ(
        ereignis.Edit[u"changes"][uri + u".cs"][0][u"newText"].AlsText(),
        u"\n        private void Ja_Click(object sender, Tervan.UI.Ereignisse.RoutedEventArgs e)\n        {\n"
        u"            \n        }\n");
    EXPECT_EQ(ereignis.Ziel.Range.Start, (Lsp::Position{6, 12}));
}

TEST_F(VorschauenTest, SchreibtHandlerDieSichUebersetzenLassen) {
    // The event, its delegate and the attribute all come from the project. The parameter has a
    // keyword for its name, which is valid only with the sign before it.
    Schreibe(
        u"Seite.larix.cs",
        "namespace P {\n    public partial class Seite {\n    }\n    public delegate void Ruf(int @event);\n"
        "    [System.ComponentModel.DefaultEvent(\"Gerufen\")]\n"
        "    public class Rufer : Tervan.UI.Controls.Control { public event Ruf Gerufen; }\n}\n");
    antworte = [](const VorschauKopf& k) {
        return k.Art == u"laden"
                   ? Bild()
                   : VorschauInhalt{{.Ok = true, .Kette = {{Glied{2, 2, 0, 0, 9, 9, u"Rufer"}}}}, {}};
    };
    Oeffne();
    Setze(u"<k:Rufer xmlns:k='using:P' />");
    Leerlauf();
    const Json edit = vorschauen.Ereignis({dokument, 1, 1, 4, true}, {}).Edit;
    // Without that sign the written method would not compile.
    EXPECT_NE(edit[u"changes"][uri + u".cs"][0][u"newText"].AlsText()->find(u"(int @event)"),
              std::u16string_view::npos);
}

TEST_F(VorschauenTest, FuehrtZumVorhandenenHandler) {
    Schreibe(u"Seite.larix.cs", "namespace P {\n    public partial class Seite {\n"
                                "        void Los(object s, object e) { }\n    }\n}\n");
    antworte = [](const VorschauKopf& k) {
        return k.Art == u"laden"
                   ? Bild()
                   : VorschauInhalt{{.Ok = true, .Kette = {{Glied{2, 2, 0, 0, 9, 9, u"Button"}}}}, {}};
    };
    Oeffne();
    // The spaces in the value don't belong to the method's name and have to be ignored when it is
    // looked up.
    Setze(u"<Button Click=' Los ' />");
    Leerlauf();
    const VorschauEreignis ereignis = vorschauen.Ereignis({dokument, 1, 1, 4, true}, {});
    EXPECT_EQ(ereignis.Edit.Schreibe(), "null");
    EXPECT_EQ(ereignis.Ziel, (Lsp::Location{uri + u".cs", {{2, 13}, {2, 16}}}));
}

/// The page has to know the namespace then, also where its root is what takes the element.
TEST_F(VorschauenTest, LegtAusNeuemNamensraum) {
    // Uhr is in a namespace for which the page has no prefix yet.
    Schreibe(u"Seite.larix.cs", "namespace P { public partial class Seite { } }\n"
                                "namespace P.Teile { public class Uhr : Tervan.UI.Controls.Control { } }\n");
    antworte = [](const VorschauKopf& k) {
        return k.Art == u"laden"
                   ? Bild()
                   : VorschauInhalt{{.Ok = true, .Kette = {{Glied{1, 2, 0, 0, 9, 9, u"Canvas"}}}}, {}};
    };
    Oeffne();
    // The prefix "local" is taken by another namespace, so the new one has to become "local2".
    const std::u16string kopf = u"<Canvas x:Class=\"P.Seite\" xmlns=\"urn:tervan:larix\" "
                                u"xmlns:local=\"using:P\" xmlns:x=\"urn:tervan:larix:x\"";
    // The root once closes itself and once has an end tag; both have to lead to the same text.
    for (const std::u16string rest : {u" />", u">\n</Canvas>"}) {
        // Changes the document directly, because Setze would put a UserControl around the Canvas
        // that has to be the root here.
        dokumente.Aendere({{uri, ++version}, {{.Text = kopf + rest}}});
        vorschauen.MarkiereAlle();
        Leerlauf();
        const VorschauAblage ablage = vorschauen.Ablegen({dokument, u"P.Teile.Uhr", 0, 0, 2, true}, {});
        Schnappschuss stand(kopf + rest, 0, 0);
        std::u16string neu = stand.Text;
        // There are several edits now, one for the namespace and one for the element. Going
        // backwards keeps the earlier ranges valid, provided that the list is in the order of the
        // text.
        for (const Json& json : ablage.Edit[u"changes"][uri].AlsListe() | std::views::reverse) {
            const auto edit = VonJson<Lsp::TextEdit>(json);
            const size_t von = stand.Offset(edit.Range.Start);
            neu.replace(von, stand.Offset(edit.Range.End) - von, edit.NewText);
        }
        EXPECT_EQ(NachUtf8(neu), NachUtf8(kopf) +
                                     " xmlns:local2=\"using:P.Teile\">\n"
                                     "  <local2:Uhr Canvas.Left=\"0\" Canvas.Top=\"0\" />\n</Canvas>");
        // Covers the name with its prefix, the 10 characters of "local2:Uhr", on the line that the
        // edit adds.
        EXPECT_EQ(ablage.Auswahl, (Lsp::Range{{1, 3}, {1, 13}}));
    }
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
