/*
 * Finds elements, tags and attributes by scanning the markup itself, so it copes with pages that
 * are half written. An element is known by the index of its name, one behind its "<": Elementname
 * and Elternname give such an index, Elementbereich makes a range of it and MitZeile widens that
 * to whole lines. Wurzeltag cuts out the tag that IstGanzerTag and Attributwert read. No state is
 * kept, and returned views point into the caller's text, which must outlive them.
 */
#include "app/designer/Markupstelle.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::Studio::App {

/// Behind the ">" of the tag that begins at `von`; none in quotes counts.
static size_t Tagende(std::u16string_view text, size_t von) {
    // The quote that is open, or 0. Only the same character closes it, so the ">" in B='>' ends
    // nothing.
    char16_t zitat = 0;
    for (size_t i = von; i < text.size(); i++)
        if (zitat)
            zitat = text[i] == zitat ? 0 : zitat;
        else if (text[i] == u'"' || text[i] == u'\'')
            zitat = text[i];
        else if (text[i] == u'>')
            return i + 1;
    return text.npos;
}

// Counts the depth from tag to tag: an opening one adds 1, a closing one takes 1, a self-closing
// one changes nothing. In <A>x<B/></A> it goes 1, 1, 0, and the 0 marks the end. Comments and
// CDATA are jumped over.
std::pair<size_t, size_t> Elementbereich(std::u16string_view text, size_t name) {
    const size_t anfang = name - 1;
    int tiefe = 0;
    for (size_t von = anfang; von != text.npos;) {
        const std::u16string_view rest = text.substr(von);
        size_t bis;
        if (rest.starts_with(u"<!--"))
            bis = text.find(u"-->", von + 4);
        else if (rest.starts_with(u"<![CDATA["))
            bis = text.find(u"]]>", von);
        else {
            bis = Tagende(text, von);
            if (bis == text.npos)
                break;
            if (rest.starts_with(u"</"))
                tiefe--;
            else if (text[bis - 2] != u'/')
                tiefe++;
            if (tiefe <= 0)
                return {anfang, bis};
        }
        von = text.find(u'<', bis);
    }
    // Reached when the depth never came back to 0 or something stays open: "<Ab" alone gives {1,
    // 3}.
    return {name, std::min(text.find_first_of(u" \t\r\n/>", name), text.size())};
}

/// 0 in the first one.
static size_t Zeilenanfang(std::u16string_view text, size_t ort) {
    return ort == 0 ? 0 : text.find_last_of(u"\r\n", ort - 1) + 1;
}

std::pair<size_t, size_t> MitZeile(std::u16string_view text, std::pair<size_t, size_t> bereich) {
    const size_t zeile = Zeilenanfang(text, bereich.first);
    const size_t ende = text.find_first_not_of(u" \t", bereich.second);
    // Only blanks may stand in front and a line break must follow; otherwise the range stays as it
    // was, also on a last line without a break.
    if (text.find_first_not_of(u" \t", zeile) != bereich.first || ende == text.npos ||
        (text[ende] != u'\r' && text[ende] != u'\n'))
        return bereich;
    return {zeile, ende + (text.substr(ende).starts_with(u"\r\n") ? 2 : 1)};
}

std::optional<size_t> Elementname(std::u16string_view text, size_t ort) {
    // A place in the indentation moves to the first character behind it. With "<A>", a line break
    // and two blanks before "<B", index 4 becomes 6 and the name is at 7.
    const size_t erstes = std::min(text.find_first_not_of(u" \t", Zeilenanfang(text, ort)), text.size());
    const size_t tag = text.rfind(u'<', std::max(erstes, ort));
    if (tag == text.npos || tag + 1 >= text.size() || std::u16string_view(u"/!?").find(text[tag + 1]) < 3)
        return std::nullopt;
    return tag + 1;
}

std::optional<size_t> Elternname(std::u16string_view text, size_t name) {
    // Goes back tag by tag until a range reaches past the name. Siblings end before it, and an
    // element without an end has just its name as range, so neither is taken.
    for (size_t tag = name - 1; tag > 0 && (tag = text.rfind(u'<', tag - 1)) != text.npos;) {
        const std::u16string_view rest = text.substr(tag + 1);
        const bool eigenschaft = rest.substr(0, rest.find_first_of(u" \t\r\n/>")).find(u'.') != rest.npos;
        if (!eigenschaft && std::u16string_view(u"/!?").find(rest[0]) == rest.npos &&
            Elementbereich(text, tag + 1).second > name)
            return tag + 1;
    }
    return std::nullopt;
}

std::u16string_view Wurzeltag(std::u16string_view text) {
    for (size_t von = text.find(u'<'); von != text.npos; von = text.find(u'<', von + 1)) {
        // A tag without ">" counts as ending one behind the text: for "<B" 3 - 0 - 2 leaves one
        // character, the B.
        const std::u16string_view rest = text.substr(von);
        if (rest.starts_with(u"<!--"))
            von = std::min(text.find(u"-->", von), text.size());
        else if (!rest.starts_with(u"<?") && !rest.starts_with(u"<!"))
            return rest.substr(1, std::min(Tagende(text, von), text.size() + 1) - von - 2);
    }
    return {};
}

bool IstGanzerTag(std::u16string_view tag) {
    constexpr std::u16string_view luecken = u" \t\r\n";
    for (size_t ort = tag.find_first_of(luecken);;) {
        ort = tag.find_first_not_of(luecken, ort);
        if (ort >= tag.size() || tag.substr(ort) == u"/")
            return !tag.empty();
        const size_t gleich = tag.find(u'=', ort);
        // A blank or quote in the name shows that something is missing before it: in b c="1" the
        // name would be "b c".
        const std::u16string_view name = Trimme(tag.substr(ort, gleich - ort));
        if (gleich == tag.npos || name.find_first_of(u" \t\r\n\"'") != name.npos)
            return false;
        const size_t anfang = tag.find_first_not_of(luecken, gleich + 1);
        if (anfang == tag.npos || (tag[anfang] != u'"' && tag[anfang] != u'\''))
            return false;
        ort = tag.find(tag[anfang], anfang + 1);
        if (ort == tag.npos)
            return false;
        ort++;
    }
}

std::optional<std::u16string_view> Attributwert(std::u16string_view tag, std::u16string_view name) {
    constexpr std::u16string_view luecken = u" \t\r\n";
    for (size_t von = tag.find_first_of(luecken); von < tag.size();) {
        von = std::min(tag.find_first_not_of(luecken, von), tag.size());
        const size_t gleich = tag.find(u'=', von), zitat = tag.find_first_of(u"\"'", gleich);
        const size_t ende = zitat == tag.npos ? tag.npos : tag.find(tag[zitat], zitat + 1);
        if (ende == tag.npos)
            return std::nullopt;
        if (tag.substr(von, std::min(tag.find_first_of(luecken, von), gleich) - von) == name)
            return tag.substr(zitat + 1, ende - zitat - 1);
        von = ende + 1;
    }
    return std::nullopt;
}

std::optional<size_t> Spaeter(std::u16string_view damals, std::u16string_view jetzt, size_t ort) {
    // What both texts share at the front and at the back has at most moved. When <A B='1'/><C/>
    // gets B='234', the C at 11 lies in the shared end and goes to 11 + 16 - 14 = 13.
    const size_t vorn = size_t(std::ranges::mismatch(damals, jetzt).in1 - damals.begin());
    if (ort < vorn)
        return ort;
    const auto hinten = std::mismatch(damals.rbegin(), damals.rend(), jetzt.rbegin(), jetzt.rend()).first;
    if (ort < size_t(damals.rend() - hinten))
        return std::nullopt;
    return ort + jetzt.size() - damals.size();
}

} // namespace Tervan::Studio::App
