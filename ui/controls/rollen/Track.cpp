#include "ui/controls/rollen/Track.h"

#include "ui/controls/rollen/RangeBase.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

namespace {

constexpr double MinGriff = 8;

} // namespace

TERVAN_DEFINIERE(Track, OrientationProperty, .DefaultValue = Layout::Orientation::Vertical,
                 .Changed = &Track::InvalidateMeasure, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(Track, MinimumProperty, .Changed = &Track::InvalidateArrange, .Validate = IstEndlich);
TERVAN_DEFINIERE(Track, MaximumProperty, .DefaultValue = 1, .Changed = &Track::InvalidateArrange,
                 .Validate = IstEndlich);
TERVAN_DEFINIERE(Track, ValueProperty, .Changed = &Track::InvalidateArrange, .Validate = IstEndlich);
TERVAN_DEFINIERE(Track, ViewportSizeProperty, .DefaultValue = Unbestimmt,
                 .Changed = &Track::InvalidateArrange, .Validate = IstLaengeOderUnbestimmt);
TERVAN_DEFINIERE(Track, IsDirectionReversedProperty, .Changed = &Track::InvalidateArrange);

/// The thumb stays in front.
void Track::Tausche(Ref<UIElement>& feld, Ref<UIElement> neu) {
    TauscheKind(feld, std::move(neu));
    if (griff_)
        MoveVisualChild(NimmKinderStand().Finde(*griff_), VisualChildrenCount() - 1);
}

// Layout --------------------------------------------------------------------------------

Size Track::MeasureOverride(Size verfuegbar) {
    const Layout::Richtung richtung(Orientation());
    double quer = 0;
    for (UIElement& teil : Kinder<UIElement>()) {
        teil.Measure(verfuegbar);
        quer = std::max(quer, richtung.Teile(teil.DesiredSize()).Quer);
    }
    return richtung.Groesse({0, quer});
}

Track::Masse Track::Miss(Size groesse) const {
    const Layout::Richtung richtung(Orientation());
    const double laenge = richtung.Teile(groesse).Entlang;
    const double spanne = AlsLaenge(Maximum() - Minimum()), ausschnitt = ViewportSize();
    double griff = laenge;
    if (ausschnitt != ausschnitt)
        griff = griff_ ? richtung.Teile(griff_->DesiredSize()).Entlang : 0;
    else if (AlsLaenge(spanne + ausschnitt) > 0)
        griff = ausschnitt * laenge / (spanne + ausschnitt);
    if (!std::isfinite(griff))
        griff = laenge;
    return {spanne, laenge, std::min(std::max(griff, MinGriff), laenge)};
}

Size Track::ArrangeOverride(Size endgueltig) {
    const Layout::Richtung richtung(Orientation());
    const Masse masse = Miss(endgueltig);
    const bool umgekehrt = IsDirectionReversed();
    const double anteil = masse.Spanne > 0 ? Begrenze((Value() - Minimum()) / masse.Spanne, 0.0, 1.0) : 0;
    const double stelle = masse.Frei() * (umgekehrt ? 1 - anteil : anteil);

    auto ordne = [&](const Ref<UIElement>& teil, double von, double bis) {
        if (teil)
            teil->Arrange(
                richtung.Flaeche({von, 0}, {AlsLaenge(bis - von), richtung.Teile(endgueltig).Quer}));
    };
    ordne(umgekehrt ? groesser_ : kleiner_, 0, stelle);
    ordne(griff_, stelle, stelle + masse.Griff);
    ordne(umgekehrt ? kleiner_ : groesser_, stelle + masse.Griff, masse.Laenge);
    return endgueltig;
}

// Places and values -----------------------------------------------------------------------

double Track::WertBei(Point p) const {
    const Masse masse = Miss({ActualWidth(), ActualHeight()});
    const double stelle = Layout::Richtung(Orientation()).Teile({p.X, p.Y}).Entlang;
    double anteil = masse.Frei() > 0 ? (stelle - masse.Griff / 2) / masse.Frei() : 0;
    anteil = anteil == anteil ? Begrenze(anteil, 0.0, 1.0) : 0;
    return Minimum() + (IsDirectionReversed() ? 1 - anteil : anteil) * masse.Spanne;
}

double Track::WertFuerVerschiebung(double dx, double dy) const {
    const Masse masse = Miss({ActualWidth(), ActualHeight()});
    const auto zuLokal = LokalZuWurzel().TryInvert();
    if (!zuLokal || masse.Frei() <= 0)
        return 0;
    const Point weg{dx * zuLokal->M11 + dy * zuLokal->M21, dx * zuLokal->M12 + dy * zuLokal->M22};
    const double wert =
        Layout::Richtung(Orientation()).Teile({weg.X, weg.Y}).Entlang * masse.Spanne / masse.Frei();
    if (!std::isfinite(wert))
        return 0;
    return IsDirectionReversed() ? -wert : wert;
}

// A range may have numbers that no place stands for. Then the track stays as it is.
void Track::FolgeZahlen(VorlagenKontext& kontext, Track& bahn) {
    auto folge = [&](const TervanProperty<double>& ziel, const TervanProperty<double>& quelle) {
        kontext.Binde(bahn, ziel, [q = &quelle, z = &ziel](const RangeBase& bereich) {
            const double wert = bereich.GetValue(*q);
            return IstEndlich(wert) ? wert : bereich.GetTemplateChild<Track>(u"PART_Track")->GetValue(*z);
        });
    };
    folge(MinimumProperty, RangeBase::MinimumProperty);
    folge(MaximumProperty, RangeBase::MaximumProperty);
    folge(ValueProperty, RangeBase::ValueProperty);
}

} // namespace Tervan::UI::Controls
