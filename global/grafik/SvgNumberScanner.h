#pragma once

#include <optional>
#include <string_view>

namespace Tervan::Global::Grafik {

/// The number that begins at `ort`, which moves behind it; nothing if none does. It ends where it can't go
/// on, so "1-2" and "1.5.5" are two numbers each. Infinite if it is too large.
std::optional<double> NimmZahl(std::u16string_view text, size_t& ort);

/// Takes the numbers of an SVG attribute one by one. Between two may stand white space and commas, or
/// nothing.
class SvgNumberScanner {
public:
    explicit SvgNumberScanner(std::u16string_view text) : text_(text) {}

    static constexpr bool IsSeparator(char16_t c) {
        return c == u' ' || c == u',' || c == u'\n' || c == u'\t' || c == u'\r' || c == u'\f';
    }
    void SkipSeparators() {
        while (ort_ < text_.size() && IsSeparator(text_[ort_]))
            ort_++;
    }
    /// The next character that is no separator; 0 at the end.
    char16_t PeekNonSeparator() {
        SkipSeparators();
        return ort_ < text_.size() ? text_[ort_] : u'\0';
    }
    /// Passes the character that was peeked at.
    void Skip() { ort_++; }

    /// Raises an InvalidDataException for a number that is too large.
    std::optional<double> TryReadNumber();
    /// `what` names the place to the user.
    double ReadNumberOrThrow(std::u16string_view what);

    /// What has not been read.
    std::u16string_view Rest() const { return text_.substr(ort_); }

private:
    std::u16string_view text_;
    size_t ort_ = 0;
};

} // namespace Tervan::Global::Grafik
