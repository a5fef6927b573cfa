#include "basis/objekte/Typ.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Aufzaehlung.h"

#include <mutex>

namespace Tervan {

Klassenglied::Klassenglied(const Typ& besitzer) {
    // Somebody made an object of the class while static members were still being initialised.
    if (besitzer.fertig_)
        throw InvalidOperationException(u"Die Klasse „" + besitzer.VollerName() +
                                        u"“ war schon eingerichtet, als eines ihrer Glieder entstand.");
    (besitzer.letztes_ ? besitzer.letztes_->naechstes_ : besitzer.erstes_) = this;
    besitzer.letztes_ = this;
}

Typ::Typ(std::u16string_view name, std::u16string_view namensraum, const Typ* basis, Einrichter einrichter)
    : name_(name), namensraum_(namensraum), einrichter_(einrichter) {
    if (basis)
        linie_ = basis->linie_;
    for (const Typ* t : linie_)
        if (t->einrichter_ == einrichter_)
            einrichter_ = nullptr; // inherited: the base runs it for itself
    linie_.push_back(this);
}

Typ::Typ(const Aufzaehlung& mitglieder, Ref<Objekt> (*verpacke)(int64_t)) : Typ(mitglieder.Name) {
    mitglieder_ = &mitglieder;
    verpacke_ = verpacke;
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
    if (fehler_)
        std::rethrow_exception(fehler_);
    if (laeuft_ || fertig_.load(std::memory_order_relaxed))
        return;
    laeuft_ = true;
    try {
        if (Basis())
            Basis()->RichteEin();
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
