#pragma once

#include "basis/zahlen/TimeSpan.h"
#include "ui/controls/ansichten/Ablauf.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class ContentPresenter;

enum class UebergangsArt : uint8_t {
    Keiner,
    Ueberblenden,
    Schieben,      // the new content pushes the old one out
    GeteilteAchse, // a short way in the same direction, while one fades into the other
};
TERVAN_AUFZAEHLUNG(UebergangsArt, Keiner, Ueberblenden, Schieben, GeteilteAchse)

/// Where the old content goes.
enum class UebergangsRichtung : uint8_t { Links, Rechts, Oben, Unten };
TERVAN_AUFZAEHLUNG(UebergangsRichtung, Links, Rechts, Oben, Unten)

/// Shows how one content gives way to the next.
class TransitioningContentControl : public ContentControl, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(TransitioningContentControl, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(UebergangBeendet)

public:
    TERVAN_EIGENSCHAFT(UebergangsArt, Uebergang)
    TERVAN_EIGENSCHAFT(UebergangsRichtung, Richtung)
    /// Goes in the opposite direction.
    TERVAN_EIGENSCHAFT(bool, IsTransitionReversed)
    /// Up to a minute.
    TERVAN_EIGENSCHAFT(TimeSpan, Dauer)
    static const RoutedEvent<RoutedEventArgs> UebergangBeendetEvent;

    bool Takt(int64_t zeit) override;

protected:
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void OnContentChanged(Objekt* neu) override;

private:
    void Stelle(double p);
    void Beende(bool melden);

    Ref<ContentPresenter> aktueller_, anderer_; // they take turns
    Ablauf ablauf_;
    UebergangsArt art_ = UebergangsArt::Keiner; // of the running transition
    Point richtung_;
};

} // namespace Tervan::UI::Controls
