/*
 * Turns markup text into boxed values, writes boxed values back as text, and converts data values
 * to the type of a property. TryLies handles strings and types with named members itself and looks
 * the others up in the table of Alle, where small readers are wrapped by Kiste into one signature.
 * TrySchreibe goes the other way, and TryWandle hands a source string on to TryLies. Failure
 * travels as a null box or an empty optional. Floating-point numbers use the invariant culture in
 * both directions, so texts written here can be read again under another culture.
 */
#include "ui/larix/Werteleser.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/DateTime.h"
#include "basis/zahlen/Zahl.h"
#include "global/grafik/Farbnamen.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/Thickness.h"
#include "ui/core/eingabe/KeyGesture.h"
#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"
#include "ui/media/Werteliste.h"

#include <cmath>
#include <unordered_map>

namespace Tervan::UI::Markup {

namespace {

std::optional<bool> Wahrheit(std::u16string_view text) {
    if (Gleich(text, u"true", GrossKlein::Egal))
        return true;
    // Kiste looks at the optional and not at the bool inside, so false is a value of its own while
    // other text, such as 1, gives nothing.
    return Gleich(text, u"false", GrossKlein::Egal) ? std::optional(false) : std::nullopt;
}

template <typename F>
std::optional<F> Endliche(std::u16string_view text) {
    auto zahl = LiesZahl<F>(text, Kultur::Invariant());
    // NaN and infinity count as unreadable, which keeps them out of the edges, corners and grid
    // lengths that are read through this function.
    return zahl && std::isfinite(*zahl) ? zahl : std::nullopt;
}

std::optional<Thickness> Rand(std::u16string_view text) {
    auto z = Werteleser::Zahlen(text);
    // A failed list counts as size 0 and ends below with the sizes that have no case. Two numbers
    // are the horizontal and the vertical edges, so "1, 2" becomes 1, 2, 1, 2.
    switch (z ? z->size() : 0) {
    case 1:
        return Thickness{z->at(0), z->at(0), z->at(0), z->at(0)};
    case 2:
        return Thickness{z->at(0), z->at(1), z->at(0), z->at(1)};
    case 4:
        return Thickness{z->at(0), z->at(1), z->at(2), z->at(3)};
    }
    return std::nullopt;
}

std::optional<CornerRadius> Ecken(std::u16string_view text) {
    auto z = Werteleser::Zahlen(text);
    switch (z ? z->size() : 0) {
    case 1:
        return CornerRadius{z->at(0), z->at(0), z->at(0), z->at(0)};
    case 4:
        return CornerRadius{z->at(0), z->at(1), z->at(2), z->at(3)};
    }
    return std::nullopt;
}

std::optional<Eingabe::KeyGesture> Tastenkombination(std::u16string_view text) {
    // The length is checked first, so longer text never reaches the gesture parser.
    return text.size() <= 64 ? Eingabe::KeyGesture::TryParse(text) : std::nullopt;
}

Ref<Objekt> Pinsel(std::u16string_view text) {
    auto farbe = Werteleser::Farbe(text);
    return farbe ? Neu<Media::SolidColorBrush>(*farbe) : nullptr;
}

template <typename L, int Maximum>
Ref<Objekt> Liste(std::u16string_view text) {
    std::u16string fehler;
    // The error text is dropped, since callers of TryLies learn only that the text did not fit.
    return L::Lies(text, Maximum, fehler);
}

// As a template argument, Lies makes each instance a plain function without captures, which the
// pointer type Leser can hold.
template <auto Lies>
Ref<Objekt> Kiste(std::u16string_view text) {
    auto wert = Lies(text);
    return wert ? Verpacke(*wert) : nullptr;
}

using Leser = Ref<Objekt> (*)(std::u16string_view);
// Keys are addresses of type objects, so a type is found only if it is entered itself; an entry
// for a base class does not serve derived ones. That is why Brush and SolidColorBrush both lead to
// Pinsel. The map is built at the first call.
const std::unordered_map<const Typ*, Leser>& Alle() {
    static const std::unordered_map<const Typ*, Leser> leser = {
        {&TypVon<bool>(), Kiste<Wahrheit>},
        {&TypVon<int8_t>(), Kiste<LiesGanzzahl<int8_t>>},
        {&TypVon<int16_t>(), Kiste<LiesGanzzahl<int16_t>>},
        {&TypVon<int32_t>(), Kiste<LiesGanzzahl<int32_t>>},
        {&TypVon<int64_t>(), Kiste<LiesGanzzahl<int64_t>>},
        {&TypVon<uint8_t>(), Kiste<LiesGanzzahl<uint8_t>>},
        {&TypVon<uint16_t>(), Kiste<LiesGanzzahl<uint16_t>>},
        {&TypVon<uint32_t>(), Kiste<LiesGanzzahl<uint32_t>>},
        {&TypVon<uint64_t>(), Kiste<LiesGanzzahl<uint64_t>>},
        {&TypVon<double>(), Kiste<Endliche<double>>},
        {&TypVon<float>(), Kiste<Endliche<float>>},
        {&TypVon<Media::Color>(), Kiste<Werteleser::Farbe>},
        {&TypVon<Media::Brush>(), Pinsel},
        {&TypVon<Media::SolidColorBrush>(), Pinsel},
        {&TypVon<Thickness>(), Kiste<Rand>},
        {&TypVon<CornerRadius>(), Kiste<Ecken>},
        {&TypVon<Layout::GridLength>(), Kiste<Werteleser::Gitterlaenge>},
        {&TypVon<Media::PathGeometry>(),
         [](std::u16string_view text) { return Ref<Objekt>(Media::PathGeometry::Parse(text)); }},
        {&TypVon<Media::PointCollection>(), Liste<Media::PointCollection, 1'000'000>},
        {&TypVon<Media::DoubleCollection>(), Liste<Media::DoubleCollection, 10'000>},
        {&TypVon<Eingabe::KeyGesture>(), Kiste<Tastenkombination>},
        {&TypVon<TimeSpan>(), Kiste<TimeSpan::Lies>},
        {&TypVon<DateTime>(), Kiste<DateTime::Lies>},
    };
    return leser;
}

std::u16string Farbtext(Media::Color farbe) {
    // Red 255, green 0 and blue 128 pack to FF0080. An alpha of 128 goes above them and gives
    // 80FF0080; full alpha is left out and six digits remain.
    const uint32_t rgb = uint32_t(farbe.R) << 16 | uint32_t(farbe.G) << 8 | farbe.B;
    return u"#" + (farbe.A == 255 ? HexText(rgb, 6) : HexText(uint32_t(farbe.A) << 24 | rgb, 8));
}

/// One number where all edges are alike.
std::u16string Kantentext(double a, double b, double c, double d) {
    std::u16string text = ZahlText(a, Kultur::Invariant());
    // There is no short form for two pairs: 1,2,1,2 is written in full. Corners share this
    // function, and Ecken reads only one number or four.
    if (a == b && b == c && c == d)
        return text;
    for (const double kante : {b, c, d})
        HaengeZahlAn(text += u',', kante, Kultur::Invariant());
    return text;
}

/// A number as an integer, where the type takes it.
template <typename I>
bool Passt(double zahl, Ref<Objekt>& wert) {
    // The upper limit of 64 bits is no double; all others are exact.
    if (!(zahl >= double(std::numeric_limits<I>::min()) && zahl < double(std::numeric_limits<I>::max()) + 1))
        return false;
    // The range check has to precede this cast, because C++ leaves an out-of-range conversion from
    // double undefined. For uint8_t, 255 passes and 256 does not. After a refusal the box stays
    // null, which tells the caller that the number did not fit.
    wert = Verpacke(static_cast<I>(zahl));
    return true;
}
Ref<Objekt> Ganzzahl(double zahl, const Typ& ziel) {
    Ref<Objekt> wert;
    zahl = std::trunc(zahl);
    if (ziel == TypVon<int32_t>())
        Passt<int32_t>(zahl, wert);
    else if (ziel == TypVon<int64_t>())
        Passt<int64_t>(zahl, wert);
    else if (ziel == TypVon<int16_t>())
        Passt<int16_t>(zahl, wert);
    else if (ziel == TypVon<uint8_t>())
        Passt<uint8_t>(zahl, wert);
    else if (ziel == TypVon<uint32_t>())
        Passt<uint32_t>(zahl, wert);
    else if (ziel == TypVon<double>())
        wert = Verpacke(zahl);
    return wert;
}

Ref<Objekt> AusZahl(double zahl, const Typ& ziel) {
    if (!std::isfinite(zahl))
        return nullptr;
    if (ziel == TypVon<std::u16string>())
        return Verpacke(ZahlText(zahl, Kultur::Invariant()));
    // Loss of precision is accepted here, overflow is not: 1e300 would be infinite as a float and
    // gives null.
    if (ziel == TypVon<float>())
        return std::isfinite(float(zahl)) ? Verpacke(float(zahl)) : nullptr;
    // Whole numbers go on, so 3.0 can become an integer, but 3.5 is refused and not rounded.
    return zahl == std::trunc(zahl) ? Ganzzahl(zahl, ziel) : nullptr;
}

bool IstReferenz(const Typ& typ) { return typ.IstEin(Objekt::Klasse()) || typ == TypVon<std::u16string>(); }

Ref<Objekt> Wandle(const Ref<Objekt>& quelle, const Typ& ziel) {
    auto* zahl = Entpacke<double>(quelle);
    // A value that already fits is passed on in its own box. A NaN or infinite double is the
    // exception: it falls through to AusZahl, which refuses it even when the target is Objekt.
    if ((ziel == Objekt::Klasse() || quelle->GetType().IstEin(ziel)) && !(zahl && !std::isfinite(*zahl)))
        return quelle;
    if (zahl)
        return AusZahl(*zahl, ziel);
    if (auto* text = Entpacke<std::u16string>(quelle))
        return Werteleser::TryLies(*text, ziel);
    if (auto* ganze = Entpacke<int64_t>(quelle))
        return ziel == TypVon<std::u16string>() ? Verpacke(ZahlText(*ganze)) : Ganzzahl(double(*ganze), ziel);
    if (auto* wahr = Entpacke<bool>(quelle); wahr && ziel == TypVon<std::u16string>())
        return Verpacke(WertText(*wahr));
    return nullptr;
}

} // namespace

Ref<Objekt> Werteleser::TryLies(std::u16string_view text, const Typ& ziel) {
    // This has to come before the trimming, because white space belongs to the value of a string.
    if (ziel == Objekt::Klasse() || ziel == TypVon<std::u16string>())
        return Verpacke(text);
    text = Trimme(text);
    if (auto* mitglieder = ziel.Mitglieder()) {
        auto mitglied = mitglieder->Lies(text);
        return mitglied ? ziel.Mitglied(*mitglied) : nullptr;
    }
    auto leser = Alle().find(&ziel);
    if (leser == Alle().end())
        return nullptr;
    try {
        return leser->second(text);
    } catch (const Ausnahme&) {
        // A reader that throws an Ausnahme looks to the caller like one that returned null.
        return nullptr;
    }
}

bool Werteleser::Kennt(const Typ& ziel) {
    // These are the same sources that TryLies tries, so a new one has to be added in both places.
    return ziel == Objekt::Klasse() || ziel == TypVon<std::u16string>() || ziel.Mitglieder() ||
           Alle().contains(&ziel);
}

std::optional<std::u16string> Werteleser::TrySchreibe(const Objekt& wert) {
    const Typ& typ = wert.GetType();
    auto zahl = [](auto x) {
        return std::isfinite(x) ? std::optional(ZahlText(x, Kultur::Invariant())) : std::nullopt;
    };
    if (auto* x = Entpacke<double>(&wert))
        return zahl(*x);
    if (auto* x = Entpacke<float>(&wert))
        return zahl(*x);
    if (auto* farbe = Entpacke<Media::Color>(&wert))
        return Farbtext(*farbe);
    if (IstGenau<Media::SolidColorBrush>(&wert))
        return Farbtext(static_cast<const Media::SolidColorBrush&>(wert).Color());
    if (auto* r = Entpacke<Thickness>(&wert))
        return Kantentext(r->Left, r->Top, r->Right, r->Bottom);
    if (auto* r = Entpacke<CornerRadius>(&wert))
        return Kantentext(r->TopLeft, r->TopRight, r->BottomRight, r->BottomLeft);
    if (auto* laenge = Entpacke<Layout::GridLength>(&wert))
        return laenge->IsAuto()
                   ? u"Auto"
                   : ZahlText(laenge->Value, Kultur::Invariant()) + (laenge->IsStar() ? u"*" : u"");
    // Objects derived from Objekt are left out even when they can be read, as with PathGeometry;
    // only the solid brush above is written.
    const bool einfach = !typ.IstEin(Objekt::Klasse()) && Kennt(typ); // whole numbers, members, texts …
    return einfach ? std::optional(wert.ToString()) : std::nullopt;
}

std::optional<Ref<Objekt>> Werteleser::TryWandle(const Ref<Objekt>& quelle, const Typ& ziel, bool nullbar) {
    // The result has two levels: an optional holding a null reference means that null is accepted,
    // an empty one that it does not fit. Wandle may rely on a source that is not null.
    if (!quelle)
        return nullbar || IstReferenz(ziel) ? std::optional(quelle) : std::nullopt;
    auto wert = Wandle(quelle, ziel);
    return wert ? std::optional(wert) : std::nullopt;
}

std::optional<Layout::GridLength> Werteleser::Gitterlaenge(std::u16string_view text) {
    if (Gleich(text, u"Auto", GrossKlein::EgalAscii))
        return Layout::GridLength::Auto();
    const bool anteil = text.ends_with(u'*');
    // A lone star has to be caught here, since removing it would leave no number to read.
    if (text == u"*")
        return Layout::GridLength::Star();
    // The bool counts as 1 in the subtraction, so "2*" is cut to "2" and "120" stays whole.
    auto zahl = Endliche<double>(text.substr(0, text.size() - anteil));
    if (!zahl || *zahl < 0)
        return std::nullopt;
    return anteil ? Layout::GridLength::Star(*zahl) : Layout::GridLength::Pixel(*zahl);
}

std::optional<Media::Color> Werteleser::Farbe(std::u16string_view text) {
    if (text.empty() || text.starts_with(u'#'))
        return Media::Color::TryParse(text);
    auto argb = Global::Farbnamen::Versuche(text);
    if (!argb)
        return std::nullopt;
    return Media::Color{uint8_t(*argb >> 24), uint8_t(*argb >> 16), uint8_t(*argb >> 8), uint8_t(*argb)};
}

std::optional<std::vector<double>> Werteleser::Zahlen(std::u16string_view text) {
    std::vector<double> zahlen;
    for (std::u16string_view stueck : Teile(text, u',')) {
        const size_t vorher = zahlen.size();
        // Each piece between commas may hold several words, so "1 2,3" gives three numbers. The
        // loop skips white space, cuts off one word and ends when only white space is left.
        for (size_t ort; (ort = stueck.find_first_not_of(u" \t\r\n")) != stueck.npos;) {
            stueck.remove_prefix(ort);
            const std::u16string_view wort = stueck.substr(0, stueck.find_first_of(u" \t\r\n"));
            stueck.remove_prefix(wort.size());
            auto zahl = Endliche<double>(wort);
            // The ninth number fails the whole text, which also bounds the work and the memory for
            // long input.
            if (!zahl || zahlen.size() == 8)
                return std::nullopt;
            zahlen.push_back(*zahl);
        }
        // A piece that added nothing means a missing number, as between the commas of "1,,2".
        if (zahlen.size() == vorher)
            return std::nullopt;
    }
    return zahlen;
}

} // namespace Tervan::UI::Markup
