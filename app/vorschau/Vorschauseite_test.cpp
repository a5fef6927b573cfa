/*
 * Sends pages through the translator into a Vorschauseite and checks its answers. The fixture's
 * Lade translates the markup, packs the result and sends it as a load; Frage then asks about the
 * page that is loaded. All requests in a test go to the same seite, so their order counts:
 * pictures and input build on what came before. One test rebuilds its page by hand in C++ and
 * compares the pictures, the others look at hits, properties, hints and errors.
 */
#include "app/vorschau/Vorschauseite.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/uebersetzer/Uebersetzer.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/PngSchreiber.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Designer {

using namespace Controls;

class VorschauseiteTest : public testing::Test {
protected:
    /// Translates pages as the language server does, and loads the first one.
    VorschauInhalt Lade(std::vector<std::u16string> seiten, const std::u16string& klasse,
                        VorschauKopf frage = {.Breite = 400, .Hoehe = 300, .Skalierung = 1}) {
        // The reference files are found relative to the test program, so it has to lie two folders
        // below the one that holds plattform.
        const std::u16string ordner = Pfad::Verbinde(Programmordner(), u"../../plattform/dotnet/");
        // Gives the translator the C# half of P.Seite, an empty partial class.
        const auto kompilation = CSharp::Compilation::Create(
            u"Probe", {CSharp::SyntaxTree::ParseText(u"namespace P { public partial class Seite { } }")},
            {CSharp::MetadataReference::CreateFromFile(ordner + u"System.cs"),
             CSharp::MetadataReference::CreateFromFile(ordner + u"Tervan.UI.cs")});
        std::vector<Larix::Dokument> dokumente;
        std::vector<Larix::Woerterbuch> tabellen;
        for (size_t i = 0; i < seiten.size(); i++) {
            // The first page is always Seite.larix and a further one Buch.larix, the name that
            // Source uses in the markup. With more than two pages, names would repeat.
            dokumente.push_back(Larix::LarixLeser::Lies(i ? u"/p/Buch.larix" : u"/p/Seite.larix", seiten[i]));
            // All tables are read before the first page is translated, because a page may use
            // resources of one that comes later in the list.
            tabellen.push_back(Larix::Uebersetzer::LiesWoerterbuch(dokumente.back(), *kompilation));
        }
        Protokoll::Abbild abbild;
        for (const Larix::Dokument& dokument : dokumente) {
            const Larix::Ausgabe ausgabe = Larix::Uebersetzer::Uebersetze(
                Larix::Abhaengigkeiten::Waehle(dokument, tabellen), *kompilation, {}, nullptr, true);
            // Marks the test as failed but goes on, so the answer to the load can still be
            // checked.
            for (const auto& d : ausgabe.Diagnosen)
                ADD_FAILURE() << NachUtf8(d.Text);
            abbild.Quellen.push_back({Larix::Uebersetzer::LiesKlasse(dokument)->Klasse, ausgabe.Quelltext});
        }
        // Art and Klasse are overwritten here; size, scaling and theme stay as the caller gave
        // them.
        frage.Art = u"laden";
        frage.Klasse = klasse;
        return seite.Beantworte(frage, abbild.Schreibe());
    }
    VorschauKopf Frage(VorschauKopf frage) { return seite.Beantworte(frage, {}).Kopf; }

    // Reuses the thread's dispatcher if there is one. It is declared before seite, so it exists
    // first and is released after the page has been torn down.
    const Ref<Dispatcher> dispatcher{Dispatcher::Aktuell() ? Dispatcher::Aktuell()
                                                           : Dispatcher::Erzeuge().get()};
    Vorschauseite seite;
};

// Ends in the middle of the attribute: the text that follows adds the class name and the closing
// quote, as in P.Seite">.
constexpr const char16_t* Kopf = u" xmlns=\"urn:tervan:larix\" xmlns:x=\"urn:tervan:larix:x\" x:Class=\"P.";

// The markup and the window built by hand below have to agree in every value, since the pictures
// are compared exactly. Who changes one must change the other.
TEST_F(VorschauseiteTest, ZeigtWasDasProgrammZeigt) {
    const std::u16string buch = std::u16string(u"<ResourceDictionary") + Kopf + uR"(Buch">
        <SolidColorBrush x:Key="Rot" Color="#B22222" />
        <Style x:Key="Fett" TargetType="TextBlock">
            <Setter Property="TextElement.FontWeight" Value="Bold" />
            <Setter Property="TextElement.Foreground" Value="{StaticResource Rot}" />
        </Style></ResourceDictionary>)";
    // Brings together a style from another page, a margin of two numbers, star rows, an attached
    // property, text as content and a key of the theme.
    const std::u16string text = std::u16string(u"<Window") + Kopf + uR"(Seite">
        <Window.Resources><ResourceDictionary.MergedDictionaries><ResourceDictionary Source="Buch.larix" />
        </ResourceDictionary.MergedDictionaries></Window.Resources>
        <Grid Margin="8,4">
            <Grid.RowDefinitions><RowDefinition Height="Auto" /><RowDefinition Height="2*" /></Grid.RowDefinitions>
            <TextBlock Style="{StaticResource Fett}" Text="Überschrift" />
            <StackPanel Grid.Row="1" Orientation="Horizontal" Spacing="6">
                <Button x:Name="Ja" Content="Ja" Width="90" VerticalAlignment="Top" />
                <CheckBox IsChecked="True">Merken</CheckBox>
                <Border Width="20" Background="{DynamicResource Fluent.Farben.Akzent}" />
            </StackPanel>
        </Grid></Window>)";
    for (const bool dunkel : {false, true}) {
        // Both rounds use the same seite, which remembers the light picture. Without Voll the dark
        // round would send a difference to it, and not surely the whole picture that is compared
        // below.
        const VorschauInhalt bild =
            Lade({text, buch}, u"P.Seite",
                 {.Breite = 400, .Hoehe = 300, .Skalierung = 1.5, .Dunkel = dunkel, .Voll = true});
        ASSERT_TRUE(bild.Kopf.Ok) << NachUtf8(bild.Kopf.Fehler);
        // The list must hold this hint alone, so a further one about something the preview
        // couldn't do fails the test.
        EXPECT_EQ(bild.Kopf.Hinweise,
                  std::vector<std::u16string>{u"Die Vorschau zeigt die Seite ohne ihren Code-Behind."});
        // 400 units at a scaling of 1.5.
        EXPECT_EQ(bild.Kopf.BildBreite, 600);

        auto fenster = Neu<Window>();
        auto gitter = Neu<Layout::Grid>();
        // The "8,4" of the markup: 8 left and right, 4 above and below.
        gitter->SetMargin({8, 4, 8, 4});
        for (const auto hoehe : {Layout::GridLength::Auto(), Layout::GridLength::Star(2)}) {
            auto zeile = Neu<Layout::RowDefinition>();
            zeile->SetHeight(hoehe);
            gitter->RowDefinitions.Add(zeile);
        }
        auto titel = Neu<TextBlock>();
        titel->SetText(u"Überschrift");
        // The number behind Bold in the style.
        titel->SetValue(TextElement::FontWeightProperty, 700);
        // #B22222 names no alpha, so the colour is opaque with 255.
        titel->SetValue(TextElement::ForegroundProperty,
                        Neu<Media::SolidColorBrush>(Media::Color{255, 0xB2, 0x22, 0x22}));
        auto reihe = Neu<Layout::StackPanel>();
        reihe->SetOrientation(Layout::Orientation::Horizontal);
        reihe->SetSpacing(6);
        Layout::Grid::SetRow(*reihe, 1);
        auto ja = Neu<Button>();
        ja->SetContent(u"Ja");
        ja->SetWidth(90);
        ja->SetVerticalAlignment(VerticalAlignment::Top);
        auto merken = Neu<CheckBox>();
        merken->SetIsChecked(true);
        merken->SetContent(u"Merken");
        reihe->Children.Add(ja);
        reihe->Children.Add(merken);
        auto farbe = Neu<Border>();
        farbe->SetWidth(20);
        // Takes the brush straight from the theme, where the page goes through the name
        // Fluent.Farben.Akzent.
        farbe->SetBackground(*Themes::Fluent::Erzeuge(dunkel)->Ressourcen->TryGet(Themes::Farben::Akzent));
        reihe->Children.Add(farbe);
        gitter->Children.Add(titel);
        gitter->Children.Add(reihe);
        fenster->SetContent(gitter);
        auto host = Neu<Hosts::HeadlessHost>();
        // From here on the same order as in Vorschauseite::Lade: theme, Show, scaling, size, then
        // frames.
        fenster->SetTheme(Themes::Fluent::Erzeuge(dunkel));
        fenster->Show(host);
        const auto schirm = host->Fenster().back();
        schirm->SetzeSkalierung(1.5);
        schirm->SetzeGroesse({400, 300});
        schirm->Bilder();
        schirm->BehalteBild(dunkel ? u"vorschau_dunkel" : u"vorschau_hell");
        // Compares encoded bytes, so a single pixel that differs is enough to fail.
        EXPECT_TRUE(Hosts::PngAus(*schirm->Flaeche(), schirm->Flaeche()->Gesamt()) == bild.Nutzlast);
        schirm->Dispose();
    }
}

TEST_F(VorschauseiteTest, FindetElementeUndLaesstSichBedienen) {
    const std::u16string text = std::u16string(u"<UserControl") + Kopf + uR"(Seite">
<Canvas><CheckBox Canvas.Left="20" Canvas.Top="30" Width="100" Height="40" Content="Ein" /></Canvas></UserControl>)";
    ASSERT_TRUE(Lade({text}, u"P.Seite").Kopf.Ok);
    // The box covers 20 to 120 across and 30 to 70 down, so 30, 40 lies inside. The chain is
    // CheckBox, Canvas, UserControl.
    const VorschauKopf treffer = Frage({.Art = u"treffer", .X = 30, .Y = 40});
    ASSERT_EQ(treffer.Kette->size(), 3u);
    // Column 10 is where the tag's name starts: <Canvas> takes 8 characters, the bracket is the
    // ninth and the C the tenth.
    EXPECT_EQ(*treffer.Kette->at(0), (Protokoll::Glied{2, 10, 20, 30, 100, 40, u"CheckBox"}));
    EXPECT_EQ(treffer.Kette->at(1)->Typ, u"Canvas");
    // Misses the CheckBox, which leaves the Canvas and the UserControl.
    EXPECT_EQ(Frage({.Art = u"treffer", .X = 300, .Y = 200}).Kette->size(), 2u); // an empty panel

    // Asks again on each call, so it sees the value after the input; "?" stands for a property
    // that isn't listed.
    const auto wert = [&](std::u16string_view name) {
        for (const auto& e : Frage({.Art = u"eigenschaften", .Zeile = 2, .Spalte = 10}).Eigenschaften)
            if (e.Name == name)
                return e.Wert;
        return std::u16string(u"?");
    };
    EXPECT_EQ(wert(u"Canvas.Left"), u"20");
    EXPECT_EQ(wert(u"IsChecked"), u"False");
    // This answer already takes in how the pressed box looks, so the next one holds what changes
    // on release alone.
    Frage({.Art = u"eingabe", .X = 30, .Y = 40, .Ereignis = u"druecken"});
    const VorschauInhalt danach =
        seite.Beantworte({.Art = u"eingabe", .X = 30, .Y = 40, .Ereignis = u"loslassen"}, {});
    EXPECT_EQ(wert(u"IsChecked"), u"True");
    ASSERT_EQ(danach.Kopf.Kacheln->size(), 1u); // only what has changed
    EXPECT_FALSE(danach.Kopf.Voll);
    // The box is 100 wide, which leaves 10 pixels to spare, far below the 400 of the whole
    // picture.
    EXPECT_LE(danach.Kopf.Kacheln->at(0)->B, 110);
    EXPECT_FALSE(Frage({.Art = u"eigenschaften", .Zeile = 9, .Spalte = 9}).Ok);
}

TEST_F(VorschauseiteTest, ZeigtDatumUndVerformung) {
    // Has three values written as text: a date, a transform of six numbers and a Matrix given by a
    // word.
    const std::u16string text = std::u16string(u"<UserControl") + Kopf + uR"(Seite">
<DatePicker SelectedDate="2027-05-04" RenderTransform="1,0.5,0,1,0,0">
<DatePicker.Resources><Matrix x:Key="M">Identity</Matrix></DatePicker.Resources></DatePicker></UserControl>)";
    // No further hint may appear, so none of the three values may lead to one.
    EXPECT_EQ(Lade({text}, u"P.Seite").Kopf.Hinweise,
              std::vector<std::u16string>{u"Die Vorschau zeigt die Seite ohne ihren Code-Behind."});
    const auto eigenschaften = Frage({.Art = u"eigenschaften", .Zeile = 2, .Spalte = 2}).Eigenschaften;
    EXPECT_TRUE(std::ranges::any_of(eigenschaften, [](const auto& e) {
        // Compares the date alone and leaves open what the text says after it.
        return e.Name == u"SelectedDate" && e.Wert.starts_with(u"2027-05-04");
    }));
}

TEST_F(VorschauseiteTest, SagtWasFehlt) {
    // The load brings no page at all, so P.Seite can't be created.
    EXPECT_FALSE(Lade({}, u"P.Seite").Kopf.Ok);
    // Two bytes that are no Abbild: reading them throws inside the load, and the message has to
    // arrive in Fehler.
    EXPECT_EQ(seite.Beantworte({.Art = u"laden"}, std::vector<uint8_t>{'M', 'Z'}).Kopf.Fehler,
              u"Das ist kein Abbild, das diese Vorschau zeigen kann.");
    // Kopf leaves the class attribute open, so the text closes it after Seite and can add
    // x:DataType.
    const std::u16string text = std::u16string(u"<UserControl") + Kopf + uR"(Seite" x:DataType="Button">
        <Button Content="{Binding Content, FallbackValue=leer}" /></UserControl>)";
    // The same seite loads a good page after two failures. A binding doesn't stop it but adds a
    // second hint, and the order of the hints counts.
    EXPECT_EQ(Lade({text}, u"P.Seite").Kopf.Hinweise,
              (std::vector<std::u16string>{u"Die Vorschau zeigt die Seite ohne ihren Code-Behind.",
                                           u"Bindungen an Daten bleiben in der Vorschau leer."}));
}

} // namespace Tervan::UI::Designer
