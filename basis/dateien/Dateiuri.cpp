#include "basis/dateien/Dateiuri.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>

namespace Tervan::Dateiuri {

namespace {

constexpr size_t Hoechstlaenge = 2048;

constexpr bool IstBuchstabe(char16_t c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
constexpr bool HatLaufwerk(std::u16string_view pfad) {
    return pfad.size() >= 2 && IstBuchstabe(pfad[0]) && pfad[1] == ':';
}

/// What stands behind the root, still encoded.
std::optional<std::u16string_view> HinterWurzel(std::u16string_view uri) {
    if (uri.size() > Hoechstlaenge)
        return std::nullopt;
    for (std::u16string_view anfang : {u"file:///", u"file:/"})
        if (Beginnt(uri, anfang, GrossKlein::EgalAscii)) {
            uri.remove_prefix(anfang.size());
            return uri.substr(0, uri.find_first_of(u"?#"));
        }
    return std::nullopt;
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

/// What is no UTF-8 stays encoded.
std::u16string Dekodiere(std::u16string_view text) {
    std::u16string ergebnis;
    while (!text.empty()) {
        std::string bytes;
        for (int byte; bytes.size() < 4 && (byte = Byte(text.substr(3 * bytes.size()))) >= 0;) {
            bytes += static_cast<char>(byte);
            if (auto zeichen = VonUtf8Streng(bytes)) {
                ergebnis += *zeichen;
                text.remove_prefix(3 * bytes.size());
                bytes.clear();
                break;
            }
        }
        if (!text.empty() && (!bytes.empty() || Byte(text) < 0)) {
            ergebnis += text[0];
            text.remove_prefix(1);
        }
    }
    return ergebnis;
}

/// Without empty parts, "." and "..", which never leads above the root.
std::u16string Normalisiere(std::u16string_view pfad, char16_t trenner, std::u16string wurzel) {
    std::vector<std::u16string_view> teile;
    for (auto teil : Teile(pfad, trenner))
        if (teil == u"..") {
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

std::optional<std::u16string> Laufwerkspfad(std::u16string pfad) {
    std::ranges::replace(pfad, u'/', u'\\');
    if (pfad.size() > 2 && pfad[2] != '\\')
        return std::nullopt; // relative to a folder that nobody knows
    char16_t laufwerk = pfad[0] & ~0x20;
    return Normalisiere(std::u16string_view(pfad).substr(2), u'\\', {laufwerk, u':', u'\\'});
}

} // namespace

std::optional<std::u16string> Pfad(std::u16string_view uri) {
    auto rest = HinterWurzel(uri);
    if (!rest)
        return std::nullopt;
    // Decoded first, so that no encoding hides a colon or a second root.
    std::u16string text = Dekodiere(*rest);
    bool laufwerk = HatLaufwerk(text);
    if (text.find(u'\0') != text.npos || text.starts_with(u'/') || text.starts_with(u'\\') ||
        text.find(u':', laufwerk ? 2 : 0) != text.npos)
        return std::nullopt;
    return laufwerk ? Laufwerkspfad(std::move(text)) : Normalisiere(text, u'/', u"/");
}

std::u16string Von(std::u16string_view pfad) {
    constexpr std::string_view Erlaubt = "-._~/!$&'()*+,;=:@";
    std::u16string uri = pfad.starts_with(u'/') ? u"file://" : u"file:///";
    for (char c : NachUtf8(pfad))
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
