/*
 * Assembles sfnt files in memory from a map of tables and turns glyph outlines into text that
 * tests can compare. A test first changes the map, then asks for the file or the parsed font. Each
 * request writes the map as it stands at that moment, so a font made earlier does not see later
 * changes.
 */
#pragma once

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "global/fonts/GlyphBoundsReader.h"
#include "global/fonts/SfntWriter.h"
#include "global/fonts/TrueTypeFont.h"

#include <initializer_list>
#include <map>
#include <sstream>

namespace Tervan::Global::Fonts {

/// Builds small font files for tests: a sound font without glyph data, to which a
/// test adds the tables that it is about.
struct Testschrift {
    std::map<Tag, std::vector<uint8_t>> Tabellen;

    // The sizes cover what LiesKopfwerte reads, such as the word at 34 in `hhea` and at 4 in
    // `maxp`. All else is zero, so there are no long metrics and every advance is 0 until a test
    // sets them.
    explicit Testschrift(int glyphen = 4) {
        Tabellen["head"] = std::vector<uint8_t>(54);
        Tabellen["hhea"] = std::vector<uint8_t>(36);
        Tabellen["maxp"] = std::vector<uint8_t>(6);
        Setze("head", 18, 1000);
        Setze("maxp", 4, glyphen);
    }

    /// Words of 16 bits, as most tables have.
    static std::vector<uint8_t> Worte(std::initializer_list<int> worte) {
        std::vector<uint8_t> bytes;
        for (int wort : worte)
            BigEndian::Haenge<uint16_t>(bytes, static_cast<uint16_t>(wort));
        return bytes;
    }
    /// A `GSUB` or `GPOS` table with one feature that names all its lookups, of one subtable each.
    static std::vector<uint8_t>
    Satztabelle(Tag feature, const std::vector<std::pair<int, std::vector<uint8_t>>>& lookups) {
        int anzahl = static_cast<int>(lookups.size());
        // The header takes 10 bytes, the empty script list 2, the feature list 8, and the feature
        // 4 plus 2 for each lookup. Two lookups thus put the lookup list at 28.
        int liste = 24 + 2 * anzahl;
        auto tabelle = Worte({1, 0, 10, 12, liste, 0, 1, int(feature.Wert() >> 16),
                              int(feature.Wert() & 0xFFFF), 8, 0, anzahl});
        for (int i = 0; i < anzahl; i++)
            BigEndian::Haenge<uint16_t>(tabelle, static_cast<uint16_t>(i));
        BigEndian::Haenge<uint16_t>(tabelle, static_cast<uint16_t>(anzahl));
        // Counts from the start of the lookup list. With two lookups, the first holding 10 bytes,
        // the offsets are 6 and 6 + 8 + 10 = 24.
        size_t ort = 2 + 2 * lookups.size();
        for (auto& [typ, daten] : lookups) {
            BigEndian::Haenge<uint16_t>(tabelle, static_cast<uint16_t>(ort));
            ort += 8 + daten.size();
        }
        for (auto& [typ, daten] : lookups) {
            auto kopf = Worte({typ, 0, 1, 8});
            tabelle.insert(tabelle.end(), kopf.begin(), kopf.end());
            tabelle.insert(tabelle.end(), daten.begin(), daten.end());
        }
        return tabelle;
    }
    // Both bytes must lie inside the table, though at() tests only the first. Negative values are
    // stored in two's complement.
    void Setze(Tag tag, size_t ort, int wert) {
        BigEndian::Speichere<uint16_t>(&Tabellen[tag].at(ort), static_cast<uint16_t>(wert));
    }

    Tervan::Bytes Datei(uint32_t version = SfntWriter::TrueTypeVersion) const {
        std::vector<SfntWriter::Table> liste;
        for (auto& [tag, daten] : Tabellen)
            liste.push_back({tag, daten});
        return SfntWriter::Write(version, std::move(liste));
    }
    std::shared_ptr<const TrueTypeFont> Font() const { return TrueTypeFont::Parse(Datei()); }
};

/// The outline of a glyph as text, "M 0 0 L 10 0 …", or "nichts".
inline std::string UmrissText(const GlyphBoundsReader& leser, int glyphe) {
    // Each command ends with a blank, so expected text needs one too. A glyph that is found but
    // draws nothing gives an empty text, not "nichts".
    struct Ziel final : IGlyphOutlineSink {
        std::ostringstream Text;
        void MoveTo(double x, double y) override { Text << "M " << x << ' ' << y << ' '; }
        void LineTo(double x, double y) override { Text << "L " << x << ' ' << y << ' '; }
        void QuadraticTo(double cx, double cy, double x, double y) override {
            Text << "Q " << cx << ' ' << cy << ' ' << x << ' ' << y << ' ';
        }
        void CubicTo(double ax, double ay, double bx, double by, double x, double y) override {
            Text << "C " << ax << ' ' << ay << ' ' << bx << ' ' << by << ' ' << x << ' ' << y << ' ';
        }
    } ziel;
    return leser.TryGetOutline(glyphe, ziel) ? ziel.Text.str() : "nichts";
}

inline Bytes LiesDatei(const std::string& pfad) { return Tervan::LiesDatei(VonUtf8(pfad), 1 << 30); }

} // namespace Tervan::Global::Fonts
