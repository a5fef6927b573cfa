#pragma once

#include "global/lsp/Lsp.h"
#include "global/sprachen/CodeHervorhebung.h"

/// From the semantic tokens of a language server to the colours of the editor.
namespace Tervan::Studio::Farbtabelle {

/// `daten` holds five numbers for each token. Kinds that the editor has no colour for are left out.
std::vector<Global::Sprachen::CodeFarbAbschnitt> Abschnitte(std::u16string_view text,
                                                            std::span<const int32_t> daten,
                                                            const Global::Lsp::SemanticTokensLegend& legende);

} // namespace Tervan::Studio::Farbtabelle
