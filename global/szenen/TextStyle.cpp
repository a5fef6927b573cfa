/*
 * Decides whether a style needs more than plain filled text, and works out how wide a text is in
 * it. Measuring tries the three font sources in turn and hands the text to the first that the
 * style sets.
 */
#include "global/szenen/TextStyle.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/WinAnsiEncoding.h"

namespace Tervan::Global::Szenen {

bool TextStyle::HasTextState() const {
    // NaN and infinities count as not set, the same as the default.
    auto gesetzt = [](double wert, double vorgabe = 0) { return IstEndlich(wert) && wert != vorgabe; };
    return gesetzt(Rise) || RenderMode != TextRenderMode::Fill || gesetzt(WordSpacing) ||
           gesetzt(CharacterSpacing) || gesetzt(HorizontalScaling, 100);
}

double CatalogFont::Measure(std::u16string_view text, double size) const {
    double breite = 0;
    for (const Fonts::FontRun& lauf : Runs(text))
        breite += lauf.Font->Measure(lauf.Text, size);
    return breite;
}

std::shared_ptr<const CatalogFont> StyleFontResolver::ResolveCatalogFont(std::u16string_view name,
                                                                         const FontLibrary* library) {
    if (!library)
        throw InvalidOperationException(u"Es ist keine Schriftbibliothek zugewiesen.");
    return library->Font(name);
}

double StyleFontResolver::Measure(const TextStyle& style, std::u16string_view text,
                                  const FontLibrary* library) {
    // A name decides alone: if the library is absent or lacks the font, the exception goes to the
    // caller, and neither of the other fonts steps in.
    if (!style.FontName.empty())
        return ResolveCatalogFont(style.FontName, library)->Measure(text, style.FontSize);
    if (style.EmbeddedFont)
        return style.EmbeddedFont->Measure(text, style.FontSize);
    return Fonts::Standard14Fonts::Measure(style.Font, Fonts::WinAnsiEncoding::Substitute(text),
                                           style.FontSize);
}

} // namespace Tervan::Global::Szenen
