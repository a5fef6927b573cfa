/*
 * Subscriptions that report when a value behind one or several steps may have changed. A path is a
 * linked row of nodes: each listens to its own step and hangs the next node on the object read
 * there, so replacing an object in the middle rehangs the nodes behind it. A single step ends in a
 * handler on the source's own event.
 */
#include "ui/core/daten/BindingPath.h"

#include "ui/core/daten/IList.h"
#include "ui/core/daten/INotifyPropertyChanged.h"

namespace Tervan::UI::Bindung {

namespace {

/// Equal for equal subscriptions, so that what was added can be removed.
template <typename... Args>
struct Horcher {
    Ref<BindingPath::StufenAbo> Abo;
    // A plain function pointer, since the comparison below needs members that can be compared; a
    // std::function cannot be.
    void (*Rufe)(BindingPath::StufenAbo&, Args...);
    void operator()(Args... args) const { Rufe(*Abo, args...); }
    bool operator==(const Horcher&) const = default;
};

/// Listens to the first of some steps, and hangs the rest on the object to which that leads. The source owns
/// what it calls, and that never owns the first subscription: there is no circle.
class FolgenAbo final : public IUmhaengbaresAbo {
public:
    FolgenAbo(std::span<const BindingPath::Glied> glieder, Rueckruf<> geaendert)
        : erstes_(glieder[0]), geaendert_(std::move(geaendert)) {
        // Three steps give three nodes, each owning the next. `glieder` must not be empty, as its
        // first element is read above.
        if (glieder.size() > 1)
            rest_ = Neu<FolgenAbo>(glieder.subspan(1), geaendert_);
    }

    void Haenge(Objekt* quelle) override {
        if (!geaendert_)
            return;
        Loese();
        // Only the last node calls `geaendert_` directly; the others must first move their rest.
        if (quelle)
            abo_ = erstes_.Abonniere(*quelle, rest_ ? Rueckruf<>(Nachzieher(*quelle)) : geaendert_);
        // Null travels down the whole row, so each node behind lets go of its old object too.
        if (rest_)
            rest_->Haenge(quelle ? erstes_.Lies(*quelle).get() : nullptr);
    }
    void Dispose() override {
        Loese();
        if (rest_)
            rest_->Dispose();
        geaendert_ = {};
    }

private:
    void Loese() {
        if (abo_)
            std::exchange(abo_, nullptr)->Dispose();
    }
    std::function<void()> Nachzieher(Objekt& quelle) const {
        // Captures `rest_` and a weak source instead of `this`, or the source's handler would keep
        // this node or the source itself alive.
        return [quelle = Schwach(&quelle), rest = rest_, lies = erstes_.Lies, geaendert = geaendert_] {
            if (auto lebende = quelle.Hole())
                rest->Haenge(lies(*lebende).get());
            geaendert();
        };
    }

    const BindingPath::Glied erstes_;
    Rueckruf<> geaendert_; // empty once the subscription has ended
    Ref<FolgenAbo> rest_;
    Ref<Griff> abo_;
};

} // namespace

Ref<IUmhaengbaresAbo> BindingPath::NeuesAbo(std::span<const Glied> glieder, const Rueckruf<>& geaendert) {
    return Neu<FolgenAbo>(glieder, geaendert);
}

void BindingPath::StufenAbo::Haenge(Objekt* quelle) {
    if (!geaendert_)
        return;
    // Must run before `quelle_` changes, because Schalte finds the event to leave through it.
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
    // A collection is asked first, so one that also has PropertyChanged is heard only through its
    // items.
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
