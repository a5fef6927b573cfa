/*
 * Turns key presses and mouse events into the bytes that a terminal program reads. For keys, rules
 * are tried in turn: four keys with rules of their own, then keys with fixed sequences, then
 * Control characters, then Alt with a letter or digit. What falls through has no sequence and is
 * left to text input. Nothing here keeps state: the modes of the program come with each call.
 */
#include "ui/controls/terminal/TerminalTasten.h"

#include <algorithm>
#include <utility>

namespace Tervan::UI::Controls {

using namespace std::string_literals;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Global::Terminal::Betriebsarten;

namespace {

/// 1 without modifiers.
int Nummer(ModifierKeys m) {
    return 1 + (Hat(m, ModifierKeys::Shift) ? 1 : 0) + (Hat(m, ModifierKeys::Alt) ? 2 : 0) +
           (Hat(m, ModifierKeys::Control) ? 4 : 0);
}

/// Arrows and the like, and the first four function keys: ESC [ A, or ESC O A, or ESC [ 1 ; m A.
std::string MitBuchstabe(char ende, int m, bool alsAnwendung) {
    // With modifiers the form is the same in both cursor modes: Control and Up give ESC [ 1 ; 5 A.
    if (m > 1)
        return "\x1B[1;" + std::to_string(m) + ende;
    return (alsAnwendung ? "\x1BO" : "\x1B[") + std::string(1, ende);
}

std::string MitZahl(int zahl, int m) {
    return "\x1B[" + std::to_string(zahl) + (m > 1 ? ";" + std::to_string(m) : "") + "~";
}

/// The control character that a key gives together with Control, or -1.
int Steuerzeichen(Key taste) {
    if (taste >= Key::A && taste <= Key::Z)
        return 1 + int(taste) - int(Key::A);
    // Control with Space or 2 gives NUL, so 0 is a valid result and -1 means none.
    switch (taste) {
    case Key::Space:
    case Key::D2:
        return 0;
    case Key::D6:
        return 0x1E;
    case Key::OemMinus:
    case Key::OemQuestion:
        return 0x1F;
    case Key::OemOpenBrackets:
        return 0x1B;
    case Key::OemPipe:
    case Key::OemBackslash:
        return 0x1C;
    case Key::OemCloseBrackets:
        return 0x1D;
    default:
        return -1;
    }
}

std::optional<std::string> Sondertaste(Key taste, int m, const Betriebsarten& modi) {
    static constexpr std::pair<Key, char> buchstaben[] = {
        {Key::Up, 'A'},   {Key::Down, 'B'}, {Key::Right, 'C'},
        {Key::Left, 'D'}, {Key::Home, 'H'}, {Key::End, 'F'},
    };
    static constexpr std::pair<Key, int> zahlen[] = {
        {Key::Insert, 2}, {Key::Delete, 3}, {Key::PageUp, 5}, {Key::PageDown, 6},
        {Key::F5, 15},    {Key::F6, 17},    {Key::F7, 18},    {Key::F8, 19},
        {Key::F9, 20},    {Key::F10, 21},   {Key::F11, 23},   {Key::F12, 24},
    };
    for (auto [k, ende] : buchstaben)
        if (k == taste)
            return MitBuchstabe(ende, m, modi.Anwendungscursor);
    for (auto [k, zahl] : zahlen)
        if (k == taste)
            return MitZahl(zahl, m);
    if (taste >= Key::F1 && taste <= Key::F4)
        return MitBuchstabe(char('P' + int(taste) - int(Key::F1)), m, true);
    // The sixteen letters follow the order of the keys from NumPad0 to Divide; a change of that
    // order in the enumeration would send the wrong ones. NumPad0 gives p, NumPad9 gives y.
    if (taste >= Key::NumPad0 && taste <= Key::Divide && modi.Anwendungstastatur && m == 1)
        return "\x1BO"s + "pqrstuvwxyjklmno"[int(taste) - int(Key::NumPad0)];
    return std::nullopt;
}

} // namespace

std::optional<std::string> TerminalTasten::Folge(Key taste, ModifierKeys modifikatoren,
                                                 const Betriebsarten& modi, bool ruecktasteAlsSteuerH) {
    const bool steuerung = Hat(modifikatoren, ModifierKeys::Control);
    const bool alt = Hat(modifikatoren, ModifierKeys::Alt);
    const bool umschalt = Hat(modifikatoren, ModifierKeys::Shift);
    auto zeichen = [&](int c) { return (alt ? "\x1B"s : ""s) + char(c); };
    switch (taste) {
    case Key::Back:
        // Plain backspace gives DEL and Control with it BS; the setting swaps the two, since equal
        // flags choose DEL.
        return zeichen(steuerung == ruecktasteAlsSteuerH ? 0x7F : '\b');
    case Key::Tab:
        if (steuerung)
            return std::nullopt;
        return umschalt ? "\x1B[Z" : zeichen('\t');
    case Key::Enter:
        return zeichen('\r');
    case Key::Escape:
        return zeichen(0x1B);
    default:
        break;
    }
    // These carry Alt in their number, so Alt and Up give ESC [ 1 ; 3 A without a further ESC in
    // front.
    if (auto folge = Sondertaste(taste, Nummer(modifikatoren), modi))
        return folge;
    if (int c = steuerung ? Steuerzeichen(taste) : -1; c >= 0)
        return zeichen(c);

    // Alt alone puts an ESC before what the key types.
    if (!alt || steuerung || Hat(modifikatoren, ModifierKeys::Windows))
        return std::nullopt;
    if (taste >= Key::A && taste <= Key::Z)
        return zeichen((umschalt ? 'A' : 'a') + int(taste) - int(Key::A));
    // What Shift and a digit type depends on the keyboard layout, so that is left to the text
    // event.
    if (taste >= Key::D0 && taste <= Key::D9 && !umschalt)
        return zeichen('0' + int(taste) - int(Key::D0));
    return std::nullopt;
}

std::string TerminalTasten::Mausmeldung::Folge(const Betriebsarten& modi) const {
    int code = Taste + (Was == Bewegung ? 32 : 0);
    if (modi.Maus != Global::Terminal::Mausmodus::X10)
        code += (Hat(Modifikatoren, ModifierKeys::Shift) ? 4 : 0) +
                (Hat(Modifikatoren, ModifierKeys::Alt) ? 8 : 0) +
                (Hat(Modifikatoren, ModifierKeys::Control) ? 16 : 0);
    // Column 4 and row 2 with the left button give ESC [ < 0 ; 5 ; 3 M, as positions count from 1
    // here. The final m marks a release, so the code keeps the button.
    if (modi.MausSgr)
        return "\x1B[<" + std::to_string(code) + ";" + std::to_string(Spalte + 1) + ";" +
               std::to_string(Zeile + 1) + (Was == Loslassen ? "m" : "M");
    // Each value is one byte, whatever it means as a character.
    auto byte = [](int wert) { return char(std::min(wert, 255)); };
    // Here a release is code 3 and no longer tells which button. At least 32 is added to each
    // value; from column 222 on (33 + 222 = 255) the byte stays at 255.
    return "\x1B[M"s + byte(32 + (Was == Loslassen ? code | 3 : code)) + byte(33 + Spalte) + byte(33 + Zeile);
}

} // namespace Tervan::UI::Controls
