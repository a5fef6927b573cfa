/*
 * Drives a window on a headless host by keys and pointer to test its system menu and a context
 * flyout. The fixture shows the window once; Oeffne then opens the menu with Alt and Space and
 * steps down, so a test picks an entry by its number of steps and compares the text of the one
 * that has the focus.
 */
#include "basis/text/Text.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/HeadlessHost.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

class FenstermenueTest : public testing::Test {
protected:
    FenstermenueTest() { bild->Bilder(); }
    ~FenstermenueTest() override { fenster->Close(); }

    /// Opens the menu and goes down to an entry; answers where that led.
    std::u16string Oeffne(int schritte) {
        bild->Taste(Key::Space, Eingabe::ModifierKeys::Alt);
        bild->Bilder();
        for (int i = 0; i < schritte; i++)
            bild->Taste(Key::Down);
        auto* eintrag = Als<MenuItem>(Eingabe::EingabeVerwaltung::Von(*fenster)->FokusElement());
        return eintrag ? eintrag->AnzeigeKopf()->ToString() : u"";
    }

    // The order matters: the initializer of bild uses host and fenster, so both must be declared
    // before it.
    Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    Ref<Window> fenster = Neu<Window>();
    Ref<Hosts::HeadlessFenster> bild = [this] {
        fenster->Show(host);
        return host->Fenster()[0];
    }();
};

TEST_F(FenstermenueTest, AltLeertasteBietetAnWasGeht) {
    // Steps count what can be reached. In the normal state they lead to Minimieren, Maximieren and
    // Schliessen; maximised, Minimieren comes second, and the entry above it restores.
    EXPECT_EQ(Oeffne(2), u"Maximieren");
    bild->Taste(Key::Enter);
    EXPECT_EQ(fenster->WindowState(), WindowState::Maximized);
    EXPECT_EQ(Oeffne(2), u"Minimieren");
    bild->Taste(Key::Up);
    bild->Taste(Key::Enter);
    EXPECT_EQ(fenster->WindowState(), WindowState::Normal);
    EXPECT_EQ(Oeffne(3), u"Schliessen");
    bild->Taste(Key::Enter);
    EXPECT_TRUE(bild->IstGeschlossen());
}

TEST_F(FenstermenueTest, EigeneEintraegeStehenAmEnde) {
    auto andocken = Neu<MenuItem>();
    andocken->SetHeader(u"Andocken");
    int geklickt = 0;
    andocken->AddHandler(MenuItem::ClickEvent, [&](UIElement&, RoutedEventArgs&) { geklickt++; });
    fenster->SystemMenuItems().Add(andocken);
    // The second round shows that opening again neither loses nor moves the entry, and that its
    // click still counts once.
    for (int i = 1; i <= 2; i++) {
        EXPECT_EQ(Oeffne(4), u"Andocken");
        bild->Taste(Key::Enter);
        EXPECT_EQ(geklickt, i);
    }
    EXPECT_EQ(fenster->Systemmenue().NativeEintraege().size(), 1u);
}

TEST_F(FenstermenueTest, SchliesstWennEinAnderesFensterDranIst) {
    EXPECT_EQ(Oeffne(1), u"Minimieren");
    // Losing activation goes through Window::BeiAenderung, which closes the menus.
    bild->Melde(Hosts::FensterAenderungsArt::Deaktiviert);
    EXPECT_FALSE(fenster->Systemmenue().IsOpen());
}

TEST_F(FenstermenueTest, DieRechteTasteGehtAuchOhneMenues) {
    auto flyout = Neu<Flyout>();
    auto inhalt = Neu<Border>();
    flyout->SetContent(inhalt);
    FlyoutBase::SetContextFlyout(*fenster, flyout);
    auto flaeche = Neu<Border>();
    flaeche->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    fenster->SetContent(Ref<Objekt>(flaeche));
    bild->Bilder();
    bild->Druecke({50, 50}, Eingabe::ZeigerTasten::Rechts);
    bild->Lasse({50, 50});
    EXPECT_TRUE(flyout->IsOpen());
    bild->Melde(Hosts::FensterAenderungsArt::Deaktiviert);
    EXPECT_FALSE(flyout->IsOpen());
}

} // namespace
} // namespace Tervan::UI::Controls
