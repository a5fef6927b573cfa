#pragma once

#include "ui/controls/zeitfelder/Datumsfeld.h"

namespace Tervan::UI::Controls {

class Segmentfeld;
class ToggleButton;
class Zeitklappe;

/// A field for a date with its time, or for one of the two, typed piece by piece. A calendar and drums drop
/// down, or two buttons turn the part that is marked.
class DateTimePicker : public Datumsfeld {
    TERVAN_KLASSE(DateTimePicker, Datumsfeld, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ValueChanged)

public:
    using Datumsfeld::SetValue;
    TERVAN_EIGENSCHAFT(DateTime, Value)
    TERVAN_EIGENSCHAFT(DateTime, MinDate)
    TERVAN_EIGENSCHAFT(DateTime, MaxDate)
    Ereignis<DateTimePicker&> ValueChanged;

    /// What can be typed, such as "dd.MM.yyyy HH:mm"; empty: the short date of the culture.
    TERVAN_EIGENSCHAFT(std::u16string, Muster)
    /// Two buttons, and nothing drops down.
    TERVAN_EIGENSCHAFT(bool, ShowUpDown)
    /// The user can say that there is no value; Checked tells.
    TERVAN_EIGENSCHAFT(bool, ShowCheckBox)
    TERVAN_EIGENSCHAFT(bool, Checked)
    TERVAN_LESBARE_EIGENSCHAFT(bool, SegmentFokus)
    /// There is a value that can be typed.
    bool IstOffen() const { return !ShowCheckBox() || Checked(); }

    std::u16string Text() const;
    /// False for a text that is neither a date nor a time.
    bool LiesText(std::u16string_view text);

    /// For templates: calendar and drums on the given surface.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche);

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    UIElement* Feld() const override;
    std::u16string Knopfname() const override;
    void FormatGeaendert() override;
    void BereiteKlappe() override;
    void Aufgeklappt() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    std::u16string GeltendesMuster() const;
    DateTime BegrenzeWert(DateTime wert) const;
    void GrenzeGeaendert();
    void WertGeaendert();
    void HakenGeaendert();
    void ZeigeWert();
    void Getippt(Segmentfeld& feld);
    void Uebernommen(std::optional<DateTime> tag, TimeSpan zeit);
    void Abgebrochen() { SetIsDropDownOpen(false); }
    void Geklickt(RoutedEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);

    Ref<Segmentfeld> segmente_;
    Ref<ToggleButton> haken_;
    Ref<Zeitklappe> klappe_;
    bool schreibt_ = false; // the picker itself writes into the field
};

} // namespace Tervan::UI::Controls
