#include "plattform/win32/Eingabefolge.h"

#include "plattform/win32/Tastatur.h"

namespace Tervan::Win32 {

bool Eingabefolge::Nimm(MSG& msg) {
    if (wartende_.empty())
        return false;
    Eingabe eingabe = std::move(wartende_.front());
    wartende_.pop_front();
    msg = eingabe.Nachricht;
    umschalter_ = eingabe.Umschalter;
    text_ = std::move(eingabe.Text);
    zeiger_ = eingabe.Zeiger;
    return true;
}

void Eingabefolge::Uebersetze(const MSG& msg) {
    if (msg.message != WM_KEYDOWN)
        return;
    for (auto c = text_.rbegin(); c != text_.rend(); ++c)
        wartende_.push_front({{msg.hwnd, WM_CHAR, *c, msg.lParam}, umschalter_});
    text_.clear();
}

void Eingabefolge::Vergiss(HWND hwnd) {
    std::erase_if(wartende_, [&](const Eingabe& e) { return e.Nachricht.hwnd == hwnd; });
}

int16_t Eingabefolge::Tastenzustand(int taste) const {
    constexpr int16_t Unten = -0x8000;
    switch (taste) {
    case VK_SHIFT:
        return umschalter_ & Tastatur::Shift ? Unten : 0;
    case VK_CONTROL:
        return umschalter_ & Tastatur::Control ? Unten : 0;
    case VK_MENU:
        return umschalter_ & Tastatur::Alt ? Unten : 0;
    case VK_LWIN: // the display doesn't tell the two apart
    case VK_RWIN:
        return umschalter_ & Tastatur::Windows ? Unten : 0;
    default:
        return 0;
    }
}

} // namespace Tervan::Win32
