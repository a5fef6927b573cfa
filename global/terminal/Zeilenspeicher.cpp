/*
 * Moves lines between the screens and the scrollback, where a line's number, verworfen_ plus its
 * index, outlives drops at the front. Lines are shared by reference count, so Tausche and
 * SetzeMasse put a new line or a copy in place of one that somebody else holds too.
 */
#include "global/terminal/Zeilenspeicher.h"

#include <algorithm>

namespace Tervan::Global::Terminal {
namespace {

bool IstGeteilt(const Ref<Zeile>& zeile) {
    return Innen::KopfVon(zeile.get()).stark.load(std::memory_order_acquire) != 1;
}

} // namespace

Zeilenspeicher::Zeilenspeicher(int spalten, int zeilen, int maxRueckblick)
    : spalten_(spalten), maxRueckblick_(std::max(maxRueckblick, 0)) {
    for (auto& schirm : schirme_)
        for (int i = 0; i < zeilen; i++)
            schirm.push_back(Neu<Zeile>(spalten));
}

void Zeilenspeicher::SetzeMaxRueckblick(int anzahl) {
    maxRueckblick_ = anzahl;
    Kuerze();
}

void Zeilenspeicher::HaengeAn(Ref<Zeile> zeile) {
    zeile->SetzeGanzeBreite(); // from now on it stays as it is
    rueckblick_.push_back(std::move(zeile));
    Kuerze();
}

Ref<Zeile> Zeilenspeicher::Tausche(Ref<Zeile> zeile) {
    if (maxRueckblick_ == 0)
        return zeile;
    Ref<Zeile> aelteste;
    // The extra reference keeps the oldest line alive while HaengeAn drops it. If it is then the
    // only one, the line is used again.
    if (RueckblickLaenge() == maxRueckblick_)
        aelteste = rueckblick_.front();
    HaengeAn(std::move(zeile));
    if (!aelteste || IstGeteilt(aelteste))
        return Neu<Zeile>(spalten_);
    // The scrollback kept the line at its whole width. Its old content is still in it.
    aelteste->SetzeBreite(spalten_);
    return aelteste;
}

/// Drops the lines before the number `ab` and those that are too many.
void Zeilenspeicher::Kuerze(int64_t ab) {
    for (; RueckblickLaenge() > maxRueckblick_ || (verworfen_ < ab && !rueckblick_.empty()); verworfen_++)
        rueckblick_.pop_front();
}

void Zeilenspeicher::LeereRueckblick() {
    verworfen_ += RueckblickLaenge();
    rueckblick_.clear();
}

void Zeilenspeicher::GleicheRueckblickAn(const Zeilenspeicher& vorbild) {
    // Both hold the same lines, but for some that one has dropped, taken back or got since.
    const int64_t anfang = std::max(verworfen_, vorbild.verworfen_);
    int64_t gleich = std::min(Ende(), vorbild.Ende());
    while (gleich > anfang && Nummer(gleich - 1) != vorbild.Nummer(gleich - 1))
        gleich--;
    if (gleich <= anfang) {
        rueckblick_.clear();
        gleich = verworfen_ = std::max(vorbild.verworfen_, vorbild.Ende() - maxRueckblick_);
    }
    rueckblick_.resize(gleich - verworfen_);
    for (; gleich < vorbild.Ende(); gleich++)
        rueckblick_.push_back(vorbild.Nummer(gleich));
    Kuerze(vorbild.verworfen_);
}

Zeilenspeicher::Verschiebung Zeilenspeicher::SetzeMasse(int spalten, int zeilen, int cursorzeile) {
    spalten_ = spalten;
    Zeilenfeld& haupt = schirme_[false];
    Verschiebung v{std::max(0, cursorzeile - (zeilen - 1)), 0};
    for (int i = 0; i < v.Hinaus; i++)
        HaengeAn(haupt[i]);
    haupt.erase(haupt.begin(), haupt.begin() + v.Hinaus);
    // The main screen has already lost v.Hinaus lines, so subtracting them again compares with the
    // old height; lines come back only when the screen grows.
    if (!alternativ_)
        v.Herein = std::clamp(zeilen - Zeilen() - v.Hinaus, 0, RueckblickLaenge());
    haupt.insert(haupt.begin(), rueckblick_.end() - v.Herein, rueckblick_.end());
    rueckblick_.resize(rueckblick_.size() - v.Herein);

    for (auto& schirm : schirme_) {
        schirm.resize(zeilen);
        for (auto& zeile : schirm) {
            // resize leaves null where rows are added. A shared line is copied, because its other
            // holders must not see the new width.
            if (!zeile || IstGeteilt(zeile)) {
                auto alte = std::exchange(zeile, Neu<Zeile>(spalten));
                if (alte)
                    zeile->GleicheAn(*alte);
            }
            zeile->SetzeBreite(spalten);
        }
    }
    for (auto& zeile : schirme_[true]) // full-screen programs draw anew, and not over what comes back
        zeile->VergissVerdecktes();
    return v;
}

} // namespace Tervan::Global::Terminal
