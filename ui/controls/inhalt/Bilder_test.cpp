/*
 * Checks the controls that show pictures or drawings: PersonPicture, PictureBox and GraphicsView.
 * Derived values such as initials, badges and picture boxes are read directly, while drawing and
 * input go through a Probefenster, whose pixels and spoken text are compared. Positions in the
 * window and sizes of the pictures are chosen so that a wrong fit, clip or margin changes the
 * result.
 */
#include "ui/controls/inhalt/GraphicsView.h"
#include "ui/controls/inhalt/PersonPicture.h"
#include "ui/controls/inhalt/PictureBox.h"
#include "ui/hosts/Probefenster.h"

namespace Tervan::UI::Controls {
namespace {

using Hosts::Probefenster;
using Media::Color;

// A picture in opaque blue. At 96 dots per inch one pixel is one unit, so its size can be compared
// with layout sizes.
Ref<Media::ImageSource> Bild(int breite, int hoehe) {
    return Media::BitmapSource::Create(breite, hoehe,
                                       std::vector<uint32_t>(size_t(breite * hoehe), 0xFF0000FF), 96, 96);
}

TEST(PersonPicture, NimmtInitialenUndAbzeichen) {
    // The first and the last word count, in the case they were written in. Parts in brackets and
    // doubled spaces are passed over, and a digit will do as an initial.
    const std::pair<const char16_t*, const char16_t*> namen[] = {{u"", u""},
                                                                 {u"Ada", u"A"},
                                                                 {u"ada von  Beispiel", u"aB"},
                                                                 {u"(Gast) Ada", u"A"},
                                                                 {u"Ada (Berlin)", u"A"},
                                                                 {u"3 Musketiere", u"3M"}};
    for (const auto& [name, initialen] : namen)
        EXPECT_EQ(PersonPicture::InitialenAus(name), initialen);

    auto person = Neu<PersonPicture>();
    person->SetBadgeNumber(99);
    EXPECT_EQ(person->ShownBadge(), u"99");
    person->SetBadgeNumber(100);
    EXPECT_EQ(person->ShownBadge(), u"99+");
    EXPECT_THROW(person->SetBadgeNumber(-5), ArgumentException);
    // A text wins over the number that was set before.
    person->SetBadgeText(u"!");
    EXPECT_EQ(person->ShownBadge(), u"!");
    person->SetDisplayName(u"Ada Beispiel");
    Probefenster fenster(person, 80, 80);
    EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n  Bild \"Ada Beispiel\"\n");
    fenster->BehalteBild(u"person");
    // Twice as wide as high, it has to fill the square: fitted in whole it would be 80 by 40, from
    // y 20 to 60, and the point at 60 would miss it. The corner stays free of it.
    person->SetProfilePicture(Bild(40, 20));
    EXPECT_EQ(fenster->Farbe(20, 60), (Color{255, 0, 0, 255}));
    EXPECT_NE(fenster->Farbe(2, 2), (Color{255, 0, 0, 255}));
}

TEST(PictureBox, LegtDasBildHinein) {
    using enum PictureBoxSizeMode;
    auto box = Neu<PictureBox>();
    box->SetImage(Bild(200, 100));
    // In a box of 100 by 100, CenterImage starts at (100 - 200) / 2 = -50, and Zoom scales by 100
    // / 200 to 100 by 50 and leaves (100 - 50) / 2 = 25 above.
    const std::pair<PictureBoxSizeMode, Rect> lagen[] = {{Normal, {0, 0, 200, 100}},
                                                         {StretchImage, {0, 0, 100, 100}},
                                                         {AutoSize, {0, 0, 200, 100}},
                                                         {CenterImage, {-50, 0, 200, 100}},
                                                         {Zoom, {0, 25, 100, 50}}};
    for (const auto& [modus, lage] : lagen) {
        box->SetSizeMode(modus);
        EXPECT_EQ(box->Bildlage({100, 100}), lage);
        box->Measure({1000, 1000});
        EXPECT_EQ(box->DesiredSize(), modus == AutoSize ? (Size{200, 100}) : (Size{100, 50}));
    }
    box->SetImageLocation(u"/gibt/es/nicht.png");
    // A file that can't be loaded leaves no picture, not the one from before.
    EXPECT_FALSE(box->Image());
}

class Muster final : public IDrawable {
    TERVAN_KLASSE(Muster, IDrawable, u"Probe")

public:
    bool Scheitert = false;
    // Uses the state of the canvas twice: RestoreState has to take back both the shift and the
    // red, so that the second filling is white and starts at the corner again.
    void Draw(Zeichenleinwand& canvas, const Rect& dirtyRect) override {
        canvas.SaveState();
        canvas.Translate(10, 10);
        canvas.FillColor = {255, 255, 0, 0};
        canvas.FillRectangle({0, 0, 10, 10});
        canvas.RestoreState();
        canvas.SaveState();
        canvas.ClipRectangle({0, 0, 5, 5});
        if (Scheitert)
            throw InvalidOperationException(u"So nicht");
        canvas.FillRectangle(dirtyRect); // white again, and only there
    }
};

TEST(GraphicsView, ZeichnetUndMeldetBeruehrungen) {
    auto ansicht = Neu<GraphicsView>();
    ansicht->SetDrawable(Neu<Muster>());
    std::string folge;
    // Notes one letter for each event, followed by an exclamation mark when the touch is outside
    // of the view.
    auto merke = [&](char art) {
        return [&folge, art](GraphicsView&, const TouchEventArgs& e) {
            folge += art;
            if (!e.IsInsideBounds)
                folge += '!';
        };
    };
    ansicht->StartInteraction += merke('s');
    ansicht->DragInteraction += merke('d');
    ansicht->EndInteraction += merke('e');
    ansicht->MoveHoverInteraction += merke('m');
    // Makes the view end at y = 40 in a window 60 high, so that y = 50 lies outside of it.
    ansicht->SetMargin({0, 0, 0, 20});
    Probefenster fenster(ansicht, 40, 60);
    EXPECT_EQ(fenster->Farbe(15, 15), (Color{255, 255, 0, 0}));
    EXPECT_EQ(fenster->Farbe(2, 2), (Color{255, 255, 255, 255}));
    fenster->Bewege({10, 10});
    fenster->Druecke({10, 10});
    fenster->Bewege({10, 50});
    fenster->Lasse({10, 50});
    // The drag and the end still arrive from outside, as the interaction began inside.
    EXPECT_EQ(std::exchange(folge, ""), "msd!e!");

    using enum Eingabe::ZeigerTasten; // any button will do, and others don't matter meanwhile
    fenster->Druecke({10, 10}, Rechts);
    // The left button goes down and up while the right one is held; neither may start or end
    // anything.
    for (const auto art : {Eingabe::EingabeArt::ZeigerGedrueckt, Eingabe::EingabeArt::ZeigerLosgelassen})
        fenster->Eingabe(Eingabe::EingabeEreignis::Zeiger(art, 1, Eingabe::ZeigerArt::Maus, {10, 10}, Rechts,
                                                          Links, Eingabe::ModifierKeys::None,
                                                          fenster->Zeit()));
    EXPECT_EQ(folge, "s");
    fenster->Lasse({10, 10});
    EXPECT_EQ(folge, "se");
}

} // namespace
} // namespace Tervan::UI::Controls
