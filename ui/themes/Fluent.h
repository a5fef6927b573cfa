#pragma once

#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/Color.h"

namespace Tervan::UI::Themes {

/// The look of the program's windows: light or dark, with the user's accent colour
/// and font. Where no theme is set, the light one holds.
///
/// It knows no control. The look of each stands beside it and is made when the
/// first one needs it.
class Fluent {
public:
    static Theme& Hell();
    static Theme& Dunkel();
    /// An accent colour is made lighter or darker, so that text on it can be read. Without one, and with an
    /// empty font or the theme's own, that is Hell() or Dunkel(). The latest 16 others are kept.
    static Ref<Theme> Erzeuge(bool dunkel, std::optional<Media::Color> akzent = {},
                              std::u16string_view schrift = {});

    static Media::Color Abgeleitet(Media::Color farbe, bool dunkel);

    /// Gives a class its look, in its RichteKlasseEin():
    ///
    ///     Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ///
    /// `Aussehen` is a function that makes the style; it runs once.
    template <Ref<Style> (*Aussehen)()>
    static void Gestalte(const Typ& klasse) {
        Registriere(klasse, [](Theme& theme) -> Ref<Style> {
            if (theme.Designsprache != Designsprache::Fluent)
                return nullptr;
            static const Ref<Style> stil = Aussehen();
            return stil;
        });
    }

private:
    static void Registriere(const Typ& klasse, Theme::Stilfabrik fabrik);
};

} // namespace Tervan::UI::Themes
