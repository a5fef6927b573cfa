/*
 * Finds free places for blocks in a table whose cells are numbered along the lines: cell n is
 * place n % laenge_ of line n / laenge_. Suche jumps from one candidate cell to the next, with
 * FreiAb telling where a taken stretch ends, and Platziere then marks the result through Belege.
 * Cells are taken but not given back, which is what lets a search resume where the last one for an
 * equal block ended.
 */
#include "ui/layout/Tabellenplaetze.h"

namespace Tervan::UI::Layout {

std::optional<Tabellenplaetze::Stelle> Tabellenplaetze::Platziere(const Block& block) {
    const auto zelle = Suche(block);
    if (!zelle)
        return std::nullopt;
    const Stelle stelle{*zelle % laenge_, *zelle / laenge_};
    Belege(stelle, block);
    // A block that came with a wish does not move the common start, even if Suche dropped the
    // wish, as that changes only its own copy.
    if (block.Entlang < 0 && block.Linie < 0)
        naechste_ = *zelle + 1;
    return stelle;
}

std::optional<int64_t> Tabellenplaetze::Suche(Block block) {
    int64_t& zelle = gesucht_[block];
    zelle = std::max(zelle, naechste_);
    const bool passtNie =
        block.Entlang >= laenge_ || (block.Entlang > 0 && block.Entlang + block.Laenge > laenge_);
    for (;;) {
        const Stelle hier{zelle % laenge_, zelle / laenge_};
        const int64_t naechsteLinie = (hier.Linie + 1) * laenge_;
        if (linien_ && hier.Linie >= *linien_)
            return std::nullopt;
        // The search goes forward only, so a line already passed is out of reach. Both wishes go,
        // and the search continues from the entry for such a block without wishes.
        if ((block.Linie >= 0 && block.Linie < hier.Linie) || (passtNie && !linien_)) {
            block.Entlang = block.Linie = -1;
            return Suche(block);
        }
        if (block.Linie > hier.Linie)
            zelle = block.Linie * laenge_;
        else if (passtNie)
            zelle = naechsteLinie;
        else if (block.Entlang >= 0 && block.Entlang != hier.Entlang)
            zelle = (block.Entlang > hier.Entlang ? hier.Linie : hier.Linie + 1) * laenge_ + block.Entlang;
        else if (hier.Entlang > 0 && hier.Entlang + block.Laenge > laenge_)
            zelle = naechsteLinie;
        else if (const int64_t frei = FreiAb(hier, block); frei > hier.Entlang)
            zelle = std::min(hier.Linie * laenge_ + frei, naechsteLinie);
        else
            return zelle;
    }
}

/// The place itself when it is free, otherwise one further along the line; none before that is free.
int64_t Tabellenplaetze::FreiAb(Stelle stelle, const Block& block) const {
    for (auto band = std::prev(baender_.upper_bound(stelle.Linie));
         band != baender_.end() && band->first < stelle.Linie + block.Breite; ++band) {
        const auto& strecken = band->second;
        auto s = std::upper_bound(strecken.begin(), strecken.end(), stelle.Entlang,
                                  [](int64_t ort, const Strecke& s) { return ort < s.Ende; });
        if (s != strecken.end() && s->Anfang < stelle.Entlang + block.Laenge)
            return s->Ende;
    }
    return stelle.Entlang;
}

void Tabellenplaetze::Belege(Stelle stelle, const Block& block) {
    // Both edges are split before anything is united, so the band behind the block copies what was
    // taken without it. Three lines from 2 on turn a fresh map into bands at 0, 2 and 5.
    const auto ende = TeileBand(stelle.Linie + block.Breite);
    for (auto band = TeileBand(stelle.Linie); band != ende; ++band)
        Vereinige(band->second, {stelle.Entlang, stelle.Entlang + block.Laenge});
}

auto Tabellenplaetze::TeileBand(int64_t linie) -> Baender::iterator {
    const auto naechstes = baender_.upper_bound(linie), band = std::prev(naechstes);
    return band->first == linie ? band : baender_.emplace_hint(naechstes, linie, band->second);
}

void Tabellenplaetze::Vereinige(Strecken& strecken, Strecke neue) {
    // Stretches that merely touch are united as well: 0 to 2 and 3 to 5 become 0 to 5 when 2 to 3
    // is added.
    const auto anfang = std::lower_bound(strecken.begin(), strecken.end(), neue.Anfang,
                                         [](const Strecke& s, int64_t ort) { return s.Ende < ort; });
    auto ende = anfang;
    for (; ende != strecken.end() && ende->Anfang <= neue.Ende; ++ende)
        neue = {std::min(neue.Anfang, ende->Anfang), std::max(neue.Ende, ende->Ende)};
    strecken.insert(strecken.erase(anfang, ende), neue);
}

} // namespace Tervan::UI::Layout
