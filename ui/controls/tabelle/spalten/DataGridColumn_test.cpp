/*
 * Exercises columns by themselves and inside grids: how they join and leave, where they are shown,
 * and how values are displayed, copied, switched and edited. Small helpers bind a column to a
 * field of the sample row Kunde, so a test can change a value through the column and check the
 * field. Tests of layout, focus and clicks put the grid into a Probefenster and send it input at
 * fixed points, which therefore depend on the widths and heights in use.
 */
#include "ui/controls/tabelle/spalten/DataGridColumn.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridCheckBoxColumn.h"
#include "ui/controls/tabelle/spalten/DataGridComboBoxColumn.h"
#include "ui/controls/tabelle/spalten/DataGridHyperlinkColumn.h"
#include "ui/controls/tabelle/spalten/DataGridTemplateColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"
#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Hyperlink.h"

namespace Tervan::UI::Controls {
namespace {

// The sample row, with one field for each kind of value that the columns meet. Gemahnt starts out
// absent, which a plain bool like Aktiv cannot be, and Umsatz has more decimals than its column
// shows.
struct Kunde : Objekt, INotifyPropertyChanged {
    TERVAN_KLASSE(Kunde, Objekt, u"Test")
public:
    std::u16string Name = u"Ada", Netz = u"https://example.org";
    double Umsatz = 1234.567;
    bool Aktiv = true;
    std::optional<bool> Gemahnt;
    Ref<Objekt> Land = Verpacke(u"Ö");
};

// Binds to a field without a named property: the two lambdas read and write it through the member
// pointer, and the type of the field becomes the type of the binding.
template <typename T>
Ref<Zellbindung> Zu(T Kunde::*feld) {
    return Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kunde, T>(
            u"", [feld](Kunde& k) { return k.*feld; }, [feld](Kunde& k, const T& wert) { k.*feld = wert; }),
        true);
}

template <typename T, typename F>
Ref<T> Spalte(std::u16string_view kopf, F Kunde::*feld) {
    auto spalte = Neu<T>();
    spalte->SetHeader(Verpacke(kopf));
    spalte->SetBinding(Zu(feld));
    return spalte;
}

/// What is copied of a cell.
std::u16string Kopie(DataGridColumn& spalte, Objekt& zeile) {
    // The buffer bounds the copy at 50 characters; the answered length then cuts off the blanks
    // that were not written over.
    std::u16string text(50, u' ');
    text.resize(spalte.FormatiereKopie(&zeile, text, Kultur::Fuer(u"de-DE")));
    return text;
}

constexpr auto Da = ZeilenZustand::Vorhanden;

TEST(DataGridColumnCollection, JedeSpalteStehtInEinemGrid) {
    auto grid = Neu<DataGrid>(), anderes = Neu<DataGrid>();
    auto& spalten = grid->Columns();
    std::vector<NotifyCollectionChangedAction> gemeldet;
    spalten.CollectionChanged +=
        [&](const NotifyCollectionChangedEventArgs& e) { gemeldet.push_back(e.Action); };
    // Nothing is reported for clearing an empty collection, so the first entry in gemeldet is the
    // Add below.
    spalten.Clear();
    auto spalte = Neu<DataGridTextColumn>();
    spalten.Add(spalte);
    EXPECT_TRUE(spalte->Grid() == grid.get() && spalte->Kopf());
    EXPECT_EQ(
        Fehlertext([&] { anderes->Columns().Add(spalte); }),
        "InvalidOperationException: Die Spalte gehört schon zu einem DataGrid und kann nicht zusätzlich in "
        "diesem stehen.");
    // With one column, 1 would append and 2 lies past the end.
    EXPECT_THROW(spalten.Insert(2, Neu<DataGridTextColumn>()), ArgumentOutOfRangeException);
    EXPECT_THROW(spalten.Add(nullptr), ArgumentNullException);
    spalte->SetSortDirection(ListSortDirection::Ascending);
    spalten.RemoveAt(0);
    EXPECT_FALSE(spalte->SortDirection() || spalte->Grid() || spalte->Kopf());
    anderes->Columns().Add(spalte);
    // Drops the grid while the test still holds the column, which must then no longer point to it.
    anderes = nullptr;
    EXPECT_FALSE(spalte->Grid());

    while (spalten.Count() < 1000)
        spalten.Add(Neu<DataGridTextColumn>());
    // The column is free again by now, so the limit is the one reason left to refuse it.
    EXPECT_EQ(Fehlertext([&] { spalten.Add(spalte); }),
              "InvalidOperationException: Ein DataGrid nimmt höchstens 1000 Spalten auf.");
    spalten.Clear();
    using enum NotifyCollectionChangedAction;
    // One Add, one Remove, 1000 Adds and one Reset make 1003; the refused calls reported nothing.
    EXPECT_EQ(gemeldet.size(), 1003u);
    EXPECT_TRUE(gemeldet[1] == Remove && gemeldet.back() == Reset);
}

TEST(DataGridColumnCollection, StelltSpaltenAnDenPlatzDenSieSagen) {
    auto grid = Neu<DataGrid>();
    // The header carries the place that was asked for, so gezeigt can read the outcome from the
    // headers. The flag danach sets DisplayIndex after joining instead of before, and both ways
    // must lead to the same order.
    auto fuege = [&](int32_t stelle, bool danach) {
        auto spalte = Neu<DataGridTextColumn>();
        spalte->SetHeader(Verpacke(stelle));
        if (danach)
            grid->Columns().Add(spalte);
        if (stelle >= 0)
            spalte->SetDisplayIndex(stelle);
        if (!danach)
            grid->Columns().Add(spalte);
    };
    auto gezeigt = [&] {
        std::vector<int32_t> gezeigte;
        for (const auto& spalte : grid->Anordnung.SichtbareSpalten())
            gezeigte.push_back(*Entpacke<int32_t>(spalte->Header()));
        return gezeigte;
    };
    auto folge = [&](const std::vector<int32_t>& stellen, bool danach) {
        grid->Columns().Clear();
        for (const int32_t stelle : stellen)
            fuege(stelle, danach);
        return gezeigt();
    };
    for (const bool danach : {false, true}) {
        std::vector<int32_t> stellen{0, 1, 2, 3}, soll = stellen;
        // Starts from the sorted order and runs through all 24 permutations; found turns false
        // after the last one.
        do
            EXPECT_EQ(folge(stellen, danach), soll);
        while (std::ranges::next_permutation(stellen).found);
        // Places that were asked for are kept, and columns with -1 fill the gaps in the order of
        // adding: 0 and 2 take the ends here and -1 gets the middle.
        EXPECT_EQ(folge({2, -1, 0}, danach), (std::vector<int32_t>{0, -1, 2}));
        EXPECT_EQ(folge({-1, -1, 1}, danach), (std::vector<int32_t>{-1, 1, -1}));
    }

    folge({0, 1, 2, 3}, false);
    Hosts::Probefenster fenster(grid, 400, 300);
    fenster->Bilder();
    auto& spalten = grid->Columns();
    // Moving the columns one at a time would give 1 2 0 3, then 2 0 3 1, then 0 2 3 1 and at last
    // 3 0 2 1. The expected 3 2 0 1 grants all four wishes together.
    spalten[0].SetDisplayIndex(2); // all four are told, as when a page takes up the order it had
    spalten[1].SetDisplayIndex(3);
    spalten[2].SetDisplayIndex(1);
    spalten[3].SetDisplayIndex(0);
    EXPECT_EQ(gezeigt(), (std::vector<int32_t>{3, 2, 0, 1}));
    fenster->Bilder();
    // Now a single column is told after a frame has passed: 3 goes from the front to the end, and
    // 2, 0, 1 close up.
    spalten[3].SetDisplayIndex(3); // moves one; the others stay in order
    EXPECT_EQ(gezeigt(), (std::vector<int32_t>{2, 0, 1, 3}));
    fenster->Bilder();
    // The first new column goes to the end. The second asks for 0 and comes before all the others,
    // hence the two zeros in the result.
    fuege(-1, true);
    fuege(0, false);
    EXPECT_EQ(gezeigt(), (std::vector<int32_t>{0, 2, 0, 1, 3, -1}));
}

TEST(DataGridColumn, ZeigtWerteNachIhrerArt) {
    Kulturwechsel deutsch(u"de-DE");
    auto grid = Neu<DataGrid>();
    auto umsatz = Spalte<DataGridTextColumn>(u"Umsatz", &Kunde::Umsatz);
    umsatz->SetFormat(u"N2");
    umsatz->SetTextAlignment(Media::TextAusrichtung::Rechts);
    auto land = Spalte<DataGridComboBoxColumn>(u"Land", &Kunde::Land);
    auto mahnung = Spalte<DataGridCheckBoxColumn>(u"Gemahnt", &Kunde::Gemahnt);
    auto netz = Spalte<DataGridHyperlinkColumn>(u"Netz", &Kunde::Netz);
    netz->SetContentBinding(Zu(&Kunde::Name));
    // The conversions give the list a single element type, without which the loop could not deduce
    // it.
    for (Ref<DataGridColumn> spalte :
         {Ref<DataGridColumn>(Spalte<DataGridTextColumn>(u"Name", &Kunde::Name)), Ref<DataGridColumn>(umsatz),
          Ref<DataGridColumn>(Spalte<DataGridCheckBoxColumn>(u"Aktiv", &Kunde::Aktiv)),
          Ref<DataGridColumn>(mahnung), Ref<DataGridColumn>(land), Ref<DataGridColumn>(netz)})
        grid->Columns().Add(spalte);
    auto liste = Neu<ObservableCollection>();
    auto kunde = Neu<Kunde>();
    liste->Add(kunde);
    // A boxed number among customers: the bindings cannot read their fields from it, and the grid
    // has to show that row all the same.
    liste->Add(7); // none of this kind
    grid->SetItemsSource(liste);
    Hosts::Probefenster fenster(grid, 500, 150);
    fenster->BehalteBild(u"spalten");

    // The format N2 rounds 1234.567 to two decimals, and German culture writes a point for
    // thousands and a comma for decimals.
    EXPECT_EQ(Kopie(*umsatz, *kunde), u"1.234,57");
    EXPECT_EQ(Kopie(*land, *kunde), u"Ö");
    // The copy holds the address from Binding, although the cell shows the name from
    // ContentBinding.
    EXPECT_EQ(Kopie(*netz, *kunde), u"https://example.org");

    auto text = umsatz->ErzeugeElement();
    auto steht = [&] { return Als<Zelltext>(text)->Text(); };
    // No item is needed for a row that failed; the state alone brings up the dash.
    umsatz->ZeigeWert(*text, nullptr, ZeilenZustand::Fehlerhaft);
    EXPECT_EQ(steht(), u"—");
    umsatz->ZeigeWert(*text, kunde.get(), Da);
    EXPECT_EQ(steht(), u"1.234,57");
    // The same element showed a number just before. A row still to come has to clear it, or the
    // value of another row would stay visible.
    umsatz->ZeigeWert(*text, nullptr, ZeilenZustand::Ausstehend);
    EXPECT_EQ(steht(), u"");
    EXPECT_THROW(umsatz->SetTextAlignment(Media::TextAusrichtung::Blocksatz), ArgumentException);
}

TEST(DataGridColumn, KaestchenGehenReihum) {
    auto kunde = Neu<Kunde>();
    std::u16string fehler;
    auto aktiv = Spalte<DataGridCheckBoxColumn>(u"", &Kunde::Aktiv);
    aktiv->SetIsThreeState(true); // the value cannot be absent
    // Aktiv starts as true, so two clicks lead to false and back. IsThreeState changes nothing, as
    // the binding doesn't admit absence.
    for (bool erwartet : {false, true}) {
        EXPECT_TRUE(aktiv->Schalte(kunde.get(), fehler));
        EXPECT_EQ(kunde->Aktiv, erwartet);
    }
    auto gemahnt = Spalte<DataGridCheckBoxColumn>(u"", &Kunde::Gemahnt);
    gemahnt->SetIsThreeState(true);
    // Gemahnt starts absent, and the full round from there is false, true, absent.
    for (std::optional<bool> erwartet : std::initializer_list<std::optional<bool>>{false, true, {}}) {
        EXPECT_TRUE(gemahnt->Schalte(kunde.get(), fehler));
        EXPECT_EQ(kunde->Gemahnt, erwartet);
    }
    gemahnt->SetIsThreeState(false);
    // With two states there is no way back to absent, and the absent value goes to true, not to
    // false as in the round above.
    EXPECT_TRUE(gemahnt->Schalte(kunde.get(), fehler) && kunde->Gemahnt == true);

    // Two different failures: here the bound field is text and is refused before reading. Below
    // the binding fits, but the boxed 1 is no Kunde, so reading fails.
    EXPECT_FALSE(Spalte<DataGridCheckBoxColumn>(u"", &Kunde::Name)->Schalte(kunde.get(), fehler));
    EXPECT_EQ(fehler, u"Der Wert ist kein Wahrheitswert.");
    EXPECT_FALSE(aktiv->Schalte(Verpacke(1).get(), fehler));
    EXPECT_EQ(fehler, u"Der Wert liess sich nicht lesen.");
}

TEST(DataGridColumn, WerteAusEinerListe) {
    auto kunde = Neu<Kunde>();
    auto spalte = Spalte<DataGridComboBoxColumn>(u"", &Kunde::Land);
    auto laender = Neu<ObservableCollection>();
    for (auto land : {u"D", u"Ö", u"CH"})
        laender->Add(land);
    spalte->SetItemsSource(laender);
    spalte->AnzeigeFunktion = [](Objekt* wert) { return wert ? u"Land " + wert->ToString() : u"keins"; };

    const auto editor = spalte->ErzeugeEditor();
    auto& klappfeld = *Als<ComboBox>(editor);
    ASSERT_TRUE(spalte->ZeigeImEditor(klappfeld, kunde.get(), std::nullopt));
    // The customer holds a box of its own with the same text, so the entry is found by value and
    // not by identity.
    EXPECT_EQ(klappfeld.SelectedIndex(), 1);
    klappfeld.SetSelectedIndex(2);
    // The list becomes A, D, Ö, CH, and index 2 now means Ö. The editor must still write CH, the
    // entry that was chosen.
    laender->Insert(0, u"A"); // too late for this choice
    std::u16string fehler;
    EXPECT_TRUE(spalte->Uebernimm(klappfeld, kunde.get(), fehler));
    EXPECT_EQ(Kopie(*spalte, *kunde), u"Land CH");
    // No selection leaves the value alone instead of clearing it, so CH from the step before
    // remains.
    klappfeld.SetSelectedIndex(-1);
    EXPECT_TRUE(spalte->Uebernimm(klappfeld, kunde.get(), fehler));
    EXPECT_EQ(kunde->Land, laender->Item(3)); // the entry itself
    spalte->GibEditorFrei(klappfeld);

    // Pasted text is matched with what AnzeigeFunktion shows, not with the bare entry; blanks
    // around it and the case of letters don't count.
    EXPECT_TRUE(spalte->SchreibeEingefuegt(kunde.get(), u" land ö ", fehler));
    EXPECT_EQ(kunde->Land, laender->Item(2));
    EXPECT_FALSE(spalte->SchreibeEingefuegt(kunde.get(), u" Land X", fehler));
    EXPECT_EQ(fehler, u"„ Land X“: kein Eintrag der Liste.");
    // Empty text clears the value, unlike an editor without a selection.
    EXPECT_TRUE(spalte->SchreibeEingefuegt(kunde.get(), u"", fehler) && !kunde->Land);
}

TEST(DataGridColumn, WerdenImGridBearbeitet) {
    using Eingabe::Key;
    Kulturwechsel deutsch(u"de-DE");
    auto grid = Neu<DataGrid>();
    auto umsatz = Spalte<DataGridTextColumn>(u"Umsatz", &Kunde::Umsatz);
    umsatz->SetFormat(u"N2");
    auto land = Spalte<DataGridComboBoxColumn>(u"Land", &Kunde::Land);
    auto laender = Neu<ObservableCollection>();
    laender->Add(u"Ö");
    laender->Add(u"CH");
    land->SetItemsSource(laender);
    for (Ref<DataGridColumn> spalte :
         {Ref<DataGridColumn>(umsatz), Ref<DataGridColumn>(land),
          Ref<DataGridColumn>(Spalte<DataGridCheckBoxColumn>(u"Aktiv", &Kunde::Aktiv))}) {
        // Widths of 100 put the three columns under the clicks at 50, 150 and 250; a height of 48
        // hits the first row.
        spalte->SetWidth(Layout::GridLength::Pixel(100));
        grid->Columns().Add(spalte);
    }
    auto liste = Neu<ObservableCollection>();
    auto kunde = Neu<Kunde>();
    liste->Add(kunde);
    grid->SetItemsSource(liste);
    auto knopf = Neu<Button>();
    auto seite = Neu<Layout::DockPanel>();
    Layout::DockPanel::SetDock(*knopf, Layout::Dock::Bottom);
    seite->FuegeHinzu(knopf);
    seite->FuegeHinzu(grid);
    Hosts::Probefenster fenster(seite, 400, 180);

    fenster->Klicke({50, 48});
    fenster->Taste(Key::F2);
    fenster->Taste(Key::Enter);
    // An editor that was opened and closed without typing must not write. Its rounded text would
    // have turned the value into 1234.57.
    EXPECT_EQ(kunde->Umsatz, 1234.567); // although it was shown with two decimals
    fenster->Taste(Key::F2);
    fenster->Tippe(u"2.000,5");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(kunde->Umsatz, 2000.5);

    fenster->Klicke({150, 48});
    fenster->Taste(Key::F2);
    EXPECT_TRUE(Als<ComboBox>(fenster.Fokus()));
    // Moves the choice from Ö to CH, which Enter then writes.
    fenster->Taste(Key::Down);
    fenster->BehalteBild(u"spalten-liste");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(kunde->Land, laender->Item(1));

    fenster->Taste(Key::F2);
    // Opens the list and picks Ö. The Enter that follows closes the list and leaves the editor
    // open, so the row still has CH.
    fenster->Taste(Key::Down, Eingabe::ModifierKeys::Alt);
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Enter); // which closes what has dropped down, and no more
    EXPECT_EQ(kunde->Land, laender->Item(1));
    // A click outside the grid ends the edit and writes the pending choice.
    fenster->Klicke(*knopf);
    EXPECT_EQ(kunde->Land, laender->Item(0));

    // The first click makes the cell current and leaves the value alone; the second one switches
    // it. The space key then switches the current cell at once.
    fenster->Klicke({250, 48});
    EXPECT_TRUE(kunde->Aktiv);
    fenster->Klicke({250, 48});
    EXPECT_FALSE(kunde->Aktiv);
    fenster->Taste(Key::Space);
    EXPECT_TRUE(kunde->Aktiv);
}

TEST(DataGridColumn, VerweiseOeffnenIhreAdresse) {
    auto spalte = Spalte<DataGridHyperlinkColumn>(u"", &Kunde::Netz);
    const auto element = spalte->ErzeugeElement();
    auto& verweis = *Als<DataGridVerweis>(element);
    Hosts::Probefenster fenster(element, 300, 30);
    std::vector<std::u16string> gefragt, geoeffnet;
    verweis.AddHandler(Hyperlink::RequestNavigateEvent,
                       [&](UIElement&, RequestNavigateEventArgs& e) { gefragt.push_back(e.Uri); });
    // The opener is shared by the whole program and refers to a local list here, so it is reset
    // before that list goes out of scope.
    Anwendung::Verweisoeffner = [&](const std::u16string& uri) { geoeffnet.push_back(uri); };
    auto kunde = Neu<Kunde>();
    // The first address is trimmed, asked for and opened. The blank one raises no request, and the
    // file address raises one but is not opened.
    for (auto adresse : {u" https://example.org ", u"  ", u"file:///etc/passwd"}) {
        kunde->Netz = adresse;
        spalte->ZeigeWert(verweis, kunde.get(), Da);
        verweis.Loese();
    }
    Anwendung::Verweisoeffner = {};
    EXPECT_EQ(gefragt, (std::vector<std::u16string>{u"https://example.org", u"file:///etc/passwd"}));
    EXPECT_EQ(geoeffnet, std::vector<std::u16string>{u"https://example.org"});
}

// A row made of real properties, so that bindings can follow its changes, which the plain fields
// of Kunde don't report by themselves.
class Seite : public TervanObject {
    TERVAN_KLASSE(Seite, TervanObject, u"Test")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Adresse)
    TERVAN_EIGENSCHAFT(std::u16string, Titel)
};
TERVAN_DEFINIERE(Seite, AdresseProperty);
TERVAN_DEFINIERE(Seite, TitelProperty);

TEST(DataGridColumn, ZellenFolgenAllemWasSieZeigen) {
    using Bindung::BindingPath;
    auto grid = Neu<DataGrid>();
    auto adresse = Neu<DataGridTextColumn>();
    adresse->SetBinding(Zellbindung::Aus(BindingPath::Eigenschaft<Seite>(Seite::AdresseProperty), false));
    auto verweis = Neu<DataGridHyperlinkColumn>();
    // Both columns share one binding, so a new address concerns a cell in each of them.
    verweis->SetBinding(adresse->Binding());
    verweis->SetContentBinding(
        Zellbindung::Aus(BindingPath::Eigenschaft<Seite>(Seite::TitelProperty), false));
    grid->Columns().Add(adresse);
    grid->Columns().Add(verweis);
    auto seite = Neu<Seite>();
    auto liste = Neu<ObservableCollection>();
    liste->Add(seite);
    grid->SetItemsSource(liste);
    Hosts::Probefenster fenster(grid, 300, 100);
    fenster->Bilder();
    // The row changes after the cells were first shown, and no one calls the grid; the new text
    // has to arrive through the binding.
    seite->SetAdresse(u"neu");
    EXPECT_NE(fenster->Vorgelesen().find("\"neu\""), std::string::npos);
    seite->SetTitel(u"Neues");
    auto& zelle = *grid->Flaeche().ZelleBei(0, *verweis);
    EXPECT_EQ(Als<DataGridVerweis>(&*zelle.Kinder<UIElement>().begin())->Text().Text(), u"Neues");
    // The link is read out with its title as the name and its address as the value, so it has to
    // follow both bindings.
    EXPECT_NE(fenster->Vorgelesen().find("\"Neues\" = \"neu\""), std::string::npos);
}

TEST(DataGridColumn, EinKlickAufDenTextOeffnetDenVerweis) {
    auto grid = Neu<DataGrid>();
    // The long header makes the column wider than the short name in its cell, which leaves room at
    // 100 for a click in the cell but beside the text.
    auto spalte = Spalte<DataGridHyperlinkColumn>(u"Eine lange Überschrift", &Kunde::Name);
    grid->Columns().Add(spalte);
    auto liste = Neu<ObservableCollection>();
    liste->Add(Neu<Kunde>());
    grid->SetItemsSource(liste);
    Hosts::Probefenster fenster(grid, 300, 100);
    int gefragt = 0;
    // Listens at the grid, so the request has to travel up from the link inside the cell.
    grid->AddHandler(Hyperlink::RequestNavigateEvent,
                     [&](UIElement&, RequestNavigateEventArgs&) { gefragt++; });
    fenster->Klicke({100, 45}); // beside the text
    EXPECT_EQ(gefragt, 0);
    fenster->Klicke({20, 45});
    EXPECT_EQ(gefragt, 1);
    // Pressed on the text but let go beside it, which is no click on the link, so the count stays
    // at 1.
    fenster->Druecke({20, 45});
    fenster->Lasse({100, 45});
    EXPECT_EQ(gefragt, 1);
}

TEST(DataGridColumn, VorlagenBekommenDieZeile) {
    auto spalte = Neu<DataGridTemplateColumn>();
    EXPECT_FALSE(spalte->IstBearbeitbar() || spalte->ErzeugeEditor());
    std::vector<Objekt*> gezeigte;
    // Records the items it is called with: after one showing and one measuring there must be a
    // single entry, the row itself.
    spalte->SetCellTemplate(Neu<DataTemplate>([&](Objekt* o) {
        gezeigte.push_back(o);
        return Neu<Zelltext>();
    }));
    auto kunde = Neu<Kunde>();
    const auto element = spalte->ErzeugeElement();
    spalte->ZeigeWert(*element, kunde.get(), Da);
    element->Measure({100, 100});
    EXPECT_EQ(gezeigte, std::vector<Objekt*>{kunde.get()});
    // An editing template is what makes the column editable; the one for display can serve as
    // both.
    spalte->SetCellEditingTemplate(spalte->CellTemplate());
    const auto editor = spalte->ErzeugeEditor();
    EXPECT_TRUE(spalte->IstBearbeitbar() && spalte->ZeigeImEditor(*editor, kunde.get(), {}));
}

TEST(DataGridColumn, VorlagenDuerfenZeilenEntfernen) {
    auto grid = Neu<DataGrid>();
    auto liste = Neu<ObservableCollection>();
    for (int i = 0; i < 3; i++)
        liste->Add(i);
    auto spalte = Neu<DataGridTemplateColumn>();
    // Takes rows away while the grid is still making their cells. It stops at one, so of the three
    // rows the grid must end up with just that one and must not use the rows that went.
    spalte->SetCellTemplate(Neu<DataTemplate>([&](Objekt*) {
        if (liste->Count() > 1)
            liste->RemoveAt(liste->Count() - 1);
        return Neu<Zelltext>();
    }));
    grid->Columns().Add(spalte);
    grid->SetItemsSource(liste);
    Hosts::Probefenster fenster(grid, 300, 200);
    fenster->Bilder();
    EXPECT_EQ(grid->ZaehleZeilen(), 1);
}

} // namespace
} // namespace Tervan::UI::Controls
