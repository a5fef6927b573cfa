#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan::UI::Media {

/// Takes the numbers of a list such as "1, 2 3" one by one. Between two stands
/// white space or one comma.
///
///     while (auto zahl = leser.Naechste())
///         …
///     if (!leser.Fehler().empty())
///         …
class Zahlenleser {
public:
    explicit Zahlenleser(std::u16string_view text) : text_(text) {}

    /// Nothing at the end of the list, and from the first fault on.
    std::optional<double> Naechste();
    /// What is wrong with the text; empty as long as nothing is.
    const std::u16string& Fehler() const { return fehler_; }
    /// Where the next number stands, counted from 1.
    size_t Stelle() const { return ort_ + 1; }

private:
    void UeberspringeLeerraum();
    bool IstKomma() const { return ort_ < text_.size() && text_[ort_] == u','; }

    std::u16string_view text_;
    size_t ort_ = 0;
    std::u16string fehler_;
};

} // namespace Tervan::UI::Media
