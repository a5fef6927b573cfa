/*
 * Finds out what the cursor is on by walking the pieces from the start of the text up to it.
 * `Lies` keeps the elements still open in `Offen`, reads each tag as a whole with `LiesTag`, and
 * leaves the tag that holds the cursor to `LiesImTag`, which tells name, attribute and value
 * apart. An unfinished tag ends at the first piece that can't belong to it. Names and values are
 * views, so the text must outlive the result.
 */
#include "larix/server/Kontextleser.h"

#include "basis/text/Text.h"

#include <unordered_set>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr size_t MaxTiefe = 1000;

// Closes the innermost tag of this name with everything inside it, so "</A>" after "<A><B>"
// removes both. An end tag that matches nothing changes nothing.
void Schliesse(std::vector<Tag>& offen, std::u16string_view name) {
    for (size_t i = offen.size(); i-- > 0;)
        if (offen[i].Name == name)
            return offen.resize(i);
}

/// The prefix that an attribute declares.
std::optional<std::u16string_view> ErklaertesPraefix(std::u16string_view attribut) {
    if (attribut == u"xmlns")
        return u"";
    if (attribut.starts_with(u"xmlns:"))
        return attribut.substr(6);
    return std::nullopt;
}

// Both ends count, so a cursor directly behind the last character is still on the word.
bool LiegtIn(size_t ort, size_t anfang, size_t laenge) { return anfang <= ort && ort <= anfang + laenge; }

void LiesImTag(std::u16string_view text, bool endTag, size_t ort, Kontext& kontext) {
    const Tag& tag = *kontext.Tag;
    const auto setze = [&](KontextArt art, size_t anfang) {
        kontext.Art = art;
        kontext.Anfang = std::min(anfang, ort);
        kontext.Getippt = text.substr(kontext.Anfang, ort - kontext.Anfang);
    };
    if (ort <= tag.NameAnfang + tag.Name.size()) {
        setze(endTag ? KontextArt::Endtag : KontextArt::Starttag, tag.NameAnfang);
        // `setze` stops at the cursor, so that the length can't wrap around. Here the real start
        // is put back, which can lie behind the cursor when that stands between "<" and "/".
        kontext.Anfang = tag.NameAnfang;
        return;
    }
    setze(KontextArt::Keine, ort);
    if (endTag)
        return;
    for (const TagAttribut& attribut : tag.Attribute) {
        const bool imNamen = LiegtIn(ort, attribut.NameAnfang, attribut.Name.size());
        if (!imNamen && !(attribut.WertAnfang && LiegtIn(ort, *attribut.WertAnfang, attribut.Wert.size())))
            continue;
        kontext.Attribut = attribut;
        return imNamen ? setze(KontextArt::Attributstelle, attribut.NameAnfang)
                       : setze(KontextArt::Attributwert, *attribut.WertAnfang);
    }
    // Behind a "=" a value is due, so no attribute can begin there, as in "Width= ".
    const std::u16string_view davor = Trimme(text.substr(tag.Anfang + 1, ort - tag.Anfang - 1));
    if (!davor.ends_with(u'='))
        kontext.Art = KontextArt::Attributstelle;
}

} // namespace

const TagAttribut* Tag::Attribut(std::u16string_view name) const {
    for (const TagAttribut& attribut : Attribute)
        if (attribut.Name == name)
            return &attribut;
    return nullptr;
}

std::optional<std::u16string_view> Kontext::Namensraum(std::u16string_view praefix) const {
    for (const auto& [name, uri] : Namensraeume())
        if (name == praefix)
            return uri;
    return std::nullopt;
}

std::vector<Kontext::Praefix> Kontext::Namensraeume() const {
    std::vector<Praefix> ergebnis;
    std::unordered_set<std::u16string_view> bekannte;
    const auto nimm = [&](const Sprachserver::Tag& tag) {
        for (const TagAttribut& attribut : tag.Attribute)
            if (const auto praefix = ErklaertesPraefix(attribut.Name);
                praefix && bekannte.insert(*praefix).second)
                ergebnis.emplace_back(*praefix, attribut.Wert);
    };
    // From the inside out, so that the first declaration of a prefix hides those further out.
    if (Tag)
        nimm(*Tag);
    for (size_t i = Offen.size(); i-- > 0;)
        nimm(Offen[i]);
    return ergebnis;
}

Tag Kontextleser::LiesTag(std::u16string_view text, std::span<const Stueck> stuecke, size_t& index) {
    // Past the last piece this answers Text, which spares the bounds checks when looking ahead.
    const auto art = [&](size_t i) { return i < stuecke.size() ? stuecke[i].Art : StueckArt::Text; };
    const auto worte = [&](const Stueck& stueck) { return text.substr(stueck.Anfang, stueck.Laenge); };
    Tag tag{.Anfang = stuecke[index].Anfang, .NameAnfang = stuecke[index].Ende()};
    if (art(++index) == StueckArt::ElementName)
        tag.Name = worte(stuecke[index++]);
    for (; index < stuecke.size(); index++) {
        const Stueck& stueck = stuecke[index];
        switch (stueck.Art) {
        case StueckArt::TagZu:
        case StueckArt::LeerTagZu:
            tag.Ende = stueck.Ende();
            tag.Leer = stueck.Art == StueckArt::LeerTagZu;
            index++;
            return tag;
        case StueckArt::AttributName: {
            TagAttribut& attribut = tag.Attribute.emplace_back();
            attribut.Name = worte(stueck);
            attribut.NameAnfang = stueck.Anfang;
            // Without a value, WertAnfang stays empty, and the loop skips a lone "=" in its next
            // round.
            if (art(index + 1) != StueckArt::Gleich || art(index + 2) != StueckArt::Wert)
                break;
            const Stueck& wert = stuecke[index += 2];
            attribut.Vollstaendig = !wert.Offen;
            attribut.WertAnfang = wert.Anfang + 1;
            // A closed '1' has length 3 and an open '1 has length 2; both give one character.
            attribut.Wert = worte(wert).substr(1, wert.Laenge - (wert.Offen ? 1 : 2));
            break;
        }
        case StueckArt::Gleich:
        case StueckArt::Wert:
        case StueckArt::Fremd:
            break;
        default:
            // The piece isn't consumed, so the caller reads on from it, and Ende stays empty.
            return tag;
        }
    }
    return tag;
}

Kontext Kontextleser::Lies(std::u16string_view text, std::span<const Stueck> stuecke, size_t offset) {
    offset = std::min(offset, text.size());
    Kontext kontext{.Anfang = offset};
    for (size_t i = 0; i < stuecke.size() && stuecke[i].Anfang < offset;) {
        const Stueck& stueck = stuecke[i];
        if (stueck.Art != StueckArt::TagAuf && stueck.Art != StueckArt::EndTagAuf) {
            i++;
            // Comments and the like offer nothing while the cursor is in them. An open one still
            // holds a cursor at its very end.
            if (stueck.Art == StueckArt::Text || (offset >= stueck.Ende() && !stueck.Offen))
                continue;
            kontext.Art = KontextArt::Keine;
            return kontext;
        }
        const bool endTag = stueck.Art == StueckArt::EndTagAuf;
        Tag tag = LiesTag(text, stuecke, i);
        // The cursor behind the ">" is outside; in front of the next piece it still is in an unfinished tag.
        const size_t ende = tag.Ende ? *tag.Ende : (i < stuecke.size() ? stuecke[i].Anfang : text.size()) + 1;
        // In "<A><Bu</A>" the piece after "<Bu" begins at 6, so `ende` is 7 and a cursor at 6 is
        // still in the tag.
        if (offset < ende) {
            kontext.Tag = std::move(tag);
            LiesImTag(text, endTag, offset, kontext);
            return kontext;
        }
        // Only finished start tags become parents; beyond `MaxTiefe` further ones are left out.
        if (endTag)
            Schliesse(kontext.Offen, tag.Name);
        else if (tag.Ende && !tag.Leer && kontext.Offen.size() < MaxTiefe)
            kontext.Offen.push_back(std::move(tag));
    }
    return kontext;
}

} // namespace Tervan::UI::Larix::Sprachserver
