/*
 * Writes a rectangle as text, stored members first and derived edges after them; the name list and
 * the array must keep the same order.
 */
#include "global/grafik/Rect.h"

namespace Tervan::Global::Grafik {

std::u16string Rect::ToString() const {
    const std::u16string texte[] = {WertText(X),       WertText(Y),        WertText(Width),
                                    WertText(Height),  WertText(Left()),   WertText(Top()),
                                    WertText(Right()), WertText(Bottom()), WertText(IsEmpty())};
    return VerbundText(Typname, u"X, Y, Width, Height, Left, Top, Right, Bottom, IsEmpty", texte);
}

} // namespace Tervan::Global::Grafik
