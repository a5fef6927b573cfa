#include "ui/controls/kalender/Kalenderteile.h"

#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(CalendarDayButton, IsTodayPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsSelectedPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsInactivePropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsBlackedOutPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsHighlightedPropertyKey);
TERVAN_DEFINIERE(CalendarDayButton, IsBoldedPropertyKey);
TERVAN_DEFINIERE(CalendarButton, IsInactivePropertyKey);
TERVAN_DEFINIERE(CalendarButton, HasSelectedDaysPropertyKey);

static Ref<Zelltext> Mitte() {
    auto text = Neu<Zelltext>();
    text->SetTextAlignment(Media::TextAusrichtung::Mitte);
    return text;
}

CalendarDayButton::CalendarDayButton(Calendar& kalender, int32_t block, int32_t zelle)
    : Block(block), Zelle(zelle), kalender_(&kalender), text_(Mitte()) {}

void CalendarDayButton::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the calendar chooses one
}

void CalendarDayButton::Aufbau() {
    Button::Aufbau();
    SetContent(text_);
}

void CalendarDayButton::OnClick() {
    if (const auto kalender = Kalender())
        kalender->TagGeklickt(*this);
    Button::OnClick();
}

CalendarButton::CalendarButton(Calendar& kalender, int32_t zelle)
    : Zelle(zelle), kalender_(&kalender), text_(Mitte()) {}

void CalendarButton::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void CalendarButton::Aufbau() {
    Button::Aufbau();
    SetContent(text_);
}

void CalendarButton::OnClick() {
    if (const auto kalender = Kalender())
        kalender->KnopfGeklickt(*this);
    Button::OnClick();
}

void Kalenderknopf::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void Kalenderknopf::OnClick() {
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
        kalender->BaueBlock(*this, Block);
        kalender->Aktualisiere();
    }
}

} // namespace Tervan::UI::Controls
