#pragma once

#include "basis/objekte/Wert.h"
#include "ui/core/daten/IList.h"

#include <functional>
#include <optional>
#include <unordered_map>

namespace Tervan::UI::Controls {

/// Items with the same key, under a header.
struct ListViewGruppe {
    Ref<Objekt> Schluessel;
    std::u16string Text;
    int32_t Start = 0, Anzahl = 0; // among the displayed items
    TERVAN_VERBUND(ListViewGruppe, Schluessel, Text, Start, Anzahl)
    /// The header tells it, too.
    void SetzeAnzahl(int32_t anzahl);
};

/// Items group by group. The groups have the order of the first item of each.
class Elementgruppen final : public IList {
    TERVAN_KLASSE(Elementgruppen, IList, u"Tervan.UI.Controls")

public:
    Elementgruppen() = default;
    Elementgruppen(const IList& elemente, const std::function<Ref<Objekt>(const Ref<Objekt>&)>& schluessel);

    const std::vector<ListViewGruppe>& Gruppen() const { return gruppen_; }
    int32_t Count() const override { return anzahl_; }
    Ref<Objekt> Item(int32_t index) const override;

    // One of the items that were grouped comes or goes; `index` counts them in their own order. They answer
    // where it stands here, or stood; nothing when a group has gone to another place.

    std::optional<int32_t> Fuege(int32_t index, const Ref<Objekt>& element, const Ref<Objekt>& schluessel);
    std::optional<int32_t> Entferne(int32_t index);

private:
    size_t Gruppe(const Ref<Objekt>& schluessel);
    int32_t PlatzInGruppe(int32_t index, size_t gruppe) const;
    size_t GruppenVor(int32_t index) const;
    void Ruecke(size_t gruppe, size_t ziel);
    void Zaehle(size_t gruppe, int32_t um);

    std::vector<ListViewGruppe> gruppen_;
    std::vector<uint32_t> gruppeVon_;                                    // of each item, in their own order
    std::vector<std::vector<Ref<Objekt>>> elemente_;                     // of each group
    std::unordered_map<Ref<Objekt>, size_t, WertHash, WertGleich> orte_; // of groups, by key
    int32_t anzahl_ = 0;
};

} // namespace Tervan::UI::Controls
