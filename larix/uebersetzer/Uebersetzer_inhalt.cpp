/*
 * Sets properties from what stands inside an element: property elements such as <Grid.Children>
 * and plain content. SetzeEigenschaftselement and SetzeInhalt find the target, note its name in
 * gesetzt so that a second setting is reported, and pass the children to Fuelle. Fuelle decides
 * between one value and a collection. Child elements go to BaueObjekt with an Anschluss that says
 * where the result belongs, while texts are converted and written here.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/dokument/Textinhalt.h"
#include "plattform/csharp/Syntaxregeln.h"

using Tervan::CSharp::ObjectDisplay::FormatLiteral;

namespace Tervan::UI::Larix {

/// False when an attribute, a property element or the content has set the property before.
bool Uebersetzer::MerkeGesetzt(const LxKnoten& knoten, std::u16string_view name, Gesetzt& gesetzt) {
    // Attributes are not in gesetzt but are looked up on the node. With Text="A" on the element, a
    // property element for Text fails the first test; without the attribute, a second such element
    // fails the other one.
    if (knoten.Attribut(u"", name) || std::ranges::find(gesetzt, name) != gesetzt.end())
        return false;
    gesetzt.push_back(name);
    return true;
}

// Property elements ---------------------------------------------------------------------------

void Uebersetzer::SetzeEigenschaftselement(const LxKnoten& eltern, const LxKnoten& kind, const Wert& objekt,
                                           Rahmen& rahmen, Gesetzt& gesetzt) {
    // This is reported without stopping, so the children are still translated and get their own
    // diagnoses.
    if (!kind.Attribute.empty())
        MeldeAn(u"LX0200", kind, u"Ein Eigenschaftselement hat keine Attribute.");
    // The name needs a dot, which Befuelle sees to. "Grid.Row" has it at 4, which gives the owner
    // "Grid" and the property "Row".
    const size_t punkt = kind.Name.find(u'.');
    const std::u16string_view name = kind.Name.substr(punkt + 1);
    const Steckbrief* besitzer =
        LoeseTypImNamensraum(kind.Ns, kind.Name.substr(0, punkt), kind.Ort, kind.Name.size());
    if (!besitzer)
        return LassInhaltAus(kind, rahmen);
    // If the object is of the owner's type or derived from it, the name means a property of its
    // own, searched from the object's type. Any other owner can only offer an attached property.
    const Ziel* ziel = objekt.Typ->IstAbleitung(*besitzer) ? objekt.Typ->SucheZiel(name)
                                                           : besitzer->SucheAngehaengt(name, *objekt.Typ);
    if (!ziel)
        LassInhaltAus(kind, rahmen);
    // For an owner that is itself unclear nobody can say that the property is missing, so the
    // children are passed over without a message.
    if (!ziel && besitzer->IstUnklar())
        return;
    if (!ziel)
        return MeldeAn(u"LX0200", kind, besitzer->Anzeige(), u" hat keine Eigenschaft „", name, u"“ für ",
                       objekt.Typ->Anzeige(), u".");
    MerkeEigenschaft(kind.Ort, kind.Name.size(), name, *ziel);
    if (!MerkeGesetzt(eltern, name, gesetzt)) {
        LassInhaltAus(kind, rahmen);
        return MeldeAn(u"LX0200", kind, u"„", name, u"“ ist doppelt gesetzt.");
    }
    if (SetztTrigger(eltern, kind, objekt, *ziel, rahmen))
        return;

    Rahmen& innerer = RahmenFuer(kind, rahmen);
    // The framework may lack the type, hence the test for null. Resources are entered one by one
    // under their keys and so don't go through Fuelle.
    if (kunde_.ResourceDictionary && ziel->Typ->IstGleich(*kunde_.ResourceDictionary))
        return SetzeRessourcen(kind, objekt, *ziel, rahmen, innerer);
    std::vector<const LxKnoten*> kinder;
    for (const LxKnoten& k : kind.Kinder)
        kinder.push_back(&k);
    Fuelle(kinder, objekt, *ziel, innerer);
}

/// Whether a trigger of the template sets the property, too. Then it needs a value that it can fall back on.
bool Uebersetzer::SetztTrigger(const LxKnoten& eltern, const LxKnoten& kind, const Wert& objekt,
                               const Ziel& ziel, const Rahmen& rahmen) {
    // True means that the clash has been reported and the caller must not set the property.
    // Triggers refer to an element by its x:Name, so one without a name can't clash.
    const LxAttribut* teil = eltern.Attribut(XNamensraum, u"Name");
    const Ziel* text =
        ziel.Name == u"Inlines" ? objekt.Typ->SucheZiel(u"Text") : nullptr; // another form of it
    // text is null unless the property is Inlines. With Inlines, a trigger that sets Text is a
    // clash as well, and the message then names Text.
    for (const Ziel* z : {&ziel, text})
        if (teil && z && trigger_.SucheGrundwert(Trimme(teil->Wert), *objekt.Typ, *z, rahmen)) {
            Melde(u"LX0701", kind.Ort, std::max<size_t>(kind.Name.size(), 1), u"„", z->Name,
                  u"“ setzt ein Trigger mit TargetName; der Grundwert steht dann als Attribut am Teil.");
            return true;
        }
    return false;
}

// Entries go into the dictionary that the object already has, addressed through its property. An
// explicit dictionary element is not created as an object; its children are entered in the same
// place as direct ones, only with a frame of their own.
void Uebersetzer::SetzeRessourcen(const LxKnoten& kind, const Wert& objekt, const Ziel& ziel, Rahmen& rahmen,
                                  Rahmen& innerer) {
    const std::u16string woerterbuch = Verbinde(objekt.Ausdruck, u".", ziel.EigenschaftBez);
    const LxKnoten* ausdruecklich = AusdruecklichesWoerterbuch(kind);
    if (!ausdruecklich)
        return TrageEin(kind.Kinder, woerterbuch, rahmen, innerer);
    // Its attributes are reported one by one, and the children are entered all the same.
    for (const LxAttribut& a : ausdruecklich->Attribute)
        MeldeAn(u"LX0501", a, u"Das Wörterbuch in Resources kennt „", a.Name,
                u"“ nicht; eine Wörterbuchdatei bindet MergedDictionaries ein.");
    TrageEin(ausdruecklich->Kinder, woerterbuch, rahmen, RahmenFuer(*ausdruecklich, innerer));
}

// Content -------------------------------------------------------------------------------------

void Uebersetzer::SetzeInhalt(const LxKnoten& knoten, std::span<const LxKnoten* const> inhalt,
                              const Wert& objekt, Rahmen& rahmen, Gesetzt& gesetzt) {
    // inhalt must not be empty; Befuelle makes sure of that before the call.
    const LxKnoten& erster = *inhalt[0];
    const std::u16string& name = objekt.Typ->Inhaltseigenschaft();
    if (name.empty()) {
        LassInhaltAus(knoten, rahmen);
        return Melde(
            u"LX0201", erster.Ort, std::max<size_t>(erster.Name.size(), 1), objekt.Typ->Anzeige(),
            u" hat keine Inhaltseigenschaft ([ContentProperty]); Kinder gehören in ein Eigenschaftselement.");
    }
    const Ziel* ziel = objekt.Typ->SucheZiel(name);
    if (!ziel)
        return MeldeAn(u"LX0201", knoten, u"Die Inhaltseigenschaft „", name, u"“ von ", objekt.Typ->Anzeige(),
                       u" fehlt.");
    // Befuelle has been through the property elements by now. If one of them set the content
    // property, the clash is reported here at the content, even when the content stands first in
    // the document.
    if (!MerkeGesetzt(knoten, name, gesetzt)) {
        LassInhaltAus(knoten, rahmen);
        return Melde(u"LX0200", erster.Ort, 1, u"„", name,
                     u"“ ist schon gesetzt; der Inhalt setzt sie noch einmal.");
    }
    if (SetztTrigger(knoten, erster, objekt, *ziel, rahmen))
        return;
    Fuelle(inhalt, objekt, *ziel, rahmen);
}

void Uebersetzer::Fuelle(std::span<const LxKnoten* const> kinder, const Wert& objekt, const Ziel& ziel,
                         Rahmen& rahmen) {
    // A collection without setter can only be added to. With a setter, a single child may be the
    // whole collection or one entry of it; it takes the path below, and Haenge decides by its
    // type.
    if (ziel.Eintrag && (!ziel.HatSetter || kinder.size() > 1))
        return FuelleSammlung(kinder, objekt, ziel, rahmen);

    const LxKnoten *einziger = nullptr, *erster = nullptr;
    std::u16string text; // also that on both sides of a comment
    size_t anzahl = 0;
    for (const LxKnoten* kind : kinder) {
        if (!kind->IstText()) {
            einziger = kind;
            anzahl++;
            continue;
        }
        if (!erster && !IstLeererInhalt(*kind->Text))
            erster = kind;
        text += *kind->Text;
    }
    // Elements count one each, the texts together at most one. Text on both sides of a comment
    // makes 0 + 1 and passes; an element beside a text makes 1 + 1 and is refused. Blank text does
    // not count. More than one means at least two children, so kinder[1] exists.
    if (anzahl + (erster != nullptr) > 1) {
        for (const LxKnoten* kind : kinder)
            LassAus(*kind, rahmen);
        return Melde(u"LX0201", kinder[1]->Ort, 1, u"„", ziel.Name, u"“ nimmt nur einen Wert auf.");
    }
    if (einziger) {
        const Anschluss anschluss{objekt, ziel, false};
        BaueObjekt(*einziger, rahmen, &anschluss);
    } else if (erster) {
        // The value comes from the joined text, the position from the first part that is not
        // blank. With blank text alone there is no erster, and the property is left untouched.
        if (auto wert = Wandle(Normalisiere(text, true, true), *ziel.Typ, &ziel, rahmen, erster->Ort))
            Zuweisen(objekt, ziel, *wert, erster->Ort, 1);
    }
}

void Uebersetzer::FuelleSammlung(std::span<const LxKnoten* const> kinder, const Wert& objekt,
                                 const Ziel& ziel, Rahmen& rahmen) {
    for (const LxKnoten* kind : kinder) {
        if (!kind->IstText()) {
            const Anschluss anschluss{objekt, ziel, true};
            BaueObjekt(*kind, rahmen, &anschluss);
            continue;
        }
        // The two flags tell whether the text is at the start or the end of the content. A text
        // between two elements gets false for both, a sole text true for both.
        const std::u16string text = Normalisiere(*kind->Text, kind == kinder.front(), kind == kinder.back());
        if (text.empty())
            continue;
        if (auto eintrag = TextAlsEintrag(text, *ziel.Eintrag))
            schreiber_.Zeile({objekt.Ausdruck, u".", ziel.EigenschaftBez, u".Add(", *eintrag, u");"},
                             kind->Ort, 1);
        else
            Melde(u"LX0201", kind->Ort, 1, u"Text passt nicht in ", ziel.Name, u" (", ziel.Eintrag->Anzeige(),
                  u" erwartet).");
    }
}

// A string is tried before a Run, so a collection that takes both gets the plain literal. An empty
// result means that text can't be an entry, which the caller reports.
std::optional<std::u16string> Uebersetzer::TextAlsEintrag(std::u16string_view text,
                                                          const Steckbrief& elementtyp) const {
    if (kunde_.String->Passt(&elementtyp))
        return FormatLiteral(text);
    if (kunde_.Run && kunde_.Run->Passt(&elementtyp))
        return Verbinde(u"new ", kunde_.Run->Voll, u" { Text = ", FormatLiteral(text), u" }");
    return std::nullopt;
}

} // namespace Tervan::UI::Larix
