/*
 * Keeps the open entries of a window as visual children, and sees to it that the layer and each
 * entry's owner agree on what is open. Opening checks the owner and the limit, tells the owner,
 * then adds the child; when the child is removed, the owner is told again. When the window is
 * emptied or a subtree leaves it, the entries concerned are closed from front to back, with errors
 * held until the end. The search for the frontmost entry relies on the last child lying in front.
 */
#include "ui/core/OverlayEbene.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI {

OverlayEbene::~OverlayEbene() {
    // Owners remember their entries and may outlive the layer, so they have to drop them here.
    for (OverlayEintrag& eintrag : Kinder<OverlayEintrag>())
        if (UIElement* besitzer = eintrag.Besitzer())
            besitzer->VergissOverlay(eintrag);
}

OverlayEbene* OverlayEbene::Von(const Visual& element) {
    auto* wurzel = Fensterwurzel::Von(element);
    return wurzel ? &wurzel->Overlays() : nullptr;
}

OverlayEbene* OverlayEbene::FuerNeues(const Visual& element) {
    auto* ebene = Von(element);
    return ebene && !ebene->wirdGeleert_ ? ebene : nullptr;
}

void OverlayEbene::Oeffne(Ref<OverlayEintrag> eintrag) {
    constexpr int hoechstens = 256;
    if (!eintrag)
        throw ArgumentNullException(u"eintrag");
    PruefeZugriff();
    if (eintrag->VisualParent())
        throw InvalidOperationException(u"Der Eintrag ist schon offen.");
    // Held until the end, since code run while the entry is added could let go of the owner.
    const Ref<UIElement> besitzer = eintrag->Besitzer();
    if (!besitzer || Von(*besitzer) != this)
        throw InvalidOperationException(u"Der Besitzer hängt nicht in diesem Fenster.");
    if (wirdGeleert_)
        throw InvalidOperationException(u"Die Ebene wird gerade geleert.");
    // What belongs to the look of its owner, such as a badge, is no matter of having too much open.
    int offene = 0;
    for (const OverlayEintrag& offener : Kinder<OverlayEintrag>())
        offene += !offener.FolgtSichtbarkeit();
    if (!eintrag->FolgtSichtbarkeit() && offene >= hoechstens)
        throw InvalidOperationException(
            Verbinde(u"Mehr als ", hoechstens, u" Overlays sind gleichzeitig offen."));

    // The owner knows the entry first, so that what changes on it meanwhile reaches the entry, too.
    besitzer->MerkeOverlay(*eintrag);
    // The last step also runs when adding throws. If the entry didn't stay here, because adding
    // failed or a handler closed it at once, the owner mustn't keep it.
    Endlich([&] { AddVisualChild(eintrag); },
            [&] {
                if (eintrag->VisualParent() != this)
                    besitzer->VergissOverlay(*eintrag);
                InvalidateMeasure();
            });
}

void OverlayEbene::Schliesse(OverlayEintrag& eintrag) {
    PruefeZugriff();
    if (eintrag.VisualParent() == this)
        RemoveVisualChild(&eintrag);
}

void OverlayEbene::KindEntfernt(Visual& kind, Visual& wurzel) {
    auto& eintrag = static_cast<OverlayEintrag&>(kind);
    if (UIElement* besitzer = eintrag.Besitzer())
        besitzer->VergissOverlay(eintrag);
    FrameworkElement::KindEntfernt(kind, wurzel);
}

OverlayEintrag* OverlayEbene::Oberstes() const {
    for (size_t i = VisualChildrenCount(); i-- > 0;)
        if (auto& eintrag = static_cast<OverlayEintrag&>(GetVisualChild(i)); eintrag.SchliesstAusserhalb())
            return &eintrag;
    return nullptr;
}

bool OverlayEbene::SchliesseOberstes() {
    Lebensbereich leben;
    auto* eintrag = Oberstes();
    if (eintrag)
        eintrag->OnSchliessenVerlangt();
    return eintrag != nullptr;
}

OverlayEintrag* OverlayEbene::Modaler() const {
    for (size_t i = VisualChildrenCount(); i-- > 0;)
        if (auto& eintrag = static_cast<OverlayEintrag&>(GetVisualChild(i)); eintrag.IstModal())
            return &eintrag;
    return nullptr;
}

/// Closes, from the front to the back, all entries for which `betroffen` holds.
template <typename F>
void OverlayEbene::LoeseVonBesitzern(F&& betroffen) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    // Walks a copy, as handlers may open or close entries meanwhile; what has left the layer since
    // is skipped.
    const KinderStand offene = NimmKinderStand();
    for (size_t i = offene.size(); i-- > 0;) {
        auto& eintrag = static_cast<OverlayEintrag&>(offene[i]);
        if (eintrag.VisualParent() != this || !betroffen(eintrag))
            continue;
        // Tried apart, so that an entry is closed even when its own answer fails, and the next
        // ones get their turn.
        SignalArgs::Versuche(fehler, [&] { eintrag.OnBesitzerVerloren(); });
        SignalArgs::Versuche(fehler, [&] { Schliesse(eintrag); });
    }
    SignalArgs::Wirf(fehler);
}

void OverlayEbene::SchliesseAlle() {
    // Puts back the former value rather than false, so that a nested call doesn't lift the ban of
    // the outer one.
    const bool vorher = std::exchange(wirdGeleert_, true);
    Endlich([&] { LoeseVonBesitzern([](OverlayEintrag&) { return true; }); }, [&] { wirdGeleert_ = vorher; });
}

void OverlayEbene::TeilbaumEntfernt(Visual& teilbaum) {
    if (VisualChildrenCount() > 0)
        LoeseVonBesitzern([&](OverlayEintrag& eintrag) { return teilbaum.Enthaelt(eintrag.Besitzer()); });
}

void OverlayEbene::SichtbarkeitImFensterGeaendert() {
    // One such entry is enough to arrange the whole layer anew.
    for (OverlayEintrag& eintrag : Kinder<OverlayEintrag>())
        if (eintrag.FolgtSichtbarkeit())
            return InvalidateArrange();
}

Size OverlayEbene::MeasureOverride(Size verfuegbar) {
    // Measures the entries but asks for no room, so what is open adds nothing to the layer's
    // desired size.
    FrameworkElement::MeasureOverride(verfuegbar);
    return {};
}

void OverlayEbene::PlatziereAlle() {
    for (OverlayEintrag& eintrag : Kinder<OverlayEintrag>())
        eintrag.PlatziereKind();
}

} // namespace Tervan::UI
