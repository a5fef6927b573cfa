/*
 * Turns half-typed markup into text that an XML reader can take, mostly by putting spaces over
 * what is broken so that places stay the same. Tagfolge walks the pieces of the original text and
 * reads whole tags, while a Tagstapel holds the elements still open. Repariere blanks broken tags
 * before the cursor, writes the tag under it anew and lets HaengeRestAn append what follows with
 * the ends that are lacking. OhneHalbes and LoescheAn only blank and never insert. Half entities
 * go last, over the whole result.
 */
#include "larix/server/Reparatur.h"

#include <algorithm>
#include <unordered_set>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

bool ErklaertNamensraum(std::u16string_view name) { return name == u"xmlns" || name.starts_with(u"xmlns:"); }

// Values are written anew in double quotes, whatever quotes they had: 'a"b' becomes "a&quot;b".
void HaengeWertAn(std::u16string& ziel, std::u16string_view wert) {
    for (const char16_t c : wert)
        if (c == u'"')
            ziel += u"&quot;";
        else
            ziel += c;
}

/// The tag with its complete attributes, without the one that is being typed.
void HaengeTagAn(std::u16string& ziel, const Kontext& kontext, bool leer) {
    const Tag& tag = *kontext.Tag;
    ziel.append(u"<").append(tag.Name);
    std::unordered_set<std::u16string_view> namen;
    for (const TagAttribut& attribut : tag.Attribute) {
        // XML allows a name only once in a tag, so a later attribute of the same name is left out.
        const bool schonDa = !namen.insert(attribut.Name).second;
        // A namespace declaration stays even while the cursor is in it, as the prefixes used in
        // the tag and below depend on it.
        const bool wirdGetippt = kontext.Attribut && attribut.NameAnfang == kontext.Attribut->NameAnfang;
        if (!attribut.Vollstaendig || (wirdGetippt && !ErklaertNamensraum(attribut.Name)) || schonDa)
            continue;
        ziel.append(u" ").append(attribut.Name).append(u"=\"");
        HaengeWertAn(ziel, attribut.Wert);
        ziel += u'"';
    }
    ziel += leer ? u" />" : u">";
}

/// A "&" that begins no entity.
void LoescheHalbeEntitaeten(std::u16string& text) {
    for (size_t i = 0; (i = text.find(u'&', i)) != text.npos; i++) {
        // An entity needs a ";" before any of the other characters and something in between:
        // "&amp;" stays, while the "&" of "a & b", "&&" or "&;" becomes a space.
        const size_t ende = text.find_first_of(u"&;<> \n", i + 1);
        if (ende == text.npos || ende == i + 1 || text[ende] != u';')
            text[i] = u' ';
    }
}

/// Line ends stay: places have lines.
void Loesche(std::u16string& text, size_t von, size_t bis) {
    for (size_t i = von; i < bis; i++)
        if (text[i] != u'\n' && text[i] != u'\r')
            text[i] = u' ';
}
void Loesche(std::u16string& text, const Tag& tag) { Loesche(text, tag.Anfang, *tag.Ende); }

/// What follows stays where it is, at least on its line: else it would be found in place of what was left
/// out. What stands from `ab` on is all that there is instead.
void HaengeLueckeAn(std::u16string& ziel, size_t ab, std::u16string_view statt) {
    // Say "<a />" stands for "<a", two spaces, a line break and " y". The first 5 of those 7
    // characters hold one break that the replacement lacks, so a break is added, and the other 2
    // characters follow as spaces. What comes next is then on the same line and column as before.
    const size_t neue = std::min(ziel.size() - ab, statt.size());
    const auto zeilen = [](std::u16string_view text) { return std::ranges::count(text, u'\n'); };
    const auto fehlen = zeilen(statt.substr(0, neue)) - zeilen(std::u16string_view(ziel).substr(ab));
    // The difference is negative when a kept value brings a line break that stood further back in
    // the original.
    ziel.append(size_t(std::max<ptrdiff_t>(fehlen, 0)), u'\n').append(statt.substr(neue));
    Loesche(ziel, ziel.size() - (statt.size() - neue), ziel.size());
}

/// All in a tag but its name and its complete attributes. It begins at `anfang` in the text.
void LoescheHalbeAttribute(std::u16string& text, const Tag& tag, size_t anfang) {
    // The tag's places count in the original text; in this one it may have moved, so they are
    // shifted by the distance of the two beginnings.
    const auto loesche = [&](size_t von, size_t bis) {
        Loesche(text, von - tag.Anfang + anfang, bis - tag.Anfang + anfang);
    };
    size_t ab = tag.NameAnfang + tag.Name.size();
    std::unordered_set<std::u16string_view> namen;
    for (const TagAttribut& attribut : tag.Attribute)
        if (attribut.Vollstaendig && namen.insert(attribut.Name).second) {
            // Clears the gap between the last kept attribute and this one. In <a b="1" c d="2">
            // the value of b begins at 6, so `ab` becomes 6 + 1 + 1 = 8, behind its quote; d
            // begins at 11, and 8 to 11 with the lone c is blanked.
            loesche(ab, attribut.NameAnfang);
            ab = *attribut.WertAnfang + attribut.Wert.size() + 1;
        }
    loesche(ab, *tag.Ende - (tag.Leer ? 2 : 1));
}

/// One after the other, and what they open and close.
class Tagfolge {
public:
    // Holds only views: text and pieces must outlive it and stay unchanged. A copy is cheap and
    // reads ahead without moving the first one.
    Tagfolge(std::u16string_view text, std::span<const Stueck> stuecke) : text_(text), stuecke_(stuecke) {}

    bool IstTag() const {
        return stuecke_[i_].Art == StueckArt::TagAuf || stuecke_[i_].Art == StueckArt::EndTagAuf;
    }
    bool IstEnde() const { return i_ >= stuecke_.size(); }
    size_t Ort() const { return IstEnde() ? text_.size() : stuecke_[i_].Anfang; }
    void Weiter() { i_++; }

    /// With its end, also where it has none.
    struct Gelesen : Tag {
        bool IstEndTag, Ganz;
    };
    Gelesen Lies() {
        const bool endTag = stuecke_[i_].Art == StueckArt::EndTagAuf;
        Gelesen tag{Kontextleser::LiesTag(text_, stuecke_, i_), endTag, false};
        if (!tag.Ende && !tag.Attribute.empty())
            SucheEnde(tag);
        // Decided before a missing end is filled in below, or each tag with a name would count as
        // whole.
        tag.Ganz = tag.Ende && !tag.Name.empty();
        // Without an end of its own the tag reaches to the next unread piece, or to the end of the
        // text. Callers can therefore use Ende unasked.
        if (!tag.Ende)
            tag.Ende = Ort();
        return tag;
    }

private:
    /// A value without its second quote goes on over the end of the tag.
    static void SucheEnde(Tag& tag) {
        const TagAttribut& letztes = tag.Attribute.back();
        // In <a b="x> the value is taken as "x>" and begins at 6. The ">" is at 1 in it, so the
        // tag ends at 6 + 1 + 1 = 8.
        const size_t ende = letztes.Wert.find(u'>');
        if (ende == letztes.Wert.npos)
            return;
        tag.Ende = *letztes.WertAnfang + ende + 1;
        tag.Leer = ende > 0 && letztes.Wert[ende - 1] == u'/';
    }

    const std::u16string_view text_;
    const std::span<const Stueck> stuecke_;
    size_t i_ = 0;
};

/// Puts spaces in place of the tags before `bis` that have no end or no partner, and of half attributes;
/// gives those that are open there.
Tagstapel LoescheHalbe(std::u16string& text, Tagfolge& folge, size_t bis) {
    // Blanking keeps the length, so places in the original, which `folge` walks, hold in `text`
    // too.
    Tagstapel offene;
    while (!folge.IstEnde() && folge.Ort() < bis) {
        if (!folge.IstTag()) {
            folge.Weiter();
            continue;
        }
        Tagfolge::Gelesen tag = folge.Lies();
        if (!tag.Ganz) {
            Loesche(text, tag);
            continue;
        }
        LoescheHalbeAttribute(text, tag, tag.Anfang);
        if (!tag.IstEndTag) {
            if (!tag.Leer)
                offene.Oeffne(std::move(tag));
        } else if (!offene.Hat(tag.Name)) {
            Loesche(text, tag);
        } else {
            // An end tag closes its nearest namesake; what was opened in between has no partner.
            // In <a><b></a> the <b> is blanked and the pair of a stays.
            while (offene.Letzter().Name != tag.Name)
                Loesche(text, offene.Schliesse());
            offene.Schliesse();
        }
    }
    return offene;
}

/// All that follows, with an end for each element that has none.
void HaengeRestAn(std::u16string& ziel, std::u16string_view text, Tagfolge folge, Tagstapel offene) {
    const auto schliesse = [&] { ziel.append(u"</").append(offene.Schliesse().Name).append(u">"); };
    while (!folge.IstEnde()) {
        const size_t anfang = folge.Ort();
        if (!folge.IstTag()) {
            folge.Weiter();
            ziel += text.substr(anfang, folge.Ort() - anfang);
            continue;
        }
        Tagfolge::Gelesen tag = folge.Lies();
        // This also meets the end tag of an element that Repariere has written as empty: nothing
        // is open for it any more.
        if (!tag.Ganz || (tag.IstEndTag && !offene.Hat(tag.Name))) {
            HaengeLueckeAn(ziel, ziel.size(), text.substr(anfang, *tag.Ende - anfang));
            continue;
        }
        // With a and b open, </a> becomes </b></a>.
        while (tag.IstEndTag && offene.Letzter().Name != tag.Name)
            schliesse();
        ziel += text.substr(anfang, *tag.Ende - anfang);
        // Measured back from the end of the result, since inserted ends may have moved the tag.
        LoescheHalbeAttribute(ziel, tag, ziel.size() - (*tag.Ende - anfang));
        if (tag.IstEndTag)
            offene.Schliesse();
        else if (!tag.Leer)
            offene.Oeffne(std::move(tag));
    }
    // What is still open is closed from the inside out; with an empty `folge` this is all that
    // happens.
    while (!offene.IstLeer())
        schliesse();
}

} // namespace

std::u16string Reparatur::Repariere(std::u16string_view text, std::span<const Stueck> stuecke,
                                    const Kontext& kontext, size_t offset, bool mitRest) {
    // The cut is before the tag under the cursor, or else before an entity that is being typed.
    const size_t bis =
        kontext.Tag ? kontext.Tag->Anfang : OhneHalbeEntitaet(text, std::min(offset, text.size()));
    std::u16string ergebnis(text.substr(0, bis));
    ergebnis.reserve(text.size() + 64);
    Tagfolge folge(text, stuecke);
    Tagstapel offene = LoescheHalbe(ergebnis, folge, bis);
    // Looks ahead on a copy. A whole tag stays in `folge` and is appended with the rest like any
    // other.
    const bool istGanz = kontext.Art == KontextArt::Starttag && Tagfolge(folge).Lies().Ganz;
    if (kontext.Tag && !istGanz) { // else only its name is looked at
        Tagfolge::Gelesen tag = folge.Lies();
        const auto halbes = text.substr(bis, *tag.Ende - bis);
        // Relies on the order of the values in KontextArt. For smaller ones nothing is written,
        // and the gap below covers the whole tag with spaces.
        if (kontext.Art >= KontextArt::Attributstelle && !kontext.Tag->Name.empty()) {
            // An unfinished tag is written as empty, as nobody can tell what belongs in it. One
            // that isn't empty is opened, so that its end tag further on finds it.
            const bool leer = !tag.Ganz || tag.Leer || !mitRest;
            HaengeTagAn(ergebnis, kontext, leer);
            if (!leer)
                offene.Oeffne(std::move(tag));
        }
        HaengeLueckeAn(ergebnis, bis, halbes);
    }
    HaengeRestAn(ergebnis, text, mitRest ? folge : Tagfolge(text, {}), std::move(offene));
    LoescheHalbeEntitaeten(ergebnis);
    return ergebnis;
}

std::u16string Reparatur::OhneHalbes(std::u16string_view text, std::span<const Stueck> stuecke) {
    std::u16string ergebnis(text);
    Tagfolge folge(text, stuecke);
    // Here the tags still open at the end have no partner either and are blanked too.
    for (Tagstapel offene = LoescheHalbe(ergebnis, folge, text.size()); !offene.IstLeer();)
        Loesche(ergebnis, offene.Schliesse());
    LoescheHalbeEntitaeten(ergebnis);
    return ergebnis;
}

bool Reparatur::LoescheAn(std::u16string& text, size_t ort) {
    // The copy is what `folge` and the pieces refer to while `text` changes.
    const std::u16string alter = text;
    const std::vector<Stueck> stuecke = XmlZerleger::Zerlege(alter);
    for (Tagfolge folge(alter, stuecke); !folge.IstEnde() && folge.Ort() <= ort;) {
        if (!folge.IstTag()) {
            folge.Weiter();
            continue;
        }
        const Tagfolge::Gelesen tag = folge.Lies();
        if (ort >= *tag.Ende)
            continue;
        // From the name up to and including the closing quote only the attribute goes; elsewhere
        // the whole tag does.
        for (const TagAttribut& a : tag.Attribute)
            if (a.Vollstaendig && a.NameAnfang <= ort && ort <= *a.WertAnfang + a.Wert.size()) {
                Loesche(text, a.NameAnfang, *a.WertAnfang + a.Wert.size() + 1);
                return text != alter;
            }
        Loesche(text, tag);
        // Read anew, as the old pieces still show the blanked tag.
        text = OhneHalbes(text, XmlZerleger::Zerlege(text)); // without its partner
        return text != alter;
    }
    // No tag covers the place, so the last piece that begins at or before it is meant. Text loses
    // one character, any other piece goes whole.
    const auto danach = std::ranges::upper_bound(stuecke, ort, {}, &Stueck::Anfang);
    if (danach == stuecke.begin())
        return false;
    const Stueck& s = *std::prev(danach);
    const bool istText = s.Art == StueckArt::Text;
    Loesche(text, istText ? ort : s.Anfang, istText ? std::min(ort + 1, text.size()) : s.Ende());
    return text != alter;
}

size_t Reparatur::OhneHalbeEntitaet(std::u16string_view text, size_t offset) {
    constexpr size_t laengste = 12;
    // Goes back over letters, digits and "#", at most 12 characters. For "a &am" and offset 5 it
    // finds the "&" and gives 2; behind "&amp;" the ";" stops it at once.
    for (size_t i = offset; i > 0 && offset - i < laengste;) {
        const char16_t c = text[--i], klein = c | 0x20;
        if (c == u'&')
            return i;
        if (c != u'#' && !(c >= u'0' && c <= u'9') && !(klein >= u'a' && klein <= u'z'))
            break;
    }
    return offset;
}

} // namespace Tervan::UI::Larix::Sprachserver
