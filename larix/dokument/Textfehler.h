#pragma once

#include <cstddef>
#include <string>

namespace Tervan::UI::Larix {

/// What is wrong with a text, and at which offset.
struct Textfehler {
    size_t Stelle = 0;
    std::u16string Text;
};

} // namespace Tervan::UI::Larix
