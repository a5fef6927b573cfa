/*
 * Presents a data grid, its rows, its cells and its column headers to accessibility clients. The
 * peers keep no data of their own: each answer is read from the control at the moment of the call,
 * and changes go through the grid's selection and editing objects. Row elements are reused while
 * scrolling and may show no row at all, so peers check the index before they act on it. The
 * functions at the end tie each control to its peer.
 */
#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenausgabe.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridGroupHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridRowAutomationPeer.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Automation::Peers {

using Controls::DataGrid;
using Controls::DataGridBoundColumn;
using Controls::DataGridCell;
using Controls::DataGridColumn;
using Controls::DataGridRow;
using Controls::KaestchenZustand;
using Controls::ZeilenZustand;

// The grid ----------------------------------------------------------------------------------------

class DataGridAutomationPeer final
    : public PeerFuer<DataGrid, Provider::ISelectionProvider, Provider::IGridProvider> {
    TERVAN_KLASSE(DataGridAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    // Adds the multiple selection flag to the base state in every mode except Single, so that the
    // state agrees with CanSelectMultiple.
    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        return CanSelectMultiple() ? zustand | AutomationZustand::Mehrfachauswahl : zustand;
    }
    // Table is answered by this object itself. Scrolling belongs to the ScrollViewer found from
    // the row area, so its peer supplies that pattern; without a viewer the answer is null. All
    // other patterns go to the base.
    Objekt* GetPattern(PatternInterface muster) override {
        if (muster == PatternInterface::Table)
            return this;
        if (muster != PatternInterface::Scroll)
            return PeerFuer::GetPattern(muster);
        auto* roller = Element().Flaeche().Naechstes<Layout::ScrollViewer>();
        return roller ? CreatePeerForElement(*roller).GetPattern(muster) : nullptr;
    }
    // Follows the current cell to the element that stands for it on screen. If the cell's row has
    // a collapsed group header, that header is reported instead of the cell. The result is null
    // when there is no current column or no element exists for the cell.
    UIElement* GetFokusNachfahre() const override {
        const auto [spalte, zeile] = Element().CurrentCell();
        auto* zelle = spalte ? Element().Flaeche().ZelleBei(zeile, *spalte) : nullptr;
        auto* gruppe = zelle ? zelle->Zeile()->ZugeklappterKopf() : nullptr;
        return gruppe ? static_cast<UIElement*>(gruppe) : zelle;
    }
    bool CanSelectMultiple() const override {
        return Element().SelectionMode() != Controls::SelectionMode::Single;
    }
    bool IsSelectionRequired() const override { return false; }
    // Walks the existing row elements, not the selection itself. Selected rows that are out of
    // sight have no element and are missing: with 1000 rows selected and 20 elements present, at
    // most 20 are returned.
    std::vector<UIElement*> GetSelection() const override {
        std::vector<UIElement*> gewaehlte;
        for (const auto& zeile : Element().Flaeche().Zeilen())
            if (Element().Auswahl.IstAusgewaehlt(zeile->Index()))
                gewaehlte.push_back(zeile.get());
        return gewaehlte;
    }
    int32_t RowCount() const override { return Element().ZaehleZeilen(); }
    // Counts visible columns only, to match the positions that the cells report in Column.
    int32_t ColumnCount() const override { return int32_t(Element().Anordnung.SichtbareSpalten().size()); }
};

// Rows --------------------------------------------------------------------------------------------

int32_t DataGridRowAutomationPeer::Index() const {
    // A reused row element has index -1 while it shows no row. Throwing here keeps Select and its
    // sister methods from handing -1 to the grid.
    if (Element().Index() < 0)
        throw InvalidOperationException(u"Die Zeile wird gerade nicht angezeigt.");
    return Element().Index();
}

/// The text of the first column that has one.
std::u16string DataGridRowAutomationPeer::GetName() const {
    // Columns without a binding and columns of instant switches are passed over, as they give no
    // useful text. The first column left decides the name, even if its text is empty; later ones
    // are not tried.
    DataGrid& grid = Element().Grid();
    const auto& inhalt = Element().Inhalt();
    for (const Ref<DataGridColumn>& spalte : grid.Anordnung.SichtbareSpalten())
        if (auto* gebunden = Als<DataGridBoundColumn>(spalte);
            gebunden && gebunden->Binding() && !gebunden->IstSofortSchalter())
            return grid.ZellText(*gebunden, inhalt.Element.get(), inhalt.Zustand);
    return {};
}
std::u16string DataGridRowAutomationPeer::GetHelpText() const {
    // Loading and failed rows explain themselves here, since their cells have no values to read.
    // Other states use the base text.
    switch (Element().Inhalt().Zustand) {
    case ZeilenZustand::Ausstehend:
        return u"Die Zeile wird geladen.";
    case ZeilenZustand::Fehlerhaft:
        return u"Die Zeile konnte nicht geladen werden.";
    default:
        return UIElementAutomationPeer::GetHelpText();
    }
}
AutomationZustand DataGridRowAutomationPeer::GetZustand() const {
    const auto zustand = UIElementAutomationPeer::GetZustand();
    // Reads the element's index directly instead of calling Index(), so asking for the state of a
    // row that shows nothing does not throw.
    return Element().Grid().Auswahl.IstAusgewaehlt(Element().Index())
               ? zustand | AutomationZustand::Ausgewaehlt
               : zustand;
}
// The size of the set is the grid's whole row count, not the number of row elements that exist.
int32_t DataGridRowAutomationPeer::GetSizeOfSet() const { return Element().Grid().ZaehleZeilen(); }

UIElement* DataGridRowAutomationPeer::SelectionContainer() const { return &Element().Grid(); }
void DataGridRowAutomationPeer::Select() {
    // Here the selection object is changed directly, so the grid has to be refreshed afterwards.
    // AddToSelection and RemoveFromSelection use methods of the grid instead.
    DataGrid& grid = Aktives(u"Wählen").Grid();
    grid.Auswahl.Waehle(Index());
    grid.Auffrischen();
}
void DataGridRowAutomationPeer::AddToSelection() {
    DataGrid& grid = Aktives(u"Zur Auswahl hinzufügen").Grid();
    // In Single mode only a second, different row is refused. With row 3 selected, adding row 3
    // again passes and adding row 5 throws; with nothing selected, any row passes.
    if (grid.SelectionMode() == Controls::SelectionMode::Single && grid.Auswahl.AnzahlGewaehlte() > 0 &&
        !grid.Auswahl.IstAusgewaehlt(Index()))
        throw InvalidOperationException(u"Die Tabelle erlaubt nur eine Auswahl.");
    grid.FuegeZeileZurAuswahl(Index());
}
void DataGridRowAutomationPeer::RemoveFromSelection() {
    Aktives(u"Aus der Auswahl entfernen").Grid().EntferneZeileAusAuswahl(Index());
}
void DataGridRowAutomationPeer::ScrollIntoView() { Element().Grid().Flaeche().RolleInsBild(Index(), -1); }

// Cells -------------------------------------------------------------------------------------------

class DataGridCellAutomationPeer final
    : public PeerFuer<DataGridCell, Provider::IGridItemProvider, Provider::IValueProvider,
                      Provider::IToggleProvider> {
    TERVAN_KLASSE(DataGridCellAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override { return Text(false); }
    std::u16string GetHelpText() const override {
        // A header that is itself an element is named by its own peer; any other header object is
        // turned into text.
        auto* kopf = Als<UIElement>(Spalte().Header());
        return kopf ? CreatePeerForElement(*kopf).GetName() : WertText(Ref<Objekt>(Spalte().Header()));
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        // Exactly one of the two flags is added, by the same test that guards Toggle in
        // GetPattern.
        return zustand |
               (IsTextReadOnly() ? AutomationZustand::Schreibgeschuetzt : AutomationZustand::Editierbar);
    }
    Objekt* GetPattern(PatternInterface muster) override {
        // A cell offers at most one of Value and Toggle, depending on its column. A read-only
        // switch offers neither, while a read-only text cell still offers Value so that it can be
        // read.
        const bool schalter = Spalte().IstSofortSchalter();
        if (muster == PatternInterface::TableItem)
            return this;
        if (muster == PatternInterface::Value && schalter)
            return nullptr;
        if (muster == PatternInterface::Toggle && (!schalter || IsTextReadOnly()))
            return nullptr;
        return PeerFuer::GetPattern(muster);
    }

    int32_t Row() const override { return Zeile() ? Zeile()->Index() : -1; }
    // Position among the visible columns, or -1 for a cell without a row.
    int32_t Column() const override {
        return Zeile() ? Zeile()->Grid().Anordnung.SichtbarePosition(Spalte()) : -1;
    }
    UIElement* ContainingGrid() const override { return Zeile() ? &Zeile()->Grid() : nullptr; }

    std::u16string ValueText() const override { return Text(true); }
    bool IsTextReadOnly() const override {
        // A cell without a row counts as read-only, which also keeps the grid from being reached
        // through a null row.
        return !Zeile() || !Zeile()->Grid().Bearbeitung.KannZelleBearbeiten(*Zeile(), Spalte());
    }
    void SetValueText(std::u16string_view text) override {
        // Called for its check alone; the returned element is not needed here.
        Aktives(u"Wert setzen");
        if (Spalte().IstSofortSchalter())
            throw InvalidOperationException(u"Die Zelle hat keinen Text, der sich setzen liesse.");
        Schreibe(std::u16string(text), u"Der Wert lässt sich nicht übernehmen.");
    }

    Automation::ToggleState ToggleState() const override {
        const DataGridRow* zeile = Zeile();
        const auto* spalte = Als<DataGridBoundColumn>(&Spalte());
        // A value is read only from a loaded row and a bound column. Everything else reports Off.
        if (!zeile || zeile->Inhalt().Zustand != ZeilenZustand::Vorhanden || !spalte || !spalte->Binding())
            return Automation::ToggleState::Off;
        const auto zustand = Anwendung::Versuche(
            [&] { return spalte->Binding()->LiesKaestchen(zeile->Inhalt().Element.get()); },
            KaestchenZustand::Aus);
        return zustand == KaestchenZustand::An           ? Automation::ToggleState::On
               : zustand == KaestchenZustand::Unbestimmt ? Automation::ToggleState::Indeterminate
                                                         : Automation::ToggleState::Off;
    }
    void Toggle() override {
        Aktives(u"Umschalten");
        // No text at all means switch over, which differs from an empty text: that would be
        // written as a value.
        Schreibe(std::nullopt, u"Der Wert lässt sich nicht umschalten.");
    }

private:
    DataGridColumn& Spalte() const { return Element().Spalte(); }
    DataGridRow* Zeile() const { return Element().Zeile(); }
    // Name and value share this lookup and differ only in the flag passed on to ZellText. A cell
    // without a row has empty text.
    std::u16string Text(bool wert) const {
        const DataGridRow* zeile = Zeile();
        if (!zeile)
            return {};
        const auto& inhalt = zeile->Inhalt();
        return zeile->Grid().ZellText(Spalte(), inhalt.Element.get(), inhalt.Zustand, wert);
    }
    void Schreibe(const std::optional<std::u16string>& text, const char16_t* sonst) {
        // The reference keeps the row alive during the write, even if the grid lets go of it
        // meanwhile.
        const Ref<DataGridRow> zeile = Zeile();
        if (!zeile || zeile->Index() < 0)
            throw InvalidOperationException(u"Die Zelle wird gerade nicht angezeigt.");
        std::u16string meldung;
        if (!zeile->Grid().Bearbeitung.SchreibeSofort(zeile->Index(), Spalte(), text, meldung))
            throw InvalidOperationException(meldung.empty() ? sonst : meldung);
    }
};

// Headers -----------------------------------------------------------------------------------------

class DataGridColumnHeaderAutomationPeer final : public ButtonBaseAutomationPeer {
    TERVAN_KLASSE(DataGridColumnHeaderAutomationPeer, ButtonBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using ButtonBaseAutomationPeer::ButtonBaseAutomationPeer;

    std::u16string GetName() const override {
        const std::u16string name = ButtonBaseAutomationPeer::GetName();
        const Ref<DataGridColumn> spalte = Kopf().Spalte();
        // A header without a name of its own takes the text of its column, if it still has one.
        return name.empty() && spalte ? Controls::Tabellenausgabe::Kopftext(*spalte) : name;
    }
    std::u16string GetHelpText() const override {
        const std::u16string hilfe = ButtonBaseAutomationPeer::GetHelpText();
        const auto richtung = Kopf().SortDirection();
        if (!richtung)
            return hilfe;
        // The direction is appended to existing help with a comma: "Preis" becomes "Preis,
        // aufsteigend sortiert". Without help, the direction stands alone.
        return hilfe + (hilfe.empty() ? u"" : u", ") +
               (*richtung == Controls::ListSortDirection::Ascending ? u"aufsteigend sortiert"
                                                                    : u"absteigend sortiert");
    }
    int32_t GetPositionInSet() const override {
        const Ref<DataGridColumn> spalte = Kopf().Spalte();
        // Positions count from 1 here, so visible position 0 becomes 1. 0 means that the header
        // has no column or the column no grid; GetSizeOfSet answers 0 in the same cases.
        return spalte && spalte->Grid() ? spalte->Grid()->Anordnung.SichtbarePosition(*spalte) + 1 : 0;
    }
    int32_t GetSizeOfSet() const override {
        const Ref<DataGridColumn> spalte = Kopf().Spalte();
        return spalte && spalte->Grid() ? int32_t(spalte->Grid()->Anordnung.SichtbareSpalten().size()) : 0;
    }

private:
    Controls::DataGridColumnHeader& Kopf() const {
        // The cast is unchecked, and the inherited constructor does not narrow the kind of
        // element. This peer may therefore be created for column headers only, as
        // OnCreateAutomationPeer does below.
        return static_cast<Controls::DataGridColumnHeader&>(Element());
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

Ref<Automation::Peers::AutomationPeer> DataGrid::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DataGridAutomationPeer>(*this);
}
// Rows do not build their peer themselves but ask their grid through this method, so the choice of
// row peer lies with the grid.
Ref<Automation::Peers::AutomationPeer> DataGrid::OnCreateRowPeer(DataGridRow& zeile) {
    return Neu<Automation::Peers::DataGridRowAutomationPeer>(zeile);
}
Ref<Automation::Peers::AutomationPeer> DataGridRow::OnCreateAutomationPeer() {
    return grid_.OnCreateRowPeer(*this);
}
Ref<Automation::Peers::AutomationPeer> DataGridColumnHeader::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DataGridColumnHeaderAutomationPeer>(*this);
}
Ref<Automation::Peers::AutomationPeer> DataGridCell::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DataGridCellAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
