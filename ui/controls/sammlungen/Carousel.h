#pragma once

#include "ui/controls/ansichten/Ablauf.h"
#include "ui/controls/listen/Selector.h"
#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/layout/Richtung.h"

namespace Tervan::UI::Controls {

class IndicatorView;

/// Shows one item at a time, as a page. A finger or the arrow keys turn to the next one.
class Carousel : public Selector, public Eingabe::ITaktTeilnehmer, public Eingabe::IFingerschieber {
    TERVAN_KLASSE(Carousel, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// The first page follows the last one.
    TERVAN_EIGENSCHAFT(bool, IsLooping)
    /// Points to the page, and turns to others. Stands below the pages, unless it has a place elsewhere.
    TERVAN_EIGENSCHAFT(Ref<Controls::IndicatorView>, IndicatorView)

    bool Takt(int64_t zeit) override;
    bool SchiebtFinger(uint32_t zeigerId) const override;
    bool SchiebtOderFaengt(Eingabe::PointerEventArgs& e) override;
    void FingerAuf(Eingabe::PointerEventArgs&) override {}
    bool ErwartetFinger(uint32_t zeigerId, Point weg) const override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    class Seiten;
    static void RichteKlasseEin();
    bool IstSenkrecht() const { return Orientation() == Layout::Orientation::Vertical; }
    double Seite() const { return IstSenkrecht() ? ActualHeight() : ActualWidth(); }
    /// The item `schritt` pages on; -1 when there is none, or only the same.
    int32_t Nachbar(int32_t schritt) const;
    void AusrichtungGeaendert();
    void AnzeigeGewechselt(Controls::IndicatorView* alt, Controls::IndicatorView* neu);

    void SeiteGewechselt();
    void Realisiere();
    void BaueSeiten();
    void SetzeVersatz(double versatz);
    void Gleite(double von);
    bool Blaettere(int32_t schritt);
    void Raste(double tempo);

    double Entlang(Point weg) const;
    void BeginntZug(UIElement&, Eingabe::ManipulationStartedEventArgs& e);
    void Gezogen(UIElement&, Eingabe::ManipulationDeltaEventArgs& e);
    void Geschleudert(UIElement&, Eingabe::ManipulationInertiaStartingEventArgs& e);
    void Losgelassen(UIElement&, Eingabe::ManipulationCompletedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    int32_t gezeigt_ = -1; // the selected index for which the pages were made
    double versatz_ = 0;   // so far is the selected page from its place
    double von_ = 0;       // the same when it began to slide
    double griff_ = 0;     // and when the finger took it
    bool zieht_ = false;
    bool baut_ = false, veraltet_ = false;
    bool blaettert_ = false; // changes the selected index, and knows how that moves the pages
    Ablauf ablauf_;
};

} // namespace Tervan::UI::Controls
