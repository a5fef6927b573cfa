#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <type_traits>
#include <utility>

namespace Tervan {

/// An array of fixed length for large plain data: pixels, samples, coefficients.
/// The system hands out its memory page by page as it is written, so a length
/// that a file merely claims costs next to nothing.
template <typename T>
class Feld {
    static_assert(std::is_trivially_copyable_v<T> && std::is_trivially_destructible_v<T>);

public:
    Feld() = default;
    /// The content is whatever the memory held.
    explicit Feld(size_t anzahl) : Feld(anzahl, false) {}
    static Feld Nullen(size_t anzahl) { return Feld(anzahl, true); }
    static Feld Kopie(std::span<const T> quelle) {
        Feld feld(quelle.size());
        std::copy(quelle.begin(), quelle.end(), feld.begin());
        return feld;
    }
    ~Feld();
    Feld(Feld&& f) noexcept
        : daten_(std::exchange(f.daten_, nullptr)), anzahl_(std::exchange(f.anzahl_, 0)) {}
    Feld& operator=(Feld&& f) noexcept {
        std::swap(daten_, f.daten_);
        std::swap(anzahl_, f.anzahl_);
        return *this;
    }

    T* data() { return daten_; }
    const T* data() const { return daten_; }
    size_t size() const { return anzahl_; }
    bool empty() const { return anzahl_ == 0; }
    T* begin() { return daten_; }
    T* end() { return daten_ + anzahl_; }
    const T* begin() const { return daten_; }
    const T* end() const { return daten_ + anzahl_; }
    T& operator[](size_t i) { return daten_[i]; }
    const T& operator[](size_t i) const { return daten_[i]; }

private:
    Feld(size_t anzahl, bool nullen);

    T* daten_ = nullptr;
    size_t anzahl_ = 0;
};

/// Like malloc, or calloc, but large blocks come in pages of 2 MB: touching many
/// small ones for the first time can take longer than the work on them. Raises an
/// OutOfMemoryException.
void* HoleGrossspeicher(size_t anzahl, size_t groesse, bool nullen);
void GibGrossspeicher(void* speicher, size_t bytes) noexcept;

template <typename T>
Feld<T>::Feld(size_t anzahl, bool nullen)
    : daten_(static_cast<T*>(HoleGrossspeicher(anzahl, sizeof(T), nullen))), anzahl_(anzahl) {}

template <typename T>
Feld<T>::~Feld() {
    GibGrossspeicher(daten_, anzahl_ * sizeof(T));
}

} // namespace Tervan
