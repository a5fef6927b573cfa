#pragma once

namespace Tervan {
class Objekt;
}

namespace Tervan::UI::Controls {

class Zellbindung;

/// One sort after the other. The first comparison that fails ends its sort, and is told to the application.
class Sortierlauf {
public:
    void Beginne() { gescheitert_ = false; }
    bool IstGescheitert() const { return gescheitert_; }
    int Vergleiche(const Zellbindung& bindung, Objekt* a, Objekt* b);

private:
    bool gescheitert_ = false;
};

} // namespace Tervan::UI::Controls
