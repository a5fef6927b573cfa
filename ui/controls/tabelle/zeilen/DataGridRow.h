#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/vorlagen/Control.h"

#include <atomic>

namespace Tervan::UI::Controls {

class ContentPresenter;
class DataGridGroupHeader;
class DataGridRow;

class DataGridCell : public Control {
    TERVAN_KLASSE(DataGridCell, Control, u"Tervan.UI.Controls")

public:
    explicit DataGridCell(DataGridColumn& spalte) : spalte_(&spalte) {}
    ~DataGridCell() override;

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsCurrent)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsEditing)

    /// Null once the column has scrolled out of sight.
    DataGridRow* Zeile() const;
    DataGridColumn& Spalte() const { return *spalte_; }
    UIElement& Element() const { return *element_; }
    /// With padding.
    double NatuerlicheBreite();

    /// The editor takes the place of the value.
    void ZeigeEditor(Ref<UIElement> editor);
    void EntferneEditor();
    /// After the next layout, the grid gives the editor the focus.
    void FokussiereNachLayout() { fokusAussteht_ = true; }

    /// The padding of cells and column headers, as the theme has it for that element.
    static Thickness Abstand(const FrameworkElement& element);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRessourcenGeaendert() override;
    void OnThemeChanged(UI::Theme& alt, UI::Theme& neu) override;
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DataGridRow;
    static void RichteKlasseEin();
    Ref<UIElement> ErzeugeElement() const;
    void NimmAbstand() { SetValue(PaddingProperty, Abstand(*this), Vorrang::Theme); }
    void Horche(Objekt* item);
    void Zeige(const Zeilenquelle::Zeile& zeile);
    void WertGeaendert();

    const Ref<DataGridColumn> spalte_;
    Ref<UIElement> element_, editor_;
    std::vector<Ref<Bindung::IUmhaengbaresAbo>> abos_;
    bool fokusAussteht_ = false;
};

/// One row of a grid. When it scrolls out of sight, it is used for another one.
class DataGridRow : public Control {
    TERVAN_KLASSE(DataGridRow, Control, u"Tervan.UI.Controls")

public:
    explicit DataGridRow(DataGrid& grid);
    ~DataGridRow() override;

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, AlternationIndex)

    DataGrid& Grid() const { return grid_; }
    int32_t Index() const { return index_; } // -1 while it shows none
    const Zeilenquelle::Zeile& Inhalt() const { return inhalt_; }
    /// Those that exist, by the indexes of their columns.
    std::span<const Ref<DataGridCell>> Zellen() const { return zellen_; }
    /// Null where none exists.
    DataGridCell* ZelleBei(int32_t spalte) const;
    /// What the widest cell of a column wants, also where none exists.
    static double NatuerlicheBreite(std::span<const Ref<DataGridRow>> zeilen, int32_t spalte);

    /// From top to bottom: headers of groups, the cells, the details.
    double KopfHoehe() const { return kopfHoehe_; }
    /// The header of the collapsed group that begins here, in place of the cells; null while those are shown.
    DataGridGroupHeader* ZugeklappterKopf() const;
    double ZellenHoehe() const { return zellenHoehe_; }
    bool ZeigtDetails() const { return zeigtDetails_; }

    // For the rows area
    void Zeige(int32_t index, const Zeilenquelle::Zeile& inhalt, bool erzwingen);
    /// Its item now has that index; -1 for none.
    void Verlege(int32_t index);
    void ZeigeZellen();
    /// The row shows nothing any more and listens to nothing.
    void Parke();
    /// Makes cells for the columns in sight, and only those. True when any came or went.
    bool RealisiereSpalten(bool zeigen);
    /// Those of columns that still stand in the grid stay, except of the one that looks different now.
    void StelleZellenUm(const DataGridColumn* geaenderte = nullptr);
    /// Shows what is selected, and which cell is the current one.
    void ZeigeAuswahl();

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DataGridCell;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    void BeiItemAenderung(Objekt&, std::u16string_view);
    void Horche(Objekt* item);
    void ZeigeSpaeter();
    void PruefeDetails();
    /// Calls with each cell and the index of its column.
    template <typename F>
    void FuerZellen(F&& tue);
    DataGridGroupHeader& Gruppenkopf(size_t nummer);
    double MissGruppenkoepfe();
    double MissZellen(double hoehe);
    void OrdneGruppenkoepfe(double links);
    void OrdneZellen(double versatz, double oben);

    Ref<DataGridCell> NeueZelle(int32_t spalte, size_t ort);
    Rect SichtbarerStreifen(int32_t spalte) const;
    void ZeichneZellen(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& pinsel) const;
    void ZeichneAktuelleZelle(Media::DrawingContext& zeichnung) const;

    DataGrid& grid_;
    const Schwach<DataGrid> gridWaechter_; // for changes of items on other threads
    int32_t index_ = -1;
    Zeilenquelle::Zeile inhalt_;
    std::vector<DataGridCell*> faecher_; // by column
    std::vector<Ref<DataGridCell>> zellen_;
    std::vector<Ref<DataGridGroupHeader>> gruppenkoepfe_; // those not needed now are hidden
    Ref<ContentPresenter> details_;
    double kopfHoehe_ = 0, zellenHoehe_ = 0;
    bool zeigtZellen_ = true, zeigtDetails_ = false;

    Rueckruf<Objekt&, std::u16string_view> horcher_;
    Schwach<Objekt> gehoertes_; // the item that it listens to
    std::atomic<bool> zeigtSpaeter_ = false;
};

} // namespace Tervan::UI::Controls
