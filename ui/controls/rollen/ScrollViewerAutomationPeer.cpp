/*
 * Lets automation clients read and move a ScrollViewer. Each query takes a fresh Achse from the
 * view, which turns offset and sizes into percentages; the two commands turn amounts or
 * percentages back into offsets and leave the moving to the viewer.
 */
#include "ui/controls/rollen/ScrollViewerAutomationPeer.h"

#include "basis/objekte/Wert.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Automation::Peers {

namespace {

constexpr double Zeile = 48;
// Works both ways: Prozent gives it for an axis that can't scroll, and Stelle takes it to mean
// that the axis stays where it is.
constexpr double Keine = -1; // no scrolling along this axis

void PruefeRollbar(bool rollbar) {
    if (!rollbar)
        throw InvalidOperationException(u"In dieser Richtung gibt es keinen Bildlauf.");
}

} // namespace

AutomationRolle ScrollViewerAutomationPeer::GetRolle() const {
    // Looks for the nearest control around the view. If that control offers this very peer for
    // scrolling, it already speaks for the view, which then isn't announced as a region of its
    // own.
    const Visual* v = Element().VisualParent();
    while (v && !Als<Controls::Control>(v))
        v = v->VisualParent();
    const bool gesagt = v && CreatePeerForElement(const_cast<UIElement&>(static_cast<const UIElement&>(*v)))
                                     .GetPattern(PatternInterface::Scroll) == this;
    return !gesagt && (HorizontallyScrollable() || VerticallyScrollable())
               ? AutomationRolle::Bildlaufbereich
               : UIElementAutomationPeer::GetRolle();
}

ScrollViewerAutomationPeer::Achse ScrollViewerAutomationPeer::Waagrecht() const {
    const auto& v = Element();
    return {v.HorizontalScrollBarVisibility(), v.Offset().X, v.ExtentSize().Width, v.ViewportSize().Width};
}

ScrollViewerAutomationPeer::Achse ScrollViewerAutomationPeer::Senkrecht() const {
    const auto& v = Element();
    return {v.VerticalScrollBarVisibility(), v.Offset().Y, v.ExtentSize().Height, v.ViewportSize().Height};
}

double ScrollViewerAutomationPeer::Achse::Prozent() const {
    // Offset 350 with 1000 of content in a view of 300 gives 350 / 700, so 50.
    return Rollbar ? Begrenze(Offset / (Ganz - Ausschnitt) * 100, 0.0, 100.0) : Keine;
}

double ScrollViewerAutomationPeer::Achse::Sicht() const {
    // Empty content counts as wholly in sight, which also avoids dividing by zero.
    return Ganz > 0 ? Begrenze(Ausschnitt / Ganz * 100, 0.0, 100.0) : 100;
}

double ScrollViewerAutomationPeer::Achse::Schritt(ScrollAmount menge) const {
    // Comes before the check, so that one axis can be scrolled though the other can't.
    if (menge == ScrollAmount::NoAmount)
        return 0;
    PruefeRollbar(Rollbar);
    switch (menge) {
    case ScrollAmount::LargeDecrement:
        return -Ausschnitt;
    case ScrollAmount::SmallDecrement:
        return -Zeile;
    case ScrollAmount::LargeIncrement:
        return Ausschnitt;
    default:
        return Zeile;
    }
}

double ScrollViewerAutomationPeer::Achse::Stelle(double prozent) const {
    if (prozent == Keine)
        return Offset;
    PruefeRollbar(Rollbar);
    // Written so that NaN is refused, too. 50 percent of 1000 in a view of 300 gives 350.
    if (!(prozent >= 0 && prozent <= 100))
        throw ArgumentOutOfRangeException(u"prozent", u"Erlaubt ist 0 bis 100.", WertText(prozent));
    return (Ganz - Ausschnitt) * prozent / 100;
}

void ScrollViewerAutomationPeer::Scroll(ScrollAmount waagrecht, ScrollAmount senkrecht) {
    ElementNotEnabledException::WennInaktiv(Owner(), u"Bildlauf");
    // Both axes are worked out before anything moves, so an exception for one leaves the other in
    // place as well.
    const double dx = Waagrecht().Schritt(waagrecht), dy = Senkrecht().Schritt(senkrecht);
    Element().ScrolleUm(dx, dy);
}

void ScrollViewerAutomationPeer::SetScrollPercent(double waagrecht, double senkrecht) {
    ElementNotEnabledException::WennInaktiv(Owner(), u"Bildlauf");
    const double x = Waagrecht().Stelle(waagrecht), y = Senkrecht().Stelle(senkrecht);
    Element().ScrolleZu({x, y});
}

} // namespace Tervan::UI::Automation::Peers
