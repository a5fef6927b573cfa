/*
 * Turns the elements of ItemsSource into a row of link buttons with chevrons between them. A new
 * source, or a change within it, leads to Baue, which brings stationen_ in line with the elements
 * and asks for a new measure. MeasureOverride then counts in versteckt_ how many stations at the
 * beginning find no room; ArrangeOverride, the arrow keys and the menu behind "…" go by that
 * number, so it holds as of the last measure. Clicks on a station and choices in the menu both end
 * in ItemClicked.
 */
#include "ui/controls/navigation/BreadcrumbBar.h"

#include "ui/controls/datum/Anzeigetext.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/MenuFlyout.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(BreadcrumbBar, ItemsSourceProperty, .Changed = &BreadcrumbBar::QuelleGewechselt);

void BreadcrumbBar::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // the stations can have the focus
    KeyDownEvent.RegisterClassHandler(Klasse(), &BreadcrumbBar::BeiTaste);
}

BreadcrumbBar::BreadcrumbBar() : mehr_(Neu<Button>()), mehrTrenner_(NeuerTrenner()) {}

void BreadcrumbBar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
    Beschrifte(*mehr_, u"…");
    mehr_->Automation().SetName(Standardtexte::Text(Standardtext::WeitereOptionen));
    mehr_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) { ZeigeVersteckte(); });
    AddVisualChild(mehr_);
    AddVisualChild(mehrTrenner_);
}

// The stations ------------------------------------------------------------------------------

void BreadcrumbBar::Beschrifte(Button& knopf, std::u16string_view text) const {
    knopf.SetContent(std::u16string(text));
    GibLeistenstil(knopf, *this, ToolBar::Knopfstil);
    knopf.SetPadding({6, 2, 6, 2});
}

// Not hit-testable, so that a click on the chevron isn't taken by it.
Ref<PathIcon> BreadcrumbBar::NeuerTrenner() {
    auto trenner = PathIcon::Mit(Symbole::ChevronRechts(), 10);
    trenner->SetMargin({2, 0, 2, 0});
    trenner->SetIsHitTestVisible(false);
    return trenner;
}

// The old source is let go first, or its later changes would still rebuild the bar. With a null
// source Baue finds no elements and takes the stations away.
void BreadcrumbBar::QuelleGewechselt(IEnumerable* alt, IEnumerable* neu) {
    if (alt)
        alt->CollectionChanged -= {this, &BreadcrumbBar::QuelleGeaendert};
    if (neu)
        neu->CollectionChanged += {this, &BreadcrumbBar::QuelleGeaendert};
    Baue();
}

/// Each place keeps its button, and with it the focus: a click on a station mostly ends the way there.
void BreadcrumbBar::Baue() {
    constexpr size_t hoechstens = 1000;
    std::vector<Ref<Objekt>> elemente;
    if (const Ref<IEnumerable> quelle = ItemsSource())
        quelle->Durchlaufe([&](const Ref<Objekt>& element) {
            // The element is added before the count is tested, so the thousandth still gets in and
            // false then ends the walk.
            elemente.push_back(element);
            return elemente.size() < hoechstens;
        });
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // Asked before buttons are removed, because afterwards it can't be told that the focus was on
    // one of them.
    const bool fokus = eingabe && Enthaelt(eingabe->FokusElement());
    // Surplus places go from the end: from five elements to three, places 3 and 4 go while 0 to 2
    // keep their buttons. The local station holds the references until the visuals are detached.
    while (stationen_.size() > elemente.size()) {
        const Station station = std::move(stationen_.back());
        stationen_.pop_back();
        RemoveVisualChild(station.Knopf.get());
        if (station.Trenner)
            RemoveVisualChild(station.Trenner.get());
    }
    for (size_t i = 0; i < elemente.size(); i++) {
        if (i == stationen_.size())
            stationen_.push_back(NeueStation(int32_t(i)));
        Station& station = stationen_[i];
        station.Element = elemente[i];
        Beschrifte(*station.Knopf, Anzeigetext(elemente[i].get()));
        // Places are reused, so both cases have to be set: a station that was last before loses
        // its bold weight again, and a new last one gets it.
        const bool letzte = i + 1 == elemente.size();
        if (letzte)
            TextElement::SetFontWeight(*station.Knopf, 600);
        else
            station.Knopf->ClearValue(TextElement::FontWeightProperty);
        // Keeps the rule that just the last station lacks a chevron. Growing from two elements to
        // three gives station 1 one; shrinking back takes it away. The exchange clears the field,
        // yet its result keeps the chevron alive until it is removed.
        if (letzte && station.Trenner)
            RemoveVisualChild(std::exchange(station.Trenner, nullptr).get());
        else if (!letzte && !station.Trenner)
            AddVisualChild(station.Trenner = NeuerTrenner());
    }
    // The focused button was among those removed, so the focus goes to the station that is now
    // last.
    if (fokus && !stationen_.empty() && !Enthaelt(eingabe->FokusElement()))
        eingabe->SucheFokus(*stationen_.back().Knopf);
    InvalidateMeasure();
}

// The handler captures the place, not the element, since Baue gives the same button other elements
// later. Element and chevron stay empty here; Baue fills them in.
BreadcrumbBar::Station BreadcrumbBar::NeueStation(int32_t index) {
    auto knopf = Neu<Button>();
    knopf->Automation().SetRolle(Automation::AutomationRolle::Verweis);
    knopf->AddHandler(ButtonBase::ClickEvent, [this, index](UIElement&, RoutedEventArgs&) { Klicke(index); });
    AddVisualChild(knopf);
    return {nullptr, knopf, nullptr};
}

// The cast makes a negative index huge, so that one comparison covers both ends. The arguments
// hold a reference of their own to the element, in case a handler changes the source.
void BreadcrumbBar::Klicke(int32_t index) {
    if (size_t(index) < stationen_.size())
        ItemClicked(*this, {stationen_[size_t(index)].Element, index});
}

// Offers the hidden stations in the order of the path. Unlike Klicke, an entry keeps its element,
// so a rebuild while the menu is open doesn't change what is reported; the weak reference doesn't
// keep the bar alive.
void BreadcrumbBar::ZeigeVersteckte() {
    auto menue = Neu<MenuFlyout>();
    for (size_t i = 0; i < versteckt_; i++) {
        auto eintrag = Neu<MenuFlyoutItem>();
        eintrag->SetHeader(Dienste::NativesMenue::Woertlich(stationen_[i].Knopf->Content()->ToString()));
        eintrag->AddHandler(MenuItem::ClickEvent,
                            [ich = Schwach<BreadcrumbBar>(this), element = stationen_[i].Element,
                             i](UIElement&, RoutedEventArgs&) { // the bar may show others by then
                                if (const Ref<BreadcrumbBar> leiste = ich.Hole())
                                    leiste->ItemClicked(*leiste, {element, int32_t(i)});
                            });
        menue->Items().Add(eintrag);
    }
    menue->ZeigeAn(*mehr_);
}

void BreadcrumbBar::BeiTaste(Eingabe::KeyEventArgs& e) {
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    if (e.Modifikatoren != Eingabe::ModifierKeys::None || (taste != Key::Left && taste != Key::Right))
        return;
    // Those that can be seen, from the button for the others on.
    std::vector<Ref<Button>> knoepfe;
    if (versteckt_ > 0)
        knoepfe.push_back(mehr_);
    for (size_t i = versteckt_; i < stationen_.size(); i++)
        knoepfe.push_back(stationen_[i].Knopf);
    // With two of five stations hidden the list is "…", 2, 3, 4, so Left on station 2 leads to
    // "…". At either end, or when the event comes from something else, the key stays unhandled.
    const auto hier = std::find(knoepfe.begin(), knoepfe.end(), Als<Button>(e.Source));
    if (hier == knoepfe.end() || (taste == Key::Left ? hier == knoepfe.begin() : hier + 1 == knoepfe.end()))
        return;
    e.Handled = true;
    (taste == Key::Left ? hier[-1] : hier[1])->Focus();
}

// Layout --------------------------------------------------------------------------------------

Size BreadcrumbBar::MeasureOverride(Size verfuegbar) {
    // The parts are measured without limits to learn their natural widths. "…" counts towards the
    // height even while hidden, so its appearance doesn't make the bar taller.
    double hoehe = 0;
    auto miss = [&](UIElement& teil) {
        teil.Measure({Unendlich, Unendlich});
        hoehe = std::max(hoehe, teil.DesiredSize().Height);
        return teil.DesiredSize().Width;
    };
    auto breite = [&](const Station& station) {
        return station.Knopf->DesiredSize().Width +
               (station.Trenner ? station.Trenner->DesiredSize().Width : 0);
    };
    const double mehr = miss(*mehr_) + miss(*mehrTrenner_);
    double ganz = 0;
    for (const Station& station : stationen_) {
        miss(*station.Knopf);
        if (station.Trenner)
            miss(*station.Trenner);
        ganz += breite(station);
    }
    // Hides from the beginning until the rest fits, and adds the width of "…" once, with the first
    // one hidden. Four stations of 80 in a width of 200, with 30 for "…": 320, then 270, then 190,
    // so two are hidden. The last station stays even if it is too wide.
    for (versteckt_ = 0; ganz > verfuegbar.Width && versteckt_ + 1 < stationen_.size(); versteckt_++)
        ganz += (versteckt_ == 0 ? mehr : 0) - breite(stationen_[versteckt_]);
    return {std::min(ganz, verfuegbar.Width), hoehe};
}

Size BreadcrumbBar::ArrangeOverride(Size endgueltig) {
    double x = 0;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // Places one part at x. A hidden part doesn't move x on, so the first visible station follows
    // directly after "…" and its chevron.
    auto lege = [&](UIElement& teil, bool gezeigt) {
        if (!gezeigt && eingabe && eingabe->FokusElement() == &teil)
            eingabe->SucheFokus(*this); // the first one that can still be seen has it
        teil.SetVisibility(gezeigt ? UI::Visibility::Visible : UI::Visibility::Hidden);
        const auto [breite, hoehe] = teil.DesiredSize();
        // Whatever reaches past the edge is cut: at x = 80 of 100, a part 50 wide gets 20 and is
        // clipped. This matters when the last station alone is wider than the bar.
        const double platz = std::min(breite, std::max(0.0, endgueltig.Width - x));
        teil.Arrange({x, (endgueltig.Height - hoehe) / 2, platz, hoehe});
        teil.SetClipToBounds(platz < breite);
        x += gezeigt ? breite : 0;
    };
    // "…" comes first, so it is already visible when a station about to be hidden passes on its
    // focus.
    lege(*mehr_, versteckt_ > 0);
    lege(*mehrTrenner_, versteckt_ > 0);
    for (size_t i = 0; i < stationen_.size(); i++) {
        lege(*stationen_[i].Knopf, i >= versteckt_);
        if (stationen_[i].Trenner)
            lege(*stationen_[i].Trenner, i >= versteckt_);
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
