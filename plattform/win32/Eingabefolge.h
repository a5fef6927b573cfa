#pragma once

#include "plattform/win32/Win32.h"

#include <deque>
#include <string>

namespace Tervan::Win32 {

/// What the user does, in its order, with what was held at each moment.
class Eingabefolge {
public:
    struct Eingabe {
        MSG Nachricht;
        uint8_t Umschalter;
        std::u16string Text{}; // that the key types
        POINTER_PEN_INFO Zeiger{};
    };
    void Reihe(Eingabe eingabe) { wartende_.push_back(std::move(eingabe)); }
    bool IstLeer() const { return wartende_.empty(); }
    bool Nimm(MSG& msg);
    /// Puts the characters of the key just taken right behind it.
    void Uebersetze(const MSG& msg);
    /// The window goes.
    void Vergiss(HWND hwnd);

    // As of the message just taken ------------------------------------------------------------

    uint8_t Umschalter() const { return umschalter_; }
    /// As of the last one that waits.
    uint8_t Kommende() const { return wartende_.empty() ? umschalter_ : wartende_.back().Umschalter; }
    /// No message has told of them.
    void SetzeUmschalter(uint8_t umschalter) { umschalter_ = umschalter; }
    int16_t Tastenzustand(int taste) const;
    /// What the key types, or the input method writes.
    const std::u16string& Text() const { return text_; }
    const POINTER_PEN_INFO& Zeiger() const { return zeiger_; }

private:
    std::deque<Eingabe> wartende_;
    std::u16string text_;
    uint8_t umschalter_ = 0;
    POINTER_PEN_INFO zeiger_{};
};

} // namespace Tervan::Win32
