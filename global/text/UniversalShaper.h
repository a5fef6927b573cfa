#pragma once

#include "global/text/ScriptShaper.h"

namespace Tervan::Global::Text {

/// Shapes all scripts that are written in clusters, a letter with signs around it, and have no shaper of
/// their own: Sinhala, Tibetan, Javanese, N'Ko, Mongolian and many more. The Unicode database says what each
/// sign does, the font the rest.
class UniversalShaper : public ScriptShaper {
public:
    UniversalShaper(const Fonts::TrueTypeFont& font, Script schrift);

private:
    void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const override;

    void Wandle(Glyphenpuffer& glyphen, const Lookupfolge& folge, uint32_t maske, uint8_t rolle) const;

    const bool fliesst_;
    Lookupfolge vorbereitung_, rphf_, pref_, formen_, verbindungen_, zeichen_;
};

} // namespace Tervan::Global::Text
