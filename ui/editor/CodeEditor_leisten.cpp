#include "ui/editor/CodeEditor.h"
#include "ui/editor/CodeSuchleiste.h"
#include "ui/editor/CodeZeilensprung.h"

namespace Tervan::UI::Controls {

// The bars --------------------------------------------------------------------------------------

bool CodeEditor::IsFindBarOpen() const {
    return suchleiste_ && suchleiste_->Visibility() == UI::Visibility::Visible;
}

void CodeEditor::OpenFindBar(bool ersetzen) {
    PruefeZugriff();
    if (!suchleiste_)
        return;
    CloseGoToLine(false);
    // What is selected is what to search for. If that can't be, it is where to search.
    constexpr int32_t laengsterBegriff = 10'000;
    const int32_t von = Puffer().AuswahlAnfang(), bis = Puffer().AuswahlEnde();
    const auto begriff = dokument_->Text(von, std::min(bis, von + laengsterBegriff));
    const bool inAuswahl = bis - von > laengsterBegriff || begriff.find_first_of(u"\r\n") != begriff.npos;
    suchleiste_->SetVisibility(UI::Visibility::Visible);
    suchleiste_->Oeffne(ersetzen, begriff.empty() || inAuswahl ? std::nullopt : std::optional(begriff),
                        inAuswahl);
}

/// The lines stay where they are when the bar opens or closes, as far as there are any above.
void CodeEditor::WeicheSuchleiste() {
    const double hoehe = IsFindBarOpen() ? suchleiste_->DesiredSize().Height : 0,
                 weg = hoehe - std::exchange(leistenhoehe_, hoehe);
    if (weg == 0 || !ansicht_)
        return;
    const Point offset = ansicht_->Offset();
    const int32_t zeile = dokument_->ZeileVon(Puffer().Caret());
    const bool zuSehen = ansicht_->ErsteSichtbare() <= zeile &&
                         ansicht_->ZeilenY(zeile) <= offset.Y + ansicht_->Lage().Height + std::max(0.0, weg);
    if (offset.Y > 0)
        ansicht_->SetOffset({offset.X, offset.Y + weg});
    if (zuSehen)
        BringeCaretInsBild();
}

void CodeEditor::CloseFindBar() {
    if (!IsFindBarOpen())
        return;
    suchleiste_->SetVisibility(UI::Visibility::Collapsed);
    suchleiste_->Geschlossen();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::OpenGoToLine() {
    PruefeZugriff();
    if (!zeilensprung_)
        return;
    CloseFindBar();
    zeilensprung_->SetVisibility(UI::Visibility::Visible);
    zeilensprung_->Oeffne();
}

void CodeEditor::CloseGoToLine(bool fokussieren) {
    if (!zeilensprung_ || zeilensprung_->Visibility() != UI::Visibility::Visible)
        return;
    zeilensprung_->SetVisibility(UI::Visibility::Collapsed);
    if (fokussieren)
        Focus();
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

bool CodeEditor::AusLeiste(const UIElement* quelle) const {
    return quelle && ((suchleiste_ && suchleiste_->Enthaelt(quelle)) ||
                      (zeilensprung_ && zeilensprung_->Enthaelt(quelle)));
}

} // namespace Tervan::UI::Controls
