/*
 * Builds the live objects of a page by interpreting the statements parsed from its class. Erzeuge
 * makes the base object and runs the class's statements in a fresh scope; Fuehre takes them in
 * order, Lies turns expressions into a Wert, and Passend converts that to the type of the property
 * that receives it. A step that can't be done throws, and the block loop turns the exception into
 * a hint and goes on with the next statement. Scopes, hints, pending resource references and
 * element positions are kept in the Seitenbau. LoeseVerweise belongs after the elements have been
 * put in the window, since it searches from them outward.
 */
#include "app/vorschau/Seitenbau.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/DateTime.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/listen/ItemsPanelTemplate.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/Thickness.h"
#include "ui/core/eingabe/KeyGesture.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/GridLength.h"
#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"
#include "ui/media/Werteliste.h"
#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Designer {

using Controls::ControlTemplate;
using Controls::VorlagenKontext;
using Markup::Werteleser;
using Markup::Laufzeit::LarixEigenschaft;
using Markup::Laufzeit::LarixLaufzeit;
using Form = Ausdruck::Form;

namespace {

// Counts translated pages inside each other, base classes included: 32 levels run, the next one is
// refused.
constexpr int MaxTiefe = 32;
constexpr size_t MaxHinweise = 20;

/// Brushes never change here, but generated code makes one and then gives it its colour. That colour, if the
/// statement makes a brush.
const Ausdruck* Pinselfarbe(const std::vector<Anweisung>& block, const Anweisung& anweisung) {
    // A brush made with arguments is left to Neues, which reads the colour from them.
    if (anweisung.Art != Anweisung::Form::Variable || anweisung.Wert->Art != Form::Neu ||
        anweisung.Wert->Weg != u"Tervan.UI.Media.SolidColorBrush" || !anweisung.Wert->Teile.empty())
        return nullptr;
    // Searches the whole block, and the first matching assignment wins. For a variable b holding a
    // new brush, followed by b.Color = x, the result is the expression x. It is evaluated where b
    // is declared, so the variables it uses must already exist there.
    for (const Anweisung& a : block)
        if (a.Art == Anweisung::Form::Zuweisung && a.Ziel->Art == Form::Glied && a.Ziel->Name == u"Color" &&
            a.Ziel->Teile[0]->Name == anweisung.Name)
            return a.Wert;
    return nullptr;
}

/// What markup writes in another way than code. Null for all else.
Ref<Objekt> AusZahlen(std::u16string_view typ, const std::vector<double>& z) {
    if (typ == u"Tervan.UI.Media.Matrix" && z.size() == 6)
        return Verpacke(Media::Matrix{z[0], z[1], z[2], z[3], z[4], z[5]});
    // A date has either three numbers or six. With three, the missing hour, minute and second
    // count as 0; 13, 30, 0 become 13 * 3600 + 30 * 60 = 48600 seconds after midnight.
    if (typ != u"System.DateTime" || (z.size() != 3 && z.size() != 6))
        return nullptr;
    const auto ganz = [&](size_t i) { return i < z.size() ? int32_t(z[i]) : 0; };
    return Verpacke(
        DateTime(ganz(0), ganz(1), ganz(2), std::chrono::seconds(ganz(3) * 3600 + ganz(4) * 60 + ganz(5))));
}

} // namespace

// One level of variables. Aussen shares ownership of the level around it, so a function that runs
// later still finds its outer variables. The keys are views, so the program text must outlive the
// scope.
struct Seitenbau::Bereich {
    Umgebung Aussen;
    const Programmtext* Text = nullptr;
    std::unordered_map<std::u16string_view, Wert> Variablen;

    // Searches from the inside out, so a parameter hides an outer variable of the same name. The
    // pointer leads into the map and is good until that entry is removed.
    const Wert* Finde(std::u16string_view name) const {
        for (const Bereich* b = this; b; b = b->Aussen.get())
            if (const auto v = b->Variablen.find(name); v != b->Variablen.end())
                return &v->second;
        return nullptr;
    }
};

/// Templates keep the variables that their functions use, and stand in some of them.
Seitenbau::~Seitenbau() {
    // A scope owns a template through a variable, and the template's function owns the scope:
    // counting references would never free such a ring. Emptying the variables breaks it. The list
    // is weak, so scopes that have already gone are skipped.
    Lebensbereich leben;
    for (const auto& schwach : umgebungen_)
        if (const Umgebung umgebung = schwach.lock())
            umgebung->Variablen.clear();
}

// An empty text is how a step fails without telling the user. Repeated texts are stored once, so a
// page with many event handlers gives a single hint about them.
void Seitenbau::Hinweis(std::u16string text) {
    if (!text.empty() && hinweise_.size() < MaxHinweise &&
        std::ranges::find(hinweise_, text) == hinweise_.end())
        hinweise_.push_back(std::move(text));
}

// The map is keyed by address. That is sound because the entry also holds a Ref to the element, so
// the address can't pass to another object meanwhile.
const Seitenbau::Ort* Seitenbau::Herkunft(const Objekt& element) const {
    const auto gefunden = herkunft_.find(&element);
    return gefunden == herkunft_.end() ? nullptr : &gefunden->second.Ort;
}
// Searches the map in the opposite direction. Several elements may share one place, for example
// when a template was built repeatedly; which of them is found then depends on the order of the
// hash map.
Objekt* Seitenbau::Element(Ort ort) const {
    for (const auto& [objekt, gemerkt] : herkunft_)
        if (gemerkt.Ort == ort)
            return gemerkt.Element.get();
    return nullptr;
}

// Resources ---------------------------------------------------------------------------------

const RessourcenSchluessel<>& Seitenbau::Schluessel(const Wert& wert) {
    // Throws without a text of its own where the expression gave something other than a key; the
    // statement is then dropped.
    if (!wert.Schluessel)
        throw NichtAusfuehrbar();
    return *wert.Schluessel;
}

bool Seitenbau::LoeseVerweise() {
    // Takes the list away before working on it. Writing a property may build further elements that
    // register references of their own; these go to the new list and don't disturb the loop.
    const auto verweise = std::exchange(verweise_, {});
    for (const auto& [element, feld, schluessel] : verweise)
        try {
            // A key that isn't found leaves the property as it is, and the reference isn't kept
            // for another try. The try block stands inside the loop so that one unsuitable value
            // doesn't stop the others.
            if (const Ref<Objekt>* wert = element->SucheRessource(schluessel))
                feld.SchreibeIn(*element, Passend({*wert}, feld.Werttyp()));
        } catch (const Ausnahme& fehler) {
            Hinweis(fehler.Nachricht());
        }
    // True means that references were waiting, not that their resources were found.
    return !verweise.empty();
}

// Objects -----------------------------------------------------------------------------------

Ref<Objekt> Seitenbau::Erzeuge(const std::u16string& klasse) {
    const Programmtext* text = vorrat_.Seite(klasse);
    Ref<Objekt> objekt;
    // Without program text the class is an ordinary type, made through its type description. Null
    // from there becomes an exception, so callers such as Neues may use the result unchecked.
    if (!text) {
        const Tervan::Typ& typ = namen_.Typ(klasse);
        if (vorrat_.Vertretung(klasse))
            Hinweis(Verbinde(u"„", klasse, u"“ ist in C# geschrieben; die Vorschau zeigt dafür „", typ.Name(),
                             u"“."));
        objekt = typ.Erzeuge();
        if (!objekt)
            throw NichtAusfuehrbar(Verbinde(u"„", klasse, u"“ lässt sich in der Vorschau nicht anlegen."));
        return objekt;
    }
    // A page that contains itself would recurse without end. The nearest running statement catches
    // the exception, so the levels already built around it remain.
    if (tiefe_ == MaxTiefe)
        throw NichtAusfuehrbar(Verbinde(u"„", klasse, u"“ enthält sich selbst."));
    tiefe_++;
    // The second function takes the level back, so that pages side by side don't add up towards
    // the limit.
    Endlich(
        [&] {
            // The base comes first and may itself be a translated page, whose statements then run
            // before these on the same object. The object therefore has the type of the base, and
            // fields that the page class declares are unknown to it.
            objekt = Erzeuge(text->Basisklasse);
            if (!Tervan::Als<ResourceDictionary>(objekt))
                Hinweis(OhneCode);
            const Umgebung umgebung = NeueUmgebung(nullptr);
            // LiesGlied needs the text for the name of the class; inner scopes inherit it.
            umgebung->Text = text;
            umgebung->Variablen[u"this"] = {objekt};
            Fuehre(text->Aufbau, umgebung);
        },
        [&] { tiefe_--; });
    return objekt;
}

Seitenbau::Umgebung Seitenbau::NeueUmgebung(Umgebung aussen) {
    auto umgebung = std::make_shared<Bereich>();
    // Must read the text before the next line moves aussen away.
    umgebung->Text = aussen ? aussen->Text : nullptr;
    umgebung->Aussen = std::move(aussen);
    umgebungen_.push_back(umgebung);
    return umgebung;
}

// Statements --------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Fuehre(const std::vector<Anweisung>& block, const Umgebung& umgebung) {
    for (const Anweisung& anweisung : block) {
        // The return value is read outside the try block: a failure there goes to the caller, who
        // would otherwise take an empty value for the result.
        if (anweisung.Art == Anweisung::Form::Rueckgabe)
            return Lies(*anweisung.Wert, umgebung);
        try {
            // The brush is made complete at its declaration, as it can't be given a colour
            // afterwards.
            if (const Ausdruck* farbe = Pinselfarbe(block, anweisung))
                umgebung->Variablen[anweisung.Name] = {
                    Passend(*farbe, TypVon<Media::SolidColorBrush>(), umgebung)};
            else
                Fuehre(anweisung, umgebung);
        } catch (const Ausnahme& fehler) {
            Hinweis(fehler.Nachricht());
        }
    }
    return {};
}

void Seitenbau::Fuehre(const Anweisung& a, const Umgebung& umgebung) {
    switch (a.Art) {
    case Anweisung::Form::Variable:
        // The right side is evaluated before the entry is created. If it fails, the name stays
        // undefined, and later statements that need it fail without a text, so the hint names the
        // first cause.
        umgebung->Variablen[a.Name] = Lies(*a.Wert, umgebung);
        break;
    case Anweisung::Form::Zuweisung:
        Weise(*a.Ziel, Lies(*a.Wert, umgebung), umgebung);
        break;
    case Anweisung::Form::Abonnement:
        throw NichtAusfuehrbar(OhneHandler);
    // What remains here is a call made for its effect; the block loop has already dealt with
    // returns.
    default:
        Lies(*a.Wert, umgebung);
    }
}

void Seitenbau::Weise(const Ausdruck& ziel, const Wert& wert, const Umgebung& umgebung) {
    if (ziel.Art != Form::Glied)
        throw NichtAusfuehrbar();
    const Ref<Objekt> objekt = Lies(*ziel.Teile[0], umgebung).Objekt;
    if (!objekt)
        throw NichtAusfuehrbar();
    if (IstGenau<Media::SolidColorBrush>(objekt.get()))
        return; // it has its colour
    const auto eigenschaft = LarixLaufzeit::TryEigenschaft(objekt->GetType(), ziel.Name);
    // A property that can't be set falls through to the hint below. For "this" nothing is
    // reported, because assigning a named element to its field has no counterpart in the base
    // object.
    if (eigenschaft && eigenschaft->IstSetzbar())
        eigenschaft->Setze(*objekt, Passend(wert, eigenschaft->Werttyp()));
    else if (ziel.Teile[0]->Name != u"this") // there it is the field of a named element
        throw NichtAusfuehrbar(Verbinde(u"„", ziel.Name, u"“ von „", objekt->GetType().Name(),
                                        u"“ bleibt in der Vorschau, wie es ist."));
}

Seitenbau::Wert Seitenbau::Rufe(const Ausdruck& funktion, const Umgebung& umgebung,
                                std::span<const Ref<Objekt>> argumente) {
    // A new scope for each call keeps the elements of one template instance apart from those of
    // the next.
    const Umgebung innen = NeueUmgebung(umgebung);
    // Surplus arguments are ignored. A parameter without an argument stays undefined and is looked
    // up in the outer scopes.
    for (size_t i = 0; i < std::min(argumente.size(), funktion.Parameter.size()); i++)
        innen->Variablen[funktion.Parameter[i]] = {argumente[i]};
    return Fuehre(funktion.Rumpf, innen);
}

// Expressions -------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Lies(const Ausdruck& a, const Umgebung& umgebung) {
    switch (a.Art) {
    case Form::Konstante:
        return {a.Wert};
    case Form::Name:
        if (const Wert* wert = umgebung->Finde(a.Name))
            return *wert;
        throw NichtAusfuehrbar();
    case Form::Weg:
        return LiesWeg(a.Weg);
    case Form::Typ:
        return {.Typ = &namen_.Typ(a.Weg)};
    case Form::Glied:
        return LiesGlied(a, umgebung);
    case Form::Aufruf:
        return Aufruf(a, umgebung);
    case Form::Neu:
        return Neues(a, umgebung);
    // An array becomes the list that markup would contain, such as 1,2,3; the target type reads it
    // later in Passend.
    case Form::Reihe: {
        std::u16string text;
        for (const Ausdruck* teil : a.Teile)
            text.append(text.empty() ? u"" : u",").append(AlsText(Lies(*teil, umgebung)));
        return {.Text = std::move(text), .IstText = true};
    }
    // Part 0 is the condition, 1 the value if true, 2 the value otherwise. Just the chosen one is
    // evaluated, so a failure in the other does no harm.
    case Form::Wahl:
        return Lies(*a.Teile[Wahr(*a.Teile[0], umgebung) ? 1 : 2], umgebung);
    case Form::Und:
        return {Verpacke(Wahr(*a.Teile[0], umgebung) && Wahr(*a.Teile[1], umgebung))};
    case Form::Oder:
        return {Verpacke(Wahr(*a.Teile[0], umgebung) || Wahr(*a.Teile[1], umgebung))};
    case Form::Nicht:
        return {Verpacke(!Wahr(*a.Teile[0], umgebung))};
    // Compares written forms, because a member of an enumeration is known here by its name alone
    // while the other side may be a real object. Two nulls both give an empty text and are equal.
    case Form::Gleich:
        return {Verpacke(AlsText(Lies(*a.Teile[0], umgebung)) == AlsText(Lies(*a.Teile[1], umgebung)))};
    // Functions are handled unread by Vorlage and BindeVorlage; as a plain value they have no
    // meaning here.
    case Form::Funktion:
        break;
    }
    throw NichtAusfuehrbar(OhneCode);
}

bool Seitenbau::Wahr(const Ausdruck& a, const Umgebung& umgebung) {
    const Wert wert = Lies(a, umgebung);
    const bool* wahr = Entpacke<bool>(wert.Objekt);
    // Null, or a value that isn't a bool, counts as false.
    return wahr && *wahr;
}

/// A field of a property, a key, a number that has a name, or a member of an enumeration.
Seitenbau::Wert Seitenbau::LiesWeg(const std::u16string& weg) {
    const auto [besitzer, name] = Seitennamen::Trenne(weg);
    // Keys come before the framework test below, since a project's own keys are allowed although
    // its other names are not.
    if (besitzer.ends_with(u".Schluessel"))
        return {.Schluessel = &namen_.Schluessel(weg)};
    if (const auto* schluessel = Seitennamen::Themenschluessel(weg))
        return {.Schluessel = schluessel};
    if (!Seitennamen::IstRahmenwerk(weg) && besitzer != u"double" && besitzer != u"float")
        throw NichtAusfuehrbar(Verbinde(u"„", weg, u"“ kennt nur der Code des Projekts."));
    if (name.ends_with(u"Property"))
        return {.Feld = &namen_.Feld(weg)};
    if (name == u"NaN")
        return {Verpacke(std::numeric_limits<double>::quiet_NaN())};
    if (weg == u"Tervan.UI.Media.Matrix.Identity")
        return {Verpacke(Media::Matrix())};
    if (name == u"PositiveInfinity" || name == u"NegativeInfinity")
        return {Verpacke(std::numeric_limits<double>::infinity() * (name[0] == u'P' ? 1 : -1))};
    // The type of the member isn't looked up: a path ending in .Center gives the text Center, and
    // Passend reads it once the property's type is known.
    return {.Text = std::u16string(name), .IstText = true};
}

Seitenbau::Wert Seitenbau::LiesGlied(const Ausdruck& a, const Umgebung& umgebung) {
    const Ausdruck& links = *a.Teile[0];
    // Inside its own class a page writes Schluessel.X without the class name, so the full name is
    // put together here. A variable called Schluessel takes precedence.
    if (links.Art == Form::Name && links.Name == u"Schluessel" && !umgebung->Finde(links.Name))
        return {.Schluessel =
                    &namen_.Schluessel(Verbinde(umgebung->Text->Klassenname, u".Schluessel.", a.Name))};
    const Ref<Objekt> objekt = Lies(links, umgebung).Objekt;
    // Gives the element's own dictionary, not a copy, so that what the following call adds arrives
    // in the element.
    if (auto* element = Tervan::Als<FrameworkElement>(objekt); element && a.Name == u"Resources")
        return {Ref<Objekt>(&element->Resources())};
    const auto eigenschaft = objekt ? LarixLaufzeit::TryEigenschaft(objekt->GetType(), a.Name) : std::nullopt;
    // A registered property is read through its Feld, which needs a TervanObject; other members
    // are read through their getter.
    if (eigenschaft && eigenschaft->Feld)
        return {eigenschaft->Feld->LiesAus(static_cast<TervanObject&>(*objekt))};
    if (eigenschaft && eigenschaft->Glied->Lies)
        return {eigenschaft->Glied->Lies(*objekt)};
    throw NichtAusfuehrbar(OhneCode);
}

Seitenbau::Wert Seitenbau::Neues(const Ausdruck& a, const Umgebung& umgebung) {
    const auto name = Seitennamen::Trenne(a.Weg).second;
    // Stands before the text route below because a type and a base style can't be expressed as
    // text. A null base gives a style without one.
    if (a.Weg == u"Tervan.UI.Style") {
        const Wert grund = Lies(*a.Teile.at(1), umgebung);
        return {Neu<Style>(*Lies(*a.Teile[0], umgebung).Typ, Tervan::Als<Style>(grund.Objekt))};
    }
    // Passes all parts: unlike a call, a new object has no callee in part 0.
    if (name == u"DataTemplate" || name == u"ItemsPanelTemplate")
        return {Vorlage(a, a.Teile, umgebung)};
    // Constructor arguments are joined and read as markup, so a Thickness of 4, 8, 4, 8 becomes
    // 4,8,4,8. AusZahlen goes first for types whose markup looks different; if no reader accepts
    // the text, it is passed on for the target type to interpret.
    if (!a.Teile.empty() && Seitennamen::IstRahmenwerk(a.Weg)) {
        std::u16string text;
        for (const Ausdruck* teil : a.Teile)
            text.append(text.empty() ? u"" : u",").append(AlsText(Lies(*teil, umgebung)));
        if (Ref<Objekt> wert = AusZahlen(a.Weg, Werteleser::Zahlen(text).value_or(std::vector<double>())))
            return {wert};
        const Tervan::Typ* typ = Seitennamen::Werttyp(a.Weg);
        if (Ref<Objekt> wert = typ ? Werteleser::TryLies(text, *typ) : nullptr)
            return {wert};
        return {.Text = std::move(text), .IstText = true};
    }
    const Ref<Objekt> objekt = Erzeuge(a.Weg);
    // Members that the type doesn't know are passed over without a hint.
    for (const auto& [glied, wert] : a.Gesetzt)
        if (const auto eigenschaft = LarixLaufzeit::TryEigenschaft(objekt->GetType(), glied))
            eigenschaft->Setze(*objekt, Passend(*wert, eigenschaft->Werttyp(), umgebung));
    return {objekt};
}

// Values ------------------------------------------------------------------------------------

std::u16string Seitenbau::AlsText(const Wert& wert) const {
    // A value with neither text nor object, such as null or a property, gives an empty text.
    if (wert.IstText || !wert.Objekt)
        return wert.Text;
    return Werteleser::TrySchreibe(*wert.Objekt).value_or(wert.Objekt->ToString());
}

/// The value as the property takes it.
Ref<Objekt> Seitenbau::Passend(const Wert& wert, const Tervan::Typ& ziel) const {
    // Null passes as null, and an object of exactly the wanted type passes unchanged. Other types,
    // derived ones included, go through the conversions below.
    if (!wert.IstText && (!wert.Objekt || wert.Objekt->GetType() == ziel))
        return wert.Objekt;
    // Whole numbers are held as 64 bits here, but a property of type Objekt can't say what it
    // wants, so it gets the int that C# makes of a plain literal.
    if (const int64_t* zahl = Entpacke<int64_t>(wert.Objekt); zahl && ziel == Objekt::Klasse())
        return Verpacke(int32_t(*zahl));
    if (wert.IstText) {
        if (Ref<Objekt> gelesen = Werteleser::TryLies(wert.Text, ziel))
            return gelesen;
    } else if (auto gewandelt = Werteleser::TryWandle(wert.Objekt, ziel)) {
        return *gewandelt;
    } else if (Ref<Objekt> gelesen = Werteleser::TryLies(AlsText(wert), ziel)) { // a colour as a brush
        return gelesen;
    }
    throw NichtAusfuehrbar(
        Verbinde(u"„", AlsText(wert), u"“ passt in der Vorschau nicht zu ", ziel.Name(), u"."));
}

} // namespace Tervan::UI::Designer
