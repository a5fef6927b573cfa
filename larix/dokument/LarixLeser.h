#pragma once

#include "larix/dokument/Dokument.h"

namespace Tervan::UI::Larix {

class LarixLeser {
public:
    /// Reads any text. What is wrong with it stands in the document; the first fault ends the reading.
    static Dokument Lies(std::u16string pfad, std::u16string text);
};

} // namespace Tervan::UI::Larix
