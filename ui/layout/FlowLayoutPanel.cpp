/*
 * Lets children flow in their own size, in lines or columns. Both passes feed the same children
 * and breaks to a Zeilenfluss, measuring to learn the size and arranging to have each line placed
 * by a callback. The two loops must stay alike, or the lines would differ from those that the size
 * was reckoned for.
 */
#include "ui/layout/FlowLayoutPanel.h"

#include "ui/layout/Zeilenfluss.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(FlowLayoutPanel, DirectionProperty, .Changed = &FlowLayoutPanel::InvalidateMeasure,
                 .Validate = IstMitglied<FlowLayoutDirection>);
TERVAN_DEFINIERE(FlowLayoutPanel, WrapContentsProperty, .DefaultValue = true,
                 .Changed = &FlowLayoutPanel::InvalidateMeasure);
TERVAN_DEFINIERE(FlowLayoutPanel, FlowBreakProperty, .Changed = &Panel::ElternNeuMessen<FlowLayoutPanel>,
                 .Attached = true);

bool FlowLayoutPanel::Waagrecht() const {
    return Direction() == FlowLayoutDirection::LeftToRight || Direction() == FlowLayoutDirection::RightToLeft;
}

Size FlowLayoutPanel::MeasureOverride(Size verfuegbar) {
    const Richtung richtung(Waagrecht());
    Zeilenfluss fluss(richtung, Grenze(richtung.Teile(verfuegbar).Entlang));
    for (UIElement& kind : Kinder<UIElement>()) {
        // Without any limit, so DesiredSize doesn't depend on the room and arranging can use it as
        // it is.
        kind.Measure({Unendlich, Unendlich});
        fluss.Nimm(kind);
        if (GetFlowBreak(kind))
            fluss.BeendeZeile();
    }
    return fluss.Beende();
}

Size FlowLayoutPanel::ArrangeOverride(Size endgueltig) {
    const Richtung richtung(Waagrecht());
    const double laenge = richtung.Teile(endgueltig).Entlang;
    const bool vomEnde =
        Direction() == FlowLayoutDirection::RightToLeft || Direction() == FlowLayoutDirection::BottomUp;
    auto ordneZeile = [&](const Zeilenfluss::Zeile& zeile) {
        double stelle = 0;
        for (UIElement* kind : zeile.Kinder) {
            const Laengen groesse = richtung.Teile(kind->DesiredSize());
            // From the end the place is mirrored: in a length of 200, children of 50 and 30 start
            // at 150 and 120.
            const double entlang = vomEnde ? laenge - stelle - groesse.Entlang : stelle;
            kind->Arrange(richtung.Flaeche({entlang, zeile.Stelle}, groesse));
            stelle = Endliche(stelle + groesse.Entlang);
        }
    };
    // Breaks by the final length, which may differ from the measured one.
    Zeilenfluss fluss(richtung, Grenze(laenge), ordneZeile);
    const auto kinder = Kinder<UIElement>();
    for (UIElement& kind : kinder) {
        fluss.Nimm(kind);
        if (GetFlowBreak(kind))
            fluss.BeendeZeile();
    }
    fluss.Beende();
    return endgueltig;
}

} // namespace Tervan::UI::Layout
