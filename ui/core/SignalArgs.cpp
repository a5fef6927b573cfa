#include "ui/core/SignalArgs.h"

#include "ui/core/Anwendung.h"

namespace Tervan::UI {

constinit thread_local SignalArgs::Stand SignalArgs::stand_;

namespace {

// Apart from the counter, which every signal touches: this one has a destructor and is looked at only after
// a failure.
thread_local std::exception_ptr gemerkt;

} // namespace

bool SignalArgs::MeldeEinmal(const std::exception_ptr& ausnahme) {
    if (stand_.gemerkt && gemerkt == ausnahme)
        return false;
    if (Anwendung::Melde(ausnahme))
        return true;
    Merke(ausnahme);
    return false;
}

void SignalArgs::MerkeUnbehandelt(const std::exception_ptr& ausnahme) {
    if (stand_.tiefe > 0)
        Merke(ausnahme);
}

void SignalArgs::Merke(const std::exception_ptr& ausnahme) {
    gemerkt = ausnahme;
    stand_.gemerkt = true;
}

void SignalArgs::Vergiss() noexcept {
    gemerkt = nullptr;
    stand_.gemerkt = false;
}

} // namespace Tervan::UI
