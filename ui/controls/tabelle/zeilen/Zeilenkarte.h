#pragma once

#include "ui/controls/tabellendaten/Bereichsauswahl.h"
#include "ui/layout/Zeilenhoehen.h"

namespace Tervan::UI::Controls {

/// Where the rows of a table stand. Some may be hidden, as those of collapsed groups: they have no height,
/// and take no time either, however many there are. The others take places, one after the other.
class Zeilenkarte {
public:
    /// Forgets everything measured when it changes.
    void SetAnzahl(int32_t zeilen);
    int32_t Anzahl() const { return anzahl_; }
    void SetGrundhoehe(double hoehe) { hoehen_.SetGrundhoehe(hoehe); }
    /// In order; the first row is none of them. Forgets everything measured.
    void Verdecke(std::span<const Zeilenbereich> zeilen);

    /// A row was measured.
    void Setze(int32_t zeile, double hoehe);
    void Leere() { hoehen_.Leere(); }

    /// For Anzahl(), where the last row ends.
    double Oben(int32_t zeile) const;
    double Hoehe(int32_t zeile) const { return IstVerdeckt(zeile) ? 0 : hoehen_.Hoehe(Platz(zeile)); }
    double Gesamthoehe() const { return hoehen_.Oben(hoehen_.Anzahl()); }
    /// The row at an offset, the first or last one for what lies outside; -1 without rows.
    int32_t IndexBei(double y) const;

    int32_t Plaetze() const { return hoehen_.Anzahl(); }
    /// Of a hidden row, that of the last one shown before it.
    int32_t Platz(int32_t zeile) const;
    int32_t Zeile(int32_t platz) const;
    bool IstVerdeckt(int32_t zeile) const { return Zeile(Platz(zeile)) != zeile; }

private:
    struct Falte {
        int32_t Von, Bis;
        int32_t Platz; // of the row behind it
    };
    const Falte* Letzte(int32_t bis, int32_t Falte::*feld) const;

    Layout::Zeilenhoehen hoehen_; // by place
    std::vector<Falte> falten_;
    int32_t anzahl_ = 0, verdeckte_ = 0;
};

} // namespace Tervan::UI::Controls
