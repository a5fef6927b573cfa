#include "ui/controls/rollen/ScrollViewer.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/rollen/ScrollBar.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Layout {
namespace {

using Controls::Window;
using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerArt;
using Eingabe::ZeigerTasten;

/// A window of 200 x 116 that shows a page of 20 blocks, 50 high and 500 wide each. With the buttons of the
/// scroll bar, that leaves 92 for its track.
class ScrollViewerTest : public testing::Test {
protected:
    ScrollViewerTest() {
        for (int i = 0; i < 20; i++)
            seite->Children.Add(K(500, 50));
        sicht->SetContent(seite);
        sicht->AddHandler(ScrollViewer::ScrollChangedEvent, [this](UIElement&, ScrollChangedEventArgs& e) {
            spur += Zahlen({e.VerticalOffset(), e.VerticalChange()}) + "; ";
        });
        fenster->SetWidth(200);
        fenster->SetHeight(116);
    }
    ~ScrollViewerTest() override { fenster->Close(); }

    Hosts::HeadlessFenster& Zeige(const Ref<UIElement>& inhalt) {
        fenster->SetContent(Ref<Objekt>(inhalt));
        fenster->Show(host);
        Hosts::HeadlessFenster& bild = *host->Fenster()[0];
        bild.Bilder();
        spur.clear();
        return bild;
    }
    /// Where the view stands once all is drawn.
    std::string Stelle(Hosts::HeadlessFenster& bild) {
        bild.Bilder();
        return Zahlen({sicht->Offset().X, sicht->Offset().Y});
    }
    /// The bar shows its buttons when the pointer has come. Who throws it to the edge aims at nothing
    /// thinner.
    void KlickeLeiste(Hosts::HeadlessFenster& bild, double y) {
        bild.Bewege({199, y});
        bild.Bilder();
        bild.Klicke({199, y});
    }
    void Finger(Hosts::HeadlessFenster& bild, EingabeArt art, double y, int64_t zeit, double x = 50) {
        const auto taste = art == EingabeArt::ZeigerBewegt ? ZeigerTasten::Keine : ZeigerTasten::Links;
        const auto gehalten =
            art == EingabeArt::ZeigerLosgelassen ? ZeigerTasten::Keine : ZeigerTasten::Links;
        bild.Eingabe(EingabeEreignis::Zeiger(art, 5, ZeigerArt::Touch, {x, y}, gehalten, taste,
                                             ModifierKeys::None, zeit));
    }

    Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    Ref<Window> fenster = Neu<Window>();
    Ref<ScrollViewer> sicht = Neu<ScrollViewer>();
    Ref<StackPanel> seite = Neu<StackPanel>();
    std::string spur;
};

TEST_F(ScrollViewerTest, DasRadRolltBisAnsEnde) {
    int uebrig = 0;
    fenster->AddHandler(UIElement::PointerWheelChangedEvent,
                        [&](UIElement&, Eingabe::PointerWheelEventArgs&) { uebrig++; });
    auto& bild = Zeige(sicht);
    bild.Rolle({50, 50}, -2);
    EXPECT_EQ(Stelle(bild), "0 96");
    bild.Rolle({50, 50}, -100);
    EXPECT_EQ(Stelle(bild), "0 884");
    EXPECT_EQ(uebrig, 0);
    bild.Rolle({50, 50}, -1);
    EXPECT_EQ(uebrig, 1) << "an outer viewer would scroll now";
    EXPECT_EQ(spur, "96 96; 884 788; ");

    auto mitShift = [&](double raster) {
        bild.Gehalten = ModifierKeys::Shift;
        bild.Rolle({50, 50}, raster);
        return Stelle(bild);
    };
    EXPECT_EQ(mitShift(-1), "0 884") << "the page has to do with the width";
    sicht->SetHorizontalScrollBarVisibility(ScrollBarVisibility::Auto);
    bild.Bilder();
    EXPECT_EQ(mitShift(-1), "48 884");
}

TEST_F(ScrollViewerTest, WerDieLeisteZiehtBehaeltDieBreite) {
    auto block = Neu<Controls::Button>();
    block->SetWidth(100);
    block->SetHeight(900);
    sicht->SetContent(block);
    sicht->SetHorizontalAlignment(HorizontalAlignment::Left);
    auto& bild = Zeige(sicht);
    bild.Bewege({99, 20});
    bild.Druecke(Point{99, 20});
    bild.Bewege({150, 40}); // beside the bar
    block->SetWidth(50);
    EXPECT_NE(Stelle(bild), "0 0");
    EXPECT_EQ(sicht->ActualWidth(), 100);
    bild.Lasse({150, 40});
    bild.Bilder();
    EXPECT_EQ(sicht->ActualWidth(), 50);
    bild.Bewege({49, 40});
    sicht->ScrollIntoView({});
    block->SetWidth(70);
    bild.Bilder();
    EXPECT_EQ(sicht->ActualWidth(), 70) << "others may stand there now";
}

/// On a page, a list comes below the pointer.
TEST_F(ScrollViewerTest, DasRadBleibtBeiDemWomitEsBegann) {
    auto liste = Neu<ScrollViewer>();
    liste->SetHeight(100);
    liste->SetContent(K(500, 900));
    seite->Children.Insert(2, liste);
    auto& bild = Zeige(sicht);
    for (int i = 0; i < 4; i++) {
        bild.Rolle({50 + double(i), 50}, -1);
        bild.Bilder();
    }
    EXPECT_EQ(Stelle(bild), "0 192");
    EXPECT_EQ(liste->Offset().Y, 0);
    bild.Rolle({50, 80}, 3);
    EXPECT_EQ(Stelle(bild), "0 48") << "elsewhere, something else is meant";
    bild.Bild(10'000);
    bild.Rolle({50, 80}, -1);
    EXPECT_EQ(liste->Offset().Y, 48) << "after a pause";
}

TEST_F(ScrollViewerTest, DieLeisteRollt) {
    auto& bild = Zeige(sicht);
    KlickeLeiste(bild, 110);
    EXPECT_EQ(Stelle(bild), "0 16") << "a line";
    KlickeLeiste(bild, 90);
    EXPECT_EQ(Stelle(bild), "0 132") << "a page";
    KlickeLeiste(bild, 18);
    EXPECT_EQ(Stelle(bild), "0 16");
    sicht->ScrolleZu({0, 0});
    bild.Bilder();
    // The thumb is 92 * 116 / 1000 long, so 81.33 are free for 884.
    bild.Druecke({199, 20});
    bild.Bewege({100, 60.664});
    EXPECT_EQ(Stelle(bild), "0 442") << "half way, wherever the pointer is beside the bar";
    bild.Bewege({100, 500});
    EXPECT_EQ(Stelle(bild), "0 884");
    bild.Lasse({100, 20});
    EXPECT_EQ(Stelle(bild), "0 884");
}

TEST_F(ScrollViewerTest, EinFingerSchiebtUndDieSeiteLaeuftAus) {
    using enum EingabeArt;
    auto& bild = Zeige(sicht);
    Finger(bild, ZeigerGedrueckt, 80, 1000);
    Finger(bild, ZeigerBewegt, 100, 1010);
    EXPECT_EQ(Stelle(bild), "0 0") << "nothing is above";
    Finger(bild, ZeigerBewegt, 72, 1020);
    EXPECT_EQ(Stelle(bild), "0 0") << "not far enough";
    Finger(bild, ZeigerBewegt, 60, 1030);
    EXPECT_EQ(Stelle(bild), "0 20");
    Finger(bild, ZeigerLosgelassen, 60, 1040);
    spur.clear();
    EXPECT_TRUE(bild.Bild(1050));
    EXPECT_EQ(Stelle(bild).substr(0, 2), "0 ");
    EXPECT_NEAR(sicht->Offset().Y, 20 + 20 / 0.030 / 4, 3) << "the speed of the finger, which fades";

    const double vorher = sicht->Offset().Y;
    Finger(bild, ZeigerGedrueckt, 80, 5000);
    Finger(bild, ZeigerBewegt, 60, 5010);
    Finger(bild, ZeigerLosgelassen, 60, 5120);
    bild.Bilder();
    EXPECT_EQ(sicht->Offset().Y, vorher + 20) << "the finger rested";
}

TEST_F(ScrollViewerTest, WasEinFingerAnderswoTutGehtDieAnsichtNichtsAn) {
    using enum EingabeArt;
    auto ganze = Neu<StackPanel>();
    sicht->SetHeight(50);
    ganze->Children.Add(sicht);
    ganze->Children.Add(K(500, 60));
    auto& bild = Zeige(ganze);
    Finger(bild, ZeigerGedrueckt, 30, 1000); // pulls down, where nothing is above, and lifts below the view
    Finger(bild, ZeigerBewegt, 90, 1100);
    Finger(bild, ZeigerLosgelassen, 90, 1200);
    Finger(bild, ZeigerGedrueckt, 90, 5000); // the next one has the same number
    Finger(bild, ZeigerBewegt, 10, 5100);
    EXPECT_EQ(Stelle(bild), "0 0");
}

TEST_F(ScrollViewerTest, EinFingerGiltDemInnerstenDasSichBewegenKann) {
    using enum EingabeArt;
    auto knopf = Neu<Controls::Button>();
    knopf->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    int klicks = 0;
    knopf->AddHandler(Controls::Button::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
    knopf->SetHeight(200);
    knopf->SetWidth(200);
    sicht->SetContent(knopf);
    sicht->SetHeight(100);
    auto aussen = Neu<ScrollViewer>();
    auto hoch = Neu<StackPanel>();
    hoch->Children.Add(sicht);
    auto feld = K(10, 500);
    feld->SetFocusable(true);
    hoch->Children.Add(feld);
    aussen->SetContent(hoch);
    auto& bild = Zeige(aussen);
    auto wische = [&](double weg) {
        Finger(bild, ZeigerGedrueckt, 80, 0);
        Finger(bild, ZeigerBewegt, 80 - weg, 1000);
        Finger(bild, ZeigerLosgelassen, 80 - weg, 2000);
        bild.Bilder();
        return Zahlen({sicht->Offset().Y, aussen->Offset().Y, double(klicks)});
    };
    EXPECT_EQ(wische(5), "0 0 1");
    EXPECT_TRUE(knopf->IsFocused());
    feld->Focus();
    EXPECT_EQ(wische(-15), "0 0 1") << "nothing is above, but the button wasn't meant either";
    EXPECT_EQ(wische(70), "70 0 1");
    EXPECT_TRUE(feld->IsFocused()) << "who scrolls goes on typing where he was";
    EXPECT_EQ(wische(70), "100 0 1");
    EXPECT_EQ(wische(70), "100 70 1") << "the inner one is at its end";
    Finger(bild, ZeigerGedrueckt, 20, 5000);
    Finger(bild, ZeigerBewegt, 26, 5010, 56);
    Finger(bild, ZeigerLosgelassen, 26, 5020, 56);
    EXPECT_EQ(klicks, 2) << "it only trembled";
}

TEST_F(ScrollViewerTest, EinKnopfDerSelbstGezogenWirdFolgtDemFinger) {
    using enum EingabeArt;
    auto knopf = Neu<Controls::Button>();
    knopf->SetHeight(50);
    knopf->SetWidth(200);
    knopf->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    knopf->SetManipulationMode(Eingabe::ManipulationModes::TranslateY);
    double weg = 0;
    knopf->AddHandler(UIElement::ManipulationDeltaEvent,
                      [&](UIElement&, Eingabe::ManipulationDeltaEventArgs& e) { weg = e.Verschiebung.Y; });
    seite->Children.Insert(0, knopf);
    auto& bild = Zeige(sicht);
    Finger(bild, ZeigerGedrueckt, 20, 0);
    Finger(bild, ZeigerBewegt, 40, 16);
    Finger(bild, ZeigerBewegt, 80, 32);
    EXPECT_EQ(weg, 60);
}

TEST_F(ScrollViewerTest, WerSeinenTextWegrolltSiehtWasErSucht) {
    auto feld = K(100, 20);
    feld->SetFocusable(true);
    feld->AddHandler(UIElement::GotFocusEvent, [](UIElement& feld, RoutedEventArgs&) {
        Eingabe::EingabeVerwaltung::Von(feld)->MeldeTexteingabe(feld, {.Caret = {0, 0, 1, 16}});
    });
    seite->Children.Insert(0, feld);
    auto knopf = Neu<Controls::Button>();
    knopf->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{}));
    knopf->SetWidth(200);
    knopf->SetHeight(50);
    seite->Children.Insert(5, knopf);
    auto& bild = Zeige(sicht);
    bild.Tastaturhoehe = 40;
    feld->Focus();
    bild.Rolle({50, 50}, -4);
    EXPECT_EQ(Stelle(bild), "0 192");
    EXPECT_EQ(bild.Texteingabe().Caret.Y, -192);
    Finger(bild, EingabeArt::ZeigerGedrueckt, 50, 1000);
    EXPECT_TRUE(knopf->IsFocused());
    Finger(bild, EingabeArt::ZeigerBewegt, 30, 1100);
    Finger(bild, EingabeArt::ZeigerLosgelassen, 30, 2000);
    EXPECT_EQ(Stelle(bild), "0 212");
    EXPECT_TRUE(feld->IsFocused());
}

TEST_F(ScrollViewerTest, ElementeKommenInSichtAuchDurchMehrereAnsichten) {
    auto aussen = Neu<ScrollViewer>();
    auto hoch = Neu<StackPanel>();
    sicht->SetHeight(60);
    hoch->Children.Add(K(10, 300));
    hoch->Children.Add(sicht);
    hoch->Children.Add(K(10, 300));
    hoch->SetMargin({0, 7, 0, 0});
    aussen->SetContent(hoch);
    auto& bild = Zeige(aussen);
    static_cast<Klotz&>(seite->Children[10]).BringIntoView();
    EXPECT_EQ(Stelle(bild), "0 490") << "its lower edge at that of the view";
    EXPECT_EQ(aussen->Offset().Y, 307 + 60 - 116);
    static_cast<Klotz&>(seite->Children[10]).BringIntoView({0, 0, 10, 70});
    EXPECT_EQ(Stelle(bild), "0 500") << "of what is too large, the beginning";
    static_cast<Klotz&>(hoch->Children[0]).BringIntoView({0, 0, 10, 10});
    bild.Bilder();
    EXPECT_EQ(aussen->Offset().Y, 7);
}

TEST_F(ScrollViewerTest, EinSchrittMisstNichts) {
    auto& bild = Zeige(sicht);
    auto messungen = [&] {
        int summe = 0;
        for (Klotz& klotz : seite->Kinder<Klotz>())
            summe += klotz.Messungen;
        return summe;
    };
    const int vorher = messungen();
    bild.Rolle({50, 50}, -3);
    EXPECT_EQ(Stelle(bild), "0 144");
    EXPECT_EQ(messungen(), vorher);
}

TEST_F(ScrollViewerTest, EinNeuerInhaltBeginntVorn) {
    auto& bild = Zeige(sicht);
    sicht->ScrolleZu({Unbestimmt, 5000});
    EXPECT_EQ(Stelle(bild), "0 884");
    sicht->SetContent(nullptr);
    EXPECT_EQ(Stelle(bild), "0 0");
    auto neu = Neu<StackPanel>();
    neu->Children.Add(K(10, 1000));
    sicht->SetContent(neu);
    EXPECT_EQ(Stelle(bild), "0 0");
    KlickeLeiste(bild, 110);
    EXPECT_EQ(Stelle(bild), "0 16") << "the bar still lies over the content";
}

/// Shows numbers of lines, 10 high each.
class Zeilen : public FrameworkElement, public IScrollInhalt {
    TERVAN_KLASSE(Zeilen, FrameworkElement, u"Test")
public:
    Size ExtentSize() const override { return {50, Anzahl * 10}; }
    Point Offset() const override { return stelle_; }
    void SetOffset(Point stelle) override {
        stelle_ = stelle;
        InvalidateArrange();
    }
    double Anzahl = 1'000'000;

private:
    Point stelle_;
};

TEST_F(ScrollViewerTest, InhaltKannSelbstRollen) {
    auto zeilen = Neu<Zeilen>();
    sicht->SetContent(zeilen);
    auto& bild = Zeige(sicht);
    EXPECT_EQ(zeilen->ActualHeight(), 116);
    bild.Rolle({50, 50}, -2);
    EXPECT_EQ(Stelle(bild), "0 96");
    zeilen->SetOffset({0, 5000});
    EXPECT_EQ(Stelle(bild), "0 5000");
    zeilen->BringIntoView({0, 120, 10, 10});
    EXPECT_EQ(Stelle(bild), "0 5014");
    EXPECT_EQ(spur, "96 96; 5000 4904; 5014 14; ");
    zeilen->Anzahl = 20;
    zeilen->InvalidateArrange();
    EXPECT_EQ(Stelle(bild), "0 84");
}

TEST_F(ScrollViewerTest, HilfsprogrammeRollen) {
    auto& bild = Zeige(sicht);
    using Automation::ScrollAmount;
    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*sicht);
    auto* muster = dynamic_cast<Automation::Provider::IScrollProvider*>(
        peer.GetPattern(Automation::PatternInterface::Scroll));
    ASSERT_TRUE(muster);
    EXPECT_EQ(Zahlen({muster->HorizontalScrollPercent(), muster->HorizontalViewSize(),
                      muster->VerticalScrollPercent(), muster->VerticalViewSize()}),
              "-1 100 0 11.6");
    muster->SetScrollPercent(-1, 50);
    EXPECT_EQ(Stelle(bild), "0 442");
    muster->Scroll(ScrollAmount::NoAmount, ScrollAmount::SmallDecrement);
    EXPECT_EQ(Stelle(bild), "0 394");
    EXPECT_EQ(Fehlertext([&] { muster->Scroll(ScrollAmount::LargeIncrement, ScrollAmount::NoAmount); }),
              "InvalidOperationException: In dieser Richtung gibt es keinen Bildlauf.");
    EXPECT_EQ(Fehlertext([&] { muster->SetScrollPercent(-1, 101); }),
              "ArgumentOutOfRangeException prozent: Erlaubt ist 0 bis 100.");
}

TEST_F(ScrollViewerTest, WasAufklapptRolltWennEsZuHochIst) {
    auto knopf = Neu<Controls::Button>();
    auto& bild = Zeige(knopf);
    auto klappe = Neu<Controls::Flyout>();
    sicht->SetContent(nullptr);
    klappe->SetContent(seite);
    klappe->ZeigeAn(*knopf);
    bild.Bilder();
    auto& letztes = static_cast<FrameworkElement&>(seite->GetVisualChild(19));
    auto unten = [&] { return Controls::Popup::Huelle(letztes).Bottom(); };
    EXPECT_GT(unten(), 1000);
    letztes.BringIntoView();
    bild.Bilder();
    EXPECT_LE(unten(), 116);
    klappe->Schliesse();
}

} // namespace
} // namespace Tervan::UI::Layout
