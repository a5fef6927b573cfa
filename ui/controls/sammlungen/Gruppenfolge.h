#pragma once

#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

/// The groups of a collection view in one row: of each, its head, its items and, if wanted, its foot. It
/// follows the source and the groups, which are sequences themselves.
class Gruppenfolge final : public IList {
    TERVAN_KLASSE(Gruppenfolge, IList, u"Tervan.UI.Controls")

public:
    Gruppenfolge(Ref<IEnumerable> quelle, bool mitFuss) : quelle_(std::move(quelle)), mitFuss_(mitFuss) {}
    ~Gruppenfolge() override;
    int32_t Count() const override { return int32_t(elemente_.size()); }
    Ref<Objekt> Item(int32_t index) const override;

protected:
    void Aufbau() override;

private:
    using Args = NotifyCollectionChangedEventArgs;
    struct Gruppe {
        Ref<IEnumerable> Elemente; // null for what has none
        int32_t Laenge;            // with head and foot
    };

    void LiesNeu();
    Gruppe Lies(const Ref<Objekt>& gruppe, std::vector<Ref<Objekt>>& ziel);
    int32_t Anfang(size_t gruppe) const;
    void Ersetze(int32_t ab, size_t weg, const std::vector<Ref<Objekt>>& neue);
    void Tausche(int32_t ab, size_t weg, const std::vector<Ref<Objekt>>& neue);
    void QuelleGeaendert(IEnumerable&, const Args& e);
    void GruppeGeaendert(IEnumerable& elemente, const Args& e);

    const Ref<IEnumerable> quelle_;
    const bool mitFuss_;
    std::vector<Gruppe> gruppen_;
    std::vector<Ref<Objekt>> elemente_;
    Rueckruf<IEnumerable&, const Args&> quellenhorcher_, gruppenhorcher_;
};

} // namespace Tervan::UI::Controls
