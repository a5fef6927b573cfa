/*
 * Carries out the calls in a page's statements. Aufruf sends a callee written as a path to
 * Statisch and one written as a member to Methode, which goes by the type of the object it is
 * called on. Arguments arrive as expressions and are read by the branch that needs them, because
 * functions and bindings must be inspected rather than evaluated. Templates and bindings outlast
 * the call: their callbacks keep the scope or weak references and run again when a template is
 * applied or a property changes. What can't be done here is thrown and ends as a hint in the block
 * loop.
 */
#include "app/vorschau/Seitenbau.h"

#include "basis/fehler/Meldung.h"
#include "basis/zahlen/TimeSpan.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/listen/ItemsPanelTemplate.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Style.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/GridLength.h"
#include "ui/media/PathGeometry.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Designer {

using Controls::ControlTemplate;
using Controls::VorlagenKontext;
using Markup::Werteleser;
using Markup::Laufzeit::LarixLaufzeit;
using Form = Ausdruck::Form;

// Turns null or an object of another type into an exception without text. The reference doesn't
// keep the object alive; some Ref must do so for as long as it is used. The definition stands in
// this source file, so other files can't instantiate it.
template <typename T>
T& Seitenbau::Als(const Wert& wert) const {
    if (T* objekt = Tervan::Als<T>(wert.Objekt))
        return *objekt;
    throw NichtAusfuehrbar();
}

// Calls -------------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Aufruf(const Ausdruck& a, const Umgebung& umgebung) {
    const Ausdruck& was = *a.Teile[0];
    // Part 0 is the callee, so the argument with index 0 is part 1.
    const Argumente argumente = Argumente(a.Teile).subspan(1);
    if (was.Art == Form::Weg)
        return Statisch(was, argumente, umgebung);
    if (was.Art == Form::Glied)
        return Methode(was, argumente, umgebung);
    throw NichtAusfuehrbar(OhneCode);
}

Seitenbau::Wert Seitenbau::Statisch(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    const auto [besitzer, name] = Seitennamen::Trenne(was.Weg);
    const std::u16string_view klasse = Seitennamen::Trenne(besitzer).second;
    // Reads the argument anew at each use, which runs any calls inside it again; a branch should
    // ask once for each argument.
    const auto argument = [&](size_t i) { return Lies(*argumente[i], umgebung); };
    // Not a call into the framework but a note of where an element stands: element, line, column.
    // It is handled before the framework test, so its namespace doesn't matter. A second note for
    // the same element replaces the first.
    if (klasse == u"Herkunft") {
        const Ref<Objekt> element = argument(0).Objekt;
        const auto zahl = [&](size_t i) { return int32_t(*Entpacke<int64_t>(argument(i).Objekt)); };
        herkunft_[element.get()] = {element, {zahl(1), zahl(2)}};
        return {};
    }
    if (!Seitennamen::IstRahmenwerk(was.Weg))
        throw NichtAusfuehrbar(Verbinde(u"„", was.Weg, u"“ kennt nur der Code des Projekts."));
    if (klasse == u"LarixHilfen" && name == u"Ressource") {
        const Ref<Objekt>* wert = Als<ResourceDictionary>(argument(0)).Suche(Schluessel(argument(1)));
        // A missing key fails without a text, and the statement that wanted the resource is
        // dropped.
        if (!wert)
            throw NichtAusfuehrbar();
        return {*wert};
    }
    if (klasse == u"LarixHilfen" && name == u"Stil")
        return {Neu<Style>(*argument(0).Typ, Tervan::Als<Style>(argument(1).Objekt))};
    // Any other method of this class is taken to make a geometry from its first argument, so the
    // two named ones must be tested before.
    if (klasse == u"LarixHilfen")
        return {Passend(argument(0), TypVon<Media::PathGeometry>())};
    if (klasse == u"ControlTemplate")
        return {Vorlage(was, argumente, umgebung)};
    if (klasse == u"Trigger" && name == u"Wenn") {
        // Starts a trigger with its first condition. The value is converted to the property's type
        // now, so that it can be compared with the property later.
        auto trigger = Neu<Trigger>();
        const TervanProperty<>& feld = *argument(0).Feld;
        trigger->Bedingungen.Add({feld, Passend(argument(1), feld.Werttyp())});
        return {trigger};
    }
    // Must follow the test for Wenn: the other ways to start a trigger depend on data.
    if (klasse == u"Trigger" || klasse == u"BindingPath" || klasse == u"KonverterErweiterung" ||
        klasse == u"Zellbindung")
        throw NichtAusfuehrbar(OhneDaten);
    if (name == u"FromArgb") {
        // Builds the markup form, two hex digits for each of the four channels: 255, 255, 128, 0
        // give #FFFF8000.
        std::u16string farbe = u"#";
        for (size_t i = 0; i < 4; i++)
            farbe += HexText(uint64_t(*Entpacke<int64_t>(argument(i).Objekt)), 2);
        return {Werteleser::TryLies(farbe, TypVon<Media::Color>())};
    }
    // A factor of 2 becomes 2*, the way markup writes a share of the remaining space.
    if (name == u"Star")
        return {Werteleser::TryLies(AlsText(argument(0)) + u'*', TypVon<Layout::GridLength>())};
    if (name == u"FromTicks")
        return {Verpacke(TimeSpan(*Entpacke<int64_t>(argument(0).Objekt)))};
    // The same comparison by text that Lies uses for equality.
    if (name == u"Equals")
        return {Verpacke(AlsText(argument(0)) == AlsText(argument(1)))};
    if (const Tervan::Typ* typ = Seitennamen::Werttyp(besitzer)) // Pixel, Parse
        return {Passend({.Text = AlsText(argument(0)), .IstText = true}, *typ)};
    // Setter of an attached property: SetRow on a class Grid loses its first three letters and
    // leads to Grid.RowProperty. The count of arguments keeps other methods that begin with Set
    // out of here.
    if (name.starts_with(u"Set") && argumente.size() == 2) {
        const TervanProperty<>& feld = namen_.Feld(Verbinde(besitzer, u".", name.substr(3), u"Property"));
        feld.SchreibeIn(Als<TervanObject>(argument(0)), Passend(argument(1), feld.Werttyp()));
        return {};
    }
    throw NichtAusfuehrbar(Verbinde(u"„", was.Weg, u"“ gibt es in der Vorschau nicht."));
}

Seitenbau::Wert Seitenbau::Methode(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    // Comes before the receiver is read, because Fuege needs the list as an expression: its owner
    // and the name of the property, not its value.
    if (was.Name == u"Add") {
        Fuege(*was.Teile[0], Lies(*argumente[0], umgebung), umgebung);
        return {};
    }
    const Ref<Objekt> objekt = Lies(*was.Teile[0], umgebung).Objekt;
    if (!objekt)
        throw NichtAusfuehrbar();
    // Any method but Add is taken as storing a value under a key.
    if (auto* buch = Tervan::Als<ResourceDictionary>(objekt)) {
        const Wert wert = Lies(*argumente[1], umgebung);
        // The key is looked up again by its text, so that one which came from Themenschluessel is
        // stored under the key that namen_ has for that text. No target type is known here, so
        // plain text is stored as a string.
        buch->Setze(namen_.Schluessel(Schluessel(Lies(*argumente[0], umgebung)).ToString()),
                    wert.IstText ? Verpacke(wert.Text) : wert.Objekt);
        return {};
    }
    if (auto* stil = Tervan::Als<Style>(objekt)) {
        if (was.Name == u"Mit")
            stil->Triggers.Add(&Als<Trigger>(Lies(*argumente[0], umgebung)));
        else
            Setze(*stil, argumente, umgebung);
        // Returns the style itself, so that chained calls go on with the same object; triggers do
        // likewise.
        return {objekt};
    }
    if (auto* trigger = Tervan::Als<Trigger>(objekt)) {
        // The exception leaves the whole chain, so the trigger isn't added at all. With one
        // condition missing it would apply too often.
        if (was.Name == u"UndDaten")
            throw NichtAusfuehrbar(OhneDaten);
        const Wert feld = Lies(*argumente[0], umgebung);
        if (was.Name == u"Und")
            trigger->Bedingungen.Add({*feld.Feld, Passend(*argumente[1], feld.Feld->Werttyp(), umgebung)});
        else
            Setze(*trigger, argumente, umgebung);
        return {objekt};
    }
    if (auto* kontext = Tervan::Als<VorlagenKontext>(objekt)) {
        if (was.Name == u"Teil") {
            // Names of parts must last as long as the template.
            static std::map<std::u16string, int> namen;
            const std::u16string name = AlsText(Lies(*argumente[0], umgebung));
            // try_emplace returns the existing entry for a known name, and a std::map doesn't move
            // its entries, so the string passed on keeps its address until the program ends.
            return {kontext->Teil(namen.try_emplace(name).first->first,
                                  Ref<UIElement>(&Als<UIElement>(Lies(*argumente[1], umgebung))))};
        }
        // The remaining methods of the context are bindings, told apart by whether a condition
        // precedes the function.
        BindeVorlage(was.Name == u"BindeWenn", kontext->Ziel(), argumente, umgebung);
        return {};
    }
    if (auto* element = Tervan::Als<TervanObject>(objekt))
        return AmElement(*element, was.Name, argumente, umgebung);
    throw NichtAusfuehrbar(OhneCode);
}

template <typename T>
void Seitenbau::Setze(T& stil, Argumente argumente, const Umgebung& umgebung) {
    const TervanProperty<>& feld = *Lies(*argumente[0], umgebung).Feld;
    const Wert wert = Lies(*argumente[1], umgebung);
    // A key goes into the setter as it is, so the resource needn't be found now. Other values are
    // converted at once, and an unsuitable one fails here instead of when the style is applied.
    stil.Setters.Add(wert.Schluessel ? Setter(feld, wert.Schluessel)
                                     : Setter(feld, Passend(wert, feld.Werttyp())));
}

void Seitenbau::Fuege(const Ausdruck& liste, const Wert& wert, const Umgebung& umgebung) {
    if (liste.Art != Form::Glied)
        throw NichtAusfuehrbar(OhneCode);
    // Reads the owner of the list: for panel.Children.Add(x) that is panel, and Children is found
    // below as one of its properties.
    const Ref<Objekt> objekt = Lies(*liste.Teile[0], umgebung).Objekt;
    // For a dictionary the name of the list isn't examined; what is added must be another
    // dictionary.
    if (auto* buch = Tervan::Als<ResourceDictionary>(objekt))
        return buch->MergedDictionaries.Add(&Als<ResourceDictionary>(wert));
    const auto eigenschaft =
        objekt ? LarixLaufzeit::TryEigenschaft(objekt->GetType(), liste.Name) : std::nullopt;
    // Without an owner the text is empty, and Hinweis drops it.
    if (!eigenschaft || !eigenschaft->IstListe())
        throw NichtAusfuehrbar(objekt ? Verbinde(u"„", liste.Name, u"“ von „", objekt->GetType().Name(),
                                                 u"“ bleibt in der Vorschau leer.")
                                      : std::u16string());
    eigenschaft->Fuege(*objekt, Passend(wert, eigenschaft->Werttyp()));
}

Seitenbau::Wert Seitenbau::AmElement(TervanObject& element, std::u16string_view name, Argumente argumente,
                                     const Umgebung& umgebung) {
    if (name == u"AddHandler")
        throw NichtAusfuehrbar(OhneHandler);
    if (name == u"SetBinding")
        return Binde(element, argumente, umgebung), Wert();
    // Searches at once, from where the element stands now, and gives null if nothing is found.
    // SetResourceReference below waits for LoeseVerweise instead.
    if (name == u"FindResource") {
        const RessourcenSchluessel<>& schluessel = Schluessel(Lies(*argumente[0], umgebung));
        const Ref<Objekt>* wert = Als<FrameworkElement>({Ref<Objekt>(&element)}).SucheRessource(schluessel);
        return {wert ? *wert : nullptr};
    }
    // From here on the first argument must be a property.
    const TervanProperty<>* feld = Lies(*argumente[0], umgebung).Feld;
    if (!feld)
        throw NichtAusfuehrbar(OhneCode);
    if (name == u"GetValue")
        return {feld->LiesAus(element)};
    const Wert wert = Lies(*argumente[1], umgebung);
    if (name == u"SetResourceReference") {
        // The Ref keeps the element alive until LoeseVerweise has tried to find the resource.
        verweise_.push_back({Ref(&Als<FrameworkElement>({Ref<Objekt>(&element)})), *feld, Schluessel(wert)});
    } else {
        // Any other method with a property and a value is treated as setting it.
        feld->SchreibeIn(element, Passend(wert, feld->Werttyp()));
    }
    return {};
}

/// From one element to another. There are no data here: their bindings give what they have for that case.
void Seitenbau::Binde(TervanObject& ziel, Argumente argumente, const Umgebung& umgebung) {
    const TervanProperty<>& feld = *Lies(*argumente[0], umgebung).Feld;
    // The new binding object is never created; its path and its settings are read straight from
    // the expression.
    const Ausdruck& bindung = *argumente[1];
    const auto angabe = [&](std::u16string_view name) -> const Ausdruck* {
        for (const auto& [glied, wert] : bindung.Gesetzt)
            if (glied == name)
                return wert;
        return nullptr;
    };
    const Ausdruck* pfad = bindung.Teile.empty() ? nullptr : bindung.Teile[0];
    // A live connection needs a source and a path that names one property. Any other binding is
    // taken as one to data.
    if (!angabe(u"Source") || !pfad || pfad->Art != Form::Aufruf ||
        !pfad->Teile[0]->Weg.ends_with(u"BindingPath.Eigenschaft")) {
        // The fallback has to be written before the throw, which then reports the missing data.
        if (const Ausdruck* ersatz = angabe(u"FallbackValue"))
            feld.SchreibeIn(ziel, Passend(*ersatz, feld.Werttyp(), umgebung));
        throw NichtAusfuehrbar(OhneDaten);
    }
    const TervanProperty<>& quellfeld = *Lies(*pfad->Teile.at(1), umgebung).Feld;
    const Ref<Objekt> quelle = Lies(*angabe(u"Source"), umgebung).Objekt;
    // Both ends are held weakly, so the subscription keeps neither element alive. The two
    // properties are held by reference and must outlast it.
    const auto uebertrage = [&feld, &quellfeld, von = Schwach<Objekt>(quelle.get()),
                             nach = Schwach<TervanObject>(&ziel)] {
        const Ref<Objekt> a = von.Hole();
        const Ref<TervanObject> b = nach.Hole();
        if (!a || !b)
            return;
        const Ref<Objekt> wert = quellfeld.LiesAus(static_cast<TervanObject&>(*a));
        // A value that can't be converted leaves the target as it is. Passend would throw in the
        // middle of a property change, where no statement is there to catch it.
        if (const auto passend = Werteleser::TryWandle(wert, feld.Werttyp(), true))
            feld.SchreibeIn(*b, *passend);
    };
    // Als checks the type of the source before uebertrage casts it unchecked, so this line must
    // stay ahead of the first transfer.
    Als<TervanObject>({quelle}).Abonniere(quellfeld, Rueckruf<>(uebertrage));
    // The subscription answers to later changes; the present value has to be carried over once by
    // hand.
    uebertrage();
}

// Templates ---------------------------------------------------------------------------------

Ref<Objekt> Seitenbau::Vorlage(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    const Ausdruck& funktion = *argumente[0];
    if (funktion.Art != Form::Funktion)
        throw NichtAusfuehrbar(OhneCode);
    // Runs whenever the template is applied, long after this call. It owns the scope, but holds
    // the Seitenbau by pointer and the function by reference, so both the Seitenbau and the
    // program text must outlive the use of the template.
    const auto baue = [this, &funktion, umgebung](std::initializer_list<Ref<Objekt>> werte) {
        return Rufe(funktion, umgebung, std::span(werte.begin(), werte.size())).Objekt;
    };
    // The function gets the content as its one argument. If it returns something that isn't a
    // UIElement, the template yields null.
    if (was.Weg.ends_with(u".DataTemplate"))
        return Neu<Controls::DataTemplate>([baue](Objekt* inhalt) {
            return Ref<UIElement>(Tervan::Als<UIElement>(baue({Ref<Objekt>(inhalt)})));
        });
    if (was.Weg.ends_with(u".ItemsPanelTemplate"))
        return Neu<Controls::ItemsPanelTemplate>(
            [baue] { return Ref<Layout::Panel>(Tervan::Als<Layout::Panel>(baue({}))); });
    // What remains is a control template. Its target type is resolved now, so an unknown one fails
    // in this statement; the function later gets the control and the context, in that order.
    return Neu<ControlTemplate>(
        namen_.Typ(was.Typargument), [baue](Controls::Control& control, VorlagenKontext& k) {
            return Ref<UIElement>(Tervan::Als<UIElement>(baue({Ref<Objekt>(&control), Ref<Objekt>(&k)})));
        });
}

/// Binde(element, property, source property), or with a function and the properties on which it depends;
/// BindeWenn has a condition before the function.
void Seitenbau::BindeVorlage(bool bedingt, Objekt& control, Argumente argumente, const Umgebung& umgebung) {
    const Ref<Objekt> ziel = Lies(*argumente[0], umgebung).Objekt;
    const TervanProperty<>& feld = *Lies(*argumente[1], umgebung).Feld;
    // A condition moves the function from index 2 to index 3.
    const Ausdruck* wann = bedingt ? argumente[2] : nullptr;
    const Ausdruck* funktion = argumente[bedingt ? 3 : 2];
    // Instead of a function there may be a property, whose value is then taken over from the
    // control.
    const bool direkt = funktion->Art != Form::Funktion;
    // The control and the target are held weakly, since the control's own subscription keeps this
    // callback. The expressions are held by pointer, so the program text must stay.
    const auto rechne = [this, &feld, wann, funktion, direkt, umgebung, von = Schwach<Objekt>(&control),
                         nach = Schwach<Objekt>(ziel.get())] {
        const Ref<Objekt> quelle[] = {von.Hole()}, element = nach.Hole();
        if (!quelle[0] || !element)
            return;
        auto& b = static_cast<TervanObject&>(*element);
        // While the condition is false, or gives no bool, the property's own value is removed, so
        // that other sources such as a style can take effect again.
        if (wann) {
            const bool* gilt = Entpacke<bool>(Rufe(*wann, umgebung, quelle).Objekt);
            if (!gilt || !*gilt)
                return b.ClearValue(feld);
        }
        const Wert wert =
            direkt ? Wert{Lies(*funktion, umgebung).Feld->LiesAus(static_cast<TervanObject&>(*quelle[0]))}
                   : Rufe(*funktion, umgebung, quelle);
        feld.SchreibeIn(b, Passend(wert, feld.Werttyp()));
    };
    // The properties to watch follow the function: for element, property, function, A, B they
    // start at index 3. A directly bound property is itself the one to watch, at index 2; with a
    // condition and a function they start at index 4.
    for (const Ausdruck* quelle : argumente.subspan(bedingt || direkt ? (bedingt ? 4 : 2) : 3))
        if (const Wert wert = Lies(*quelle, umgebung); wert.Feld)
            static_cast<TervanObject&>(control).Abonniere(*wert.Feld, Rueckruf<>(rechne));
    // Sets the initial value. The subscriptions already exist, so if this first run fails, a later
    // change of a watched property still calculates again.
    rechne();
}

} // namespace Tervan::UI::Designer
