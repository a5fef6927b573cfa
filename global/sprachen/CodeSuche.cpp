/*
 * Finds a plain term or a regular expression in a text and works out what replaces the hits. Every
 * search runs through Gehe, which trims the range, picks the plain or the expression walk and
 * hands each hit to a callback, whose false ends the walk. Alle, Ersatz and ErsetzeAlle pass such
 * callbacks, and Naechster builds on Alle. They share aufgegeben_: a time-out sets it, and from
 * then on each walk ends before it starts, until TextGeaendert() clears it.
 */
#include "global/sprachen/CodeSuche.h"

#include "basis/fehler/Ausnahme.h"
#include "global/sprachen/Zeichenmenge.h"

namespace Tervan::Global::Sprachen {
namespace {

CodeTreffer AlsTreffer(size_t anfang, size_t laenge) {
    return {static_cast<int32_t>(anfang), static_cast<int32_t>(laenge)};
}

// Looks only at the neighbours of the hit; the ends of the text count as borders. In "Wert2" the
// "2" rules out "Wert".
bool IstGanzesWort(std::u16string_view text, size_t anfang, size_t ende) {
    return (anfang == 0 || !Ist(text[anfang - 1], Zeichen::Wort)) &&
           (ende == text.size() || !Ist(text[ende], Zeichen::Wort));
}

} // namespace

CodeSuche::CodeSuche(std::u16string begriff, CodeSuchOptionen optionen)
    : begriff_(std::move(begriff)), optionen_(optionen) {
    if (!optionen.Regex)
        return;
    // The group keeps both borders on every branch: "a|b" without it would become \ba|b\b, with
    // one border each.
    auto muster = optionen.GanzesWort ? u"\\b(?:" + begriff_ + u")\\b" : begriff_;
    ausdruck_ = Ausdruck::Baue(muster, {.GrossKleinEgal = !optionen.GrossKlein, .Mehrzeilig = true});
}

template <typename F>
void CodeSuche::GeheWoertlich(std::u16string_view text, size_t von, size_t bis, F& ruf) const {
    GrossKlein schreibung = optionen_.GrossKlein ? GrossKlein::Zaehlt : GrossKlein::Egal;
    // Cut at `bis` only, so that offsets stay those of the text. The word check gets the uncut
    // text and still sees what follows the range.
    auto bereich = text.substr(0, bis);
    for (size_t ort = von; (ort = Finde(bereich, begriff_, schreibung, ort)) != text.npos;) {
        size_t ende = ort + begriff_.size();
        if (optionen_.GanzesWort && !IstGanzesWort(text, ort, ende)) {
            // Only one further, as a whole word may begin inside the rejected hit: "a a" in "xa a
            // a" fails at 1 and fits at 3.
            ort++;
            continue;
        }
        if (!ruf(AlsTreffer(ort, begriff_.size()), nullptr))
            return;
        ort = ende;
    }
}

template <typename F>
void CodeSuche::GeheAusdruck(std::u16string_view text, size_t von, size_t bis, F& ruf) const {
    Suchlauf lauf(*ausdruck_, text, von);
    while (auto* treffer = lauf.Weiter()) {
        if (treffer->Anfang() >= bis)
            return;
        if (treffer->Laenge() > 0 && treffer->Ende() <= bis &&
            !ruf(AlsTreffer(treffer->Anfang(), treffer->Laenge()), treffer))
            return;
    }
}

template <typename F>
void CodeSuche::Gehe(std::u16string_view text, int32_t von, int32_t bis, F&& ruf) const {
    auto ende = std::min(static_cast<size_t>(std::max(bis, 0)), text.size());
    auto anfang = static_cast<size_t>(std::max(von, 0));
    if (begriff_.empty() || aufgegeben_ || (optionen_.Regex && !ausdruck_))
        return;
    if (!optionen_.Regex)
        return GeheWoertlich(text, anfang, ende, ruf);
    try {
        GeheAusdruck(text, anfang, ende, ruf);
    } catch (const TimeoutException&) {
        // `ruf` may have had some hits by now, so Alle and ErsetzeAlle ask the flag after Gehe and
        // drop what they have gathered.
        aufgegeben_ = true;
    }
}

std::vector<CodeTreffer> CodeSuche::Alle(std::u16string_view text, int32_t von, int32_t bis,
                                         size_t hoechstens) const {
    std::vector<CodeTreffer> alle;
    Gehe(text, von, bis, [&](CodeTreffer treffer, const Treffer*) {
        alle.push_back(treffer);
        return alle.size() < hoechstens;
    });
    if (aufgegeben_)
        alle.clear();
    return alle;
}

std::optional<CodeTreffer> CodeSuche::Naechster(std::u16string_view text, int32_t ort, bool rueckwaerts,
                                                int32_t von, int32_t bis) const {
    ort = std::clamp(ort, von, std::max(von, bis));
    if (!rueckwaerts) {
        auto treffer = Alle(text, ort, bis, 1);
        if (treffer.empty())
            treffer = Alle(text, von, bis, 1);
        return treffer.empty() ? std::nullopt : std::optional(treffer.front());
    }
    // Going backwards takes one pass over all hits. With hits at 2 and 6, `ort` 6 gives 2, and
    // `ort` 0 has none before it and wraps to 6.
    std::optional<CodeTreffer> letzter, letzterDavor;
    for (auto treffer : Alle(text, von, bis)) {
        letzter = treffer;
        if (treffer.Anfang < ort)
            letzterDavor = treffer;
    }
    return letzterDavor ? letzterDavor : letzter;
}

std::u16string CodeSuche::Ersatz(std::u16string_view text, CodeTreffer treffer,
                                 std::u16string_view vorlage) const {
    std::u16string ersatz(vorlage);
    // The range is just the hit, but the expression still gets the whole text, so that a lookahead
    // can see behind it.
    Gehe(text, treffer.Anfang, treffer.Anfang + treffer.Laenge,
         [&](CodeTreffer gefunden, const Treffer* gruppen) {
             if (gruppen && gefunden == treffer)
                 ersatz = gruppen->Ersatz(vorlage);
             return false;
         });
    return ersatz;
}

std::optional<CodeSuche::Ergebnis> CodeSuche::ErsetzeAlle(std::u16string_view text,
                                                          std::u16string_view vorlage, int32_t von,
                                                          int32_t bis, int64_t hoechstens) const {
    Ergebnis ergebnis;
    auto& [anfang, ende, neu] = ergebnis.Ersetzung;
    auto laenge = [&] {
        return static_cast<int64_t>(text.size()) - (ende - anfang) + static_cast<int64_t>(neu.size());
    };
    Gehe(text, von, bis, [&](CodeTreffer treffer, const Treffer* gruppen) {
        // The replacement begins at the first hit, so the text in front of it is never copied into
        // `neu`.
        if (ergebnis.Anzahl++ == 0)
            anfang = ende = treffer.Anfang;
        neu += text.substr(static_cast<size_t>(ende), static_cast<size_t>(treffer.Anfang - ende));
        const size_t davor = neu.size();
        neu += gruppen ? gruppen->Ersatz(vorlage) : vorlage;
        ende = treffer.Anfang + treffer.Laenge;
        ergebnis.Stellen.Fuege(treffer.Anfang, treffer.Laenge, static_cast<int32_t>(neu.size() - davor));
        // Once `neu` alone is too long, the whole text is as well, so stopping early can't change
        // the answer below.
        return static_cast<int64_t>(neu.size()) <= hoechstens;
    });
    if (ergebnis.Anzahl == 0 || aufgegeben_ || laenge() > hoechstens)
        return {};
    return ergebnis;
}

} // namespace Tervan::Global::Sprachen
