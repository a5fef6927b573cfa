#pragma once

#include "ui/controls/listen/Selector.h"

namespace Tervan::UI::Controls {

/// Dots of which one stands for the page that is seen; a press on another one turns to that page. Base of
/// those that differ in their looks.
class Punktreihe : public Control {
    TERVAN_KLASSE(Punktreihe, Control, u"Tervan.UI.Controls")

public:
    virtual int32_t Anzahl() const = 0;
    virtual int32_t Stelle() const = 0;
    virtual void GeheZu(int32_t stelle) = 0;

protected:
    /// How many dots there is room for; they show the neighbourhood of the current one.
    virtual int32_t Hoechstens() const = 0;
    /// From the middle of one dot to that of the next.
    virtual double Schritt() const = 0;
    virtual void Zeichne(Media::DrawingContext& zeichnung, Point mitte, bool aktuell) const = 0;
    virtual Ref<Media::Brush> Farbe(bool aktuell) const;

    /// Follows a selector, and has it follow. Null ends that.
    void Folge(Selector* selector);
    Selector* Gefolgter() const { return selector_.Hole().get(); }
    /// The selector shows another page, or has more of them.
    virtual void Uebernimm(int32_t anzahl, int32_t stelle) = 0;
    void TeileMit(int32_t stelle);

    int32_t Sichtbare() const { return std::min({Anzahl(), Hoechstens(), MeistePunkte}); }
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    bool HitTestCore(Point lokal) override { return Kasten().Contains(lokal); }
    void OnRender(Media::DrawingContext& zeichnung) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static constexpr int32_t MeistePunkte = 1000; // more have room on no screen
    static void RichteKlasseEin();
    int32_t Erster() const;
    double Anfang() const { return (ActualWidth() - Sichtbare() * Schritt()) / 2; }
    void EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) { Uebernimm(); }
    void Uebernimm();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Schwach<Selector> selector_;
    Ref<Griff> gewaehlt_;     // to its selected index
    bool uebernimmt_ = false; // what changes now comes from the selector
};

} // namespace Tervan::UI::Controls
