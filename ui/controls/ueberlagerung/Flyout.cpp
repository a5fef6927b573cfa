/*
 * Shows the content of a flyout on the overlay layer of the target's window. The base class calls
 * OeffneAn, which builds the surface on first use, styles it for the target and puts it into a new
 * entry; the layer then asks that entry for its place, which Lage works out. SchliesseInhalt
 * undoes this and frees surface and content for the next opening. The surface outlives its
 * entries, so it has to be detached from one before another takes it.
 */
#include "ui/controls/ueberlagerung/Flyout.h"

#include "ui/controls/ueberlagerung/FokusHilfe.h"
#include "ui/controls/ueberlagerung/Nachbarplaetze.h"
#include "ui/controls/ueberlagerung/Nebeneintrag.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/Anwendung.h"
#include "ui/core/stil/Style.h"
#include "ui/themes/Farben.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Flyout, ContentProperty, .Changed = &Flyout::InhaltGeaendert);

/// Carries the surface on the layer of the window.
class Flyout::FlyoutEintrag final : public Nebeneintrag {
    TERVAN_KLASSE(FlyoutEintrag, Nebeneintrag, u"Tervan.UI.Controls")

public:
    FlyoutEintrag(UIElement& ziel, Flyout& flyout, std::optional<Point> punkt)
        : Nebeneintrag(ziel), flyout_(&flyout), punkt_(punkt) {
        SetSchliesstAusserhalb(true);
    }

protected:
    Point Platziere(Size ebene, Size& kind) override {
        // A given point wins over Placement and is used as it is, with no change of sides.
        if (punkt_)
            return *punkt_;
        const UIElement* ziel = Besitzer();
        return ziel ? flyout_->Lage(*ziel, ebene, kind) : Point();
    }
    void OnSchliessenVerlangt() override { flyout_->Schliesse(); }
    // With its element gone, the flyout cannot stay, so handlers of Closing are not asked.
    void OnBesitzerVerloren() override { flyout_->Schliesse(false); }

private:
    // Keeps the flyout alive while its entry exists. The flyout refers back only weakly, so the
    // two form no cycle.
    const Ref<Flyout> flyout_;
    const std::optional<Point> punkt_;
};

// Opening and closing ---------------------------------------------------------------------

bool Flyout::OeffneAn(UIElement& ziel, std::optional<Point> punkt) {
    OverlayEbene* ebene = OverlayEbene::Von(ziel);
    const Ref<UIElement> inhalt = Content();
    if (!ebene || !inhalt)
        return false;
    // Built once and reused by later openings; without a Rollend function the content holder sits
    // directly on the surface.
    if (!flaeche_) {
        traeger_ = Neu<Border>();
        traeger_->SetPadding(Innenrand);
        flaeche_ = Neu<Border>();
        flaeche_->SetChild(Rollend ? Rollend(traeger_) : traeger_);
    }
    GestalteFlaeche(*flaeche_, ziel);
    const Ref<OverlayEintrag> eintrag = Neu<FlyoutEintrag>(ziel, *this, punkt);
    if (!OeffneFlaeche(*ebene, eintrag))
        return false;

    flaeche_->Measure({Unendlich, Unendlich}); // makes the elements that templates bring
    if (UIElement* erstes = FokusHilfe::Suche(*inhalt))
        erstes->Focus();
    // Moving the focus can run handlers that take the entry off the layer again. False then keeps
    // ZeigeAn from setting IsOpen and raising Opened.
    return eintrag->VisualParent() != nullptr;
}

bool Flyout::OeffneFlaeche(OverlayEbene& ebene, const Ref<OverlayEintrag>& eintrag) {
    try {
        traeger_->SetChild(Content());
        eintrag->Uebernimm(flaeche_);
        ebene.Oeffne(eintrag);
        eintrag_ = eintrag;
        return true;
    } catch (...) {
        const auto fehler = std::current_exception();
        ebene.Schliesse(*eintrag); // it may stand there in spite of the failure
        eintrag->SetChild(nullptr);
        traeger_->SetChild(nullptr);
        // A failure that the application accepts ends as false, like having nothing to show;
        // otherwise it goes on to the caller.
        if (!Anwendung::MeldeAusnahme(fehler))
            throw;
        return false;
    }
}

void Flyout::SchliesseInhalt() {
    // The member is emptied before the layer is touched, so an entry found in it afterwards must
    // come from a new opening. The local reference keeps the old entry alive until the end.
    const Ref<OverlayEintrag> eintrag = std::exchange(eintrag_, {}).Hole();
    if (!eintrag)
        return;
    if (auto* ebene = Als<OverlayEbene>(eintrag->VisualParent()))
        ebene->Schliesse(*eintrag);
    eintrag->SetChild(nullptr);
    if (!eintrag_.Hole()) // otherwise a handler has shown it again
        traeger_->SetChild(nullptr);
}

void Flyout::InhaltGeaendert() {
    if (IsOpen())
        traeger_->SetChild(Content());
}

// Look and place ----------------------------------------------------------------------------

namespace {

const Themes::Farbwert flaeche{Flyout::KlappeFlaeche, Themes::Farben::KlappFlaeche};
const Themes::Farbwert rand{Flyout::KlappeRand, Themes::Farben::KlappRand};
const Themes::Masswert<UI::CornerRadius> radius{Flyout::KlappeRadius, {8, 8, 8, 8}};
const Themes::Masswert<bool> schatten{Flyout::KlappeSchatten, true};

// The fallback serves both for a missing element and for a key that is not found.
template <typename T>
T Finde(const FrameworkElement* element, const RessourcenSchluessel<T>& schluessel, T sonst = {}) {
    return element ? element->TryFindResource(schluessel).value_or(sonst) : sonst;
}

Ref<Media::Brush> Fuellung(const FrameworkElement* e) { return Finde(e, Flyout::KlappeFlaeche); }
Ref<Media::Brush> Randfarbe(const FrameworkElement* e) { return Finde(e, Flyout::KlappeRand); }
CornerRadius Ecken(const FrameworkElement* e) { return Finde(e, Flyout::KlappeRadius, {8, 8, 8, 8}); }
Thickness Randdicke(const FrameworkElement* e) {
    // The lower edge is 2 with the shadow and 1 without; a missing key counts as no shadow.
    return {1, 1, 1, Finde(e, Flyout::KlappeSchatten) ? 2.0 : 1.0};
}

} // namespace

// The brushes stay tied to their resource keys through the style, whereas corners and border are
// read from the target now, which OeffneAn repeats at each opening. A target that is no
// FrameworkElement gets corners of 8 and a border of 1.
void Flyout::GestalteFlaeche(Border& flaeche, const UIElement& ziel) {
    static const auto stil = Stil<Border>(
        {{Border::BackgroundProperty, KlappeFlaeche}, {Border::BorderBrushProperty, KlappeRand}});
    flaeche.SetStyle(stil);
    flaeche.SetCornerRadius(Ecken(Als<FrameworkElement>(&ziel)));
    flaeche.SetBorderThickness(Randdicke(Als<FrameworkElement>(&ziel)));
}

void Flyout::GestalteFlaeche(Border& flaeche, VorlagenKontext& k) {
    k.Binde(flaeche, Border::BackgroundProperty, [](const Control& control) { return Fuellung(&control); });
    k.Binde(flaeche, Border::BorderBrushProperty, [](const Control& control) { return Randfarbe(&control); });
    k.Binde(flaeche, Border::CornerRadiusProperty, [](const Control& control) { return Ecken(&control); });
    k.Binde(flaeche, Border::BorderThicknessProperty,
            [](const Control& control) { return Randdicke(&control); });
}

// Example for Auto: in a layer 600 high, a target from Y 560 to 590 and a surface 150 high. Below
// would start at 594 and end at 744, which does not fit; above starts at 560 - 150 - 4 = 406,
// which does, so Y is 406.
Point Flyout::Lage(const UIElement& ziel, Size ebene, Size kind) const {
    constexpr double abstand = 4;
    const Rect z = Popup::Huelle(ziel);
    const Nachbarplaetze plaetze(z, kind, ebene, abstand, abstand);
    switch (Placement()) {
    case FlyoutPlacementMode::Top:
        return {z.X, plaetze.ObenOderUnten()};
    case FlyoutPlacementMode::Bottom:
        return {z.X, plaetze.UntenOderOben()};
    case FlyoutPlacementMode::Left:
        return {plaetze.LinksOderRechts(), z.Y};
    case FlyoutPlacementMode::Right:
        return {plaetze.RechtsOderLinks(), z.Y};
    case FlyoutPlacementMode::Full:
        return {(ebene.Width - kind.Width) * 0.5, (ebene.Height - kind.Height) * 0.5};
    default:
        break;
    }
    // Auto prefers below or above and goes to a side only when a side alone has room. If nothing
    // fits anywhere, it ends up below.
    if (plaetze.PasstUnten || plaetze.PasstOben || (!plaetze.PasstRechts && !plaetze.PasstLinks))
        return {z.X, plaetze.UntenOderOben()};
    return {plaetze.RechtsOderLinks(), z.Y};
}

} // namespace Tervan::UI::Controls
