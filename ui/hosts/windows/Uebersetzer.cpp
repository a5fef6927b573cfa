/*
 * Turns window messages for mouse, wheel, pointer and keyboard into the framework's input events.
 * Each translator first checks the kind of message and returns nothing for others, then unpacks
 * the bit fields of the parameters and converts positions from pixels to units. The functions keep
 * no state: modifiers, time, scale and, where the message alone doesn't do, the position come from
 * the caller. Sizes and places going back to the system are rounded and clamped to what 16-bit
 * coordinates can hold.
 */
#include "ui/hosts/windows/Uebersetzer.h"

#include "basis/zahlen/Arithmetik.h"
#include "plattform/win32/Win32.h"

namespace Tervan::UI::Hosts::Windows::Uebersetzer {

using namespace Win32;
using Eingabe::EingabeArt;
using Eingabe::ZeigerArt;
using Eingabe::ZeigerTasten;

namespace {

constexpr uint32_t MausId = 1;

// The signed type matters: 0xFFFF becomes -1, as happens left of or above the origin.
int16_t Unten(uintptr_t wert) { return int16_t(wert); }
int16_t Oben(uintptr_t wert) { return int16_t(wert >> 16); }

struct Mausmeldung {
    EingabeArt Art;
    ZeigerTasten Geaendert;
};

std::optional<Mausmeldung> Mausart(uint32_t message, uintptr_t wParam) {
    constexpr int ZweiterXKnopf = 2;
    // Only the messages of the X buttons carry a button number in the high word. For the others
    // this value is computed but not used.
    const ZeigerTasten x = Oben(wParam) == ZweiterXKnopf ? ZeigerTasten::X2 : ZeigerTasten::X1;
    switch (message) {
    case WM_MOUSEMOVE:
        return Mausmeldung{EingabeArt::ZeigerBewegt, ZeigerTasten::Keine};
    case WM_LBUTTONDOWN:
        return Mausmeldung{EingabeArt::ZeigerGedrueckt, ZeigerTasten::Links};
    case WM_LBUTTONUP:
        return Mausmeldung{EingabeArt::ZeigerLosgelassen, ZeigerTasten::Links};
    case WM_RBUTTONDOWN:
        return Mausmeldung{EingabeArt::ZeigerGedrueckt, ZeigerTasten::Rechts};
    case WM_RBUTTONUP:
        return Mausmeldung{EingabeArt::ZeigerLosgelassen, ZeigerTasten::Rechts};
    case WM_MBUTTONDOWN:
        return Mausmeldung{EingabeArt::ZeigerGedrueckt, ZeigerTasten::Mitte};
    case WM_MBUTTONUP:
        return Mausmeldung{EingabeArt::ZeigerLosgelassen, ZeigerTasten::Mitte};
    case WM_XBUTTONDOWN:
        return Mausmeldung{EingabeArt::ZeigerGedrueckt, x};
    case WM_XBUTTONUP:
        return Mausmeldung{EingabeArt::ZeigerLosgelassen, x};
    case WM_MOUSELEAVE:
        return Mausmeldung{EingabeArt::ZeigerVerlassen, ZeigerTasten::Keine};
    default:
        return {};
    }
}

std::optional<EingabeArt> Zeigerart(uint32_t message) {
    switch (message) {
    case WM_POINTERUPDATE:
        return EingabeArt::ZeigerBewegt;
    case WM_POINTERDOWN:
        return EingabeArt::ZeigerGedrueckt;
    case WM_POINTERUP:
        return EingabeArt::ZeigerLosgelassen;
    case WM_POINTERLEAVE:
        return EingabeArt::ZeigerVerlassen;
    default:
        return {};
    }
}

// Collects the buttons that are down according to the message itself, which can be several at
// once.
ZeigerTasten GehalteneTasten(uintptr_t wParam) {
    ZeigerTasten tasten = ZeigerTasten::Keine;
    for (auto [bit, taste] : {std::pair(MK_LBUTTON, ZeigerTasten::Links),
                              {MK_RBUTTON, ZeigerTasten::Rechts},
                              {MK_MBUTTON, ZeigerTasten::Mitte},
                              {MK_XBUTTON1, ZeigerTasten::X1},
                              {MK_XBUTTON2, ZeigerTasten::X2}})
        if (wParam & bit)
            tasten = tasten | taste;
    return tasten;
}

/// The scale as a divisor; 1 when it is none.
double Teiler(double skalierung) { return std::isfinite(skalierung) && skalierung > 0 ? skalierung : 1; }

} // namespace

// 96 dpi is scale 1, so 144 gives 1.5. An unknown dpi of 0 counts as 1, and the result stays
// between 0.25 and 16.
double SkalierungAusDpi(uint32_t dpi) { return dpi == 0 ? 1 : Begrenze(dpi / 96.0, 0.25, 16.0); }

Point InEinheiten(Point pixel, double skalierung) {
    const double teiler = Teiler(skalierung);
    return {pixel.X / teiler, pixel.Y / teiler};
}

// Never less than 1, so that a window keeps some extent; NaN and infinity give 1 as well.
int32_t Pixel(double laenge) {
    return std::isfinite(laenge) ? GanzInt(Begrenze(RundeGerade(laenge), 1.0, 32767.0)) : 1;
}

// Unlike a length, a place may be 0 or negative; what isn't finite becomes 0.
int32_t Ort(double pixel) {
    return std::isfinite(pixel) ? GanzInt(Begrenze(RundeGerade(pixel), -32768.0, 32767.0)) : 0;
}

Pixelmass InPixel(Size groesse, double skalierung) {
    return {Pixel(skalierung * groesse.Width), Pixel(skalierung * groesse.Height)};
}

Point LageAusLParam(intptr_t lParam) {
    return {double(Unten(uintptr_t(lParam))), double(Oben(uintptr_t(lParam)))};
}

// Width and height are unsigned, unlike the signed coordinates in LageAusLParam. At scale 2, 800
// by 600 pixels give 400 by 300 units.
Size GroesseAusWmSize(intptr_t lParam, double skalierung) {
    const double teiler = Teiler(skalierung);
    return {uint16_t(lParam) / teiler, uint16_t(lParam >> 16) / teiler};
}

std::optional<EingabeEreignis> Maus(uint32_t message, uintptr_t wParam, intptr_t lParam, double skalierung,
                                    ModifierKeys modifikatoren, int64_t zeit) {
    const auto meldung = Mausart(message, wParam);
    if (!meldung)
        return {};
    // Shift and Control as they were with this very message.
    ModifierKeys umschalter = modifikatoren & (ModifierKeys::Alt | ModifierKeys::Windows);
    if (wParam & MK_SHIFT)
        umschalter = umschalter | ModifierKeys::Shift;
    if (wParam & MK_CONTROL)
        umschalter = umschalter | ModifierKeys::Control;
    // The state after the message: a press contains its own button, and releasing the last one
    // leaves none. The pressure below follows from it, 0.5 while a button is held and otherwise 0.
    const ZeigerTasten tasten = GehalteneTasten(wParam);
    return EingabeEreignis::Zeiger(meldung->Art, MausId, ZeigerArt::Maus,
                                   InEinheiten(LageAusLParam(lParam), skalierung), tasten, meldung->Geaendert,
                                   umschalter, zeit, tasten == ZeigerTasten::Keine ? 0 : 0.5f);
}

// The position is a parameter of its own because wheel messages give it relative to the screen,
// not to the window.
std::optional<EingabeEreignis> Rad(uint32_t message, uintptr_t wParam, Point ort, double skalierung,
                                   ModifierKeys modifikatoren, int64_t zeit) {
    if (message != WM_MOUSEWHEEL && message != WM_MOUSEHWHEEL)
        return {};
    constexpr double Raste = 120;
    // One notch is 120. Fine wheels send less, so -60 becomes half a notch backwards, and the
    // division has to be in floating point.
    const double weg = Oben(wParam) / Raste;
    const bool hoch = message == WM_MOUSEWHEEL;
    return EingabeEreignis::Rad(MausId, InEinheiten(ort, skalierung), hoch ? 0 : weg, hoch ? weg : 0,
                                modifikatoren, zeit);
}

std::optional<EingabeEreignis> Zeiger(uint32_t message, const POINTER_INFO& zeiger, Point ort,
                                      double skalierung, ModifierKeys modifikatoren, int64_t zeit,
                                      float druck) {
    std::optional<EingabeArt> art = Zeigerart(message);
    if (!art)
        return {};
    // The buttons are in the order of ZeigerTasten, in the flags as in the changes, where odd ones are
    // presses.
    const auto tasten = ZeigerTasten(zeiger.pointerFlags / POINTER_FLAG_FIRSTBUTTON & 0x1F);
    // The flags above are divided before they are masked: 0x30 / 0x10 = 3, the first two buttons.
    ZeigerTasten geaendert = ZeigerTasten::Keine;
    if (const uint32_t wechsel = zeiger.ButtonChangeType) {
        // Changes count from 1, with press and release in turn for each button. For 3, (3 - 1) / 2
        // = 1 gives the second button, pressed; 4 gives the same button, released.
        geaendert = ZeigerTasten(1 << (wechsel - 1) / 2);
        if (art != EingabeArt::ZeigerVerlassen) // the button of a hovering pen comes with a move
            art = wechsel % 2 ? EingabeArt::ZeigerGedrueckt : EingabeArt::ZeigerLosgelassen;
    } else if (art == EingabeArt::ZeigerGedrueckt || art == EingabeArt::ZeigerLosgelassen) {
        // A contact that names no button acts like the left one.
        geaendert = ZeigerTasten::Links;
    }
    // Whatever isn't a pen is treated as touch.
    return EingabeEreignis::Zeiger(
        *art, zeiger.pointerId, zeiger.pointerType == PT_PEN ? ZeigerArt::Stift : ZeigerArt::Touch,
        InEinheiten(ort, skalierung), tasten, geaendert, modifikatoren, zeit, druck);
}

// Pressure counts up to 1024, so 512 gives 0.5 and larger values stay at 1. The mask tells whether
// the pen reports pressure at all; without it, contact alone decides between 0.5 and 0.
float Stiftdruck(uint32_t maske, uint32_t druck, bool kontakt) {
    constexpr uint32_t Fest = 1024;
    if (maske & PEN_MASK_PRESSURE)
        return float(std::min(druck, Fest)) / Fest;
    return kontakt ? 0.5f : 0;
}

std::optional<EingabeEreignis> Tastatur(uint32_t message, uintptr_t wParam, intptr_t lParam,
                                        ModifierKeys modifikatoren, int64_t zeit) {
    if (message != WM_KEYDOWN && message != WM_KEYUP)
        return {};
    // Bit 30 tells whether the key was down before the message. With a press that means a repeat;
    // with a release the system sets it as well.
    constexpr intptr_t SchonUnten = 1 << 30;
    return EingabeEreignis::Taste(message == WM_KEYDOWN, Taste(uint16_t(wParam), lParam), modifikatoren,
                                  (lParam & SchonUnten) != 0, zeit);
}

// Maps a virtual key code to a Key. The ranges come first, then single codes; lParam is needed
// only to tell left from right. Unknown codes give None, for which Tastatur still creates an
// event.
Key Taste(uint32_t virtuelle, intptr_t lParam) {
    constexpr intptr_t Erweitert = 1 << 24;
    constexpr int ScancodeShiftRechts = 0x36;
    // Relies on Key listing these ranges without gaps and in the system's order: 'C' is 'A' + 2
    // and so becomes the second value after Key::A. Reordering Key would break this silently.
    auto ab = [&](Key erste, uint32_t nummer) { return Key(uint8_t(erste) + (virtuelle - nummer)); };
    if (virtuelle >= '0' && virtuelle <= '9')
        return ab(Key::D0, '0');
    if (virtuelle >= 'A' && virtuelle <= 'Z')
        return ab(Key::A, 'A');
    if (virtuelle >= 0x60 && virtuelle <= 0x6F) // the number pad, in the order of Key
        return ab(Key::NumPad0, 0x60);
    if (virtuelle >= 0x70 && virtuelle <= 0x87)
        return ab(Key::F1, 0x70);
    switch (virtuelle) {
    case 0x08:
        return Key::Back;
    case 0x09:
        return Key::Tab;
    case 0x0D:
        return Key::Enter;
    case VK_SHIFT:
        // The extended bit doesn't distinguish the two Shift keys, so the scan code in bits 16 to
        // 23 has to.
        return uint8_t(lParam >> 16) == ScancodeShiftRechts ? Key::RightShift : Key::LeftShift;
    case VK_CONTROL:
        // For Control and Alt, bit 24 marks the right-hand key.
        return lParam & Erweitert ? Key::RightCtrl : Key::LeftCtrl;
    case VK_MENU:
        return lParam & Erweitert ? Key::RightAlt : Key::LeftAlt;
    // Pause together with Control arrives as 0x03, so both codes mean the same key.
    case 0x03:
    case 0x13:
        return Key::Pause;
    case 0x14:
        return Key::CapsLock;
    case 0x1B:
        return Key::Escape;
    case 0x20:
        return Key::Space;
    case 0x21:
        return Key::PageUp;
    case 0x22:
        return Key::PageDown;
    case 0x23:
        return Key::End;
    case 0x24:
        return Key::Home;
    case 0x25:
        return Key::Left;
    case 0x26:
        return Key::Up;
    case 0x27:
        return Key::Right;
    case 0x28:
        return Key::Down;
    case 0x2C:
        return Key::PrintScreen;
    case 0x2D:
        return Key::Insert;
    case 0x2E:
        return Key::Delete;
    case VK_LWIN:
        return Key::LWin;
    case VK_RWIN:
        return Key::RWin;
    case 0x5D:
        return Key::Apps;
    case 0x90:
        return Key::NumLock;
    case 0x91:
        return Key::Scroll;
    // These codes already name the side, so lParam isn't consulted.
    case 0xA0:
        return Key::LeftShift;
    case 0xA1:
        return Key::RightShift;
    case 0xA2:
        return Key::LeftCtrl;
    case 0xA3:
        return Key::RightCtrl;
    case 0xA4:
        return Key::LeftAlt;
    case 0xA5:
        return Key::RightAlt;
    // What these keys type depends on the keyboard layout, so the names stand for keys, not for
    // characters.
    case 0xBA:
        return Key::OemSemicolon;
    case 0xBB:
        return Key::OemPlus;
    case 0xBC:
        return Key::OemComma;
    case 0xBD:
        return Key::OemMinus;
    case 0xBE:
        return Key::OemPeriod;
    case 0xBF:
        return Key::OemQuestion;
    case 0xC0:
        return Key::OemTilde;
    case 0xDB:
        return Key::OemOpenBrackets;
    case 0xDC:
        return Key::OemPipe;
    case 0xDD:
        return Key::OemCloseBrackets;
    case 0xDE:
        return Key::OemQuotes;
    case 0xDF:
        return Key::Oem8;
    case 0xE2:
        return Key::OemBackslash;
    default:
        return Key::None;
    }
}

} // namespace Tervan::UI::Hosts::Windows::Uebersetzer
