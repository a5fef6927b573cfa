/*
 * Drives a DropDownButton and a ToggleSplitButton in a small test window with clicks, keys and
 * direct calls, then checks open state, focus and the order of clicks. Each test gets a fresh
 * fixture, whose constructor fills both buttons and calls Bilder once before the test begins. Two
 * tests also keep a picture, and one compares the whole text that describes the window to
 * assistive programs.
 */
#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/klappknoepfe/SplitButton.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

/// A button with a menu, and one in two parts with a surface.
struct KlappknoepfeTest : testing::Test {
    KlappknoepfeTest() {
        klapp->SetContent(u"Neu");
        for (const char16_t* name : {u"Datei", u"Ordner"}) {
            auto eintrag = Neu<MenuItem>();
            eintrag->SetHeader(name);
            menue->Items().Add(eintrag);
        }
        klapp->SetFlyout(menue);
        geteilt->SetContent(u"Starten");
        innen->SetContent(u"Mit Argumenten");
        geteilt->SetFlyout(innen);
        // Notes the state at the moment of the click, so the text also proves that the switch
        // happens before the event.
        geteilt->AddHandler(SplitButton::ClickEvent, [this](UIElement&, RoutedEventArgs&) {
            spur += geteilt->IsChecked() ? "an " : "aus ";
        });
        wurzel->SetSpacing(8);
        wurzel->FuegeHinzu(klapp);
        wurzel->FuegeHinzu(geteilt);
        fenster->Bilder();
    }
    Ref<ContextMenu> menue = Neu<ContextMenu>();
    Ref<DropDownButton> klapp = Neu<DropDownButton>();
    Ref<ToggleSplitButton> geteilt = Neu<ToggleSplitButton>();
    Ref<Button> innen = Neu<Button>();
    std::string spur;
    Ref<Layout::StackPanel> wurzel = Neu<Layout::StackPanel>();
    // Declared after wurzel, because members are built in the order of declaration and the window
    // needs the panel.
    Hosts::Probefenster fenster{wurzel, 300, 200};
};

TEST_F(KlappknoepfeTest, DasMenueKlapptMitJedemKlick) {
    fenster->Klicke(*klapp);
    fenster->Bilder();
    EXPECT_TRUE(klapp->IsFlyoutOpen());
    EXPECT_TRUE(Als<MenuItem>(fenster.Fokus()));
    fenster->BehalteBild(u"DropDownButton_hell");
    fenster->Klicke(*klapp);
    EXPECT_FALSE(klapp->IsFlyoutOpen());
    fenster->Taste(Key::F4);
    EXPECT_TRUE(klapp->IsFlyoutOpen());
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(klapp->IsFlyoutOpen());
    EXPECT_EQ(fenster.Fokus(), klapp.get());
    // The menu still belongs to klapp, so the other button must refuse it. Once klapp has let go,
    // the same call passes.
    EXPECT_EQ(
        Fehlertext([&] { geteilt->SetFlyout(menue); }),
        "InvalidOperationException: Das Flyout hängt schon an einem anderen Knopf; erst dort entfernen.");
    klapp->SetFlyout(nullptr);
    geteilt->SetFlyout(menue);
}

TEST_F(KlappknoepfeTest, DasMenueDarfBeimOeffnenGehen) {
    klapp->Focus();
    // Opening moves the focus into the menu, so this handler runs while Oeffne is still at work.
    // It drops the references of the fixture and of the button, and Oeffne must still get through
    // and end up closed.
    klapp->AddHandler(UIElement::LostFocusEvent, [this](UIElement&, RoutedEventArgs&) {
        menue = nullptr;
        klapp->SetFlyout(nullptr);
    });
    klapp->Klappe->Oeffne(klapp->Flyout());
    EXPECT_FALSE(klapp->IsFlyoutOpen());
}

TEST_F(KlappknoepfeTest, WasNichtMehrGehtKlapptZu) {
    klapp->Klappe->Oeffne(klapp->Flyout());
    klapp->SetIsEnabled(false);
    EXPECT_FALSE(klapp->IsFlyoutOpen());
    geteilt->Klappe->Oeffne(geteilt->Flyout());
    EXPECT_TRUE(geteilt->IsFlyoutOpen());
    // Here the panel is disabled and not the button, which shows that a state handed down from a
    // parent closes it too.
    wurzel->SetIsEnabled(false);
    EXPECT_FALSE(geteilt->IsFlyoutOpen());
}

TEST_F(KlappknoepfeTest, DerGrossePartKlicktDerPfeilKlappt) {
    fenster->Klicke(*geteilt->GetTemplateChild<Button>(u"PART_PrimaryButton"));
    geteilt->Focus();
    fenster->Taste(Key::Space);
    fenster->Taste(Key::Enter);
    // The click switches on, Space switches off again and Enter switches on, each counted once.
    EXPECT_EQ(spur, "an aus an ");
    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    fenster->Klicke(*geteilt->GetTemplateChild<Button>(u"PART_SecondaryButton"));
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), innen.get());
    fenster->BehalteBild(u"SplitButton_dunkel");
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Schaltflaeche "Neu" HatPopup [Aufrufen, Aufklappen]
    Text "Neu"
  Teilknopf "Starten" Angekreuzt, Aufgeklappt, HatPopup [Umschalten, Zuklappen]
    Schaltflaeche "Starten" [Aufrufen]
      Text "Starten"
    Schaltflaeche "Weitere Optionen" HatPopup [Aufrufen]
    Schaltflaeche "Mit Argumenten" Fokussiert [Aufrufen]
      Text "Mit Argumenten"
)");
    // Taking the content away while it is shown closes the surface and gives the focus back from
    // innen to the button.
    geteilt->SetFlyout(nullptr);
    EXPECT_FALSE(geteilt->IsFlyoutOpen());
    EXPECT_EQ(fenster.Fokus(), geteilt.get());
    geteilt->SetIsEnabled(false);
    geteilt->LoeseHauptteilAus();
    EXPECT_EQ(spur, "an aus an ");
}

} // namespace
} // namespace Tervan::UI::Controls
