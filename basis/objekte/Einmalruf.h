#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

namespace Tervan {

/// Something to be done once, or never: dropped uncalled, it only releases what
/// it holds. So, unlike std::function, it takes targets that cannot be copied.
/// Up to three pointers need no memory of their own.
class Einmalruf {
public:
    Einmalruf() = default;
    template <std::invocable F>
    requires(!std::same_as<std::remove_cvref_t<F>, Einmalruf>) Einmalruf(F&& ziel) {
        using Ziel = std::decay_t<F>;
        if constexpr (sizeof(Ziel) <= sizeof platz_ && alignof(Ziel) <= alignof(void*) &&
                      std::is_nothrow_move_constructible_v<Ziel>) {
            ::new (platz_) Ziel(std::forward<F>(ziel));
            art_ = &ArtVon<Ziel>;
        } else {
            ::new (platz_) Fern<Ziel>{std::make_unique<Ziel>(std::forward<F>(ziel))};
            art_ = &ArtVon<Fern<Ziel>>;
        }
    }
    Einmalruf(Einmalruf&& r) noexcept : art_(std::exchange(r.art_, nullptr)) {
        if (art_)
            art_->ziehUm(r.platz_, platz_);
    }
    Einmalruf& operator=(Einmalruf&& r) noexcept {
        if (this != &r) {
            this->~Einmalruf();
            ::new (this) Einmalruf(std::move(r));
        }
        return *this;
    }
    ~Einmalruf() {
        if (art_)
            art_->loesche(platz_);
    }

    explicit operator bool() const { return art_ != nullptr; }

    /// Afterwards the target is gone, also when it failed.
    void operator()() {
        Einmalruf laufend(std::move(*this));
        laufend.art_->rufe(laufend.platz_);
    }

private:
    template <typename Ziel>
    struct Fern {
        std::unique_ptr<Ziel> ziel;
        void operator()() { (*ziel)(); }
    };

    struct Art {
        void (*rufe)(void* platz);
        void (*ziehUm)(void* von, void* nach) noexcept;
        void (*loesche)(void* platz) noexcept;
    };
    template <typename Ziel>
    static constexpr Art ArtVon = {
        [](void* platz) { (*static_cast<Ziel*>(platz))(); },
        [](void* von, void* nach) noexcept {
            ::new (nach) Ziel(std::move(*static_cast<Ziel*>(von)));
            static_cast<Ziel*>(von)->~Ziel();
        },
        [](void* platz) noexcept { static_cast<Ziel*>(platz)->~Ziel(); },
    };

    const Art* art_ = nullptr;
    alignas(void*) std::byte platz_[3 * sizeof(void*)];
};

} // namespace Tervan
