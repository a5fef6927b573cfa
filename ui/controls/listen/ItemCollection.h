#pragma once

#include "ui/core/daten/ObservableCollection.h"

namespace Tervan {
class SynchronizationContext;
}

namespace Tervan::UI::Controls {

/// What an items control shows: items of its own, or those of a source, which can
/// then only be read here. A source that is a list is read live, any other one is
/// copied and the copy kept up to date.
class ItemCollection final : public ObservableCollection {
    TERVAN_KLASSE(ItemCollection, ObservableCollection, u"Tervan.UI.Controls")

public:
    ~ItemCollection() override;

    int32_t Count() const override;
    Ref<Objekt> Item(int32_t index) const override;
    int32_t IndexOf(const Objektgabe& wert) const override;
    bool IsReadOnly() const override { return bool(quelle_); }

    /// With null, the items are the control's own again.
    void SetzeQuelle(Ref<IEnumerable> quelle);
    /// Fails where SetzeQuelle would, which takes no source while there are items of the control's own.
    void PruefeQuelle(const IEnumerable* quelle) const;
    /// Reads the source again.
    void Neuaufbau();

    /// Of a source that is no list, no more is copied.
    static constexpr int32_t MaxKopie = 10'000'000;

protected:
    void PruefeSchreiben() const override;

private:
    using Args = NotifyCollectionChangedEventArgs;
    void LiesNeu();
    void Kopiere();
    bool Uebernimm(const Args& e);
    void QuelleGeaendert(IEnumerable& quelle, const Args& e);
    void FremdGemeldet();

    Ref<IEnumerable> quelle_; // null: elemente_ are the control's own; else a copy of it, if it needs one
    IList* liste_ = nullptr;  // the source, if it is read live
    Rueckruf<IEnumerable&, const Args&> horcher_;
    // The way back to this thread, for sources that report on another one.
    std::atomic<std::shared_ptr<SynchronizationContext>> heimweg_;
};

} // namespace Tervan::UI::Controls
