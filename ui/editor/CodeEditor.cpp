#include "ui/editor/CodeEditor.h"

#include "basis/aufgaben/Hintergrund.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/editor/CodeEditorAutomationPeer.h"
#include "ui/editor/CodeMinimap.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::PointerEventArgs;

TERVAN_DEFINIERE(CodeEditor, IsReadOnlyProperty, .Changed = &CodeEditor::MeldeTexteingabe);
TERVAN_DEFINIERE(CodeEditor, InsertSpacesProperty);
TERVAN_DEFINIERE(CodeEditor, IsOverwriteModeProperty);
TERVAN_DEFINIERE(
    CodeEditor, TabSizeProperty, .DefaultValue = 4, .Changed = &CodeEditor::AllesNeu,
    .Coerce = [](int32_t n) { return std::clamp(n, 1, 16); });
TERVAN_DEFINIERE(CodeEditor, LanguageProperty, .Changed = &CodeEditor::SpracheGeaendert);
TERVAN_DEFINIERE(CodeEditor, ShowLineNumbersProperty, .DefaultValue = true, .Changed = &CodeEditor::AllesNeu);

TERVAN_DEFINIERE(CodeEditor, ShowMinimapProperty, .Changed = &CodeEditor::MinimapGeaendert);
TERVAN_DEFINIERE(CodeEditor, ShowOverviewRulerProperty, .DefaultValue = true,
                 .Changed = &CodeEditor::InvalidateArrange);
TERVAN_DEFINIERE(CodeEditor, ShowGlyphMarginProperty, .Changed = &CodeEditor::AllesNeu);
TERVAN_DEFINIERE(CodeEditor, CompletionProviderProperty, .Changed = &CodeEditor::CloseCompletion);
TERVAN_DEFINIERE(CodeEditor, SignatureProviderProperty, .Changed = &CodeEditor::CloseParameterHelp);
TERVAN_DEFINIERE(
    CodeEditor, QuickInfoProviderProperty,
    .Changed = +[](CodeEditor& e) { e.kurzinfo_->ZeigerVerlaesst(), e.kurzinfo_->BrichAb(); });
TERVAN_DEFINIERE(CodeEditor, IsCompletionOnTypingProperty, .DefaultValue = true);

void CodeEditor::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &CodeEditor::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &CodeEditor::BeiText);
    TextCompositionEvent.RegisterClassHandler(Klasse(), &CodeEditor::BeiKomposition);
    PointerPressedEvent.RegisterClassHandler(Klasse(), [](CodeEditor& editor, PointerEventArgs& e) {
        editor.kurzinfo_->ZeigerVerlaesst(); // else it would open over the menu of a right click
        editor.zeiger_.Gedrueckt(e);
    });
    PointerMovedEvent.RegisterClassHandler(
        Klasse(), [](CodeEditor& editor, PointerEventArgs& e) { editor.zeiger_.Bewegt(e); });
    PointerMovedEvent.RegisterClassHandler(
        Klasse(),
        [](CodeEditor& editor, PointerEventArgs& e) {
            if (!editor.zeiger_)
                editor.kurzinfo_->Schwebt(e);
        },
        true);
    PointerExitedEvent.RegisterClassHandler(
        Klasse(), [](CodeEditor& editor, PointerEventArgs&) { editor.kurzinfo_->ZeigerVerlaesst(); }, true);
    PointerReleasedEvent.RegisterClassHandler(
        Klasse(), [](CodeEditor& editor, PointerEventArgs& e) { editor.zeiger_.Losgelassen(e); });
    PointerWheelChangedEvent.RegisterClassHandler(
        Klasse(), [](CodeEditor& editor, Eingabe::PointerWheelEventArgs& e) { editor.zeiger_.Rad(e); });
    PointerCaptureLostEvent.RegisterClassHandler(
        Klasse(), [](CodeEditor& editor, PointerEventArgs& e) { editor.zeiger_.FangVerloren(e); });
    GotFocusEvent.RegisterClassHandler(Klasse(), &CodeEditor::BeiFokus);
    LostFocusEvent.RegisterClassHandler(Klasse(), &CodeEditor::BeiFokus);
}

void CodeEditor::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Eingabefeld);
    SetFlowDirection(UI::FlowDirection::LeftToRight); // code runs so in every language
    SetBorderThickness({1, 1, 1, 1});
    hervorhebung_.SetzeFehlermelder(
        [](const std::exception_ptr& fehler) { return Anwendung::MeldeAusnahme(fehler); });
    SetDocument(Neu<CodeDokument>());
}

CodeEditor::~CodeEditor() {
    if (ansicht_)
        ansicht_->Trenne();
    if (dokument_)
        Verlasse(*dokument_);
}

void CodeEditor::Verlasse(CodeDokument& dokument) {
    dokument.Davor -= {this, &CodeEditor::VorFremderAenderung};
    dokument.Geaendert -= {this, &CodeEditor::DokumentGeaendert};
    dokument.Danach -= {this, &CodeEditor::MeldeAenderung};
    dokument.AuswahlGeaendert -= {this, &CodeEditor::ZeigeAuswahl};
}

void CodeEditor::OnApplyTemplate() {
    if (ansicht_)
        ansicht_->Trenne();
    ansicht_ = GetTemplateChild<CodeAnsicht>(u"PART_Ansicht");
    minimap_ = GetTemplateChild<CodeMinimap>(u"PART_Minimap");
    uebersicht_ = GetTemplateChild<CodeUebersichtsleiste>(u"PART_Uebersicht");
    MinimapGeaendert();
    vorschlaege_->Uebernimm();
    leisten_.Uebernimm();
}

UI::Eingabe::Cursor* CodeEditor::StandardCursor() const {
    return &Eingabe::Cursor::Von(Eingabe::CursorArt::IBeam);
}

Ref<Automation::Peers::AutomationPeer> CodeEditor::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::CodeEditorAutomationPeer>(*this);
}

void CodeEditor::MinimapGeaendert() {
    if (minimap_)
        minimap_->SetVisibility(ShowMinimap() ? UI::Visibility::Visible : UI::Visibility::Collapsed);
}

/// It is about the text, not about the scroll bars, and serves the fields of what is searched for, too.
bool CodeEditor::HatMenueFuer(const Visual& teil) const {
    return &teil == this || (ansicht_ && ansicht_->Enthaelt(&teil)) || teil.Naechstes<TextBoxBase>();
}

// The document ----------------------------------------------------------------------------------

void CodeEditor::SetDocument(Ref<CodeDokument> value) {
    PruefeZugriff();
    if (!value)
        throw ArgumentNullException(u"value");
    if (value == dokument_)
        return;
    SignalArgs::Bereich bereich;
    const bool erstes = !dokument_;
    if (!erstes) {
        UebernimmKomposition(); // others may show the old one, and take changes back
        Verlasse(*dokument_);
    }
    dokument_ = std::move(value);
    dokument_->Davor += {this, &CodeEditor::VorFremderAenderung};
    dokument_->Geaendert += {this, &CodeEditor::DokumentGeaendert};
    dokument_->Danach += {this, &CodeEditor::MeldeAenderung};
    dokument_->AuswahlGeaendert += {this, &CodeEditor::ZeigeAuswahl};
    komposition_.emplace(dokument_->Puffer());
    hervorhebung_.Setze(Language(), dokument_->Zeilenzahl());
    hervorhebung_.SetzeFarben({}, 0);
    diagnosen_.Setze({}, 0);
    SchliesseHilfen();
    faltung_.Vergiss();
    mehrere_.Vergiss();
    spalten_.Vergiss();
    suche_.Vergiss();
    klammern_.Vergiss();
    AllesNeu();
    if (!erstes)
        TextChanged();
}

void CodeEditor::SetText(std::u16string_view text) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    dokument_->SetText(text);
}

void CodeEditor::SpracheGeaendert() {
    vorschlaege_->Schliesse();
    signaturen_->Schliesse();
    hervorhebung_.Setze(Language(), dokument_->Zeilenzahl());
    klammern_.Vergiss();
    AllesNeu();
}

void CodeEditor::AllesNeu() {
    if (ansicht_)
        ansicht_->AllesNeu();
}

void CodeEditor::DokumentGeaendert(const CodeAenderung& aenderung) {
    const auto& stellen = dokument_->Stellen();
    hervorhebung_.Geaendert(aenderung, stellen, dokument_->ZeileVon(aenderung.Von + aenderung.NeuLaenge));
    const auto& verschiebung = dokument_->Verschiebung();
    const bool aufgeschoben = IsFocused() && CodeFaltung::Kennt(Language()) && IstLang();
    faltung_.Folge(verschiebung, aufgeschoben ? Puffer().Version() : -1);
    SignalArgs::Bereich bereich;
    if (verschiebung.Bewegt())
        marken_.Folge(verschiebung);
    if (!Diagnostics().empty())
        kurzinfo_->BrichAb();
    vorschlaege_->TextGeaendert(aenderung.Von);
    diagnosen_.Folge(stellen);
    suche_.Folge(stellen);
    if (komposition_->Schreibt()) { // which is for all of them, at its end
        mehrere_.Folge(aenderung);
    } else {
        mehrere_.HebeAuf();
        spalten_.HebeAuf();
    }
    if (ansicht_)
        ansicht_->TextGeaendert(aenderung);
}

void CodeEditor::MeldeAenderung(const CodeZeilenVerschiebung& verschiebung) {
    if (verschiebung.Bewegt())
        LinesShifted(verschiebung);
    leisten_.Folge();
    TextChanged();
}

void CodeEditor::SetSemanticTokens(std::span<const CodeFarbAbschnitt> farben) {
    PruefeZugriff();
    hervorhebung_.SetzeFarben(farben, dokument_->Laenge());
    klammern_.Vergiss();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

std::vector<CodeAbschnitt> CodeEditor::GetLineTokens(int32_t zeile) {
    std::vector<CodeAbschnitt> abschnitte;
    hervorhebung_.Abschnitte(*dokument_, zeile, abschnitte);
    return abschnitte;
}

// The selection ---------------------------------------------------------------------------------

std::u16string CodeEditor::SelectedText() const {
    if (spalten_)
        return spalten_.Text();
    return dokument_->Text(Puffer().AuswahlAnfang(), Puffer().AuswahlEnde());
}

void CodeEditor::Select(int32_t start, int32_t length) {
    start = std::clamp(start, 0, dokument_->Laenge());
    Waehle(start, start + std::clamp(length, 0, dokument_->Laenge() - start), true);
}

void CodeEditor::Waehle(int32_t anker, int32_t caret, bool insBild) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    UebernimmKomposition();
    spalte_ = std::nullopt;
    spalten_.HebeAuf();
    mehrere_.HebeAuf();
    const int32_t alterAnker = Puffer().Anker(), alterCaret = Puffer().Caret();
    Puffer().Waehle(anker, caret);
    Faltung().KlappeAufUm(dokument_->ZeileVon(Puffer().Caret()));
    Belebe();
    if (ansicht_)
        ansicht_->Aktualisiere();
    if (insBild)
        BringeCaretInsBild();
    FuehreHilfenNach();
    if (const int32_t zeile = dokument_->ZeileVon(Puffer().Caret()); zeile != dokument_->ZeileVon(alterCaret))
        SageMarkeAn(zeile);
    if (Puffer().Anker() != alterAnker || Puffer().Caret() != alterCaret)
        MeldeAuswahl();
}

bool CodeEditor::IstGewaehlt(Point ort) {
    if (!ansicht_ || ansicht_->MarkenrandBei(ort) >= 0) // a marker is about its line
        return false;
    const auto treffer = ansicht_->ZeichenBei(ort);
    if (spalten_)
        return !treffer.ImRand && ansicht_->IstImBlock(ort, *spalten_.Block());
    // Beside the end of a line or of the text, the last character counts.
    const int32_t zeile = dokument_->ZeileVon(treffer.Ort);
    const bool dahinter =
        treffer.Ort == dokument_->Laenge() ||
        (treffer.Ort == dokument_->ZeilenEnde(zeile) && treffer.Ort > dokument_->Anfang(zeile));
    const int32_t zeichen = treffer.Ort - dahinter;
    const auto enthaelt = [&](int32_t von, int32_t bis) { return von <= zeichen && zeichen < bis; };
    return enthaelt(Puffer().AuswahlAnfang(), Puffer().AuswahlEnde()) ||
           std::ranges::any_of(mehrere_.Weitere(), [&](auto& a) { return enthaelt(a.Von(), a.Bis()); });
}

void CodeEditor::MeldeAuswahl() {
    dokument_->AuswahlGeaendert();
    leisten_.Folge();
    SelectionChanged();
}

void CodeEditor::ZeigeAuswahl() {
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::BringeCaretInsBild() {
    const auto [zeile, spalte] = dokument_->Position(Puffer().Caret());
    zeigtCaretSpaeter_ = !ansicht_ || ansicht_->ActualHeight() <= 0;
    if (zeigtCaretSpaeter_)
        return;
    ansicht_->BringeInsBild(zeile, spalte);
    if (!schreibt_)
        return;
    if (const Rect platz = ZeichenRechteck(CaretIndex()); platz.Height > 0)
        BringIntoView(platz); // the editor may be taller than what is seen of its page
}

void CodeEditor::AddSelection(int32_t anchor, int32_t caret) {
    PruefeZugriff();
    UebernimmKomposition();
    if (spalten_)
        spalten_.Setze({});
    mehrere_.Fuege(anchor, caret);
}

void CodeEditor::ClearSecondaryCarets() {
    PruefeZugriff();
    mehrere_.HebeAuf();
}

std::optional<std::pair<int32_t, int32_t>> CodeEditor::MatchingBrackets() {
    return klammern_.Bei(CaretIndex(), *dokument_, hervorhebung_);
}

void CodeEditor::OpenFindBar(bool ersetzen) {
    PruefeZugriff();
    leisten_.OeffneSuche(ersetzen);
}

void CodeEditor::OpenGoToLine() {
    PruefeZugriff();
    leisten_.OeffneZeilensprung();
}

// Changes ---------------------------------------------------------------------------------------

CodeBefehle CodeEditor::Befehle() const {
    const auto verlangt = Language() ? Language()->VerlangtLeerzeichen() : std::nullopt;
    return {*dokument_, TabSize(), verlangt.value_or(InsertSpaces())};
}

void CodeEditor::NachAenderung(int32_t alterAnker, int32_t alterCaret) {
    spalte_ = std::nullopt;
    Belebe();
    Faltung().KlappeAufUm(dokument_->ZeileVon(Puffer().Caret()));
    if (ansicht_)
        ansicht_->Aktualisiere();
    BringeCaretInsBild();
    FuehreHilfenNach();
    if (Puffer().Anker() != alterAnker || Puffer().Caret() != alterCaret)
        MeldeAuswahl();
}

// Folding and scrolling -------------------------------------------------------------------------

CodeFaltung& CodeEditor::Faltung() {
    faltung_.Aktualisiere(*dokument_, Language());
    return faltung_;
}

/// A long text is read elsewhere, where there is somebody to bring the answer back.
void CodeEditor::HoleFaltungNach() {
    using Bereiche = std::vector<CodeFaltbereich>;
    if (!faltung_.WillLesen())
        return;
    const Ref<ICodeSprache> sprache(Language());
    auto lies = [sprache, text = dokument_->Text()] {
        Bereiche bereiche;
        if (auto* faltend = dynamic_cast<const Global::Sprachen::ICodeFaltung*>(sprache.get()))
            faltend->Faltbereiche(text, bereiche);
        return bereiche;
    };
    faltfrage_.Stelle(
        *this,
        [&](const CancellationToken&) {
            if (Dispatcher::Aktuell())
                return ImHintergrundAsync(std::move(lies));
            const Aufgabenquelle<Bereiche> quelle;
            BeendeMit(quelle, lies);
            return quelle.HoleAufgabe();
        },
        [sprache, dokument = dokument_, version = Puffer().Version()](CodeEditor& editor, Bereiche bereiche) {
            if (editor.dokument_ != dokument || editor.Language() != sprache.get() ||
                editor.Puffer().Version() != version)
                return; // the next pause asks again
            editor.faltung_.Uebernimm(*dokument, sprache.get(), std::move(bereiche));
            if (editor.ansicht_)
                editor.ansicht_->Aktualisiere();
        });
}

void CodeEditor::ToggleFold(int32_t line) {
    PruefeZugriff();
    if (Faltung().FalteUm(line))
        FaltungGeaendert();
}

void CodeEditor::ToggleAllFolds() {
    PruefeZugriff();
    if (Faltung().FalteAlle())
        FaltungGeaendert();
}

void CodeEditor::FaltungGeaendert() {
    if (ansicht_)
        ansicht_->Aktualisiere();
    const int32_t zeile = dokument_->ZeileVon(Puffer().Caret());
    if (!Verborgen().Enthaelt(zeile))
        return;
    const int32_t kopf = dokument_->Anfang(Verborgen().ZeileVon(Verborgen().ReiheVon(zeile)));
    Waehle(kopf, kopf, true);
}

void CodeEditor::GoToLine(int32_t line) {
    PruefeZugriff();
    line = std::max(line, 0);
    const int32_t ort = dokument_->Anfang(line);
    Waehle(ort, ort, false);
    const int32_t sichtbar = ansicht_ ? ansicht_->LetzteSichtbare() - ansicht_->ErsteSichtbare() : 0;
    ScrollToLine(std::max(line - std::max(sichtbar, 0) / 2, 0));
    BringeCaretInsBild();
}

void CodeEditor::ScrollToLine(int32_t line) {
    PruefeZugriff();
    if (ansicht_)
        ansicht_->SetOffset(
            {Unbestimmt, ansicht_->ZeilenY(std::clamp(line, 0, dokument_->Zeilenzahl() - 1))});
}

Rect CodeEditor::ZeichenRechteck(int32_t ort) const {
    const auto zuEditor = LokalZuWurzel().TryInvert();
    const auto [zeile, spalte] = dokument_->Position(ort);
    if (!ansicht_ || !zuEditor || const_cast<CodeEditor*>(this)->Verborgen().Enthaelt(zeile))
        return {};
    return Transformiere(ansicht_->Zeichenplatz(zeile, spalte), ansicht_->LokalZuWurzel() * *zuEditor);
}

// Focus and caret -------------------------------------------------------------------------------

void CodeEditor::BeiFokus(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    if (!IsFocused()) {
        HoleFaltungNach();
        if (ansicht_)
            ansicht_->HoleNach();
        zeiger_.Lasse();
        UebernimmKomposition();
        kurzinfo_->BrichAb();
        signaturen_->Schliesse();
        auto* eingabe = EingabeVerwaltung::Von(*this);
        if (eingabe) {
            eingabe->BeendeTexteingabe(*this);
            eingabe->MeldeAnimation(*this); // who has the keyboard now is known then
        }
        if (!eingabe || !eingabe->IstSichtbar(*this))
            vorschlaege_->Schliesse();
    } else {
        CloseGoToLine(false);
        if (!IsReadOnly())
            MeldeTexteingabe(); // at once: a click that closes a menu asks for it
    }
    Belebe();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

/// Something has happened where the caret stands.
void CodeEditor::Belebe() {
    blinktSeit_ = std::nullopt;
    if (ansicht_)
        ansicht_->ZeigeCaret(IsFocused());
    if (auto* eingabe = IsFocused() ? EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->MeldeAnimation(*this);
}

/// The caret blinks for a while after each change and then stays.
bool CodeEditor::Takt(int64_t zeit) {
    constexpr int64_t dauer = 5'000, blinkzeit = 530, ruhe = 300;
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (!ansicht_ || !eingabe)
        return false;
    if (!IsFocused())
        vorschlaege_->FolgeFokus(eingabe->FokusElement());
    if (!blinktSeit_)
        blinktSeit_ = zeit;
    const int64_t t = zeit - *blinktSeit_;
    if (t >= ruhe) {
        ansicht_->HoleNach();
        HoleFaltungNach();
        leisten_.HoleNach();
    }
    const bool blinkt = IsFocused() && t < dauer && !Puffer().HatAuswahl();
    ansicht_->ZeigeCaret(IsFocused() && (!blinkt || t / blinkzeit % 2 == 0));
    const bool wartet = !IsFocused() && vorschlaege_->IstOffen();
    if (blinkt || wartet)
        eingabe->LasseRuhen(*this, zeit + (t < ruhe ? ruhe - t : blinkzeit - t % blinkzeit));
    return blinkt || wartet;
}

Size CodeEditor::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    if (leisten_.Weiche())
        BringeCaretInsBild();
    if (ansicht_ && ansicht_->ActualHeight() > 0 && std::exchange(zeigtCaretSpaeter_, false))
        RevealLine(dokument_->ZeileVon(Puffer().Caret()));
    MeldeTexteingabe();
    if (minimap_)
        minimap_->Aktualisiere(*this);
    if (uebersicht_)
        uebersicht_->Aktualisiere(*this);
    return groesse;
}

void CodeEditor::OnRessourcenGeaendert() {
    Control::OnRessourcenGeaendert();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    const bool farbe =
        &eigenschaft == &TextElement::ForegroundProperty || &eigenschaft == &BackgroundProperty;
    if (farbe && ansicht_)
        ansicht_->Aktualisiere();
}

} // namespace Tervan::UI::Controls
