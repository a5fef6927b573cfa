#include "ui/controls/ueberlagerung/FlyoutBase.h"

#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

TERVAN_DEFINIERE(FlyoutBase, PlacementProperty, .Validate = IstMitglied<FlyoutPlacementMode>);
TERVAN_DEFINIERE(FlyoutBase, IsOpenPropertyKey);
TERVAN_DEFINIERE(FlyoutBase, ContextFlyoutProperty, .Attached = true);

void FlyoutBase::ZeigeAn(UIElement& ziel, std::optional<Point> punkt) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    if (IsOpen()) {
        if (ziel_ == &ziel && !punkt)
            return;
        Schliesse(false, false);
    }
    if (!OverlayEbene::Von(ziel))
        return;
    Opening(*this);
    const auto* eingabe = EingabeVerwaltung::Von(ziel);
    if (!eingabe) // removed by a handler
        return;
    ziel_ = Schwach<UIElement>(&ziel);
    fokusVorher_ = eingabe->FokusElement();
    if (!OeffneAn(ziel, punkt))
        return;
    SetIsOpen(true);
    Opened(*this);
}

void FlyoutBase::Schliesse(bool fokusZurueck, bool fragen) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    CancelEventArgs frage;
    if (IsOpen() && fragen)
        Closing(*this, frage);
    if (!IsOpen() || frage.Cancel)
        return;

    const Ref<UIElement> ziel = Ziel();
    const auto* eingabe = ziel ? EingabeVerwaltung::Von(*ziel) : nullptr;
    const Visual* gezeigtes = Gezeigtes();
    const bool fokusInnen = eingabe && gezeigtes && gezeigtes->Enthaelt(eingabe->FokusElement());
    SetIsOpen(false);
    SchliesseInhalt();
    if (fokusZurueck && fokusInnen)
        GibFokusZurueck(*ziel);
    Closed(*this);
}

void FlyoutBase::GibFokusZurueck(UIElement& ziel) {
    const Ref<UIElement> vorher = std::exchange(fokusVorher_, {}).Hole();
    if (!vorher || !vorher->Focus())
        ziel.Focus();
}

void FlyoutBase::SelbstGeschlossen() {
    if (!IsOpen())
        return;
    SignalArgs::Bereich bereich;
    SetIsOpen(false);
    const Ref<UIElement> ziel = Ziel();
    if (const auto* eingabe = ziel ? EingabeVerwaltung::Von(*ziel) : nullptr;
        eingabe && !eingabe->FokusElement())
        GibFokusZurueck(*ziel);
    Closed(*this);
}

} // namespace Tervan::UI::Controls
