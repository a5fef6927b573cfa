/*
 * Turns the markup extensions of an attribute, such as {StaticResource ...} or {x:Static ...},
 * into C# expressions or lines of generated code. An extension that stands for a plain value goes
 * through FesterWert and WertAusErweiterung, which hand back an expression. ZielReferenz,
 * ZielRessource and ZielVorlage write or queue the line themselves; they answer false when the
 * extension is not theirs, and true once it is dealt with, even if that was just a diagnosis.
 * Resources are looked up through suche_, named elements in the name scope of the frame.
 * NimmElement marks an element used as a resource, so that it gets a single place in the tree.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

// Values ------------------------------------------------------------------------------------

std::optional<Wert> Uebersetzer::WertAusErweiterung(const Erweiterung& e, const Wertstelle& stelle,
                                                    const Steckbrief& zieltyp, const Rahmen& rahmen) {
    // The result is empty after an error. A result without Typ stands for x:Null, so a caller has
    // to test Typ before using it, as FesterWert does.
    const LxAttribut& a = *stelle.Attribut;
    const Ort ort = Verschiebe(a, e.Anfang);
    std::optional<Wert> wert;
    // This case returns early because its Wert has no Typ, which the type check further down would
    // dereference.
    if (IstX(e, u"Null", rahmen)) {
        if (!e.Positionen.empty() || !e.Benannt.empty())
            Melde(u"LX0010", ort, 7, u"x:Null hat keine Argumente.");
        else if (zieltyp.NimmtKeinNull())
            Melde(u"LX0300", Verschiebe(a, stelle.Anfang), stelle.Laenge, zieltyp.Anzeige(),
                  u" kann nicht null sein.");
        else
            wert = {.Ausdruck = u"null"};
        return wert;
    }
    if (IstX(e, u"Static", rahmen)) {
        if (e.Positionen.size() == 1 && e.Benannt.empty() && !e.Positionen[0].Text.empty())
            wert = LoeseStatisch(e.Positionen[0].Text, rahmen, Verschiebe(a, e.Positionen[0].Anfang));
        else
            Melde(u"LX0010", ort, 9, u"x:Static braucht genau ein Argument: praefix:Typ.Mitglied.");
    } else if (e.Praefix.empty() && e.Name == u"StaticResource") {
        wert = WertRessource(e, a, rahmen);
    } else if (IstX(e, u"Reference", rahmen)) {
        Melde(u"LX0010", ort, 12,
              u"x:Reference steht nur direkt als Attributwert eines Elements oder als Source einer Bindung.");
    } else {
        // For {lokal:Foo ...} the name is "lokal:Foo" and the marked length 9 + 1 = 10; the one
        // more is for the opening brace.
        const std::u16string name = e.Praefix.empty() ? e.Name : Verbinde(e.Praefix, u":", e.Name);
        Melde(u"LX0010", ort, name.size() + 1, u"Unbekannte oder hier nicht erlaubte Markup-Erweiterung „",
              name, u"“.");
    }
    // Typ is what the value really is. What C# takes the expression for can differ with a
    // dictionary resource, and is looked at separately below.
    if (wert && !wert->Typ->Passt(&zieltyp)) {
        Melde(u"LX0300", Verschiebe(a, stelle.Anfang), stelle.Laenge, wert->Typ->Anzeige(),
              u" passt nicht zu ", zieltyp.Anzeige(), u".");
        return std::nullopt;
    }
    // Typ fits by now, but CsTyp, the type that the expression has in C#, may not. The expression
    // then needs its typed form, or the generated assignment would not compile.
    if (wert && wert->CsTyp && !wert->CsTyp->Passt(&zieltyp))
        wert->Ausdruck = wert->MitTyp();
    return wert;
}

// Literal text goes through Wandle, an extension through WertAusErweiterung; either way the caller
// gets an expression to assign. ziel may be null when there is no property to speak of, and the
// style check is then left out.
Uebersetzer::Ausdruck Uebersetzer::FesterWert(const Erweiterung* e, const LxAttribut& a,
                                              const Steckbrief& typ, const Ziel* ziel, const Rahmen& rahmen) {
    if (!e)
        return Wandle(ErweiterungsLeser::Woertlich(a.Wert), typ, ziel, rahmen, a.WertOrt);
    auto wert = WertAusErweiterung(*e, a, typ, rahmen);
    if (!wert || (ziel && !PasstStil(wert->StilZiel, Irgendeins(*ziel), *ziel, a.WertOrt, a.Wert.size())))
        return std::nullopt;
    // Without Typ it is x:Null. A bare null has no type of its own in C#, so it is cast: with
    // global::N.T as typ.Voll the result is (global::N.T)null.
    return wert->Typ ? wert->Ausdruck : Verbinde(u"(", typ.Voll, u")null");
}

/// Whether it is the language's own extension of this name.
bool Uebersetzer::IstX(const Erweiterung& e, std::u16string_view name, const Rahmen& rahmen) {
    // The prefix is resolved to its namespace, so a document may bind another prefix than x to it.
    // A name without prefix does not match, whatever the default namespace is.
    return e.Name == name && !e.Praefix.empty() && rahmen.Uri(e.Praefix) == XNamensraum;
}

bool Uebersetzer::IstDynamisch(const Erweiterung& e) {
    return e.Praefix.empty() && e.Name == u"DynamicResource";
}

// Gives the single positional argument, or reports and gives null. The pointer leads into
// e.Positionen, so it lasts no longer than e. An empty text counts as missing, and a named
// argument beside the positional one is refused, too.
const ErwArgument* Uebersetzer::EinArgument(const Erweiterung& e, const LxAttribut& a) {
    if (e.Positionen.size() == 1 && e.Benannt.empty() && !e.Positionen[0].Text.empty())
        return &e.Positionen[0];
    // The prefix alone chooses the message, and with one it speaks of x:Reference; another
    // prefixed extension that calls this needs a branch of its own. The lengths take in the brace
    // and the prefix: {x:Reference is 9 + 3 = 12.
    if (e.Praefix.empty())
        Melde(u"LX0010", Verschiebe(a, e.Anfang), e.Name.size() + 1, e.Name,
              u" braucht genau ein Argument: den Schlüssel.");
    else
        Melde(u"LX0010", Verschiebe(a, e.Anfang), e.Name.size() + 3,
              u"x:Reference braucht genau ein Argument: den x:Name.");
    return nullptr;
}

// Finds the member while translating and gives an expression that reads it at run time. Typ is the
// declared type of the field or property, which the caller then checks against the target.
std::optional<Wert> Uebersetzer::LoeseStatisch(std::u16string_view text, const Rahmen& rahmen, Ort ort) {
    // The last dot separates the member: "lokal:Farben.Rot" has it at 12, which gives the type
    // "lokal:Farben" and the member "Rot". Refused are "Rot" (no dot), ".Rot" (dot at 0) and
    // "Farben." (6 + 1 is the size).
    const size_t punkt = text.rfind(u'.');
    if (punkt == text.npos || punkt == 0 || punkt + 1 == text.size()) {
        Melde(u"LX0500", ort, text.size(), u"„", text, u"“ hat nicht die Form praefix:Typ.Mitglied.");
        return std::nullopt;
    }
    const Steckbrief* typ = LoeseTyp(text.substr(0, punkt), rahmen, ort);
    if (!typ)
        return std::nullopt;
    const std::u16string_view name = text.substr(punkt + 1);
    // The walk starts at the named type and goes up through its bases, so a member that hides one
    // of a base is met first. One that is not public and static is passed over, and the search
    // goes on.
    for (ITypeSymbol t = typ->Typ; t; t = t.BaseType())
        for (const ISymbol& s : t.GetMembers(name)) {
            if (!s.IsStatic() || s.DeclaredAccessibility() != Accessibility::Public)
                continue;
            // It stays empty for a method, an event or a property without a public getter, and the
            // next member is tried.
            ITypeSymbol werttyp;
            if (auto feld = s.As<IFieldSymbol>())
                werttyp = feld.Type();
            else if (auto e = s.As<IPropertySymbol>();
                     e && e.GetMethod() && e.GetMethod().DeclaredAccessibility() == Accessibility::Public)
                werttyp = e.Type();
            if (!werttyp)
                continue;
            Merke(FundArt::Mitglied, ort, text.size(), text, s);
            // The expression names the type from the markup even if a base declares the member; C#
            // allows static access through a derived type.
            return Wert{.Ausdruck = Verbinde(typ->Voll, u".", SyntaxFacts::Maskiere(name)),
                        .Typ = &kunde_.Von(werttyp)};
        }
    Melde(u"LX0500", ort, text.size(), typ->Name(),
          u" hat kein öffentliches statisches Feld und keine Eigenschaft „", name, u"“.");
    return std::nullopt;
}

// The resource is found while translating. One without a Woerterbuch is simply the variable that
// holds it. One with a Woerterbuch is fetched by a call at run time, which also gets the place in
// the document as a string literal.
std::optional<Wert> Uebersetzer::WertRessource(const Erweiterung& e, const LxAttribut& a,
                                               const Rahmen& rahmen) {
    const ErwArgument* argument = EinArgument(e, a);
    if (!argument)
        return std::nullopt;
    const std::u16string& schluessel = argument->Text;
    const Ort ort = Verschiebe(a, argument->Anfang);
    Ressource* ressource = suche_.Suche(schluessel, rahmen);
    if (!ressource) {
        MeldeFehlendeRessource(
            schluessel, ort,
            u"“ ist hier nicht (oder noch nicht) erklärt. StaticResource sucht nur in dieser Datei, in den "
            u"Resources dieses Elements und seiner Vorfahren und in eingebundenen Wörterbuchdateien; für "
            u"Theme-Ressourcen DynamicResource verwenden.");
        return std::nullopt;
    }
    MerkeSchluesselVerweis(ort, schluessel, *ressource);
    Wert wert{ressource->Variable, ressource->Typ, ressource->StilZiel, ressource->StilTiefe};
    if (!ressource->Woerterbuch.empty()) {
        wert.Ausdruck =
            Verbinde(u"global::Tervan.UI.Markup.LarixHilfen.Ressource(", ressource->Woerterbuch, u", ",
                     ressource->Schluessel, u", ", ObjectDisplay::FormatLiteral(Stelle(ort)), u")");
        // The fetched expression has the key's type in C#, which can differ from the type of the
        // resource. CsTyp passes this on to WertAusErweiterung; with equal types it stays null and
        // nothing has to be converted.
        if (!ressource->Typ->IstGleich(*ressource->SchluesselTyp))
            wert.CsTyp = ressource->SchluesselTyp;
    } else if (!NimmElement(*ressource, schluessel, ort, rahmen)) {
        return std::nullopt;
    }
    return wert;
}

/// An element has one place only. False where the resource is one and can't stand here.
bool Uebersetzer::NimmElement(Ressource& ressource, std::u16string_view schluessel, Ort ort,
                              const Rahmen& rahmen) {
    // What comes from a dictionary or is no UIElement may be used any number of times, so it is
    // neither checked nor marked.
    if (!ressource.Woerterbuch.empty() || !ressource.Typ->Passt(kunde_.UIElement))
        return true;
    std::u16string_view grund;
    // The scope comes first, so a refused use from another scope leaves Benutzt as it was. In the
    // right scope the first use reads false, sets true and passes; the second reads true and is
    // reported.
    if (ressource.Bereich != rahmen.Namen->get())
        grund = u"“ ist ein Element ausserhalb dieser Vorlage; jede Verwendung der Vorlage baut einen neuen "
                u"Baum, das Element hätte mehrere Eltern. Das Element gehört in die Vorlage oder in deren "
                u"eigene Resources.";
    else if (std::exchange(ressource.Benutzt, true))
        grund = u"“ ist ein Element und steht schon an anderer Stelle im Baum; ein Element hat nur einen "
                u"Elternteil.";
    if (!grund.empty())
        Melde(u"LX0500", ort, schluessel.size(), u"Die Ressource „", schluessel, grund);
    return grund.empty();
}

// Elements by name ------------------------------------------------------------------------------

const Wert* Uebersetzer::SucheBenannt(std::u16string_view name, const Rahmen& rahmen, Ort ort) {
    const auto& namen = (*rahmen.Namen)->Namen;
    auto fund = namen.find(name);
    // An empty name still gets length 1, so that the diagnosis has something to mark.
    const size_t laenge = std::max<size_t>(name.size(), 1);
    // The reference is recorded before the outcome is looked at; an unknown name goes in with an
    // empty symbol, together with the scope it was looked up in.
    Merke(FundArt::NameVerweis, ort, laenge, name,
          fund == namen.end() ? ISymbol() : ISymbol(fund->second.Typ->Typ), *rahmen.Namen);
    if (fund != namen.end())
        return &fund->second;
    Melde(u"LX0403", ort, laenge, u"„", name,
          u"“ ist in diesem Namensbereich kein x:Name; Vorlagen haben einen eigenen Namensbereich.");
    return nullptr;
}

// The assignment is queued in the name scope, not written at once: the named element may stand
// further down, where SetzeName has not entered it yet. Verweise does the work when the queue is
// run.
bool Uebersetzer::ZielReferenz(const Erweiterung& e, const LxAttribut& a, const Wert& objekt,
                               const Ziel& ziel, const Rahmen& rahmen) {
    if (!IstX(e, u"Reference", rahmen))
        return false;
    // objekt is copied into the queued function, but a, ziel and rahmen are held by reference and
    // argument points into e. These four have to live until the queue has been run.
    if (const ErwArgument* argument = EinArgument(e, a))
        (*rahmen.Namen)->Aufgeschoben.push_back([=, this, &a, &ziel, &rahmen] {
            const std::u16string_view name = Trimme(argument->Text);
            Verweise(name, OrtVon(a, *argument, name), a, objekt, ziel, rahmen);
        });
    return true;
}

// Looks up the name and writes the assignment, or reports why the element can't go there. It needs
// the names of the scope to be complete, which is why ZielReferenz defers it.
void Uebersetzer::Verweise(std::u16string_view name, Ort ort, const LxAttribut& a, const Wert& objekt,
                           const Ziel& ziel, const Rahmen& rahmen) {
    const Wert* element = SucheBenannt(name, rahmen, ort);
    if (!element)
        return;
    if (!element->Typ->Passt(ziel.Typ))
        return MeldeAmWert(u"LX0300", a, u"„", name, u"“ ist ", element->Typ->Anzeige(),
                           u" und passt nicht zu ", ziel.Typ->Anzeige(), u".");
    // A named element already has its place in the tree, so a property may point to it, but it
    // can't become content a second time. Content here means a collection or the type's content
    // property; an attached property does not count.
    const bool istInhalt =
        !ziel.Angehaengt && (ziel.Eintrag || ziel.Name == objekt.Typ->Inhaltseigenschaft());
    if (istInhalt && element->Typ->Passt(kunde_.UIElement))
        return MeldeAmWert(
            u"LX0300", a, u"„", name,
            u"“ ist ein Element und hat schon einen Elternteil; x:Reference kann es nicht zum Inhalt von ",
            objekt.Typ->Name(), u" machen.");
    Zuweisen(objekt, ziel, element->Ausdruck, a.Ort, a.Name.size());
}

// What needs a registered property ------------------------------------------------------------------

bool Uebersetzer::IstZellbindung(const Steckbrief& typ) {
    // Both name and namespace have to match, so that another type called Zellbindung is not taken
    // for it.
    return typ.Name() == u"Zellbindung" &&
           typ.Typ.ContainingNamespace().ToDisplayString() == u"Tervan.UI.Controls";
}

// Ties a property to a key that is looked up at run time. What can be known now is still checked
// first: a writable field, the type of the key and, for a resource that is found here, its style
// target and its single place.
bool Uebersetzer::ZielRessource(const Erweiterung& e, const LxAttribut& a, const Wert& objekt,
                                const Ziel& ziel, const Rahmen& rahmen) {
    if (!IstDynamisch(e))
        return false;
    if (IstZellbindung(*ziel.Typ)) {
        MeldeFuerZelle(e, a, ziel);
        return true;
    }
    const ErwArgument* argument = EinArgument(e, a);
    if (!argument)
        return true;
    const std::u16string& text = argument->Text;
    const Ort ort = Verschiebe(a, argument->Anfang);
    if (!ziel.Feld) {
        MeldeAn(u"LX0500", a, u"DynamicResource braucht eine Abhängigkeitseigenschaft; „", ziel.Name,
                u"“ hat kein Feld ", ziel.Name, u"Property.");
        return true;
    }
    auto schluessel = Schluessel(text, rahmen, ort);
    if (!schluessel || !PruefeFeld(ziel, a.Ort, a.Name.size()))
        return true;
    // Finding nothing is no error, as the key may belong to the theme. The checks that need the
    // resource itself are then left out.
    Ressource* eigene = suche_.Suche(text, rahmen);
    if (eigene && !PasstStil(eigene->StilZiel, objekt, ziel, ort, text.size()))
        return true;
    // A resource of another name scope counts as shared and skips the check for a single place,
    // unless the target is such a place itself. Then NimmElement runs, sees the foreign scope and
    // refuses an element.
    const bool istGeteilt = eigene && eigene->Bereich != rahmen.Namen->get() && !ziel.IstPlatz();
    if (eigene && !istGeteilt && !NimmElement(*eigene, text, ort, rahmen))
        return true;
    // The control looks for resources around itself, not in its template.
    const bool inVorlage = rahmen.Vorlage && !(eigene && eigene->Bereich == rahmen.Namen->get());
    if (!PasstSchluessel(*schluessel->Typ, *ziel.Typ)) {
        Melde(u"LX0500", ort, text.size(), u"Die Ressource ist ", schluessel->Typ->Anzeige(),
              u" und passt nicht zu ", ziel.Typ->Anzeige(), u".");
    } else if (inVorlage && objekt.Typ->Passt(kunde_.UIElement)) {
        schreiber_.Zeile({rahmen.Vorlage->Kontext(), u".Binde<", ziel.Typ->Voll, u">(", objekt.Ausdruck,
                          u", ", ziel.FeldAusdruck, u", c => c.FindResource(", schluessel->Ausdruck,
                          u", default!), null);"},
                         ort, text.size());
    } else if (objekt.Typ->Passt(kunde_.FrameworkElement)) {
        // This is also reached inside a template when the resource belongs to the template's own
        // scope, since a lookup from the element itself then finds it.
        schreiber_.Zeile({objekt.Ausdruck, u".SetResourceReference(", ziel.FeldAusdruck, u", ",
                          schluessel->Ausdruck, u");"},
                         ort, text.size());
    } else {
        MeldeAn(u"LX0500", a, u"DynamicResource gibt es nur an FrameworkElement, nicht an ",
                objekt.Typ->Name(), u".");
    }
    return true;
}

// Binds a property of an element in a template to one of the control that the template is for. The
// source is looked up on Vorlage->Ziel, the target is ziel; both need a field.
bool Uebersetzer::ZielVorlage(const Erweiterung& e, const LxAttribut& a, const Wert& objekt, const Ziel& ziel,
                              const Rahmen& rahmen) {
    if (!e.Praefix.empty() || e.Name != u"TemplateBinding")
        return false;
    if (!rahmen.Vorlage) {
        Melde(u"LX0700", Verschiebe(a, e.Anfang), 16,
              u"TemplateBinding gibt es nur in einer ControlTemplate.");
        return true;
    }
    const ErwArgument* argument = EinArgument(e, a);
    if (!argument)
        return true;
    const std::u16string& name = argument->Text;
    const Ort ort = Verschiebe(a, argument->Anfang);
    const Ziel* quelle = rahmen.Vorlage->Ziel->SucheZiel(name);
    if (!quelle || !quelle->Feld) {
        Melde(u"LX0700", ort, name.size(), rahmen.Vorlage->Ziel->Name(),
              u" hat keine Abhängigkeitseigenschaft „", name, u"“.");
        return true;
    }
    // Recorded before the checks below, so the reference is known even where a diagnosis follows.
    MerkeEigenschaft(ort, name.size(), name, *quelle);
    // The types have to be equal, a derived one is not enough: the binding written for objects
    // that are no UIElement names ziel.Typ for both sides. Its source is the variable b with the
    // template's number, such as b2 for number 2.
    if (!ziel.Feld)
        MeldeAn(u"LX0700", a, u"TemplateBinding braucht am Ziel eine Abhängigkeitseigenschaft; „", ziel.Name,
                u"“ hat keine.");
    else if (!quelle->Typ->IstGleich(*ziel.Typ))
        Melde(u"LX0700", ort, name.size(), u"„", name, u"“ ist ", quelle->Typ->Anzeige(), u", „", ziel.Name,
              u"“ ist ", ziel.Typ->Anzeige(), u".");
    else if (!PruefeFeld(ziel, a.Ort, a.Name.size()))
        return true;
    else if (objekt.Typ->Passt(kunde_.UIElement))
        schreiber_.Zeile({rahmen.Vorlage->Kontext(), u".Binde(", objekt.Ausdruck, u", ", ziel.FeldAusdruck,
                          u", ", quelle->FeldAusdruck, u");"},
                         ort, name.size());
    else // such as a Run, which templates know nothing of
        schreiber_.Zeile({objekt.Ausdruck, u".SetBinding(", ziel.FeldAusdruck,
                          u", new global::Tervan.UI.Bindung.Binding<", rahmen.Vorlage->Ziel->Voll, u", ",
                          ziel.Typ->Voll, u">(global::Tervan.UI.Bindung.BindingPath.Eigenschaft<",
                          rahmen.Vorlage->Ziel->Voll, u", ", ziel.Typ->Voll, u">(", quelle->FeldAusdruck,
                          u")) { Source = b", rahmen.Vorlage->Nummer, u" });"},
                         ort, name.size());
    return true;
}

} // namespace Tervan::UI::Larix
