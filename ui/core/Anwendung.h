#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/core/FlowDirection.h"
#include "ui/core/SignalArgs.h"

#include <exception>
#include <functional>
#include <string>

namespace Tervan::UI {

struct UnbehandelteAusnahmeEventArgs {
    const std::exception_ptr Ausnahme;
    /// Set by a handler that has dealt with the failure; work then goes on as if it had not happened.
    bool Handled = false;
};

/// What concerns the whole application.
class Anwendung {
public:
    /// Failures of handlers and callbacks, each reported once. Raised on the thread that met the failure.
    static constinit Ereignis<UnbehandelteAusnahmeEventArgs&> UnhandledException;

    /// Reports a failure that was caught around code of others. True when a handler took it; otherwise the
    /// caller passes it on. Reports nothing twice while a signal is in progress.
    static bool MeldeAusnahme(const std::exception_ptr& ausnahme);
    /// Reports that a limit is reached, and what lies beyond is left out. Work goes on in every case, as
    /// frames and gestures have nobody who could catch a failure; when no handler takes it, the error stream
    /// has it.
    static void MeldeGrenze(const std::u16string& nachricht);
    /// What code of others yields; `ersatz` when it fails and a handler takes that.
    template <typename F>
    static auto Versuche(F&& lies, std::invoke_result_t<F> ersatz) {
        SignalArgs::Bereich bereich; // one call inside another reports a failure once
        try {
            return lies();
        } catch (...) {
            if (!MeldeAusnahme(std::current_exception()))
                throw;
            return ersatz;
        }
    }
    /// Runs code of others. False when it fails and a handler takes that.
    template <typename F>
    static bool Versuche(F&& schritt) {
        return Versuche([&] { return schritt(), true; }, false);
    }
    /// Runs what the program does first, like everything that runs later, as one signal.
    static void Starte(const std::function<void()>& schritt) {
        SignalArgs::Bereich bereich;
        schritt();
    }
    /// Reports without asking whether that was done before.
    static bool Melde(const std::exception_ptr& ausnahme);

    /// Opens addresses of the web that links lead to, for instance in the browser. Set by the application.
    static constinit Rueckruf<const std::u16string&> Verweisoeffner;

    /// The direction of the language in which the application is shown.
    static FlowDirection WirksameFlowDirection();
    /// Whether a language is written from right to left; by the name of its culture, for example u"ar-SA".
    static bool RichtungDerSprache(std::u16string_view name);
};

} // namespace Tervan::UI
