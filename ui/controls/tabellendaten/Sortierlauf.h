#pragma once

#include "basis/objekte/Objekt.h"

#include <memory>
#include <span>
#include <vector>

namespace Tervan::UI::Controls {

class Zellbindung;
namespace Zellwert {
class Reihe;
}

/// One sort after the other. The first comparison that fails ends its sort, and is told to the application.
class Sortierlauf {
public:
    Sortierlauf();
    ~Sortierlauf();

    void Beginne() { gescheitert_ = false; }
    bool IstGescheitert() const { return gescheitert_; }
    int Vergleiche(const Zellbindung& bindung, Objekt* a, Objekt* b);

    /// A sort of these rows, as long as it lives. Each value is read only once.
    class Bereich {
    public:
        Bereich(Sortierlauf& lauf, std::span<const Ref<Objekt>> zeilen);
        ~Bereich();
        Bereich(const Bereich&) = delete;
        /// The numbers of the rows that are compared next.
        void Waehle(int32_t a, int32_t b) { lauf_.a_ = size_t(a), lauf_.b_ = size_t(b); }
        /// The same rows have other numbers: `folge` tells the former ones.
        void StelleUm(std::span<const Ref<Objekt>> zeilen, std::span<const int32_t> folge);

    private:
        Sortierlauf& lauf_;
    };

private:
    struct Gelesene {
        const Zellbindung* Bindung;
        std::unique_ptr<Zellwert::Reihe> Reihe;
    };
    const Zellwert::Reihe& ReiheVon(const Zellbindung& bindung);

    bool gescheitert_ = false;
    std::span<const Ref<Objekt>> zeilen_;
    std::vector<Gelesene> gelesene_;
    size_t a_ = 0, b_ = 0;
};

} // namespace Tervan::UI::Controls
