/*
 * Drives the colour area, the slider, the view and the picker with simulated pointer and key input
 * in test windows, and compares the resulting colours, texts and selections. The fixtures count
 * ColorChanged events, because an event too many or too few is as wrong here as a false colour.
 * Most tests build on the state their earlier steps left behind, so the order of the statements
 * matters. The fixture of the view also fails a test that leaves reported messages unread.
 */
#include "ui/controls/farben/ColorPicker.h"

#include "basis/text/Text.h"
#include "ui/controls/farben/ColorSlider.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/daten/Validation.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Media::Color;
using Media::HsvColor;

// The area --------------------------------------------------------------------------------------------------

class ColorSpectrumTest : public testing::Test {
protected:
    ColorSpectrumTest() {
        flaeche->ColorChanged += [this](ColorSpectrum&, const ColorChangedEventArgs&) { meldungen++; };
        fenster->Bild();
    }
    Ref<ColorSpectrum> flaeche = Neu<ColorSpectrum>();
    // At 100 by 200, one unit across is 1 % of the horizontal component and one unit down is 0.5 %
    // of the vertical one.
    Hosts::Probefenster fenster{flaeche, 100, 200};
    int meldungen = 0;
};

TEST_F(ColorSpectrumTest, FolgtDemZeiger) {
    flaeche->SetHsvColor({1, 120, 0, 0});
    // Setting the starting colour can raise the event too; only what the pointer causes should
    // count.
    meldungen = 0;
    fenster->Klicke({30, 50}, Eingabe::ZeigerTasten::Rechts);
    EXPECT_EQ(meldungen, 0);
    fenster->Druecke({30, 50});
    // Saturation is 30 / 100 = 0.3, and value counts from the bottom: 1 - 50 / 200 = 0.75. The hue
    // of 120 isn't on the area and stays.
    EXPECT_EQ(flaeche->HsvColor(), (HsvColor{1, 120, 0.3, 0.75}));
    fenster->Bewege({500, -20});
    // A drag beyond the top right corner is held at saturation 1 and value 1, which is pure green
    // at hue 120.
    EXPECT_EQ(flaeche->Color(), (Color{255, 0, 255, 0}));
    fenster->Lasse({500, -20});
    fenster->Bewege({0, 0});
    // One for the press and one for the drag; the move after the release must not count.
    EXPECT_EQ(meldungen, 2);

    flaeche->SetComponents(ColorSpectrumComponents::HueValue);
    fenster->Klicke({99.9999, 100});
    // A plain share of 360 degrees would be 359.99964, so this also checks that the hue is held
    // just below the full turn.
    EXPECT_NEAR(flaeche->HsvColor().H, 359.999, 1e-9);
    flaeche->SetShape(ColorSpectrumShape::Ring);
    fenster->Druecke({50, 75}); // above the middle, half way out
    fenster->Bewege({50, 199});
    EXPECT_NEAR(flaeche->HsvColor().H, 270, 1e-9);
    // The middle is {50, 100} and the radius 50, so a pointer 99 below the middle is held at the
    // rim.
    EXPECT_EQ(flaeche->HsvColor().S, 1);
    fenster->BehalteBild(u"ColorSpectrum_Ring");
}

TEST_F(ColorSpectrumTest, FolgtDenTasten) {
    flaeche->Focus();
    flaeche->SetHsvColor({1, 355, 0.554, 0.995});
    auto taste = [&](Key key, ModifierKeys modifikatoren = ModifierKeys::None) {
        fenster->Taste(key, modifikatoren);
        return flaeche->HsvColor();
    };
    EXPECT_EQ(taste(Key::Left).S, 0.54); // halves go to the even number
    EXPECT_EQ(taste(Key::Up).V, 1);
    // With Control the step is ten: 100 % goes to 90 %.
    EXPECT_EQ(taste(Key::Down, ModifierKeys::Control).V, 0.9);
    EXPECT_EQ(taste(Key::End).S, 1);
    flaeche->SetShape(ColorSpectrumShape::Ring);
    // On the ring, Left and Right turn the hue. 355 plus 10 stops at 359 instead of running on to
    // 5.
    EXPECT_EQ(taste(Key::Right, ModifierKeys::Control).H, 359);
    EXPECT_EQ(taste(Key::Down).S, 0.99);
    EXPECT_EQ(taste(Key::Right, ModifierKeys::Shift).H, 359);
    EXPECT_EQ(taste(Key::Home).H, 0);
}

TEST_F(ColorSpectrumTest, HaeltBeideFormenZusammen) {
    flaeche->SetColor({255, 0, 0, 255});
    flaeche->SetColor({255, 0, 0, 0});
    // Black alone has neither hue nor saturation; both are carried over from the blue set before
    // it, and only the value drops to 0.
    EXPECT_EQ(flaeche->HsvColor(), (HsvColor{1, 240, 1, 0}));
    meldungen = 0;
    flaeche->SetHsvColor({1, 10, 1, 0}); // still black
    EXPECT_EQ(meldungen, 0);
    EXPECT_EQ(flaeche->Wertetext(), u"Farbton 10, Sättigung 100 %, Helligkeit 0 %, Schwarz");
    // A handler that sets another colour leaves both forms alike, too.
    flaeche->ColorChanged += [](ColorSpectrum& f, const ColorChangedEventArgs&) {
        f.SetColor({255, 0, 255, 0});
    };
    // The handler answers red with green, which raises the event once more; setting the same green
    // again then has to end the round. The HSV form must follow to hue 120.
    flaeche->SetHsvColor({1, 0, 1, 1});
    EXPECT_EQ(flaeche->HsvColor().H, 120);
}

// The slider ------------------------------------------------------------------------------------------------

TEST(ColorSlider, StelltEinenTeilDerFarbe) {
    auto regler = Neu<ColorSlider>();
    int meldungen = 0;
    regler->ColorChanged += [&](ColorSlider&, const ColorChangedEventArgs&) { meldungen++; };
    EXPECT_EQ(regler->Maximum(), 359);
    regler->SetColor({128, 255, 128, 0});
    meldungen = 0;
    regler->SetColorComponent(ColorComponent::Red);
    EXPECT_EQ(regler->Value(), 255);
    // The ends are the colour with only red replaced by 0 and 255, and drawn opaque although the
    // alpha is 128. Only the alpha slider below shows transparency.
    EXPECT_EQ(regler->Enden(), std::pair(Color{255, 0, 128, 0}, Color{255, 255, 128, 0}));
    regler->SetColorComponent(ColorComponent::Alpha);
    EXPECT_EQ(regler->Wertetext(), u"Deckkraft 50 %");
    EXPECT_EQ(regler->Enden().first.A, 0);
    // Choosing another component moves the value and the limits, but the colour stays, so nothing
    // is raised.
    EXPECT_EQ(meldungen, 0);

    regler->SetColorComponent(ColorComponent::Value);
    regler->SetValue(0);
    EXPECT_EQ(regler->Color(), (Color{128, 0, 0, 0}));
    regler->SetValue(100);
    EXPECT_EQ(regler->Color(), (Color{128, 255, 128, 0})); // its hue has survived the black
    EXPECT_EQ(meldungen, 2);
}

TEST(ColorSlider, ZeichnetSeineBahn) {
    auto regler = Neu<ColorSlider>();
    Hosts::Probefenster fenster(regler, 120, 100);
    fenster->Bild();
    auto* bahn = regler->GetTemplateChild<Farbbahn>(u"PART_Farbbahn");
    // The track is 12 thick and centred: (100 - 12) / 2 = 44. Upright it is (120 - 12) / 2 = 54
    // from the left.
    EXPECT_EQ(bahn->Band(), (Rect{0, 44, 120, 12}));
    // The centre lies at 60.5 of 120, which is hue 181.5; green has then fallen to 255 * 58.5 /
    // 60, rounded 249.
    EXPECT_EQ(fenster->Farbe(60, 50), (Color{255, 0, 249, 255})); // the middle of that pixel is past cyan
    regler->SetIsSaturationValueMaxForced(false);
    regler->SetHsvColor({1, 0, 0, 0.2});
    fenster->Bild();
    // Without the forced maximum the track uses the real saturation and value: 0.2 * 255 = 51 in
    // all three channels.
    EXPECT_EQ(fenster->Farbe(60, 50), (Color{255, 51, 51, 51}));
    regler->SetOrientation(Layout::Orientation::Vertical);
    fenster->Bild();
    EXPECT_EQ(bahn->Band(), (Rect{54, 0, 12, 100}));
    fenster->Klicke({60, 12});
    EXPECT_GT(regler->Value(), 340); // the top is the maximum
}

// The view --------------------------------------------------------------------------------------------------

class ColorViewTest : public testing::Test {
protected:
    ColorViewTest() {
        view->ColorChanged += [this](ColorView&, const ColorChangedEventArgs& e) {
            meldungen++;
            alte = e.OldColor;
        };
        fenster->Bilder();
    }
    // Messages that are still in the list fail the test, so a test that expects one has to check
    // it and clear the list itself.
    ~ColorViewTest() override {
        dispatcher->Dispose();
        for (const std::u16string& text : layout.Texte)
            ADD_FAILURE() << NachUtf8(text);
    }
    template <typename T>
    T& Teil(std::u16string_view name) {
        return *view->GetTemplateChild<T>(name, true);
    }
    void Oeffne(int reiter) {
        Teil<TabControl>(u"PART_Reiter").SetSelectedIndex(reiter);
        fenster->Bilder();
    }

    // Declared first so that it exists before the view and the window are built, and outlives both
    // when the members are destroyed.
    Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    Layout::Meldungen layout; // that it comes to no end
    Ref<ColorView> view = Neu<ColorView>();
    Hosts::Probefenster fenster{view, 340, 420};
    int meldungen = 0;
    Color alte;
};

TEST_F(ColorViewTest, AlleTeileZeigenDieFarbe) {
    fenster->Klicke(Teil<UIElement>(u"PART_Spektrum"));
    // The middle of the area is saturation 0.5 and value 0.5 at the hue 0 of the default white:
    // 127.5 and 63.75, rounded.
    EXPECT_EQ(view->Color(), (Color{255, 128, 64, 64}));
    EXPECT_EQ(meldungen, 1);
    Oeffne(1);
    EXPECT_EQ(Teil<TextBox>(u"PART_Hex").Text(), u"#FF804040");
    EXPECT_EQ(Teil<RangeBase>(u"PART_Zahl2").Value(), 50);
    EXPECT_EQ(meldungen, 1) << "showing a colour changes nothing";

    view->SetColorModel(ColorModel::Rgba);
    EXPECT_EQ(Teil<RangeBase>(u"PART_Zahl1").Value(), 128);
    Teil<RangeBase>(u"PART_Zahl2").SetValue(255);
    EXPECT_EQ(view->Color(), (Color{255, 128, 255, 64}));
    Teil<ColorSlider>(u"PART_Kanal4").SetValue(0);
    EXPECT_EQ(view->Color().A, 0);
    EXPECT_EQ(alte.A, 255);

    meldungen = 0;
    view->SetIsAlphaEnabled(false);
    EXPECT_EQ(view->Color(), (Color{255, 128, 255, 64}));
    EXPECT_EQ(Teil<TextBox>(u"PART_Hex").Text(), u"#80FF40");
    view->SetColor({3, 128, 255, 64});
    // The one event comes from alpha 0 turning into 255. The colour with alpha 3 is coerced to the
    // one already set and raises none.
    EXPECT_EQ(meldungen, 1);
}

TEST_F(ColorViewTest, AuchWeissHatEinenFarbton) {
    Teil<ColorSlider>(u"PART_Dritter").SetValue(180);
    EXPECT_EQ(view->HsvColor().H, 180);
    // In whole bytes this is a nearly black colour from which 200 and 0.5 can't be recovered
    // exactly. Pressing Enter on the unchanged text must therefore not write the colour back.
    const HsvColor fast{1, 200, 0.5, 0.02}; // finer than its text
    view->SetHsvColor(fast);
    Oeffne(1);
    Teil<TextBox>(u"PART_Hex").Focus();
    fenster->Taste(Key::Enter);
    EXPECT_EQ(view->HsvColor(), fast);

    view->SetColor({255, 0, 0, 0});
    view->SetColorSpectrumShape(ColorSpectrumShape::Ring);
    Oeffne(0);
    Teil<UIElement>(u"PART_Spektrum").Focus();
    fenster->Taste(Key::End);
    Teil<ColorSlider>(u"PART_Dritter").SetValue(100);
    // Hue comes from the End key on the ring and value from the slider, while the saturation of
    // 0.5 has survived the black.
    EXPECT_EQ(view->HsvColor(), (HsvColor{1, 359, 0.5, 1})) << "chosen on black";
}

TEST_F(ColorViewTest, LiestHexwerte) {
    Oeffne(1);
    auto& feld = Teil<TextBox>(u"PART_Hex");
    struct Fall {
        const char16_t* Text;
        std::optional<Color> Soll;
    };
    for (const Fall& f : {Fall{u" FF0000 ", Color{255, 255, 0, 0}},
                          {u"#0F0", Color{255, 0, 255, 0}},
                          {u"#FF0000000", {}},
                          {u"", {}},
                          {u"rot", {}}}) {
        feld.Focus();
        feld.SetText(f.Text);
        fenster->Taste(Key::Enter);
        // The unreadable texts come after the green one, so each of them must leave that green in
        // place.
        EXPECT_EQ(view->Color(), f.Soll.value_or(Color{255, 0, 255, 0}));
        EXPECT_EQ(feld.GetValue(Bindung::Validation::HasErrorProperty), !f.Soll);
    }
    EXPECT_EQ(feld.GetValue(Bindung::Validation::FehlerProperty), u"Der Farbwert ist nicht lesbar.");
}

TEST_F(ColorViewTest, WaehltAusDerPalette) {
    view->SetColor({255, 0, 0, 255});
    Oeffne(2);
    auto& liste = Teil<Selector>(u"PART_Palette");
    fenster->Klicke(*liste.ItemContainerGenerator.ContainerFromIndex(62)); // a grey
    EXPECT_EQ(view->Color().R, 198);
    // The grey itself has no hue; it keeps that of the blue set at the start.
    EXPECT_EQ(view->HsvColor().H, 240);
    fenster->Taste(Key::Up);
    // One row up is ten entries back, as the palette has ten columns by default.
    EXPECT_EQ(liste.SelectedIndex(), 52);
    fenster->Taste(Key::Right);
    EXPECT_EQ(view->Color(), view->PaletteColors()[53]);
    view->SetColor({255, 1, 2, 3});
    EXPECT_EQ(liste.SelectedIndex(), -1);

    view->SetIsColorPaletteVisible(false);
    fenster->Bilder();
    EXPECT_EQ(Teil<TabControl>(u"PART_Reiter").SelectedIndex(), 0);

    view->SetPaletteColors(std::vector<Color>(1025));
    EXPECT_EQ(view->PaletteColors().size(), 1024u);
    EXPECT_EQ(layout.Texte, std::vector<std::u16string>(
                                {u"Die Palette hat mehr als 1024 Farben; die weiteren bleiben weg."}));
    // The message was expected; left in the list, it would fail the test in the destructor.
    layout.Texte.clear();
}

TEST_F(ColorViewTest, NimmtFarbenVomBildschirm) {
    auto& knopf = Teil<Button>(u"PART_Pipette");
    Aufgabenquelle<std::optional<Color>> wahl;
    // The task stays open until the test sets a result, so the view can be examined while it
    // waits.
    fenster->Pipettenantwort = [&](CancellationToken) { return wahl.HoleAufgabe(); };
    fenster->Klicke(knopf);
    EXPECT_FALSE(knopf.IsEnabled());
    (void)view->WaehleVomBildschirmAsync();
    // The second call came while the first was still waiting and must not have asked again.
    EXPECT_EQ(fenster->Pipettenfragen, 1);
    wahl.Setze(Color{0, 10, 20, 30});
    // The waiting coroutine goes on only when the dispatcher works off its queue; only then are
    // the colour and the button up to date.
    dispatcher->Abarbeiten();
    EXPECT_EQ(view->Color(), (Color{255, 10, 20, 30}));
    EXPECT_TRUE(knopf.IsEnabled());
}

TEST(ColorPicker, OeffnetDieAnsicht) {
    for (Theme* thema : {&Themes::Fluent::Hell(), &Themes::Fluent::Dunkel()}) {
        auto waehler = Neu<ColorPicker>();
        waehler->SetTheme(thema);
        waehler->SetColor({255, 220, 60, 40});
        waehler->SetVerticalAlignment(VerticalAlignment::Top);
        Hosts::Probefenster fenster(waehler, 380, 460);
        fenster->Taste(Key::Tab);
        EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n  Schaltflaeche \"Farbe wählen\" = \"Rot, #DC3C28\" "
                                         "Fokussiert, Schreibgeschuetzt, HatPopup [Aufrufen, Aufklappen]\n");
        fenster->Taste(Key::Enter);
        fenster->Bilder();
        // The dark theme shows the palette and the light one the components, so the two kept
        // pictures cover different sections.
        waehler->GetTemplateChild<TabControl>(u"PART_Reiter", true)->SetSelectedIndex(thema->Dunkel ? 2 : 1);
        fenster->Bilder();
        fenster->BehalteBild(thema->Dunkel ? u"ColorPicker_dunkel" : u"ColorPicker_hell");
    }
}

} // namespace
} // namespace Tervan::UI::Controls
