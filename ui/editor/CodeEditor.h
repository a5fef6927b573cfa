#pragma once

#include "ui/controls/menues/IMenuebereich.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/IAkkordziel.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/editor/Blockauswahl.h"
#include "ui/editor/CodeAnsicht.h"
#include "ui/editor/CodeBefehle.h"
#include "ui/editor/CodeFaltung.h"
#include "ui/editor/Editorleisten.h"
#include "ui/editor/Editorsuche.h"
#include "ui/editor/Editorzeiger.h"
#include "ui/editor/Klammersuche.h"
#include "ui/editor/Kurzinfofenster.h"
#include "ui/editor/Mehrfachauswahl.h"
#include "ui/editor/Signaturfenster.h"
#include "ui/editor/Vorschlagsfenster.h"
#include "ui/editor/Zeilenmarken.h"
#include "ui/text/TextKomposition.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Layout {
class ScrollViewer;
}

namespace Tervan::UI::Controls {

class CodeMinimap;
class CodeUebersichtsleiste;

/// Shows source code in the colours of its language, and lets it be edited. What it costs follows what is
/// changed and seen, not how long the text is.
///
///     auto editor = Neu<CodeEditor>();
///     editor->SetLanguage(CodeSprachen::NachDateiname(pfad));
///     editor->SetText(text);
class CodeEditor : public Control,
                   public Eingabe::ITaktTeilnehmer,
                   public Eingabe::IAkkordziel,
                   public IMenuebereich {
    TERVAN_KLASSE(CodeEditor, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Text)
    TERVAN_STANDARDEREIGNIS(TextChanged)
    TERVAN_ABLAGE(u"Height=\"200\"")

public:
    ~CodeEditor() override;

    // Look and behaviour --------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(bool, IsReadOnly)
    /// The Tab key inserts spaces.
    TERVAN_EIGENSCHAFT(bool, InsertSpaces)
    /// What is typed replaces the character behind the caret.
    TERVAN_EIGENSCHAFT(bool, IsOverwriteMode)
    /// From 1 to 16.
    TERVAN_EIGENSCHAFT(int32_t, TabSize)
    /// Null: plain text.
    TERVAN_EIGENSCHAFT(Ref<ICodeSprache>, Language)
    TERVAN_EIGENSCHAFT(bool, ShowLineNumbers)
    /// Room for LineMarkers.
    TERVAN_EIGENSCHAFT(bool, ShowGlyphMargin)

    /// The whole text in small, to the right.
    TERVAN_EIGENSCHAFT(bool, ShowMinimap)
    /// Marks for hits and diagnostics at the right edge.
    TERVAN_EIGENSCHAFT(bool, ShowOverviewRuler)

    // Who helps. Each is an object that implements the interface; without one, the language helps if it can.

    /// An ICodeVorschlaege.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CompletionProvider)
    /// An ICodeParameterhilfe.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, SignatureProvider)
    /// An ICodeKurzinfo.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, QuickInfoProvider)
    /// Proposals come with the first letter of a word.
    TERVAN_EIGENSCHAFT(bool, IsCompletionOnTyping)

    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Klammerfarbe{u"CodeEditor.Klammer"},
        Auswahlfarbe{u"CodeEditor.Auswahl"}, Trefferfarbe{u"CodeEditor.Treffer"};

    // The text ------------------------------------------------------------------------------

    /// May be shared with others. Never null.
    CodeDokument& Document() const { return *dokument_; }
    void SetDocument(Ref<CodeDokument> value);
    TextPuffer& Puffer() const { return dokument_->Puffer(); }
    std::u16string Text() const { return dokument_->Text(); }
    /// Forgets what could be taken back.
    void SetText(std::u16string_view text);
    /// After every change of the text, by whomever, and when there is another document.
    Ereignis<> TextChanged;

    /// The colours that a language server gives; they lie over those of the language.
    void SetSemanticTokens(std::span<const CodeFarbAbschnitt> farben);
    /// What stands on a line, in columns.
    std::vector<CodeAbschnitt> GetLineTokens(int32_t zeile);

    // The selection ---------------------------------------------------------------------------

    int32_t CaretIndex() const { return Puffer().Caret(); }
    void SetCaretIndex(int32_t ort) { Waehle(ort, ort, true); }
    int32_t SelectionLength() const { return Puffer().AuswahlEnde() - Puffer().AuswahlAnfang(); }
    /// That of the column selection while there is one.
    std::u16string SelectedText() const;
    void Select(int32_t start, int32_t length);
    /// Ends what an input method is still putting together; its text stays. For who wants to use the text.
    void UebernimmKomposition();
    void Waehle(int32_t anker, int32_t caret, bool insBild);
    Ereignis<> SelectionChanged;
    /// Whether a point of the view lies in what is selected: on the text of any selection, or in the columns.
    bool IstGewaehlt(Point ort);
    /// The two brackets at the caret that belong together.
    std::optional<std::pair<int32_t, int32_t>> MatchingBrackets();

    // More selections, which are edited together with the first one ------------------------------

    void AddSelection(int32_t anchor, int32_t caret);
    void ClearSecondaryCarets();
    /// The word at the caret, or one more place where the selected text stands. False when there is none.
    bool SelectNextOccurrence() { return mehrere_.WaehleNaechstes(); }
    /// Answers how many there are.
    int32_t SelectAllOccurrences() { return mehrere_.WaehleUeberall(); }
    /// A rectangle of text.
    const std::optional<CodeBlock>& ColumnSelection() const { return spalten_.Block(); }

    // What the user can do, each answering whether something happened --------------------------

    /// Exactly what SelectedText gives.
    bool ReplaceSelection(std::u16string_view text);
    bool Copy();
    bool Cut();
    bool Paste();
    bool Undo();
    bool Redo();
    /// Before a step is taken back or done again, by whatever key. Who sets the second one does that himself.
    Ereignis<Schrittlauf, bool&> StepRequested;

    // Searching ---------------------------------------------------------------------------------

    using CodeSuchOptionen = Global::Sprachen::CodeSuchOptionen;
    /// Selects the next hit from the selection on, and goes on at the other end of the text.
    bool FindNext(std::u16string_view begriff, CodeSuchOptionen optionen, bool rueckwaerts) {
        return suche_.FindeNaechsten(begriff, optionen, rueckwaerts);
    }
    /// Replaces the hit that is selected, and selects the next one.
    bool ReplaceNext(std::u16string_view begriff, std::u16string_view ersatz, CodeSuchOptionen optionen) {
        return suche_.ErsetzeNaechsten(begriff, ersatz, optionen);
    }
    /// In one change. Answers how many.
    int32_t ReplaceAll(std::u16string_view begriff, std::u16string_view ersatz, CodeSuchOptionen optionen) {
        return suche_.ErsetzeAlle(begriff, ersatz, optionen);
    }
    /// Hits count only within this part of the text, which moves with its changes.
    void SetFindScope(std::optional<Textbereich> bereich) { suche_.SetzeBereich(bereich); }

    bool IsFindBarOpen() const { return leisten_.IstSucheOffen(); }
    void OpenFindBar(bool ersetzen);
    void CloseFindBar() { leisten_.SchliesseSuche(); }
    void OpenGoToLine();
    void CloseGoToLine(bool fokussieren) { leisten_.SchliesseZeilensprung(fokussieren); }

    // What others have to say --------------------------------------------------------------------

    const std::vector<CodeDiagnose>& Diagnostics() const { return diagnosen_.Alle(); }
    void SetDiagnostics(std::span<const CodeDiagnose> diagnosen);
    std::vector<CodeDiagnose> GetDiagnosticsAt(int32_t ort) const { return diagnosen_.Bei(ort); }
    /// Selects it and says what it is. False without any.
    bool GoToNextDiagnostic(bool rueckwaerts);
    void ShowQuickInfo(int32_t ort);

    const std::vector<CodeZeilenmarke>& LineMarkers() const { return marken_.Alle(); }
    void SetLineMarkers(std::vector<CodeZeilenmarke> marken);
    /// A press beside a line, where the markers are.
    Ereignis<int32_t> GlyphMarginClick;
    /// The markers have moved already.
    Ereignis<const CodeZeilenVerschiebung&> LinesShifted;

    /// Takes a single match at once.
    void ShowCompletion();
    void CloseCompletion();
    bool CommitCompletion();
    /// -1 for none.
    int32_t SelectedCompletionIndex() const { return vorschlaege_->Gewaehlt(); }
    void ShowParameterHelp();
    void CloseParameterHelp();

    // Folding and scrolling ---------------------------------------------------------------------

    /// Puts the line in the middle of the view, unless it is well in sight.
    void RevealLine(int32_t line);

    /// Lines count from 0. Puts the caret there, and the line in the middle of the view.
    void GoToLine(int32_t line);

    /// Unfolds what begins at a line, or folds the innermost range around it.
    void ToggleFold(int32_t line);
    void ToggleAllFolds();
    /// Makes it the first visible line, as far as there is text below.
    void ScrollToLine(int32_t line);
    /// In own coordinates; empty for what isn't shown.
    Rect ZeichenRechteck(int32_t ort) const;

    // Its parts, for each other and for commands ----------------------------------------------------

    /// The text has moved under what is open over it.
    void Gerollt();
    /// Null without a template.
    CodeAnsicht* Ansicht() const { return ansicht_; }
    Editorsuche& Textsuche() { return suche_; }
    Mehrfachauswahl& Mehrere() { return mehrere_; }
    Blockauswahl& Spalten() { return spalten_; }
    CodeFaltung& Faltung();
    Global::Sprachen::CodeHervorhebung& Hervorhebung() { return hervorhebung_; }
    const Diagnoseliste& Befunde() const { return diagnosen_; }
    CodeBefehle Befehle() const;
    /// Runs an action that makes one change of the text. False when it does nothing.
    template <typename F>
    bool Bearbeite(F&& aktion) {
        PruefeZugriff();
        if (IsReadOnly())
            return false;
        SignalArgs::Bereich bereich;
        UebernimmKomposition();
        const int32_t anker = Puffer().Anker(), caret = Puffer().Caret();
        if (!aktion())
            return false;
        NachAenderung(anker, caret);
        return true;
    }

    /// Whether what takes the whole text is better done after a pause.
    bool IstLang() const { return dokument_->Laenge() > 200'000; }

    bool Takt(int64_t zeit) override;
    bool HatMenueFuer(const Visual& teil) const override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRessourcenGeaendert() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
    UI::Eingabe::Cursor* StandardCursor() const override;

private:
    static void RichteKlasseEin();

    // Changes
    void DokumentGeaendert(const CodeAenderung& aenderung);
    void MeldeAenderung(const CodeZeilenVerschiebung& verschiebung);
    void Verlasse(CodeDokument& dokument);
    void MinimapGeaendert();
    void SpracheGeaendert();
    void AllesNeu();
    void ZeigeAuswahl();
    void MeldeAuswahl();
    void NachAenderung(int32_t alterAnker, int32_t alterCaret);
    bool UebernimmtSchritt(Schrittlauf lauf);
    void BringeCaretInsBild();

    // Keys
    void BeiTaste(Eingabe::KeyEventArgs& e);
    bool Befehlstaste(const Eingabe::KeyEventArgs& e);
    bool Vollende(const Eingabe::KeyGesture& erste, const Eingabe::KeyGesture& zweite) override;
    bool Bewegungstaste(const Eingabe::KeyEventArgs& e);
    bool Bearbeitungstaste(const Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void Tippe(std::u16string_view text);
    void Loesche(bool rueckwaerts, bool wort);
    void Kommentiere(CodeBefehle::Kommentar art);

    // Where the caret goes
    int32_t Seitwaerts(bool rueckwaerts, bool wort, bool erweitert);
    int32_t Senkrecht(int32_t reihen);
    int32_t UeberVerborgenes(int32_t ort, bool vorwaerts);
    const CodeVerborgen& Verborgen() { return Faltung().Verborgen(); }
    void HoleFaltungNach();
    void FaltungGeaendert();

    // Help
    bool Hilfstaste(const Eingabe::KeyEventArgs& e);
    void FuehreHilfenNach();
    void SchliesseHilfen();
    void SageMarkeAn(int32_t zeile) const;
    void SageLeerraumAn(int32_t von, int32_t bis) const;

    bool Suchtaste(const Eingabe::KeyEventArgs& e);

    // Input methods
    void BeiKomposition(Eingabe::TextCompositionEventArgs& e);
    void FuegeKomponiertesEin(std::u16string_view text);
    void VorFremderAenderung();
    void MeldeTexteingabe();

    // Focus and caret
    void BeiFokus(RoutedEventArgs& e);
    void Belebe();
    bool schreibt_ = false; // while a key does something

    Ref<CodeDokument> dokument_;
    std::optional<TextKomposition> komposition_; // in the document's text
    Global::Sprachen::CodeHervorhebung hervorhebung_;
    CodeFaltung faltung_;
    Anfrage<std::vector<CodeFaltbereich>> faltfrage_;
    // Parts of the template
    CodeAnsicht* ansicht_ = nullptr;
    bool zeigtCaretSpaeter_ = false; // wanted before there was anything to be seen
    CodeMinimap* minimap_ = nullptr;
    CodeUebersichtsleiste* uebersicht_ = nullptr;

    Editorleisten leisten_{*this};
    Editorsuche suche_{*this};
    // Whoever types, copies, cuts or pastes asks these two first, in this order, and then the buffer.
    Mehrfachauswahl mehrere_{*this};
    Blockauswahl spalten_{*this};
    Editorzeiger zeiger_{*this};

    Diagnoseliste diagnosen_;
    Zeilenmarken marken_;
    Ref<Kurzinfofenster> kurzinfo_ = Neu<Kurzinfofenster>(*this);
    Ref<Vorschlagsfenster> vorschlaege_ = Neu<Vorschlagsfenster>(*this);
    Ref<Signaturfenster> signaturen_ = Neu<Signaturfenster>(*this);

    std::optional<double> spalte_; // where the caret wants to be while it goes up and down
    std::optional<int64_t> blinktSeit_;
    Klammerpaar klammern_;
};

} // namespace Tervan::UI::Controls
