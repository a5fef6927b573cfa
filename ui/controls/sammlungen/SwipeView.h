#pragma once

#include "ui/controls/sammlungen/SwipeItems.h"
#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class ContextMenu;

/// Content that is pushed aside to reach what can be done with it. The same stands in its context menu, for
/// those who don't swipe.
class SwipeView : public ContentControl, public Eingabe::IFingerschieber {
    TERVAN_KLASSE(SwipeView, ContentControl, u"Tervan.UI.Controls")

public:
    SwipeView();

    TERVAN_EIGENSCHAFT(Ref<SwipeItems>, LeftItems)
    TERVAN_EIGENSCHAFT(Ref<SwipeItems>, RightItems)
    /// How far one must swipe to execute; 0: half the width.
    TERVAN_EIGENSCHAFT(double, Threshold)
    Ereignis<SwipeView&> SwipeStarted, SwipeEnded;

    /// Positive while the left items can be seen, negative while the right ones are.
    double Versatz() const { return versatz_; }
    void Schliesse() { SetzeVersatz(0); }

    bool SchiebtFinger(uint32_t zeigerId) const override { return wischt_ && zeiger_ == zeigerId; }
    bool SchiebtOderFaengt(Eingabe::PointerEventArgs& e) override;
    void FingerAuf(Eingabe::PointerEventArgs& e) override;
    bool ErwartetFinger(uint32_t zeigerId, Point weg) const override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;

private:
    class Flaeche;
    static void RichteKlasseEin();
    void SeiteGewechselt(SwipeItems* alt, SwipeItems* neu);
    void Baue();
    void SetzeVersatz(double versatz);
    double Breite(const SwipeItems* seite) const;
    double Reichweite(const SwipeItems* seite) const;

    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    bool Verfolgt(const Eingabe::PointerEventArgs& e) const;
    bool BeginneWischen(Eingabe::PointerEventArgs& e);
    void Beende(bool ausfuehren);

    const Ref<Layout::Panel> links_, rechts_;
    const Ref<ContextMenu> menue_;
    double versatz_ = 0;
    std::optional<uint32_t> zeiger_; // that has pressed the view and may begin to swipe
    Point start_;
    double anfang_ = 0; // the offset then
    bool wischt_ = false;
};

} // namespace Tervan::UI::Controls
