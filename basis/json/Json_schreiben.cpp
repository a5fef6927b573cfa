/*
 * Writes a Json as UTF-8 text, appending everything to one string, either compactly or with two
 * spaces per level. Schreibe calls itself for the entries of lists and objects and hands the
 * indentation down. Numbers kept as digits are written as they were read.
 */
#include "basis/json/Json.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <charconv>

namespace Tervan {

namespace {

// Below any real indentation, since 0 already means the outermost level of indented text.
constexpr int32_t Kompakt = -1;

void HaengeAsciiAn(std::string& ziel, std::u16string_view text) {
    const size_t alt = ziel.size();
    // Grows once and then narrows unit by unit, which is right only for units below 0x80.
    ziel.resize(alt + text.size());
    std::ranges::copy(text, ziel.begin() + ptrdiff_t(alt));
}

/// Escapes what has to be, and nothing else.
void SchreibeText(std::string& ziel, std::u16string_view text) {
    constexpr std::u16string_view Kuerzel = u"\"\\\b\f\n\r\t";
    // Cuts the longest matching beginning off the text and returns it, so that the loop sees what
    // remains.
    auto nimm = [&](auto&& welche) {
        const auto ende = std::ranges::find_if_not(text, welche);
        const auto teil = text.substr(0, size_t(ende - text.begin()));
        text.remove_prefix(teil.size());
        return teil;
    };
    ziel += '"';
    while (true) {
        HaengeAsciiAn(ziel, nimm([](char16_t c) { return c < 0x80 && c >= 0x20 && c != '"' && c != '\\'; }));
        if (text.empty())
            break;
        if (text[0] >= 0x80) {
            // Converts the whole run at once, so that the two halves of a pair reach NachUtf8
            // together.
            ziel += NachUtf8(nimm([](char16_t c) { return c >= 0x80; }));
            continue;
        }
        ziel += '\\';
        if (const size_t welches = Kuerzel.find(text[0]); welches != Kuerzel.npos)
            ziel += "\"\\bfnrt"[welches];
        else
            ziel += "u00" + NachUtf8(HexText(text[0], 2));
        text.remove_prefix(1);
    }
    ziel += '"';
}

void HaengeZahlAn(std::string& ziel, int64_t zahl) {
    // The longest int64_t, -9223372036854775808, has 20 characters, so to_chars cannot run out of
    // room.
    char text[24];
    ziel.append(text, std::to_chars(text, std::end(text), zahl).ptr);
}

void BrichUm(std::string& ziel, int32_t einzug) {
    if (einzug == Kompakt)
        return;
    ziel += '\n';
    ziel.append(einzug, ' ');
}

/// What stands between the brackets, each entry on its own line.
template <typename E, typename F>
void SchreibeEintraege(std::string& ziel, std::span<const E> eintraege, int32_t einzug, F&& schreibe) {
    int32_t innen = einzug == Kompakt ? Kompakt : einzug + 2;
    bool leer = true;
    for (auto& eintrag : eintraege) {
        // An undefined member is left out together with its comma. In a list it is written as null
        // instead, as leaving it out would shift the later entries.
        if constexpr (std::same_as<E, Json::Mitglied>)
            if (!eintrag.Wert.IstDa())
                continue;
        if (!std::exchange(leer, false))
            ziel += ',';
        BrichUm(ziel, innen);
        schreibe(eintrag, innen);
    }
    // Without entries there is no line break, so the result is {} or [].
    if (!leer)
        BrichUm(ziel, einzug);
}

} // namespace

void Json::Schreibe(std::string& ziel, int32_t einzug) const {
    switch (WelcheArt()) {
    case Art::Undefiniert:
    case Art::Null:
        ziel += "null";
        break;
    case Art::Wahrheitswert:
        ziel += *AlsWahrheitswert() ? "true" : "false";
        break;
    case Art::Zahl:
        if (WelcheForm() == Form::Ziffern)
            ziel += Ziffern();
        else
            HaengeZahlAn(ziel, Lade<int64_t>());
        break;
    case Art::Text:
        SchreibeText(ziel, *AlsText());
        break;
    case Art::Liste:
        ziel += '[';
        SchreibeEintraege(ziel, AlsListe(), einzug,
                          [&](const Json& wert, int32_t innen) { wert.Schreibe(ziel, innen); });
        ziel += ']';
        break;
    case Art::Objekt:
        ziel += '{';
        SchreibeEintraege(ziel, AlsObjekt(), einzug, [&](const Mitglied& mitglied, int32_t innen) {
            SchreibeText(ziel, mitglied.Name);
            ziel += innen == Kompakt ? ":" : ": ";
            mitglied.Wert.Schreibe(ziel, innen);
        });
        ziel += '}';
        break;
    }
}

std::string Json::Schreibe() const {
    std::string text;
    Schreibe(text, Kompakt);
    return text;
}

std::string Json::SchreibeEingerueckt() const {
    std::string text;
    Schreibe(text, 0);
    return text;
}

} // namespace Tervan
