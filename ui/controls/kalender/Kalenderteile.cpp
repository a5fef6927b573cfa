/*
 * Implements the buttons and month parts that a calendar is made of. They decide little
 * themselves: a click goes to the calendar, held by a weak reference, and then to the base class.
 * Kalenderzelle is the common base of days, months and years and keeps their text and date. A
 * further month has the calendar build and refresh it once its template is there.
 */
#include "ui/controls/kalender/Kalenderteile.h"

#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

// Days, months, years --------------------------------------------------------------------------------

TERVAN_DEFINIERE(Kalenderzelle, IsInactivePropertyKey);

Kalenderzelle::Kalenderzelle(Calendar& kalender, int32_t zelle)
    : Zelle(zelle), kalender_(&kalender), text_(Neu<Zelltext>()) {}

void Kalenderzelle::RichteKlasseEin() {
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the calendar chooses one
}

void Kalenderzelle::Aufbau() {
    // The base class is set up first, then the one text that stays the content for the cell's
    // whole life.
    Button::Aufbau();
    text_->SetTextAlignment(Media::TextAusrichtung::Mitte);
    SetContent(text_);
}

void Kalenderzelle::SetzeDatum(std::optional<DateTime> datum) {
    datum_ = datum;
    SetVisibility(Themes::WennSichtbar(datum.has_value(), Visibility::Hidden));
}

TERVAN_DEFINIERE(CalendarDayButton, IsTodayPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsSelectedPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsBlackedOutPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsHighlightedPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsBoldedPropertyKey);

void CalendarDayButton::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void CalendarDayButton::OnClick() {
    // Lives until the end of the method and so spans both the calendar's work and the base class's
    // click. If the calendar is gone, only the latter happens.
    SignalArgs::Bereich bereich;
    if (const auto kalender = Kalender())
        kalender->TagGeklickt(*this);
    Button::OnClick();
}

TERVAN_DEFINIERE(CalendarButton, HasSelectedDaysPropertyKey);

void CalendarButton::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void CalendarButton::OnClick() {
    SignalArgs::Bereich bereich;
    if (const auto kalender = Kalender())
        kalender->KnopfGeklickt(*this);
    Button::OnClick();
}

// Other parts ------------------------------------------------------------------------------------------

void Kalenderknopf::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void Kalenderknopf::OnClick() {
    SignalArgs::Bereich bereich;
    if (const auto kalender = Kalender())
        kalender->KopfGeklickt(*this);
    Button::OnClick();
}

void Kalendermonat::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void Kalendermonat::OnApplyTemplate() {
    if (const auto kalender = Kalender()) {
        // The block has to be built before the refresh, which can then fill its new cells too.
        kalender->BaueBlock(*this, Block);
        kalender->Aktualisiere();
    }
}

} // namespace Tervan::UI::Controls
