/*
 * Drives a table with two sections through a test window, by keys and by mouse, and checks
 * activation, the focus after a rebuild, the text read aloud and the row heights. The steps build
 * on each other: the focus left by one is where the next begins.
 */
#include "ui/controls/sammlungen/TableView.h"

#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

TEST(TableView, FuehrtDurchDieZeilenUndBehaeltSieBeimUmbau) {
    auto wurzel = Neu<TableRoot>();
    auto ansicht = Neu<TableSection>(), konto = Neu<TableSection>();
    auto umbruch = Neu<SwitchCell>();
    auto gesperrt = Neu<TextCell>(), abmelden = Neu<TextCell>();
    umbruch->SetText(u"Umbruch");
    gesperrt->SetText(u"Name");
    gesperrt->SetDetail(u"Anna");
    gesperrt->SetIsEnabled(false);
    abmelden->SetText(u"Abmelden");
    ansicht->SetTitle(u"Ansicht");
    ansicht->Cells.Add(umbruch);
    konto->Cells.Add(gesperrt);
    konto->Cells.Add(abmelden);
    wurzel->Sections.Add(ansicht);
    wurzel->Sections.Add(konto);
    int abgemeldet = 0;
    abmelden->Tapped += [&](TextCell&) { abgemeldet++; };

    auto tabelle = Neu<TableView>();
    tabelle->SetRoot(wurzel);
    Hosts::Probefenster fenster(tabelle, 300, 260);
    // Tab lands on the first row, as the table itself can't be focused; Space then switches its
    // cell on.
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Space);
    EXPECT_TRUE(umbruch->On());
    fenster->Taste(Key::Down); // past the one that is disabled
    fenster->Taste(Key::Enter);
    EXPECT_EQ(abgemeldet, 1);
    // A new title makes the table build all its rows anew, so the focus has to move to the new row
    // of the same cell.
    konto->SetTitle(u"Konto");
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), abmelden->Gastzeile());
    fenster->Klicke(*abmelden->Gastzeile());
    EXPECT_EQ(abgemeldet, 2);
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Liste
    Text "Ansicht"
    Listeneintrag "Umbruch" Angekreuzt [Aufrufen, Umschalten]
      Umschaltflaeche "Umbruch" Angekreuzt [Umschalten]
      Text "Umbruch"
    Text "Konto"
    Listeneintrag "Name, Anna" Inaktiv
      Text "Anna" Inaktiv
      Text "Name" Inaktiv
    Listeneintrag "Abmelden" Fokussiert [Aufrufen]
      Text "Abmelden"
)");
    fenster->BehalteBild(u"TableView");
    // The usual height, as RowHeight is still -1.
    EXPECT_EQ(abmelden->Gastzeile()->Lage().Height, 44);
    tabelle->SetRowHeight(30);
    fenster->Bilder();
    EXPECT_EQ(abmelden->Gastzeile()->Lage().Height, 30);
    // Zero is neither -1 nor positive, so validation throws.
    EXPECT_THROW(tabelle->SetRowHeight(0), ArgumentException);
}

} // namespace
} // namespace Tervan::UI::Controls
