#include "ui/core/daten/BindingPath.h"

#include "ui/core/daten/IList.h"
#include "ui/core/daten/INotifyPropertyChanged.h"

namespace Tervan::UI::Bindung {

namespace {

/// Equal for equal subscriptions, so that what was added can be removed.
template <typename... Args>
struct Horcher {
    Ref<BindingPath::StufenAbo> Abo;
    void (*Rufe)(BindingPath::StufenAbo&, Args...);
    void operator()(Args... args) const { Rufe(*Abo, args...); }
    bool operator==(const Horcher&) const = default;
};

} // namespace

void BindingPath::StufenAbo::Haenge(Objekt* quelle) {
    if (!geaendert_)
        return;
    Schalte(false);
    quelle_ = quelle;
    Schalte(true);
}

void BindingPath::StufenAbo::Dispose() {
    Schalte(false);
    quelle_ = nullptr;
    geaendert_ = {};
}

void BindingPath::StufenAbo::Schalte(bool ein) {
    auto schalte = [ein](auto& ereignis, auto&& horcher) { ein ? ereignis += horcher : ereignis -= horcher; };
    const Ref<Objekt> quelle = quelle_.Hole();
    if (auto* liste = Als<IEnumerable>(quelle))
        schalte(liste->CollectionChanged,
                Horcher<IEnumerable&, const NotifyCollectionChangedEventArgs&>{
                    this, [](StufenAbo& abo, IEnumerable&, const NotifyCollectionChangedEventArgs&) {
                        abo.geaendert_();
                    }});
    else if (auto* daten = Als<INotifyPropertyChanged>(quelle))
        schalte(daten->PropertyChanged, Horcher<Objekt&, std::u16string_view>{
                                            this, [](StufenAbo& abo, Objekt&, std::u16string_view name) {
                                                if (name.empty() || name == abo.name_)
                                                    abo.geaendert_();
                                            }});
}

} // namespace Tervan::UI::Bindung
