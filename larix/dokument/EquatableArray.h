/*
 * Keeps a list behind a shared pointer to a constant vector, and an empty list as a null pointer.
 * Comparison, text and hash go through the elements by way of Gleich, WertText and Streuwert.
 */
#pragma once

#include "basis/objekte/Wert.h"

#include <memory>

namespace Tervan::UI::Larix {

/// An immutable list that is equal to another if their elements are. Copies share
/// the elements, so they cost nothing, nor does comparing them.
template <typename T>
class EquatableArray {
public:
    EquatableArray() = default;
    EquatableArray(std::vector<T> elemente) {
        // An empty vector isn't stored, since empty() asks only for the pointer.
        if (!elemente.empty())
            elemente_ = std::make_shared<const std::vector<T>>(std::move(elemente));
    }

    const T* begin() const { return elemente_ ? elemente_->data() : nullptr; }
    const T* end() const { return begin() + size(); }
    size_t size() const { return elemente_ ? elemente_->size() : 0; }
    bool empty() const { return !elemente_; }
    // The index must be below size(); an empty list has no vector to look into.
    const T& operator[](size_t i) const { return (*elemente_)[i]; }

    friend bool operator==(const EquatableArray& a, const EquatableArray& b) {
        // Shared elements, or two empty lists, are equal at once; else length and elements decide.
        return a.elemente_ == b.elemente_ || std::equal(a.begin(), a.end(), b.begin(), b.end(),
                                                        [](const T& x, const T& y) { return Gleich(x, y); });
    }
    std::u16string ToString() const {
        std::u16string text = u"[";
        for (const T& element : *this)
            text.append(text.size() > 1 ? u", " : u"").append(WertText(element));
        return text + u"]";
    }

private:
    std::shared_ptr<const std::vector<T>> elemente_;
};

} // namespace Tervan::UI::Larix

template <typename T>
struct std::hash<Tervan::UI::Larix::EquatableArray<T>> {
    size_t operator()(const Tervan::UI::Larix::EquatableArray<T>& liste) const {
        size_t h = 0;
        for (const T& element : liste)
            h = Tervan::Mische(h, Tervan::Streuwert(element));
        return h;
    }
};
