/*
 * Follows line numbers through a list of edits, in both directions. Nimm appends a step or merges
 * it with the last one; Jetzt applies the steps from oldest to newest, and Damals applies their
 * reversals from newest to oldest. Both stop at the first step that leaves the line without a
 * counterpart.
 */
#include "app/debuggen/Zeilenverlauf.h"

#include <algorithm>

namespace Tervan::Studio {

std::optional<int32_t> Zeilenschritt::Danach(int32_t zeile) const {
    if (zeile < Ab || (Bis > 0 && zeile >= Bis))
        return zeile;
    if (Bis > 0)
        return zeile < Mitte ? zeile + Bis - Mitte : zeile - (Mitte - Ab);
    return zeile + Delta < Ab ? std::nullopt : std::optional(zeile + Delta);
}

Zeilenschritt Zeilenschritt::Umkehrung() const { return {Ab, -Delta, Bis > 0 ? Ab + Bis - Mitte : 0, Bis}; }

/// What is typed and deleted within new lines is one step, and what is taken back is none.
void Zeilenverlauf::Nimm(const Zeilenschritt& schritt) {
    if (!schritte_.empty()) {
        Zeilenschritt& letzter = schritte_.back();
        // Three lines added at 5, then one deleted at 6, leave one step of two lines.
        const bool inNeuen = letzter.Delta > 0 && schritt.Bis == 0 && schritt.Ab >= letzter.Ab &&
                             schritt.Ab + std::max(-schritt.Delta, 0) <= letzter.Ab + letzter.Delta;
        if (inNeuen)
            letzter.Delta += schritt.Delta;
        if (inNeuen ? letzter.Delta == 0 : letzter == schritt.Umkehrung())
            return schritte_.pop_back();
        if (inNeuen)
            return;
    }
    schritte_.push_back(schritt);
}

std::optional<int32_t> Zeilenverlauf::Damals(int32_t zeile) const {
    std::optional<int32_t> damals = zeile;
    for (size_t i = schritte_.size(); i > 0 && damals; i--)
        damals = schritte_[i - 1].Umkehrung().Danach(*damals);
    return damals;
}

std::optional<int32_t> Zeilenverlauf::Jetzt(int32_t zeile) const {
    std::optional<int32_t> jetzt = zeile;
    for (size_t i = 0; i < schritte_.size() && jetzt; i++)
        jetzt = schritte_[i].Danach(*jetzt);
    return jetzt;
}

} // namespace Tervan::Studio
