#pragma once

#include "ui/text/Verweisflaeche.h"

namespace Tervan::UI::Controls {

class TextBlock;

/// The areas over the links of a text block. Where the text is laid out anew, those of the
/// same links stay, and with them the focus and a pointer that holds one.
class Verweisflaechen {
public:
    explicit Verweisflaechen(TextBlock& block) : block_(block) {}

    /// Without a layout there are no areas.
    void Ordne(const Inlinetext& text, const Ref<Media::TextLayout>& layout, Size groesse);
    void VerweisGeaendert(Hyperlink& verweis, const Inlinetext& text);
    void InlinesGeaendert() { zuVieleGemeldet_ = false; }

    std::span<const Ref<Verweisflaeche>> Alle() const { return flaechen_; }

private:
    using Liste = std::vector<Ref<Verweisflaeche>>;
    Ref<Verweisflaeche> Nimm(Liste& alte, Hyperlink& verweis) const;
    void Entferne(Liste flaechen);
    void Stelle();
    void MeldeZuViele();

    TextBlock& block_; // owns this
    Liste flaechen_;   // in the order of the text
    Ref<Media::TextLayout> layout_;
    Size groesse_;
    bool zuVieleGemeldet_ = false;
};

} // namespace Tervan::UI::Controls
