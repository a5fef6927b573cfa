#pragma once

#include "ui/controls/baeume/Baumdaten.h"
#include "ui/controls/tabellendaten/Zeilenquelle.h"

#include <unordered_map>
#include <unordered_set>

namespace Tervan::UI::Controls {

/// The rows of a tree table: the roots, and below each expanded node its children. It watches the nodes that
/// it shows, and tells of each change once. A node may stand in several places.
class Baumfolge final : public IList, public IUmstellbar {
    TERVAN_KLASSE(Baumfolge, IList, u"Tervan.UI.Controls")

public:
    using Knotenliste = std::vector<Ref<Objekt>>;
    ~Baumfolge() override;

    struct Zeile {
        Ref<Objekt> Knoten;
        int32_t Tiefe; // 0 for roots
        bool Offen;    // its children are shown
    };
    int32_t Count() const override { return int32_t(zeilen_.size()); }
    Ref<Objekt> Item(int32_t index) const override { return An(index).Knoten; }
    /// By identity.
    int32_t IndexOf(const Objektgabe& knoten) const override;
    const Zeile& An(int32_t index) const;
    /// The row of the parent, or -1.
    int32_t ElternZeile(int32_t index) const;
    /// By identity; of a node that stands in several places, the first one counts.
    Zeilenverbleib Verbleib() const override;

    // The data. What fails is reported once for each node, and counts as nothing there.

    Ref<Baumdaten> Baum;
    /// Brings the children of a node, or the roots, into their order. Without it, they have that of the data.
    std::function<void(Knotenliste&)> Ordne;
    /// The same for two of them: below 0 when the first one comes first.
    std::function<int(Objekt*, Objekt*)> Vergleiche;
    bool IstOffen(const Ref<Objekt>& knoten) const;
    bool HatKinder(const Ref<Objekt>& knoten) const;

    void Lies(Ref<IEnumerable> wurzeln);
    void LiesNeu();
    void Klappe(const Ref<Objekt>& knoten, bool offen);
    /// With everything below it.
    void KlappeGanzAuf(const Ref<Objekt>& knoten);

    /// Nodes on this level are never expanded.
    static constexpr int32_t TiefsteStufe = 256;
    /// Nodes that refer to each other can stand in more places than anybody counts.
    static constexpr size_t MaxZeilen = 10'000'000;

protected:
    void PruefeSchreiben() const override;

private:
    class Abo;

    template <typename F>
    auto Versuche(const Ref<Objekt>& knoten, F&& lies) const -> decltype(lies());
    Knotenliste Kinder(const Ref<Objekt>& knoten) const;
    void SetzeOffen(const Ref<Objekt>& knoten, bool offen);
    void OeffneAlle(const Ref<Objekt>& knoten);

    template <typename F>
    void Lesend(F&& schritt);
    std::vector<Zeile> LiesZeilen();
    void Sammle(const Ref<Objekt>& knoten, Knotenliste& pfad, std::vector<Zeile>& ziel);
    int32_t Ende(int32_t index) const;
    Knotenliste Pfad(int32_t index) const;
    void Erneuere(int32_t index);
    std::optional<std::pair<int32_t, int32_t>> FindeGeordnete(int32_t ab, int32_t ende, const IList& kinder,
                                                              const NotifyCollectionChangedEventArgs& e);
    bool Folge(int32_t oben, const IList& kinder, const NotifyCollectionChangedEventArgs& e);
    void Tausche(int32_t ab, int32_t bis, std::vector<Zeile> neue);
    void MeldeUmstellung(int32_t ab, std::vector<Zeile> alte, size_t neue);
    template <typename F>
    void FuerZeilenVon(const Ref<Objekt>& knoten, F&& schritt);
    void Aktualisiere(const Ref<Objekt>& knoten);
    void WurzelnGeaendert(IEnumerable& wurzeln, const NotifyCollectionChangedEventArgs& e);

    void Beobachte(const Ref<Objekt>& knoten);
    void Vergiss(const Ref<Objekt>& knoten);

    std::vector<Zeile> zeilen_;
    struct Umstellung { // while it is told
        int32_t Ab;
        std::vector<Zeile> Alte;
        size_t Neue;
    };
    std::shared_ptr<const Umstellung> umstellung_;
    Ref<IEnumerable> wurzeln_;
    std::unordered_set<Ref<Objekt>> offene_;            // of which the data don't know that
    mutable std::unordered_set<Ref<Objekt>> gemeldete_; // whose failures are known
    std::unordered_map<Ref<Objekt>, Ref<Abo>> abos_;
    bool schreibt_ = false; // what the data report of an expanded node now is no news
    bool liest_ = false;    // what they report now comes too early:
    bool veraltet_ = false; // all is read anew afterwards
};

} // namespace Tervan::UI::Controls
