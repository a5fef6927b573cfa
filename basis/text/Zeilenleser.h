#pragma once

#include "basis/prozesse/Strom.h"

#include <functional>
#include <string>

namespace Tervan {

/// Makes lines of the output of programs, which may come in any pieces and never end. Lines end in LF, CR or
/// both; what is longer than a line may be ends in "…".
class Zeilenleser {
public:
    static constexpr size_t MaxZeichen = 16'384;
    using Behandler = std::function<void(std::u16string_view zeile)>;

    explicit Zeilenleser(Behandler behandler) : behandler_(std::move(behandler)) {}

    /// The next piece, in UTF-8. Characters may be cut at its ends.
    void Nimm(std::string_view bytes);
    /// What has no line end yet is the last line.
    void Ende();

    /// Reads until the stream ends or is closed.
    static void LiesAlles(Strom& strom, Behandler behandler);

private:
    void Lies(std::u16string_view text);
    void Haenge(std::u16string_view text);
    void Melde();

    Behandler behandler_;
    std::string rest_; // the beginning of a character
    std::u16string zeile_;
    bool nachCr_ = false;
    bool gekuerzt_ = false;
};

} // namespace Tervan
