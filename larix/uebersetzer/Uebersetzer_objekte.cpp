/*
 * Writes the C# code that builds the element tree: a variable for an element, its place in the
 * parent, its attributes and its children. BaueObjekt chooses how an element is built and calls
 * Befuelle for ordinary ones, which comes back to BaueObjekt for the children by way of
 * SetzeInhalt and SetzeEigenschaftselement. The parent passes down an Anschluss, and Haenge turns
 * it into an assignment or a call of Add. Lines go to schreiber_ as they arise, so the order of
 * calls here is the order of the generated statements.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/dokument/Textinhalt.h"
#include "larix/uebersetzer/Wertetexte.h"
#include "plattform/csharp/Syntaxregeln.h"

using Tervan::CSharp::ObjectDisplay::FormatLiteral;

namespace Tervan::UI::Larix {

// Elements ------------------------------------------------------------------------------

std::optional<Wert> Uebersetzer::BaueObjekt(const LxKnoten& knoten, Rahmen& eltern,
                                            const Anschluss* anschluss) {
    abbruch_.Pruefe();
    Rahmen& rahmen = RahmenFuer(knoten, eltern);
    std::optional<Wert> objekt;
    // True with an empty objekt means that the element is dealt with but gives nothing to attach,
    // as with a Setter in the wrong place.
    if (BaueBesonderes(knoten, rahmen, objekt)) {
        if (objekt)
            Haenge(anschluss, *objekt, knoten);
        return objekt;
    }
    const Steckbrief* typ = ElementTyp(knoten);
    if (!typ) {
        LassInhaltAus(knoten, rahmen);
        return std::nullopt;
    }

    if (IstTextwert(knoten, *typ)) {
        std::u16string text;
        for (const LxKnoten& kind : knoten.Kinder)
            text += *kind.Text;
        auto wert = Wandle(Normalisiere(text, true, true), *typ, nullptr, rahmen,
                           knoten.Kinder.empty() ? knoten.Ort : knoten.Kinder[0].Ort);
        if (!wert)
            return std::nullopt;
        // The converted text is put into a variable, so the value is made once however often the
        // returned expression is used.
        objekt = {.Ausdruck = Hebe(std::move(*wert), *typ, knoten.Ort, knoten.Name.size()), .Typ = typ};
        Haenge(anschluss, *objekt, knoten);
        return objekt;
    }
    if (!typ->IstErzeugbar()) {
        LassInhaltAus(knoten, rahmen);
        MeldeAn(u"LX0102", knoten, typ->Anzeige(),
                u" lässt sich nicht erzeugen (abstrakt oder ohne öffentlichen parameterlosen Konstruktor).");
        return std::nullopt;
    }
    objekt = {.Ausdruck = NeueVariable(), .Typ = typ};
    schreiber_.Zeile({u"var ", objekt->Ausdruck, u" = new ", typ->Voll, u"();"}, knoten.Ort,
                     knoten.Name.size());
    // The origin is noted for elements outside of templates; what a control or data template
    // builds is left out.
    if (!rahmen.Vorlage && !rahmen.InDatenvorlage && typ->Passt(kunde_.UIElement))
        MerkeHerkunft(objekt->Ausdruck, knoten.Ort);
    // A struct attached before Befuelle would leave its parent with a copy that lacks the
    // properties set afterwards. So a class gives creation, attaching, properties, and a struct
    // gives creation, properties, attaching.
    const bool istWerttyp = typ->Typ.IsValueType(); // what gets one gets a copy
    if (!istWerttyp)
        Haenge(anschluss, *objekt, knoten);
    Befuelle(knoten, *objekt, rahmen, false);
    if (istWerttyp)
        Haenge(anschluss, *objekt, knoten);
    return objekt;
}

/// What the language builds in ways of its own.
bool Uebersetzer::BaueBesonderes(const LxKnoten& knoten, Rahmen& rahmen, std::optional<Wert>& objekt) {
    // The namespace is tested first, so a type called Style in another namespace is built like an
    // ordinary object. False leaves the element to BaueObjekt.
    if (knoten.Ns != MarkupNamensraum)
        return false;
    const std::u16string_view name = knoten.Name;
    if (name == u"Style")
        objekt = stile_.BaueStil(knoten, rahmen);
    else if (name == u"ControlTemplate")
        objekt = BaueControlTemplate(knoten, rahmen);
    else if (name == u"DataTemplate" || name == u"ItemsPanelTemplate")
        objekt = BaueDatenvorlage(knoten, rahmen, name == u"ItemsPanelTemplate");
    else if (name == u"Setter" || name == u"Condition" || name == u"Trigger" || name == u"MultiTrigger" ||
             name == u"DataTrigger" || name == u"MultiDataTrigger")
        MeldeAn(u"LX0700", knoten, name, u" steht nur in einem Style (Trigger in Style.Triggers).");
    else
        return false;
    return true;
}

/// Whether the element is but a text that stands for its value: <Thickness x:Key="Luft">8, 4</Thickness>.
/// Only a string can be empty.
bool Uebersetzer::IstTextwert(const LxKnoten& knoten, const Steckbrief& typ) {
    // Any attribute but x:Key, a child element or a content property rules it out. <Thickness
    // x:Key="Luft"/> has no text that isn't blank, so it is built with new; a string without
    // children passes as the empty text.
    return std::ranges::all_of(knoten.Kinder, &LxKnoten::IstText) &&
           std::ranges::all_of(knoten.Attribute,
                               [](const LxAttribut& a) { return a.Ns == XNamensraum && a.Name == u"Key"; }) &&
           typ.Inhaltseigenschaft().empty() &&
           (typ.Sondertyp == CSharp::SpecialType::String ||
            std::ranges::any_of(knoten.Kinder, [](const LxKnoten& k) { return !IstLeererInhalt(*k.Text); }));
}

// Puts a finished object where the Anschluss points; without one, as for an object that only the
// caller uses, nothing is written. A style or template for the wrong type is reported and not
// attached.
void Uebersetzer::Haenge(const Anschluss* an, const Wert& kind, const LxKnoten& knoten) {
    if (!an)
        return;
    const Ziel& ziel = an->Ziel;
    if (!PasstStil(kind.StilZiel, an->Objekt, ziel, knoten.Ort, knoten.Name.size()))
        return;
    // With AlsEintrag the object is added even if it would fit the property as a whole. Without
    // it, assignment is tried first and Add second, where Eintrag is null if the target is no
    // collection.
    if (!an->AlsEintrag && kind.Typ->Passt(ziel.Typ))
        Zuweisen(an->Objekt, ziel, kind.Ausdruck, knoten.Ort, knoten.Name.size());
    else if (kind.Typ->Passt(ziel.Eintrag)) // also the only one of a list that could be assigned as a whole
        schreiber_.Zeile({an->Objekt.Ausdruck, u".", ziel.EigenschaftBez, u".Add(", kind.Ausdruck, u");"},
                         knoten.Ort, knoten.Name.size());
    else if (an->AlsEintrag)
        MeldeAn(u"LX0201", knoten, kind.Typ->Anzeige(), u" passt nicht in ", ziel.Name, u" (",
                ziel.Eintrag->Anzeige(), u" erwartet).");
    else
        MeldeAn(u"LX0201", knoten, kind.Typ->Anzeige(), u" passt nicht zu „", ziel.Name, u"“ (",
                ziel.Typ->Anzeige(), u").");
}

// Works in a fixed order: language entries, attributes, property elements, content, and last the
// attributes that had to wait. istWurzel only matters for x:Class.
void Uebersetzer::Befuelle(const LxKnoten& knoten, const Wert& objekt, const Rahmen& eltern, bool istWurzel) {
    Rahmen& rahmen = NeuerRahmen(eltern);
    const LxAttribut* name = nullptr;
    // The language entries come first wherever they stand in the element: the name is needed for
    // the triggers' base values below, and x:DataType changes the data that the other attributes
    // bind to.
    for (const LxAttribut& a : knoten.Attribute)
        if (a.Ns == XNamensraum) {
            NimmSpracheintrag(a, objekt, rahmen, istWurzel);
            if (a.Name == u"Name")
                name = &a;
        }
    MerkeElement(knoten, *objekt.Typ, rahmen);
    Rahmen* aussen = &rahmen;
    // If x:DataType gave the element other data than its parent has, some attributes still bind to
    // the parent's. They get a frame that differs from rahmen in Daten alone; BindetAussen tells
    // which attributes these are.
    if (eltern.Daten && rahmen.Daten != eltern.Daten) {
        aussen = &NeuerRahmen(rahmen);
        aussen->Daten = eltern.Daten;
    }

    // What is selected among the children, or looked up there, waits until they are there.
    const bool hatAuswahl = objekt.Typ->SucheZiel(u"SelectedItem");
    // Runs twice over the same attributes, and each one belongs to exactly one pass. Width="80" is
    // set in the first; SelectedIndex="2" in the second, when the entries have been added. Text
    // waits only on a type that has SelectedItem.
    const auto setze = [&](bool wartende) {
        for (const LxAttribut& a : knoten.Attribute) {
            const bool wartet = a.Name.starts_with(u"Selected") || (hatAuswahl && a.Name == u"Text");
            Rahmen& umgebung = aussen != &rahmen && objekt.Typ->BindetAussen(a.Name) ? *aussen : rahmen;
            // On a named element, trigger_ may claim the attribute as the value that a trigger
            // falls back on. It is then not set here, or it would be set twice.
            if (wartet == wartende && a.Ns != XNamensraum &&
                !(name && trigger_.MerkeGrundwert(Trimme(name->Wert), a, objekt, umgebung)))
                SetzeAttribut(a, objekt, umgebung);
        }
    };
    setze(false);
    Gesetzt gesetzt;
    std::vector<const LxKnoten*> inhalt;
    // A dot in the name makes a property element, which is handled at once. The rest is collected
    // and set together afterwards, so content may be split by property elements.
    for (const LxKnoten& kind : knoten.Kinder)
        if (kind.IstText() || kind.Name.find(u'.') == kind.Name.npos)
            inhalt.push_back(&kind);
        else
            SetzeEigenschaftselement(knoten, kind, objekt, rahmen, gesetzt);
    if (!inhalt.empty())
        SetzeInhalt(knoten, inhalt, objekt, rahmen, gesetzt);
    setze(true);
}

// x:Key and, at the root, x:Class pass without any action here. The names come without their
// prefix, so the marked length adds 2.
void Uebersetzer::NimmSpracheintrag(const LxAttribut& a, const Wert& objekt, Rahmen& rahmen, bool istWurzel) {
    constexpr size_t praefix = 2; // "x:"
    if (a.Name == u"Name")
        SetzeName(a, objekt, rahmen);
    else if (a.Name == u"DataType")
        SetzeDatentyp(a, rahmen);
    else if (a.Name == u"Class" && !istWurzel)
        Melde(u"LX0100", a.Ort, a.Name.size() + praefix, u"x:Class gehört nur an das Wurzelelement.");
    else if (a.Name != u"Class" && a.Name != u"Key")
        Melde(u"LX0200", a.Ort, a.Name.size() + praefix, u"Unbekannter Spracheintrag x:", a.Name, u".");
}

// Tries three ways in turn: the owner's static setter for an attached property, the property's own
// setter, and SetValue on the field. On the last way the value is written with the target's type,
// and a field that is missing or read-only is reported instead.
void Uebersetzer::Zuweisen(const Wert& objekt, const Ziel& ziel, std::u16string_view wert, Ort ort,
                           size_t laenge) {
    if (ziel.Setzer) {
        schreiber_.Zeile(
            {ziel.Besitzer->Voll, u".", ziel.Setzer.Name(), u"(", objekt.Ausdruck, u", ", wert, u");"}, ort,
            laenge);
    } else if (ziel.HatSetter) {
        schreiber_.Zeile({objekt.Ausdruck, u".", ziel.EigenschaftBez, u" = ", wert, u";"}, ort, laenge);
    } else if (PruefeFeld(ziel, ort, laenge)) {
        schreiber_.Zeile({objekt.Ausdruck, u".SetValue(", ziel.FeldAusdruck, u", ",
                          Wertetexte::MitTyp(std::u16string(wert), *ziel.Typ), u");"},
                         ort, laenge);
    }
}

bool Uebersetzer::PasstStil(const Steckbrief* stilziel, const Wert& objekt, const Ziel& ziel, Ort ort,
                            size_t laenge) {
    const bool istSeite = objekt.Ausdruck == u"this"; // whose own class derives from this type
    const bool istStil = ziel.Name == u"Style";
    // Only Style and Template carry a target type that matters, and an object of a derived type
    // fits, too. For the page the test also runs the other way: its markup names the base class,
    // so a style made for the page's own class is accepted.
    if (!stilziel || (!istStil && ziel.Name != u"Template") || ziel.Angehaengt ||
        objekt.Typ->Passt(stilziel) || (istSeite && stilziel->Passt(objekt.Typ)))
        return true;
    Melde(u"LX0700", ort, laenge, istStil ? u"Der Style" : u"Die Vorlage", u" gilt für ", stilziel->Name(),
          u" und passt nicht auf ", objekt.Typ->Name(), u".");
    return false;
}

// Reports and returns false when there is no field or it is read-only. Callers must not write a
// line that uses FeldAusdruck before this has passed.
bool Uebersetzer::PruefeFeld(const Ziel& ziel, Ort ort, size_t laenge) {
    const bool beschreibbar = ziel.Feld && !ziel.FeldNurLesbar;
    if (!beschreibbar)
        Melde(u"LX0200", ort, laenge, u"„", ziel.Name, u"“ ist nicht beschreibbar.");
    return beschreibbar;
}

// Writes the expression into a new variable and returns its name. The expression gets its type
// first, because var would take that of the literal: int for 8, even where a double is wanted.
std::u16string Uebersetzer::Hebe(std::u16string ausdruck, const Steckbrief& typ, Ort ort, size_t laenge) {
    std::u16string variable = NeueVariable();
    schreiber_.Zeile({u"var ", variable, u" = ", Wertetexte::MitTyp(std::move(ausdruck), typ), u";"}, ort,
                     laenge);
    return variable;
}

// Names -----------------------------------------------------------------------------------

void Uebersetzer::SetzeName(const LxAttribut& a, const Wert& objekt, Rahmen& rahmen) {
    // Runs before the children are built, so they find the name already entered. Each refusal
    // returns before anything is entered or written.
    const std::u16string_view name = a.Wert;
    const std::u16string text = FormatLiteral(name);
    auto schreibe = [&](const auto&... teile) { schreiber_.Zeile({teile...}, a.WertOrt, name.size()); };
    if (!IstBezeichner(name))
        return MeldeAmWert(u"LX0400", a, u"x:Name „", name, u"“ ist kein gültiger C#-Bezeichner.");
    // Only the scope of this frame counts, so a template may use a name that the page has as well.
    if ((*rahmen.Namen)->Namen.contains(name))
        return MeldeAmWert(u"LX0400", a, u"x:Name „", name, u"“ steht doppelt in diesem Namensbereich.");
    // Only names outside of templates become fields of the class, so just these can collide with
    // its members.
    const bool istFeld = !rahmen.Vorlage && !rahmen.InDatenvorlage;
    if (istFeld && klasse_.HatMitglied(name))
        return MeldeAmWert(u"LX0402", a, u"x:Name „", name, u"“ kollidiert mit einem Mitglied von ",
                           klasse_.Name(),
                           u" oder seiner Basis (oder mit InitializeComponent); ein anderer Name ist nötig.");

    (*rahmen.Namen)->Namen.emplace(name, objekt);
    Merke(FundArt::Name, a.WertOrt, name.size(), name, objekt.Typ->Typ, *rahmen.Namen);
    if (rahmen.Vorlage) {
        // In a control template the part is made known to the template's context under its name.
        // In a data template neither this nor a field is written.
        if (objekt.Typ->Passt(kunde_.UIElement)) // others are known in the template alone
            schreibe(rahmen.Vorlage->Kontext(), u".Teil(", text, u", ", objekt.Ausdruck, u");");
    } else if (istFeld) {
        if (name == u"Schluessel" && !schluesselname_)
            schluesselname_ = &a;
        // The field is declared apart from the code that builds the tree and is filled by the
        // assignment below; default! keeps the compiler from warning about null until then.
        felder_.push_back(Verbinde(u"internal ", objekt.Typ->Voll, u" ", name, u" = default!;"));
        schreibe(u"this.", name, u" = ", objekt.Ausdruck, u";");
    }
    if (objekt.Typ->Passt(kunde_.FrameworkElement))
        schreibe(objekt.Ausdruck, u".Name = ", text, u";");
}

} // namespace Tervan::UI::Larix
