#pragma once

#include "larix/uebersetzer/Typkunde.h"

/// Values of attributes as C# expressions. Each function takes the text without white space around it and
/// gives nothing for a text that stands for no such value; then `grund` says why, in words that end a
/// message.
namespace Tervan::UI::Larix::Wertetexte {

using Ausdruck = std::optional<std::u16string>;

/// The names that a FontWeight can have.
inline constexpr std::pair<std::u16string_view, std::u16string_view> Schriftgewichte[] = {
    {u"Thin", u"100"},      {u"ExtraLight", u"200"}, {u"Light", u"300"},    {u"Normal", u"400"},
    {u"Regular", u"400"},   {u"Medium", u"500"},     {u"SemiBold", u"600"}, {u"Bold", u"700"},
    {u"ExtraBold", u"800"}, {u"Black", u"900"}};

Ausdruck Ganzzahl(std::u16string_view text, CSharp::SpecialType typ, std::u16string& grund);
Ausdruck Kommazahl(std::u16string_view text, CSharp::SpecialType typ, std::u16string& grund);
Ausdruck EnumWert(std::u16string_view text, const Steckbrief& typ, std::u16string& grund);
Ausdruck Adresse(std::u16string_view text, std::u16string& grund);
Ausdruck Zeitspanne(std::u16string_view text, std::u16string& grund);
Ausdruck Datum(std::u16string_view text, std::u16string& grund);
Ausdruck Farbe(std::u16string_view text, std::u16string& grund);
Ausdruck Gitterlaenge(std::u16string_view text, std::u16string& grund);
Ausdruck Tasten(std::u16string_view text, const Steckbrief& typ, std::u16string& grund);
Ausdruck Punktliste(std::u16string_view text, std::u16string& grund);
Ausdruck Zahlenliste(std::u16string_view text, std::u16string& grund);
/// `new typ(1.0, 2.0)` with one of the allowed counts of numbers.
Ausdruck Zahlenreihe(std::u16string_view text, std::u16string_view typ,
                     std::initializer_list<size_t> anzahlen, std::u16string& grund);

/// "1.0", "0.1", "1E+20"
std::u16string Doppel(double x);
/// The same for a float, without the "F" that belongs behind it.
std::u16string Einfach(float x);

/// The expression with the type that the literal of a small integer lacks: `var x = (byte)5;`
std::u16string MitTyp(std::u16string ausdruck, const Steckbrief& typ);

} // namespace Tervan::UI::Larix::Wertetexte
