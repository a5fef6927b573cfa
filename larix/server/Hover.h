#pragma once

#include "global/lsp/LspServer.h"
#include "larix/server/Analysator.h"

namespace Tervan::UI::Larix::Sprachserver {

/// What is known of the name under the cursor, with its documentation.
class Hover {
public:
    static std::optional<Lsp::Hover> An(const Sicht& sicht);

private:
    static std::u16string Text(const Fund& fund);
    static std::u16string Block(std::u16string text);
    static std::u16string Kommentar(const CSharp::ISymbol& symbol);
};

} // namespace Tervan::UI::Larix::Sprachserver
