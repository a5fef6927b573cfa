/*
 * Checks instances of variable fonts against FreeType, which applies the same axis values to the
 * variable font itself. Further tests patch or cut copies of the font files, at offsets taken from
 * their own table directory, and look at the error text or at the equality of the resulting bytes.
 * Punktweise supplies random movements of single points for one test, from fixed seeds, so that a
 * failing case can be repeated.
 */
#include "global/fonts/VariableFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Umrissvergleich.h"

#include FT_MULTIPLE_MASTERS_H

#include <random>

namespace Tervan::Global::Fonts {

// Instantiates at the defaults of all axes. An empty text means success; exceptions of other kinds
// are not caught and fail the test.
static std::u16string Fehler(const TrueTypeFont& font) {
    try {
        VariableFont::Instantiate(font, {});
    } catch (const InvalidDataException& fehler) {
        return fehler.Nachricht();
    }
    return u"";
}

// Two axes, a weight that does not grow evenly, and
// a composite glyph: once with TrueType outlines, once with a CFF2 table.
TEST(VariableFont, InstanzenWieBeiFreeType) {
    FT_Library bibliothek;
    ASSERT_EQ(FT_Init_FreeType(&bibliothek), 0);
    for (auto* datei : {"variabel.ttf", "variabel.otf"}) {
        Bytes daten = LiesDatei(std::string(Testdaten) + datei);
        auto font = TrueTypeFont::Parse(daten);
        ASSERT_EQ(VariableFont::Axes(*font),
                  (std::vector<VariationAxis>{{"wght", 100, 400, 900}, {"slnt", 0, 0, 10}}));
        FT_Face face;
        // FreeType goes on reading from this memory, so `daten` must stay alive until
        // FT_Done_Face.
        ASSERT_EQ(FT_New_Memory_Face(bibliothek, daten.data(), FT_Long(daten.size()), 0, &face), 0);
        // The pairs take in the default, both ends of each axis and values in between on both
        // sides of weight 400.
        for (auto [gewicht, neigung] :
             {std::pair{400, 0}, {100, 10}, {250, 3}, {650, 0}, {800, 7}, {900, 10}}) {
            SCOPED_TRACE(std::string(datei) + " " + std::to_string(gewicht) + " " + std::to_string(neigung));
            // "opsz" is no axis of these fonts; naming it must not change or hinder the instance.
            auto instanz = TrueTypeFont::Parse(
                VariableFont::Instantiate(*font, {{"wght", gewicht}, {"slnt", neigung}, {"opsz", 12}}));
            EXPECT_FALSE(VariableFont::IsVariable(*instanz));
            // FreeType wants the values in 16.16 fixed point, in the order of the axes.
            FT_Fixed werte[] = {gewicht << 16, neigung << 16};
            FT_Set_Var_Design_Coordinates(face, 2, werte);
            auto leser = GlyphBoundsReader::Create(instanz);
            for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++)
                VergleicheGlyphe(face, *instanz, leser, glyphe, 1.01); // both round, at different steps
            // At the default, the variable font itself, read without making an instance, must
            // match FreeType as well. The face already stands at these coordinates.
            if (gewicht == 400 && neigung == 0)
                for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++)
                    VergleicheGlyphe(face, *font, GlyphBoundsReader::Create(font), glyphe, 1.01);
        }
        FT_Done_Face(face);
    }
    FT_Done_FreeType(bibliothek);
}

namespace {

using BigEndian::Haenge;

/// A `gvar` table that moves some points of each glyph, in regions of its own: the others follow them. Glyphs
/// that are made of others stay as they are.
std::vector<uint8_t> Punktweise(const TrueTypeFont& font, std::mt19937& zufall) {
    // Both ends are included: zahl(0, 2) gives 0, 1 or 2. The plain remainder yields the same
    // numbers with every standard library, which std::uniform_int_distribution does not promise.
    auto zahl = [&](int von, int bis) { return von + int(zufall() % unsigned(bis - von + 1)); };
    const int glyphen = font.GlyphCount();
    std::vector<uint8_t> daten;
    auto tabelle = Testschrift::Worte({1, 0, 2, 0, 0, 0, glyphen, 1, 0, 0}); // two axes, long offsets
    // There is one offset more than there are glyphs, as the last marks the end: 10 glyphs take 20
    // + 4 * 11 = 64 bytes.
    const auto kopflaenge = tabelle.size() + 4 * size_t(glyphen + 1);
    for (size_t ort : {8, 16}) // no regions are shared
        BigEndian::Speichere<uint32_t>(&tabelle[ort], uint32_t(kopflaenge));
    SimpleGlyph glyphe;
    for (int i = 0; i < glyphen; i++) {
        // The offset is written before the glyph is looked at. A glyph skipped below thus has the
        // same offset as its successor, which means no variations.
        Haenge<uint32_t>(tabelle, uint32_t(daten.size()));
        const auto glyf = font.Glyphs().Locate(i);
        if (!glyf || glyf->empty() || IsComposite(*glyf) || !glyphe.Read(*glyf, 1000))
            continue;
        std::vector<uint8_t> koepfe, inhalt;
        const int bereiche = zahl(1, 3);
        for (int b = 0; b < bereiche; b++) {
            std::vector<int> nummern;
            for (int punkt = 0; punkt < int(glyphe.Points.size()); punkt++)
                if (zahl(0, 2) == 0)
                    nummern.push_back(punkt);
            // A count of 0 would mean all points to a reader of `gvar`, and the run lengths below,
            // which are one less than the count, would wrap round.
            if (nummern.empty())
                nummern.push_back(0);
            // The count and the header of a single run of byte-sized steps. Together with the
            // delta runs below, whose length has six bits, this form holds at most 64 chosen
            // points.
            std::vector<uint8_t> stueck{uint8_t(nummern.size()), uint8_t(nummern.size() - 1)};
            // Point numbers are stored as steps from the one before: 2, 5, 9 become 2, 3, 4.
            for (int vorige = 0; int nummer : nummern)
                stueck.push_back(uint8_t(nummer - std::exchange(vorige, nummer)));
            // The two rounds are the x and then the y movements of the points, not the two axes of
            // the font.
            for (int achse = 0; achse < 2; achse++) {
                constexpr int worte = 0x40;
                stueck.push_back(uint8_t(worte | (nummern.size() - 1)));
                for (size_t k = 0; k < nummern.size(); k++)
                    Haenge<int16_t>(stueck, int16_t(zahl(-300, 300)));
            }
            const bool begrenzt = zahl(0, 1);
            // In this format 0x4000 is 1.0, so a bounded region peaks at 0.5 and an unbounded one
            // at the end of the axis.
            const int eins = 0x4000, spitze = begrenzt ? eins / 2 : eins;
            // The flags say that the peak stands in this header and the point numbers in the data;
            // 0x4000 adds the start and end of the region.
            const auto kopf = Testschrift::Worte(
                {int(stueck.size()), 0xA000 | (begrenzt ? 0x4000 : 0), spitze, 0}); // on the first axis
            koepfe.insert(koepfe.end(), kopf.begin(), kopf.end());
            // The start and then the end, each for both axes. The region grows from 0.125 to its
            // peak at 0.5 and fades out at 1, so at 0.75 it acts by half.
            for (int grenze : {eins / 8, 0, eins, 0})
                if (begrenzt)
                    Haenge<uint16_t>(koepfe, uint16_t(grenze));
            // Headers and data are gathered apart, because a glyph's headers all stand in front of
            // its data.
            inhalt.insert(inhalt.end(), stueck.begin(), stueck.end());
        }
        Haenge<uint16_t>(daten, uint16_t(bereiche));
        // Where the data begins, counted from the glyph's own start: with a bounded header of 16
        // bytes and an unbounded one of 8, that is 4 + 24 = 28.
        Haenge<uint16_t>(daten, uint16_t(4 + koepfe.size()));
        for (auto* teil : {&koepfe, &inhalt})
            daten.insert(daten.end(), teil->begin(), teil->end());
    }
    // The end of the last glyph, the one offset that the loop does not write.
    Haenge<uint32_t>(tabelle, uint32_t(daten.size()));
    tabelle.insert(tabelle.end(), daten.begin(), daten.end());
    return tabelle;
}

} // namespace

/// Fonts name only the points that they move; between those, the others go along.
TEST(VariableFont, UngenanntePunkteFolgenIhrenNachbarn) {
    FT_Library bibliothek;
    ASSERT_EQ(FT_Init_FreeType(&bibliothek), 0);
    const auto vorlage = TrueTypeFont::Parse(LiesDatei(std::string(Testdaten) + "variabel.ttf"));
    for (unsigned saat = 0; saat < 5; saat++) {
        std::mt19937 zufall(saat);
        const auto gvar = Punktweise(*vorlage, zufall);
        // `HVAR` is left out: its advances belong to the old variations, not to the new `gvar`.
        std::vector<SfntWriter::Table> tabellen;
        for (auto& t : vorlage->Tables())
            if (t.Tag != "HVAR")
                tabellen.push_back({t.Tag, t.Tag == "gvar" ? std::span(gvar) : vorlage->Tabelle(t.Tag)});
        const Bytes datei = SfntWriter::Write(SfntWriter::TrueTypeVersion, std::move(tabellen));
        const auto font = TrueTypeFont::Parse(datei);
        FT_Face face;
        ASSERT_EQ(FT_New_Memory_Face(bibliothek, datei.data(), FT_Long(datei.size()), 0, &face), 0);
        // These weights lie above the default, where the regions with their positive peaks take
        // effect.
        for (int gewicht : {500, 650, 800, 900}) {
            SCOPED_TRACE(std::to_string(saat) + " " + std::to_string(gewicht));
            const auto instanz = TrueTypeFont::Parse(VariableFont::Instantiate(*font, {{"wght", gewicht}}));
            // The second axis has no value in the instance and keeps its default, so FreeType gets
            // that 0 too.
            FT_Fixed werte[] = {gewicht << 16, 0};
            FT_Set_Var_Design_Coordinates(face, 2, werte);
            for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe++)
                VergleicheGlyphe(face, *instanz, GlyphBoundsReader::Create(instanz), glyphe, 1.01);
        }
        FT_Done_Face(face);
    }
    FT_Done_FreeType(bibliothek);
}

TEST(VariableFont, WerteJenseitsDerAchse) {
    const Bytes datei = LiesDatei(std::string(Testdaten) + "variabel.ttf");
    auto font = TrueTypeFont::Parse(datei);
    // `font` is captured by reference, so the call at the end of the test works on the patched
    // font.
    auto instanz = [&](double gewicht) {
        auto bytes = VariableFont::Instantiate(*font, {{"wght", gewicht}});
        return std::vector<uint8_t>(bytes.begin(), bytes.end());
    };
    EXPECT_EQ(instanz(5000), instanz(900));
    EXPECT_EQ(instanz(-5000), instanz(100));
    // Without this, the two checks above would also pass if the weight had no effect at all.
    EXPECT_NE(instanz(900), instanz(100));

    // The map of the weight has another point at the end of the axis, in front of the last one.
    const auto schwerste = instanz(900);
    std::vector<uint8_t> daten(datei.begin(), datei.end());
    uint8_t* avar = &daten[font->TableOffset("avar")];
    // The pair count of the first axis stands at 8 and its pairs of 4 bytes begin at 10; with 5
    // pairs, the last but one is at 10 + 4 * 3 = 22.
    uint8_t* vorletzter = avar + 10 + 4 * (BigEndian::U16(datei, font->TableOffset("avar") + 8) - 2);
    // The pair now maps 1.0 to 0.5, while the last one begins at 1.0 as well. If the first of the
    // two counted, the heaviest instance would change.
    BigEndian::Speichere<uint16_t>(vorletzter, 0x4000);
    BigEndian::Speichere<uint16_t>(vorletzter + 2, 0x2000);
    font = TrueTypeFont::Parse(Bytes(std::move(daten)));
    EXPECT_EQ(instanz(900), schwerste);
}

TEST(VariableFont, EineSchlechteGlypheIstLeer) {
    const Bytes datei = LiesDatei(std::string(Testdaten) + "variabel.ttf");
    const auto font = TrueTypeFont::Parse(datei);
    std::vector<uint8_t> daten(datei.begin(), datei.end());
    // The last one ends before it begins.
    BigEndian::Speichere<uint16_t>(&daten[font->TableOffset("loca") + 2 * size_t(font->GlyphCount())], 0);
    // One bad glyph must not keep the whole font from being instantiated, so no error is expected.
    EXPECT_EQ(Fehler(*TrueTypeFont::Parse(Bytes(std::move(daten)))), u"");
}

TEST(VariableFont, BeschaedigteSchriften) {
    // A font without any variation tables gets its own message, not the one about damaged data.
    EXPECT_EQ(Fehler(*Testschrift().Font()), u"Keine instanzierbare Variable Font (fvar/gvar/glyf noetig).");
    const Bytes datei = LiesDatei(std::string(Testdaten) + "variabel.ttf");
    std::vector<uint8_t> daten(datei.begin(), datei.end());
    // The axes would stand behind the end.
    BigEndian::Speichere<uint16_t>(&daten[TrueTypeFont::Parse(datei)->TableOffset("fvar") + 4], 0xFFFF);
    // The read of the axes runs beyond the file, and Instantiate turns that range error into this
    // message.
    EXPECT_EQ(Fehler(*TrueTypeFont::Parse(Bytes(std::move(daten)))),
              u"Die Variationsdaten (glyf/gvar) der Schrift sind abgeschnitten oder beschaedigt.");
    for (auto* datei : {"variabel.ttf", "variabel.otf"}) {
        Bytes ganz = LiesDatei(std::string(Testdaten) + datei);
        auto font = TrueTypeFont::Parse(ganz);
        // Cut off within the tables that the instance is made of.
        size_t anfang = font->TableOffset(font->TryGetTable("gvar") ? "gvar" : "CFF2");
        // The first length ends the file just in front of the table, the last one 39 bytes into
        // it. Parse runs outside the try of Fehler, so it must accept such files; the failure has
        // to come from Instantiate.
        for (size_t laenge = anfang; laenge < anfang + 40; laenge++) {
            std::vector<uint8_t> kurz(ganz.begin(), ganz.begin() + static_cast<ptrdiff_t>(laenge));
            EXPECT_NE(Fehler(*TrueTypeFont::Parse(Bytes(std::move(kurz)))), u"") << datei << " " << laenge;
        }
    }
}

} // namespace Tervan::Global::Fonts
