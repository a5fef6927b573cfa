/*
 * Adds, deletes and drags whole rows by changing the list behind the grid, then selects the row
 * where work goes on. A new row passes through several calls: HaengeAn puts the item into the
 * list, AddNewRow remembers it in neue_ and begins the edit, NachZeilenAnordnen begins it later if
 * the row wasn't ready, and NeueZeileBeendet removes the item again unless the edit was committed.
 * Events and the factory run foreign code, so the list and the edit state are checked again after
 * them.
 */
#include "ui/controls/tabelle/zeilen/Zeilenpflege.h"

#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenausgabe.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

Ref<IList> Zeilenpflege::VeraenderbareListe() const {
    return grid_.IsReadOnly() ? nullptr : Listenziehen::Veraenderbar(grid_.ItemsSource());
}

/// For lists that don't tell of their changes.
void Zeilenpflege::LiesListeNeu() {
    if (auto* quelle = Als<Listenquelle>(grid_.Ansicht.Gebunden()))
        quelle->Neugelesen();
}

// Where rows stand ---------------------------------------------------------------------------------------

/// Searched from the end, where new items stand; -1 for none.
int32_t Zeilenpflege::QuellIndex(const Objekt& item) const {
    const Ref<Zeilenquelle> quelle = grid_.Ansicht.Gebunden();
    int32_t i = quelle ? quelle->Anzahl() - 1 : -1;
    while (i >= 0 && quelle->Zustand(i).Element != &item)
        i--;
    return i;
}

/// -1 for a row that is filtered out.
int32_t Zeilenpflege::Anzeigezeile(int32_t quellIndex) const {
    // Without a sorted view both numbers are the same.
    const SortierteQuelle* sicht = grid_.Ansicht.Sicht();
    return sicht ? sicht->Position(quellIndex) : quellIndex;
}

/// That row alone, or the nearest one that no collapsed group hides, and brings it into sight.
void Zeilenpflege::WaehleZeile(int32_t zeile) {
    zeile = grid_.Ansicht.SichtbareZeile(zeile, 1, zeile);
    if (grid_.Ansicht.ZeigtZellen(zeile))
        grid_.WaehleZeile(zeile);
    else
        grid_.Navigiere(zeile, Eingabe::ModifierKeys::None);
    grid_.Auffrischen();
    grid_.ScrolleZurAktuellen(true);
}

/// Without those that a collapsed group hides: nobody sees that they are selected.
std::vector<Ref<Objekt>> Zeilenpflege::GewaehlteItems(size_t hoechstens) const {
    std::vector<Ref<Objekt>> items;
    for (const auto& [von, bis] : grid_.Ansicht.OffeneZeilen(grid_.Auswahl.Bereiche()))
        for (int32_t i = von; i < bis && items.size() < hoechstens; i++)
            if (Ref<Objekt> item = grid_.ZeileBei(i))
                items.push_back(std::move(item));
    return items;
}

// New rows -----------------------------------------------------------------------------------------------

bool Zeilenpflege::AddNewRow() {
    SignalArgs::Bereich bereich;
    grid_.PruefeZugriff();
    grid_.VerarbeiteEingang();
    // If the open edit doesn't let itself be committed, nothing is added.
    if (!grid_.Bearbeitung.Beende(DataGridEditAction::Commit))
        return false;
    const Ref<IList> liste = VeraenderbareListe();
    const Ref<Objekt> item = HaengeAn();
    if (!item)
        return false;
    const int32_t zeile = Anzeigezeile(QuellIndex(*item));
    // The item is in the list even if the view doesn't show it, so this counts as added, only
    // without an edit.
    if (zeile < 0)
        return true;
    grid_.Ansicht.OeffneGruppen(zeile);
    grid_.Zellen.Leere();
    grid_.SetzeAktuelleSpalte(grid_.NachbarSpalte(nullptr, 1));
    // Set before the edit begins: if Beginne can't do it yet, NachZeilenAnordnen finds the item
    // here and tries again.
    neue_ = item;
    neueListe_ = liste;
    WaehleZeile(zeile);
    grid_.Bearbeitung.Beginne();
    return true;
}

Ref<Objekt> Zeilenpflege::HaengeAn() {
    const Ref<IList> liste = VeraenderbareListe();
    if (!liste)
        return nullptr;
    DataGridAddingNewItemEventArgs e(DataGrid::AddingNewItemEvent);
    grid_.RaiseEvent(e);
    // What a handler sets wins; NewItemFactory is asked only if this is still null.
    Ref<Objekt> item = e.NewItem;
    const bool angelegt = Anwendung::Versuche([&] {
        if (!item && NewItemFactory)
            item = NewItemFactory();
    });
    // Handlers or the factory may have begun an edit or changed the list. The item is then
    // dropped, for it was made for a state that is gone.
    if (!angelegt || grid_.Bearbeitung.IstOffen() || VeraenderbareListe() != liste)
        return nullptr;
    if (!item) {
        Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(
            u"Für eine neue Zeile braucht das Grid ein Objekt: AddingNewItem (NewItem "
            u"setzen) oder NewItemFactory.")));
        return nullptr;
    }
    const bool angehaengt = Anwendung::Versuche([&] {
        // Comes before Add, so that the view already knows the item when the list reports it.
        grid_.Ansicht.Anheften(item);
        liste->Add(item);
        LiesListeNeu();
    });
    return angehaengt ? item : nullptr;
}

/// Its first edit may have to wait until the row is there.
void Zeilenpflege::NachZeilenAnordnen() {
    if (!neue_ || grid_.Bearbeitung.IstOffen() || grid_.Bearbeitung.Beginnt())
        return;
    // If this attempt fails too, the row stays as an ordinary one: with neue_ empty,
    // NeueZeileBeendet won't remove it.
    if (grid_.ZeileBei(grid_.Auswahl.Aktuell()) == neue_ && !grid_.Bearbeitung.Beginne())
        neue_ = nullptr;
}

/// A new row that the user gives up goes again.
void Zeilenpflege::NeueZeileBeendet(const Ref<Objekt>& item, DataGridEditAction aktion) {
    if (!neue_ || item != neue_)
        return;
    // Cleared before the removal, so a nested call finds no new row and returns at once.
    neue_ = nullptr;
    const Ref<IList> liste = std::exchange(neueListe_, nullptr);
    if (aktion == DataGridEditAction::Commit)
        return;
    const bool entfernt = Anwendung::Versuche([&] {
        // Searches from the end and removes one occurrence; if the list holds the item twice, the
        // earlier one stays.
        for (int32_t i = liste->Count() - 1; i >= 0; i--)
            if (liste->Item(i) == item)
                return liste->RemoveAt(i);
    });
    if (!entfernt || grid_.ItemsSource() != liste)
        return;
    LiesListeNeu();
    const int32_t anzahl = grid_.ZaehleZeilen(), aktuelle = grid_.Auswahl.Aktuell();
    // With four rows left and row 4 current, row 3 is selected; without a current row it is the
    // last one.
    if (anzahl > 0)
        WaehleZeile(aktuelle < 0 ? anzahl - 1 : std::min(aktuelle, anzahl - 1));
}

// Deleting -----------------------------------------------------------------------------------------------

bool Zeilenpflege::DeleteSelectedRows() {
    SignalArgs::Bereich bereich;
    grid_.PruefeZugriff();
    grid_.VerarbeiteEingang();
    const Ref<IList> liste = VeraenderbareListe();
    if (grid_.Bearbeitung.IstOffen() || !liste)
        return false;
    // Read before anything goes, as it tells where the selection lands. Deleting rows 1 and 2 of
    // four leaves two, and clamp(1, 0, 1) selects row 1.
    const int32_t erste = grid_.Auswahl.Erste();
    const std::vector<Ref<Objekt>> items = GewaehlteItems(std::numeric_limits<size_t>::max());
    if (items.empty())
        return false;
    DataGridRowsDeletingEventArgs e(DataGrid::RowsDeletingEvent, items);
    grid_.RaiseEvent(e);
    // A handler may have cancelled, begun an edit or changed the list; the collected items are
    // then out of date.
    if (e.Cancel || grid_.Bearbeitung.IstOffen() || VeraenderbareListe() != liste)
        return false;

    bool geloescht = false;
    // A multiset, as the list may hold an item twice. A removal uses up one entry, so of an item
    // listed twice but selected once only the last occurrence goes. If handlers shrink the list to
    // 3 entries while i is 5, the search goes on at 2.
    std::unordered_multiset<Ref<Objekt>> offene(items.begin(), items.end());
    grid_.Ansicht.AendereZeilen(items.size(), [&] {
        Anwendung::Versuche([&] {
            // Handlers may remove more.
            for (int32_t i = liste->Count() - 1; i >= 0 && !offene.empty();
                 i = std::min(i, liste->Count()) - 1)
                if (const auto ort = offene.find(liste->Item(i)); ort != offene.end()) {
                    offene.erase(ort);
                    liste->RemoveAt(i);
                    // One removal is enough for true, even if a later one fails.
                    geloescht = true;
                }
        });
        LiesListeNeu();
    });
    if (const int32_t anzahl = grid_.ZaehleZeilen())
        WaehleZeile(std::clamp(erste, 0, anzahl - 1));
    return geloescht;
}

// Dragging -----------------------------------------------------------------------------------------------

bool Zeilenpflege::ZiehtVielleicht(int32_t zeile) const {
    return grid_.CanUserDragRows() && grid_.SelectionUnit() == DataGridSelectionUnit::FullRow &&
           !grid_.Bearbeitung.IstOffen() && grid_.Auswahl.IstAusgewaehlt(zeile);
}

void Zeilenpflege::BeginneZeilenZiehen() {
    using Eingabe::DragDropEffects;
    SignalArgs::Bereich bereich;
    const Ref<IList> liste = VeraenderbareListe();
    // The text below gets the same limit, so both forms of the data are bounded by the same number
    // of rows.
    const std::vector<Ref<Objekt>> items = GewaehlteItems(Listenziehen::MaxEintraege);
    std::vector<ListenEintraege::Eintrag> eintraege;
    for (const auto& item : items)
        eintraege.push_back({item, liste});
    if (eintraege.empty())
        return;
    std::u16string text;
    Tabellenausgabe(grid_, DataGridExportFormat::Text)
        .Schreibe(true, false, [&](std::u16string_view teil) { text += teil; },
                  {.Zeilen = int32_t(Listenziehen::MaxEintraege)});
    // If there is nothing but line breaks, find_last_not_of gives npos, and npos + 1 is 0:
    // everything is erased.
    text.erase(text.find_last_not_of(u"\r\n") + 1);
    const auto daten = Listenziehen::Daten(Neu<ListenEintraege>(grid_, std::move(eintraege)));
    daten->SetText(std::move(text));
    Eingabe::ZiehenBeginntEventArgs e(daten, items, DragDropEffects::Copy | DragDropEffects::Move);
    ZiehenBeginnt(grid_, e);
    // Reads e only after the handlers ran, so that they can still cancel.
    if (!e.Abgebrochen)
        Eingabe::DragDrop::DoDragDrop(grid_, daten, e.Erlaubt);
}

} // namespace Tervan::UI::Controls
