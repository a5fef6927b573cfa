/*
 * Splits lines into sections for languages that are described by data instead of code. Baue()
 * checks the rules, and the constructor puts them in order before anything is read. Zerlege()
 * first finishes what the line before left open, and then Lies() takes piece after piece. The
 * state is 0 for nothing, 1 for a block comment, k + 2 for a string of kind k, and from 1 << 24 on
 * for raw strings.
 */
#include "global/sprachen/RegelSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

// The messages in Pruefe() spell these numbers out, so both have to change together. The limit on
// kinds also keeps their states, 2 to 17, far below those of raw strings.
constexpr size_t Wortzahl = 5000, Wortlaenge = 64, Begrenzerlaenge = 8, Kettenarten = 16;

// Steht() reads the last sign of a delimiter, so an empty one must not get through.
bool IstBegrenzer(std::u16string_view text) {
    return !text.empty() && text.size() <= Begrenzerlaenge &&
           std::ranges::none_of(text, [](char16_t c) { return Ist(c, Zeichen::Leerraum); });
}

/// Raw strings lie above all other states.
constexpr int32_t Rohe = 1 << 24;

/// The state in a raw string whose mark begins there, or 0 if that is none.
int32_t RoheMarke(std::u16string_view text, char16_t ende) {
    constexpr size_t Hoechstens = 16;
    // The mark may be empty, but has at most 16 signs, and `ende` must be the first of these signs
    // behind it.
    const size_t laenge = text.substr(0, Hoechstens + 1).find_first_of(u" ()\\\"\t");
    if (laenge == text.npos || text[laenge] != ende)
        return 0;
    // The state has no room for the mark itself, only for a number made from it. "ab" gives 98,
    // then 98 * 31 + 99 = 3137. The bit added below keeps the result from being 0 even for an
    // empty mark.
    uint32_t kennung = 0;
    for (char16_t c : text.substr(0, laenge))
        kennung = kennung * 31 + c + 1;
    return Rohe | int32_t(kennung % Rohe);
}

CodeRegeln Ordne(CodeRegeln regeln) {
    // Longer delimiters come first, since Lies() takes the first that fits: three quotes must be
    // tried before one. States hold a position in this order, so it must not change afterwards.
    std::ranges::stable_sort(regeln.Zeichenketten, std::ranges::greater(),
                             [](auto& kette) { return kette.Begrenzer.size(); });
    regeln.Namen.Schreibung = regeln.GrossKleinEgal ? GrossKlein::Egal : GrossKlein::Zaehlt;
    return regeln;
}

std::vector<Wortliste::Eintrag> Woerter(const CodeRegeln& regeln) {
    std::vector<Wortliste::Eintrag> liste;
    for (auto& wort : regeln.Schluesselwoerter)
        liste.push_back({wort, CodeArt::Schluesselwort});
    for (auto& wort : regeln.Typen)
        liste.push_back({wort, CodeArt::Typ});
    return liste;
}

} // namespace

std::u16string RegelSprache::Pruefe(const CodeRegeln& regeln) {
    auto unbrauchbar = [](auto& wort) { return wort.empty() || wort.size() > Wortlaenge; };
    if (IstLeer(regeln.Name) || regeln.Name.size() > 64)
        return u"Der Name fehlt oder ist länger als 64 Zeichen.";
    if (regeln.Schluesselwoerter.size() + regeln.Typen.size() > Wortzahl)
        return u"Mehr als 5000 Wörter.";
    if (std::ranges::any_of(regeln.Schluesselwoerter, unbrauchbar) ||
        std::ranges::any_of(regeln.Typen, unbrauchbar))
        return u"Ein Wort ist leer oder länger als 64 Zeichen.";
    if (regeln.Zeilenkommentar && !IstBegrenzer(*regeln.Zeilenkommentar))
        return u"Der Zeilenkommentar muss 1 bis 8 Zeichen haben.";
    auto& block = regeln.Blockkommentar;
    if (block && (!IstBegrenzer(block->first) || !IstBegrenzer(block->second)))
        return u"Der Blockkommentar braucht Anfang und Ende mit 1 bis 8 Zeichen.";
    if (regeln.Zeichenketten.size() > Kettenarten)
        return u"Höchstens 16 Arten von Zeichenketten.";
    if (!std::ranges::all_of(regeln.Zeichenketten, [](auto& kette) { return IstBegrenzer(kette.Begrenzer); }))
        return u"Ein Begrenzer einer Zeichenkette muss 1 bis 8 Zeichen haben.";
    return {};
}

// Answers null and fills the message if a rule is unusable; otherwise the message is empty.
Ref<RegelSprache> RegelSprache::Baue(CodeRegeln regeln, std::u16string& meldung) {
    meldung = Pruefe(regeln);
    return meldung.empty() ? Neu<RegelSprache>(std::move(regeln)) : nullptr;
}

// The other two members are built from regeln_, so it has to be declared before them.
RegelSprache::RegelSprache(CodeRegeln regeln)
    : regeln_(Ordne(std::move(regeln))),
      schreibung_(regeln_.GrossKleinEgal ? GrossKlein::Egal : GrossKlein::Zaehlt),
      woerter_(Woerter(regeln_), schreibung_) {}

int32_t RegelSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                              std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    auto& block = regeln_.Blockkommentar;
    if (zustand == 1 && block &&
        !l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(zeile, 0, block->second, schreibung_)))
        return zustand;
    if (zustand >= Rohe)
        if (int32_t offen = LiesRohe(l, 0, zustand))
            return offen;
    // States 0 and 1 wrap around to huge numbers here, and those of raw strings are large anyway,
    // so the comparison below rules them all out.
    auto kette = static_cast<size_t>(zustand) - 2;
    if (kette < regeln_.Zeichenketten.size())
        if (int32_t offen = LiesKette(l, 0, kette))
            return offen;
    // The slash is demanded, so a line such as "#![allow(x)]" isn't taken for a comment.
    if (zustand == 0 && (l.Steht(u"#!/") || l.Steht(u"#! /"))) // what runs the file
        l.NimmRest(CodeArt::Kommentar);
    int32_t offen = 0;
    while (l.Weiter())
        offen = Lies(l);
    return offen;
}

/// Takes what stands here; answers what it leaves open at the line's end.
int32_t RegelSprache::Lies(Zeilenleser& l) const {
    auto& block = regeln_.Blockkommentar;
    const bool beginntBlock = block && Steht(l, block->first);
    // Of two beginnings the longer one counts, as in "--" and "--[[".
    if (regeln_.Zeilenkommentar && Steht(l, *regeln_.Zeilenkommentar) &&
        (!beginntBlock || block->first.size() <= regeln_.Zeilenkommentar->size())) {
        l.NimmRest(CodeArt::Kommentar);
        return 0;
    }
    if (beginntBlock) {
        auto ende = Lexerhilfe::BisEnde(l.Zeile(), l.Ort() + block->first.size(), block->second, schreibung_);
        return l.Nimm(CodeArt::Kommentar, ende) ? 0 : 1;
    }
    // Delimiters of strings are compared exactly, even where the case of words and comments
    // doesn't matter.
    for (size_t k = 0; k < regeln_.Zeichenketten.size(); k++) {
        auto& begrenzer = regeln_.Zeichenketten[k].Begrenzer;
        if (l.Steht(begrenzer))
            return LiesKette(l, l.Ort() + begrenzer.size(), k);
    }
    char16_t c = l[0];
    if (Ist(c, Zeichen::Ziffer))
        l.Nimm(CodeArt::Zahl, Zahlende(l.Zeile(), l.Ort()));
    else if (Ist(c, Zeichen::Buchstabe | Zeichen::Unterstrich))
        l.NimmWort(woerter_, Zeichen::Wort);
    else if (Ist(c, Zeichen::Rechenzeichen))
        l.NimmZeichen(CodeArt::Operator);
    else
        l.Lasse();
    return 0;
}

/// A comment. A word that begins one ends there: "REM", but not "remote".
bool RegelSprache::Steht(const Zeilenleser& l, std::u16string_view zeichen) const {
    if (Ist(zeichen.back(), Zeichen::Wort) && Ist(l[zeichen.size()], Zeichen::Wort))
        return false;
    return schreibung_ == GrossKlein::Zaehlt ? l.Steht(zeichen)
                                             : Beginnt(l.Zeile().substr(l.Ort()), zeichen, schreibung_);
}

/// Takes a string of kind k, whose contents go on at `ab`. Any of them can go on behind a backslash.
int32_t RegelSprache::LiesKette(Zeilenleser& l, size_t ab, size_t k) const {
    auto& [begrenzer, mehrereZeilen, roh] = regeln_.Zeichenketten[k];
    // Without a valid mark before the bracket, it is read like any other string.
    if (const int32_t marke = roh ? RoheMarke(l.Zeile().substr(ab), u'(') : 0)
        return LiesRohe(l, ab, marke);
    if (l.Nimm(CodeArt::Zeichenkette, KetteEnde(l.Zeile(), ab, begrenzer)))
        return 0;
    const bool weiter = mehrereZeilen || (regeln_.Fluchtzeichen &&
                                          Lexerhilfe::EndetMitFlucht(l.Zeile(), ab, *regeln_.Fluchtzeichen));
    // Zerlege() takes the 2 off again to find the kind.
    return weiter ? static_cast<int32_t>(k + 2) : 0;
}

/// Backslashes mean nothing in it.
int32_t RegelSprache::LiesRohe(Zeilenleser& l, size_t ab, int32_t marke) {
    const std::u16string_view zeile = l.Zeile();
    // A bracket ends the string only with the same mark and a quote behind it. With the mark "ab",
    // the first bracket in )x)ab" is passed over and the second one ends it.
    for (size_t ort = zeile.find(u')', ab); ort != zeile.npos; ort = zeile.find(u')', ort + 1))
        if (RoheMarke(zeile.substr(ort + 1), u'"') == marke) {
            l.Nimm(CodeArt::Zeichenkette, zeile.find(u'"', ort) + 1);
            return 0;
        }
    l.NimmRest(CodeArt::Zeichenkette);
    return marke;
}

/// Where quotes stand around single characters, they can part the digits of a number, too: 10'000.
size_t RegelSprache::Zahlende(std::u16string_view zeile, size_t ab) const {
    size_t ende = Lexerhilfe::Zahl(zeile, ab);
    // Only a kind equal to one with nothing but this quote set counts. In 10'000 the quote stands
    // at 2 with a hex digit behind it, so the end moves to 6. A quote without such a digit stays
    // outside the number.
    if (std::ranges::count(regeln_.Zeichenketten, CodeZeichenkette{u"'"}))
        while (ende + 1 < zeile.size() && zeile[ende] == u'\'' && Ist(zeile[ende + 1], Zeichen::Hexziffer))
            ende = Laufende(zeile, ende + 1, Zeichen::Wort | Zeichen::Punkt);
    return ende;
}

Reichweite RegelSprache::KetteEnde(std::u16string_view zeile, size_t ab,
                                   std::u16string_view begrenzer) const {
    for (; ab < zeile.size(); ab++) {
        // The escape sign hides the one behind it: a\"b" ends at 5, not at 3. Where the rules name
        // no escape sign, the comparison is false for each character.
        if (zeile[ab] == regeln_.Fluchtzeichen && ab + 1 < zeile.size())
            ab++;
        else if (zeile.substr(ab).starts_with(begrenzer))
            return {ab + begrenzer.size(), true};
    }
    return {zeile.size(), false};
}

} // namespace Tervan::Global::Sprachen
