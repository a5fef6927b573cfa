#pragma once

#include "larix/server/Kontextleser.h"

#include <string>

namespace Tervan::UI::Larix::Sprachserver {

/// Makes well-formed what somebody is typing. What stands before the cursor stays at its place.
class Reparatur {
public:
    /// With the complete attributes of the tag under the cursor, and without all others that are half
    /// written. Where what follows can't be mended, it can be left out.
    static std::u16string Repariere(std::u16string_view text, std::span<const Stueck> stuecke,
                                    const Kontext& kontext, size_t offset, bool mitRest = true);
    /// The whole text with spaces in place of half attributes and of all tags that have no partner or no end,
    /// so that the rest is well-formed and stays where it is.
    static std::u16string OhneHalbes(std::u16string_view text, std::span<const Stueck> stuecke);
    /// Puts spaces in place of what a reader doesn't take there: an attribute, a tag, a comment or a
    /// character of the text. False when that changes nothing.
    static bool LoescheAn(std::u16string& text, size_t ort);
    /// Before an entity that the cursor is still in.
    static size_t OhneHalbeEntitaet(std::u16string_view text, size_t offset);
};

} // namespace Tervan::UI::Larix::Sprachserver
