/*
 * Finds the menu or flyout for an element and opens it on a right click, on a menu key or after a
 * long touch. Finde walks outwards from the element that was hit or has the focus, and Oeffne
 * shows what it found at a point or at the element. The class handlers sit on the window root, so
 * one registration serves the elements below it. For touch and pen each window has its own Halten,
 * which is fed by the preview events and decides in Takt when the time is up.
 */
#include "ui/controls/menues/ContextMenuService.h"

#include "ui/controls/menues/IMenuebereich.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

TERVAN_DEFINIERE(ContextMenuService, ContextMenuProperty, .Attached = true);

// Runs at static initialisation and leaves FlyoutBase a function that sets up this class.
[[maybe_unused]] static const auto kontextdienst =
    FlyoutBase::Kontextdienst = [] { ContextMenuService::Klasse().RichteEin(); };

/// Watches in one window whether a finger or a pen stays where it was put down.
class ContextMenuService::Halten final : public Objekt, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(Halten, Objekt, u"Tervan.UI.Controls")

public:
    explicit Halten(Fensterwurzel& fenster) : fenster_(&fenster) {}

    void Gedrueckt(const Eingabe::PointerEventArgs& e) {
        if (e.ZeigerArt == Eingabe::ZeigerArt::Maus || e.GeaenderteTaste != ZeigerTasten::Links)
            return;
        // Must be worked out before Beende() clears wartet_. A second finger ends the waiting and
        // starts none of its own.
        const bool zweiter = wartet_ && e.ZeigerId != zeiger_;
        Beende();
        if (zweiter) // the user wants something else
            return;
        geoeffnet_ = false;
        fund_ = Finde(e.Source);
        auto* eingabe = EingabeVerwaltung::Von(*fenster_.Hole());
        if (!fund_.Menue || !eingabe)
            return;
        zeiger_ = e.ZeigerId;
        ort_ = e.Position;
        beginn_ = e.Zeit;
        // Empty means that nobody has looked yet. The first Takt notes who has the pointer then,
        // which may be no one; a later change ends the waiting.
        faenger_ = std::nullopt;
        wartet_ = true;
        eingabe->MeldeAnimation(*this);
    }
    void Bewegt(const Eingabe::PointerEventArgs& e) {
        const double dx = e.Position.X - ort_.X, dy = e.Position.Y - ort_.Y;
        // Compares squares, so no root is needed: 5 across and 6 down give 61 and still wait, 6
        // and 6 give 72, more than 64, and end it.
        if (e.ZeigerId == zeiger_ && dx * dx + dy * dy > MaxWeg * MaxWeg)
            Beende();
    }
    void Losgelassen(Eingabe::PointerEventArgs& e) {
        if (e.ZeigerId != zeiger_)
            return;
        e.Handled |= std::exchange(geoeffnet_, false); // the finger has done its work and clicks nothing
        Beende();
    }

    // Returning true asks for another tick, false ends them. With a start at 1000 the tick at 1499
    // still waits and the one at 1500 opens.
    bool Takt(int64_t zeit) override {
        const Ref<Fensterwurzel> fenster = fenster_.Hole();
        auto* eingabe = fenster && wartet_ ? EingabeVerwaltung::Von(*fenster) : nullptr;
        if (!eingabe)
            return false;
        // Who captures the pointer meanwhile, to scroll or to drag, has other plans for it.
        UIElement* faenger = eingabe->Fang(zeiger_);
        if (!faenger_)
            faenger_ = Schwach<UIElement>(faenger);
        if (!eingabe->ZeigerUeber(zeiger_) || *faenger_ != faenger) {
            Beende();
            return false;
        }
        if (zeit - beginn_ < Dauer)
            return true;
        Oeffne(*eingabe);
        return false;
    }

private:
    static constexpr double MaxWeg = 8;
    static constexpr int64_t Dauer = 500;

    void Beende() {
        wartet_ = false;
        fund_ = {};
    }
    void Oeffne(EingabeVerwaltung& eingabe) {
        // Taken out first, because releasing the capture below may run handlers that change fund_.
        // The local copy also keeps the element and its menu alive.
        const Fund fund = std::exchange(fund_, {});
        const Point ort = ort_;
        wartet_ = false;
        // Half a second has passed since the press: the element may be hidden or disabled by now,
        // or have another menu or none.
        if (!eingabe.IstSichtbar(*fund.Element) || Finde(fund.Element.get()).Menue != fund.Menue)
            return;
        if (UIElement* faenger = eingabe.Fang(zeiger_))
            eingabe.GibFrei(*faenger, zeiger_);
        // Giving the pointer free may have let a new press begin, and that one goes first.
        if (wartet_)
            return;
        geoeffnet_ = true;
        ContextMenuService::Oeffne(fund, PlacementMode::Absolute, ort);
    }

    // Weak, because the window owns this object through the Halten property; a strong reference
    // would make a cycle.
    const Schwach<Fensterwurzel> fenster_;
    Fund fund_; // what opens, while waiting
    std::optional<Schwach<UIElement>> faenger_;
    uint32_t zeiger_ = 0;
    Point ort_;
    int64_t beginn_ = 0;
    bool wartet_ = false;
    bool geoeffnet_ = false; // by the finger that is still down
};

namespace {

const TervanPropertyKey<Ref<Objekt>> HaltenPropertyKey{
    ContextMenuService::Klasse(), u"Halten", {.Attached = true}};

} // namespace

auto ContextMenuService::HaltenVon(Fensterwurzel& fenster) -> Halten& {
    // Made at the first event of a window and then kept in its property, so later events find the
    // same state.
    if (!fenster.GetValue(HaltenPropertyKey.Property))
        fenster.SetValue(HaltenPropertyKey, Ref<Objekt>(Neu<Halten>(fenster)));
    return static_cast<Halten&>(*fenster.GetValue(HaltenPropertyKey.Property));
}

void ContextMenuService::RichteKlasseEin() {
    const Typ& fenster = Fensterwurzel::Klasse();
    UIElement::PointerReleasedEvent.RegisterClassHandler(fenster, &ContextMenuService::BeimLoslassen, true);
    UIElement::KeyDownEvent.RegisterClassHandler(fenster, &ContextMenuService::BeiTaste);
    // Preview events pass the window before they reach the elements, so Losgelassen can mark the
    // release as handled before a control takes it for a click.
    UIElement::PreviewPointerPressedEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel& f, Eingabe::PointerEventArgs& e) { HaltenVon(f).Gedrueckt(e); }, true);
    UIElement::PreviewPointerMovedEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel& f, Eingabe::PointerEventArgs& e) { HaltenVon(f).Bewegt(e); }, true);
    UIElement::PreviewPointerReleasedEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel& f, Eingabe::PointerEventArgs& e) { HaltenVon(f).Losgelassen(e); }, true);
}

auto ContextMenuService::Finde(Visual* v) -> Fund {
    const Visual* const teil = v;
    // Stops at a ContextMenu, so a right click inside an open menu doesn't find the menu of the
    // element behind it. MaxTiefe bounds the walk.
    for (int i = 0; v && i < Visual::MaxTiefe && !Als<Controls::ContextMenu>(v); i++, v = v->RoutenEltern()) {
        auto* element = Als<UIElement>(v);
        if (!element)
            continue;
        Ref<TervanObject> menue = FlyoutBase::GetContextFlyout(*element);
        if (!menue)
            menue = GetContextMenu(*element);
        if (!menue)
            continue;
        const auto* bereich = Als<IMenuebereich>(static_cast<Objekt*>(element));
        // The nearest element with a menu decides. If it is disabled, or its area has no menu for
        // the part that was hit, the result is empty and elements further out are not asked.
        return element->IsEnabled() && (!bereich || bereich->HatMenueFuer(*teil)) ? Fund{element, menue}
                                                                                  : Fund{};
    }
    return {};
}

void ContextMenuService::Oeffne(const Fund& fund, PlacementMode modus, Point ort) {
    const bool amOrt = modus == PlacementMode::Absolute;
    if (auto* flyout = Als<FlyoutBase>(fund.Menue))
        return flyout->ZeigeAn(*fund.Element, amOrt ? std::optional(ort) : std::nullopt);
    auto& menue = static_cast<Controls::ContextMenu&>(*fund.Menue);
    // An open menu is closed first; setting IsOpen to true again would be no change and would not
    // show it anew. Target and place have to be set before it opens.
    menue.SetIsOpen(false);
    if (!OverlayEbene::FuerNeues(*fund.Element)) // removed by a handler
        return;
    menue.SetPlacementTarget(fund.Element);
    menue.SetPlacement(modus);
    menue.SetHorizontalOffset(amOrt ? ort.X : 0);
    menue.SetVerticalOffset(amOrt ? ort.Y : 0);
    menue.SetIsOpen(true);
}

void ContextMenuService::BeimLoslassen(Fensterwurzel&, Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Rechts)
        return;
    if (const Fund fund = Finde(e.Source); fund.Menue) {
        e.Handled = true;
        Oeffne(fund, PlacementMode::Absolute, e.Position);
    }
}

void ContextMenuService::BeiTaste(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    const bool verlangt = (e.Key == Key::Apps && e.Modifikatoren == ModifierKeys::None) ||
                          (e.Key == Key::F10 && e.Modifikatoren == ModifierKeys::Shift);
    const auto* eingabe = verlangt ? EingabeVerwaltung::Von(fenster) : nullptr;
    // For other keys eingabe is null, Finde gets null and returns an empty Fund, so the event
    // stays unhandled.
    if (const Fund fund = Finde(eingabe ? eingabe->FokusElement() : nullptr); fund.Menue) {
        e.Handled = true;
        Oeffne(fund, PlacementMode::Bottom);
    }
}

} // namespace Tervan::UI::Controls
