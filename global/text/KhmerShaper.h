#pragma once

#include "global/text/ScriptShaper.h"

namespace Tervan::Global::Text {

/// Consonants of Khmer stand below the first, or for an R in front of it, with signs on all sides.
class KhmerShaper : public ScriptShaper {
public:
    explicit KhmerShaper(const Fonts::TrueTypeFont& font);

private:
    void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const override;

    Lookupfolge konsonanten_, zeichen_;
};

} // namespace Tervan::Global::Text
