#pragma once

#include "ui/controls/knoepfe/RepeatButton.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/layout/Richtung.h"

namespace Tervan::UI::Controls {

class VorlagenKontext;

/// The line along which a thumb stands for a value, with a button on each side of
/// it. Knows which value belongs to which place.
class Track : public FrameworkElement {
    TERVAN_KLASSE(Track, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    TERVAN_EIGENSCHAFT(double, Minimum)
    TERVAN_EIGENSCHAFT(double, Maximum)
    TERVAN_EIGENSCHAFT(double, Value)
    using FrameworkElement::SetValue;
    /// How much of the range is in view, for a thumb as long as that part; NaN: as long as it likes.
    TERVAN_EIGENSCHAFT(double, ViewportSize)
    /// The minimum lies at the right or at the bottom.
    TERVAN_EIGENSCHAFT(bool, IsDirectionReversed)

    Controls::Thumb* Thumb() const { return static_cast<Controls::Thumb*>(griff_.get()); }
    void SetThumb(Ref<Controls::Thumb> griff) { Tausche(griff_, std::move(griff)); }
    RepeatButton* DecreaseRepeatButton() const { return static_cast<RepeatButton*>(kleiner_.get()); }
    void SetDecreaseRepeatButton(Ref<RepeatButton> knopf) { Tausche(kleiner_, std::move(knopf)); }
    RepeatButton* IncreaseRepeatButton() const { return static_cast<RepeatButton*>(groesser_.get()); }
    void SetIncreaseRepeatButton(Ref<RepeatButton> knopf) { Tausche(groesser_, std::move(knopf)); }

    /// For the templates of range controls: minimum, maximum and value are those of the control.
    static void FolgeZahlen(VorlagenKontext& kontext, Track& bahn);

    /// The value for which the middle of the thumb stands at a point.
    double WertBei(Point p) const;
    /// By how much the value changes when the thumb is dragged so far, in the coordinates of the window.
    double WertFuerVerschiebung(double dx, double dy) const;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Masse {
        double Spanne;        // of values
        double Laenge, Griff; // of the track and of its thumb
        double Frei() const { return Laenge - Griff; }
    };
    Masse Miss(Size groesse) const;
    void Tausche(Ref<UIElement>& feld, Ref<UIElement> neu);

    Ref<UIElement> kleiner_, groesser_, griff_;
};

} // namespace Tervan::UI::Controls
