#pragma once

#include "ui/editor/CodeHinweise.h"
#include "ui/editor/Zeilenablage.h"

namespace Tervan::UI::Controls {

/// The signs beside the lines of a text. They move with their lines, go with them, and come back with them.
class Zeilenmarken {
public:
    const std::vector<CodeZeilenmarke>& Alle() const { return marken_; }
    void Setze(std::vector<CodeZeilenmarke> marken);
    void Folge(const CodeZeilenVerschiebung& verschiebung);

private:
    std::vector<CodeZeilenmarke> marken_;
    Zeilenablage<CodeZeilenmarke> fruehere_;
};

} // namespace Tervan::UI::Controls
