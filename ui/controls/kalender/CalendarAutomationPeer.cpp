/*
 * Describes the calendar, its grids, its buttons and their cells to assistive programs. The
 * factory methods at the end give each element its peer; the peers store nothing and read the
 * element, and through Kalender() the calendar, at every call. Names, week numbers and the
 * selection thus come from the calendar, while requests go the other way, to a button's OnClick()
 * or the calendar's Waehle and WaehleAb. Kalender() can be null, so a peer tests it before it
 * calls the calendar, and otherwise falls back to an empty text, the base class or doing nothing.
 */
#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/kalender/Kalenderteile.h"
#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Automation::Peers {

using Controls::CalendarButton;
using Controls::CalendarDayButton;
using Controls::CalendarMode;
using Controls::CalendarSelectionMode;
using Controls::Standardtext;
using Controls::Standardtexte;

// The selection container to which the day peers point with their SelectionContainer().
class CalendarAutomationPeer final : public PeerFuer<Controls::Calendar, Provider::ISelectionProvider> {
    TERVAN_KLASSE(CalendarAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    // A name from the base class wins; only if that is empty does the period shown stand in for
    // it.
    std::u16string GetName() const override {
        const std::u16string name = PeerFuer::GetName();
        return name.empty() ? Element().Zeitraum() : name;
    }
    // True for the two range modes alone; any other mode counts as single selection.
    bool CanSelectMultiple() const override {
        const auto modus = Element().SelectionMode();
        return modus == CalendarSelectionMode::SingleRange || modus == CalendarSelectionMode::MultipleRange;
    }
    // The selection may become empty: SelectedDate is optional, and RemoveFromSelection() doesn't
    // ask whether another day remains.
    bool IsSelectionRequired() const override { return false; }
    std::vector<UIElement*> GetSelection() const override { return Element().GewaehlteKnoepfe(); }
};

/// The days of a month, or the months or years to choose from.
template <typename T>
class GitterAutomationPeer : public PeerFuer<T, Provider::IGridProvider> {
public:
    using PeerFuer<T, Provider::IGridProvider>::PeerFuer;
    // Table isn't among the providers passed to PeerFuer, so it is answered here with the same
    // object that serves as the grid. Other patterns are left to the base class.
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Table ? this
                                                 : PeerFuer<T, Provider::IGridProvider>::GetPattern(muster);
    }
    AutomationRolle GetRolle() const override { return AutomationRolle::Tabelle; }
    std::u16string GetName() const override {
        const auto kalender = this->Element().Kalender();
        return kalender ? kalender->Monatstitel(Block()) : u"";
    }
    // A month has 6 * 7 = 42 cells, the choice of months or years 3 * 4 = 12. The cell peers
    // divide by the same 7 and 4, so these numbers have to change together.
    int32_t RowCount() const override { return istMonat ? 6 : 3; }
    int32_t ColumnCount() const override { return istMonat ? 7 : 4; }

private:
    static constexpr bool istMonat = std::is_same_v<T, Controls::Kalendergitter>;
    // The branch has to be `if constexpr`: for a Kalenderraster the first one is discarded, so
    // that type needs no Block member. It takes the title of block 0.
    int32_t Block() const {
        if constexpr (istMonat)
            return this->Element().Block;
        else
            return 0;
    }
};
class KalendergitterPeer final : public GitterAutomationPeer<Controls::Kalendergitter> {
    TERVAN_KLASSE(KalendergitterPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")
    using GitterAutomationPeer::GitterAutomationPeer;

public:
    explicit KalendergitterPeer(Controls::Kalendergitter& gitter) : GitterAutomationPeer(gitter) {}
};
class KalenderrasterAutomationPeer final : public GitterAutomationPeer<Controls::Kalenderraster> {
    TERVAN_KLASSE(KalenderrasterAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit KalenderrasterAutomationPeer(Controls::Kalenderraster& raster) : GitterAutomationPeer(raster) {}
};

/// Tells the place of a week or a head among those that can be seen.
class KalenderplatzPeer final : public UIElementAutomationPeer {
    TERVAN_KLASSE(KalenderplatzPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;
    int32_t GetPositionInSet() const override { return ZaehleBis(&Owner()); }
    int32_t GetSizeOfSet() const override { return ZaehleBis(nullptr); }

private:
    // Counts the visible siblings up to and including `letzter`, which makes positions start at 1.
    // Null matches no child, so the loop runs to the end and gives the size of the set. If the
    // second of four children is hidden, the third has position 2 of 3. Without a visual parent
    // both are 0.
    int32_t ZaehleBis(const Visual* letzter) const {
        int32_t anzahl = 0;
        if (const auto* reihe = Owner().VisualParent())
            for (const Visual& element : reihe->Kinder()) {
                anzahl += element.Visibility() == Visibility::Visible;
                if (&element == letzter)
                    break;
            }
        return anzahl;
    }
};

class KalenderknopfPeer final : public ButtonBaseAutomationPeer {
    TERVAN_KLASSE(KalenderknopfPeer, ButtonBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit KalenderknopfPeer(Controls::Kalenderknopf& knopf) : ButtonBaseAutomationPeer(knopf) {}
    // The calendar names its buttons by kind and block, except the one for today, which keeps the
    // name from the base class, as does a button without a calendar.
    std::u16string GetName() const override {
        const auto kalender = Knopf().Kalender();
        return kalender && Knopf().Art != Controls::Knopfart::Heute
                   ? kalender->Knopfname(Knopf().Art, Knopf().Block)
                   : ButtonBaseAutomationPeer::GetName();
    }
    std::u16string GetHelpText() const override {
        return Knopf().Art == Controls::Knopfart::Titel ? Standardtexte::Text(Standardtext::AnsichtWechseln)
                                                        : ButtonBaseAutomationPeer::GetHelpText();
    }

private:
    // The cast holds because the only constructor takes a Kalenderknopf.
    Controls::Kalenderknopf& Knopf() const { return static_cast<Controls::Kalenderknopf&>(Owner()); }
};

// A day is a cell of the grid, an item of the selection and a button in one. Invoking and
// selecting pass through Waehlbarer(), which refuses days that can't be chosen; removing doesn't.
class CalendarDayButtonAutomationPeer final
    : public PeerFuer<CalendarDayButton, Provider::IInvokeProvider, Provider::IGridItemProvider,
                      Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(CalendarDayButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::TableItem ? this : PeerFuer::GetPattern(muster);
    }
    AutomationRolle GetRolle() const override { return AutomationRolle::Tabellenzelle; }
    // A cell may have no date; its name is then empty. Otherwise it is the long date in the format
    // that applies to the calendar, so that it tells more than the number of the day.
    std::u16string GetName() const override {
        const auto kalender = Element().Kalender();
        if (!kalender || !Element().Datum())
            return {};
        const auto format = kalender->GeltendesFormat();
        return format->Formatiere(*Element().Datum(), (*format)->LangesDatum);
    }
    // Collects what the name doesn't say, in fixed order and separated by commas: today, not
    // available, week number. `fuege` puts the comma before a part only if there is text already,
    // so any of the three may be missing.
    std::u16string GetHelpText() const override {
        const auto kalender = Element().Kalender();
        std::u16string text;
        auto fuege = [&](std::u16string_view teil) { text.append(text.empty() ? u"" : u", ").append(teil); };
        if (Element().IsToday())
            fuege(Standardtexte::Text(Standardtext::Heute));
        if (Element().IsBlackedOut())
            fuege(Standardtexte::Text(Standardtext::NichtVerfuegbar));
        // The week belongs to the row of the cell, hence Row() together with the block. It is told
        // only if the calendar shows week numbers.
        if (kalender && kalender->ShowWeekNumbers())
            fuege(Verbinde(Standardtexte::Text(Standardtext::Kalenderwoche), u" ",
                           kalender->Wochennummer(Element().Block, Row())));
        return text;
    }
    AutomationZustand GetZustand() const override {
        return PeerFuer::GetZustand() |
               (Element().IsSelected() ? AutomationZustand::Ausgewaehlt : AutomationZustand::Keiner);
    }

    // Goes through OnClick() rather than straight to the selection, so it acts as a click does.
    void Invoke() override { Waehlbarer(u"Auslösen").OnClick(); }
    // Cells are counted row by row from 0: cell 17 is in row 17 / 7 = 2 and column 17 % 7 = 3.
    int32_t Row() const override { return Element().Zelle / 7; }
    int32_t Column() const override { return Element().Zelle % 7; }
    UIElement* ContainingGrid() const override { return Element().Naechstes<Controls::Kalendergitter>(); }
    UIElement* SelectionContainer() const override { return Element().Kalender().get(); }
    void Select() override { Waehle(u"Wählen", false); }
    void AddToSelection() override { Waehle(u"Zur Auswahl hinzufügen", true); }
    // Uses Aktives() and not Waehlbarer(), so a blacked-out day isn't refused here. A cell without
    // a date is passed over without an error.
    void RemoveFromSelection() override {
        const CalendarDayButton& knopf = Aktives(u"Aus der Auswahl entfernen");
        if (const auto kalender = knopf.Kalender(); kalender && knopf.Datum())
            kalender->WaehleAb(*knopf.Datum());
    }

private:
    // Throws for a cell without a date or a blacked-out day, with `aktion` as the start of the
    // message. Whoever gets a button back may dereference its Datum() without another test, as
    // Waehle() does.
    CalendarDayButton& Waehlbarer(std::u16string_view aktion) const {
        CalendarDayButton& knopf = Aktives(aktion);
        if (!knopf.Datum() || knopf.IsBlackedOut())
            throw InvalidOperationException(Verbinde(
                aktion, u" ist nicht möglich: ", Standardtexte::Text(Standardtext::NichtVerfuegbar), u"."));
        return knopf;
    }
    void Waehle(std::u16string_view aktion, bool zusaetzlich) {
        const CalendarDayButton& knopf = Waehlbarer(aktion);
        if (const auto kalender = knopf.Kalender())
            kalender->Waehle(*knopf.Datum(), zusaetzlich);
    }
};

// A month or a year to choose from. Unlike a day it offers no selection provider: it can be
// invoked, but not selected.
class CalendarButtonAutomationPeer final
    : public PeerFuer<CalendarButton, Provider::IInvokeProvider, Provider::IGridItemProvider> {
    TERVAN_KLASSE(CalendarButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::TableItem ? this : PeerFuer::GetPattern(muster);
    }
    AutomationRolle GetRolle() const override { return AutomationRolle::Tabellenzelle; }
    // The same buttons stand for months in Year mode and for years otherwise, so the mode decides
    // between month with year and the year alone.
    std::u16string GetName() const override {
        const auto kalender = Element().Kalender();
        if (!kalender || !Element().Datum())
            return {};
        const auto format = kalender->GeltendesFormat();
        const bool monat = kalender->DisplayMode() == CalendarMode::Year;
        return format->Formatiere(*Element().Datum(),
                                  monat ? std::u16string_view((*format)->MonatJahr) : u"yyyy");
    }
    // Marked as selected if days within its month or year are, although the button itself can't be
    // selected.
    AutomationZustand GetZustand() const override {
        return PeerFuer::GetZustand() |
               (Element().HasSelectedDays() ? AutomationZustand::Ausgewaehlt : AutomationZustand::Keiner);
    }
    void Invoke() override { Aktives(u"Auslösen").OnClick(); }
    // Four cells to a row: cell 6 is in row 1 and column 2.
    int32_t Row() const override { return Element().Zelle / 4; }
    int32_t Column() const override { return Element().Zelle % 4; }
    UIElement* ContainingGrid() const override { return Element().Naechstes<Controls::Kalenderraster>(); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using namespace Automation::Peers;

Ref<AutomationPeer> Calendar::OnCreateAutomationPeer() { return Neu<CalendarAutomationPeer>(*this); }
// Rows and heads share one peer, as all it adds is their place among their visible siblings.
Ref<AutomationPeer> Kalenderzeile::OnCreateAutomationPeer() { return Neu<KalenderplatzPeer>(*this); }
Ref<AutomationPeer> Kalenderkopf::OnCreateAutomationPeer() { return Neu<KalenderplatzPeer>(*this); }
Ref<AutomationPeer> Kalendergitter::OnCreateAutomationPeer() { return Neu<KalendergitterPeer>(*this); }
Ref<AutomationPeer> Kalenderraster::OnCreateAutomationPeer() {
    return Neu<KalenderrasterAutomationPeer>(*this);
}
Ref<AutomationPeer> Kalenderknopf::OnCreateAutomationPeer() { return Neu<KalenderknopfPeer>(*this); }
Ref<AutomationPeer> CalendarDayButton::OnCreateAutomationPeer() {
    return Neu<CalendarDayButtonAutomationPeer>(*this);
}
Ref<AutomationPeer> CalendarButton::OnCreateAutomationPeer() {
    return Neu<CalendarButtonAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
