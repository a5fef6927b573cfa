#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

enum class SpinDirection : uint8_t { Increase, Decrease };
TERVAN_AUFZAEHLUNG(SpinDirection, Increase, Decrease)

enum class ValidSpinDirections : uint8_t { None = 0, Increase = 1, Decrease = 2 };
TERVAN_FLAGGEN(ValidSpinDirections, None, Increase, Decrease)

enum class Location : uint8_t { Left, Right };
TERVAN_AUFZAEHLUNG(Location, Left, Right)

class SpinEventArgs;

/// Base of what asks somebody else to go one step up or down.
class Spinner : public ContentControl {
    TERVAN_KLASSE(Spinner, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Spin)

public:
    static const RoutedEvent<SpinEventArgs> SpinEvent;
    /// What is possible now.
    TERVAN_EIGENSCHAFT(ValidSpinDirections, ValidSpinDirection)

protected:
    virtual void OnValidSpinDirectionChanged() {}
    /// False when that way is closed.
    bool Drehe(SpinDirection richtung, bool perRad);
};

class SpinEventArgs : public RoutedEventArgs {
public:
    SpinEventArgs(SpinDirection richtung, bool perRad)
        : RoutedEventArgs(Spinner::SpinEvent, Abgeleitet()), Direction(richtung), UsingMouse(perRad) {}

    const SpinDirection Direction;
    /// The step came from the wheel.
    const bool UsingMouse;
};

/// Content with two buttons beside it. The arrow keys and, with the focus inside,
/// the wheel do the same.
class ButtonSpinner : public Spinner {
    TERVAN_KLASSE(ButtonSpinner, Spinner, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, AllowSpin)
    TERVAN_EIGENSCHAFT(bool, ShowButtonSpinner)
    TERVAN_EIGENSCHAFT(Location, ButtonSpinnerLocation)

    // Themes may place the buttons at both ends of the content, or above each other instead of side by side.
    static constexpr RessourcenSchluessel<bool> Geteilt{u"Theme.DrehknopfGeteilt"},
        Uebereinander{u"Theme.DrehknopfUebereinander"};

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void OnValidSpinDirectionChanged() override { SperreKnoepfe(); }

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void SperreKnoepfe();
    void BeimKlick(RoutedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);
};

} // namespace Tervan::UI::Controls
