/*
 * Colours XML and HTML line by line and suggests what fits at the caret. Zerlege first finishes
 * what the line before left open, then switches between LiesInhalt for text and LiesTag for the
 * inside of a tag, each of which answers with the next state. Completion works without those
 * states: it scans the text before the caret for an unfinished attribute value or a closing tag.
 * HTML goes the same way and differs through IstHtml and the other virtual methods.
 */
#include "global/sprachen/XmlSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

constexpr int Namenszeichen = Zeichen::Wort | Zeichen::Strich | Zeichen::Punkt | Zeichen::Doppelpunkt;

enum Offen { Inhalt, Kommentar, Cdata, Tag, Doppelt, Einfach };

/// In these nothing is a tag but their own end. The number of one stands above what is open.
constexpr std::u16string_view Rohe[] = {u"", u"script", u"style"};
// Three bits hold the values 0 to 5 of Offen. Inside the opening tag of a script the state is 1 <<
// 3 | 3 = 11.
constexpr int RoheAb = 3;

int32_t Rohes(std::u16string_view name) {
    for (size_t i = 1; i < std::size(Rohe); i++)
        if (Gleich(Rohe[i], name, GrossKlein::EgalAscii))
            return static_cast<int32_t>(i);
    return 0;
}

/// Where the end of such an element begins, or the text ends.
size_t RohesEnde(std::u16string_view text, size_t ab, int32_t roh) {
    // The ">" is not part of the search, so "</script >" is found as well.
    const std::u16string schluss = u"</" + std::u16string(Rohe[roh]);
    return std::min(Finde(text, schluss, GrossKlein::EgalAscii, ab), text.size());
}

/// Each of these takes what stands here and answers where it leaves the reader.
int32_t LiesWert(Zeilenleser& l, size_t ab, int32_t art) {
    // ab lies behind the opening quote, or is 0 when the value comes from the line before. A
    // closed value leads back to Tag, an open one keeps its kind of quote for the next line.
    auto ende = Lexerhilfe::BisEnde(l.Zeile(), ab, art == Doppelt ? u"\"" : u"'");
    return l.Nimm(CodeArt::Zeichenkette, ende) ? Tag : art;
}

/// "&name;", at most so long that a lone & doesn't reach far.
void LiesVerweis(Zeilenleser& l) {
    // For "&amp;" n stops at 4 and five characters are taken. In "a & b" the blank stops it at 1,
    // and just the "&" is passed over.
    size_t n = 1;
    while (n <= 12 && l[n] != u';' && l[n] != u'<' && !Ist(l[n], Zeichen::Leerraum))
        n++;
    if (l[n] == u';')
        l.Nimm(CodeArt::Operator, l.Ort() + n + 1);
    else
        l.Lasse();
}

int32_t LiesInhalt(Zeilenleser& l) {
    auto zeile = l.Zeile();
    size_t ort = std::min(zeile.find_first_of(u"<&", l.Ort()), zeile.size());
    l.Lasse(ort - l.Ort());
    if (l.AmEnde())
        return Inhalt;
    if (l[0] == u'&') {
        LiesVerweis(l);
        return Inhalt;
    }
    // Comments and CDATA have to be tested before the general "<", which would read their "<!" as
    // a declaration. The search starts behind the opener, so its own dashes can't serve as the
    // end.
    if (l.Steht(u"<!--"))
        return l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(zeile, ort + 4, u"-->")) ? Inhalt : Kommentar;
    if (l.Steht(u"<![CDATA["))
        return l.Nimm(CodeArt::Zeichenkette, Lexerhilfe::BisEnde(zeile, ort + 9, u"]]>")) ? Inhalt : Cdata;
    char16_t n = l[1];
    l.Nimm(CodeArt::Operator, ort + (n == u'!' || n == u'/' || n == u'?' ? 2 : 1));
    l.Weiter();
    l.Nimm(n == u'!' ? CodeArt::Typ : CodeArt::Schluesselwort, Laufende(zeile, l.Ort(), Namenszeichen));
    return Tag;
}

int32_t LiesTag(Zeilenleser& l) {
    char16_t c = l[0];
    if (c == u'"' || c == u'\'')
        return LiesWert(l, l.Ort() + 1, c == u'"' ? Doppelt : Einfach);
    if (c == u'>' || l.Steht(u"/>") || l.Steht(u"?>")) {
        l.Nimm(CodeArt::Operator, l.Ort() + (c == u'>' ? 1 : 2));
        return Inhalt;
    }
    if (Ist(c, Namenszeichen))
        l.Nimm(CodeArt::Bezeichner, Laufende(l.Zeile(), l.Ort(), Namenszeichen));
    else
        l.NimmZeichen(CodeArt::Operator);
    return Tag;
}

// Completion ----------------------------------------------------------------

/// The attribute whose value the text ends in, in lower case.
std::optional<std::u16string> AttributKontext(std::u16string_view text) {
    // Walks through the attributes of the last tag if no ">" follows it. In <a href="x the closing
    // quote is missing, so find gives npos, which counts as beyond the text, and "href" is
    // returned. Once the quote is closed, the walk goes on and ends without an answer.
    size_t tag = text.find_last_of(u"<>");
    if (tag == text.npos || text[tag] == u'>')
        return {};
    size_t ort = Laufende(text, tag + 1, Namenszeichen);
    while ((ort = Laufende(text, ort, Zeichen::Leerraum)) < text.size()) {
        size_t ende = Laufende(text, ort, Namenszeichen);
        if (ende == ort) {
            ort++;
            continue;
        }
        auto name = text.substr(ort, ende - ort);
        ort = Laufende(text, ende, Zeichen::Leerraum);
        if (ort == text.size() || text[ort] != u'=')
            continue;
        ort = Laufende(text, ort + 1, Zeichen::Leerraum);
        char16_t c = ort < text.size() ? text[ort] : u'\0';
        if (c == u'"' || c == u'\'')
            ort = text.find(c, ort + 1);
        else
            while (ort < text.size() && !Ist(text[ort], Zeichen::Leerraum))
                ort++;
        if (ort >= text.size())
            return NachKlein(name);
        ort++;
    }
    return {};
}

/// Where the closing tag begins whose name the text ends with.
std::optional<size_t> SchlusstagAnfang(std::u16string_view text) {
    size_t name = Laufanfang(text, text.size(), Namenszeichen);
    if (!text.substr(0, name).ends_with(u"</"))
        return {};
    return name - 2;
}

/// In HTML, these have no end.
bool IstLeeresElement(std::u16string_view name) {
    static const auto& liste = *new Wortliste({{u"area base br col embed hr img input link meta param source "
                                                u"track wbr",
                                                CodeArt::Schluesselwort}},
                                              GrossKlein::Egal);
    return liste.Enthaelt(name);
}

/// The innermost element that is open at the text's end.
std::u16string_view OffenesElement(std::u16string_view text, bool html) {
    // A stack of names: in HTML, "<div><br><p></p>" pushes div, skips br, pushes p and pops it
    // again, which leaves div. A closing tag pops the topmost element without comparing names.
    std::vector<std::u16string_view> offen;
    for (size_t ort = text.find(u'<'); ort != text.npos; ort = text.find(u'<', ort)) {
        auto rest = text.substr(ort);
        bool zu = rest.starts_with(u"</");
        size_t anfang = ort + (zu ? 2 : 1);
        auto name = text.substr(anfang, Laufende(text, anfang, Namenszeichen) - anfang);
        if (html && !zu && name.empty() && !rest.starts_with(u"<!")) {
            ort++; // a lone "<"
            continue;
        }
        auto schluss = rest.starts_with(u"<!--") ? u"-->" : rest.starts_with(u"<![CDATA[") ? u"]]>" : u">";
        size_t ende = Lexerhilfe::BisEnde(text, ort, schluss).Ende;
        if (zu && !offen.empty())
            offen.pop_back();
        else if (!zu && !name.empty() && !text.substr(0, ende).ends_with(u"/>") &&
                 !(html && IstLeeresElement(name))) {
            offen.push_back(name);
            // Jumps over the contents, so that a "<b>" inside a script doesn't count as an
            // element. The closing tag is read on the next turn and pops the script.
            if (const int32_t roh = html ? Rohes(name) : 0)
                ende = RohesEnde(text, ende, roh);
        }
        ort = ende;
    }
    return offen.empty() ? std::u16string_view() : offen.back();
}

} // namespace

const Ref<XmlSprache>& XmlSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<XmlSprache>());
    return sprache;
}

int32_t XmlSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                            std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    int32_t roh = zustand >> RoheAb;
    zustand &= (1 << RoheAb) - 1;
    // Returning without roh loses nothing, because no comment or CDATA begins while roh is set and
    // content is being read.
    if (zustand == Kommentar && !l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(zeile, 0, u"-->")))
        return zustand;
    if (zustand == Cdata && !l.Nimm(CodeArt::Zeichenkette, Lexerhilfe::BisEnde(zeile, 0, u"]]>")))
        return zustand;
    if (zustand == Doppelt || zustand == Einfach)
        zustand = LiesWert(l, 0, zustand);
    else if (zustand != Tag)
        zustand = Inhalt;
    while (l.Weiter()) {
        if (zustand == Tag) {
            // Has to be asked before LiesTag moves the reader on. An element closed by "/>" has no
            // contents to skip.
            const bool leer = l.Steht(u"/>");
            zustand = LiesTag(l);
            if (leer)
                roh = 0;
            continue;
        }
        if (roh > 0) {
            l.Lasse(RohesEnde(zeile, l.Ort(), roh) - l.Ort());
            if (l.AmEnde())
                break;
            roh = 0;
        }
        // The place behind the next "<" or "&", or the line's length if there is none, so name - 1
        // is always a valid index.
        const size_t name = std::min(zeile.find_first_of(u"<&", l.Ort()), zeile.size() - 1) + 1;
        if (IstHtml() && zeile[name - 1] == u'<' && name < zeile.size() &&
            Ist(zeile[name], Zeichen::Leerraum)) {
            l.Lasse(name - l.Ort()); // no tag, but a comparison
            continue;
        }
        zustand = LiesInhalt(l);
        // With "<script>" roh becomes 1 while the tag is read; behind the ">" the state is 8 and
        // the contents are skipped. For "</script>" the name read here is empty, as a slash stands
        // first, so roh stays 0.
        if (IstHtml() && zustand == Tag)
            roh = Rohes(zeile.substr(name, Laufende(zeile, name, Namenszeichen) - name));
    }
    return roh << RoheAb | zustand;
}

bool XmlSprache::IstWortzeichen(char16_t zeichen) const { return Ist(zeichen, Namenszeichen); }

void XmlSprache::Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const {
    auto davor = text.substr(0, ort);
    if (auto attribut = AttributKontext(davor)) {
        AttributWerte(*attribut, ziel);
    } else {
        // The text is cut before the "</" being typed, which would otherwise close the very
        // element that is looked for.
        auto schlusstag = SchlusstagAnfang(davor);
        auto element =
            schlusstag ? OffenesElement(text.substr(0, *schlusstag), IstHtml()) : std::u16string_view();
        if (!element.empty())
            ziel.push_back({std::u16string(element), CodeVorschlagArt::Schluesselwort, u"Schlusstag"});
        EigeneVorschlaege(ziel);
    }
    Vorschlagshilfe::Dokumentwoerter(
        text, ort, [](char16_t c) { return Ist(c, Namenszeichen); }, ziel, FesteNamen(), 3);
}

} // namespace Tervan::Global::Sprachen
