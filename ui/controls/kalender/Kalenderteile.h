#pragma once

#include "basis/zahlen/DateTime.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/UniformGrid.h"

namespace Tervan::UI::Controls {

class Calendar;

/// A button that stands for a day, a month or a year. Without one it is hidden, but keeps its place.
class Kalenderzelle : public Button {
    TERVAN_KLASSE(Kalenderzelle, Button, u"Tervan.UI.Controls")

public:
    /// It belongs to the month or the decade before or after.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsInactive)

    /// Null once that is gone.
    Ref<Calendar> Kalender() const { return kalender_.Hole(); }
    /// The first day of what it stands for.
    std::optional<DateTime> Datum() const { return datum_; }
    /// From 0 on, row by row.
    const int32_t Zelle;

protected:
    Kalenderzelle(Calendar& kalender, int32_t zelle);
    void Aufbau() override;

private:
    friend class Calendar;
    static void RichteKlasseEin();
    void SetzeDatum(std::optional<DateTime> datum);

    const Schwach<Calendar> kalender_;
    const Ref<Zelltext> text_;
    std::optional<DateTime> datum_;
};

/// A day in a calendar.
class CalendarDayButton final : public Kalenderzelle {
    TERVAN_KLASSE(CalendarDayButton, Kalenderzelle, u"Tervan.UI.Controls")

public:
    CalendarDayButton(Calendar& kalender, int32_t block, int32_t zelle)
        : Kalenderzelle(kalender, zelle), Block(block) {}

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsToday)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsBlackedOut)
    /// The pointer is selecting a range in which it lies.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsHighlighted)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsBolded)

    /// Which of the months that are shown has it.
    const int32_t Block;

    void OnClick() override;
    bool WirktBeimLoslassen() const override { return false; } // the calendar selects with the press

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class Calendar;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

/// A month of the year that a calendar shows, or a year of the decade.
class CalendarButton final : public Kalenderzelle {
    TERVAN_KLASSE(CalendarButton, Kalenderzelle, u"Tervan.UI.Controls")

public:
    CalendarButton(Calendar& kalender, int32_t zelle) : Kalenderzelle(kalender, zelle) {}

    TERVAN_LESBARE_EIGENSCHAFT(bool, HasSelectedDays)

    void OnClick() override;

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class Calendar;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

// For templates -----------------------------------------------------------------------------------

enum class Knopfart : uint8_t { Zurueck, Vor, Titel, Heute };
TERVAN_AUFZAEHLUNG(Knopfart, Zurueck, Vor, Titel, Heute)

/// Leads to other days.
class Kalenderknopf final : public Button {
    TERVAN_KLASSE(Kalenderknopf, Button, u"Tervan.UI.Controls")

public:
    Kalenderknopf(Calendar& kalender, Knopfart art, int32_t block)
        : Art(art), Block(block), kalender_(&kalender) {}
    Ref<Calendar> Kalender() const { return kalender_.Hole(); }
    const Knopfart Art;
    const int32_t Block;

    void OnClick() override;

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    const Schwach<Calendar> kalender_;
};

/// A week of the days.
class Kalenderzeile final : public Layout::UniformGrid {
    TERVAN_KLASSE(Kalenderzeile, Layout::UniformGrid, u"Tervan.UI.Controls")

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
};

/// What stands above the weeks, or above one day of each.
class Kalenderkopf final : public Zelltext {
    TERVAN_KLASSE(Kalenderkopf, Zelltext, u"Tervan.UI.Controls")

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
};

/// The days of a month, with the names of the days above them.
class Kalendergitter final : public Layout::StackPanel {
    TERVAN_KLASSE(Kalendergitter, Layout::StackPanel, u"Tervan.UI.Controls")

public:
    Kalendergitter(Calendar& kalender, int32_t block) : Block(block), kalender_(&kalender) {}
    Ref<Calendar> Kalender() const { return kalender_.Hole(); }
    const int32_t Block;

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    const Schwach<Calendar> kalender_;
};

/// The months of a year, or the years of a decade.
class Kalenderraster final : public Layout::UniformGrid {
    TERVAN_KLASSE(Kalenderraster, Layout::UniformGrid, u"Tervan.UI.Controls")

public:
    explicit Kalenderraster(Calendar& kalender) : kalender_(&kalender) {}
    Ref<Calendar> Kalender() const { return kalender_.Hole(); }

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    const Schwach<Calendar> kalender_;
};

/// One of the further months that a calendar shows.
class Kalendermonat final : public Control {
    TERVAN_KLASSE(Kalendermonat, Control, u"Tervan.UI.Controls")

public:
    Kalendermonat(Calendar& kalender, int32_t block) : Block(block), kalender_(&kalender) {}
    Ref<Calendar> Kalender() const { return kalender_.Hole(); }
    const int32_t Block;

protected:
    void OnApplyTemplate() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    const Schwach<Calendar> kalender_;
};

} // namespace Tervan::UI::Controls
