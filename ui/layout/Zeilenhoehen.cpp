#include "ui/layout/Zeilenhoehen.h"

#include "basis/zahlen/Arithmetik.h"

namespace Tervan::UI::Layout {

namespace {

// Beyond these the store begins anew: what is on the screen is soon measured again.
constexpr size_t MaxAbweichungen = 1'000'000, MaxBereiche = 4096;

double PositivOder(double hoehe, double sonst) { return std::isfinite(hoehe) && hoehe > 0 ? hoehe : sonst; }

} // namespace

void Zeilenhoehen::SetAnzahl(int32_t anzahl) {
    anzahl = std::max(0, anzahl);
    if (std::exchange(anzahl_, anzahl) != anzahl)
        Leere();
}

void Zeilenhoehen::SetGrundhoehe(double hoehe) {
    hoehe = PositivOder(hoehe, 1);
    if (std::exchange(grundhoehe_, hoehe) != hoehe)
        Leere();
}

void Zeilenhoehen::Leere() {
    zeilen_.clear();
    abweichungen_.clear();
    summen_.assign(1, 0);
    gemessen_.clear();
    summe_ = 0;
    messungen_ = 0;
}

// Measured rows -----------------------------------------------------------------------------

void Zeilenhoehen::Setze(int32_t zeile, double hoehe) {
    if (zeile < 0 || zeile >= anzahl_)
        return;
    Merke(zeile);
    const double neu = PositivOder(hoehe, 0) - grundhoehe_;
    size_t stelle = Stelle(zeile);
    const bool bekannt = stelle < zeilen_.size() && zeilen_[stelle] == zeile;
    if (neu == (bekannt ? abweichungen_[stelle] : 0))
        return;
    if (!bekannt) {
        if (zeilen_.size() >= MaxAbweichungen) {
            Leere();
            Merke(zeile);
            stelle = 0;
        }
        zeilen_.insert(zeilen_.begin() + stelle, zeile);
        abweichungen_.insert(abweichungen_.begin() + stelle, neu);
        summe_ += neu;
    } else if (neu != 0) {
        summe_ += neu - std::exchange(abweichungen_[stelle], neu);
    } else {
        summe_ -= abweichungen_[stelle];
        zeilen_.erase(zeilen_.begin() + stelle);
        abweichungen_.erase(abweichungen_.begin() + stelle);
        if (zeilen_.empty())
            summe_ = 0; // and nothing left of rounding
    }
    summen_.resize(std::min(summen_.size(), stelle + 1));
}

void Zeilenhoehen::Merke(int32_t zeile) {
    // The first range that ends at the row or behind it.
    auto hier = std::lower_bound(gemessen_.begin(), gemessen_.end(), zeile,
                                 [](const Bereich& b, int32_t z) { return b.Ende < z; });
    if (hier != gemessen_.end() && hier->Anfang <= zeile && zeile < hier->Ende)
        return;
    messungen_++;
    const bool davor = hier != gemessen_.end() && hier->Ende == zeile;
    const auto danach = davor ? hier + 1 : hier;
    const bool dahinter = danach != gemessen_.end() && danach->Anfang == zeile + 1;
    if (davor && dahinter) {
        hier->Ende = danach->Ende;
        gemessen_.erase(danach);
    } else if (davor) {
        hier->Ende++;
    } else if (dahinter) {
        danach->Anfang--;
    } else if (gemessen_.size() < MaxBereiche) {
        gemessen_.insert(hier, {zeile, zeile + 1});
    } else {
        Leere();
        messungen_ = 1;
        gemessen_.push_back({zeile, zeile + 1});
    }
}

bool Zeilenhoehen::IstGemessen(int32_t zeile) const {
    const auto danach = std::upper_bound(gemessen_.begin(), gemessen_.end(), zeile,
                                         [](int32_t z, const Bereich& b) { return z < b.Ende; });
    return danach != gemessen_.end() && danach->Anfang <= zeile;
}

int32_t Zeilenhoehen::GemesseneVor(int32_t zeile) const {
    int32_t anzahl = 0;
    for (const auto& [anfang, ende] : gemessen_) {
        if (anfang >= zeile)
            break;
        anzahl += std::min(ende, zeile) - anfang;
    }
    return anzahl;
}

// Answers -----------------------------------------------------------------------------------

size_t Zeilenhoehen::Stelle(int32_t zeile) const {
    return std::lower_bound(zeilen_.begin(), zeilen_.end(), zeile) - zeilen_.begin();
}

double Zeilenhoehen::SummeVor(size_t stelle) const {
    while (summen_.size() <= stelle)
        summen_.push_back(summen_.back() + abweichungen_[summen_.size() - 1]);
    return summen_[stelle];
}

double Zeilenhoehen::Schaetzung() const {
    constexpr double Kleinste = 0.1; // behind hidden rows, others may follow that are seen
    return messungen_ > 0 ? std::max(grundhoehe_ + summe_ / messungen_, Kleinste) : grundhoehe_;
}

double Zeilenhoehen::Hoehe(int32_t zeile) const {
    const size_t stelle = Stelle(zeile);
    if (stelle < zeilen_.size() && zeilen_[stelle] == zeile)
        return grundhoehe_ + abweichungen_[stelle];
    return IstGemessen(zeile) ? grundhoehe_ : Schaetzung();
}

double Zeilenhoehen::Oben(int32_t zeile) const {
    zeile = Begrenze(zeile, 0, anzahl_);
    double y = zeile * grundhoehe_;
    if (summe_ != 0)
        y += (Schaetzung() - grundhoehe_) * (zeile - GemesseneVor(zeile));
    return std::min(y + SummeVor(Stelle(zeile)), 1e15);
}

int32_t Zeilenhoehen::IndexBei(double y) const {
    if (anzahl_ == 0)
        return -1;
    if (zeilen_.empty())
        return Begrenze(GanzInt(std::floor(y / grundhoehe_)), 0, anzahl_ - 1);
    int32_t unten = 0, oben = anzahl_ - 1;
    while (unten < oben) {
        const int32_t mitte = unten + (oben - unten + 1) / 2;
        if (Oben(mitte) <= y)
            unten = mitte;
        else
            oben = mitte - 1;
    }
    return unten;
}

} // namespace Tervan::UI::Layout
