#pragma once

#include "ui/editor/CodeAnsicht.h"
#include "ui/text/Textzeiger.h"

namespace Tervan::UI::Controls {

class CodeEditor;

/// The pointer in the text of a code editor: it selects, sets carets, draws columns, and presses what stands
/// beside the lines.
class Editorzeiger {
public:
    explicit Editorzeiger(CodeEditor& editor);

    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Rad(Eingabe::PointerWheelEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(const Eingabe::PointerEventArgs& e);
    /// Whether it is held.
    explicit operator bool() const { return bool(zeiger_); }
    void Lasse();

private:
    void DruecktRechts(const Eingabe::PointerEventArgs& e);
    bool DruecktDaneben(const Eingabe::PointerEventArgs& e, Media::Point ort);
    CodeAnsicht::Treffer Triff(Media::Point ort, Textzeiger::Einheit einheit) const;
    Textbereich Bereich(int32_t ort, Textzeiger::Einheit einheit) const;

    CodeEditor& editor_; // owns this
    Textzeiger zeiger_;
    bool ziehtSpalten_ = false;
};

} // namespace Tervan::UI::Controls
