#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Objekt.h"

#include <functional>

namespace Tervan::UI::Controls {

/// The parts of a ribbon, of a tab or of a group, in their order. The owner hears what comes and goes.
template <typename T>
class RibbonCollection {
public:
    using Teilruf = std::function<void(T&)>;
    /// `nimm` may refuse a part; `geaendert` follows each change.
    RibbonCollection(Teilruf nimm, Teilruf lass, std::function<void()> geaendert)
        : nimm_(std::move(nimm)), lass_(std::move(lass)), geaendert_(std::move(geaendert)) {}
    RibbonCollection(const RibbonCollection&) = delete;

    size_t Count() const { return teile_.size(); }
    T& operator[](size_t index) const { return *teile_.at(index); }
    auto begin() const { return teile_.begin(); }
    auto end() const { return teile_.end(); }
    /// For loops whose steps others hear of: they may change the collection.
    std::vector<Ref<T>> Stand() const { return teile_; }

    void Add(const Ref<T>& item) { Insert(Count(), item); }
    void Insert(size_t index, const Ref<T>& item) {
        if (!item)
            throw ArgumentNullException(u"item");
        if (index > Count())
            throw ArgumentOutOfRangeException(u"index");
        if (std::find(begin(), end(), item) != end())
            throw InvalidOperationException(u"Der Eintrag steht schon in der Liste.");
        Lebensbereich leben;
        nimm_(*item);
        teile_.insert(teile_.begin() + ptrdiff_t(index), item);
        geaendert_();
    }
    void RemoveAt(size_t index) {
        Lebensbereich leben;
        const Ref<T> teil = teile_.at(index);
        teile_.erase(teile_.begin() + ptrdiff_t(index));
        lass_(*teil);
        geaendert_();
    }
    void Clear() {
        Lebensbereich leben;
        for (const Ref<T>& teil : std::exchange(teile_, {}))
            lass_(*teil);
        geaendert_();
    }

private:
    const Teilruf nimm_, lass_;
    const std::function<void()> geaendert_;
    std::vector<Ref<T>> teile_;
};

} // namespace Tervan::UI::Controls
