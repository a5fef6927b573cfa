#pragma once

#include "global/terminal/Zeile.h"

#include <array>
#include <deque>

namespace Tervan::Global::Terminal {

/// The lines of a terminal: those of the main and of the alternate screen, and the scrollback, which holds
/// what has left the main screen at its top.
class Zeilenspeicher {
public:
    static constexpr int MaxSpalten = 2000;
    static constexpr int MaxZeilen = 1000;
    using Zeilenfeld = std::vector<Ref<Zeile>>;

    Zeilenspeicher(int spalten, int zeilen, int maxRueckblick);

    int Spalten() const { return spalten_; }
    int Zeilen() const { return static_cast<int>(schirme_[0].size()); }
    bool IstAlternativ() const { return alternativ_; }
    void SetzeAlternativ(bool alternativ) { alternativ_ = alternativ; }
    /// The lines of the current screen.
    const Zeilenfeld& Schirm() const { return schirme_[alternativ_]; }
    Zeilenfeld& Schirm() { return schirme_[alternativ_]; }
    std::array<Zeilenfeld, 2>& Schirme() { return schirme_; }

    /// The oldest first.
    const std::deque<Ref<Zeile>>& Rueckblick() const { return rueckblick_; }
    int RueckblickLaenge() const { return static_cast<int>(rueckblick_.size()); }
    int MaxRueckblick() const { return maxRueckblick_; }
    void SetzeMaxRueckblick(int anzahl);
    /// How many lines have ever been dropped at the front: with the index it numbers each line for good.
    int64_t Verworfen() const { return verworfen_; }
    /// The number of the line that will come in next.
    int64_t Ende() const { return verworfen_ + RueckblickLaenge(); }
    void HaengeAn(Ref<Zeile> zeile);
    /// The same, and gives a line for further use in exchange.
    Ref<Zeile> Tausche(Ref<Zeile> zeile);
    void LeereRueckblick();
    /// Takes over the scrollback of a store whose numbers this one follows. Lines are shared, not copied.
    void GleicheRueckblickAn(const Zeilenspeicher& vorbild);

    /// How many lines a new size has moved from the main screen to the scrollback, or back.
    struct Verschiebung {
        int Hinaus, Herein;
        int Zeile(int vorher) const { return vorher - Hinaus + Herein; }
    };
    /// The main screen keeps the row of its cursor, which stands in `cursorzeile`.
    Verschiebung SetzeMasse(int spalten, int zeilen, int cursorzeile);

private:
    void Kuerze(int64_t ab = 0);
    const Ref<Zeile>& Nummer(int64_t nummer) const { return rueckblick_[nummer - verworfen_]; }

    int spalten_;
    int maxRueckblick_;
    bool alternativ_ = false;
    std::array<Zeilenfeld, 2> schirme_;
    std::deque<Ref<Zeile>> rueckblick_;
    int64_t verworfen_ = 0;
};

} // namespace Tervan::Global::Terminal
