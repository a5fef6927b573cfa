/*
 * Picks the four faces in which a terminal is written, measures the cell from the regular one, and
 * finds the face and glyph number for a character. Lies has to run before Finde, which looks in
 * the faces chosen there; it also empties the glyph cache, whose entries hold the old faces. A
 * reference from Finde lasts until that cache is emptied, by Lies or by a later Finde.
 */
#include "ui/controls/terminal/TerminalSchrift.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/Schriftbibliothek.h"

namespace Tervan::UI::Controls {

namespace {

using enum TerminalMerkmal;

constexpr size_t MaxGlyphen = 8192;
constexpr std::u16string_view FesteBreite[] = {
    u"Cascadia Mono",    u"Consolas",       u"SF Mono",         u"Menlo",       u"JetBrains Mono",
    u"DejaVu Sans Mono", u"Noto Sans Mono", u"Liberation Mono", u"Courier New",
};
constexpr int Mager = 400, Fettes = 700, Halbfettes = 600, Normalbreit = 5;

} // namespace

bool TerminalSchrift::Lies(const FrameworkElement& element) {
    auto bibliothek = TextElement::WirksameBibliothek(element);
    const double groesse = TextElement::WirksameGroesse(element);
    // Grundschrift looks in bibliothek_, so the new library goes in first, and the local keeps the
    // old one for the comparison.
    std::swap(bibliothek, bibliothek_);
    auto schrift = Grundschrift(element);
    if (schrift == schriften_[0] && bibliothek == bibliothek_ && groesse == Groesse)
        return false;
    Groesse = groesse;
    glyphen_.clear();
    // Variante compares with the regular face, so that stands here before the others are looked
    // for.
    schriften_ = {schrift};
    if (!schrift)
        return true;
    auto fett = Variante(Fettes, false), kursiv = Variante(Mager, true), beides = Variante(Fettes, true);
    schriften_[1] = fett ? fett : schrift;
    schriften_[2] = kursiv ? kursiv : schrift;
    // Without a face for both, bold wins over italic, and regular is the last resort.
    schriften_[3] = beides ? beides : fett ? fett : schriften_[2];

    auto& font = schrift->Font();
    // An M of 1200 units in a font of 2048 per em gives 9.375 at size 16. The minimum of 1 keeps
    // later divisions by the cell size defined.
    Breite = Max(1.0, groesse * font.AdvanceWidth(font.GidForCodepoint('M')) / schrift->UnitsPerEm());
    Hoehe = Max(1.0, std::ceil(groesse * schrift->ZeilenHoehe()));
    Grundlinie = RundeGerade(groesse * (schrift->Ascent() + schrift->LineGap() / 2));
    Rahmenstreckung = MissRahmen();
    return true;
}

Media::Matrix TerminalSchrift::MissRahmen() const {
    const int32_t senkrechte = schriften_[0]->Font().GidForCodepoint(U'│');
    const Media::Point ort;
    const Media::GlyphRun lauf(schriften_[0], Groesse, {0, Grundlinie}, {&senkrechte, 1}, {&ort, 1});
    const auto grenzen = lauf.Grenzen();
    if (senkrechte == 0 || !grenzen || grenzen->Height <= 0)
        return {};
    // Half a pixel more at both ends, since glyphs are drawn on whole pixels; the row cuts off what is too
    // much.
    const double faktor = (Hoehe + 1) / grenzen->Height;
    // With a height of 20 and a line from 1 to 19, the factor is 21/18 and the shift about -1.67:
    // the line then runs from -0.5 to 20.5.
    return {1, 0, 0, faktor, 0, -grenzen->Y * faktor - 0.5};
}

Ref<Media::Schrift> TerminalSchrift::Grundschrift(const FrameworkElement& element) const {
    if (TextElement::GetFontFamily(element).empty() && bibliothek_)
        for (auto familie : FesteBreite)
            if (auto schrift = bibliothek_->Finde(familie, Mager, Normalbreit, false))
                return schrift;
    return TextElement::LoeseSchrift(element, TextElement::GetFontFamily(element), Mager, FontStyle::Normal);
}

/// Null when the family has no face that differs.
Ref<Media::Schrift> TerminalSchrift::Variante(int gewicht, bool kursiv) const {
    if (!bibliothek_)
        return nullptr;
    auto schrift = bibliothek_->Finde(schriften_[0]->Merkmale().Familie, gewicht, Normalbreit, kursiv);
    // What was found is checked again: a face of the other slant, or a bold one under 600, counts
    // as none.
    if (!schrift || schrift == schriften_[0] || schrift->Merkmale().Kursiv != kursiv ||
        (gewicht == Fettes && schrift->Merkmale().Gewicht < Halbfettes))
        return nullptr;
    return schrift;
}

const TerminalSchrift::Glyphe& TerminalSchrift::Finde(char32_t zeichen, TerminalMerkmal merkmale,
                                                      bool fettAlsSchrift) {
    const size_t stil = (Hat(merkmale, Kursiv) ? 2 : 0) + (Hat(merkmale, Fett) && fettAlsSchrift ? 1 : 0);
    // Style 3, bold italic, and A (0x41) give 0x300000041.
    const uint64_t schluessel = uint64_t{stil} << 32 | zeichen;
    if (auto fund = glyphen_.find(schluessel); fund != glyphen_.end())
        return fund->second;
    if (glyphen_.size() >= MaxGlyphen)
        glyphen_.clear();
    return glyphen_[schluessel] = Suche(zeichen, stil);
}

TerminalSchrift::Glyphe TerminalSchrift::Suche(char32_t zeichen, size_t stil) const {
    auto schrift = schriften_[stil];
    if (schrift && bibliothek_ && !schrift->KannZeichnen(zeichen))
        schrift = bibliothek_->FuerZeichen(zeichen, schrift);
    return {schrift, schrift ? schrift->Font().GidForCodepoint(zeichen) : 0};
}

} // namespace Tervan::UI::Controls
