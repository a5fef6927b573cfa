#include "global/sprachen/CodeErsetzung.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::Global::Sprachen {
namespace {

/// Where only one half of a surrogate pair changes, the other one comes in, too. False when it would stand
/// alone.
bool NimmGanzePaare(CodeErsetzung& e, std::u16string_view text) {
    const bool vorn = IstImPaar(text, static_cast<size_t>(e.Von)),
               hinten = IstImPaar(text, static_cast<size_t>(e.Bis));
    if (vorn)
        e.Text.insert(0, 1, text[static_cast<size_t>(--e.Von)]);
    if (hinten)
        e.Text += text[static_cast<size_t>(e.Bis++)];
    return (!vorn || IstImPaar(e.Text, 1)) && (!hinten || IstImPaar(e.Text, e.Text.size() - 1));
}

} // namespace

std::optional<CodeErsetzung> Fasse(std::u16string_view text, std::vector<CodeErsetzung> ersetzungen,
                                   int64_t hoechstens) {
    std::ranges::stable_sort(ersetzungen,
                             [](auto& a, auto& b) { return a.Von != b.Von ? a.Von < b.Von : a.Bis < b.Bis; });
    auto laenge = static_cast<int64_t>(text.size());
    int32_t ende = 0;
    for (auto& e : ersetzungen) {
        if (e.Von < ende || e.Bis < e.Von || e.Bis > static_cast<int64_t>(text.size()))
            return {};
        if (!NimmGanzePaare(e, text) || e.Von < ende)
            return {};
        laenge += static_cast<int64_t>(e.Text.size()) - (e.Bis - e.Von);
        ende = e.Bis;
    }
    if (laenge > hoechstens)
        return {};

    CodeErsetzung alle{ersetzungen.empty() ? 0 : ersetzungen.front().Von, ende, {}};
    int32_t bisher = alle.Von;
    alle.Text.reserve(static_cast<size_t>(laenge) + static_cast<size_t>(alle.Bis - alle.Von) - text.size());
    for (auto& [von, bis, neu] : ersetzungen) {
        alle.Text += text.substr(static_cast<size_t>(bisher), static_cast<size_t>(von - bisher));
        alle.Text += neu;
        bisher = bis;
    }
    return alle;
}

int32_t Verschiebe(int32_t ort, const std::vector<CodeErsetzung>& ersetzungen) {
    int64_t neu = ort;
    for (auto& [von, bis, text] : ersetzungen) {
        auto laenge = static_cast<int64_t>(text.size());
        if (bis <= ort && (von < ort || bis > von))
            neu += laenge - (bis - von);
        else if (von < ort)
            neu += std::min<int64_t>(laenge - (ort - von), 0);
    }
    return static_cast<int32_t>(neu);
}

} // namespace Tervan::Global::Sprachen
