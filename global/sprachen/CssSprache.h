#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// CSS. State: bit 0 in a comment, the depth of open braces from bit 8.
class CssSprache final : public ICodeSprache, public ICodeVorschlaege {
    TERVAN_KLASSE(CssSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<CssSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    bool IstAusloeser(char16_t zeichen) const override { return zeichen == u':' || zeichen == u'@'; }
    bool IstWortzeichen(char16_t zeichen) const override;
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;
};

} // namespace Tervan::Global::Sprachen
