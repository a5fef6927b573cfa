#pragma once

#include "app/protokoll/Manifest.h"

#include <map>

namespace Tervan::Studio {

/// The languages that extensions declare. Filled while the studio starts, then only read, from any thread.
class SprachRegister final : public Objekt {
public:
    /// Who comes first keeps a language or an ending. What was refused, as messages.
    std::vector<std::u16string> Trage(const Manifest& manifest);

    /// By the ending of the file; null if nobody declared it.
    const SprachBeitrag* NachPfad(std::u16string_view pfad) const;
    const SprachBeitrag* Sprache(std::u16string_view id) const;
    /// The extension that declared the language; null if none did.
    const std::u16string* Erweiterung(std::u16string_view id) const;
    /// For people: the name of the language, or its id.
    std::u16string Anzeigename(std::u16string_view id) const;

private:
    struct Eintrag {
        SprachBeitrag Beitrag;
        std::u16string Erweiterung;
    };
    std::map<std::u16string, Eintrag, std::less<>> sprachen_;
    std::map<std::u16string, std::u16string, std::less<>> endungen_;
};

} // namespace Tervan::Studio
