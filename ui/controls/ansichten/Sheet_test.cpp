/*
 * Drives bottom and side sheets by mouse, finger and keyboard in a headless window of 300 by 400
 * and checks where they come to rest. Zeige builds the scene, a focusable Border with the sheet
 * over it; the tests then set Zustand or send input. Positions are read from the template parts
 * after frames have run, as they result from layout and movement.
 */
#include "ui/controls/ansichten/Sheet.h"

#include "ui/hosts/Fingerzug.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Panel.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using enum SheetZustand;
using Eingabe::Key;
using Hosts::Fingerzug;

struct SheetTest : testing::Test {
    template <typename T = BottomSheet>
    Ref<T> Zeige(double inhaltshoehe, bool modal = false) {
        auto inhalt = Neu<Border>();
        inhalt->SetHeight(inhaltshoehe);
        inhalt->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 0, 120, 212}));
        auto sheet = Neu<T>();
        sheet->SetContent(Ref<Objekt>(inhalt));
        sheet->SetIsModal(modal);
        dahinter = Neu<Border>();
        dahinter->SetFocusable(true);
        dahinter->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255}));
        auto flaeche = Neu<Layout::Panel>();
        flaeche->FuegeHinzu(dahinter);
        flaeche->FuegeHinzu(sheet);
        fenster.emplace(flaeche, 300, 400);
        (*fenster)->Bilder();
        return sheet;
    }
    /// How much of the sheet can be seen.
    double Sichtbar(const Sheet& sheet) {
        (*fenster)->Bilder();
        // 400 is the height of the window, so this measures only a sheet at the bottom: an upper
        // edge at 344 gives 56. A hidden sheet counts as 0, whatever its position says.
        const auto* blatt = sheet.GetTemplateChild<UIElement>(u"PART_Blatt");
        return blatt->Visibility() == UI::Visibility::Visible ? 400 - blatt->Lage().Y : 0;
    }

    Ref<Border> dahinter;
    std::optional<Hosts::Probefenster> fenster;
};

TEST_F(SheetTest, DieMausNimmtDenGriff) {
    auto sheet = Zeige(300);
    sheet->SetZustand(Eingeklappt);
    Sichtbar(*sheet);
    Hosts::HeadlessFenster& f = *fenster->operator->();
    // Asked anew at each use, because the grip moves with the sheet: the click has unfolded it
    // before the drag starts.
    auto griff = [&] { return f.Mitte(*sheet->GetTemplateChild<UIElement>(u"PART_Griff")); };
    f.Klicke(griff());
    EXPECT_GT(Sichtbar(*sheet), 300);
    const Point von = griff();
    f.Druecke(von);
    for (int i = 1; i <= 10; i++) {
        f.Bild(f.Zeit() + 50);
        f.Bewege({von.X, von.Y + 25.0 * i});
    }
    f.Lasse({von.X, von.Y + 250});
    EXPECT_EQ(Sichtbar(*sheet), 56);
}

TEST_F(SheetTest, DerFingerZiehtEsAnSeinePlaetze) {
    auto sheet = Zeige(500);
    EXPECT_EQ(Sichtbar(*sheet), 0);
    sheet->SetZustand(Eingeklappt);
    EXPECT_EQ(Sichtbar(*sheet), 56);
    struct {
        double Weg;
        int64_t Dauer;
        SheetZustand Erwartet;
    } const zuege[] = {
        {-110, 2000, Halb},       // nearer to half of the area than to its fold
        {-300, 2000, Ganz},       //
        {+40, 2000, Ganz},        // not far enough
        {+60, 60, Halb},          // but with a swing
        {+300, 2000, Eingeklappt} // never hides
    };
    // Each drag starts where the one before left the sheet, so the order of the rows matters. It
    // takes hold 10 below the upper edge. The first goes from y 354 to 244 and brings 56 + 110 =
    // 166 into view, 34 short of half the area but 110 above the fold.
    for (const auto& zug : zuege) {
        const double y = 400 - Sichtbar(*sheet) + 10;
        Fingerzug(*fenster->operator->(), {150, y}, {150, y + zug.Weg}, zug.Dauer).Lasse();
        EXPECT_EQ(sheet->Zustand(), zug.Erwartet) << zug.Weg;
    }
    (*fenster)->BehalteBild(u"Sheet_eingeklappt");
    EXPECT_FALSE(sheet->IstLayoutOffen());
}

TEST_F(SheetTest, EinModalesNimmtDenFokusUndSchliesstSichWieder) {
    auto sheet = Zeige(150, true);
    dahinter->Focus();
    sheet->SetZustand(Ganz);
    EXPECT_GT(Sichtbar(*sheet), 150);
    EXPECT_TRUE(sheet->Enthaelt(fenster->Fokus()));
    (*fenster)->BehalteBild(u"Sheet_modal");
    (*fenster)->Taste(Key::Escape);
    EXPECT_EQ(Sichtbar(*sheet), 0);
    EXPECT_EQ(fenster->Fokus(), dahinter.get());
    sheet->SetZustand(Ganz);
    (*fenster)->Bilder();
    (*fenster)->Klicke(Point{150, 20});
    EXPECT_EQ(sheet->Zustand(), Verborgen);
    // What lies behind a hidden sheet takes presses again.
    EXPECT_EQ(Sichtbar(*sheet), 0);
    // This point lay on the sheet while it was open, so neither sheet nor veil may catch the press
    // now.
    EXPECT_EQ(fenster->Wurzel().HitTest({150, 390}), dahinter.get());
}

TEST_F(SheetTest, VonDerSeiteIstEsNieBreiterAlsDerPlatz) {
    auto sheet = Zeige<SideSheet>(100);
    sheet->SetZustand(Ganz);
    (*fenster)->Bilder();
    EXPECT_EQ(sheet->GetTemplateChild<UIElement>(u"PART_Blatt")->Lage(), (Rect{0, 0, 300, 400}));
    sheet->SetBlattBreite(200);
    sheet->SetTheme(&Themes::Fluent::Dunkel());
    (*fenster)->Bilder();
    EXPECT_EQ(sheet->GetTemplateChild<UIElement>(u"PART_Blatt")->Lage().X, 100);
    (*fenster)->BehalteBild(u"Sheet_seite_dunkel");
    for (const double breite : {100, 200}) {
        sheet->SetBlattBreite(breite);
        (*fenster)->Bilder();
        EXPECT_EQ(sheet->GetTemplateChild<UIElement>(u"PART_Blatt")->Lage().X, 300 - breite);
    }
    // The loop ends with a width of 200, so the sheet spans x 100 to 300 and the finger starts on
    // it. Dragged towards its edge, a side sheet closes, whereas the one at the bottom stopped at
    // its fold.
    Fingerzug(*fenster->operator->(), {150, 200}, {290, 200}).Lasse();
    EXPECT_EQ(sheet->Zustand(), Verborgen);
}

} // namespace
} // namespace Tervan::UI::Controls
