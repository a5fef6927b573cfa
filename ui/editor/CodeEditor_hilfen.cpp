#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Stellenansage.h"

namespace Tervan::UI::Controls {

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
    kurzinfo_->BrichAb(); // it may be there for the pointer
    kurzinfo_->Zeige(ort);
}

bool CodeEditor::GoToNextDiagnostic(bool rueckwaerts) {
    PruefeZugriff();
    const auto* naechste = diagnosen_.Naechste(Puffer().AuswahlAnfang(), rueckwaerts);
    if (!naechste)
        return false;
    const int32_t von = naechste->Anfang;
    Waehle(von, von + naechste->Laenge, true);
    SageStelleAn(*this);
    ShowQuickInfo(von);
    return true;
}

// Line markers ----------------------------------------------------------------------------------

void CodeEditor::SetLineMarkers(std::vector<CodeZeilenmarke> marken) {
    PruefeZugriff();
    marken_.Setze(std::move(marken));
    if (ansicht_)
        ansicht_->Aktualisiere();
}

/// Readers read the line, but not what stands beside it.
void CodeEditor::SageMarkeAn(int32_t zeile) const {
    static constexpr std::u16string_view Namen[] = {u"Haltepunkt", u"Bedingter Haltepunkt",
                                                    u"Inaktiver Haltepunkt", u"Unbestätigter Haltepunkt"};
    for (const CodeZeilenmarke& marke : marken_.Alle())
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

void CodeEditor::Gerollt() {
    kurzinfo_->BrichAb();
    vorschlaege_->FolgeZeile();
    signaturen_->FolgeZeile();
}

void CodeEditor::SchliesseHilfen() {
    kurzinfo_->BrichAb();
    vorschlaege_->Schliesse();
    signaturen_->Schliesse();
}

} // namespace Tervan::UI::Controls
