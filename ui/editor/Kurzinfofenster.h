#pragma once

#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/editor/Anfrage.h"

namespace Tervan::UI::Controls {

class CodeEditor;

/// Tells what diagnostics say about a place in a code editor, and what its provider knows; on request, or
/// when the pointer rests there.
class Kurzinfofenster final : public Objekt, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(Kurzinfofenster, Objekt, u"Tervan.UI.Controls")

public:
    explicit Kurzinfofenster(CodeEditor& editor) : editor_(editor) {}

    void Zeige(int32_t ort);
    /// Closes it and wants no answer any more.
    void BrichAb();
    bool IstOffen() const { return gezeigt_ >= 0; }

    void Schwebt(const Eingabe::PointerEventArgs& e);
    void ZeigerVerlaesst();
    bool Takt(int64_t zeit) override;

private:
    void Oeffne(const std::u16string& text, int32_t ort);
    void Schliesse();
    int32_t Schwebeort(const Eingabe::PointerEventArgs& e);

    CodeEditor& editor_; // holds this
    Anfrage<std::u16string> anfrage_;
    int32_t gezeigt_ = -1; // the place it is about, while it is open
    int32_t schwebt_ = -1; // where the pointer rests
    std::u16string marke_; // what the sign says on which it rests
    std::optional<int64_t> seit_;
    bool vomZeiger_ = false;
};

} // namespace Tervan::UI::Controls
