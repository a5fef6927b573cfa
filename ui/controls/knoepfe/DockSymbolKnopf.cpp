#include "ui/controls/knoepfe/DockSymbolKnopf.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

Pinsel Fuellung(const DockSymbolKnopf& knopf) {
    switch (knopf.Bedienzustand()) {
    case Bedienzustand::Ueber:
        return Suche(knopf, Farben::FlaecheUeber);
    case Bedienzustand::Gedrueckt:
        return Suche(knopf, Farben::FlaecheGedrueckt);
    default:
        return Durchsichtig;
    }
}

} // namespace

void DockSymbolKnopf::Aufbau() {
    Button::Aufbau();
    static const auto vorlage = ControlTemplate::Fuer<DockSymbolKnopf>([](DockSymbolKnopf& knopf,
                                                                          VorlagenKontext& kontext) {
        auto icon = PathIcon::Mit(knopf.symbol_, 10);
        icon->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        icon->SetVerticalAlignment(UI::VerticalAlignment::Center);
        kontext.Binde(*icon, OpacityProperty, [](const Control& k) { return k.IsEnabled() ? 1.0 : 0.35; });
        auto rahmen = Neu<Border>();
        rahmen->SetCornerRadius(Ecken(4));
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        kontext.Binde(*rahmen, Border::BackgroundProperty, Fuellung);
        rahmen->SetChild(icon);
        return rahmen;
    });
    SetTemplate(vorlage);
    SetMinWidth(0);
    SetMinHeight(0);
    SetPadding({6, 4, 6, 4});
    SetVerticalAlignment(UI::VerticalAlignment::Center);
    Automation().SetName(name_);
}

} // namespace Tervan::UI::Controls
