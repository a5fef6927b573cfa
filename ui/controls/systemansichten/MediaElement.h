#pragma once

#include "ui/controls/systemansichten/NativeControlHost.h"

namespace Tervan::UI::Controls {

using Dienste::Medienfuellung;

enum class MediaElementState : uint8_t {
    Geschlossen, // there is no medium, or nothing that could play it
    Oeffnet,
    Spielt,
    Pausiert,
    Gestoppt,
    Fehlgeschlagen,
};
TERVAN_AUFZAEHLUNG(MediaElementState, Geschlossen, Oeffnet, Spielt, Pausiert, Gestoppt, Fehlgeschlagen)

/// Plays films and sounds. MediaTransportControls are the buttons for that.
class MediaElement : public NativeControlHost, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(MediaElement, NativeControlHost, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(MediaOpened)

public:
    /// The address of the medium.
    TERVAN_EIGENSCHAFT(std::u16string, Source)
    TERVAN_EIGENSCHAFT(bool, AutoPlay)
    TERVAN_EIGENSCHAFT(bool, IsLooping)
    /// From 0 to 1.
    TERVAN_EIGENSCHAFT(double, Volume)
    TERVAN_EIGENSCHAFT(bool, IsMuted)
    /// From 0.1 to 4.
    TERVAN_EIGENSCHAFT(double, SpeedRatio)
    TERVAN_EIGENSCHAFT(Medienfuellung, Stretch)

    // Each does nothing in a state that it doesn't fit.
    void Play();
    void Pause();
    void Stop();

    MediaElementState CurrentState() const { return zustand_; }
    TimeSpan Position() const { return ansicht_ ? ansicht_->Position() : TimeSpan(); }
    void SetPosition(TimeSpan position);
    /// Known once the medium is open.
    std::optional<TimeSpan> NaturalDuration() const;

    Ereignis<MediaElement&> MediaOpened, MediaEnded, PositionChanged, CurrentStateChanged;
    Ereignis<MediaElement&, const std::u16string&> MediaFailed;

    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    Dienste::Systemansichtsart Art() const override { return Dienste::Systemansichtsart::Medien; }
    void Verbunden(Dienste::Systemansicht& ansicht) override;
    void Getrennt(Dienste::Systemansicht& ansicht) override;

private:
    bool IstOffen() const;
    bool Laeuft() const {
        return zustand_ == MediaElementState::Oeffnet || zustand_ == MediaElementState::Spielt;
    }
    void SetzeZustand(MediaElementState zustand);
    void MeldeStelle();
    void Oeffne();
    void WiedergabeGeaendert();
    void BeiGeoeffnet();
    void BeiEnde();
    void BeiFehler(const std::u16string& meldung);

    Ref<Dienste::Medienansicht> ansicht_;
    MediaElementState zustand_ = MediaElementState::Geschlossen;
    TimeSpan gemeldet_; // the position that was told last
};

} // namespace Tervan::UI::Controls
