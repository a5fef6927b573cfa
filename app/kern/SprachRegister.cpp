/*
 * Keeps which extension contributed which language and finds the language of a file. Trage fills
 * the maps by id and by ending, and whoever comes first keeps an entry. NachPfad tries the ending
 * and then gefundene_, the paths that NachText and MerkeZiel remembered. The lookups return
 * pointers into the register, which must not be used after it is gone. The lock covers only
 * gefundene_, so registering has to be finished before other threads look anything up.
 */
#include "app/kern/SprachRegister.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Studio {

std::vector<std::u16string> SprachRegister::Trage(const Manifest& manifest) {
    std::vector<std::u16string> meldungen;
    for (auto& beitrag : manifest.Beitraege.Sprachen) {
        auto [eintrag, neu] = sprachen_.try_emplace(beitrag.Id, Eintrag{beitrag, manifest.Id});
        if (!neu) {
            meldungen.push_back(Verbinde(u"Die Sprache „", beitrag.Id, u"“ meldet schon „",
                                         eintrag->second.Erweiterung, u"“ an; die von „", manifest.Id,
                                         u"“ wird übergangen."));
            // Skips the endings too: they would otherwise lead to the contribution of the other
            // extension.
            continue;
        }
        for (auto& endung : beitrag.Endungen) {
            // If the ending is taken, emplace changes nothing and returns the present owner for
            // the message. The language itself stays registered.
            auto [sprache, frei] = endungen_.emplace(endung, beitrag.Id);
            if (!frei)
                meldungen.push_back(Verbinde(u"Die Endung .", endung, u" gehört schon zu „", sprache->second,
                                             u"“; „", manifest.Id, u"“ (", beitrag.Id,
                                             u") bekommt sie nicht."));
        }
    }
    return meldungen;
}

const SprachBeitrag* SprachRegister::NachPfad(std::u16string_view pfad) const {
    auto name = pfad.substr(pfad.find_last_of(u"/\\") + 1); // npos + 1 is 0
    size_t punkt = name.rfind(u'.');
    // Only the last ending counts, in lower case: "A.TAR.GZ" is looked up as "gz". Endings
    // therefore have to be registered in lower case and without the dot.
    auto sprache = punkt == name.npos ? endungen_.end() : endungen_.find(NachKlein(name.substr(punkt + 1)));
    if (sprache != endungen_.end())
        return Sprache(sprache->second);
    std::lock_guard halt(sperre_);
    auto gefundene = gefundene_.find(pfad);
    return gefundene != gefundene_.end() ? gefundene->second : nullptr;
}

const SprachBeitrag* SprachRegister::NachText(std::u16string_view pfad, std::u16string_view text) {
    constexpr std::u16string_view Zeichen = u"-*-"; // "-*- C++ -*-", for editors
    if (const SprachBeitrag* bekannte = NachPfad(pfad))
        return bekannte;
    const std::u16string_view zeile = text.substr(0, text.find_first_of(u"\r\n"));
    const size_t anfang = zeile.find(Zeichen), ende = zeile.rfind(Zeichen);
    // Equal if the mark is missing, both being npos, or if it stands there only once.
    if (anfang == ende)
        return nullptr;
    // For "-*- C++ -*-" the marks are at 0 and 8, so 5 characters lie between them, which become
    // "c++". Kennworte have to be in lower case to match.
    const std::u16string wort =
        NachKlein(Trimme(zeile.substr(anfang + Zeichen.size(), ende - anfang - Zeichen.size())));
    for (const auto& [id, eintrag] : sprachen_)
        if (std::ranges::count(eintrag.Beitrag.Kennworte, wort)) {
            std::lock_guard halt(sperre_);
            // Remembered by path, so that NachPfad finds it later without the text.
            return gefundene_[std::u16string(pfad)] = &eintrag.Beitrag;
        }
    return nullptr;
}

void SprachRegister::MerkeZiel(std::u16string_view pfad, std::u16string_view sprache) {
    const bool hatEndung = pfad.substr(pfad.find_last_of(u"/\\") + 1).find(u'.') != pfad.npos;
    const SprachBeitrag* beitrag = Sprache(sprache);
    if (hatEndung || !beitrag)
        return;
    std::lock_guard halt(sperre_);
    // Unlike the assignment in NachText, emplace leaves a path that is already known as it is.
    gefundene_.emplace(pfad, beitrag);
}

const SprachBeitrag* SprachRegister::Sprache(std::u16string_view id) const {
    auto eintrag = sprachen_.find(id);
    return eintrag != sprachen_.end() ? &eintrag->second.Beitrag : nullptr;
}

const std::u16string* SprachRegister::Erweiterung(std::u16string_view id) const {
    auto eintrag = sprachen_.find(id);
    return eintrag != sprachen_.end() ? &eintrag->second.Erweiterung : nullptr;
}

std::u16string SprachRegister::Anzeigename(std::u16string_view id) const {
    // An unknown language, or one without a name, is shown by its id.
    auto* beitrag = Sprache(id);
    return beitrag && !beitrag->Name.empty() ? beitrag->Name : std::u16string(id);
}

} // namespace Tervan::Studio
