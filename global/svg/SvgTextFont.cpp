/*
 * Picks a built-in standard font for a CSS-like family list. Resolve splits the list at commas,
 * strips each entry and looks it up in a fixed table of three families; the first known entry
 * decides. Weight and slant are then added as an offset to that family's regular font.
 */
#include "global/svg/SvgTextFont.h"

#include "basis/text/Text.h"

namespace Tervan::Global::Svg {

namespace {

using Fonts::StandardFont;

struct Familie {
    StandardFont Schrift; // the first of four: regular, bold, italic, bold italic
    std::initializer_list<std::u16string_view> Namen;
};

const Familie Familien[] = {
    {StandardFont::TimesRoman,
     {u"serif", u"times", u"times new roman", u"cambria", u"georgia", u"garamond", u"palatino",
      u"palatino linotype", u"constantia", u"book antiqua", u"dejavu serif", u"nimbus roman",
      u"liberation serif"}},
    {StandardFont::Helvetica,
     {u"sans-serif", u"arial", u"arial narrow", u"helvetica", u"helvetica neue", u"lato", u"roboto",
      u"tahoma", u"calibri", u"verdana", u"segoe ui", u"noto sans", u"open sans", u"dejavu sans",
      u"nimbus sans", u"trebuchet ms", u"liberation sans"}},
    {StandardFont::Courier,
     {u"monospace", u"courier", u"courier new", u"consolas", u"menlo", u"monaco", u"lucida console",
      u"source code pro", u"nimbus mono ps", u"liberation mono", u"dejavu sans mono"}},
};

std::u16string_view OhneQuotes(std::u16string_view name) {
    name = Trimme(name);
    // Strips quotes singly from each end, so an unpaired quote goes too.
    while (!name.empty() && (name.front() == u'"' || name.front() == u'\''))
        name.remove_prefix(1);
    while (!name.empty() && (name.back() == u'"' || name.back() == u'\''))
        name.remove_suffix(1);
    return Trimme(name);
}

const Familie* Finde(std::u16string_view name) {
    // Whole names are compared, so "dejavu sans mono" can't end up with "dejavu sans".
    for (const Familie& familie : Familien)
        for (std::u16string_view bekannter : familie.Namen)
            if (Gleich(name, bekannter, GrossKlein::EgalAscii))
                return &familie;
    return nullptr;
}

} // namespace

StandardFont SvgTextFont::Resolve(std::u16string_view fontFamily, bool bold, bool italic,
                                  std::u16string_view* matched) {
    // An unknown or empty list falls back to this family.
    StandardFont familie = StandardFont::Helvetica;
    if (matched)
        *matched = {};
    for (std::u16string_view teil : Teile(fontFamily, u',')) {
        const std::u16string_view name = OhneQuotes(teil);
        if (const Familie* fund = Finde(name)) {
            familie = fund->Schrift;
            // This is a view, so the characters behind it must outlive the caller's use of it.
            if (matched)
                *matched = name;
            break;
        }
    }
    // Relies on the four styles being adjacent in StandardFont: TimesRoman + 1 is TimesBold,
    // Helvetica + 1 + 2 is HelveticaBoldOblique.
    return static_cast<StandardFont>(static_cast<int>(familie) + bold + 2 * italic);
}

} // namespace Tervan::Global::Svg
