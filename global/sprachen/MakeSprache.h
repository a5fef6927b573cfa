#pragma once

#include "global/sprachen/CodeSprache.h"

namespace Tervan::Global::Sprachen {

/// Makefiles. Only comments have a colour. State: 1 in one that goes on behind a backslash.
class MakeSprache final : public ICodeSprache {
    TERVAN_KLASSE(MakeSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<MakeSprache>& Gemeinsame();
    /// "Makefile", and those that are to become one, such as "Makefile.in".
    static bool Heisst(std::u16string_view dateiname);

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    /// What stands behind anything else is no command.
    std::optional<bool> VerlangtLeerzeichen() const override { return false; }
};

} // namespace Tervan::Global::Sprachen
