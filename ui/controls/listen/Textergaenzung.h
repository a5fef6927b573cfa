#pragma once

#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

/// Finds items by the texts that they show, for fields that complete what is typed.
struct Textergaenzung {
    /// What an item shows; empty where that is no text.
    static std::u16string TextVon(const Ref<Objekt>& element);
    static bool BeginntMit(std::u16string_view text, std::u16string_view anfang, bool genau);

    /// The first item whose text begins like that, or -1. Long lists are searched in part.
    static int32_t Suche(const IList& elemente, std::u16string_view anfang, bool genau);
    /// The first item with just this text.
    static int32_t SucheGleich(const IList& elemente, std::u16string_view text);

    static constexpr int32_t MaxSuche = 100'000;
};

} // namespace Tervan::UI::Controls
