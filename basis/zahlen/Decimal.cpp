/*
 * Reads, writes and compares decimal numbers held as a whole number below 2^96, a count of decimal
 * places and a sign. Lies keeps zeros at the end and Text prints them again, while comparison and
 * AlsDouble look at the value alone. The hash rests on AlsDouble, so numbers that compare equal
 * must give the same double.
 */
#include "basis/zahlen/Decimal.h"

#include "basis/text/Text.h"

#include <cmath>

namespace Tervan {

namespace {

using Gross = Decimal::Gross;
constexpr Gross groesster = (Gross(1) << 96) - 1;

constexpr Gross Zehnerpotenz(int hoch) {
    Gross wert = 1;
    while (hoch-- > 0)
        wert *= 10;
    return wert;
}

} // namespace

std::optional<Decimal> Decimal::Lies(std::u16string_view text, const Kultur& kultur) {
    text = Trimme(text);
    Decimal zahl;
    zahl.minus_ = text.starts_with(u'-');
    text.remove_prefix(zahl.minus_ || text.starts_with(u'+'));
    bool komma = false, ziffern = false, voll = false, rest = false;
    int naechste = 0; // the first digit that found no room
    while (!text.empty()) {
        if (!komma && text.starts_with(kultur.Dezimal)) {
            komma = true;
            text.remove_prefix(kultur.Dezimal.size());
            continue;
        }
        // A character below 0 wraps to a huge unsigned value, so one test catches both sides.
        const unsigned ziffer = text[0] - u'0';
        if (ziffer > 9)
            return std::nullopt;
        text.remove_prefix(1);
        ziffern = true;
        if (voll) {
            rest |= ziffer != 0;
            continue;
        }
        const Gross neu = zahl.betrag_ * 10 + ziffer;
        // A whole digit without room makes the number too large. A decimal digit without room is
        // kept for rounding, and of those behind it only whether one is not zero.
        if (neu <= groesster && (!komma || zahl.stellen_ < MaxStellen)) {
            zahl.betrag_ = neu;
            zahl.stellen_ += komma;
        } else if (!komma) {
            return std::nullopt;
        } else {
            voll = true;
            naechste = int(ziffer);
        }
    }
    if (!ziffern)
        return std::nullopt;
    // Halves go to the even neighbour.
    if (naechste > 5 || (naechste == 5 && (rest || zahl.betrag_ % 2 == 1))) {
        // One more would leave the 96 bits, so a decimal place is given up; without any, the
        // number is too large.
        if (zahl.betrag_ == groesster) {
            if (zahl.stellen_ == 0)
                return std::nullopt;
            zahl.betrag_ /= 10; // …7950335 and more rounds to …795034
            zahl.stellen_--;
        }
        zahl.betrag_++;
    }
    return zahl;
}

std::u16string Decimal::Text(const Kultur& kultur) const {
    std::u16string text;
    int stelle = 0;
    // Goes one step past the decimal places, so that a digit stands before the decimal sign: 5
    // with two places becomes 0.05.
    for (Gross rest = betrag_; rest || stelle <= stellen_; rest /= 10, stelle++) {
        if (stelle == stellen_ && stelle > 0)
            text.insert(0, kultur.Dezimal);
        text.insert(text.begin(), char16_t(u'0' + unsigned(rest % 10)));
    }
    return minus_ && betrag_ ? u"-" + text : text;
}

double Decimal::AlsDouble() const {
    // Equal numbers give the same one: without the zeros at the end.
    Gross betrag = betrag_;
    int stellen = stellen_;
    for (; stellen > 0 && betrag % 10 == 0; stellen--)
        betrag /= 10;
    const double wert = double(betrag) / double(Zehnerpotenz(stellen));
    // Subtracting from 0 gives +0 for a negative zero, where a plain minus would give -0.
    return minus_ ? 0 - wert : wert;
}

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
    if (!a.betrag_ && !b.betrag_)
        return std::strong_ordering::equal;
    const bool minusA = a.minus_ && a.betrag_, minusB = b.minus_ && b.betrag_;
    if (minusA != minusB)
        return minusA ? std::strong_ordering::less : std::strong_ordering::greater;
    // The whole parts first: with all decimal places side by side, the numbers would have no room.
    const Gross nennerA = Zehnerpotenz(a.stellen_), nennerB = Zehnerpotenz(b.stellen_);
    // Remainders are compared at 28 places and stay below 10^28: 1.5 and 1.25 leave 5·10^27 and
    // 2.5·10^27.
    auto folge = a.betrag_ / nennerA <=> b.betrag_ / nennerB;
    if (folge == 0)
        folge = a.betrag_ % nennerA * Zehnerpotenz(Decimal::MaxStellen - a.stellen_) <=>
                b.betrag_ % nennerB * Zehnerpotenz(Decimal::MaxStellen - b.stellen_);
    // Of two negative numbers the one with the larger amount is the smaller, so the order is
    // reversed.
    return minusA ? 0 <=> folge : folge;
}

} // namespace Tervan
