#include "global/text/Schriftlauf.h"

namespace Tervan::Global::Text {

void Schriftlauf::BildeGlyphen(Glyphenpuffer& glyphen) const {
    auto ziel = glyphen.Beginne(Text.size());
    if (Arten.empty()) {
        for (size_t i = 0; i < Text.size(); i++)
            ziel[i] = {static_cast<uint16_t>(Cmap[Text[i]]), static_cast<int32_t>(i)};
        return;
    }
    size_t anzahl = 0;
    for (size_t i = 0; i < Text.size(); i++) {
        uint16_t glyphe = Glyphe(Text[i], Arten[i]);
        if (glyphe != 0 || !Arten[i].IstUnsichtbar())
            ziel[anzahl++] = {glyphe, static_cast<int32_t>(i)};
    }
    glyphen.Ersetze(anzahl, Text.size() - anzahl, 0);
}

} // namespace Tervan::Global::Text
