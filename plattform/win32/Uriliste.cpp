/*
 * Turns dragged files or an address into lines of URIs, and such lines back into files and an
 * address. Writing uses the address when there are no files. Reading tries a line as a file first,
 * then as an address; the limits on count and length bind reading alone.
 */
#include "plattform/win32/Uriliste.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::Win32::Uriliste {

namespace {

constexpr size_t MaxDateien = 10'000, LaengsterPfad = 32'767, LaengsteAdresse = 32'768;

constexpr bool IstBuchstabe(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
constexpr bool IstZiffer(char c) { return c >= '0' && c <= '9'; }

/// "name:" and something behind it.
bool IstAdresse(std::string_view text) {
    // A text without a colon, the empty one too, fails before text[0] is read. "mailto:a" passes,
    // "1a:b" fails at its first character, and a blank or control character anywhere rejects the
    // line.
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
        liste += NachUtf8(Dateiuri::Von(datei)) + "\r\n";
    return liste.empty() && !gut.Adresse.empty() ? NachUtf8(gut.Adresse) + "\r\n" : liste;
}

void Lies(std::string_view liste, Ziehgut& gut) {
    constexpr std::string_view Zeilenenden("\r\n\0", 3); // some programs close the list like a text of C
    while (!liste.empty() && gut.Dateien.size() < MaxDateien) {
        const size_t ende = std::min(liste.find_first_of(Zeilenenden), liste.size());
        const std::string_view zeile = liste.substr(0, ende);
        // Takes one terminator, so "\r\n" leaves an empty line behind; the minimum covers a last
        // line without an end.
        liste.remove_prefix(std::min(ende + 1, liste.size()));
        if (auto pfad = Dateiuri::Pfad(VonUtf8(zeile), LaengsteAdresse)) {
            // A path that is too long is dropped and not tried as an address.
            if (pfad->size() <= LaengsterPfad)
                gut.Dateien.push_back(std::move(*pfad));
        } else if (gut.Adresse.empty() && zeile.size() <= LaengsteAdresse && IstAdresse(zeile)) {
            gut.Adresse = VonUtf8(zeile);
        }
    }
}

} // namespace Tervan::Win32::Uriliste
