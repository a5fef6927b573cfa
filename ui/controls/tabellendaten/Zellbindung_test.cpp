/*
 * Drives a cell binding from outside through rows that hold a single value. Probe makes two such
 * rows and one editable binding over a path with getter and setter, so a test needs just a value
 * and what it expects: typed text goes in through SchreibeText, while formatted text, order and
 * check box states come back out. Other tests build their own paths, to see what a missing setter
 * or a throwing function leads to. Where the expectations hang on German separators, names or
 * order, a test sets the culture first.
 */
#include "ui/controls/tabellendaten/Zellbindung.h"

#include "ui/core/Anwendung.h"
#include "ui/core/daten/INotifyPropertyChanged.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

enum class Farbe : uint8_t { Rot, Blau };
TERVAN_AUFZAEHLUNG(Farbe, Rot, Blau)

template <typename T>
struct Zeile : Objekt, INotifyPropertyChanged {
    T Wert{};
};

/// A row with one value, and the binding to that.
template <typename T>
struct Probe {
    // Eine holds the value under test. Andere is the second row, for comparing and for moving a
    // subscription.
    Ref<Zeile<T>> Eine = Neu<Zeile<T>>(), Andere = Neu<Zeile<T>>();
    Ref<Zellbindung> Bindung = Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Zeile<T>, T>(
            u"Wert", [](Zeile<T>& z) { return z.Wert; }, [](Zeile<T>& z, const T& wert) { z.Wert = wert; }),
        true);

    explicit Probe(T wert = {}) { Eine->Wert = wert; }
    // The buffer starts full of question marks and is cut to the answered length, so a length
    // beyond what was written would show up in the text.
    std::u16string Text(std::u16string_view format = {}, size_t platz = 40) {
        std::u16string ziel(platz, u'?');
        ziel.resize(Bindung->Formatiere(Eine.get(), ziel, format, Kultur::Aktuell()));
        return ziel;
    }
    std::u16string Tippe(std::u16string_view text) {
        return Bindung->SchreibeText(Eine.get(), text, Kultur::Aktuell());
    }
    // Only the sign of Vergleiche counts, so it is reduced to -1, 0 or 1. The swapped call has to
    // be negative exactly when this one is positive.
    int Vergleich(T andere) {
        Andere->Wert = std::move(andere);
        const int hin = Bindung->Vergleiche(Eine.get(), Andere.get());
        EXPECT_EQ(Bindung->Vergleiche(Andere.get(), Eine.get()) < 0, hin > 0);
        return hin < 0 ? -1 : hin > 0;
    }
};

TEST(Zellbindung, GetippteTexteWerdenWerte) {
    Kulturwechsel deutsch(u"de-DE");
    // The expected value also gives the type of the row. An empty answer means that the text was
    // taken.
    auto liest = [](auto wert, std::u16string_view text) {
        Probe<decltype(wert)> probe;
        EXPECT_EQ(probe.Tippe(text), u"");
        EXPECT_TRUE(Gleich(probe.Eine->Wert, wert));
    };
    // Group separators and the spaces around the number don't count.
    liest(-1234567, u" -1.234.567 ");
    liest(uint8_t(255), u"255");
    liest(1234.5, u"1.234,5");
    liest(std::numeric_limits<double>::infinity(), u"∞");
    liest(true, u" TRUE ");
    liest(u'x', u" x");
    liest(TimeSpan(std::chrono::minutes(90)), u"1:30");
    // Strings are the exception to trimming: spaces are part of the value.
    liest(std::u16string(u" so "), u" so ");
    liest(std::optional(false), u"False");
    // 845 minutes are 14 hours and 5 minutes.
    liest(DateTime(2026, 12, 24, std::chrono::minutes(845)), u"24.12.2026 14:05");
    liest(DateOnly{{2026, 12, 24}}, u"Do, 24. Dez 2026");
    // 570 minutes are 9:30, typed here without a colon.
    liest(TimeOnly{std::chrono::minutes(570)}, u"930");
    liest(*Decimal::Lies(u"1234567.10", Kultur::Invariant()), u"1.234.567,10");
    liest(*Guid::Lies(u"0123456789abcdef0123456789abcdef"), u"{01234567-89AB-CDEF-0123-456789ABCDEF}");

    // Nothing typed stands for the type's own nothing.
    Probe zahl(7);
    // The type has to be named here; from a plain 7 it would be deduced as int.
    Probe<std::optional<int>> fehlend(7);
    EXPECT_TRUE(zahl.Tippe(u"  ").empty() && fehlend.Tippe(u"").empty());
    // An empty text writes a default-made value: 0 for int, an empty optional for the other.
    EXPECT_TRUE(zahl.Eine->Wert == 0 && !fehlend.Eine->Wert);
}

TEST(Zellbindung, SagtWarumEinTextNichtPasst) {
    Kulturwechsel deutsch(u"de-DE");
    // The message quotes the text as trimmed, without the space in front.
    EXPECT_EQ(Probe(7).Tippe(u" 99999999999"),
              u"„99999999999“ ist keine ganze Zahl von -2147483648 bis 2147483647.");
    // In German the dot separates groups, and a single digit after it makes no group. The text is
    // refused rather than read as 15.
    EXPECT_EQ(Probe(7).Tippe(u"1.5"), u"„1.5“ ist keine ganze Zahl von -2147483648 bis 2147483647.");
    // Too large for a double. Infinity has to be typed as such.
    EXPECT_EQ(Probe(7.0).Tippe(u"1E999"), u"„1E999“ ist keine Zahl.");
    EXPECT_EQ(Probe(7.0).Tippe(u"1.5"), u"„1.5“ ist keine Zahl.");
    EXPECT_EQ(Probe(true).Tippe(u"ja"), u"„ja“ ist weder True noch False.");
    EXPECT_EQ(Probe(u'x').Tippe(u"xy"), u"„xy“ ist nicht genau ein Zeichen.");
    EXPECT_EQ(Probe(TimeSpan()).Tippe(u"25:99"), u"„25:99“ ist keine gültige Zeitspanne.");
    EXPECT_EQ(Probe(DateTime()).Tippe(u"30.2.2026"), u"„30.2.2026“ ist kein gültiges Datum.");
    EXPECT_EQ(Probe(TimeOnly()).Tippe(u"25:00"), u"„25:00“ ist keine gültige Uhrzeit.");
    EXPECT_EQ(Probe(Guid()).Tippe(u"123"), u"„123“ ist keine gültige GUID.");
    EXPECT_EQ(Probe(Decimal()).Tippe(u"1,5 m"), u"„1,5 m“ ist keine Zahl.");
    EXPECT_EQ(Probe(Farbe::Rot).Tippe(u"Blau"), u"Werte vom Typ Farbe lassen sich nicht als Text eingeben.");
    // 42 units, of which 40 may be quoted. The fortieth is the first half of the emoji, so 39
    // letters remain.
    EXPECT_EQ(Probe(7.0).Tippe(std::u16string(39, u'a') + u"😀b"),
              u"„" + std::u16string(39, u'a') + u"…“ ist keine Zahl."); // no half characters
    // One character more than MaxText.
    EXPECT_EQ(Probe(7).Tippe(std::u16string(65'537, u'1')), u"Der Text ist länger als 65536 Zeichen.");

    Probe probe(7);
    EXPECT_EQ(probe.Bindung->Schreibe(probe.Eine.get(), Verpacke(1.5)),
              u"Der Wert vom Typ Double passt nicht zu Int32.");
    // The row is a boxed number here, which isn't a Zeile<int>.
    EXPECT_EQ(probe.Bindung->Schreibe(Verpacke(1).get(), Verpacke(1)), u"Die Zeile passt nicht zur Spalte.");
    // None of the refused writes has touched the row.
    EXPECT_EQ(probe.Eine->Wert, 7);

    // A path without a setter. Bound as read-only, the binding itself refuses; bound as editable,
    // the path does, and the message differs.
    const auto pfad = Bindung::BindingPath::Stufe<Zeile<int>, int>(u"", [](auto& z) { return z.Wert; });
    EXPECT_EQ(Zellbindung::Aus(pfad, false)->SchreibeText(probe.Eine.get(), u"1", Kultur::Aktuell()),
              u"Die Zelle ist schreibgeschützt.");
    EXPECT_EQ(Zellbindung::Aus(pfad, true)->SchreibeText(probe.Eine.get(), u"1", Kultur::Aktuell()),
              u"Der Wert liess sich nicht schreiben.");
}

TEST(Zellbindung, FehlerDesProgrammsGehenAnDieAnwendung) {
    const auto pfad = Bindung::BindingPath::Stufe<Zeile<int>, int>(
        u"", [](auto&) -> int { throw InvalidOperationException(u"Lesen"); },
        [](auto&, int) { throw InvalidOperationException(u"Voll."); });
    const auto bindung = Zellbindung::Aus(pfad, true);
    const auto zeile = Neu<Zeile<int>>();
    int gemeldet = 0;
    // Kept in a variable, since the same callback is needed for taking it off again. The event
    // belongs to the whole program, and the callback refers to a local counter.
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> zaehler = [&](auto&) { gemeldet++; };
    Anwendung::UnhandledException += zaehler;
    char16_t ziel[4];
    EXPECT_EQ(bindung->Formatiere(zeile.get(), ziel, {}, Kultur::Aktuell()), 0u);
    EXPECT_FALSE(bindung->Lies(zeile.get()));
    // The user gets the exception's own words behind the general sentence.
    EXPECT_EQ(bindung->Schreibe(zeile.get(), Verpacke(1)), u"Der Wert liess sich nicht schreiben: Voll.");
    Anwendung::UnhandledException -= zaehler;
    // One report for each of the three calls: formatting, reading and writing.
    EXPECT_EQ(gemeldet, 3);
}

TEST(Zellbindung, FormatiertInDenPlatzDenEsGibt) {
    Kulturwechsel deutsch(u"de-DE");
    EXPECT_EQ(Probe(1234.5).Text(), u"1234,5");
    EXPECT_EQ(Probe(1234.5).Text(u"N2"), u"1.234,50");
    // Formatted as a float. Widened to double first, it would show the digits of 0.10000000149.
    EXPECT_EQ(Probe(0.1f).Text(), u"0,1");
    // The one value whose amount doesn't fit its own type.
    EXPECT_EQ(Probe(std::numeric_limits<int64_t>::min()).Text(), u"-9223372036854775808");
    // The three digits are counted without the sign.
    EXPECT_EQ(Probe(-7).Text(u"D3"), u"-007");
    // Hex keeps to the width of the type: 16 bits make four digits.
    EXPECT_EQ(Probe(int16_t(-2)).Text(u"X"), u"FFFE");
    EXPECT_EQ(Probe(uint8_t(10)).Text(u"X2"), u"0A");
    const DateTime abends(2026, 12, 24, std::chrono::minutes(845));
    EXPECT_EQ(Probe(abends).Text(), u"24.12.2026 14:05:00");
    EXPECT_EQ(Probe(abends).Text(u"D"), u"Donnerstag, 24. Dezember 2026");
    EXPECT_EQ(Probe(abends).Text(u"d. MMM"), u"24. Dez");
    EXPECT_EQ(Probe(abends).Text(u"M"), u"24. Dezember");
    EXPECT_EQ(Probe(abends).Text(u"s"), u"2026-12-24T14:05:00");
    // 14 hours, 5 minutes and a quarter of a second, below zero. The backslashes make the colons
    // plain text.
    EXPECT_EQ(Probe(TimeSpan(-std::chrono::milliseconds(845 * 60'000 + 250))).Text(u"h\\:mm\\:ss.ff"),
              u"-14:05:00.25");
    EXPECT_EQ(Probe(std::optional(DateOnly{abends})).Text(), u"24.12.2026");
    EXPECT_EQ(Probe(TimeOnly{abends.Uhrzeit()}).Text(), u"14:05");
    EXPECT_EQ(Probe<Ref<Objekt>>(Verpacke(Decimal(12))).Text(u"F2"), u"12,00");
    // What doesn't fit is cut off without an error.
    EXPECT_EQ(Probe(123456).Text({}, 3), u"123");
    EXPECT_EQ(Probe(true).Text(), u"True");
    EXPECT_EQ(Probe(Farbe::Blau).Text(), u"Blau");
    EXPECT_EQ(Probe(std::optional<int>()).Text(), u"");
    EXPECT_EQ(Probe<Ref<Objekt>>(Verpacke(2.5)).Text(u"F2"), u"2,50");
    EXPECT_EQ(Probe<Ref<Objekt>>(Verpacke(u"so")).Text(), u"so");
}

TEST(Zellbindung, OrdnetFehlendesZuerst) {
    Kulturwechsel deutsch(u"de-DE");
    const double nan = std::nan("");
    // NaN stands before all numbers and is equal to itself; with the plain operators it would have
    // no place in a sort.
    EXPECT_EQ(Probe(nan).Vergleich(-1e300), -1);
    EXPECT_EQ(Probe(nan).Vergleich(nan), 0);
    EXPECT_EQ(Probe(std::optional<int>()).Vergleich(-5), -1);
    EXPECT_EQ(Probe(false).Vergleich(true), -1);
    // By code unit Ä would come after B.
    EXPECT_EQ(Probe<std::u16string>(u"Äpfel").Vergleich(u"Birnen"), -1);
    // Compared as numbers; as texts, 10 would come before 9.
    EXPECT_EQ(Probe<Ref<Objekt>>(Verpacke(9)).Vergleich(Verpacke(10)), -1);
    EXPECT_EQ(Probe<Ref<Objekt>>(nullptr).Vergleich(Verpacke(10)), -1);

    Probe probe(-5);
    // A row of a foreign type counts as one without a value, and so does null.
    const auto fremd = Verpacke(1);
    EXPECT_LT(probe.Bindung->Vergleiche(fremd.get(), probe.Eine.get()), 0);
    EXPECT_EQ(probe.Bindung->Vergleiche(fremd.get(), nullptr), 0);
}

TEST(Zellbindung, WahrheitswerteSindKaestchen) {
    using enum KaestchenZustand;
    auto kaestchen = [](auto probe) { return probe.Bindung->LiesKaestchen(probe.Eine.get()); };
    EXPECT_EQ(kaestchen(Probe(true)), An);
    EXPECT_EQ(kaestchen(Probe(std::optional(false))), Aus);
    // Absent is a state of its own, while a number has no check box at all.
    EXPECT_EQ(kaestchen(Probe(std::optional<bool>())), Unbestimmt);
    EXPECT_EQ(kaestchen(Probe(1)), Keins);
}

TEST(Zellbindung, EinAboFolgtDerZeile) {
    Probe probe(1);
    int gerufen = 0;
    const auto abo = probe.Bindung->NeuesZellAbo([&] { gerufen++; });
    abo->Haenge(probe.Eine.get());
    // The subscription hangs on one row at a time, so this lets go of the first.
    abo->Haenge(probe.Andere.get());
    // Raised by hand, since assigning Wert tells nobody.
    probe.Eine->PropertyChanged(*probe.Eine, u"Wert");
    EXPECT_EQ(gerufen, 0);
    probe.Andere->PropertyChanged(*probe.Andere, u"Wert");
    // Null lets go of the last row; the change after it must not count.
    abo->Haenge(nullptr);
    probe.Andere->PropertyChanged(*probe.Andere, u"Wert");
    EXPECT_EQ(gerufen, 1);
}

} // namespace
} // namespace Tervan::UI::Controls
