#pragma once

#include "ui/core/eingabe/Tasten.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

struct RatingChangedEventArgs {
    double OldValue = 0, NewValue = 0;
    bool VomBenutzer = false;
};

/// Stars that say how good something is, in whole steps or parts of them.
class RatingBar : public Control {
    TERVAN_KLASSE(RatingBar, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(RatingChanged)
    TERVAN_ABLAGE(u"Rating=\"3\"")

public:
    TERVAN_EIGENSCHAFT(int32_t, NumStars)
    /// 0 for none.
    TERVAN_EIGENSCHAFT(double, Rating)
    /// With 0.5, half stars count.
    TERVAN_EIGENSCHAFT(double, StepSize)
    /// Shows a rating that the user doesn't give.
    TERVAN_EIGENSCHAFT(bool, IsIndicator)
    /// A click on the current rating takes it back.
    TERVAN_EIGENSCHAFT(bool, IsClearEnabled)
    TERVAN_EIGENSCHAFT(bool, IsDirectionReversed)
    Ereignis<RatingBar&, const RatingChangedEventArgs&> RatingChanged;

    void SetzeVomBenutzer(double rating);
    /// As it is read out: "3,5 von 5 Sternen".
    std::u16string Wertetext() const;

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Size MeasureOverride(Size verfuegbar) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    Rect Zeichenbereich() const override;
    bool HitTestCore(Point lokal) override { return Visual::HitTestCore(lokal); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static bool PruefeAnzahl(int32_t anzahl);
    double Gerundet(double wert) const;
    void RasterGeaendert();
    void AnzeigeGeaendert();
    void RatingGeaendert(double alt, double neu);

    double Groesse() const;
    double Abstand() const;
    double SternX(int32_t stern) const;
    double WertBei(const Eingabe::PointerEventArgs& e) const;
    void ZeichneStern(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& pinsel, double anteil) const;

    void SetzeVorschau(std::optional<double> wert);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void Verlassen(Eingabe::PointerEventArgs&) { SetzeVorschau({}); }
    std::optional<double> Tastenwert(Eingabe::Key taste) const;
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Eingabe::Zeigerfang zeiger_{*this};
    std::optional<double> vorschau_; // what a click would give
    double beimDruck_ = 0;           // the rating when the press began
    bool darfLoeschen_ = false;      // the press was on just that
    bool vomBenutzer_ = false;
};

} // namespace Tervan::UI::Controls
