/*
 * Evaluates typed expressions in the stopped program and appends each with its result to a
 * read-only text. Enter leads from BeiTaste to FuehreAusAsync, which asks Ziel for the session and
 * frame, awaits the answer, writes it and then raises Ausgewertet. Up and Down fetch earlier input
 * from verlauf_, with ort_ as the place in it.
 */
#include "app/werkzeuge/DirektFenster.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

using UI::Eingabe::Key;
using UI::Layout::DockPanel;

static const Werkzeug<DirektFenster> werkzeug({.Id = u"debuggen.direkt",
                                               .Platz = Werkzeugplatz::Rechts,
                                               .Rang = 40,
                                               .Befehl = u"debuggen.fenster.direkt"});

void DirektFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    eingabe_->SetMargin({0, 2, 0, 0});
    eingabe_->Automation().SetName(u"Ausdruck");
    ausgabe_->Automation().SetName(u"Ergebnisse");
    // The preview comes before the box handles the key itself, so Enter and the arrows can be
    // taken from it.
    eingabe_->AddHandler(PreviewKeyDownEvent,
                         [this](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) { BeiTaste(e); });
    ausgabe_->SetIsReadOnly(true);
    ausgabe_->SetAcceptsReturn(true);
    ausgabe_->SetTextWrapping(UI::Controls::TextWrapping::Wrap);
    auto flaeche = Neu<DockPanel>();
    DockPanel::SetDock(*eingabe_, UI::Layout::Dock::Bottom);
    flaeche->FuegeHinzu(eingabe_);
    flaeche->FuegeHinzu(ausgabe_);
    SetContent(Ref<Objekt>(flaeche));
}

void DirektFenster::BeiTaste(UI::Eingabe::KeyEventArgs& e) {
    if (e.Key == Key::Enter) {
        e.Handled = true;
        const std::u16string text = eingabe_->Text();
        eingabe_->SetText(u"");
        Nebenbei(FuehreAusAsync(Ref(this), text));
    } else if ((e.Key == Key::Up || e.Key == Key::Down) && !verlauf_.empty()) {
        e.Handled = true;
        const int32_t letzter = int32_t(verlauf_.size()) - 1;
        // With three entries Up goes from -1 to 2, then 1, then 0 and stays there; Down goes from
        // -1 to 0 and stops at 2. The ends don't wrap around.
        ort_ = e.Key == Key::Down ? std::min(ort_ + 1, letzter) : ort_ < 0 ? letzter : std::max(ort_ - 1, 0);
        eingabe_->SetText(verlauf_[size_t(ort_)]);
        eingabe_->Select(int32_t(verlauf_[size_t(ort_)].size()), 0);
    }
}

Aufgabe<> DirektFenster::FuehreAusAsync(Ref<DirektFenster> ich, std::u16string ausdruck) {
    if (IstLeer(ausdruck))
        co_return;
    ich->verlauf_.push_back(ausdruck);
    // The next Up starts again at the newest entry, which is the one just added, whether or not
    // its evaluation succeeds.
    ich->ort_ = -1;
    const Haltestelle ziel = ich->Ziel ? ich->Ziel() : Haltestelle();
    std::u16string ergebnis = u"Der Ausdruck kann nur im Haltemodus ausgewertet werden.";
    if (ziel.Sitzung) {
        const DebugAuswertung antwort = co_await ziel.Sitzung->AuswertenAsync(ausdruck, ziel.Rahmen, u"repl");
        // An answer without a value must carry an error, which is read here unchecked.
        ergebnis = antwort.Wert ? antwort.Wert->Wert : *antwort.Fehler;
        if (antwort.Wert && !antwort.Wert->Typ.value_or(u"").empty())
            ergebnis += Verbinde(u"  (", *antwort.Wert->Typ, u")");
    }
    // Expression and result are written together after the await, so two evaluations under way
    // can't mix their lines.
    ich->Schreibe(Verbinde(ausdruck, u"\r\n", ergebnis, u"\r\n"));
    if (ziel.Sitzung)
        ich->Ausgewertet();
}

void DirektFenster::Schreibe(std::u16string_view text) {
    constexpr size_t Hoechstens = 1'048'576;
    std::u16string alles = ausgabe_->Text();
    alles += text;
    // Counted in UTF-16 units. The oldest text goes first, and the cut may fall in the middle of a
    // line.
    if (alles.size() > Hoechstens)
        alles.erase(0, alles.size() - Hoechstens);
    ausgabe_->SetText(alles);
    ausgabe_->Select(int32_t(alles.size()), 0);
}

} // namespace Tervan::Studio::App
