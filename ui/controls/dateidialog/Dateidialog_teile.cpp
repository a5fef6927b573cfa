/*
 * Builds the window of the file dialog from its parts and ties their events to the methods that do
 * the work. Aufbau stacks three rows: the buttons with the path box, the places beside the files,
 * and the filters with the answer buttons. The methods that build these parts also fill fields
 * such as liste_, pfad_ and pfeile_, so filtering and reading start only once the last part
 * stands. From then on control comes in through handlers, which pass clicks, keys and changed
 * selections on to methods such as Gehe, Filtere, OrdneNach and Bestaetige.
 */
#include "ui/controls/dateidialog/Dateidialog.h"

#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "ui/controls/dateidialog/Dateizeile.h"
#include "ui/controls/dialoge/Dialogknopf.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/suche/AutoCompleteBox.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

/// How the dialog looks.
namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::Grid;
using Layout::GridLength;
using Layout::StackPanel;

namespace {

const Farbe DateilisteFlaeche{u"Theme.DateilisteFlaeche", 0xFFFFFFFF, 0xFF2B2B2B};

// On a square of 16 units.
constexpr const char16_t *PfeilHinauf = u"M8 2L13 7L11.94 8.06L8.75 4.87V14H7.25V4.87L4.06 8.06L3 7Z",
                         *OrdnerPlus =
                             u"M1.5 3H6L7.5 4.5H14.5V13.5H1.5Z M3 6V12H13V6Z M7.4 6.9H8.6V8.4H10.1V9.6H8.6"
                             u"V11.1H7.4V9.6H5.9V8.4H7.4Z";

// Hands the element back, so that it can be made, placed and stored or added in one expression. An
// does the same for the side of a DockPanel.
template <typename T>
Ref<T> In(Ref<T> element, int32_t spalte) {
    Grid::SetColumn(*element, spalte);
    return element;
}
template <typename T>
Ref<T> An(Ref<T> element, Dock seite) {
    DockPanel::SetDock(*element, seite);
    return element;
}
// Goes through a style with a colour key instead of a fixed brush. It takes up the element's
// style, so an element that needs more values gets them in one Stil call, as the card around the
// list does.
template <typename T>
void Faerbe(T& element, const Farbschluessel& farbe) {
    element.SetStyle(Stil<T>({{TextElement::ForegroundProperty, farbe}}));
}

// A text that is cut with an ellipsis where the room is too small. Callers add margin and
// alignment themselves.
Ref<TextBlock> Text(const std::u16string& inhalt) {
    auto text = Neu<TextBlock>();
    text->SetText(inhalt);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    return text;
}

} // namespace

// Runs once to set up the window. A title from the plan wins; without one, a plan for folders
// gives "Ordner wählen" and a plan for files "Öffnen".
void Dateidialog::Aufbau() {
    Window::Aufbau();
    SetTitle(!plan_.Titel.empty() ? plan_.Titel : plan_.Ordner ? u"Ordner wählen" : u"Öffnen");
    SetWidth(880);
    SetHeight(580);
    SetShowInTaskbar(false);
    // Only the interval and the handler are set here; nothing in this method starts the timer.
    geduld_->SetInterval(std::chrono::milliseconds(150));
    geduld_->Tick += {this, &Dateidialog::GeduldVorbei};

    // The places take the left side first, and the files, added last, get the width that is left.
    auto mitte = Neu<DockPanel>();
    mitte->FuegeHinzu(An(Ortsleiste(), Dock::Left));
    mitte->FuegeHinzu(Dateien());
    auto inhalt = Neu<Grid>(); // in the order in which Tab goes
    inhalt->SetMargin({12, 12, 12, 12});
    // The braces are evaluated from left to right, so Kopf runs before Fuss, and both run after
    // the list has been built. The middle row takes the height that the other two leave.
    for (const auto& [teil, hoehe] :
         {std::pair(Kopf(), GridLength::Auto()), std::pair(Ref<UIElement>(mitte), GridLength::Star()),
          std::pair(Fuss(), GridLength::Auto())}) {
        auto zeile = Neu<Layout::RowDefinition>();
        zeile->SetHeight(hoehe);
        // The count is read before the part is added, so the three parts get rows 0, 1 and 2.
        Grid::SetRow(*teil, int32_t(inhalt->Children.Count()));
        inhalt->RowDefinitions.Add(zeile);
        inhalt->FuegeHinzu(teil);
    }
    SetContent(inhalt);

    // The preview event reaches the window before the element that has the focus, so VorTaste sees
    // a key before the list or the path box can use it up.
    AddHandler(PreviewKeyDownEvent, [this](UIElement&, Eingabe::KeyEventArgs& e) { VorTaste(e); });
    // Has to wait for the headers, since Spaltenkoepfe is what puts the arrows into pfeile_.
    ZeigeOrdnung();
    Filtere();
    const std::u16string anfang = plan_.Startpfad.empty() ? Heimordner() : plan_.Startpfad;
    // Replaces the "/" from the declaration with the real start. An empty start path gives the
    // home folder, and an empty home folder gives "/". The history keeps exactly one entry and
    // stelle_ is still 0, which Ordner() needs because it indexes without a check.
    verlauf_ = {std::u16string(Pfad::OhneEndtrenner(anfang.empty() ? u"/" : anfang))};
    Lies();
    Nebenbei(FindeOrte()); // marks the one that is shown
}

// Above the list ------------------------------------------------------------------------------------

Ref<Button> Dateidialog::Symbolknopf(const Ref<Media::PathGeometry>& symbol, const std::u16string& name,
                                     void (Dateidialog::*klick)()) {
    // The button shows nothing but a symbol, so its name serves both as tooltip and as the name
    // for assistive programs. The click goes through a pointer to a method without parameters,
    // which is why Zurueck and Vor wrap Blaettere(-1) and Blaettere(1).
    auto knopf = Neu<Button>();
    knopf->SetContent(PathIcon::Mit(symbol, 16));
    knopf->SetBackground(Durchsichtig);
    knopf->SetBorderThickness({});
    knopf->SetPadding({8, 8, 8, 8});
    knopf->Automation().SetName(name);
    ToolTipService::SetToolTip(*knopf, name);
    knopf->AddHandler(Button::ClickEvent, [this, klick](UIElement&, RoutedEventArgs&) { (this->*klick)(); });
    return knopf;
}

Ref<UIElement> Dateidialog::Kopf() {
    auto leiste = Neu<DockPanel>();
    leiste->SetMargin({0, 0, 0, 12});
    zurueck_ = Symbolknopf(Symbole::PfeilLinks(), u"Zurück (Alt+Links)", &Dateidialog::Zurueck);
    vor_ = Symbolknopf(Symbole::PfeilRechts(), u"Vor (Alt+Rechts)", &Dateidialog::Vor);
    hinauf_ = Symbolknopf(Media::PathGeometry::Parse(PfeilHinauf), u"Übergeordneter Ordner (Alt+Auf)",
                          &Dateidialog::Hinauf);
    // Docked one after the other, so they stand from left to right in this order.
    for (const auto& knopf : {zurueck_, vor_, hinauf_})
        leiste->FuegeHinzu(An(knopf, Dock::Left));
    // Takes the right edge before the path box is added, so that the box fills what is left
    // between the buttons.
    leiste->FuegeHinzu(An(Symbolknopf(Media::PathGeometry::Parse(OrdnerPlus),
                                      u"Neuer Ordner (Strg+Umschalt+N)", &Dateidialog::NeuerOrdner),
                          Dock::Right));

    pfad_ = Neu<AutoCompleteBox>();
    pfad_->SetMargin({8, 0, 8, 0});
    pfad_->SetVerticalAlignment(VerticalAlignment::Center);
    pfad_->Automation().SetName(u"Pfad");
    pfad_->SetFilterMode(AutoCompleteFilterMode::None); // the provider has done it
    pfad_->SetMaxLength(4096);
    pfad_->SetMinimumPopulateDelay(std::chrono::milliseconds(80));
    pfad_->AsynchronerLieferant = [this](std::u16string text, CancellationToken) {
        return SchlageVor(std::move(text));
    };
    // A running completion belongs to the text it was started for, so a change drops it. Typing
    // also counts as going on, which takes away the last message.
    pfad_->TextChanged += Rueckruf<AutoCompleteBox&>([this](AutoCompleteBox&) {
        ergaenzung_.reset();
        Melde({});
    });
    // While the box holds just the path of the shown folder, the help text is emptied, so that
    // assistive programs are not told of results for a search that did not take place.
    pfad_->Populated += Rueckruf<AutoCompleteBox&>([this](AutoCompleteBox&) {
        if (pfad_->Text() == Ordner()) // nobody has searched for anything
            pfad_->Automation().SetHelpText({});
    });
    leiste->FuegeHinzu(pfad_);
    return leiste;
}

// The places ----------------------------------------------------------------------------------------

Ref<UIElement> Dateidialog::Ortsleiste() {
    orte_ = Neu<ListBox>();
    orte_->SetWidth(200);
    orte_->SetMargin({0, 0, 12, 0});
    orte_->SetBackground(nullptr);
    orte_->SetBorderThickness({});
    orte_->Automation().SetName(u"Orte");
    // What Als returns is used without a check, so this list may hold nothing but Ort objects.
    orte_->SetItemTemplate(Neu<DataTemplate>([](Objekt* inhalt) {
        const auto& ort = *Als<Ort>(inhalt);
        auto zeile = Neu<Symboltext>();
        zeile->Zeige(ort.Symbol, Farben::TextSekundaer, ort.Name);
        return zeile;
    }));
    // While markiertOrt_ is set, a new selection only marks a place and does not lead there.
    // Otherwise marking the place of the shown folder would start going to it again. Gehe takes a
    // view, and the copy of the path keeps that view valid until the call returns, whatever
    // becomes of the entry meanwhile.
    orte_->AddHandler(Selector::SelectionChangedEvent, [this](UIElement&, SelectionChangedEventArgs&) {
        if (const auto* ort = Als<Ort>(orte_->SelectedItem()); ort && !markiertOrt_)
            Gehe(std::u16string(ort->Pfad));
    });
    return orte_;
}

// The files -----------------------------------------------------------------------------------------

Ref<UIElement> Dateidialog::Dateien() {
    liste_ = Neu<ListBox>();
    // The dialog keeps this one list object for its whole life and changes what is in it, so the
    // source is set just once.
    liste_->SetItemsSource(eintraege_);
    liste_->SetBackground(nullptr);
    liste_->SetBorderThickness({});
    liste_->SetSelectionMode(plan_.Mehrfach ? SelectionMode::Extended : SelectionMode::Single);
    liste_->Automation().SetName(u"Dateien");
    // Without stretching, a row would be only as wide as its content, and its columns would not
    // stand below the headers.
    liste_->SetItemContainerStyle(
        Stil<ListBoxItem>({{HorizontalContentAlignmentProperty, UI::HorizontalAlignment::Stretch}}));
    liste_->SetItemTemplate(Neu<DataTemplate>([](Objekt*) { return Neu<Dateizeile>(); }));
    liste_->AddHandler(Selector::SelectionChangedEvent,
                       [this](UIElement&, SelectionChangedEventArgs&) { Melde({}); });
    liste_->AddHandler(TextInputEvent, [this](UIElement&, Eingabe::TextInputEventArgs& e) { BeiText(e); });
    // A double tap counts only on a row, not on the empty space below the rows. Bestaetige runs
    // only if OeffneGewaehltenOrdner returns false, so a folder that has just been opened is not
    // also given as the answer.
    liste_->AddHandler(DoubleTappedEvent, [this](UIElement&, Eingabe::TappedEventArgs& e) {
        if (e.Source && e.Source->Naechstes<ListBoxItem>() && !OeffneGewaehltenOrdner())
            Bestaetige();
    });

    leer_ = Text(u"");
    leer_->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    leer_->SetTextWrapping(TextWrapping::Wrap);
    leer_->SetMargin({24, 24, 24, 24});
    // The text lies over the list, so it lets the pointer through to the list below it.
    leer_->SetIsHitTestVisible(false);
    Faerbe(*leer_, Farben::TextSekundaer);

    // The grid has no rows or columns, so both children share one cell, and the text, added later,
    // is on top.
    auto mitte = Neu<Grid>();
    mitte->FuegeHinzu(liste_);
    mitte->FuegeHinzu(leer_);
    auto tafel = Neu<DockPanel>();
    tafel->FuegeHinzu(An(Spaltenkoepfe(), Dock::Top));
    tafel->FuegeHinzu(mitte);
    auto karte = Neu<Border>();
    karte->SetStyle(Stil<Border>({{Border::BackgroundProperty, DateilisteFlaeche},
                                  {Border::BorderBrushProperty, Farben::Rand},
                                  {Border::BorderThicknessProperty, Thickness{1, 1, 1, 1}},
                                  {Border::CornerRadiusProperty, Ecken(6)}}));
    karte->SetChild(tafel);
    return karte;
}

// Builds one button for each column and remembers its arrow in pfeile_ for ZeigeOrdnung. Nothing
// here empties pfeile_, so a second call would leave the old arrows in it.
Ref<UIElement> Dateidialog::Spaltenkoepfe() {
    auto koepfe = Neu<Dateispalten>();
    koepfe->SetMargin({16, 2, 16, 2}); // as wide as the content of the rows
    const std::pair<Dateispalte, const char16_t*> namen[] = {{Dateispalte::Name, u"Name"},
                                                             {Dateispalte::Groesse, u"Grösse"},
                                                             {Dateispalte::Geaendert, u"Geändert"}};
    for (const auto& [spalte, name] : namen) {
        auto pfeil = Neu<FluentGlyphe>();
        pfeil->SetWidth(10);
        pfeil->SetHeight(10);
        pfeil->SetStyle(Stil<FluentGlyphe>({{FluentGlyphe::FuellungProperty, Farben::TextSekundaer}}));
        pfeile_.emplace_back(spalte, pfeil);
        auto inhalt = Neu<StackPanel>();
        inhalt->SetOrientation(Layout::Orientation::Horizontal);
        inhalt->SetSpacing(6);
        inhalt->FuegeHinzu(Text(name));
        inhalt->FuegeHinzu(pfeil);

        // The value of the enum is also the number of the grid column, so the order in Dateispalte
        // decides where a header stands.
        auto kopf = In(Neu<Button>(), int32_t(spalte));
        kopf->SetContent(inhalt);
        kopf->Automation().SetName(u"Nach " + std::u16string(name) + u" ordnen");
        kopf->SetBackground(Durchsichtig);
        kopf->SetBorderThickness({});
        kopf->SetMinHeight(28);
        // The header for the size is aligned right and the one for the date left. Without this gap
        // the two would touch.
        kopf->SetPadding({spalte == Dateispalte::Geaendert ? Dateispalten::Abstand : 0, 4, 0, 4});
        kopf->SetHorizontalAlignment(UI::HorizontalAlignment::Stretch);
        kopf->SetHorizontalContentAlignment(spalte == Dateispalte::Groesse ? UI::HorizontalAlignment::Right
                                                                           : UI::HorizontalAlignment::Left);
        Faerbe(*kopf, Farben::TextSekundaer);
        // The column is copied into the handler, because the loop's reference points into a local
        // array that is gone when somebody clicks.
        kopf->AddHandler(Button::ClickEvent,
                         [this, s = spalte](UIElement&, RoutedEventArgs&) { OrdneNach(s); });
        koepfe->FuegeHinzu(kopf);
    }
    auto linie = Neu<Border>();
    linie->SetStyle(Stil<Border>({{Border::BorderBrushProperty, Farben::Trennlinie},
                                  {Border::BorderThicknessProperty, Thickness{0, 0, 0, 1}}}));
    linie->SetChild(koepfe);
    return linie;
}

// Below the list ------------------------------------------------------------------------------------

void Dateidialog::BaueTypen(Layout::Panel& leiste) {
    // Needs at least one file type, which Fuss checks before the call. The names are added in the
    // order of the plan, so the selected index is also the index into plan_.Dateitypen.
    typen_ = An(Neu<ComboBox>(), Dock::Left);
    typen_->SetMinWidth(200);
    typen_->SetMargin({0, 0, 16, 0});
    typen_->Automation().SetName(u"Dateityp");
    for (const auto& typ : plan_.Dateitypen)
        typen_->Items().Add(typ.Name);
    // Selected before the handler is added. The other way round, Filtere could run while Fuss has
    // not yet made verborgene_.
    typen_->SetSelectedIndex(0);
    typen_->AddHandler(Selector::SelectionChangedEvent,
                       [this](UIElement&, SelectionChangedEventArgs&) { Filtere(); });
    leiste.FuegeHinzu(typen_);
}

Ref<UIElement> Dateidialog::Fuss() {
    auto leiste = Neu<DockPanel>();
    leiste->SetMargin({0, 12, 0, 0});
    // For folders, or without file types, typen_ stays null.
    if (!plan_.Ordner && !plan_.Dateitypen.empty())
        BaueTypen(*leiste);

    verborgene_ = An(Neu<CheckBox>(), Dock::Left);
    verborgene_->SetContent(u"Verborgene zeigen");
    ToolTipService::SetToolTip(*verborgene_, u"Strg+H");
    // Ticking and unticking raise two different events, and either one changes what the list
    // shows.
    for (const auto* ereignis : {&CheckBox::CheckedEvent, &CheckBox::UncheckedEvent})
        verborgene_->AddHandler(*ereignis, [this](UIElement&, RoutedEventArgs&) { Filtere(); });
    leiste->FuegeHinzu(verborgene_);

    // Declared as Ref<Button>, not auto, so that the loop below can put it into one braced list
    // with oeffnen_; the types there have to be the same.
    const Ref<Button> abbrechen = Neu<Dialogknopf>();
    abbrechen->SetContent(u"Abbrechen");
    abbrechen->SetIsCancel(true);
    oeffnen_ = Neu<Dialogknopf>();
    oeffnen_->SetContent(plan_.Ordner ? u"Ordner wählen" : u"Öffnen");
    // Enter presses this button, as Escape presses the other one, unless VorTaste has dealt with
    // the key before.
    oeffnen_->SetIsDefault(true);
    oeffnen_->AddHandler(Button::ClickEvent, [this](UIElement&, RoutedEventArgs&) { Bestaetige(); });
    auto knoepfe = An(Neu<Knopfreihe>(), Dock::Right);
    knoepfe->SetMargin({12, 0, 0, 0});
    for (const auto& knopf : {oeffnen_, abbrechen}) {
        knopf->SetMinWidth(110);
        knoepfe->FuegeHinzu(knopf);
    }
    leiste->FuegeHinzu(knoepfe);

    // Added last, so it gets the room between the tick box and the buttons, and long text is cut
    // there.
    stand_ = Text(u"");
    stand_->SetMargin({16, 0, 0, 0});
    stand_->SetHorizontalAlignment(UI::HorizontalAlignment::Right);
    leiste->FuegeHinzu(stand_);
    return leiste;
}

} // namespace Tervan::UI::Controls
