#include "global/fonts/Cff2StaticFontBuilder.h"

#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/GposInstancer.h"
#include "global/fonts/ItemVariationStore.h"
#include "global/fonts/SfntWriter.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

using BigEndian::Haenge;
using BigEndian::Speichere;
using BigEndian::U16;
using BigEndian::U32;

namespace {

constexpr Tag Uebernommene[] = {"head", "hhea", "maxp", "cmap", "name",
                                "OS/2", "post", "GDEF", "GSUB", "kern"};

/// The number of the first string that a font brings itself; the format defines those before.
constexpr size_t ErsterText = 391;
constexpr size_t TopDictLaenge = 23;

/// The font's PostScript name, without the characters that such names cannot have.
std::string SanitizeName(std::u16string_view text) {
    std::string name;
    for (char16_t c : text)
        if (c >= 33 && c <= 126 &&
            std::string_view("()<>[]{}/%").find(static_cast<char>(c)) == std::string::npos)
            name += static_cast<char>(c);
    return name.empty() ? "Instanced" : name;
}

size_t Breitenzahl(const TrueTypeFont& font) {
    const auto hhea = font.Tabelle("hhea");
    return hhea.size() >= 36 ? U16(hhea, 34) : 0;
}

/// The font's `hmtx` table with the advances that `HVAR` gives for these coordinates.
std::vector<uint8_t> Breiten(const TrueTypeFont& font, std::span<const double> koordinaten, size_t anzahl) {
    const auto alte = font.Tabelle("hmtx");
    std::vector<uint8_t> neue(alte.begin(), alte.end());
    const size_t hvar = font.TableOffset("HVAR");
    if (hvar == 0)
        return neue;
    Sammler().Versuche([&] {
        const auto& daten = font.Bytes();
        const size_t karte = U32(daten, hvar + 8);
        const ItemVariationStore speicher(daten, hvar + U32(daten, hvar + 4), karte == 0 ? 0 : hvar + karte);
        Arbeitsvorrat vorrat(50'000'000);
        for (size_t i = 0; i < std::min(anzahl, neue.size() / 4); i++) {
            const double breite =
                U16(neue, 4 * i) + speicher.Delta(static_cast<uint32_t>(i), koordinaten, vorrat);
            Speichere<uint16_t>(&neue[4 * i],
                                static_cast<uint16_t>(std::clamp(GanzInt(RundeAuf(breite)), 0, 0xFFFF)));
        }
    });
    return neue;
}

/// Has the same length whatever the offsets are. There is no Private DICT: all its values are the defaults.
std::vector<uint8_t> BuildTopDict(size_t charset, size_t charStrings, size_t ende) {
    std::vector<uint8_t> dict(TopDictLaenge);
    uint8_t* stelle = dict.data();
    auto zahl = [&](size_t wert) {
        *stelle = 29;
        Speichere<int32_t>(stelle + 1, static_cast<int32_t>(wert));
        stelle += 5;
    };
    zahl(charset);
    *stelle++ = CffDict::Charset;
    zahl(charStrings);
    *stelle++ = CffDict::CharStrings;
    zahl(0);
    zahl(ende);
    *stelle++ = CffDict::Private;
    return dict;
}

} // namespace

Cff2StaticFontBuilder::Cff2StaticFontBuilder(const TrueTypeFont& font, std::span<const double> koordinaten)
    : font_(font), koordinaten_(koordinaten), hmtx_(Breiten(font, koordinaten, Breitenzahl(font))),
      breiten_(Breitenzahl(font)) {}

// Charstrings -------------------------------------------------------------------------

void Cff2StaticFontBuilder::MoveTo(double x, double y) {
    EncodeWidth();
    EncodeStep(x, y);
    charStrings_.Data.push_back(21); // rmoveto
}

void Cff2StaticFontBuilder::LineTo(double x, double y) {
    EncodeStep(x, y);
    charStrings_.Data.push_back(5); // rlineto
}

void Cff2StaticFontBuilder::CubicTo(double x1, double y1, double x2, double y2, double x, double y) {
    EncodeStep(x1, y1);
    EncodeStep(x2, y2);
    EncodeStep(x, y);
    charStrings_.Data.push_back(8); // rrcurveto
}

void Cff2StaticFontBuilder::EndGlyph() {
    EncodeWidth();
    charStrings_.Data.push_back(14); // endchar
    charStrings_.Ends.push_back(charStrings_.Data.size());
    mitBreite_ = false;
    x_ = y_ = 0;
}

/// The advance stands in front of the first move, or at the end of an empty glyph.
void Cff2StaticFontBuilder::EncodeWidth() {
    if (std::exchange(mitBreite_, true))
        return;
    // The last of the table's advances holds for all glyphs behind it.
    const size_t ort = 4 * std::min(charStrings_.Ends.size(), std::max<size_t>(breiten_, 1) - 1);
    EncodeNumber(ort + 2 <= hmtx_.size() ? U16(hmtx_, ort) : 0);
}

void Cff2StaticFontBuilder::EncodeStep(double x, double y) {
    int neuX = GanzInt(RundeAuf(x));
    int neuY = GanzInt(RundeAuf(y));
    EncodeNumber(int64_t{neuX} - x_);
    EncodeNumber(int64_t{neuY} - y_);
    x_ = neuX;
    y_ = neuY;
}

void Cff2StaticFontBuilder::EncodeNumber(int64_t wert) {
    auto& ziel = charStrings_.Data;
    int64_t betrag = std::abs(wert);
    if (betrag <= 107) {
        ziel.push_back(static_cast<uint8_t>(wert + 139));
    } else if (betrag <= 1131) {
        int64_t rest = betrag - 108;
        ziel.push_back(static_cast<uint8_t>((wert > 0 ? 247 : 251) + (rest >> 8)));
        ziel.push_back(static_cast<uint8_t>(rest));
    } else if (wert == static_cast<int16_t>(wert)) {
        ziel.push_back(28);
        Haenge<int16_t>(ziel, static_cast<int16_t>(wert));
    } else { // 16 bits in front of the point, none behind
        ziel.push_back(255);
        Haenge<uint16_t>(ziel, static_cast<uint16_t>(wert));
        Haenge<uint16_t>(ziel, 0);
    }
}

// The table -----------------------------------------------------------------------------

std::vector<uint8_t> Cff2StaticFontBuilder::BuildCff() const {
    std::vector<uint8_t> cff = {1, 0, 4, 1};
    CffIndexWriter name;
    name.Add(SanitizeName(font_.ReadNameRecord(6).value_or(u"Instanced")));
    name.Write(cff);

    std::vector<uint8_t> texte;
    std::vector<uint8_t> charset = {0};
    CffIndexWriter namen;
    for (size_t i = 1; i < charStrings_.Ends.size(); i++) {
        namen.Add(std::string("g").append(std::to_string(i)));
        Haenge<uint16_t>(charset, static_cast<uint16_t>(ErsterText - 1 + i));
    }
    namen.Write(texte);
    Haenge<uint16_t>(texte, 0); // no global subroutines

    std::vector<uint8_t> charStrings;
    charStrings_.Write(charStrings);
    constexpr size_t TopDictIndex = 2 + 1 + 2 + TopDictLaenge;
    size_t ort = cff.size() + TopDictIndex + texte.size();
    auto dict = BuildTopDict(ort, ort + charset.size(), ort + charset.size() + charStrings.size());
    CffIndexWriter topDict;
    topDict.Add(dict);
    topDict.Write(cff);
    for (auto* teil : {&texte, &charset, &charStrings})
        cff.insert(cff.end(), teil->begin(), teil->end());
    return cff;
}

Bytes Cff2StaticFontBuilder::Build() const {
    auto cff = BuildCff();
    const auto gpos = GposInstancer::Instantiate(font_, koordinaten_);
    std::vector<SfntWriter::Table> tabellen = {{"CFF ", cff}, {"hmtx", hmtx_}};
    if (!gpos.empty())
        tabellen.push_back({"GPOS", gpos});
    for (Tag tag : Uebernommene)
        if (auto daten = font_.Tabelle(tag); !daten.empty())
            tabellen.push_back({tag, daten});
    return SfntWriter::Write(SfntWriter::CffVersion, std::move(tabellen));
}

} // namespace Tervan::Global::Fonts
