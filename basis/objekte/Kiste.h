#pragma once

#include "basis/objekte/Wert.h"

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

/// The value as an object: references stay what they are, an empty optional and a watched object that is gone
/// become null, texts are boxed as std::u16string.
template <typename T>
Ref<Objekt> Verpacke(const T& wert) {
    if constexpr (IstRef<T>)
        return wert;
    else if constexpr (IstSchwach<T>)
        return wert.Hole();
    else if constexpr (IstOptional<T>)
        return wert ? Verpacke(*wert) : nullptr;
    else if constexpr (std::is_convertible_v<const T&, std::u16string_view>)
        return Neu<Kiste<std::u16string>>(std::u16string(std::u16string_view(wert)));
    else
        return Neu<Kiste<T>>(wert);
}

template <typename E>
Ref<Objekt> VerpackeMitglied(int64_t zahl) {
    return Verpacke(static_cast<E>(zahl));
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

/// The reverse of Verpacke: nothing when the object is no T. Null is an empty reference, optional or text.
template <typename T>
std::optional<T> PackeAus(const Ref<Objekt>& objekt) {
    if constexpr (std::is_same_v<T, Ref<Objekt>>) {
        return objekt;
    } else if constexpr (IstRef<T>) {
        auto* gefunden = Als<std::remove_cvref_t<decltype(*std::declval<T>())>>(objekt);
        return gefunden || !objekt ? std::optional<T>(gefunden) : std::nullopt;
    } else if constexpr (IstSchwach<T>) {
        return PackeAus<decltype(std::declval<T>().Hole())>(objekt);
    } else if constexpr (IstOptional<T>) {
        if (!objekt)
            return std::optional<T>(std::in_place);
        auto wert = PackeAus<typename T::value_type>(objekt);
        return wert ? std::optional<T>(std::move(wert)) : std::nullopt;
    } else {
        if (std::is_same_v<T, std::u16string> && !objekt)
            return T();
        auto* wert = Entpacke<T>(objekt);
        return wert ? std::optional<T>(*wert) : std::nullopt;
    }
}

} // namespace Tervan
