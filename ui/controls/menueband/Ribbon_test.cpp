/*
 * Drives the ribbon in a test window with resizes, clicks and keys, then reads back the stages of
 * the groups, selection, focus and layout. Befehl, Reiter and Band build the sample: a tab holds
 * four groups of four buttons. Stufen and IstErreichbar turn the state on the screen into values
 * that can be compared. A test asks for a frame with Bilder() after a change when it goes on to
 * look at places or sizes, because those come from the layout.
 */
#include "ui/controls/menueband/Ribbon.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Hosts::Probefenster;

Ref<RibbonButton> Befehl(const char16_t* label, const Ref<Media::PathGeometry>& symbol) {
    auto knopf = Neu<RibbonButton>();
    knopf->SetLabel(label);
    knopf->SetIcon(PathIcon::Mit(symbol));
    return knopf;
}

Ref<RibbonTab> Reiter(const char16_t* name) {
    // The table is built anew on each call, so two tabs share no button. The order counts, as
    // tests address commands by position: Groups[0].Items[1] is "Kopieren".
    const std::pair<const char16_t*, std::vector<Ref<RibbonButton>>> gruppen[] = {
        {u"Zwischenablage",
         {Befehl(u"Einfügen", Symbole::Datei()), Befehl(u"Kopieren", Symbole::Kopieren()),
          Befehl(u"Löschen", Symbole::Loeschen()), Befehl(u"Bearbeiten", Symbole::Bearbeiten())}},
        {u"Datei",
         {Befehl(u"Öffnen", Symbole::Ordner()), Befehl(u"Speichern", Symbole::Speichern()),
          Befehl(u"Neu", Symbole::Plus()), Befehl(u"Schliessen", Symbole::Schliessen())}},
        {u"Ansicht",
         {Befehl(u"Suchen", Symbole::Suche()), Befehl(u"Aktualisieren", Symbole::Aktualisieren()),
          Befehl(u"Anheften", Symbole::Anheften()), Befehl(u"Startseite", Symbole::Startseite())}},
        {u"Hilfe",
         {Befehl(u"Über das Programm", Symbole::Info()), Befehl(u"Fragen", Symbole::Frage()),
          Befehl(u"Kalender", Symbole::Kalender()), Befehl(u"Uhr", Symbole::Uhr())}},
    };
    auto tab = Neu<RibbonTab>();
    tab->SetHeader(name);
    for (const auto& [titel, befehle] : gruppen) {
        auto gruppe = Neu<RibbonGroup>();
        gruppe->SetHeader(titel);
        for (const auto& befehl : befehle)
            gruppe->Items.Add(befehl);
        tab->Groups.Add(gruppe);
    }
    return tab;
}

Ref<Ribbon> Band(std::initializer_list<const char16_t*> reiter) {
    auto band = Neu<Ribbon>();
    for (const char16_t* name : reiter)
        band->Tabs.Add(Reiter(name));
    return band;
}

/// The stages of the groups: 0 for wide ones, 3 for a single button.
std::string Stufen(const Ribbon& band) {
    // One digit per group in the order of Groups: stages 0, 0, 1 and 3 give "0013". The ribbon
    // needs a selected tab here, since SelectedTab() is followed without a check.
    std::string stufen;
    for (const auto& gruppe : band.SelectedTab()->Groups)
        stufen += char('0' + int(gruppe->Stufe()));
    return stufen;
}

/// Whether an element can be pressed in its middle.
bool IstErreichbar(Probefenster& fenster, UIElement& element) {
    // The hit is usually a part inside the element, such as its text or icon, so it is looked for
    // within the element instead of being compared with it. An element covered by another one
    // fails.
    const Visual* treffer = fenster.Wurzel().HitTest(fenster->Mitte(element));
    return element.Enthaelt(treffer);
}

TEST(Ribbon, EinBefehlStehtNurEinmalInSeinerGruppe) {
    auto gruppe = Neu<RibbonGroup>();
    const auto befehl = Befehl(u"Suchen", Symbole::Suche());
    gruppe->Items.Add(befehl);
    EXPECT_THROW(gruppe->Items.Add(befehl), InvalidOperationException); // it would never find its place
}

TEST(Ribbon, EinSymbolBehaeltDenNamenDenEsBekam) {
    // A name given by hand has to outlast the change to a small button, even though the label is
    // empty and could offer nothing in its place.
    const auto fett = Befehl(u"", Symbole::Plus());
    fett->Automation().SetName(u"Fett");
    fett->SetGroesse(RibbonItemSize::Small);
    EXPECT_EQ(fett->Automation().Name(), u"Fett");
    // Without a name of its own the button is called by its label, and the name follows when the
    // label changes later.
    const auto suchen = Befehl(u"Finden", Symbole::Suche());
    suchen->SetLabel(u"Suchen");
    EXPECT_EQ(suchen->Automation().Name(), u"Suchen");
}

TEST(Ribbon, JederBefehlBleibtErreichbar) {
    auto band = Band({u"Start", u"Einfügen", u"Ansicht"});
    Probefenster fenster(band, 2000, 400);
    // The lowest value there is, so the first width passes the comparison whatever its stages are.
    std::string letzte = "0000";
    for (double breite = 2000; breite >= 120; breite -= 10) {
        fenster->SetzeGroesse({breite, 400});
        fenster->Bilder();
        const std::string stufen = Stufen(*band);
        EXPECT_GE(stufen, letzte) << breite; // narrower windows have no wider groups
        letzte = stufen;
        // Right edge of the group before. A group may not begin left of it, and after the loop it
        // is the end of the last group, which has to lie inside the window. The 0.01 leaves room
        // for rounding.
        double rechts = 0;
        for (const auto& gruppe : band->SelectedTab()->Groups) {
            EXPECT_GE(gruppe->Lage().X, rechts - 0.01);
            rechts = gruppe->Lage().Right();
            if (gruppe->Stufe() != RibbonGroupStufe::Zugeklappt) {
                for (const auto& befehl : gruppe->Items)
                    EXPECT_TRUE(IstErreichbar(fenster, *befehl)) << breite;
                continue;
            }
            ASSERT_TRUE(IstErreichbar(fenster, gruppe->Klappknopf())) << breite;
            // The drop-down is tried only at widths that divide by 50, such as 350 but not 340.
            // The reachability of the button itself is checked at each width.
            if (int(breite) % 50)
                continue;
            fenster->Klicke(gruppe->Klappknopf());
            fenster->Bilder();
            for (const auto& befehl : gruppe->Items)
                EXPECT_TRUE(IstErreichbar(fenster, *befehl)) << breite;
            // The drop-down has to be gone before the next group is tested, or it could cover that
            // group's button. Opening and closing must also leave the stages as they were.
            fenster->Taste(Key::Escape);
            EXPECT_FALSE(gruppe->IsDropDownOpen());
            EXPECT_EQ(Stufen(*band), stufen);
        }
        EXPECT_LE(rechts, breite + 0.01);
        if (int(breite) % 300 == 0)
            fenster->BehalteBild(u"ribbon_" + WertText(int(breite)));
    }
    EXPECT_EQ(letzte, "3333");
}

TEST(RibbonGroup, KlapptAufUndFuehrtAus) {
    auto band = Band({u"Start"});
    Probefenster fenster(band, 320, 300);
    RibbonGroup& gruppe = band->SelectedTab()->Groups[0];
    // Collapses the group by hand, so the test doesn't depend on what the width of 320 would make
    // of it.
    gruppe.SetStufe(RibbonGroupStufe::Zugeklappt);
    fenster->Bilder();
    int klicks = 0;
    auto& befehl = static_cast<RibbonButton&>(gruppe.Items[1]);
    befehl.AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
    fenster->Klicke(gruppe.Klappknopf());
    fenster->Bilder();
    EXPECT_TRUE(gruppe.IsDropDownOpen());
    // Opening moves the focus into the drop-down, to the first command.
    EXPECT_EQ(fenster.Fokus(), &gruppe.Items[0]);
    fenster->BehalteBild(u"ribbon_klappe");
    fenster->Klicke(befehl);
    EXPECT_EQ(klicks, 1);
    EXPECT_FALSE(gruppe.IsDropDownOpen());
    // The command was shown in the drop-down; once that is closed the group must still contain it.
    EXPECT_TRUE(gruppe.Enthaelt(&befehl));

    gruppe.SetStufe(RibbonGroupStufe::Gross); // the application wants it so
    fenster->Bilder();
    EXPECT_EQ(Stufen(*band)[0], '0');
    // Only a collapsed group has something to drop down. At stage 0 the property falls back to
    // false at once.
    gruppe.SetIsDropDownOpen(true);
    EXPECT_FALSE(gruppe.IsDropDownOpen());
    // The Ref keeps the button alive while it is in no group. Put back at index 1, it must also
    // become visual child 1 and not simply the last one.
    const Ref<UIElement> letzter = &gruppe.Items[3];
    gruppe.Items.RemoveAt(3);
    EXPECT_FALSE(letzter->VisualParent());
    gruppe.Items.Insert(1, letzter);
    EXPECT_EQ(&letzter->VisualParent()->GetVisualChild(1), letzter.get()) << "Tab reaches it there";
}

TEST(Ribbon, Reiter) {
    auto band = Band({u"Start", u"Einfügen", u"Bild"});
    // Three tabs end at index 2, so 7 is cut down to 2.
    band->SetSelectedIndex(7);
    EXPECT_EQ(band->SelectedIndex(), 2);
    const Ref bild = &band->Tabs[2];
    // Removing the selected last tab moves the selection to 1.
    band->Tabs.RemoveAt(2);
    band->Tabs.Add(bild);
    EXPECT_EQ(band->SelectedIndex(), 1); // it doesn't jump back
    band->SetSelectedIndex(2);
    band->Tabs[2].SetIsContextual(true);
    Probefenster fenster(band, 900, 200);
    fenster->Bilder();
    // The hidden tab was selected and contextual. The selection goes to the first tab, 0, and not
    // to the neighbour at 1.
    band->Tabs[2].SetIsVisible(false);
    EXPECT_EQ(band->SelectedIndex(), 0);
    EXPECT_THROW(Neu<Ribbon>()->Tabs.Add(&band->Tabs[0]), InvalidOperationException);

    band->SetDarstellung(RibbonDarstellung::Vereinfacht);
    fenster->Bilder();
    const double hoehe = band->DesiredSize().Height;
    fenster->BehalteBild(u"ribbon_vereinfacht");
    // Keys start at the focused element, so Ctrl+F1 reaches the ribbon only with the focus inside
    // it.
    static_cast<UIElement&>(band->Tabs[0].Groups[0].Items[0]).Focus();
    fenster->Taste(Key::F1, ModifierKeys::Control);
    fenster->Bilder();
    EXPECT_EQ(band->DesiredSize().Height, hoehe - 36);
    // Without tabs nothing is selected, and the next frame has to cope with a null SelectedTab().
    band->Tabs.Clear();
    fenster->Bilder();
    EXPECT_FALSE(band->SelectedTab());
}

TEST(Ribbon, WerDenFokusVerliertDarfAndereReiterZeigen) {
    auto band = Band({u"Start", u"Bild"});
    band->SetSelectedIndex(1);
    Probefenster fenster(band, 900, 200);
    fenster->Bilder();
    band->Tabs[1].Groups[0].Items[0].Focus();
    // The flag falls after the loop, not inside it, so the first loss of focus adds three tabs and
    // later ones add none.
    bool einmal = true;
    band->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) {
        for (const char16_t* name : {u"Tabelle", u"Diagramm", u"Formel"})
            if (einmal)
                band->Tabs.Add(Reiter(name));
        einmal = false;
    });
    // Hiding the tab takes the focus from its command, so the handler lets Tabs grow from two to
    // five while the ribbon is still dealing with the change.
    band->Tabs[1].SetIsVisible(false);
    fenster->Bilder();
    const std::string gelesen = fenster->Vorgelesen();
    EXPECT_NE(gelesen.find("Registerkarte \"Formel\""), std::string::npos) << gelesen;
    EXPECT_EQ(gelesen.find("Registerkarte \"Bild\""), std::string::npos);
}

TEST(Ribbon, TastenNachAlt) {
    // "Start" and "seite" begin with the same letter, so the second tab gets the digit 2 as its
    // key; "Ansicht" is reached with A.
    auto band = Band({u"Start", u"seite", u"Ansicht"});
    Probefenster fenster(band, 1600, 200);
    fenster->Bilder();
    int klicks = 0;
    auto& befehl = band->Tabs[2].Groups[0].Items[1];
    befehl.AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
    band->Tabs[0].Groups[0].Items[0].Focus();
    fenster->Taste(Key::LeftAlt);
    // This ends the key tips begun by Alt, so the 2 that follows selects nothing and the index
    // stays 0.
    fenster->Taste(Key::None, Eingabe::ModifierKeys::Alt); // the window is moved
    fenster->Taste(Key::D2);
    EXPECT_EQ(band->SelectedIndex(), 0);
    fenster->Taste(Key::LeftAlt);
    fenster->BehalteBild(u"ribbon_keytips");
    fenster->Taste(Key::D2); // the letter is taken
    EXPECT_EQ(band->SelectedIndex(), 1);
    // Choosing a tab led on to the keys of its commands. Escape goes back one level, where A means
    // a tab again.
    fenster->Taste(Key::Escape);
    fenster->Taste(Key::A);
    EXPECT_EQ(band->SelectedIndex(), 2);
    fenster->BehalteBild(u"ribbon_keytips_befehle");
    fenster->Taste(Key::X);
    // X and 2 together lead to the command. After that the key tips are over, and another 2
    // doesn't click again.
    fenster->Taste(Key::D2);
    EXPECT_EQ(klicks, 1);
    fenster->Taste(Key::D2);
    EXPECT_EQ(klicks, 1);
}

TEST(Ribbon, TastenNachAltStehenFuerDasWasManSieht) {
    auto band = Band({u"Start", u"Ansicht"});
    Probefenster fenster(band, 200, 300);
    fenster->Bilder();
    band->SelectedTab()->Groups[0].Klappknopf().Focus();
    // Alt, A and 1 are sent without a frame in between, so 1 must find the group of a tab that has
    // had no layout by Bilder() yet.
    auto tippe = [&] {
        fenster->Taste(Key::LeftAlt);
        fenster->Taste(Key::A);
        fenster->Taste(Key::D1);
        fenster->Bilder();
        return band->Tabs[1].Groups[0].IsDropDownOpen();
    };
    EXPECT_TRUE(tippe()) << "the tab has just come into sight";
    fenster->Taste(Key::Escape);
    band->SetIsMinimized(true);
    EXPECT_FALSE(tippe()) << "there is nothing that could drop down";
}

TEST(Ribbon, Anwendungsmenue) {
    auto band = Band({u"Start"});
    auto menue = Neu<RibbonApplicationMenu>();
    int klicks = 0;
    for (const char16_t* text : {u"Neu", u"Drucken …"}) {
        auto eintrag = Neu<RibbonApplicationMenuItem>();
        eintrag->SetHeader(text);
        eintrag->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
        menue->Items.Add(eintrag);
    }
    band->SetApplicationMenu(menue);
    band->QuickAccessItems.Add(Befehl(u"Speichern", Symbole::Speichern()));
    Probefenster fenster(band, 900, 300);
    // This point lies on the button of the application menu.
    fenster->Klicke({20, 15});
    fenster->Bilder();
    EXPECT_TRUE(menue->IsOpen());
    fenster->BehalteBild(u"ribbon_menue");
    fenster->Klicke(menue->Items[1]);
    EXPECT_EQ(klicks, 1);
    EXPECT_FALSE(menue->IsOpen());
    fenster->Klicke({20, 15});
    fenster->Klicke({800, 290});
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_THROW(Neu<Ribbon>()->SetApplicationMenu(menue), InvalidOperationException);
    // The menu is opened once more so that it is taken away while open; its entry must leave the
    // overlay layer with it.
    fenster->Klicke({20, 15});
    band->SetApplicationMenu(nullptr); // takes what is open along
    EXPECT_FALSE(menue->IsOpen());
    EXPECT_EQ(fenster.Wurzel().Overlays().VisualChildrenCount(), 0u);
}

} // namespace
} // namespace Tervan::UI::Controls
