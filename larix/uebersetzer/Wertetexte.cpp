/*
 * Turns the texts of attribute values into C# expressions: numbers, enumeration values, addresses,
 * times, dates, colours, grid lengths, key gestures and lists of numbers. A converter that refuses
 * its text returns nothing and puts a German message with the expected form into grund. Texts are
 * checked here, during translation, even where the generated code parses them again at run time.
 * Numbers are read and written with the invariant culture, and most converters for fractional
 * numbers go through Endliche and Doppel.
 */
#include "larix/uebersetzer/Wertetexte.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Tastenworte.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/TimeSpan.h"
#include "basis/zahlen/Zahl.h"
#include "global/grafik/Farbnamen.h"
#include "plattform/csharp/Syntaxregeln.h"

#include <charconv>
#include <chrono>

using Tervan::CSharp::SpecialType;

namespace Tervan::UI::Larix::Wertetexte {

namespace {

// Separates numbers in Zahlenteile only; LiesZahlen asks IstWhiteSpace instead.
constexpr std::u16string_view XmlLeerraum = u" \t\r\n";

// Infinity and NaN have no literal in C#, so they are kept out here. Kommazahl handles their names
// before it comes to this point.
std::optional<double> Endliche(std::u16string_view text) {
    auto zahl = LiesZahl(text, Kultur::Invariant());
    return zahl && std::isfinite(*zahl) ? zahl : std::nullopt;
}

} // namespace

// Numbers ---------------------------------------------------------------------------

std::u16string Doppel(double x) {
    // A literal such as 5 would be an int in C#, so it becomes 5.0; a text with a point or an
    // exponent is a double already. The value must be finite, as a word would get the ending too.
    std::u16string text = ZahlText(x, Kultur::Invariant());
    if (text.find_first_of(u".E") == text.npos)
        text += u".0";
    return text;
}

// Without a suffix; Kommazahl appends the F that makes it a float literal.
std::u16string Einfach(float x) { return ZahlText(x, Kultur::Invariant()); }

namespace {

using Gross = unsigned __int128;
// The largest magnitude of a C# decimal, 96 bits of ones. It also limits the digit loops: a value
// up to here times 10 plus 9 still fits into 128 bits, so the check can come after the
// multiplication.
constexpr Gross MaxDezimal = (Gross(1) << 96) - 1;

std::u16string Ziffern(Gross zahl) {
    std::u16string text;
    // The loop tests at its end, so that zero gives "0" and not an empty text.
    do
        text.insert(text.begin(), static_cast<char16_t>(u'0' + static_cast<int>(zahl % 10)));
    while (zahl /= 10);
    return text;
}

// Limits of an integer type as digits, the suffix of its literals, and the keyword for a cast. The
// keyword is there only for types that have no literal suffix in C#; elsewhere it stays empty.
struct Ganzform {
    std::u16string_view Unten, Oben, Endung, Wort;
};
Ganzform FormVon(SpecialType typ) {
    switch (typ) {
    case SpecialType::SByte:
        return {u"-128", u"127", u"", u"sbyte"};
    case SpecialType::Byte:
        return {u"0", u"255", u"", u"byte"};
    case SpecialType::Int16:
        return {u"-32768", u"32767", u"", u"short"};
    case SpecialType::UInt16:
        return {u"0", u"65535", u"", u"ushort"};
    case SpecialType::UInt32:
        return {u"0", u"4294967295", u"U"};
    case SpecialType::Int64:
        return {u"-9223372036854775808", u"9223372036854775807", u"L"};
    case SpecialType::UInt64:
        return {u"0", u"18446744073709551615", u"UL"};
    // Int32 and each type not listed above get the limits of int.
    default:
        return {u"-2147483648", u"2147483647", u""};
    }
}

/// Whether the digits of `a` mean more than those of `b`; neither has zeros in front.
bool IstMehr(std::u16string_view a, std::u16string_view b) {
    // Without leading zeros the longer number is the greater one, and at equal length the order of
    // the characters is that of the values: "1000" is more than "999", and "256" more than "255".
    return a.size() != b.size() ? a.size() > b.size() : a > b;
}

} // namespace

// Writes an integer literal for the type. The digits are read into 128 bits and written anew,
// which removes a plus sign and leading zeros: "+007" gives 7, or 7L for Int64. The limits are
// compared as digits, so one path serves signed and unsigned types.
Ausdruck Ganzzahl(std::u16string_view text, SpecialType typ, std::u16string& grund) {
    const bool minus = text.starts_with(u'-');
    if (minus || text.starts_with(u'+'))
        text.remove_prefix(1);
    Gross betrag = 0;
    for (char16_t c : text) {
        if (c < u'0' || c > u'9' || (betrag = betrag * 10 + (c - u'0')) > MaxDezimal) {
            // An emptied text marks the failure, so a wrong character, too large a number and a
            // missing digit share the message below.
            text = {};
            break;
        }
    }
    if (text.empty()) {
        grund = u"Ganzzahl erwartet.";
        return std::nullopt;
    }
    const Ganzform form = FormVon(typ);
    std::u16string ziffern = Ziffern(betrag);
    std::u16string_view grenze = form.Oben;
    // A minus before zero is ignored, so "-0" is 0 for unsigned types as well. For "-128" as SByte
    // the limit is "128" and the number passes; for "-1" as Byte the limit is "0" and it is
    // refused.
    if (minus && betrag) {
        grenze = form.Unten;
        if (grenze.starts_with(u'-'))
            grenze.remove_prefix(1);
    }
    if (IstMehr(ziffern, grenze)) {
        grund = Formatiere(u"Die Zahl liegt ausserhalb von {0} bis {1}.", form.Unten, form.Oben);
        return std::nullopt;
    }
    if (minus && betrag)
        ziffern.insert(0, 1, u'-');
    return ziffern.append(form.Endung);
}

// Puts a cast before a number literal of the small integer types: 5 becomes (byte)5. Other
// expressions, such as a name or a call, and types without a keyword in FormVon stay as they are.
std::u16string MitTyp(std::u16string ausdruck, const Steckbrief& typ) {
    std::u16string_view wort = FormVon(typ.Sondertyp).Wort;
    const bool istZahl =
        !ausdruck.empty() && (ausdruck[0] == u'-' || (ausdruck[0] >= u'0' && ausdruck[0] <= u'9'));
    return wort.empty() || !istZahl ? ausdruck : Verbinde(u"(", wort, u")", ausdruck);
}

namespace {

/// Saturates above MaxDezimal.
Gross WertVon(std::u16string_view ziffern) {
    Gross wert = 0;
    // Stops at the first value above the limit. That value isn't exact, but it is enough for the
    // caller to see that the digits don't fit.
    for (char16_t c : ziffern)
        if ((wert = wert * 10 + (c - u'0')) > MaxDezimal)
            break;
    return wert;
}

/// A decimal as C# keeps it: 96 bits, up to 28 of its digits behind the point, also zeros at the end. What is
/// too much there is rounded half to even.
Ausdruck Dezimal(std::u16string_view text) {
    // Only checks the form. The value as a double would lose digits, so the digits are taken from
    // the text itself below.
    if (!LiesZahl(text, Kultur::Invariant()))
        return std::nullopt;
    const size_t e = std::min(text.find_first_of(u"eE"), text.size());
    const size_t punkt = std::min(text.find(u'.'), e);
    int hoch = 0;
    // An exponent too large to read counts as 1000 in its direction. The limit keeps the number of
    // zeros added below small, and is far beyond the 28 places and 29 digits of a decimal.
    if (e < text.size())
        hoch =
            std::clamp(LiesGanzzahl<int>(text.substr(e + 1)).value_or(text[e + 1] == u'-' ? -1'000 : 1'000),
                       -1'000, 1'000);
    std::u16string ziffern;
    for (char16_t c : text.substr(0, e))
        if (c >= u'0' && c <= u'9')
            ziffern += c;
    // The number of digits behind the point once the exponent is applied: "1.50" has 2, "1.5e3"
    // has 1 - 3 = -2. A negative number becomes zeros at the end, here 1500, and the count goes to
    // 0.
    auto stellen = static_cast<int64_t>(punkt == e ? 0 : e - punkt - 1) - hoch;
    if (stellen < 0)
        ziffern.append(static_cast<size_t>(-std::exchange(stellen, 0)), u'0');
    // Leaves at least one digit before the point: "1e-3" has 3 places and becomes 0001.
    if (ziffern.size() <= static_cast<size_t>(stellen))
        ziffern.insert(0, static_cast<size_t>(stellen) + 1 - ziffern.size(), u'0');

    Gross wert = 0;
    // weg is the number of digits cut off at the end, at first those beyond 28 places. If the rest
    // still needs more than 96 bits, one more is cut. Each round starts from all the digits, so
    // nothing is rounded twice.
    for (auto weg = std::max<int64_t>(stellen - 28, 0);; weg++) {
        // Only digits behind the point may go. If the integer part itself is too large, there is
        // no such decimal.
        if (weg > stellen)
            return std::nullopt;
        const std::u16string_view rest = std::u16string_view(ziffern).substr(ziffern.size() - weg);
        wert = WertVon(std::u16string_view(ziffern).substr(0, ziffern.size() - weg));
        // Rounds up when the part cut off is more than half, or exactly half after an odd digit.
        // "25e-29" has 29 places, so the 5 goes; 2 is even and stays, whereas "35e-29" becomes 4
        // in the last place. An empty rest compares less than "5" and changes nothing.
        if (rest >= u"5" && (rest[0] > u'5' || rest.find_first_not_of(u'0', 1) != rest.npos || wert % 2))
            wert++;
        if (wert <= MaxDezimal) {
            stellen -= weg;
            break;
        }
    }
    ziffern = Ziffern(wert);
    if (stellen > 0) {
        const auto hinten = static_cast<size_t>(stellen);
        // Zeros in front may have been lost in the conversion to a number; they are needed again
        // to place the point. The value 5 with 3 places becomes 0005 and then 0.005.
        if (ziffern.size() <= hinten)
            ziffern.insert(0, hinten + 1 - ziffern.size(), u'0');
        ziffern.insert(ziffern.size() - hinten, 1, u'.');
    }
    // A zero loses its sign, also one that came about by rounding.
    return Verbinde(wert && text[0] == u'-' ? u"-" : u"", ziffern, u"M");
}

} // namespace

Ausdruck Kommazahl(std::u16string_view text, SpecialType typ, std::u16string& grund) {
    if (typ == SpecialType::Decimal) {
        auto zahl = Dezimal(text);
        if (!zahl)
            grund = u"Dezimalzahl erwartet.";
        return zahl;
    }
    // The names are compared exactly, with their case. "Auto" becomes NaN, and for float the
    // constants come from float instead of double.
    const bool einfach = typ == SpecialType::Single;
    static constexpr std::pair<std::u16string_view, std::u16string_view> benannte[] = {
        {u"Auto", u".NaN"},
        {u"NaN", u".NaN"},
        {u"Infinity", u".PositiveInfinity"},
        {u"-Infinity", u".NegativeInfinity"}};
    for (auto [name, glied] : benannte)
        if (text == name)
            return Verbinde(einfach ? u"float" : u"double", glied);
    auto zahl = Endliche(text);
    // The range is checked before the cast to float: "1e40" is a finite double but lies beyond the
    // largest float.
    if (!zahl || (einfach && std::abs(*zahl) > std::numeric_limits<float>::max())) {
        grund = u"Zahl erwartet (Punkt als Dezimaltrenner; auch Auto, NaN, Infinity).";
        return std::nullopt;
    }
    return einfach ? Einfach(static_cast<float>(*zahl)) + u'F' : Doppel(*zahl);
}

// Looks up the names of an enumeration without regard to case and writes them as declared, with
// the full type in front. With the Flags attribute, "a, B" becomes T.A | T.B; without it, the
// whole text must be one name. Numbers match no name and are refused.
Ausdruck EnumWert(std::u16string_view text, const Steckbrief& typ, std::u16string& grund) {
    std::vector<CSharp::ISymbol> glieder;
    // GetMembers can return more than the values of the enumeration; only fields with a constant
    // count.
    for (const CSharp::ISymbol& s : typ.Typ.GetMembers())
        if (auto feld = s.As<CSharp::IFieldSymbol>(); feld && feld.HasConstantValue())
            glieder.push_back(s);
    const auto attribute = typ.Typ.GetAttributes();
    const bool flaggen = std::ranges::any_of(attribute, [](const CSharp::AttributeData& a) {
        return a.AttributeClass.ToDisplayString() == u"System.FlagsAttribute";
    });

    std::u16string ausdruck;
    for (std::u16string_view rest = text;;) {
        const size_t ende = flaggen ? std::min(rest.find_first_of(u",|"), rest.size()) : rest.size();
        const std::u16string_view teil = Trimme(rest.substr(0, ende));
        auto glied = std::ranges::find_if(
            glieder, [&](const CSharp::ISymbol& g) { return Gleich(g.Name(), teil, GrossKlein::Egal); });
        // One unknown part spoils the whole text. The parts found so far are dropped and the
        // message lists all names. A separator at the end leads here too, since the part after it
        // is empty.
        if (glied == glieder.end())
            break;
        ausdruck.append(ausdruck.empty() ? u"" : u" | ").append(typ.Voll).append(u".");
        ausdruck += CSharp::SyntaxFacts::Maskiere(glied->Name());
        if (ende == rest.size())
            return ausdruck;
        rest.remove_prefix(ende + 1);
    }
    std::u16string namen;
    for (const CSharp::ISymbol& g : glieder)
        namen.append(namen.empty() ? u"" : u", ").append(g.Name());
    grund = Formatiere(u"Erlaubt sind {0}.", namen);
    return std::nullopt;
}

// Addresses, times --------------------------------------------------------------------

namespace {

/// "www.beispiel.de"; letters of all languages count.
bool IstRechnername(std::u16string_view name) {
    // One point at the end is the usual mark of a complete name and doesn't count as an empty
    // part.
    if (name.ends_with(u'.'))
        name.remove_suffix(1);
    return std::ranges::all_of(Teile(name, u'.'), [](std::u16string_view teil) {
        return !teil.empty() && teil.size() <= 63 && std::ranges::all_of(teil, [](char16_t c) {
            // The comparison with 0x80 comes first, so isalnum only sees values that it is defined
            // for.
            return c >= 0x80 || std::isalnum(c) || c == u'-' || c == u'_';
        });
    });
}

/// The host and port of an address such as "https://host:80/…" must make sense; all else is an address, but
/// for "c:" without a path from there.
bool IstAdresse(std::u16string_view text) {
    const size_t doppelpunkt = text.find(u':');
    // One letter and a colon is a drive, not a scheme: "c:/bild.png" passes, while "c:" and
    // "c:bild.png" don't.
    if (doppelpunkt == 1 && text[0] < 0x80 && std::isalpha(text[0]))
        return text.size() > 2 && (text[2] == u'/' || text[2] == u'\\');
    const std::u16string_view schema = text.substr(0, std::min(doppelpunkt, text.size()));
    const bool hatSchema =
        doppelpunkt != text.npos && schema.size() > 1 && std::ranges::all_of(schema, [](char16_t c) {
            return c < 0x80 && (std::isalnum(c) || c == u'+' || c == u'-' || c == u'.');
        });
    // Relative addresses and schemes without a host, such as "mailto:", end here and pass.
    if (!hatSchema || !text.substr(doppelpunkt).starts_with(u"://"))
        return true;
    std::u16string_view wirt = text.substr(doppelpunkt + 3);
    wirt = wirt.substr(0, wirt.find_first_of(u"/?#"));
    if (wirt.empty())
        return Gleich(schema, u"file", GrossKlein::EgalAscii);
    wirt.remove_prefix(wirt.rfind(u'@') + 1); // none: -1
    const bool istNummer = wirt.starts_with(u'[');
    // An address in square brackets has colons of its own. Cutting up to the closing bracket
    // leaves "]:80", so the search for the port can't hit one of them.
    if (istNummer) {
        const size_t klammer = wirt.find(u']');
        if (klammer == wirt.npos)
            return false;
        wirt.remove_prefix(klammer);
    }
    const size_t port = wirt.rfind(u':');
    // The port must fit into 16 bits, so 70000 is refused. A colon with nothing behind it is
    // accepted.
    if (port != wirt.npos && port + 1 < wirt.size() && !LiesGanzzahl<uint16_t>(wirt.substr(port + 1)))
        return false;
    constexpr std::u16string_view imNetz[] = {u"http", u"https", u"ws", u"wss", u"ftp"};
    if (!istNummer && std::ranges::any_of(imNetz, [&](std::u16string_view s) {
            return Gleich(s, schema, GrossKlein::EgalAscii);
        }))
        return IstRechnername(wirt.substr(0, port));
    // Other schemes may have hosts of any form. They only need some text that doesn't begin with
    // the port and has no spaces, control characters or the characters listed here.
    constexpr std::u16string_view verboten = u"<>\"\\^`{|}";
    return port != 0 && !wirt.empty() && std::ranges::none_of(wirt, [&](char16_t c) {
               return c <= u' ' || verboten.find(c) != verboten.npos;
           });
}

} // namespace

Ausdruck Adresse(std::u16string_view text, std::u16string& grund) {
    if (!text.empty() && IstAdresse(text))
        return Verbinde(u"new global::System.Uri(", CSharp::ObjectDisplay::FormatLiteral(text),
                        u", global::System.UriKind.RelativeOrAbsolute)");
    grund = Verbinde(text.empty() ? u"Adresse erwartet" : u"Keine gültige Adresse",
                     u" (absolut wie https://… oder relativ wie seite.html).");
    return std::nullopt;
}

// The time is written as a count of ticks of 100 nanoseconds, so the generated code has nothing to
// parse: "0:0:1" becomes FromTicks(10000000L).
Ausdruck Zeitspanne(std::u16string_view text, std::u16string& grund) {
    if (auto spanne = TimeSpan::Lies(text))
        return Verbinde(u"global::System.TimeSpan.FromTicks(", ZahlText(spanne->Ticks()), u"L)");
    grund = u"Zeitspanne wie 0:0:1, 00:00:00.5 oder 1.02:03:04 ([-][Tage.]hh:mm[:ss[.fffffff]]) erwartet.";
    return std::nullopt;
}

// Reads a date with an optional time in fixed places. The pattern is checked first, then the
// length, then the ranges, so that the message names the first wrong place, counted from 1.
Ausdruck Datum(std::u16string_view text, std::u16string& grund) {
    // A 0 stands for any digit; the other characters must appear as they are.
    constexpr std::u16string_view muster = u"0000-00-00T00:00:00";
    auto falsch = [&](size_t stelle, const auto&... was) {
        grund = Verbinde(
            u"Datum wie yyyy-MM-dd, yyyy-MM-ddTHH:mm oder yyyy-MM-ddTHH:mm:ss (ISO 8601) erwartet. Stelle ",
            stelle, u": ", was...);
        return std::nullopt;
    };
    for (size_t i = 0; i < std::min(text.size(), muster.size()); i++)
        if (muster[i] == u'0' && !(text[i] >= u'0' && text[i] <= u'9'))
            return falsch(i + 1, u"Ziffer erwartet.");
        else if (muster[i] != u'0' && text[i] != muster[i])
            return falsch(i + 1, u"„", muster[i], u"“ erwartet.");
    // Complete forms end after the day, the minutes or the seconds. A text of 12 characters is
    // reported as incomplete at place 13, one of 20 characters at place 20 as having something too
    // many.
    if (text.size() != 10 && text.size() != 16 && text.size() != 19)
        return falsch(std::min(text.size(), muster.size()) + 1, text.size() <= muster.size()
                                                                    ? u"Der Text ist unvollständig."
                                                                    : u"Unerwartetes Zeichen am Ende.");

    auto zahl = [&](size_t von, size_t laenge) {
        // Parts that the text doesn't reach count as 0, so "2024-05-01" means midnight. The
        // pattern check has made sure that only digits stand here, so value() finds a number.
        return text.size() < von + laenge ? 0u : LiesGanzzahl<unsigned>(text.substr(von, laenge)).value();
    };
    const unsigned jahr = zahl(0, 4), monat = zahl(5, 2), tag = zahl(8, 2);
    const unsigned stunde = zahl(11, 2), minute = zahl(14, 2), sekunde = zahl(17, 2);
    // Four digits allow the year 0000, but DateTime begins with the year 1.
    if (jahr == 0)
        return falsch(1, u"Das Jahr muss von 0001 bis 9999 reichen.");
    if (monat < 1 || monat > 12)
        return falsch(6, u"Der Monat muss von 01 bis 12 reichen.");
    using namespace std::chrono;
    // The month must have been checked before, as the last day is defined only for valid months.
    // For 2023-02 it is 28, for 2024-02 it is 29.
    const auto letzter = static_cast<unsigned>(
        year_month_day_last(year(static_cast<int>(jahr)), month_day_last(month(monat))).day());
    if (tag < 1 || tag > letzter)
        return falsch(9, u"Der Monat ", DezimalText(jahr, 4), u"-", DezimalText(monat, 2), u" hat ", letzter,
                      u" Tage.");
    if (stunde > 23)
        return falsch(12, u"Die Stunde muss von 00 bis 23 reichen.");
    if (minute > 59)
        return falsch(15, u"Die Minute muss von 00 bis 59 reichen.");
    if (sekunde > 59)
        return falsch(18, u"Die Sekunde muss von 00 bis 59 reichen.");

    std::u16string ausdruck = Verbinde(u"new global::System.DateTime(", ZahlText(jahr), u", ",
                                       ZahlText(monat), u", ", ZahlText(tag));
    // The constructor of DateTime takes three numbers or six, so hours, minutes and seconds are
    // added together: "2024-05-01T08:30" ends in 8, 30, 0.
    if (text.size() > 10)
        ausdruck += Verbinde(u", ", ZahlText(stunde), u", ", ZahlText(minute), u", ", ZahlText(sekunde));
    return ausdruck + u')';
}

// Colours, lengths, keys ----------------------------------------------------------------

Ausdruck Farbe(std::u16string_view text, std::u16string& grund) {
    // The test for an empty text comes first, because text[0] mustn't be read then.
    auto argb =
        text.empty() || text[0] == u'#' ? Global::LiesHexfarbe(text) : Global::Farbnamen::Versuche(text);
    if (!argb) {
        grund = u"Farbe als #RGB, #ARGB, #RRGGBB, #AARRGGBB oder als englischer Farbname (Red, "
                u"CornflowerBlue, Transparent …) erwartet.";
        return std::nullopt;
    }
    // Shifts the channel down to the lowest 8 bits: #80FF0000 gives 0x80, 0xFF, 0x00 and 0x00,
    // with alpha first.
    auto kanal = [&](int bit) { return HexText(*argb >> bit & 255, 2); };
    return Verbinde(u"global::Tervan.UI.Media.Color.FromArgb(0x", kanal(24), u", 0x", kanal(16), u", 0x",
                    kanal(8), u", 0x", kanal(0), u")");
}

Ausdruck Gitterlaenge(std::u16string_view text, std::u16string& grund) {
    constexpr std::u16string_view typ = u"global::Tervan.UI.Layout.GridLength";
    if (Gleich(text, u"Auto", GrossKlein::Egal))
        return Verbinde(typ, u".Auto");
    const bool anteil = text.ends_with(u'*');
    // The star takes one character off the end, as the bool counts as 1. "2*" becomes Star(2.0), a
    // lone "*" Star(1.0) and "100" Pixel(100.0).
    auto zahl = text == u"*" ? std::optional(1.0) : Endliche(text.substr(0, text.size() - anteil));
    if (zahl && *zahl >= 0)
        return Verbinde(typ, anteil ? u".Star(" : u".Pixel(", Doppel(*zahl), u")");
    grund = u"Auto, *, n* oder eine Zahl ab 0 erwartet.";
    return std::nullopt;
}

namespace {

/// Whether the enumeration beside the type has a key of this name. Where there is none, nobody can tell.
bool IstTaste(std::u16string_view name, const Steckbrief& typ) {
    const auto aufzaehlungen = typ.Typ.ContainingNamespace().GetTypeMembers(u"Key");
    // A single digit passes without a look at the enumeration, since a C# name can't begin with a
    // digit. Words known to Tastenworte pass as well.
    if (aufzaehlungen.empty() || (name.size() == 1 && name[0] >= u'0' && name[0] <= u'9') ||
        !Tastenworte::Name(Tastenworte::Tasten, name).empty())
        return true;
    const auto tasten = aufzaehlungen[0].GetMembers();
    return std::ranges::any_of(
        tasten, [&](const CSharp::ISymbol& taste) { return Gleich(taste.Name(), name, GrossKlein::Egal); });
}

} // namespace

// Checks a key combination but leaves its reading to KeyGesture.Parse, which gets the text
// unchanged. The part after the last plus sign is the key; those before it must be modifiers.
Ausdruck Tasten(std::u16string_view text, const Steckbrief& typ, std::u16string& grund) {
    auto teile = Teile(text, u'+');
    const std::u16string_view taste = Trimme(teile.back());
    teile.pop_back();
    for (std::u16string_view& teil : teile)
        teil = Tastenworte::Name(Tastenworte::Modifikatoren, Trimme(teil));
    std::ranges::sort(teile); // none may stand there twice, as "Ctrl" and "Strg" would
    // The key is tested for being empty as well, because IstTaste accepts anything where there is
    // no enumeration. An unknown modifier has become an empty text, and sorting has put equal ones
    // side by side.
    if (text.size() <= 64 && IstTaste(taste, typ) && !taste.empty() &&
        std::ranges::find(teile, u"") == teile.end() && std::ranges::adjacent_find(teile) == teile.end())
        return Verbinde(u"global::Tervan.UI.Eingabe.KeyGesture.Parse(",
                        CSharp::ObjectDisplay::FormatLiteral(text), u")");
    grund = u"Tastenkombination erwartet, etwa „Ctrl+S“, „Shift+F10“ oder „F5“.";
    return std::nullopt;
}

// Lists of numbers ------------------------------------------------------------------------

namespace {

/// The numbers' texts, between commas and white space. `leer`: nothing stood between two commas.
std::vector<std::u16string_view> Zahlenteile(std::u16string_view text, bool& leer) {
    std::vector<std::u16string_view> teile;
    // An empty text has no parts, but no empty element either, so the caller complains about the
    // count and not about a comma.
    if (text.empty())
        return teile;
    for (std::u16string_view stueck : Teile(text, u',')) {
        const size_t vorher = teile.size();
        for (size_t ort; (ort = stueck.find_first_not_of(XmlLeerraum)) != stueck.npos;) {
            stueck.remove_prefix(ort);
            teile.push_back(stueck.substr(0, stueck.find_first_of(XmlLeerraum)));
            stueck.remove_prefix(teile.back().size());
        }
        // A piece between commas that added no number was empty: "1,,2" sets the flag, "1, 2 3"
        // doesn't.
        leer |= teile.size() == vorher;
    }
    return teile;
}

/// Numbers separated by white space or single commas, at most `max` of them; an even count where they are
/// pairs.
std::optional<std::vector<double>> LiesZahlen(std::u16string_view text, size_t max, std::u16string_view was,
                                              std::u16string& grund, bool paare) {
    std::vector<double> zahlen;
    size_t ort = 0;
    auto falsch = [&](const auto&... teile) {
        grund = Verbinde(teile...);
        return std::nullopt;
    };
    auto ueberspringe = [&] {
        while (ort < text.size() && IstWhiteSpace(text[ort]))
            ort++;
    };
    // Each round reads one number and the separator behind it, so at the top ort is at the start
    // of a number or at a comma that doesn't belong there. An empty text gives an empty list, not
    // an error.
    for (ueberspringe(); ort < text.size();) {
        const size_t anfang = ort;
        while (ort < text.size() && text[ort] != u',' && !IstWhiteSpace(text[ort]))
            ort++;
        const std::u16string_view wort = text.substr(anfang, ort - anfang);
        if (wort.empty())
            return falsch(u"Unerwartetes Komma (Stelle ", anfang + 1, u").");
        auto zahl = Endliche(wort);
        if (!zahl)
            return falsch(u"„", wort, u"“ ist keine endliche Zahl (Stelle ", anfang + 1, u").");
        // max counts numbers, not pairs, so the message halves it for points.
        if (zahlen.size() == max)
            return falsch(u"Mehr als ", paare ? max / 2 : max, u" ", was, u" (Stelle ", anfang + 1, u").");
        zahlen.push_back(*zahl);

        ueberspringe();
        if (ort < text.size() && text[ort] == u',') {
            ort++;
            ueberspringe();
            // A comma promises another number. A second comma isn't caught here but by the next
            // round, which finds an empty word.
            if (ort == text.size())
                return falsch(u"Nach dem Komma fehlt eine Zahl (Stelle ", text.size() + 1, u").");
        }
    }
    if (paare && zahlen.size() % 2)
        return falsch(u"Zu x=", Doppel(zahlen.back()), u" fehlt der y-Wert (Stelle ", text.size() + 1, u").");
    return zahlen;
}

} // namespace

// Builds a constructor call for a type that takes a fixed count of numbers. "1,2" for a type T
// gives new T(1.0, 2.0), provided that 2 is among the counts allowed.
Ausdruck Zahlenreihe(std::u16string_view text, std::u16string_view typ,
                     std::initializer_list<size_t> anzahlen, std::u16string& grund) {
    bool leer = false;
    const auto teile = Zahlenteile(text, leer);
    if (leer) {
        grund = u"Leeres Element in der Zahlenliste (doppeltes, führendes oder abschliessendes Komma).";
        return std::nullopt;
    }
    if (std::ranges::find(anzahlen, teile.size()) == anzahlen.end()) {
        // Gives "1 oder 2 oder 4 Zahlen erwartet." for the counts 1, 2 and 4. The separator
        // depends on grund being empty, so the caller must pass it in empty.
        for (size_t anzahl : anzahlen)
            grund += Verbinde(grund.empty() ? u"" : u" oder ", anzahl);
        grund += u" Zahlen erwartet.";
        return std::nullopt;
    }
    std::u16string ausdruck = Verbinde(u"new ", typ, u"(");
    for (std::u16string_view teil : teile) {
        auto zahl = Endliche(teil);
        if (!zahl) {
            grund = Verbinde(u"„", teil, u"“ ist keine endliche Zahl.");
            return std::nullopt;
        }
        ausdruck.append(ausdruck.back() == u'(' ? u"" : u", ").append(Doppel(*zahl));
    }
    return ausdruck + u')';
}

// Up to 1,000 points are written out as an array, which spares the reading at run time. A longer
// list is passed on as text to keep the generated code short, but only after all its numbers have
// been checked here.
Ausdruck Punktliste(std::u16string_view text, std::u16string& grund) {
    constexpr std::u16string_view typ = u"global::Tervan.UI.Media.PointCollection";
    constexpr size_t imText = 1'000; // more of them are read at run time
    const auto zahlen = LiesZahlen(text, 2'000'000, u"Punkte", grund, true);
    if (!zahlen)
        return std::nullopt;
    if (zahlen->size() > 2 * imText)
        return Verbinde(typ, u".Parse(", CSharp::ObjectDisplay::FormatLiteral(text), u")");
    std::u16string ausdruck = Verbinde(u"new ", typ, u"(new global::Tervan.UI.Media.Point[] {");
    // Goes in steps of two; LiesZahlen has made sure of an even count, so i + 1 exists.
    for (size_t i = 0; i < zahlen->size(); i += 2)
        ausdruck += Verbinde(i ? u", " : u" ", u"new global::Tervan.UI.Media.Point(", Doppel((*zahlen)[i]),
                             u", ", Doppel((*zahlen)[i + 1]), u")");
    return ausdruck + u" })";
}

// Takes at most 10,000 values and writes them all out. An empty text gives an empty collection.
Ausdruck Zahlenliste(std::u16string_view text, std::u16string& grund) {
    const auto zahlen = LiesZahlen(text, 10'000, u"Werte", grund, false);
    if (!zahlen)
        return std::nullopt;
    std::u16string ausdruck = u"new global::Tervan.UI.Media.DoubleCollection(new double[] {";
    for (size_t i = 0; i < zahlen->size(); i++)
        ausdruck.append(i ? u", " : u" ").append(Doppel((*zahlen)[i]));
    return ausdruck + u" })";
}

} // namespace Tervan::UI::Larix::Wertetexte
