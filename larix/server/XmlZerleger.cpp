/*
 * Cuts a text into pieces of markup in one pass, and gives a result for broken input too. Lauf
 * chooses by the characters at ort_, and Tag goes on until the tag ends. Neu records a piece and
 * moves ort_ behind it. White space in a tag gets no piece, so neighbouring pieces can have a gap
 * between them.
 */
#include "larix/server/XmlZerleger.h"

#include <algorithm>

namespace Tervan::UI::Larix::Sprachserver {

std::vector<Stueck> XmlZerleger::Zerlege(std::u16string_view text) {
    XmlZerleger zerleger(text);
    zerleger.Lauf();
    return std::move(zerleger.stuecke_);
}

void XmlZerleger::Lauf() {
    while (!Voll()) {
        const std::u16string_view rest = text_.substr(ort_);
        if (rest[0] != u'<')
            Neu(StueckArt::Text, std::min(rest.find(u'<'), rest.size()));
        else if (rest.starts_with(u"<!--"))
            BisMarke(u"-->", StueckArt::Kommentar);
        else if (rest.starts_with(u"<![CDATA["))
            BisMarke(u"]]>", StueckArt::CData);
        else if (rest.starts_with(u"<?"))
            BisMarke(u"?>", StueckArt::Anweisung);
        else if (rest.starts_with(u"<!"))
            BisMarke(u">", StueckArt::Anweisung);
        else
            Tag();
    }
}

void XmlZerleger::Neu(StueckArt art, size_t laenge, bool offen) {
    stuecke_.push_back({art, offen, static_cast<uint32_t>(ort_), static_cast<uint32_t>(laenge)});
    ort_ += laenge;
}

void XmlZerleger::BisMarke(std::u16string_view marke, StueckArt art) {
    // The search begins behind the first two characters, so the "?" of "<?>" can't serve as part
    // of the end. "<!-->" does count as a whole comment.
    const size_t ende = text_.find(marke, ort_ + 2);
    const bool offen = ende == text_.npos;
    Neu(art, (offen ? text_.size() : ende + marke.size()) - ort_, offen);
}

size_t XmlZerleger::Namenslaenge() const {
    size_t ende = ort_;
    while (ende < text_.size() && IstNamenszeichen(text_[ende]))
        ende++;
    return ende - ort_;
}

void XmlZerleger::Tag() {
    const bool endTag = text_.substr(ort_).starts_with(u"</");
    Neu(endTag ? StueckArt::EndTagAuf : StueckArt::TagAuf, endTag ? 2 : 1);
    if (const size_t laenge = Namenslaenge())
        Neu(StueckArt::ElementName, laenge);
    // A "<" ends an unfinished tag without a closing piece, and Lauf begins the next one there.
    while (!Voll() && text_[ort_] != u'<') {
        const char16_t c = text_[ort_];
        if (c == u'>')
            return Neu(StueckArt::TagZu, 1);
        if (text_.substr(ort_).starts_with(u"/>"))
            return Neu(StueckArt::LeerTagZu, 2);
        if (c == u'"' || c == u'\'')
            Wert();
        else if (c == u'=')
            Neu(StueckArt::Gleich, 1);
        else if (const size_t laenge = Namenslaenge())
            Neu(StueckArt::AttributName, laenge);
        else if (IstWhiteSpace(c))
            ort_++;
        else
            Neu(StueckArt::Fremd, 1);
    }
}

/// Up to the other quote. A "<" can't stand in a value: there the next tag begins.
void XmlZerleger::Wert() {
    const char16_t ende[] = {text_[ort_], u'<', u'\0'};
    const size_t stelle = std::min(text_.find_first_of(ende, ort_ + 1, 2), text_.size());
    const bool zu = stelle < text_.size() && text_[stelle] != u'<';
    // The closing quote belongs to the piece, a "<" doesn't: "ab" in quotes has length 4, and
    // without the second quote it is 3 and open.
    Neu(StueckArt::Wert, stelle - ort_ + zu, !zu);
}

} // namespace Tervan::UI::Larix::Sprachserver
