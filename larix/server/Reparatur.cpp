#include "larix/server/Reparatur.h"

#include <algorithm>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

bool ErklaertNamensraum(std::u16string_view name) { return name == u"xmlns" || name.starts_with(u"xmlns:"); }

void HaengeWertAn(std::u16string& ziel, std::u16string_view wert) {
    for (const char16_t c : wert)
        if (c == u'"')
            ziel += u"&quot;";
        else
            ziel += c;
}

/// The tag with its complete attributes, without the one that is being typed.
void HaengeTagAn(std::u16string& ziel, const Kontext& kontext) {
    const Tag& tag = *kontext.Tag;
    ziel.append(u"<").append(tag.Name);
    for (const TagAttribut& attribut : tag.Attribute) {
        const bool wirdGetippt = kontext.Attribut && attribut.NameAnfang == kontext.Attribut->NameAnfang;
        if (!attribut.Vollstaendig || (wirdGetippt && !ErklaertNamensraum(attribut.Name)) ||
            tag.Attribut(attribut.Name) != &attribut)
            continue;
        ziel.append(u" ").append(attribut.Name).append(u"=\"");
        HaengeWertAn(ziel, attribut.Wert);
        ziel += u'"';
    }
    ziel += u" />";
}

} // namespace

std::u16string Reparatur::Repariere(std::u16string_view text, const Kontext& kontext, size_t offset) {
    std::u16string ergebnis;
    ergebnis.reserve(text.size() + 64);
    if (kontext.Tag) {
        ergebnis = text.substr(0, kontext.Tag->Anfang);
        if (kontext.Art >= KontextArt::Attributstelle && !kontext.Tag->Name.empty())
            HaengeTagAn(ergebnis, kontext);
    } else {
        ergebnis = text.substr(0, OhneHalbeEntitaet(text, std::min(offset, text.size())));
    }
    for (size_t i = kontext.Offen.size(); i-- > 0;)
        ergebnis.append(u"</").append(kontext.Offen[i].Name).append(u">");
    return ergebnis;
}

std::u16string Reparatur::OhneHalbes(std::u16string_view text, std::span<const Stueck> stuecke) {
    std::u16string ergebnis(text);
    const auto loesche = [&](const Tag& tag) {
        std::fill(ergebnis.begin() + static_cast<ptrdiff_t>(tag.Anfang),
                  ergebnis.begin() + static_cast<ptrdiff_t>(*tag.Ende), u' ');
    };
    std::vector<Tag> offene;
    for (size_t i = 0; i < stuecke.size();) {
        const size_t erstes = i;
        if (stuecke[i].Art != StueckArt::TagAuf && stuecke[i].Art != StueckArt::EndTagAuf) {
            i++;
            continue;
        }
        Tag tag = Kontextleser::LiesTag(text, stuecke, i);
        const bool ganz =
            tag.Ende && !tag.Name.empty() && std::ranges::all_of(tag.Attribute, &TagAttribut::Vollstaendig);
        if (!tag.Ende)
            tag.Ende = i < stuecke.size() ? stuecke[i].Anfang : text.size();
        if (!ganz) {
            loesche(tag);
        } else if (stuecke[erstes].Art == StueckArt::TagAuf) {
            if (!tag.Leer)
                offene.push_back(std::move(tag));
        } else if (std::ranges::find(offene, tag.Name, &Tag::Name) == offene.end()) {
            loesche(tag);
        } else {
            for (; offene.back().Name != tag.Name; offene.pop_back())
                loesche(offene.back());
            offene.pop_back();
        }
    }
    std::ranges::for_each(offene, loesche);
    return ergebnis;
}

size_t Reparatur::OhneHalbeEntitaet(std::u16string_view text, size_t offset) {
    constexpr size_t laengste = 12;
    for (size_t i = offset; i > 0 && offset - i < laengste;) {
        const char16_t c = text[--i], klein = c | 0x20;
        if (c == u'&')
            return i;
        if (c != u'#' && !(c >= u'0' && c <= u'9') && !(klein >= u'a' && klein <= u'z'))
            break;
    }
    return offset;
}

} // namespace Tervan::UI::Larix::Sprachserver
