/*
 * Judges the indentation of a text by letting its lines vote. A language that demands tabs settles
 * it at once; otherwise a cheap look for an indented line comes first. Then each line goes through
 * the lexer with the state of the one before, so that comments over several lines are known and
 * passed over.
 */
#include "global/sprachen/Einrueckung.h"

#include "basis/text/Unicode.h"
#include "global/sprachen/CodeSprache.h"

#include <algorithm>
#include <array>

namespace Tervan::Global::Sprachen {

// Only the section at the first visible sign counts, so code with a comment behind it still votes.
static bool BeginntImKommentar(std::u16string_view zeile, const std::vector<CodeAbschnitt>& abschnitte) {
    const auto anfang = int32_t(std::min(zeile.find_first_not_of(u" \t"), zeile.size()));
    return std::ranges::any_of(abschnitte, [&](const CodeAbschnitt& a) {
        return a.Art == CodeArt::Kommentar && a.Anfang <= anfang && anfang < a.Anfang + a.Laenge;
    });
}

static bool IstEingerueckt(std::u16string_view text) {
    for (size_t ort = 0; ort != text.npos;)
        if (const auto zeile = NimmZeile(text, ort); zeile.starts_with(u'\t') || zeile.starts_with(u"  "))
            return true;
    return false;
}

std::optional<Einrueckung> Einrueckung::Von(std::u16string_view text, const ICodeSprache* sprache) {
    if (const auto verlangt = sprache ? sprache->VerlangtLeerzeichen() : std::nullopt; verlangt == false)
        return Einrueckung{false, 0};
    if (!IstEingerueckt(text)) // asked at each key until something is
        return std::nullopt;
    constexpr size_t Weiteste = 8;
    std::array<int32_t, Weiteste + 1>
        stufen{}; // how often a line stands so much further in than the one before
    int32_t tabs = 0, leerzeichen = 0;
    size_t davor = 0;
    bool imTag = false;
    int32_t zustand = 0;
    std::vector<CodeAbschnitt> abschnitte;
    for (size_t ort = 0; ort != text.npos;) {
        const auto zeile = NimmZeile(text, ort);
        abschnitte.clear();
        if (sprache)
            zustand = sprache->Zerlege(zeile, zustand, abschnitte);
        if (BeginntImKommentar(zeile, abschnitte))
            continue;
        const size_t einzug = zeile.find_first_not_of(u' ');
        if (einzug == zeile.npos || zeile[einzug] == u'*') // nothing, or a comment that goes on
            continue;
        const bool weiter = imTag; // attributes stand where people like them
        // A tag is still open where the line's last angle bracket is "<". The line that closes it
        // was begun inside it, so it is passed over, too.
        if (weiter || (zeile[einzug] == u'<' && einzug + 1 < zeile.size() && IstBuchstabe(zeile[einzug + 1])))
            if (const size_t klammer = zeile.find_last_of(u"<>"); klammer != zeile.npos)
                imTag = zeile[klammer] == u'<';
        if (weiter)
            continue;
        tabs += einzug == 0 && zeile[0] == u'\t';
        leerzeichen += einzug > 1;
        if (einzug > davor && einzug - davor <= Weiteste)
            stufen[einzug - davor]++;
        davor = einzug;
    }
    // Reached when only comments or other lines passed over are indented.
    if (tabs == 0 && leerzeichen == 0)
        return std::nullopt;
    if (tabs >= leerzeichen)
        return Einrueckung{false, 0};
    if (tabs > 0)
        return Einrueckung{true, 0};
    // Lines at 0, 4, 8, 4 and 8 give three steps of 4, so the width is 4. A step of 1 never wins,
    // the narrower width wins a tie, and 4 stands in where no step was counted.
    const auto haeufigste = std::max_element(stufen.begin() + 2, stufen.end());
    return Einrueckung{true, *haeufigste > 0 ? int32_t(haeufigste - stufen.begin()) : 4};
}

} // namespace Tervan::Global::Sprachen
