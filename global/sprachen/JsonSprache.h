/*
 * Declares the JSON language, which offers both the splitting into sections and the suggestions
 * through one shared object.
 */
#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// JSON with comments. State: 1 in a comment.
class JsonSprache final : public ICodeSprache, public ICodeVorschlaege {
    TERVAN_KLASSE(JsonSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<JsonSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    // No character calls for suggestions by itself, not even the quote that begins a key.
    bool IstAusloeser(char16_t) const override { return false; }
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;
};

} // namespace Tervan::Global::Sprachen
