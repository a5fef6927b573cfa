#pragma once

#include <cstdint>
#include <vector>

namespace Tervan::UI::Layout {

/// The heights of the rows of a long list of which only those are measured that
/// were shown. The others are taken to be as high as these on average. Keeps only
/// what differs from the common height, so it does not grow with the list.
class Zeilenhoehen {
public:
    int32_t Anzahl() const { return anzahl_; }
    /// Forgets everything measured when it changes.
    void SetAnzahl(int32_t anzahl);
    double Grundhoehe() const { return grundhoehe_; }
    /// Forgets everything measured when it changes.
    void SetGrundhoehe(double hoehe);

    /// A row was measured.
    void Setze(int32_t zeile, double hoehe);
    void Leere();

    double Hoehe(int32_t zeile) const;
    /// What is taken for a row that was never measured.
    double Schaetzung() const;
    /// Where a row begins; for Anzahl(), where the list ends.
    double Oben(int32_t zeile) const;
    /// The row at an offset, the first or last one for what lies outside; -1 in an empty list.
    int32_t IndexBei(double y) const;

private:
    struct Bereich {
        int32_t Anfang, Ende;
    };
    void Merke(int32_t zeile);
    bool IstGemessen(int32_t zeile) const;
    int32_t GemesseneVor(int32_t zeile) const;
    size_t Stelle(int32_t zeile) const;
    double SummeVor(size_t stelle) const;

    int32_t anzahl_ = 0;
    double grundhoehe_ = 1;
    std::vector<int32_t> zeilen_;           // those that differ from the common height, in order
    std::vector<double> abweichungen_;      // of the same rows
    double summe_ = 0;                      // of all that differs
    mutable std::vector<double> summen_{0}; // of the first 0, 1, 2 … as far as they were asked for
    std::vector<Bereich> gemessen_;         // in order, none touches another
    int32_t messungen_ = 0;                 // rows in them
};

} // namespace Tervan::UI::Layout
