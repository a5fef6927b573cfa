#pragma once

#include "basis/aufgaben/SynchronizationContext.h"
#include "basis/objekte/Einmalruf.h"
#include "basis/objekte/Objekt.h"

#include <atomic>
#include <cstdint>
#include <exception>

namespace Tervan {

enum class Aufgabenstand : uint8_t { Offen, Erfuellt, Fehlgeschlagen, Abgebrochen };

/// What goes on when a task has ended. One of the two is called, once; until then the object owns itself.
class Fortsetzung {
public:
    virtual void Laufe() = 0;
    virtual void Verwirf() noexcept = 0;

protected:
    Fortsetzung() = default;
    ~Fortsetzung() = default;
    Fortsetzung(const Fortsetzung&) = delete;
    Fortsetzung& operator=(const Fortsetzung&) = delete;

private:
    friend class Aufgabenende;
    friend struct Kette;
    Fortsetzung* naechste_ = nullptr;
    std::shared_ptr<SynchronizationContext> kontext_;
    bool sofort_ = false;
};

/// Where those go on who wait in the context of the thread that ends a task.
enum class Weiter : bool { Hier, Woanders };

/// The end of a task, shared by whoever brings it about and all who wait for it.
class Aufgabenende : public Objekt {
public:
    bool IstFertig() const noexcept { return fortsetzungen_.load(std::memory_order_acquire) == Fertig(); }
    Aufgabenstand Stand() const noexcept { return IstFertig() ? stand_ : Aufgabenstand::Offen; }
    std::exception_ptr Fehler() const { return IstFertig() ? fehler_ : nullptr; }

    /// Keeps `f` until the task ends; false when it has ended already.
    bool Reihe(Fortsetzung& f) noexcept;
    void BeiEnde(Einmalruf ruf);
    /// For calls that only pass the news on: they run inside the call that ends the task.
    void BeiEndeSofort(Einmalruf ruf);
    bool Warte(int64_t hoechstens);

    // Bringing the end about: claim it where several may, set the outcome, publish it.

    /// True for the first caller alone; for the others the task has ended when this returns.
    bool Beanspruche() noexcept;
    void SetzeFehler(std::exception_ptr fehler) noexcept;
    void SetzeAbbruch() noexcept;
    static void Beende(Ref<Aufgabenende> ende, Weiter weiter) noexcept;
    /// For those who can no longer bring another end about.
    static void Verlasse(Ref<Aufgabenende> ende) noexcept;

protected:
    bool IstEinzigGehalten() const noexcept {
        return Innen::KopfVon(this).stark.load(std::memory_order_acquire) == 1;
    }

    std::exception_ptr fehler_;

private:
    static Fortsetzung* Fertig() noexcept;
    bool Haenge(Fortsetzung& f) noexcept;

    std::atomic<Fortsetzung*> fortsetzungen_ = nullptr; // the latest first; a mark once the task has ended
    std::atomic<bool> beansprucht_ = false;
    Aufgabenstand stand_ = Aufgabenstand::Erfuellt;
};

} // namespace Tervan
