#pragma once

#include "ui/controls/tabelle/DataGridEreignisse.h"
#include "ui/controls/tabelle/spalten/DataGridColumnCollection.h"
#include "ui/controls/tabelle/spalten/Spaltenanordnung.h"
#include "ui/controls/tabelle/zeilen/Zeilenansicht.h"
#include "ui/controls/tabelle/zeilen/Zeilenpflege.h"
#include "ui/controls/tabelle/zellen/Zellauswahl.h"
#include "ui/controls/tabelle/zellen/Zellbearbeitung.h"
#include "ui/controls/tabellendaten/Bereichsauswahl.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/eingabe/IEntwurf.h"
#include "ui/vorlagen/Control.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Controls {

class DataGridKopfzeile;
class DataGridZeilenbereich;

enum class DataGridClipboardCopyMode : uint8_t { None, ExcludeHeader, IncludeHeader };
TERVAN_AUFZAEHLUNG(DataGridClipboardCopyMode, None, ExcludeHeader, IncludeHeader)
enum class DataGridGridLinesVisibility : uint8_t { None, Horizontal, Vertical, All };
TERVAN_AUFZAEHLUNG(DataGridGridLinesVisibility, None, Horizontal, Vertical, All)
enum class DataGridHeadersVisibility : uint8_t { None, Column, Row, All };
TERVAN_AUFZAEHLUNG(DataGridHeadersVisibility, None, Column, Row, All)
enum class DataGridRowDetailsVisibilityMode : uint8_t { Collapsed, Visible, VisibleWhenSelected };
TERVAN_AUFZAEHLUNG(DataGridRowDetailsVisibilityMode, Collapsed, Visible, VisibleWhenSelected)
enum class DataGridSelectionUnit : uint8_t { FullRow, Cell, CellOrRowHeader };
TERVAN_AUFZAEHLUNG(DataGridSelectionUnit, FullRow, Cell, CellOrRowHeader)

struct DataGridCellInfo {
    Ref<DataGridColumn> Spalte; // null: none
    int32_t Zeile = -1;
    TERVAN_VERBUND(DataGridCellInfo, Spalte, Zeile)
};

/// A table of any length:
///
///     auto grid = Neu<DataGrid>();
///     grid->Columns().Add(name);
///     grid->SetItemsSource(kunden);
///
/// Only the rows and columns in sight exist. The grid itself keeps the current cell and hears the keyboard;
/// what else a table can do stands in its parts.
class DataGrid : public Control, public Eingabe::IEntwurf {
    TERVAN_KLASSE(DataGrid, Control, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")
    TERVAN_INHALT(Columns)
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    // What it shows -------------------------------------------------------------------------

    /// Of these two, the one set last counts.
    TERVAN_EIGENSCHAFT(Ref<IList>, ItemsSource)
    TERVAN_EIGENSCHAFT(Ref<Zeilenquelle>, Datenquelle)
    DataGridColumnCollection& Columns() { return spalten_; }
    const DataGridColumnCollection& Columns() const { return spalten_; }

    // What it looks like --------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(double, RowHeight)          // NaN: as the theme says, or as the cells want
    TERVAN_EIGENSCHAFT(double, ColumnHeaderHeight) // NaN: as the headers want
    TERVAN_EIGENSCHAFT(double, RowHeaderWidth)     // NaN: as the numbers want
    TERVAN_EIGENSCHAFT(bool, ShowRowNumbers)
    TERVAN_EIGENSCHAFT(DataGridHeadersVisibility, HeadersVisibility)
    TERVAN_EIGENSCHAFT(DataGridGridLinesVisibility, GridLinesVisibility)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, HorizontalGridLinesBrush)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, VerticalGridLinesBrush)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, RowBackground)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, AlternatingRowBackground)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, RowDetailsTemplate)
    TERVAN_EIGENSCHAFT(DataGridRowDetailsVisibilityMode, RowDetailsVisibilityMode)
    TERVAN_EIGENSCHAFT(int32_t, FrozenColumnCount)
    TERVAN_EIGENSCHAFT(bool, ShowFilterRow)

    // What users may do ---------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(Controls::SelectionMode, SelectionMode)
    TERVAN_EIGENSCHAFT(DataGridSelectionUnit, SelectionUnit)
    TERVAN_EIGENSCHAFT(DataGridClipboardCopyMode, ClipboardCopyMode)
    TERVAN_EIGENSCHAFT(bool, IsReadOnly)
    TERVAN_EIGENSCHAFT(bool, CanUserResizeColumns)
    TERVAN_EIGENSCHAFT(bool, CanUserSortColumns)
    TERVAN_EIGENSCHAFT(bool, CanUserReorderColumns)
    TERVAN_EIGENSCHAFT(bool, CanUserDeleteRows)
    TERVAN_EIGENSCHAFT(bool, CanUserAddRows)
    TERVAN_EIGENSCHAFT(bool, CanUserDragRows)

    static const RoutedEvent<RoutedEventArgs> CurrentCellChangedEvent;
    static const RoutedEvent<DataGridBeginningEditEventArgs> BeginningEditEvent;
    static const RoutedEvent<DataGridCellEditEndingEventArgs> CellEditEndingEvent;
    static const RoutedEvent<DataGridCellEditEndingEventArgs> CellEditEndedEvent;
    static const RoutedEvent<DataGridSelectionChangedEventArgs> SelectionChangedEvent;
    static const RoutedEvent<DataGridSortingEventArgs> SortingEvent;
    static const RoutedEvent<DataGridColumnEventArgs> ColumnReorderedEvent;
    static const RoutedEvent<DataGridRowsDeletingEventArgs> RowsDeletingEvent;
    static const RoutedEvent<DataGridAddingNewItemEventArgs> AddingNewItemEvent;

    // Its parts -----------------------------------------------------------------------------

    Bereichsauswahl Auswahl{[this] { return ZaehleZeilen(); }, 1'000'000};
    Spaltenanordnung Anordnung{*this};
    Zeilenansicht Ansicht{*this};
    Zellbearbeitung Bearbeitung{*this};
    Zellauswahl Zellen{*this};
    Zeilenpflege Pflege{*this};
    DataGridZeilenbereich& Flaeche() const { return *zeilenbereich_; }
    /// Null while the template has none.
    DataGridKopfzeile* Kopfzeile() const { return kopfzeile_.Hole().get(); }

    // The selection and the current cell ----------------------------------------------------

    /// The first selected row; -1 for none.
    TERVAN_EIGENSCHAFT(int32_t, SelectedIndex)
    DataGridCellInfo CurrentCell() const;
    DataGridColumn* AktuelleSpalte() const { return aktuelleSpalte_.get(); }
    void SetzeAktuelleSpalte(DataGridColumn* spalte) { aktuelleSpalte_ = spalte; }
    void SelectAll();
    /// That row alone; where cells are selected, one of its cells.
    void WaehleZeile(int32_t zeile);
    void FuegeZeileZurAuswahl(int32_t zeile);
    void EntferneZeileAusAuswahl(int32_t zeile);
    /// After the selection or the current cell was changed: shows it and tells of it.
    void Auffrischen();
    void ZelleMelden();
    void SyncIndex();
    void ScrolleZurAktuellen(bool mitSpalte);

    // Rows ------------------------------------------------------------------------------------

    int32_t ZaehleZeilen() const;
    /// Null where no item stands.
    Ref<Objekt> ZeileBei(int32_t zeile) const;
    /// What a cell shows, or the value behind it, such as the address of a link.
    std::u16string ZellText(DataGridColumn& spalte, Objekt* item, ZeilenZustand zustand, bool wert = false);
    double ZeilenHoehe() const;
    bool KannDetails() const;
    bool ZeigtDetails(int32_t zeile) const;
    Ref<Media::Brush> LinienPinsel(bool waagrecht) const;

    // For its parts -----------------------------------------------------------------------------

    /// Changes that other threads have told take effect.
    void VerarbeiteEingang();
    /// Runs on the grid's thread, later; not at all when that has ended.
    void PostAufGrid(std::function<void()> aktion);
    /// A press in a cell; `spalte` is an index of Columns, -1 for none.
    void KlickeZelle(int32_t zeile, int32_t spalte, bool rechts, Eingabe::ModifierKeys tasten,
                     bool mitSpalte);
    /// Goes to a row and selects as the keys say; in a collapsed group, to its header.
    void Navigiere(int32_t zeile, Eingabe::ModifierKeys tasten);
    /// Tab within the table. False when it leads out.
    bool Tab(bool rueckwaerts, int32_t anzahlZeilen);
    /// The next visible column, from the first or last one for null; null at the end.
    DataGridColumn* NachbarSpalte(const DataGridColumn* spalte, int32_t richtung) const;
    void SichereSpalte();
    void SichereAktuelle();
    void PruefeAktuelleSpalte();
    void SpalteGeaendert(DataGridColumn& spalte, SpaltenAenderung aenderung);
    void SpaltenStrukturGeaendert(const NotifyCollectionChangedEventArgs& e);
    /// Somewhere in the window.
    void FokusGewandert(UIElement&, RoutedEventArgs&) { Bearbeitung.FokusGewandert(); }
    /// The selection has changed by so many rows.
    void AuswahlGeaendert(const AuswahlAenderung& aenderung);

    /// Selected rows by their places in the source, so that they outlast a new order.
    struct AuswahlStand {
        std::optional<std::vector<int32_t>> Zeilen;
        int32_t Aktuell = -1, Anker = -1, Anzahl = 0;
    };
    AuswahlStand SichereAuswahl(const SortierteQuelle* ansicht) const;
    void StelleAuswahlWieder(const AuswahlStand& stand, const SortierteQuelle* ansicht);

protected:
    /// For grids that sort in a way of their own: true when they have.
    virtual bool SortiereSelbst(DataGridColumn& /*spalte*/, bool /*additiv*/) { return false; }
    /// The voice of a row towards assistive programs.
    virtual Ref<Automation::Peers::AutomationPeer> OnCreateRowPeer(DataGridRow& zeile);

    void Aufbau() override;
    bool HatEntwurf() const override { return Bearbeitung.IstOffen(); }
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DataGridRow;
    friend class Zeilenansicht;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    // The source
    void ItemsSourceGeaendert();
    void DatenquelleGeaendert();
    void SetzeQuelle(Ref<Zeilenquelle> quelle, bool eigene);
    void SetzeAuswahlZurueck();
    void QuelleGeaendert(const ZeilenAenderung& aenderung);
    void WendeAenderungAn(const ZeilenAenderung& aenderung);
    void FolgeAuswahl(const ZeilenAenderung& aenderung, const Zeilenverbleib& verbleib);
    void TrageAuswahlDurch(const Zeilenverbleib& verbleib);
    AuswahlStand MerkeAuswahl(const std::function<int32_t(int32_t)>& zurBasis) const;

    // Changes of properties
    void SelectedIndexGesetzt();
    void SchreibschutzGeaendert();
    void KopfGeaendert();
    void VerbindeKopfzeile();
    void DetailsGeaendert();
    void MissZeilen();
    void ZeichneZeilen();
    void ZeichneAktuelleZeile();

    // Input
    bool IstFuerKopf(const RoutedEventArgs& e) const;
    void ZeichenGetippt(Eingabe::TextInputEventArgs& e);
    void TasteRunter(Eingabe::KeyEventArgs& e);
    bool Befehl(Eingabe::Key taste, Eingabe::ModifierKeys tasten);
    bool Bewege(Eingabe::Key taste, Eingabe::ModifierKeys tasten);
    bool VerlangtNeueZeile(Eingabe::ModifierKeys tasten) const;
    bool BewegeSpalte(Eingabe::Key taste, Eingabe::ModifierKeys tasten);
    bool BewegeZeile(Eingabe::Key taste, Eingabe::ModifierKeys tasten);
    bool BewegeGruppe(Eingabe::Key taste);
    int32_t Seite() const;
    void FokusErhalten(RoutedEventArgs& e);

    DataGridColumnCollection spalten_{*this};
    Ref<DataGridZeilenbereich> zeilenbereich_;
    Schwach<DataGridKopfzeile> kopfzeile_;
    Ref<DataGridColumn> aktuelleSpalte_;
    DataGridCellInfo gemeldeteZelle_;
    bool eigeneQuelle_ = false;        // made for ItemsSource
    bool stelltQuelleUm_ = false;      // the other of the two properties follows
    bool fuehrtIndex_ = false;         // SelectedIndex follows the selection
    bool stelltAuswahlWieder_ = false; // which nobody hears of

    Aenderungseingang eingang_; // from other threads
    const Ref<Dispatcher> dispatcher_ = Dispatcher::Aktuell();
};

} // namespace Tervan::UI::Controls
