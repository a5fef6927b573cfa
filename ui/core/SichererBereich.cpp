#include "ui/core/SichererBereich.h"

#include "ui/core/Fensterwurzel.h"

namespace Tervan::UI::Layout {

namespace {

void InhaltAndersGestellt(UIElement& element) {
    if (auto* fenster = Als<Fensterwurzel>(element.VisualParent()))
        fenster->EinzuegeGeaendert();
}

template <typename F>
Thickness JeKante(const Thickness& a, const Thickness& b, F&& f) {
    return {f(a.Left, b.Left), f(a.Top, b.Top), f(a.Right, b.Right), f(a.Bottom, b.Bottom)};
}

} // namespace

const TervanPropertyKey<Thickness> SichererBereich::EinzuegePropertyKey{
    Klasse(), u"Einzuege", {.Changed = &SichererBereich::Neuberechnen, .Inherits = true, .Attached = true}};
const TervanProperty<Layout::Kanten> SichererBereich::KantenProperty{
    Klasse(),
    u"Kanten",
    {.DefaultValue = Layout::Kanten::Alle,
     .Changed = &SichererBereich::Neuberechnen,
     .Validate = [](Layout::Kanten wert) { return wert <= Layout::Kanten::Alle; }}};
const TervanProperty<bool> SichererBereich::RandZuRandProperty{
    Klasse(), u"RandZuRand", {.Changed = &InhaltAndersGestellt, .Attached = true}};
const TervanProperty<Layout::TastaturAnpassung> SichererBereich::TastaturAnpassungProperty{
    Klasse(),
    u"TastaturAnpassung",
    {.Changed = &InhaltAndersGestellt,
     .Validate = [](Layout::TastaturAnpassung wert) { return wert <= Layout::TastaturAnpassung::Keine; },
     .Attached = true}};

void SichererBereich::SetChild(Ref<UIElement> kind) {
    const Ref<UIElement> alt = kind_;
    Endlich([&] { TauscheKind(kind_, std::move(kind)); },
            [&] {
                if (alt && alt != kind_)
                    alt->ClearValue(EinzuegePropertyKey);
                Neuberechnen();
            });
}

Thickness SichererBereich::Einrueckung() const {
    const Thickness t = GetEinzuege(*this);
    const Layout::Kanten kanten = Kanten();
    return {Hat(kanten, Kanten::Links) ? t.Left : 0, Hat(kanten, Kanten::Oben) ? t.Top : 0,
            Hat(kanten, Kanten::Rechts) ? t.Right : 0, Hat(kanten, Kanten::Unten) ? t.Bottom : 0};
}

void SichererBereich::Neuberechnen() {
    const Thickness rand = Einrueckung();
    if (rand != eingerueckt_)
        InvalidateMeasure();
    if (kind_)
        kind_->SetValue(EinzuegePropertyKey, Abzug(GetEinzuege(*this), rand));
}

Size SichererBereich::MeasureOverride(Size verfuegbar) {
    const Thickness rand = eingerueckt_ = Einrueckung();
    Size wunsch{rand.Waagrecht(), rand.Senkrecht()};
    if (const Ref<UIElement> kind = kind_) { // it may leave meanwhile
        kind->Measure({std::max(0.0, verfuegbar.Width - wunsch.Width),
                       std::max(0.0, verfuegbar.Height - wunsch.Height)});
        wunsch.Width += kind->DesiredSize().Width;
        wunsch.Height += kind->DesiredSize().Height;
    }
    return wunsch;
}

Size SichererBereich::ArrangeOverride(Size endgueltig) {
    const Thickness rand = Einrueckung();
    if (kind_)
        kind_->Arrange({rand.Left, rand.Top, std::max(0.0, endgueltig.Width - rand.Waagrecht()),
                        std::max(0.0, endgueltig.Height - rand.Senkrecht())});
    return endgueltig;
}

Thickness SichererBereich::Saubere(const Thickness& t) {
    auto sauber = [](double kante) { return std::min(AlsLaenge(kante), 1e5); };
    return {sauber(t.Left), sauber(t.Top), sauber(t.Right), sauber(t.Bottom)};
}
Thickness SichererBereich::Groesser(const Thickness& a, const Thickness& b) {
    return JeKante(a, b, [](double x, double y) { return Max(x, y); });
}
Thickness SichererBereich::Abzug(const Thickness& a, const Thickness& b) {
    return JeKante(a, b, [](double x, double y) { return std::max(0.0, x - y); });
}

} // namespace Tervan::UI::Layout
