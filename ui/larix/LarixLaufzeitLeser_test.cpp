/*
 * Checks a reader that turns markup text into live elements while the program runs, and the data
 * objects that feed its bindings. A typical test hands a markup string and perhaps a LarixObjekt
 * to Baue, then changes the data or the elements and looks at the other side. Bad markup shows in
 * Meldungen, input written to the data shows in Eingegeben, and events arrive at the callback
 * given to Baue. Many tests collect what they hear in one string, because the order of the reports
 * is part of what they check. The last test covers the data classes and paths without a view.
 */
#include "ui/larix/LarixLaufzeitLeser.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Hyperlink.h"
#include "ui/text/Inline.h"
#include "ui/text/TextBlock.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Markup::Laufzeit {
namespace {

/// The markup of one element, with the namespaces that it needs.
Ref<LarixErgebnis> Baue(std::u16string_view markup, const Ref<LarixObjekt>& daten = nullptr,
                        const Rueckruf<const LarixEreignisFall&>& ereignis = {}) {
    // The name ends at the first space, slash or bracket, so "<Grid Margin=..." is cut after
    // "<Grid" and the namespaces go in between. Markup without any of these, such as the unclosed
    // "<Border", gives npos; min turns that into the full length, and the namespaces land at the
    // end.
    const size_t name = std::min(markup.find_first_of(u" />"), markup.size());
    return LarixLaufzeitLeser::Lies(Verbinde(markup.substr(0, name),
                                             uR"( xmlns="urn:tervan:larix" xmlns:x="urn:tervan:larix:x")",
                                             markup.substr(name)),
                                    daten, ereignis);
}

// Counts the direct children of the root, from 0. The root has to be a panel and the child a T,
// since both casts are dereferenced without a check.
template <typename T = UIElement>
T& Kind(const LarixErgebnis& ansicht, size_t index) {
    return *Als<T>(&Als<Layout::Panel>(ansicht.Wurzel())->Children[index]);
}

// Builds new texts on each call, so a name that comes again in a later list has to be recognised
// by its value.
Ref<LarixListe> Liste(const std::vector<const char16_t*>& namen) {
    auto liste = Neu<LarixListe>();
    for (const char16_t* name : namen)
        liste->Add(std::u16string(name));
    return liste;
}

TEST(LarixLaufzeitLeser, BautElementeMitInhalt) {
    auto ansicht = Baue(uR"(<Grid Margin="1,2" Background="Red">
        <Grid.RowDefinitions><RowDefinition Height="2*"/><RowDefinition/></Grid.RowDefinitions>
        <Button Grid.Row="1" x:Name="ok" IsDefault="True">
            Alles   klar <ToolTipService.ToolTip><TextBlock/></ToolTipService.ToolTip></Button>
        <TextBlock>Ein <Bold>fettes</Bold> Wort</TextBlock>
        <ItemsControl>Eins<Border/></ItemsControl>
        <Button>{}</Button>
        <Button Content="{}{Binding}"/>
    </Grid>)");
    // The message after << is evaluated only when the check fails, so reading the first entry of
    // an empty list can't happen here.
    ASSERT_TRUE(ansicht->Meldungen().empty()) << NachUtf8(WertText(ansicht->Meldungen()[0]));
    auto& gitter = *Als<Layout::Grid>(ansicht->Wurzel());
    // Two numbers stand for left and right, then top and bottom: "1,2" becomes 1, 2, 1, 2.
    EXPECT_EQ(gitter.Margin(), (Thickness{1, 2, 1, 2}));
    EXPECT_EQ(gitter.RowDefinitions[0].Height(), Layout::GridLength::Star(2));
    auto& knopf = Kind<Controls::Button>(*ansicht, 0);
    // Line breaks and runs of spaces shrink to one space and the ends are trimmed. The tooltip
    // element that follows the text inside the button sets a property and does not count as a
    // second content.
    EXPECT_EQ(knopf.Content()->ToString(), u"Alles klar");
    EXPECT_EQ(Layout::Grid::GetRow(knopf), 1);
    EXPECT_TRUE(Als<Controls::TextBlock>(Controls::ToolTipService::GetToolTip(knopf)));
    EXPECT_EQ(knopf.Name(), u"ok");
    // Inhalt joins the texts of all inlines, and the spaces around the bold word must survive the
    // trimming.
    EXPECT_EQ(Kind<Controls::TextBlock>(*ansicht, 1).Inhalt(), u"Ein fettes Wort");
    EXPECT_EQ(Kind<Controls::ItemsControl>(*ansicht, 2).Items().Item(0)->ToString(), u"Eins");
    // Loose text and an element each become an item, in the order of the markup.
    EXPECT_EQ(Kind<Controls::ItemsControl>(*ansicht, 2).Items().Count(), 2);
    // A leading {} says that the rest is plain text, so the braces after it start no binding. The
    // button before this one holds nothing but {}, and has to pass without a message.
    EXPECT_EQ(Kind<Controls::Button>(*ansicht, 4).Content()->ToString(), u"{Binding}");
}

// A mistake costs one message with a fixed id, and reading goes on with the rest. The table holds
// one mistake for each markup, so a second message would mean that one mistake has set off
// another.
TEST(LarixLaufzeitLeser, MeldetWasNichtGehtUndBautWeiter) {
    const struct {
        // Meldung is the beginning of "id text". Entries that end in a space or a colon leave open
        // what follows, for instance the details of a syntax error.
        const char16_t *Markup, *Meldung;
    } faelle[] = {
        {uR"(<Border)", u"LXL0001 "},
        {uR"(<Gibtsnicht/>)", u"LXL0101 Unbekanntes Element „Gibtsnicht“."},
        {uR"(<WindowsHost/>)", u"LXL0101 Unbekanntes Element „WindowsHost“."},
        {uR"(<Run/>)", u"LXL0104 Die Wurzel muss ein Element sein, nicht Run."},
        {uR"(<Border.Child/>)",
         u"LXL0104 Das Eigenschaftselement „Border.Child“ steht nicht in seinem Element."},
        {uR"(<Border><e:A xmlns:e="using:App"/></Border>)",
         u"LXL0100 Eigene Namensräume (using:App) sind in LARIX zur Laufzeit nicht unterstützt."},
        {uR"(<Border><e:A xmlns:e="urn:x"/></Border>)",
         u"LXL0101 Unbekannter Namensraum „urn:x“ am Element „A“."},
        {uR"(<Border><Style/></Border>)", u"LXL0100 „Style“ ist in LARIX zur Laufzeit nicht unterstützt."},
        {uR"(<Border><Border.Style/></Border>)",
         u"LXL0100 „Border.Style“ (Ressourcen, Styles, Vorlagen, Trigger) ist in LARIX zur Laufzeit nicht "
         u"unterstützt."},
        {uR"(<Border><Border.Wo/></Border>)", u"LXL0102 „Border“ hat keine Eigenschaft „Wo“."},
        {uR"(<Border><Grid.Children/></Border>)",
         u"LXL0104 Das Eigenschaftselement „Grid.Children“ steht nicht in seinem Element."},
        {uR"(<Border x:Name="1a"/>)", u"LXL0102 Der Name „1a“ ist kein gültiger Name."},
        {uR"(<Border x:Name="a"><Border x:Name="a"/></Border>)", u"LXL0102 Der Name „a“ kommt mehrfach vor."},
        {uR"(<Border x:Class="a"/>)", u"LXL0100 x:Class ist in LARIX zur Laufzeit nicht unterstützt."},
        {uR"(<TextBlock><Run Grid.Row="1"/></TextBlock>)", u"LXL0102 „Grid.Row“ gilt nur für UIElement."},
        {uR"(<Border Grid.Reihe="1"/>)", u"LXL0102 Unbekannte angehängte Eigenschaft „Grid.Reihe“."},
        {uR"(<Border Hoehe="1"/>)", u"LXL0102 „Border“ hat keine Eigenschaft und kein Ereignis „Hoehe“."},
        {uR"(<Grid Children="1"/>)",
         u"LXL0102 „Children“ lässt sich nicht setzen; Einträge stehen als Kinder im "
         u"Eigenschaftselement."},
        {uR"(<Border Width="breit"/>)", u"LXL0103 „breit“ passt nicht zu Width (Double)."},
        {uR"(<Border Width="-1"/>)", u"LXL0105 Width liess sich nicht setzen: "},
        {uR"(<Border Width="{x:Null}"/>)", u"LXL0103 Width (Double) kann nicht null sein."},
        {uR"(<Border Width="{Binding"/>)", u"LXL0103 Fehlerhafte Markup-Erweiterung: "},
        {uR"(<Border Width="{StaticResource a}"/>)",
         u"LXL0100 {StaticResource} ist in LARIX zur Laufzeit nicht unterstützt."},
        {uR"(<Border Width="{Binding {x:Null}}"/>)",
         u"LXL0100 Geschachtelte Markup-Erweiterungen sind in LARIX zur Laufzeit nicht unterstützt."},
        {uR"(<Border Width="{Binding a}"/>)", u"LXL0106 Die Ansicht hat keine Daten für Bindungen."},
        {uR"(<Border Width="{Binding a, Converter=b}"/>)",
         u"LXL0100 Converter in einer Bindung ist in LARIX zur Laufzeit nicht unterstützt (nur Pfad und "
         u"Mode)."},
        {uR"(<Border><Border/><Border/></Border>)", u"LXL0104 Border nimmt nur einen Inhalt auf."},
        {uR"(<Border>Text</Border>)", u"LXL0103 Der Text passt nicht zu Child (UIElement)."},
        {uR"(<Border><Run/></Border>)", u"LXL0104 Run passt nicht in Border (UIElement erwartet)."},
        {uR"(<Separator>Text</Separator>)", u"LXL0104 „Separator“ nimmt keinen Inhalt auf."},
        {uR"(<Button Click="a-b"/>)", u"LXL0107 „a-b“ ist kein gültiger Handlername (Buchstaben, Ziffern, _, "
                                      u"höchstens 128 Zeichen)."},
    };
    for (const auto& fall : faelle) {
        auto ansicht = Baue(fall.Markup);
        // ASSERT and not EXPECT, because the first message is read right below. It ends the whole
        // test at the first case that fails.
        ASSERT_EQ(ansicht->Meldungen().size(), 1u) << NachUtf8(fall.Markup);
        const auto& m = ansicht->Meldungen()[0];
        // A find result of 0 means that the message starts with the expected text.
        EXPECT_EQ(NachUtf8(Verbinde(m.Id, u" ", m.Text)).find(NachUtf8(fall.Meldung)), 0u)
            << NachUtf8(fall.Markup) << "\n"
            << NachUtf8(m.Text);
    }
    // The unknown attribute and the unknown element give one message each. The unknown element
    // leaves no gap among the children, so the Border behind it has index 0.
    auto ansicht = Baue(uR"(<StackPanel Falsch="1"><Falsch/><Border Width="7"/></StackPanel>)");
    EXPECT_EQ(ansicht->Meldungen().size(), 2u);
    EXPECT_EQ(Kind<FrameworkElement>(*ansicht, 0).Width(), 7);

    // Two thousand unknown elements would give as many messages. The list stops at MaxMeldungen,
    // and its last place goes to the notice that the rest is left out.
    std::u16string viele = u"<StackPanel>";
    for (int i = 0; i < 2000; i++)
        viele += u"<A/>";
    ansicht = Baue(viele + u"</StackPanel>");
    EXPECT_EQ(ansicht->Meldungen().size(), LarixErgebnis::MaxMeldungen);
    EXPECT_EQ(ansicht->Meldungen().back().Text, u"Weitere Meldungen entfallen.");
}

// A Hyperlink lies among the inlines of a text and not among child elements, yet its Click must
// reach the same callback as that of a button.
TEST(LarixLaufzeitLeser, VerweiseMeldenIhrenKlick) {
    std::u16string gerufen;
    auto ansicht = Baue(uR"(<TextBlock><Hyperlink Click="Los">da</Hyperlink></TextBlock>)", nullptr,
                        [&](const LarixEreignisFall& fall) { gerufen += fall.Handler; });
    Als<Controls::Hyperlink>(&Als<Controls::TextBlock>(ansicht->Wurzel())->Inlines()[0])->Loese();
    EXPECT_EQ(gerufen, u"Los");
}

// A case consists of the handler from the markup, the x:Name of the element and the name of the
// event. The button has no x:Name, so its middle part stays empty.
TEST(LarixLaufzeitLeser, EreignisseNennenHandlerUndElement) {
    std::vector<LarixEreignisFall> faelle;
    auto ansicht = Baue(uR"(<Popup Opened="Auf" x:Name="p"><Button Click="Los"/></Popup>)", nullptr,
                        [&](const LarixEreignisFall& fall) { faelle.push_back(fall); });
    auto& popup = *Als<Controls::Popup>(ansicht->Wurzel());
    popup.Opened(popup);
    auto& knopf = *Als<Controls::Button>(popup.Child());
    auto klicke = [&] {
        // Each raise gets new arguments, so nothing that an earlier one left in them can stop the
        // second click.
        RoutedEventArgs e(Controls::ButtonBase::ClickEvent);
        knopf.RaiseEvent(e);
    };
    klicke();
    EXPECT_EQ(faelle, (std::vector<LarixEreignisFall>{{u"Auf", u"p", u"Opened"}, {u"Los", u"", u"Click"}}));
    // Dispose cuts the callbacks while the elements live on. The same two events are raised once
    // more, and the count has to stay at 2.
    ansicht->Dispose();
    klicke();
    popup.Opened(popup);
    EXPECT_EQ(faelle.size(), 2u);
}

// One value, kunde.breite, feeds three properties with different modes. The third Border is bound
// to an object that doesn't exist, which is no error while building, only when something is to be
// written there.
TEST(LarixLaufzeitLeser, BindungenFolgenDenDatenUndDemBenutzer) {
    auto daten = Neu<LarixObjekt>(), kunde = Neu<LarixObjekt>();
    daten->Setze(u"kunde", kunde);
    kunde->Setze(u"breite", 10.0);
    auto ansicht = Baue(uR"(<StackPanel><Border Width="{Binding kunde.breite}"/>
        <Border Width="{Binding kunde.breite, Mode=TwoWay}" Height="{Binding Path=kunde.breite, Mode=OneTime}"/>
        <Border Width="{Binding fehlt.breite, Mode=TwoWay}"/></StackPanel>)",
                        daten);
    ASSERT_EQ(ansicht->Meldungen().size(), 0u);
    auto& eins = Kind<FrameworkElement>(*ansicht, 0);
    auto& zwei = Kind<FrameworkElement>(*ansicht, 1);
    std::u16string eingaben;
    // Hears only of values that an element has written to the data, not of those the program sets
    // with Setze.
    ansicht->Eingegeben += [&](const std::u16string& pfad, const Ref<Objekt>& wert) {
        eingaben += Verbinde(pfad, u"=", wert, u";");
    };

    // The data hold an integer here and a double before; both fit a Width.
    kunde->Setze(u"breite", int64_t(20));
    EXPECT_EQ(eins.Width(), 20);
    // The new width travels from zwei into the data and from there to eins. Height reads the same
    // path but with OneTime, so it keeps the 10 it got when the view was built.
    zwei.SetWidth(30);
    EXPECT_EQ(eins.Width(), 30);
    EXPECT_EQ(zwei.Height(), 10);
    // The 20 set by the program is missing here, since it came from the data and not from an
    // element.
    EXPECT_EQ(eingaben, u"kunde.breite=30;");

    auto andere = Neu<LarixObjekt>();
    andere->Setze(u"breite", u"40");
    // Replaces an object in the middle of the path. The bindings have to let go of the old kunde
    // and follow the new one, whose text "40" is converted to a number.
    daten->Setze(u"kunde", andere);
    EXPECT_EQ(zwei.Width(), 40);
    kunde->Setze(u"breite", 50.0); // no longer on the way
    EXPECT_EQ(zwei.Width(), 40);

    // Neither text is a number. Both live Width bindings complain about the first and stay silent
    // about the second; the write to the missing object below adds the third message. That is why
    // message 0 names "breit" and not "breiter".
    andere->Setze(u"breite", u"breit");
    andere->Setze(u"breite", u"breiter");
    Kind<FrameworkElement>(*ansicht, 2).SetWidth(1);
    ASSERT_EQ(ansicht->Meldungen().size(), 3u); // once for each binding
    EXPECT_EQ(ansicht->Meldungen()[0].Text,
              u"Der Wert „breit“ aus „kunde.breite“ passt nicht zu Width (Double).");
    EXPECT_EQ(ansicht->Meldungen()[2].Text,
              u"„fehlt.breite“ lässt sich nicht schreiben (fehlt ein Objekt auf dem Weg?).");

    // Answers every change with 70. It doesn't run forever: the 80 calls it, its 70 calls it
    // again, and the second 70 equals what is stored, so Setze returns without telling anyone.
    andere->PropertyChanged += [&](Objekt&, std::u16string_view) { andere->Setze(u"breite", 70.0); };
    zwei.SetWidth(80);
    EXPECT_EQ(zwei.Width(), 70) << "the program has corrected it";
    // The new object has no breite, so the bound widths return to their unset value, NaN, instead
    // of keeping 70.
    daten->Setze(u"kunde", Neu<LarixObjekt>());
    EXPECT_TRUE(std::isnan(zwei.Width())) << "nothing stays of other data";

    // After Dispose the elements stay as they are, and a change of the data no longer reaches
    // them.
    ansicht->Dispose();
    andere->Setze(u"breite", 60.0);
    EXPECT_TRUE(std::isnan(eins.Width()));
}

// SelectedIndex stands before the children in the markup, but can hold only once they exist. It
// therefore has to be applied after them, both as a fixed value and as a binding.
TEST(LarixLaufzeitLeser, WaehltUnterDenKindern) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"wahl", Verpacke(int64_t(1)));
    auto ansicht = Baue(uR"(<StackPanel><ListBox SelectedIndex="1">Eins<Border/></ListBox>
        <ListBox SelectedIndex="{Binding wahl, Mode=TwoWay}">Eins<Border/></ListBox></StackPanel>)",
                        daten);
    EXPECT_TRUE(ansicht->Meldungen().empty());
    for (size_t i : {0, 1})
        EXPECT_EQ(Kind<Controls::ListBox>(*ansicht, i).SelectedIndex(), 1);
    // While the list was still empty, the TwoWay binding must not have written "nothing chosen"
    // over the 1.
    EXPECT_EQ(daten->TryGet(u"wahl").value()->ToString(), u"1");
}

/// In whatever order the data come, elements show them, and nothing counts as done by the user.
TEST(LarixLaufzeitLeser, WasVonAnderenDatenAbhaengtKommtNach) {
    auto daten = Neu<LarixObjekt>();
    std::u16string eingaben;
    // Captures daten by reference, so each view is built on the object that the variable holds at
    // that moment.
    auto baue = [&](std::u16string_view markup) {
        auto ansicht = Baue(markup, daten);
        EXPECT_TRUE(ansicht->Meldungen().empty());
        ansicht->Eingegeben += [&](const std::u16string& pfad, const Ref<Objekt>& wert) {
            eingaben += Verbinde(pfad, u"=", wert, u";");
        };
        return ansicht;
    };
    // Gives three new objects each time. No item of the old list is found in the new one, so the
    // choice can't be carried over by item and has to come from the index in the data.
    auto liste = [] {
        auto neu = Neu<LarixListe>();
        for (int i = 0; i < 3; i++)
            neu->Add(Neu<LarixObjekt>());
        return neu;
    };
    for (const std::u16string_view klasse : {u"ListBox", u"TabControl"}) {
        daten = Neu<LarixObjekt>();
        auto ansicht = baue(
            Verbinde(u"<", klasse,
                     uR"( ItemsSource="{Binding liste}" SelectedIndex="{Binding wahl, Mode=TwoWay}"/>)"));
        auto& auswahl = *Als<Controls::Selector>(ansicht->Wurzel());
        // The index arrives before there is any list and has to wait for it. The second round of
        // the loop swaps the list, which clears the choice for a moment; the 2 must return and
        // nothing may be written.
        daten->Setze(u"wahl", int64_t(2));
        for (int i = 0; i < 2; i++) {
            daten->Setze(u"liste", liste());
            EXPECT_EQ(auswahl.SelectedIndex(), 2);
        }
        EXPECT_EQ(eingaben, u"");
        // A real choice is written, and the next list then restores this 1 rather than the earlier
        // 2.
        auswahl.SetSelectedIndex(1);
        EXPECT_EQ(std::exchange(eingaben, u""), u"wahl=1;");
        daten->Setze(u"liste", liste());
        EXPECT_EQ(auswahl.SelectedIndex(), 1);
    }

    daten->Setze(u"wert", 80.0);
    daten->Setze(u"ende", 50.0);
    auto ansicht = baue(uR"(<Slider Maximum="{Binding ende}" Value="{Binding wert, Mode=TwoWay}"/>)");
    // The data keep 80 while the maximum changes. With 100 the slider shows 80, with 50 it shows
    // 50, and with 90 it is back at 80; this works only if the clamped 50 is never written to the
    // data.
    for (double ende : {100, 50, 90}) {
        daten->Setze(u"ende", ende);
        EXPECT_EQ(Als<Controls::Slider>(ansicht->Wurzel())->Value(), std::min(ende, 80.0));
    }
    EXPECT_EQ(eingaben, u"");

    // One that doesn't write still leaves the user his choice.
    ansicht = baue(uR"(<StackPanel><ListBox SelectedIndex="{Binding fern}"><Border/><Border/></ListBox>
        <Border Width="{Binding wert}"/></StackPanel>)");
    // There are just two items, so index 5 selects none. Then the user picks 1, and a change of
    // other data must not bring the unreachable 5 back into play.
    daten->Setze(u"fern", int64_t(5));
    Kind<Controls::ListBox>(*ansicht, 0).SetSelectedIndex(1);
    daten->Setze(u"wert", 7.0);
    EXPECT_EQ(Kind<Controls::ListBox>(*ansicht, 0).SelectedIndex(), 1);
}

/// Data that come together are shown as they are, in whatever order, and none of them is written.
TEST(LarixLaufzeitLeser, DieReihenfolgeDerDatenZaehltNicht) {
    struct Satz {
        std::vector<const char16_t*> Namen;
        int64_t Zeile;
        double Wert, Ende;
    };
    // The two sets are made to clash halfway. The item b moves from row 1 to row 0, and the old
    // value 80 lies above the new end 50, so applying them one by one could shift the choice or
    // clamp the slider.
    const Satz alte{{u"a", u"b", u"c"}, 1, 80, 100}, neue{{u"b", u"d"}, 0, 30, 50};
    for (const std::u16string_view klasse : {u"ListBox", u"TabControl"}) {
        // Starts sorted, because next_permutation stops after the last order; only so do all 120
        // orders of the five values get their turn.
        std::array<int, 5> folge{0, 1, 2, 3, 4};
        do {
            auto daten = Neu<LarixObjekt>();
            auto setze = [&](const Satz& satz) {
                const auto liste = Liste(satz.Namen);
                const std::pair<const char16_t*, Ref<Objekt>> werte[] = {
                    {u"liste", liste},
                    {u"zeile", Verpacke(satz.Zeile)},
                    {u"name", liste->Item(int32_t(satz.Zeile))},
                    {u"wert", Verpacke(satz.Wert)},
                    {u"ende", Verpacke(satz.Ende)}};
                // One step around all five. Elements may pass through mixed states inside it, but
                // what counts is what they show when it is over.
                LarixSchritt::FuehreAus([&] {
                    for (const int i : folge)
                        daten->Setze(werte[i].first, werte[i].second);
                });
            };
            auto ansicht = Baue(Verbinde(u"<StackPanel><", klasse, uR"( ItemsSource="{Binding liste}"
                SelectedIndex="{Binding zeile, Mode=TwoWay}" SelectedItem="{Binding name, Mode=TwoWay}"/>
                <Slider Value="{Binding wert, Mode=TwoWay}" Maximum="{Binding ende}"/></StackPanel>)"),
                                daten);
            int eingaben = 0;
            ansicht->Eingegeben += [&](const std::u16string&, const Ref<Objekt>&) { eingaben++; };
            for (const Satz* satz : {&alte, &neue}) {
                setze(*satz);
                EXPECT_EQ(Kind<Controls::Selector>(*ansicht, 0).SelectedIndex(), satz->Zeile);
                EXPECT_EQ(Kind<Controls::Slider>(*ansicht, 1).Value(), satz->Wert);
            }
            // Neither the chosen row and item nor the slider may have written back, although both
            // are bound TwoWay.
            EXPECT_EQ(eingaben, 0);
        } while (std::next_permutation(folge.begin(), folge.end()));
    }
}

// Data that depend on each other through elements have to be brought up to date, and the reports
// must name the values that really changed, in a sensible order.
TEST(LarixLaufzeitLeser, DieDatenFolgenDemWasElementeWaehlen) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"liste", Liste({u"a", u"b", u"c"}));
    auto ansicht = Baue(uR"(<StackPanel>
        <ListBox ItemsSource="{Binding liste}" SelectedIndex="{Binding zeile, Mode=TwoWay}"/>
        <ListBox ItemsSource="{Binding liste}" SelectedItem="{Binding name, Mode=TwoWay}"
                 SelectedIndex="{Binding nummer, Mode=TwoWay}"/>
        <RadioButton IsChecked="{Binding hell, Mode=TwoWay}"/>
        <RadioButton IsChecked="{Binding dunkel, Mode=TwoWay}"/></StackPanel>)",
                        daten);
    std::u16string eingaben;
    ansicht->Eingegeben += [&](const std::u16string& pfad, const Ref<Objekt>& wert) {
        eingaben += Verbinde(pfad, u"=", wert, u";");
        // The program answers the choice of the first row with a list that holds none of the old
        // items, so every choice on the page is lost.
        if (pfad == u"zeile" && wert->ToString() == u"0")
            daten->Setze(u"liste", Liste({u"x"}));
    };
    auto gesagt = [&] { return NachUtf8(std::exchange(eingaben, u"")); };

    Kind<Controls::ListBox>(*ansicht, 0).SetSelectedIndex(1);
    EXPECT_EQ(gesagt(), "zeile=1;");
    // The row comes from the data and isn't reported, but the element now has another item, and
    // name has to learn of it.
    daten->Setze(u"nummer", int64_t(2));
    EXPECT_EQ(gesagt(), "name=c;");
    // A new item in front moves the chosen b from 1 to 2 and c from 2 to 3. The items stay chosen
    // and their rows are written; name is still c and so isn't reported.
    daten->Setze(u"liste", Liste({u"neu", u"a", u"b", u"c"}));
    EXPECT_EQ(gesagt(), "zeile=2;nummer=3;") << "the same items";
    daten->Setze(u"hell", true);
    // Only one radio button of the panel can be checked, so the second switches the first off, and
    // hell learns of that.
    daten->Setze(u"dunkel", true);
    EXPECT_EQ(gesagt(), "hell=False;");
    Kind<Controls::ListBox>(*ansicht, 0).SetSelectedIndex(0);
    EXPECT_EQ(gesagt(), "zeile=0;zeile=-1;name=;nummer=-1;")
        << "first what was chosen, then what has gone by that";
}

/// Handlers find the choice in the data, whoever has made it, and whatever other handlers do.
TEST(LarixLaufzeitLeser, ErstStehtEsInDenDatenDannKommtDasEreignis) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"liste", Liste({u"a", u"b", u"c"}));
    std::u16string gehoert;
    bool schliesst = false;
    // Declared before it is built, because the callback has to reach the view in order to dispose
    // it.
    Ref<LarixErgebnis> ansicht;
    ansicht = Baue(uR"(<StackPanel>
        <TabControl ItemsSource="{Binding liste}" SelectedItem="{Binding name, Mode=TwoWay}"
                    SelectedIndex="{Binding zeile, Mode=TwoWay}" SelectionChanged="eins"/>
        <Slider Value="{Binding zeile}" ValueChanged="zwei"/></StackPanel>)",
                   daten, [&](const LarixEreignisFall& fall) {
                       // Reads name from the data and not from the element, which shows whether
                       // the choice was stored before the event came.
                       gehoert += Verbinde(fall.Handler, u"=", daten->TryGet(u"name").value(), u";");
                       if (schliesst)
                           ansicht->Dispose();
                       // Each handler fails after it has been noted. The others still have to be
                       // called, and the error must come out of the Setze that set it all off.
                       throw InvalidOperationException();
                   });
    auto gesagt = [&] { return NachUtf8(std::exchange(gehoert, u"")); };
    ASSERT_TRUE(ansicht->Wurzel());
    EXPECT_EQ(daten->TryGet(u"name").value()->ToString(), u"a") << "the first tab is chosen from the start";
    // Drops what was heard up to here, so that the next checks see only their own events.
    gesagt();
    EXPECT_THROW(daten->Setze(u"zeile", int64_t(2)), InvalidOperationException);
    EXPECT_EQ(gesagt(), "eins=c;zwei=c;");
    // The chosen c is gone, so the tabs fall back to a. The row becomes 0 through the TwoWay
    // binding, and this moves the slider as well, hence the second event.
    EXPECT_THROW(daten->Setze(u"liste", Liste({u"a", u"b"})), InvalidOperationException);
    EXPECT_EQ(gesagt(), "eins=a;zwei=a;") << "the last tab has been closed";
    // Now the first handler disposes the view. The event of the slider is already waiting by then,
    // and has to be dropped.
    schliesst = true;
    EXPECT_THROW(daten->Setze(u"zeile", int64_t(1)), InvalidOperationException);
    EXPECT_EQ(gesagt(), "eins=b;");

    // One that contradicts itself comes to an end.
    ansicht = Baue(uR"(<Slider Value="{Binding wert}" ValueChanged="h"/>)", daten, [&](const auto&) {
        daten->Setze(u"wert", Als<Controls::Slider>(ansicht->Wurzel())->Value() + 1);
    });
    daten->Setze(u"wert", 1.0);
}

// Input in one element can change what others show. Unlike a clamp that follows from the program's
// own data, this one is written.
TEST(LarixLaufzeitLeser, WasJemandEingibtZiehtAnderesNach) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"liste", Liste({u"a", u"b"}));
    daten->Setze(u"zeile", int64_t(0));
    daten->Setze(u"bis", 40.0);
    auto ansicht = Baue(uR"(<StackPanel>
        <Slider Maximum="100" Value="{Binding von, Mode=TwoWay}"/>
        <Slider Maximum="100" Minimum="{Binding von}" Value="{Binding bis, Mode=TwoWay}"/>
        <ListBox ItemsSource="{Binding liste}" SelectedIndex="{Binding zeile, Mode=TwoWay}"/></StackPanel>)",
                        daten);
    auto& liste = Kind<Controls::ListBox>(*ansicht, 2);
    ansicht->Eingegeben += [&](const std::u16string& pfad, const Ref<Objekt>&) {
        if (pfad != u"von")
            return;
        daten->Setze(u"liste", Liste({u"b", u"a"})); // the best one first
        // The new list moves the chosen a to row 1. Saying 0 again must then count, although the
        // data held 0 before the list came; it now means b.
        daten->Setze(u"zeile", int64_t(0));
    };
    // The 70 goes to von, from there to the minimum of the second slider, and lifts its value from
    // 40 to 70, which is stored in bis.
    Kind<Controls::Slider>(*ansicht, 0).SetValue(70);
    EXPECT_EQ(daten->TryGet(u"bis").value()->ToString(), u"70") << "as the page shows it";
    EXPECT_EQ(liste.SelectedIndex(), 0) << "though the data have said so before";
    liste.SetSelectedIndex(1);
    // First both rows are called b, then the second one bc. A search by value alone would find b
    // in row 0, but the choice has to stay in row 1.
    for (const char16_t* name : {u"b", u"bc"}) { // on the way, it is called as the other one
        daten->Setze(u"liste", Liste({u"b", name}));
        EXPECT_EQ(liste.SelectedIndex(), 1);
    }
}

TEST(LarixLaufzeitLeser, VorschlaegeErsetzenNichtWasGetipptIst) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"ort", u"Bern");
    auto ansicht =
        Baue(uR"(<ComboBox IsEditable="True" ItemsSource="{Binding orte}" Text="{Binding text, Mode=TwoWay}"
                                      SelectedItem="{Binding ort, Mode=TwoWay}"/>)",
             daten);
    auto& feld = *Als<Controls::ComboBox>(ansicht->Wurzel());
    // Typed before any suggestion exists. When the list arrives, it holds the Bern that the data
    // name as SelectedItem; choosing it must not complete the B.
    feld.SetText(u"B");
    daten->Setze(u"orte", Liste({u"Bern"}));
    EXPECT_EQ(feld.Text(), u"B");
}

// Where a path leads nowhere, the property keeps the value it has without a binding, taken here
// from a new Calendar for comparison.
TEST(LarixLaufzeitLeser, OhneDatenGiltDerEigeneWert) {
    auto daten = Neu<LarixObjekt>(), termin = Neu<LarixObjekt>();
    termin->Setze(u"monat", u"2031-05-01");
    // SelectedDate stands before SelectionMode in the markup, so the reader can't simply set the
    // attributes in the order in which they are written.
    auto ansicht = Baue(uR"(<Calendar DisplayDate="{Binding termin.monat}" SelectedDate="2026-12-24"
                                      SelectionMode="SingleRange"/>)",
                        daten);
    auto& kalender = *Als<Controls::Calendar>(ansicht->Wurzel());
    const DateTime heute = Neu<Controls::Calendar>()->DisplayDate();
    EXPECT_EQ(kalender.DisplayDate(), heute);
    EXPECT_EQ(kalender.SelectedDate(), DateTime(2026, 12, 24)) << "after the mode, which clears it";
    daten->Setze(u"termin", termin);
    EXPECT_EQ(kalender.DisplayDate(), DateTime(2031, 5, 1));
    // The new object has no monat. The calendar goes back to its own value and doesn't stay in May
    // 2031.
    daten->Setze(u"termin", Neu<LarixObjekt>());
    EXPECT_EQ(kalender.DisplayDate(), heute);
}

TEST(LarixLaufzeitLeser, GibtElementenNamenDieBleiben) {
    auto daten = Neu<LarixObjekt>();
    daten->Setze(u"zeichen", u"▶");
    auto ansicht = Baue(uR"(<StackPanel><Button Automation.Name="Wiedergabe" Content="{Binding zeichen}"/>
        <TextBlock Text="{Binding zeichen}" Automation.Name="{Binding name}"/></StackPanel>)",
                        daten);
    EXPECT_TRUE(ansicht->Meldungen().empty());
    // As long as the data have no name, the text itself serves as the name.
    EXPECT_EQ(Kind(*ansicht, 1).Automation().Name(), u"▶");
    daten->Setze(u"name", u"Stand");
    // The sign changes on both elements. A name from the markup or from the data wins over it, so
    // neither name may follow.
    daten->Setze(u"zeichen", u"⏸");
    EXPECT_EQ(Kind(*ansicht, 0).Automation().Name(), u"Wiedergabe");
    EXPECT_EQ(Kind(*ansicht, 1).Automation().Name(), u"Stand");
}

TEST(LarixObjekt, NimmtNurDaten) {
    auto daten = Neu<LarixObjekt>();
    // A plain int is refused, as whole numbers have to be int64_t. The check comes before the
    // entry is made, so the name is still unknown afterwards.
    EXPECT_THROW(daten->Setze(u"a", 1), ArgumentException);
    EXPECT_THROW(Neu<LarixListe>()->Add(Neu<Controls::Run>()), ArgumentException);
    EXPECT_FALSE(daten->TryGet(u"a"));
    daten->Setze(u"a", nullptr);
    // A known name that holds null gives a filled optional with a null in it, which differs from
    // the empty one of an unknown name.
    EXPECT_EQ(daten->TryGet(u"a"), std::optional(Ref<Objekt>()));
    // The full alpha of 255 is left out, and 0, 16 and 32 become 00, 10 and 20.
    EXPECT_EQ(LarixLaufzeitLeser::ZuDaten(Verpacke(Media::Color{255, 0, 16, 32}))->ToString(), u"#001020")
        << "as markup reads it again";
    // The first three contain an empty step. The last has 17 steps, one more than MaxStufen
    // allows.
    for (auto* pfad : {u"", u".", u"a..b", u"1.2.3.4.5.6.7.8.9.0.1.2.3.4.5.6.7"})
        EXPECT_FALSE(LarixPfad::Lies(pfad)) << NachUtf8(pfad);
}

} // namespace
} // namespace Tervan::UI::Markup::Laufzeit
