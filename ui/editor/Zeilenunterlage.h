#pragma once

#include "ui/editor/CodeZeilenBild.h"
#include "ui/editor/CodeZeilenSatz.h"

namespace Tervan::UI::Controls {

class CodeEditor;

/// What lies behind the text of a line, from the back to the front: marks, hits, selections, brackets,
/// findings.
class Zeilenunterlage {
public:
    Zeilenunterlage(CodeEditor& editor, int32_t zeile, const CodeZeilenSatz& satz,
                    std::vector<CodeFlaeche>& flaechen)
        : editor_(editor), zeile_(zeile), satz_(satz), flaechen_(flaechen) {}
    void Lege();

private:
    void LegeAuswahlen() const;
    void LegeBlock() const;
    void LegeBereich(int32_t von, int32_t bis) const;
    void LegeDiagnosen() const;

    CodeEditor& editor_;
    const int32_t zeile_;
    const CodeZeilenSatz& satz_;
    std::vector<CodeFlaeche>& flaechen_;
};

} // namespace Tervan::UI::Controls
