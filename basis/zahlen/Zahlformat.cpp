/*
 * Writes numbers in formats that callers choose, and strips group separators from typed text. The
 * public functions hand a non-empty format to MitFormat, which takes it as a letter with digits,
 * as sections or as one pattern. The value becomes a Dezimalzahl and is rounded on its decimal
 * digits before HaengeAn writes it, since a carry can change the exponent and the layout. Formats
 * that can't be read end in Schlicht. Infinity and NaN must not reach MitFormat, as Dezimalzahl
 * needs digits and an exponent.
 */
#include "basis/zahlen/Zahlformat.h"

#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <vector>

namespace Tervan {
namespace {

/// d.ddd × 10^hoch with the fewest digits that read back. No zeros at the end, so zero has no digits at all.
struct Dezimalzahl {
    // The first digit is not 0 and counts 10^hoch: 1200 is "12" with hoch 3, 0.05 is "5" with hoch
    // -2.
    std::string ziffern;
    int hoch = -1;

    /// The absolute value.
    explicit Dezimalzahl(double wert) {
        char puffer[32]; // "d.ddde-xx"
        char* ende =
            std::to_chars(puffer, std::end(puffer), std::abs(wert), std::chars_format::scientific).ptr;
        char* e = std::find(puffer, ende, 'e');
        // from_chars takes a minus but no plus, so a plus is stepped over: "e+05" is read from the
        // 0, "e-05" from the minus.
        std::from_chars(e[1] == '+' ? e + 2 : e + 1, ende, hoch);
        std::remove_copy(puffer, e, std::back_inserter(ziffern), '.');
        OhneNullen();
    }
    template <std::integral I>
    explicit Dezimalzahl(I wert) {
        // Negating as unsigned also works for the smallest int64_t, whose absolute value 2^63
        // doesn't fit that type.
        const uint64_t betrag = wert < 0 ? 0 - static_cast<uint64_t>(wert) : static_cast<uint64_t>(wert);
        ziffern = std::to_string(betrag);
        hoch = static_cast<int>(ziffern.size()) - 1;
        OhneNullen();
    }

    explicit Dezimalzahl(const Decimal& wert) {
        for (auto rest = wert.Betrag(); rest; rest /= 10)
            ziffern.insert(ziffern.begin(), static_cast<char>('0' + static_cast<int>(rest % 10)));
        hoch = static_cast<int>(ziffern.size()) - 1 - wert.Nachkommastellen();
        OhneNullen();
    }

    // Keeps the first `anzahl` digits and rounds by the digit after them. With 0 the first digit
    // itself decides, so 0.6 becomes 1; with less the number lies too far below the last place and
    // becomes zero.
    void Runde(int anzahl) {
        if (anzahl >= static_cast<int>(ziffern.size()))
            return;
        bool auf = anzahl >= 0 && ziffern[anzahl] >= '5';
        ziffern.resize(std::max(anzahl, 0));
        if (auf) {
            // Nines that carry become zeros, and those are not kept: 999.5 to three digits leaves
            // nothing here, so it turns into "1" with hoch raised from 2 to 3.
            ziffern.resize(ziffern.find_last_not_of('9') + 1);
            if (!ziffern.empty()) {
                ziffern.back()++;
            } else {
                ziffern.push_back('1');
                hoch++;
            }
        }
        OhneNullen();
    }

    /// The digit that counts 10^stelle.
    char16_t Ziffer(int stelle) const {
        int i = hoch - stelle;
        return i >= 0 && i < static_cast<int>(ziffern.size()) ? ziffern[i] : u'0';
    }
    int Nachkommastellen() const { return static_cast<int>(ziffern.size()) - 1 - hoch; }

private:
    void OhneNullen() {
        ziffern.resize(ziffern.find_last_not_of('0') + 1);
        if (ziffern.empty())
            hoch = -1;
    }
};

// Means no rounding: the shortest digits of a double end near 10^-324, long before this place.
constexpr int alle = 1000;

/// What a format says of the digits and of the text around them.
struct Form {
    int ganze = 1; // at least
    int mindestens = 0, hoechstens = alle;
    bool gruppen = false, prozent = false, minus = true;
    std::u16string vorn, hinten;
};

// Expects a rounded number: it writes each decimal place that `zahl` has, even beyond
// `hoechstens`. If `ganze` is 0, a number below 1 starts with the decimal sign, as in ".50".
void HaengeAn(std::u16string& text, const Dezimalzahl& zahl, const Form& form, const Kultur& kultur) {
    for (int stelle = std::max(zahl.hoch, form.ganze - 1); stelle >= 0; stelle--) {
        text += zahl.Ziffer(stelle);
        if (form.gruppen && stelle > 0 && stelle % 3 == 0)
            text += kultur.Gruppe;
    }
    int nachkomma = std::max(form.mindestens, zahl.Nachkommastellen());
    for (int stelle = -1; stelle >= -nachkomma; stelle--) {
        if (stelle == -1)
            text += kultur.Dezimal;
        text += zahl.Ziffer(stelle);
    }
}

std::u16string Schlicht(double wert, const Kultur& kultur) { return ZahlText(wert, kultur); }
std::u16string Schlicht(std::integral auto wert, const Kultur&) { return ZahlText(wert); }
std::u16string Schlicht(const Decimal& wert, const Kultur& kultur) { return wert.Text(kultur); }

template <typename Z>
Dezimalzahl Gerundet(Z wert, const Form& form) {
    Dezimalzahl zahl(wert);
    // Multiplies by 100 by moving the exponent, so no binary error comes in. Zero is left alone,
    // or it would be written as "00".
    if (form.prozent && !zahl.ziffern.empty())
        zahl.hoch += 2;
    zahl.Runde(zahl.hoch + 1 + form.hoechstens);
    return zahl;
}

template <typename Z>
std::u16string MitForm(Z wert, const Form& form, const Kultur& kultur) {
    const Dezimalzahl zahl = Gerundet(wert, form);
    // Asks the rounded digits too, so -0.004 with two places becomes "0.00". The sign stands
    // before the text in front: "-$1,234.50".
    std::u16string text = form.minus && wert < 0 && !zahl.ziffern.empty() ? u"-" : u"";
    text += form.vorn;
    HaengeAn(text, zahl, form, kultur);
    return text += form.hinten;
}

template <typename Z>
std::u16string MitExponent(Z wert, Dezimalzahl zahl, const Form& form, int stellen, const Kultur& kultur) {
    std::u16string text = wert < 0 ? u"-" : u"";
    // The exponent is saved before it is set to 0, which puts the first digit before the decimal
    // sign. Zero has hoch -1 inside but is shown with exponent 0.
    int hoch = zahl.ziffern.empty() ? 0 : zahl.hoch;
    zahl.hoch = 0;
    HaengeAn(text, zahl, form, kultur);
    text += hoch < 0 ? u"E-" : u"E+";
    return text += DezimalText(std::abs(hoch), stellen);
}

/// `muster` has an "n" where the number stands.
Form MitUmgebung(Form form, std::u16string_view muster) {
    size_t n = muster.find(u'n');
    form.vorn = muster.substr(0, n);
    form.hinten = muster.substr(n + 1);
    return form;
}

template <typename Z>
std::u16string MitBuchstabe(Z wert, char16_t art, std::optional<int> stellen, const Kultur& kultur) {
    int n = stellen.value_or(art == u'E' ? 6 : 2);
    Form fest{.mindestens = n, .hoechstens = n};
    Form gruppiert{.mindestens = n, .hoechstens = n, .gruppen = true};
    switch (art) {
    case u'F':
        return MitForm(wert, fest, kultur);
    case u'N':
        return MitForm(wert, gruppiert, kultur);
    case u'C':
        return MitForm(wert, MitUmgebung(gruppiert, kultur.Waehrung), kultur);
    case u'P':
        gruppiert.prozent = true;
        return MitForm(wert, MitUmgebung(gruppiert, kultur.Prozent), kultur);
    case u'E': {
        Dezimalzahl zahl(wert);
        zahl.Runde(n + 1);
        return MitExponent(wert, zahl, fest, 3, kultur);
    }
    case u'G': {
        Dezimalzahl zahl(wert);
        if (!stellen || n == 0 || zahl.ziffern.empty())
            break;
        // Rounding comes before the choice, since a carry can tip it: 999.5 to three digits
        // becomes 1E+03, while 99.95 becomes 100 and is written without an exponent.
        zahl.Runde(n);
        if (zahl.hoch < -4 || zahl.hoch >= n)
            return MitExponent(wert, zahl, {}, 2, kultur);
        // MitForm starts from `wert` again, so the digits are given as decimal places: 0.00012345
        // with n = 3 and hoch -4 allows 6, hence 0.000123.
        return MitForm(wert, {.hoechstens = n - 1 - zahl.hoch}, kultur);
    }
    }
    return Schlicht(wert, kultur);
}

/// Takes the text up to the next place for a digit off the front of a pattern.
std::u16string NimmText(std::u16string_view& muster, bool& prozent) {
    std::u16string text;
    while (!muster.empty() && muster[0] != u'0' && muster[0] != u'#') {
        char16_t c = muster[0];
        muster.remove_prefix(1);
        if (c == u'\\') {
            text += muster.substr(0, 1);
            muster.remove_prefix(std::min(size_t{1}, muster.size()));
        } else if (c == u'\'' || c == u'"') {
            size_t ende = std::min(muster.find(c), muster.size());
            text += muster.substr(0, ende);
            muster.remove_prefix(std::min(ende + 1, muster.size()));
        } else {
            text += c;
            // A bare % makes the number a percentage; in quotes or behind a backslash it is plain
            // text.
            prozent |= c == u'%';
        }
    }
    return text;
}

/// Nothing for a pattern without a place for digits, or with text between them.
std::optional<Form> LiesMuster(std::u16string_view muster) {
    Form form;
    form.vorn = NimmText(muster, form.prozent);
    std::u16string ganze(muster.substr(0, muster.find_first_not_of(u"0#,."))), bruch;
    muster.remove_prefix(ganze.size());
    form.hinten = NimmText(muster, form.prozent);
    if (ganze.empty() || !muster.empty())
        return std::nullopt;

    // NimmText doesn't stop at a dot, so the one in ".00" has landed in `vorn`, and the places
    // read so far are decimal ones.
    if (form.vorn.ends_with(u'.')) { // ".00"
        form.vorn.pop_back();
        bruch.swap(ganze);
    } else if (size_t punkt = ganze.find(u'.'); punkt != ganze.npos) {
        bruch = ganze.substr(punkt + 1);
        ganze.resize(punkt);
    }
    // Commas go first, as the next lines count places. "#,##0" leaves "###0", where the first 0 is
    // the last of four places, so at least one digit is written; "#" alone asks for none, and zero
    // gives empty text.
    form.gruppen = std::erase(ganze, u',') > 0;
    form.ganze = static_cast<int>(ganze.size() - std::min(ganze.find(u'0'), ganze.size()));
    form.mindestens = static_cast<int>(bruch.rfind(u'0') + 1);
    form.hoechstens = static_cast<int>(bruch.size());
    return form;
}

/// The patterns between semicolons that stand neither in quotes nor behind a backslash.
std::vector<std::u16string_view> Abschnitte(std::u16string_view format) {
    std::vector<std::u16string_view> teile;
    size_t anfang = 0;
    for (size_t i = 0; i < format.size(); i++)
        if (format[i] == u'\\') {
            i++;
        } else if (format[i] == u'\'' || format[i] == u'"') {
            i = std::min(format.find(format[i], i + 1), format.size());
        } else if (format[i] == u';') {
            teile.push_back(format.substr(anfang, i - anfang));
            anfang = i + 1;
        }
    teile.push_back(format.substr(std::min(anfang, format.size())));
    return teile;
}

/// One pattern for numbers above zero, one for those below, which then says itself that they are, and one for
/// zero. One that has no place for digits is just a text.
template <typename Z>
std::u16string MitAbschnitten(Z wert, const std::vector<std::u16string_view>& teile, const Kultur& kultur) {
    // The caller makes sure of two sections. An empty second one leaves negative numbers to the
    // first, which then writes the minus.
    const bool eigener = wert < 0 && !teile[1].empty();
    auto form = LiesMuster(teile[eigener]);
    std::u16string_view text = teile[eigener];
    // Zero is judged after rounding in the section chosen so far: -0.04 under "(0.0)" has no
    // digits left and takes the third. A section that is just text rounds nothing.
    if (teile.size() > 2 && Gerundet(wert, form.value_or(Form())).ziffern.empty())
        form = LiesMuster(text = teile[2]);
    if (form) {
        form->minus = !eigener;
        return MitForm(wert, *form, kultur);
    }
    bool prozent = false;
    return NimmText(text, prozent);
}

} // namespace

template <typename Z>
static std::u16string MitFormat(Z wert, std::u16string_view format, const Kultur& kultur) {
    char16_t art = NachGross(format[0]);
    // uint8_t limits the places to 255. "F256" is no letter format and, having no place for
    // digits, ends in the plain form.
    auto stellen = LiesGanzzahl<uint8_t>(format.substr(1));
    if (art >= u'A' && art <= u'Z' && (stellen || format.size() == 1))
        return MitBuchstabe(wert, art, stellen, kultur);
    if (const auto teile = Abschnitte(format); teile.size() > 1)
        return MitAbschnitten(wert, teile, kultur);
    auto form = LiesMuster(format);
    return form ? MitForm(wert, *form, kultur) : Schlicht(wert, kultur);
}

std::u16string ZahlText(double wert, std::u16string_view format, const Kultur& kultur) {
    return format.empty() || !std::isfinite(wert) ? ZahlText(wert, kultur) : MitFormat(wert, format, kultur);
}
std::u16string GanzzahlText(int64_t wert, std::u16string_view format, const Kultur& kultur) {
    return format.empty() ? ZahlText(wert) : MitFormat(wert, format, kultur);
}
std::u16string GanzzahlText(uint64_t wert, std::u16string_view format, const Kultur& kultur) {
    return format.empty() ? ZahlText(wert) : MitFormat(wert, format, kultur);
}
std::u16string ZahlText(const Decimal& wert, std::u16string_view format, const Kultur& kultur) {
    return format.empty() ? wert.Text(kultur) : MitFormat(wert, format, kultur);
}

std::u16string OhneGruppen(std::u16string_view text, const Kultur& kultur) {
    auto istZiffer = [&](size_t i) { return i < text.size() && text[i] >= u'0' && text[i] <= u'9'; };
    auto istGruppe = [&](size_t i) { // keyboards have neither the narrow space nor the typographic quote
        const char16_t c = text[i], gruppe = kultur.Gruppe[0];
        return c == gruppe || (gruppe == u'’' && c == u'\'') || (IstWhiteSpace(gruppe) && IstWhiteSpace(c));
    };

    std::u16string zahl;
    size_t i = 0;
    while (i < text.size() && !istZiffer(i))
        zahl += text[i++];
    const size_t anfang = i;
    while (istZiffer(i))
        zahl += text[i++];
    // More than three digits at the start mean that the separator doesn't part groups, as in
    // "1234.567".
    if (i == text.size() || i - anfang > 3 || !istGruppe(i))
        return std::u16string(text);
    // Takes a separator with exactly three digits behind it. "1.2345" fails on the fourth digit
    // and stays whole; in "-1.234.567,25" two groups pass and ",25" is appended as it is.
    while (i < text.size() && istGruppe(i) && istZiffer(i + 1) && istZiffer(i + 2) && istZiffer(i + 3) &&
           !istZiffer(i + 4)) {
        zahl += text.substr(i + 1, 3);
        i += 4;
    }
    return zahl += text.substr(i);
}

} // namespace Tervan
