#pragma once

#include "basis/objekte/Typ.h"
#include "ui/controls/terminal/TerminalPuffer.h"
#include "ui/media/Color.h"

#include <array>

namespace Tervan::UI::Controls {

/// The colours of a terminal view.
class TerminalFarbschema final : public Objekt {
    TERVAN_KLASSE(TerminalFarbschema, Objekt, u"Tervan.UI.Controls")

public:
    TerminalFarbschema(const std::array<Media::Color, 16>& palette, Media::Color vordergrund,
                       Media::Color hintergrund, Media::Color cursor, Media::Color auswahl)
        : Palette(palette), Vordergrund(vordergrund), Hintergrund(hintergrund), Cursor(cursor),
          Auswahl(auswahl) {}

    static const Ref<TerminalFarbschema>& Dunkel();
    static const Ref<TerminalFarbschema>& Hell();

    const std::array<Media::Color, 16> Palette;
    const Media::Color Vordergrund, Hintergrund, Cursor, Auswahl;

    /// What a cell's colour looks like; with `hell`, the first eight colours of the palette are bright.
    Media::Color Von(TerminalFarbe farbe, Media::Color vorgabe, bool hell) const;
};

} // namespace Tervan::UI::Controls
