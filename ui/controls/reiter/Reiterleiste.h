#pragma once

#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

/// The row of headers of a tab control. Where it is longer than its place, wheel,
/// fingers and two buttons at its end move it.
class Reiterleiste : public Layout::Panel {
    TERVAN_KLASSE(Reiterleiste, Panel, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// Those in a row. Other panels know themselves what to do when there is little room.
    void SetKoepfe(Ref<UIElement> koepfe);
    /// Moves the row, and nothing around it, until the header is seen.
    void Zeige(const UIElement* kopf);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    void RichtungGeaendert();
    void ZeigeKnoepfe(bool gezeigt);
    void BeiBildlauf(const Layout::ScrollChangedEventArgs& e);
    void BeiRad(Eingabe::PointerWheelEventArgs& e);
    void Blaettere(int richtung);
    void RolleUm(double weg);

    const Ref<Layout::ScrollViewer> rolle_ = Neu<Layout::ScrollViewer>();
    Schwach<const UIElement> gesucht_;      // the header that the next layout brings into view
    Ref<DockSymbolKnopf> zurueck_, weiter_; // made when they are first needed
};

} // namespace Tervan::UI::Controls
