#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Eingabe {

EingabeVerwaltung::EingabeVerwaltung(UIElement& wurzel) : wurzel_(&wurzel) {
    wurzel.PruefeZugriff();
    if (wurzel.VisualParent())
        throw ArgumentException(u"Die Wurzel darf keinen Elternteil haben.", u"wurzel");
    if (wurzel.eingabe_)
        throw InvalidOperationException(u"Die Wurzel hat schon eine Eingabeverwaltung.");
    wurzel.eingabe_ = this;
}

EingabeVerwaltung::~EingabeVerwaltung() {
    if (Ref<UIElement> wurzel = wurzel_.Hole())
        wurzel->eingabe_ = nullptr;
}

EingabeVerwaltung* EingabeVerwaltung::Von(const Visual& element) {
    const Visual* v = &element;
    for (int i = 0; v->VisualParent() && i < Visual::MaxTiefe; i++)
        v = v->VisualParent();
    auto* wurzel = Als<UIElement>(v);
    return wurzel ? wurzel->eingabe_ : nullptr;
}

} // namespace Tervan::UI::Eingabe
