#include "ui/controls/menues/Separator.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

void Separator::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PaddingProperty.OverrideMetadata(Klasse(), {0, 4, 0, 4});
}

void Separator::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Trennlinie);
}

ControlTemplate* Separator::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Separator>([](Separator&, VorlagenKontext& kontext) {
        auto linie = Neu<Border>();
        linie->SetHeight(1);
        kontext.Binde(*linie, MarginProperty, PaddingProperty);
        kontext.Binde(*linie, Border::BackgroundProperty, [](const Separator& separator) {
            const Ref<Media::Brush> eigene = separator.Background();
            return eigene ? eigene : TextElement::WirksamerVordergrund(separator);
        });
        return linie;
    });
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
