/*
 * Runs the order of events around a flyout and leaves the showing itself to OeffneAn and
 * SchliesseInhalt. IsOpen turns true only after OeffneAn succeeds, and turns false before the
 * content is taken down, so handlers that run in between see the new state.
 */
#include "ui/controls/ueberlagerung/FlyoutBase.h"

#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(FlyoutBase, PlacementProperty, .Validate = IstMitglied<FlyoutPlacementMode>);
TERVAN_DEFINIERE(FlyoutBase, IsOpenPropertyKey);
TERVAN_DEFINIERE(FlyoutBase, ContextFlyoutProperty, .Attached = true);

void FlyoutBase::RichteKlasseEin() {
    if (Kontextdienst)
        Kontextdienst();
}

void FlyoutBase::ZeigeAn(UIElement& ziel, std::optional<Point> punkt) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    if (IsOpen()) {
        // The same element without a point leaves an open flyout alone; a point or another element
        // closes it and opens it anew.
        if (ziel_ == &ziel && !punkt)
            return;
        Schliesse(false);
    }
    if (!OverlayEbene::FuerNeues(ziel))
        return;
    Opening(*this);
    if (!OverlayEbene::FuerNeues(ziel)) // removed by a handler
        return;
    ziel_ = Schwach<UIElement>(&ziel);
    if (!OeffneAn(ziel, punkt))
        return;
    SetIsOpen(true);
    Opened(*this);
}

void FlyoutBase::Schliesse(bool fragen) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    CancelEventArgs frage;
    if (IsOpen() && fragen)
        Closing(*this, frage);
    // Asked again because a handler of Closing may have closed it already; otherwise Closed would
    // be raised twice.
    if (!IsOpen() || frage.Cancel)
        return;
    SetIsOpen(false);
    SchliesseInhalt();
    Closed(*this);
}

void FlyoutBase::SelbstGeschlossen() {
    if (!IsOpen())
        return;
    SignalArgs::Bereich bereich;
    SetIsOpen(false);
    Closed(*this);
}

} // namespace Tervan::UI::Controls
