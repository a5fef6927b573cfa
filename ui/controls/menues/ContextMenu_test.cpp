/*
 * Tests context menus and menu flyouts in a small window with real presses, keys, touches and
 * frame times. The two fixtures build on Menuefenster and focus the content first, so that there
 * is an element to ask for a menu and a place for the focus to return to. Fokus() names the menu
 * entry with the focus or gives "-", and Spur() gives the events recorded so far. Places are read
 * only after a frame, since the menu gets its position during layout.
 */
#include "basis/proben/Testfehler.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/MenuFlyout.h"
#include "ui/controls/menues/Menueprobe.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Eingabe;

class ContextMenuTest : public Menuefenster {
protected:
    // The members below have initialisers, so the menu and its entries already exist when this
    // body joins them.
    ContextMenuTest() {
        menue->Items().Add(kopieren);
        menue->Items().Add(trennlinie);
        menue->Items().Add(mehr);
        ContextMenuService::SetContextMenu(*inhalt, menue);
        fenster->Bilder();
        inhalt->Focus();
    }
    void RechtsKlick(Point ort) {
        fenster->Druecke(ort, ZeigerTasten::Rechts);
        fenster->Lasse(ort);
    }
    /// Where the menu stands in the window.
    Point Ort() {
        // Without this frame the menu would still have its old place or none.
        fenster->Bilder();
        const Rect r = Popup::Huelle(*menue);
        return {r.X, r.Y};
    }

    Ref<MenuItem> kopieren = Eintrag(u"_Kopieren"), mehr = Eintrag(u"_Mehr", {Eintrag(u"Alles")});
    Ref<Separator> trennlinie = Neu<Separator>();
    Ref<ContextMenu> menue = Neu<ContextMenu>();
};

TEST_F(ContextMenuTest, DieRechteTasteOeffnetDasNaechsteMenue) {
    // The child has no menu of its own, so the search must go on to the content around it.
    auto kind = Neu<Border>();
    kind->SetBackground(inhalt->Background());
    inhalt->SetChild(kind);
    fenster->Bilder();
    RechtsKlick({50, 60});
    EXPECT_EQ(Ort(), (Point{50, 60}));
    EXPECT_EQ(Fokus(), "ContextMenu");
    // Up from the menu itself goes to the last entry, and Down from there wraps to the first; the
    // separator is passed over. The second Left stays on "Mehr", as there is no level further out.
    // The first Escape leaves the submenu and the second one the menu.
    const std::pair<Key, const char*> weg[]{
        {Key::Up, "Mehr"},     {Key::Down, "Kopieren"}, {Key::Up, "Mehr"},
        {Key::Right, "Alles"}, {Key::Left, "Mehr"},     {Key::Left, "Mehr"},
        {Key::M, "Alles"},     {Key::Escape, "Mehr"},   {Key::Escape, "-"}};
    for (const auto& [taste, fokus] : weg) {
        fenster->Taste(taste);
        EXPECT_EQ(Fokus(), fokus);
    }
    EXPECT_FALSE(menue->IsOpen());

    RechtsKlick({50, 60});
    fenster->Bilder();
    fenster->Klicke({390, 290});
    EXPECT_FALSE(menue->IsOpen());
    RechtsKlick({50, 60});
    fenster->Klicke(Mitte(*kopieren));
    EXPECT_EQ(Spur(), "Kopieren ");
    EXPECT_EQ(Fokus(), "-");
    // A disabled element keeps its menu but doesn't open it.
    inhalt->SetIsEnabled(false);
    RechtsKlick({50, 60});
    EXPECT_FALSE(menue->IsOpen());
}

TEST_F(ContextMenuTest, OffenBehaeltEsAlleEingaben) {
    leiste->Items().Add(Eintrag(u"_Datei", {Eintrag(u"Neu")}));
    fenster->Bilder();
    RechtsKlick({50, 60});
    // Counting begins with the menu already open, so the right click that opened it isn't
    // included.
    int dahinter = 0;
    auto hoere = [&](const auto&... ereignisse) {
        (inhalt->AddHandler(ereignisse, [&](UIElement&, RoutedEventArgs&) { dahinter++; }), ...);
    };
    hoere(UIElement::KeyDownEvent, UIElement::TextInputEvent, UIElement::PointerPressedEvent,
          UIElement::PointerReleasedEvent, UIElement::PointerWheelChangedEvent, UIElement::TappedEvent);
    // None of these keys means anything to this menu, yet the menu must keep them from the content
    // behind it.
    for (const Key taste : {Key::Tab, Key::Enter, Key::End, Key::X})
        fenster->Taste(taste);
    fenster->Tippe(u"x");
    // A separator is part of the menu but can't be chosen, so a click on it neither closes the
    // menu nor falls through.
    const Point aufTrennlinie = Mitte(*trennlinie);
    fenster->Klicke(aufTrennlinie);
    fenster->Rolle(aufTrennlinie, 1);
    EXPECT_EQ(Fokus(), "ContextMenu");
    EXPECT_EQ(dahinter, 0);

    // The keys of the menu bar take its place.
    fenster->Taste(Key::F10);
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_EQ(Fokus(), "-");
    RechtsKlick({50, 60});
    // With Alt the letter belongs to the menu bar: the context menu gives way, and "Datei" opens
    // with the focus on its first entry.
    fenster->Taste(Key::D, ModifierKeys::Alt);
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_EQ(Fokus(), "Neu");
}

TEST_F(ContextMenuTest, AmRandBleibtEsImFenster) {
    RechtsKlick({390, 290});
    mehr->Betaetige(true);
    const double x = Ort().X;
    // The window is 400 wide, so the menu moves left until its right edge touches the border: one
    // of width 120 would stand at 280 instead of 390.
    EXPECT_EQ(x, 400 - menue->ActualWidth());
    Zeige("rand");
}

TEST_F(ContextMenuTest, TastenOeffnenEsAmElement) {
    fenster->Taste(Key::F10, ModifierKeys::Control);
    EXPECT_FALSE(menue->IsOpen());
    inhalt->SetVerticalAlignment(VerticalAlignment::Top);
    inhalt->SetHeight(100);
    fenster->Taste(Key::F10, ModifierKeys::Shift);
    // Opened by key, the menu stands under the element: the height of the menu bar plus the 100 of
    // the content.
    EXPECT_EQ(Ort(), (Point{0, leiste->ActualHeight() + 100}));
    fenster->Taste(Key::Escape);
    inhalt->SetVerticalAlignment(VerticalAlignment::Bottom);
    fenster->Taste(Key::Apps);
    const double y = Ort().Y;
    // At the bottom there is no room below. The content begins at 200, and the menu ends there,
    // above it.
    EXPECT_EQ(y, 200 - menue->Kasten().Height);
}

TEST_F(ContextMenuTest, EinFlyoutGehtVor) {
    auto flyout = Neu<Flyout>();
    flyout->SetContent(Neu<Border>());
    FlyoutBase::SetContextFlyout(*inhalt, flyout);
    RechtsKlick({50, 60});
    EXPECT_TRUE(flyout->IsOpen());
    EXPECT_FALSE(menue->IsOpen());
}

/// Lists select with the press what the menu is for.
TEST_F(ContextMenuTest, DieRechteTasteGehtGleichZumNaechstenElement) {
    int gedrueckt = 0;
    inhalt->AddHandler(UIElement::PointerPressedEvent, [&](UIElement&, RoutedEventArgs&) { gedrueckt++; });
    RechtsKlick({50, 60});
    fenster->Bilder();
    // The second right press passes the open menu and reaches the content, which makes two
    // presses, and its release opens the menu at the new point.
    RechtsKlick({200, 200});
    EXPECT_EQ(Ort(), (Point{200, 200}));
    EXPECT_EQ(gedrueckt, 2);
    // A left press outside only closes the menu; the content doesn't get it, so the count stays 2.
    fenster->Klicke({50, 60});
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_EQ(gedrueckt, 2);
}

TEST_F(ContextMenuTest, EscapeSchliesstWasVorneIst) {
    auto flyout = Neu<Flyout>();
    auto feld = Neu<Border>();
    feld->SetWidth(50);
    feld->SetHeight(50);
    feld->SetBackground(inhalt->Background());
    // The same menu now also belongs to an element inside the flyout, which puts three layers on
    // top of each other: flyout, menu and submenu.
    ContextMenuService::SetContextMenu(*feld, menue);
    flyout->SetContent(feld);
    flyout->ZeigeAn(*inhalt);
    RechtsKlick(Mitte(*feld));
    fenster->Bilder();
    mehr->Betaetige(true);
    // The value is what IsOpen must be after Escape: the first one takes only the submenu, the
    // second one the menu. The flyout stays until the third.
    for (const bool offen : {true, false}) {
        EXPECT_TRUE(menue->IsOpen());
        fenster->Taste(Key::Escape);
        EXPECT_FALSE(mehr->IsSubmenuOpen());
        EXPECT_EQ(menue->IsOpen(), offen);
    }
    EXPECT_TRUE(flyout->IsOpen());
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(flyout->IsOpen());
}

TEST_F(ContextMenuTest, BrauchtEinZielImFenster) {
    // The menu has no PlacementTarget before its first use through the service. The exception
    // leaves the setter, but IsOpen must not remain true.
    EXPECT_EQ(Fehlertext([&] { menue->SetIsOpen(true); }),
              "InvalidOperationException: Das Kontextmenü braucht ein PlacementTarget in einem Fenster.");
    EXPECT_FALSE(menue->IsOpen());
}

TEST_F(ContextMenuTest, GehtMitSeinemElement) {
    RechtsKlick({50, 60});
    mehr->Betaetige(true);
    fenster->Bilder();
    wurzel->Children.Remove(inhalt.get());
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_EQ(bindung->Fensterwurzel().Overlays().VisualChildrenCount(), 0u);
    // The fixture and the attached property of the old content hold the menu. Once both are gone
    // the weak reference must be empty, although the fixture still holds the entries.
    const Schwach<ContextMenu> beobachtet(menue);
    menue = nullptr;
    inhalt = Neu<Border>();
    EXPECT_FALSE(beobachtet.Hole());
}

TEST_F(ContextMenuTest, KommtNichtFuerEinElementDasGeht) {
    // The content is removed while the release is still on its way, before the handler of the
    // window opens anything.
    inhalt->AddHandler(UIElement::PointerReleasedEvent,
                       [&](UIElement&, PointerEventArgs&) { wurzel->Children.Remove(inhalt.get()); });
    RechtsKlick({50, 60});
    EXPECT_FALSE(menue->IsOpen());

    wurzel->Children.Add(inhalt);
    auto popup = Neu<Popup>();
    // Taking the content out of the window closes the popup, and its handler then tries to open
    // the menu at an element that is leaving too. IsOpen has to fall back without an exception.
    popup->Closed += [&](Popup&) { menue->SetIsOpen(true); };
    wurzel->Children.Add(popup);
    popup->SetIsOpen(true);
    menue->SetPlacementTarget(inhalt.get());
    bindung->Fensterwurzel().LoeseInhalt();
    EXPECT_FALSE(menue->IsOpen());
}

/// A finger goes down at {50, 60} and does something before it has been there for half a second.
TEST_F(ContextMenuTest, HaltenOeffnetEs) {
    int64_t zeit = 1000;
    // Reads zeit by reference, so each case sends its events at its own start time.
    auto finger = [&](EingabeArt art, uint32_t id, Point ort) {
        const bool unten = art != EingabeArt::ZeigerLosgelassen;
        fenster->Eingabe(EingabeEreignis::Zeiger(
            art, id, ZeigerArt::Touch, ort, unten ? ZeigerTasten::Links : ZeigerTasten::Keine,
            art == EingabeArt::ZeigerBewegt ? ZeigerTasten::Keine : ZeigerTasten::Links, ModifierKeys::None,
            zeit));
    };
    int geklickt = 0;
    inhalt->AddHandler(UIElement::PointerReleasedEvent, [&](UIElement&, PointerEventArgs&) { geklickt++; });
    // The last case takes the menu away for good, so further cases have to stand before it.
    const struct {
        const char* was;
        std::function<void()> tut;
        bool oeffnet;
    } faelle[]{
        {"stays", [] {}, true},
        {"moves a little",
         [&] {
             // A way of 7 and 3 is about 7.6 long, just under the limit of 8; the next case goes
             // 9.
             finger(EingabeArt::ZeigerBewegt, 1, {57, 63});
         },
         true},
        {"moves away",
         [&] {
             finger(EingabeArt::ZeigerBewegt, 1, {59, 60});
         },
         false},
        {"is joined by another",
         [&] {
             // The second finger is lifted again at once, but the waiting must not come back.
             finger(EingabeArt::ZeigerGedrueckt, 2, {90, 90});
             finger(EingabeArt::ZeigerLosgelassen, 2, {90, 90});
         },
         false},
        {"drags", [&] { bindung->EingabeVerwaltung().Fange(*wurzel, 1); }, false},
        {"loses the menu", [&] { ContextMenuService::SetContextMenu(*inhalt, nullptr); }, false},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(fall.was);
        finger(EingabeArt::ZeigerGedrueckt, 1, {50, 60});
        // This frame lets the service note that nobody has captured the pointer. Without it the
        // capture in "drags" would be taken for the starting state and the menu would open.
        fenster->Bild(zeit + 16);
        fall.tut();
        // One millisecond before the time is up nothing may show yet.
        fenster->Bild(zeit + 499);
        EXPECT_FALSE(menue->IsOpen());
        fenster->Bild(zeit + 500);
        EXPECT_EQ(menue->IsOpen(), fall.oeffnet);
        finger(EingabeArt::ZeigerLosgelassen, 1, {50, 60});
        // Lifting the finger that opened the menu must not reach the content as a click. The other
        // cases may click.
        EXPECT_TRUE(!fall.oeffnet || geklickt == 0);
        EXPECT_EQ(Spur(), "");
        menue->SetIsOpen(false);
        geklickt = 0;
        zeit += 1000;
    }
}

TEST_F(ContextMenuTest, NativeEintraegeZeigenDatenWoertlich) {
    auto anderes = Neu<ContextMenu>();
    anderes->Items().Add(u"mein_text");
    const auto eintraege = anderes->NativeEintraege();
    // In a native text one underscore marks the access key, so an underscore in the data is
    // doubled to appear as it is.
    EXPECT_EQ(eintraege.at(0).Text, u"mein__text");
    EXPECT_FALSE(eintraege[0].Aktiv);

    auto zuletzt = Neu<ObservableCollection>();
    zuletzt->Add(u"mein_text");
    auto unter = Neu<MenuItem>();
    unter->SetItemsSource(zuletzt);
    anderes = Neu<ContextMenu>();
    anderes->Items().Add(unter);
    std::u16string gewaehlt;
    anderes->AddHandler(MenuItem::ClickEvent, [&](UIElement&, RoutedEventArgs& e) {
        // The event comes from the container made for the data; this leads back to the string
        // itself, with a single underscore.
        gewaehlt = WertText(Ref<Objekt>(ItemsControl::ElementDesContainers(*e.Source)));
    });
    const auto aus = anderes->NativeEintraege();
    EXPECT_EQ(aus.at(0).Kinder.at(0).Text, u"mein__text");
    aus[0].Kinder[0].Waehle();
    EXPECT_EQ(gewaehlt, u"mein_text");
}

// Menu flyouts ----------------------------------------------------------------------------------

class MenuFlyoutTest : public Menuefenster {
protected:
    MenuFlyoutTest() {
        for (auto& eintrag : {klein, gross, fett}) {
            eintrag->SetHeader(u"_Eintrag");
            flyout->Items().Add(eintrag);
        }
        // The first two share a group and exclude each other. The third has no group name and
        // stays checked on its own.
        klein->SetGroupName(u"Schrift");
        gross->SetGroupName(u"Schrift");
        flyout->Opened += [&](FlyoutBase&) { spur += "auf "; };
        flyout->Closing += [&](FlyoutBase&, CancelEventArgs&) { spur += "schliesst "; };
        flyout->Closed += [&](FlyoutBase&) { spur += "zu "; };
        fenster->Bilder();
        inhalt->Focus();
    }
    Ref<RadioMenuFlyoutItem> klein = Neu<RadioMenuFlyoutItem>(), gross = Neu<RadioMenuFlyoutItem>(),
                             fett = Neu<RadioMenuFlyoutItem>();
    Ref<MenuFlyout> flyout = Neu<MenuFlyout>();
};

TEST_F(MenuFlyoutTest, EinKlickSchliesstUndWaehltInDerGruppe) {
    // Two entries of one group can't both stay checked: once the flyout is open, the check of
    // gross is gone although it was set after that of klein.
    for (auto& eintrag : {klein, gross, fett})
        eintrag->SetIsChecked(true);
    flyout->ZeigeAn(*inhalt);
    EXPECT_TRUE(klein->IsFocused());
    EXPECT_FALSE(gross->IsChecked());
    for (int i = 0; i < 2; i++) {
        // In the first round the flyout is already open and this changes nothing, which is why the
        // record has only two "auf" for three calls. The second round clicks an entry that is
        // already checked, and it stays checked.
        flyout->ZeigeAn(*inhalt);
        fenster->Klicke(Mitte(*gross));
        EXPECT_FALSE(flyout->IsOpen());
        EXPECT_TRUE(gross->IsChecked());
        EXPECT_FALSE(klein->IsChecked());
        EXPECT_TRUE(fett->IsChecked());
        fenster->Bild(fenster->Zeit() + 1000); // else it would be a double click
    }
    EXPECT_EQ(Spur(), "auf zu auf zu ");
    EXPECT_EQ(Fokus(), "-");
    bindung->EingabeVerwaltung().Fokussiere(nullptr);
    flyout->ZeigeAn(*inhalt);
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Fokus(), "-") << "nobody had it before";
    gross->SetIsEnabled(false);
    gross->SetIsChecked(false);
    // Called directly, past the input that would skip a disabled entry; the entry itself has to
    // refuse.
    gross->OnClick();
    EXPECT_FALSE(gross->IsChecked());
}

TEST_F(MenuFlyoutTest, StehtWoEsSoll) {
    inhalt->SetHeight(20);
    inhalt->SetWidth(40);
    fenster->Bilder();
    const Rect ziel = Popup::Huelle(*inhalt);
    auto ort = [&] {
        fenster->Bilder();
        // Three steps up from an entry lies the surface of the flyout, whose edges are compared
        // with the target.
        return Popup::Huelle(static_cast<UIElement&>(*klein->VisualParent()->VisualParent()->VisualParent()));
    };
    flyout->ZeigeAn(*inhalt);
    EXPECT_EQ(ort().Y, ziel.Bottom());
    flyout->Schliesse();
    flyout->SetPlacement(FlyoutPlacementMode::Right);
    flyout->ZeigeAn(*inhalt);
    EXPECT_EQ(ort().X, ziel.Right());
    flyout->ZeigeAn(*inhalt, Point{7, 9});
    EXPECT_EQ(ort().X, 7);
    fenster->Taste(Key::Escape);
    // Schliesse() asks through Closing first and gives "auf schliesst zu". Showing the open flyout
    // at a point closes and reopens it without asking, "zu auf", and Escape adds the last "zu".
    EXPECT_EQ(Spur(), "auf schliesst zu auf zu auf zu ");
}

} // namespace
} // namespace Tervan::UI::Controls
