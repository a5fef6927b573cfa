/*
 * Translates between file URIs and paths. Pfad strips scheme, host and query, decodes the rest,
 * rejects what could lead off this computer, and then normalizes it as a drive path or a path from
 * the root. Von goes the other way, byte by byte. Schluessel and Gleich build on Pfad, so that
 * different spellings of one file compare equal.
 */
#include "basis/dateien/Dateiuri.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>

#include <unistd.h>

namespace Tervan::Dateiuri {

namespace {

// Setting bit 0x20 turns 'A' to 'Z' into small letters, so one range covers both cases.
constexpr bool IstBuchstabe(char16_t c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
constexpr bool HatLaufwerk(std::u16string_view pfad) {
    return pfad.size() >= 2 && IstBuchstabe(pfad[0]) && pfad[1] == ':';
}

/// Whether "file://" and this stand for this computer; some programs give its name.
bool IstHier(std::u16string_view rechner) {
    if (rechner.empty() || Tervan::Gleich(rechner, u"localhost", GrossKlein::EgalAscii))
        return true;
    // One byte less is offered than there is, so the text ends in a zero even if the name was cut.
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return rechner == VonUtf8(name);
}

/// What stands behind the root, still encoded.
std::optional<std::u16string_view> HinterWurzel(std::u16string_view uri) {
    constexpr std::u16string_view Anfang = u"file:/";
    if (!Beginnt(uri, Anfang, GrossKlein::EgalAscii))
        return std::nullopt;
    uri.remove_prefix(Anfang.size());
    // Cut before decoding: a "%3F" or "%23" belongs to the name and must survive.
    uri = uri.substr(0, uri.find_first_of(u"?#"));
    if (!uri.starts_with(u'/'))
        return uri;
    const size_t wurzel = uri.find(u'/', 1);
    if (wurzel == uri.npos || !IstHier(uri.substr(1, wurzel - 1)))
        return std::nullopt;
    return uri.substr(wurzel + 1);
}

/// The byte that "%XX" stands for, or -1.
int Byte(std::u16string_view text) {
    if (text.size() < 3 || text[0] != '%')
        return -1;
    auto ziffer = [](char16_t c) {
        return c >= '0' && c <= '9'                     ? c - '0'
               : (c | 0x20) >= 'a' && (c | 0x20) <= 'f' ? (c | 0x20) - 'a' + 10
                                                        : -1;
    };
    int hoch = ziffer(text[1]), tief = ziffer(text[2]);
    return hoch < 0 || tief < 0 ? -1 : hoch * 16 + tief;
}

} // namespace

std::u16string Dekodiere(std::u16string_view text) {
    std::u16string ergebnis;
    while (!text.empty()) {
        std::string bytes;
        // Gathers neighbouring bytes before converting them, because a character may span several:
        // "%C3%A4" becomes one "ä". An invalid "%zz" ends the run, and its "%" is copied as it
        // stands.
        for (int byte; (byte = Byte(text)) >= 0; text.remove_prefix(3))
            bytes += static_cast<char>(byte);
        ergebnis += Pfad::VonSystem(bytes);
        ergebnis += text.substr(0, 1);
        text.remove_prefix(std::min<size_t>(text.size(), 1));
    }
    return ergebnis;
}

namespace {

/// Without empty parts, "." and "..", which never leads above the root.
std::u16string Normalisiere(std::u16string_view pfad, char16_t trenner, std::u16string wurzel) {
    std::vector<std::u16string_view> teile;
    for (auto teil : Teile(pfad, trenner))
        if (teil == u"..") {
            // At the root ".." has no effect: "../../a" becomes "/a".
            if (!teile.empty())
                teile.pop_back();
        } else if (!teil.empty() && teil != u".")
            teile.push_back(teil);
    for (size_t i = 0; i < teile.size(); i++) {
        if (i > 0)
            wurzel += trenner;
        wurzel += teile[i];
    }
    return wurzel;
}

// Expects a text that HatLaufwerk accepted. "c:" alone becomes "C:\", but "c:a.txt" is refused.
std::optional<std::u16string> Laufwerkspfad(std::u16string pfad) {
    std::ranges::replace(pfad, u'/', u'\\');
    if (pfad.size() > 2 && pfad[2] != '\\')
        return std::nullopt; // relative to a folder that nobody knows
    char16_t laufwerk = pfad[0] & ~0x20;
    return Normalisiere(std::u16string_view(pfad).substr(2), u'\\', {laufwerk, u':', u'\\'});
}

} // namespace

std::optional<std::u16string> Pfad(std::u16string_view uri, size_t hoechstens) {
    auto rest = uri.size() > hoechstens ? std::nullopt : HinterWurzel(uri);
    if (!rest)
        return std::nullopt;
    // Decoded first, so that no encoding hides a second root. On drives, a colon would name a stream beside
    // the file.
    std::u16string text = Dekodiere(*rest);
    bool laufwerk = HatLaufwerk(text);
    // The root has been removed already, so a separator in front would be a second one, as in
    // network paths. The search for a colon starts at 2, behind the drive's own.
    if (text.find(u'\0') != text.npos || text.starts_with(u'/') || text.starts_with(u'\\') ||
        (laufwerk && text.find(u':', 2) != text.npos))
        return std::nullopt;
    return laufwerk ? Laufwerkspfad(std::move(text)) : Normalisiere(text, u'/', u"/");
}

std::u16string Von(std::u16string_view pfad) {
    // "%", "?" and "#" are missing on purpose: unencoded, Pfad would decode them or cut the path
    // there.
    constexpr std::string_view Erlaubt = "-._~/!$&'()*+,;=:@";
    std::u16string uri = pfad.starts_with(u'/') ? u"file://" : u"file:///";
    for (char c : Pfad::NachSystem(pfad))
        if (IstBuchstabe(static_cast<uint8_t>(c)) || (c >= '0' && c <= '9') ||
            Erlaubt.find(c) != Erlaubt.npos)
            uri += static_cast<char16_t>(c);
        else
            uri += u"%" + HexText(static_cast<uint8_t>(c), 2);
    return uri;
}

std::u16string Schluessel(std::u16string_view uri) {
    auto pfad = Pfad(uri);
    if (!pfad)
        return std::u16string(uri);
    return HatLaufwerk(*pfad) ? NachGross(*pfad) : std::move(*pfad);
}

bool Gleich(std::u16string_view a, std::u16string_view b) {
    return a == b || (Pfad(a) && Pfad(b) && Schluessel(a) == Schluessel(b));
}

} // namespace Tervan::Dateiuri
