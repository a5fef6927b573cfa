#pragma once

#include "global/sprachen/Namensworte.h"
#include "global/sprachen/Wortliste.h"

namespace Tervan::Global::Sprachen {

/// A kind of string: its mark opens and closes it.
struct CodeZeichenkette {
    std::u16string Begrenzer;
    bool MehrereZeilen = false;
    bool Roh = false; ///< as in C++: R"mark( … )mark", with any mark
    bool operator==(const CodeZeichenkette&) const = default;
};

/// What an extension says of a language's colours.
struct CodeRegeln {
    std::u16string Name;
    std::vector<std::u16string> Schluesselwoerter;
    std::vector<std::u16string> Typen;
    bool GrossKleinEgal = false; // for words and comments
    std::optional<std::u16string> Zeilenkommentar;
    std::optional<std::pair<std::u16string, std::u16string>> Blockkommentar;
    std::vector<CodeZeichenkette> Zeichenketten;
    std::optional<char16_t> Fluchtzeichen = u'\\';
    Namensworte Namen;
    bool operator==(const CodeRegeln&) const = default;
};

/// A language made of rules. State: 1 in the block comment, 2 + k in a string of kind k; in a raw one, what
/// tells its mark from others.
class RegelSprache final : public ICodeSprache {
    TERVAN_KLASSE(RegelSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    /// Null when the rules break a limit; `meldung` then says which.
    static Ref<RegelSprache> Baue(CodeRegeln regeln, std::u16string& meldung);
    /// The first broken limit, or an empty text.
    static std::u16string Pruefe(const CodeRegeln& regeln);

    /// Only Baue checks the rules.
    explicit RegelSprache(CodeRegeln regeln);

    const std::u16string& Name() const { return regeln_.Name; }
    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    const Namensworte& Namen() const override { return regeln_.Namen; }

private:
    int32_t Lies(class Zeilenleser& l) const;
    int32_t LiesKette(Zeilenleser& l, size_t ab, size_t k) const;
    static int32_t LiesRohe(Zeilenleser& l, size_t ab, int32_t marke);
    size_t Zahlende(std::u16string_view zeile, size_t ab) const;
    bool Steht(const Zeilenleser& l, std::u16string_view zeichen) const;
    struct Reichweite KetteEnde(std::u16string_view zeile, size_t ab, std::u16string_view begrenzer) const;

    const CodeRegeln regeln_; // the longest string marks first
    const GrossKlein schreibung_;
    const Wortliste woerter_;
};

} // namespace Tervan::Global::Sprachen
