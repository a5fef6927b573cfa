/*
 * Measures, shortens and draws one line of text in a cell. Plain texts are set by adding up glyph
 * widths; others go to a child TextBlock that is made when first needed. A new text or writing
 * direction marks the setting as stale, and measuring then sets the text anew and chooses between
 * the two ways. Arranging finds out how many glyphs fit the final width, and drawing relies on
 * both having run before.
 */
#include "ui/controls/tabellendaten/Zelltext.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;

namespace {

constexpr char16_t Auslassung = u'…';

/// The text as it can stand on one line. Valid until the next call.
std::u16string_view Einzeilig(std::u16string_view text) {
    // One buffer for each thread, used again by every call. Whoever keeps the result has to copy
    // it, as SetzeText does.
    thread_local std::u16string zeile;
    zeile.clear();
    for (size_t i = 0; i < text.size() && zeile.size() < Zelltext::MaxLaenge; i++) {
        const char16_t c = text[i];
        // With 4,095 characters taken there is room for one more, which is too little for a
        // surrogate pair.
        if (zeile.size() == Zelltext::MaxLaenge - 1 && IstHoheHaelfte(c))
            break; // its other half may have been cut off already
        // A carriage return with its line feed is one break and becomes one space.
        if (c == u'\r' && i + 1 < text.size() && text[i + 1] == u'\n')
            i++;
        const bool umbruch = c == u'\t' || c == u'\n' || c == u'\r' || c == 0x2028 || c == 0x2029;
        zeile += umbruch ? u' ' : c;
    }
    return zeile;
}

/// Characters that look the same whatever stands beside them.
bool IstEinfach(char16_t c) {
    // Control characters, the soft hyphen 0xAD, combining marks and surrogate halves are left out,
    // so each character that passes can stand for one glyph.
    return (c >= 0x20 && c <= 0x7E) || (c >= 0xA0 && c <= 0x24F && c != 0xAD) ||
           (c >= 0x2010 && c <= 0x2027) || (c >= 0x20A0 && c <= 0x20CF);
}

} // namespace

// Only alignments that the enum lists before Blocksatz are accepted.
TERVAN_DEFINIERE(
    Zelltext, TextAlignmentProperty, .DefaultValue = TextAusrichtung::Anfang,
    .Changed = &Zelltext::AusrichtungGeaendert,
    .Validate = [](TextAusrichtung wert) { return wert < TextAusrichtung::Blocksatz; });

// Stands here because the header only declares TextBlock, while its type is complete in this
// place.
Zelltext::~Zelltext() = default;

void Zelltext::SetzeText(std::u16string_view text) {
    PruefeZugriff();
    // Compared twice: here to save the pass over an unchanged text, and below because different
    // texts can become the same line. 5,000 and 6,000 times the same letter are both cut to 4,096.
    if (text == text_)
        return;
    text = Einzeilig(text);
    if (text == text_)
        return;
    text_ = text;
    Verwirf();
}

// Drawing is asked for as well, since another text may well have the same size.
void Zelltext::Verwirf() {
    veraltet_ = true;
    InvalidateMeasure();
    InvalidateVisual();
}

// Alignment changes no width, so no new measuring is needed. A block that is made later takes the
// alignment over in Zeige.
void Zelltext::AusrichtungGeaendert() {
    if (block_)
        block_->SetTextAlignment(TextAlignment());
    InvalidateVisual();
}

// Setting ------------------------------------------------------------------------------------------

void Zelltext::Setze() {
    // Font and size are looked up at each measuring and compared with the last ones, so a change
    // to them sets the text anew without a call of Verwirf.
    auto schrift = TextElement::LoeseSchrift(*this);
    const double groesse = TextElement::WirksameGroesse(*this);
    if (!veraltet_ && schrift == schrift_ && groesse == groesse_)
        return;
    schrift_ = std::move(schrift);
    groesse_ = groesse;
    veraltet_ = false;
    // Without a font neither way is taken. The order matters, as SetzeEinfach uses the font
    // unchecked.
    Zeige(schrift_ && !SetzeEinfach());
    InvalidateVisual();
}

/// False when the text needs more than glyphs side by side.
bool Zelltext::SetzeEinfach() {
    const auto& font = schrift_->Font();
    const auto& cmap = font.Cmap();
    // Kuerze needs the width of the ellipsis, so a font without that glyph leaves the text to the
    // block.
    if (FlowDirection() == UI::FlowDirection::RightToLeft || !cmap[Auslassung])
        return false;
    glyphen_.resize(text_.size());
    enden_.resize(text_.size());
    // From font units to layout units: 1,233 of 2,048 units at a size of 16.61 are about 10.
    const double einheit = groesse_ / font.UnitsPerEm();
    double ende = 0;
    breite_ = 0;
    for (size_t i = 0; i < text_.size(); i++) {
        // 0 is the font's glyph for missing characters. It also stands for those that aren't
        // plain, and either sends the whole text to the block.
        const int glyphe = IstEinfach(text_[i]) ? cmap[text_[i]] : 0;
        if (!glyphe)
            return false;
        glyphen_[i] = glyphe;
        // A running sum: four letters of 10 end at 10, 20, 30 and 40. As it doesn't fall, Kuerze
        // can search it by halves.
        enden_[i] = ende += font.AdvanceWidth(glyphe) * einheit;
        // Spaces at the end don't count for the width: "ab" with two spaces after it ends at 40
        // but is 20 wide.
        if (!IstWhiteSpace(text_[i]))
            breite_ = ende;
    }
    return true;
}

void Zelltext::Zeige(bool block) {
    if (block && !block_) {
        auto neuer = Neu<TextBlock>();
        neuer->SetTextTrimming(TextTrimming::CharacterEllipsis);
        neuer->SetVerticalAlignment(VerticalAlignment::Center);
        neuer->SetTextAlignment(TextAlignment());
        neuer->Automation().SetVerborgen(true); // the cell speaks for its text
        // Before the move below, which empties the local reference.
        AddVisualChild(neuer);
        block_ = std::move(neuer);
    }
    if (!block_)
        return;
    // The block stays for the next text that needs it, but empty and collapsed.
    block_->SetText(block ? text_ : std::u16string());
    block_->SetVisibility(block ? Visibility::Visible : Visibility::Collapsed);
}

// Layout -------------------------------------------------------------------------------------------

Size Zelltext::MeasureOverride(Size verfuegbar) {
    // Has to come first: it decides whether the block is visible, which is asked below.
    Setze();
    if (!schrift_)
        return {};
    if (block_ && block_->Visibility() == Visibility::Visible) {
        block_->Measure(verfuegbar);
        return block_->DesiredSize();
    }
    // Never asks for more than there is. Whether the text is cut is decided against breite_ later,
    // when the final width is known.
    return {std::min(breite_, verfuegbar.Width), schrift_->ZeilenHoehe() * groesse_};
}

Size Zelltext::ArrangeOverride(Size endgueltig) {
    if (block_)
        block_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    Kuerze(endgueltig.Width);
    return endgueltig;
}

void Zelltext::Kuerze(double breite) {
    const size_t vorher = gezeigte_;
    const bool warGekuerzt = gekuerzt_;
    gezeigte_ = enden_.size();
    gekuerzt_ = schrift_ && breite < breite_;
    if (gekuerzt_) {
        const auto& font = schrift_->Font();
        // The ellipsis takes its place first. With letters of 10 and a width of 55, 45 are left,
        // so four letters stay. A glyph that ends exactly at the limit stays, too.
        const double frei =
            breite - font.AdvanceWidth(font.Cmap()[Auslassung]) * groesse_ / font.UnitsPerEm();
        gezeigte_ = size_t(std::upper_bound(enden_.begin(), enden_.end(), frei) - enden_.begin());
    }
    while (gezeigte_ > 0 && IstWhiteSpace(text_[gezeigte_ - 1]))
        gezeigte_--;
    // Setze has asked for drawing after a new text already; this is for a new width that moves the
    // cut.
    if (gezeigte_ != vorher || gekuerzt_ != warGekuerzt)
        InvalidateVisual();
}

// Drawing ------------------------------------------------------------------------------------------

/// Letters reach a little beyond their place.
Rect Zelltext::Zeichenbereich() const {
    // The line is centred and may be higher than the cell, so its own height counts here, not the
    // cell's.
    const double ueberhang = groesse_ / 4, hoehe = schrift_ ? schrift_->ZeilenHoehe() * groesse_ : 0;
    return FrameworkElement::Zeichenbereich().Union(
        {-ueberhang, (Lage().Height - hoehe) / 2, Lage().Width + 2 * ueberhang, hoehe});
}

void Zelltext::OnRender(Media::DrawingContext& zeichnung) {
    if (!schrift_ || text_.empty() || (block_ && block_->Visibility() == Visibility::Visible))
        return;
    const auto& font = schrift_->Font();
    thread_local std::vector<int32_t> glyphen;
    thread_local std::vector<Point> orte;
    glyphen.assign(glyphen_.begin(), glyphen_.begin() + ptrdiff_t(gezeigte_));
    orte.clear();
    // Each glyph begins where the one before it ends, the first at 0.
    for (size_t i = 0; i < gezeigte_; i++)
        orte.push_back({Ende(i), 0});
    double breite = Ende(gezeigte_);
    // The run carries the text as it is shown, with the ellipsis instead of what was cut.
    std::u16string wortlaut = text_.substr(0, gezeigte_);
    if (gekuerzt_) {
        glyphen.push_back(font.Cmap()[Auslassung]);
        orte.push_back({breite, 0});
        breite += font.AdvanceWidth(glyphen.back()) * groesse_ / font.UnitsPerEm();
        wortlaut += Auslassung;
    }

    const auto ausrichtung = TextAlignment();
    // Negative when even the ellipsis is too wide: with 5 for one of 10, right-aligned text begins
    // at -5.
    const double frei = Lage().Width - breite;
    const double x = ausrichtung == TextAusrichtung::Mitte ? frei / 2
                     : ausrichtung == TextAusrichtung::Rechts || ausrichtung == TextAusrichtung::Ende ? frei
                                                                                                      : 0;
    const double oben = (Lage().Height - schrift_->ZeilenHoehe() * groesse_) / 2;
    // The line gap is split in halves above and below, so the baseline lies half a gap and the
    // ascent under the top of the line.
    const double grundlinie = oben + (schrift_->LineGap() / 2 + schrift_->Ascent()) * groesse_;
    zeichnung.DrawGlyphRun(TextElement::WirksamerVordergrund(*this),
                           Neu<Media::GlyphRun>(schrift_, groesse_, Point{x, grundlinie}, glyphen, orte,
                                                Media::Wortlaut{std::move(wortlaut)}));
}

} // namespace Tervan::UI::Controls
