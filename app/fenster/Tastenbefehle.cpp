/*
 * Turns key strokes into commands. Verarbeite translates a stroke into the Taste form that
 * shortcuts are looked up by, and the lookup answers with a command, with waiting for a second
 * stroke, or with neither. A waiting chord is handed to the window's input management; Vollende
 * later gets both strokes and looks them up again. Both ways end in FuehreAus, which runs the
 * command or says in the status line why it can't run now.
 */
#include "app/fenster/Tastenbefehle.h"

#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/Werkzeugfenster.h"
#include "app/kern/BeitragsRegister.h"
#include "basis/fehler/Meldung.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/terminal/TerminalView.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using UI::Eingabe::Key;
using UI::Eingabe::KeyGesture;
using UI::Eingabe::ModifierKeys;

namespace {

// Looks in the table first, then in three ranges that rely on consecutive key codes. Different
// keys may share a name: Add and OemPlus both give "+".
std::u16string Tastenname(Key taste) {
    constexpr std::pair<Key, std::u16string_view> Namen[] = {
        {Key::Back, u"Rücktaste"},  {Key::Tab, u"Tab"},         {Key::Enter, u"Enter"},
        {Key::Escape, u"Esc"},      {Key::Space, u"Leertaste"}, {Key::PageUp, u"BildAuf"},
        {Key::PageDown, u"BildAb"}, {Key::End, u"Ende"},        {Key::Home, u"Pos1"},
        {Key::Left, u"Links"},      {Key::Up, u"Oben"},         {Key::Right, u"Rechts"},
        {Key::Down, u"Unten"},      {Key::Insert, u"Einfg"},    {Key::Delete, u"Entf"},
        {Key::Pause, u"Pause"},     {Key::Add, u"+"},           {Key::OemPlus, u"+"},
        {Key::Subtract, u"-"},      {Key::OemMinus, u"-"},      {Key::OemComma, u","},
        {Key::OemPeriod, u"."},     {Key::OemTilde, u"Ö"},
    };
    for (const auto& [eine, name] : Namen)
        if (eine == taste)
            return std::u16string(name);
    // D7 lies 7 after D0, so the name is u'0' + 7, which is "7".
    if (taste >= Key::D0 && taste <= Key::D9)
        return {char16_t(u'0' + int(taste) - int(Key::D0))};
    if (taste >= Key::A && taste <= Key::Z)
        return {char16_t(u'A' + int(taste) - int(Key::A))};
    // Counts from one: F12 lies 11 after F1, and 11 + 1 gives "F12".
    if (taste >= Key::F1 && taste <= Key::F24)
        return Verbinde(u"F", int(taste) - int(Key::F1) + 1);
    // A key without a name can't be part of a shortcut; Verarbeite lets it pass.
    return {};
}

// Tests each flag by itself, so combinations survive: Control with Shift becomes Strg | Umschalt.
Modifikator AlsModifikator(ModifierKeys tasten) {
    auto wenn = [&](ModifierKeys taste, Modifikator mod) {
        return (tasten & taste) != ModifierKeys::None ? mod : Modifikator::Keine;
    };
    return wenn(ModifierKeys::Control, Modifikator::Strg) | wenn(ModifierKeys::Shift, Modifikator::Umschalt) |
           wenn(ModifierKeys::Alt, Modifikator::Alt) | wenn(ModifierKeys::Windows, Modifikator::Meta);
}

Taste AlsTaste(const KeyGesture& anschlag) {
    return {AlsModifikator(anschlag.Modifiers), Tastenname(anschlag.Key)};
}

/// What shells and full-screen programs in a terminal can't do without.
bool BrauchenProgramme(const UI::Eingabe::KeyEventArgs& e) {
    // Compares the whole set of modifiers: Ctrl+C belongs to the program, while Ctrl+Shift+C can
    // still be a shortcut.
    return (e.Modifikatoren == ModifierKeys::Control && e.Key >= Key::A && e.Key <= Key::Z) ||
           (e.Modifikatoren == ModifierKeys::None && e.Key >= Key::F1 && e.Key <= Key::F12);
}

} // namespace

bool Tastenbefehle::Verarbeite(const UI::Eingabe::KeyEventArgs& e) {
    const Taste taste = AlsTaste({e.Key, e.Modifikatoren});
    const bool funktion = e.Key >= Key::F1 && e.Key <= Key::F24;
    // Plain or shifted keys write text or move the caret, so they stay with the controls. Function
    // keys are exempt: Shift+A passes here, Shift+F5 is looked up.
    const bool schreibt = e.Modifikatoren == ModifierKeys::Shift || e.Modifikatoren == ModifierKeys::None;
    if (taste.Name.empty() || (schreibt && !funktion))
        return false;
    // Once the program no longer listens, the same keys are looked up as shortcuts again.
    if (Als<UI::Controls::TerminalView>(e.Source) && BrauchenProgramme(e) &&
        studio_.Werkzeug<Terminals>().Hoert())
        return false;

    const auto ergebnis = studio_.Beitraege().Kuerzel().Druecke(taste, studio_.Kontext());
    if (ergebnis.Art == KuerzelErgebnis::Wartet)
        UI::Eingabe::EingabeVerwaltung::Von(*studio_.Fenster())->BeginneAkkord(e);
    // The first stroke of a chord counts as handled, so that no control acts on it as well.
    if (ergebnis.Art != KuerzelErgebnis::Befehl)
        return ergebnis.Art == KuerzelErgebnis::Wartet;
    // A shortcut may name a command that nobody offers; its key then goes on to the controls.
    if (!studio_.Befehle().Finde(ergebnis.Id))
        return false;
    FuehreAus(ergebnis.Id);
    // Handled even if FuehreAus could just give a reason; otherwise the key would also act in the
    // control.
    return true;
}

// A null pointer means that no chord is waiting any more, and puts the resting text back.
void Tastenbefehle::AkkordWartet(const KeyGesture* erste) {
    studio_.SetzeZustand(erste ? Verbinde(u"(", Tastenkuerzel::Text(AlsTaste(*erste)),
                                          u") wurde gedrückt. Warten auf zweite Taste…")
                               : u"Bereit");
}

/// Menus show what can't be done now; who presses its key hears why.
void Tastenbefehle::FuehreAus(const std::u16string& befehl) {
    if (studio_.Beitraege().IstFreigegeben(befehl, studio_.Kontext()))
        studio_.FuehreAus(befehl);
    else if (const std::u16string grund = studio_.Aufgaben().Hindernis(befehl); !grund.empty())
        studio_.SetzeZustand(grund);
    else
        studio_.SetzeZustand(Hindernis(befehl), true);
}

std::u16string Tastenbefehle::Hindernis(const std::u16string& befehl) const {
    const std::u16string titel = Verbinde(u"„", studio_.Beitraege().BefehlsTitel(befehl), u"“");
    const auto* beitrag = studio_.Beitraege().Befehl(befehl);
    // The enabling condition is searched as text: one that mentions "sprache." depends on the
    // language server, so a stopped server explains more than the general sentence. An unknown
    // command gets the general one.
    const bool fragtServer = beitrag && beitrag->Freigabe.find(u"sprache.") != std::u16string::npos;
    if (fragtServer && studio_.Kontext().Lies(u"sprache.angehalten") == Kontextwert(true))
        return Verbinde(titel, u" geht im Moment nicht: Der Sprachserver ist angehalten. „Sprachserver neu "
                               u"starten“ versucht es noch einmal.");
    return Verbinde(titel, u" geht im Moment nicht.");
}

/// What a control has begun and nobody completes is left to it.
bool Tastenbefehle::Vollende(const KeyGesture& erste, const KeyGesture& zweite) {
    const auto& kuerzel = studio_.Beitraege().Kuerzel();
    const Taste anfang = AlsTaste(erste);
    // The first stroke is looked up anew, as nothing here remembers it. If it begins no chord
    // among the shortcuts, a control began this one.
    if (kuerzel.Druecke(anfang, studio_.Kontext()).Art != KuerzelErgebnis::Wartet)
        return false;
    const auto ergebnis = kuerzel.Druecke(AlsTaste(zweite), studio_.Kontext(), anfang);
    if (ergebnis.Art == KuerzelErgebnis::Befehl)
        FuehreAus(ergebnis.Id);
    else
        studio_.SetzeZustand(u"Die Tastenkombination ist kein Befehl.");
    // True for an unknown combination too: the chord was the studio's, and its second stroke is
    // used up.
    return true;
}

} // namespace Tervan::Studio::App
