#include "ui/controls/knoepfe/DockSymbolKnopf.h"

#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/Grid.h"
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
    static const auto vorlage =
        ControlTemplate::Fuer<DockSymbolKnopf>([](DockSymbolKnopf& knopf, VorlagenKontext& kontext) {
            auto icon = PathIcon::Mit(knopf.symbol_, 10);
            icon->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
            icon->SetVerticalAlignment(UI::VerticalAlignment::Center);
            kontext.Binde(*icon, OpacityProperty, Deckkraft);
            auto rahmen = Neu<Border>();
            kontext.Binde(*rahmen, Border::CornerRadiusProperty, CornerRadiusProperty);
            kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
            kontext.Binde(*rahmen, Border::BackgroundProperty, Fuellung);
            rahmen->SetChild(icon);
            auto raster = Neu<Layout::Grid>();
            raster->FuegeHinzu(rahmen);
            ZeigeFokus(kontext);
            return raster;
        });
    SetTemplate(vorlage);
    SetCornerRadius(Ecken(4));
    SetMinWidth(0);
    SetMinHeight(0);
    SetPadding({6, 4, 6, 4});
    SetVerticalAlignment(UI::VerticalAlignment::Center);
    Automation().SetName(name_);
    if (!name_.empty())
        ToolTipService::SetToolTip(*this, name_);
}

} // namespace Tervan::UI::Controls
