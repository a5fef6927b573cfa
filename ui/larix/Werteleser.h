#pragma once

#include "ui/layout/GridLength.h"
#include "ui/media/Color.h"

/// Markup that is read while the program runs.
namespace Tervan::UI::Markup {

/// Texts as values of any type that a property may have, in boxes. Numbers are
/// written as programs write them, whatever the culture. Nothing here throws.
class Werteleser {
public:
    /// Null when the text does not fit the type.
    static Ref<Objekt> TryLies(std::u16string_view text, const Typ& ziel);
    /// Whether there are texts that TryLies turns into values of the type.
    static bool Kennt(const Typ& ziel);
    /// The text that TryLies reads as that value. Nothing where there is none, as for NaN and most objects.
    static std::optional<std::u16string> TrySchreibe(const Objekt& wert);
    /// Turns a value of a view's data into one of a property. Nothing when it does not fit; null fits all
    /// that is shared by reference, and what the caller says can be empty.
    static std::optional<Ref<Objekt>> TryWandle(const Ref<Objekt>& quelle, const Typ& ziel,
                                                bool nullbar = false);

    /// "Auto", "2*" or "120".
    static std::optional<Layout::GridLength> Gitterlaenge(std::u16string_view text);
    /// By its name or its numbers.
    static std::optional<Media::Color> Farbe(std::u16string_view text);
    /// Up to eight, between them white space or one comma.
    static std::optional<std::vector<double>> Zahlen(std::u16string_view text);
};

} // namespace Tervan::UI::Markup
