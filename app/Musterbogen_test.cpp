/*
 * Turns a table of markup samples into pictures and pages and tests both. Lies parses a row,
 * Zeichne shows it in a probe window and brings it into a state, and Male sets the cells side by
 * side and compares each with the quiet one. A second test checks that a changed element ends up
 * with the pixels of a new one. The page tests draw rows from the same table by a seed and work on
 * them with Tab, mouse and finger, so a new or moved row alters their pages too.
 */
#include "app/affe/Los.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/eigenschaften/PropertyGrid.h"
#include "ui/controls/hinweise/TeachingTip.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/CheckedListBox.h"
#include "ui/controls/navigation/BreadcrumbBar.h"
#include "ui/controls/navigation/NavigationPage.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/sammlungen/Carousel.h"
#include "ui/controls/sammlungen/CollectionView.h"
#include "ui/controls/seiten/Druckvorschau.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/daten/Validation.h"
#include "ui/hosts/Fingerzug.h"
#include "ui/hosts/PngSchreiber.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixLaufzeitLeser.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

/// Every control in every state. With TERVAN_BILDER=folder also as sheets to look
/// at: in light and dark, at 100 and 150 percent.
namespace Tervan::UI {
namespace {

using Controls::Border;
using Raster::PixelFlaeche;
using Themes::Fluent;

// The values double as column numbers: Male puts a cell at value times cell width, so Gedrueckt,
// 2, starts at x 380 when cells are 190 wide. A further state also needs a place in the loop in
// Male and a sixth column in its sheet width.
enum Zustand { Ruhig, Ueber, Gedrueckt, Fokus, Aus };

// Rows are filled by position, so a field put in between would shift the values of rows that give
// more than the text.
struct Muster {
    const char16_t* Text;
    // Unscaled height of the window the sample is shown in, and its share of the sheet's height.
    // Keep it even: at 150 percent 48 becomes 72 whole pixels, while 45 would leave a half.
    double Hoehe = 48;
    std::vector<Zustand> WieRuhig{}; // what the control doesn't show
    // Runs after parsing and before the element is in a window. It gets the row's own element, not
    // the borders around it.
    void (*Danach)(UIElement& element) = nullptr;
};
/// A row for each control, a column for each state.
struct Bogen {
    const char16_t* Name;
    double Zellbreite;
    std::vector<Muster> Zeilen;
};

// The cast is unchecked here and in the casting functions below, so each of them may stand only in
// a row whose markup makes that very type.
void HakeAb(UIElement& liste) { static_cast<Controls::CheckedListBox&>(liste).Schalte(1); }
void Beanstande(UIElement& feld) { Bindung::Validation::Setze(feld, u"So nicht"); }
void FuelleBaum(UIElement& element) {
    using Controls::Knoten;
    auto& baum = static_cast<Controls::TreeView&>(element);
    baum.SetBaum(Neu<Controls::BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; }));
    auto wurzeln = Neu<ObservableCollection>();
    auto ordner = Neu<Knoten>(u"src", std::initializer_list<Ref<Knoten>>{Neu<Knoten>(u"main.cpp")});
    wurzeln->Add(ordner);
    wurzeln->Add(Neu<Knoten>(u"README"));
    baum.SetItemsSource(wurzeln);
    baum.SetzeAufgeklappt(ordner, true);
}

void ZeigeKnopf(UIElement& element) {
    static_cast<Controls::PropertyGrid&>(element).SetSelectedObject(Neu<Controls::Button>());
}

// Takes the nodes by position, so the row's markup must hold at least two: "Anfang" becomes the
// source and "Ende" the target, which is also selected.
void VerbindeKnoten(UIElement& element) {
    auto& diagramm = static_cast<Controls::DiagramSurface&>(element);
    auto kante = Neu<Controls::DiagramEdge>();
    kante->SetSource(&diagramm.Nodes[0]);
    kante->SetTarget(&diagramm.Nodes[1]);
    kante->SetLabel(u"führt zu");
    diagramm.Edges.Add(kante);
    diagramm.SelectNodes({&diagramm.Nodes[1]}, false);
}

// Makes a new collection on each call, so no two elements share one and a change in one cell can't
// reach another.
Ref<ObservableCollection> Orte() {
    auto orte = Neu<ObservableCollection>();
    for (const char16_t* ort : {u"Rechner", u"Bilder", u"Urlaub"})
        orte->Add(ort);
    return orte;
}
void ZeigeWeg(UIElement& element) { static_cast<Controls::BreadcrumbBar&>(element).SetItemsSource(Orte()); }
void FuelleAnsicht(UIElement& element) {
    static_cast<Controls::CollectionView&>(element).SetItemsSource(Orte());
}
void FuelleKarussell(UIElement& element) { static_cast<Controls::Carousel&>(element).SetItemsSource(Orte()); }

void OeffneSeite(UIElement& element) {
    auto& seiten = static_cast<Controls::NavigationPage&>(element);
    // Pushed in this order, "Brief" ends on top with "Ordner" beneath it, so there is a page to go
    // back to.
    for (const char16_t* titel : {u"Ordner", u"Brief"}) {
        auto seite = Neu<Controls::ContentPage>();
        seite->SetTitle(titel);
        seite->SetContent(titel);
        (void)seiten.PushAsync(seite, false);
    }
}

// The handler holds its own reference to the tip, which keeps it alive after this function
// returns. It's never taken off again, so it asks for the open tip whenever the element reports
// being arranged.
void ZeigeTipp(UIElement& element) {
    auto tipp = Neu<Controls::TeachingTip>();
    tipp->SetTarget(static_cast<FrameworkElement*>(&element));
    tipp->SetTitle(u"Neu: Ersetzen");
    tipp->SetSubtitle(u"Gefundenes lässt sich in einem Zug ersetzen.");
    tipp->SetActionButtonContent(u"Los");
    element.Angeordnet += [tipp] { tipp->SetIsOpen(true); }; // there is a window now
}

void ZeigeZeichnung(UIElement& element) {
    constexpr std::string_view svg =
        "<svg width='300' height='200'><rect width='300' height='200' fill='teal'/>"
        "<circle cx='150' cy='100' r='70' fill='gold'/></svg>";
    static_cast<Controls::Druckvorschau&>(element).SetDokument(Neu<Controls::LayoutDocument>(
        u"Zeichnung", std::vector{Bytes(std::vector<uint8_t>(svg.begin(), svg.end()))}));
}

// Each row gives the markup, then if needed the height, the states that may look quiet and the
// function to run afterwards. Giving a later one means writing out those before it, as in 48, {},
// Beanstande. The markup must be a single element, since Lies puts it into a Border. Excuse a
// state only where the control really shows nothing for it, because the entry switches off the
// check in Male.
const Bogen Boegen[] = {
    {u"Knoepfe",
     190,
     {
         {u"<Button>Speichern</Button>"},
         {u"<ToggleButton IsChecked='True'>Gewählt</ToggleButton>"},
         {u"<CheckBox>Umbruch</CheckBox>", 40},
         {u"<CheckBox IsChecked='True'>Umbruch</CheckBox>", 40},
         {u"<CheckBox IsThreeState='True' IsChecked='{x:Null}'>Teilweise</CheckBox>", 40},
         {u"<RadioButton>Hell</RadioButton>", 40},
         {u"<RadioButton IsChecked='True'>Dunkel</RadioButton>", 40},
         {u"<ToggleSwitch>Leise</ToggleSwitch>", 40},
         {u"<ToggleSwitch IsChecked='True'>Leise</ToggleSwitch>", 40},
         {u"<HyperlinkButton>Mehr dazu</HyperlinkButton>", 40},
         {u"<DropDownButton>Neu</DropDownButton>"},
         {u"<SplitButton>Starten</SplitButton>"},
         {u"<ToggleSplitButton IsChecked='True'>Starten</ToggleSplitButton>"},
     }},
    {u"Felder",
     220,
     {
         {u"<TextBox Text='Größe jg'/>"},
         {u"<TextBox Text='Falsch'/>", 48, {}, Beanstande},
         {u"<TextBox PlaceholderText='Name'/>"},
         {u"<PasswordBox PlaceholderText='Kennwort'/>"},
         {u"<MaskedTextBox Mask='00.00.0000'/>"},
         {u"<NumericUpDown Value='12'/>"},
         {u"<NumberBox Value='12'/>"},
         {u"<DomainUpDown>Eins</DomainUpDown>", 48, {Ueber}},
         {u"<ButtonSpinner>Zwölf</ButtonSpinner>", 48, {Fokus}},
         {u"<ComboBox SelectedIndex='0'><ComboBoxItem>Deutsch</ComboBoxItem></ComboBox>", 100},
         {u"<ComboBox IsEditable='True' Text='Eingabe'/>"},
         {u"<AutoCompleteBox/>"},
         {u"<SearchBox PlaceholderText='Suchen'/>", 48, {Ueber}},
     }},
    {u"Regler",
     220,
     {
         {u"<Slider Value='5'/>"},
         {u"<Slider Value='5' TickPlacement='Both'/>"},
         {u"<RangeSlider LowerValue='20' UpperValue='80'/>", 48, {Ueber, Gedrueckt}},
         {u"<ProgressBar Value='40'/>", 30, {Ueber, Gedrueckt, Fokus}},
         {u"<ProgressRing Value='40' IsIndeterminate='False'/>", 48, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<Stepper Value='3'/>", 48, {Ueber, Gedrueckt}},
         {u"<ScrollBar Orientation='Horizontal' Maximum='100' ViewportSize='30'/>", 30, {Fokus}},
         {u"<ScrollBar Height='90' Maximum='100' ViewportSize='30'/>", 100, {Fokus}},
     }},
    {u"Listen",
     220,
     {
         {u"<ListBox><ListBoxItem>Eins</ListBoxItem><ListBoxItem>Zwei</ListBoxItem></ListBox>", 90},
         {u"<CheckedListBox><CheckedListBoxItem>Eins</CheckedListBoxItem>"
          u"<CheckedListBoxItem>Zwei</CheckedListBoxItem></CheckedListBox>",
          90,
          {},
          HakeAb},
         {u"<TreeView/>", 120, {}, FuelleBaum},
         {u"<TabControl Height='110'><TabItem Header='Eins'>Inhalt</TabItem><TabItem Header='Zwei'/>"
          u"</TabControl>",
          130,
          {Ueber, Gedrueckt}},
         {u"<Menu HorizontalAlignment='Left'><MenuItem Header='Datei'><MenuItem Header='Neu' "
          u"InputGestureText='Strg+N'/><Separator/>"
          u"<MenuItem Header='Kopie' IsChecked='True'/><MenuItem Header='Mehr'><MenuItem/></MenuItem>"
          u"<MenuItem Header='Zu' IsEnabled='False'/></MenuItem></Menu>",
          220,
          {Fokus}},
         {u"<Expander Header='Mehr' IsExpanded='True'>Inhalt</Expander>", 120, {Ueber, Gedrueckt}},
         {u"<GroupBox Header='Gruppe'>Inhalt</GroupBox>", 90, {Ueber, Gedrueckt, Fokus}},
     }},
    {u"Farben",
     340,
     {
         {u"<ColorPicker Color='#3070C0'/>"},
         {u"<ColorSlider Color='#3070C0' ColorComponent='Saturation'/>", 40, {Ueber}},
         {u"<ColorSpectrum Color='#3070C0' Width='160' Height='100'/>", 150, {Ueber}},
         {u"<ColorSpectrum Color='#3070C0' Shape='Ring' Width='100' Height='100'/>", 150, {Ueber}},
         {u"<ColorView Color='#3070C0'/>", 360, {Ueber}},
         {u"<PropertyGrid Height='200'/>", 220, {}, ZeigeKnopf},
         {u"<DiagramSurface Height='120'><DiagramNode>Anfang</DiagramNode>"
          u"<DiagramNode X='140' Y='40'>Ende</DiagramNode></DiagramSurface>",
          140,
          {Ueber, Gedrueckt, Fokus, Aus},
          VerbindeKnoten},
     }},
    {u"Auswahl",
     260,
     {
         {u"<Chip>Entwurf</Chip>", 40},
         {u"<Chip IsCheckable='True' IsChecked='True' IsCloseIconVisible='True'>Entwurf</Chip>", 40},
         {u"<ChipGroup SelectionMode='Multiple'><Chip IsChecked='True'>Rot</Chip><Chip>Grün</Chip>"
          u"<Chip>Blau</Chip><Chip>Durchsichtig</Chip></ChipGroup>",
          90,
          {Ueber, Gedrueckt}},
         {u"<SegmentedControl SelectedIndex='0'><SegmentedControlItem>Tag</SegmentedControlItem>"
          u"<SegmentedControlItem>Woche</SegmentedControlItem><SegmentedControlItem>Monat"
          u"</SegmentedControlItem></SegmentedControl>"},
         {u"<RatingBar Rating='1'/>"},
         {u"<RatingBar Rating='3.5' StepSize='0.5'/>"},
     }},
    {u"Hinweise",
     400,
     {
         {u"<InfoBar IsOpen='True' Title='Bereit' Message='Es gibt eine neue Fassung.'/>",
          70,
          {Ueber, Gedrueckt}},
         {u"<InfoBar IsOpen='True' Severity='Success' Title='Gesichert'/>", 70, {Ueber, Gedrueckt}},
         {u"<InfoBar IsOpen='True' Severity='Warning' Title='Wenig Platz' "
          u"Message='Auf dem Laufwerk sind nur noch wenige Megabyte frei.'/>",
          90,
          {Ueber, Gedrueckt}},
         {u"<InfoBar IsOpen='True' Severity='Error' Title='Fehler' Message='Nicht gefunden.'>"
          u"<InfoBar.ActionButton><Button>Erneut</Button></InfoBar.ActionButton></InfoBar>",
          70,
          {Ueber, Gedrueckt}},
         {u"<InfoBadge Value='3'/>", 30, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<InfoBadge Severity='Critical'/>", 30, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<Button>Postfach<Badge.Inhalt><InfoBadge Value='120'/></Badge.Inhalt></Button>", 60},
         {u"<Card Header='Bericht' Footer='Gestern' IsClickable='True' Elevation='3'>Zwölf Seiten</Card>",
          140,
          {Aus}},
         {u"<NotificationCard Title='Fertig' Message='Die Ausgabe liegt im Ordner.' "
          u"NotificationType='Success'/>",
          90,
          {Ueber, Gedrueckt}},
         {u"<Snackbar Message='Gelöscht' ActionText='Rückgängig'/>", 70, {Ueber, Gedrueckt}},
         {u"<Button>Suchen</Button>", 260, {}, ZeigeTipp},
         {u"<PersonPicture DisplayName='Ada Beispiel' BadgeNumber='4' Width='64' Height='64'/>",
          80,
          {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<PersonPicture IsGroup='True' Width='64' Height='64'/>", 80, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<PictureBox BorderStyle='Fixed3D'/>", 70, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<BoxView Color='#3070C0' CornerRadius='8'/>", 60, {Ueber, Gedrueckt, Fokus, Aus}},
     }},
    {u"Menueband",
     640,
     {
         {u"<Ribbon><RibbonTab Header='Start'><RibbonGroup Header='Ablage'><RibbonButton Label='Einfügen'>"
          u"<RibbonButton.Icon><PathIcon Data='M3 1H13V15H3Z'/></RibbonButton.Icon></RibbonButton>"
          u"<RibbonToggleButton Label='Fett' Icon='F' IsChecked='True'/></RibbonGroup>"
          u"<RibbonGroup Header='Suche'><TextBox Width='120'/></RibbonGroup></RibbonTab>"
          u"<RibbonTab Header='Bild' IsContextual='True'/></Ribbon>",
          150,
          {Ueber, Gedrueckt}},
         {u"<Wizard Height='300'><WizardPage Title='Ordner' Description='Wohin damit?'><StackPanel><TextBox/>"
          u"</StackPanel></WizardPage><WizardPage Title='Vorlage'/><WizardPage Title='Ende'/></Wizard>",
          320,
          {Ueber, Gedrueckt}},
     }},
    {u"Zeiten",
     330,
     {
         {u"<DatePicker SelectedDate='2026-12-24'/>"},
         {u"<DatePicker/>"},
         {u"<DatePicker SelectedDate='2026-12-24'/>", 48, {}, Beanstande},
         {u"<TimePicker SelectedTime='14:05'/>", 48, {Gedrueckt}},
         {u"<TimePicker/>", 48, {Gedrueckt}},
         {u"<DateTimePicker Value='2026-12-24T14:05' Muster='dd.MM.yyyy HH:mm'/>", 48, {Gedrueckt}},
         {u"<DateTimePicker Value='2026-12-24' ShowCheckBox='True' ShowUpDown='True'/>", 48, {Gedrueckt}},
         {u"<Calendar DisplayDate='2026-12-24' SelectedDate='2026-12-24' ShowWeekNumbers='True'/>", 340},
         {u"<Calendar DisplayDate='2026-12-24' DisplayMode='Year'/>", 340},
         {u"<MonthCalendar DisplayDate='2026-12-24'/>", 380},
     }},
    {u"Seiten",
     600,
     {
         {u"<Druckvorschau Width='580' Height='300'/>", 320, {Ueber, Gedrueckt}, ZeigeZeichnung},
         {u"<FlyoutPage IsPresented='True' FlyoutLayoutBehavior='Split' Height='110'><FlyoutPage.Flyout>"
          u"<ContentPage "
          u"Title='Post'>Ordner</ContentPage></FlyoutPage.Flyout><ContentPage>Brief</ContentPage>"
          u"</FlyoutPage>",
          120,
          {Ueber, Gedrueckt, Fokus}},
         {u"<Shell FlyoutBehavior='Locked' Height='190'><ShellItem Title='Post'><ShellSection "
          u"Title='Eingang'>"
          u"<ShellContent Title='Neu'><ContentPage>Drei Briefe</ContentPage></ShellContent>"
          u"<ShellContent Title='Alt'/></ShellSection><ShellSection Title='Entwurf'/></ShellItem>"
          u"<ShellItem Title='Kalender'/></Shell>",
          200,
          {Ueber, Gedrueckt}},
     }},
    {u"Navigation",
     300,
     {
         {u"<TabStrip HorizontalAlignment='Left'><TabStripItem "
          u"IsClosable='True'>Eins</TabStripItem><TabStripItem>Zwei</TabStripItem>"
          u"</TabStrip>"},
         {u"<SelectorBar><SelectorBarItem Text='Zuletzt' IsSelected='True'/><SelectorBarItem Text='Geteilt'/>"
          u"</SelectorBar>",
          48,
          {Ueber, Gedrueckt}},
         {u"<BreadcrumbBar HorizontalAlignment='Left'/>", 48, {}, ZeigeWeg},
         {u"<AppBar Title='Posteingang' NavigationIcon='≡'/>", 80, {Ueber, Gedrueckt}},
         {u"<NavigationView PaneDisplayMode='Left' OpenPaneLength='160' Height='150'>"
          u"<NavigationView.MenuItems><NavigationViewItem "
          u"Badge='3'>Start</NavigationViewItem><NavigationViewItem>"
          u"Suchen</NavigationViewItem></NavigationView.MenuItems></NavigationView>",
          160,
          {Ueber, Gedrueckt}},
         {u"<TabbedPage Height='90'><ContentPage Title='Eins'/><ContentPage Title='Zwei'/></TabbedPage>",
          100,
          {Ueber, Gedrueckt}},
         {u"<NavigationPage Height='110'/>", 120, {Ueber, Gedrueckt}, OeffneSeite},
         {u"<Border Height='150'><BottomSheet Zustand='Eingeklappt'>Blatt</BottomSheet></Border>",
          160,
          {Ueber, Gedrueckt, Aus}},
         {u"<Border Height='110'><SideSheet Zustand='Ganz' BlattBreite='160'>Blatt</SideSheet></Border>",
          120,
          {Ueber, Gedrueckt, Aus}},
         {u"<MdiClient Darstellung='Fenster' Height='140'><MdiChildWindow Title='Fenster' Width='200' "
          u"Height='100'>"
          u"Inhalt</MdiChildWindow></MdiClient>",
          150,
          {Ueber, Gedrueckt, Fokus}},
     }},
    {u"Sammlungen",
     260,
     {
         {u"<CollectionView SelectionMode='Single' Header='Orte' Height='130'/>", 140, {}, FuelleAnsicht},
         {u"<Carousel Height='60'/>", 70, {Ueber, Gedrueckt, Aus}, FuelleKarussell},
         {u"<IndicatorView Count='4' Position='1'/>", 30, {Ueber}},
         {u"<PipsPager NumberOfPages='9' SelectedPageIndex='4'/>", 30, {Ueber, Gedrueckt}},
         {u"<SwipeView HorizontalAlignment='Left'><Button>Nachricht</Button></SwipeView>", 48},
         {u"<TableView Height='130'><TableRoot><TableSection Title='Ansicht'><SwitchCell Text='Umbruch' "
          u"On='True'/>"
          u"<TextCell Text='Schrift' Detail='Mittel'/></TableSection></TableRoot></TableView>",
          140},
         {u"<MediaTransportControls/>", 48, {Ueber}},
         {u"<WebView Height='60'/>", 70, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<MediaElement Height='60'/>", 70, {Ueber, Gedrueckt, Fokus, Aus}},
         {u"<RefreshContainer HorizontalAlignment='Left'><Button>Nachricht</Button></RefreshContainer>", 70},
     }},
    {u"Leisten",
     300,
     {
         {u"<ToolBar><Button>Öffnen</Button><ToggleButton IsChecked='True'>Fett</ToggleButton><Separator/>"
          u"<Button>Los</Button></ToolBar>"},
         {u"<StatusBar><StatusBarItem>Bereit</StatusBarItem><Separator/><StatusBarItem>Zeile 3"
          u"</StatusBarItem></StatusBar>",
          48,
          {Ueber, Gedrueckt, Fokus}},
         {u"<SplitContainer Height='60'/>", 70, {Ueber, Gedrueckt, Aus}},
     }},
};

// Only Aus matters here; the states between come from input in Zeichne. IsEnabled is set on the
// inner border, so the element is switched off through its parent. Zeichne and Musterseite reach
// the element through exactly these two borders, so neither may be dropped nor another put
// between.
Ref<Border> Lies(const Muster& muster, Zustand zustand) {
    auto text = Verbinde(u"<Border xmlns='urn:tervan:larix' xmlns:x='urn:tervan:larix:x' Padding='12,0'>"
                         u"<Border VerticalAlignment='Center' IsEnabled='",
                         zustand != Aus, u"'>", muster.Text, u"</Border></Border>");
    auto ansicht = Markup::Laufzeit::LarixLaufzeitLeser::Lies(text, nullptr, {});
    for (const auto& m : ansicht->Meldungen())
        ADD_FAILURE() << NachUtf8(Verbinde(m.Text, u" ", muster.Text));
    return Als<Border>(ansicht->Wurzel());
}

/// When `erst` is given, the element is shown in that state and in another size before.
Ref<PixelFlaeche> Zeichne(const Muster& muster, double breite, Zustand zustand, Theme& theme,
                          double skalierung, std::optional<Zustand> erst = {}) {
    const Ref<Border> rahmen = Lies(muster, erst.value_or(zustand));
    // Two steps down: the outer border's child is the inner border, and its child is the row's
    // element. The reference holds only as long as rahmen does.
    UIElement& element = *static_cast<Border&>(*rahmen->Child()).Child();
    if (muster.Danach)
        muster.Danach(element);
    rahmen->SetTheme(&theme);
    rahmen->SetBackground(*theme.Ressourcen->TryGet(Themes::Farben::FensterHintergrund));
    Hosts::Probefenster fenster(rahmen, breite, muster.Hoehe);
    fenster->HatSystemansichten = false; // as on the screen
    // First the old state comes to rest at the window's first scale, then the switch follows. Only
    // IsEnabled is changed, so erst works for Aus against the others; Ueber given as erst would
    // just show the quiet element.
    if (erst) {
        fenster->Bilder(20);
        rahmen->Child()->SetIsEnabled(zustand != Aus);
    }
    // Scaling and a round of pictures come before any input, because Mitte needs the element's
    // final place.
    fenster->SetzeSkalierung(skalierung);
    fenster->Bilder();
    // A press also begins with the move, so the pointer is over the element first. It's never let
    // go, and the picture shows the button held down.
    if (zustand == Ueber || zustand == Gedrueckt)
        fenster->Bewege(fenster->Mitte(element));
    if (zustand == Gedrueckt)
        fenster->Druecke(fenster->Mitte(element));
    // Focus comes by key, as for a user. A single Tab reaches just the first stop, so in a row
    // with several only that one shows it.
    if (zustand == Fokus)
        fenster->Taste(Eingabe::Key::Tab);
    fenster->Bilder(20); // until all has come to rest, and while the caret is still there
    return fenster->Flaeche();
}

// Copies line by line and clips nothing: the cell at x, y has to fit into the sheet wholly, or
// copy_n writes past the line.
void Setze(PixelFlaeche& blatt, const PixelFlaeche& zelle, int x, int y) {
    for (int z = 0; z < zelle.Hoehe(); z++)
        std::copy_n(zelle.Zeile(z), zelle.Breite(), blatt.Zeile(y + z) + x);
}

// Example: Knoepfe has five rows of 48 and eight of 40, 560 in all. At 150 percent the sheet is
// 190 * 5 * 1.5 = 1425 wide and 840 high, and a cell is 285 wide, which fills it exactly five
// times.
Ref<PixelFlaeche> Male(const Bogen& bogen, Theme& theme, double skalierung) {
    double hoehe = 0;
    for (const Muster& muster : bogen.Zeilen)
        hoehe += muster.Hoehe;
    auto blatt = Neu<PixelFlaeche>(int(bogen.Zellbreite * 5 * skalierung), int(hoehe * skalierung));
    int y = 0;
    for (const Muster& muster : bogen.Zeilen) {
        // Set in the first pass of the loop below, so Ruhig has to stay first in its list; the
        // comparison reads it in each pass.
        Ref<PixelFlaeche> ruhig;
        for (const Zustand zustand : {Ruhig, Ueber, Gedrueckt, Fokus, Aus}) {
            const auto zelle = Zeichne(muster, bogen.Zellbreite, zustand, theme, skalierung);
            Setze(*blatt, *zelle, zustand * zelle->Breite(), y);
            if (zustand == Ruhig)
                ruhig = zelle;
            // Exact comparison: a single changed pixel is enough to count as a visible state. For
            // Ruhig the cell is compared with itself.
            const bool gleich = std::ranges::equal(zelle->Pixel(), ruhig->Pixel());
            const bool darf = zustand == Ruhig || std::ranges::count(muster.WieRuhig, zustand) > 0;
            EXPECT_TRUE(darf || !gleich) << NachUtf8(muster.Text) << " in state " << zustand;
        }
        y += ruhig->Hoehe();
    }
    return blatt;
}

// Without the folder one light sheet at 100 percent is drawn for its checks alone and thrown away.
// With it the checks run for each of the four variants.
TEST(Musterbogen, JedesElementZeigtSeinenZustand) {
    const auto ordner = Umgebungsvariable(u"TERVAN_BILDER");
    for (const Bogen& bogen : Boegen) {
        if (!ordner) {
            Male(bogen, Fluent::Hell(), 1);
            continue;
        }
        for (Theme* theme : {&Fluent::Hell(), &Fluent::Dunkel()})
            for (const double skalierung : {1.0, 1.5})
                Hosts::SchreibePng(Verbinde(*ordner, u"/", bogen.Name, theme->Dunkel ? u"_dunkel" : u"_hell",
                                            skalierung > 1 ? u"_150.png" : u".png"),
                                   *Male(bogen, *theme, skalierung));
    }
}

// Finds what a control forgets to renew when it's switched or scaled after it was first shown.
// Only Ruhig and Aus are tried, as Zeichne can switch between those two alone.
TEST(Musterbogen, WasSichAendertSiehtAusWieNeu) {
    for (const Bogen& bogen : Boegen)
        for (const Muster& muster : bogen.Zeilen)
            for (const Zustand zustand : {Ruhig, Aus}) {
                auto zeichne = [&](std::optional<Zustand> erst) {
                    return Zeichne(muster, bogen.Zellbreite, zustand, Fluent::Hell(), 1.5, erst);
                };
                // For Aus, the one is built disabled, and the other is built enabled, shown,
                // disabled and then scaled. Both must end in the same pixels.
                const auto neu = zeichne({}), geaendert = zeichne(zustand == Aus ? Ruhig : Aus);
                EXPECT_TRUE(std::ranges::equal(neu->Pixel(), geaendert->Pixel()))
                    << NachUtf8(muster.Text) << " in state " << zustand;
            }
}

// Several of them on a page ---------------------------------------------------------------

/// Some of the controls one below the other, always the same ones for a seed.
class Musterseite {
public:
    // Draws six rows, but one whose text begins with an entry of ohne is left out and not
    // replaced, so a page may have fewer. Pages are alike only with the same seed and the same
    // ohne: a row left out also skips the draw for Aus, which shifts the numbers after it.
    explicit Musterseite(uint32_t saat, std::initializer_list<std::u16string_view> ohne = {})
        : Zufall(saat), Beschreibung("seed " + std::to_string(saat)) {
        auto spalte = Neu<Layout::StackPanel>();
        for (int i = 0; i < 6; i++) {
            // The sheet is drawn first and then one of its rows, so a row of a short sheet such as
            // Menueband tends to come up more often than one of Knoepfe.
            const Muster& muster = Zufall.Eines(Zufall.Eines(Boegen).Zeilen);
            const std::u16string_view text = muster.Text;
            // Compares only the beginning of the markup, so an entry for Chip also leaves out
            // ChipGroup.
            if (std::ranges::any_of(ohne, [&](auto anfang) { return text.starts_with(anfang); }))
                continue;
            const Ref<Border> rahmen = Lies(muster, Zufall.Einmal(6) ? Aus : Ruhig);
            if (muster.Danach)
                muster.Danach(*static_cast<Border&>(*rahmen->Child()).Child());
            spalte->FuegeHinzu(rahmen);
            Beschreibung += "\n" + NachUtf8(text);
        }
        auto rest = Neu<Border>(); // there is always something to scroll
        rest->SetHeight(400);
        spalte->FuegeHinzu(rest);
        Rolle->SetContent(spalte);
        // Movement is reduced before the first picture, since the tests wait for only a few
        // pictures after each step.
        Fenster.Wurzel().SetValue(Animation::Bewegung::ReduziertProperty, true);
        Fenster->Bilder();
    }
    // The half keeps a point off whole coordinates, where edges tend to lie. The braces fix the
    // order, X before Y, so that a seed yields the same points again.
    Point Ort() { return {Zufall.Zahl(640) + 0.5, Zufall.Zahl(400) + 0.5}; }
    /// Until all rests, and another click is no double-click.
    void Warte() {
        Fenster->Bild(Fenster->Zeit() + 1000);
        Fenster->Bilder(3);
    }

    Affen::Los Zufall;
    std::string Beschreibung;
    // Has to stand before Fenster, whose initializer uses it; members are set up in the order
    // they're declared, and all before the constructor's body runs.
    const Ref<Layout::ScrollViewer> Rolle = Neu<Layout::ScrollViewer>();
    Hosts::Probefenster Fenster{Rolle, 640, 400};
};

// Forward until the first stop comes round again, then back in exactly the reverse order. With
// stops A, B, C the fourth Tab lands on A again, so Shift+Tab must give C, B and A.
TEST(Musterseite, TabGehtHerumUndZurueck) {
    for (uint32_t saat = 0; saat < 50; saat++) {
        Musterseite seite(saat);
        SCOPED_TRACE(seite.Beschreibung);
        // Checks at each stop that a disabled element gets no focus and that the focused one isn't
        // cut off from view. No focus at all is allowed and counts as a stop.
        auto tab = [&](Eingabe::ModifierKeys dazu) {
            seite.Fenster->Taste(Eingabe::Key::Tab, dazu);
            seite.Fenster->Bilder(3);
            const UIElement* fokus = seite.Fenster.Fokus();
            EXPECT_TRUE(!fokus || (fokus->IsEnabled() && !IstAbgeschnitten(*fokus)));
            return fokus;
        };
        std::vector weg{tab(Eingabe::ModifierKeys::None)};
        // The limit ends a walk that never returns to its first stop. At the limit the last Tab is
        // missing, so the way back fails at once; a page must have fewer than 100 stops.
        for (const UIElement* e; weg.size() < 100 && (e = tab(Eingabe::ModifierKeys::None)) != weg[0];)
            weg.push_back(e);
        auto name = [](const UIElement* e) { return e ? NachUtf8(e->GetType().Name()) : "nobody"; };
        for (size_t i = weg.size(); i-- > 0;) {
            const UIElement* e = tab(Eingabe::ModifierKeys::Shift);
            ASSERT_EQ(e, weg[i]) << "step " << i << " back: " << name(e) << " for " << name(weg[i]);
        }
    }
}

// Builds the same page twice and gives both the same points; what they read out must stay equal
// after every click.
TEST(Musterseite, EinFingerTipptWieDieMausKlickt) {
    // Chips are larger for a finger, and one on the arrows of a number opens no keyboard.
    const std::initializer_list<std::u16string_view> ohne = {u"<Chip", u"<Num", u"<ColorView"};
    for (uint32_t saat = 0; saat < 35; saat++) {
        Musterseite maus(saat, ohne), finger(saat, ohne);
        finger.Fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
        for (int i = 0; i < 10; i++) {
            // Drawn from one page only and used for both. The other's generator stands still,
            // which doesn't matter as it's no longer asked.
            const Point ort = maus.Ort();
            for (Musterseite* seite : {&maus, &finger}) {
                seite->Fenster->Klicke(ort);
                seite->Warte();
            }
            // Compares the text read out, not pixels, so it's the effect of a click that counts.
            // After a difference the two pages go separate ways, hence ASSERT.
            ASSERT_EQ(maus.Fenster->Vorgelesen(), finger.Fenster->Vorgelesen())
                << "step " << i << " at " << ort.X << " " << ort.Y << ", " << maus.Beschreibung;
        }
    }
}

// Dragging may scroll, but must not press, choose or switch anything: after all is scrolled back,
// the page has to read as before.
TEST(Musterseite, WerSieSchiebtTutSonstNichts) {
    for (uint32_t saat = 0; saat < 50; saat++) {
        // A finger pulls at the one, and the other's tip lies over the page.
        Musterseite seite(saat, {u"<RefreshContainer", u"<Button>Suchen"});
        // Leaves out the lines on scroll bars, since a drag is meant to move those.
        auto gelesen = [&] {
            std::istringstream zeilen(seite.Fenster->Vorgelesen());
            std::string text;
            for (std::string zeile; std::getline(zeilen, zeile);)
                if (zeile.find("Bildlaufleiste") == zeile.npos)
                    text += zeile + "\n";
            return text;
        };
        const std::string vorher = gelesen();
        seite.Fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
        for (int i = 0; i < 10; i++) {
            const Point von = seite.Ort();
            // Starts with -150, a drag upwards, because the page begins at its top and can only
            // move that way; then the directions alternate.
            const double weg = i % 2 ? 150 : -150;
            // The move is made in two steps: from 200 by -150 it passes 125 and is let go at 50.
            // From a point near the edge it ends outside the window.
            seite.Fenster->Druecke(von);
            seite.Fenster->Bewege({von.X, von.Y + weg / 2});
            seite.Fenster->Bewege({von.X, von.Y + weg});
            seite.Fenster->Lasse({von.X, von.Y + weg});
            seite.Warte();
        }
        // Takes in the viewers inside the controls as well as the page's own, since a drag may
        // have caught any of them. Returning true keeps the walk going.
        Baumlauf(*seite.Rolle, [](Visual& v) {
            if (auto* rolle = Als<Layout::ScrollViewer>(&v))
                rolle->ScrolleZu({});
            return true;
        });
        seite.Warte();
        EXPECT_EQ(gelesen(), vorher) << seite.Beschreibung;
    }
}

} // namespace
} // namespace Tervan::UI
