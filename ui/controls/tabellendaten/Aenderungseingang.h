#pragma once

#include "ui/controls/tabellendaten/Zeilenquelle.h"

#include <mutex>

namespace Tervan::UI::Controls {

/// Changes of rows on their way to the thread that follows them. Any thread may hand them in.
class Aenderungseingang {
public:
    /// True for the first one since they were taken: somebody must be sent for them.
    bool Lege(const ZeilenAenderung& aenderung);
    /// All in their order. Of too many, only that everything is to be read again.
    std::vector<ZeilenAenderung> Nimm();

private:
    std::mutex schloss_;
    std::vector<ZeilenAenderung> aenderungen_;
};

} // namespace Tervan::UI::Controls
