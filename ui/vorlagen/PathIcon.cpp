/*
 * Draws one geometry in a single brush, scaled evenly and centred in the element. Measuring picks
 * a square side, Abbildung maps the design square onto the place that layout gave, and OnRender
 * draws through that matrix. Zeichenbereich uses the same matrix, so the two must stay in step.
 */
#include "ui/vorlagen/PathIcon.h"

#include "ui/media/DrawingContext.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(PathIcon, DataProperty, .Changed = &PathIcon::InvalidateVisual);
TERVAN_DEFINIERE(PathIcon, MirrorInRightToLeftProperty, .Changed = &PathIcon::SpiegelungGeaendert);
// Zero must stay forbidden, since Abbildung divides by this side.
TERVAN_DEFINIERE(
    PathIcon, EntwurfsgroesseProperty, .DefaultValue = 16, .Changed = &PathIcon::GroesseGeaendert,
    .Validate = [](double seite) { return IstEndlich(seite) && seite > 0; });

Ref<PathIcon> PathIcon::Mit(const Ref<Media::PathGeometry>& symbol, double groesse) {
    auto icon = Neu<PathIcon>();
    icon->SetData(symbol);
    icon->SetWidth(groesse);
    icon->SetHeight(groesse);
    return icon;
}

void PathIcon::Aufbau() {
    FrameworkElement::Aufbau();
    HoereMit();
}

// Pinsel reads both properties at drawing time, so a new drawing is enough and no measuring is
// needed.
void PathIcon::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    FrameworkElement::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &TextElement::ForegroundProperty)
        InvalidateVisual(); // it has another colour
}

void PathIcon::GroesseGeaendert() {
    InvalidateMeasure();
    InvalidateVisual();
}

// An explicit value wins over the sign's own direction. Left open, ChevronLinks gives false here
// and is mirrored, while Haken gives true and stays.
bool PathIcon::BleibtUngespiegelt() const {
    return !MirrorInRightToLeft().value_or(Symbole::HatRichtung(Data()));
}

Size PathIcon::MeasureOverride(Size) {
    if (HasLocalValue(EntwurfsgroesseProperty))
        return {Entwurfsgroesse(), Entwurfsgroesse()};
    const double vomTheme = TryFindResource(Groesse).value_or(16);
    // A theme value of 5000 becomes 1000; zero, negative or endless values become 16.
    const double seite = IstEndlich(vomTheme) && vomTheme > 0 ? std::min(vomTheme, 1000.0) : 16;
    return {seite, seite};
}

Ref<Media::Brush> PathIcon::Pinsel() const {
    if (auto* eigener = TextElement::GetForeground(*this))
        return eigener;
    // A key that holds a null brush counts as missing, and the foreground in effect steps in.
    const auto vomTheme = TryFindResource(IsEnabled() ? Farbe : FarbeAus);
    return vomTheme && *vomTheme ? *vomTheme : TextElement::WirksamerVordergrund(*this);
}

/// From the square of the sign to the middle of the element.
Matrix PathIcon::Abbildung() const {
    // In a place of 40 by 24 with a design side of 16, the side is 24, k is 1.5 and the shift is 8
    // across and 0 down.
    const double seite = std::min(Lage().Width, Lage().Height), k = seite / Entwurfsgroesse();
    return {k, 0, 0, k, (Lage().Width - seite) / 2, (Lage().Height - seite) / 2};
}

/// Signs may be made for a larger square.
Rect PathIcon::Zeichenbereich() const {
    const Rect zeichen = Data() ? Transformiere(Data()->Grenzen(), Abbildung()) : Rect();
    return zeichen.IstEndlich() ? Kasten().Union(zeichen) : Kasten();
}

void PathIcon::OnRender(Media::DrawingContext& zeichnung) {
    if (!Data() || Kasten().IsEmpty())
        return;
    zeichnung.PushTransform(Abbildung());
    zeichnung.DrawGeometry(Pinsel(), nullptr, Data());
    zeichnung.Pop();
}

} // namespace Tervan::UI::Controls
