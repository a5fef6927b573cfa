/*
 * Translates control templates and data templates into C# variables whose value is built from a
 * lambda. Each template gets its own frame and name scope, then EinzigesKind picks the root, and
 * SchreibeLambda writes the body that builds it. The variable is taken and the opening line
 * written only once a root is found, so the parenthesis opened by the caller is always closed by
 * SchreibeLambda.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

std::optional<Wert> Uebersetzer::BaueControlTemplate(const LxKnoten& knoten, Rahmen& eltern) {
    const Steckbrief* ziel = stile_.Zieltyp(knoten, eltern, u"Tervan.UI.Controls.Control");
    if (!ziel)
        return std::nullopt;
    for (const LxAttribut& a : knoten.Attribute)
        if (!(a.Ns == XNamensraum && a.Name == u"Key") && !(a.Ns.empty() && a.Name == u"TargetType"))
            MeldeAn(u"LX0700", a, knoten.Name, u" kennt „", a.Name, u"“ nicht.");
    const LxKnoten* trigger = nullptr;
    std::vector<const LxKnoten*> inhalt;
    for (const LxKnoten& kind : knoten.Kinder)
        if (kind.Ns != MarkupNamensraum || kind.Name != u"ControlTemplate.Triggers")
            inhalt.push_back(&kind);
        else if (!trigger)
            trigger = &kind;
        else
            MeldeAn(u"LX0701", kind, u"ControlTemplate.Triggers steht doppelt.");
    // The frame keeps the address of this entry, so it has to stay in place while nested templates
    // append further ones.
    Vorlagenrahmen& angaben = vorlagen_.emplace_back();
    angaben.Ziel = ziel;
    Rahmen& rahmen = NeuerRahmen(eltern);
    rahmen.Namen = &NeuerNamensbereich();
    rahmen.Vorlage = &angaben;
    MerkeElement(knoten, *kunde_.ControlTemplate, rahmen);
    const LxKnoten* wurzel = EinzigesKind(knoten, inhalt, rahmen);
    if (!wurzel)
        return std::nullopt;

    Wert vorlage{.Ausdruck = NeueVariable(), .Typ = kunde_.ControlTemplate, .StilZiel = ziel};
    // Drops the first character of the variable name: a variable v7 would give 7, and the lambda
    // parameters b7 and k7. Nested lambdas thus do not hide each other's parameters.
    angaben.Nummer = vorlage.Ausdruck.substr(1);
    // Has to run before SchreibeLambda, because the code that builds the parts reaches these
    // entries through the frame.
    if (trigger)
        Vorlagentrigger::LiesZiele(*trigger, angaben);
    schreiber_.Zeile({u"var ", vorlage.Ausdruck, u" = global::Tervan.UI.Controls.ControlTemplate.Fuer<",
                      ziel->Voll, u">((b", angaben.Nummer, u", k", angaben.Nummer, u") =>"},
                     knoten.Ort, knoten.Name.size());
    SchreibeLambda(*wurzel, rahmen, kunde_.UIElement, trigger);
    return vorlage;
}

std::optional<Wert> Uebersetzer::BaueDatenvorlage(const LxKnoten& knoten, Rahmen& eltern, bool istPanel) {
    Rahmen& rahmen = NeuerRahmen(eltern);
    rahmen.Namen = &NeuerNamensbereich();
    rahmen.Vorlage = nullptr;
    rahmen.InDatenvorlage = true;
    // The content has a data context of its own, so neither the outer data type nor its failure
    // may carry over from the parent frame.
    rahmen.Daten = nullptr;
    rahmen.DatenUngueltig = false;
    // A panel template has no data type; there x:DataType falls through to the report like an
    // unknown attribute.
    for (const LxAttribut& a : knoten.Attribute)
        if (a.Ns == XNamensraum && a.Name == u"DataType" && !istPanel)
            SetzeDatentyp(a, rahmen);
        else if (a.Ns != XNamensraum || a.Name != u"Key")
            MeldeAn(u"LX0700", a, knoten.Name, u" kennt „", a.Name, u"“ nicht.");
    std::vector<const LxKnoten*> inhalt;
    for (const LxKnoten& kind : knoten.Kinder)
        inhalt.push_back(&kind);
    const LxKnoten* wurzel = EinzigesKind(knoten, inhalt, rahmen);
    if (!wurzel)
        return std::nullopt;

    Wert vorlage{.Ausdruck = NeueVariable(),
                 .Typ = istPanel ? kunde_.ItemsPanelTemplate : kunde_.DataTemplate};
    schreiber_.Zeile({u"var ", vorlage.Ausdruck, u" = new global::Tervan.UI.Controls.", knoten.Name, u"(",
                      istPanel ? u"()" : u'd' + vorlage.Ausdruck.substr(1), u" =>"},
                     knoten.Ort, knoten.Name.size());
    SchreibeLambda(*wurzel, rahmen, istPanel ? kunde_.Panel : kunde_.UIElement, nullptr);
    return vorlage;
}

/// The function that builds the tree anew each time. It has to give a `wurzeltyp`, where the project knows
/// that.
void Uebersetzer::SchreibeLambda(const LxKnoten& wurzel, Rahmen& rahmen, const Steckbrief* wurzeltyp,
                                 const LxKnoten* trigger) {
    schreiber_.Zeile({u"{"});
    schreiber_.Einrueckung++;
    auto objekt = BaueObjekt(wurzel, rahmen);
    if (objekt && trigger)
        trigger_.Baue(*trigger, rahmen);
    // Runs after the triggers, which still look up parts by name, and also when the root could not
    // be built.
    SchliesseBereich(**rahmen.Namen);
    if (objekt && wurzeltyp && !objekt->Typ->Passt(wurzeltyp)) {
        MeldeAn(u"LX0700", wurzel, u"Die Wurzel der Vorlage muss ", wurzeltyp->Name(), u" sein, nicht ",
                objekt->Typ->Name(), u".");
        objekt.reset();
    }
    // After an error null! keeps the written lambda complete, so the lines that follow still fit.
    schreiber_.Zeile({u"return ", objekt ? objekt->Ausdruck : u"null!", u";"});
    schreiber_.Einrueckung--;
    schreiber_.Zeile({u"});"});
}

const LxKnoten* Uebersetzer::EinzigesKind(const LxKnoten& knoten, Knotenfolge kinder, Rahmen& rahmen) {
    const LxKnoten* einziges = nullptr;
    size_t anzahl = 0;
    // Blank text between elements does not count: spaces, a Border and a line break give one
    // child, two Borders give two.
    for (const LxKnoten* kind : kinder)
        if (!kind->IstText() || !IstLeer(*kind->Text)) {
            einziges = kind;
            anzahl++;
        }
    // A single piece of text that is not blank also counts as one, but it cannot be a root.
    if (anzahl == 1 && !einziges->IstText())
        return einziges;
    // On failure none of the children gets built, so each is handed to LassAus instead.
    for (const LxKnoten* kind : kinder)
        LassAus(*kind, rahmen);
    MeldeAn(u"LX0700", knoten, knoten.Name, u" braucht genau ein Wurzelelement.");
    return nullptr;
}

} // namespace Tervan::UI::Larix
