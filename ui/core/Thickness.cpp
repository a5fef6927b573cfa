#include "ui/core/Thickness.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI {

std::u16string Thickness::ToString() const {
    return Verbinde(u"Thickness { Left = ", Left, u", Top = ", Top, u", Right = ", Right, u", Bottom = ",
                    Bottom, u", Waagrecht = ", Waagrecht(), u", Senkrecht = ", Senkrecht(),
                    u", IstEndlich = ", IstEndlich(), u" }");
}

} // namespace Tervan::UI
