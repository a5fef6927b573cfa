/*
 * Runs a bar whose last items move into a menu when there is too little room. The bar measures its
 * grip and the "…" button and leaves the remaining length in platz_; the panel reads it, marks and
 * hides the items that don't fit, and reports back through SetzeUeberlauf. If "…" has come or gone
 * through this, the bar measures once more. Opening the menu fills it anew with entries that stand
 * for the marked items and pass clicks on to the real buttons. While a tray merely asks for the
 * length, no item is moved.
 */
#include "ui/controls/leisten/ToolBar.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/leisten/ToolBarTray.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/Tastaturfokus.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/formen/Ellipse.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Layout::Grid;
using Layout::GridLength;

namespace {
constexpr bool IstNichtNegativ(int32_t i) { return i >= 0; }
} // namespace

// Attached to the items, so the change arrives with an item and not with the bar. MesseLeiste
// finds the panel through the visual parent.
TERVAN_DEFINIERE(ToolBar, OverflowModeProperty, .Changed = &ToolBar::MesseLeiste,
                 .Validate = IstMitglied<Controls::OverflowMode>, .Attached = true);
TERVAN_DEFINIERE(ToolBar, OverflowTextProperty, .Attached = true);
TERVAN_DEFINIERE(ToolBar, IsOverflowItemPropertyKey, .Attached = true);
TERVAN_DEFINIERE(ToolBar, OrientationProperty, .Changed = &ToolBar::AusrichtungGewechselt,
                 .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(ToolBar, HasOverflowItemsPropertyKey);
TERVAN_DEFINIERE(ToolBar, IsOverflowOpenProperty, .Changed = &ToolBar::UeberlaufGewechselt);
TERVAN_DEFINIERE(ToolBar, BandProperty, .Changed = &ToolBar::MesseAblage, .Validate = IstNichtNegativ);
TERVAN_DEFINIERE(ToolBar, BandIndexProperty, .Changed = &ToolBar::MesseAblage, .Validate = IstNichtNegativ);

void ToolBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<ToolBarPanel>(); }));
    // Clicks of the items pass through this handler as well as those of "…". UeberlaufGeklickt
    // sorts them out.
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &ToolBar::UeberlaufGeklickt);
}

void ToolBar::Aufbau() {
    ItemsControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Werkzeugleiste);
    menue_->SetPlacement(PlacementMode::Bottom);
    menue_->Closed += {this, &ToolBar::MenueGeschlossen};
}

// Its parts -------------------------------------------------------------------------------

namespace {

/// Three dots across the bar.
Ref<UIElement> Griffpunkte(Thumb&, VorlagenKontext& kontext) {
    auto punkte = Neu<Layout::StackPanel>();
    punkte->SetHorizontalAlignment(HorizontalAlignment::Center);
    punkte->SetVerticalAlignment(VerticalAlignment::Center);
    punkte->SetSpacing(3);
    punkte->SetOpacity(0.6);
    // The width tells the direction: AusrichtungGewechselt sets it to 10 in a horizontal bar,
    // where the dots stand above each other, and leaves it undetermined in a vertical one, where
    // they lie side by side.
    kontext.Binde(*punkte, Layout::StackPanel::OrientationProperty, [](const Thumb& griff) {
        return AlsLaenge(griff.Width()) > 0 ? Layout::Orientation::Vertical : Layout::Orientation::Horizontal;
    });
    for (int i = 0; i < 3; i++) {
        auto punkt = Neu<Shapes::Ellipse>();
        punkt->SetWidth(3);
        punkt->SetHeight(3);
        kontext.Binde(*punkt, Shapes::Shape::FillProperty,
                      [](const Thumb& griff) { return TextElement::WirksamerVordergrund(griff); });
        punkte->FuegeHinzu(punkt);
    }
    return punkte;
}

} // namespace

ControlTemplate* ToolBar::StandardVorlage() const {
    static const auto griffvorlage = ControlTemplate::Fuer<Thumb>(Griffpunkte);
    static const auto vorlage = ControlTemplate::Fuer<ToolBar>([](ToolBar&, VorlagenKontext& kontext) {
        auto griff = kontext.Teil(u"PART_Griff", Neu<Thumb>());
        // Grip and "…" start out collapsed. MeasureOverride shows the grip once the bar is in an
        // unlocked tray, and SetzeUeberlauf shows the button once an item has overflowed.
        griff->SetVisibility(UI::Visibility::Collapsed);
        griff->SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::SizeAll));
        griff->SetTemplate(griffvorlage);

        auto knopf = kontext.Teil(u"PART_Ueberlauf", Neu<Button>());
        knopf->SetContent(u"…");
        knopf->SetPadding({8, 2, 8, 2});
        knopf->SetVisibility(UI::Visibility::Collapsed);
        // The content is only "…", which tells nothing when read aloud.
        knopf->Automation().SetName(Standardtexte::Text(Standardtext::WeitereOptionen));

        // The children get no cells here, because these depend on the orientation.
        // AusrichtungGewechselt assigns them.
        auto raster = kontext.Teil(u"PART_Raster", Neu<Grid>());
        raster->FuegeHinzu(griff);
        raster->FuegeHinzu(kontext.Teil(u"PART_Leiste", ElementPanel(kontext)));
        raster->FuegeHinzu(knopf);

        auto rahmen = Border::Fuer(kontext);
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(raster);
        return rahmen;
    });
    return vorlage.get();
}

void ToolBar::OnApplyTemplate() {
    // Another template may lack some of these parts, so the other methods check them for null
    // before use.
    raster_ = GetTemplateChild<Grid>(u"PART_Raster");
    griff_ = GetTemplateChild<Thumb>(u"PART_Griff");
    knopf_ = GetTemplateChild<ButtonBase>(u"PART_Ueberlauf");
    panel_ = GetTemplateChild<Layout::Panel>(u"PART_Leiste");
    if (panel_)
        Eingabe::KeyboardNavigation::SetDirectionalNavigation(*panel_,
                                                              Eingabe::KeyboardNavigationMode::Cycle);
    // Has to come last: it lays the parts out in the grid and needs them all looked up.
    AusrichtungGewechselt();
}

void ToolBar::AusrichtungGewechselt() {
    menue_->SetPlacement(IstWaagrecht() ? PlacementMode::Bottom : PlacementMode::Right);
    InvalidateMeasure();
    // The orientation may be set before there is a template. Then only the placement of the menu
    // changes, and OnApplyTemplate calls this again later.
    if (!raster_ || !panel_ || !knopf_)
        return;
    // The tracks are built anew each time. Without clearing, those of the former direction would
    // stay beside the new ones.
    raster_->ColumnDefinitions.Clear();
    raster_->RowDefinitions.Clear();
    if (griff_) {
        // The grip is 10 units thick along the bar and free across it, where it takes the full
        // size of its cell. Griffpunkte reads the direction of the dots from this width.
        griff_->SetWidth(IstWaagrecht() ? 10 : Unbestimmt);
        griff_->SetHeight(IstWaagrecht() ? Unbestimmt : 10);
    }
    int32_t zelle = 0;
    // The order is that of the cells. A missing grip gets no track, so the panel then moves to
    // cell 0 and "…" to cell 1.
    for (UIElement* teil : {static_cast<UIElement*>(griff_.get()), static_cast<UIElement*>(panel_.get()),
                            static_cast<UIElement*>(knopf_.get())}) {
        if (!teil)
            continue;
        auto stelle = [&](auto& spuren, auto neu) {
            auto spur = neu();
            // The panel takes all that the other two leave, which pushes "…" to the far end of the
            // bar.
            spur->SetLaenge(teil == panel_.get() ? GridLength::Star() : GridLength::Auto());
            spuren.Add(spur);
        };
        if (IstWaagrecht())
            stelle(raster_->ColumnDefinitions, Neu<Layout::ColumnDefinition>);
        else
            stelle(raster_->RowDefinitions, Neu<Layout::RowDefinition>);
        // Both indices are written, since after a change of direction the old one would otherwise
        // keep its value.
        Grid::SetColumn(*teil, IstWaagrecht() ? zelle : 0);
        Grid::SetRow(*teil, IstWaagrecht() ? 0 : zelle);
        zelle++;
    }
    panel_->InvalidateMeasure();
}

void ToolBar::GibStil(FrameworkElement& element) const {
    // Has to stand before the wider tests for ToggleButton and ButtonBase, which would give these
    // controls the flat look too.
    if (Als<CheckBox>(&element) || Als<RadioButton>(&element) || Als<ToggleSwitch>(&element))
        return; // their own look says what they are
    // The key for toggle buttons counts only if a resource is found under it. Otherwise they look
    // like the other buttons of the bar.
    const bool schalter = Als<ToggleButton>(&element) && SucheRessource(Schalterstil);
    if (Als<ButtonBase>(&element))
        GibLeistenstil(element, *this, schalter ? Schalterstil : Knopfstil);
    else if (Als<Separator>(&element))
        GibLeistenstil(element, *this, IstWaagrecht() ? Trennerstil : SenkrechterTrennerstil);
}

// The room ----------------------------------------------------------------------------------

void ToolBar::MesseLeiste(UIElement& element) {
    // The mode matters only for a direct child of the panel. Elsewhere the value is stored without
    // effect.
    if (auto* panel = Als<ToolBarPanel>(element.VisualParent()))
        panel->InvalidateMeasure();
}

void ToolBar::MesseAblage() {
    // Band and BandIndex say where a tray places the bar, so it is the tray that must measure
    // again. Without a tray they change nothing.
    if (auto* ablage = Als<ToolBarTray>(VisualParent()))
        ablage->InvalidateMeasure();
}

double ToolBar::Mindestlaenge() const {
    // The length that is left when all items that can go have gone is at least this. The room for
    // "…" is included even while the button is hidden: padding of 2 + 2, a grip of 10 and a button
    // of 30 make 44 without a border.
    const Thickness &innen = Padding(), &rand = BorderThickness();
    const Size griff =
        griff_ && griff_->Visibility() == UI::Visibility::Visible ? griff_->DesiredSize() : Size();
    return knopflaenge_ + (IstWaagrecht() ? innen.Waagrecht() + rand.Waagrecht() + griff.Width
                                          : innen.Senkrecht() + rand.Senkrecht() + griff.Height);
}

/// A tray asks each bar how long it would be before it gives out the room. Nothing moves yet: else the menu
/// would close and "…" lose the focus with each layout.
bool ToolBar::WirdGefragt() const { return !std::isfinite(platz_) && Als<ToolBarTray>(VisualParent()); }

/// The size of the parts beside the items, and so the room for these.
void ToolBar::MissTeile(Size verfuegbar) {
    const Layout::Richtung richtung(Orientation());
    // The visibility of the grip must be settled before this, as Mindestlaenge counts its size
    // only when it is visible.
    if (griff_)
        griff_->Measure({Unendlich, Unendlich});
    if (knopf_) {
        knopf_->Measure({Unendlich, Unendlich});
        // A collapsed button measures 0. The last real length is kept instead, so that the panel
        // can go on reserving room for a button that isn't shown.
        if (const double laenge = richtung.Teile(knopf_->DesiredSize()).Entlang; laenge > 0)
            knopflaenge_ = laenge;
    }
    // The room for the items as if "…" were not there; the panel subtracts that itself when it
    // needs to. With 300 units, 14 of them for padding and grip, platz_ becomes 286 whether the
    // button shows or not.
    const double platz = std::max(0.0, richtung.Teile(verfuegbar).Entlang - (Mindestlaenge() - knopflaenge_));
    // The exchange stores the new room and compares it with the old. The panel reads platz_
    // directly and not only its own available size, so it has to be told when this changes.
    if (panel_ && std::exchange(platz_, platz) != platz)
        panel_->InvalidateMeasure();
}

Size ToolBar::MeasureOverride(Size verfuegbar) {
    // Makes sure that the parts exist before they are measured.
    ApplyTemplate();
    if (griff_) {
        const auto* ablage = Als<ToolBarTray>(VisualParent());
        // There is something to drag only in a tray that isn't locked. This precedes MissTeile,
        // which includes the grip in its sum.
        griff_->SetVisibility(ablage && !ablage->IsLocked() ? UI::Visibility::Visible
                                                            : UI::Visibility::Collapsed);
    }
    MissTeile(verfuegbar);
    // Remembered before the items are measured, because the panel changes it through
    // SetzeUeberlauf during that call.
    const bool hatte = HasOverflowItems();
    const Size groesse = ItemsControl::MeasureOverride(verfuegbar);
    if (WirdGefragt()) {
        const Layout::Richtung richtung(Orientation());
        const auto [entlang, quer] = richtung.Teile(groesse);
        // A visible "…" has a cell of its own in the grid and was added there, so it is taken off
        // again. What stays is the button length that the panel adds when some item is always in
        // the menu.
        return richtung.Groesse({entlang - (hatte ? knopflaenge_ : 0), quer}); // the panel has counted "…"
    }
    if (hatte == HasOverflowItems() || !panel_)
        return groesse;
    // "…" has come or gone. Now that it can be measured, the panel has to know its size.
    MissTeile(verfuegbar);
    // MissTeile alone wouldn't do this: platz_ leaves the button out, so it can be the same as
    // before although knopflaenge_ has changed. The measuring is repeated once and not until it
    // settles, so it can't loop.
    panel_->InvalidateMeasure();
    return ItemsControl::MeasureOverride(verfuegbar);
}

void ToolBar::SetzeUeberlauf(bool hat) {
    SetHasOverflowItems(hat);
    if (knopf_)
        knopf_->SetVisibility(hat ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    // Without marked items the menu would have nothing to show, so an open one is closed.
    if (!hat)
        SetIsOverflowOpen(false);
}

Layout::Richtung ToolBarPanel::Richtung() const {
    const auto* leiste = Als<ToolBar>(ItemsControl::GetItemsOwner(*this));
    // A panel without a bar lies horizontally.
    return Layout::Richtung(!leiste || leiste->IstWaagrecht());
}

namespace {

OverflowMode Modus(const UIElement& element) {
    // Only buttons and separators can go into the menu, as FuelleMenue has entries for no others.
    // The rest stay in the bar whatever mode is set on them.
    return Als<ButtonBase>(&element) || Als<Separator>(&element) ? ToolBar::GetOverflowMode(element)
                                                                 : OverflowMode::Never;
}

/// Whether the element takes part: the application shows it, and at most the bar itself has hidden it.
bool ZaehltMit(const UIElement& element) {
    return element.Visibility() == Visibility::Visible ||
           (element.Visibility() == Visibility::Hidden && ToolBar::GetIsOverflowItem(element));
}

} // namespace

Size ToolBarPanel::MeasureOverride(Size verfuegbar) {
    auto* leiste = Als<ToolBar>(ItemsControl::GetItemsOwner(*this));
    const Layout::Richtung richtung = Richtung();
    // Unlimited along the bar, so that each item reports its natural length. Only the size across
    // is passed on.
    const Size vorgabe = richtung.Groesse({Unendlich, richtung.Teile(verfuegbar).Quer});
    double laenge = 0;
    bool immer = false;
    for (UIElement& element : Kinder<UIElement>()) {
        // The style goes first, because its padding and margins enter the size.
        if (auto* rahmen = leiste ? Als<FrameworkElement>(&element) : nullptr)
            leiste->GibStil(*rahmen);
        element.Measure(vorgabe);
        const bool zaehlt = ZaehltMit(element);
        if (!zaehlt)
            ToolBar::SetzeIstUeberlauf(element, false); // the application has hidden it meanwhile
        // Items that are always in the menu need no room in the bar, but they do need "…". Their
        // length is left out of the sum.
        if (zaehlt && Modus(element) == OverflowMode::Always)
            immer = true;
        else
            laenge += richtung.Teile(element.DesiredSize()).Entlang; // one that is hidden keeps its place
    }
    // The room with "…" decides, whether that is there or not: else items would come and go with it.
    constexpr double ungenau = 1e-6; // sums in another order
    // The available size of the panel shrinks when "…" shows, so the bar's own platz_ is used.
    // Only a panel without a bar goes by what it was given.
    const double platz = (leiste ? leiste->platz_ : richtung.Teile(verfuegbar).Entlang) + ungenau;
    const double knopf = leiste ? leiste->knopflaenge_ : 0;
    // Answers before anything is marked or hidden. The size across is left at 0, since the
    // question is about the length.
    if (leiste && leiste->WirdGefragt())
        return richtung.Groesse({laenge + (immer ? knopf : 0), 0});
    // Four items of 40 make 160. In a room of 150 with a button of 30 the limit is 120, and three
    // stay. If all fit and none is bound to the menu, the unlimited value brings every overflowed
    // item back.
    VerteileUeberlauf(immer || laenge > platz ? platz - knopf : Unendlich, laenge);

    Layout::Laengen summe;
    bool hatUeberlauf = false;
    for (UIElement& element : Kinder<UIElement>()) {
        // Overflowed items are hidden but still have a size, so they have to be left out of the
        // sum here.
        if (ToolBar::GetIsOverflowItem(element)) {
            hatUeberlauf = true;
        } else if (element.Visibility() != Visibility::Collapsed) {
            const auto [entlang, quer] = richtung.Teile(element.DesiredSize());
            summe = {summe.Entlang + entlang, std::max(summe.Quer, quer)};
        }
    }
    if (leiste)
        leiste->SetzeUeberlauf(hatUeberlauf);
    return richtung.Groesse(summe);
}

/// The last items go first.
void ToolBarPanel::VerteileUeberlauf(double grenze, double laenge) {
    const Layout::Richtung richtung = Richtung();
    // Runs from the end, and laenge shrinks with each item that goes. Once the rest fits, it fits
    // for all earlier items too, so these stay.
    for (size_t i = Children.Count(); i-- > 0;) {
        UIElement& element = Children[i];
        if (!ZaehltMit(element))
            continue;
        const OverflowMode modus = Modus(element);
        // An item that must stay is passed over while its length remains in the sum, so one before
        // it may go instead.
        const bool zuLang = modus == OverflowMode::AsNeeded && laenge > grenze;
        if (zuLang)
            laenge -= richtung.Teile(element.DesiredSize()).Entlang;
        const bool draussen = zuLang || modus == OverflowMode::Always;
        // An item that is to be out must also be hidden. If the application has made it visible
        // again, the mark is still right but the visibility is not, and both are set anew below.
        const bool steht = !draussen || element.Visibility() == UI::Visibility::Hidden;
        // Items that are already as they should be aren't touched, so a layout without changes
        // sets no properties.
        if (draussen == ToolBar::GetIsOverflowItem(element) && steht)
            continue;
        ToolBar::SetzeIstUeberlauf(element, draussen);
        // Hidden and not Collapsed: the item keeps its desired size, from which the next measuring
        // can tell whether it fits again. Mark and visibility belong together, since ZaehltMit
        // takes a hidden item without a mark for one that the application has hidden.
        element.SetVisibility(draussen ? UI::Visibility::Hidden : UI::Visibility::Visible);
    }
}

Size ToolBarPanel::ArrangeOverride(Size endgueltig) {
    const Layout::Richtung richtung = Richtung();
    const auto [platz, quer] = richtung.Teile(endgueltig);
    double stelle = 0;
    for (UIElement& element : Kinder<UIElement>()) {
        // These take no length and don't advance stelle, so the items that remain stand without
        // gaps.
        if (element.Visibility() == Visibility::Collapsed || ToolBar::GetIsOverflowItem(element)) {
            element.Arrange(richtung.Flaeche({platz, 0}, {0, quer})); // what it opens stands beside "…"
            continue;
        }
        const double laenge = richtung.Teile(element.DesiredSize()).Entlang;
        element.Arrange(richtung.Flaeche({stelle, 0}, {laenge, quer}));
        stelle += laenge;
    }
    SetClipToBounds(stelle > platz); // items that must stay don't cover "…"
    return endgueltig;
}

// The menu ------------------------------------------------------------------------------------

void ToolBar::UeberlaufGeklickt(RoutedEventArgs& e) {
    // Clicks on ordinary items arrive here too and must go on untouched. Only the bar's own "…" is
    // meant.
    if (!knopf_ || e.Source != knopf_.get())
        return;
    // The click on "…" is a matter of the bar, so it is marked as done for handlers further out.
    e.Handled = true;
    SetIsOverflowOpen(!IsOverflowOpen());
}

void ToolBar::UeberlaufGewechselt(bool, bool neu) {
    if (!neu)
        return menue_->SetIsOpen(false);
    // Setting the property back calls this method again with false, which closes the menu. So it
    // can't stay open without overflowed items.
    if (!HasOverflowItems())
        return SetIsOverflowOpen(false);
    // Filled at each opening, as the entries copy text, enabled state and check marks from the
    // buttons and don't follow them later.
    FuelleMenue();
    // With a template that has no "…" button the bar itself is the anchor.
    menue_->SetPlacementTarget(knopf_ ? static_cast<UIElement*>(knopf_.get()) : this);
    menue_->SetIsOpen(true);
}

void ToolBar::FuelleMenue() {
    auto& eintraege = menue_->Items();
    eintraege.Clear();
    if (!panel_)
        return;
    Ref<Separator> trenner; // comes with the next entry, so that none stands at an end or beside another one
    // Goes from front to back, so the entries have the order of the bar although the items left it
    // from the end.
    for (UIElement& element : panel_->Kinder<UIElement>()) {
        if (!GetIsOverflowItem(element))
            continue;
        if (Als<Separator>(&element)) {
            // Only remembers that a separator is due. From separator, A, separator, separator, B,
            // separator the menu gets A, separator, B.
            if (eintraege.Count() > 0)
                trenner = Neu<Separator>();
        } else if (auto* knopf = Als<ButtonBase>(&element)) {
            // The exchange also empties trenner, so the separator goes in only once.
            if (trenner)
                eintraege.Add(std::exchange(trenner, nullptr));
            eintraege.Add(Stellvertreter(*knopf));
        }
    }
}

/// An entry that does what the button does.
Ref<MenuItem> ToolBar::Stellvertreter(ButtonBase& knopf) {
    auto eintrag = Neu<MenuItem>();
    const auto* text = Entpacke<std::u16string>(knopf.Content());
    // The overflow text comes first, then content that is a string, then the automation name,
    // which serves buttons that show only a picture. If the one chosen is empty, the entry has no
    // header.
    if (!GetOverflowText(knopf).empty())
        eintrag->SetHeader(GetOverflowText(knopf));
    else if (const std::u16string& name = text ? *text : knopf.Automation().Name(); !name.empty())
        eintrag->SetHeader(Dienste::NativesMenue::Woertlich(name));
    eintrag->SetIsEnabled(knopf.IsEnabled());
    if (const auto* schalter = Als<ToggleButton>(&knopf)) {
        eintrag->SetIsCheckable(true);
        // A toggle button in its undetermined state compares unequal to true and is shown without
        // a check mark.
        eintrag->SetIsChecked(schalter->IsChecked() == true);
    }
    // The weak reference lets the button go even while the menu still holds its entry. The entry
    // then does nothing.
    eintrag->AddHandler(MenuItem::ClickEvent,
                        [ziel = Schwach<ButtonBase>(&knopf)](UIElement&, RoutedEventArgs&) {
                            const Ref<ButtonBase> knopf = ziel.Hole();
                            // Asked again because the button may have been disabled since the menu
                            // was filled. The click is carried out by the button itself, so its
                            // own handlers run as if it had been pressed in the bar.
                            if (knopf && knopf->IsEnabled())
                                knopf->OnClick();
                        });
    return eintrag;
}

} // namespace Tervan::UI::Controls
