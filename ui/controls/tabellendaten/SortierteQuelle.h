#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/aufgaben/SynchronizationContext.h"
#include "ui/controls/tabellendaten/Aenderungseingang.h"

#include <span>

namespace Tervan::UI::Controls {

/// Rows of another source, sorted and filtered. The items stay where they are; only their order is kept here.
/// A row that comes, goes or moves alone takes its place among the others, which keep theirs.
/// Sources of more than MaxZeilen are shown as they are.
class SortierteQuelle final : public Zeilenquelle {
    TERVAN_KLASSE(SortierteQuelle, Zeilenquelle, u"Tervan.UI.Controls")

public:
    using Vergleich = std::function<int(Objekt*, Objekt*)>;
    using Filter = std::function<bool(Objekt*)>;

    /// Without a comparison the rows keep their order, without a filter all stay. `lauf` stops a sort in
    /// which a comparison failed.
    SortierteQuelle(Ref<Zeilenquelle> basis, Vergleich vergleich, Filter filter, Sortierlauf* lauf);

    const Ref<Zeilenquelle>& Basis() const { return basis_; }
    int32_t Anzahl() const override;
    Zeile Zustand(int32_t position) const override;
    void Fordere(int32_t von, int32_t anzahl) override;
    void Trenne() override;
    Zeilenverbleib Verbleib() const override;
    /// Changes of the base that wait take effect: those told on other threads, or by rows while they were
    /// read.
    void VerarbeiteEingang();

    /// Values of rows have changed, of which the base doesn't tell: the next change orders them all.
    void WerteGeaendert() { veraltet_ = true; }

    /// False while the base is too long to be ordered.
    bool IstGeordnet() const { return !zuLang_; }
    /// Goes up whenever rows take other places.
    int32_t Stand() const { return stand_; }
    /// From here to the base, and back; -1 for none.
    int32_t Basisort(int32_t position) const;
    int32_t Position(int32_t basisort) const;

    /// The order of some rows. Equal ones stay as they are, and so do those that are left when a comparison
    /// fails; then `ganz` is false.
    static std::vector<int32_t> Sortiere(std::vector<Ref<Objekt>> zeilen, const Vergleich& vergleich,
                                         Sortierlauf* lauf, bool* ganz = nullptr);

    static constexpr int32_t MaxZeilen = 10'000'000;

protected:
    void Aufbau() override;

private:
    struct Vorher {
        std::vector<int32_t> Positionen;
        std::vector<Zeilenverbleib> Schritte; // of the base since then; the last one may be empty: unknown
    };

    void BasisGeaendert(const ZeilenAenderung& aenderung);
    bool Reihe(const ZeilenAenderung& aenderung);
    bool ReiheUm(const ZeilenAenderung& aenderung);
    int32_t Entnimm(int32_t basisort);
    void Ruecke(int32_t abBasisort, int32_t um);
    std::optional<int32_t> Platz(int32_t basisort) const;
    void FuegeEin(int32_t position, int32_t basisort);
    void OrdneNach(std::span<const ZeilenAenderung> aenderungen, const Zeilenverbleib& verbleib);
    void Ordne();
    bool OrdneAlle();

    const Ref<Zeilenquelle> basis_;
    const Vergleich vergleich_;
    const Filter filter_;
    Sortierlauf* const lauf_;
    std::vector<int32_t> positionen_;        // in the base
    mutable std::vector<int32_t> umkehrung_; // empty until somebody asks
    int32_t basisanzahl_ = 0, stand_ = 0;
    bool zuLang_ = false;
    bool veraltet_ = false;                // rows may stand in wrong places
    std::shared_ptr<const Vorher> vorher_; // while that is told
    Aenderungseingang eingang_;
    bool ordnet_ = false;
    const int32_t faden_ = FadenId();
    const std::shared_ptr<SynchronizationContext> heimweg_; // for sources that report on another thread
};

} // namespace Tervan::UI::Controls
