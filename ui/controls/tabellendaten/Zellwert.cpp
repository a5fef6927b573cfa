/*
 * Turns the values of cells into text, puts them in order and reads them from what was typed.
 * Formatting writes into the caller's buffer, cuts off what doesn't fit and answers the length;
 * boxed values are unpacked and take the same way as bare ones. Words can be compared directly or,
 * for a long sort, by keys that are built once for each row. Reading answers nothing when a text
 * is no such value, and LehntAb and NichtEingebbar put refusals into words for the user.
 */
#include "ui/controls/tabellendaten/Zellwert.h"

#include "basis/text/Kollation.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/datum/Datumsleser.h"
#include "ui/controls/tabellendaten/Zahlenkiste.h"

#include <charconv>
#include <cmath>

namespace Tervan::UI::Controls::Zellwert {

// To text ------------------------------------------------------------------------------------------

size_t Kopiere(std::u16string_view text, std::span<char16_t> ziel) {
    // Copies as much as there is room for and answers how much that was. No terminating null is
    // written.
    return text.copy(ziel.data(), ziel.size());
}

namespace {

template <typename F>
size_t FormatiereKommazahl(F wert, std::span<char16_t> ziel, std::u16string_view format,
                           const Kultur& kultur) {
    // Only a format widens the value to double. Without one a float stays a float, so 0.1f gives
    // "0,1" in German.
    if (!format.empty())
        return Kopiere(ZahlText(double(wert), format, kultur), ziel);
    thread_local std::u16string text; // cells come by the thousand
    text.clear();
    HaengeZahlAn(text, wert, kultur);
    return Kopiere(text, ziel);
}

template <typename G>
size_t FormatiereGanzzahl(G wert, std::span<char16_t> ziel, std::u16string_view format,
                          const Kultur& kultur) {
    if (format.empty()) {
        // The longest number of 64 bits has 20 characters with its sign, so to_chars always has
        // room. No culture is involved, as there are neither groups nor decimals.
        char ziffern[24];
        const size_t laenge = size_t(std::to_chars(ziffern, std::end(ziffern), wert).ptr - ziffern);
        std::copy_n(ziffern, std::min(laenge, ziel.size()), ziel.data());
        return std::min(laenge, ziel.size());
    }
    // These two are for whole numbers alone.
    const auto stellen = int(LiesGanzzahl<uint8_t>(format.substr(1)).value_or(1));
    // The digits behind the letter are the least number of places: 3 for "D3", and 1 for a bare
    // "X". A negative int64_t wraps around in the cast, so -1 becomes sixteen times F.
    if (format[0] == u'X' || format[0] == u'x')
        return Kopiere(HexText(uint64_t(wert), stellen), ziel);
    if (format[0] == u'D' || format[0] == u'd') {
        const bool minus = wert < 0;
        // The amount is taken in unsigned arithmetic, as negating the smallest number would
        // overflow. The sign comes in front of the padded digits: -7 with "D3" is "-007".
        const std::u16string ziffern = DezimalText(minus ? 0 - uint64_t(wert) : uint64_t(wert), stellen);
        return Kopiere(minus ? u"-" + ziffern : ziffern, ziel);
    }
    return Kopiere(GanzzahlText(wert, format, kultur), ziel);
}

} // namespace

size_t Formatiere(double wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    return FormatiereKommazahl(wert, ziel, format, kultur);
}
size_t Formatiere(float wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    return FormatiereKommazahl(wert, ziel, format, kultur);
}
size_t Formatiere(int64_t wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    return FormatiereGanzzahl(wert, ziel, format, kultur);
}
size_t Formatiere(uint64_t wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    return FormatiereGanzzahl(wert, ziel, format, kultur);
}

size_t Formatiere(const Decimal& wert, std::span<char16_t> ziel, std::u16string_view format,
                  const Kultur& kultur) {
    return Kopiere(ZahlText(wert, format, kultur), ziel);
}

size_t Formatiere(DateTime wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    // Formats of one letter are replaced by a pattern of the culture. Everything ends as a pattern
    // for the calendar in the last line.
    const auto kalender = Kalenderformat::Fuer(kultur.Name);
    const auto& [kurz, lang, monat, kurzeZeit, langeZeit] =
        std::tie((*kalender)->KurzesDatum, (*kalender)->LangesDatum, (*kalender)->MonatJahr,
                 (*kalender)->KurzeZeit, (*kalender)->LangeZeit);
    std::u16string muster(format);
    // A longer format goes to the question mark, which has no case, and so stays the pattern it
    // is. None at all counts as "G". A letter without a case is taken as a pattern, too.
    switch (format.size() > 1 ? u'?' : format.empty() ? u'G' : format[0]) {
    case u'd':
        muster = kurz;
        break;
    case u'D':
        muster = lang;
        break;
    case u't':
        muster = kurzeZeit;
        break;
    case u'T':
        muster = langeZeit;
        break;
    case u'f':
        muster = lang + u' ' + kurzeZeit;
        break;
    case u'F':
        muster = lang + u' ' + langeZeit;
        break;
    case u'g':
        muster = kurz + u' ' + kurzeZeit;
        break;
    case u'G':
        muster = kurz + u' ' + langeZeit;
        break;
    case u'y':
    case u'Y':
        muster = monat;
        break;
    case u'm':
    case u'M': { // the long date without the names of days, and without the year
        // From "dddd, d. MMMM yyyy" this cuts "d. MMMM": the search begins behind the leading
        // dddd, and the piece ends with the last d or M. With the month in front, "dddd, MMMM d,
        // yyyy" gives "MMMM d".
        const size_t erstes = lang.find_first_of(u"dM", lang.starts_with(u"dddd") ? 4 : 0);
        muster = lang.substr(erstes, lang.find_last_of(u"dM") + 1 - erstes);
        break;
    }
    case u's':
        // The same in each culture. The quotes keep the T from being read as part of the pattern.
        muster = u"yyyy-MM-dd'T'HH:mm:ss";
    }
    return Kopiere(kalender->Formatiere(wert, muster), ziel);
}

size_t Formatiere(DateOnly wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    // Without a format only the date is shown; the default for DateTime would add a time.
    return Formatiere(wert.Datum, ziel, format.empty() ? u"d" : format, kultur);
}

size_t Formatiere(TimeOnly wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur) {
    // The calendar formats whole points in time, so the time of day is put on the first possible
    // day. If that fails, midnight is shown.
    const DateTime zeit = DateTime::Min().Plus(wert.Uhrzeit).value_or(DateTime::Min());
    // Without a format, seconds appear only when there are some: 14:05:00 is shown as "14:05".
    return Formatiere(zeit, ziel, !format.empty() ? format : zeit.Sekunde() ? u"T" : u"t", kultur);
}

size_t Formatiere(TimeSpan wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur&) {
    // No format and those of one letter give the value's own text.
    if (format.size() < 2)
        return Kopiere(wert.ToString(), ziel);
    const bool minus = wert < TimeSpan();
    // A tick is a ten-millionth of a second. As with whole numbers, the amount is unsigned so that
    // the smallest value has one as well.
    const uint64_t ticks = minus ? 0 - uint64_t(wert.Ticks()) : uint64_t(wert.Ticks()),
                   sekunden = ticks / 10'000'000;
    // Always seven digits, of which each f in the format takes the next. A quarter of a second is
    // "2500000", so "ff" shows 25; an eighth f would be copied as text.
    const std::u16string bruch = DezimalText(ticks % 10'000'000, 7);
    size_t stelle = 0;
    std::u16string text = minus ? u"-" : u"";
    MusterTeil teil;
    // Hours are what remains after whole days: 25 hours show as 1 with h, and the day is seen only
    // with a d in the format.
    for (size_t ort = 0; MusterTeil::Naechster(format, ort, false, teil);)
        if (teil.Zeichen == u'd')
            text += DezimalText(sekunden / 86'400, teil.Anzahl);
        else if (teil.Zeichen == u'h' || teil.Zeichen == u'H')
            text += DezimalText(sekunden / 3600 % 24, teil.Anzahl);
        else if (teil.Zeichen == u'm')
            text += DezimalText(sekunden / 60 % 60, teil.Anzahl);
        else if (teil.Zeichen == u's')
            text += DezimalText(sekunden % 60, teil.Anzahl);
        else if (format[teil.Start] == u'f' && stelle < bruch.size())
            text += bruch[stelle++];
        else
            text += teil.Text;
    return Kopiere(text, ziel);
}

size_t Formatiere(const Objekt& wert, std::span<char16_t> ziel, std::u16string_view format,
                  const Kultur& kultur) {
    // Dates, times and decimals are tried one by one, then the plain numbers. What is none of
    // these gives its own text, without regard to the format.
    if (auto* zeit = Entpacke<DateTime>(&wert))
        return Formatiere(*zeit, ziel, format, kultur);
    if (auto* tag = Entpacke<DateOnly>(&wert))
        return Formatiere(*tag, ziel, format, kultur);
    if (auto* uhrzeit = Entpacke<TimeOnly>(&wert))
        return Formatiere(*uhrzeit, ziel, format, kultur);
    if (auto* dauer = Entpacke<TimeSpan>(&wert))
        return Formatiere(*dauer, ziel, format, kultur);
    if (auto* zahl = Entpacke<Decimal>(&wert))
        return Formatiere(*zahl, ziel, format, kultur);
    size_t laenge = 0;
    if (!NimmZahl(&wert, [&](auto zahl) { laenge = FormatiereWert(zahl, ziel, format, kultur); }))
        laenge = Kopiere(wert.ToString(), ziel);
    return laenge;
}

// Order --------------------------------------------------------------------------------------------

int Vergleiche(std::u16string_view a, std::u16string_view b) { return VergleicheWoerter(a, b); }

int Vergleiche(const Objekt& a, const Objekt& b) {
    long double x = 0, y = 0; // holds each of these numbers as it is
    // Two numbers are compared by value whatever their types, so 9 comes before 10. If either
    // isn't a number, the texts of both decide.
    if (NimmZahl(&a, [&](auto zahl) { x = zahl; }) && NimmZahl(&b, [&](auto zahl) { y = zahl; }))
        return VergleicheWerte(x, y);
    return Vergleiche(a.ToString(), b.ToString());
}

void Wertereihe<std::u16string>::HaengeAn(const std::optional<std::u16string>& wort) {
    // Made before anything is known about the word, so that each row keeps its place in the
    // series. A row without a word returns before Laenge is set, and Vergleiche takes a negative
    // one for a missing word.
    Wort& neues = woerter_.emplace_back();
    if (!wort)
        return;
    // The key is made such that comparing its bytes gives the order of the words. That costs once
    // for each row rather than once for each comparison.
    const std::string schluessel = Wortschluessel(*wort);
    constexpr size_t vorn = sizeof(neues.Anfang);
    // The first bytes go into one number, the first of them highest and zeros where the key is
    // shorter. Comparing two such numbers then gives the same order as comparing the bytes, in a
    // single step.
    for (size_t i = 0; i < vorn; i++)
        neues.Anfang = neues.Anfang << 8 | (i < schluessel.size() ? uint8_t(schluessel[i]) : 0);
    // All remainders share one string. A place in it stays right when the string grows and moves,
    // which a pointer wouldn't.
    neues.Ort = reste_.size();
    if (schluessel.size() > vorn)
        reste_.append(schluessel, vorn);
    neues.Laenge = int32_t(reste_.size() - neues.Ort);
}

int Wertereihe<std::u16string>::Vergleiche(int32_t a, int32_t b) const {
    const Wort &x = woerter_[size_t(a)], &y = woerter_[size_t(b)];
    // If only x is missing this gives 0 - 1, so it comes first; two missing ones are equal.
    if (x.Laenge < 0 || y.Laenge < 0)
        return int(x.Laenge >= 0) - int(y.Laenge >= 0);
    // Different beginnings settle it without a look at the remainders.
    if (x.Anfang != y.Anfang)
        return x.Anfang < y.Anfang ? -1 : 1;
    const std::string_view reste = reste_;
    // Views, so nothing is copied. Bytes count as unsigned here, just as in the packed beginning.
    return reste.substr(x.Ort, size_t(x.Laenge)).compare(reste.substr(y.Ort, size_t(y.Laenge)));
}

// From text ----------------------------------------------------------------------------------------

template <std::floating_point T>
std::optional<T> LiesGetippteZahl(std::u16string_view text, const Kultur& kultur) {
    // Digits that are too large for the type must not turn into infinity, so "1E999" is refused.
    // Infinity is accepted below, where it is typed as such.
    if (auto zahl = LiesZahl<T>(OhneGruppen(text, kultur), kultur))
        return std::isinf(*zahl) ? std::nullopt : zahl;
    // Asked before the sign is taken off, so NaN can't have one.
    if (Gleich(text, u"NaN", GrossKlein::EgalAscii))
        return std::numeric_limits<T>::quiet_NaN();
    const bool minus = text.starts_with(u'-');
    // Takes off one character or none, as true counts as 1.
    text.remove_prefix(minus || text.starts_with(u'+'));
    if (text != u"∞" && !Gleich(text, kultur.Unendlich, GrossKlein::EgalAscii))
        return std::nullopt;
    return minus ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
}
// The template's body stands in this file alone, so the types that others use have to be made
// here.
template std::optional<double> LiesGetippteZahl(std::u16string_view, const Kultur&);
template std::optional<float> LiesGetippteZahl(std::u16string_view, const Kultur&);

/// Formats of a single letter are the culture's own, and some have no date.
static std::u16string_view Datumsfolge(std::u16string_view format) {
    // "dd/MM/yyyy" names day and month and so tells their order. "D" or "HH:mm" doesn't, and the
    // empty answer leaves the order to the culture.
    const bool nennt = format.find(u'd') != format.npos && format.find(u'M') != format.npos;
    return nennt ? format : std::u16string_view();
}

/// A text with the format's separator has its order, too. Who writes with another one writes as everybody
/// does there, unless that is no date. Programs export dates as eight digits.
template <typename F>
static auto LiesInFolge(std::u16string_view text, std::u16string_view format, F lies) {
    // Just the beginning is looked at, so a time may follow the eight digits. If they make no
    // date, the usual ways are tried.
    const std::u16string_view anfang = Trimme(text).substr(0, 8);
    if (anfang.size() == 8 && anfang.find_first_not_of(u"0123456789") == anfang.npos)
        if (const auto wert = lies(u"yyyyMMdd"))
            return wert;
    constexpr std::u16string_view trenner = u"./-";
    const std::u16string_view folge = Datumsfolge(format);
    const size_t ort = folge.find_first_of(trenner);
    // With the format "MM/dd/yyyy" in a German culture, "12/24/2026" has the slash and is read
    // month first, while "24.12.2026" hasn't and is read as German. A format without a separator
    // fits a text without one.
    const bool wieFormat =
        ort == folge.npos ? text.find_first_of(trenner) == text.npos : text.find(folge[ort]) != text.npos;
    const auto wert = lies(wieFormat ? folge : std::u16string_view());
    // The culture's order may have failed, so the format's gets its turn, even with a foreign
    // separator.
    return wert ? wert : lies(folge);
}

template <>
std::optional<DateTime> LiesKulturwert(std::u16string_view text, const Kultur& kultur,
                                       std::u16string_view format) {
    // The text is the same in each try; only the order of its parts differs.
    return LiesInFolge(text, format, [&](std::u16string_view folge) {
        return Datumsleser::LiesBeides(text, *Kalenderformat::Fuer(kultur.Name), Ortszeit::Heute(), folge);
    });
}
template <>
std::optional<DateOnly> LiesKulturwert(std::u16string_view text, const Kultur& kultur,
                                       std::u16string_view format) {
    return LiesInFolge(text, format, [&](std::u16string_view folge) {
        DateTime tag;
        const auto gelesen =
            Datumsleser::LiesDatum(text, *Kalenderformat::Fuer(kultur.Name), folge, Ortszeit::Heute(), tag);
        return gelesen ? std::optional(DateOnly{tag}) : std::nullopt;
    });
}
template <>
std::optional<TimeOnly> LiesKulturwert(std::u16string_view text, const Kultur& kultur, std::u16string_view) {
    // A time has no order to be told, so the format isn't used.
    TimeSpan uhrzeit;
    const auto gelesen = Datumsleser::LiesZeit(text, *Kalenderformat::Fuer(kultur.Name), uhrzeit);
    return gelesen ? std::optional(TimeOnly{uhrzeit}) : std::nullopt;
}
template <>
std::optional<Decimal> LiesKulturwert(std::u16string_view text, const Kultur& kultur, std::u16string_view) {
    // Groups are taken out first: "1.234.567,10" is read in German as 1234567,10.
    return Decimal::Lies(OhneGruppen(text, kultur), kultur);
}

std::optional<bool> LiesWahrheitswert(std::u16string_view text) {
    // The same two words in every culture, in upper or lower case. Others, such as "ja", give
    // nothing.
    const bool wahr = Gleich(text, u"True", GrossKlein::EgalAscii);
    return wahr || Gleich(text, u"False", GrossKlein::EgalAscii) ? std::optional(wahr) : std::nullopt;
}

// The reason is appended as it is, so it has to bring the space at its beginning.
std::u16string LehntAb(std::u16string_view text, std::u16string_view grund) {
    constexpr size_t gezeigte = 40;
    std::u16string meldung = u"„";
    // Kuerze doesn't split a surrogate pair, so fewer than 40 may remain. The ellipsis therefore
    // depends on the length of the whole text.
    meldung += Kuerze(text, gezeigte);
    return meldung.append(text.size() > gezeigte ? u"…“" : u"“").append(grund);
}

std::u16string NichtEingebbar(std::u16string_view typname) {
    return u"Werte vom Typ " + std::u16string(typname) + u" lassen sich nicht als Text eingeben.";
}

} // namespace Tervan::UI::Controls::Zellwert
