#pragma once

#include <cstdint>

namespace Tervan::UI::Hosts::Windows {

/// Joins the halves of characters that arrive in two messages.
class Zeichenpuffer {
public:
    /// Takes one UTF-16 unit. Answers how many characters it completes; a broken pair gives U+FFFD.
    int Nimm(char16_t einheit, char32_t& erstes, char32_t& zweites);

private:
    char16_t hohe_ = 0; // waits for its other half
};

} // namespace Tervan::UI::Hosts::Windows
