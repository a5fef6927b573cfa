/*
 * Drives a box with five bird names through a probe window as a user would, with keys, typed text
 * and clicks, and then checks selection, text, focus and whether the list is open. The fixture
 * builds box and window anew for each test, so nothing carries over. Places in the window depend
 * on the layout, which is why frames are run between a change to the box and a click on it. The
 * last test builds its own tree, because it needs a themed border around the box.
 */
#include "ui/controls/klappfelder/ComboBox.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

// The order of the names matters: Buchfink stands before Bussard, so "bu" finds index 1 and "bus"
// index 2. Blaumeise comes last, so a search that goes on from there has to wrap.
class ComboBoxTest : public testing::Test {
protected:
    ComboBoxTest() {
        for (const char16_t* name : {u"Amsel", u"Buchfink", u"Bussard", u"Drossel", u"Blaumeise"})
            feld->Items().Add(name);
        fenster->Bild();
    }
    std::string Gewaehlt() const { return NachUtf8(WertText(Ref<Objekt>(feld->SelectedItem()))); }

    // Declared before the window, whose initializer uses it.
    Ref<ComboBox> feld = Neu<ComboBox>();
    Hosts::Probefenster fenster{feld, 200, 300};
};

TEST_F(ComboBoxTest, GehtMitTasten) {
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Down);
    EXPECT_EQ(Gewaehlt(), "Amsel");
    fenster->Taste(Key::Down, Alt);
    EXPECT_TRUE(feld->IsDropDownOpen());
    // End marks Blaumeise at 4 and Up goes back to Drossel at 3. The insertion moves Drossel to 4,
    // so a mark that kept its old number would choose Bussard.
    fenster->Taste(Key::End);
    EXPECT_EQ(Gewaehlt(), "Amsel"); // only highlighted
    fenster->Taste(Key::Up);
    feld->Items().Insert(0, u"Adler"); // the others move on, with the mark
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Gewaehlt(), "Drossel");
    fenster->Taste(Key::F4, Control); // closes the document around it
    EXPECT_FALSE(feld->IsDropDownOpen());
    fenster->Taste(Key::F4);
    // Home marks Adler, and Escape has to drop that mark without choosing it.
    fenster->Taste(Key::Home);
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Gewaehlt(), "Drossel");

    // The same letter goes from one to the next, several search.
    fenster->Tippe(u"b");
    // The search starts behind Drossel at 4 and finds Blaumeise at 5. The next b begins again at
    // the top and comes to Buchfink.
    EXPECT_EQ(Gewaehlt(), "Blaumeise");
    fenster->Tippe(u"b");
    EXPECT_EQ(Gewaehlt(), "Buchfink");
    // After this pause the earlier letters no longer count, so b and l make "bl", with which only
    // Blaumeise begins.
    fenster->Bild(5000);
    fenster->Tippe(u"b");
    fenster->Tippe(u"l");
    EXPECT_EQ(Gewaehlt(), "Blaumeise");
}

TEST_F(ComboBoxTest, LangeListenPassenInsFenster) {
    for (int i = 0; i < 100; i++)
        feld->Items().Add(WertText(i));
    feld->SetVerticalAlignment(VerticalAlignment::Top);
    Layout::Meldungen meldungen; // that the layout comes to no end
    // Steps of 7 from 0 to 98 choose rows all along the 105 items, and each has to be in sight
    // once the list is open.
    for (int i = 0; i < 100; i += 7) {
        feld->SetSelectedIndex(i);
        feld->SetIsDropDownOpen(true);
        fenster->Bilder();
        const auto* zeile = Als<FrameworkElement>(feld->ItemContainerGenerator.ContainerFromIndex(i));
        ASSERT_TRUE(zeile) << i;
        // Mitte gives the middle, so half the height is added to get the lower edge.
        const double unten = fenster->Mitte(*zeile).Y + zeile->ActualHeight() / 2,
                     ende = fenster->Mitte(*feld->Roller()).Y + feld->Roller()->ActualHeight() / 2;
        EXPECT_LE(unten, ende + 1) << i;
        feld->SetIsDropDownOpen(false);
    }
    // With 130 above it the box is near the middle of the window, which is 300 high, and the list
    // has little room on either side. It stays open while the margin goes.
    feld->SetMargin({0, 130, 0, 0});
    feld->SetIsDropDownOpen(true);
    fenster->Bilder();
    const double hoehe = feld->Roller()->ActualHeight();
    feld->SetMargin({});
    fenster->Bilder();
    EXPECT_GT(feld->Roller()->ActualHeight(), hoehe + 50) << "there is more room now";
    EXPECT_TRUE(meldungen.Texte.empty());
}

/// The rows further down are narrower.
TEST_F(ComboBoxTest, BlaettertMitDerLeiste) {
    for (int i = 0; i < 60; i++)
        feld->Items().Add(u"m");
    feld->SetHorizontalAlignment(HorizontalAlignment::Left);
    feld->SetVerticalAlignment(VerticalAlignment::Top);
    feld->SetWidth(60);
    fenster->Bilder(2);
    feld->SetIsDropDownOpen(true);
    fenster->Bilder(2);
    // Measured once before the loop: the later clicks hit the bar at the right edge only if the
    // list keeps its width when narrower rows come into view.
    const Rect liste = Popup::Huelle(*feld->GetTemplateChild<UIElement>(u"PART_Liste"));
    for (int i = 0; i < 3; i++) {
        fenster->Klicke({liste.Right() - 6, liste.Bottom() - 20});
        fenster->Bilder(2);
        EXPECT_TRUE(feld->IsDropDownOpen());
    }
    feld->SetIsEnabled(false);
    EXPECT_FALSE(feld->IsDropDownOpen());
}

TEST_F(ComboBoxTest, GehtMitZeiger) {
    fenster->Klicke(*feld);
    ASSERT_TRUE(feld->IsDropDownOpen());
    fenster->Bilder();
    fenster->Klicke(*feld->ItemContainerGenerator.ContainerFromIndex(2));
    EXPECT_EQ(Gewaehlt(), "Bussard");
    EXPECT_FALSE(feld->IsDropDownOpen());
    // The click went to an item, but keys must still reach the box.
    EXPECT_EQ(fenster.Fokus(), feld.get());
    fenster->Klicke(*feld);
    fenster->Klicke(*feld);
    EXPECT_FALSE(feld->IsDropDownOpen());
}

TEST_F(ComboBoxTest, ErgaenztWasGetipptWird) {
    feld->SetIsEditable(true);
    fenster->Taste(Key::Tab);
    fenster->Tippe(u"bu");
    EXPECT_EQ(feld->Text(), u"Buchfink");
    EXPECT_EQ(feld->SelectedIndex(), 1);
    // The s replaces the completed "chfink", so the search is for "bus" and not for "Buchfinks".
    fenster->Tippe(u"s");
    EXPECT_EQ(feld->Text(), u"Bussard");
    fenster->Taste(Key::Delete); // the part that was completed
    EXPECT_EQ(feld->Text(), u"Bus");
    // The capital B came from the item. When nothing matches any more, the small b that was typed
    // has to come back.
    fenster->Tippe(u"ch");
    EXPECT_EQ(feld->Text(), u"busch") << "no item, so as it was typed";
    feld->SetText(u"Storch");
    EXPECT_EQ(feld->SelectedIndex(), -1);
    feld->SetSelectedIndex(3);
    feld->SetText(u"");
    fenster->Tippe(u"bu");
    // End moves the caret behind the completed part, which from then on counts as typed.
    fenster->Taste(Key::End);
    fenster->Tippe(u"en");
    EXPECT_EQ(feld->Text(), u"Buchfinken") << "the user has accepted the item";
    // The focus is in the field, which goes away here, so the box itself has to take it over.
    feld->SetIsEditable(false);
    EXPECT_EQ(fenster.Fokus(), feld.get());
    fenster->Bild();
}

TEST_F(ComboBoxTest, SchliesstBeiEinemDruckDaneben) {
    feld->SetVerticalAlignment(VerticalAlignment::Top);
    fenster->Bild();
    for (const Point druck : {Point{190, 290}, Point{100, 10}}) { // beside all, and on the box itself
        fenster->Klicke(*feld);
        fenster->Bild();
        EXPECT_TRUE(feld->IsDropDownOpen());
        // On the box, the same click must not close the list and open it again.
        fenster->Klicke(druck);
        EXPECT_FALSE(feld->IsDropDownOpen());
    }
    EXPECT_EQ(feld->SelectedIndex(), -1);
}

TEST_F(ComboBoxTest, WirdVorgelesen) {
    feld->SetSelectedIndex(1);
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Kombinationsfeld = "Buchfink" Schreibgeschuetzt, HatPopup [Aufklappen]
    Text "Buchfink"
)");
    auto eintrag = Neu<ComboBoxItem>();
    eintrag->SetContent(u"Fink");
    feld->Items().Add(eintrag);
    feld->SetSelectedIndex(5);
    // The item is already selected, so no change of selection tells the box about the new content;
    // it has to watch the element.
    eintrag->SetContent(u"Stieglitz");
    EXPECT_NE(fenster->Vorgelesen().find("Text \"Stieglitz\""), std::string::npos);
    EXPECT_EQ(feld->Text(), u"Stieglitz");

    // Of what a template shows, nobody else knows the text.
    feld->SetItemTemplate(Neu<DataTemplate>([](Objekt*) -> Ref<UIElement> {
        auto text = Neu<TextBlock>();
        text->SetText(u"Ein Vogel");
        return text;
    }));
    feld->SetSelectedIndex(0);
    EXPECT_NE(fenster->Vorgelesen().find("Kombinationsfeld = \"Ein Vogel\""), std::string::npos);
}

TEST(ComboBoxAussehen, InHellUndDunkel) {
    for (const bool dunkel : {false, true}) {
        auto feld = Neu<ComboBox>();
        auto grund = Neu<Border>();
        grund->SetBackground(Neu<Media::SolidColorBrush>(dunkel ? Media::Color{255, 32, 32, 32}
                                                                : Media::Color{255, 243, 243, 243}));
        // Set on the border alone, so the box and its list have to get the theme from above.
        grund->SetTheme(&(dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell()));
        grund->SetChild(feld);
        feld->SetMargin({12, 12, 12, 12});
        feld->SetVerticalAlignment(VerticalAlignment::Top);
        for (const char16_t* name : {u"Amsel", u"Buchfink", u"Bussard"})
            feld->Items().Add(name);
        feld->SetSelectedIndex(1);
        Hosts::Probefenster fenster(grund, 200, 200);
        fenster->Taste(Key::Tab);
        fenster->Taste(Key::F4);
        // Moves the mark from Buchfink to Bussard, so the picture has a selected row and a
        // highlighted one.
        fenster->Taste(Key::Down);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"klappfeld-dunkel" : u"klappfeld-hell");
        // A list that kept the same theme in both passes would fail in one of them.
        EXPECT_EQ(fenster->Farbe(100, 120).R < 128, dunkel) << "what drops down has the theme, too";
    }
}

} // namespace
} // namespace Tervan::UI::Controls
