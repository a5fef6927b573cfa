#pragma once

#include "ui/media/schrift/TextLayout.h"

namespace Tervan::UI::Media {

class Schriftbibliothek;

/// A stretch of the text with a look of its own. What follows the last one belongs to it.
struct TextAbschnitt {
    int Laenge; // in UTF-16 units
    Ref<Media::Schrift> Schrift;
    double Groesse;
    int Kennung = 0;   // such as the number of a brush; the glyph runs carry it on
    double Hebung = 0; // of the baseline, over that of the line
    /// In place of glyphs, room for something else that stands on the baseline. The section has one
    /// character.
    std::optional<Size> Platz = {};
    TERVAN_VERBUND(TextAbschnitt, Laenge, Schrift, Groesse, Kennung, Hebung, Platz)
};

struct AbsatzForm {
    std::span<const Rect> Aussparungen; // lines flow around them
    double Einzug = 0;                  // of the first line
    double Zeilenhoehe = 0;             // 0 for that of the fonts
    bool Erzwingen = false;             // lets lines be lower than their fonts
};

/// Sets text in lines:
///
///     TextFormatierer{bibliothek}.Formatiere(u"Guten Tag", schrift, 14, 200, TextAusrichtung::Anfang)
///
/// A width of infinity keeps each paragraph on one line. May run on any thread.
struct TextFormatierer {
    Ref<Schriftbibliothek> Bibliothek; // for characters that a face lacks; may be none
    bool RechtsNachLinks = false;      // otherwise each paragraph decides by its first letter
    bool LinksNachRechts = false;      // and here it doesn't

    Ref<TextLayout> Formatiere(std::u16string_view text, const Ref<Schrift>& schrift, double groesse,
                               double maxBreite, TextAusrichtung ausrichtung) const;
    Ref<TextLayout> Formatiere(std::u16string_view text, std::span<const TextAbschnitt> abschnitte,
                               double maxBreite, TextAusrichtung ausrichtung,
                               const AbsatzForm& form = {}) const;
};

} // namespace Tervan::UI::Media
