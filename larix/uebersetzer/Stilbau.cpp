/*
 * Turns a Style element into C# lines that create the style and then call Setze on its variable
 * for the setters. BaueStil settles the target type and the base first, writes the declaration,
 * and hands the children to BaueStilteil, which passes them on to BaueSetter or to the trigger
 * methods. A setter goes through StilEigenschaft for its property and StilWert for its value
 * before a line is written. Messages, names, types and output go through the shared seite_, so the
 * order of the calls is the order of the written lines. A missing target type or a bad base stops
 * the whole style, whereas a bad setter costs just its own line.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::UI::Larix {

std::optional<Wert> Stilbau::BaueStil(const LxKnoten& knoten, Rahmen& eltern) {
    // A pointer, because x:DataType opens a new frame that must hold for BasedOn and the contents
    // but not for the surroundings. TargetType is still resolved in the outer frame.
    Rahmen* rahmen = &eltern;
    if (const LxAttribut* daten = knoten.Attribut(XNamensraum, u"DataType"))
        seite_.SetzeDatentyp(*daten, *(rahmen = &seite_.NeuerRahmen(eltern)));
    seite_.MerkeElement(knoten, *seite_.kunde_.Style, *rahmen);
    const Steckbrief* zieltyp = Zieltyp(knoten, eltern, u"Tervan.UI.FrameworkElement");
    if (!zieltyp)
        return std::nullopt;
    // Without BasedOn this stays as it is, and the written constructor call gets null as its base.
    Wert basis{.Ausdruck = u"null"};
    Ort basisOrt;
    for (const LxAttribut& a : knoten.Attribute) {
        if (a.Ns.empty() && a.Name == u"BasedOn") {
            // Kept for the text of the place that LarixHilfen.Stil gets further down.
            basisOrt = a.WertOrt;
            if (!LiesBasis(a, *zieltyp, *rahmen, basis))
                return std::nullopt;
        } else if (!(a.Ns == XNamensraum && (a.Name == u"Key" || a.Name == u"DataType")) &&
                   !(a.Ns.empty() && a.Name == u"TargetType")) {
            // Reported without giving up, so the style is still built and its contents get their
            // own messages.
            seite_.MeldeAn(u"LX0700", a,
                           u"Ein Style kennt nur TargetType, BasedOn, x:Key und x:DataType, nicht „", a.Name,
                           u"“.");
        }
    }

    // The depth counts as unknown until the base turns out to have a known one.
    Wert stil{
        .Ausdruck = seite_.NeueVariable(), .Typ = seite_.kunde_.Style, .StilZiel = zieltyp, .StilTiefe = -1};
    // A known depth lets the style be created directly: on a base of 2 it becomes 3. With a
    // negative one the call goes to LarixHilfen.Stil, which also gets the place of BasedOn, and
    // this style stays at -1, so styles based on it take the same way.
    if (basis.StilTiefe >= 0) {
        stil.StilTiefe = basis.StilTiefe + 1;
        seite_.schreiber_.Zeile({u"var ", stil.Ausdruck, u" = new global::Tervan.UI.Style(typeof(",
                                 zieltyp->Voll, u"), ", basis.Ausdruck, u");"},
                                knoten.Ort, knoten.Name.size());
    } else {
        seite_.schreiber_.Zeile({u"var ", stil.Ausdruck,
                                 u" = global::Tervan.UI.Markup.LarixHilfen.Stil(typeof(", zieltyp->Voll,
                                 u"), ", basis.Ausdruck, u", ",
                                 CSharp::ObjectDisplay::FormatLiteral(seite_.Stelle(basisOrt)), u");"},
                                knoten.Ort, knoten.Name.size());
    }
    // Comes after the declaration, as the lines written for the children use the variable.
    for (const LxKnoten& kind : knoten.Kinder)
        BaueStilteil(kind, stil.Ausdruck, *zieltyp, *rahmen);
    return stil;
}

/// The style on which another is based. Its StilTiefe is negative when only the program can check the chain.
bool Stilbau::LiesBasis(const LxAttribut& a, const Steckbrief& zieltyp, const Rahmen& rahmen, Wert& basis) {
    Textfehler fehler;
    // Text without an extension and an extension that can't be read both end as an empty e, and so
    // in the same message.
    auto e =
        ErweiterungsLeser::IstErweiterung(a.Wert) ? ErweiterungsLeser::Lies(a.Wert, fehler) : std::nullopt;
    if (!e) {
        seite_.MeldeAmWert(u"LX0700", a, u"BasedOn braucht {StaticResource …} oder {x:Static …}.");
        return false;
    }
    auto wert = seite_.WertAusErweiterung(*e, a, *seite_.kunde_.Style, rahmen);
    if (!wert)
        return false;
    basis = std::move(*wert);
    // Without a known target type neither the fit nor the depth can be judged here, so the depth
    // is made negative whatever the value brought along.
    if (!basis.StilZiel) {
        // The target of this style must fit that of the base: a base for Control suits a style for
        // a class derived from Control, but not the other way round.
        basis.StilTiefe = -1;
    } else if (!zieltyp.Passt(basis.StilZiel)) {
        seite_.MeldeAmWert(u"LX0700", a, u"Der Grund-Style gilt für ", basis.StilZiel->Name(),
                           u" und passt nicht auf ", zieltyp.Name(), u"; TargetType muss ",
                           basis.StilZiel->Name(), u" oder davon abgeleitet sein.");
        return false;
    }
    // The new style adds one to the chain. With a limit of n, a base of n - 1 is still accepted
    // and gives n, while a base of n is refused. Negative depths pass.
    if (basis.StilTiefe >= seite_.kunde_.MaxBasisTiefe()) {
        seite_.MeldeAmWert(
            u"LX0700", a,
            Formatiere(u"Die BasedOn-Kette ist länger als {0} Styles.", seite_.kunde_.MaxBasisTiefe()));
        return false;
    }
    return true;
}

/// The class that a style or template is for. It has to derive from `basis`, where the project knows that.
const Steckbrief* Stilbau::Zieltyp(const LxKnoten& knoten, const Rahmen& rahmen, std::u16string_view basis) {
    const LxAttribut* a = knoten.Attribut(u"", u"TargetType");
    if (!a) {
        seite_.MeldeAn(u"LX0700", knoten, knoten.Name, u" braucht TargetType.");
        return nullptr;
    }
    const Steckbrief* typ = seite_.LoeseTyp(a->Wert, rahmen, a->WertOrt);
    const Steckbrief* basistyp = seite_.kunde_.Finde(basis);
    // A type that wasn't resolved goes back as null without a further message from here. If the
    // project doesn't know the base type, the check is skipped and the type is accepted.
    if (!typ || !basistyp || typ->Passt(basistyp))
        return typ;
    seite_.MeldeAmWert(u"LX0700", *a, u"TargetType muss von ", basistyp->Name(), u" abgeleitet sein; ",
                       typ->Name(), u" ist es nicht.");
    return nullptr;
}

void Stilbau::BaueStilteil(const LxKnoten& kind, std::u16string_view stil, const Steckbrief& zieltyp,
                           Rahmen& rahmen) {
    constexpr std::u16string_view id = u"LX0700";
    if (KeinText(kind, u"einem Style", id))
        return;
    // Elements of another namespace get an empty name, so one that happens to be called Setter
    // ends in the message below.
    const std::u16string_view name = kind.Ns == MarkupNamensraum ? kind.Name : u"";
    if (name == u"Setter")
        return BaueSetter(kind, stil, zieltyp, rahmen);
    if (name != u"Style.Setters" && name != u"Style.Triggers")
        return seite_.MeldeAn(id, kind, u"In einem Style stehen Setter, Style.Setters und Style.Triggers.");
    // Style.Setters and Style.Triggers are mere containers: they take no attributes, and their
    // children write to the same style variable.
    KeineAttribute(kind, id);
    for (const LxKnoten& teil : kind.Kinder) {
        if (KeinText(teil, name, id))
            continue;
        const std::u16string_view art = teil.Ns == MarkupNamensraum ? teil.Name : u"";
        // The child goes on whatever its name is, because BaueSetter itself refuses what isn't a
        // Setter.
        if (name == u"Style.Setters")
            BaueSetter(teil, stil, zieltyp, rahmen);
        else if (art == u"Trigger")
            BaueTrigger(teil, stil, zieltyp, rahmen);
        else if (art == u"MultiTrigger" || art == u"DataTrigger" || art == u"MultiDataTrigger")
            BaueAusloeser(teil, stil, zieltyp, rahmen);
        else
            seite_.MeldeAn(
                id, teil,
                u"In Style.Triggers stehen Trigger, MultiTrigger, DataTrigger und MultiDataTrigger.");
    }
}

// Setters ---------------------------------------------------------------------------------------

void Stilbau::BaueSetter(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                         Rahmen& rahmen) {
    // The callers for containers and triggers pass their children unchecked and rely on this test.
    // The besitzer is the variable of a style or of a trigger; both get their values through
    // Setze.
    if (knoten.Ns != MarkupNamensraum || knoten.Name != u"Setter")
        return seite_.MeldeAn(u"LX0700", knoten, u"Hier steht ein Setter.");
    NurAttribute(u"LX0700", knoten, {u"Property", u"Value"});
    const LxAttribut* eigenschaft = knoten.Attribut(u"", u"Property");
    if (!eigenschaft)
        return seite_.MeldeAn(u"LX0700", knoten, u"Ein Setter braucht Property.");
    const Ziel* ziel = StilEigenschaft(*eigenschaft, zieltyp, rahmen);
    if (!ziel || !seite_.PruefeFeld(*ziel, eigenschaft->WertOrt, eigenschaft->Wert.size()))
        return;
    // Asked before StilWert, so that BaueObjekt isn't called for an element that is refused
    // anyway.
    if (ziel->IstPlatz() && IstElementwert(knoten, rahmen))
        return seite_.MeldeAn(
            u"LX0700", knoten, u"„", ziel->Name,
            u"“ bekäme an jedem Control mit diesem Style dasselbe Element; ein Element hat nur einen "
            u"Elternteil. Eine DataTemplate baut für jedes ein eigenes.");
    // Setterwert::IstSchluessel makes no difference here: a key and a fixed value are written as
    // the same call, such as stil.Setze<T>(Feld, Wert);
    if (auto wert = StilWert(knoten, *ziel, rahmen))
        seite_.schreiber_.Zeile(
            {besitzer, u".Setze<", ziel->Typ->Voll, u">(", ziel->FeldAusdruck, u", ", wert->Ausdruck, u");"},
            knoten.Ort, knoten.Name.size());
}

/// Whether a setter gives an element of the tree.
bool Stilbau::IstElementwert(const LxKnoten& setter, const Rahmen& rahmen) {
    const Steckbrief* typ = nullptr;
    // Lives to the end of the method, over the calls of Wertelement and LiesErweiterung that
    // StilWert repeats for the same setter.
    const Befunde::Stille stille(seite_);
    if (const LxKnoten* element = Wertelement(setter)) {
        typ = seite_.ElementTyp(*element);
    } else if (const LxAttribut* a = setter.Attribut(u"", u"Value");
               a && ErweiterungsLeser::IstErweiterung(a->Wert)) {
        const Erweiterung* e = seite_.LiesErweiterung(*a);
        // Both StaticResource and DynamicResource end that way. The key has to be the sole
        // positional argument, else the type stays unknown and the answer is false.
        const bool nenntRessource = e && e->Positionen.size() == 1 && e->Name.ends_with(u"Resource");
        // This is a full search, so it also replaces what suche_.Ungeloest() tells.
        if (const Ressource* r =
                nenntRessource ? seite_.suche_.Suche(e->Positionen[0].Text, rahmen) : nullptr)
            typ = r->Typ;
    }
    return typ && typ->Passt(seite_.kunde_.UIElement);
}

const Ziel* Stilbau::StilEigenschaft(const LxAttribut& a, const Steckbrief& zieltyp, const Rahmen& rahmen) {
    return StilEigenschaft(Trimme(a.Wert), a.WertOrt, zieltyp, rahmen);
}

const Ziel* Stilbau::StilEigenschaft(std::u16string_view name, Ort ort, const Steckbrief& zieltyp,
                                     const Rahmen& rahmen) {
    // The last point parts owner and property: Grid.Row gives Grid and Row, N.Grid.Row gives
    // N.Grid and Row. Without a point npos + 1 wraps to 0, so glied is the whole name.
    const size_t punkt = name.rfind(u'.');
    const std::u16string_view glied = name.substr(punkt + 1);
    const Ziel* ziel = nullptr;
    if (punkt == name.npos) {
        ziel = zieltyp.SucheZiel(glied);
    } else {
        const Steckbrief* besitzer = seite_.LoeseTyp(name.substr(0, punkt), rahmen, ort);
        if (!besitzer)
            return nullptr;
        // An owner from which the target type derives just spells out an ordinary property, as
        // Control.Background does in a style for Button. With other owners an attached property is
        // sought.
        ziel = zieltyp.IstAbleitung(*besitzer) ? zieltyp.SucheZiel(glied)
                                               : besitzer->SucheAngehaengt(glied, zieltyp);
    }
    // A property without a Feld is treated like a missing one, since the written Setze call needs
    // the field's expression.
    if (ziel && ziel->Feld) {
        seite_.MerkeEigenschaft(ort, name.size(), name, *ziel);
        return ziel;
    }
    seite_.Melde(u"LX0700", ort, name.size(), zieltyp.Name(), u" hat keine Abhängigkeitseigenschaft „", name,
                 u"“ (Styles setzen nur solche).");
    return nullptr;
}

std::optional<Stilbau::Setterwert> Stilbau::StilWert(const LxKnoten& knoten, const Ziel& ziel,
                                                     Rahmen& rahmen) {
    const LxAttribut* a = knoten.Attribut(u"", u"Value");
    const LxKnoten* element = Wertelement(knoten);
    // True when both are missing and when both are there, so past this point exactly one of a and
    // element is set.
    if (!a == !element) {
        seite_.MeldeAn(u"LX0700", knoten, u"Ein Setter braucht genau einen Wert: Value oder Setter.Value.");
        return std::nullopt;
    }
    if (element) {
        auto objekt = seite_.BaueObjekt(*element, rahmen);
        if (objekt && !objekt->Typ->Passt(ziel.Typ)) {
            seite_.MeldeAn(u"LX0700", *element, objekt->Typ->Name(), u" passt nicht zu ", ziel.Typ->Anzeige(),
                           u".");
            return std::nullopt;
        }
        // An object that couldn't be built gives an empty result without a message from here.
        // StilZiel matters when the element is itself a style that has to suit the property.
        return objekt && seite_.PasstStil(objekt->StilZiel, Uebersetzer::Irgendeins(ziel), ziel, element->Ort,
                                          element->Name.size())
                   ? std::optional(Setterwert{objekt->Ausdruck})
                   : std::nullopt;
    }
    const Erweiterung* e = nullptr;
    // The assignment is intended: e stays null for plain text, and an extension that can't be read
    // ends the method, so its text isn't taken for a plain value.
    if (ErweiterungsLeser::IstErweiterung(a->Wert) && !(e = seite_.LiesErweiterung(*a)))
        return std::nullopt;
    // A dynamic reference gives the key to be looked up by the program; everything else becomes a
    // fixed expression through FesterWert.
    if (e && seite_.IstDynamisch(*e))
        return StilSchluessel(*e, *a, ziel, rahmen);
    auto wert = seite_.FesterWert(e, *a, *ziel.Typ, &ziel, rahmen);
    return wert ? std::optional(Setterwert{std::move(*wert)}) : std::nullopt;
}

std::optional<Stilbau::Setterwert> Stilbau::StilSchluessel(const Erweiterung& e, const LxAttribut& a,
                                                           const Ziel& ziel, const Rahmen& rahmen) {
    const auto schluessel = seite_.Schluessel(e, a, rahmen);
    if (!schluessel)
        return std::nullopt;
    // Asks for the same type, not for one that fits: a key for a derived class is refused even
    // though a value of that class would suit the property.
    if (schluessel->Typ->IstGleich(*ziel.Typ))
        return Setterwert{schluessel->Ausdruck, true};
    seite_.Melde(u"LX0700", schluessel->Ort, schluessel->Laenge,
                 u"Im Style muss der Schlüsseltyp genau passen: ", schluessel->Typ->Anzeige(), u" statt ",
                 ziel.Typ->Anzeige(), u".");
    return std::nullopt;
}

/// What stands in Setter.Value.
const LxKnoten* Stilbau::Wertelement(const LxKnoten& setter) {
    constexpr std::u16string_view id = u"LX0700";
    // Stands outside the loop, so a second Setter.Value can't bring another element: the first one
    // found is returned and later ones are reported. The pointer leads into the setter's own tree.
    const LxKnoten* element = nullptr;
    for (const LxKnoten& kind : setter.Kinder) {
        if (KeinText(kind, u"Setter", id))
            continue;
        if (kind.Ns != MarkupNamensraum || kind.Name != u"Setter.Value") {
            seite_.MeldeAn(id, kind, u"Ein Setter enthält nur Setter.Value.");
            continue;
        }
        KeineAttribute(kind, id);
        // Blank text between the tags is skipped here too and doesn't count as the element.
        for (const LxKnoten& wert : kind.Kinder)
            if (KeinText(wert, u"Setter.Value", id))
                continue;
            else if (!element)
                element = &wert;
            else
                seite_.MeldeAn(id, wert, u"Setter.Value hat genau ein Element; dieses ist überzählig.");
    }
    return element;
}

// What must not stand somewhere -----------------------------------------------------------------

bool Stilbau::KeinText(const LxKnoten& knoten, std::u16string_view wo, std::u16string_view id) {
    if (knoten.IstText() && !IstLeer(*knoten.Text))
        seite_.Melde(id, knoten.Ort, 1, u"In ", wo, u" steht kein Text.");
    // True for blank text as well, so callers can skip the node in either case; the message comes
    // just for text that has content.
    return knoten.IstText();
}

void Stilbau::KeineAttribute(const LxKnoten& knoten, std::u16string_view id) {
    for (const LxAttribut& a : knoten.Attribute)
        seite_.MeldeAn(id, a, knoten.Name, u" kennt „", a.Name, u"“ nicht.");
}

void Stilbau::NurAttribute(std::u16string_view id, const LxKnoten& knoten,
                           std::initializer_list<std::u16string_view> erlaubt) {
    for (const LxAttribut& a : knoten.Attribute) {
        // The namespace must be empty too, so x:Value is refused although Value is allowed.
        if (a.Ns.empty() && std::ranges::find(erlaubt, a.Name) != erlaubt.end())
            continue;
        // Joined for the message alone: Property and Value become "Property, Value".
        std::u16string namen;
        for (std::u16string_view name : erlaubt)
            namen.append(namen.empty() ? u"" : u", ").append(name);
        seite_.MeldeAn(id, a, knoten.Name, u" kennt „", a.Name, u"“ nicht",
                       a.Name == u"TargetName"
                           ? u" (TargetName gibt es nur in Settern von ControlTemplate.Triggers)"
                           : u"",
                       u"; erlaubt sind ", namen, u".");
    }
}

} // namespace Tervan::UI::Larix
