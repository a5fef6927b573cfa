#pragma once

#include "global/sprachen/CodeSprache.h"
#include "global/sprachen/Codehilfen.h"
#include "ui/editor/Anfrage.h"

namespace Tervan::UI {
class Visual;
}
namespace Tervan::UI::Eingabe {
class KeyEventArgs;
enum class Key : uint8_t;
} // namespace Tervan::UI::Eingabe

namespace Tervan::UI::Controls {

class CodeEditor;
class ListBox;

/// The list of what the word at the caret of a code editor could become. It helps and never takes over: what
/// was typed stays unless the user wants something else.
class Vorschlagsfenster final : public Objekt {
    TERVAN_KLASSE(Vorschlagsfenster, Objekt, u"Tervan.UI.Controls")

public:
    explicit Vorschlagsfenster(CodeEditor& editor) : editor_(editor) {}
    /// The editor has a new template.
    void Uebernimm();

    /// The user asks: a single match is taken at once.
    void Zeige();
    void Schliesse();
    bool IstOffen() const { return wort_ >= 0; }
    int32_t Gewaehlt() const;
    bool Nimm();

    /// The caret has moved, or the text has changed.
    void Folge();
    /// By whomever. The list closes when its word doesn't stand where it stood.
    void TextGeaendert(int32_t von);
    void NachZeichen(char16_t zeichen);
    bool Taste(const Eingabe::KeyEventArgs& e);
    /// The keyboard has left the text, for `neuer` or for nobody.
    void FolgeFokus(const Visual* neuer);
    /// The text was scrolled.
    void FolgeZeile();

private:
    using CodeAbschnitt = Global::Sprachen::CodeAbschnitt;
    using CodeVorschlag = Global::Sprachen::CodeVorschlag;

    Global::Sprachen::ICodeVorschlaege* Quelle() const;
    bool HatMarkup() const;
    bool InProsa() const;
    std::pair<std::u16string_view, CodeAbschnitt> AmCaret() const;
    void Frage(bool weiter = false);
    void Antworte(Global::Sprachen::Vorschlagsantwort antwort, int32_t wort, int32_t caret);
    void Filtere();
    std::u16string_view OhneStehendes(std::u16string_view text) const;
    void Gehe(int32_t ziel);
    void WaehleZeile(int32_t zeile);
    bool DarfLeerSein() const { return verlangt_ || ausgeloest_; }
    bool Nimmt(Eingabe::Key taste) const;
    bool BeginntWert() const;
    bool NenntMitglied() const;
    bool HatNurVorgeschlagenes() const;
    bool MachtNamen(bool beiEnter) const;
    bool KenntWort(std::u16string_view wort, bool imText) const;
    void BeiAuswahl();
    void SageGewaehltenAn();
    std::u16string Wort() const;

    CodeEditor& editor_; // holds this
    Ref<ListBox> liste_;
    Anfrage<Global::Sprachen::Vorschlagsantwort> anfrage_;
    int32_t gefragt_ = -1; // the start of the word that the request is about
    int32_t wort_ = -1;    // the start of the word, while the list is open
    std::vector<CodeVorschlag> alle_;
    std::vector<const CodeVorschlag*> sichtbare_;
    bool unvollstaendig_ = false;              // there are more for longer words
    bool verlangt_ = false, gegangen_ = false; // the user has asked for the list, has moved in it
    bool ausgeloest_ = false;                  // by a character that opens it
    bool waehltSelbst_ = false;
    std::u16string angesagt_;
};

} // namespace Tervan::UI::Controls
