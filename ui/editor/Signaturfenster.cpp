#include "ui/editor/Signaturfenster.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/Aufrufsuche.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Hilfsfenster.h"
#include "ui/text/Inline.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Global::Sprachen::ICodeParameterhilfe;

/// All of it once, then only the parameter at which one is.
static void SageAn(const CodeEditor& editor, const Global::Sprachen::CodeSignatur& signatur,
                   std::optional<int32_t> parameter = {}) {
    std::u16string text;
    for (size_t i = 0; i < signatur.Parameter.size(); i++)
        if (!parameter || int32_t(i) == parameter)
            text += (text.empty() ? u"" : u", ") + signatur.Parameter[i];
    editor.Automation().Melde(parameter ? text : Verbinde(signatur.Name, u"(", text, u")"),
                              Automation::AutomationLiveSetting::Polite);
}

std::optional<CodeAufruf> Signaturfenster::AufrufAmCaret() const {
    return CodeAufruf::Um(editor_.CaretIndex(), editor_.Document(), editor_.Hervorhebung());
}

void Signaturfenster::Zeige() {
    auto* quelle = dynamic_cast<ICodeParameterhilfe*>(
        editor_.SignatureProvider() ? editor_.SignatureProvider() : editor_.Language());
    const auto aufruf = quelle ? AufrufAmCaret() : std::nullopt;
    if (!aufruf)
        return Schliesse();
    if (aufruf->Anfang == aufruf_) {
        parameter_ = aufruf->Parameter;
        SageAn(editor_, signaturen_[gezeigte_], parameter_);
        return Zeichne();
    }
    if (anfrage_ && aufruf->Anfang == gefragt_)
        return;
    gefragt_ = aufruf->Anfang;
    anfrage_.Stelle(
        *this,
        [&](const CancellationToken& abbruch) {
            return quelle->SignaturenAsync(editor_.Document().Puffer().Text(), size_t(editor_.CaretIndex()),
                                           aufruf->Name, abbruch);
        },
        [anfang = aufruf->Anfang](Signaturfenster& fenster, const std::optional<CodeSignaturHilfe>& antwort) {
            fenster.Antworte(antwort, anfang);
        });
}

void Signaturfenster::Antworte(const std::optional<CodeSignaturHilfe>& hilfe, int32_t anfang) {
    constexpr size_t hoechstens = 64;
    const auto aufruf = AufrufAmCaret();
    if (!aufruf || aufruf->Anfang != anfang)
        return; // the user has moved on
    if (!hilfe || hilfe->Signaturen.empty())
        return Schliesse();
    signaturen_ = hilfe->Signaturen;
    signaturen_.resize(std::min(signaturen_.size(), hoechstens));
    gezeigte_ = size_t(std::clamp(hilfe->Aktiv, 0, int32_t(signaturen_.size()) - 1));
    parameter_ = hilfe->Parameter >= 0 ? hilfe->Parameter : aufruf->Parameter;
    aufruf_ = anfang;
    SageAn(editor_, signaturen_[gezeigte_]);
    Zeichne();
}

void Signaturfenster::Schliesse() {
    anfrage_.BrichAb();
    if (std::exchange(aufruf_, -1) < 0)
        return;
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Hilfe"))
        popup->SetIsOpen(false);
}

void Signaturfenster::Folge() {
    if (!IstOffen())
        return;
    const auto aufruf = AufrufAmCaret();
    if (!aufruf)
        Schliesse();
    else if (aufruf->Anfang != aufruf_ || aufruf->Parameter != parameter_)
        Zeige();
    else if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Hilfe"))
        Hilfsfenster::OeffneBei(aufruf_ + 1, editor_, *popup); // the caret may be in another line
}

void Signaturfenster::FolgeZeile() {
    if (IstOffen() &&
        !Hilfsfenster::Folge(aufruf_ + 1, editor_, editor_.GetTemplateChild<Popup>(u"PART_Hilfe")))
        Schliesse();
}

bool Signaturfenster::Taste(const Eingabe::KeyEventArgs& e) {
    if (!IstOffen() || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return false;
    const size_t anzahl = signaturen_.size();
    if (e.Key == Key::Escape) {
        Schliesse();
        return true;
    }
    if (anzahl < 2 || (e.Key != Key::Up && e.Key != Key::Down))
        return false;
    gezeigte_ = (gezeigte_ + (e.Key == Key::Down ? 1 : anzahl - 1)) % anzahl;
    SageAn(editor_, signaturen_[gezeigte_]);
    Zeichne();
    return true;
}

/// "1 von 2  Name(erster, zweiter)", the current parameter in bold.
void Signaturfenster::Zeichne() {
    auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Hilfe");
    auto* block = editor_.GetTemplateChild<TextBlock>(u"PART_Parameterhilfe");
    if (!popup || !block)
        return;
    const auto& signatur = signaturen_[gezeigte_];
    auto& inlines = block->Inlines();
    inlines.Clear();
    auto stueck = [](const std::u16string& text) {
        auto run = Neu<Run>();
        run->SetText(text);
        return run;
    };
    std::u16string davor;
    if (signaturen_.size() > 1)
        davor = Formatiere(Standardtexte::Text(Standardtext::TrefferVon), gezeigte_ + 1, signaturen_.size()) +
                u"  ";
    inlines.Add(stueck(davor + signatur.Name + u"("));
    for (size_t i = 0; i < signatur.Parameter.size(); i++) {
        if (i > 0)
            inlines.Add(stueck(u", "));
        if (int32_t(i) == parameter_) {
            auto fett = Neu<Bold>();
            fett->Inlines.Add(stueck(signatur.Parameter[i]));
            inlines.Add(fett);
        } else {
            inlines.Add(stueck(signatur.Parameter[i]));
        }
    }
    inlines.Add(stueck(u")"));
    Hilfsfenster::OeffneBei(aufruf_ + 1, editor_, *popup);
    if (signatur.Beschreibung.value_or(u"").empty())
        return;
    const auto beschreibung = stueck(u"");
    inlines.Add(beschreibung);
    Hilfsfenster::ZeigeWasPasst(*popup, u"\n" + *signatur.Beschreibung,
                                [&](const std::u16string& anfang) { beschreibung->SetText(anfang); });
}

} // namespace Tervan::UI::Controls
