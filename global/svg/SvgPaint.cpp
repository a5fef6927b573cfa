/*
 * Turns the text of a paint into an SvgPaint. The trimmed text is sorted by how it begins: hex
 * colours, the keywords, `url(` references, and at last `rgb(` and colour names, where whatever is
 * left over fails as unknown. A reference may be followed by a fallback, which is read by the same
 * function as a plain colour. The result of a reference keeps a view into the text, which must
 * therefore live as long as the paint.
 */
#include "global/svg/SvgPaint.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/grafik/Farbnamen.h"
#include "global/grafik/SvgNumberScanner.h"

namespace Tervan::Global::Svg {

namespace {

bool Ist(std::u16string_view a, std::u16string_view b) { return Gleich(a, b, GrossKlein::EgalAscii); }

[[noreturn]] void Wirf(std::u16string_view text, std::u16string_view ende) {
    throw InvalidDataException(Verbinde(u"SVG: '", text, u"' ", ende));
}

// Uses the lower 24 bits and ignores those above, so an alpha part does no harm. 0xFF8000 becomes
// 1, about 0.502 and 0.
SvgColor AusRgb(uint32_t rgb) {
    return {(rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0};
}

SvgColor LiesHex(std::u16string_view text) {
    // The lengths count the '#'. Any other length is refused without asking `LiesHexfarbe`.
    const auto argb = text.size() == 4 || text.size() == 7 ? LiesHexfarbe(text) : std::nullopt;
    if (!argb)
        Wirf(text, u"ist keine gueltige Hex-Farbe (#rgb oder #rrggbb).");
    return AusRgb(*argb);
}

/// What stands between the parentheses of "rgb(…)"; what follows them doesn't count.
SvgColor LiesKanaele(std::u16string_view text) {
    const size_t zu = text.find(u')');
    if (zu == text.npos)
        Wirf(text, u"hat eine nicht geschlossene rgb()-Klammer.");
    // The caller has made sure of the four characters "rgb(", none of which is a ')', so `zu - 4`
    // can't fall below 0.
    Grafik::SvgNumberScanner leser(text.substr(4, zu - 4));
    std::array<double, 3> kanaele{};
    for (double& kanal : kanaele) {
        const auto zahl = leser.TryReadNumber();
        if (!zahl)
            Wirf(text, u"braucht drei Kanalwerte.");
        // Each channel decides for itself: "50%" gives 0.5 and "128" about 0.502, even side by
        // side. The sign must be skipped or the next number could not be read. Values out of range
        // are clamped, so 300 counts as 1.
        const bool prozent = leser.PeekNonSeparator() == u'%';
        if (prozent)
            leser.Skip();
        kanal = std::clamp(*zahl / (prozent ? 100 : 255), 0.0, 1.0);
    }
    if (leser.PeekNonSeparator())
        Wirf(text, u"hat mehr als drei Kanalwerte.");
    return {kanaele[0], kanaele[1], kanaele[2]};
}

SvgColor LiesFarbe(std::u16string_view text) {
    if (text.starts_with(u'#'))
        return LiesHex(text);
    if (Beginnt(text, u"rgb(", GrossKlein::EgalAscii))
        return LiesKanaele(text);
    if (const auto rgb = Farbnamen::VersucheCss(text))
        return AusRgb(*rgb);
    Wirf(text, u"ist keine bekannte Farbe.");
}

/// Such as "url(#id) red".
SvgPaint LiesVerweis(std::u16string_view text) {
    const size_t zu = text.find(u')');
    if (zu == text.npos)
        Wirf(text, u"hat eine nicht geschlossene url()-Klammer.");
    std::u16string_view ziel = Trimme(text.substr(4, zu - 4));
    // If there is nothing but quotes, `find_first_not_of` gives `npos`, on which `substr` would
    // throw; the cap at the size leaves an empty target, and the test below refuses it. For
    // "'#id'" the start is 1 and the length 3 + 1 - 1 = 3, which leaves "#id".
    const size_t anfang = std::min(ziel.find_first_not_of(u"\"'"), ziel.size());
    ziel = ziel.substr(anfang, ziel.find_last_not_of(u"\"'") + 1 - anfang);
    if (ziel.size() < 2 || ziel[0] != u'#')
        Wirf(text,
             u"verweist nicht auf ein Element im selben Dokument — externe Farbserver werden nicht geladen.");

    SvgPaint farbe{.Kind = SvgPaintKind::Reference, .ReferenceId = ziel.substr(1)};
    const std::u16string_view ersatz = Trimme(text.substr(zu + 1));
    if (Ist(ersatz, u"none"))
        farbe.Fallback = SvgPaintKind::None;
    else if (!ersatz.empty()) {
        // The whole remainder has to be one colour; if it can't be read, the entire paint fails,
        // not just its fallback.
        farbe.Fallback = SvgPaintKind::Color;
        farbe.Color = LiesFarbe(ersatz);
    }
    return farbe;
}

} // namespace

SvgPaint SvgPaintParser::Parse(std::u16string_view text) {
    text = Trimme(text);
    if (text.empty())
        throw InvalidDataException(u"SVG: leere Farbangabe.");
    if (text[0] == u'#')
        return SvgPaint::Of(LiesHex(text));
    // The default paint is of the kind `None`, so both words give the same result.
    if (Ist(text, u"none") || Ist(text, u"transparent"))
        return {};
    if (Ist(text, u"currentColor"))
        return {.Kind = SvgPaintKind::CurrentColor};
    if (Beginnt(text, u"url(", GrossKlein::EgalAscii))
        return LiesVerweis(text);
    return SvgPaint::Of(LiesFarbe(text));
}

} // namespace Tervan::Global::Svg
