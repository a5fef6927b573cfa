#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// What can be folded in an SQL text: blocks, parentheses, comments and marked regions; outer ranges first.
std::vector<CodeFaltbereich> SqlFaltbereiche(const ICodeSprache& sprache, std::u16string_view text);

} // namespace Tervan::Global::Sprachen
