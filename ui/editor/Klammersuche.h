#pragma once

#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

/// Finds the bracket that belongs to another one. Those in texts and comments don't count.
class Klammersuche {
public:
    Klammersuche(const CodeDokument& dokument, Global::Sprachen::CodeHervorhebung& hervorhebung)
        : dokument_(dokument), hervorhebung_(hervorhebung) {}

    /// The bracket before a place, or else the one behind it, with its partner; from left to right.
    std::optional<std::pair<int32_t, int32_t>> PaarBei(int32_t ort);

private:
    bool Zaehlt(int32_t zeile, int32_t spalte);
    std::optional<int32_t> Partner(int32_t ort);

    const CodeDokument& dokument_;
    Global::Sprachen::CodeHervorhebung& hervorhebung_;
    int32_t gelesen_ = -1; // the line of the sections
    std::vector<CodeAbschnitt> abschnitte_;
};

} // namespace Tervan::UI::Controls
