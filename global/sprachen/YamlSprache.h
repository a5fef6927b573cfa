/*
 * Puts YAML behind two interfaces, the one that splits a line into sections and the one for
 * suggestions, with a single shared object handed out by const reference.
 */
#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// YAML. No line leaves anything open.
class YamlSprache final : public ICodeSprache, public ICodeVorschlaege {
    TERVAN_KLASSE(YamlSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<YamlSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    std::optional<bool> VerlangtLeerzeichen() const override { return true; }
    // False for every character, so none counts as a trigger here.
    bool IstAusloeser(char16_t) const override { return false; }
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;
};

} // namespace Tervan::Global::Sprachen
