#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Objekt.h"

namespace Tervan::UI {

/// What the signals in progress on this thread know of failures: changes of
/// properties, raised events, entries of the dispatcher, layout and input. They
/// run inside each other, and a failure passes through several of them on its way
/// out; it is reported to the application once.
class SignalArgs {
public:
    /// One signal in progress. Everything that runs code of others opens one for as long as that takes;
    /// objects that lose their last holder meanwhile live on until the outermost one closes.
    class Bereich {
    public:
        Bereich() noexcept { stand_.tiefe++; }
        ~Bereich() {
            if (--stand_.tiefe == 0 && stand_.gemerkt) [[unlikely]]
                Vergiss();
        }

    private:
        Lebensbereich leben_;
    };

    /// Runs a step that may fail. A failure that the application takes counts as if it had not happened;
    /// of the others, `fehler` keeps the first. Goes on in every case.
    template <typename F>
    static void Versuche(Sammler& fehler, F&& schritt) {
        try {
            schritt();
        } catch (...) {
            if (auto ausnahme = std::current_exception(); !MeldeEinmal(ausnahme))
                fehler.Merke(std::move(ausnahme));
        }
    }

    /// Raises an event so that every handler is called, whatever the others do.
    template <typename... Args>
    static void RufeAlle(Sammler& fehler, const Ereignis<Args...>& ereignis,
                         std::type_identity_t<Args>... args) {
        ereignis.FuerJeden([&](const auto& handler) { Versuche(fehler, [&] { handler(args...); }); });
    }

    /// Raises the failure that was kept, if there is one. It counts as reported.
    static void Wirf(Sammler& fehler) {
        if (fehler.Erster()) {
            MerkeUnbehandelt(fehler.Erster());
            fehler.Wirf();
        }
    }

    /// Reports the failure to the application, unless that was done and nobody took it. True when a handler
    /// took it.
    static bool MeldeEinmal(const std::exception_ptr& ausnahme);
    /// Makes a failure count as reported and not taken, for as long as signals are in progress.
    static void MerkeUnbehandelt(const std::exception_ptr& ausnahme);

private:
    struct Stand {
        int tiefe = 0;
        bool gemerkt = false;
    };
    static void Merke(const std::exception_ptr& ausnahme);
    static void Vergiss() noexcept;
    static constinit thread_local Stand stand_;
};

} // namespace Tervan::UI
