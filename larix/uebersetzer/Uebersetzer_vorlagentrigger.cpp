/*
 * Translates the triggers of a control template into bindings on its named parts. Which properties
 * triggers set is gathered first, so that an attribute on a part can give way through
 * MerkeGrundwert and serve as the base value. Once the parts exist, the setters are collected per
 * part and property, each with the condition of its trigger. Each such group then becomes a single
 * Binde or BindeWenn call, whose expression chooses between the trigger values and, where there is
 * one, the base value. The template data in the frame links these steps.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

namespace {

constexpr std::u16string_view Id = u"LX0701";

bool IstHaupt(const LxKnoten& knoten, std::u16string_view name) {
    return !knoten.IstText() && knoten.Ns == MarkupNamensraum && knoten.Name == name;
}

/// The setters of a trigger, also those in its list.
std::vector<const LxKnoten*> Setter(const LxKnoten& trigger) {
    // Setters keep their document order, whether direct or in the list, because that order later
    // decides which value wins.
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

std::u16string_view Eigenschaftsname(std::u16string_view eigenschaft) {
    // Border.Background gives Background. Without a dot, npos + 1 wraps to 0 and the whole text
    // remains.
    return Trimme(eigenschaft.substr(eigenschaft.rfind(u'.') + 1));
}

void FuegeEin(std::vector<std::u16string>& felder, const std::u16string& feld) {
    // Keeps the order of first use and drops repeats, so a field read by several conditions is
    // passed on once.
    if (std::ranges::find(felder, feld) == felder.end())
        felder.push_back(feld);
}

std::u16string Verkette(std::span<const std::u16string> teile, std::u16string_view dazwischen) {
    std::u16string text;
    for (const std::u16string& teil : teile)
        text.append(&teil == teile.data() ? u"" : dazwischen).append(teil);
    return text;
}

} // namespace

// Values that belong to a part and to a trigger ---------------------------------------------------

/// Which properties of which parts the triggers set; known before the parts are built.
void Uebersetzer::LiesTriggerZiele(const LxKnoten& trigger, Vorlagenrahmen& vorlage) {
    for (const LxKnoten& kind : trigger.Kinder)
        for (const LxKnoten* setter : Setter(kind)) {
            const LxAttribut* teil = Attribut(*setter, u"", u"TargetName");
            const LxAttribut* eigenschaft = Attribut(*setter, u"", u"Property");
            // Incomplete setters are passed over without a word here; SammleZweig reports them
            // when the triggers are built.
            if (!teil || !eigenschaft)
                continue;
            const std::u16string_view text = Trimme(eigenschaft->Wert);
            // The key is deliberately coarse, as the part's type is not known yet: TargetName Rand
            // with Property Border.Background gives Rand|Background. SucheGrundwert later settles
            // which property is meant.
            auto& liste = vorlage.TriggerZiele[Verbinde(Trimme(teil->Wert), u"|", Eigenschaftsname(text))];
            // Each spelling is entered once, but Background and Border.Background stay separate
            // entries under the same key.
            if (std::ranges::find(liste, text, &Grundwert::Eigenschaft) == liste.end())
                liste.push_back({.Eigenschaft = text, .EigenschaftOrt = eigenschaft->WertOrt});
        }
}

/// The entry for this property of a part, if a trigger sets it.
Grundwert* Uebersetzer::SucheGrundwert(std::u16string_view teil, const Steckbrief& typ, const Ziel& ziel,
                                       const Rahmen& rahmen) {
    // Only a target with a field can match, since the comparison below goes by the field
    // expression.
    if (!rahmen.Vorlage || rahmen.Vorlage->TriggerZiele.empty() || !ziel.Feld)
        return nullptr;
    auto liste = rahmen.Vorlage->TriggerZiele.find(Verbinde(teil, u"|", ziel.Name));
    if (liste == rahmen.Vorlage->TriggerZiele.end())
        return nullptr;
    // These lookups are mere trials: a spelling that does not resolve for this type is no match.
    // SammleZweig resolves the property again outside this scope.
    const Stille stille(*this);
    auto fund = std::ranges::find_if(liste->second, [&](const Grundwert& g) {
        const Ziel* genannt = StilEigenschaft(g.Eigenschaft, g.EigenschaftOrt, typ, rahmen);
        // Comparing the field expressions lets different spellings of the same property match.
        return genannt && genannt->FeldAusdruck == ziel.FeldAusdruck;
    });
    // Points into the list itself so that MerkeGrundwert can fill in the entry. The list must not
    // grow while the pointer is in use.
    return fund == liste->second.end() ? nullptr : &*fund;
}

/// Whether the attribute gives way to a trigger, which then falls back on its value.
bool Uebersetzer::MerkeGrundwert(std::u16string_view teil, const LxAttribut& a, const Wert& objekt,
                                 Rahmen& rahmen) {
    if (!rahmen.Vorlage || rahmen.Vorlage->TriggerZiele.empty())
        return false;
    const Ziel* ziel = nullptr;
    {
        // Only asks whether the attribute has a matching target; if not, the result is false and
        // the attribute remains with the caller.
        const Stille stille(*this);
        if (const Steckbrief* besitzer = Besitzer(a, objekt, rahmen))
            ziel = SucheAttributziel(a, objekt, *besitzer);
    }
    Grundwert* grund = ziel ? SucheGrundwert(teil, *objekt.Typ, *ziel, rahmen) : nullptr;
    // An entry holds one attribute. If it is already taken, the later attribute does not replace
    // it.
    if (!grund || grund->Attribut)
        return false;
    MerkeEigenschaft(a.Ort, a.Name.size(), a.Name, *ziel);
    // Only addresses are kept. The attribute and its frame must live until SchreibeVorlagenbindung
    // reads them, after the tree has been built.
    grund->Attribut = &a;
    grund->Rahmen = &rahmen;
    return true;
}

std::optional<std::u16string> Uebersetzer::GrundAusdruck(const Grundwert& grund, const Ziel& ziel,
                                                         Felder& felder) {
    // Both pointers must be set, which SchreibeVorlagenbindung ensures by checking Attribut first;
    // MerkeGrundwert sets the two together. The result is an expression for the body of a lambda
    // with the parameter c.
    const LxAttribut& a = *grund.Attribut;
    Rahmen& rahmen = *grund.Rahmen;
    const Erweiterung* e = nullptr;
    // Plain text leaves e null and goes on to FesterWert. An extension that cannot be read ends
    // here, so that its braces are not taken for a plain value.
    if (ErweiterungsLeser::IstErweiterung(a.Wert) && !(e = LiesErweiterung(a)))
        return std::nullopt;
    if (e && e->Praefix.empty() && e->Name == u"TemplateBinding") {
        const ErwArgument* argument = EinArgument(*e, a);
        if (!argument)
            return std::nullopt;
        const std::u16string& name = argument->Text;
        const Steckbrief& control = *rahmen.Vorlage->Ziel;
        const Ziel* quelle = control.SucheZiel(name);
        // The types must be equal because the result of GetValue goes into the expression as it
        // is, without Hebe.
        if (quelle && quelle->Feld && quelle->Typ->IstGleich(*ziel.Typ)) {
            // The base value itself now reads a property of the control, so its field joins those
            // that the conditions read.
            FuegeEin(felder, quelle->FeldAusdruck);
            return Verbinde(u"c.GetValue(", quelle->FeldAusdruck, u")");
        }
        Melde(u"LX0700", Verschiebe(a, argument->Anfang), name.size(), control.Name(),
              u" hat keine Abhängigkeitseigenschaft „", name, u"“ vom Typ ", ziel.Typ->Anzeige(), u".");
        return std::nullopt;
    }
    if (e && IstDynamisch(*e)) {
        const ErwArgument* argument = EinArgument(*e, a);
        if (!argument)
            return std::nullopt;
        const Ort ort = Verschiebe(a, argument->Anfang);
        auto schluessel = Schluessel(argument->Text, rahmen, ort);
        if (!schluessel)
            return std::nullopt;
        // The resource is looked up within the lambda through c, not once while the template is
        // written.
        if (PasstSchluessel(*schluessel->Typ, *ziel.Typ))
            return Verbinde(u"c.FindResource(", schluessel->Ausdruck, u", default!)");
        Melde(u"LX0500", ort, argument->Text.size(), u"Die Ressource ist ", schluessel->Typ->Anzeige(),
              u" und passt nicht zu ", ziel.Typ->Anzeige(), u".");
        return std::nullopt;
    }
    // Here the base value is just one operand of a larger expression, which leaves no place for a
    // binding or a reference to an element.
    if (e && ((e->Praefix.empty() && e->Name == u"Binding") || IstX(*e, u"Reference", rahmen))) {
        MeldeAn(Id, a, u"„", a.Name,
                u"“ setzt ein Trigger mit TargetName; als Grundwert geht ein fester Wert, TemplateBinding, "
                u"DynamicResource, StaticResource oder x:Static, keine Bindung.");
        return std::nullopt;
    }
    // Takes plain text, where e is null, as well as the extensions that remain.
    auto wert = FesterWert(e, a, *ziel.Typ, &ziel, rahmen);
    return wert ? std::optional(Hebe(std::move(*wert), *ziel.Typ, a.WertOrt, a.Wert.size())) : std::nullopt;
}

// The triggers --------------------------------------------------------------------------------------

/// A property of a part with what the triggers make of it.
struct Uebersetzer::Vorlagenbindung {
    // Borrowed, and compared by address when setters are grouped, so looking up a part twice must
    // give the same object.
    const Wert* Teil;
    std::u16string_view Name;
    const Larix::Ziel* Ziel;
    // Both texts are C# expressions that may use the lambda parameter c.
    struct Zweig {
        std::u16string Bedingung, Wert;
    };
    std::vector<Zweig> Zweige;
    Felder Abhaengig; // the properties that the conditions read
};

void Uebersetzer::BaueVorlagenTrigger(const LxKnoten& trigger, Rahmen& rahmen) {
    KeineAttribute(trigger, Id);
    // Everything is collected before anything is written, because several triggers may set the
    // same property of a part and have to share one binding.
    std::vector<Vorlagenbindung> bindungen;
    for (const LxKnoten& kind : trigger.Kinder)
        if (!KeinText(kind, trigger.Name, Id))
            SammleZweige(kind, rahmen, bindungen);
    for (Vorlagenbindung& bindung : bindungen)
        SchreibeVorlagenbindung(bindung, trigger, rahmen);
}

void Uebersetzer::SammleZweige(const LxKnoten& trigger, Rahmen& rahmen,
                               std::vector<Vorlagenbindung>& bindungen) {
    // The fields read by this trigger's condition; they are added to each binding its setters
    // contribute to.
    Felder felder;
    const bool istMulti = IstHaupt(trigger, u"MultiTrigger");
    if (!istMulti && !IstHaupt(trigger, u"Trigger")) {
        const bool nurImStil = IstHaupt(trigger, u"DataTrigger") || IstHaupt(trigger, u"MultiDataTrigger");
        return MeldeAn(Id, trigger, u"In ControlTemplate.Triggers stehen Trigger und MultiTrigger",
                       nurImStil ? Verbinde(u" (", trigger.Name, u" gibt es nur in Style.Triggers)") : u"",
                       u".");
    }
    auto bedingung =
        istMulti ? VorlagenBedingungen(trigger, rahmen, felder) : VorlagenBedingung(trigger, rahmen, felder);
    // Without a valid condition none of the setters may count, or their values would apply at the
    // wrong time.
    if (!bedingung)
        return;
    const std::u16string setters = Verbinde(trigger.Name, u".Setters"),
                         liste = Verbinde(trigger.Name, u".Conditions");
    for (const LxKnoten& kind : trigger.Kinder)
        if (!kind.IstText() && !IstHaupt(kind, u"Setter") && !IstHaupt(kind, setters) &&
            !IstHaupt(kind, liste))
            MeldeAn(Id, kind, u"In ", trigger.Name, u" stehen Setter",
                    istMulti ? u", MultiTrigger.Conditions" : u"", u" und ", setters, u".");
    for (const LxKnoten* setter : Setter(trigger))
        SammleZweig(*setter, *bedingung, felder, rahmen, bindungen);
}

void Uebersetzer::SammleZweig(const LxKnoten& setter, const std::u16string& bedingung, const Felder& felder,
                              Rahmen& rahmen, std::vector<Vorlagenbindung>& bindungen) {
    NurAttribute(Id, setter, {u"TargetName", u"Property", u"Value"});
    const LxAttribut* teilname = Attribut(setter, u"", u"TargetName");
    const LxAttribut* eigenschaft = Attribut(setter, u"", u"Property");
    if (!teilname || !eigenschaft)
        return MeldeAn(Id, setter,
                       u"Ein Setter in ControlTemplate.Triggers braucht TargetName und Property.");
    // The trimmed name matches the trimmed one in the key from LiesTriggerZiele, so SucheGrundwert
    // finds the entry again.
    const std::u16string_view name = Trimme(teilname->Wert);
    const Wert* teil = SucheBenannt(name, rahmen, OrtVon(*teilname, name));
    if (teil && !teil->Typ->Passt(kunde_.UIElement))
        return MeldeAmWert(Id, *teilname, u"TargetName nennt ein UIElement; „", name, u"“ ist ",
                           teil->Typ->Name(), u".");
    const Ziel* ziel = teil ? StilEigenschaft(*eigenschaft, *teil->Typ, rahmen) : nullptr;
    if (!ziel || !PruefeFeld(*ziel, eigenschaft->WertOrt, eigenschaft->Wert.size()))
        return;
    auto wert = StilWert(setter, *ziel, rahmen);
    if (!wert)
        return;
    // A resource key becomes a lookup within the lambda; any other value is fitted to the property
    // type by Hebe.
    if (wert->IstSchluessel)
        wert->Ausdruck = Verbinde(u"c.FindResource(", wert->Ausdruck, u", default!)");
    else
        wert->Ausdruck = Hebe(std::move(wert->Ausdruck), *ziel->Typ, setter.Ort, setter.Name.size());

    // Part and field identify the binding, not the spelling, so Background and Border.Background
    // on one Border share it.
    auto bindung = std::ranges::find_if(bindungen, [&](const Vorlagenbindung& b) {
        return b.Teil == teil && b.Ziel->FeldAusdruck == ziel->FeldAusdruck;
    });
    if (bindung == bindungen.end())
        bindung = bindungen.insert(bindung, {teil, name, ziel, {}, {}});
    // Appended in document order, which SchreibeVorlagenbindung relies on for precedence.
    bindung->Zweige.push_back({bedingung, std::move(wert->Ausdruck)});
    for (const std::u16string& feld : felder)
        FuegeEin(bindung->Abhaengig, feld);
}

/// Later triggers stand outside, so that they win.
void Uebersetzer::SchreibeVorlagenbindung(Vorlagenbindung& bindung, const LxKnoten& trigger,
                                          const Rahmen& rahmen) {
    const Ziel& ziel = *bindung.Ziel;
    std::span<const Vorlagenbindung::Zweig> zweige = bindung.Zweige;
    std::u16string wert, bedingungen;
    const Grundwert* grund = SucheGrundwert(bindung.Name, *bindung.Teil->Typ, ziel, rahmen);
    // An entry exists for a property that a trigger sets, even if the part gives no value for it;
    // only Attribut tells whether there is a base value.
    const bool hatGrund = grund && grund->Attribut;
    if (hatGrund) {
        auto ausdruck = GrundAusdruck(*grund, ziel, bindung.Abhaengig);
        // GrundAusdruck has reported the reason, and without its base value the whole binding is
        // left out.
        if (!ausdruck)
            return;
        wert = std::move(*ausdruck);
    } else {
        // Without a base value the binding may apply only while some trigger does, so all
        // conditions are joined with ||.
        for (const auto& zweig : zweige)
            bedingungen.append(bedingungen.empty() ? u"" : u" || ").append(zweig.Bedingung);
        // The first value can be the innermost one without its own test: if no later condition
        // holds, the joined condition means that the first one does. Each binding is created along
        // with a branch, so there is always a first.
        wert = zweige[0].Wert;
        zweige = zweige.subspan(1);
    }
    // Wraps from the inside out. With base G and the branches A to 1 and B to 2 this gives B ? 2 :
    // A ? 1 : G. Without a base the value is B ? 2 : 1, under the condition A || B.
    for (const auto& zweig : zweige)
        wert = Verbinde(zweig.Bedingung, u" ? ", zweig.Wert, u" : ", wert);
    std::u16string felder = Verkette(bindung.Abhaengig, u", ");
    if (!felder.empty())
        felder.insert(0, u", ");

    const std::u16string kontext = rahmen.Vorlage->Kontext();
    // Binde takes one expression that always yields a value, BindeWenn a condition and a value. In
    // both calls the fields follow as further arguments, hence the leading comma.
    if (hatGrund)
        schreiber_.Zeile({kontext, u".Binde<", ziel.Typ->Voll, u">(", bindung.Teil->Ausdruck, u", ",
                          ziel.FeldAusdruck, u", c => ", wert, u", null", felder, u");"},
                         trigger.Ort, trigger.Name.size());
    else
        schreiber_.Zeile({kontext, u".BindeWenn<", ziel.Typ->Voll, u">(", bindung.Teil->Ausdruck, u", ",
                          ziel.FeldAusdruck, u", c => ", bedingungen, u", c => ", wert, felder, u");"},
                         trigger.Ort, trigger.Name.size());
}

// Their conditions ------------------------------------------------------------------------------------

std::optional<std::u16string> Uebersetzer::VorlagenBedingung(const LxKnoten& knoten, const Rahmen& rahmen,
                                                             Felder& felder) {
    // Serves a Trigger as well as a Condition in a MultiTrigger, since both carry the same two
    // attributes.
    NurAttribute(Id, knoten, {u"Property", u"Value"});
    const LxAttribut* eigenschaft = Attribut(knoten, u"", u"Property");
    const LxAttribut* value = Attribut(knoten, u"", u"Value");
    if (!eigenschaft || !value) {
        MeldeAn(Id, knoten, knoten.Name == u"Trigger" ? u"Ein Trigger" : u"Eine Condition",
                u" braucht Property und Value.");
        return std::nullopt;
    }
    // Conditions look at the templated control, so the property is resolved on the template's
    // target type, not on a part as in a setter. The frame must therefore belong to a control
    // template.
    const Ziel* ziel = StilEigenschaft(*eigenschaft, *rahmen.Vorlage->Ziel, rahmen);
    auto wert = ziel ? TriggerWert(*value, *ziel->Typ, ziel, rahmen, u"LX0700") : std::nullopt;
    if (!wert)
        return std::nullopt;
    // Added only once property and value have both proved valid.
    FuegeEin(felder, ziel->FeldAusdruck);
    // The default comparer works for any property type, including null values and structs without
    // an == operator.
    return Verbinde(u"global::System.Collections.Generic.EqualityComparer<", ziel->Typ->Voll,
                    u">.Default.Equals(c.GetValue(", ziel->FeldAusdruck, u"), ",
                    Hebe(std::move(*wert), *ziel->Typ, knoten.Ort, knoten.Name.size()), u")");
}

std::optional<std::u16string> Uebersetzer::VorlagenBedingungen(const LxKnoten& trigger, const Rahmen& rahmen,
                                                               Felder& felder) {
    KeineAttribute(trigger, Id);
    const LxKnoten* liste = nullptr;
    std::vector<std::u16string> bedingungen;
    for (const LxKnoten& kind : trigger.Kinder) {
        if (!IstHaupt(kind, u"MultiTrigger.Conditions"))
            continue;
        // A second list is an error even if the first one was empty, and it discards the trigger
        // as a whole.
        if (liste) {
            MeldeAn(Id, kind,
                    u"MultiTrigger hat nur ein MultiTrigger.Conditions; alle Bedingungen stehen darin.");
            return std::nullopt;
        }
        liste = &kind;
        for (const LxKnoten& condition : kind.Kinder) {
            if (KeinText(condition, kind.Name, Id))
                continue;
            if (!IstHaupt(condition, u"Condition")) {
                MeldeAn(Id, condition, u"In MultiTrigger.Conditions stehen Condition-Elemente.");
                return std::nullopt;
            }
            // The count passed is that of the conditions accepted so far, so the check comes
            // before this one is translated.
            auto bedingung = PruefeAnzahl(condition, trigger.Name, bedingungen.size())
                                 ? VorlagenBedingung(condition, rahmen, felder)
                                 : std::nullopt;
            // One bad condition discards them all; leaving it out would make the trigger apply
            // more often than written.
            if (!bedingung)
                return std::nullopt;
            bedingungen.push_back(std::move(*bedingung));
        }
    }
    // Catches a missing list as well as an empty one; otherwise the result would be an empty pair
    // of parentheses.
    if (bedingungen.empty()) {
        MeldeAn(Id, trigger, u"MultiTrigger braucht mindestens eine Condition in MultiTrigger.Conditions.");
        return std::nullopt;
    }
    // The parentheses make several conditions a single operand, whether ?, || or nothing follows.
    // One condition is a plain call and needs none.
    return bedingungen.size() == 1 ? bedingungen[0] : Verbinde(u"(", Verkette(bedingungen, u" && "), u")");
}

} // namespace Tervan::UI::Larix
