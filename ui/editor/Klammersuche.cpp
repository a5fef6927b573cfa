#include "ui/editor/Klammersuche.h"

#include <algorithm>

namespace Tervan::UI::Controls {

namespace {

constexpr std::u16string_view Klammern = u"()[]{}";
constexpr int32_t Reichweite = 2000; // lines

} // namespace

bool Klammersuche::Zaehlt(int32_t zeile, int32_t spalte) {
    if (gelesen_ != zeile) {
        hervorhebung_.Abschnitte(dokument_, zeile, abschnitte_);
        gelesen_ = zeile;
    }
    auto a = std::ranges::upper_bound(abschnitte_, spalte, {}, [](auto& x) { return x.Anfang + x.Laenge; });
    return a == abschnitte_.end() || a->Anfang > spalte ||
           (a->Art != CodeArt::Bezeichner && a->Art != CodeArt::Zeichenkette && a->Art != CodeArt::Kommentar);
}

std::optional<std::pair<int32_t, int32_t>> Klammersuche::PaarBei(int32_t ort) {
    for (int32_t hier : {ort - 1, ort}) {
        if (hier < 0 || hier >= dokument_.Laenge() ||
            Klammern.find(dokument_.Puffer()[hier]) == Klammern.npos)
            continue;
        const auto [zeile, spalte] = dokument_.Position(hier);
        if (!Zaehlt(zeile, spalte))
            continue;
        if (const auto andere = Partner(hier))
            return std::pair(std::min(hier, *andere), std::max(hier, *andere));
        return {};
    }
    return {};
}

std::optional<int32_t> Klammersuche::Partner(int32_t ort) {
    const size_t art = Klammern.find(dokument_.Puffer()[ort]);
    const bool vorwaerts = art % 2 == 0;
    const char16_t eigene = Klammern[art], andere = Klammern[art ^ 1];
    const char16_t beide[] = {eigene, andere, 0};
    const auto [erste, anfang] = dokument_.Position(ort);
    const int32_t letzte = vorwaerts ? std::min(erste + Reichweite, dokument_.Zeilenzahl() - 1)
                                     : std::max(erste - Reichweite, 0);
    int32_t tiefe = 0;
    for (int32_t zeile = erste;; zeile += vorwaerts ? 1 : -1) {
        // Only lines with such brackets are read by the language.
        Zeichenfeld ablage;
        const auto text =
            dokument_.Puffer().Teil(dokument_.Anfang(zeile), dokument_.ZeilenEnde(zeile), ablage);
        auto naechste = [&](size_t ab) {
            return vorwaerts ? text.find_first_of(beide, ab) : text.find_last_of(beide, ab);
        };
        size_t i = zeile == erste ? naechste(size_t(anfang)) : naechste(vorwaerts ? 0 : text.npos);
        while (i != text.npos) {
            if (Zaehlt(zeile, int32_t(i))) {
                tiefe += text[i] == eigene ? 1 : -1;
                if (tiefe == 0)
                    return dokument_.Anfang(zeile) + int32_t(i);
            }
            if (!vorwaerts && i == 0)
                break;
            i = naechste(vorwaerts ? i + 1 : i - 1);
        }
        if (zeile == letzte)
            return {};
    }
}

std::optional<std::pair<int32_t, int32_t>>
Klammerpaar::Bei(int32_t ort, const CodeDokument& dokument,
                 Global::Sprachen::CodeHervorhebung& hervorhebung) {
    const int64_t version = dokument.Puffer().Version();
    if (version_ != version || ort_ != ort) {
        paar_ = Klammersuche(dokument, hervorhebung).PaarBei(ort);
        version_ = version;
        ort_ = ort;
    }
    return paar_;
}

} // namespace Tervan::UI::Controls
