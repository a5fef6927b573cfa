/*
 * Finds the line ranges of an SQL text that can be folded. Each line goes through the language's
 * Zerlege with the state of the line before, and the coloured sections decide what counts, so a
 * BEGIN in a string or comment is ignored. Openings put their line on a stack, and the matching
 * end turns it into a range if it is on a later line. Whatever is never closed yields no range.
 */
#include "global/sprachen/SqlFaltung.h"

#include "global/sprachen/Zeichenmenge.h"

namespace Tervan::Global::Sprachen {
namespace {

class Falter {
public:
    explicit Falter(std::u16string_view text) : text_(text) {}

    std::vector<CodeFaltbereich> Falte(const ICodeSprache& sprache);

private:
    /// The lines where something began that is still open.
    using Stapel = std::vector<int32_t>;

    void Oeffne(Stapel& stapel) const {
        // The limit bounds the memory that a text full of openings can take.
        if (stapel.size() < 4096)
            stapel.push_back(zeile_);
    }
    void Schliesse(Stapel& stapel) {
        if (stapel.empty())
            return;
        // An end without an opening is ignored. An opening on the same line is still removed, as
        // it would otherwise pair with a later end.
        if (stapel.back() < zeile_)
            bereiche_.push_back({stapel.back(), zeile_});
        stapel.pop_back();
    }
    void LiesZeile(std::u16string_view zeile, const std::vector<CodeAbschnitt>& abschnitte);
    void LiesSchluesselwort(std::u16string_view wort, std::u16string_view danach);
    void LiesKommentar(std::u16string_view kommentar);
    void LiesKlammern(std::u16string_view zeichen);

    std::u16string_view text_;
    std::vector<CodeFaltbereich> bereiche_;
    // Separate stacks let kinds overlap: a region may end inside a block without closing it.
    Stapel bloecke_, klammern_, regionen_, kommentare_;
    int32_t zeile_ = 0;
};

bool IstEins(std::u16string_view wort, std::initializer_list<std::u16string_view> woerter) {
    return std::ranges::any_of(woerter, [&](auto w) { return Gleich(wort, w, GrossKlein::Egal); });
}

std::vector<CodeFaltbereich> Falter::Falte(const ICodeSprache& sprache) {
    std::vector<CodeAbschnitt> abschnitte;
    // The low byte alone tells a comment; nested ones add to the higher bits, as in 257 for a
    // second level.
    auto imKommentar = [](int32_t zustand) { return (zustand & 0xFF) == 1; };
    int32_t zustand = 0;
    for (size_t ort = 0; ort != text_.npos; zeile_++) {
        auto zeile = NimmZeile(text_, ort);
        abschnitte.clear();
        // Comments fold by the change of state between lines, so one that opens and closes within
        // a line leaves no trace.
        bool vorher = imKommentar(zustand);
        zustand = sprache.Zerlege(zeile, zustand, abschnitte);
        if (!vorher && imKommentar(zustand))
            Oeffne(kommentare_);
        else if (vorher && !imKommentar(zustand))
            Schliesse(kommentare_);
        LiesZeile(zeile, abschnitte);
    }
    // Outer ranges come first, {2, 6} before {2, 5}. Sorting also puts equal ranges side by side,
    // which unique needs, for example when BEGIN and a bracket share both lines.
    std::ranges::sort(bereiche_, [](auto& a, auto& b) {
        return a.ErsteZeile != b.ErsteZeile ? a.ErsteZeile < b.ErsteZeile : a.LetzteZeile > b.LetzteZeile;
    });
    auto doppelte = std::ranges::unique(bereiche_);
    bereiche_.erase(doppelte.begin(), doppelte.end());
    // This empties the member, and zeile_ is not reset, so a Falter serves for one call.
    return std::move(bereiche_);
}

void Falter::LiesZeile(std::u16string_view zeile, const std::vector<CodeAbschnitt>& abschnitte) {
    std::u16string_view davor;
    for (auto& [anfang, laenge, art] : abschnitte) {
        auto stueck = zeile.substr(anfang, laenge);
        if (art == CodeArt::Kommentar)
            LiesKommentar(stueck);
        else if (art == CodeArt::Operator)
            LiesKlammern(stueck);
        else if (art == CodeArt::Schluesselwort &&
                 !(IstEins(stueck, {u"CASE"}) && IstEins(davor, {u"END"}))) {
            // Takes the next word from the line itself, whatever its colour: for BEGIN TRAN it
            // skips the blank at 5 and yields TRAN. At the end of the line it is empty and matches
            // no exception.
            size_t ab = Laufende(zeile, anfang + laenge, Zeichen::Leerraum);
            LiesSchluesselwort(stueck, zeile.substr(ab, Laufende(zeile, ab, Zeichen::Wort) - ab));
        }
        davor = stueck;
    }
}

/// BEGIN TRAN is no block, and END IF ends none that was counted.
void Falter::LiesSchluesselwort(std::u16string_view wort, std::u16string_view danach) {
    if (IstEins(wort, {u"CASE"}) ||
        (IstEins(wort, {u"BEGIN"}) &&
         !IstEins(danach, {u"TRAN", u"TRANSACTION", u"DISTRIBUTED", u"DIALOG", u"CONVERSATION"})))
        Oeffne(bloecke_);
    else if (IstEins(wort, {u"END"}) && !IstEins(danach, {u"IF", u"LOOP", u"WHILE", u"REPEAT"}))
        Schliesse(bloecke_);
}

void Falter::LiesKommentar(std::u16string_view kommentar) {
    if (Beginnt(kommentar, u"--#endregion", GrossKlein::Egal))
        Schliesse(regionen_);
    else if (Beginnt(kommentar, u"--#region", GrossKlein::Egal))
        Oeffne(regionen_);
}

void Falter::LiesKlammern(std::u16string_view zeichen) {
    // One section can hold several operators, such as (), so each character is looked at.
    for (char16_t c : zeichen)
        if (c == u'(')
            Oeffne(klammern_);
        else if (c == u')')
            Schliesse(klammern_);
}

} // namespace

std::vector<CodeFaltbereich> SqlFaltbereiche(const ICodeSprache& sprache, std::u16string_view text) {
    return Falter(text).Falte(sprache);
}

} // namespace Tervan::Global::Sprachen
