#pragma once

#include "basis/fehler/Ausnahme.h"

namespace Tervan::CSharp {

struct Daten;

/// The work ends here: it has cost more than anybody would wait for. What was being read stays half known, so
/// its compilation has to be made anew.
TERVAN_AUSNAHME(ZuAufwendig, OperationCanceledException, u"Das C# des Projekts zu lesen dauert zu lange.");

/// What this thread may spend on C# while one of these lives; otherwise all that it likes. Sources and
/// libraries may come from anywhere, and a few bytes of them can mean more than any machine holds.
class Aufwand {
public:
    /// In bytes. Steps count as some of them, so that this is a matter of seconds, too.
    static constexpr size_t JeFrage = size_t(1) << 29, JeText = size_t(1) << 27;

    explicit Aufwand(size_t hoechstens) : anfang_(hoechstens), vorher_(std::exchange(frei_, hoechstens)) {}
    ~Aufwand() { frei_ = vorher_; }
    Aufwand(const Aufwand&) = delete;
    Aufwand& operator=(const Aufwand&) = delete;

    static void Zaehle(size_t bytes) {
        if (bytes > frei_)
            Scheitere();
        frei_ -= bytes;
    }
    size_t Verbraucht() const { return anfang_ - frei_; }
    /// Another question begins, which may cost as much again.
    static void Beginne() {
        if (frei_ <= JeFrage)
            frei_ = JeFrage;
    }

    /// Lives while a symbol is being read: who costs too much is known by that.
    class Stelle {
    public:
        explicit Stelle(const Daten& was) : vorher_(std::exchange(jetzt_, &was)) {}
        ~Stelle() { jetzt_ = vorher_; }
        Stelle(const Stelle&) = delete;
        Stelle& operator=(const Stelle&) = delete;

    private:
        const Daten* const vorher_;
    };

private:
    [[noreturn]] static void Scheitere();

    static inline constinit thread_local size_t frei_ = size_t(-1);
    static inline constinit thread_local const Daten* jetzt_ = nullptr;
    const size_t anfang_, vorher_;
};

} // namespace Tervan::CSharp
