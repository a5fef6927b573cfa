#pragma once

#include "global/sprachen/CodeSprache.h"

namespace Tervan::Global::Sprachen {

/// Java. State: 1 in a comment, 2 in a text block.
class JavaSprache final : public ICodeSprache {
    TERVAN_KLASSE(JavaSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<JavaSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    const Namensworte& Namen() const override;
};

} // namespace Tervan::Global::Sprachen
