#pragma once

#include "basis/Rueckruf.h"

#include <thread>
#include <vector>

namespace Tervan {

/// The handlers of an event, in the order of their subscription:
///
///     knopf.Click += {this, &Fenster::BeimKlick};
///
/// The list is never changed, only replaced: a raise calls the handlers that
/// stood in it when it began. Adding, removing and raising are safe from any
/// thread. Without handlers, an event is one empty pointer.
template <typename... Args>
class Ereignis {
public:
    using Handler = Rueckruf<Args...>;

    Ereignis() = default;
    Ereignis(const Ereignis&) = delete;
    Ereignis& operator=(const Ereignis&) = delete;
    ~Ereignis() {
        if (uintptr_t liste = liste_.load(std::memory_order_relaxed))
            Innen::Lasse(reinterpret_cast<Liste*>(liste));
    }

    /// The same handler may stand in the list any number of times; an empty one adds nothing.
    void operator+=(Handler handler) {
        if (!handler)
            return;
        Aendere([&](std::vector<Handler>& neu) { neu.push_back(handler); });
    }
    /// Removes the last entry that equals the handler, if there is one.
    void operator-=(const Handler& handler) {
        Aendere([&](std::vector<Handler>& neu) {
            for (size_t i = neu.size(); i-- > 0;)
                if (neu[i] == handler) {
                    neu.erase(neu.begin() + i);
                    return;
                }
        });
    }

    explicit operator bool() const { return liste_.load(std::memory_order_relaxed) != 0; }

    /// Calls every handler. One that throws ends the raise.
    void operator()(Args... args) const {
        FuerJeden([&](const Handler& handler) { handler(args...); });
    }
    /// For raises with rules of their own about failures.
    template <typename F>
    void FuerJeden(F&& rufe) const {
        if (!*this)
            return;
        Lebensbereich bereich;
        if (Ref<Liste> liste = Stand())
            for (const Handler& handler : liste->handler)
                rufe(handler);
    }

private:
    struct Liste final : Objekt {
        std::vector<Handler> handler;
    };

    // The lowest bit of the pointer is its lock, held for a few instructions: taking a reference from a
    // pointer that another thread replaces needs both steps to be one.
    uintptr_t Schliesse() const {
        uintptr_t alt;
        while ((alt = liste_.fetch_or(1, std::memory_order_acquire)) & 1)
            std::this_thread::yield();
        return alt;
    }
    Ref<Liste> Stand() const {
        uintptr_t alt = Schliesse();
        Ref<Liste> liste(reinterpret_cast<Liste*>(alt));
        liste_.store(alt, std::memory_order_release);
        return liste;
    }
    template <typename F>
    void Aendere(F&& aendere) {
        for (;;) {
            Ref<Liste> alt = Stand();
            Ref<Liste> neu = Neu<Liste>();
            if (alt)
                neu->handler = alt->handler;
            aendere(neu->handler);
            if (neu->handler.empty())
                neu = nullptr;
            uintptr_t jetzt = Schliesse();
            if (jetzt == reinterpret_cast<uintptr_t>(alt.get())) {
                liste_.store(reinterpret_cast<uintptr_t>(neu.Gib()), std::memory_order_release);
                if (jetzt)
                    Innen::Lasse(alt.get());
                return;
            }
            liste_.store(jetzt, std::memory_order_release);
        }
    }

    mutable std::atomic<uintptr_t> liste_ = 0;
};

} // namespace Tervan
