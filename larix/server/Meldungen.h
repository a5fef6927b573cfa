#pragma once

#include "larix/server/Analysator.h"

namespace Tervan::UI::Larix::Sprachserver {

/// What is wrong with a document, as the client shows it.
class Meldungen {
public:
    static std::vector<Lsp::Diagnostic> Von(const DokumentAnalyse& analyse);
    static constexpr size_t Hoechstens = 1000;
};

} // namespace Tervan::UI::Larix::Sprachserver
