/*
 * Works with replacements in UTF-16 text, each a range from Von up to but not including Bis and
 * the text that takes its place. Positions count in the old text, however many replacements come
 * before. Unterschied finds the replacements that lead from one version to another, Fasse joins a
 * list of them into a single one, and Verschiebe carries a position over to the new text.
 * Unterschied compares single UTF-16 units and may cut through a surrogate pair, which Fasse then
 * completes.
 */
#include "global/sprachen/CodeErsetzung.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <span>
#include <unordered_map>

namespace Tervan::Global::Sprachen {
namespace {

/// Where only one half of a surrogate pair changes, the other one comes in, too. False when it would stand
/// alone.
bool NimmGanzePaare(CodeErsetzung& e, std::u16string_view text) {
    // Both ends are tested before either moves, as the steps below change Von and Bis.
    const bool vorn = IstImPaar(text, static_cast<size_t>(e.Von)),
               hinten = IstImPaar(text, static_cast<size_t>(e.Bis));
    if (vorn)
        e.Text.insert(0, 1, text[static_cast<size_t>(--e.Von)]);
    if (hinten)
        e.Text += text[static_cast<size_t>(e.Bis++)];
    // Deleting 1 to 3 from two pairs in a row leaves the first half of one and the second half of
    // the other. They form a pair again, so this passes. Putting a plain letter in place of one
    // half does not.
    return (!vorn || IstImPaar(e.Text, 1)) && (!hinten || IstImPaar(e.Text, e.Text.size() - 1));
}

} // namespace

std::optional<CodeErsetzung> Fasse(std::u16string_view text, std::vector<CodeErsetzung> ersetzungen,
                                   int64_t hoechstens) {
    // Insertions at the same place keep their given order. One at 5 sorts before a replacement of
    // 5 to 8, as it would otherwise seem to overlap it.
    std::ranges::stable_sort(ersetzungen,
                             [](auto& a, auto& b) { return a.Von != b.Von ? a.Von < b.Von : a.Bis < b.Bis; });
    auto laenge = static_cast<int64_t>(text.size());
    int32_t ende = 0;
    for (auto& e : ersetzungen) {
        if (e.Von < ende || e.Bis < e.Von || e.Bis > static_cast<int64_t>(text.size()))
            return {};
        // Taking in half a pair may have moved Von back into the replacement before, so it is
        // tested again.
        if (!NimmGanzePaare(e, text) || e.Von < ende)
            return {};
        laenge += static_cast<int64_t>(e.Text.size()) - (e.Bis - e.Von);
        ende = e.Bis;
    }
    if (laenge > hoechstens)
        return {};

    // An empty list gives an empty replacement at 0, which changes nothing.
    CodeErsetzung alle{ersetzungen.empty() ? 0 : ersetzungen.front().Von, ende, {}};
    int32_t bisher = alle.Von;
    // The new length without the text outside the range. If 10 units become 11 and the range is 2
    // to 7, 11 + 5 - 10 makes room for 6.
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
        // What ends at or before the position moves it by the change in length, but an insertion
        // right at it does not. Inside a replaced range the position stays, or goes back to the
        // end of a shorter text: if 2 to 8 becomes three units, 7 moves to 5 and 4 stays.
        auto laenge = static_cast<int64_t>(text.size());
        if (bis <= ort && (von < ort || bis > von))
            neu += laenge - (bis - von);
        else if (von < ort)
            neu += std::min<int64_t>(laenge - (ort - von), 0);
    }
    return static_cast<int32_t>(neu);
}

// Two versions of a text ------------------------------------------------------

namespace {

using Zeilen = std::span<const std::u16string_view>;

std::vector<std::u16string_view> Zerteilt(std::u16string_view text) {
    std::vector<std::u16string_view> zeilen;
    while (!text.empty()) {
        // Each line keeps its line break, so the lines together are the text again. A last line
        // without one ends with the text.
        const size_t ende = std::min(text.find(u'\n'), text.size() - 1) + 1;
        zeilen.push_back(text.substr(0, ende));
        text.remove_prefix(ende);
    }
    return zeilen;
}

/// All lines between the first and the last, which lie one behind the other.
std::u16string_view Ganz(Zeilen zeilen) {
    if (zeilen.empty())
        return {};
    // This only works for neighbouring lines of one text, as it measures from the first to the
    // last in memory.
    const char16_t* ende = zeilen.back().data() + zeilen.back().size();
    return {zeilen[0].data(), static_cast<size_t>(ende - zeilen[0].data())};
}

// Narrows two versions down to what differs: equal lines at both ends go first, then lines that
// occur once in each version split the rest, and the gaps between them are compared on their own.
// The replacements come out in ascending order.
class Vergleich {
public:
    /// `ort` is where the old lines begin.
    void Gehe(size_t ort, Zeilen alt, Zeilen neu, bool mitAnkern) {
        const auto vorn = static_cast<size_t>(std::ranges::mismatch(alt, neu).in1 - alt.begin());
        ort += Ganz(alt.first(vorn)).size();
        alt = alt.subspan(vorn), neu = neu.subspan(vorn);
        while (!alt.empty() && !neu.empty() && alt.back() == neu.back())
            alt = alt.first(alt.size() - 1), neu = neu.first(neu.size() - 1);
        // Gaps are searched without anchors, so Gehe calls itself only one level deep.
        const auto anker = mitAnkern && !alt.empty() && !neu.empty() ? Anker(alt, neu) : Paare();
        if (anker.empty())
            return Ersetze(ort, alt, neu);
        size_t altAb = 0, neuAb = 0;
        auto zwischen = [&](size_t altBis, size_t neuBis) {
            const Zeilen luecke = alt.subspan(altAb, altBis - altAb);
            Gehe(ort, luecke, neu.subspan(neuAb, neuBis - neuAb), false);
            ort += Ganz(luecke).size();
        };
        for (const auto& [a, n] : anker) {
            zwischen(a, n);
            ort += alt[a].size();
            altAb = a + 1, neuAb = n + 1;
        }
        zwischen(alt.size(), neu.size());
    }

    std::vector<CodeErsetzung> Ersetzungen;

private:
    using Paare = std::vector<std::pair<size_t, size_t>>;

    /// The longest row of such lines that has the same order in both.
    static Paare Anker(Zeilen alt, Zeilen neu) {
        constexpr size_t keine = SIZE_MAX, mehrere = SIZE_MAX - 1;
        std::unordered_map<std::u16string_view, std::pair<size_t, size_t>> orte;
        for (size_t i = 0; i < alt.size(); i++)
            if (auto [o, erste] = orte.try_emplace(alt[i], i, keine); !erste)
                o->second.first = mehrere;
        for (size_t i = 0; i < neu.size(); i++)
            if (const auto o = orte.find(neu[i]); o != orte.end())
                o->second.second = o->second.second == keine ? i : mehrere;
        struct Glied {
            size_t Alt, Neu, Davor;
        };
        std::vector<Glied> glieder;
        std::vector<size_t> enden; // of the best rows of each length
        for (size_t i = 0; i < neu.size(); i++) {
            const auto o = orte.find(neu[i]);
            // Only lines that occur exactly once in both versions can be anchors; a repeated one
            // could be matched with the wrong place.
            if (o == orte.end() || o->second.first == mehrere || o->second.second != i)
                continue;
            const auto ort = std::ranges::lower_bound(enden, o->second.first, {},
                                                      [&](size_t glied) { return glieder[glied].Alt; });
            glieder.push_back({o->second.first, i, ort == enden.begin() ? keine : ort[-1]});
            if (ort == enden.end())
                enden.push_back(glieder.size() - 1);
            else
                *ort = glieder.size() - 1;
        }
        Paare paare;
        // Goes from the last link back to the first, which is why the pairs are turned round
        // afterwards.
        for (size_t g = enden.empty() ? keine : enden.back(); g != keine; g = glieder[g].Davor)
            paare.emplace_back(glieder[g].Alt, glieder[g].Neu);
        std::ranges::reverse(paare);
        return paare;
    }

    void Ersetze(size_t ort, Zeilen alt, Zeilen neu) {
        // With equally many lines, each is compared with its counterpart, so small changes in
        // several lines stay small. Otherwise the lines become one block.
        if (alt.size() != neu.size())
            return Ersetze(ort, Ganz(alt), Ganz(neu));
        for (size_t i = 0; i < alt.size(); ort += alt[i++].size())
            Ersetze(ort, alt[i], neu[i]);
    }

    void Ersetze(size_t ort, std::u16string_view alt, std::u16string_view neu) {
        const auto vorn = static_cast<size_t>(std::ranges::mismatch(alt, neu).in1 - alt.begin());
        alt.remove_prefix(vorn), neu.remove_prefix(vorn);
        // Runs on what the common start has left, so no unit counts twice. From "int x;" to "int
        // xy;" the start is 5 long and the end 1, which leaves an insertion of "y" at 5.
        const auto hinten = std::mismatch(alt.rbegin(), alt.rend(), neu.rbegin(), neu.rend()).first;
        const auto gleiche = static_cast<size_t>(hinten - alt.rbegin());
        if (gleiche < alt.size() || gleiche < neu.size())
            Ersetzungen.push_back({static_cast<int32_t>(ort + vorn),
                                   static_cast<int32_t>(ort + vorn + alt.size() - gleiche),
                                   std::u16string(neu.substr(0, neu.size() - gleiche))});
    }
};

} // namespace

std::vector<CodeErsetzung> Unterschied(std::u16string_view alt, std::u16string_view neu) {
    Vergleich vergleich;
    vergleich.Gehe(0, Zerteilt(alt), Zerteilt(neu), true);
    return std::move(vergleich.Ersetzungen);
}

} // namespace Tervan::Global::Sprachen
