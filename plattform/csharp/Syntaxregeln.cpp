#include "plattform/csharp/Syntaxregeln.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Zerleger.h"

#include <algorithm>
#include <array>

namespace Tervan::CSharp {

namespace {
// In the order of Schluesselwort.
constexpr std::u16string_view Woerter[] = {
    u"abstract", u"as",         u"base",    u"bool",     u"break",     u"byte",     u"case",
    u"catch",    u"char",       u"checked", u"class",    u"const",     u"continue", u"decimal",
    u"default",  u"delegate",   u"do",      u"double",   u"else",      u"enum",     u"event",
    u"explicit", u"extern",     u"false",   u"finally",  u"fixed",     u"float",    u"for",
    u"foreach",  u"goto",       u"if",      u"implicit", u"in",        u"int",      u"interface",
    u"internal", u"is",         u"lock",    u"long",     u"namespace", u"new",      u"null",
    u"object",   u"operator",   u"out",     u"override", u"params",    u"private",  u"protected",
    u"public",   u"readonly",   u"ref",     u"return",   u"sbyte",     u"sealed",   u"short",
    u"sizeof",   u"stackalloc", u"static",  u"string",   u"struct",    u"switch",   u"this",
    u"throw",    u"true",       u"try",     u"typeof",   u"uint",      u"ulong",    u"unchecked",
    u"unsafe",   u"ushort",     u"using",   u"virtual",  u"void",      u"volatile", u"while"};
static_assert(std::size(Woerter) == static_cast<size_t>(Schluesselwort::While));

constexpr size_t Fach(std::u16string_view text) {
    return (text[0] * 7u + text[1] * 33u + text.back() * 5u + text.size() * 61u) & 255;
}
constexpr auto Faecher = [] {
    std::array<uint8_t, 256> faecher{};
    for (size_t i = 0; i < std::size(Woerter); i++) {
        size_t f = Fach(Woerter[i]);
        while (faecher[f])
            f = (f + 1) & 255;
        faecher[f] = static_cast<uint8_t>(i + 1);
    }
    return faecher;
}();

void HaengeZeichenAn(std::u16string& aus, char32_t c, char16_t strich) {
    constexpr std::u16string_view kurz(u"\0\a\b\t\n\v\f\r", 8), buchstaben = u"0abtnvfr";
    if (c == strich || c == u'\\')
        aus.append({u'\\', static_cast<char16_t>(c)});
    else if (size_t i = c < 0x20 ? kurz.find(static_cast<char16_t>(c)) : kurz.npos; i != kurz.npos)
        aus.append({u'\\', buchstaben[i]});
    else if (Kategorie k = KategorieVon(c); k != Kategorie::Cc && k != Kategorie::Cn && k != Kategorie::Cs &&
                                            k != Kategorie::Zl && k != Kategorie::Zp)
        HaengeSkalarAn(aus, c);
    else if (c < 0x10000)
        aus.append(u"\\u").append(HexText(c, 4));
    else
        aus.append(u"\\U").append(HexText(c, 8));
}
} // namespace

Schluesselwort SyntaxFacts::GetKeywordKind(std::u16string_view text) {
    if (text.size() < 2 || text.size() > 10)
        return Schluesselwort::None;
    for (size_t f = Fach(text); Faecher[f]; f = (f + 1) & 255)
        if (Woerter[Faecher[f] - 1] == text)
            return static_cast<Schluesselwort>(Faecher[f]);
    return Schluesselwort::None;
}

bool SyntaxFacts::IsValidIdentifier(std::u16string_view text) {
    return !text.empty() && IstNamensanfang(text[0]) &&
           std::all_of(text.begin() + 1, text.end(), IstNamensteil);
}

std::u16string SyntaxFacts::Maskiere(std::u16string_view name) {
    std::u16string aus(GetKeywordKind(name) == Schluesselwort::None ? u"" : u"@");
    return aus.append(name);
}

std::u16string ObjectDisplay::FormatLiteral(std::u16string_view text) {
    std::u16string aus = u"\"";
    for (size_t i = 0; i < text.size();) {
        char16_t c = text[i];
        bool paar = IstHoheHaelfte(c) && IstImPaar(text, i + 1);
        HaengeZeichenAn(aus, paar ? NimmSkalar(text, i) : text[i++], u'"');
    }
    return aus += u'"';
}

std::u16string ObjectDisplay::FormatLiteral(char16_t zeichen) {
    std::u16string aus = u"'";
    HaengeZeichenAn(aus, zeichen, u'\'');
    return aus += u'\'';
}

} // namespace Tervan::CSharp
