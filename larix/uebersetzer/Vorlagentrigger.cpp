/*
 * Translates the triggers of a control template into C# lines that bind properties of its parts.
 * The order of calls matters: LiesZiele notes which properties the triggers set, MerkeGrundwert
 * then holds back the attributes that give these properties a value, and Baue writes the bindings
 * once the parts exist. Baue first gathers the branches of all triggers, grouped by part and
 * property, and then writes one conditional expression for each group. The noted attributes live
 * in TriggerZiele of the template's frame and become the last alternative of that expression.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

namespace {

// Goes with the messages about how triggers are put together. Values of conditions and
// TemplateBinding are reported as LX0700, and resources of the wrong type as LX0500.
constexpr std::u16string_view Id = u"LX0701";

bool IstHaupt(const LxKnoten& knoten, std::u16string_view name) {
    return !knoten.IstText() && knoten.Ns == MarkupNamensraum && knoten.Name == name;
}

/// The setters of a trigger, also those in its list.
std::vector<const LxKnoten*> Setter(const LxKnoten& trigger) {
    // Keeps the order of the document, on which the precedence of the setters rests. The pointers
    // lead into the document tree, which must outlive them.
    std::vector<const LxKnoten*> alle;
    const std::u16string liste = Verbinde(trigger.Name, u".Setters");
    for (const LxKnoten& kind : trigger.Kinder)
        if (IstHaupt(kind, u"Setter"))
            alle.push_back(&kind);
        else if (IstHaupt(kind, liste))
            for (const LxKnoten& innerer : kind.Kinder)
                if (IstHaupt(innerer, u"Setter"))
                    alle.push_back(&innerer);
    return alle;
}

// Cuts off the owner: "Border.Background" gives "Background". Without a point rfind yields npos,
// and adding 1 makes that 0, so the whole text stays.
std::u16string_view Eigenschaftsname(std::u16string_view eigenschaft) {
    return Trimme(eigenschaft.substr(eigenschaft.rfind(u'.') + 1));
}

// Keeps the order of first use, so the generated argument list comes out the same for the same
// document. The search is linear, which suits the few properties of a condition.
void FuegeEin(std::vector<std::u16string>& felder, const std::u16string& feld) {
    if (std::ranges::find(felder, feld) == felder.end())
        felder.push_back(feld);
}

std::u16string Verkette(std::span<const std::u16string> teile, std::u16string_view dazwischen) {
    std::u16string text;
    // The first element is known by its address, not by its text, so empty or equal texts still
    // get their separator.
    for (const std::u16string& teil : teile)
        text.append(&teil == teile.data() ? u"" : dazwischen).append(teil);
    return text;
}

} // namespace

// Values that belong to a part and to a trigger ---------------------------------------------------

/// Which properties of which parts the triggers set; known before the parts are built.
void Vorlagentrigger::LiesZiele(const LxKnoten& trigger, Vorlagenrahmen& vorlage) {
    // The node passed in is the list of triggers, so its children are the triggers. Their kind and
    // their conditions aren't checked yet; SammleZweige does that later and reports what is wrong.
    for (const LxKnoten& kind : trigger.Kinder)
        for (const LxKnoten* setter : Setter(kind)) {
            const LxAttribut* teil = setter->Attribut(u"", u"TargetName");
            const LxAttribut* eigenschaft = setter->Attribut(u"", u"Property");
            if (!teil || !eigenschaft)
                continue;
            const std::u16string_view text = Trimme(eigenschaft->Wert);
            // The key joins part and bare property name, as in "Rand|Background". "Background" and
            // "Border.Background" share this key but get an entry each, because the type of the
            // part isn't known yet and they may mean different properties.
            auto& liste = vorlage.TriggerZiele[Verbinde(Trimme(teil->Wert), u"|", Eigenschaftsname(text))];
            if (std::ranges::find(liste, text, &Grundwert::Eigenschaft) == liste.end())
                liste.push_back({.Eigenschaft = text, .EigenschaftOrt = eigenschaft->WertOrt});
        }
}

/// The entry for this property of a part, if a trigger sets it.
Grundwert* Vorlagentrigger::SucheGrundwert(std::u16string_view teil, const Steckbrief& typ, const Ziel& ziel,
                                           const Rahmen& rahmen) {
    if (!rahmen.Vorlage || rahmen.Vorlage->TriggerZiele.empty() || !ziel.Feld)
        return nullptr;
    // The bare name only narrows the search. Two owners can have a property of the same name, so
    // the entries found are resolved against the type of the part and compared by their field
    // expression.
    auto liste = rahmen.Vorlage->TriggerZiele.find(Verbinde(teil, u"|", ziel.Name));
    if (liste == rahmen.Vorlage->TriggerZiele.end())
        return nullptr;
    const Befunde::Stille stille(seite_);
    auto fund = std::ranges::find_if(liste->second, [&](const Grundwert& g) {
        const Ziel* genannt = stile_.StilEigenschaft(g.Eigenschaft, g.EigenschaftOrt, typ, rahmen);
        return genannt && genannt->FeldAusdruck == ziel.FeldAusdruck;
    });
    // The pointer leads into the list of TriggerZiele and holds only until LiesZiele adds to that
    // list. If several spellings mean the same field, the first one is found each time, so
    // MerkeGrundwert and SchreibeBindung meet at the same entry.
    return fund == liste->second.end() ? nullptr : &*fund;
}

/// Whether the attribute gives way to a trigger, which then falls back on its value.
bool Vorlagentrigger::MerkeGrundwert(std::u16string_view teil, const LxAttribut& a, const Wert& objekt,
                                     Rahmen& rahmen) {
    // Most of the work below is spared when the template has no trigger that names a part.
    if (!rahmen.Vorlage || rahmen.Vorlage->TriggerZiele.empty())
        return false;
    const Ziel* ziel = nullptr;
    {
        const Befunde::Stille stille(seite_);
        if (const Steckbrief* besitzer = seite_.Besitzer(a, objekt, rahmen))
            ziel = seite_.SucheAttributziel(a, objekt, *besitzer);
    }
    Grundwert* grund = ziel ? SucheGrundwert(teil, *objekt.Typ, *ziel, rahmen) : nullptr;
    // An entry takes one attribute only. A second one for the same property gets false and isn't
    // held back.
    if (!grund || grund->Attribut)
        return false;
    seite_.MerkeEigenschaft(a.Ort, a.Name.size(), a.Name, *ziel);
    // Only addresses are kept. The attribute and its frame must still exist when Baue reaches
    // GrundAusdruck, which reads the value in the surroundings where it was written.
    grund->Attribut = &a;
    grund->Rahmen = &rahmen;
    return true;
}

// Gives the C# expression for the value that holds while no trigger applies. It stands inside a
// lambda whose parameter c is the control. Properties of the control that it reads are added to
// felder, so that the binding names them as well. Nothing comes back when the value can't be used,
// and SchreibeBindung then writes no binding.
std::optional<std::u16string> Vorlagentrigger::GrundAusdruck(const Grundwert& grund, const Ziel& ziel,
                                                             Felder& felder) {
    const LxAttribut& a = *grund.Attribut;
    Rahmen& rahmen = *grund.Rahmen;
    // Stays null for a plain text, which goes straight down to FesterWert. An extension that can't
    // be read ends the method here.
    const Erweiterung* e = nullptr;
    if (ErweiterungsLeser::IstErweiterung(a.Wert) && !(e = seite_.LiesErweiterung(a)))
        return std::nullopt;
    if (e && e->Praefix.empty() && e->Name == u"TemplateBinding") {
        const ErwArgument* argument = seite_.EinArgument(*e, a);
        if (!argument)
            return std::nullopt;
        const std::u16string& name = argument->Text;
        const Steckbrief& control = *rahmen.Vorlage->Ziel;
        const Ziel* quelle = control.SucheZiel(name);
        // The types must be the same, not just convertible, since the value of GetValue goes into
        // the expression without a conversion.
        if (quelle && quelle->Feld && quelle->Typ->IstGleich(*ziel.Typ)) {
            FuegeEin(felder, quelle->FeldAusdruck);
            return Verbinde(u"c.GetValue(", quelle->FeldAusdruck, u")");
        }
        seite_.Melde(u"LX0700", seite_.Verschiebe(a, argument->Anfang), name.size(), control.Name(),
                     u" hat keine Abhängigkeitseigenschaft „", name, u"“ vom Typ ", ziel.Typ->Anzeige(),
                     u".");
        return std::nullopt;
    }
    if (e && seite_.IstDynamisch(*e)) {
        const auto schluessel = seite_.Schluessel(*e, a, rahmen);
        if (!schluessel)
            return std::nullopt;
        if (seite_.PasstSchluessel(*schluessel->Typ, *ziel.Typ)) {
            // The control looks for resources around itself, not in its template.
            const std::u16string& name = e->Positionen[0].Text;
            Ressource* eigene = seite_.suche_.Suche(name, rahmen);
            // A resource from the name scope of the attribute is used through its variable. One
            // from another scope, or one not found at all, is looked up by the control at run
            // time.
            if (!eigene || eigene->Bereich != rahmen.Namen->get())
                return Verbinde(u"c.FindResource(", schluessel->Ausdruck, u", default!)");
            return seite_.NimmElement(*eigene, name, schluessel->Ort, rahmen)
                       ? std::optional(eigene->Variable)
                       : std::nullopt;
        }
        seite_.Melde(u"LX0500", schluessel->Ort, schluessel->Laenge, u"Die Ressource ist ",
                     schluessel->Typ->Anzeige(), u" und passt nicht zu ", ziel.Typ->Anzeige(), u".");
        return std::nullopt;
    }
    // A binding has a source of its own and yields no single value that could stand as the last
    // alternative of the expression, so it is refused.
    if (e && ((e->Praefix.empty() && e->Name == u"Binding") || seite_.IstX(*e, u"Reference", rahmen))) {
        seite_.MeldeAn(
            Id, a, u"„", a.Name,
            u"“ setzt ein Trigger mit TargetName; als Grundwert geht ein fester Wert, TemplateBinding, "
            u"DynamicResource, StaticResource oder x:Static, keine Bindung.");
        return std::nullopt;
    }
    // What is left is a plain text or an extension that FesterWert can turn into an expression;
    // Hebe then gets it with the type of the property.
    auto wert = seite_.FesterWert(e, a, *ziel.Typ, &ziel, rahmen);
    return wert ? std::optional(seite_.Hebe(std::move(*wert), *ziel.Typ, a.WertOrt, a.Wert.size()))
                : std::nullopt;
}

// The triggers --------------------------------------------------------------------------------------

/// A property of a part with what the triggers make of it.
struct Vorlagentrigger::Bindung {
    // Part and field expression together identify a binding. The part is compared by address, so
    // it must be the same Wert object that SucheBenannt returns for each setter.
    const Wert* Teil;
    std::u16string_view Name;
    const Larix::Ziel* Ziel;
    struct Zweig {
        std::u16string Bedingung, Wert;
    };
    // In the order of the document, and never empty: SammleZweig creates a binding and adds its
    // first branch in the same call.
    std::vector<Zweig> Zweige;
    Felder Abhaengig; // the properties that the conditions read
};

// Works in two passes, because triggers that stand apart can set the same property of the same
// part. Written one by one they would give several bindings for it; gathered first, they give one.
// The lines come out in the order in which the properties are first set.
void Vorlagentrigger::Baue(const LxKnoten& trigger, Rahmen& rahmen) {
    stile_.KeineAttribute(trigger, Id);
    std::vector<Bindung> bindungen;
    for (const LxKnoten& kind : trigger.Kinder)
        if (!stile_.KeinText(kind, trigger.Name, Id))
            SammleZweige(kind, rahmen, bindungen);
    for (Bindung& bindung : bindungen)
        SchreibeBindung(bindung, trigger, rahmen);
}

void Vorlagentrigger::SammleZweige(const LxKnoten& trigger, Rahmen& rahmen, std::vector<Bindung>& bindungen) {
    Felder felder;
    const bool istMulti = IstHaupt(trigger, u"MultiTrigger");
    if (!istMulti && !IstHaupt(trigger, u"Trigger")) {
        const bool nurImStil = IstHaupt(trigger, u"DataTrigger") || IstHaupt(trigger, u"MultiDataTrigger");
        return seite_.MeldeAn(
            Id, trigger, u"In ControlTemplate.Triggers stehen Trigger und MultiTrigger",
            nurImStil ? Verbinde(u" (", trigger.Name, u" gibt es nur in Style.Triggers)") : u"", u".");
    }
    // The properties read by the condition gather in felder and go to each setter of this trigger.
    // If the condition fails, the whole trigger is dropped, with whatever felder holds by then.
    auto bedingung = istMulti ? Bedingungen(trigger, rahmen, felder) : Bedingung(trigger, rahmen, felder);
    if (!bedingung)
        return;
    const std::u16string setters = Verbinde(trigger.Name, u".Setters"),
                         liste = Verbinde(trigger.Name, u".Conditions");
    // A wrong child is only reported; the setters beside it are still translated.
    for (const LxKnoten& kind : trigger.Kinder)
        if (!kind.IstText() && !IstHaupt(kind, u"Setter") && !IstHaupt(kind, setters) &&
            !IstHaupt(kind, liste))
            seite_.MeldeAn(Id, kind, u"In ", trigger.Name, u" stehen Setter",
                           istMulti ? u", MultiTrigger.Conditions" : u"", u" und ", setters, u".");
    for (const LxKnoten* setter : Setter(trigger))
        SammleZweig(*setter, *bedingung, felder, rahmen, bindungen);
}

// Adds one setter as a branch to the binding of its part and property, or starts that binding.
// Part, property and value are resolved first, so a setter that fails leaves the list untouched.
void Vorlagentrigger::SammleZweig(const LxKnoten& setter, const std::u16string& bedingung,
                                  const Felder& felder, Rahmen& rahmen, std::vector<Bindung>& bindungen) {
    stile_.NurAttribute(Id, setter, {u"TargetName", u"Property", u"Value"});
    const LxAttribut* teilname = setter.Attribut(u"", u"TargetName");
    const LxAttribut* eigenschaft = setter.Attribut(u"", u"Property");
    if (!teilname || !eigenschaft)
        return seite_.MeldeAn(Id, setter,
                              u"Ein Setter in ControlTemplate.Triggers braucht TargetName und Property.");
    const std::u16string_view name = Trimme(teilname->Wert);
    const Wert* teil = seite_.SucheBenannt(name, rahmen, seite_.OrtVon(*teilname, name));
    if (teil && !teil->Typ->Passt(seite_.kunde_.UIElement))
        return seite_.MeldeAmWert(Id, *teilname, u"TargetName nennt ein UIElement; „", name, u"“ ist ",
                                  teil->Typ->Name(), u".");
    const Ziel* ziel = teil ? stile_.StilEigenschaft(*eigenschaft, *teil->Typ, rahmen) : nullptr;
    if (!ziel || !seite_.PruefeFeld(*ziel, eigenschaft->WertOrt, eigenschaft->Wert.size()))
        return;
    auto wert = stile_.StilWert(setter, *ziel, rahmen);
    if (!wert)
        return;
    // A value that is a resource key has to be looked up by the control when the expression runs;
    // other values are expressions already and only pass through Hebe.
    if (wert->IstSchluessel)
        wert->Ausdruck = Verbinde(u"c.FindResource(", wert->Ausdruck, u", default!)");
    else
        wert->Ausdruck = seite_.Hebe(std::move(wert->Ausdruck), *ziel->Typ, setter.Ort, setter.Name.size());

    auto bindung = std::ranges::find_if(bindungen, [&](const Bindung& b) {
        return b.Teil == teil && b.Ziel->FeldAusdruck == ziel->FeldAusdruck;
    });
    // The insertion is at the end, so the bindings keep their order, and insert returns the
    // position of the new one for the lines below.
    if (bindung == bindungen.end())
        bindung = bindungen.insert(bindung, {teil, name, ziel, {}, {}});
    bindung->Zweige.push_back({bedingung, std::move(wert->Ausdruck)});
    for (const std::u16string& feld : felder)
        FuegeEin(bindung->Abhaengig, feld);
}

/// Later triggers stand outside, so that they win.
void Vorlagentrigger::SchreibeBindung(Bindung& bindung, const LxKnoten& trigger, const Rahmen& rahmen) {
    const Ziel& ziel = *bindung.Ziel;
    std::span<const Bindung::Zweig> zweige = bindung.Zweige;
    std::u16string wert, bedingungen;
    const Grundwert* grund = SucheGrundwert(bindung.Name, *bindung.Teil->Typ, ziel, rahmen);
    const bool hatGrund = grund && grund->Attribut;
    if (hatGrund) {
        // This may add to Abhaengig, as a TemplateBinding does, so it has to come before the list
        // of properties is joined below.
        auto ausdruck = GrundAusdruck(*grund, ziel, bindung.Abhaengig);
        if (!ausdruck)
            return;
        wert = std::move(*ausdruck);
    } else {
        // Without a base value the binding may act only while some condition holds, so the
        // conditions are joined with ||. The first branch then needs no test of its own: if no
        // later condition holds, the first one must.
        for (const auto& zweig : zweige)
            bedingungen.append(bedingungen.empty() ? u"" : u" || ").append(zweig.Bedingung);
        wert = zweige[0].Wert;
        zweige = zweige.subspan(1);
    }
    // Each round wraps the expression so far. With the base value B and two triggers the result is
    // b2 ? v2 : b1 ? v1 : B; without one it is b2 ? v2 : v1. The conditional operator of C# groups
    // from the right, so no brackets are needed.
    for (const auto& zweig : zweige)
        wert = Verbinde(zweig.Bedingung, u" ? ", zweig.Wert, u" : ", wert);
    std::u16string felder = Verkette(bindung.Abhaengig, u", ");
    if (!felder.empty())
        felder.insert(0, u", ");

    // Binde gets one function for the value, BindeWenn one for the condition and one for the
    // value. In both calls the properties read by the functions come last, and the position is
    // that of the trigger list, as a binding may stem from several triggers.
    const std::u16string kontext = rahmen.Vorlage->Kontext();
    if (hatGrund)
        seite_.schreiber_.Zeile({kontext, u".Binde<", ziel.Typ->Voll, u">(", bindung.Teil->Ausdruck, u", ",
                                 ziel.FeldAusdruck, u", c => ", wert, u", null", felder, u");"},
                                trigger.Ort, trigger.Name.size());
    else
        seite_.schreiber_.Zeile({kontext, u".BindeWenn<", ziel.Typ->Voll, u">(", bindung.Teil->Ausdruck,
                                 u", ", ziel.FeldAusdruck, u", c => ", bedingungen, u", c => ", wert, felder,
                                 u");"},
                                trigger.Ort, trigger.Name.size());
}

// Their conditions ------------------------------------------------------------------------------------

std::optional<std::u16string> Vorlagentrigger::Bedingung(const LxKnoten& knoten, const Rahmen& rahmen,
                                                         Felder& felder) {
    stile_.NurAttribute(Id, knoten, {u"Property", u"Value"});
    const LxAttribut* eigenschaft = knoten.Attribut(u"", u"Property");
    const LxAttribut* value = knoten.Attribut(u"", u"Value");
    if (!eigenschaft || !value) {
        seite_.MeldeAn(Id, knoten, knoten.Name == u"Trigger" ? u"Ein Trigger" : u"Eine Condition",
                       u" braucht Property und Value.");
        return std::nullopt;
    }
    // The property belongs to the control that the template is for, not to a part as in a setter.
    const Ziel* ziel = stile_.StilEigenschaft(*eigenschaft, *rahmen.Vorlage->Ziel, rahmen);
    auto wert = ziel ? stile_.TriggerWert(*value, *ziel->Typ, ziel, rahmen, u"LX0700") : std::nullopt;
    if (!wert)
        return std::nullopt;
    // Registered only when the value is usable as well. Without this entry the generated call
    // wouldn't name a property that its condition reads.
    FuegeEin(felder, ziel->FeldAusdruck);
    // EqualityComparer works for null and for types without an == operator, so one form serves all
    // property types.
    return Verbinde(u"global::System.Collections.Generic.EqualityComparer<", ziel->Typ->Voll,
                    u">.Default.Equals(c.GetValue(", ziel->FeldAusdruck, u"), ",
                    seite_.Hebe(std::move(*wert), *ziel->Typ, knoten.Ort, knoten.Name.size()), u")");
}

// Joins the conditions of a MultiTrigger, all of which must hold. One bad condition makes the
// whole trigger fail; leaving it out would let the trigger apply more often than written.
std::optional<std::u16string> Vorlagentrigger::Bedingungen(const LxKnoten& trigger, const Rahmen& rahmen,
                                                           Felder& felder) {
    stile_.KeineAttribute(trigger, Id);
    const LxKnoten* liste = nullptr;
    std::vector<std::u16string> bedingungen;
    for (const LxKnoten& kind : trigger.Kinder) {
        if (!IstHaupt(kind, u"MultiTrigger.Conditions"))
            continue;
        // A second list ends the translation even if the first was fine.
        if (liste) {
            seite_.MeldeAn(
                Id, kind,
                u"MultiTrigger hat nur ein MultiTrigger.Conditions; alle Bedingungen stehen darin.");
            return std::nullopt;
        }
        liste = &kind;
        for (const LxKnoten& condition : kind.Kinder) {
            if (stile_.KeinText(condition, kind.Name, Id))
                continue;
            if (!IstHaupt(condition, u"Condition")) {
                seite_.MeldeAn(Id, condition, u"In MultiTrigger.Conditions stehen Condition-Elemente.");
                return std::nullopt;
            }
            // The number of conditions so far is checked before the next one is translated.
            auto bedingung = stile_.PruefeAnzahl(condition, trigger.Name, bedingungen.size())
                                 ? Bedingung(condition, rahmen, felder)
                                 : std::nullopt;
            if (!bedingung)
                return std::nullopt;
            bedingungen.push_back(std::move(*bedingung));
        }
    }
    if (bedingungen.empty()) {
        seite_.MeldeAn(Id, trigger,
                       u"MultiTrigger braucht mindestens eine Condition in MultiTrigger.Conditions.");
        return std::nullopt;
    }
    // Two conditions give (a && b). The brackets keep the group together where SchreibeBindung
    // puts it before a question mark or between || signs; a single condition needs none.
    return bedingungen.size() == 1 ? bedingungen[0] : Verbinde(u"(", Verkette(bedingungen, u" && "), u")");
}

} // namespace Tervan::UI::Larix
