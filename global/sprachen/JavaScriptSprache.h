#pragma once

#include "global/sprachen/Wortliste.h"

namespace Tervan::Global::Sprachen {

/// JavaScript and TypeScript. State: what is open in the low byte; for an expression within a template
/// literal the depth of its braces above.
class JavaScriptSprache final : public ICodeSprache {
    TERVAN_KLASSE(JavaScriptSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    explicit JavaScriptSprache(Wortliste woerter) : woerter_(std::move(woerter)) {}

    static const Ref<JavaScriptSprache>& JavaScript();
    static const Ref<JavaScriptSprache>& TypeScript();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    const Namensworte& Namen() const override;

private:
    const Wortliste woerter_;
};

} // namespace Tervan::Global::Sprachen
