/*
 * Makes a plain font from a variable one at chosen axis values. Both paths, for CFF2 and for glyf
 * outlines, read the axes, bring the wanted values to the range from -1 to 1, bend them with the
 * maps of `avar` and pass them to an instancer. The readers fill lists owned by the caller, so
 * entries read before a damage stay usable where the caller tolerates it. Coordinates and maps are
 * matched by position, so the order of the axes in the font must be kept throughout.
 */
#include "global/fonts/VariableFont.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/Cff2Instancer.h"
#include "global/fonts/Festkomma.h"
#include "global/fonts/GlyfInstancer.h"
#include "global/fonts/TrueTypeFont.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::U16;

namespace {

/// Reads the axes; `achsen` keeps those in front of a damage.
void LiesAchsen(const TrueTypeFont& font, std::vector<VariationAxis>& achsen) {
    const size_t fvar = font.TableOffset("fvar");
    if (fvar == 0)
        return;
    auto& daten = font.Bytes();
    // The place of the first record and the record length both come from the table, so records
    // longer than the fields read here are stepped over correctly.
    size_t satz = fvar + U16(daten, fvar + 4);
    const size_t laenge = U16(daten, fvar + 10);
    for (int anzahl = U16(daten, fvar + 8); anzahl > 0; anzahl--, satz += laenge)
        achsen.push_back({Tag::AusBytes(Ausschnitt(daten, satz, 4).first<4>()), Fixed(daten, satz + 4),
                          Fixed(daten, satz + 8), Fixed(daten, satz + 12)});
}

/// What `avar` makes of a coordinate, from point to point.
using Segmente = std::vector<std::pair<double, double>>;

/// Reads the maps of the first axes; `karten` keeps those in front of a damage.
void LiesAvar(const TrueTypeFont& font, size_t achsen, std::vector<Segmente>& karten) {
    size_t avar = font.TableOffset("avar");
    if (avar == 0)
        return;
    // More maps than axes would have no coordinate to act on; with fewer, the remaining axes stay
    // unbent.
    achsen = std::min<size_t>(achsen, U16(font.Bytes(), avar + 6));
    size_t ort = avar + 8;
    for (size_t i = 0; i < achsen; i++) {
        size_t anzahl = U16(font.Bytes(), ort);
        ort += 2;
        Segmente karte;
        for (; anzahl > 0; anzahl--, ort += 4)
            karte.emplace_back(F2Dot14(font.Bytes(), ort), F2Dot14(font.Bytes(), ort + 2));
        // A map is added once it is complete, so one that breaks off halfway is left out as a
        // whole.
        karten.push_back(std::move(karte));
    }
}

// Needs i of at least 1. Between (0, 0) and (1, 0.8), x = 0.5 gives 0.4; two points at the same x
// give the second one's value instead of a division by zero.
double Zwischen(const Segmente& karte, size_t i, double x) {
    auto [x0, y0] = karte[i - 1];
    auto [x1, y1] = karte[i];
    return x1 == x0 ? y1 : y0 + (x - x0) / (x1 - x0) * (y1 - y0);
}

// The map must not be empty. With the points (0, 0), (0.5, 0.2) and (1, 1), x = 0.75 falls into
// the last stretch and gives 0.2 + 0.5 * 0.8 = 0.6.
double RemapSegment(const Segmente& karte, double x) {
    if (x <= karte.front().first)
        return karte.front().second;
    if (x < karte.back().first) // at the end, the last point counts, also of several there
        for (size_t i = 1; i < karte.size(); i++)
            if (x <= karte[i].first)
                return Zwischen(karte, i, x);
    return karte.back().second;
}

/// As RemapSegment, but what lies in front of the first point stays.
double PiecewiseMap(const Segmente& karte, double x) {
    // Of several points at the same x, the first one counts here. Behind the last point its value
    // holds.
    for (size_t i = 0; i < karte.size(); i++) {
        if (std::abs(x - karte[i].first) < 1e-9)
            return karte[i].second;
        if (x < karte[i].first)
            return i == 0 ? x : Zwischen(karte, i, x);
    }
    return karte.empty() ? x : karte.back().second;
}

double NormalizeAxis(const VariationAxis& achse, double wert) {
    if (achse.Min > achse.Max)
        throw ArgumentException(u"Die Achse '" + achse.Tag.Text() + u"' endet vor ihrem Anfang.", u"font");
    // Values beyond the axis act like its nearest end, so they need no error.
    wert = Begrenze(wert, achse.Min, achse.Max);
    // Each side of the default has its own scale: on an axis 100/400/900, 250 becomes -150/300 =
    // -0.5 and 650 becomes 250/500 = 0.5.
    double abstand = wert < achse.Default ? achse.Default - achse.Min : achse.Max - achse.Default;
    return wert == achse.Default || abstand == 0 ? 0 : (wert - achse.Default) / abstand;
}

std::vector<double> NormalizeCoords(const std::vector<VariationAxis>& achsen,
                                    const std::map<Tag, double>& werte) {
    std::vector<double> koordinaten;
    for (auto& achse : achsen) {
        // The lookup goes from axis to value, so a value for a tag that the font lacks has no
        // effect.
        auto wert = werte.find(achse.Tag);
        koordinaten.push_back(NormalizeAxis(achse, wert != werte.end() ? wert->second : achse.Default));
    }
    return koordinaten;
}

/// A damage of the axes is no hindrance here: without an instance, nothing of such a font could be drawn.
Bytes InstantiateCff2(const TrueTypeFont& font, const std::map<Tag, double>& werte) {
    auto koordinaten = NormalizeCoords(VariableFont::Axes(font), werte);
    std::vector<Segmente> karten;
    // If `avar` is damaged, the maps in front of the damage still apply and the other axes go on
    // unbent.
    Sammler().Versuche([&] { LiesAvar(font, koordinaten.size(), karten); });
    for (size_t i = 0; i < karten.size(); i++)
        koordinaten[i] = PiecewiseMap(karten[i], koordinaten[i]);
    return Cff2Instancer::Instantiate(font, koordinaten);
}

Bytes InstantiateGlyf(const TrueTypeFont& font, const std::map<Tag, double>& werte) {
    std::vector<VariationAxis> achsen;
    LiesAchsen(font, achsen);
    // A font without `fvar` leaves the list empty and ends here, whereas a damaged `fvar` has
    // already raised its exception above.
    if (!font.TryGetTable("gvar") || !font.TryGetTable("glyf") || achsen.empty())
        throw InvalidDataException(u"Keine instanzierbare Variable Font (fvar/gvar/glyf noetig).");
    auto koordinaten = NormalizeCoords(achsen, werte);
    std::vector<Segmente> karten;
    LiesAvar(font, koordinaten.size(), karten);
    // A map of fewer than two points leaves the coordinate as it is, which also keeps empty maps
    // away from RemapSegment.
    for (size_t i = 0; i < karten.size(); i++)
        if (karten[i].size() >= 2)
            koordinaten[i] = RemapSegment(karten[i], koordinaten[i]);
    // The format stores coordinates with 14 bits behind the point.
    for (double& koordinate : koordinaten)
        koordinate = RundeGerade(16384 * koordinate) / 16384;
    return GlyfInstancer::Instantiate(font, koordinaten);
}

} // namespace

bool VariableFont::IsVariable(const TrueTypeFont& font) { return font.TryGetTable("fvar") != nullptr; }

std::vector<VariationAxis> VariableFont::Axes(const TrueTypeFont& font) {
    std::vector<VariationAxis> achsen;
    // The list lives outside the attempt, so the axes read before a damage are still returned.
    Sammler().Versuche([&] { LiesAchsen(font, achsen); });
    return achsen;
}

Bytes VariableFont::Instantiate(const TrueTypeFont& font, const std::map<Tag, double>& werte) {
    try {
        // CFF2 is asked for first, so a font with both kinds of outline takes that path.
        return font.TryGetTable("CFF2") ? InstantiateCff2(font, werte) : InstantiateGlyf(font, werte);
    } catch (const ArgumentOutOfRangeException&) {
        // Reads beyond the end of the data arrive as a range error; callers get one that speaks of
        // the font, with the first attached as its cause.
        throw InvalidDataException(
            u"Die Variationsdaten (glyf/gvar) der Schrift sind abgeschnitten oder beschaedigt.",
            std::current_exception());
    }
}

} // namespace Tervan::Global::Fonts
