/*
 * Turns type names from the markup into type descriptions. An element brings its namespace along,
 * while written text first goes through LoeseTyp, which resolves its prefix with the frame. Both
 * paths end in LoeseTypImNamensraum, where one usable type has to remain among the candidates;
 * failure gives null.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::UI::Larix {

const Steckbrief* Uebersetzer::ElementTyp(const LxKnoten& knoten) {
    return LoeseTypImNamensraum(knoten.Ns, knoten.Name, knoten.Ort, knoten.Name.size());
}

const Steckbrief* Uebersetzer::LoeseTyp(std::u16string_view text, const Rahmen& rahmen, Ort ort) {
    const size_t laenge = text.size();
    text = Trimme(text);
    const size_t doppelpunkt = text.find(u':');
    const std::u16string_view praefix = text.substr(0, doppelpunkt == text.npos ? 0 : doppelpunkt);
    // Without a colon the position is npos, and npos + 1 wraps to 0, so the whole text becomes the
    // name. The text local:Karte gives local and Karte.
    const std::u16string_view name = text.substr(doppelpunkt + 1);
    auto uri = rahmen.Uri(praefix);
    if (!uri && !praefix.empty()) {
        Melde(u"LX0101", ort, laenge, u"Der Präfix „", praefix, u"“ ist nicht erklärt.");
        return nullptr;
    }
    // Only the empty prefix can lack a URI here; it then stands for the markup namespace.
    return LoeseTypImNamensraum(uri.value_or(MarkupNamensraum), name, ort, laenge);
}

const Steckbrief* Uebersetzer::LoeseTypImNamensraum(std::u16string_view uri, std::u16string_view name,
                                                    Ort ort, size_t laenge) {
    if (!Typkunde::IstTypNamensraum(uri)) {
        Melde(u"LX0101", ort, laenge, u"Unbekannter Namensraum „", uri, u"“; erlaubt sind ", MarkupNamensraum,
              u", ", XNamensraum, u" und using:Namensraum.");
        return nullptr;
    }
    const Steckbrief* typ = nullptr;
    for (const Steckbrief* kandidat : kunde_.Kandidaten(uri, name)) {
        // Skipping before the ambiguity check keeps a type the class cannot use from making a
        // usable one ambiguous.
        if (!klasse_.KannNutzen(*kandidat))
            continue;
        if (typ && !typ->IstGleich(*kandidat)) {
            Melde(u"LX0102", ort, laenge, u"„", name, u"“ ist mehrdeutig: ", typ->Anzeige(), u" und ",
                  kandidat->Anzeige(), u".");
            return nullptr;
        }
        typ = kandidat;
    }
    if (typ)
        Merke(FundArt::Typ, ort, laenge, name, typ->Typ);
    else if (!std::ranges::all_of(Teile(name, u'.'), CSharp::SyntaxFacts::IsValidIdentifier))
        Melde(u"LX0102", ort, laenge, u"„", name, u"“ ist kein gültiger Typname.");
    else if (!klasse_.Basis() || !kunde_.IstUnbekannt(uri)) // without its base, there is no class
        Melde(u"LX0102", ort, laenge, u"Typ „", name, u"“ nicht gefunden (Namensraum ", uri, u").");
    return typ;
}

void Uebersetzer::SetzeDatentyp(const LxAttribut& attribut, Rahmen& rahmen) {
    rahmen.Daten = LoeseTyp(attribut.Wert, rahmen, attribut.WertOrt);
    // Tells a data type that failed to resolve apart from none being given; Daten is null in both
    // cases.
    rahmen.DatenUngueltig = !rahmen.Daten;
}

} // namespace Tervan::UI::Larix
