#include "ui/editor/CodeHinweise.h"

#include <algorithm>

namespace Tervan::UI::Controls {

void Diagnoseliste::Setze(std::span<const CodeDiagnose> diagnosen, int32_t textlaenge) {
    constexpr size_t hoechstens = 10'000;
    diagnosen_.clear();
    laengste_ = 0;
    for (auto& d : diagnosen.first(std::min(diagnosen.size(), hoechstens))) {
        const int32_t von = std::clamp(d.Anfang, 0, textlaenge);
        const auto bis =
            int32_t(std::clamp<int64_t>(int64_t(d.Anfang) + std::max(d.Laenge, 0), von, textlaenge));
        diagnosen_.push_back({von, bis - von, d.Schwere, d.Meldung});
        laengste_ = std::max(laengste_, bis - von);
    }
    std::ranges::stable_sort(diagnosen_, {}, &CodeDiagnose::Anfang);
}

void Diagnoseliste::Folge(const CodeStellen& stellen) {
    // All that end before the change stay as they are.
    const int32_t erste = stellen.begin()->Von - laengste_;
    auto d = std::ranges::lower_bound(diagnosen_, erste, {}, &CodeDiagnose::Anfang);
    for (; d != diagnosen_.end(); ++d) {
        const int32_t ende = stellen.Ende(d->Anfang + d->Laenge);
        d->Anfang = stellen.Anfang(d->Anfang);
        d->Laenge = std::max(ende - d->Anfang, 0);
        laengste_ = std::max(laengste_, d->Laenge);
    }
}

std::span<const CodeDiagnose> Diagnoseliste::Zwischen(int32_t von, int32_t bis) const {
    const auto erste = std::ranges::lower_bound(diagnosen_, von - laengste_, {}, &CodeDiagnose::Anfang);
    const auto ende = std::ranges::upper_bound(diagnosen_, bis, {}, &CodeDiagnose::Anfang);
    return {diagnosen_.data() + (erste - diagnosen_.begin()), size_t(std::max<ptrdiff_t>(ende - erste, 0))};
}

std::vector<CodeDiagnose> Diagnoseliste::Bei(int32_t ort) const {
    std::vector<CodeDiagnose> hier;
    for (auto& d : Zwischen(ort, ort))
        if (ort < d.Anfang + d.Laenge || (d.Laenge == 0 && d.Anfang == ort))
            hier.push_back(d);
    return hier;
}

std::optional<CodeSchwere> Diagnoseliste::Schwerste(int32_t von, int32_t bis) const {
    std::optional<CodeSchwere> schwerste;
    for (auto& d : Zwischen(von, bis))
        if (d.Anfang >= von)
            schwerste = std::max(schwerste, std::optional(d.Schwere));
    return schwerste;
}

const CodeDiagnose* Diagnoseliste::Naechste(int32_t ort, bool rueckwaerts) const {
    if (diagnosen_.empty())
        return nullptr;
    if (rueckwaerts) {
        const auto d = std::ranges::lower_bound(diagnosen_, ort, {}, &CodeDiagnose::Anfang);
        return d == diagnosen_.begin() ? &diagnosen_.back() : &*(d - 1);
    }
    const auto d = std::ranges::upper_bound(diagnosen_, ort, {}, &CodeDiagnose::Anfang);
    return d == diagnosen_.end() ? &diagnosen_.front() : &*d;
}

} // namespace Tervan::UI::Controls
