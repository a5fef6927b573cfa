#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// C#. State: what is open in the low byte, for a raw string its number of quotes above.
class CSharpSprache final : public ICodeSprache, public ICodeVorschlaege {
    TERVAN_KLASSE(CSharpSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<CSharpSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    const Namensworte& Namen() const override;
    bool IstAusloeser(char16_t) const override { return false; }
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;
};

} // namespace Tervan::Global::Sprachen
