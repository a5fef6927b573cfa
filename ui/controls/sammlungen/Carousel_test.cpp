/*
 * Drives carousels, dots and pagers in a test window with fingers, clicks and keys, and checks
 * which page is selected and where the pages stand. Most cases set up a few pages, let Bilder
 * bring movement to rest, act, and compare. A single Bild instead catches the pages while they
 * would still be moving. One case plays random steps against a small model of its own, which
 * foretells the selected page, its neighbours and the side it comes from.
 */
#include "ui/controls/sammlungen/Carousel.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/sammlungen/IndicatorView.h"
#include "ui/controls/sammlungen/PipsPager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Fingerzug.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/vorlagen/ContentPresenter.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Hosts::Fingerzug;

// The texts count from 0, while the automation name counts from 1.
Ref<Carousel> Seiten(int anzahl) {
    auto karussell = Neu<Carousel>();
    for (int i = 0; i < anzahl; i++)
        karussell->Items().Add(Verbinde(u"Seite ", i));
    return karussell;
}

TEST(Carousel, EinFingerBlaettert) {
    auto karussell = Seiten(3);
    Hosts::Probefenster fenster(karussell, 200, 100);
    fenster->Bilder();
    EXPECT_EQ(karussell->SelectedIndex(), 0);
    EXPECT_EQ(karussell->Automation().Name(), u"Seite 1 von 3");
    // Each row goes on from the page where the last one ended, on pages 200 wide. A slow -120 is
    // over half and turns to 1; -40 is far less, but quick. The slow -180 at the last page counts
    // as only 54 and finds no neighbour, so 2 stays until looping leads on to 0.
    struct {
        double Weg;
        int64_t Dauer;
        int32_t Erwartet;
        bool Endlos = false;
    } const zuege[] = {
        {-80, 2000, 0},                // 40 % of the page
        {-120, 2000, 1}, {-40, 50, 2}, // a flick
        {-180, 2000, 2}, {-120, 2000, 0, true}, {+120, 2000, 2, true},
    };
    for (const auto& zug : zuege) {
        karussell->SetIsLooping(zug.Endlos);
        Fingerzug(*fenster.operator->(), {100, 50}, {100 + zug.Weg, 50}, zug.Dauer).Lasse();
        EXPECT_EQ(karussell->SelectedIndex(), zug.Erwartet) << zug.Weg;
        // The slide has to end first, or the next finger would catch the page on its way.
        fenster->Bilder();
    }
    // Against the end it gives way only a little.
    karussell->SetIsLooping(false);
    Fingerzug zug(*fenster.operator->(), {150, 50}, {50, 50});
    fenster->Bild(fenster->Zeit() + 16);
    const auto* seiten = karussell->GetTemplateChild<UIElement>(u"PART_Seiten");
    // Page 2 is the last one, so the children are its predecessor and itself. The finger's -100
    // shrinks to -100 * 0.3 = -30.
    EXPECT_NEAR(static_cast<UIElement&>(seiten->GetVisualChild(1)).Lage().X, -30, 1);
    fenster->BehalteBild(u"Carousel_am_Ende");
    zug.Lasse();
}

TEST(Carousel, WerBlaettertAendertNichtsAufDerSeite) {
    auto regler = Neu<Slider>(); // upright, for along its way a finger moves it
    regler->SetOrientation(Layout::Orientation::Vertical);
    auto karussell = Neu<Carousel>();
    karussell->Items().Add(Ref<Objekt>(regler));
    karussell->Items().Add(u"zweite Seite");
    karussell->SetIndicatorView(Neu<IndicatorView>()); // it has no place, so the carousel gives it one
    Hosts::Probefenster fenster(karussell, 300, 100);
    fenster->Bilder();
    // Begins on the slider, but goes sideways. 145 is less than half of 300, so it is the speed
    // that turns the page.
    Fingerzug(*fenster.operator->(), {150, 30}, {5, 30}, 400).Lasse();
    EXPECT_EQ(karussell->SelectedIndex(), 1);
    EXPECT_EQ(regler->Value(), 0);
    const Point mitte = fenster->Mitte(*karussell->IndicatorView());
    EXPECT_GT(mitte.Y, 80);
    // Two dots, 12 wide each, stand around the middle, so 6 to the left is the middle of the
    // first.
    fenster->Klicke({mitte.X - 6, mitte.Y});
    EXPECT_EQ(karussell->SelectedIndex(), 0);
}

TEST(PipsPager, NenntNurSeitenDieEsGibt) {
    auto pager = Neu<PipsPager>();
    // The index may come before the count: 1 is kept and named as soon as there are 3 pages. With
    // a single page left, the name falls back to the first, and an index of 1 set after that names
    // no page.
    pager->SetSelectedPageIndex(1);
    pager->SetNumberOfPages(3);
    EXPECT_EQ(pager->Automation().Name(), u"Seite 2 von 3");
    pager->SetNumberOfPages(1);
    EXPECT_EQ(pager->Automation().Name(), u"Seite 1 von 1");
    pager->SetSelectedPageIndex(1);
    EXPECT_EQ(pager->Automation().Name(), u"");
}

TEST(Carousel, TastenUndPunkteFuehrenZurSelbenSeite) {
    auto karussell = Seiten(4);
    auto punkte = Neu<IndicatorView>();
    auto pager = Neu<PipsPager>();
    karussell->SetIndicatorView(punkte);
    pager->SetZiel(karussell.get());
    auto flaeche = Neu<Layout::DockPanel>();
    // Dots and pager get places of their own before the first layout, so the carousel does not
    // take the dots into its template.
    for (const Ref<UIElement>& reihe : {Ref<UIElement>(punkte), Ref<UIElement>(pager)}) {
        Layout::DockPanel::SetDock(*reihe, Layout::Dock::Bottom);
        flaeche->FuegeHinzu(reihe);
    }
    flaeche->FuegeHinzu(karussell);
    Hosts::Probefenster fenster(flaeche, 200, 120);
    fenster->Bilder();
    karussell->Focus();
    auto alle = [&] {
        return std::tuple(karussell->SelectedIndex(), punkte->Position(), pager->SelectedPageIndex());
    };
    // There is nothing before page 0 without looping, so all three stay.
    fenster->Taste(Key::Left);
    EXPECT_EQ(alle(), std::tuple(0, 0, 0));
    fenster->Taste(Key::End);
    EXPECT_EQ(alle(), std::tuple(3, 3, 3));
    // Only the carousel is mirrored: its right key now goes back from 3 to 2, while the same key
    // on the dots goes forward to 3 again.
    karussell->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Right);
    EXPECT_EQ(alle(), std::tuple(2, 2, 2));
    punkte->Focus();
    fenster->Taste(Key::Right);
    EXPECT_EQ(alle(), std::tuple(3, 3, 3));
    const Point mitte = fenster->Mitte(*pager);
    // The four pips stand around the middle, and 18 to its left is the first.
    fenster->Klicke(Point{mitte.X - 18, mitte.Y});
    EXPECT_EQ(alle(), std::tuple(0, 0, 0));
    fenster->Bilder();
    fenster->BehalteBild(u"Carousel_punkte");

    karussell->Items().Clear();
    fenster->Bilder();
    EXPECT_EQ(punkte->Count(), 0);
    EXPECT_EQ(karussell->GetTemplateChild<UIElement>(u"PART_Seiten")->VisualChildrenCount(), 0u);

    for (int i = 0; i < 3; i++)
        karussell->Items().Add(u"Bild"); // equal ones are pages of their own
    karussell->Focus();
    // The selected item looks the same before and after, so only the index tells that the page
    // went from 0 to 2.
    fenster->Taste(Key::End);
    EXPECT_EQ(alle(), std::tuple(2, 2, 2));
}

TEST(Carousel, DieSeiteBleibtStehenWennAndereKommenUndGehen) {
    auto karussell = Seiten(3);
    karussell->SetSelectedIndex(1);
    Hosts::Probefenster fenster(karussell, 200, 100);
    fenster->Bilder();
    const auto* seiten = karussell->GetTemplateChild<UIElement>(u"PART_Seiten");
    // Looks one short frame later, when a slide would still show the page away from 0. Child 1 is
    // the selected page, as it has a predecessor in both cases.
    auto stelle = [&] {
        fenster->Bild(fenster->Zeit() + 16);
        return static_cast<UIElement&>(seiten->GetVisualChild(1)).Lage().X;
    };
    // Index 1 becomes 2, though the page is the same; without care, this would look like a turn to
    // the next page.
    karussell->Items().Insert(0, u"davor");
    EXPECT_EQ(karussell->SelectedIndex(), 2);
    EXPECT_EQ(stelle(), 0);
    karussell->Items().RemoveAt(0);
    EXPECT_EQ(karussell->SelectedIndex(), 1);
    EXPECT_EQ(stelle(), 0);
}

/// Which pages are shown, where, and whom Tab reaches follows from their order alone.
TEST(Carousel, ZeigtDieGewaehlteSeiteZwischenIhrenNachbarn) {
    for (uint32_t saat = 0; saat < 30; saat++) {
        std::mt19937 zufall(saat);
        // The engine gives the same numbers for a seed everywhere, which the distributions of the
        // standard library do not promise; so a failure can be repeated from its seed.
        auto zahl = [&](int n) { return int(zufall() % unsigned(n)); };
        auto karussell = Neu<Carousel>();
        Hosts::Probefenster fenster(karussell, 200, 100);
        fenster->Bilder();
        std::vector<Ref<Button>> seiten;
        int hier = 0;
        // At an end without looping it gives the page itself, where the carousel finds no
        // neighbour; below, equal to hier therefore means none.
        auto neben = [&](int schritt) {
            const int n = int(seiten.size()), ziel = hier + schritt;
            return karussell->IsLooping() ? (ziel + n) % n : std::clamp(ziel, 0, n - 1);
        };
        using Lagen = std::vector<std::pair<double, const Objekt*>>;
        auto gezeigt = [&] {
            Lagen lagen;
            for (auto& seite :
                 karussell->GetTemplateChild<UIElement>(u"PART_Seiten")->Kinder<ContentPresenter>())
                lagen.emplace_back(seite.Lage().X, seite.Content());
            // Sorted by place, so that the comparison does not depend on the order of the
            // children.
            std::ranges::sort(lagen);
            return lagen;
        };
        for (int i = 0; i < 40; i++) {
            SCOPED_TRACE(testing::Message() << "seed " << saat << ", step " << i);
            const int n = int(seiten.size()), ort = zahl(n + 1);
            double von = 0; // from there the page slides to its place
            // Without pages, only inserting is possible, and the last page is not removed, so from
            // the second step on there is at least one. A removal that cannot be done becomes a
            // key press.
            if (const int was = n ? zahl(8) : 0; was == 0) {
                seiten.insert(seiten.begin() + ort, Neu<Button>());
                karussell->Items().Insert(ort, seiten[ort]);
                // A page put at or before the selected one pushes it on by one; the very first
                // page becomes the selected one at 0.
                hier += n && ort <= hier;
            } else if (was == 1 && n > 1 && ort < n) {
                seiten.erase(seiten.begin() + ort);
                karussell->Items().RemoveAt(ort);
                // If the selected page goes, the first one takes over; if one before it goes, the
                // number falls by one. Neither slides, so von stays 0.
                hier = ort == hier ? 0 : hier - (ort < hier);
            } else if (was == 2) {
                karussell->SetIsLooping(!karussell->IsLooping());
            } else {
                const bool weiter = zahl(2), ganz = zahl(4) == 0;
                const int ziel = !ganz ? neben(weiter ? 1 : -1) : weiter ? n - 1 : 0;
                // Follows the key and not the numbers: looping on from the last page to 0, the new
                // page still comes from 200.
                von = ziel == hier ? 0 : weiter ? 200 : -200;
                hier = ziel;
                karussell->Focus();
                fenster->Taste(ganz ? weiter ? Key::End : Key::Home : weiter ? Key::Right : Key::Left);
            }
            // No time passes, so a slide that has just begun still shows the page where it starts.
            fenster->Bild(fenster->Zeit());
            EXPECT_EQ(std::ranges::count(gezeigt(), Lagen::value_type(von, seiten[hier].get())), 1);
            fenster->Bilder();
            Lagen soll{{0, seiten[hier].get()}};
            const int vorige = neben(-1), naechste = neben(1);
            if (vorige != hier)
                soll.insert(soll.begin(), {-200, seiten[vorige].get()});
            // Two looping pages have the same neighbour on both sides, and it is expected at -200
            // only.
            if (naechste != hier && naechste != vorige)
                soll.emplace_back(200, seiten[naechste].get());
            EXPECT_EQ(gezeigt(), soll);
            fenster->Taste(Key::Tab);
            // The neighbours hold buttons too, but out of sight they must not get the focus.
            EXPECT_TRUE(fenster.Fokus() == karussell.get() || fenster.Fokus() == seiten[hier].get());
        }
    }
}

TEST(Carousel, WerBlaettertKannNeueSeitenBekommen) {
    for (const int neue : {0, 1, 2}) {
        auto karussell = Seiten(3);
        Hosts::Probefenster fenster(karussell, 200, 100);
        fenster->Bilder();
        karussell->Focus();
        bool schon = false;
        // Replaces the items in the middle of the turn, after the target was chosen from the old
        // ones. The new items change the selected item again, so schon lets this happen only once.
        karussell->Abonniere(Selector::SelectedItemProperty, Rueckruf<>([&] {
                                 if (std::exchange(schon, true))
                                     return;
                                 karussell->Items().Clear();
                                 for (int i = 0; i < neue; i++)
                                     karussell->Items().Add(Verbinde(u"Neue ", i));
                             }));
        fenster->Taste(Key::Right);
        fenster->Bilder();
        // The old target of 1 no longer counts: the first new page is selected, or none if there
        // are no items.
        EXPECT_EQ(karussell->SelectedIndex(), neue ? 0 : -1);
        EXPECT_EQ(NachUtf8(WertText(Ref<Objekt>(karussell->SelectedItem()))), neue ? "Neue 0" : "");
    }
}

TEST(IndicatorView, ZeigtDieNachbarschaftUndZaehlt) {
    auto punkte = Neu<IndicatorView>();
    Hosts::Probefenster fenster(punkte, 100, 20);
    punkte->SetCount(1);
    fenster->Bilder();
    EXPECT_EQ(punkte->DesiredSize(), Size());
    punkte->SetCount(20);
    punkte->SetMaximumVisible(5);
    // Of 20 places the last is 19, so 50 is held back to that.
    punkte->SetPosition(50);
    EXPECT_EQ(punkte->Position(), 19);
    fenster->Bilder();
    EXPECT_EQ(punkte->DesiredSize(), (Size{60, 12}));
    // Five dots of 12 take 60 of the 100 and begin at 20, so 22 hits the first of them.
    fenster->Klicke(Point{22, 10}); // of 15 to 19, the first
    EXPECT_EQ(punkte->Position(), 15);
    auto quelle = Neu<ObservableCollection>();
    punkte->SetItemsSource(quelle);
    quelle->Add(u"a");
    quelle->Add(u"b");
    EXPECT_EQ(punkte->Count(), 2);
    // The 15 from the click is more than two items allow, so the place is the last one.
    EXPECT_EQ(punkte->Position(), 1);
    EXPECT_THROW(punkte->SetIndicatorSize(0), ArgumentException);
}

} // namespace
} // namespace Tervan::UI::Controls
