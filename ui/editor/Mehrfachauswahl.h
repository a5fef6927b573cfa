#pragma once

#include "global/sprachen/CodeErsetzung.h"
#include "global/sprachen/CodeHervorhebung.h"
#include "ui/core/eingabe/Tasten.h"

#include <functional>

namespace Tervan::UI::Eingabe {
class KeyEventArgs;
}

namespace Tervan::UI::Controls {

class CodeEditor;

/// Several selections at once, which are edited together. The primary one is that of the text buffer; the
/// others stand here, in the order of the text, and overlap neither it nor each other.
class Mehrfachauswahl {
public:
    struct Auswahl {
        int32_t Anker, Caret;
        int32_t Von() const { return std::min(Anker, Caret); }
        int32_t Bis() const { return std::max(Anker, Caret); }
        bool operator==(const Auswahl&) const = default;
    };
    explicit Mehrfachauswahl(CodeEditor& editor) : editor_(editor) {}

    /// Those beside the primary one.
    const std::vector<Auswahl>& Weitere() const { return weitere_; }
    explicit operator bool() const { return !weitere_.empty(); }
    void Fuege(int32_t anchor, int32_t caret);
    /// Leaves the primary one; does nothing while all of them are edited.
    void HebeAuf();
    void Vergiss() { weitere_.clear(); }
    /// Stays where it is while the primary one is rewritten.
    void Folge(const Global::Sprachen::CodeAenderung& aenderung);
    /// Adds a caret, or takes away the one that stands there.
    void SchalteCaret(int32_t ort);

    bool WaehleNaechstes();
    int32_t WaehleUeberall();

    /// Each selection is replaced by what `ersetze` makes of it, all in one change; the carets stand behind.
    bool Ersetze(const std::function<Global::Sprachen::CodeErsetzung(const Auswahl&)>& ersetze);
    bool Kopiere();
    bool FuegeEin();
    bool Taste(const Eingabe::KeyEventArgs& e);

private:
    void WaehleHaupt(Auswahl auswahl);
    std::vector<Auswahl> Alle() const;
    void Normalisiere();
    bool WaehleWortAmCaret();
    void Bewege(const std::function<int32_t(const Auswahl&)>& ziel, bool erweitert);
    bool Bearbeitungstaste(Eingabe::Key taste, bool strg, bool umschalt);
    bool Bewegungstaste(Eingabe::Key taste, bool strg, bool umschalt);

    CodeEditor& editor_; // owns this
    std::vector<Auswahl> weitere_;
    bool haelt_ = false; // what changes now keeps them
};

} // namespace Tervan::UI::Controls
