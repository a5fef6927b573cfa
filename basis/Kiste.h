#pragma once

#include "basis/Wert.h"

namespace Tervan {

/// A value where an object is asked for: content, tags, command parameters.
/// Equal to a box of the same type with an equal value.
template <typename T>
class Kiste final : public Objekt {
public:
    explicit Kiste(T wert) : Wert(std::move(wert)) {}

    const T Wert;

    const Typ& GetType() const override { return TypVon<T>(); }
    bool Equals(const Objekt& anderes) const override {
        return anderes.GetType() == GetType() && Gleich(static_cast<const Kiste&>(anderes).Wert, Wert);
    }
    size_t GetHashCode() const override { return Streuwert(Wert); }
    std::u16string ToString() const override { return WertText(Wert); }
};

/// The value as an object: references stay what they are, an empty optional becomes null, texts are boxed
/// as std::u16string.
template <typename T>
Ref<Objekt> Verpacke(const T& wert) {
    if constexpr (IstRef<T>)
        return wert;
    else if constexpr (IstOptional<T>)
        return wert ? Verpacke(*wert) : nullptr;
    else if constexpr (std::is_convertible_v<const T&, std::u16string_view>)
        return Neu<Kiste<std::u16string>>(std::u16string(std::u16string_view(wert)));
    else
        return Neu<Kiste<T>>(wert);
}

/// The boxed value, or nullptr when the object is no box of a T.
template <typename T>
const T* Entpacke(const Objekt* objekt) {
    static_assert(!std::is_base_of_v<Objekt, T>, "for objects use Als");
    return objekt && objekt->GetType() == TypVon<T>() ? &static_cast<const Kiste<T>*>(objekt)->Wert : nullptr;
}
template <typename T, typename U>
const T* Entpacke(const Ref<U>& objekt) {
    return Entpacke<T>(static_cast<const Objekt*>(objekt.get()));
}

} // namespace Tervan
