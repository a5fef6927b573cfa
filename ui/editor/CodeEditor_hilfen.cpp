#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/editor/Aufrufsuche.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Global::Sprachen::ICodeParameterhilfe;
using Global::Sprachen::ICodeVorschlaege;

// Diagnostics -----------------------------------------------------------------------------------

void CodeEditor::SetDiagnostics(std::span<const CodeDiagnose> diagnosen) {
    PruefeZugriff();
    diagnosen_.Setze(diagnosen, dokument_->Laenge());
    kurzinfo_->BrichAb();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::ShowQuickInfo(int32_t ort) {
    PruefeZugriff();
    kurzinfo_->Zeige(ort);
}

bool CodeEditor::GoToNextDiagnostic(bool rueckwaerts) {
    PruefeZugriff();
    const auto* naechste = diagnosen_.Naechste(Puffer().AuswahlAnfang(), rueckwaerts);
    if (!naechste)
        return false;
    const int32_t von = naechste->Anfang;
    Waehle(von, von + naechste->Laenge, true);
    kurzinfo_->Zeige(von);
    return true;
}

/// The worst of what begins on a line.
std::optional<CodeSchwere> CodeEditor::SchwersteAuf(int32_t zeile) const {
    std::optional<CodeSchwere> schwerste;
    const int32_t anfang = dokument_->Anfang(zeile);
    for (auto& d : diagnosen_.Zwischen(anfang, dokument_->ZeilenEnde(zeile)))
        if (d.Anfang >= anfang)
            schwerste = std::max(schwerste, std::optional(d.Schwere));
    return schwerste;
}

// Line markers ----------------------------------------------------------------------------------

void CodeEditor::SetLineMarkers(std::vector<CodeZeilenmarke> marken) {
    PruefeZugriff();
    std::erase_if(marken, [](auto& m) { return m.Zeile < 0; });
    marken_ = std::move(marken);
    fruehereMarken_.Leere();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

/// Readers read the line, but not what stands beside it.
void CodeEditor::SageMarkeAn(int32_t zeile) const {
    static constexpr std::u16string_view Namen[] = {u"Haltepunkt", u"Bedingter Haltepunkt",
                                                    u"Inaktiver Haltepunkt", u"Unbestätigter Haltepunkt"};
    for (const CodeZeilenmarke& marke : marken_)
        if (marke.Zeile == zeile && size_t(marke.Art) < std::size(Namen) && IsFocused())
            Automation().Melde(Namen[size_t(marke.Art)], Automation::AutomationLiveSetting::Polite);
}

/// Readers say the words that the caret has passed, and nothing where there are none.
void CodeEditor::SageLeerraumAn(int32_t von, int32_t bis) const {
    Zeichenfeld ablage;
    const auto text = Puffer().Teil(von, bis, ablage);
    const size_t tabs = size_t(std::ranges::count(text, u'\t')),
                 leere = size_t(std::ranges::count(text, u' '));
    if (tabs + leere < text.size())
        return;
    std::u16string ansage;
    if (tabs > 0)
        ansage = Verbinde(tabs, tabs == 1 ? u" Tabulator " : u" Tabulatoren ");
    if (leere > 0)
        ansage += Verbinde(leere, u" Leerzeichen");
    Automation().Melde(ansage, Automation::AutomationLiveSetting::Polite);
}

void CodeEditor::VerschiebeMarken(const CodeZeilenVerschiebung& v) {
    std::erase_if(marken_, [&](auto& marke) {
        const int32_t neue = v.Neue(marke.Zeile);
        if (neue < 0)
            fruehereMarken_.Lege(marke, v);
        marke.Zeile = neue;
        return neue < 0;
    });
    std::ranges::move(fruehereMarken_.Hole(v), std::back_inserter(marken_));
}

void CodeEditor::RevealLine(int32_t line) {
    PruefeZugriff();
    if (!ansicht_)
        return;
    line = std::clamp(line, 0, dokument_->Zeilenzahl() - 1);
    const int32_t erste = ansicht_->ErsteSichtbare(), letzte = ansicht_->LetzteSichtbare();
    if (line <= erste || line >= letzte)
        ScrollToLine(std::max(0, line - std::max(0, letzte - erste) / 2));
}

// Completion and signatures ---------------------------------------------------------------------

ICodeVorschlaege* CodeEditor::Vorschlagsquelle() const {
    return dynamic_cast<ICodeVorschlaege*>(CompletionProvider() ? CompletionProvider() : Language());
}

ICodeParameterhilfe* CodeEditor::Signaturquelle() const {
    return dynamic_cast<ICodeParameterhilfe*>(SignatureProvider() ? SignatureProvider() : Language());
}

bool CodeEditor::IstWortzeichen(char16_t zeichen) const {
    const auto* quelle = Vorschlagsquelle();
    return quelle ? quelle->IstWortzeichen(zeichen) : ICodeVorschlaege::IstStandardWortzeichen(zeichen);
}

int32_t CodeEditor::WortAnfang(int32_t ort) const {
    const int32_t anfang = dokument_->Anfang(dokument_->ZeileVon(ort));
    while (ort > anfang && IstWortzeichen(Puffer()[ort - 1]))
        ort--;
    return ort;
}

int32_t CodeEditor::WortEnde(int32_t ort) const {
    const int32_t ende = dokument_->ZeilenEnde(dokument_->ZeileVon(ort));
    while (ort < ende && IstWortzeichen(Puffer()[ort]))
        ort++;
    return ort;
}

std::optional<CodeAufruf> CodeEditor::AufrufAmCaret() {
    return CodeAufruf::Um(Puffer().Caret(), *dokument_, hervorhebung_);
}

void CodeEditor::ShowCompletion() {
    PruefeZugriff();
    vorschlaege_->Zeige();
}
void CodeEditor::CloseCompletion() {
    PruefeZugriff();
    vorschlaege_->Schliesse();
}
bool CodeEditor::CommitCompletion() {
    PruefeZugriff();
    return vorschlaege_->Nimm();
}
void CodeEditor::ShowParameterHelp() {
    PruefeZugriff();
    signaturen_->Zeige();
}
void CodeEditor::CloseParameterHelp() {
    PruefeZugriff();
    signaturen_->Schliesse();
}

/// What is open over the text follows the caret, or closes.
void CodeEditor::FuehreHilfenNach() {
    kurzinfo_->BrichAb();
    vorschlaege_->Folge();
    signaturen_->Folge();
}

void CodeEditor::SchliesseHilfen() {
    kurzinfo_->BrichAb();
    vorschlaege_->Schliesse();
    signaturen_->Schliesse();
}

/// Beside the line of a character, never on it.
void CodeEditor::Positioniere(Popup& popup, int32_t ort) const {
    if (!ansicht_)
        return;
    const auto [zeile, spalte] = dokument_->Position(ort);
    popup.SetPlacementTarget(Schwach<UIElement>(ansicht_));
    popup.SetAusschnitt({ansicht_->ZeichenX(zeile, spalte), ansicht_->ZeilenY(zeile) - ansicht_->Offset().Y,
                         0, ansicht_->Zeilenhoehe()});
}

} // namespace Tervan::UI::Controls
