#pragma once

#include "basis/zahlen/Decimal.h"
#include "ui/controls/tabelle/spalten/DataGridColumnCollection.h"
#include "ui/controls/tabellendaten/Spaltenfilter.h"

namespace Tervan::UI::Controls {

/// What the filters of all columns leave of the rows. Hidden columns filter, too.
///
/// Numbers, dates and times compare as such, everything else by the text that the cells show.
class Zeilenfilter {
public:
    explicit Zeilenfilter(const DataGridColumnCollection& spalten);

    bool IstLeer() const { return stufen_.empty(); }
    /// False also for rows that can't be read, if the application takes that failure.
    bool Zeigt(Objekt* item);

private:
    struct Stufe {
        Ref<DataGridColumn> Spalte;
        Spaltenfilter::Bedingung Bedingung;
        // What the value says:
        std::optional<double> Zahl;
        std::optional<Decimal> Dezimal; // the same with all its digits
        std::optional<DateTime> Zeit;
        std::optional<TimeOnly> Uhrzeit;
    };
    bool Erfuellt(const Stufe& stufe, Objekt* item);
    template <typename T>
    static int VergleicheZahl(T zahl, const Stufe& stufe);
    std::optional<int> Vergleiche(const Stufe& stufe, Objekt* item, std::u16string_view text) const;

    std::vector<Stufe> stufen_;
    std::u16string puffer_; // for the text of one cell after the other
};

} // namespace Tervan::UI::Controls
