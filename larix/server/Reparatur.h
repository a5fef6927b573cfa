#pragma once

#include "larix/server/Kontextleser.h"

#include <string>

namespace Tervan::UI::Larix::Sprachserver {

/// Makes well-formed what somebody is typing: what stands before the cursor, with everything closed.
class Reparatur {
public:
    static std::u16string Repariere(std::u16string_view text, const Kontext& kontext, size_t offset);
    /// The whole text with spaces in place of all tags that have no partner or no end, so that the rest is
    /// well-formed and stays where it is.
    static std::u16string OhneHalbes(std::u16string_view text, std::span<const Stueck> stuecke);
    /// Before an entity that the cursor is still in.
    static size_t OhneHalbeEntitaet(std::u16string_view text, size_t offset);
};

} // namespace Tervan::UI::Larix::Sprachserver
