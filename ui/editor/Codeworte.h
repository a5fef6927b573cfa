#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::UI::Controls {

class CodeDokument;
class CodeEditor;

/// The words of a code editor, as the one who proposes them sees them.
class Codeworte {
public:
    explicit Codeworte(const CodeEditor& editor);

    /// Who proposes words; null for nobody.
    Global::Sprachen::ICodeVorschlaege* Quelle() const { return quelle_; }
    bool IstZeichen(char16_t zeichen) const;
    /// Of the word that a place lies in or beside.
    int32_t Anfang(int32_t ort) const;
    int32_t Ende(int32_t ort) const;

private:
    const CodeDokument& dokument_;
    Global::Sprachen::ICodeVorschlaege* const quelle_;
};

} // namespace Tervan::UI::Controls
