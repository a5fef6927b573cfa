#pragma once

#include "basis/Ereignis.h"
#include "ui/core/TervanProperty.h"

#include <bit>

namespace Tervan::UI {

/// What one object knows of one property.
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
    uint8_t Maske = 0; // bit n: level n holds a value

protected:
    ~Wertspeicher() = default;
};

/// The values of one property on one object: those written at each level as they were written, and the one
/// that takes effect.
template <typename S>
class Wertspeicher : public Wertspeicher<> {
public:
    Wertspeicher(const Eigenschaftskern<S>& eigenschaft, const TervanObject& objekt)
        : Wertspeicher<>(eigenschaft), wert_(eigenschaft.StandardFuer(objekt)), basis_(wert_) {}

    Lesart<S> Wert() const { return Wertform<S>::Lies(wert_); }
    Lesart<S> Lies(Vorrang stufe) const { return Wertform<S>::Lies(stufen_[int(stufe) - 1]); }

    // All three answer whether another value took effect, and then give the old one. Coerce runs before
    // anything is stored: when it fails, nothing has changed.

    bool Setze(TervanObject& objekt, Vorrang stufe, Lesart<S> wert, S& alt) {
        const uint8_t maske = Maske | Bit(stufe);
        const bool gewinnt = maske < 2 * Bit(stufe);
        return Wechsle(objekt, gewinnt ? wert : Oberster(maske), true, alt, [&] {
            stufen_[int(stufe) - 1] = wert;
            Maske = maske;
        });
    }
    bool Loesche(TervanObject& objekt, Vorrang stufe, S& alt) {
        if (!Hat(stufe))
            return false;
        const uint8_t maske = Maske & ~Bit(stufe);
        return Wechsle(objekt, maske ? Oberster(maske) : Wertform<S>::Lies(basis_),
                       maske || Kern().begrenztStandard_, alt, [&] {
                           stufen_[int(stufe) - 1] = S();
                           Maske = maske;
                       });
    }
    bool BegrenzeNeu(TervanObject& objekt, S& alt) {
        return Maske && Wechsle(objekt, Oberster(Maske), true, alt, [] {});
    }

private:
    const Eigenschaftskern<S>& Kern() const { return static_cast<const Eigenschaftskern<S>&>(Eigenschaft); }
    // Bits 1 to 6 are the levels; saying so keeps the compiler from seeing an index too far.
    Lesart<S> Oberster(uint8_t maske) const {
        return Wertform<S>::Lies(stufen_[std::bit_width(uint8_t(maske & 0x7E)) - 2]);
    }

    template <typename F>
    bool Wechsle(TervanObject& objekt, Lesart<S> roh, bool begrenzt, S& alt, F&& merke) {
        if (begrenzt && Kern().begrenze_) {
            S neu = Kern().begrenze_(objekt, roh);
            merke();
            return Uebernimm(Wertform<S>::Lies(neu), alt);
        }
        merke();
        return Uebernimm(roh, alt);
    }
    bool Uebernimm(Lesart<S> neu, S& alt) {
        if (Wertform<S>::SindGleich(Wert(), neu))
            return false;
        alt = std::exchange(wert_, S(neu));
        return true;
    }

    S wert_;
    S stufen_[6] = {};
    S basis_;
};

} // namespace Tervan::UI
