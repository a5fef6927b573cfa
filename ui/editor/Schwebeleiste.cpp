#include "ui/editor/Schwebeleiste.h"

#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

ControlTemplate* Schwebeleiste::Vorlage() {
    static const auto vorlage = ControlTemplate::Fuer<Control>([](Control&, VorlagenKontext& kontext) {
        using namespace Themes;
        auto rahmen = kontext.Teil(u"PART_Rahmen", Neu<Border>());
        rahmen->SetPadding({6, 6, 6, 6});
        rahmen->SetBorderThickness({1, 1, 1, 1});
        rahmen->SetCornerRadius(Ecken(4));
        // The code below must not shine through.
        kontext.Binde(*rahmen, Border::BackgroundProperty, Farben::KlappFlaeche);
        kontext.Binde(*rahmen, Border::BorderBrushProperty, Farben::RandStark);
        return rahmen;
    });
    return vorlage.get();
}

void Schwebeleiste::SetzeInhalt(const Control& leiste, const Ref<UIElement>& inhalt) {
    if (auto* frueherer = Als<Border>(inhalt->VisualParent()))
        frueherer->SetChild(nullptr);
    if (auto* rahmen = leiste.GetTemplateChild<Border>(u"PART_Rahmen", true))
        rahmen->SetChild(inhalt);
}

} // namespace Tervan::UI::Controls
