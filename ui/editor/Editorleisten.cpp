#include "ui/editor/Editorleisten.h"

#include "ui/editor/CodeEditor.h"
#include "ui/editor/CodeSuchleiste.h"
#include "ui/editor/CodeZeilensprung.h"

namespace Tervan::UI::Controls {

void Editorleisten::Uebernimm() {
    suche_ = editor_.GetTemplateChild<CodeSuchleiste>(u"PART_Suchleiste");
    zeilensprung_ = editor_.GetTemplateChild<CodeZeilensprung>(u"PART_Zeilensprung");
}

bool Editorleisten::IstSucheOffen() const {
    return suche_ && suche_->Visibility() == UI::Visibility::Visible;
}

void Editorleisten::OeffneSuche(bool ersetzen) {
    if (!suche_)
        return;
    SchliesseZeilensprung(false);
    // What is selected is what to search for. If that can't be, it is where to search.
    constexpr int32_t laengsterBegriff = 10'000;
    const int32_t von = editor_.Puffer().AuswahlAnfang(), bis = editor_.Puffer().AuswahlEnde();
    const auto begriff = editor_.Document().Text(von, std::min(bis, von + laengsterBegriff));
    const bool inAuswahl = bis - von > laengsterBegriff || begriff.find_first_of(u"\r\n") != begriff.npos;
    suche_->SetVisibility(UI::Visibility::Visible);
    suche_->Oeffne(ersetzen, begriff.empty() || inAuswahl ? std::nullopt : std::optional(begriff), inAuswahl);
}

void Editorleisten::SchliesseSuche() {
    if (!IstSucheOffen())
        return;
    suche_->SetVisibility(UI::Visibility::Collapsed);
    suche_->Geschlossen();
    if (auto* ansicht = editor_.Ansicht())
        ansicht->Aktualisiere();
}

void Editorleisten::OeffneZeilensprung() {
    if (!zeilensprung_)
        return;
    SchliesseSuche();
    zeilensprung_->SetVisibility(UI::Visibility::Visible);
    zeilensprung_->Oeffne();
}

void Editorleisten::SchliesseZeilensprung(bool fokussieren) {
    if (!zeilensprung_ || zeilensprung_->Visibility() != UI::Visibility::Visible)
        return;
    zeilensprung_->SetVisibility(UI::Visibility::Collapsed);
    if (fokussieren)
        editor_.Focus();
}

void Editorleisten::Folge() {
    veraltet_ = true;
    if (!editor_.Textsuche().IstVeraltet() || !editor_.IstLang())
        HoleNach();
}

void Editorleisten::HoleNach() {
    if (std::exchange(veraltet_, false) && IstSucheOffen())
        suche_->ZeigeStand();
}

bool Editorleisten::Enthaelt(const UIElement* element) const {
    return element &&
           ((suche_ && suche_->Enthaelt(element)) || (zeilensprung_ && zeilensprung_->Enthaelt(element)));
}

bool Editorleisten::Weiche() {
    const double hoehe = IstSucheOffen() ? suche_->DesiredSize().Height : 0,
                 weg = hoehe - std::exchange(hoehe_, hoehe);
    CodeAnsicht* ansicht = editor_.Ansicht();
    if (weg == 0 || !ansicht)
        return false;
    const Point offset = ansicht->Offset();
    const int32_t zeile = editor_.Document().ZeileVon(editor_.CaretIndex());
    const bool zuSehen = ansicht->ErsteSichtbare() <= zeile &&
                         ansicht->ZeilenY(zeile) <= offset.Y + ansicht->Lage().Height + std::max(0.0, weg);
    if (offset.Y > 0)
        ansicht->SetOffset({offset.X, offset.Y + weg});
    return zuSehen;
}

} // namespace Tervan::UI::Controls
