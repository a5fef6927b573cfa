/*
 * Drives a Calendar and a MonthCalendar in a test window through keys, pointer and setters, and
 * checks selection, title, focus, spoken text and looks. The fixture holds the clock at one moment
 * and offers helpers that find buttons by day or kind in the visual tree. Most checks compare the
 * selection as a string in its stored order. After a change of page or layout the tests let the
 * window run its frames before they look for buttons again.
 */
#include "ui/controls/kalender/Calendar.h"

#include "basis/proben/Testfehler.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/kalender/Kalenderteile.h"
#include "ui/controls/kalender/MonthCalendar.h"
#include "ui/hosts/Probefenster.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;
using CalendarSelectionMode::MultipleRange;

/// A calendar in a window on Christmas Eve 2026, a Thursday.
template <typename T>
class Probe : public testing::Test {
protected:
    // Comes before every test body, because the helpers look for buttons in the visual tree.
    Probe() { fenster->Bilder(); }

    // A day at the edge of a month can have two buttons when several months are shown; the active
    // one is preferred, as in Calendar::KnopfFuer. Gives null for a day that isn't shown, so
    // Klicke needs one that is.
    CalendarDayButton* Knopf(DateTime tag) {
        CalendarDayButton* gefunden = nullptr;
        Suche<CalendarDayButton>(*kalender, [&](auto& knopf) {
            if (knopf.Datum() == tag && (!gefunden || !knopf.IsInactive()))
                gefunden = &knopf;
        });
        return gefunden;
    }
    void Klicke(DateTime tag) { fenster->Klicke(*Knopf(tag)); }
    void KlickeKopf(Knopfart art) {
        Kalenderknopf* gefunden = nullptr;
        Suche<Kalenderknopf>(*kalender, [&](auto& knopf) {
            // Hidden buttons of the same kind are passed over; a click needs one that can be seen.
            if (knopf.Art == art && knopf.Visibility() == Visibility::Visible)
                gefunden = &knopf;
        });
        fenster->Klicke(*gefunden);
        fenster->Bilder();
    }
    /// "24.12. 25.12."
    std::string Gewaehlte() {
        // Days come in the order in which the collection holds them, not sorted, so a drag
        // backwards reads "17.12. 16.12. 15.12.". Without a selection the text is empty.
        std::u16string text;
        for (const DateTime tag : kalender->SelectedDates().Alle())
            text += (text.empty() ? u"" : u" ") + Kalenderformat::Aktuell()->Formatiere(tag, u"d.M.");
        return NachUtf8(text);
    }
    std::string Titel() { return NachUtf8(kalender->Monatstitel(0)); }
    // Needs the focus to be on a day button; in the year and decade views it isn't.
    DateTime Fokus() { return Als<CalendarDayButton>(fenster.Fokus())->Datum().value(); }

    // Members are built in this order, so the clock is held before the calendar comes into being
    // and takes its first page from today.
    Zeithalt heiligabend{1'798'106'400}; // 24.12.2026, 10:00 UTC
    Ref<T> kalender = Neu<T>();
    Hosts::Probefenster fenster{kalender, 700, 420};

private:
    // Visits the element itself and then everything below it, depth first, and calls nimm for each
    // K it meets.
    template <typename K, typename F>
    static void Suche(Visual& wurzel, F nimm) {
        if (auto* knopf = Als<K>(&wurzel))
            nimm(*knopf);
        for (Visual& kind : wurzel.Kinder())
            Suche<K>(kind, nimm);
    }
};
using CalendarTest = Probe<Calendar>;
using MonthCalendarTest = Probe<MonthCalendar>;

DateTime Dez(int32_t tag) { return {2026, 12, tag}; }

TEST_F(CalendarTest, GehtMitTasten) {
    kalender->FokussiereTag(Dez(24));
    fenster->Taste(Key::Right);
    // Right leads from 24 to 25 December, and seven days more to 1 January, so the page has to
    // turn as well.
    fenster->Taste(Key::Down);
    EXPECT_EQ(Gewaehlte(), "1.1."); // the next year
    EXPECT_EQ(Titel(), "Januar 2027");
    EXPECT_EQ(Fokus(), DateTime(2027, 1, 1));
    fenster->Taste(Key::End);
    // End has gone to 31 January. February 2027 has no such day, so the next month gives the 28th.
    fenster->Taste(Key::PageDown);
    EXPECT_EQ(Gewaehlte(), "28.2.");

    fenster->Taste(Key::Up, Control);
    EXPECT_EQ(Titel(), "2027");
    fenster->Taste(Key::Up, Control);
    EXPECT_EQ(Titel(), "2020–2029");
    // Left moves the decade view from 2027 to 2026, and Enter opens that year. End then picks
    // December there.
    fenster->Taste(Key::Left);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Titel(), "2026");
    fenster->Taste(Key::End);
    fenster->Taste(Key::Enter);
    fenster->Bilder();
    EXPECT_EQ(Titel(), "Dezember 2026");
    EXPECT_EQ(Fokus().Monat(), 12);
}

TEST_F(CalendarTest, BehaeltDenTagWennDieSeiteWechselt) {
    kalender->SetzeMonate(2, 1);
    kalender->FokussiereTag(DateTime(2026, 9, 3));
    fenster->Taste(Key::PageDown);
    fenster->Taste(Key::PageDown);
    EXPECT_EQ(Fokus(), DateTime(2026, 11, 3));
    // Changes the number of months while the focus is on its way from one day to the next. The
    // move must still arrive at 3 December.
    kalender->AddHandler(UIElement::LostFocusEvent,
                         [&](UIElement&, RoutedEventArgs&) { kalender->SetzeMonate(1, 1); });
    fenster->Taste(Key::PageDown);
    EXPECT_EQ(Titel(), "Dezember 2026");
    EXPECT_EQ(Fokus(), DateTime(2026, 12, 3));
}

TEST_F(CalendarTest, BautUmWennEinHandlerMittenImBauAndereMonateWill) {
    kalender->FokussiereTag(Dez(24));
    // The handler asks for three months while the calendar is still building two. The later wish
    // must win, and the count of children shows whether parts of the first build were left behind.
    kalender->AddHandler(UIElement::GotFocusEvent,
                         [&](UIElement&, RoutedEventArgs&) { kalender->SetzeMonate(3, 1); });
    kalender->SetzeMonate(2, 1);
    fenster->Bilder();
    EXPECT_EQ(kalender->Anzahl(), 3);
    EXPECT_EQ(kalender->GetTemplateChild<UIElement>(u"PART_Tage")->VisualChildrenCount(), 6);
}

TEST_F(CalendarTest, GibtDenTagenDieTastenWennEinPfeilEndet) {
    // January becomes the last page, so the forward arrow has nowhere left to go after this click.
    // The focus must then be on a day, the same one a month later.
    kalender->SetDisplayDateEnd(DateTime(2027, 1, 31));
    KlickeKopf(Knopfart::Vor);
    EXPECT_EQ(Fokus(), DateTime(2027, 1, 24));
}

TEST_F(CalendarTest, KlicktJahreDesVorigenJahrzehnts) {
    kalender->SetDisplayMode(CalendarMode::Decade);
    fenster->Bilder();
    auto* jahre = kalender->GetTemplateChild<UIElement>(u"PART_Monate");
    // The first cell of the page for 2020–2029 is 2019, which lies outside the decade but can
    // still be clicked.
    fenster->Klicke(static_cast<UIElement&>(jahre->GetVisualChild(0)));
    EXPECT_EQ(Titel(), "2019");
}

TEST_F(CalendarTest, EndetMitDemKalender) {
    kalender->FokussiereTag(DateTime::Min());
    fenster->Bilder();
    EXPECT_FALSE(Knopf(DateTime(1, 1, 31)) == nullptr);
    // No day lies before the first one, so each of these keys must leave the page as it is.
    for (const Key taste : {Key::Left, Key::Up, Key::PageUp})
        fenster->Taste(taste);
    KlickeKopf(Knopfart::Zurueck); // disabled
    EXPECT_EQ(Titel(), "Januar 0001");
    KlickeKopf(Knopfart::Titel);
    KlickeKopf(Knopfart::Titel);
    // There is no year 0, so the first decade has nine years.
    EXPECT_EQ(Titel(), "1–9");

    kalender->FokussiereTag(DateTime::Max());
    fenster->Bilder();
    for (const Key taste : {Key::Right, Key::Down, Key::PageDown})
        fenster->Taste(taste);
    // A negative turn goes forward, and there is no month after December 9999.
    fenster->Rolle(fenster->Mitte(*kalender), -3);
    EXPECT_EQ(Titel(), "Dezember 9999");
    EXPECT_EQ(Fokus(), DateTime::Max().Datum());
}

TEST_F(CalendarTest, WaehltMitZeigerUndGehaltenenTasten) {
    Klicke(Dez(10));
    Klicke(Dez(12));
    EXPECT_EQ(Gewaehlte(), "12.12.");
    // The new mode empties the selection and the anchor, so the Shift click that follows has only
    // the focus day, the 12th, to start from.
    kalender->SetSelectionMode(MultipleRange);
    fenster->Gehalten = Shift;
    Klicke(Dez(14));
    EXPECT_EQ(Gewaehlte(), "12.12. 13.12. 14.12.") << "from the day with the keys";
    fenster->Gehalten = None;
    Klicke(Dez(10));
    fenster->Gehalten = Shift;
    Klicke(Dez(12));
    EXPECT_EQ(Gewaehlte(), "10.12. 11.12. 12.12.");
    fenster->Gehalten = Control;
    // Control takes the 11th out of the range and then adds the 20th, without touching the other
    // days.
    Klicke(Dez(11));
    Klicke(Dez(20));
    EXPECT_EQ(Gewaehlte(), "10.12. 12.12. 20.12.");
    fenster->Gehalten = None;

    int bestaetigt = 0;
    kalender->TagBestaetigt += [&](DateTime) { bestaetigt++; };
    fenster->Druecke(fenster->Mitte(*Knopf(Dez(17))));
    fenster->Bewege(fenster->Mitte(*Knopf(Dez(16))));
    fenster->Bewege(fenster->Mitte(*Knopf(Dez(15))));
    // Before the button is let go, the range is only highlighted; the collection gets it on
    // release, in the direction of the drag.
    EXPECT_TRUE(Knopf(Dez(16))->IsHighlighted());
    fenster->Lasse(fenster->Mitte(*Knopf(Dez(15))));
    EXPECT_EQ(Gewaehlte(), "17.12. 16.12. 15.12.");
    EXPECT_EQ(bestaetigt, 1);
    EXPECT_EQ(Fokus(), Dez(15));
    // Replaces the days by the same ones given from the other end. SelectedDate must still be the
    // first in the collection.
    kalender->SelectedDates().AddRangeGekappt(Dez(15), Dez(17), true); // the same days
    EXPECT_EQ(kalender->SelectedDate(), kalender->SelectedDates()[0]);
}

TEST_F(CalendarTest, LaesstGesperrteTageAus) {
    kalender->SetSelectionMode(MultipleRange);
    kalender->BlackoutDates().Add(Dez(11), Dez(12));
    kalender->SetIstGesperrt([](DateTime tag) { return tag.Wochentag() == DayOfWeek::Sunday; });
    Klicke(Dez(11));
    EXPECT_EQ(Gewaehlte(), "");
    fenster->Bild(1000);
    fenster->Bild(1500);
    auto& schicht = static_cast<Border&>(Knopf(Dez(11))->GetVisualChild(0).GetVisualChild(0));
    EXPECT_FALSE(schicht.Background()); // nothing under the pointer asks to be pressed
    // 11 and 12 are in the blackout range and 13 December 2026 is a Sunday, so only the two ends
    // are left.
    kalender->SelectedDates().AddRangeGekappt(Dez(10), Dez(14), true, 99,
                                              [&](DateTime tag) { return kalender->IstTagGesperrt(tag); });
    EXPECT_EQ(Gewaehlte(), "10.12. 14.12.");
    EXPECT_EQ(Fehlertext([&] { kalender->BlackoutDates().Add(Dez(1), Dez(10)); }),
              "ArgumentOutOfRangeException start: "
              "Der Bereich enthält einen gewählten Tag und kann nicht gesperrt werden.");
    // Stretching a range that is already in the collection back over the selected 10th is refused
    // like adding one, and its start must stay on the 11th.
    EXPECT_EQ(Fehlertext([&] { kalender->BlackoutDates()[0].SetStart(Dez(10)); }),
              "ArgumentOutOfRangeException start: "
              "Der Bereich enthält einen gewählten Tag und kann nicht gesperrt werden.");
    EXPECT_EQ(kalender->BlackoutDates()[0].Start(), Dez(11));
    EXPECT_EQ(Fehlertext([&] { kalender->SetSelectedDate(Dez(12)); }),
              "ArgumentOutOfRangeException value: Der Tag ist gesperrt.");

    // Many ranges are searched in another way than few.
    for (int i = 0; i < 30; i++)
        kalender->BlackoutDates().Add(DateTime(2030, 1, i + 1), DateTime(2030, 1, i + 1));
    // Added last but with the earliest first day of the 2029 and 2030 ranges, so the search can't
    // rely on the order of adding.
    kalender->BlackoutDates().Add(DateTime(2029, 1, 1), DateTime(2029, 12, 31));
    EXPECT_TRUE(kalender->BlackoutDates().Contains(DateTime(2029, 6, 1)));
    EXPECT_FALSE(kalender->BlackoutDates().Contains(DateTime(2030, 2, 1)));
}

TEST_F(CalendarTest, HandlerDieSichSelbstAusloesenEnden) {
    int gemeldet = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> zaehler = [&](auto& e) {
        gemeldet++;
        e.Handled = true;
    };
    Anwendung::UnhandledException += zaehler;
    kalender->SetSelectionMode(MultipleRange);
    int n = 0;
    // Every change adds another day and so causes the next change. Something has to stop this,
    // with a single report instead of an endless loop.
    kalender->SelectedDates().Geaendert +=
        [&](auto&, auto&) { kalender->SelectedDates().Add(*Dez(1).PlusTage(++n)); };
    kalender->SelectedDates().Add(Dez(1));
    EXPECT_LT(n, 1000);
    EXPECT_EQ(gemeldet, 1);
    // The event belongs to the whole application, and the handler refers to a local variable, so
    // it must be gone before the test ends.
    Anwendung::UnhandledException -= zaehler;
}

TEST_F(CalendarTest, ZeigtMehrereMonate) {
    kalender->SetzeMonate(2, 1);
    kalender->ZeigeDatum(Dez(24), true);
    fenster->Bilder();
    EXPECT_EQ(NachUtf8(kalender->Zeitraum()), "Dezember 2026 – Januar 2027");
    // 3 February is shown after the end of January. The click moves the two months on by one, just
    // enough to take February in.
    Klicke({2027, 2, 3}); // behind the last month
    EXPECT_EQ(NachUtf8(kalender->Zeitraum()), "Januar 2027 – Februar 2027");
    EXPECT_EQ(Fokus(), DateTime(2027, 2, 3));
    // 25 months are asked for, and 12 are the most it shows.
    kalender->SetzeMonate(5, 5);
    EXPECT_EQ(kalender->Anzahl(), 12);
}

TEST_F(CalendarTest, MerktDassEsMorgenIst) {
    EXPECT_TRUE(Knopf(Dez(24))->IsToday());
    // Sets the clock a day, 86,400 seconds, ahead for the rest of this test.
    const Zeithalt morgen(1'798'106'400 + 86'400);
    kalender->PruefeHeute();
    EXPECT_TRUE(!Knopf(Dez(24))->IsToday() && Knopf(Dez(25))->IsToday());
}

TEST_F(CalendarTest, WirdVorgelesen) {
    kalender->SetShowWeekNumbers(true);
    kalender->SetSelectedDate(Dez(24));
    // With just two days within the limits, one row is left, and neither arrow has a month to go
    // to.
    kalender->SetDisplayDateStart(Dez(24));
    kalender->SetDisplayDateEnd(Dez(25));
    fenster->Bilder();
    EXPECT_EQ(fenster->Vorgelesen(),
              "Fenster\n"
              "  Kalender \"Dezember 2026\"\n"
              "    Schaltflaeche \"Vorheriger Monat\" Inaktiv\n"
              "    Schaltflaeche \"Dezember 2026\" [Aufrufen]\n"
              "      Text \"Dezember 2026\"\n"
              "    Schaltflaeche \"Nächster Monat\" Inaktiv\n"
              "    Tabelle \"Dezember 2026\"\n"
              "      Spaltenkopf \"Kalenderwoche\"\n"
              "      Spaltenkopf \"Montag\"\n"
              "      Spaltenkopf \"Dienstag\"\n"
              "      Spaltenkopf \"Mittwoch\"\n"
              "      Spaltenkopf \"Donnerstag\"\n"
              "      Spaltenkopf \"Freitag\"\n"
              "      Spaltenkopf \"Samstag\"\n"
              "      Spaltenkopf \"Sonntag\"\n"
              "      Tabellenzeile\n"
              "        Text \"52\"\n"
              "        Tabellenzelle \"Donnerstag, 24. Dezember 2026\" Ausgewaehlt [Aufrufen, Auswaehlen]\n"
              "        Tabellenzelle \"Freitag, 25. Dezember 2026\" [Aufrufen, Auswaehlen]\n");
}

TEST_F(CalendarTest, SiehtGutAus) {
    kalender->SetzeMonate(2, 1);
    kalender->SetSelectionMode(MultipleRange);
    kalender->SetShowWeekNumbers(true);
    kalender->BlackoutDates().Add(Dez(7), Dez(8));
    kalender->SelectedDates().AddRangeGekappt(Dez(15), Dez(18), true);
    for (const bool dunkel : {false, true}) {
        Theme& theme = dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell();
        kalender->SetTheme(&theme);
        kalender->SetDisplayMode(CalendarMode::Month);
        // The drag is held while the picture is taken, so that it shows a range in the making.
        fenster->Druecke(fenster->Mitte(*Knopf(Dez(22))));
        fenster->Bewege(fenster->Mitte(*Knopf(Dez(25))));
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"kalender_dunkel" : u"kalender_hell");
        const auto grund = [&](int tag) {
            const Point mitte = fenster->Mitte(*Knopf(Dez(tag)));
            // Taken 11 below the middle, where the colour is that of the background and not of a
            // digit.
            return fenster->Farbe(int(mitte.X), int(mitte.Y) + 11); // below the number
        };
        EXPECT_NE(grund(23), grund(10)) << "being selected";
        // Lets go away from the days, which still selects 22 to 25. In the second round these are
        // selected from the start instead of 15 to 18.
        fenster->Lasse({1, 1});
        kalender->SetDisplayMode(CalendarMode::Year);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"kalender_jahr_dunkel" : u"kalender_jahr_hell");
    }
    kalender->SetFlowDirection(FlowDirection::RightToLeft);
    kalender->SetDisplayMode(CalendarMode::Month);
    fenster->Bilder();
    fenster->BehalteBild(u"kalender_rechts");
}

/// A theme of somebody else's needn't have all keys.
TEST_F(CalendarTest, StelltDenTitelZwischenDiePfeileWennDasThemeNichtsSagt) {
    const auto theme = Neu<Theme>(u"eigenes");
    theme->Designsprache = Designsprache::Fluent;
    kalender->SetTheme(theme);
    fenster->Bilder();
    fenster->BehalteBild(u"kalender_eigenes");
    auto lage = [&](const char16_t* teil) { return kalender->GetTemplateChild<UIElement>(teil)->Lage(); };
    // Without sizes from the theme, the title must begin where the back arrow ends and end where
    // the forward arrow begins.
    EXPECT_EQ(lage(u"PART_Titel").X, lage(u"PART_Zurueck").Right());
    EXPECT_EQ(lage(u"PART_Titel").Right(), lage(u"PART_Vor").X);
}

TEST_F(MonthCalendarTest, HaeltDenBereichKurz) {
    EXPECT_EQ(Gewaehlte(), "24.12.");
    auto bereich = [&] { return std::pair(kalender->SelectionStart(), kalender->SelectionEnd()); };
    kalender->SetSelectionRange(Dez(1), Dez(30));
    EXPECT_EQ(bereich(), std::pair(Dez(1), Dez(7)));
    // The same call gives another result now that the range starts on the 1st: the asked end is
    // kept, and the seven days run from 24 to 30.
    kalender->SetSelectionRange(Dez(1), Dez(30));
    EXPECT_EQ(bereich(), std::pair(Dez(24), Dez(30)));
    // An end before the start takes the start along. The next one, 20, is more than seven days
    // after 10, so the start moves up to 14.
    kalender->SetSelectionEnd(Dez(10));
    EXPECT_EQ(bereich(), std::pair(Dez(10), Dez(10)));
    kalender->SetSelectionEnd(Dez(20));
    EXPECT_EQ(bereich(), std::pair(Dez(14), Dez(20)));

    int geaendert = 0, bestimmt = 0;
    kalender->DateChanged += [&](auto&) { geaendert++; };
    kalender->DateSelected += [&](auto&) { bestimmt++; };
    fenster->Druecke(fenster->Mitte(*Knopf(Dez(1))));
    fenster->Bewege(fenster->Mitte(*Knopf(Dez(9))));
    fenster->Lasse(fenster->Mitte(*Knopf(Dez(9))));
    EXPECT_EQ(bereich(), std::pair(Dez(1), Dez(7)));
    // Two changes, one for the press and one for the move, which is cut to seven days. Letting go
    // changes nothing more, but it settles the choice once.
    EXPECT_EQ(std::pair(geaendert, bestimmt), std::pair(2, 1));

    kalender->SetMinDate(Dez(5));
    EXPECT_EQ(kalender->SelectionStart(), Dez(5));
    fenster->Taste(Key::Right, Shift);
    EXPECT_EQ(bereich(), std::pair(Dez(5), Dez(6))) << "the range had begun before";
    KlickeKopf(Knopfart::Heute);
    EXPECT_EQ(bereich(), std::pair(Dez(24), Dez(24)));
    EXPECT_EQ(Fehlertext([&] { kalender->SetSelectionMode(MultipleRange); }),
              "InvalidOperationException: "
              "Ein MonthCalendar wählt immer einen zusammenhängenden Bereich (SelectionMode = SingleRange).");

    // Of the yearly date just day and month count, of the monthly one just the day, so the year
    // 2000 doesn't matter.
    kalender->SetAnnuallyBoldedDates({DateTime(2000, 12, 6)});
    kalender->SetMonthlyBoldedDates({DateTime(2000, 1, 31)});
    EXPECT_TRUE(Knopf(Dez(6))->IsBolded() && Knopf(Dez(31))->IsBolded() && !Knopf(Dez(30))->IsBolded());
}

} // namespace
} // namespace Tervan::UI::Controls
