#pragma once

#include "basis/objekte/Wert.h"

#include <span>
#include <string>
#include <vector>

/// Languages as extensions declare them. Texts that may be absent are empty then.
namespace Tervan::Studio {

struct ZeichenkettenBeitrag {
    std::u16string Begrenzer;
    bool MehrereZeilen = false;
    bool Roh = false; ///< as in C++: R"mark( … )mark", with any mark
    TERVAN_VERBUND(ZeichenkettenBeitrag, Begrenzer, MehrereZeilen, Roh)
};

/// A highlighting made of rules.
struct RegelBeitrag {
    std::vector<std::u16string> Schluesselwoerter;
    std::vector<std::u16string> Typen;
    bool GrossKleinEgal = false;
    std::u16string Zeilenkommentar;
    std::u16string BlockAnfang, BlockEnde;
    std::vector<ZeichenkettenBeitrag> Zeichenketten;
    std::optional<char16_t> Fluchtzeichen = u'\\';
    std::vector<std::u16string> NeuerName;           ///< words behind which a name is always new: "# define"
    std::vector<std::u16string> VielleichtNeuerName; ///< "class"; "^import" only where it begins the line
    TERVAN_VERBUND(RegelBeitrag, Schluesselwoerter, Typen, GrossKleinEgal, Zeilenkommentar, BlockAnfang,
                   BlockEnde, Zeichenketten, Fluchtzeichen, NeuerName, VielleichtNeuerName)
};

struct SprachBeitrag {
    std::u16string Id;
    std::u16string Name;
    std::vector<std::u16string> Endungen; ///< in lower case, without dot
    std::u16string Hervorhebung;          ///< one of CodeSprachen::Namen()
    std::optional<RegelBeitrag> Regeln;
    bool Leerzeichen = false; ///< new files are indented with them unless the user has said otherwise
    std::vector<std::u16string> Kennworte; ///< in lower case; "-*- one of them -*-" stands in the first line
    TERVAN_VERBUND(SprachBeitrag, Id, Name, Endungen, Hervorhebung, Regeln, Leerzeichen, Kennworte)
};

namespace SprachGrenzen {

/// Whether an extension may send this notification to a language server. Start, end and documents belong to
/// the studio.
bool IstErlaubteMeldung(std::u16string_view methode);

} // namespace SprachGrenzen

} // namespace Tervan::Studio
