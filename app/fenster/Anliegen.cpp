/*
 * Notes the last keys, texts and clicks of all windows in one shared state and compares it later
 * with a snapshot. The class handlers that Beobachte registers write that state; an Anliegen
 * copies the count of actions and the id of the active content when it is made, and Gilt and
 * IstAbgebrochen hold them against the present. Until Beobachte has run the count stays at 0, and
 * Gilt would notice nothing but a change of place.
 */
#include "app/fenster/Anliegen.h"

#include "app/fenster/EditorDokument.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/terminal/TerminalView.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::Studio::App {

using UI::Fensterwurzel;
using UI::UIElement;
using UI::Eingabe::Key;

namespace {

constexpr int64_t Weile = 1'000;

/// What the user has done last, in any window.
struct {
    int64_t Handlungen = 0, Abbruch = 0; // how many; which one was Escape
    int64_t Taste = 0, Bearbeitung = 0;  // when
    int64_t Druck = 0, DruckInAnderem = 0;
    const void* Druckfenster = nullptr;
    Schwach<UIElement> Eintrag; // in which he writes until Enter or Escape
    bool SetztZusammen = false; // a text of several keys
} benutzer;

UIElement* Fokus(const Fensterwurzel& fenster) {
    return UI::Eingabe::EingabeVerwaltung::Von(fenster)->FokusElement();
}

void BeiTaste(Fensterwurzel& fenster, UI::Eingabe::KeyEventArgs& e) {
    // Modifiers alone don't count as an action. The test relies on their codes lying side by side
    // from LeftShift to RWin.
    if (e.Key >= Key::LeftShift && e.Key <= Key::RWin)
        return;
    benutzer.Handlungen++;
    benutzer.Taste = JetztMs();
    benutzer.SetztZusammen = false; // else the input method would have had the key
    // Noted after the count went up: an Anliegen made at 5 sees Escape as 6 and is cancelled, one
    // made afterwards holds 6 itself and isn't.
    if (e.Key == Key::Escape)
        benutzer.Abbruch = benutzer.Handlungen;
    if (e.Key == Key::Enter || e.Key == Key::Escape)
        benutzer.Eintrag = {};
    const bool bearbeitet =
        e.Key == Key::Enter || e.Key == Key::Back || e.Key == Key::Delete || e.Key == Key::Tab;
    const bool befiehlt = e.Key >= Key::F1 && e.Key <= Key::F24;
    if (bearbeitet || (!befiehlt && Als<UI::Controls::TerminalView>(Fokus(fenster)))) // it hears them all
        benutzer.Bearbeitung = benutzer.Taste;
}

void Schreibt(Fensterwurzel& fenster) {
    benutzer.Handlungen++;
    benutzer.Taste = benutzer.Bearbeitung = JetztMs();
    benutzer.Eintrag = Schwach(Fokus(fenster));
}

} // namespace

void Anliegen::Beobachte() {
    const Typ& fenster = Fensterwurzel::Klasse();
    UIElement::PreviewKeyDownEvent.RegisterClassHandler(fenster, &BeiTaste, true);
    UIElement::PreviewTextInputEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel& f, UI::Eingabe::TextInputEventArgs&) { Schreibt(f); }, true);
    UIElement::PreviewTextCompositionEvent.RegisterClassHandler(
        fenster,
        [](Fensterwurzel& f, UI::Eingabe::TextCompositionEventArgs& e) {
            Schreibt(f);
            benutzer.SetztZusammen = e.Phase != UI::Eingabe::Kompositionsphase::Ende;
        },
        true);
    UIElement::PreviewPointerPressedEvent.RegisterClassHandler(
        fenster,
        [](Fensterwurzel& f, UI::Eingabe::PointerEventArgs&) {
            benutzer.Handlungen++;
            // Has to run before Druck is overwritten: a press in one window at 100 and the next in
            // another at 200 leave 100 here. Further presses in the same window change nothing.
            if (std::exchange(benutzer.Druckfenster, &f) != &f)
                benutzer.DruckInAnderem = benutzer.Druck;
            benutzer.Druck = JetztMs();
        },
        true);
}

int64_t Anliegen::DruckInAnderem() { return benutzer.DruckInAnderem; }

Anliegen::Anliegen(IStudio& studio) : studio_(studio), handlung_(benutzer.Handlungen), ort_(Ort()) {}

std::u16string Anliegen::Ort() const {
    const auto* inhalt = studio_.Andockung().ActiveContent();
    return std::u16string(inhalt ? inhalt->Id() : u"");
}

// The place is compared as well, since the active content can change without a key or a click.
bool Anliegen::Gilt() const { return benutzer.Handlungen == handlung_ && Ort() == ort_; }

bool Anliegen::IstAbgebrochen() const { return benutzer.Abbruch > handlung_; }

bool Anliegen::Tippt(IStudio& studio, int64_t seit) {
    if (benutzer.SetztZusammen || benutzer.Bearbeitung > seit)
        return true;
    const auto eintrag = benutzer.Eintrag.Hole();
    const auto editor = studio.AktiverEditor(); // whose fields only search
    return eintrag && eintrag->IsFocused() && Als<UI::Controls::TextBox>(eintrag.get()) &&
           !(editor && editor->Enthaelt(eintrag.get()));
}

Aufgabe<> Anliegen::RuheAsync() {
    constexpr int64_t Moment = 50;
    int64_t taste;
    do {
        // Each round notes the last key anew, so the earliest end is 1050 ms after the call, and a
        // key in between begins another round.
        taste = benutzer.Taste;
        co_await Verzoegerung(Weile);
        co_await Verzoegerung(Moment); // where the window was busy, keys have waited with this
    } while (taste != benutzer.Taste);
}

} // namespace Tervan::Studio::App
