#pragma once

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Controls {

class CodeEditor;
class CodeSuchleiste;
class CodeZeilensprung;

/// The small bars over the text of a code editor. At most one of them is open.
class Editorleisten {
public:
    explicit Editorleisten(CodeEditor& editor) : editor_(editor) {}
    /// The editor has a new template.
    void Uebernimm();

    bool IstSucheOffen() const;
    void OeffneSuche(bool ersetzen);
    void SchliesseSuche();
    void OeffneZeilensprung();
    void SchliesseZeilensprung(bool fokussieren);

    /// Text or selection have changed, so the find bar has something else to say; of a long text, when
    /// somebody asks for what is missing.
    void Folge();
    void HoleNach();

    bool Enthaelt(const UIElement* element) const;
    /// The lines stay where they are when the find bar opens or closes, as far as there are any above. True
    /// when the caret may have gone out of sight by that.
    bool Weiche();

private:
    CodeEditor& editor_; // owns this
    CodeSuchleiste* suche_ = nullptr;
    CodeZeilensprung* zeilensprung_ = nullptr;
    bool veraltet_ = false;
    double hoehe_ = 0; // which the find bar takes from the text
};

} // namespace Tervan::UI::Controls
