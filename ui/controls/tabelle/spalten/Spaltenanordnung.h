#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumnCollection.h"

namespace Tervan::UI::Controls {

class DataGridRow;

/// Where the columns of a grid stand and how wide they are. Indexes are those of the grid's Columns,
/// positions count the columns as they are shown, hidden ones included.
class Spaltenanordnung {
public:
    explicit Spaltenanordnung(DataGrid& grid) : grid_(grid) {}

    double SpaltenBreite(int32_t index) const;
    /// The left edge, before any scrolling; for the number of columns, the width of all.
    double SpaltenLage(int32_t index) const;
    /// The first columns stay where they are while the others scroll.
    bool IstEingefroren(int32_t index) const;
    double FrostBreite() const;
    /// Goes up whenever a column has moved or changed its width.
    int32_t Stand() const { return stand_; }

    /// The index of the column at a position, and the reverse; -1 for none.
    int32_t IndexBei(int32_t position) const;
    int32_t StelleVon(const DataGridColumn* spalte) const;
    /// The columns that can be seen, from left to right.
    const std::vector<Ref<DataGridColumn>>& SichtbareSpalten() const;
    int32_t SichtbarePosition(const DataGridColumn& spalte) const;

    /// Shares the width out. Columns as wide as their content are measured by the header and these rows;
    /// later on, new ones may still widen them.
    void VerteileBreiten(double verfuegbar, std::span<const Ref<DataGridRow>> zeilen,
                         std::span<const Ref<DataGridRow>> neue);
    void VergissGemessene();
    void KopfGeaendert(const DataGridColumn& spalte);

    // What the user does with the header
    void ZieheBreite(int32_t index, double breite);
    /// As wide as the content.
    void MesseSpalteNeu(int32_t index);
    bool VerschiebeSpalte(DataGridColumn& spalte, int32_t position);

    // What becomes of the columns
    void SpaltenGeaendert(const NotifyCollectionChangedEventArgs& e);
    void AnzeigeStelleGeaendert(DataGridColumn& spalte);
    void SichtbarkeitGeaendert();
    void FrostGeaendert();

    /// Hides what lies left of an edge: cells slide under the frozen columns.
    static void Beschneide(UIElement& element, double links, double rechts, double hoehe);

private:
    struct Masse {
        double Breite = 0, Lage = 0;
        double Natuerlich = 0; // of a column as wide as its content
        bool Gemessen = false, KopfNeu = false;
        bool operator==(const Masse&) const = default;
    };
    bool Kennt(int32_t index) const { return index >= 0 && size_t(index) < masse_.size(); }
    void VerteileSterne(double rest, std::vector<int32_t> sterne);
    void LegeAneinander();
    bool Stelle(DataGridColumn& spalte, int32_t position);
    bool StelleAuf(int32_t index, int32_t position);
    void SetzeFolge(std::vector<int32_t> folge);
    void FolgeGeaendert(const NotifyCollectionChangedEventArgs& e);
    void SchreibeAnzeigeStellen();
    void PositionenGeaendert();

    DataGrid& grid_;
    std::vector<Masse> masse_; // by index
    double gesamt_ = 0;
    std::vector<int32_t> folge_;   // the index at each position …
    std::vector<int32_t> stellen_; // … and the reverse
    // By index, what columns have been told about their position; -1: nothing. It counts until they are laid
    // out, so that they may be told one after the other.
    std::vector<int32_t> gewuenschte_;
    mutable std::vector<Ref<DataGridColumn>> sichtbare_;
    mutable bool sichtbareGelten_ = false;
    bool schreibtStellen_ = false;
    int32_t stand_ = 0;
};

} // namespace Tervan::UI::Controls
