/*
 * Lays out docked children along the edges and anchored ones at their Canvas position, adjusted by
 * how far the panel has grown. Both passes visit the children from last to first through
 * VonHinten; the order decides who gets which edge, so they have to agree on it. Measuring sums up
 * what the docked children take, and arranging cuts the same strips from the free rectangle. The
 * first arranged size is kept in bezug_ as the reference for later growth.
 */
#include "ui/layout/AnchorPanel.h"

#include "ui/layout/Canvas.h"
#include "ui/layout/TableLayoutPanel.h"

namespace Tervan::UI::Layout {

// Four flags give values up to 15, so combinations pass as well as single edges.
TERVAN_DEFINIERE(
    AnchorPanel, AnchorProperty, .DefaultValue = AnchorStyles::Top | AnchorStyles::Left,
    .Changed = &AnchorPanel::AnkerGeaendert, .Validate = [](AnchorStyles wert) { return uint8_t(wert) < 16; },
    .Attached = true);
TERVAN_DEFINIERE(AnchorPanel, DockProperty, .Changed = &AnchorPanel::AnkerGeaendert,
                 .Validate = IstMitglied<DockStyle>, .Attached = true);
// The design size is read only while arranging, so a change does not call for new measuring.
#define ENTWURF(Name)                                                                                        \
    TERVAN_DEFINIERE(AnchorPanel, Name##Property, .DefaultValue = Unbestimmt,                                \
                     .Changed = &AnchorPanel::InvalidateArrange, .Validate = IstLaengeOderUnbestimmt)
ENTWURF(DesignWidth);
ENTWURF(DesignHeight);
TERVAN_DEFINIERE(AnchorPanel, PaddingProperty, .Changed = &AnchorPanel::InvalidateMeasure,
                 .Validate = &Thickness::IstEndlich);

void AnchorPanel::AnkerGeaendert(Visual& element) {
    Visual* eltern = element.VisualParent();
    // The properties sit on the child, but it is the parent that has to lay out again. Other kinds
    // of parent are left alone.
    if (IstGenau<AnchorPanel>(eltern) || IstGenau<TableLayoutPanel>(eltern))
        static_cast<Panel*>(eltern)->InvalidateMeasure();
}

/// The child that was added last docks outermost.
template <typename F>
void AnchorPanel::VonHinten(F&& besuche) {
    const KinderStand kinder = NimmKinderStand();
    // The test comes before the decrement, so an empty list ends at once and the unsigned index is
    // not used after wrapping.
    for (size_t i = kinder.size(); i-- > 0;)
        if (auto* kind = Als<UIElement>(&kinder[i]))
            besuche(*kind);
}

namespace {

double StelleOderNull(double gesetzt) { return std::isnan(gesetzt) ? 0 : gesetzt; }

} // namespace

Size AnchorPanel::MeasureOverride(Size verfuegbar) {
    const Thickness rand = Padding();
    Size frei{verfuegbar.Width - rand.Waagrecht(), verfuegbar.Height - rand.Senkrecht()};
    // belegt sums the strips taken so far, groesste keeps the largest need across them, and lose
    // covers the children without a dock. A left child of 50 by 30 followed by a top child of 80
    // by 20 needs 130 by 30.
    Size belegt, groesste, lose;
    VonHinten([&](UIElement& kind) {
        const DockStyle dock = GetDock(kind);
        const bool waagrecht = dock == DockStyle::Left || dock == DockStyle::Right;
        const bool senkrecht = dock == DockStyle::Top || dock == DockStyle::Bottom;
        // A docked child is bounded only across its strip, and Fill in both directions. Free room
        // can fall below zero when children want more than there is, hence the lower limit.
        kind.Measure({waagrecht || dock == DockStyle::None ? Unendlich : Max(0.0, frei.Width),
                      senkrecht || dock == DockStyle::None ? Unendlich : Max(0.0, frei.Height)});
        const auto [breite, hoehe] = kind.DesiredSize();
        if (dock == DockStyle::None) {
            lose = {Max(lose.Width, Endliche(StelleOderNull(Canvas::GetLeft(kind)) + breite)),
                    Max(lose.Height, Endliche(StelleOderNull(Canvas::GetTop(kind)) + hoehe))};
            return;
        }
        // A child that spans the width needs its own width beside all strips already taken at the
        // left and right.
        if (!waagrecht)
            groesste.Width = Max(groesste.Width, Endliche(breite + belegt.Width));
        if (!senkrecht)
            groesste.Height = Max(groesste.Height, Endliche(hoehe + belegt.Height));
        if (waagrecht) {
            frei.Width -= breite;
            belegt.Width = Endliche(belegt.Width + breite);
        }
        if (senkrecht) {
            frei.Height -= hoehe;
            belegt.Height = Endliche(belegt.Height + hoehe);
        }
    });
    // Padding is added only for docked children that want room. Undocked ones count from the
    // panel's own edge, so their need is compared without it.
    auto mitRand = [](double laenge, double rand) { return laenge > 0 ? Endliche(laenge + rand) : 0; };
    return {Max(lose.Width, mitRand(Max(belegt.Width, groesste.Width), rand.Waagrecht())),
            Max(lose.Height, mitRand(Max(belegt.Height, groesste.Height), rand.Senkrecht()))};
}

namespace {

/// Where a child stands along one axis when the panel has grown.
void Verschiebe(double& stelle, double& laenge, double zuwachs, bool nah, bool fern) {
    // With a growth of 40, both anchors lengthen the child by 40, the far one alone moves it by
    // 40, and none moves it by 20, which keeps it centred as before. The near anchor alone changes
    // nothing.
    if (nah && fern)
        laenge += zuwachs;
    else if (!nah)
        stelle += fern ? zuwachs : zuwachs / 2;
}

} // namespace

Rect AnchorPanel::Verankere(UIElement& kind, Size zuwachs) const {
    Rect r{StelleOderNull(Canvas::GetLeft(kind)), StelleOderNull(Canvas::GetTop(kind)),
           kind.DesiredSize().Width, kind.DesiredSize().Height};
    const AnchorStyles anker = GetAnchor(kind);
    Verschiebe(r.X, r.Width, zuwachs.Width, Hat(anker, AnchorStyles::Left), Hat(anker, AnchorStyles::Right));
    Verschiebe(r.Y, r.Height, zuwachs.Height, Hat(anker, AnchorStyles::Top),
               Hat(anker, AnchorStyles::Bottom));
    return r;
}

Size AnchorPanel::ArrangeOverride(Size endgueltig) {
    auto entwurf = [](double gesetzt, double& bezug, double jetzt) {
        // The first size is recorded even when a design size is set, so clearing that later falls
        // back to it. A first width of 300 and a present one of 340 give a growth of 40.
        if (std::isnan(bezug))
            bezug = jetzt;
        return std::isnan(gesetzt) ? bezug : gesetzt;
    };
    const Size zuwachs{
        endgueltig.Width - entwurf(DesignWidth(), bezug_.Width, endgueltig.Width),
        endgueltig.Height - entwurf(DesignHeight(), bezug_.Height, endgueltig.Height),
    };
    const Thickness rand = Padding();
    Rect frei{rand.Left, rand.Top, Max(0.0, endgueltig.Width - rand.Waagrecht()),
              Max(0.0, endgueltig.Height - rand.Senkrecht())};
    VonHinten([&](UIElement& kind) {
        Rect platz = frei;
        // Limited to what is left, so the free rectangle does not become negative below.
        const double breite = Min(kind.DesiredSize().Width, frei.Width);
        const double hoehe = Min(kind.DesiredSize().Height, frei.Height);
        switch (GetDock(kind)) {
        case DockStyle::None:
            platz = Verankere(kind, zuwachs);
            break;
        case DockStyle::Top:
            platz.Height = hoehe;
            frei.Y += hoehe;
            frei.Height -= hoehe;
            break;
        case DockStyle::Bottom:
            // The free height shrinks first, so its new end is where the strip begins: from 100
            // with a strip of 20, the child stands at 80.
            frei.Height -= hoehe;
            platz.Y += frei.Height;
            platz.Height = hoehe;
            break;
        case DockStyle::Left:
            platz.Width = breite;
            frei.X += breite;
            frei.Width -= breite;
            break;
        case DockStyle::Right:
            frei.Width -= breite;
            platz.X += frei.Width;
            platz.Width = breite;
            break;
        // Takes all that is left but does not reduce it, so a docked child visited later shares
        // this room.
        case DockStyle::Fill:
            break;
        }
        kind.Arrange(platz);
    });
    return endgueltig;
}

} // namespace Tervan::UI::Layout
