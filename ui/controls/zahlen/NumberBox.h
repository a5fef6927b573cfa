#pragma once

#include "ui/core/eingabe/IEntwurf.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class ButtonBase;
class TextBlock;
class TextBox;

enum class NumberBoxSpinButtonPlacementMode : uint8_t {
    Hidden,
    Compact, // only while the field has the focus
    Inline,
};
TERVAN_AUFZAEHLUNG(NumberBoxSpinButtonPlacementMode, Hidden, Compact, Inline)

enum class NumberBoxValidationMode : uint8_t {
    InvalidInputOverwritten,
    Disabled, // it stays for the user to mend
};
TERVAN_AUFZAEHLUNG(NumberBoxValidationMode, InvalidInputOverwritten, Disabled)

struct NumberBoxValueChangedEventArgs {
    const double OldValue, NewValue;
};

/// A field for a number, which may be empty. What is typed counts with Enter, with
/// a step, and when the focus goes.
class NumberBox : public Control, public Eingabe::IEntwurf {
    TERVAN_KLASSE(NumberBox, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ValueChanged)

public:
    /// NaN: none.
    TERVAN_EIGENSCHAFT(double, Value)
    using Control::SetValue;
    TERVAN_EIGENSCHAFT(double, Minimum)
    TERVAN_EIGENSCHAFT(double, Maximum)
    TERVAN_EIGENSCHAFT(double, SmallChange)
    TERVAN_EIGENSCHAFT(double, LargeChange)
    TERVAN_EIGENSCHAFT(std::u16string, Header)
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    /// See ZahlText.
    TERVAN_EIGENSCHAFT(std::u16string, NumberFormat)
    /// Sums may be typed, too.
    TERVAN_EIGENSCHAFT(bool, AcceptsExpression)
    /// Steps lead from one end to the other.
    TERVAN_EIGENSCHAFT(bool, IsWrapEnabled)
    TERVAN_EIGENSCHAFT(NumberBoxSpinButtonPlacementMode, SpinButtonPlacementMode)
    TERVAN_EIGENSCHAFT(NumberBoxValidationMode, ValidationMode)

    Ereignis<NumberBox&, const NumberBoxValueChangedEventArgs&> ValueChanged;

    /// As it stands in the field.
    std::u16string Text() const;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    bool HatEntwurf() const override { return Text() != Formatiert(); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    double BegrenzeWert(double wert) const;
    void GrenzenGeaendert() { CoerceValue(ValueProperty); }
    void WertGeaendert(double alt, double neu);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);
    void BeimKlick(RoutedEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);

    std::u16string Formatiert() const;
    std::optional<double> Lies(std::u16string_view text) const;
    void ZeigeWert();
    void KopfGeaendert(const std::u16string& alt, const std::u16string& neu);
    void Aktualisiere();
    bool Uebernimm();
    void Schritt(double weite);
    bool HatFokus() const;

    TextBox* Feld() const;
};

} // namespace Tervan::UI::Controls
