/*
 * Translates styles into C#: first a statement that creates the style, then statements for its
 * parts, which work on the style's variable. The target type is settled first, because the base
 * style, the properties and the values are checked against it. Setters directly in the style and
 * those in Style.Setters take the same path from property to value to a Setze call. A base style
 * whose target and depth are known is checked here, and any other is left to a helper in the
 * running program. The small checks at the end report what must not stand in a place and let the
 * translation go on.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::UI::Larix {

std::optional<Wert> Uebersetzer::BaueStil(const LxKnoten& knoten, Rahmen& eltern) {
    // With x:DataType the style gets a frame of its own, so that the data type holds inside the
    // style and doesn't reach the markup around it.
    Rahmen* rahmen = &eltern;
    if (const LxAttribut* daten = Attribut(knoten, XNamensraum, u"DataType"))
        SetzeDatentyp(*daten, *(rahmen = &NeuerRahmen(eltern)));
    MerkeElement(knoten, *kunde_.Style, *rahmen);
    const Steckbrief* zieltyp = Zieltyp(knoten, eltern, u"Tervan.UI.FrameworkElement");
    if (!zieltyp)
        return std::nullopt;
    // Without BasedOn the expression null goes into the constructor call as it is.
    Wert basis{.Ausdruck = u"null"};
    Ort basisOrt;
    // Only BasedOn is still to be read here. TargetType has been read by Zieltyp and x:DataType
    // above, and x:Key belongs to the resource entry around the style. Other attributes are
    // reported, but the style is built all the same.
    for (const LxAttribut& a : knoten.Attribute) {
        if (a.Ns.empty() && a.Name == u"BasedOn") {
            basisOrt = a.WertOrt;
            // A base that can't be used gives up the whole style, instead of writing one that
            // silently lacks its base.
            if (!LiesBasis(a, *zieltyp, *rahmen, basis))
                return std::nullopt;
        } else if (!(a.Ns == XNamensraum && (a.Name == u"Key" || a.Name == u"DataType")) &&
                   !(a.Ns.empty() && a.Name == u"TargetType")) {
            MeldeAn(u"LX0700", a, u"Ein Style kennt nur TargetType, BasedOn, x:Key und x:DataType, nicht „",
                    a.Name, u"“.");
        }
    }

    Wert stil{.Ausdruck = NeueVariable(), .Typ = kunde_.Style, .StilZiel = zieltyp, .StilTiefe = -1};
    // A depth of 0 or more means that the chain is known, and the style takes the next number: a
    // base of depth 3 gives 4. Otherwise the style keeps -1, so styles based on it are left to the
    // program as well. The helper gets the place of BasedOn as a string literal, for its own
    // message.
    if (basis.StilTiefe >= 0) {
        stil.StilTiefe = basis.StilTiefe + 1;
        schreiber_.Zeile({u"var ", stil.Ausdruck, u" = new global::Tervan.UI.Style(typeof(", zieltyp->Voll,
                          u"), ", basis.Ausdruck, u");"},
                         knoten.Ort, knoten.Name.size());
    } else {
        schreiber_.Zeile({u"var ", stil.Ausdruck, u" = global::Tervan.UI.Markup.LarixHilfen.Stil(typeof(",
                          zieltyp->Voll, u"), ", basis.Ausdruck, u", ",
                          CSharp::ObjectDisplay::FormatLiteral(Stelle(basisOrt)), u");"},
                         knoten.Ort, knoten.Name.size());
    }
    // The variable must be declared before the parts use it. They get the style's own frame, so
    // that its x:DataType applies to them.
    for (const LxKnoten& kind : knoten.Kinder)
        BaueStilteil(kind, stil.Ausdruck, *zieltyp, *rahmen);
    return stil;
}

/// The style on which another is based. Its StilTiefe is negative when only the program can check the chain.
bool Uebersetzer::LiesBasis(const LxAttribut& a, const Steckbrief& zieltyp, const Rahmen& rahmen,
                            Wert& basis) {
    Textfehler fehler;
    // Plain text and an extension that can't be read both leave e empty and end in the same
    // message.
    auto e =
        ErweiterungsLeser::IstErweiterung(a.Wert) ? ErweiterungsLeser::Lies(a.Wert, fehler) : std::nullopt;
    if (!e) {
        MeldeAmWert(u"LX0700", a, u"BasedOn braucht {StaticResource …} oder {x:Static …}.");
        return false;
    }
    auto wert = WertAusErweiterung(*e, a, *kunde_.Style, rahmen);
    if (!wert)
        return false;
    basis = std::move(*wert);
    // Without a known target nothing can be compared here, so the negative depth hands the check
    // to the program.
    if (!basis.StilZiel) {
        basis.StilTiefe = -1;
    } else if (!zieltyp.Passt(basis.StilZiel)) {
        MeldeAmWert(u"LX0700", a, u"Der Grund-Style gilt für ", basis.StilZiel->Name(),
                    u" und passt nicht auf ", zieltyp.Name(), u"; TargetType muss ", basis.StilZiel->Name(),
                    u" oder davon abgeleitet sein.");
        return false;
    }
    // Compares the depth of the base, not of the new style. With a limit of 4, a base of depth 3
    // passes and the new style gets 4, while a base of depth 4 is refused. The depth -1 passes
    // too.
    if (basis.StilTiefe >= kunde_.MaxBasisTiefe()) {
        MeldeAmWert(u"LX0700", a,
                    Formatiere(u"Die BasedOn-Kette ist länger als {0} Styles.", kunde_.MaxBasisTiefe()));
        return false;
    }
    return true;
}

/// The class that a style or template is for. It has to derive from `basis`, where the project knows that.
const Steckbrief* Uebersetzer::Zieltyp(const LxKnoten& knoten, const Rahmen& rahmen,
                                       std::u16string_view basis) {
    const LxAttribut* a = Attribut(knoten, u"", u"TargetType");
    if (!a) {
        MeldeAn(u"LX0700", knoten, knoten.Name, u" braucht TargetType.");
        return nullptr;
    }
    const Steckbrief* typ = LoeseTyp(a->Wert, rahmen, a->WertOrt);
    const Steckbrief* basistyp = kunde_.Finde(basis);
    // If the base type can't be found, nothing speaks against the target, and it is accepted. An
    // unresolved target comes back as null.
    if (!typ || !basistyp || typ->Passt(basistyp))
        return typ;
    MeldeAmWert(u"LX0700", *a, u"TargetType muss von ", basistyp->Name(), u" abgeleitet sein; ", typ->Name(),
                u" ist es nicht.");
    return nullptr;
}

void Uebersetzer::BaueStilteil(const LxKnoten& kind, std::u16string_view stil, const Steckbrief& zieltyp,
                               Rahmen& rahmen) {
    constexpr std::u16string_view id = u"LX0700";
    if (KeinText(kind, u"einem Style", id))
        return;
    // An element from another namespace gets an empty name, which matches none of the names below
    // and so ends in the message.
    const std::u16string_view name = kind.Ns == MarkupNamensraum ? kind.Name : u"";
    if (name == u"Setter")
        return BaueSetter(kind, stil, zieltyp, rahmen);
    if (name != u"Style.Setters" && name != u"Style.Triggers")
        return MeldeAn(id, kind, u"In einem Style stehen Setter, Style.Setters und Style.Triggers.");
    KeineAttribute(kind, id);
    for (const LxKnoten& teil : kind.Kinder) {
        if (KeinText(teil, name, id))
            continue;
        const std::u16string_view art = teil.Ns == MarkupNamensraum ? teil.Name : u"";
        // The name of the element isn't tested for Style.Setters, because BaueSetter does that
        // itself.
        if (name == u"Style.Setters")
            BaueSetter(teil, stil, zieltyp, rahmen);
        else if (art == u"Trigger")
            BaueTrigger(teil, stil, zieltyp, rahmen);
        else if (art == u"MultiTrigger" || art == u"DataTrigger" || art == u"MultiDataTrigger")
            BaueAusloeser(teil, stil, zieltyp, rahmen);
        else
            MeldeAn(id, teil,
                    u"In Style.Triggers stehen Trigger, MultiTrigger, DataTrigger und MultiDataTrigger.");
    }
}

// Setters ---------------------------------------------------------------------------------------

void Uebersetzer::BaueSetter(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                             Rahmen& rahmen) {
    if (knoten.Ns != MarkupNamensraum || knoten.Name != u"Setter")
        return MeldeAn(u"LX0700", knoten, u"Hier steht ein Setter.");
    NurAttribute(u"LX0700", knoten, {u"Property", u"Value"});
    const LxAttribut* eigenschaft = Attribut(knoten, u"", u"Property");
    if (!eigenschaft)
        return MeldeAn(u"LX0700", knoten, u"Ein Setter braucht Property.");
    const Ziel* ziel = StilEigenschaft(*eigenschaft, zieltyp, rahmen);
    if (!ziel || !PruefeFeld(*ziel, eigenschaft->WertOrt, eigenschaft->Wert.size()))
        return;
    // Concerns only the content property of the owner and a property named Header, where the
    // element would get a parent. For another property, such as Tag, an element passes on to
    // StilWert.
    if (const bool istPlatz = ziel->Name == ziel->Besitzer->Inhaltseigenschaft() || ziel->Name == u"Header";
        istPlatz && IstElementwert(knoten, rahmen))
        return MeldeAn(
            u"LX0700", knoten, u"„", ziel->Name,
            u"“ bekäme an jedem Control mit diesem Style dasselbe Element; ein Element hat nur einen "
            u"Elternteil. Eine DataTemplate baut für jedes ein eigenes.");
    if (auto wert = StilWert(knoten, *ziel, rahmen))
        schreiber_.Zeile(
            {besitzer, u".Setze<", ziel->Typ->Voll, u">(", ziel->FeldAusdruck, u", ", wert->Ausdruck, u");"},
            knoten.Ort, knoten.Name.size());
}

/// Whether a setter gives an element of the tree.
bool Uebersetzer::IstElementwert(const LxKnoten& setter, const Rahmen& rahmen) {
    const Steckbrief* typ = nullptr;
    // Wertelement and LiesErweiterung report faults, and StilWert reads the same markup again
    // afterwards. Without the silence a fault would be reported twice.
    const Stille stille(*this);
    if (const LxKnoten* element = Wertelement(setter)) {
        typ = ElementTyp(*element);
    } else if (const LxAttribut* a = Attribut(setter, u"", u"Value");
               a && ErweiterungsLeser::IstErweiterung(a->Wert)) {
        const Erweiterung* e = LiesErweiterung(*a);
        // The ending covers StaticResource and DynamicResource, whose single positional argument
        // is the key.
        const bool nenntRessource = e && e->Positionen.size() == 1 && e->Name.ends_with(u"Resource");
        if (const Ressource* r = nenntRessource ? suche_.Suche(e->Positionen[0].Text, rahmen) : nullptr)
            typ = r->Typ;
    }
    // A type that couldn't be found counts as no element, so only a certain case is refused.
    return typ && typ->Passt(kunde_.UIElement);
}

const Ziel* Uebersetzer::StilEigenschaft(const LxAttribut& a, const Steckbrief& zieltyp,
                                         const Rahmen& rahmen) {
    return StilEigenschaft(Trimme(a.Wert), a.WertOrt, zieltyp, rahmen);
}

const Ziel* Uebersetzer::StilEigenschaft(std::u16string_view name, Ort ort, const Steckbrief& zieltyp,
                                         const Rahmen& rahmen) {
    // Splits at the last point, since the type in front may have points of its own: Grid.Row gives
    // Grid and Row. Without a point npos + 1 wraps to 0, and glied is the whole name.
    const size_t punkt = name.rfind(u'.');
    const std::u16string_view glied = name.substr(punkt + 1);
    const Ziel* ziel = nullptr;
    if (punkt == name.npos) {
        ziel = zieltyp.SucheZiel(glied);
    } else {
        const Steckbrief* besitzer = LoeseTyp(name.substr(0, punkt), rahmen, ort);
        if (!besitzer)
            return nullptr;
        // Control.Background in a style for Button names an inherited property and is looked up at
        // Button itself. For an owner that isn't a base of the target, such as Grid in Grid.Row,
        // an attached property is meant.
        ziel = zieltyp.IstAbleitung(*besitzer) ? zieltyp.SucheZiel(glied)
                                               : besitzer->SucheAngehaengt(glied, zieltyp);
    }
    // The written statement names the property by its field, so a plain property without one, such
    // as Resources, can't be set by a style.
    if (ziel && ziel->Feld) {
        MerkeEigenschaft(ort, name.size(), name, *ziel);
        return ziel;
    }
    Melde(u"LX0700", ort, name.size(), zieltyp.Name(), u" hat keine Abhängigkeitseigenschaft „", name,
          u"“ (Styles setzen nur solche).");
    return nullptr;
}

std::optional<Uebersetzer::Setterwert> Uebersetzer::StilWert(const LxKnoten& knoten, const Ziel& ziel,
                                                             Rahmen& rahmen) {
    const LxAttribut* a = Attribut(knoten, u"", u"Value");
    const LxKnoten* element = Wertelement(knoten);
    // Compares two negations, so it holds when both forms are missing and when both are present.
    if (!a == !element) {
        MeldeAn(u"LX0700", knoten, u"Ein Setter braucht genau einen Wert: Value oder Setter.Value.");
        return std::nullopt;
    }
    if (element) {
        auto objekt = BaueObjekt(*element, rahmen);
        if (objekt && !objekt->Typ->Passt(ziel.Typ)) {
            MeldeAn(u"LX0700", *element, objekt->Typ->Name(), u" passt nicht zu ", ziel.Typ->Anzeige(), u".");
            return std::nullopt;
        }
        return objekt ? std::optional(Setterwert{objekt->Ausdruck}) : std::nullopt;
    }
    const Erweiterung* e = nullptr;
    // After this line a null e means plain text, as an extension that can't be read has left the
    // method.
    if (ErweiterungsLeser::IstErweiterung(a->Wert) && !(e = LiesErweiterung(*a)))
        return std::nullopt;
    // A dynamic reference stays a key in the C#, so that the value is looked up when the program
    // runs.
    if (e && IstDynamisch(*e))
        return StilSchluessel(*e, *a, ziel, rahmen);
    auto wert = FesterWert(e, *a, *ziel.Typ, &ziel, rahmen);
    return wert ? std::optional(Setterwert{std::move(*wert)}) : std::nullopt;
}

std::optional<Uebersetzer::Setterwert> Uebersetzer::StilSchluessel(const Erweiterung& e, const LxAttribut& a,
                                                                   const Ziel& ziel, const Rahmen& rahmen) {
    const ErwArgument* argument = EinArgument(e, a);
    if (!argument)
        return std::nullopt;
    const Ort ort = Verschiebe(a, argument->Anfang);
    auto schluessel = Schluessel(argument->Text, rahmen, ort);
    if (!schluessel)
        return std::nullopt;
    // The flag marks the expression as a key instead of a value. The types must be equal, not just
    // convertible, which is why SchluesselTyp declares brushes under the type Brush.
    if (schluessel->Typ->IstGleich(*ziel.Typ))
        return Setterwert{schluessel->Ausdruck, true};
    Melde(u"LX0700", ort, argument->Text.size(), u"Im Style muss der Schlüsseltyp genau passen: ",
          schluessel->Typ->Anzeige(), u" statt ", ziel.Typ->Anzeige(), u".");
    return std::nullopt;
}

/// What stands in Setter.Value.
const LxKnoten* Uebersetzer::Wertelement(const LxKnoten& setter) {
    constexpr std::u16string_view id = u"LX0700";
    // Lives outside the loop, so a second element is surplus even if it stands in another
    // Setter.Value. The first one wins, and null means that there is none.
    const LxKnoten* element = nullptr;
    for (const LxKnoten& kind : setter.Kinder) {
        if (KeinText(kind, u"Setter", id))
            continue;
        if (kind.Ns != MarkupNamensraum || kind.Name != u"Setter.Value") {
            MeldeAn(id, kind, u"Ein Setter enthält nur Setter.Value.");
            continue;
        }
        KeineAttribute(kind, id);
        for (const LxKnoten& wert : kind.Kinder)
            if (KeinText(wert, u"Setter.Value", id))
                continue;
            else if (!element)
                element = &wert;
            else
                MeldeAn(id, wert, u"Setter.Value hat genau ein Element; dieses ist überzählig.");
    }
    return element;
}

// What must not stand somewhere -----------------------------------------------------------------

bool Uebersetzer::KeinText(const LxKnoten& knoten, std::u16string_view wo, std::u16string_view id) {
    // The answer tells whether the node is text, not whether there was a fault. Callers thus skip
    // blank text without a message.
    if (knoten.IstText() && !IstLeer(*knoten.Text))
        Melde(id, knoten.Ort, 1, u"In ", wo, u" steht kein Text.");
    return knoten.IstText();
}

void Uebersetzer::KeineAttribute(const LxKnoten& knoten, std::u16string_view id) {
    for (const LxAttribut& a : knoten.Attribute)
        MeldeAn(id, a, knoten.Name, u" kennt „", a.Name, u"“ nicht.");
}

void Uebersetzer::NurAttribute(std::u16string_view id, const LxKnoten& knoten,
                               std::initializer_list<std::u16string_view> erlaubt) {
    // Only names without a namespace can be allowed, so an x:Key on a setter is reported.
    for (const LxAttribut& a : knoten.Attribute) {
        if (a.Ns.empty() && std::ranges::find(erlaubt, a.Name) != erlaubt.end())
            continue;
        std::u16string namen;
        for (std::u16string_view name : erlaubt)
            namen.append(namen.empty() ? u"" : u", ").append(name);
        MeldeAn(id, a, knoten.Name, u" kennt „", a.Name, u"“ nicht",
                a.Name == u"TargetName" ? u" (TargetName gibt es nur in Settern von ControlTemplate.Triggers)"
                                        : u"",
                u"; erlaubt sind ", namen, u".");
    }
}

} // namespace Tervan::UI::Larix
