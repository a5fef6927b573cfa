#include "ui/controls/knoepfe/RepeatButton.h"

#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

namespace {

constexpr int32_t MaxDauer = 60'000;
constexpr int MaxKlicksJeBild = 4;

} // namespace

TERVAN_DEFINIERE(
    RepeatButton, DelayProperty, .DefaultValue = 400,
    .Validate = [](int32_t ms) { return ms >= 0 && ms <= MaxDauer; });
TERVAN_DEFINIERE(
    RepeatButton, IntervalProperty, .DefaultValue = 50,
    .Validate = [](int32_t ms) { return ms >= 1 && ms <= MaxDauer; });

void RepeatButton::RichteKlasseEin() {
    ClickModeProperty.OverrideMetadata(Klasse(), ClickMode::Press);
    for (const auto* ereignis : {&PointerPressedEvent, &PointerMovedEvent})
        ereignis->RegisterClassHandler(Klasse(), &RepeatButton::MerkeZeiger, true);
}

void RepeatButton::MerkeZeiger(Eingabe::PointerEventArgs& e) {
    if (&e.RoutedEvent() == &PointerPressedEvent)
        zeiger_ = {e.ZeigerId, e.ZeigerArt, e.Position, {ActualWidth(), ActualHeight()}};
    else if (e.ZeigerId == zeiger_.Id)
        zeiger_.Ort = e.Position;
}

/// What the clicks change may take a part of the button away from under a pointer that rests, as the thumb of
/// a scroll bar does. One that only moves is still meant: beside a number that gets wider, it does so by
/// itself.
bool RepeatButton::HatZeigerVerloren() const {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Fang(zeiger_.Id) == this &&
           zeiger_.Knopf != Size{ActualWidth(), ActualHeight()} &&
           !ImKlickbereich(Eingabe::VomFensterIn(*this, zeiger_.Ort), zeiger_.Art);
}

void RepeatButton::OnIsPressedChanged(bool gedrueckt) {
    if (gedrueckt)
        Starte();
    else
        laeuft_ = false;
}

void RepeatButton::Starte() {
    laeuft_ = true;
    faellig_ = std::nullopt;
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->MeldeAnimation(*this);
}

bool RepeatButton::Takt(int64_t zeit) {
    if (HatZeigerVerloren())
        SetzeGedrueckt(false);
    if (!IsPressed() || !laeuft_)
        return laeuft_ = false;
    if (!faellig_) {
        faellig_ = zeit + Delay();
        return true;
    }
    // A handler may end the press, or begin another one.
    for (int i = 0; i < MaxKlicksJeBild && IsPressed() && faellig_ && zeit >= *faellig_; i++) {
        *faellig_ += Interval();
        if (IsEnabled())
            OnClick();
    }
    if (faellig_ && zeit >= *faellig_)
        faellig_ = zeit + Interval(); // what was missed stays so
    return IsPressed();
}

/// A failure that nobody takes ends the repetition, until the next click.
void RepeatButton::OnClick() {
    SignalArgs::Bereich bereich;
    try {
        ButtonBase::OnClick();
    } catch (...) {
        if (!Anwendung::MeldeAusnahme(std::current_exception())) {
            laeuft_ = false;
            throw;
        }
    }
    if (!laeuft_ && IsPressed())
        Starte();
}

} // namespace Tervan::UI::Controls
