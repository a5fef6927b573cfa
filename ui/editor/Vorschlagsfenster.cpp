#include "ui/editor/Vorschlagsfenster.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Global::Sprachen::CodeVorschlag;
using Global::Sprachen::ICodeVorschlaege;

namespace {

const std::u16string& Einzufuegen(const CodeVorschlag& v) { return v.Einfuegen ? *v.Einfuegen : v.Text; }
const std::u16string& Suchtext(const CodeVorschlag& v) { return v.Filter ? *v.Filter : v.Text; }

} // namespace

void Vorschlagsfenster::Uebernimm() {
    liste_ = editor_.GetTemplateChild<ListBox>(u"PART_Vorschlagsliste");
    if (!liste_)
        return;
    liste_->SetFocusable(false);
    liste_->AddHandler(Selector::SelectionChangedEvent, [this](UIElement& liste, SelectionChangedEventArgs&) {
        if (&liste == liste_.get())
            BeiAuswahl();
    });
}

ICodeVorschlaege* Vorschlagsfenster::Quelle() const { return editor_.Vorschlagsquelle(); }

std::u16string Vorschlagsfenster::Wort() const {
    return editor_.Document().Text(wort_, std::max(wort_, editor_.CaretIndex()));
}

// Opening ---------------------------------------------------------------------------------------

void Vorschlagsfenster::Zeige() {
    Frage();
    if (!anfrage_ && IstOffen() && sichtbare_.size() == 1 && wort_ < editor_.CaretIndex())
        Nimm();
}

void Vorschlagsfenster::NachZeichen(char16_t zeichen) {
    const auto* quelle = Quelle();
    if (IstOffen() || !quelle)
        return;
    const int32_t caret = editor_.CaretIndex();
    if (Anwendung::Versuche([&] { return quelle->IstAusloeser(zeichen); }, false))
        return Frage();
    if (editor_.IsCompletionOnTyping() && !IstZiffer(zeichen) && editor_.IstWortzeichen(zeichen) &&
        editor_.WortAnfang(caret) == caret - 1)
        Frage();
}

void Vorschlagsfenster::Frage() {
    auto* quelle = Quelle();
    if (!quelle || !liste_ || editor_.IsReadOnly() || editor_.SelectionLength() > 0)
        return;
    const int32_t caret = editor_.CaretIndex(), wort = editor_.WortAnfang(caret);
    gefragt_ = wort;
    anfrage_.Stelle(
        *this,
        [&](const CancellationToken& abbruch) {
            return quelle->VorschlaegeAsync(editor_.Document().Puffer().Text(), size_t(caret), abbruch);
        },
        [wort](Vorschlagsfenster& fenster, std::vector<CodeVorschlag> antwort) {
            fenster.Antworte(std::move(antwort), wort);
        });
}

void Vorschlagsfenster::Antworte(std::vector<CodeVorschlag> vorschlaege, int32_t wort) {
    const int32_t caret = editor_.CaretIndex();
    if (editor_.SelectionLength() > 0 || caret < wort || editor_.WortAnfang(caret) != wort)
        return; // the user has moved on
    alle_ = std::move(vorschlaege);
    std::erase_if(alle_, [](auto& v) { return v.Text.empty(); });
    std::ranges::stable_sort(alle_, [](auto& a, auto& b) {
        return a.Sortierung && (!b.Sortierung || *a.Sortierung < *b.Sortierung);
    });
    wort_ = wort;
    Filtere();
    if (auto* popup = IstOffen() ? editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege") : nullptr)
        popup->SetIsOpen(true);
}

/// What begins with the word stands before what only contains it.
void Vorschlagsfenster::Filtere() {
    const auto wort = Wort();
    sichtbare_.clear();
    for (auto& v : alle_)
        if (Beginnt(Suchtext(v), wort, GrossKlein::Egal))
            sichtbare_.push_back(&v);
    if (!wort.empty())
        for (auto& v : alle_)
            if (const size_t ort = Finde(Suchtext(v), wort, GrossKlein::Egal);
                ort != std::u16string::npos && ort > 0)
                sichtbare_.push_back(&v);
    if (sichtbare_.empty())
        return Schliesse();
    auto texte = Neu<ObservableCollection>();
    for (auto* v : sichtbare_)
        texte->Add(v->Text);
    waehltSelbst_ = true;
    Endlich(
        [&] {
            liste_->SetItemsSource(texte);
            liste_->SetSelectedIndex(0);
            liste_->BringIndexIntoView(0);
        },
        [&] { waehltSelbst_ = false; });
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege"))
        editor_.Positioniere(*popup, wort_, false);
    SageGewaehltenAn();
}

/// The focus stays in the text, so assistive programs don't see what the keys choose.
void Vorschlagsfenster::SageGewaehltenAn() {
    const int32_t gewaehlt = Gewaehlt();
    const std::u16string text = gewaehlt < 0 ? u"" : sichtbare_[size_t(gewaehlt)]->Text;
    if (std::exchange(angesagt_, text) != text)
        editor_.Automation().Melde(text, Automation::AutomationLiveSetting::Polite);
}

void Vorschlagsfenster::Schliesse() {
    anfrage_.BrichAb();
    angesagt_.clear();
    if (std::exchange(wort_, -1) < 0)
        return;
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege"))
        popup->SetIsOpen(false);
}

void Vorschlagsfenster::Folge() {
    const int32_t caret = editor_.CaretIndex();
    auto imWort = [&](int32_t wort) {
        return editor_.SelectionLength() == 0 && caret >= wort && editor_.WortAnfang(caret) == wort;
    };
    if (!IstOffen()) {
        if (anfrage_ && !imWort(gefragt_))
            anfrage_.BrichAb();
    } else if (imWort(wort_)) {
        Filtere();
    } else {
        Schliesse();
    }
}

void Vorschlagsfenster::TextGeaendert(int32_t von) {
    if (von < wort_)
        Schliesse();
}

// Choosing --------------------------------------------------------------------------------------

int32_t Vorschlagsfenster::Gewaehlt() const { return IstOffen() && liste_ ? liste_->SelectedIndex() : -1; }

bool Vorschlagsfenster::Taste(const Eingabe::KeyEventArgs& e) {
    if (!IstOffen() || e.Modifikatoren != ModifierKeys::None)
        return false;
    const int32_t gewaehlt = Gewaehlt();
    switch (e.Key) {
    case Key::Enter:
        // What stands there already needs no choosing: the key breaks the line.
        if (gewaehlt >= 0 && Einzufuegen(*sichtbare_[size_t(gewaehlt)]) == Wort()) {
            Schliesse();
            return false;
        }
        [[fallthrough]];
    case Key::Tab:
        if (gewaehlt >= 0)
            Nimm();
        return gewaehlt >= 0;
    case Key::Escape:
        Schliesse();
        return true;
    case Key::Up:
        return Gehe(-1), true;
    case Key::Down:
        return Gehe(1), true;
    case Key::PageUp:
        return Gehe(-8), true;
    case Key::PageDown:
        return Gehe(8), true;
    default:
        return false;
    }
}

void Vorschlagsfenster::Gehe(int32_t schritt) {
    const int32_t jetzt = Gewaehlt();
    const int32_t ziel = jetzt < 0 ? 0 : std::clamp(jetzt + schritt, 0, int32_t(sichtbare_.size()) - 1);
    waehltSelbst_ = true;
    Endlich(
        [&] {
            liste_->SetSelectedIndex(ziel);
            liste_->BringIndexIntoView(ziel);
        },
        [&] { waehltSelbst_ = false; });
    SageGewaehltenAn();
}

void Vorschlagsfenster::BeiAuswahl() {
    if (waehltSelbst_ || Gewaehlt() < 0)
        return;
    Nimm();
    editor_.Focus();
}

bool Vorschlagsfenster::Nimm() {
    const int32_t gewaehlt = Gewaehlt();
    if (gewaehlt < 0 || gewaehlt >= int32_t(sichtbare_.size()))
        return false;
    std::u16string text = Einzufuegen(*sichtbare_[size_t(gewaehlt)]);
    const int32_t von = wort_, bis = editor_.WortEnde(editor_.CaretIndex());
    // Colons that opened the list stand there already.
    for (int32_t ort = von; ort > 0 && editor_.Document().Puffer()[ort - 1] == u':' && text.starts_with(u':');
         ort--)
        text.erase(0, 1);
    Schliesse();
    return editor_.Bearbeite(
        [&] { return editor_.Document().Ersetze(von, bis, text, AenderungsArt::Ersetzen); });
}

bool Vorschlagsfenster::HatFokus(const Visual* element) const {
    return element && liste_ && liste_->Umfasst(element);
}

} // namespace Tervan::UI::Controls
