/*
 * Hands out one shared instance of each of the three device colour spaces and derives a space's
 * component count from its name alone.
 */
#include "global/grafik/Farbraum.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::Global::Grafik {

const std::shared_ptr<const GeraeteFarbraum>& Farbraum::DeviceGray() {
    // Built on the first call, which the language makes thread-safe, and kept from then on, so the
    // returned reference stays valid for callers.
    static const auto grau = std::make_shared<const GeraeteFarbraum>(u"DeviceGray");
    return grau;
}

const std::shared_ptr<const GeraeteFarbraum>& Farbraum::DeviceRGB() {
    static const auto rgb = std::make_shared<const GeraeteFarbraum>(u"DeviceRGB");
    return rgb;
}

const std::shared_ptr<const GeraeteFarbraum>& Farbraum::DeviceCMYK() {
    static const auto cmyk = std::make_shared<const GeraeteFarbraum>(u"DeviceCMYK");
    return cmyk;
}

int32_t GeraeteFarbraum::Komponenten() const {
    if (name_ == u"DeviceGray")
        return 1;
    if (name_ == u"DeviceRGB")
        return 3;
    if (name_ == u"DeviceCMYK")
        return 4;
    throw InvalidOperationException(u"Unbekannter Gerätefarbraum '" + name_ + u"'.");
}

} // namespace Tervan::Global::Grafik
