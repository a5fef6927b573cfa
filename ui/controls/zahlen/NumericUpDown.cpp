/*
 * Keeps a number and the text field that shows it in step, and offers the number to automation
 * clients. Typed text stays a draft until Enter, an arrow or page key, a click on one of the two
 * buttons or the loss of focus calls Uebernimm, which reads it, clamps it and writes the field
 * anew. Steps come after that, so they start from what was typed. A change of value, culture or
 * decimal places rewrites the text, but the value isn't rounded to what is shown.
 */
#include "ui/controls/zahlen/NumericUpDown.h"

#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"
#include "basis/zahlen/Zahlformat.h"
#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/rollen/RangeBaseAutomationPeer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

/// The number as it is written, besides the range.
class NumericUpDownAutomationPeer final : public RangeBaseAutomationPeer, public Provider::IValueProvider {
    TERVAN_KLASSE(NumericUpDownAutomationPeer, RangeBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit NumericUpDownAutomationPeer(Controls::NumericUpDown& owner) : RangeBaseAutomationPeer(owner) {}

    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Value ? this : RangeBaseAutomationPeer::GetPattern(muster);
    }
    // The text is rounded as in the field: with two decimal places, 12.345 reads as 12,35 in
    // German.
    std::u16string ValueText() const override { return Feld().Formatiert(Value()); }
    bool IsTextReadOnly() const override { return !Feld().IsEnabled(); }
    void SetValueText(std::u16string_view text) override {
        // The check for a disabled control comes first, so that error wins even when the text is
        // no number. The text is then read in the control's culture, and the number goes to the
        // peer's own SetValue, not through the field.
        ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
        const auto zahl = LiesZahl<double>(text, Feld().Kultur());
        if (!zahl)
            throw ArgumentException(Verbinde(u"„", text, u"“ ist keine Zahl."), u"value");
        SetValue(*zahl);
    }

private:
    Controls::NumericUpDown& Feld() const { return static_cast<Controls::NumericUpDown&>(Owner()); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::Tastaturart;

// The count becomes part of the format, F0 to F15; a count outside that range fails the
// validation.
TERVAN_DEFINIERE(
    NumericUpDown, NachkommastellenProperty, .Changed = &NumericUpDown::StellenGeaendert,
    .Validate = [](int32_t stellen) { return stellen >= 0 && stellen <= 15; });

void NumericUpDown::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // the field has it
    MaximumProperty.OverrideMetadata(Klasse(), 100);
    SmallChangeProperty.OverrideMetadata(Klasse(), 1);
    LargeChangeProperty.OverrideMetadata(Klasse(), 10);
    KeyDownEvent.RegisterClassHandler(Klasse(), &NumericUpDown::BeiTaste);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &NumericUpDown::BeimKlick);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &NumericUpDown::BeimDruck, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &NumericUpDown::FokusVerloren, true);
}

void NumericUpDown::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Drehfeld);
    HoereMit();
}

Ref<Automation::Peers::AutomationPeer> NumericUpDown::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::NumericUpDownAutomationPeer>(*this);
}

TextBox* NumericUpDown::Feld() const { return GetTemplateChild<TextBox>(u"PART_Text"); }

void NumericUpDown::OnApplyTemplate() {
    GetTemplateChild<TextBox>(u"PART_Text", true);
    // A new template brings a new field, which has neither the text nor the fitting keyboard yet.
    StellenGeaendert();
}

// Keeps a pointer to the culture, not a copy, so the object must live for as long as the control
// uses it. A draft in the field gives way to the value in the new notation.
void NumericUpDown::SetKultur(const Tervan::Kultur& kultur) {
    PruefeZugriff();
    kultur_ = &kultur;
    ZeigeWert();
}

// The text ------------------------------------------------------------------------------------------

std::u16string NumericUpDown::Formatiert(double wert) const {
    return ZahlText(wert, u"F" + ZahlText(Nachkommastellen()), *kultur_);
}

// Does nothing while there is no field; OnApplyTemplate makes up for it.
void NumericUpDown::ZeigeWert() {
    if (auto* feld = Feld())
        feld->ZeigeText(Formatiert(Value()));
}

// Decimal places come before the sign: with 2 of them the keyboard is Dezimalzahl, even if Minimum
// is below 0. Without any, a negative Minimum leads to Zahl, and the rest to Ziffern.
void NumericUpDown::SetzeTastatur() {
    if (auto* feld = Feld())
        feld->SetValue(TextBoxBase::TastaturProperty,
                       Nachkommastellen() > 0 ? Tastaturart::Dezimalzahl
                       : Minimum() < 0        ? Tastaturart::Zahl
                                              : Tastaturart::Ziffern,
                       Vorrang::Theme);
}

void NumericUpDown::StellenGeaendert() {
    ZeigeWert();
    SetzeTastatur();
}

void NumericUpDown::OnValueChanged(double alt, double neu) {
    ZeigeWert();
    RangeBase::OnValueChanged(alt, neu);
}

void NumericUpDown::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    RangeBase::EigenschaftGeaendert(eigenschaft);
    // Minimum helps to choose the keyboard, so a new one must choose again.
    if (&eigenschaft == &MinimumProperty)
        SetzeTastatur();
}

/// What nobody has typed changes nothing: the field shows fewer digits than the value has.
void NumericUpDown::Uebernimm() {
    auto* feld = Feld();
    if (!feld || feld->Text() == Formatiert(Value()))
        return;
    const auto zahl = LiesZahl<double>(feld->Text(), *kultur_);
    if (zahl && IstEndlich(*zahl))
        SetValue(Begrenze(*zahl, Minimum(), Maximum()));
    // Needed even if the value stays the same and OnValueChanged doesn't come: 500 typed at a
    // value and Maximum of 100 turns back into 100, and unreadable text into the last number.
    ZeigeWert();
}

// Input -----------------------------------------------------------------------------------------------

void NumericUpDown::BeiTaste(Eingabe::KeyEventArgs& e) {
    double weite = 0;
    switch (e.Key) {
    case Key::Enter:
        break;
    case Key::Up:
        weite = SmallChange();
        break;
    case Key::Down:
        weite = -SmallChange();
        break;
    case Key::PageUp:
        weite = LargeChange();
        break;
    case Key::PageDown:
        weite = -LargeChange();
        break;
    default:
        return;
    }
    // With a modifier held, the key is neither handled nor does it commit the draft.
    if (e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    e.Handled = true;
    Uebernimm();
    // 0 stands for Enter, which commits without a step.
    if (weite != 0)
        Schritt(weite);
}

void NumericUpDown::BeimKlick(RoutedEventArgs& e) {
    const bool hoch = e.Source == GetTemplateChild<ButtonBase>(u"PART_Hoch");
    // Clicks from elsewhere stay unhandled.
    if (!hoch && e.Source != GetTemplateChild<ButtonBase>(u"PART_Runter"))
        return;
    e.Handled = true;
    Uebernimm();
    Schritt(hoch ? SmallChange() : -SmallChange());
}

/// Who presses an arrow types here, too. A finger doesn't: that would open the keyboard on the screen.
void NumericUpDown::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (auto* feld = Feld(); feld && Enthaelt(e.Source) && e.ZeigerArt != Eingabe::ZeigerArt::Touch)
        feld->Focus();
}

void NumericUpDown::FokusVerloren(RoutedEventArgs& e) {
    // The null check keeps a missing field from matching a missing source.
    if (e.Source && e.Source == Feld())
        Uebernimm();
}

} // namespace Tervan::UI::Controls
