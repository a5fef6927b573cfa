/*
 * Gives text its measures and glyphs, from an embedded font where there is one and from the
 * standard tables otherwise. A null `eingebettet_` is what tells the two kinds apart. Apart from
 * that, StandardFontOutlineSource picks a substitute for a font name with ResourceFor, and Lies
 * turns that resource name into the bytes of an installed file.
 */
#include "global/fonts/PhysicalFont.h"

#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan::Global::Fonts {

std::shared_ptr<const PhysicalFont> PhysicalFont::Standard(StandardFont font) {
    // The constructor is private, so std::make_shared could not call it.
    std::shared_ptr<PhysicalFont> schrift(new PhysicalFont);
    schrift->standard_ = font;
    schrift->ascent_ = Standard14Fonts::Ascent(font);
    schrift->descent_ = Standard14Fonts::Descent(font);
    schrift->extentTop_ = Standard14Fonts::ExtentTop(font);
    schrift->extentBottom_ = Standard14Fonts::ExtentBottom(font);
    return schrift;
}

double PhysicalFont::Measure(std::u16string_view text, double size) const {
    return eingebettet_ ? eingebettet_->MeasureText(text, size)
                        : Standard14Fonts::Measure(standard_, text, size);
}

std::vector<int> PhysicalFont::GlyphIds(std::u16string_view text) const {
    if (!eingebettet_)
        throw InvalidOperationException(
            u"GlyphIds ist nur fuer eingebettete Schriften gueltig; diese Schrift "
            u"ist eine Standard-14-Schrift (siehe EncodeWinAnsi).");
    return eingebettet_->GlyphIdsForText(text);
}

// Outlines -------------------------------------------------------------------------------

constexpr std::u16string_view Vorsilbe = u"Tervan.Global.Fonts.StandardFonts.";

std::optional<std::u16string> StandardFontOutlineSource::ResourceFor(std::u16string_view baseFont) {
    // Six letters and "+" tell subsets of a font apart.
    if (size_t plus = baseFont.find(u'+'); plus != std::u16string_view::npos && plus + 1 < baseFont.size())
        baseFont.remove_prefix(plus + 1);
    auto hat = [&](std::u16string_view teil) {
        // Written as a sum, because the difference of the sizes would wrap around when `teil` is
        // longer than the name.
        for (size_t i = 0; i + teil.size() <= baseFont.size(); i++)
            if (Gleich(baseFont.substr(i, teil.size()), teil, GrossKlein::Egal))
                return true;
        return false;
    };
    if (hat(u"Symbol") || hat(u"Dingbats"))
        return {};
    // Weight and slant are ignored, so "Times-Italic" gets the regular face. Names that match
    // nothing, even an empty one, end with the last file.
    const char16_t* name = hat(u"Courier") || hat(u"Mono") ? u"texgyrecursor-regular.otf"
                           : hat(u"Times")                 ? u"texgyretermes-regular.otf"
                                                           : u"texgyreheros-regular.otf";
    return std::u16string(Vorsilbe) + name;
}

std::optional<Bytes> StandardFontOutlineSource::Lies(std::u16string_view resource) {
    constexpr std::u16string_view ordner = u"/usr/share/texmf/fonts/opentype/public/tex-gyre/";
    constexpr int64_t hoechstens = 10 << 20;
    // The rest of the name is appended to the folder, and a slash in it could lead elsewhere.
    if (!resource.starts_with(Vorsilbe) || resource.find(u'/') != std::u16string_view::npos)
        return {};
    try {
        return LiesDatei(std::u16string(ordner) += resource.substr(Vorsilbe.size()), hoechstens);
    } catch (const IOException&) {
        return {};
    }
}

} // namespace Tervan::Global::Fonts
