#pragma once

#include "ui/controls/zeitfelder/Datumsfeld.h"

namespace Tervan::UI::Controls {

class Segmentfeld;
class Zeitklappe;

struct TimePickerSelectedValueChangedEventArgs {
    const std::optional<TimeSpan> AlteZeit, NeueZeit;
};

/// A field for a time of day, typed or chosen on drums.
class TimePicker : public Datumsfeld {
    TERVAN_KLASSE(TimePicker, Datumsfeld, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SelectedTimeChanged)

public:
    // Their setters fail for other values. --------------------------------------------------------

    static const TervanProperty<std::optional<TimeSpan>> SelectedTimeProperty;
    std::optional<TimeSpan> SelectedTime() const { return GetValue(SelectedTimeProperty); }
    void SetSelectedTime(std::optional<TimeSpan> zeit);
    static const TervanProperty<std::u16string> ClockIdentifierProperty;
    /// "12HourClock" or "24HourClock"; by default that of the culture.
    std::u16string ClockIdentifier() const;
    void SetClockIdentifier(std::u16string_view uhr);
    static const TervanProperty<int32_t> MinuteIncrementProperty;
    int32_t MinuteIncrement() const { return GetValue(MinuteIncrementProperty); }
    void SetMinuteIncrement(int32_t schritt);

    TERVAN_EIGENSCHAFT(bool, UseSeconds)
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    TERVAN_LESBARE_EIGENSCHAFT(bool, SegmentFokus)
    Ereignis<const TimePickerSelectedValueChangedEventArgs&> SelectedTimeChanged;

    std::u16string Text() const;
    /// False for a text that is no time; an empty one takes the time away.
    bool LiesText(std::u16string_view text);

    /// For templates: the drums on the given surface.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche);

protected:
    void OnApplyTemplate() override;
    UIElement* Feld() const override;
    std::u16string Knopfname() const override;
    void FormatGeaendert() override;
    void Aufgeklappt() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    bool IstZwoelf() const { return ClockIdentifier() == u"12HourClock"; }
    Ref<Controls::Kalenderformat> Segmentformat() const;
    std::u16string Muster() const;
    void ZeitGeaendert(std::optional<TimeSpan> alt, std::optional<TimeSpan> neu);
    void ZeigeWert();
    void StelleKlappe();
    void Getippt(Segmentfeld& feld);
    void Uebernommen(std::optional<DateTime> tag, TimeSpan zeit);
    void Abgebrochen() { SetIsDropDownOpen(false); }
    void BeimFokus(RoutedEventArgs& e);

    Ref<Segmentfeld> segmente_;
    Ref<Zeitklappe> klappe_;
    bool schreibt_ = false; // the picker itself writes into the field
};

} // namespace Tervan::UI::Controls
