#pragma once

#include "ui/controls/systemansichten/MediaElement.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class RangeBase;
struct WertGeaendertArgs;

/// The buttons of a player, and where it is.
class MediaTransportControls : public Control {
    TERVAN_KLASSE(MediaTransportControls, Control, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<MediaElement>, Target)
    /// In seconds from the beginning.
    double Stelle() const;
    void SetStelle(double sekunden);
    /// "4:07" or "1:02:03".
    static std::u16string Zeit(TimeSpan zeit);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override { Aktualisiere(); }

private:
    static void RichteKlasseEin();
    void Wechsle(MediaElement* alt, MediaElement* neu);
    void Geaendert(MediaElement&) { Aktualisiere(); }
    void Aktualisiere();
    void SpieleOderPausiere(UIElement&, RoutedEventArgs&);
    void Stoppe(UIElement&, RoutedEventArgs&);
    void SchalteStumm(UIElement&, RoutedEventArgs&);
    void Geschoben(RangeBase&, const WertGeaendertArgs& e);

    bool aktualisiert_ = false; // the slider follows the medium, not the other way round
};

} // namespace Tervan::UI::Controls
