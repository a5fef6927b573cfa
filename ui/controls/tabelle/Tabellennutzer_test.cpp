/*
 * Plays a user for up to 500 steps on a grid whose rows and columns change while he types, and
 * compares the list with a map from each fruit to the name it should have. A step fills the list
 * up to twelve rows, does one random action and checks the names of all rows in the list. Typing,
 * pasting and deleting first click a visible row; the map is changed alongside, so text that lands
 * in a wrong row shows up as a difference.
 */
#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"

#include <random>
#include <unordered_map>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

/// Types, pastes, deletes, sorts and groups while rows and columns come and go. Beside the table, a list
/// tells what each row should hold.
class Tabellennutzer : public Tabellenprobe {
protected:
    int Wuerfle(int seiten) { return int(zufall_() % unsigned(seiten)); }
    void Fuelle() {
        while (liste->Count() < 12) {
            const auto obst = Neu<Obst>();
            obst->Name = Neues();
            // Only 0 to 3, so that grouping twelve rows by it puts several into one group.
            obst->Anzahl = Wuerfle(4);
            soll_[obst] = obst->Name;
            liste->Insert(Wuerfle(liste->Count() + 1), obst);
        }
    }
    void Handle() {
        switch (Wuerfle(6)) {
        case 0:
            return fenster->Klicke(*(Wuerfle(2) ? name : anzahl)->Kopf());
        case 1:
            return Gruppiere();
        case 2:
            return FuegeEin();
        case 3:
            return Loesche();
        default:
            return Tippe();
        }
    }
    void Pruefe() {
        for (int i = 0; i < liste->Count(); i++)
            ASSERT_EQ(Im(i).Name, soll_[&Im(i)]);
    }

private:
    // The running number makes each text unique, so a name in the wrong row can't match by chance;
    // the letter, a to i, mixes the sort order.
    std::u16string Neues() { return char16_t(u'a' + Wuerfle(9)) + ZahlText(nummer_++); }

    // Runs after each typed letter and may remove or move the very row that is being edited. Draws
    // 6 and 7 change nothing.
    void Stoere() {
        const int ort = Wuerfle(liste->Count());
        switch (Wuerfle(8)) {
        case 0:
            return liste->RemoveAt(ort);
        case 1:
            return liste->Move(ort, Wuerfle(liste->Count()));
        case 2:
            return Fuelle();
        case 3:
            return preis->SetFormat(Neues());
        case 4:
            // Without preis two columns remain, so 0 to 2 are all valid places.
            return preis->Grid() ? grid->Columns().RemoveAt(grid->Columns().IndexOf(preis.get()))
                                 : grid->Columns().Insert(Wuerfle(3), preis);
        case 5:
            return void(fenster->Bilder());
        default:
            return;
        }
    }

    /// Clicks on a row that he sees; null without one.
    Ref<Obst> Klicke() {
        fenster->Bilder();
        std::vector<Ref<DataGridRow>> zeilen;
        // Only rows that show cells and lie wholly inside the surface can be clicked.
        for (const auto& zeile : grid->Flaeche().Zeilen())
            if (grid->Ansicht.ZeigtZellen(zeile->Index()) && zeile->Lage().Y >= 0 &&
                zeile->Lage().Bottom() < grid->Flaeche().ActualHeight())
                zeilen.push_back(zeile);
        if (zeilen.empty())
            return nullptr;
        const auto& zeile = zeilen[size_t(Wuerfle(int(zeilen.size())))];
        // Taken before the click, so the caller gets the fruit that was aimed at.
        const auto obst = Als<Obst>(zeile->Inhalt().Element);
        fenster->Klicke(*zeile->ZelleBei(grid->Columns().IndexOf(name.get())));
        fenster->Taste(Key::Escape); // a second click has opened the cell
        return obst;
    }
    void Tippe() {
        const Ref<Obst> obst = Klicke();
        const std::u16string text = Neues();
        for (size_t i = 0; obst && i < text.size(); i++) {
            fenster->Tippe(text.substr(i, 1));
            Stoere();
        }
        // Expected before anything has ended the edit: Enter, Tab, a click on a header and
        // grouping must all keep the text. A fruit that was removed meanwhile is no longer
        // checked.
        if (obst && liste->IndexOf(obst) >= 0)
            soll_[obst] = text;
        switch (Wuerfle(4)) {
        case 0:
            return void(fenster->Taste(Key::Enter));
        case 1:
            return void(fenster->Taste(Key::Tab));
        case 2:
            return fenster->Klicke(*anzahl->Kopf());
        default:
            return Gruppiere();
        }
    }
    void FuegeEin() {
        const Ref<Obst> obst = Klicke();
        std::u16string text;
        // Gathers a line for each of up to three rows from the current one on, passing over those
        // that show no cells. If row 5 shows none, a paste at row 4 should fill 4, 6 and 7.
        for (int32_t i = grid->CurrentCell().Zeile, zeilen = 0;
             obst && i < grid->ZaehleZeilen() && zeilen < 3; i++)
            if (grid->Ansicht.ZeigtZellen(i)) {
                text += (soll_[Als<Obst>(grid->ZeileBei(i))] = Neues()) + u"\n";
                zeilen++;
            }
        fenster->Ablagetext = text;
        if (obst)
            fenster->Taste(Key::V, ModifierKeys::Control);
    }
    void Loesche() {
        const Ref<Obst> obst = Klicke();
        const int32_t anzahl = liste->Count();
        fenster->Taste(Key::Delete);
        // Exactly the clicked fruit must be gone. Without a clicked row nothing is asked.
        EXPECT_TRUE(!obst || (liste->Count() == anzahl - 1 && liste->IndexOf(obst) < 0));
    }
    void Gruppiere() {
        if (const int was = Wuerfle(4); grid->Ansicht.GroupColumns().Count() == 0)
            grid->Ansicht.GroupColumns().Add(anzahl);
        else if (was == 0)
            grid->Ansicht.GroupColumns().Clear();
        else
            grid->Ansicht.SchalteGruppe(0, Wuerfle(grid->ZaehleZeilen()));
    }

    std::mt19937 zufall_{3};
    int nummer_ = 0;
    // Keyed by the fruit, not by its position, since positions shift with each insertion and move.
    std::unordered_map<Ref<Obst>, std::u16string> soll_;
};

TEST_F(Tabellennutzer, FindetWiederWasErHineingetanHat) {
    // The four fruits of the base class have no entry in soll_ and would fail the first check.
    liste->Clear();
    // An ASSERT in Pruefe leaves only Pruefe, so the loop has to ask for failures itself.
    for (int schritt = 0; schritt < 500 && !HasFailure(); schritt++) {
        SCOPED_TRACE(schritt);
        Fuelle();
        Handle();
        Pruefe();
    }
}

} // namespace
} // namespace Tervan::UI::Controls
