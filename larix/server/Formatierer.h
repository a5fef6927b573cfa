#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "larix/server/Schnappschuss.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Indents a well-formed document anew and removes white space at the ends of lines. Everything else stays
/// as it is: breaks, the order of attributes, the inside of comments and of values in several lines.
class Formatierer {
public:
    /// No edits for what is not well-formed.
    static std::vector<Lsp::TextEdit> Formatiere(const Schnappschuss& stand, Lsp::FormattingOptions optionen,
                                                 const CancellationToken& abbruch);
};

} // namespace Tervan::UI::Larix::Sprachserver
