#include "global/sprachen/CodeHervorhebung.h"

#include "basis/fehler/Ausnahme.h"
#include "global/sprachen/CodeErsetzung.h"
#include "global/sprachen/CodeSprachen.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Sprachen {
namespace {

/// A text with its table and its colours.
struct Blatt : ICodeZeilen {
    explicit Blatt(std::u16string text, Ref<ICodeSprache> sprache) : Text(std::move(text)) {
        Tafel.Baue(Text);
        Farben.Setze(std::move(sprache), Tafel.Zeilenzahl());
    }
    int32_t Zeilenzahl() const override { return Tafel.Zeilenzahl(); }
    int32_t Anfang(int32_t zeile) const override { return Tafel.Anfang(zeile); }
    std::u16string_view Zeile(int32_t zeile) const override { return Tafel.Zeile(Text, zeile); }

    CodeAenderung Ersetze(int32_t von, int32_t laenge, std::u16string_view neu) {
        Text.replace(static_cast<size_t>(von), static_cast<size_t>(laenge), neu);
        auto neuLaenge = static_cast<int32_t>(neu.size());
        auto aenderung = Tafel.Aendere(Text, von, laenge, neuLaenge);
        Farben.Geaendert(aenderung, CodeStellen(aenderung), Tafel.ZeileVon(von + neuLaenge));
        return aenderung;
    }
    std::vector<CodeAbschnitt> Abschnitte(int32_t zeile) {
        std::vector<CodeAbschnitt> abschnitte;
        Farben.Abschnitte(*this, zeile, abschnitte);
        return abschnitte;
    }

    std::u16string Text;
    Zeilentafel Tafel;
    CodeHervorhebung Farben;
};

/// Counts the lines that it reads; "{" opens a state, "}" closes it, "!" fails.
class Zaehler final : public ICodeSprache {
    TERVAN_KLASSE(Zaehler, ICodeSprache, u"Tervan")
public:
    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& ziel) const override {
        Gelesen++;
        auto laenge = static_cast<int32_t>(zeile.size());
        ziel.insert(ziel.end(),
                    {{0, laenge, CodeArt::Bezeichner}, {1, 1, CodeArt::Zahl}, {laenge, 1, CodeArt::Zahl}});
        if (zeile.find(u'!') != zeile.npos)
            throw InvalidOperationException();
        size_t klammer = zeile.find_last_of(u"{}");
        return klammer == zeile.npos ? zustand : zeile[klammer] == u'{';
    }
    mutable int Gelesen = 0;
};

} // namespace

TEST(Zeilentafel, UmbruecheVerbindenUndTrennenSich) {
    Zeilentafel tafel;
    tafel.Baue(u"a\r");
    EXPECT_EQ(tafel.Zeilenzahl(), 2);
    EXPECT_EQ(tafel.Aendere(u"a\r\n", 2, 0, 1), (CodeAenderung{2, 0, 1, 1, 0}));
    EXPECT_EQ(tafel.Anfang(1), 3);
    EXPECT_EQ(tafel.Aendere(u"a\rx\n", 2, 0, 1), (CodeAenderung{2, 0, 1, 0, 1}));
    EXPECT_EQ(tafel.Zeile(u"a\rx\n", 1), u"x");
}

TEST(Zeilentafel, StellenUndSpalten) {
    constexpr std::u16string_view text = u"ab\r\ncd";
    Zeilentafel tafel;
    tafel.Baue(text);
    EXPECT_EQ(tafel.Position(text, 3), (Textstelle{0, 2})); // between CR and LF
    EXPECT_EQ(tafel.Position(text, 99), (Textstelle{1, 2}));
    EXPECT_EQ(tafel.Index(text, {0, 9}), 2);
    EXPECT_EQ(tafel.Index(text, {2, 0}), 6);

    tafel.Baue(u"a\n\n\nb\n\nc\nd\n\n\ne");
    for (int32_t ort = 0; ort < 15; ort++)
        for (int32_t ab = 0; ab <= tafel.ZeileVon(ort); ab++)
            EXPECT_EQ(tafel.ZeileVon(ort, ab), tafel.ZeileVon(ort)) << ort << " " << ab;

    EXPECT_EQ(SichtSpalte(u"\tab", 3, 4), 6);
    EXPECT_EQ(SichtSpalte(u"ab\tc", 3, 4), 4);
    for (auto [sicht, zeichen] : {std::pair{1, 0}, {2, 1}, {4, 1}, {5, 2}, {99, 3}, {-1, 0}})
        EXPECT_EQ(ZeichenBeiSichtSpalte(u"\tab", sicht, 4), zeichen) << sicht;

    for (auto [breaks, ende] :
         {std::pair{u"\n\n\r\n", u"\n"}, {u"\r\n\n", u"\r\n"}, {u"\r\r\n\r", u"\r"}, {u"", u"\n"}})
        EXPECT_EQ(HaeufigstesZeilenende(breaks), ende);
}

TEST(CodeErsetzung, VieleWerdenEine) {
    constexpr std::u16string_view text = u"0123456789😀";
    std::vector<CodeErsetzung> liste{{5, 7, u"x"}, {0, 1, u""}, {3, 3, u"a"}, {3, 3, u"b"}};
    EXPECT_EQ(Fasse(text, liste, 12), (CodeErsetzung{0, 7, u"12ab34x"}));
    EXPECT_EQ(Fasse(text, {{0, 0, u"x"}}, 12), std::nullopt);             // too long
    EXPECT_EQ(Fasse(text, {{0, 4, u""}, {2, 6, u""}}, 99), std::nullopt); // overlap
    EXPECT_EQ(Fasse(text, {{11, 12, u""}}, 99), std::nullopt);            // half a pair
    EXPECT_EQ(Fasse(text, {{12, 13, u""}}, 99), std::nullopt);
    const std::u16string andere = u"😁"; // has the same first half
    EXPECT_EQ(Fasse(text, {{11, 12, andere.substr(1)}}, 99), (CodeErsetzung{10, 12, andere}));
    EXPECT_EQ(Fasse(u"😀😁", {{1, 3, u""}}, 99), (CodeErsetzung{0, 4, andere}));
    for (auto [alt, neu] : {std::pair{0, 0}, {1, 0}, {3, 2}, {4, 5}, {6, 7}, {7, 7}, {12, 12}})
        EXPECT_EQ(Verschiebe(alt, liste), neu) << alt;
}

TEST(CodeHervorhebung, NachJederAenderungWieVonVorn) {
    std::mt19937 zufall(3);
    constexpr std::u16string_view stuecke[] = {u"/*",     u"*/",  u"\n", u"\r",   u"\r\n", u"a b\n",
                                               u"\"\"\"", u"@\"", u"\"", u"// x", u" "};
    auto text = [&](size_t anzahl) {
        std::u16string neu;
        while (anzahl-- > 0)
            neu += stuecke[zufall() % std::size(stuecke)];
        return neu;
    };
    for (int lauf = 0; lauf < 300; lauf++) {
        auto sprache = CodeSprachen::NachName(u"csharp");
        Blatt blatt(text(60), sprache);
        for (int schritt = 0; schritt < 30; schritt++) {
            auto laenge = static_cast<int32_t>(blatt.Text.size());
            int32_t von = static_cast<int32_t>(zufall()) & 0xFFFF, weg = static_cast<int32_t>(zufall() % 6);
            von %= laenge + 1;
            blatt.Ersetze(von, std::min(weg, laenge - von), text(zufall() % 3));
            // Somewhere the view looks, but not everywhere.
            int32_t zeile = static_cast<int32_t>(zufall() % static_cast<size_t>(blatt.Zeilenzahl()));
            Blatt frisch(blatt.Text, sprache);
            ASSERT_EQ(blatt.Zeilenzahl(), frisch.Zeilenzahl());
            ASSERT_EQ(blatt.Anfang(zeile), frisch.Anfang(zeile));
            ASSERT_EQ(blatt.Abschnitte(zeile), frisch.Abschnitte(zeile)) << lauf << " " << schritt;
        }
    }
}

TEST(CodeHervorhebung, LiestNurWasSichAendert) {
    auto zaehler = Neu<Zaehler>();
    std::u16string text;
    for (int i = 0; i < 1000; i++)
        text += u"xy\n";
    Blatt blatt(text, zaehler);
    auto gelesen = [&](int32_t zeile) {
        zaehler->Gelesen = 0;
        blatt.Farben.ZustandVor(blatt, zeile);
        return zaehler->Gelesen;
    };
    EXPECT_EQ(gelesen(1000), 1000);
    blatt.Ersetze(30, 0, u"z");
    EXPECT_EQ(gelesen(40), 1);
    EXPECT_EQ(gelesen(1000), 0);
    blatt.Ersetze(30, 0, u"{");
    EXPECT_EQ(gelesen(40), 30);
    EXPECT_EQ(gelesen(1000), 960);
    blatt.Ersetze(0, 0, u"\n\n");
    EXPECT_EQ(gelesen(10), 3);
}

TEST(CodeHervorhebung, SchlechteSprachenSchadenNicht) {
    Blatt blatt(u"abc{\n!\nabc", Neu<Zaehler>());
    EXPECT_THROW(blatt.Abschnitte(2), InvalidOperationException);
    blatt.Farben.SetzeFehlermelder([](auto&) { return true; });
    EXPECT_TRUE(blatt.Abschnitte(1).empty());
    EXPECT_EQ(blatt.Abschnitte(2), (std::vector<CodeAbschnitt>{{0, 3, CodeArt::Bezeichner}}));
    EXPECT_EQ(blatt.Farben.ZustandVor(blatt, 2), 1);
}

TEST(CodeHervorhebung, FarbenDesServersLiegenDarueber) {
    using enum CodeArt;
    Blatt blatt(u"0123456789\nabc", Neu<Zaehler>());
    std::vector<CodeFarbAbschnitt> farben{
        {8, 5, Makro}, {5, 2, Struktur}, {6, 9, Zahl}, {2, -1, Zahl}, {99, 1, Zahl}};
    blatt.Farben.SetzeFarben(farben, 14);
    EXPECT_EQ(blatt.Abschnitte(0),
              (std::vector<CodeAbschnitt>{
                  {0, 5, Bezeichner}, {5, 2, Struktur}, {7, 1, Bezeichner}, {8, 2, Makro}}));
    EXPECT_EQ(blatt.Farben.Farbschluessel(blatt, 1), u"0,2,17;");

    blatt.Ersetze(0, 0, u"xx"); // moves both
    blatt.Ersetze(9, 1, u"");   // right behind the first, which stays
    EXPECT_EQ(blatt.Farben.Farbschluessel(blatt, 0), u"7,2,16;9,2,17;");
    blatt.Ersetze(9, 0, u"x"); // may belong to either
    EXPECT_EQ(blatt.Farben.Farbschluessel(blatt, 0), u"");

    Blatt luecke(u"a\n\nb", Neu<Zaehler>());
    luecke.Farben.SetzeFarben(std::vector<CodeFarbAbschnitt>{{0, 4, Zahl}}, 4);
    EXPECT_EQ(luecke.Abschnitte(1), std::vector<CodeAbschnitt>());
}

} // namespace Tervan::Global::Sprachen
