#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <utility>
#include <vector>

namespace Tervan::UI::Media {

/// What a face knows of each of its glyphs, found out when somebody first asks. Any
/// number of threads may ask at once; nobody waits.
template <typename T>
class Glyphentafel {
public:
    explicit Glyphentafel(int glyphen) : seiten_(size_t(glyphen + Seitenlaenge - 1) / Seitenlaenge) {}
    Glyphentafel(const Glyphentafel&) = delete;
    Glyphentafel& operator=(const Glyphentafel&) = delete;
    ~Glyphentafel() {
        for (auto& seite : seiten_)
            if (std::unique_ptr<Seite> alte(seite.load()); alte)
                for (auto& platz : *alte)
                    delete platz.load();
    }

    /// `glyphe` must be one of the font's. Two threads may both run `baue`; one result is kept.
    template <typename F>
    const T& Hole(int glyphe, F&& baue) const {
        Seite& seite = Behalte(seiten_[size_t(glyphe) / Seitenlaenge], [] { return new Seite{}; });
        return Behalte(seite[size_t(glyphe) % Seitenlaenge], [&] { return new T(baue()); });
    }

private:
    static constexpr int Seitenlaenge = 64;
    using Seite = std::array<std::atomic<T*>, Seitenlaenge>;

    template <typename U, typename F>
    static U& Behalte(std::atomic<U*>& platz, F&& mache) {
        U* da = platz.load(std::memory_order_acquire);
        if (da) [[likely]]
            return *da;
        std::unique_ptr<U> neu(mache());
        return platz.compare_exchange_strong(da, neu.get(), std::memory_order_acq_rel) ? *neu.release() : *da;
    }

    mutable std::vector<std::atomic<Seite*>> seiten_;
};

} // namespace Tervan::UI::Media
