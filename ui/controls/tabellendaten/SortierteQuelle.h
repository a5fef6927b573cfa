#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/aufgaben/SynchronizationContext.h"
#include "ui/controls/tabellendaten/Aenderungseingang.h"

#include <optional>
#include <span>

namespace Tervan::UI::Controls {

/// Rows of another source, sorted and filtered. The items stay where they are; only their order is kept here.
/// Sources of more than MaxZeilen are shown as they are.
class SortierteQuelle final : public Zeilenquelle {
    TERVAN_KLASSE(SortierteQuelle, Zeilenquelle, u"Tervan.UI.Controls")

public:
    using Vergleich = std::function<int(Objekt*, Objekt*)>;
    using Filter = std::function<bool(Objekt*)>;
    /// For each row of one order its index in the other; -1 for one that is filtered out. Null: rows stand
    /// where they stand.
    using Folge = std::shared_ptr<const std::vector<int32_t>>;

    /// Without a comparison the rows keep their order, without a filter all stay. `lauf` stops a sort in
    /// which a comparison failed.
    SortierteQuelle(Ref<Zeilenquelle> basis, Vergleich vergleich, Filter filter, Sortierlauf* lauf);

    const Ref<Zeilenquelle>& Basis() const { return basis_; }
    int32_t Anzahl() const override;
    Zeile Zustand(int32_t position) const override;
    void Fordere(int32_t von, int32_t anzahl) override;
    void Trenne() override;
    /// Changes of the base that wait take effect: those told on other threads, or by rows while they were
    /// read.
    void VerarbeiteEingang();

    /// From here to the base, and back.
    const Folge& Positionen() const { return positionen_; }
    const Folge& Umkehrung() const { return umkehrung_; }
    /// The base index of a position in an order of before; -1 for none.
    int32_t Bilde(const Folge& positionen, int32_t position) const;

    /// While a change is told: the order before it, and what happened to the base since then.
    struct Vorher {
        Folge Positionen;
        std::vector<ZeilenAenderung> Aenderungen;
    };
    const std::optional<Vorher>& WaehrendAenderung() const { return vorher_; }

    /// The order of some rows. Equal ones stay as they are, and so do those that are left when a comparison
    /// fails.
    static std::vector<int32_t> Sortiere(std::vector<Ref<Objekt>> zeilen, const Vergleich& vergleich,
                                         Sortierlauf* lauf);

    static constexpr int32_t MaxZeilen = 10'000'000;

protected:
    void Aufbau() override;

private:
    void BasisGeaendert(const ZeilenAenderung& aenderung);
    void Ordne();
    void OrdneAlle();

    const Ref<Zeilenquelle> basis_;
    const Vergleich vergleich_;
    const Filter filter_;
    Sortierlauf* const lauf_;
    Folge positionen_, umkehrung_;
    std::optional<Vorher> vorher_;
    Aenderungseingang eingang_;
    bool ordnet_ = false;
    const int32_t faden_ = FadenId();
    const std::shared_ptr<SynchronizationContext> heimweg_; // for sources that report on another thread
};

} // namespace Tervan::UI::Controls
