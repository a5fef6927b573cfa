#pragma once

#include "ui/controls/tabelle/zeilen/Gruppierung.h"
#include "ui/controls/tabellendaten/Bereichsauswahl.h"
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/controls/tabellendaten/SortierteQuelle.h"
#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::UI::Controls {

/// How the rows of a grid are sorted, filtered and grouped. The bound source stays as it is; when there is
/// something to do, a view of it is shown.
class Zeilenansicht {
public:
    explicit Zeilenansicht(DataGrid& grid) : grid_(grid) {}
    ~Zeilenansicht();

    /// What the grid was given, and what it shows.
    const Ref<Zeilenquelle>& Gebunden() const { return gebunden_; }
    const Ref<Zeilenquelle>& Angezeigt() const { return angezeigt_; }
    /// Null while the bound source itself is shown.
    SortierteQuelle* Sicht() const { return sicht_.get(); }
    /// Shows a source as it is, until WendeFilterAn is called; the grid hears of its changes.
    void SetzeQuelle(Ref<Zeilenquelle> quelle);

    // Sorting
    void KopfGeklickt(DataGridColumn& spalte, bool additiv);
    void VerwerfeSortierung();

    // Filtering
    bool HatFilter() const;
    /// Also groups anew.
    void WendeFilterAn();
    /// The item stays in sight until the filters are applied anew.
    void Anheften(const Ref<Objekt>& item);

    // Grouping
    ObservableCollection& GroupColumns();
    /// Null without groups.
    const Gruppierung* Gruppen();
    const Gruppierung::Schluesselmenge& Zugeklappte() const { return zugeklappte_; }
    void SchalteGruppe(int32_t stufe, int32_t zeile);
    /// Expands the outermost collapsed group that holds the row, or collapses the innermost open one.
    void KlappeGruppe(int32_t zeile, bool auf);
    /// Expands all groups that hold the row.
    void OeffneGruppen(int32_t zeile);
    /// Where the next group begins, or with -1 the one before.
    int32_t NachbarGruppe(int32_t zeile, int32_t richtung);
    /// Those of collapsed groups, except the first of each, which has the header.
    std::vector<Zeilenbereich> VerdeckteZeilen();
    /// The outermost collapsed group that holds the row, or null.
    const Gruppierung::Gruppe* Verdeckende(int32_t zeile);
    /// False for rows inside of a collapsed group.
    bool ZeigtZellen(int32_t zeile) { return !Verdeckende(zeile); }
    /// Those among others.
    std::vector<Zeilenbereich> OffeneZeilen(std::span<const Zeilenbereich> bereiche);
    /// The next such row from that one on; -1 at the end.
    int32_t OffeneZeile(int32_t zeile, int32_t schritt);
    /// The next such row from `ziel` on, else one before, else `sonst`.
    int32_t SichtbareZeile(int32_t ziel, int32_t schritt, int32_t sonst);

    // What becomes of rows and columns
    void ZeilenGeaendert();
    /// Of some row; whoever sorts by it can no longer rely on the order.
    void WertGeaendert();
    /// Runs a step that adds or removes so many rows. When there is a view, it is ordered once, and nothing
    /// is selected afterwards.
    void AendereZeilen(size_t anzahl, const std::function<void()>& schritt);
    void SpaltenGeaendert();

private:
    using Spalten = std::vector<Ref<DataGridColumn>>;

    bool KannSortieren(const DataGridColumn& spalte) const;
    void Sortiere(DataGridColumn& spalte, bool additiv);
    void LoeschePfeile();
    bool Ordne();
    SortierteQuelle::Filter NeuerFilter();
    int Vergleiche(const Spalten& gruppiert, const Spalten& sortiert, Objekt* a, Objekt* b);
    void Zeige(Ref<SortierteQuelle> sicht);
    void Wechsle(Ref<SortierteQuelle> sicht);

    void GruppenspaltenGeaendert();
    void LiesGruppenspalten();
    void MissGruppen();

    DataGrid& grid_;
    Ref<Zeilenquelle> gebunden_, angezeigt_;
    Ref<SortierteQuelle> sicht_;
    Sortierlauf lauf_;
    Spalten sortierspalten_; // the first one decides first
    bool filtert_ = false;
    std::unordered_set<Ref<Objekt>> angeheftet_;

    Ref<ObservableCollection> groupColumns_;
    Spalten gruppenspalten_; // those of them that stand in the grid
    std::unique_ptr<Gruppierung> gruppen_;
    std::pair<Ref<SortierteQuelle>, int32_t> gruppierte_; // the order of rows for which they hold
    Gruppierung::Schluesselmenge zugeklappte_;
};

} // namespace Tervan::UI::Controls
