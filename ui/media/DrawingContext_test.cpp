/*
 * Checks what ends up in a recording and what does not. The tests draw through one context, close
 * it and look at the commands by index, so the expected positions follow from the order of the
 * calls, pushes and pops included. They also cover the reuse of geometries, the independence of
 * snapshots, the mirror state, the reserved room for pops and the errors for calls in the wrong
 * order. The last test deals with glyph runs alone.
 */
#include "ui/media/DrawingContext.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/Pen.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

struct DrawingContextTest : testing::Test {
    Ref<SolidColorBrush> rot = Neu<SolidColorBrush>(Color{255, 255, 0, 0});
    Ref<DrawingList> liste = DrawingList::CreateReusable();
    DrawingContext zeichnung;
};

TEST_F(DrawingContextTest, WiederholteAufnahmeBehaeltIhreFormen) {
    // Records three shapes over the same list and returns the addresses of their geometries, which
    // show whether the objects were reused.
    auto nimmAuf = [&](bool ellipse) {
        zeichnung.Open(liste);
        zeichnung.DrawRectangle(rot, nullptr, {1, 2, 3, 4});
        if (ellipse)
            zeichnung.DrawEllipse(rot, nullptr, {5, 5}, 2, 2);
        else
            zeichnung.DrawRoundedRectangle(rot, nullptr, {0, 0, 10, 10}, 2, 50);
        // With one radius at 0 this is recorded as a plain rectangle, which the form check on
        // index 2 confirms.
        zeichnung.DrawRoundedRectangle(rot, nullptr, {0, 0, 10, 10}, 2, 0);
        EXPECT_EQ(zeichnung.Close(), liste);
        std::vector<const PathGeometry*> formen;
        for (const DrawingCommand& befehl : liste->Commands())
            formen.push_back(befehl.Geometry.get());
        return formen;
    };
    auto erste = nimmAuf(false);
    EXPECT_TRUE(erste[2]->IstForm(PathGeometry::Form::Rechteck));
    EXPECT_EQ(nimmAuf(false), erste);
    // Only the middle shape changes its form. It gets another geometry, while its neighbours
    // before and after keep theirs.
    auto andere = nimmAuf(true);
    EXPECT_EQ(andere[0], erste[0]);
    EXPECT_NE(andere[1], erste[1]);
    EXPECT_EQ(andere[2], erste[2]);
}

TEST_F(DrawingContextTest, SchnappschuesseFolgenKeinerAenderungMehr) {
    Ref<SolidColorBrush> bewegt = SolidColorBrush::Veraenderlicher(rot->Color());
    zeichnung.Open(liste);
    zeichnung.DrawRectangle(bewegt, Neu<Pen>(bewegt, 2), {0, 0, 10, 10});
    zeichnung.Close();
    // No Open came before this, so the copy begins a snapshot, and the Close below seals it.
    zeichnung.DrawDrawing(*liste);
    zeichnung.DrawRectangle(rot, nullptr, {0, 0, 20, 20});
    Ref<DrawingList> bild = zeichnung.Close();

    // Now both sources change: the colour of the animated brush, and the rectangle in the reusable
    // list. The snapshot must show neither, in the brush, the pen or the geometry.
    bewegt->SetColor({});
    zeichnung.Open(liste);
    zeichnung.DrawRectangle(rot, nullptr, {5, 5, 1, 1});
    zeichnung.Close();

    const DrawingCommand& alt = bild->Commands()[0];
    EXPECT_EQ(alt.Geometry->Grenzen(), (Rect{0, 0, 10, 10}));
    EXPECT_EQ(Als<SolidColorBrush>(alt.Brush)->Color(), rot->Color());
    EXPECT_EQ(Als<SolidColorBrush>(alt.Pen->Brush())->Color(), rot->Color());
    EXPECT_EQ(alt.Pen->Thickness(), 2);
    // A brush that cannot change needs no copy, so the snapshot still holds the same object.
    EXPECT_EQ(bild->Commands()[1].Brush, rot);
    EXPECT_FALSE(bild->Commands()[1].Geometry->IstPuffer());
}

// The mirroring transforms lie at depths 1 and 3, with an opacity between them that must not
// count. Each one turns the answer over, starting from the true given to Open, and its Pop turns
// it back. After Close the given state is forgotten.
TEST_F(DrawingContextTest, WeissObGespiegeltWird) {
    zeichnung.Open(liste, true);
    EXPECT_TRUE(zeichnung.IstGespiegelt());
    zeichnung.PushTransform(Matrix::CreateScale(-1, 1));
    EXPECT_FALSE(zeichnung.IstGespiegelt());
    zeichnung.PushOpacity(1);
    zeichnung.PushTransform(Matrix::CreateScale(1, -2));
    EXPECT_TRUE(zeichnung.IstGespiegelt());
    zeichnung.Pop();
    zeichnung.Pop();
    EXPECT_FALSE(zeichnung.IstGespiegelt());
    zeichnung.Pop();
    zeichnung.Close();
    EXPECT_FALSE(zeichnung.IstGespiegelt());
}

// The first picture is drawn mirrored and gets a push and a pop of its own; the second is not.
// Zero width and NaN record nothing. That leaves six commands: push, push, picture, pop, pop,
// picture.
TEST_F(DrawingContextTest, BilderBleibenAufrecht) {
    // A recording only holds the picture, so any object will do.
    Ref<ImageSource> bild = reinterpret_cast<ImageSource*>(static_cast<Objekt*>(rot.get()));
    zeichnung.PushTransform(Matrix::CreateScale(-1, 1));
    zeichnung.DrawImage(bild, {10, 20, 30, 40}, BitmapScalingMode::Linear);
    zeichnung.Pop();
    zeichnung.DrawImage(bild, {10, 20, 30, 40});
    zeichnung.DrawImage(bild, {10, 20, 0, 40});
    zeichnung.DrawImage(bild, {std::nan(""), 20, 30, 40});
    Ref<DrawingList> aufnahme = zeichnung.Close();

    auto befehle = aufnahme->Commands();
    ASSERT_EQ(befehle.size(), 6);
    // The offset is 2 * 10 + 30 = 50, which swaps the left edge at 10 with the right edge at 40.
    EXPECT_EQ(befehle[1].Transform, (Matrix{-1, 0, 0, 1, 50, 0}));
    EXPECT_EQ(befehle[2].Transform, (Matrix{30, 0, 0, 40, 10, 20}));
    EXPECT_EQ(befehle[2].Geometry->Grenzen(), (Rect{10, 20, 30, 40}));
    EXPECT_EQ(befehle[3].Kind, DrawingCommandKind::Pop);
    EXPECT_EQ(befehle[5].Kind, DrawingCommandKind::DrawImage);
}

// Open serves as the probe: it would throw if one of the calls before it had begun a list.
TEST_F(DrawingContextTest, NichtsZuZeichnenNimmtNichtsAuf) {
    zeichnung.DrawRectangle(nullptr, nullptr, {0, 0, 1, 1});
    zeichnung.DrawLine(nullptr, {0, 0}, {1, 1});
    zeichnung.DrawGeometry(nullptr, nullptr, PathGeometry::Linie({0, 0}, {1, 1}));
    zeichnung.DrawDrawing(*DrawingList::LeereListe());
    zeichnung.Open(DrawingList::CreateReusable()); // nothing has begun yet
    EXPECT_TRUE(zeichnung.Close()->Commands().empty());
}

TEST_F(DrawingContextTest, DeckkraftLiegtZwischenNullUndEins) {
    const double werte[][2] = {{2, 1}, {0.25, 0.25}, {-1, 0}, {std::nan(""), 0}};
    for (auto [gegeben, aufgenommen] : werte) {
        zeichnung.PushOpacity(gegeben);
        zeichnung.Pop();
        // Index 0 is the push, index 1 its pop. Close ends the snapshot, so each value starts a
        // new one.
        EXPECT_EQ(zeichnung.Close()->Commands()[0].Opacity, aufgenommen);
    }
}

TEST_F(DrawingContextTest, WasOffenIstLaesstSichOhneNeuenSpeicherBeenden) {
    // Each level adds two commands, so the depths from 1 to 39 meet the growing capacity at many
    // different fill levels.
    for (int tiefe = 1; tiefe < 40; tiefe++) {
        auto liste = DrawingList::CreateReusable();
        DrawingContext zeichnung;
        zeichnung.Open(liste);
        for (int i = 0; i < tiefe; i++) {
            zeichnung.PushOpacity(0.5);
            zeichnung.DrawRectangle(Neu<SolidColorBrush>(Color{255, 0, 0, 0}), nullptr, {0, 0, 9, 9});
        }
        // If the address stays the same through all the pops, none of them moved the commands to
        // new memory.
        const DrawingCommand* ort = liste->Commands().data();
        for (int i = 0; i < tiefe; i++)
            zeichnung.Pop();
        ASSERT_EQ(liste->Commands().data(), ort) << tiefe;
    }
}

TEST_F(DrawingContextTest, MeldetFalscheReihenfolgen) {
    // Returns the message of the exception as UTF-8, or an empty text if none came, so that a
    // missing error shows up as a mismatch.
    auto fehler = [](auto&& schritt) -> std::string {
        try {
            schritt();
        } catch (const Ausnahme& ausnahme) {
            return NachUtf8(ausnahme.Nachricht());
        }
        return "";
    };
    EXPECT_EQ(fehler([&] { zeichnung.Pop(); }), "Pop ohne vorheriges Push.");
    // Close without any drawing returns an empty snapshot, and a snapshot cannot be opened again.
    EXPECT_EQ(fehler([&] { zeichnung.Open(zeichnung.Close()); }),
              "Nur eine Liste aus DrawingList.CreateReusable ist wiederverwendbar.");
    zeichnung.Open(liste);
    EXPECT_EQ(fehler([&] { zeichnung.Open(liste); }),
              "Die laufende Aufnahme ist noch nicht mit Close abgeschlossen.");
    EXPECT_EQ(fehler([&] { zeichnung.DrawDrawing(*liste); }),
              "Eine Liste kann nicht in sich selbst gezeichnet werden.");
    zeichnung.PushClip(Rect{0, 0, 1, 1});
    // The refused Close must leave the recording intact: after the missing Pop it still returns
    // the same list.
    EXPECT_EQ(fehler([&] { zeichnung.Close(); }), "1 Push ohne passendes Pop.");
    zeichnung.Pop();
    EXPECT_EQ(zeichnung.Close(), liste);
}

// Three glyphs with two positions are refused, as is 0 in place of the 12. A run built with its
// glyphs cannot be set again; the one built from a number alone can, and takes all three.
TEST(GlyphRun, NurWiederverwendbareNehmenNeueGlyphen) {
    const int32_t glyphen[] = {1, 2, 3};
    const Point orte[3] = {};
    auto& schrift = GlyphRun::OhneUmrisse();
    EXPECT_THROW(Neu<GlyphRun>(schrift, 12, Point(), glyphen, std::span(orte, 2)), ArgumentException);
    EXPECT_THROW(Neu<GlyphRun>(schrift, 0, Point(), glyphen, orte), ArgumentOutOfRangeException);
    EXPECT_THROW(
        Neu<GlyphRun>(schrift, 12, Point(), glyphen, orte)->Setze(schrift, 12, Point(), glyphen, orte),
        InvalidOperationException);
    auto lauf = Neu<GlyphRun>(1);
    lauf->Setze(schrift, 12, {1, 2}, glyphen, orte);
    EXPECT_EQ(lauf->Count(), 3);
    EXPECT_EQ(lauf->GlyphIds()[2], 3);
}

} // namespace
} // namespace Tervan::UI::Media
