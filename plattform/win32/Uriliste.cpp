#include "plattform/win32/Uriliste.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"

#include <algorithm>

#include <unistd.h>

namespace Tervan::Win32::Uriliste {

namespace {

constexpr size_t MaxDateien = 10'000, LaengsterPfad = 32'767, LaengsteAdresse = 32'768;

constexpr bool IstBuchstabe(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
constexpr bool IstZiffer(char c) { return c >= '0' && c <= '9'; }

int Hex(char c) {
    return IstZiffer(c) ? c - '0' : (c | 0x20) >= 'a' && (c | 0x20) <= 'f' ? (c | 0x20) - 'a' + 10 : -1;
}

std::string Dekodiere(std::string_view text) {
    std::string bytes;
    for (size_t i = 0; i < text.size(); i++) {
        const bool kodiert =
            text[i] == '%' && i + 2 < text.size() && Hex(text[i + 1]) >= 0 && Hex(text[i + 2]) >= 0;
        bytes += kodiert ? char(Hex(text[i + 1]) * 16 + Hex(text[i + 2])) : text[i];
        i += kodiert ? 2 : 0;
    }
    return bytes;
}

std::string Kodiere(std::string_view pfad) {
    constexpr std::string_view Erlaubt = "-._~/!$&'()*+,;=:@", Ziffern = "0123456789ABCDEF";
    std::string text;
    for (char c : pfad)
        if (IstBuchstabe(c) || IstZiffer(c) || Erlaubt.find(c) != Erlaubt.npos)
            text += c;
        else
            (text += '%') += {Ziffern[uint8_t(c) >> 4], Ziffern[uint8_t(c) & 15]};
    return text;
}

/// Whether "file://" and this stand for this computer; some programs give its name.
bool IstHier(std::string_view rechner) {
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return rechner.empty() || rechner == "localhost" || rechner == name;
}

/// Empty for what is no file of this computer.
std::u16string Pfad(std::string_view uri) {
    if (!uri.starts_with("file:/"))
        return {};
    uri.remove_prefix(5);
    if (uri.starts_with("//")) {
        const size_t wurzel = std::min(uri.find('/', 2), uri.size());
        if (!IstHier(uri.substr(2, wurzel - 2)))
            return {};
        uri.remove_prefix(wurzel);
    }
    const std::string pfad = Dekodiere(uri);
    return pfad.find('\0') == pfad.npos ? Tervan::Pfad::Voll(VonUtf8(pfad)) : std::u16string();
}

/// "name:" and something behind it.
bool IstAdresse(std::string_view text) {
    const size_t doppelpunkt = text.find(':');
    return doppelpunkt != text.npos && doppelpunkt + 1 < text.size() && IstBuchstabe(text[0]) &&
           std::ranges::all_of(
               text.substr(0, doppelpunkt),
               [](char c) { return IstBuchstabe(c) || IstZiffer(c) || c == '+' || c == '-' || c == '.'; }) &&
           std::ranges::none_of(text, [](char c) { return uint8_t(c) <= ' '; });
}

} // namespace

std::string Von(const Ziehgut& gut) {
    std::string liste;
    for (const std::u16string& datei : gut.Dateien)
        liste += "file://" + Kodiere(NachUtf8(datei)) + "\r\n";
    return liste.empty() && !gut.Adresse.empty() ? NachUtf8(gut.Adresse) + "\r\n" : liste;
}

void Lies(std::string_view liste, Ziehgut& gut) {
    constexpr std::string_view Zeilenenden("\r\n\0", 3); // some programs close the list like a text of C
    while (!liste.empty() && gut.Dateien.size() < MaxDateien) {
        const size_t ende = std::min(liste.find_first_of(Zeilenenden), liste.size());
        const std::string_view zeile = liste.substr(0, ende);
        liste.remove_prefix(std::min(ende + 1, liste.size()));
        if (std::u16string pfad = Pfad(zeile); !pfad.empty()) {
            if (pfad.size() <= LaengsterPfad)
                gut.Dateien.push_back(std::move(pfad));
        } else if (gut.Adresse.empty() && zeile.size() <= LaengsteAdresse && IstAdresse(zeile)) {
            gut.Adresse = VonUtf8(zeile);
        }
    }
}

} // namespace Tervan::Win32::Uriliste
