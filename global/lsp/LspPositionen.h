#pragma once

#include "global/lsp/Lsp.h"

/// Between offsets in a text and its lines, which end in CR LF, LF or CR. Whatever lies beyond counts as the
/// nearest place that there is.
namespace Tervan::Global::Lsp::LspPositionen {

size_t Index(std::u16string_view text, Position position);
Position PositionVon(std::u16string_view text, size_t index);
Range Bereich(std::u16string_view text, size_t start, size_t ende);

/// Where the line that `ab` lies in ends, before its break.
size_t ZeilenEnde(std::u16string_view text, size_t ab);

} // namespace Tervan::Global::Lsp::LspPositionen
