#pragma once

#include "ui/core/daten/IList.h"

namespace Tervan::UI {

/// A list that tells of its changes, for programs to fill and controls to show:
///
///     auto obst = Neu<ObservableCollection>();
///     obst->Add(u"Apfel");
///     liste->SetItemsSource(obst);
///
/// Like everything that controls are made of, it belongs to the thread that made it.
class ObservableCollection : public IList {
    TERVAN_KLASSE(ObservableCollection, IList, u"Tervan.UI")

public:
    int32_t Count() const override { return int32_t(elemente_.size()); }
    Ref<Objekt> Item(int32_t index) const override;
    bool IsReadOnly() const override { return false; }
    void Insert(int32_t index, const Objektgabe& wert) override;
    void RemoveAt(int32_t index) override;
    void Clear() override;
    /// Puts another item in the place of one.
    void Replace(int32_t index, const Objektgabe& wert);
    void Move(int32_t alt, int32_t neu);

    /// Raised before each change, for those who have put off reading the items.
    Ereignis<> VorAenderung;

protected:
    void PruefeSchreiben() const override { PruefeZugriff(); }

    std::vector<Ref<Objekt>> elemente_;
};

} // namespace Tervan::UI
