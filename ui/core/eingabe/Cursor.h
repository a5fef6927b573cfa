#pragma once

#include "basis/Typ.h"

namespace Tervan::UI::Eingabe {

/// What the pointer looks like over an element. Compared by reference.
class Cursor : public Objekt {
    TERVAN_KLASSE(Cursor, Objekt, u"Tervan.UI.Eingabe")
};

} // namespace Tervan::UI::Eingabe
