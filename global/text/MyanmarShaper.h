#pragma once

#include "global/text/ScriptShaper.h"

namespace Tervan::Global::Text {

/// In Burmese an R wraps around its consonant from the left, and a nasal may stand above the next one.
class MyanmarShaper : public ScriptShaper {
public:
    explicit MyanmarShaper(const Fonts::TrueTypeFont& font);

private:
    void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const override;

    std::vector<Lookupfolge> stufen_;
};

} // namespace Tervan::Global::Text
