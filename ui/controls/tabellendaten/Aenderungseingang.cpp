/*
 * Collects row changes under a lock until the thread that follows them takes all at once.
 */
#include "ui/controls/tabellendaten/Aenderungseingang.h"

namespace Tervan::UI::Controls {

bool Aenderungseingang::Lege(const ZeilenAenderung& aenderung) {
    constexpr size_t hoechstens = 1000;
    std::lock_guard zu(schloss_);
    const bool erste = aenderungen_.empty();
    // One default entry replaces the full list; erste stays false, as somebody was already sent.
    if (aenderungen_.size() == hoechstens)
        aenderungen_.assign(1, {});
    else
        aenderungen_.push_back(aenderung);
    return erste;
}

std::vector<ZeilenAenderung> Aenderungseingang::Nimm() {
    std::lock_guard zu(schloss_);
    return std::exchange(aenderungen_, {});
}

} // namespace Tervan::UI::Controls
