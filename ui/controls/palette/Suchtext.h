#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::UI::Controls {

/// A text that is found by a few of its letters: "sp" finds "Speichern" and "Alle
/// speichern", the first one better.
class Suchtext {
public:
    Suchtext() = default;
    /// Only the start of a long text is searched.
    explicit Suchtext(std::u16string_view text);

    /// What was typed, in the form in which it is searched for.
    static std::u16string Muster(std::u16string_view getippt);
    /// The points of the best way to find the pattern's letters in their order, and where they are then: more
    /// for letters side by side and for beginnings of words. -1 where the text doesn't have them.
    int Bewerte(std::u16string_view muster, std::vector<int32_t>& stellen) const;

private:
    struct Zelle;
    bool Enthaelt(std::u16string_view muster) const;
    int Wort(size_t i) const { return wortanfang_[i] ? 8 : 0; }

    std::u16string klein_;
    std::vector<bool> wortanfang_;
};

} // namespace Tervan::UI::Controls
