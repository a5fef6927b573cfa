#pragma once

#include "ui/controls/rollen/Thumb.h"

namespace Tervan::UI::Controls {

struct SplitterEventArgs {
    /// The new size of the neighbour.
    const double SplitPosition;
};

/// Stands in a DockPanel behind the element that it resizes, docked at the same
/// edge. What fills the panel gets the rest.
class Splitter : public Thumb {
    TERVAN_KLASSE(Splitter, Thumb, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SplitterMoved)

public:
    TERVAN_EIGENSCHAFT(double, SplitterWidth)
    /// Of the neighbour.
    TERVAN_EIGENSCHAFT(double, MinSize)
    /// Of what fills the panel.
    TERVAN_EIGENSCHAFT(double, MinExtra)
    TERVAN_EIGENSCHAFT(double, KeyboardIncrement)

    /// The size of the neighbour; -1 without one.
    double SplitPosition() const;
    void SetSplitPosition(double wert);
    /// A vertical bar: the neighbour is to its left or right.
    bool IsVertical() const;

    Ereignis<Splitter&, const SplitterEventArgs&> SplitterMoving, SplitterMoved;

    /// The element that the splitter resizes, or null.
    FrameworkElement* Nachbar() const;
    struct Spielraum {
        double Min, Max;
    };
    Spielraum Grenzen(const FrameworkElement& nachbar) const;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Eingabe::Cursor* StandardCursor() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    double Groesse(const FrameworkElement& nachbar) const;
    void Schreibe(FrameworkElement& nachbar, double groesse);
    double Bewege(FrameworkElement& nachbar, double groesse);
    void Setze(FrameworkElement& nachbar, double groesse);
    void ZugBegonnen(ZiehArgs& e);
    void Gezogen(ZiehArgs& e);
    void ZugBeendet(ZiehArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Schwach<FrameworkElement> gezogener_; // the neighbour while dragging
    double startgroesse_ = 0;
};

} // namespace Tervan::UI::Controls
