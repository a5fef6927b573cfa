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

/// The brackets at a place, looked for once.
class Klammerpaar {
public:
    std::optional<std::pair<int32_t, int32_t>> Bei(int32_t ort, const CodeDokument& dokument,
                                                   Global::Sprachen::CodeHervorhebung& hervorhebung);
    /// The colours have changed, or it is another text.
    void Vergiss() { version_ = -1; }

private:
    int64_t version_ = -1; // of the text
    int32_t ort_ = -1;
    std::optional<std::pair<int32_t, int32_t>> paar_;
};

} // namespace Tervan::UI::Controls
