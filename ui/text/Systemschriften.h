#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/media/schrift/Schriftbibliothek.h"

namespace Tervan::UI::Controls {

/// All fonts of the system and of the program. Texts have them where nothing else is set.
class Systemschriften {
public:
    /// The first text of the process waits until they are found.
    static const Ref<Media::Schriftbibliothek>& Bibliothek();

    /// Begins to look for them before the first text. What there is stands in the file `ablage` then, and the
    /// next program takes it from there. To be called at the start, before others need fonts.
    static void Merke(std::u16string ablage);
    /// To be called once the window stands there: whether the file was right. If not, it is now, new texts
    /// have the fonts that there are, and those that are shown already are to get this library.
    static Aufgabe<Ref<Media::Schriftbibliothek>> PruefeAsync();
};

} // namespace Tervan::UI::Controls
