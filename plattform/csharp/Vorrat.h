/*
 * Hands out memory from one growing buffer and gives it back as a whole when the Vorrat dies. Each
 * request goes through Nimm, which reports the size to Aufwand before allocating.
 */
#pragma once

#include "plattform/csharp/Aufwand.h"

#include <memory_resource>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Tervan::CSharp {

/// Memory for many small plain things that live and die together.
class Vorrat {
public:
    explicit Vorrat(size_t anfang = 1024) : speicher_(anfang) {}

    template <typename T, typename... Args>
    T* Neu(Args&&... args) {
        // Nobody runs destructors on what lies here, so a T that owned something would never
        // release it.
        static_assert(std::is_trivially_destructible_v<T>);
        return new (Nimm(sizeof(T), alignof(T))) T{std::forward<Args>(args)...};
    }
    template <typename T>
    std::span<const T> Kopie(const std::vector<T>& quelle) {
        static_assert(std::is_trivially_copyable_v<T>);
        if (quelle.empty())
            return {};
        T* ziel = static_cast<T*>(Nimm(sizeof(T) * quelle.size(), alignof(T)));
        std::uninitialized_copy(quelle.begin(), quelle.end(), ziel);
        return {ziel, quelle.size()};
    }
    std::u16string_view Text(std::u16string_view quelle) {
        // Room for one unit more than the text, so that even an empty text asks for 2 bytes. The
        // returned view leaves that unit out.
        auto* ziel = static_cast<char16_t*>(Nimm(quelle.size() * 2 + 2, 2));
        std::uninitialized_copy(quelle.begin(), quelle.end(), ziel);
        return {ziel, quelle.size()};
    }

private:
    void* Nimm(size_t bytes, size_t ausrichtung) {
        Aufwand::Zaehle(bytes);
        return speicher_.allocate(bytes, ausrichtung);
    }

    std::pmr::monotonic_buffer_resource speicher_;
};

} // namespace Tervan::CSharp
