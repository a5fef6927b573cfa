#include "global/sprachen/CodeSprache.h"

#include "global/sprachen/Namensworte.h"

namespace Tervan::Global::Sprachen {

std::u16string_view NimmZeile(std::u16string_view text, size_t& ort) {
    size_t anfang = ort, ende = ort;
    while (ende < text.size() && text[ende] != u'\n' && text[ende] != u'\r')
        ende++;
    if (ende == text.size())
        ort = text.npos;
    else
        ort = ende + (text.substr(ende, 2) == u"\r\n" ? 2 : 1);
    return text.substr(anfang, ende - anfang);
}

const Namensworte& ICodeSprache::Namen() const {
    static const auto& keine = *new Namensworte;
    return keine;
}

} // namespace Tervan::Global::Sprachen
