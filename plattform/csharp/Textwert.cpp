#include "plattform/csharp/Textwert.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Direktiven.h"

#include <algorithm>
#include <vector>

namespace Tervan::CSharp {

namespace {

int Hexwert(char16_t c) {
    if (c >= u'0' && c <= u'9')
        return c - u'0';
    c |= 0x20;
    return c >= u'a' && c <= u'f' ? c - u'a' + 10 : -1;
}

/// `i` stands behind the backslash, and moves behind what belongs to it.
void HaengeMaskeAn(std::u16string& aus, std::u16string_view text, size_t& i) {
    char16_t c = text[i++];
    constexpr std::u16string_view buchstaben = u"0abtnvfre", werte(u"\0\a\b\t\n\v\f\r\x1B", 9);
    if (size_t wo = buchstaben.find(c); wo != buchstaben.npos) {
        aus += werte[wo];
        return;
    }
    size_t stellen = c == u'U' ? 8 : c == u'u' || c == u'x' ? 4 : 0;
    if (!stellen) {
        aus += c;
        return;
    }
    char32_t wert = 0;
    for (; stellen && i < text.size() && Hexwert(text[i]) >= 0; stellen--)
        wert = wert * 16 + static_cast<char32_t>(Hexwert(text[i++]));
    if (wert < 0x10000)
        aus += static_cast<char16_t>(wert); // also halves of pairs
    else
        HaengeSkalarAn(aus, wert);
}

/// The lines between the quotes, less the space that stands before the last ones.
std::u16string Rohtext(std::u16string_view text) {
    size_t striche = text.find_first_not_of(u'"');
    if (striche == text.npos || text.size() < 2 * striche)
        return {};
    text = text.substr(striche, text.size() - 2 * striche);
    auto zeilenende = std::ranges::find_if(text, IstZeilenende);
    if (zeilenende == text.end())
        return std::u16string(text);
    auto hinter = [&](size_t i) { return text.substr(i).starts_with(u"\r\n") ? i + 2 : i + 1; };
    size_t letzte = text.size();
    while (!IstZeilenende(text[letzte - 1]))
        letzte--;
    std::u16string_view einzug = text.substr(letzte);
    size_t ende = letzte - (letzte > 1 && text.substr(letzte - 2, 2) == u"\r\n" ? 2 : 1);
    std::u16string aus;
    for (size_t i = hinter(static_cast<size_t>(zeilenende - text.begin())); i < ende;) {
        if (text.substr(i).starts_with(einzug))
            i += einzug.size();
        size_t schluss = i;
        while (schluss < ende && !IstZeilenende(text[schluss]))
            schluss++;
        size_t naechste = std::min(schluss < ende ? hinter(schluss) : ende, ende);
        aus += text.substr(i, naechste - i);
        i = naechste;
    }
    return aus;
}

} // namespace

std::optional<std::u16string> Textwert(std::u16string_view literal) {
    size_t anfang = literal.find(u'"');
    std::u16string_view vorsatz = literal.substr(0, anfang);
    literal.remove_prefix(anfang);
    bool woertlich = vorsatz.find(u'@') != vorsatz.npos, dollar = vorsatz.find(u'$') != vorsatz.npos;
    if (!woertlich && literal.starts_with(u"\"\"\""))
        return dollar ? std::nullopt : std::optional(Rohtext(literal));
    literal.remove_prefix(1);
    if (literal.ends_with(u'"'))
        literal.remove_suffix(1);
    std::u16string aus;
    for (size_t i = 0; i < literal.size();) {
        char16_t c = literal[i++];
        if (c == u'\\' && !woertlich && i < literal.size()) {
            HaengeMaskeAn(aus, literal, i);
            continue;
        }
        if (dollar && (c == u'{' || c == u'}')) {
            if (i >= literal.size() || literal[i] != c)
                return std::nullopt;
            i++;
        } else if (woertlich && c == u'"') {
            i++;
        }
        aus += c;
    }
    return aus;
}

char16_t Zeichenwert(std::u16string_view literal) {
    std::u16string aus;
    size_t i = 2;
    if (literal.size() > 2 && literal[1] == u'\\')
        HaengeMaskeAn(aus, literal, i);
    else
        aus = literal.substr(1, 1);
    return aus.empty() ? u'\0' : aus[0];
}

} // namespace Tervan::CSharp
