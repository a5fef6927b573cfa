/*
 * Reads the ligatures of chosen features into lists keyed by their first glyph, and later replaces
 * matching stretches of a glyph sequence by them. The constructor reads first and sorts
 * afterwards, because the search takes the first ligature that fits and relies on the longest
 * standing in front. Apply turns each glyph into a run of length 1 and merges runs in place, so
 * every result still knows which of the given glyphs it covers.
 */
#include "global/fonts/GlyphSubstitution.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/LayoutTable.h"
#include "global/fonts/TrueTypeFont.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::U16;

namespace {

constexpr size_t HoechstensGlyphen = 100'000;
constexpr Tag Vorgabe[] = {"liga"};

} // namespace

GlyphSubstitution::GlyphSubstitution(const TrueTypeFont& font) : GlyphSubstitution(font, Vorgabe) {}

GlyphSubstitution::GlyphSubstitution(const TrueTypeFont& font, std::span<const Tag> features) {
    auto tabelle = LayoutTable::Parse(font, "GSUB");
    if (!tabelle)
        return;
    // Whatever was read before a fault stays.
    Arbeitsvorrat vorrat(HoechstensGlyphen);
    Sammler().Versuche([&] {
        for (size_t index : tabelle->LookupsOf(features)) {
            auto& lookup = tabelle->Lookups()[index];
            if (lookup.Type != 4)
                continue;
            for (size_t ort : lookup.SubOffsets)
                LiesLigaturen(font.Bytes(), ort, vorrat);
        }
    });
    // Outside the attempt above, so that lists cut short by a fault are sorted too. The sort is
    // stable: ligatures of equal length keep the font's order. No list is empty, since one comes
    // into being only with its first ligature.
    for (auto& [erste, ligaturen] : ligaturen_) {
        std::stable_sort(ligaturen.begin(), ligaturen.end(),
                         [](auto& a, auto& b) { return a.Components.size() > b.Components.size(); });
        laengste_ = std::max(laengste_, ligaturen.front().Components.size());
    }
}

void GlyphSubstitution::LiesLigaturen(std::span<const uint8_t> daten, size_t ort, Arbeitsvorrat& vorrat) {
    if (U16(daten, ort) != 1)
        return;
    int mengen = U16(daten, ort + 4);
    FuerAbgedeckte(daten, ort + U16(daten, ort + 2), [&](int erste, int index) {
        vorrat.Nimm();
        if (index >= mengen)
            return;
        size_t menge = ort + U16(daten, ort + 6 + 2 * size_t(index));
        size_t anzahl = U16(daten, menge);
        for (size_t i = 0; i < anzahl; i++) {
            size_t satz = menge + U16(daten, menge + 2 + 2 * i);
            size_t laenge = U16(daten, satz + 2);
            // The length counts the first glyph as well, which is the key of the map and not
            // stored. A length of 1 thus gives a ligature without components, which replaces a
            // single glyph.
            vorrat.Nimm(1 + laenge);
            if (laenge == 0)
                continue;
            Ligature ligatur{.Glyph = U16(daten, satz)};
            for (size_t k = 1; k < laenge; k++)
                ligatur.Components.push_back(U16(daten, satz + 2 + 2 * k));
            ligaturen_[erste].push_back(std::move(ligatur));
        }
    });
}

// Needs at least one run, as it looks at the first without asking.
const GlyphSubstitution::Ligature* GlyphSubstitution::Passende(std::span<const Run> laeufe) const {
    auto stelle = ligaturen_.find(laeufe[0].Glyph);
    if (stelle == ligaturen_.end())
        return nullptr;
    auto folge = laeufe.subspan(1);
    for (auto& ligatur : stelle->second) {
        auto& teile = ligatur.Components;
        if (teile.size() <= folge.size() && std::equal(teile.begin(), teile.end(), folge.begin(),
                                                       [](int teil, auto& l) { return teil == l.Glyph; }))
            return &ligatur;
    }
    return nullptr;
}

std::vector<GlyphSubstitution::Run> GlyphSubstitution::Apply(std::span<const int> glyphen) const {
    std::vector<Run> laeufe;
    laeufe.reserve(glyphen.size());
    for (int i = 0; i < static_cast<int>(glyphen.size()); i++)
        laeufe.push_back({.Glyph = glyphen[size_t(i)], .FirstIndex = i});

    // Bounds the replacements. Joining shortens the sequence and ends by itself, but ligatures of
    // a single glyph could turn 1 into 2 and 2 into 1 for ever. Three glyphs allow four
    // replacements.
    size_t rest = glyphen.size() + 1;
    for (size_t i = 0; i < laeufe.size();) {
        const Ligature* ligatur = Passende(std::span(laeufe).subspan(i));
        if (!ligatur) {
            i++;
            continue;
        }
        auto erster = laeufe.begin() + static_cast<ptrdiff_t>(i);
        auto ende = erster + 1 + static_cast<ptrdiff_t>(ligatur->Components.size());
        // Lengths add up over earlier joins: a run of 2 glyphs joined with one more covers 3, and
        // FirstIndex stays that of the first.
        for (auto l = erster + 1; l != ende; l++)
            erster->Length += l->Length;
        erster->Glyph = ligatur->Glyph;
        laeufe.erase(erster + 1, ende);
        if (--rest == 0)
            break;
        // The new glyph may complete a ligature that begins before it.
        i -= std::min(i, laengste_);
    }
    return laeufe;
}

} // namespace Tervan::Global::Fonts
