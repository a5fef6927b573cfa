/*
 * Turns C# documentation XML into Markdown. Doku::Markdown feeds the nodes of an XmlLeser one by
 * one to a Wandler, which collects text while it is inside a summary, returns or remarks element.
 * XML that can't be read, or is too long, falls back to OhneTags, which merely drops the tags.
 * Both ways mask plain text through Maskiere, and code spans are built by Code, which gets its
 * fence from Zaun. The result is trimmed and cut to a maximum length at the end.
 */
#include "larix/server/Doku.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/xml/Xml.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr size_t MaxMarkdown = 8000, MaxXml = 1'000'000;

// Each run of white space becomes one space, and none is added at the start or after existing
// white space. So "a \n  b" gives "a b", and text after a paragraph break doesn't begin with a
// space.
void HaengeAn(std::u16string& ziel, std::u16string_view text, bool maskiert) {
    for (const char16_t c : text)
        if (!IstWhiteSpace(c))
            ziel += maskiert ? Doku::Maskiere({&c, 1}) : std::u16string(1, c);
        else if (!ziel.empty() && !IstWhiteSpace(ziel.back()))
            ziel += u' ';
}

class Wandler {
public:
    void Nimm(const XmlKnoten& knoten) {
        switch (knoten.Art) {
        case XmlArt::Element:
            return Element(knoten);
        case XmlArt::EndElement:
            return Ende(knoten.Name);
        default:
            if (tiefe_ > 0)
                HaengeAn(imCode_ ? code_ : text_, knoten.Wert, !imCode_);
        }
    }
    const std::u16string& Text() const { return text_; }

private:
    void Element(const XmlKnoten& knoten) {
        const std::u16string_view name = knoten.Name;
        if (tiefe_ == 0) {
            if (name != u"summary" && name != u"returns" && name != u"remarks")
                return;
            if (!text_.empty())
                text_ += u"\n\n";
            if (name == u"returns")
                text_ += u"**Rückgabe:** ";
            // Depth is 1 inside a section and grows with each nested element that has an end tag.
            // An empty section leaves it at 0, as no end tag will follow to take it back.
            tiefe_ = !knoten.IstLeer;
            return;
        }
        tiefe_ += !knoten.IstLeer;
        // Text within c is gathered apart and unmasked, since backslashes would show up literally
        // in a code span. Ende adds it once the element is complete.
        if (name == u"c" && !knoten.IstLeer) {
            code_.clear();
            imCode_ = true;
        } else if (name == u"see" || name == u"seealso") {
            for (const char16_t* attribut : {u"cref", u"langword", u"href"})
                if (const auto* wert = Attribut(knoten, attribut)) {
                    // An element with content of its own, as in <see cref="T:A.B">this</see>,
                    // shows that content through the ordinary text path instead of the name.
                    if (knoten.IstLeer)
                        text_ += Doku::Code(Doku::KurzerName(*wert));
                    break;
                }
        } else if (name == u"item") {
            text_ += u"\n- ";
        } else if (name == u"para") {
            text_ += u"\n\n";
        } else if (name == u"paramref" || name == u"typeparamref") {
            const auto* wert = Attribut(knoten, u"name");
            text_ += Doku::Code(wert ? *wert : std::u16string_view());
        }
    }
    void Ende(std::u16string_view name) {
        if (imCode_ && name == u"c") {
            imCode_ = false;
            if (!IstLeer(code_))
                text_ += Doku::Code(Trimme(code_));
        }
        // End tags outside of a section, such as that of the added doc element, must not push the
        // depth below 0, or the next section would be counted wrongly.
        tiefe_ -= tiefe_ > 0;
    }
    static const std::u16string_view* Attribut(const XmlKnoten& knoten, std::u16string_view name) {
        for (const XmlAttribut& attribut : knoten.Attribute)
            if (attribut.Name == name && attribut.Praefix.empty())
                return &attribut.Wert;
        return nullptr;
    }

    std::u16string text_, code_;
    int32_t tiefe_ = 0;
    bool imCode_ = false;
};

/// What is left of broken comments: everything outside of tags.
std::u16string OhneTags(std::u16string_view xml) {
    std::u16string text;
    bool imTag = false;
    for (const char16_t c : xml) {
        if (text.size() >= MaxMarkdown)
            break;
        if (!imTag && c != u'<')
            text += Doku::Maskiere({&c, 1});
        // Neither bracket of a tag is kept: "a <b>c" gives "a c". A < that is never closed
        // swallows the rest.
        imTag = imTag ? c != u'>' : c == u'<';
    }
    return text;
}

} // namespace

std::u16string Doku::Markdown(std::u16string_view xml) {
    if (IstLeer(xml))
        return {};
    std::u16string text;
    try {
        // Throwing here sends oversized input down the same way as malformed XML, without parsing
        // it.
        if (xml.size() > MaxXml)
            throw XmlException({}, MaxXml);
        // Comments may come without an element around them all.
        const std::u16string ganz = u"<doc>" + std::u16string(xml) + u"</doc>";
        XmlLeser leser(ganz);
        Wandler wandler;
        // Reading stops as soon as there is enough text, so an error further on goes unnoticed. An
        // error before that discards what was converted so far.
        while (const XmlKnoten* knoten = wandler.Text().size() < MaxMarkdown ? leser.Lies() : nullptr)
            wandler.Nimm(*knoten);
        text = wandler.Text();
    } catch (const XmlException&) {
        text = OhneTags(xml);
    }
    const std::u16string_view getrimmt = Trimme(text);
    if (getrimmt.size() <= MaxMarkdown)
        return std::u16string(getrimmt);
    return std::u16string(Kuerze(getrimmt, MaxMarkdown)) + u" …";
}

std::u16string Doku::Maskiere(std::u16string_view text) {
    std::u16string ergebnis;
    for (const char16_t c : text) {
        if (std::u16string_view(u"\\`*_[]<>()#!|&").find(c) != text.npos)
            ergebnis += u'\\';
        ergebnis += c;
    }
    return ergebnis;
}

std::u16string Doku::Zaun(std::u16string_view text, size_t mindestens) {
    size_t laengster = 0, lauf = 0;
    // The fence must be longer than the longest run of backticks in the text, or that run would
    // end it early: "a``b" needs three.
    for (const char16_t c : text)
        laengster = std::max(laengster, lauf = c == u'`' ? lauf + 1 : 0);
    return std::u16string(std::max(laengster + 1, mindestens), u'`');
}

std::u16string Doku::Code(std::u16string_view text) {
    const std::u16string zaun = Zaun(text, 1);
    // A backtick at either end would merge with the fence, so a space goes on both sides; Markdown
    // strips that pair again.
    const std::u16string_view luft = text.starts_with(u'`') || text.ends_with(u'`') ? u" " : u"";
    return (zaun + std::u16string(luft)).append(text).append(luft).append(zaun);
}

std::u16string Doku::KurzerName(std::u16string_view cref) {
    const bool istMethode = cref.starts_with(u"M:");
    if (cref.size() > 2 && cref[1] == u':')
        cref.remove_prefix(2);
    // Parameters go first, because their type names contain dots too: "M:A.B.Run(System.Int32)"
    // becomes "A.B.Run" and then "Run".
    cref = cref.substr(0, cref.find(u'('));
    const size_t letzter = cref.rfind(u'.');
    if (letzter != cref.npos && letzter > 0) {
        const size_t vorletzter = cref.rfind(u'.', letzter - 1);
        // Methods keep the last part alone, everything else the last two: "P:A.B.C" gives "B.C".
        // With a single dot the whole name stays.
        cref.remove_prefix(istMethode ? letzter + 1 : vorletzter == cref.npos ? 0 : vorletzter + 1);
    }
    std::u16string name(cref);
    std::ranges::replace(name, u'{', u'<');
    std::ranges::replace(name, u'}', u'>');
    return name;
}

} // namespace Tervan::UI::Larix::Sprachserver
