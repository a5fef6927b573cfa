/*
 * Collects the members of a class and sets the class up once: base class first, then the members
 * in the order in which they joined, then einrichter_.
 */
#include "basis/Typ.h"

#include <mutex>

namespace Tervan {

// Appends itself to a chain that runs through the members themselves, so a member must not move.
Klassenglied::Klassenglied(const Typ& besitzer) {
    (besitzer.letztes_ ? besitzer.letztes_->naechstes_ : besitzer.erstes_) = this;
    besitzer.letztes_ = this;
}

std::u16string Typ::VollerName() const {
    std::u16string name(namensraum_);
    if (!name.empty())
        name += u'.';
    return name += name_;
}

void Typ::RichteJetztEin() const {
    // One lock for all classes: with one each, two threads could wait for each other's.
    static std::recursive_mutex schloss;
    std::lock_guard wache(schloss);
    // A failed setup is not repeated; later calls get the same error.
    if (fehler_)
        std::rethrow_exception(fehler_);
    // Under the lock, laeuft_ can only be seen by the thread that is setting up: a call from
    // within returns instead of starting over.
    if (laeuft_ || fertig_.load(std::memory_order_relaxed))
        return;
    laeuft_ = true;
    try {
        if (basis_)
            basis_->RichteEin();
        for (auto* glied = erstes_; glied; glied = glied->naechstes_)
            glied->Registriere();
        if (einrichter_)
            einrichter_();
    } catch (...) {
        fehler_ = std::current_exception();
        laeuft_ = false;
        throw;
    }
    fertig_.store(true, std::memory_order_release);
    laeuft_ = false;
}

} // namespace Tervan
