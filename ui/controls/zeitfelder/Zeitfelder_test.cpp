/*
 * Drives the date and time controls in a sample window by keys, text and pointer, and compares
 * values, texts, focus and drop-downs with what is expected. Probe puts a field and a button into
 * the window, so that moving the focus to the button ends an entry; the drum gets a window to
 * itself. The clock is held, because dates typed without a year depend on it. Within a test the
 * steps build on each other: values, limits and focus carry over to the next lines, so their order
 * matters.
 */
#include "basis/proben/Testfehler.h"
#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/Selector.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zeitfelder/DatePicker.h"
#include "ui/controls/zeitfelder/DateTimePicker.h"
#include "ui/controls/zeitfelder/Segmentfeld.h"
#include "ui/controls/zeitfelder/TimePicker.h"
#include "ui/controls/zeitfelder/Walze.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/daten/Validation.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using namespace std::chrono_literals;
using enum Eingabe::ModifierKeys;

/// A field and a button behind it, on Christmas Eve 2026.
template <typename T>
class Probe : public testing::Test {
protected:
    // The window draws once before a test begins, so that the template has been applied and its
    // parts can be found.
    Probe() {
        feld->SetWidth(220);
        stapel->FuegeHinzu(feld);
        stapel->FuegeHinzu(weiter);
        fenster->Bilder();
    }
    // Sends one character per input, as a keyboard does, because segments decide after every digit
    // whether to move on. TippeDatum sends its text in one piece.
    void Tippe(std::u16string_view text) {
        for (const char16_t c : text)
            fenster->Tippe({&c, 1});
    }

    // The order of these members matters: they are built from top to bottom and destroyed in
    // reverse. The clock has to be held before the field exists, and the window needs the finished
    // stack.
    Zeithalt heiligabend{1'798'106'400}; // 10:00 UTC
    Ref<T> feld = Neu<T>();
    Ref<Button> weiter = Neu<Button>();
    Ref<Layout::StackPanel> stapel = Neu<Layout::StackPanel>();
    Hosts::Probefenster fenster{stapel, 460, 520};
};

// The parts ---------------------------------------------------------------------------------------

using SegmentfeldTest = Probe<Segmentfeld>;

// A part ends as soon as no further digit fits: in 930 the 9 cannot begin a two-digit hour, so 30
// goes to the minutes, while 1430 takes 14 first. A separator typed after such a jump must not
// skip another part, as in 4.1.27. The day is checked against the month last: 31.mai passes
// through February unharmed, but 31.4.2026 ends as 30.04.2026.
TEST_F(SegmentfeldTest, NimmtDatenUndZeitenWieSieGetipptWerden) {
    const struct {
        const char16_t *Muster, *Getippt, *Text;
    } faelle[] = {
        {u"dd.MM.yyyy", u"24122026", u"24.12.2026"},
        {u"dd.MM.yyyy", u"3.12.2026", u"03.12.2026"},
        {u"dd.MM.yyyy", u"4.1.27", u"04.01.2027"},
        {u"dd.MM.yyyy", u"31.12.2026", u"31.12.2026"},
        {u"dd.MM.yyyy", u"29.2.2028", u"29.02.2028"},
        {u"dd.MM.yyyy", u"31.4.2026", u"30.04.2026"},
        {u"d.M.yy", u"1.2.27", u"1.2.27"},
        {u"HH:mm", u"2:30", u"02:30"},
        {u"HH:mm", u"1430", u"14:30"},
        {u"HH:mm", u"7:5", u"07:05"},
        {u"HH:mm", u"930", u"09:30"},
        {u"HH:mm", u"0000", u"00:00"},
        {u"dd.MM.yyyy", u"29.2.28", u"29.02.2028"},
        {u"h:mm tt", u"230p", u"2:30 PM"},
        {u"d. MMMM yyyy", u"5.mai2026", u"5. Mai 2026"},
        {u"d. MMMM yyyy", u"31.mai", u"31. Mai 2026"},
        {u"d. MMMM yyyy HH:mm", u"25. Juni 2031 19:10", u"25. Juni 2031 19:10"},
        {u"d. MMMM yyyy", u"5.3.2027", u"5. März 2027"},
    };
    for (const auto& [muster, getippt, text] : faelle) {
        // The one pattern that begins with a small h needs AM and PM, which the Swiss German
        // format does not supply.
        feld->SetKalenderformat(Kalenderformat::Fuer(muster[0] == u'h' ? u"en-US" : u"de-CH"));
        feld->SetMuster(u"-"); // so that it begins with its first part
        feld->SetMuster(muster);
        // Whatever is not typed stays from this value: 31.mai keeps the year 2026.
        feld->SetWert(DateTime(2026, 2, 17, 14h + 5min));
        feld->Focus();
        EXPECT_TRUE(fenster->Texteingabe().Aktiv); // else a click that closes a menu gives the keyboard back
        Tippe(getippt);
        // Losing the focus finishes a part that is still short, so 7:5 becomes 07:05 and the year
        // 27 becomes 2027.
        weiter->Focus();
        EXPECT_EQ(NachUtf8(feld->Text()), NachUtf8(text)) << NachUtf8(getippt);
    }
}

// On the way to 24.12.1985 the field passes through 24.03.2026, which is beyond the maximum.
// Cutting at that point would turn the day into 10, so the limit has to wait until the entry is
// complete.
TEST_F(SegmentfeldTest, GrenzenSchneidenErstWasGanzGetipptIst) {
    feld->SetMuster(u"dd.MM.yyyy");
    feld->SetWert(DateTime(2026, 3, 10));
    feld->SetMaximum(DateTime(2026, 3, 10));
    feld->Focus();
    Tippe(u"24.12.1985");
    EXPECT_EQ(feld->Wert(), DateTime(1985, 12, 24));
    weiter->Focus();
    feld->SetWert(DateTime(2026, 3, 10));
    feld->Focus();
    // The year was typed last and is still the marked part; two steps to the left lead back to the
    // day.
    fenster->Taste(Key::Left);
    fenster->Taste(Key::Left);
    Tippe(u"24.12");
    // Enter completes the entry. With the year left at 2026 it is 24.12.2026, too late, and the
    // maximum replaces it.
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld->Text(), u"10.03.2026");
}

TEST_F(SegmentfeldTest, DrehtDenMarkiertenTeil) {
    feld->SetMuster(u"dd.MM.yyyy HH:mm");
    feld->SetWert(DateTime(2026, 1, 31, 23h));
    feld->Focus();
    // The marked segment offers its value to assistive tools as a range. January ends at 31, so 32
    // is refused with an exception, and the value stays for the steps below.
    auto& tag = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*feld->AktiveZelle());
    auto* wert = dynamic_cast<Automation::Provider::IRangeValueProvider*>(
        tag.GetPattern(Automation::PatternInterface::RangeValue));
    EXPECT_EQ(Fehlertext([&] { wert->SetValue(32); }),
              "ArgumentOutOfRangeException value: „32“ ist kein gültiger Wert.");
    // The day goes from 31 round to 1 without carrying into the month.
    fenster->Taste(Key::Up);
    EXPECT_EQ(feld->Wert(), DateTime(2026, 1, 1, 23h));
    // Back to the 31st, then on to the month. February 2026 has 28 days, so turning the month
    // takes the day along.
    fenster->Taste(Key::End);
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Up);
    EXPECT_EQ(feld->Wert(), DateTime(2026, 2, 28, 23h));
    fenster->Taste(Key::Right);
    fenster->Taste(Key::End);
    fenster->Taste(Key::Up); // behind the last year comes none
    EXPECT_EQ(feld->Wert(), DateTime(9999, 2, 28, 23h));
    // A new maximum applies at once, and to the time as well: 23:00 becomes midnight.
    feld->SetMaximum(DateTime(2030, 1, 1));
    EXPECT_EQ(feld->Wert(), DateTime(2030, 1, 1));
    weiter->Focus();
    fenster->Rolle(fenster->Mitte(*feld), 1); // scrolling past
    EXPECT_EQ(feld->Wert(), DateTime(2030, 1, 1));
}

// The drum ----------------------------------------------------------------------------------------

TEST(Walze, DrehtSichUndLiestZiffern) {
    // The entries are 0, 15, 30 and 45. The drum goes round by default, so one step up from 0
    // leads to 45.
    auto walze = Neu<Walze>(Walze::Angaben{.Anzahl = 4, .Schritt = 15});
    Hosts::Probefenster fenster(walze, 100, 280);
    fenster->Bilder();
    walze->Focus();
    fenster->Taste(Key::Up);
    EXPECT_EQ(walze->Zahl(), 45);
    // Digits add up to one number: no entry is 3, but after the 0 the drum stands at 30.
    fenster->Tippe(u"3");
    fenster->Tippe(u"0");
    EXPECT_EQ(walze->Zahl(), 30);
    // The window is 280 high and a row 40, so the middle row is centred at 140 and this click
    // falls 80 below it. Two entries on from 30 lies 0, past the end.
    fenster->Klicke({50, 220}); // two rows below the middle
    EXPECT_EQ(walze->Zahl(), 0);
    // Pulling up by 42, just over one row, turns the drum one entry on, from 0 to 15.
    fenster->Druecke({50, 140});
    fenster->Bewege({50, 98});
    fenster->Lasse({50, 98});
    EXPECT_EQ(walze->Zahl(), 15);
}

// Dates -------------------------------------------------------------------------------------------

class DatePickerTest : public Probe<DatePicker> {
protected:
    // Replaces the whole text but does not confirm it; the caller has to press Enter or Tab, or
    // open the calendar, before the date counts.
    void TippeDatum(std::u16string_view text) {
        auto* box = feld->GetTemplateChild<TextBox>(u"PART_Text");
        box->Focus();
        box->SelectAll();
        fenster->Tippe(text);
    }
    std::u16string Fehler() { return feld->GetValue(Bindung::Validation::FehlerProperty); }
};

TEST_F(DatePickerTest, NimmtWasGetipptIst) {
    TippeDatum(u"1.2.27");
    EXPECT_FALSE(feld->SelectedDate());
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld->SelectedDate(), DateTime(2027, 2, 1));
    EXPECT_EQ(feld->Text(), u"01.02.2027");
    // The missing year comes from the held clock, not from the selected date, which is in 2027 at
    // this point.
    TippeDatum(u"24. Dez");
    fenster->Taste(Key::Tab);
    EXPECT_EQ(feld->SelectedDate(), DateTime(2026, 12, 24));

    std::string fehler;
    feld->DateValidationError += [&](const DatePickerDateValidationErrorEventArgs& e) {
        fehler = NachUtf8(Beschreibe(e.Exception).Nachricht);
    };
    feld->BlackoutDates().Add(DateTime(2026, 12, 25), DateTime(2026, 12, 26));
    // The first of February 2027, accepted above, now lies one day behind the end.
    feld->SetDisplayDateEnd(DateTime(2027, 1, 31));
    const std::pair<const char16_t*, const char16_t*> faelle[] = {
        {u"bald", u"Das Datum ist nicht lesbar."},
        {u"1.2.2027", u"Das Datum liegt ausserhalb des erlaubten Bereichs."},
        {u"25.12.2026", u"Dieses Datum ist nicht wählbar."}};
    int bestaetigt = 0; // as a default button sees it
    // The stack is the parent of the field and sees Enter only when the field lets it pass. An
    // unusable date must hold the key back, or a dialog would close over it.
    stapel->AddHandler(UIElement::KeyDownEvent,
                       [&](UIElement&, Eingabe::KeyEventArgs& e) { bestaetigt += e.Key == Key::Enter; });
    for (const auto& [text, meldung] : faelle) {
        TippeDatum(text);
        fenster->Taste(Key::Enter);
        EXPECT_EQ(Fehler(), meldung);
        EXPECT_EQ(feld->SelectedDate(), DateTime(2026, 12, 24)); // still
        EXPECT_EQ(bestaetigt, 0);
    }
    // The event carries the message of the exception, which is worded differently from the one the
    // field shows.
    EXPECT_EQ(fehler, "Das Datum ist gesperrt.");
    // The date is already the selected one, yet confirming it still has to clear the error and let
    // Enter through.
    TippeDatum(u"24.12.26");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Fehler(), u"");
    EXPECT_EQ(bestaetigt, 1);
    fenster->Taste(Key::Back);
    EXPECT_EQ(feld->Text(), u"24.12.202") << "the caret stands behind the date as it is written now";
    // An empty text is no error but means no date.
    feld->SetText(u"");
    EXPECT_FALSE(feld->SelectedDate());
}

TEST_F(DatePickerTest, InKleinenFensternIstDerTagZuSehen) {
    // Far too small for a whole calendar, so the popup has to move or scroll to bring the focused
    // day into view.
    fenster->SetzeGroesse({200, 200});
    auto* knopf = feld->GetTemplateChild<Button>(u"PART_Knopf");
    const auto erwarte = [&](DateTime tag, bool klick) {
        feld->SetSelectedDate(tag);
        klick ? fenster->Klicke(*knopf) : fenster->Taste(Key::Down, Alt);
        fenster->Bilder();
        // ASSERT_TRUE leaves just the lambda, not the test, and for that the lambda has to return
        // void.
        ASSERT_TRUE(fenster.Fokus()->Naechstes<Calendar>());
        const Media::Point mitte = fenster->Mitte(*fenster.Fokus());
        // Half the height serves for both directions, as if the day were square.
        const double halb = fenster.Fokus()->Lage().Height / 2;
        for (const double ort : {mitte.X, mitte.Y}) {
            EXPECT_GE(ort - halb, 0) << klick;
            EXPECT_LE(ort + halb, 200) << klick;
        }
        // Clicks a little right of the centre. If something else covered the day, the date would
        // change or the calendar stay open.
        fenster->Klicke({mitte.X + halb / 2, mitte.Y}); // no other one lies above it
        EXPECT_EQ(feld->SelectedDate(), tag);
        EXPECT_FALSE(feld->IsDropDownOpen());
    };
    // The first case opens by keyboard and needs the focus in the field.
    fenster->Taste(Key::Tab);
    // The 30th lies in the last week of the month and the 1st in the first, so both ends are
    // tried.
    erwarte({2026, 12, 30}, false);
    erwarte({2026, 12, 1}, true);
    erwarte({2026, 12, 30}, true);
}

TEST_F(DatePickerTest, KlapptEinenKalenderAuf) {
    int geaendert = 0;
    feld->AddHandler(DatePicker::SelectedDateChangedEvent, [&](UIElement&, auto&) { geaendert++; });
    TippeDatum(u"10.12.2026");
    // Opening the calendar takes over the typed text without Enter. That is the first of the two
    // changes counted below; the second comes with Enter in the calendar.
    fenster->Taste(Key::Down, Alt);
    fenster->Bilder();
    EXPECT_EQ(feld->SelectedDate(), DateTime(2026, 12, 10));
    ASSERT_TRUE(fenster.Fokus()->Naechstes<Calendar>());
    // Arrow keys move the focus among the days and leave the selection alone until Enter.
    fenster->Taste(Key::Right);
    EXPECT_EQ(feld->SelectedDate(), DateTime(2026, 12, 10)); // not yet
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld->SelectedDate(), DateTime(2026, 12, 11));
    EXPECT_FALSE(feld->IsDropDownOpen());
    EXPECT_EQ(geaendert, 2);
    EXPECT_TRUE(Als<TextBox>(fenster.Fokus()));

    fenster->SetzeGroesse({300, 200}); // lower than a calendar: it scrolls
    fenster->Taste(Key::Down, Alt);
    fenster->Bilder();
    fenster->Taste(Key::End); // of the month
    fenster->Bilder();
    EXPECT_LE(fenster->Mitte(*fenster.Fokus()).Y + fenster.Fokus()->Lage().Height / 2, 200);
    fenster->BehalteBild(u"DatePicker_niedrig");
    fenster->Taste(Key::Escape);

    auto* knopf = feld->GetTemplateChild<Button>(u"PART_Knopf");
    // The second click has to close the calendar. If pressing closed it and releasing opened it
    // again, it would still be open here.
    for (const bool offen : {true, false, true}) {
        fenster->Klicke(*knopf);
        fenster->Bilder();
        EXPECT_EQ(feld->IsDropDownOpen(), offen);
    }
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(feld->IsDropDownOpen());
    EXPECT_TRUE(Als<TextBox>(fenster.Fokus()));
    // F4 alone opens the drop-down, but with Control it belongs to the window around it.
    fenster->Taste(Key::F4, Control); // closes the document around it
    EXPECT_FALSE(feld->IsDropDownOpen());
    // A disabled field ignores the request to open, even from code.
    feld->SetIsEnabled(false);
    feld->SetIsDropDownOpen(true);
    EXPECT_FALSE(feld->IsDropDownOpen());
}

// Times -------------------------------------------------------------------------------------------

using TimePickerTest = Probe<TimePicker>;

TEST_F(TimePickerTest, NimmtZeitenVonTastenUndWalzen) {
    EXPECT_EQ(feld->Text(), u"--:--");
    fenster->Klicke(*feld); // beside the text
    Tippe(u"9:30");
    EXPECT_EQ(feld->SelectedTime(), TimeSpan(9h + 30min));
    feld->SetMinuteIncrement(15);
    fenster->Taste(Key::F4);
    fenster->Bilder();
    ASSERT_TRUE(Als<Walze>(fenster.Fokus()));
    // Turns the hours from 9 to 10, then the minutes from 30 to 45 by the increment of 15. The
    // field keeps 9:30 until Enter.
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Down);
    EXPECT_EQ(feld->SelectedTime(), TimeSpan(9h + 30min)); // not yet
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld->SelectedTime(), TimeSpan(10h + 45min));

    feld->SetClockIdentifier(u"12HourClock");
    EXPECT_EQ(feld->Text(), u"10:45 AM"); // German has no words for that
    // Half past twelve at night is 30 minutes after midnight, not 12 hours and 30 minutes.
    EXPECT_TRUE(feld->LiesText(u"12:30 am") && feld->Text() == u"12:30 AM");
    // A text that is no time returns false and leaves the earlier one in place, while a blank text
    // is accepted and clears it.
    EXPECT_FALSE(feld->LiesText(u"25:00"));
    EXPECT_EQ(feld->SelectedTime(), TimeSpan(30min));
    EXPECT_TRUE(feld->LiesText(u" ") && !feld->SelectedTime());
    EXPECT_EQ(Fehlertext([&] { feld->SetSelectedTime(24h); }),
              "ArgumentOutOfRangeException value: Die Zeit muss zwischen 0 und unter 24 Stunden liegen.");
}

using DateTimePickerTest = Probe<DateTimePicker>;

TEST_F(DateTimePickerTest, NimmtBeides) {
    feld->SetMuster(u"dd.MM.yyyy HH:mm");
    feld->SetValue(DateTime(2026, 12, 24, 14h));
    feld->SetIsDropDownOpen(true);
    fenster->Bilder();
    // Moves from the 24th to the 25th in the calendar; Enter then takes the day and leaves the
    // panel open for the time.
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Enter); // the day; the time is still open
    fenster->Bilder();
    fenster->BehalteBild(u"datumzeit_offen");
    fenster->Taste(Key::Tab);
    EXPECT_TRUE(feld->IsDropDownOpen());
    // One digit is enough for the hour; the minutes stay at 0.
    fenster->Tippe(u"8");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld->Value(), DateTime(2026, 12, 25, 8h));
    // The value now lies before the minimum and is raised to it, with the time going back to
    // midnight.
    feld->SetMinDate(DateTime(2027, 1, 1));
    EXPECT_EQ(feld->Text(), u"01.01.2027 00:00");
    feld->SetShowCheckBox(true);
    // Without the tick there is no value to choose, so the panel refuses to open.
    feld->SetChecked(false);
    feld->SetIsDropDownOpen(true);
    EXPECT_FALSE(feld->IsDropDownOpen());
}

// All of them --------------------------------------------------------------------------------------

TEST_F(DatePickerTest, WirdVorgelesenUndSiehtGutAus) {
    auto zeit = Neu<TimePicker>();
    auto drehbar = Neu<DateTimePicker>();
    drehbar->SetShowUpDown(true);
    drehbar->SetShowCheckBox(true);
    drehbar->SetValue(DateTime(2026, 12, 24));
    zeit->SetSelectedTime(14h);
    // The button would otherwise appear in the list read aloud below.
    stapel->Entferne(weiter.get());
    for (const Ref<UIElement>& weiteres : {Ref<UIElement>(zeit), Ref<UIElement>(drehbar)})
        stapel->FuegeHinzu(weiteres);
    feld->SetSelectedDate(DateTime(2026, 12, 24));
    fenster->Bilder();
    // The last field shows arrows instead of a calendar, so it lacks both the button and the
    // ability to open. The hidden error symbol must not turn up either.
    EXPECT_EQ(fenster->Vorgelesen(),
              "Fenster\n"
              "  Datumsfeld \"Datum wählen\" = \"24.12.2026\" [Aufklappen, WertSetzen]\n"
              "    Eingabefeld = \"24.12.2026\" Editierbar [WertSetzen]\n"
              "    Schaltflaeche \"Kalender öffnen\" HatPopup [Aufrufen]\n"
              "  Datumsfeld \"Zeit wählen\" = \"14:00\" [Aufklappen, WertSetzen]\n"
              "    Gruppe\n"
              "      Drehfeld \"Stunde\" = \"14\" [WertSetzen, BereichSetzen]\n"
              "      Drehfeld \"Minute\" = \"00\" [WertSetzen, BereichSetzen]\n"
              "    Schaltflaeche \"Zeit wählen\" HatPopup [Aufrufen]\n"
              "  Datumsfeld = \"24.12.2026\" [WertSetzen]\n"
              "    Kontrollkaestchen \"Wert angeben\" Angekreuzt [Umschalten]\n"
              "    Schaltflaeche \"Verringern\" [Aufrufen]\n"
              "    Schaltflaeche \"Erhöhen\" [Aufrufen]\n"
              "    Gruppe\n"
              "      Drehfeld \"Tag\" = \"24\" [WertSetzen, BereichSetzen]\n"
              "      Drehfeld \"Monat\" = \"12\" [WertSetzen, BereichSetzen]\n"
              "      Drehfeld \"Jahr\" = \"2026\" [WertSetzen, BereichSetzen]\n");
    for (const bool dunkel : {false, true}) {
        // The theme is switched at the root while the fields stay the same, so the pictures also
        // show whether they take on new colours. Each panel is closed before the next opens.
        fenster.Wurzel().SetTheme(dunkel ? &Themes::Fluent::Dunkel() : &Themes::Fluent::Hell());
        feld->SetIsDropDownOpen(true);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"datum_dunkel" : u"datum_hell");
        feld->SetIsDropDownOpen(false);
        zeit->SetIsDropDownOpen(true);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"zeit_dunkel" : u"zeit_hell");
        zeit->SetIsDropDownOpen(false);
    }
}

} // namespace
} // namespace Tervan::UI::Controls
