/*
 * Works out constant expressions one operator at a time and reads number literals. A value is a
 * type plus a variant: signed integers are held as int64_t, unsigned ones as uint64_t, char as
 * char16_t, and the first alternative means null. The binary Rechne hands strings to RechneTexte,
 * settles two bools itself and leaves the rest to RechneZahlen. That brings both sides into a
 * common type with AlsZahl, reckons integers in 64 bits and lets WandleWert cut the result down to
 * its type. An empty result means that there is no constant, so callers must test for it before
 * they use the value.
 */
#include "plattform/csharp/Festwertrechnung.h"

#include "basis/zahlen/Kultur.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <cmath>

namespace Tervan::CSharp {

// The forms of numbers ----------------------------------------------------------------------------

namespace {

using Inhalt = Festwertrechnung::Inhalt;

/// Numbers that all integers and characters turn into first.
std::optional<uint64_t> Bits(const Inhalt& wert) {
    // A negative number keeps its two's complement bits, so -1 becomes 0xFFFFFFFFFFFFFFFF. Bools,
    // strings, null, decimals and floating-point numbers give nothing.
    if (const auto* w = std::get_if<int64_t>(&wert))
        return static_cast<uint64_t>(*w);
    if (const auto* w = std::get_if<uint64_t>(&wert))
        return *w;
    if (const auto* w = std::get_if<char16_t>(&wert))
        return *w;
    return std::nullopt;
}

std::optional<double> Gleitzahl(const Inhalt& wert) {
    if (const auto* w = std::get_if<double>(&wert))
        return *w;
    if (const auto* w = std::get_if<float>(&wert))
        return *w;
    // Signed integers must be asked for before Bits, which would turn -1 into about 1.8e19.
    if (const auto* w = std::get_if<int64_t>(&wert))
        return static_cast<double>(*w);
    if (auto bits = Bits(wert))
        return static_cast<double>(*bits);
    if (const auto* w = std::get_if<Dezimalwert>(&wert))
        return LiesZahl(w->ToString(), Kultur::Invariant());
    return std::nullopt;
}

std::optional<Dezimalwert> Dezimal(const Inhalt& wert) {
    if (const auto* w = std::get_if<Dezimalwert>(&wert))
        return *w;
    const auto* zahl = std::get_if<int64_t>(&wert);
    // Dezimalwert keeps sign and magnitude apart. Negating in unsigned arithmetic also works for
    // the smallest int64_t, whose magnitude, 2^63, does not fit into an int64_t. Floating-point
    // values are not converted and give nothing.
    if (zahl && *zahl < 0)
        return Dezimalwert{.Niedrig = 0 - static_cast<uint64_t>(*zahl), .Minus = true};
    if (auto bits = Bits(wert))
        return Dezimalwert{.Niedrig = *bits};
    return std::nullopt;
}

// The 64 bits of a number, with fractions cut off toward zero: -1.5 gives the bits of -1. C++
// leaves a cast from a floating-point number outside the target's range undefined, so the range is
// checked first: below 2^63 in magnitude it goes through int64_t, from there up to 2^64 straight
// to uint64_t. NaN and anything beyond become 0.
std::optional<uint64_t> Ganze(const Inhalt& wert) {
    if (auto bits = Bits(wert))
        return bits;
    std::optional<double> x = Gleitzahl(wert);
    if (!x || std::isnan(*x))
        return x ? std::optional<uint64_t>(0) : std::nullopt;
    if (std::abs(*x) < 0x1p63)
        return static_cast<uint64_t>(static_cast<int64_t>(*x));
    return *x > 0 && *x < 0x1p64 ? static_cast<uint64_t>(*x) : 0;
}

/// A number in the form that a type has; nothing when the type has none.
std::optional<Inhalt> AlsZahl(const Inhalt& wert, SpecialType typ) {
    // The argument only carries the target type. The cast to T keeps the low bits, and the
    // widening afterwards restores the form in which the variant holds the type: 300 as Byte gives
    // 44, 200 as SByte gives -56.
    auto ganz = [&](auto muster) -> std::optional<Inhalt> {
        std::optional<uint64_t> bits = Ganze(wert);
        if (!bits)
            return std::nullopt;
        using T = decltype(muster);
        if constexpr (std::is_same_v<T, char16_t>)
            return Inhalt(static_cast<char16_t>(*bits));
        else if constexpr (std::is_signed_v<T>)
            return Inhalt(static_cast<int64_t>(static_cast<T>(*bits)));
        else
            return Inhalt(static_cast<uint64_t>(static_cast<T>(*bits)));
    };
    switch (typ) {
    case SpecialType::Char:
        return ganz(char16_t());
    case SpecialType::SByte:
        return ganz(int8_t());
    case SpecialType::Byte:
        return ganz(uint8_t());
    case SpecialType::Int16:
        return ganz(int16_t());
    case SpecialType::UInt16:
        return ganz(uint16_t());
    case SpecialType::Int32:
        return ganz(int32_t());
    case SpecialType::UInt32:
        return ganz(uint32_t());
    case SpecialType::Int64:
        return ganz(int64_t());
    case SpecialType::UInt64:
        return ganz(uint64_t());
    case SpecialType::Single: {
        auto x = Gleitzahl(wert);
        return x ? std::optional(Inhalt(static_cast<float>(*x))) : std::nullopt;
    }
    case SpecialType::Double: {
        auto x = Gleitzahl(wert);
        return x ? std::optional(Inhalt(*x)) : std::nullopt;
    }
    case SpecialType::Decimal: {
        auto x = Dezimal(wert);
        return x ? std::optional(Inhalt(*x)) : std::nullopt;
    }
    default:
        return std::nullopt;
    }
}

/// The type in which two numbers are reckoned.
SpecialType Gemeinsam(SpecialType a, SpecialType b) {
    using enum SpecialType;
    // The order is the precedence: the first type in the list that either side has wins, so Int64
    // with Double gives Double.
    for (SpecialType t : {Decimal, Double, Single, UInt64, Int64})
        if (a == t || b == t)
            return t;
    // Smaller integers and char are reckoned as Int32. UInt32 with a signed type needs Int64 to
    // hold both ranges; with Byte, UInt16, Char or itself it stays UInt32.
    if (a != UInt32 && b != UInt32)
        return Int32;
    SpecialType anderer = a == UInt32 ? b : a;
    return anderer == SByte || anderer == Int16 || anderer == Int32 ? Int64 : UInt32;
}

// Both sides must already be in the same form. Comparisons yield a bool, everything else a T,
// which for Int32 and UInt32 may still be too wide; RechneZahlen narrows it afterwards.
template <typename T>
std::optional<Inhalt> RechneMit(std::u16string_view z, T a, T b) {
    if (z == u"==")
        return Inhalt(a == b);
    if (z == u"!=")
        return Inhalt(a != b);
    if (z == u"<")
        return Inhalt(a < b);
    if (z == u">")
        return Inhalt(a > b);
    if (z == u"<=")
        return Inhalt(a <= b);
    if (z == u">=")
        return Inhalt(a >= b);
    if constexpr (std::is_floating_point_v<T>) {
        if (z == u"+")
            return Inhalt(a + b);
        if (z == u"-")
            return Inhalt(a - b);
        if (z == u"*")
            return Inhalt(a * b);
        if (z == u"/")
            return Inhalt(a / b);
        if (z == u"%")
            return Inhalt(std::fmod(a, b));
    } else {
        using U = uint64_t; // wraps round
        // Signed overflow is undefined in C++, so sums, differences and products are formed in
        // uint64_t and cast back.
        if (z == u"+")
            return Inhalt(static_cast<T>(U(a) + U(b)));
        if (z == u"-")
            return Inhalt(static_cast<T>(U(a) - U(b)));
        if (z == u"*")
            return Inhalt(static_cast<T>(U(a) * U(b)));
        if (z == u"&")
            return Inhalt(static_cast<T>(a & b));
        if (z == u"|")
            return Inhalt(static_cast<T>(a | b));
        if (z == u"^")
            return Inhalt(static_cast<T>(a ^ b));
        // An integer divided by zero has no constant value. Floating-point numbers never get here:
        // for them 1.0 / 0.0 is infinity.
        if (b == 0)
            return std::nullopt;
        // The smallest int64_t divided by -1 overflows, and in C++ that is undefined for the
        // remainder as well. So the quotient is formed as an unsigned negation, which wraps round,
        // and the remainder is 0.
        if (std::is_signed_v<T> && b == static_cast<T>(-1))
            return Inhalt(z == u"/" ? static_cast<T>(0 - U(a)) : T(0));
        if (z == u"/")
            return Inhalt(static_cast<T>(a / b));
        if (z == u"%")
            return Inhalt(static_cast<T>(a % b));
    }
    return std::nullopt;
}

// Expects an integer in wert, as Bits is dereferenced unchecked; RechneZahlen tests that first.
std::optional<Inhalt> Schiebe(std::u16string_view z, const Inhalt& wert, SpecialType typ, uint64_t um) {
    bool lang = typ == SpecialType::Int64 || typ == SpecialType::UInt64;
    // Only the low 5 or 6 bits of the count matter: for an Int32, 1 << 33 shifts by 1 and gives 2.
    // It also keeps the C++ shifts below within the width of the 64-bit value.
    um &= lang ? 63 : 31;
    uint64_t bits = *Bits(wert);
    if (z == u"<<")
        return AlsZahl(Inhalt(bits << um), typ);
    // The sign is drawn in only for ">>" on signed values, so -8 >> 1 is -4. That result cannot
    // leave the range of its type and needs no narrowing.
    bool vorzeichen = std::holds_alternative<int64_t>(wert) && z == u">>";
    if (vorzeichen)
        return Inhalt(static_cast<int64_t>(bits) >> um);
    // A negative Int32 is held with 32 extra sign bits. They are masked off first, so that -1 >>>
    // 28 gives 15.
    return AlsZahl(Inhalt((lang ? bits : bits & 0xFFFF'FFFF) >> um), typ);
}

bool IstVergleich(std::u16string_view z) {
    return z == u"==" || z == u"!=" || z == u"<" || z == u">" || z == u"<=" || z == u">=";
}

} // namespace

// For an enum the number type is the Element of its definition, read after the call to
// Welt::Basis. A null type gives None.
SpecialType Zahlentyp(const Typ* typ) {
    if (typ && typ->Form == TypeKind::Enum) {
        Welt::Basis(*typ);
        typ = typ->Definition->Element;
    }
    return typ ? typ->Spezial : SpecialType::None;
}

// For a constructed nullable type the value is converted to the type inside it, so 5 for "int?"
// comes back typed as int. Null stays null for nullable and reference types, but becomes false or
// 0 for bool, numbers and enums. An enum value keeps the enum as its type, while its number takes
// the form of the underlying type.
Festwert WandleWert(Festwert wert, const Typ& ziel) {
    const Typ* typ =
        ziel.Spezial == SpecialType::NullableT && !ziel.IstDefinition() ? ziel.Argumente[0] : &ziel;
    bool leer = wert.Wert.index() == 0;
    if (leer && (typ != &ziel || !IstWerttyp(*typ)))
        return {&ziel, {}};
    SpecialType zahl = Zahlentyp(typ);
    if (leer && zahl == SpecialType::Boolean)
        return {typ, false};
    if (auto neu = AlsZahl(leer ? Inhalt(int64_t(0)) : wert.Wert, zahl))
        return {typ, *neu};
    return wert;
}

// Operators -----------------------------------------------------------------------------------------

Festwert Festwertrechnung::Neuer(SpecialType typ, Inhalt wert) const {
    return {welt_.Spezial(typ), std::move(wert)};
}

Festwertrechnung::Ergebnis Festwertrechnung::Rechne(std::u16string_view z, const Festwert& a,
                                                    const Festwert& b) const {
    if (std::holds_alternative<std::u16string>(a.Wert) || std::holds_alternative<std::u16string>(b.Wert))
        return RechneTexte(z, a, b);
    const auto *wa = std::get_if<bool>(&a.Wert), *wb = std::get_if<bool>(&b.Wert);
    if (!wa || !wb)
        return RechneZahlen(z, a, b);
    // For two bools "^" and "!=" give the same result, so both end in the last branch.
    const bool wert = z == u"&&" || z == u"&"   ? *wa && *wb
                      : z == u"||" || z == u"|" ? *wa || *wb
                      : z == u"=="              ? *wa == *wb
                                                : *wa != *wb;
    return Neuer(SpecialType::Boolean, wert);
}

/// One of them may be null.
Festwertrechnung::Ergebnis Festwertrechnung::RechneTexte(std::u16string_view z, const Festwert& a,
                                                         const Festwert& b) const {
    const auto *ta = std::get_if<std::u16string>(&a.Wert), *tb = std::get_if<std::u16string>(&b.Wert);
    const bool leerA = a.Wert.index() == 0, leerB = b.Wert.index() == 0;
    // Null counts as an empty string when joined, so "a" + null gives "a".
    if (z == u"+" && (ta || leerA) && (tb || leerB))
        return Neuer(SpecialType::String, (ta ? *ta : std::u16string()) + (tb ? *tb : std::u16string()));
    // At least one side is a string here, so null never equals the other: for "a" != null the
    // inner test is false, z is not "==", and false == false gives true.
    if (z == u"==" || z == u"!=")
        return Neuer(SpecialType::Boolean, (ta && tb && *ta == *tb) == (z == u"=="));
    return {};
}

Festwertrechnung::Ergebnis Festwertrechnung::RechneZahlen(std::u16string_view z, const Festwert& a,
                                                          const Festwert& b) const {
    const bool schiebt = z == u"<<" || z == u">>" || z == u">>>";
    // A shift count is converted to Int32 by itself, and the type of the right side has no say in
    // the result: 1 << 2L stays an Int32.
    const SpecialType typ = Gemeinsam(Zahlentyp(a.Typ), schiebt ? SpecialType::Int32 : Zahlentyp(b.Typ));
    auto x = AlsZahl(a.Wert, typ), y = AlsZahl(b.Wert, schiebt ? SpecialType::Int32 : typ);
    if (!x || !y)
        return {};
    std::optional<Inhalt> wert;
    if (schiebt)
        wert = Bits(*x) ? Schiebe(z, *x, typ, *Bits(*y)) : std::nullopt;
    else
        wert = std::visit(
            [&]<typename T>(const T& links) -> std::optional<Inhalt> {
                // Both sides have the same alternative after AlsZahl, so std::get cannot throw.
                // Decimals fall through to nothing: they are converted but not reckoned with.
                if constexpr (std::is_same_v<T, int64_t> || std::is_same_v<T, uint64_t> ||
                              std::is_floating_point_v<T>)
                    return RechneMit(z, links, std::get<T>(*y));
                else
                    return std::nullopt;
            },
            *x);
    if (!wert)
        return {};
    if (IstVergleich(z))
        return Neuer(SpecialType::Boolean, *wert);
    // Null and other values that are no numbers have left by now. An enum on either side gives its
    // type to the result, as in A | B; only the difference of two values of the same enum is a
    // plain number.
    const Typ* aufzaehlung = a.Typ->Form == TypeKind::Enum   ? a.Typ
                             : b.Typ->Form == TypeKind::Enum ? b.Typ
                                                             : nullptr;
    if (aufzaehlung && !(z == u"-" && a.Typ == b.Typ))
        return WandleWert({aufzaehlung, *wert}, *aufzaehlung);
    // Here 64-bit results are cut to size: 2147483647 + 1 is 2147483648 at first and becomes
    // -2147483648 as Int32.
    return WandleWert({nullptr, *wert}, *welt_.Spezial(typ));
}

Festwertrechnung::Ergebnis Festwertrechnung::Rechne(char16_t z, Festwert wert) const {
    if (!wert.Typ)
        return {};
    if (const bool* wahr = std::get_if<bool>(&wert.Wert))
        return Neuer(SpecialType::Boolean, !*wahr);
    if (auto* d = std::get_if<Dezimalwert>(&wert.Wert)) {
        d->Minus ^= z == u'-';
        return wert;
    }
    // Flipping all bits is an exclusive or with -1 in the operand's own type: for an int, ~5 is 5
    // ^ -1, which is -6. An enum operand keeps its type this way.
    if (z == u'~')
        return Rechne(u"^", wert, WandleWert(Neuer(SpecialType::Int64, int64_t(-1)), *wert.Typ));
    if (z != u'-')
        return wert;
    if (const auto* x = std::get_if<double>(&wert.Wert))
        return Neuer(SpecialType::Double, -*x);
    if (const auto* x = std::get_if<float>(&wert.Wert))
        return Neuer(SpecialType::Single, -*x);
    if (Zahlentyp(wert.Typ) == SpecialType::UInt64) // 9223372036854775808 is one until then
        return Neuer(SpecialType::Int64, static_cast<int64_t>(0 - std::get<uint64_t>(wert.Wert)));
    // Negation is a subtraction from an Int32 zero, so Gemeinsam picks the type: minus a UInt32 1
    // becomes an Int64 -1.
    return Rechne(u"-", Neuer(SpecialType::Int32, int64_t(0)), wert);
}

// Numbers as they are written ------------------------------------------------------------------------

namespace {

// Gathers all digits into one whole number and counts those behind the point: "1.50" becomes 150
// with Stellen 2, so the trailing zero survives. A digit that would take the number past 96 bits
// is left out and not counted as a place.
Dezimalwert LiesDezimal(std::u16string_view text) {
    Dezimalwert d;
    unsigned __int128 wert = 0;
    bool komma = false;
    for (char16_t c : text) {
        if (c == u'.') {
            komma = true;
        } else if (c >= u'0' && c <= u'9' && (wert * 10 + (c - u'0')) >> 96 == 0) {
            wert = wert * 10 + (c - u'0');
            d.Stellen += komma;
        }
    }
    d.Niedrig = static_cast<uint64_t>(wert);
    d.Hoch = static_cast<uint32_t>(wert >> 64);
    return d;
}

} // namespace

std::u16string Dezimalwert::ToString() const {
    std::u16string ziffern;
    unsigned __int128 rest = (static_cast<unsigned __int128>(Hoch) << 64) | Niedrig;
    // Digits come out last first and are reversed at the end. The loop goes on after rest is 0
    // until a digit stands before the point: 5 with two places collects "50.0" and becomes "0.05".
    for (; rest || ziffern.size() <= Stellen; rest /= 10) {
        if (ziffern.size() == Stellen && Stellen)
            ziffern += u'.';
        ziffern += static_cast<char16_t>(u'0' + static_cast<int>(rest % 10));
    }
    if (Minus)
        ziffern += u'-';
    std::ranges::reverse(ziffern);
    return ziffern;
}

Festwert Festwertrechnung::Zahl(std::u16string_view roh) const {
    std::u16string text;
    std::ranges::copy_if(roh, std::back_inserter(text), [](char16_t c) { return c != u'_'; });
    bool hex = text.starts_with(u"0x") || text.starts_with(u"0X"),
         binaer = text.starts_with(u"0b") || text.starts_with(u"0B");
    char16_t ende = static_cast<char16_t>(text.back() | 0x20);
    // In hexadecimal numbers d and f are digits, so the suffixes of real numbers are looked for
    // only in decimal ones. The text must not be empty, as back() is called on it.
    if (!hex && !binaer) {
        std::u16string_view ohne(text.data(), text.size() - 1);
        if (ende == u'm')
            return Neuer(SpecialType::Decimal, LiesDezimal(ohne));
        if (ende == u'f')
            return Neuer(SpecialType::Single, LiesZahl<float>(ohne, Kultur::Invariant()).value_or(0));
        if (ende == u'd' || text.find_first_of(u".eE") != text.npos)
            return Neuer(
                SpecialType::Double,
                LiesZahl(ende == u'd' ? ohne : std::u16string_view(text), Kultur::Invariant()).value_or(0));
    }
    uint64_t wert = 0;
    bool lang = false, ohneVorzeichen = false;
    for (char16_t c : std::u16string_view(text).substr(hex || binaer ? 2 : 0)) {
        char16_t klein = c | 0x20;
        // Neither l nor u is a hexadecimal digit, so the suffixes can be picked out here for every
        // base.
        if (klein == u'l')
            lang = true;
        else if (klein == u'u')
            ohneVorzeichen = true;
        else
            wert = wert * (hex ? 16 : binaer ? 2 : 10) + (c <= u'9' ? c - u'0' : klein - u'a' + 10u);
    }
    // Takes the first of int, uint, long and ulong that holds the value and that the suffixes
    // allow: 0xFFFFFFFF is a uint, 5L a long, and 5UL falls through to ulong.
    if (wert <= 0x7FFF'FFFF && !lang && !ohneVorzeichen)
        return Neuer(SpecialType::Int32, static_cast<int64_t>(wert));
    if (wert <= 0xFFFF'FFFF && !lang)
        return Neuer(SpecialType::UInt32, wert);
    if (wert <= 0x7FFF'FFFF'FFFF'FFFF && !ohneVorzeichen)
        return Neuer(SpecialType::Int64, static_cast<int64_t>(wert));
    return Neuer(SpecialType::UInt64, wert);
}

} // namespace Tervan::CSharp
