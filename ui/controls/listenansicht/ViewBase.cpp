#include "ui/controls/listenansicht/ViewBase.h"

#include "ui/controls/listenansicht/ListView.h"

namespace Tervan::UI::Controls {

namespace {
bool IstMass(double wert) { return std::isfinite(wert) && wert > 0; }
} // namespace

TERVAN_DEFINIERE(IconView, ItemWidthProperty, .DefaultValue = 96, .Changed = &IconView::Geaendert,
                 .Validate = IstMass);
TERVAN_DEFINIERE(IconView, ItemHeightProperty, .DefaultValue = 96, .Changed = &IconView::Geaendert,
                 .Validate = IstMass);
TERVAN_DEFINIERE(TileView, ItemWidthProperty, .DefaultValue = 240, .Changed = &TileView::Geaendert,
                 .Validate = IstMass);
TERVAN_DEFINIERE(TileView, ItemHeightProperty, .DefaultValue = 64, .Changed = &TileView::Geaendert,
                 .Validate = IstMass);

ListView* ViewBase::Besitzer() const { return besitzer_.Hole().get(); }

void ViewBase::PruefeBesitzer(const ListView& liste) const {
    if (Besitzer() && Besitzer() != &liste)
        throw InvalidOperationException(u"Die Ansicht gehört schon zu einer anderen ListView.");
}

void ViewBase::SetzeBesitzer(ListView* liste) {
    if (liste)
        PruefeBesitzer(*liste);
    besitzer_ = Schwach<ListView>(liste);
}

void ViewBase::Geaendert() {
    if (auto* liste = Besitzer())
        liste->AnsichtGeaendert();
}

} // namespace Tervan::UI::Controls
