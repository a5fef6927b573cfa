/*
 * Manages the memory and the death of reference-counted objects, each with a Kopf directly before
 * it. An object without strong references is marked Wartet and queued on a thread; Leere destroys
 * it once no Lebensbereich is open there. Until Leere swaps the mark for Tot, a weak reference can
 * still revive it. The memory goes when the weak count reaches zero.
 */
#include "basis/objekte/Objekt.h"

#include "basis/aufgaben/Faden.h"

namespace Tervan {

namespace {

// Constant-initialised and without a destructor: objects may still die while other thread-local objects do.
struct Wartende {
    // Open Lebensbereich scopes plus a running Leere; above 0, Stelle only appends.
    int tiefe = 0;
    Innen::Kopf* erster = nullptr;
    Innen::Kopf* letzter = nullptr;
};
constinit thread_local Wartende wartende;

std::atomic<Lebensbereich::Heimbringer> heimbringer = nullptr;

} // namespace

const Typ& Objekt::Klasse() {
    static const Typ typ(u"Object", u"System");
    return typ;
}

std::u16string Objekt::ToString() const { return GetType().VollerName(); }

void* Innen::Reserviere(size_t groesse) {
    // The weak count starts at 1 on behalf of the living object; Leere gives that one back after
    // the destructor.
    auto* kopf = ::new (::operator new(sizeof(Kopf) + groesse)) Kopf{1, 1, nullptr};
    return kopf + 1;
}

void Innen::GibZurueck(void* platz) { ::operator delete(&KopfVon(platz)); }

void Innen::RichteKlasseEin(const Typ& typ) { typ.RichteEin(); }

void Innen::Vergiss(const void* objekt) {
    Kopf& kopf = KopfVon(objekt);
    if (kopf.schwach.fetch_sub(1, std::memory_order_acq_rel) == 1)
        ::operator delete(&kopf);
}

bool Innen::HalteWennLebt(const void* objekt) {
    auto& stark = KopfVon(objekt).stark;
    uint32_t stand = stark.load(std::memory_order_relaxed);
    // At 0 without a mark, the thread that dropped the last reference alone decides about the object.
    while (stand != 0 && !(stand & Tot))
        if (stark.compare_exchange_weak(stand, stand + 1, std::memory_order_acquire,
                                        std::memory_order_relaxed))
            return true;
    return false;
}

void Innen::Unbehalten(const void* objekt) {
    Kopf& kopf = KopfVon(objekt);
    kopf.stark.store(Wartet, std::memory_order_relaxed);
    if (int32_t faden = HeimatfadenVon(*ObjektVon(&kopf)); faden && faden != FadenId()) {
        // Once the bringer accepts, the object is no longer ours to touch. If it refuses or none
        // is set, the object dies on this thread.
        auto bringer = heimbringer.load(std::memory_order_acquire);
        if (bringer && bringer(faden, ObjektVon(&kopf)))
            return;
    }
    Stelle(&kopf);
}

void Innen::Stelle(Kopf* kopf) {
    kopf->naechster = nullptr;
    (wartende.erster ? wartende.letzter->naechster : wartende.erster) = kopf;
    wartende.letzter = kopf;
    if (wartende.tiefe == 0)
        Leere();
}

// One after the other, not nested: a long chain of objects may not exhaust the stack.
void Innen::Leere() {
    wartende.tiefe++;
    while (Kopf* kopf = wartende.erster) {
        // Read before the mark is cleared: afterwards another thread may drop the revived object
        // and queue it again through naechster.
        wartende.erster = kopf->naechster;
        uint32_t stand = kopf->stark.load(std::memory_order_acquire);
        // Wartet alone becomes Tot; Wartet + 1, left by HalteWennLebt, becomes 1 and the object
        // lives on.
        while (!kopf->stark.compare_exchange_weak(stand, stand == Wartet ? Tot : stand & ~Wartet,
                                                  std::memory_order_acq_rel, std::memory_order_acquire)) {
        }
        if (stand != Wartet)
            continue;
        ObjektVon(kopf)->~Objekt();
        Vergiss(kopf + 1);
    }
    wartende.tiefe--;
}

Lebensbereich::Lebensbereich() noexcept { wartende.tiefe++; }

Lebensbereich::~Lebensbereich() {
    if (--wartende.tiefe == 0 && wartende.erster)
        Innen::Leere();
}

void Lebensbereich::SetzeHeimbringer(Heimbringer bringer) {
    heimbringer.store(bringer, std::memory_order_release);
}

// The count must already carry Wartet, as Unbehalten leaves it; otherwise Leere would not destroy
// the object.
void Lebensbereich::Uebernimm(Objekt* objekt) noexcept { Innen::Stelle(&Innen::KopfVon(objekt)); }

} // namespace Tervan
