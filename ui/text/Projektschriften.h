#pragma once

#include "ui/media/schrift/Schriftbibliothek.h"

namespace Tervan::UI::Controls {

/// The fonts that a program brings along. They lie in its folders of resources, in
/// "TervanUI.Schrift", and every text can use them as if they were installed.
class Projektschriften {
public:
    /// May also be called when there are texts already.
    static void FuegeHinzu(std::u16string_view ressourcenordner);

    /// Loads the fonts into the library that most texts use, now and whenever a folder is added.
    static void Verbinde(const Ref<Media::Schriftbibliothek>& bibliothek);
    /// Returns the number of fonts that can be used. The library has a message for each of the others.
    static int LadeIn(std::u16string_view ressourcenordner, Media::Schriftbibliothek& bibliothek);
};

} // namespace Tervan::UI::Controls
