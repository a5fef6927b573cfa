/*
 * Plays small scenes and compares the display lists that come out, then checks colours, image
 * placement, page names and text measuring by themselves. Scenes are filled directly with Fuege or
 * through a recording drawing surface. For order and nesting a list is written as one short
 * string; styles and gradient stops are looked at element by element.
 */
#include "global/szenen/AufzeichnendeZeichenflaeche.h"
#include "global/szenen/SzenenAbspieler.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Szenen {
namespace {

using Fonts::StandardFont;

Zahlen Liste(std::vector<double> zahlen) {
    return std::make_shared<const std::vector<double>>(std::move(zahlen));
}
Geteilt<std::u16string> Wort(std::u16string text) {
    return std::make_shared<const std::u16string>(std::move(text));
}

/// A letter for each element, with what it shows.
std::string Text(const Anzeigeliste& liste) {
    std::string text;
    for (const AnzeigeElement& e : liste.Elemente) {
        text += text.empty() ? "" : " ";
        // Shows the first number of the outline, which for a rectangle is its x. The cases use
        // that x as a label: a rectangle at x = 2 reads F2.
        if (auto* form = std::get_if<AnzeigeForm>(&e.Inhalt))
            text += "F" + std::to_string(static_cast<int>(form->Umriss.Werte[0]));
        else if (std::get_if<AnzeigeBeschneidung>(&e.Inhalt))
            text += "(";
        else if (std::get_if<AnzeigeGruppenEnde>(&e.Inhalt))
            text += ")";
        else if (auto* t = std::get_if<AnzeigeText>(&e.Inhalt))
            text += "T" + NachUtf8(t->Text);
        else
            text += "?";
    }
    // Each finding starts with a space even when no element stands before it, so expected strings
    // with findings alone begin with one.
    for (auto& [fund, anzahl] : liste.Funde)
        text += " !" + std::to_string(anzahl) + " " + NachUtf8(fund);
    return text;
}

TEST(SzenenAbspieler, SchliesstGruppenUndOrdnetEbenen) {
    auto rechteck = [](Seitenszene& s, double nummer) {
        s.Fuege(u"DrawRectangle", nummer, 0.0, 1.0, 1.0, true, false);
    };
    struct {
        std::function<void(Seitenszene&)> zeichne;
        std::string_view liste;
    } faelle[] = {
        {[](auto& s) {
             // The Restore closes the clip, so nothing is left for the end of the scene to close.
             s.Fuege(u"Save"), s.Fuege(u"ClipRectangle", 0.0, 0.0, 1.0, 1.0), s.Fuege(u"Restore");
         },
         "( )"},
        {[](auto& s) { s.Fuege(u"ClipPath"), s.Fuege(u"Save"), s.Fuege(u"ClipPathEvenOdd"); }, "( ( ) )"},
        {[](auto& s) { s.Fuege(u"MoveTo", 1.0, 1.0), s.Fuege(u"ClipPath"), s.Fuege(u"FillPath"); }, "( )"},
        {[](auto& s) { s.Fuege(u"Restore"), s.Fuege(u"AddLink", 7.0), s.Fuege(u"StrokePath"); }, ""},
        {[&](auto& s) {
             // The lower layers come in the order of their keys, 1 before 5, so 3 stands before 2.
             // Without a mark they lie below the whole page, and the upper layer 4 ends up above
             // 5, though it was drawn earlier.
             rechteck(s, 1);
             s.Fuege(u"EbeneBeginn", true, int64_t{5}), rechteck(s, 2), s.Fuege(u"EbeneEnde");
             s.Fuege(u"EbeneBeginn", true, int64_t{1}), rechteck(s, 3), s.Fuege(u"EbeneEnde");
             s.Fuege(u"EbeneBeginn", false, int64_t{0}), rechteck(s, 4), s.Fuege(u"EbeneEnde");
             rechteck(s, 5);
         },
         "F3 F2 F1 F5 F4"},
        {[&](auto& s) {
             // Only what was drawn before the mark stays under the lower layer. The layer is never
             // ended here, so the end of the scene must close its clip inside it, before F2.
             rechteck(s, 1), s.Fuege(u"MarkUnderlayStart"), rechteck(s, 2);
             s.Fuege(u"EbeneBeginn", true, int64_t{5}), s.Fuege(u"ClipPath"), rechteck(s, 3);
         },
         "F1 ( F3 ) F2"},
        {[](auto& s) {
             // One argument too many and a whole number in place of a double are both refused, and
             // they share one entry with the count 2. EbeneEnde fails because no layer is open.
             s.Fuege(u"Scale", 1.0, 1.0, 1.0), s.Fuege(u"Scale", 1.0, int64_t{1}), s.Fuege(u"EbeneEnde"),
                 s.Fuege(u"");
         },
         " !1 Szenenbefehl '' wird noch nicht abgebildet !1 Szenenbefehl 'EbeneEnde' wird noch nicht "
         "abgebildet"
         " !2 Szenenbefehl 'Scale' wird noch nicht abgebildet"},
        {[](auto& s) {
             // The scene has no font library, so the name can't be resolved; the text must still
             // appear, along with a finding.
             s.Fuege(u"DrawText", Wort(u"Ja"), 0.0, 0.0, Wort(u"Fraktur"), 9.0, std::monostate());
         },
         "TJa !1 Katalogschrift nicht auflösbar, Ersatzschrift"},
    };
    for (auto& f : faelle) {
        auto szene = Neu<Seitenszene>();
        f.zeichne(*szene);
        const Anzeigeliste liste = SzenenAbspieler::Spiele(*szene);
        EXPECT_EQ(Text(liste), f.liste);
    }
}

TEST(SzenenAbspieler, GibtJedemElementSeinenStil) {
    AufzeichnendeZeichenflaeche flaeche;
    const Zahlen striche = Liste({3, 1}), keine = Liste({});
    flaeche.SetOpacity(2.5)
        .SetLineCap(LineCap::Round)
        .SetDashPattern(striche, 1)
        .SetStrokeColor(Liste({0, 0, 1, 0}));
    // The order of the two matrices shows in the offset: 10 * 2 + 5 = 25, whereas the other way
    // round it would be 15.
    flaeche.ConcatMatrix(2, 0, 0, 2, 5, 0)
        .ConcatMatrix(1, 0, 0, 1, 10, 0)
        .MoveTo(0, 0)
        .LineTo(1, 2)
        .StrokePath();
    flaeche.Szene()->Fuege(u"SetBlendMode", Wort(u"Multiply"));
    flaeche.SetOpacity(NAN).SetDashPattern(keine, 4).CurveTo(1, 2, 3, 4, 5, 6).FillPathEvenOdd();
    // In lower case the name isn't known, so this clears the mode set before.
    flaeche.Szene()->Fuege(u"SetBlendMode", Wort(u"multiply"));
    flaeche.SetOpacity(-1).DrawText(u"Größe", 1, 2, StandardFont::Courier, 10, nullptr);
    const Anzeigeliste liste = SzenenAbspieler::Spiele(*flaeche.Szene());

    // The width of A4, the size of the page when none is given.
    EXPECT_EQ(liste.Breite, 595.2755905511812);
    ASSERT_EQ(liste.Elemente.size(), 3u);
    const AnzeigeStil &a = liste.Elemente[0].Stil, &b = liste.Elemente[1].Stil, &c = liste.Elemente[2].Stil;
    // From 2.5, NaN and -1, in this order.
    EXPECT_EQ(std::tuple(a.Deckkraft, b.Deckkraft, c.Deckkraft), std::tuple(1, 1, 0));
    EXPECT_EQ(*a.Strichelung, *striche);
    EXPECT_EQ(b.Strichelung, nullptr);
    // The phase is kept although the empty list has removed the pattern.
    EXPECT_EQ(b.StrichPhase, 4);
    EXPECT_EQ(a.Linienende, LineCap::Round);
    // Four components are read as CMYK, and full yellow takes away only the blue.
    EXPECT_EQ(a.Kontur, (AnzeigeFarbe{255, 255, 0}));
    EXPECT_EQ(a.Matrix, (Grafik::Matrix{2, 0, 0, 2, 25, 0}));
    EXPECT_EQ(b.Mischmodus, u"Multiply");
    EXPECT_EQ(c.Mischmodus, u"");
    const auto& linie = std::get<AnzeigeForm>(liste.Elemente[0].Inhalt);
    EXPECT_EQ(linie.Umriss.Pfad[1], (PfadSchritt{PfadSchrittArt::LineTo, 0, 0, 0, 0, 1, 2}));
    EXPECT_TRUE(std::get<AnzeigeForm>(liste.Elemente[1].Inhalt).Umriss.GeradeUngerade);
    // Each letter of Courier is 0.6 of the font size wide: 5 * 0.6 * 10 = 30.
    EXPECT_DOUBLE_EQ(std::get<AnzeigeText>(liste.Elemente[2].Inhalt).Breite, 30);
    EXPECT_EQ(flaeche.Szene()->Woerter.at(0).Stil->Font, StandardFont::Courier);
}

TEST(SzenenAbspieler, FolgtDenFarbenEinesVerlaufs) {
    using Grafik::Farbraum;
    // Returns the stops by value, since the display list they come from is gone after the return
    // statement.
    auto halte = [](std::shared_ptr<const Farbraum> raum, std::vector<Grafik::ColorStop> stopps) {
        AufzeichnendeZeichenflaeche flaeche;
        flaeche.FillWithShading(Grafik::Verlauf::Achse(0, 0, 1, 0, raum, std::move(stopps), true, false));
        return std::get<AnzeigeVerlaufsFlaeche>(
                   SzenenAbspieler::Spiele(*flaeche.Szene()).Elemente.at(0).Inhalt)
            .Verlauf->Halte;
    };
    // Device RGB needs no steps in between, so three stops stay three.
    EXPECT_EQ(halte(Farbraum::DeviceRGB(), {{0, {0, 0, 0}}, {0.5, {1, 0, 0}}, {1, {0, 0, 0}}}).size(), 3u);
    const auto cmyk =
        halte(Farbraum::DeviceCMYK(), {{0, {0, 0, 0, 0}}, {0.5, {1, 0, 0, 1}}, {1, {0, 0, 0, 0}}});
    // The first stop and eight steps for each of the two stretches: 1 + 2 * 8.
    ASSERT_EQ(cmyk.size(), 17u);
    // Half way to the second stop the components are 0.5, 0, 0, 0.5. Red is 0.5 * 0.5 = 0.25, or
    // 64 of 255; green and blue are 0.5, or 128.
    EXPECT_EQ(cmyk[4], (AnzeigeHalt{0.25, {64, 128, 128}}));
}

TEST(AnzeigeFarbe, NimmtJedeZahl) {
    // One number is grey, three are RGB and four CMYK; other counts give the default colour. NaN
    // counts as 0, and values outside 0 to 1 are clamped.
    const std::pair<std::vector<double>, AnzeigeFarbe> faelle[] = {{{0.5}, {128, 128, 128}},
                                                                   {{1, 0, 0, 0}, {0, 255, 255}},
                                                                   {{NAN, 2, -1}, {0, 255, 0}},
                                                                   {{}, {}},
                                                                   {{1, 1}, {}}};
    for (auto& [komponenten, farbe] : faelle)
        EXPECT_EQ(AnzeigeFarbe::Aus(komponenten), farbe);
}

TEST(ImagePlacement, PasstBilderEin) {
    using Grafik::Rect;
    // The picture is twice as wide as high. Fitted into 100 by 100 it is 50 high and centred at y
    // = 25; as y points up, an anchor at the top gives y = 50. In the last case, offset and scale
    // keep the ratio of 2 in spite of Stretch.
    const std::pair<ImagePlacement, Rect> faelle[] = {
        {{0, 0, 100, 100}, {0, 25, 100, 50}},
        {{0, 0, 100, 100, ImageFit::Cover}, {-50, 0, 200, 100}},
        {{0, 0, 100, 100, ImageFit::FitWidth, ImageAnchor::TopLeft}, {0, 50, 100, 50}},
        {{0, 0, 100, 100, ImageFit::FitHeight, ImageAnchor::TopRight}, {-100, 0, 200, 100}},
        {{0, 0, 100, 100, ImageFit::Stretch}, {0, 0, 100, 100}},
        {{0, 0, 100, 100, ImageFit::Stretch, ImageAnchor::Center, 10, 20, 0.5}, {10, 20, 50, 25}},
    };
    for (auto& [ort, bild] : faelle)
        EXPECT_EQ(ort.Compute(2), bild);
}

TEST(PageSize, KenntFormateBeimNamen) {
    EXPECT_EQ(PageSize::Iso(u"a4"), PageSize::A4);
    EXPECT_EQ(PageSize::Foto(u"Passfoto_us"), PageSize::AusMillimetern(51, 51));
    // Outside the known sizes the result is empty, not an exception.
    EXPECT_EQ(PageSize::Iso(u"A11"), std::nullopt);
}

TEST(TextStyle, MisstMitSeinerSchrift) {
    class Bibliothek : public FontLibrary, public CatalogFont {
        std::shared_ptr<const CatalogFont> Font(std::u16string_view) const override {
            // Shares ownership with an empty pointer, so it points at this object without ever
            // deleting it; the library lives on the stack.
            return {std::shared_ptr<void>(), this};
        }
        std::vector<Fonts::FontRun> Runs(std::u16string_view text) const override {
            // The extra run makes the width tell whether all runs are measured: "ab" and "!" are
            // three letters of 6, or 18.
            const auto courier = Fonts::PhysicalFont::Standard(StandardFont::Courier);
            return {{courier, std::u16string(text)}, {courier, u"!"}};
        }
    } bibliothek;
    EXPECT_DOUBLE_EQ(StyleFontResolver::Measure({StandardFont::Courier, 10}, u"→", nullptr), 12); // "->"
    EXPECT_DOUBLE_EQ(StyleFontResolver::Measure({.FontSize = 10, .FontName = u"X"}, u"ab", &bibliothek), 18);
    // A named font without a library throws here, which is what the player has to catch for
    // itself.
    EXPECT_THROW(StyleFontResolver::Measure({.FontName = u"X"}, u"ab", nullptr), InvalidOperationException);
    // A rise that is NaN counts as not set.
    EXPECT_FALSE((TextStyle{.Rise = NAN}).HasTextState());
    EXPECT_TRUE((TextStyle{.HorizontalScaling = 90}).HasTextState());
}

} // namespace
} // namespace Tervan::Global::Szenen
