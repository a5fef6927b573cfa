#pragma once

#include "basis/dateien/Datei.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::UI::Media {

/// Reads only those few parts of a font file that tell what its faces are called and how
/// they look. So thousands of files can be listed while the user waits.
class Schriftauszug {
public:
    explicit Schriftauszug(const Lesedatei& datei);

    /// The number of faces.
    int Anzahl() const;
    /// A font without characters and glyphs.
    std::shared_ptr<const Global::Fonts::TrueTypeFont> Oeffne(int nummer) const;
    /// A font with characters, but nothing to show for them.
    std::shared_ptr<const Global::Fonts::TrueTypeFont> OeffneZeichen(int nummer) const;

private:
    std::shared_ptr<const Global::Fonts::TrueTypeFont>
    Oeffne(int nummer, std::span<const Global::Fonts::Tag> tabellen) const;
    Bytes Teil(int64_t ort, int64_t anzahl) const;

    const Lesedatei& datei_;
    Bytes anfang_;
};

} // namespace Tervan::UI::Media
