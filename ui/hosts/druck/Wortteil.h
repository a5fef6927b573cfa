#pragma once

#include "ui/media/GlyphRun.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Hosts::Drucken {

/// Glyphs that stand together for a piece of text: a letter with its accents, a ligature, a syllable.
struct Wortteil {
    size_t Ab, Anzahl;
    std::u16string Text;

    /// In the order of the glyphs; none if the run doesn't tell its text.
    static std::vector<Wortteil> Finde(const Media::GlyphRun& lauf, const Media::Schrift& schrift);
};

} // namespace Tervan::UI::Hosts::Drucken
