#pragma once

#include "basis/objekte/Rueckruf.h"

#include <thread>
#include <unordered_map>
#include <vector>

namespace Tervan {

/// The handlers of an event, in the order of their subscription:
///
///     knopf.Click += {this, &Fenster::BeimKlick};
///
/// A raise calls the handlers that stood in the list when it began: whoever
/// changes it meanwhile changes a copy. Adding, removing and raising are safe from
/// any thread. Without handlers, an event is one empty pointer.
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
        Aendere([&](Liste& liste) { liste.handler.push_back(handler); });
    }
    /// Removes the last entry that equals the handler, if there is one.
    void operator-=(const Handler& handler) {
        Handler weg; // dies when the list is open again
        Aendere([&](Liste& liste) { liste.Entferne(handler, weg); });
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
                if (handler)
                    rufe(handler);
    }

private:
    /// Long lists keep the places of removed handlers for a while, and an index: thousands may come and go
    /// in any order.
    struct Liste final : Objekt {
        static constexpr size_t Lang = 32;

        std::vector<Handler> handler;
        size_t leere = 0;
        std::unordered_multimap<size_t, size_t> orte; // by hash, of the first so many
        size_t imIndex = 0;

        bool IstLeer() const { return leere == handler.size(); }
        void Entferne(const Handler& gesucht, Handler& weg) {
            const size_t i = handler.size() < Lang ? Suche(gesucht) : SucheImIndex(gesucht);
            if (i == handler.size())
                return;
            weg = std::move(handler[i]);
            if (++leere * 2 <= handler.size() && handler.size() >= Lang)
                return;
            std::erase_if(handler, [](const Handler& h) { return !h; });
            leere = imIndex = 0;
            orte.clear();
        }
        size_t Suche(const Handler& gesucht) const {
            for (size_t i = handler.size(); i-- > 0;)
                if (handler[i] == gesucht)
                    return i;
            return handler.size();
        }
        size_t SucheImIndex(const Handler& gesucht) {
            for (; imIndex < handler.size(); imIndex++)
                if (handler[imIndex])
                    orte.emplace(handler[imIndex].GetHashCode(), imIndex);
            auto [von, bis] = orte.equal_range(gesucht.GetHashCode());
            auto letzter = bis;
            for (auto i = von; i != bis; i++)
                if ((letzter == bis || i->second > letzter->second) && handler[i->second] == gesucht)
                    letzter = i;
            if (letzter == bis)
                return handler.size();
            const size_t ort = letzter->second;
            orte.erase(letzter);
            return ort;
        }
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
        while (!AendereHier(aendere)) {
            Ref<Liste> alt = Stand();
            Ref<Liste> neu = Neu<Liste>();
            if (alt)
                neu->handler = alt->handler, neu->leere = alt->leere;
            aendere(*neu);
            if (neu->IstLeer())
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
    /// Changes the list itself, if nobody else holds it. So n handlers cost n steps, not n copies.
    template <typename F>
    bool AendereHier(F&& aendere) {
        if (!*this)
            return false;
        Ref<Liste> leer; // dies when the list is open again
        uintptr_t stand = Schliesse();
        auto* liste = reinterpret_cast<Liste*>(stand);
        const bool hier = liste && Innen::IstEinzige(liste);
        try {
            if (hier)
                aendere(*liste);
        } catch (...) {
            liste_.store(stand, std::memory_order_release);
            throw;
        }
        if (hier && liste->IstLeer())
            leer = Ref<Liste>::Uebernimm(liste), stand = 0;
        liste_.store(stand, std::memory_order_release);
        return hier;
    }

    mutable std::atomic<uintptr_t> liste_ = 0;
};

} // namespace Tervan
