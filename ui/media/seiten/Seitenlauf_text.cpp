#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/fonts/PhysicalFont.h"
#include "ui/media/seiten/Seitenlauf.h"

#include <numbers>

namespace Tervan::UI::Media {

using namespace Global::Szenen;
using Global::Fonts::Standard14Fonts;
using Global::Fonts::StandardFont;
using Global::Fonts::StandardFontOutlineSource;
using Global::Fonts::TrueTypeFont;

namespace {

enum class Familie : uint8_t { Helvetica, Times, Courier };

constexpr Familie FamilieVon(StandardFont schrift) {
    return static_cast<Familie>(static_cast<int>(schrift) / 4);
}

/// The glyphs that stand in for a standard font; null if they aren't installed.
const Ref<Schrift>& Ersatzschrift(StandardFont schrift) {
    auto lade = [](StandardFont regulaer) -> Ref<Schrift> {
        try {
            const auto quelle =
                StandardFontOutlineSource::ResourceFor(VonUtf8(Standard14Fonts::BaseFontName(regulaer)));
            const auto datei = quelle ? StandardFontOutlineSource::Lies(*quelle) : std::nullopt;
            return datei ? Schrift::Laden(*datei) : nullptr;
        } catch (const Ausnahme&) {
            return nullptr;
        }
    };
    static const Ref<Schrift> schriften[] = {lade(StandardFont::Helvetica), lade(StandardFont::TimesRoman),
                                             lade(StandardFont::Courier)};
    return schriften[static_cast<size_t>(FamilieVon(schrift))];
}

/// As long as anything is set in it, a font has one face.
Ref<Schrift> SchriftAus(const std::shared_ptr<const TrueTypeFont>& font) {
    static std::mutex sperre;
    static std::unordered_map<const TrueTypeFont*, Schwach<Schrift>> schriften;
    const std::lock_guard wache(sperre);
    if (Ref<Schrift> schrift = schriften[font.get()].Hole())
        return schrift;
    std::erase_if(schriften, [](auto& eintrag) { return !eintrag.second.Hole(); });
    auto schrift = Neu<Schrift>(font);
    schriften[font.get()] = schrift;
    return schrift;
}

} // namespace

void Seitenlauf::Male(const Stil& stil, const AnzeigeText& text) {
    if (text.Darstellung == TextRenderMode::Invisible || !(text.Groesse > 0) || std::isinf(text.Groesse))
        return;
    MitStil(stil, [&] {
        if (text.Schrift && text.Schrift->Embedded())
            EingebetteterText(text);
        else
            StandardText(text);
    });
}

void Seitenlauf::EingebetteterText(const AnzeigeText& text) {
    const TrueTypeFont& font = *text.Schrift->Embedded();
    std::vector<int32_t> glyphen;
    std::vector<Point> orte;
    double x = 0;
    for (int glyphe : text.Schrift->GlyphIds(text.Text)) {
        glyphen.push_back(glyphe);
        orte.push_back({x, 0});
        x += font.AdvanceWidth(glyphe) * text.Groesse / font.UnitsPerEm();
    }
    dc_.DrawGlyphRun(Pinsel(text.Farbe), Neu<GlyphRun>(SchriftAus(text.Schrift->Embedded()), text.Groesse,
                                                       Point{text.X, seite_.Height - text.Grundlinie},
                                                       glyphen, orte, Wortlaut{text.Text}));
}

/// Each glyph stands where the standard font has it, so the text is as wide as it was measured, unless other
/// fonts help out.
void Seitenlauf::StandardText(const AnzeigeText& text) {
    const Ref<Schrift>& schrift = Ersatzschrift(text.Standard);
    if (!schrift) {
        Fund(u"Ersatzschrift fehlt, Text nicht gezeigt");
        return;
    }
    struct Teil {
        Ref<Media::Schrift> Schrift;
        std::vector<int32_t> Glyphen;
        std::vector<Point> Orte;
    };
    std::vector<Teil> teile;
    double x = 0;
    bool fehlt = false;
    for (char32_t zeichen : Skalare(text.Text)) {
        Ref<Schrift> diese = schrift;
        if (schriften_ && schrift->Font().GidForCodepoint(zeichen) == 0)
            diese = schriften_->FuerZeichen(zeichen, schrift);
        const int32_t glyphe = diese->Font().GidForCodepoint(zeichen);
        fehlt |= glyphe == 0;
        if (teile.empty() || teile.back().Schrift != diese)
            teile.push_back({diese, {}, {}});
        teile.back().Glyphen.push_back(glyphe);
        teile.back().Orte.push_back({x, 0});
        x += diese == schrift
                 ? Standard14Fonts::GlyphWidth(text.Standard,
                                               zeichen < 0x10000 ? static_cast<char16_t>(zeichen) : u'\0') *
                       text.Groesse / 1000
                 : diese->Font().AdvanceWidth(glyphe) * text.Groesse / diese->Font().UnitsPerEm();
    }

    if (fehlt)
        Fund(u"Zeichen, die der Ersatzschrift fehlen, als leere Kästchen gezeigt");

    // There is one face for each family: others lean, or are drawn twice side by side.
    const int schnitt = static_cast<int>(text.Standard) % 4;
    const bool fett = schnitt % 2 != 0, schraeg = schnitt >= 2;
    const double neigung =
        !schraeg
            ? 0
            : std::tan((FamilieVon(text.Standard) == Familie::Times ? 15.5 : 12) * std::numbers::pi / 180);
    const double verdickung = fett ? 0.045 * text.Groesse : 0;
    const Point ort{text.X, seite_.Height - text.Grundlinie};
    for (int i = 0; i <= fett; i++) {
        dc_.PushTransform({1, 0, -neigung, 1, ort.X + (i - 0.5) * verdickung, ort.Y});
        for (const Teil& teil : teile)
            dc_.DrawGlyphRun(Pinsel(text.Farbe),
                             Neu<GlyphRun>(teil.Schrift, text.Groesse, Point(), teil.Glyphen, teil.Orte,
                                           i == 0 && &teil == &teile[0] ? Wortlaut{text.Text} : Wortlaut()));
        dc_.Pop();
    }
}

} // namespace Tervan::UI::Media
