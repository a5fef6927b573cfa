#pragma once

#include "basis/objekte/Objekt.h"

#include <cstdint>
#include <string>

namespace Tervan::UI::Eingabe {
class TextInputEventArgs;
}

namespace Tervan::UI::Controls {

class ItemsControl;

/// Letters typed in quick succession lead to the item that begins like that; the same one again and again to
/// the next one with it.
class Tippsuche {
public:
    /// The item to go to, looked for from `bezug` on and then from the start; -1 for none. At most so many
    /// are read.
    int32_t Finde(const Eingabe::TextInputEventArgs& e, const ItemsControl& liste, int32_t bezug,
                  int32_t hoechstens);

    /// The letters that belong together, with the last one.
    const std::u16string& Getippt() const { return gesucht_; }

    /// Whether a space typed then belongs to the letters before it: something goes on like that.
    bool GehtWeiterMitLeerzeichen(int64_t zeit, const ItemsControl& liste, int32_t hoechstens) const;

private:
    static constexpr int64_t Pause = 1000;
    bool Laeuft(int64_t zeit) const { return !gesucht_.empty() && zeit >= zeit_ && zeit - zeit_ <= Pause; }
    void Merke(const ItemsControl& liste, int32_t ort);
    bool StehtNochBei(const ItemsControl& liste, int32_t ort) const;

    std::u16string gesucht_;
    int64_t zeit_ = 0;
    int32_t ort_ = -1;        // where they have led
    Schwach<Objekt> element_; // what stands there, and may move
};

} // namespace Tervan::UI::Controls
