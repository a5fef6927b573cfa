/*
 * Maps a script to the tags under which fonts file its rules, by searching a constant table.
 * ScriptShaper puts these tags before the general ones when it asks a font for features, and picks
 * a shaper by the tag that was found. A script without an entry gets no shaper at all, so adding
 * one here changes how its text is shaped.
 */
#include "global/text/Schriftnamen.h"

#include <algorithm>
#include <iterator>

namespace Tervan::Global::Text {

namespace {

using Fonts::Tag;

/// Some scripts have had their rules written anew, under a new name.
constexpr struct {
    Script Schrift;
    // Newest name first. Places left over hold an empty Tag, which marks the end of the list; a
    // script with three names fills the row and has no such mark.
    Tag Namen[3];
} Alle[] = {
    {Script::Adlam, {"adlm"}},
    {Script::Ahom, {"ahom"}},
    {Script::Arabic, {"arab"}},
    {Script::Balinese, {"bali"}},
    {Script::Batak, {"batk"}},
    {Script::Bengali, {"bng3", "bng2", "beng"}},
    {Script::Bhaiksuki, {"bhks"}},
    {Script::Brahmi, {"brah"}},
    {Script::Buginese, {"bugi"}},
    {Script::Buhid, {"buhd"}},
    {Script::Chakma, {"cakm"}},
    {Script::Cham, {"cham"}},
    {Script::Devanagari, {"dev3", "dev2", "deva"}},
    {Script::Dogra, {"dogr"}},
    {Script::Grantha, {"gran"}},
    {Script::Gujarati, {"gjr3", "gjr2", "gujr"}},
    {Script::Gunjala_Gondi, {"gong"}},
    {Script::Gurmukhi, {"gur3", "gur2", "guru"}},
    {Script::Hanifi_Rohingya, {"rohg"}},
    {Script::Hanunoo, {"hano"}},
    {Script::Hebrew, {"hebr"}},
    {Script::Javanese, {"java"}},
    {Script::Kaithi, {"kthi"}},
    {Script::Kannada, {"knd3", "knd2", "knda"}},
    {Script::Kayah_Li, {"kali"}},
    {Script::Kharoshthi, {"khar"}},
    {Script::Khmer, {"khmr"}},
    {Script::Khojki, {"khoj"}},
    {Script::Khudawadi, {"sind"}},
    {Script::Lepcha, {"lepc"}},
    {Script::Limbu, {"limb"}},
    {Script::Mahajani, {"mahj"}},
    {Script::Malayalam, {"mlm3", "mlm2", "mlym"}},
    {Script::Mandaic, {"mand"}},
    {Script::Manichaean, {"mani"}},
    {Script::Marchen, {"marc"}},
    {Script::Masaram_Gondi, {"gonm"}},
    {Script::Meetei_Mayek, {"mtei"}},
    {Script::Modi, {"modi"}},
    {Script::Mongolian, {"mong"}},
    {Script::Myanmar, {"mym2", "mymr"}},
    {Script::Newa, {"newa"}},
    {Script::Nko, {"nko "}},
    {Script::Oriya, {"ory3", "ory2", "orya"}},
    {Script::Phags_Pa, {"phag"}},
    {Script::Psalter_Pahlavi, {"phlp"}},
    {Script::Rejang, {"rjng"}},
    {Script::Saurashtra, {"saur"}},
    {Script::Sharada, {"shrd"}},
    {Script::Siddham, {"sidd"}},
    {Script::Sinhala, {"sinh"}},
    {Script::Sogdian, {"sogd"}},
    {Script::Soyombo, {"soyo"}},
    {Script::Sundanese, {"sund"}},
    {Script::Syloti_Nagri, {"sylo"}},
    {Script::Syriac, {"syrc"}},
    {Script::Tagalog, {"tglg"}},
    {Script::Tagbanwa, {"tagb"}},
    {Script::Tai_Tham, {"lana"}},
    {Script::Takri, {"takr"}},
    {Script::Tamil, {"tml3", "tml2", "taml"}},
    {Script::Telugu, {"tel3", "tel2", "telu"}},
    {Script::Tibetan, {"tibt"}},
    {Script::Tifinagh, {"tfng"}},
    {Script::Tirhuta, {"tirh"}},
    {Script::Zanabazar_Square, {"zanb"}},
};

} // namespace

// The span points into the constant table, so it stays valid for the whole run of the program and
// callers need not copy it.
std::span<const Tag> Schriftnamen(Script schrift) {
    auto* stelle =
        std::find_if(std::begin(Alle), std::end(Alle), [&](auto& e) { return e.Schrift == schrift; });
    // Latin, for example, has no row and ends here.
    if (stelle == std::end(Alle))
        return {};
    // The length is the distance to the first empty Tag. Myanmar has "mym2", "mymr" and one empty
    // place, which gives 2; Devanagari has no empty place, so the search stops at the end of the
    // row and gives 3.
    return {stelle->Namen, size_t(std::find(stelle->Namen, std::end(stelle->Namen), Tag()) - stelle->Namen)};
}

} // namespace Tervan::Global::Text
