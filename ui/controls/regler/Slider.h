#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/controls/rollen/TickBar.h"
#include "ui/controls/rollen/Track.h"
#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/core/eingabe/Zeigerfang.h"

namespace Tervan::UI::Controls {

class ZiehArgs;

enum class TickPlacement : uint8_t { None, TopLeft, BottomRight, Both };
TERVAN_AUFZAEHLUNG(TickPlacement, None, TopLeft, BottomRight, Both)

/// A number chosen by dragging a thumb along a rail, by a press on the rail, or by
/// the arrow keys; on ticks only, if asked for.
class Slider : public RangeBase, public Eingabe::IFingerzug {
    TERVAN_KLASSE(Slider, RangeBase, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    TERVAN_EIGENSCHAFT(bool, IsDirectionReversed)
    TERVAN_EIGENSCHAFT(double, TickFrequency)
    TERVAN_EIGENSCHAFT(Controls::TickPlacement, TickPlacement)
    TERVAN_EIGENSCHAFT(bool, IsSnapToTickEnabled)
    /// A press on the rail leads there at once, else a large step nearer.
    TERVAN_EIGENSCHAFT(bool, IsMoveToPointEnabled)

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    bool FolgtFinger(Point weg) const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void AufSchiene(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void SchieneGeklickt(RoutedEventArgs& e);
    void ZugBegonnen(ZiehArgs& e);
    void Gezogen(ZiehArgs& e);

    Track* Bahn() const { return GetTemplateChild<Track>(u"PART_Track"); }
    double Eingerastet(double wert) const;
    void GeheZu(double wert) { SetValue(Eingerastet(wert)); }
    void GeheUm(double schritt);
    void FolgeZeiger(Eingabe::PointerEventArgs& e);

    Eingabe::Zeigerfang zeiger_{*this}; // of a press on the rail
    double anfang_ = 0;                 // the value when the thumb was taken
};

} // namespace Tervan::UI::Controls
