/*
 * Places each child in the rectangle of its LayoutBounds, with position and size given in units or
 * as shares of the panel. Both passes split the bounds into two independent axes. Measuring
 * derives the room offered to a child and the room it needs; arranging then fixes the final values
 * from the panel's size and the child's DesiredSize, so it depends on the measuring before it.
 */
#include "ui/layout/AbsoluteLayout.h"

namespace Tervan::UI::Layout {

namespace {

constexpr double Automatisch = -1;

bool IstMass(double laenge) { return laenge == Automatisch || IstLaenge(laenge); }

/// A child along one axis.
struct Spanne {
    double Stelle, Laenge;
    bool StelleAnteilig, LaengeAnteilig;

    // The automatic length is tested before the flag, or -1 would be multiplied by the panel's
    // size.
    double Vorgabe(double panel) const {
        return Laenge == Automatisch ? Unendlich : LaengeAnteilig ? Laenge * panel : Laenge;
    }
    // Shares depend on a panel size that is still being sought, so a proportional length counts
    // with the child's wish and a proportional position with nothing. A position of 10 and a
    // length of 50 need 60.
    double Bedarf(double wunsch) const {
        return (Laenge == Automatisch || LaengeAnteilig ? wunsch : Laenge) + (StelleAnteilig ? 0 : Stelle);
    }
    // The length must be settled first, since the position is a share of the room left beside it.
    // In a panel of 200, a length of 0.25 becomes 50, and a position of 1 then becomes 150.
    void LegeFest(double panel, double wunsch) {
        Laenge = Laenge == Automatisch ? wunsch : LaengeAnteilig ? Laenge * panel : Laenge;
        if (StelleAnteilig)
            Stelle *= panel - Laenge;
    }
};

struct Spannen {
    Spanne X, Y;
    explicit Spannen(const UIElement& kind) {
        using enum AbsoluteLayoutFlags;
        const Rect r = AbsoluteLayout::GetLayoutBounds(kind);
        const auto flags = AbsoluteLayout::GetLayoutFlags(kind);
        X = {r.X, r.Width, Hat(flags, XProportional), Hat(flags, WidthProportional)};
        Y = {r.Y, r.Height, Hat(flags, YProportional), Hat(flags, HeightProportional)};
    }
};

} // namespace

TERVAN_DEFINIERE(
    AbsoluteLayout, LayoutBoundsProperty, .DefaultValue = {0, 0, Automatisch, Automatisch},
    .Changed = &Panel::ElternNeuMessen<AbsoluteLayout>,
    .Validate =
        [](Rect r) {
            return std::isfinite(r.X) && std::isfinite(r.Y) && IstMass(r.Width) && IstMass(r.Height);
        },
    .Attached = true);
TERVAN_DEFINIERE(
    AbsoluteLayout, LayoutFlagsProperty, .Changed = &Panel::ElternNeuMessen<AbsoluteLayout>,
    .Validate = [](AbsoluteLayoutFlags wert) { return wert <= AbsoluteLayoutFlags::All; }, .Attached = true);

Size AbsoluteLayout::MeasureOverride(Size verfuegbar) {
    Size wunsch;
    for (UIElement& kind : Kinder<UIElement>()) {
        const Spannen s(kind);
        kind.Measure({s.X.Vorgabe(verfuegbar.Width), s.Y.Vorgabe(verfuegbar.Height)});
        wunsch = {Max(wunsch.Width, Endliche(s.X.Bedarf(kind.DesiredSize().Width))),
                  Max(wunsch.Height, Endliche(s.Y.Bedarf(kind.DesiredSize().Height)))};
    }
    return wunsch;
}

Size AbsoluteLayout::ArrangeOverride(Size endgueltig) {
    for (UIElement& kind : Kinder<UIElement>()) {
        // A fresh copy of the bounds, so LegeFest can overwrite shares without touching the
        // child's properties.
        Spannen s(kind);
        s.X.LegeFest(endgueltig.Width, kind.DesiredSize().Width);
        s.Y.LegeFest(endgueltig.Height, kind.DesiredSize().Height);
        kind.Arrange({s.X.Stelle, s.Y.Stelle, s.X.Laenge, s.Y.Laenge});
    }
    return endgueltig;
}

} // namespace Tervan::UI::Layout
