#include "ui/media/schrift/Ersatzkette.h"

#include "basis/text/Unicode.h"
#include "global/text/Zeichendaten.h"

namespace Tervan::UI::Media {

namespace {

// clang-format off
constexpr char32_t Emoji[][2] = {
    {0x231A, 0x231B}, {0x23E9, 0x23EC}, {0x23F0, 0x23F0}, {0x23F3, 0x23F3}, {0x25FD, 0x25FE}, {0x2614, 0x2615},
    {0x2648, 0x2653}, {0x267F, 0x267F}, {0x2693, 0x2693}, {0x26A1, 0x26A1}, {0x26AA, 0x26AB}, {0x26BD, 0x26BE},
    {0x26C4, 0x26C5}, {0x26CE, 0x26CE}, {0x26D4, 0x26D4}, {0x26EA, 0x26EA}, {0x26F2, 0x26F3}, {0x26F5, 0x26F5},
    {0x26FA, 0x26FA}, {0x26FD, 0x26FD}, {0x2705, 0x2705}, {0x270A, 0x270B}, {0x2728, 0x2728}, {0x274C, 0x274C},
    {0x274E, 0x274E}, {0x2753, 0x2755}, {0x2757, 0x2757}, {0x2795, 0x2797}, {0x27B0, 0x27B0}, {0x27BF, 0x27BF},
    {0x2B1B, 0x2B1C}, {0x2B50, 0x2B50}, {0x2B55, 0x2B55}, {0x1F004, 0x1F004}, {0x1F0CF, 0x1F0CF},
    {0x1F18E, 0x1F18E}, {0x1F191, 0x1F19A}, {0x1F1E6, 0x1F1FF}, {0x1F201, 0x1F201}, {0x1F21A, 0x1F21A},
    {0x1F22F, 0x1F22F}, {0x1F232, 0x1F236}, {0x1F238, 0x1F23A}, {0x1F250, 0x1F251}, {0x1F300, 0x1F64F},
    {0x1F680, 0x1F6FF}, {0x1F7E0, 0x1F7EB}, {0x1F7F0, 0x1F7F0}, {0x1F900, 0x1F9FF}, {0x1FA70, 0x1FAFF},
};
// clang-format on

/// Characters that mostly are in the same fonts: those of a script; signs of all scripts by their
/// neighbourhood.
uint32_t Gruppe(char32_t zeichen) {
    using Global::Text::Script;
    const Script schrift = Global::Text::ScriptTable::Of(zeichen);
    const bool hatSchrift =
        schrift != Script::Common && schrift != Script::Inherited && schrift != Script::Unknown;
    return hatSchrift ? uint32_t(schrift) : 0x100 + (zeichen >> 8);
}

} // namespace

bool Ersatzkette::IstEmojiDarstellung(char32_t zeichen) {
    auto bereich = std::lower_bound(std::begin(Emoji), std::end(Emoji), zeichen,
                                    [](auto& b, char32_t c) { return b[1] < c; });
    return bereich != std::end(Emoji) && zeichen >= (*bereich)[0];
}

Ersatzkette::Ersatzkette(std::vector<Glied> glieder, Suche suche) : suche_(std::move(suche)) {
    for (auto& glied : glieder) {
        auto& platz = glieder_.emplace_back();
        platz.Hole = std::move(glied.Hole);
        platz.Schrift = std::move(glied.Schrift);
        platz.Da = platz.Schrift != nullptr;
    }
}

const Ref<Schrift>* Ersatzkette::Finde(Platz& platz, char32_t zeichen) const {
    if (!platz.Da.load(std::memory_order_acquire)) {
        std::lock_guard halter(sperre_);
        if (!platz.Schrift && !(platz.Schrift = platz.Hole(zeichen)))
            return nullptr;
        platz.Da.store(true, std::memory_order_release);
    }
    return platz.Schrift->KannZeichnen(zeichen) ? &platz.Schrift : nullptr;
}

const Ref<Schrift>& Ersatzkette::Fuer(char32_t zeichen, const Ref<Schrift>& gewaehlt,
                                      Zeichendarstellung darstellung) const {
    bool farbig = darstellung == Zeichendarstellung::AlsEmoji ||
                  (darstellung == Zeichendarstellung::NachZeichen && IstEmojiDarstellung(zeichen));
    if (farbig && !gewaehlt->IstFarbig())
        for (auto& glied : glieder_)
            if (auto* schrift = Finde(glied, zeichen); schrift && (*schrift)->IstFarbig())
                return *schrift;
    if (gewaehlt->KannZeichnen(zeichen))
        return gewaehlt;
    for (auto& glied : glieder_)
        if (auto* schrift = Finde(glied, zeichen))
            return *schrift;
    return suche_ && KategorieVon(zeichen) != Kategorie::Cn ? Aushilfe(zeichen, gewaehlt) : gewaehlt;
}

bool Ersatzkette::KannAlles(const Schrift& schrift, std::u32string_view wort) {
    return std::all_of(wort.begin(), wort.end(), [&](char32_t zeichen) {
        return schrift.KannZeichnen(zeichen) || Global::Text::Zeichenart::Von(zeichen).IstUnsichtbar();
    });
}

const Ref<Schrift>* Ersatzkette::FuerWort(std::u32string_view wort, const Ref<Schrift>& gewaehlt) const {
    // Whoever has the rarest of its letters mostly has them all.
    const Ref<Schrift>* vorige = &gewaehlt;
    for (char32_t zeichen : wort) {
        if ((*vorige)->KannZeichnen(zeichen))
            continue;
        auto& schrift = Fuer(zeichen, gewaehlt);
        if (KannAlles(*schrift, wort))
            return &schrift;
        vorige = &schrift;
    }
    for (auto& glied : glieder_)
        if (auto* schrift = Finde(glied, wort[0]); schrift && KannAlles(**schrift, wort))
            return schrift;
    return nullptr;
}

const Ref<Schrift>& Ersatzkette::Aushilfe(char32_t zeichen, const Ref<Schrift>& gewaehlt) const {
    constexpr size_t hoechstens = 4; // a rare sign that nobody has must not cost the others their face
    std::lock_guard halter(sperre_);
    auto& funde = funde_[Gruppe(zeichen)];
    for (auto& fund : funde)
        if (fund.Schrift && fund.Schrift->KannZeichnen(zeichen))
            return fund.Schrift;
        else if (fund.Zeichen == zeichen)
            return gewaehlt;
    if (funde.size() == hoechstens)
        return gewaehlt;
    auto schrift = suche_(zeichen);
    if (!schrift)
        return gewaehlt;
    auto& fund = funde.emplace_back(Fund{zeichen, *schrift});
    return fund.Schrift ? fund.Schrift : gewaehlt;
}

} // namespace Tervan::UI::Media
