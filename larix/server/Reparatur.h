#pragma once

#include "larix/server/Kontextleser.h"

#include <string>

namespace Tervan::UI::Larix::Sprachserver {

/// Makes well-formed what somebody is typing: what stands before the cursor, with everything closed.
class Reparatur {
public:
    static std::u16string Repariere(std::u16string_view text, const Kontext& kontext, size_t offset);
    /// Before an entity that the cursor is still in.
    static size_t OhneHalbeEntitaet(std::u16string_view text, size_t offset);
};

} // namespace Tervan::UI::Larix::Sprachserver
