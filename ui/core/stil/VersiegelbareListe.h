/*
 * A vector that can be changed until it is sealed, and read before and after. A change checks its
 * arguments first and the seal second, and touches the vector only then, so a refused call leaves
 * the list as it was. Nothing here opens a seal again.
 */
#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Wert.h"

#include <atomic>

namespace Tervan::UI {

class Versiegelbar {
public:
    /// From now on, every change fails.
    void Versiegle() { versiegelt_.store(true, std::memory_order_relaxed); }

protected:
    void PruefeOffen() const {
        if (versiegelt_.load(std::memory_order_relaxed))
            throw InvalidOperationException(
                u"Ein angewendeter Style ist versiegelt und kann nicht mehr geändert werden.");
    }

private:
    // Relaxed order is enough for the flag itself, but it orders no other memory: it doesn't
    // publish the list to another thread.
    std::atomic<bool> versiegelt_ = false;
};

/// What styles and triggers are made of: a list that is closed for good with its first use.
template <typename T>
class VersiegelbareListe : public Versiegelbar {
public:
    size_t Count() const { return liste_.size(); }
    const T& operator[](size_t index) const { return liste_[index]; }
    auto begin() const { return liste_.begin(); }
    auto end() const { return liste_.end(); }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void Insert(size_t index, T item) {
        if constexpr (IstRef<T>)
            if (!item)
                throw ArgumentNullException(u"item");
        // An index equal to Count() is valid and appends, which Add relies on.
        if (index > Count())
            throw ArgumentOutOfRangeException(u"index");
        PruefeOffen();
        liste_.insert(liste_.begin() + index, std::move(item));
    }
    void RemoveAt(size_t index) {
        if (index >= Count())
            throw ArgumentOutOfRangeException(u"index");
        PruefeOffen();
        liste_.erase(liste_.begin() + index);
    }
    void Clear() {
        PruefeOffen();
        liste_.clear();
    }

private:
    std::vector<T> liste_;
};

} // namespace Tervan::UI
