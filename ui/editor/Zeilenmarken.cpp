#include "ui/editor/Zeilenmarken.h"

#include <algorithm>

namespace Tervan::UI::Controls {

void Zeilenmarken::Setze(std::vector<CodeZeilenmarke> marken) {
    std::erase_if(marken, [](auto& m) { return m.Zeile < 0; });
    marken_ = std::move(marken);
    fruehere_.Leere();
}

void Zeilenmarken::Folge(const CodeZeilenVerschiebung& v) {
    auto zurueck = fruehere_.Hole(v);
    std::erase_if(marken_, [&](auto& marke) {
        const int32_t neue = v.Neue(marke.Zeile);
        if (neue < 0)
            fruehere_.Lege(marke, v);
        marke.Zeile = neue;
        return neue < 0;
    });
    std::ranges::move(zurueck, std::back_inserter(marken_));
}

} // namespace Tervan::UI::Controls
