#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/core/TervanProperty.h"

#include <bit>
#include <cstring>
#include <thread>

namespace Tervan::UI {

/// Held for a few instructions by whoever changes what several threads may see: the list of an object's
/// stores, the shared stores, and values that cannot be read while they are replaced.
class Speicherwache {
public:
    Speicherwache() {
        while (sperre_.test_and_set(std::memory_order_acquire))
            std::this_thread::yield();
    }
    ~Speicherwache() { sperre_.clear(std::memory_order_release); }
    Speicherwache(const Speicherwache&) = delete;

private:
    static constinit inline std::atomic_flag sperre_;
};

/// What an object knows of one property.
///
/// Most values are written once and are the same for many objects: what a theme says, what a template binds,
/// what comes down the tree. They rest in stores that all of these share. With the second write, or the first
/// subscriber, an object gets a store of its own, which then stays as long as the object.
template <>
class Wertspeicher<void> {
public:
    using Handler = Rueckruf<TervanObject&, const void* /*alt*/, const void* /*neu*/>;
    explicit Wertspeicher(const TervanProperty<>& eigenschaft) : Eigenschaft(eigenschaft) {}
    Wertspeicher(const Wertspeicher&) = delete;

    static constexpr uint8_t Bit(Vorrang stufe) { return uint8_t(1 << int(stufe)); }
    bool Hat(Vorrang stufe) const { return Maske & Bit(stufe); }

    const TervanProperty<>& Eigenschaft;
    Ereignis<TervanObject&, const void*, const void*> Beobachter;

    // Shared stores -------------------------------------------------------------------

    bool IstGeteilt() const { return halter_.load(std::memory_order_relaxed) != 0; }
    void Halte() { halter_.fetch_add(1, std::memory_order_relaxed); } // under a Speicherwache
    /// True for the last one who held it, and who now destroys it.
    bool Lasse();
    /// Makes it the caller's own. False while others hold it, too.
    bool Nimm();

protected:
    ~Wertspeicher() = default;

    /// Where those who write the same value look for the store. One that has lost its place to another only
    /// finds no further company.
    static constexpr size_t Plaetze = 4096;
    static constinit inline Wertspeicher* gemeinsame_[Plaetze] = {};
    void Veroeffentliche(size_t platz);

private:
    std::atomic<uint32_t> halter_ = 0; // 0: it is one object's own
    uint16_t platz_ = 0;

public:
    /// Bit n: level n holds a value. Other threads may read it while the owner writes.
    class {
    public:
        operator uint8_t() const { return wert_.load(std::memory_order_relaxed); }
        void operator=(uint8_t wert) { wert_.store(wert, std::memory_order_relaxed); }

    private:
        std::atomic<uint8_t> wert_ = 0;
    } Maske;
    bool Verwaist = false; // what was inherited is gone, and nobody has been told yet
};

/// The values of one property on one object: those written at each level as they were written, and the one
/// that takes effect. Mostly these are the same single value, and then it is kept once.
template <typename S>
class Wertspeicher : public Wertspeicher<> {
public:
    Wertspeicher(const Eigenschaftskern<S>& eigenschaft, const TervanObject& objekt)
        : Wertspeicher<>(eigenschaft), wert_(eigenschaft.StandardFuer(objekt)) {}
    /// With a single value, which takes effect as it is.
    Wertspeicher(const Eigenschaftskern<S>& eigenschaft, uint8_t maske, Lesart<S> wert)
        : Wertspeicher<>(eigenschaft), wert_(wert) {
        Maske = maske;
    }

    /// Only small values are shared, and references.
    static constexpr bool IstTeilbar = IstRef<S> || (std::is_trivially_copyable_v<S> && sizeof(S) <= 64);
    /// The shared store that holds just this value, bit by bit, counted for the caller.
    static Wertspeicher* Gemeinsamer(const Eigenschaftskern<S>& eigenschaft, Vorrang stufe, Lesart<S> wert) {
        const std::string_view bytes(reinterpret_cast<const char*>(&wert), sizeof(S));
        const size_t platz =
            (std::hash<std::string_view>()(bytes) + size_t(eigenschaft.Index()) * 8 + size_t(stufe)) %
            Plaetze;
        {
            const Speicherwache wache;
            auto* vorhandener = static_cast<Wertspeicher*>(gemeinsame_[platz]);
            if (vorhandener && &vorhandener->Eigenschaft == &eigenschaft &&
                vorhandener->Maske == Bit(stufe) &&
                !std::memcmp(&vorhandener->wert_, bytes.data(), sizeof(S))) {
                vorhandener->Halte();
                return vorhandener;
            }
        }
        auto* neuer = new Wertspeicher(eigenschaft, Bit(stufe), wert);
        neuer->Veroeffentliche(platz);
        return neuer;
    }

    Lesart<S> Wert() const { return Wertform<S>::Lies(wert_); }
    Lesart<S> Lies(Vorrang stufe) const { return Wertform<S>::Lies(stufen_ ? Stufe(Bit(stufe)) : wert_); }

    /// Whether that level has the only value, and nobody else is concerned.
    bool IstUnbeachtet(Vorrang stufe) const {
        return Maske == Bit(stufe) && !stufen_ && !Beobachter && !IstGeteilt() && !Verwaist;
    }
    /// Writes such a value. False when it stays the same.
    bool Ersetze(Lesart<S> wert) {
        if (Wertform<S>::SindGleich(Wert(), wert))
            return false;
        Tausche(S(wert));
        return true;
    }

    // All three answer whether another value took effect, and then give the old one. Coerce runs before
    // anything is stored: when it fails, nothing has changed.

    bool Setze(TervanObject& objekt, Vorrang stufe, Lesart<S> wert, S& alt) {
        const uint8_t maske = Maske | Bit(stufe);
        const bool gewinnt = maske < 2 * Bit(stufe);
        return Wechsle(objekt, gewinnt ? wert : Oberster(maske), true, alt, [&](Lesart<S> wirksam) {
            const uint8_t jetzt = Maske | Bit(stufe); // Coerce may have written other levels
            if (stufen_ || jetzt != Bit(stufe) || !Wertform<S>::SindGleich(wirksam, wert)) {
                Trenne();
                Stufe(Bit(stufe)) = wert;
            }
            Maske = jetzt;
        });
    }
    bool Loesche(TervanObject& objekt, Vorrang stufe, S& alt) {
        if (!Hat(stufe))
            return false;
        const uint8_t maske = Maske & ~Bit(stufe);
        return Wechsle(objekt, maske ? Oberster(maske) : Kern().StandardFuer(objekt),
                       maske || Kern().begrenztStandard_, alt, [&](Lesart<S>) {
                           if (stufen_)
                               Stufe(Bit(stufe)) = S();
                           Maske = Maske & ~Bit(stufe);
                       });
    }
    bool BegrenzeNeu(TervanObject& objekt, S& alt) {
        if (!Maske || !Kern().begrenze_)
            return false;
        const S roh(Oberster(Maske));
        const S neu = Kern().begrenze_(objekt, Wertform<S>::Lies(roh));
        if (!Maske || !Wertform<S>::SindGleich(Oberster(Maske), Wertform<S>::Lies(roh)))
            return false; // Coerce has written the property itself, and that counts
        if (!Wertform<S>::SindGleich(Wertform<S>::Lies(neu), Wert()))
            Trenne();
        return Uebernimm(Wertform<S>::Lies(neu), alt);
    }

    /// Lets go of an inherited object without a word. True when it took effect.
    bool LasseGeerbtes() noexcept {
        if (!Hat(Vorrang::Geerbt))
            return false;
        if (stufen_)
            Stufe(Bit(Vorrang::Geerbt)) = S();
        if (Maske != Bit(Vorrang::Geerbt))
            return false;
        Tausche(S());
        return Verwaist = true;
    }

private:
    const Eigenschaftskern<S>& Kern() const { return static_cast<const Eigenschaftskern<S>&>(Eigenschaft); }
    // The highest level in the mask. Bits 1 to 6 are the levels; saying so keeps the compiler from seeing an
    // index too far.
    S& Stufe(uint8_t maske) const { return stufen_[std::bit_width(uint8_t(maske & 0x7E)) - 2]; }
    Lesart<S> Oberster(uint8_t maske) const { return Wertform<S>::Lies(stufen_ ? Stufe(maske) : wert_); }
    /// From now on the levels have places of their own.
    void Trenne() {
        if (stufen_)
            return;
        stufen_ = std::make_unique<S[]>(6);
        if (Maske)
            Stufe(Maske) = wert_;
    }

    template <typename F>
    bool Wechsle(TervanObject& objekt, Lesart<S> roh, bool begrenzt, S& alt, F&& merke) {
        if (begrenzt && Kern().begrenze_) {
            const S halt(roh); // Coerce may write what it comes from
            S neu = Kern().begrenze_(objekt, Wertform<S>::Lies(halt));
            merke(Wertform<S>::Lies(neu));
            return Uebernimm(Wertform<S>::Lies(neu), alt);
        }
        merke(roh);
        return Uebernimm(roh, alt);
    }
    bool Uebernimm(Lesart<S> neu, S& alt) {
        if (!std::exchange(Verwaist, false) && Wertform<S>::SindGleich(Wert(), neu))
            return false;
        alt = Tausche(S(neu));
        return true;
    }
    S Tausche(S neu) {
        if constexpr (std::is_trivially_copyable_v<S>) {
            std::swap(wert_, neu);
        } else {
            const Speicherwache wache;
            std::swap(wert_, neu);
        }
        return neu;
    }

    S wert_;
    std::unique_ptr<S[]> stufen_; // null while there is at most one value, which takes effect as it is
};

} // namespace Tervan::UI
