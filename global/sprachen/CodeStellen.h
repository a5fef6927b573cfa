#pragma once

#include "global/sprachen/Zeilentafel.h"

#include <span>
#include <vector>

namespace Tervan::Global::Sprachen {

/// A part of the old text that has been replaced.
struct CodeStelle {
    int32_t Von, AltLaenge, NeuLaenge;
    int32_t Versatz = 0;     // in the new text it begins so much further on
    int32_t ZeilenDelta = 0; // so many lines have come in here
};

/// All that one change has replaced, in the order of the text. What lies between them is as it was.
class CodeStellen {
public:
    CodeStellen() = default;
    explicit CodeStellen(const CodeAenderung& a) { Fuege(a.Von, a.AltLaenge, a.NeuLaenge); }
    /// Behind the last, or joined with it when they touch.
    void Fuege(int32_t von, int32_t altLaenge, int32_t neuLaenge);
    /// Of the change that takes this one back.
    CodeStellen Umkehrung() const;
    /// Whether a change from `von` to `bis` can have replaced just these.
    bool Passen(int32_t von, int32_t bis, size_t neuLaenge) const;

    // Where something lies in the new text that began, or ended, at a place of the old one. It takes in what
    // has replaced a part of it, and nothing that was inserted in front of it or behind.
    int32_t Anfang(int32_t ort) const;
    int32_t Ende(int32_t ort) const;

    size_t size() const { return stellen_.size(); }
    auto begin() const { return stellen_.begin(); }
    auto end() const { return stellen_.end(); }
    auto begin() { return stellen_.begin(); }
    auto end() { return stellen_.end(); }

private:
    std::vector<CodeStelle> stellen_;
};

} // namespace Tervan::Global::Sprachen
