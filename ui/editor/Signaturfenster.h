#pragma once

#include "global/sprachen/Codehilfen.h"
#include "ui/editor/Anfrage.h"

namespace Tervan::UI::Eingabe {
class KeyEventArgs;
}

namespace Tervan::UI::Controls {

struct CodeAufruf;
class CodeEditor;

/// Shows what the function takes whose call stands around the caret of a code editor.
class Signaturfenster final : public Objekt {
    TERVAN_KLASSE(Signaturfenster, Objekt, u"Tervan.UI.Controls")

public:
    explicit Signaturfenster(CodeEditor& editor) : editor_(editor) {}

    void Zeige();
    void Schliesse();
    bool IstOffen() const { return aufruf_ >= 0; }
    /// The caret has moved, or the text has changed.
    void Folge();
    /// The text was scrolled.
    void FolgeZeile();
    bool Taste(const Eingabe::KeyEventArgs& e);

private:
    using CodeSignaturHilfe = Global::Sprachen::CodeSignaturHilfe;
    std::optional<CodeAufruf> AufrufAmCaret() const;
    void Antworte(const std::optional<CodeSignaturHilfe>& hilfe, int32_t aufruf);
    void Zeichne();

    CodeEditor& editor_; // holds this
    Anfrage<std::optional<CodeSignaturHilfe>> anfrage_;
    int32_t gefragt_ = -1; // the start of the call that the request is about
    int32_t aufruf_ = -1;  // that of the shown one
    std::vector<Global::Sprachen::CodeSignatur> signaturen_;
    size_t gezeigte_ = 0;
    int32_t parameter_ = 0;
};

} // namespace Tervan::UI::Controls
