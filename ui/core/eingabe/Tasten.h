/*
 * Names the keys and modifiers that input events carry. The key list stands once, in a macro that
 * makes both the enum and its registration through TERVAN_AUFZAEHLUNG, so the two can't drift
 * apart. Values count up from None = 0 in list order, so a key put in the middle shifts the number
 * of each one after it.
 */
#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::UI::Eingabe {

// clang-format off
#define TERVAN_TASTEN                                                                                        \
    None, Back, Tab, Enter, Escape, Space, PageUp, PageDown, End, Home, Left, Up, Right, Down, Insert,       \
    Delete, PrintScreen, Pause, CapsLock, NumLock, Scroll, Apps,                                             \
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,                                                                  \
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,                            \
    NumPad0, NumPad1, NumPad2, NumPad3, NumPad4, NumPad5, NumPad6, NumPad7, NumPad8, NumPad9,                \
    Multiply, Add, Separator, Subtract, Decimal, Divide,                                                     \
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,                                                       \
    F13, F14, F15, F16, F17, F18, F19, F20, F21, F22, F23, F24,                                              \
    LeftShift, RightShift, LeftCtrl, RightCtrl, LeftAlt, RightAlt, LWin, RWin,                               \
    OemSemicolon, OemPlus, OemComma, OemMinus, OemPeriod, OemQuestion, OemTilde, OemOpenBrackets, OemPipe,   \
    OemCloseBrackets, OemQuotes, Oem8, OemBackslash
// clang-format on

/// The keys of a keyboard, by what they mean on an American one.
enum class Key : uint8_t { TERVAN_TASTEN };
TERVAN_AUFZAEHLUNG(Key, TERVAN_TASTEN)
#undef TERVAN_TASTEN

enum class ModifierKeys : uint8_t { None = 0, Alt = 1, Control = 2, Shift = 4, Windows = 8 };
// The values are single bits and combine: Alt with Shift is 1 + 4 = 5, and masking Shift out
// leaves 1, plain Alt. A further modifier needs the next free bit, 16.
TERVAN_FLAGGEN(ModifierKeys, None, Alt, Control, Shift, Windows)

} // namespace Tervan::UI::Eingabe
