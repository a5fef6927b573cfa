#pragma once

#include "app/protokoll/Manifest.h"

#include <map>
#include <mutex>

namespace Tervan::Studio {

/// The languages that extensions declare. Filled while the studio starts; from then on, any thread may use
/// it.
class SprachRegister final : public Objekt {
public:
    /// Who comes first keeps a language or an ending. What was refused, as messages.
    std::vector<std::u16string> Trage(const Manifest& manifest);

    /// By the ending of the file, or as it was found out; null if nobody declared it.
    const SprachBeitrag* NachPfad(std::u16string_view pfad) const;
    /// Where that tells nothing, the text may, in its first line.
    const SprachBeitrag* NachText(std::u16string_view pfad, std::u16string_view text);
    /// A file of that language has led there. Many headers of C++ have no ending.
    void MerkeZiel(std::u16string_view pfad, std::u16string_view sprache);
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
    mutable std::mutex sperre_;
    std::map<std::u16string, const SprachBeitrag*, std::less<>> gefundene_; // files without a known ending
};

} // namespace Tervan::Studio
