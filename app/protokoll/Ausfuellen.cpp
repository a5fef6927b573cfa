/*
 * Puts values in place of "${name}" in the texts of a JSON value, however deep they lie. Fuelle
 * builds a new value and leaves the given one as it is; Namen and Nennt tell beforehand which
 * names are asked for. The three look at the values of objects, not at their keys.
 */
#include "app/protokoll/Ausfuellen.h"

#include "basis/text/Text.h"

namespace Tervan::Studio {

// A text comes without quotes, anything else as its JSON: the number 5 becomes "5".
std::u16string AlsTeil(const Json& wert) {
    const auto text = wert.AlsText();
    return text ? std::u16string(*text) : VonUtf8(wert.Schreibe());
}

namespace {

// With x = 5, "a${x}b" becomes the text "a5b", but "${x}" alone the number 5. What was put in
// isn't searched again, so a value may have "${" in it.
Json FuelleText(std::u16string_view text, const Fuellwerte& werte) {
    std::u16string ergebnis;
    for (size_t ort = 0;;) {
        const size_t anfang = text.find(u"${", ort), ende = text.find(u'}', anfang);
        // No further name, or one without an end: the rest is taken over as it stands.
        if (ende == text.npos || anfang == text.npos)
            return ergebnis += text.substr(ort);
        const auto wert = werte.find(std::u16string(text.substr(anfang + 2, ende - anfang - 2)));
        if (anfang == 0 && ende + 1 == text.size() && wert != werte.end())
            return wert->second;
        ergebnis += text.substr(ort, anfang - ort);
        // An unknown name keeps its "${" and "}".
        ergebnis += wert == werte.end() ? std::u16string(text.substr(anfang, ende + 1 - anfang))
                                        : AlsTeil(wert->second);
        ort = ende + 1;
    }
}

void SammleNamen(const Json& json, std::set<std::u16string>& namen) {
    const std::u16string_view text = json.AlsText().value_or(u"");
    for (size_t anfang = 0, ende; (anfang = text.find(u"${", anfang)) != text.npos; anfang = ende) {
        ende = text.find(u'}', anfang);
        // Without a closing brace here, there can be none further on.
        if (ende == text.npos)
            return;
        namen.emplace(text.substr(anfang + 2, ende - anfang - 2));
    }
    for (const Json& eintrag : json.AlsListe())
        SammleNamen(eintrag, namen);
    for (const auto& [name, wert] : json.AlsObjekt())
        SammleNamen(wert, namen);
}

} // namespace

std::set<std::u16string> Namen(const Json& json) {
    std::set<std::u16string> namen;
    SammleNamen(json, namen);
    return namen;
}

Json Fuelle(const Json& json, const Fuellwerte& werte) {
    if (const auto text = json.AlsText())
        return FuelleText(*text, werte);
    if (json.IstListe()) {
        Json::Liste liste;
        for (const Json& eintrag : json.AlsListe())
            liste.push_back(Fuelle(eintrag, werte));
        return liste;
    }
    if (json.IstObjekt()) {
        Json::Objekt objekt;
        for (const auto& [name, wert] : json.AlsObjekt())
            objekt.push_back({name, Fuelle(wert, werte)});
        return objekt;
    }
    return json;
}

bool Nennt(const Json& json, std::u16string_view name) {
    // The name has to fill the braces exactly: "${ab}" doesn't name "a".
    if (const auto text = json.AlsText())
        return text->find(u"${" + std::u16string(name) + u"}") != text->npos;
    const auto einer = [&](const Json& wert) { return Nennt(wert, name); };
    return std::ranges::any_of(json.AlsListe(), einer) ||
           std::ranges::any_of(json.AlsObjekt(), einer, &Json::Mitglied::Wert);
}

} // namespace Tervan::Studio
