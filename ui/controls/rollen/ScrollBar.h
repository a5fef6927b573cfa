#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/controls/rollen/Track.h"

namespace Tervan::UI::Controls {

class VorlagenKontext;

/// Shows which part of something is in view, and lets the user choose another one:
/// by dragging the thumb, a page at a time beside it, or a line at a time with the
/// buttons at the ends. Whoever scrolls listens to ValueChanged.
class ScrollBar : public RangeBase {
    TERVAN_KLASSE(ScrollBar, RangeBase, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinHeight=\"100\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// How much is in view.
    TERVAN_EIGENSCHAFT(double, ViewportSize)

    // For templates, which may name these parts: PART_Track, PART_ZeileZurueck and PART_ZeileVor.

    /// The track with its thumb. The thumb has the colour of the bar's text.
    static Ref<Track> Bahn(VorlagenKontext& kontext);
    /// An unseen place that takes clicks.
    static Ref<RepeatButton> Schaltflaeche();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    UI::Eingabe::Cursor* StandardCursor() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Geklickt(RoutedEventArgs& e);
    void ZugBegonnen(ZiehArgs& e);
    void Gezogen(ZiehArgs& e);

    std::optional<double> Schritt(const UIElement* knopf) const;
    Track* EigeneBahn() const { return GetTemplateChild<Track>(u"PART_Track"); }
    void Setze(double wert) { SetValue(Begrenze(wert, Minimum(), Maximum())); }

    double anfang_ = 0; // the value when the drag began
};

} // namespace Tervan::UI::Controls
