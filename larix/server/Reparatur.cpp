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
