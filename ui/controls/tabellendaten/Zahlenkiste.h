#pragma once

#include "basis/objekte/Kiste.h"
#include "basis/zahlen/Decimal.h"

namespace Tervan::UI::Controls {

/// Calls `nimm` with the number in a box, in its own type; a decimal one comes as a double. False when the
/// box holds none.
template <typename F>
bool NimmZahl(const Objekt* kiste, F&& nimm) {
    auto versuche = [&]<typename T>(std::type_identity<T>) {
        const T* zahl = Entpacke<T>(kiste);
        return zahl && (nimm(*zahl), true);
    };
    if (const auto* zahl = Entpacke<Decimal>(kiste))
        return nimm(zahl->AlsDouble()), true;
    return [&]<typename... T>(std::type_identity<std::tuple<T...>>) {
        return (versuche(std::type_identity<T>()) || ...);
    }(std::type_identity<std::tuple<int32_t, double, int64_t, float, int16_t, int8_t, uint8_t, uint16_t,
                                    uint32_t, uint64_t>>());
}

} // namespace Tervan::UI::Controls
