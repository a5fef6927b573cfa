#include "global/text/Markenlage.h"

#include "basis/fehler/Ausnahme.h"
#include "global/text/Normalform.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

/// Classes of marks that have a place of their own above or below; those of single scripts come before.
constexpr int Erster = 200;

bool StehtUnten(int rang) {
    constexpr int unten[] = {202, 218, 220, 222, 233, 240};
    return std::ranges::find(unten, rang) != std::end(unten);
}

} // namespace

Markenlage::Markenlage(const Fonts::TrueTypeFont& font) : abstand_(font.UnitsPerEm() / 16) {
    try {
        // The font keeps this object, so it need not keep the font.
        umrisse_ = Fonts::GlyphBoundsReader::Create({std::shared_ptr<void>(), &font});
    } catch (const InvalidDataException&) {
    }
}

void Markenlage::Setze(const Schriftlauf& lauf, std::span<const Zeichenglyphe> herkunft,
                       std::span<ShapedGlyph> glyphen) const {
    std::optional<Fonts::GlyphBounds> buchstabe;
    int weg = 0; // from the letter's origin to here
    for (size_t i = 0; i < glyphen.size(); i++) {
        ShapedGlyph& glyphe = glyphen[i];
        const auto quelle = static_cast<size_t>(herkunft[i].Quelle);
        if (i == 0 || lauf.Arten[quelle].Richtung() != BidiClass::NSM ||
            herkunft[i].Ist(Zeichenglyphe::IstLigatur)) {
            buchstabe = umrisse_ ? umrisse_->TryGetBounds(glyphe.Glyph) : std::nullopt;
            if (buchstabe) { // the middle is that of the letter's place, not of its ink
                buchstabe->XMin = 0;
                buchstabe->XMax = glyphe.XAdvance;
            }
            weg = lauf.RechtsNachLinks ? 0 : glyphe.XAdvance;
            continue;
        }
        if (!lauf.RechtsNachLinks)
            glyphe.XOffset -= glyphe.XAdvance;
        glyphe.XAdvance = 0;
        const int rang = Normalform::Rang(lauf.Text[quelle]);
        if (!buchstabe || rang < Erster)
            continue;
        glyphe.XOffset = -weg;
        Setze(glyphe, rang, *buchstabe);
    }
}

void Markenlage::Setze(ShapedGlyph& marke, int rang, Fonts::GlyphBounds& buchstabe) const {
    const auto kasten = umrisse_->TryGetBounds(marke.Glyph);
    if (!kasten)
        return;
    marke.XOffset += (buchstabe.XMax - buchstabe.XMin - kasten->XMax + kasten->XMin) / 2 - kasten->XMin;
    // A mark that is drawn further out than it need be goes only half of the way back, below none at all.
    if (StehtUnten(rang)) {
        const int hinunter = buchstabe.YMin - abstand_ - kasten->YMax;
        marke.YOffset = hinunter < 0 ? hinunter : 0;
        buchstabe.YMin = kasten->YMin + marke.YOffset;
    } else {
        const int hinauf = buchstabe.YMax + abstand_ - kasten->YMin;
        marke.YOffset = hinauf < 0 ? hinauf - hinauf / 2 : hinauf;
        buchstabe.YMax = kasten->YMax + marke.YOffset;
    }
}

} // namespace Tervan::Global::Text
