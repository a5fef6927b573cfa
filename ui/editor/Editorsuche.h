#pragma once

#include "global/sprachen/CodeSuche.h"
#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

class CodeEditor;
class CodeZeilenSatz;
struct CodeFlaeche;

/// Finds and replaces in the text of an editor, and knows the last search.
class Editorsuche {
public:
    using Optionen = Global::Sprachen::CodeSuchOptionen;
    explicit Editorsuche(CodeEditor& editor) : editor_(editor) {}

    bool FindeNaechsten(std::u16string_view begriff, Optionen optionen, bool rueckwaerts);
    bool ErsetzeNaechsten(std::u16string_view begriff, std::u16string_view ersatz, Optionen optionen);
    int32_t ErsetzeAlle(std::u16string_view begriff, std::u16string_view ersatz, Optionen optionen);
    /// Hits count only within this part of the text, which moves with its changes.
    void SetzeBereich(std::optional<Textbereich> bereich);
    /// Where one stood before searching; it moves with the text, too.
    void SetzeBeginn(int32_t ort) { beginn_ = ort; }
    int32_t Beginn() const { return beginn_; }

    void Merke(std::u16string_view begriff, Optionen optionen);
    const Global::Sprachen::CodeSuche& Letzte() const { return suche_; }
    /// Of the last search.
    const std::vector<Global::Sprachen::CodeTreffer>& Alle();
    bool IstVeraltet() const { return !treffer_; }
    /// "3 von 17"
    std::u16string Status();
    void Unterlege(int32_t zeile, const CodeZeilenSatz& satz, std::vector<CodeFlaeche>& flaechen) const;

    void Folge(const CodeStellen& stellen);
    /// There is another text.
    void Vergiss();

private:
    Textbereich Grenzen() const;

    CodeEditor& editor_; // owns this
    Global::Sprachen::CodeSuche suche_{u"", {}};
    std::optional<Textbereich> bereich_;
    int32_t beginn_ = 0;
    std::optional<std::vector<Global::Sprachen::CodeTreffer>> treffer_; // of the text as it is, once counted
};

} // namespace Tervan::UI::Controls
