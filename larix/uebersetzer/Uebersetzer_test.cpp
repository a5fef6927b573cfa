/*
 * Tests the translator from LARIX to C# against a small project that is read from test data. A
 * page usually goes through Uebersetze, which adds the dictionaries it needs and returns source
 * text and diagnostics; the diagnostics are then compared as one text. Project and dictionaries
 * are made at first use and shared by the tests. Faulty markup carries its expected place in
 * square brackets, from which Pruefe works out line, column and length. Further tests look at the
 * generated C#, at the finds for an editor, at incomplete references and at pages that use each
 * other's classes.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "plattform/csharp/Welt.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

// The result is a copy of the characters, so it stays valid after the bytes have gone with the end
// of the function.
std::string Lies(const std::string& name) {
    const Bytes bytes = LiesDatei(VonUtf8(Testdaten + name), 1 << 20);
    return std::string(AlsZeichen(bytes));
}

/// A library that breaks when somebody looks for its types.
class KaputteGruppe final : public CSharp::Baugruppe {
public:
    explicit KaputteGruppe(CSharp::Welt& welt) : Baugruppe(welt, u"Kaputt") {}
    // Enters the namespace Kaputt as one that is still to be read, with this library as its
    // source. The failure therefore waits until a page looks into that namespace, and the other
    // tests can share the project undisturbed.
    void Melde() override { welt_.LegeRaumAn(u"Kaputt").Offen.push_back({this, 0}); }
    // Throws from the middle of a type lookup. The first case of MeldetJedenFehlerAnSeinerStelle
    // relies on it: the translator has to turn the exception into LX0001 and name IOException
    // there, instead of letting it out.
    void LiesTypen(const CSharp::Namensraum&, std::span<const uint32_t>) override { throw IOException(); }
    // This and the overrides below can stay empty, since LiesTypen throws before the library has
    // supplied a single type to ask about.
    void LiesInnere(const CSharp::Typ&) override {}
    void LiesBasen(const CSharp::Typ&) override {}
    void LiesGlieder(const CSharp::Typ&) override {}
    std::vector<CSharp::AttributeData> Attribute(const CSharp::Daten&) override { return {}; }
    std::optional<CSharp::Festwert> Wert(const CSharp::Glied&) override { return {}; }
    bool OeffnetSichFuer(std::u16string_view) override { return false; }
};
// The reference by which the broken library gets into a compilation. It holds no more than the
// name; Baue makes a new library for the given world and passes its ownership to the caller.
class KaputterVerweis final : public CSharp::MetadataReference {
    TERVAN_KLASSE(KaputterVerweis, CSharp::MetadataReference, u"")
public:
    KaputterVerweis() : MetadataReference({}) {}
    const std::u16string& AssemblyName() const override { return name_; }
    std::unique_ptr<CSharp::Baugruppe> Baue(CSharp::Welt& welt) const override {
        return std::make_unique<KaputteGruppe>(welt);
    }

private:
    std::u16string name_ = u"Kaputt";
};

// A static local, so the sources are parsed at the first call, and later calls get the same
// compilation. It joins the code of the project, the framework as a library made from source, and
// the broken library. A test that needs something else creates its own compilation or derives one
// with AddSyntaxTrees, and leaves this one as it is.
const CSharp::Compilation& Projekt() {
    static const auto projekt = CSharp::Compilation::Create(
        u"Werkstatt", {CSharp::SyntaxTree::ParseText(VonUtf8(Lies("Werkstatt.cs")))},
        {CSharp::MetadataReference::CreateFromSource(u"Tervan.UI", VonUtf8(Lies("Rahmenwerk.cs"))),
         Neu<KaputterVerweis>()});
    return *projekt;
}

// The attributes that a root needs for its namespaces. Without a prefix an element is a built-in
// one, x: stands for entries of the language, and w: for types of the test project, so w:Kunde is
// Werkstatt.Kunde.
const std::string Kopf = "xmlns='urn:tervan:larix' xmlns:x='urn:tervan:larix:x' xmlns:w='using:Werkstatt'";

/// The dictionaries that pages of the tests can include.
const std::vector<Woerterbuch>& Woerterbuecher() {
    // Farben holds usable resources, and Kaputt has a key whose type doesn't exist. Kreis includes
    // the page, and Vorlagen has a template that fits only DataGrid. Keines is a file of the
    // project without being a dictionary. Seite has the same path as the page under test, which
    // closes the circle that starts at Kreis.
    static const std::vector<Woerterbuch> alle = [] {
        // The paths lie in the folder of the page, so that a Source can be the bare file name.
        // Case matters: one test asks for farben.larix and expects to be pointed to Farben.larix.
        const std::pair<std::u16string, std::string> dateien[] = {
            {u"/p/Farben.larix", Lies("Farben.larix")},
            {u"/p/Kaputt.larix", "<ResourceDictionary x:Class='Werkstatt.Kaputt' " + Kopf +
                                     "><w:Fehlt x:Key='Kaputt'/></ResourceDictionary>"},
            {u"/p/Kreis.larix",
             "<ResourceDictionary x:Class='Werkstatt.Kreis' " + Kopf +
                 "><ResourceDictionary.MergedDictionaries><ResourceDictionary "
                 "Source='Seite.larix'/></ResourceDictionary.MergedDictionaries></ResourceDictionary>"},
            {u"/p/Seite.larix", "<ResourceDictionary x:Class='Werkstatt.Seite' " + Kopf + "/>"},
            {u"/p/Vorlagen.larix",
             "<ResourceDictionary x:Class='Werkstatt.Vorlagen' " + Kopf +
                 "><ControlTemplate x:Key='V' TargetType='DataGrid'><Border/></ControlTemplate></"
                 "ResourceDictionary>"},
            {u"/p/Keines.larix", "<Window/>"},
        };
        std::vector<Woerterbuch> tabellen;
        // The tables are made against the same compilation with which the pages are translated, so
        // the types of their keys and the types in a page belong together.
        for (const auto& [pfad, text] : dateien)
            tabellen.push_back(
                Uebersetzer::LiesWoerterbuch(LarixLeser::Lies(pfad, VonUtf8(text)), Projekt()));
        return tabellen;
    }();
    return alle;
}

// The path decides how a relative Source is resolved: with the default, Farben.larix becomes
// /p/Farben.larix. Without a Fundbuch nothing is collected for an editor, and only the source text
// and the diagnostics come back.
Ausgabe Uebersetze(std::string_view text, const std::u16string& pfad = u"/p/Seite.larix",
                   Fundbuch* buch = nullptr) {
    const Dokument dokument = LarixLeser::Lies(pfad, VonUtf8(text));
    return Uebersetzer::Uebersetze(Abhaengigkeiten::Waehle(dokument, Woerterbuecher()), Projekt(), {}, buch);
}

/// What stands in the window of a page.
std::string Seite(std::string_view inhalt) {
    return "<Window x:Class='Werkstatt.Seite' " + Kopf + ">\n" + std::string(inhalt) + "</Window>";
}

std::string Text(const DiagnoseInfo& d) {
    return NachUtf8(Formatiere(u"{0} {1},{2}+{3} {4}\n", d.Id, d.Ort.Zeile, d.Ort.Spalte, d.Laenge, d.Text));
}

std::string Diagnosen(const Ausgabe& ausgabe) {
    // Keeps the order in which the translator reported. A comparison with the result also covers
    // number and order of the messages, and an empty text means that there were none.
    std::string text;
    for (const DiagnoseInfo& d : ausgabe.Diagnosen)
        text += Text(d);
    return text;
}

/// A piece of markup with a fault; the place of the message stands in "[…]". A document of its own begins
/// with "!".
struct Fall {
    // Markup still contains the brackets, which are taken out before the translation. Id and
    // Meldung say what has to come out, and the expected place follows from the brackets alone.
    std::string Markup, Id, Meldung;
};

void Pruefe(const Fall& fall) {
    std::string text = fall.Markup;
    // Without the mark the markup is put into a window. Cases about the root element, or about a
    // dictionary file, need a document of their own and therefore begin with it.
    if (text[0] == '!')
        text.erase(0, 1);
    else
        text = Seite(text);
    // Counts in UTF-16, the form in which the translator holds its texts. In UTF-8 an umlaut
    // before or inside the brackets would count as two and shift the result.
    const std::u16string ganz = VonUtf8(text);
    // The first opening and the first closing bracket are the marks, so a case needs one pair of
    // them. Markup that uses brackets for something else can't be tested this way, because they
    // are all erased below.
    const size_t von = ganz.find(u'['), bis = ganz.find(u']');
    Ort ort;
    // Walks up to the opening bracket, which isn't counted itself, so the place is already that of
    // the text without marks. For a Button with [Fehlt] as its first attribute, the line break of
    // Seite leads to 2,1, and the eight characters up to the bracket lead to 2,9.
    for (char16_t c : std::u16string_view(ganz).substr(0, von))
        ort = c == u'\n' ? Ort{ort.Zeile + 1, 1} : Ort{ort.Zeile, ort.Spalte + 1};
    std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
    // The length is what stands between the brackets: 5 for [Fehlt], and 0 for [], which the
    // internal error uses because it belongs to no piece of markup.
    const DiagnoseInfo erwartet{VonUtf8(fall.Id), ort, static_cast<int32_t>(bis - von - 1),
                                VonUtf8(fall.Meldung)};
    // The whole output is compared with the one expected message. A case therefore fails on a
    // wrong text or place, and also when the fault brings a second message after it.
    const std::string gemeldet = Diagnosen(Uebersetze(text));
    EXPECT_TRUE(gemeldet == Text(erwartet))
        << fall.Markup << "\n  gives   " << gemeldet << "  not     " << Text(erwartet);
}

} // namespace

// Goes through the messages by subject, from classes and types to styles and templates. A new case
// needs markup with a single fault, as a follow-up message would make it fail.
TEST(Uebersetzer, MeldetJedenFehlerAnSeinerStelle) {
    // For cases with a root of their own that still need a valid x:Class, so that the fault under
    // test stays the only one.
    const std::string eigene = Kopf + " x:Class='Werkstatt.Seite'";
    // The brackets show what a message points at: an element, an attribute, a value or a part of
    // an extension. For an element with a prefix the length is that of the bare name, so the mark
    // around w:Feh covers five characters, as many as Fehlt has. One case puts the fault behind
    // quotation entities and a line break, which checks that places are counted in the raw markup
    // and not in the decoded value.
    const Fall faelle[] = {
        {"![]" + Seite("<k:Ding xmlns:k='using:Kaputt'/>"), "LX0001",
         "Interner Fehler des LARIX-Generators beim Übersetzen der Datei (IOException)."},
        // Classes and types
        {"!<[Window] " + Kopf + "/>", "LX0100", "Das Wurzelelement braucht x:Class=\"Namensraum.Klasse\"."},
        {"!<Window x:Class='[Werkstatt..A]' " + Kopf + "/>", "LX0100",
         "x:Class „Werkstatt..A“ ist kein gültiger Klassenname."},
        {"!<[Siegel] " + eigene + "/>", "LX0100",
         "Tervan.UI.Controls.Siegel ist versiegelt und kann nicht Basis von x:Class sein."},
        {"!<w:Seite x:Class='[Werkstatt.Seite]' " + Kopf + "/>", "LX0100",
         "x:Class „Werkstatt.Seite“ kann nicht von sich selbst abgeleitet sein; das Wurzelelement nennt die "
         "Basis."},
        {"<Button [x:Class]='A'/>", "LX0100", "x:Class gehört nur an das Wurzelelement."},
        {"<Button x:DataType='[y:Kunde]'/>", "LX0101", "Der Präfix „y“ ist nicht erklärt."},
        {"<[Button] xmlns='urn:anders'/>", "LX0101",
         "Unbekannter Namensraum „urn:anders“; erlaubt sind urn:tervan:larix, urn:tervan:larix:x und "
         "using:Namensraum."},
        {"<[w:Feh]lt/>", "LX0102", "Typ „Fehlt“ nicht gefunden (Namensraum using:Werkstatt)."},
        {"<[Panel]/>", "LX0102",
         "Tervan.UI.Layout.Panel lässt sich nicht erzeugen (abstrakt oder ohne öffentlichen parameterlosen "
         "Konstruktor)."},
        // Properties
        {"<Button [Fehlt]='1'/>", "LX0200",
         "Tervan.UI.Controls.Button hat keine Eigenschaft und kein Ereignis „Fehlt“."},
        {"<Button [Grid.Fehlt]='1'/>", "LX0200",
         "Tervan.UI.Layout.Grid hat keine angehängte Eigenschaft „Fehlt“ für Tervan.UI.Controls.Button."},
        {"<Button [x:Fehlt]='1'/>", "LX0200", "Unbekannter Spracheintrag x:Fehlt."},
        {"<Button [IsPressed]='True'/>", "LX0200", "„IsPressed“ ist nicht beschreibbar."},
        {"<Button [IsPressed]='{Binding IsPressed, RelativeSource={RelativeSource Self}}'/>", "LX0200",
         "„IsPressed“ ist nicht beschreibbar."},
        {"<StackPanel [Children]='a'/>", "LX0200",
         "„Children“ ist eine Sammlung; ihre Einträge stehen als Kindelemente im Eigenschaftselement."},
        {"<Button Content='a'><[Button.Content]>b</Button.Content></Button>", "LX0200",
         "„Content“ ist doppelt gesetzt."},
        {"<Button Content='a'>[b]</Button>", "LX0200",
         "„Content“ ist schon gesetzt; der Inhalt setzt sie noch einmal."},
        {"<Popup Opacity='1'>[x]</Popup>", "LX0201",
         "Tervan.UI.Controls.Popup hat keine Inhaltseigenschaft ([ContentProperty]); Kinder gehören in ein "
         "Eigenschaftselement."},
        {"<[Leer]>x</Leer>", "LX0201", "Die Inhaltseigenschaft „Fehlt“ von Tervan.UI.Controls.Leer fehlt."},
        {"<StackPanel><[Run]/></StackPanel>", "LX0201",
         "Tervan.UI.Controls.Run passt nicht in Children (Tervan.UI.UIElement erwartet)."},
        {"<StackPanel>[x]</StackPanel>", "LX0201",
         "Text passt nicht in Children (Tervan.UI.UIElement erwartet)."},
        {"<Border><[Run]/></Border>", "LX0201",
         "Tervan.UI.Controls.Run passt nicht zu „Child“ (Tervan.UI.UIElement?)."},
        {"<Border><Button/><[B]utton/></Border>", "LX0201", "„Child“ nimmt nur einen Wert auf."},
        {"<Button Margin='[1,2,3]'/>", "LX0300",
         "„1,2,3“ passt nicht zu Tervan.UI.Thickness: 1 oder 2 oder 4 Zahlen erwartet."},
        {"<StackPanel><Popup PlacementTarget='[Ziel]'/><Button x:Name='Ziel'/></StackPanel>", "LX0300",
         "„Ziel“ passt nicht zu Tervan.UI.UIElement?: „Ziel“ ist ein x:Name, aber ein Name allein ist kein "
         "Wert; {x:Reference Ziel} verwenden."},
        {"<w:Werte Stufe='[{x:Null}]'/>", "LX0300", "byte kann nicht null sein."},
        {"<w:Werte Stufe='[{x:Static w:Thema.Zahl}]'/>", "LX0300", "int passt nicht zu byte."},
        // Names and handlers
        {"<Button x:Name='[class]'/>", "LX0400", "x:Name „class“ ist kein gültiger C#-Bezeichner."},
        {"<StackPanel><Button x:Name='A'/><Button x:Name='[A]'/></StackPanel>", "LX0400",
         "x:Name „A“ steht doppelt in diesem Namensbereich."},
        {"<Button Click='[Fehlt]'/>", "LX0401",
         "Die Klasse Seite hat keine Methode „Fehlt“ für das Ereignis Click."},
        {"<Button Click='[Fest]'/>", "LX0401",
         "„Fest“ ist statisch; ein Handler für das Ereignis Click braucht eine Instanzmethode."},
        {"<StackPanel><Grid><Grid.RowDefinitions><RowDefinition "
         "[UIElement.KeyDown]='Klick'/></Grid.RowDefinitions></Grid></StackPanel>",
         "LX0401", "Routed Events gibt es nur an UIElement, nicht an Tervan.UI.Layout.RowDefinition."},
        {"<Button x:Name='[Title]'/>", "LX0402",
         "x:Name „Title“ kollidiert mit einem Mitglied von Seite oder seiner Basis (oder mit "
         "InitializeComponent); ein anderer Name ist nötig."},
        {"<Window.Resources><Style x:Key='S' TargetType='Button'/></Window.Resources><Button "
         "x:Name='[Schluessel]'/>",
         "LX0402",
         "x:Name „Schluessel“ kollidiert mit der Klasse der Ressourcenschlüssel (Schluessel); ein anderer "
         "Name ist nötig."},
        {"!<ResourceDictionary x:Class='[Schluessel]' " + Kopf +
             "><Style x:Key='S' TargetType='Button'/></ResourceDictionary>",
         "LX0402",
         "x:Class „Schluessel“ kollidiert mit der Klasse der Ressourcenschlüssel (Schluessel); ein anderer "
         "Name ist nötig."},
        {"<Button Tag='{Binding Name, ElementName=[Fehlt]}'/>", "LX0403",
         "„Fehlt“ ist in diesem Namensbereich kein x:Name; Vorlagen haben einen eigenen Namensbereich."},
        {"<Button Tag='{Binding Name, FallbackValue=&quot;a&quot;,\n\tElementName=&quot; [Fehlt]&quot;}'/>",
         "LX0403",
         "„Fehlt“ ist in diesem Namensbereich kein x:Name; Vorlagen haben einen eigenen Namensbereich."},
        // Resources
        {"<Button Tag='{StaticResource [Fehlt]}'/>", "LX0500",
         "Die Ressource „Fehlt“ ist hier nicht (oder noch nicht) erklärt. StaticResource sucht nur in dieser "
         "Datei, in den Resources dieses Elements und seiner Vorfahren und in eingebundenen "
         "Wörterbuchdateien; für Theme-Ressourcen DynamicResource verwenden."},
        {"<Button Tag='{x:Static [w:Thema.Fehlt]}'/>", "LX0500",
         "Thema hat kein öffentliches statisches Feld und keine Eigenschaft „Fehlt“."},
        {"<Window.Resources><Style x:Key='[ToString]' TargetType='Button'/></Window.Resources>", "LX0500",
         "x:Key „ToString“ kollidiert mit der Klasse Schluessel der Schlüssel oder mit einem Mitglied von "
         "object (Equals, ToString, GetHashCode, GetType …); ein anderer Schlüssel ist nötig."},
        {"<Window.Resources><Button x:Key='B'/></Window.Resources><StackPanel><Border Child='{StaticResource "
         "B}'/><Border Child='{StaticResource [B]}'/></StackPanel>",
         "LX0500",
         "Die Ressource „B“ ist ein Element und steht schon an anderer Stelle im Baum; ein Element hat nur "
         "einen Elternteil."},
        {"<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
         "Source='[farben.larix]'/></ResourceDictionary.MergedDictionaries></Window.Resources>",
         "LX0501",
         "Die Datei „farben.larix“ ist keine .larix-Datei dieses Projekts. Gemeint ist vielleicht "
         "„/p/Farben.larix“ (Gross- und Kleinschreibung)."},
        {"<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
         "Source='[Kreis.larix]'/></ResourceDictionary.MergedDictionaries></Window.Resources>",
         "LX0501", "„Kreis.larix“ bindet (mittelbar) diese Datei ein: ein Kreis."},
        {"<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
         "Source='Kaputt.larix'/></ResourceDictionary.MergedDictionaries></Window.Resources><Button "
         "Tag='{StaticResource [Kaputt]}'/>",
         "LX0501",
         "Die Ressource „Kaputt“ steht in „/p/Kaputt.larix“, aber ihr Typ lässt sich hier nicht eindeutig "
         "auflösen (nicht gefunden, in mehreren Assemblies vorhanden, Array oder generisch); "
         "„/p/Kaputt.larix“ nennt den Grund."},
        {"!<ResourceDictionary " + eigene + "><[Button] x:Key='B'/></ResourceDictionary>", "LX0501",
         "In einer Wörterbuchdatei stehen keine Elemente (Button): jede Datei, die sie einbindet, teilt "
         "dieselbe Instanz. Für Elemente eine Vorlage nehmen."},
        // Markup extensions and bindings
        {"<Button Tag='{Binding a[{]b}}'/>", "LX0010",
         "Eine Klammer „{“ mitten im Text muss mit „\\“ maskiert werden."},
        {"<Button Tag='[{Fehlt]}'/>", "LX0010",
         "Unbekannte oder hier nicht erlaubte Markup-Erweiterung „Fehlt“."},
        {"<Button Tag='[{Binding] Name}'/>", "LX0600",
         "Die Bindung braucht x:DataType (am Element, einem Vorfahren oder der DataTemplate), Source, "
         "ElementName oder RelativeSource, damit der Pfad beim Bauen geprüft werden kann."},
        {"<TextBlock x:DataType='w:Kunde' Text='{Binding Nachbar.[Fehlt]}'/>", "LX0600",
         "Werkstatt.Kunde hat keine öffentliche lesbare Eigenschaft „Fehlt“."},
        {"<Border x:DataType='w:Kunde'><Button x:DataType='w:Werte' Content='{Binding Text}' "
         "DataContext='{Binding [Text]}'/></Border>",
         "LX0600", "Werkstatt.Kunde hat keine öffentliche lesbare Eigenschaft „Text“."},
        {"<Border x:DataType='w:Werte'><DataGrid x:DataType='w:Kunde' Tag='{Binding [Alter]}'>"
         "<DataGridTextColumn Binding='{Binding Alter}'/></DataGrid></Border>",
         "LX0600", "Werkstatt.Werte hat keine öffentliche lesbare Eigenschaft „Alter“."},
        {"<TextBlock x:DataType='w:Kunde' Text='{Binding [Stelle].X}'/>", "LX0600",
         "„Stelle“ ist ein Werttyp (Werkstatt.Stelle); nur die letzte Stufe darf einer sein."},
        {"<TextBlock x:DataType='w:Kunde' Text='{Binding [Alter]}'/>", "LX0600",
         "„Alter“ ist int und passt nicht zu string; dafür braucht es einen Converter."},
        {"<Button x:DataType='w:Kunde' Opacity='{Binding [Alter], Mode=twoway}'/>", "LX0600",
         "„Alter“ ist nicht beschreibbar; Mode=TwoWay braucht einen öffentlichen Setter."},
        {"<DataGrid><DataGridTextColumn Binding='[{Binding] Name}'/></DataGrid>", "LX0600",
         "Die Zellbindung braucht x:DataType (am Spaltenelement oder einem Vorfahren, z. B. dem DataGrid), "
         "damit der Pfad beim Bauen geprüft werden kann."},
        {"<Button Tag='{Binding RelativeSource=[{]RelativeSource AncestorLevel=2}}'/>", "LX0601",
         "RelativeSource braucht einen Modus: Self, TemplatedParent oder FindAncestor mit AncestorType=Typ "
         "(AncestorLevel allein genügt nicht)."},
        {"<Button Tag='{Binding RelativeSource={RelativeSource AncestorType=Window, AncestorLevel=[1]0}}'/>",
         "LX0601", "AncestorLevel ist eine Zahl von 1 bis 9."},
        {"<w:Werte Bild='[a.png]'/>", "LX0300",
         "„a.png“ passt nicht zu Tervan.UI.Media.ImageSource?: Für Tervan.UI.Media.ImageSource? gibt es "
         "keinen "
         "Typkonverter; den Wert mit {Binding …} oder {x:Static …} angeben."},
        {"<w:Werte class='[a]'/>", "LX0300",
         "„a“ passt nicht zu Werkstatt.Kunde?: Für Werkstatt.Kunde? gibt es keinen Typkonverter; den Wert "
         "als "
         "Kindelement oder mit einer Markup-Erweiterung angeben."},
        // Styles and templates
        {"<[Setter] Property='A' Value='1'/>", "LX0700",
         "Setter steht nur in einem Style (Trigger in Style.Triggers)."},
        {"<Button Tag='[{TemplateBinding] Name}'/>", "LX0700",
         "TemplateBinding gibt es nur in einer ControlTemplate."},
        {"<Window.Resources><Style x:Key='S' TargetType='[w:Kunde]'/></Window.Resources>", "LX0700",
         "TargetType muss von FrameworkElement abgeleitet sein; Kunde ist es nicht."},
        {"<Window.Resources><Style x:Key='S' TargetType='Button'><Setter Property='[Resources]' "
         "Value='1'/></Style></Window.Resources>",
         "LX0700", "Button hat keine Abhängigkeitseigenschaft „Resources“ (Styles setzen nur solche)."},
        {"<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
         "Source='Farben.larix'/></ResourceDictionary.MergedDictionaries><Style x:Key='S' "
         "TargetType='Button' BasedOn='[{StaticResource Lang4}]'/></Window.Resources>",
         "LX0700", "Die BasedOn-Kette ist länger als 4 Styles."},
        {"<Window.Resources><Style x:Key='S' TargetType='Border'/></Window.Resources><Button "
         "Style='[{StaticResource S}]'/>",
         "LX0700", "Der Style gilt für Border und passt nicht auf Button."},
        {"<Window.Resources><Style x:Key='S' TargetType='Border'/></Window.Resources><Button "
         "Style='{DynamicResource [S]}'/>",
         "LX0700", "Der Style gilt für Border und passt nicht auf Button."},
        {"<Button><Button.Style><[Style] TargetType='Border'/></Button.Style></Button>", "LX0700",
         "Der Style gilt für Border und passt nicht auf Button."},
        {"<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
         "Source='Vorlagen.larix'/></ResourceDictionary.MergedDictionaries></Window.Resources><Button "
         "Template='[{StaticResource V}]'/>",
         "LX0700", "Die Vorlage gilt für DataGrid und passt nicht auf Button."},
        {"<Window.Resources><Style x:Key='S' TargetType='Button'><Setter Property='Template'><Setter.Value>"
         "<[ControlTemplate] "
         "TargetType='DataGrid'><Border/></ControlTemplate></Setter.Value></Setter></Style>"
         "</Window.Resources>",
         "LX0700", "Die Vorlage gilt für DataGrid und passt nicht auf Button."},
        {"<Window.Resources><ItemsPanelTemplate "
         "x:Key='P'><[Button]/></ItemsPanelTemplate></Window.Resources>",
         "LX0700", "Die Wurzel der Vorlage muss Panel sein, nicht Button."},
        {"<Window.Resources><Style x:Key='S' "
         "TargetType='Button'><Style.Triggers><[MultiTrigger]><MultiTrigger.Conditions/></MultiTrigger></"
         "Style.Triggers></Style></Window.Resources>",
         "LX0701", "MultiTrigger braucht mindestens eine Condition in MultiTrigger.Conditions."},
        {"<Window.Resources><ControlTemplate x:Key='T' "
         "TargetType='Button'><Border/><ControlTemplate.Triggers><[DataTrigger]/></"
         "ControlTemplate.Triggers></ControlTemplate></Window.Resources>",
         "LX0701",
         "In ControlTemplate.Triggers stehen Trigger und MultiTrigger (DataTrigger gibt es nur in "
         "Style.Triggers)."},
        {"<Window.Resources><ControlTemplate x:Key='T' TargetType='Button'><Border x:Name='R' "
         "[Background]='{Binding X}'/><ControlTemplate.Triggers><Trigger Property='IsPressed' "
         "Value='True'><Setter TargetName='R' Property='Background' "
         "Value='Red'/></Trigger></ControlTemplate.Triggers></ControlTemplate></Window.Resources>",
         "LX0701",
         "„Background“ setzt ein Trigger mit TargetName; als Grundwert geht ein fester Wert, "
         "TemplateBinding, DynamicResource, StaticResource oder x:Static, keine Bindung."},
        {"<Window.Resources><ControlTemplate x:Key='T' TargetType='Button'><TextBlock><Run "
         "x:Name='R'/></TextBlock><ControlTemplate.Triggers><Trigger Property='IsPressed' "
         "Value='True'><Setter "
         "TargetName='[R]' Property='Text' Value='a'/></Trigger></ControlTemplate.Triggers></ControlTemplate>"
         "</Window.Resources>",
         "LX0701", "TargetName nennt ein UIElement; „R“ ist Run."},
        {"<Window.Resources><ControlTemplate x:Key='T' TargetType='Button'><Button x:Name='R'>[a]</Button>"
         "<ControlTemplate.Triggers><Trigger Property='IsPressed' Value='True'><Setter TargetName='R' "
         "Property='Content' Value='b'/></Trigger></ControlTemplate.Triggers></ControlTemplate>"
         "</Window.Resources>",
         "LX0701",
         "„Content“ setzt ein Trigger mit TargetName; der Grundwert steht dann als Attribut am Teil."},
        // An element has one place
        {"<Window.Resources><Style x:Key='S' TargetType='Button'><[Setter] Property='Content'><Setter.Value>"
         "<Button/></Setter.Value></Setter></Style></Window.Resources>",
         "LX0700",
         "„Content“ bekäme an jedem Control mit diesem Style dasselbe Element; ein Element hat nur einen "
         "Elternteil. Eine DataTemplate baut für jedes ein eigenes."},
        {"<Window.Resources><Button x:Key='E'/></Window.Resources><StackPanel><Button "
         "Content='{DynamicResource "
         "E}'/><Button Content='{DynamicResource [E]}'/></StackPanel>",
         "LX0500",
         "Die Ressource „E“ ist ein Element und steht schon an anderer Stelle im Baum; ein Element hat nur "
         "einen Elternteil."},
        {"<Window.Resources><Button x:Key='E'/><DataTemplate x:Key='T'><Button Content='{DynamicResource "
         "[E]}'/></DataTemplate></Window.Resources>",
         "LX0500",
         "Die Ressource „E“ ist ein Element ausserhalb dieser Vorlage; jede Verwendung der Vorlage baut "
         "einen "
         "neuen Baum, das Element hätte mehrere Eltern. Das Element gehört in die Vorlage oder in deren "
         "eigene Resources."},
    };
    // Pruefe uses EXPECT, so a failing case doesn't keep the later ones from running.
    for (const Fall& fall : faelle)
        Pruefe(fall);
}

// Collects the messages that belong to a file as a whole. They stand at its beginning or at the
// name of the root, since no single place in the markup is to blame.
TEST(Uebersetzer, MeldetWasDieGanzeDateiBetrifft) {
    // Only the reader's own diagnoses come out when there is no root.
    EXPECT_EQ(Diagnosen(Uebersetze("")), "LX0007 1,1+1 Die Datei enthält kein Wurzelelement.\n");

    // The path contains a quotation mark, which can't be written in a #line directive. Translation
    // has to go on without such directives, and the message at 1,1 with length 0 says what that
    // means for errors of the C# compiler.
    const Ausgabe mitZeichen = Uebersetze(Seite("<Button/>"), u"/p/\"Seite.larix");
    EXPECT_EQ(Diagnosen(mitZeichen),
              "LX0008 1,1+0 Der Dateipfad enthält ein Anführungszeichen oder einen Zeilenwechsel und lässt "
              "sich nicht in #line schreiben; Fehler des C#-Übersetzers liegen darum im erzeugten Code statt "
              "in der LARIX-Datei.\n");
    EXPECT_EQ(mitZeichen.Quelltext.find(u"#line"), std::u16string::npos);

    // A compilation without any reference, so the translator finds no Tervan.UI. It must then
    // write nothing at all, because C# that names missing types would bury the one useful message
    // under others.
    const auto ohneRahmenwerk = CSharp::Compilation::Create(u"Leer", {}, {});
    const Dokument dokument = LarixLeser::Lies(u"a.larix", VonUtf8(Seite("")));
    const Ausgabe ohne = Uebersetzer::Uebersetze({.Dokument = dokument}, *ohneRahmenwerk);
    // The mark 1,2+6 is the word Window in the root, right after its angle bracket.
    EXPECT_EQ(Diagnosen(ohne),
              "LX0102 1,2+6 Tervan.UI ist nicht referenziert; LARIX braucht die Bibliothek Tervan.UI.\n");
    EXPECT_EQ(ohne.Quelltext, u"");

    // The page itself includes nothing. The flag in the input is enough for the message, which
    // comes once and at the root, as the dictionaries left out have no place in this file.
    EXPECT_EQ(Diagnosen(Uebersetzer::Uebersetze({.Dokument = dokument, .Abgeschnitten = true}, Projekt())),
              "LX0501 1,2+6 Diese Datei bindet (auch mittelbar) mehr als 64 Wörterbuchdateien ein; die "
              "übrigen stehen nicht zur Verfügung, ihre Schlüssel gelten als nicht erklärt.\n");

    // The loop runs from 0 to 10000 and makes 10,001 buttons with two references each. That is
    // 20,002 references, two more than a scope takes, and the message must still come only once.
    // The count goes up to the limit exactly, so a change of MaxAufgeschoben has to be followed
    // here.
    std::string viele = "<StackPanel x:Name='A'>";
    for (int i = 0; i <= 10'000; i++)
        viele += "<Button Tag='{Binding ElementName=A}' Content='{Binding ElementName=A}'/>";
    EXPECT_EQ(Diagnosen(Uebersetze(Seite(viele + "</StackPanel>"))),
              "LX0005 1,2+6 Mehr als 20000 Verweise auf Namen (ElementName, x:Reference) in einem "
              "Namensbereich; die übrigen sind nicht gebunden.\n");
}

/// Where references can't be read, nobody knows whether a page is wrong.
TEST(Uebersetzer, UrteiltNichtUeberUnbekanntes) {
    // Zeile has a base and a property from the namespace Fremd, which no reference supplies. The
    // two options tell the translator that the compilation has gaps and that references are
    // missing, so that it can't take an unknown name for a wrong one.
    const auto projekt = CSharp::Compilation::Create(
        u"Werkstatt",
        {CSharp::SyntaxTree::ParseText(
            u"namespace Werkstatt { public class Zeile : Fremd.Basis { public Fremd.Ding "
            u"D { get; set; } public string Name { get; set; } } }")},
        {CSharp::MetadataReference::CreateFromSource(u"Tervan.UI", VonUtf8(Lies("Rahmenwerk.cs")))},
        {.Lueckenhaft = true, .VerweiseFehlen = true});
    // Takes the compilation as a parameter and leaves out the dictionaries, as the pages of this
    // test differ in what is known and include nothing.
    const auto diagnosen = [](const char* inhalt, const CSharp::Compilation& kompilation) {
        const Dokument seite = LarixLeser::Lies(u"/p/Seite.larix", VonUtf8(Seite(inhalt)));
        return Diagnosen(Uebersetzer::Uebersetze({.Dokument = seite}, kompilation));
    };
    // The three pages touch the gap in different ways: a property that the unknown base might
    // have, a step into a property of unknown type, and a data type that is unknown itself. Fremd
    // could supply what is missing in each, so there must be silence.
    for (const char* gut : {"<Button x:DataType='w:Zeile' Content='{Binding Geerbt}'/>",
                            "<Button x:DataType='w:Zeile' Content='{Binding D.Irgendwas}'/>",
                            "<Button x:DataType='f:Ding' xmlns:f='using:Fremd' Content='{Binding Name}'/>"})
        EXPECT_EQ(diagnosen(gut, *projekt), "") << gut;
    // What is known completely is still judged. Name is a string, which has no member Falsch, and
    // Fehlt would have to be in the project's own namespace. The test asks only that there is a
    // message, not how it reads.
    EXPECT_NE(diagnosen("<Button x:DataType='w:Zeile' Content='{Binding Name.Falsch}'/>", *projekt), "");
    EXPECT_NE(diagnosen("<w:Fehlt/>", *projekt), "");

    // Without an SDK alone, only its own namespaces can have more.
    const auto ohneSdk = CSharp::Compilation::Create(u"Werkstatt", projekt->SyntaxTrees(),
                                                     projekt->References(), {.Lueckenhaft = true});
    // With Lueckenhaft alone the tolerance is narrower. Types under System and Microsoft may exist
    // unseen, so both pages pass, while the misspelt namespace Werkstat can't come from an SDK and
    // has to be reported.
    EXPECT_EQ(diagnosen("<s:Ding xmlns:s='using:System.Seltenes'/>", *ohneSdk), "");
    EXPECT_EQ(diagnosen("<m:Ding xmlns:m='using:Microsoft.Seltenes'/>", *ohneSdk), "");
    EXPECT_EQ(diagnosen("<f:Ding xmlns:f='using:Werkstat'/>", *ohneSdk),
              "LX0102 2,2+4 Typ „Ding“ nicht gefunden (Namensraum using:Werkstat).\n");
}

/// Made anew in testdaten/ with: larixc -r Rahmenwerk.cs Werkstatt.cs Farben.larix Alles.larix
TEST(Uebersetzer, SchreibtJedesKonstrukt) {
    // The documents get the bare names from the command above. The path of a document goes into
    // the #line directives, so another one would make the output differ from Alles.cs.
    const Dokument farben = LarixLeser::Lies(u"Farben.larix", VonUtf8(Lies("Farben.larix")));
    const Dokument alles = LarixLeser::Lies(u"Alles.larix", VonUtf8(Lies("Alles.larix")));
    // Offers just Farben.larix, the one dictionary of that command, and not the shared list of the
    // other tests.
    const Eingabe eingabe =
        Abhaengigkeiten::Waehle(alles, std::vector{Uebersetzer::LiesWoerterbuch(farben, Projekt())});
    const Ausgabe ausgabe = Uebersetzer::Uebersetze(eingabe, Projekt());
    EXPECT_EQ(Diagnosen(ausgabe), "");
    const std::u16string erwartet = VonUtf8(Lies("Alles.cs"));
    const auto da = Teile(ausgabe.Quelltext, u'\n'), soll = Teile(erwartet, u'\n');
    // Stops at the first line that differs, with its number, instead of printing two long texts.
    // The loop runs to the end of the longer text and takes a missing line as empty, so generated
    // lines beyond the expected end are noticed too.
    for (size_t i = 0; i < std::max(da.size(), soll.size()); i++)
        ASSERT_EQ(i < da.size() ? NachUtf8(da[i]) : "", i < soll.size() ? NachUtf8(soll[i]) : "")
            << "line " << i + 1;
}

/// What a page says is also what its C# does.
TEST(Uebersetzer, VerliertNichts) {
    // Goes in front of the content of a page that wants a key from Farben.larix, such as Rot in
    // the last case.
    const std::string farben =
        "<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
        "Source='Farben.larix'/></ResourceDictionary.MergedDictionaries></Window.Resources>";
    // The second text lists pieces of C#, divided by a vertical bar, that have to follow each
    // other in the output. In the first case X is set before Stelle is assigned. Stelle is a value
    // type, so the assignment copies it, and a value set on e1 afterwards wouldn't reach e0.
    const std::pair<std::string, std::u16string> faelle[] = {
        {"<w:Kunde><w:Kunde.Stelle><w:Stelle X='5'/></w:Kunde.Stelle></w:Kunde>",
         u"e1.X = 5;|e0.Stelle = e1;"},
        {"<Button>&#160;</Button>", u"e0.Content = "},
        {"<DataGrid SelectedIndex='1' Tag='Obst'/>",
         u".Tag = |.SelectedIndex = 1;"}, // once the rows are there
        // Such as a context menu, which all rows may share
        {"<Window.Resources><Button x:Key='E'/><DataTemplate x:Key='T'><Border Tag='{DynamicResource E}'/>"
         "</DataTemplate></Window.Resources>",
         u"SetResourceReference("},
        // The control wouldn't find what its template has for itself.
        {"<Window.Resources><ControlTemplate x:Key='T' "
         "TargetType='Button'><Border><Border.Resources><Thickness "
         "x:Key='L'>1</Thickness></Border.Resources><Button x:Name='R' Margin='{DynamicResource "
         "L}'/></Border>"
         "<ControlTemplate.Triggers><Trigger Property='IsPressed' Value='True'><Setter TargetName='R' "
         "Property='Margin' Value='2'/></Trigger></ControlTemplate.Triggers></ControlTemplate>"
         "</Window.Resources>",
         u"var e2 = new global::Tervan.UI.Thickness(1.0);|MarginProperty, c => | : e2, null"},
        {farben + "<Button Tag='{Binding Source={StaticResource Rot}}'/>",
         u"Source = (global::Tervan.UI.Media.SolidColorBrush)global::"},
    };
    for (const auto& [markup, soll] : faelle) {
        const std::u16string text = Uebersetze(Seite(markup)).Quelltext;
        // Moves along with the finds, so that each search begins where the last piece was found,
        // and this checks the order. After a miss it is npos, and the remaining pieces of the case
        // fail as well.
        size_t ort = 0;
        for (const std::u16string_view stueck : Teile(soll, u'|'))
            EXPECT_NE(ort = text.find(stueck, ort), text.npos) << markup << "\n" << NachUtf8(text);
    }
}

// Checks what an editor gets from a page without faults: the finds with place, kind, symbol, name
// scope and file, and the elements with their data type and the keys that can be used there.
TEST(Uebersetzer, SammeltWasDieSpracheBraucht) {
    Fundbuch buch(100, 100);
    const std::string seite =
        Seite("<Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary "
              "Source='Farben.larix'/></ResourceDictionary.MergedDictionaries>\n<Thickness "
              "x:Key='Luft'>1</Thickness></Window.Resources>\n<Button x:Name='Knopf' x:DataType='w:Kunde' "
              "Click='Klick'\nMargin='{StaticResource Luft}'\nContent='{Binding "
              "Nachbar.Name}'\nTag='{x:Static w:Thema.Zahl}'\nBackground='{StaticResource "
              "Rot}'\nOpacity='{Binding Path=\"Opacity\", ElementName=Knopf}'/>");
    EXPECT_EQ(Diagnosen(Uebersetze(seite, u"/p/Seite.larix", &buch)), "");
    std::u16string funde, elemente;
    // Leaves out the window and its resources on the first three lines, so the expected text is
    // about the button alone.
    for (const Fund& f : buch.Funde())
        if (f.Ort.Zeile > 3)
            funde +=
                Formatiere(u"{0},{1}+{2} {3} {4} = {5} {6} {7}\n", f.Ort.Zeile, f.Ort.Spalte, f.Laenge, f.Art,
                           f.Text, f.Symbol ? f.Symbol.ToDisplayString() : u"", f.Bereich, f.Datei);
    EXPECT_EQ(
        NachUtf8(funde),
        "4,2+6 Typ Button = Tervan.UI.Controls.Button 0 \n4,17+5 Name Knopf = Tervan.UI.Controls.Button 1 "
        "\n4,36+7 Typ Kunde = Werkstatt.Kunde 0 \n4,45+5 Ereignis Click = Tervan.UI.Controls.Button.Click 0 "
        "\n4,52+5 Handler Klick = Werkstatt.Seite.Klick(object?, System.EventArgs) 0 \n5,1+6 Eigenschaft "
        "Margin = Tervan.UI.FrameworkElement.Margin 0 \n5,25+4 SchluesselVerweis Luft = Tervan.UI.Thickness "
        "0 \n6,1+7 Eigenschaft Content = Tervan.UI.Controls.ContentControl.Content 0 \n6,19+7 Pfadstufe "
        "Nachbar = Werkstatt.Kunde.Nachbar 0 \n6,27+4 Pfadstufe Name = Werkstatt.Kunde.Name 0 \n7,1+3 "
        "Eigenschaft Tag = Tervan.UI.FrameworkElement.Tag 0 \n7,16+7 Typ Thema = Werkstatt.Thema 0 \n7,16+12 "
        "Mitglied w:Thema.Zahl = Werkstatt.Thema.Zahl 0 \n8,1+10 Eigenschaft Background = "
        "Tervan.UI.Controls.Control.Background 0 \n8,29+3 SchluesselVerweis Rot = "
        "Tervan.UI.Media.SolidColorBrush 0 /p/Farben.larix\n9,1+7 Eigenschaft Opacity = "
        "Tervan.UI.Visual.Opacity 0 \n9,47+5 NameVerweis Knopf = Tervan.UI.Controls.Button 1 \n9,25+7 "
        "Pfadstufe Opacity = Tervan.UI.Visual.Opacity 0 \n");
    for (const ElementKontext& e : buch.Elemente()) {
        elemente +=
            Formatiere(u"{0} {1} {2}:", e.Ort.Zeile, e.Typ.Name(), e.DatenTyp ? e.DatenTyp.Name() : u"-");
        for (const SchluesselInfo& k : e.Schluessel.Alle())
            elemente += u" " + k.Name;
        elemente += u"\n";
    }
    // The button lists the page's own key first and then those of the included file. The window
    // has neither a data type nor keys here, although its Resources declare some.
    EXPECT_EQ(NachUtf8(elemente), "1 Window -:\n4 Button Kunde: Luft Rot Lang1 Lang2 Lang3 Lang4\n");
}

/// A mistake further out takes nothing from the editor.
TEST(Uebersetzer, SammeltAuchInWasKeinenPlatzHat) {
    // Contains a name, a binding path and a reference to a name that is declared only after it.
    // These are the three kinds of finds asked for below, and the last one needs the scope to be
    // closed properly even in rejected markup.
    const std::string innen =
        "<StackPanel><Button x:Name='Knopf' Content='{Binding Opacity, ElementName=Bild}'/>"
        "<Border x:Name='Bild'/></StackPanel>";
    // Begins inside the start tag, so that a case can put an x:Key in front or leave it out.
    // Leaving it out is the fault in one of them.
    const std::string vorlage = "TargetType='Button'>" + innen;
    // The faults lie around or beside the same content: an unknown element or property, a second
    // child where one is allowed, content that is set twice, a template without a key, or one with
    // two roots. The content itself is correct, so none of the messages may come from it.
    for (const std::string& markup : {
             "<Fehlt>" + innen + "</Fehlt>",
             "<Control>" + innen + "</Control>",
             "<Border>" + innen + "<Button/></Border>",
             "<Border><Border.Fehlt>" + innen + "</Border.Fehlt></Border>",
             "<Button Content='1'>" + innen + "</Button>",
             "<Window.Resources><ControlTemplate " + vorlage + "</ControlTemplate></Window.Resources>",
             "<Window.Resources><ControlTemplate x:Key='V' " + vorlage +
                 "<Button/></ControlTemplate></Window.Resources>",
             "<Window.Resources><DataTemplate x:Key='V'>" + innen +
                 "<Button/></DataTemplate></Window.Resources>",
         }) {
        Fundbuch buch(100, 100);
        const Ausgabe ausgabe = Uebersetze(Seite(markup), u"/p/Seite.larix", &buch);
        // One message for the outer fault, and none for the content that lost its place through
        // it.
        EXPECT_EQ(ausgabe.Diagnosen.size(), 1U) << markup << Diagnosen(ausgabe);
        // Collecting for an editor mustn't change what is reported, so the same page is translated
        // again without a Fundbuch.
        EXPECT_EQ(Diagnosen(ausgabe), Diagnosen(Uebersetze(Seite(markup))));
        // Rejected content must not leave statements in the C#, even though it has been gone
        // through for its finds.
        EXPECT_EQ(ausgabe.Quelltext.find(u"StackPanel"), std::u16string::npos);
        // At least one find of each kind has to be there, which shows that the content was looked
        // into and not simply skipped.
        for (const FundArt art : {FundArt::Name, FundArt::Pfadstufe, FundArt::NameVerweis})
            EXPECT_NE(std::ranges::find(buch.Funde(), art, &Fund::Art), buch.Funde().end()) << markup;
    }
}

/// Their classes exist only when all of them are translated.
TEST(Uebersetzer, KenntAndereSeiten) {
    // Kachel has a built-in base, and Doppel is based on Kachel, that is on another page. Leer has
    // no x:Class, and the base of Unbekannt doesn't exist; neither may disturb the pages that are
    // in order.
    const std::pair<const char16_t*, std::string> seiten[] = {
        {u"Kachel", "<StackPanel x:Class='Werkstatt.Kachel' " + Kopf + "/>"},
        {u"Doppel", "<w:Kachel x:Class='Werkstatt.Doppel' " + Kopf + "/>"},
        {u"Leer", "<Window/>"},
        {u"Unbekannt", "<Gibtsnicht x:Class='Werkstatt.Unbekannt' " + Kopf + "/>"}};
    std::vector<Uebersetzer::Seitenklasse> klassen;
    // LiesKlasse can return nothing for a page, and such a page is passed over.
    for (const auto& [name, text] : seiten)
        if (const auto klasse = Uebersetzer::LiesKlasse(LarixLeser::Lies(name, VonUtf8(text))))
            klassen.push_back(*klasse);
    // The classes are declared together, because the base of Doppel is itself one of them and
    // would be unknown alone. The declarations are parsed as C# and go into a new compilation, so
    // the shared project stays without them.
    const auto projekt =
        Projekt().AddSyntaxTrees({CSharp::SyntaxTree::ParseText(Uebersetzer::Erklaere(klassen, Projekt()))});
    // Margin and Opacity are inherited from the framework, and Doppel gets Opacity by way of
    // Kachel. The page is free of messages only if both chains of bases can be followed to their
    // end.
    const Dokument seite = LarixLeser::Lies(
        u"/p/Seite.larix",
        VonUtf8(Seite("<StackPanel><w:Kachel Margin='1'/><w:Doppel Opacity='1'/></StackPanel>")));
    EXPECT_EQ(Diagnosen(Uebersetzer::Uebersetze({.Dokument = seite}, *projekt)), "");
}

TEST(Uebersetzer, NenntDateienUndHerkunft) {
    // The folders don't appear in the name, and the space has become an underscore. The path is
    // written with backslashes, which have to work as separators on any platform.
    EXPECT_EQ(Uebersetzer::Hinweisname(u"C:\\x\\Main Window.larix"), u"Main_Window.larix.5f2f3723.g.cs");
    const Dokument dokument = LarixLeser::Lies(
        u"a.larix", VonUtf8(Seite("<StackPanel><DataGrid><DataGridTextColumn/></DataGrid></StackPanel>")));
    // The last argument asks for the Merke calls, which tie an object to its place in the markup.
    // The tests above do without it.
    const Ausgabe ausgabe = Uebersetzer::Uebersetze({.Dokument = dokument}, Projekt(), {}, nullptr, true);
    std::string marken;
    // Cuts a line down to the part from Merke on, so the expected text doesn't depend on how the
    // call is qualified or indented.
    for (std::u16string_view zeile : Teile(ausgabe.Quelltext, u'\n'))
        if (size_t merke = zeile.find(u"Merke"); merke != zeile.npos)
            marken += NachUtf8(zeile.substr(merke)) + " ";
    // The window at 1,2 is this, the StackPanel at 2,2 is e0 and the DataGrid is e1. The
    // StackPanel tag takes columns 1 to 12 and the next angle bracket column 13, so the name
    // DataGrid begins at 14. The column inside the grid gets no mark.
    EXPECT_EQ(marken, "Merke(this, 1, 2); Merke(e0, 2, 2); Merke(e1, 2, 14); ");
}
