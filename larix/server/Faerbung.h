#pragma once

#include "global/lsp/Lsp.h"
#include "larix/server/Analysator.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Colours by meaning: what the translator has found, and what the markup shows by itself.
class Faerbung {
public:
    static const Lsp::SemanticTokensLegend& Legende();
    /// As the protocol sends it, five numbers for each token.
    static std::vector<int32_t> Kodiere(const Schnappschuss& stand, const Fundbuch& funde);
};

} // namespace Tervan::UI::Larix::Sprachserver
