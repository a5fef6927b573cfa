#pragma once

#include "basis/zahlen/Kultur.h"
#include "ui/controls/knoepfe/Standardtasten.h"
#include "ui/controls/rollen/RangeBase.h"

namespace Tervan::UI::Controls {

class TextBox;

/// A number within a range, with a fixed count of decimal places, that is typed or
/// raised and lowered by two buttons.
class NumericUpDown : public RangeBase, public INimmtEnter {
    TERVAN_KLASSE(NumericUpDown, RangeBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(int32_t, Nachkommastellen)
    /// How the number is written; at first as the user writes numbers.
    const Tervan::Kultur& Kultur() const { return *kultur_; }
    void SetKultur(const Tervan::Kultur& kultur);

    std::u16string Formatiert(double wert) const;
    bool NimmtEnter() const override { return true; }

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void OnValueChanged(double alt, double neu) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void StellenGeaendert();
    void ZeigeWert();
    void SetzeTastatur();
    void Uebernimm();
    void Schritt(double weite) { SetValue(Begrenze(Value() + weite, Minimum(), Maximum())); }
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeimKlick(RoutedEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void FokusVerloren(RoutedEventArgs& e);

    const Tervan::Kultur* kultur_ = &Tervan::Kultur::Aktuell();
    TextBox* Feld() const;
};

} // namespace Tervan::UI::Controls
