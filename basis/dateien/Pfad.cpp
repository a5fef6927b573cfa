/*
 * Takes paths apart and joins them as plain text, and converts them between the system's bytes and
 * UTF-16 without loss. Voll builds on the smaller functions here; FuerSystem checks a path before
 * it converts it.
 */
#include "basis/dateien/Pfad.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Text.h"

#include <cerrno>
#include <cstdlib>
#include <memory>

#include <unistd.h>

namespace Tervan::Pfad {

namespace {

// With a null buffer getcwd allocates one of fitting size, which must be released with free.
std::u16string AktuellerOrdner() {
    std::unique_ptr<char, decltype(&std::free)> ordner(getcwd(nullptr, 0), &std::free);
    if (!ordner)
        WirfSystemfehler(errno);
    return VonSystem(ordner.get());
}

} // namespace

std::u16string Voll(std::u16string_view pfad) {
    // Called only for its check: empty paths and those with a NUL throw here.
    FuerSystem(pfad);
    std::u16string ganz = Verbinde(IstVoll(pfad) ? u"/" : AktuellerOrdner(), pfad);
    std::u16string voll;
    // From /home, "a/./b/../c" grows to /home/a/b, falls back to /home/a and ends as /home/a/c. A
    // ".." at the root changes nothing.
    for (std::u16string_view teil : Teile(ganz, u'/')) {
        if (teil == u"..")
            voll.resize(voll.empty() ? 0 : voll.rfind(u'/'));
        else if (!teil.empty() && teil != u".")
            (voll += u'/') += teil;
    }
    std::u16string_view letzter = Name(pfad);
    if (voll.empty() || letzter.empty())
        voll += u'/';
    return voll;
}

std::u16string Verbinde(std::u16string_view ordner, std::u16string_view teil) {
    if (ordner.empty() || IstVoll(teil))
        return std::u16string(teil);
    std::u16string pfad(ordner);
    if (!pfad.ends_with(u'/') && !teil.empty())
        pfad += u'/';
    return pfad += teil;
}

std::u16string_view Ordner(std::u16string_view pfad) {
    // "/a/b" gives "/a", "/a" gives "/", and "/a/b/" gives "/a/b", as nothing stands behind its
    // last separator.
    size_t trenner = pfad.rfind(u'/');
    if (trenner == pfad.npos || OhneEndtrenner(pfad) == u"/")
        return {};
    return OhneEndtrenner(pfad.substr(0, trenner + 1));
}

// Without a separator, npos + 1 is 0 and the whole path is the name.
std::u16string_view Name(std::u16string_view pfad) { return pfad.substr(pfad.rfind(u'/') + 1); }

std::u16string_view Endung(std::u16string_view pfad) {
    std::u16string_view name = Name(pfad);
    size_t punkt = name.rfind(u'.');
    // "a.tar.gz" gives ".gz", "a." gives nothing, and ".profil" counts as an ending as a whole.
    return punkt == name.npos || punkt + 1 == name.size() ? std::u16string_view() : name.substr(punkt);
}

std::u16string_view OhneEndtrenner(std::u16string_view pfad) {
    size_t letztes = pfad.find_last_not_of(u'/');
    return pfad.substr(0, letztes == pfad.npos ? 1 : letztes + 1);
}

std::u16string VonSystem(std::string_view pfad) {
    if (auto text = VonUtf8Streng(pfad))
        return *std::move(text);
    std::u16string text;
    // Tries one to four bytes as a character. If none fits, one byte is kept as a surrogate: 0xE9
    // becomes 0xDCE9.
    while (!pfad.empty()) {
        size_t laenge = 1;
        auto zeichen = VonUtf8Streng(pfad.substr(0, laenge));
        while (!zeichen && laenge < 4)
            zeichen = VonUtf8Streng(pfad.substr(0, ++laenge));
        text += zeichen ? *zeichen : std::u16string(1, char16_t(0xDC00 | uint8_t(pfad[0])));
        pfad.remove_prefix(zeichen ? std::min(laenge, pfad.size()) : 1);
    }
    return text;
}

std::string NachSystem(std::u16string_view pfad) {
    std::string bytes;
    for (size_t i = 0, anfang = 0; i <= pfad.size(); i++) {
        // The low half of a real pair may lie in this range, too, but belongs to its character.
        const bool istByte = i < pfad.size() && pfad[i] >= 0xDC80 && pfad[i] <= 0xDCFF && !IstImPaar(pfad, i);
        if (!istByte && i < pfad.size())
            continue;
        bytes += NachUtf8(pfad.substr(anfang, i - anfang));
        // The cast keeps the low eight bits: 0xDCE9 is 0xE9 again.
        if (istByte)
            bytes += static_cast<char>(pfad[i]);
        anfang = i + 1;
    }
    return bytes;
}

std::string FuerSystem(std::u16string_view pfad) {
    if (pfad.empty() || pfad.find(u'\0') != pfad.npos)
        throw ArgumentException(u"Das ist kein gültiger Pfad.", u"pfad");
    return NachSystem(pfad);
}

} // namespace Tervan::Pfad
