/*
 * Drives a system media view from the element's properties and turns the view's events into a
 * state and events of its own. Verbunden takes the view, passes on the settings and opens the
 * source; from then on the view's reports and the calls to Play, Pause and Stop move the state.
 * Without a view these calls do nothing. While a medium opens or plays, Takt polls the view and
 * reports the position.
 */
#include "ui/controls/systemansichten/MediaElement.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

using enum MediaElementState;

namespace {

/// NaN and the like count as not set.
template <int Promille, int Unten, int Oben>
double Erlaubt(double wert) {
    // The limits are thousandths: with <1000, 100, 4000> a 7 becomes 4, while NaN and infinity
    // both become the default 1.
    return std::isfinite(wert) ? Begrenze(wert, Unten / 1000.0, Oben / 1000.0) : Promille / 1000.0;
}

} // namespace

TERVAN_DEFINIERE(MediaElement, SourceProperty, .Changed = &MediaElement::Oeffne);
TERVAN_DEFINIERE(MediaElement, AutoPlayProperty, .DefaultValue = true);
TERVAN_DEFINIERE(MediaElement, IsLoopingProperty, .Changed = &MediaElement::WiedergabeGeaendert);
TERVAN_DEFINIERE(MediaElement, VolumeProperty, .DefaultValue = 0.5,
                 .Changed = &MediaElement::WiedergabeGeaendert, .Coerce = &Erlaubt<500, 0, 1000>);
TERVAN_DEFINIERE(MediaElement, IsMutedProperty, .Changed = &MediaElement::WiedergabeGeaendert);
TERVAN_DEFINIERE(MediaElement, SpeedRatioProperty, .DefaultValue = 1,
                 .Changed = &MediaElement::WiedergabeGeaendert, .Coerce = &Erlaubt<1000, 100, 4000>);
TERVAN_DEFINIERE(MediaElement, StretchProperty, .Changed = &MediaElement::WiedergabeGeaendert,
                 .Validate = IstMitglied<Medienfuellung>);

void MediaElement::Aufbau() {
    NativeControlHost::Aufbau();
    SetValue(FlowDirectionProperty, UI::FlowDirection::LeftToRight,
             Vorrang::Theme); // films are never mirrored
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    Automation().SetName(u"Medien");
}

// The view ------------------------------------------------------------------------------------------------

void MediaElement::Verbunden(Dienste::Systemansicht& ansicht) {
    // A view of another kind leaves ansicht_ null, and the element then behaves as if it had none.
    ansicht_ = Als<Dienste::Medienansicht>(&ansicht);
    if (!ansicht_)
        return;
    ansicht_->Geoeffnet += {this, &MediaElement::BeiGeoeffnet};
    ansicht_->Ende += {this, &MediaElement::BeiEnde};
    ansicht_->Fehler += {this, &MediaElement::BeiFehler};
    // Changes made while there was no view never reached one, so both are caught up on here. The
    // settings go first, so that the medium opens with them.
    WiedergabeGeaendert();
    Oeffne();
}

void MediaElement::Getrennt(Dienste::Systemansicht&) {
    // Emptied before the state changes, so a listener that calls Play from there finds no view to
    // start.
    const auto ansicht = std::exchange(ansicht_, nullptr);
    if (!ansicht)
        return;
    ansicht->Geoeffnet -= {this, &MediaElement::BeiGeoeffnet};
    ansicht->Ende -= {this, &MediaElement::BeiEnde};
    ansicht->Fehler -= {this, &MediaElement::BeiFehler};
    SetzeZustand(Geschlossen);
}

void MediaElement::WiedergabeGeaendert() {
    if (ansicht_)
        ansicht_->Setze({.Lautstaerke = Volume(),
                         .Stumm = IsMuted(),
                         .Tempo = SpeedRatio(),
                         .Endlos = IsLooping(),
                         .Fuellung = Stretch()});
}

void MediaElement::Oeffne() {
    if (!ansicht_)
        return;
    if (Source().empty()) {
        ansicht_->Stoppe();
        return SetzeZustand(Geschlossen);
    }
    // Set before the view is asked: if it reports from inside Oeffne, that newer state is not
    // overwritten.
    SetzeZustand(Oeffnet);
    ansicht_->Oeffne(Source());
}

void MediaElement::BeiGeoeffnet() {
    // Play needs an open medium, so Pausiert comes first even with AutoPlay. AutoPlay is read
    // after the event, so a listener can still switch it off.
    SetzeZustand(Pausiert);
    MediaOpened(*this);
    if (AutoPlay())
        Play();
}

void MediaElement::BeiEnde() {
    SetzeZustand(Gestoppt);
    MediaEnded(*this);
}

void MediaElement::BeiFehler(const std::u16string& meldung) {
    SetzeZustand(Fehlgeschlagen);
    MediaFailed(*this, meldung);
}

std::optional<TimeSpan> MediaElement::NaturalDuration() const {
    return ansicht_ ? ansicht_->Dauer() : std::nullopt;
}

// Playing ---------------------------------------------------------------------------------------------------

void MediaElement::SetzeZustand(MediaElementState zustand) {
    if (std::exchange(zustand_, zustand) == zustand)
        return;
    CurrentStateChanged(*this);
    // Laeuft is asked after the event, because a listener may have changed the state again.
    if (auto* eingabe = Laeuft() ? Eingabe::EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->MeldeAnimation(*this);
}

/// There is a medium that can be played.
bool MediaElement::IstOffen() const {
    // Gestoppt counts as open, so Play works again after the end.
    return ansicht_ && (zustand_ == Spielt || zustand_ == Pausiert || zustand_ == Gestoppt);
}

void MediaElement::Play() {
    if (!IstOffen())
        return;
    ansicht_->Spiele();
    SetzeZustand(Spielt);
}

void MediaElement::Pause() {
    if (!ansicht_ || zustand_ != Spielt)
        return;
    ansicht_->Pausiere();
    SetzeZustand(Pausiert);
}

void MediaElement::Stop() {
    if (!IstOffen())
        return;
    ansicht_->Stoppe();
    SetzeZustand(Gestoppt);
    // Takt reports positions only while playing, so the jump is told here.
    MeldeStelle();
}

void MediaElement::SetPosition(TimeSpan position) {
    if (!ansicht_)
        return;
    // Negative positions become zero. The upper limit holds only once the duration is known: of 10
    // minutes, 11 become 10.
    position = std::max(position, TimeSpan());
    if (const auto dauer = ansicht_->Dauer())
        position = std::min(position, *dauer);
    ansicht_->SetzePosition(position);
    MeldeStelle();
}

void MediaElement::MeldeStelle() {
    // Remembered first, so that Takt does not report the same position again.
    gemeldet_ = Position();
    PositionChanged(*this);
}

bool MediaElement::Takt(int64_t) {
    // The local reference keeps the view alive through Pruefe, even if ansicht_ is emptied
    // meanwhile. State and view are read anew below for that reason.
    if (const auto ansicht = ansicht_; ansicht && Laeuft()) // else it would still open what is closed by now
        ansicht->Pruefe();
    if (zustand_ == Spielt && Position() != gemeldet_)
        MeldeStelle();
    return ansicht_ && Laeuft();
}

} // namespace Tervan::UI::Controls
