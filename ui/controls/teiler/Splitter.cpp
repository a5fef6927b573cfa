/*
 * Resizes an element of a DockPanel by writing its Width or Height. Nachbar finds the element,
 * Grenzen the limits, and Bewege, where dragging, arrow keys and SetSplitPosition meet, clamps the
 * size, raises SplitterMoving and writes it. A drag runs from ZugBegonnen, which notes the
 * neighbour and its size, through Gezogen to ZugBeendet, which raises SplitterMoved or restores
 * the old size. Keys and SetSplitPosition go through Setze, which raises both events in one step.
 */
#include "ui/controls/teiler/Splitter.h"

#include "ui/controls/teiler/TeilerAutomationPeer.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

namespace {
// Zero would make the arrow keys do nothing; NaN fails both comparisons and is refused as well.
constexpr bool IstSchrittweite(double d) { return d > 0 && d < Unendlich; }
} // namespace

TERVAN_DEFINIERE(
    Splitter, SplitterWidthProperty, .DefaultValue = 3, .Changed = &Splitter::InvalidateMeasure,
    .Validate = [](double d) { return d >= 0 && d <= 1000; });
// The two minimums have no change handler: they count from the next move on and don't correct a
// size that is already set.
TERVAN_DEFINIERE(Splitter, MinSizeProperty, .DefaultValue = 25, .Validate = IstLaenge);
TERVAN_DEFINIERE(Splitter, MinExtraProperty, .DefaultValue = 25, .Validate = IstLaenge);
TERVAN_DEFINIERE(Splitter, KeyboardIncrementProperty, .DefaultValue = 10, .Validate = IstSchrittweite);

void Splitter::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    DragStartedEvent.RegisterClassHandler(Klasse(), &Splitter::ZugBegonnen);
    DragDeltaEvent.RegisterClassHandler(Klasse(), &Splitter::Gezogen);
    DragCompletedEvent.RegisterClassHandler(Klasse(), &Splitter::ZugBeendet);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Splitter::BeiTaste);
}

void Splitter::Aufbau() {
    Thumb::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Teiler);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen);
}

// The neighbour ---------------------------------------------------------------------------

bool Splitter::IsVertical() const {
    const Dock dock = DockPanel::GetDock(*this);
    return dock == Dock::Left || dock == Dock::Right;
}

FrameworkElement* Splitter::Nachbar() const {
    auto* panel = Als<DockPanel>(VisualParent());
    if (!panel)
        return nullptr;
    // Searches backwards, because a DockPanel lays its children from the edge inwards in their
    // order, so the nearest earlier one at the same edge lies next to the bar. Collapsed children
    // take no room and are passed over. If the first match is itself a splitter the search ends
    // with null, so a bar doesn't resize another bar or what lies behind it.
    for (int i = panel->Children.IndexOf(this) - 1; i >= 0; i--) {
        auto* kind = Als<FrameworkElement>(&panel->Children[i]);
        if (kind && kind->Visibility() != Visibility::Collapsed &&
            DockPanel::GetDock(*kind) == DockPanel::GetDock(*this))
            return Als<Splitter>(kind) ? nullptr : kind;
    }
    return nullptr;
}

double Splitter::Groesse(const FrameworkElement& nachbar) const {
    const double gesetzt = IsVertical() ? nachbar.Width() : nachbar.Height();
    // False only for NaN, which means that no size is set. A set size goes before the actual one
    // because that lags until the next layout: two quick key steps from 100 thus give 120, not 110
    // twice.
    if (gesetzt == gesetzt)
        return gesetzt;
    return IsVertical() ? nachbar.ActualWidth() : nachbar.ActualHeight();
}

Splitter::Spielraum Splitter::Grenzen(const FrameworkElement& nachbar) const {
    double platz = Unendlich;
    if (auto* panel = Als<DockPanel>(VisualParent()); panel && panel->LastChildFill()) {
        // The last child gives up what the neighbour gains, so its room and the neighbour's size
        // are shared between the two. With 200 for the filling child, 100 for the neighbour and
        // MinExtra 25, the maximum is 275. Without a filling child, or when it is the bar or the
        // neighbour, there is no upper limit.
        const UIElement* letztes = &panel->Children[panel->Children.Count() - 1];
        if (letztes != this && letztes != &nachbar)
            platz = IsVertical() ? letztes->Lage().Width : letztes->Lage().Height;
    }
    // The maximum is never below MinSize, so in a crowded panel the neighbour's minimum goes
    // before MinExtra.
    return {MinSize(), std::max(MinSize(), platz + Groesse(nachbar) - MinExtra())};
}

void Splitter::Schreibe(FrameworkElement& nachbar, double groesse) {
    IsVertical() ? nachbar.SetWidth(groesse) : nachbar.SetHeight(groesse);
}

/// Tells of the size before it holds, and gives it as the limits allow it.
double Splitter::Bewege(FrameworkElement& nachbar, double groesse) {
    const auto [min, max] = Grenzen(nachbar);
    groesse = Begrenze(groesse, min, max);
    // A handler of SplitterMoving may cancel the drag, and ZugBeendet has then already restored
    // the start size. Writing afterwards would undo that.
    const bool zieht = IsDragging();
    SplitterMoving(*this, {groesse});
    if (IsDragging() == zieht) // else a handler has ended the drag
        Schreibe(nachbar, groesse);
    return groesse;
}

void Splitter::Setze(FrameworkElement& nachbar, double groesse) {
    SignalArgs::Bereich bereich;
    groesse = Bewege(nachbar, groesse);
    SplitterMoved(*this, {groesse});
}

double Splitter::SplitPosition() const {
    const auto* nachbar = Nachbar();
    return nachbar ? Groesse(*nachbar) : -1;
}

void Splitter::SetSplitPosition(double wert) {
    if (!std::isfinite(wert))
        throw ArgumentOutOfRangeException(u"value", u"Die Grösse muss endlich sein.", WertText(wert));
    // Sizes outside the limits are clamped, not refused: 5 becomes 25 with the default MinSize.
    // Without a neighbour nothing happens and no event is raised.
    if (auto* nachbar = Nachbar())
        Setze(*nachbar, wert);
}

// What the user does ----------------------------------------------------------------------

void Splitter::ZugBegonnen(ZiehArgs&) {
    auto* nachbar = Nachbar();
    // Held weakly, as the element may go away during the drag. Without a neighbour it stays empty,
    // and the later steps do nothing.
    gezogener_ = nachbar;
    if (nachbar)
        startgroesse_ = Groesse(*nachbar);
    // Brings the keys here, so that Escape can cancel the drag.
    Focus();
}

void Splitter::Gezogen(ZiehArgs& e) {
    // The strong reference keeps the neighbour alive while event handlers run.
    const Ref<FrameworkElement> nachbar = gezogener_.Hole();
    if (!nachbar)
        return;
    // Each step starts from startgroesse_ and not from the last size, so clamped steps don't add
    // up to an error. At the right and bottom edges the sign turns: from 100, a way of -30 at the
    // right edge gives 130.
    const Point weg = e.WegIn(*this);
    switch (DockPanel::GetDock(*this)) {
    case Dock::Left:
        Bewege(*nachbar, startgroesse_ + weg.X);
        break;
    case Dock::Top:
        Bewege(*nachbar, startgroesse_ + weg.Y);
        break;
    case Dock::Right:
        Bewege(*nachbar, startgroesse_ - weg.X);
        break;
    case Dock::Bottom:
        Bewege(*nachbar, startgroesse_ - weg.Y);
        break;
    }
}

void Splitter::ZugBeendet(ZiehArgs& e) {
    // Emptied before the event, so a handler of SplitterMoved finds the drag already closed.
    const Ref<FrameworkElement> nachbar = std::exchange(gezogener_, {}).Hole();
    if (!nachbar)
        return;
    // Goes past Bewege: the old size comes back unclamped and without an event.
    if (e.Canceled)
        Schreibe(*nachbar, startgroesse_);
    else
        SplitterMoved(*this, {Groesse(*nachbar)});
}

void Splitter::BeiTaste(Eingabe::KeyEventArgs& e) {
    using Eingabe::Key;
    auto* nachbar = Nachbar();
    if (e.Handled || !nachbar)
        return;
    // Outside a drag Escape stays unhandled and can serve others.
    if (e.Key == Key::Escape && IsDragging()) {
        e.Handled = true;
        return CancelDrag();
    }
    // Which key makes the neighbour larger, and which smaller: the bar goes where the arrow points.
    static constexpr std::pair<Key, Key> tasten[] = {
        {Key::Right, Key::Left}, {Key::Down, Key::Up}, {Key::Left, Key::Right}, {Key::Up, Key::Down}};
    // The value of Dock is the index, so the rows must stand in the order left, top, right,
    // bottom. Docked at the right, the left arrow makes the neighbour larger.
    const auto [groesser, kleiner] = tasten[int(DockPanel::GetDock(*this))];
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    if (taste != groesser && taste != kleiner)
        return;
    e.Handled = true;
    Setze(*nachbar, Groesse(*nachbar) + (taste == groesser ? KeyboardIncrement() : -KeyboardIncrement()));
}

// The rest ------------------------------------------------------------------------------------

Size Splitter::MeasureOverride(Size verfuegbar) {
    // The base class measures the bar's own content, but its result isn't used. The length is
    // given as 0 because the panel stretches the bar along its edge.
    Thumb::MeasureOverride(verfuegbar);
    return IsVertical() ? Size{SplitterWidth(), 0} : Size{0, SplitterWidth()};
}

Eingabe::Cursor* Splitter::StandardCursor() const {
    using Eingabe::CursorArt;
    return &Eingabe::Cursor::Von(IsVertical() ? CursorArt::SizeWE : CursorArt::SizeNS);
}

Ref<Automation::Peers::AutomationPeer> Splitter::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SplitterAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
