/*
 * Gives each theme key for dialogs its built-in values, two for a colour and one for a measure;
 * Kartenteile looks them up for surfaces, borders, corners and padding.
 */
#include "ui/controls/dialoge/Dialogthema.h"

namespace Tervan::UI::Controls::Dialogthema {

using Themes::Farbe;

const Farbe DialogFlaeche{u"Theme.DialogFlaeche", 0xFFFFFFFF, 0xFF2B2B2B};
const Farbe DialogRand{u"Theme.DialogRand", 0x66757575, 0x66757575};
const Farbe DialogFussFlaeche{u"Theme.DialogFussFlaeche", 0xFFF3F3F3, 0xFF202020};
const Themes::Mass<Thickness> DialogAbstand{u"Theme.DialogAbstand", {24, 24, 24, 24}};
const Themes::Mass<double> DialogEckenRadius{u"Theme.DialogEckenRadius", 8};

} // namespace Tervan::UI::Controls::Dialogthema
