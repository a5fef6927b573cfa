#pragma once

#include "ui/media/GlyphRun.h"

namespace Tervan::UI::Media {

class Schrift;

/// `Anfang` and `Ende` go with the direction of the paragraph.
enum class TextAusrichtung : uint8_t { Links, Mitte, Rechts, Anfang, Ende, Blocksatz };
TERVAN_AUFZAEHLUNG(TextAusrichtung, Links, Mitte, Rechts, Anfang, Ende, Blocksatz)

/// Neighbouring glyphs of one face, one size and one section of the text.
struct GlyphenLauf {
    Ref<Media::Schrift> Schrift;
    double Groesse;
    int Kennung; // of the section
    double X;    // from the start of the line
    double Breite;
    uint32_t ErsteGlyphe, Glyphen;
    int Start, Laenge; // of its text
    bool RechtsNachLinks;
    mutable Ref<GlyphRun> Gezeichnet = nullptr; // as it was drawn last
};

/// Positions in the text are UTF-16 indexes.
struct TextZeile {
    double X;
    double Oberkante;
    double Grundlinie;
    double Hoehe;
    double Breite; // without white space at the end
    int Start;
    int Laenge;  // with white space and the line break at the end
    int Umbruch; // length of the line break, 0 where the text was wrapped or ends
    bool RechtsNachLinks;
    uint32_t ErsterLauf, Laeufe; // from the left

    /// How much of the room beside the line is to its left: nothing, half or all.
    double AnteilLinks(TextAusrichtung ausrichtung) const;
};

/// Text that has its place: lines of glyphs, and where each character stands. Made by
/// the TextFormatierer, on any thread; never changes, but is drawn by one thread.
class TextLayout final : public Objekt {
    TERVAN_KLASSE(TextLayout, Objekt, u"Tervan.UI.Media")

public:
    double Breite() const { return inhalt_.Breite; }
    double Hoehe() const { return inhalt_.Hoehe; }
    std::span<const TextZeile> Zeilen() const { return inhalt_.Zeilen; }

    // Carets and selections. Indexes beyond the text count as its ends, and those within what readers take
    // for one character as its start.

    /// The place of the caret in front of a character, without width.
    Rect Caret(int index) const;
    /// The place for the caret that is nearest to a point.
    int IndexBei(Point ort) const;
    /// The character that a point lies on; beside the text, what IndexBei gives.
    int ZeichenBei(Point ort) const;
    /// Appends what a selection covers: one or more rectangles for each line.
    void Auswahl(int von, int bis, std::vector<Rect>& ziel) const;
    int ZeileVon(int index) const;
    int GraphemAnfang(int index) const;

    /// The same lines, aligned anew in a place of this width. A line that is too wide shows its beginning.
    /// For layouts without exclusions and indent.
    Ref<TextLayout> Ausgerichtet(double breite, TextAusrichtung ausrichtung);

    // Drawing

    std::span<const GlyphenLauf> Laeufe(const TextZeile& zeile) const {
        return std::span(inhalt_.Laeufe).subspan(zeile.ErsterLauf, zeile.Laeufe);
    }
    /// The same object again as long as the place stays the same.
    Ref<GlyphRun> AlsGlyphRun(const GlyphenLauf& lauf, Point ursprung) const;

    // Making

    /// A UTF-16 unit, seen from the start of its line.
    struct Zeichenlage {
        double Links, Rechts;
        bool RechtsNachLinks;
        bool GraphemAnfang;

        double Vorn() const { return RechtsNachLinks ? Rechts : Links; }
        double Hinten() const { return RechtsNachLinks ? Links : Rechts; }
    };
    struct Inhalt {
        std::u16string Text;
        double Breite = 0, Hoehe = 0;
        std::vector<TextZeile> Zeilen;
        std::vector<GlyphenLauf> Laeufe;
        std::vector<int32_t> Glyphen;
        std::vector<Point> Positionen; // from the start of the run
        std::vector<Zeichenlage> Zeichen;
    };
    explicit TextLayout(Inhalt inhalt) : inhalt_(std::move(inhalt)) {}

private:
    int Laenge() const { return static_cast<int>(inhalt_.Zeichen.size()); }
    double CaretX(const TextZeile& zeile, int index) const;
    int LetzterCaret(const TextZeile& zeile) const;
    const TextZeile& ZeileAuf(double y) const;

    Inhalt inhalt_;
};

} // namespace Tervan::UI::Media
