#pragma once

#include "larix/server/Analysator.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Where the name under the cursor is declared: in this document, in another one, or in C#.
class Definition {
public:
    static std::vector<Lsp::Location> Suche(const Sicht& sicht, const Dokumentablage& dokumente);

private:
    static std::optional<Lsp::Location> SchluesselIn(const std::u16string& pfad, const std::u16string& text,
                                                     std::u16string_view schluessel);
};

} // namespace Tervan::UI::Larix::Sprachserver
