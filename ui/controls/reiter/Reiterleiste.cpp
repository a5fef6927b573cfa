#include "ui/controls/reiter/Reiterleiste.h"

#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Laengen;
using Layout::Richtung;
using Layout::ScrollBarVisibility;

TERVAN_DEFINIERE(Reiterleiste, OrientationProperty, .Changed = &Reiterleiste::RichtungGeaendert);

void Reiterleiste::RichteKlasseEin() {
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &Reiterleiste::BeiRad);
    Layout::ScrollViewer::ScrollChangedEvent.RegisterClassHandler(Klasse(), &Reiterleiste::BeiBildlauf);
}

void Reiterleiste::Aufbau() {
    Panel::Aufbau();
    RichtungGeaendert();
    FuegeHinzu(rolle_);
}

void Reiterleiste::SetKoepfe(Ref<UIElement> koepfe) {
    rolle_->SetContent(std::move(koepfe));
    RichtungGeaendert();
}

void Reiterleiste::RichtungGeaendert() {
    const bool reihe = Als<Layout::StackPanel>(rolle_->Content());
    const bool waagrecht = Orientation() == Layout::Orientation::Horizontal;
    auto rollt = [&](bool ja) {
        return ja && reihe ? ScrollBarVisibility::Hidden : ScrollBarVisibility::Disabled;
    };
    rolle_->SetHorizontalScrollBarVisibility(rollt(waagrecht));
    rolle_->SetVerticalScrollBarVisibility(rollt(!waagrecht));
    for (auto* knopf : {&zurueck_, &weiter_}) // they point the other way
        if (*knopf)
            Entferne(std::exchange(*knopf, nullptr).get());
    InvalidateMeasure();
}

// Layout --------------------------------------------------------------------------------

Size Reiterleiste::MeasureOverride(Size verfuegbar) {
    constexpr double toleranz = 0.5;
    const Richtung richtung(Orientation());
    const Laengen platz = richtung.Teile(verfuegbar);
    rolle_->Measure(verfuegbar);
    const UIElement* koepfe = rolle_->Content();
    const bool passt = !koepfe || richtung.Teile(koepfe->DesiredSize()).Entlang <= platz.Entlang + toleranz;
    ZeigeKnoepfe(!passt);
    rolle_->SetClipToBounds(!passt); // focus rings reach beyond the headers
    if (passt)
        return rolle_->DesiredSize();

    Laengen knoepfe;
    for (const auto& knopf : {zurueck_, weiter_}) {
        knopf->Measure(verfuegbar);
        const Laengen wunsch = richtung.Teile(knopf->DesiredSize());
        knoepfe = {knoepfe.Entlang + wunsch.Entlang, std::max(knoepfe.Quer, wunsch.Quer)};
    }
    rolle_->Measure(richtung.Groesse({std::max(0.0, platz.Entlang - knoepfe.Entlang), platz.Quer}));
    return richtung.Groesse(
        {platz.Entlang, std::max(knoepfe.Quer, richtung.Teile(rolle_->DesiredSize()).Quer)});
}

Size Reiterleiste::ArrangeOverride(Size endgueltig) {
    const Richtung richtung(Orientation());
    const Laengen ganz = richtung.Teile(endgueltig);
    double ende = ganz.Entlang;
    for (const auto& knopf : {weiter_, zurueck_}) {
        if (!knopf || knopf->Visibility() != UI::Visibility::Visible)
            continue;
        const double laenge = richtung.Teile(knopf->DesiredSize()).Entlang;
        ende -= laenge;
        knopf->Arrange(richtung.Flaeche({ende, 0}, {laenge, ganz.Quer}));
    }
    const Rect platz = richtung.Flaeche({}, {std::max(0.0, ende), ganz.Quer});
    rolle_->Arrange(platz);
    if (const auto kopf = std::exchange(gesucht_, nullptr).Hole(); kopf && Enthaelt(kopf.get())) {
        rolle_->ScrollIntoView(kopf->Lage());
        rolle_->Arrange(platz);
    }
    return endgueltig;
}

void Reiterleiste::ZeigeKnoepfe(bool gezeigt) {
    if (gezeigt && !zurueck_) {
        const bool waagrecht = Orientation() == Layout::Orientation::Horizontal;
        auto knopf = [this](Symbole::Symbol symbol, Standardtext name, int richtung) {
            auto neu = Neu<DockSymbolKnopf>(symbol, Standardtexte::Text(name));
            neu->SetFocusable(false); // keys move from header to header
            neu->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
            neu->AddHandler(ButtonBase::ClickEvent,
                            [this, richtung](UIElement&, RoutedEventArgs&) { Blaettere(richtung); });
            FuegeHinzu(neu);
            return neu;
        };
        zurueck_ =
            knopf(waagrecht ? Symbole::ChevronLinks() : Symbole::ChevronOben(), Standardtext::Zurueck, -1);
        weiter_ =
            knopf(waagrecht ? Symbole::ChevronRechts() : Symbole::ChevronUnten(), Standardtext::Weiter, 1);
    }
    for (const auto& knopf : {zurueck_, weiter_})
        if (knopf)
            knopf->SetVisibility(Themes::WennSichtbar(gezeigt));
}

// Moving ----------------------------------------------------------------------------------

void Reiterleiste::Zeige(const UIElement* kopf) {
    gesucht_ = Schwach<const UIElement>(kopf);
    InvalidateArrange();
}

void Reiterleiste::BeiBildlauf(const Layout::ScrollChangedEventArgs& e) {
    if (e.Source != rolle_.get())
        return;
    const Richtung richtung(Orientation());
    const double stelle = richtung.Teile({e.Jetzt.Offset.X, e.Jetzt.Offset.Y}).Entlang;
    if (zurueck_) {
        zurueck_->SetIsEnabled(stelle > 0);
        weiter_->SetIsEnabled(stelle < richtung.Teile(e.Jetzt.Extent).Entlang -
                                           richtung.Teile(e.Jetzt.Viewport).Entlang);
    }
}

void Reiterleiste::BeiRad(Eingabe::PointerWheelEventArgs& e) {
    constexpr double schritt = 48;
    const Point vorher = rolle_->Offset();
    if (Enthaelt(e.Source))
        RolleUm(-schritt * e.RadY);
    e.Handled = rolle_->Offset() != vorher;
}

void Reiterleiste::Blaettere(int richtung) {
    constexpr double anteil = 0.8; // of what is seen, so that one finds one's place again
    RolleUm(richtung * anteil * Richtung(Orientation()).Teile(rolle_->ViewportSize()).Entlang);
}

void Reiterleiste::RolleUm(double weg) {
    const Size um = Richtung(Orientation()).Groesse({weg, 0});
    rolle_->ScrolleUm(um.Width, um.Height);
}

} // namespace Tervan::UI::Controls
