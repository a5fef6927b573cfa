/*
 * Turns a {Binding …} in an attribute into generated C#: a SetBinding call for a dependency
 * property, or an assigned Zellbindung for a cell property. ZielBindung picks the way and puts off
 * bindings to named elements. BindeJetzt and BindeZelle then settle the type the path starts from,
 * read path and mode, and let BaueStufen build one nested expression out of the path's steps. Each
 * part that fails ends the binding before its statement is written. The converter has to be read
 * before the steps, because it changes the type the path must end in.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

namespace {

// ZielBindung compares with these names exactly, case included, and lists them in its message. A
// name added here passes that check but has no effect until one of the methods below reads it.
constexpr std::u16string_view Argumente[] = {
    u"Path",   u"Mode",        u"Converter",      u"FallbackValue", u"TargetNullValue",
    u"Source", u"ElementName", u"RelativeSource", u"Validierung",   u"ValidatesOnExceptions"};
// The order counts: the first entry is what BindeJetzt assumes without a Mode, and the first two
// are those a cell binding accepts.
constexpr std::u16string_view Modi[] = {u"OneWay", u"TwoWay", u"OneTime", u"OneWayToSource"};
constexpr size_t Binding = 8; // length of "{Binding"

std::u16string Liste(std::span<const std::u16string_view> woerter) {
    std::u16string text;
    for (std::u16string_view wort : woerter)
        text.append(text.empty() ? u"" : u", ").append(wort);
    return text;
}

/// The word as the list spells it; empty when it isn't there.
std::u16string_view Wort(std::u16string_view text, std::span<const std::u16string_view> woerter) {
    // Case is ignored in the search, but the result goes into the generated code as an enum
    // member. Mode=twoway must therefore come back as TwoWay.
    auto wort = std::ranges::find_if(woerter, [&](auto w) { return Gleich(w, text, GrossKlein::Egal); });
    return wort == woerter.end() ? std::u16string_view() : *wort;
}

} // namespace

void Uebersetzer::MeldeFuerZelle(const Erweiterung& e, const LxAttribut& a, const Ziel& ziel) {
    Melde(u"LX0600", Verschiebe(a, e.Anfang), 1, u"An „", ziel.Name,
          u"“ (Zellbindung) gilt nur {Binding Pfad, Mode=OneWay|TwoWay}, nicht {", e.Name, u"}.");
}

bool Uebersetzer::ZielBindung(const Erweiterung& e, const LxAttribut& a, const Wert& objekt, const Ziel& ziel,
                              const Rahmen& rahmen) {
    // The result says whether the extension was dealt with here, not whether it succeeded: after a
    // reported fault it is true as well. False means that it is no binding for this method.
    const bool istBindung = e.Praefix.empty() && e.Name == u"Binding";
    if (IstZellbindung(*ziel.Typ)) {
        if (istBindung)
            BindeZelle(e, a, objekt, ziel, rahmen);
        else if (e.Praefix.empty() && e.Name == u"TemplateBinding")
            MeldeFuerZelle(e, a, ziel);
        else
            return false;
        return true;
    }
    if (!istBindung)
        return false;
    // Runs before anything is written or put off, and stops at the first unknown name, so one
    // binding gets one such message.
    for (const auto& [name, argument] : e.Benannt)
        if (std::ranges::find(Argumente, name) == std::end(Argumente)) {
            Melde(u"LX0600", Verschiebe(a, argument.Anfang), name.size(), u"Unbekanntes Argument „", name,
                  u"“; erlaubt sind ", Liste(Argumente), u".");
            return true;
        }
    const ErwArgument* quelle = e.Hole(u"Source");
    const ErwArgument* element = e.Hole(u"ElementName");
    if (!ziel.Feld) {
        MeldeAn(u"LX0600", a, u"Bindungen gehen nur an Abhängigkeitseigenschaften; „", ziel.Name,
                u"“ hat kein Feld ", ziel.Name, u"Property.");
    } else if ((quelle != nullptr) + (element != nullptr) + (e.Hole(u"RelativeSource") != nullptr) > 1) {
        // Each of the three tests counts 0 or 1. Source with ElementName makes 2 and is refused;
        // none of them makes 0 and is left to Quelle.
        Melde(u"LX0600", Verschiebe(a, e.Anfang), Binding,
              u"Source, ElementName und RelativeSource schliessen sich aus.");
    } else if (!PruefeFeld(ziel, a.Ort, a.Name.size())) {
        return true;
    } else if (element ||
               (quelle && quelle->Erweiterung && IstX(*quelle->Erweiterung, u"Reference", rahmen))) {
        // The element may follow later.
        (*rahmen.Namen)->Aufgeschoben.push_back([this, &e, &a, objekt, &ziel, &rahmen] {
            // Only `objekt` is copied into the deferred call. The extension, the attribute, the
            // target and the frame are held by reference and must still live when the list is
            // worked off.
            BindeJetzt(e, a, objekt, ziel, rahmen);
        });
    } else {
        BindeJetzt(e, a, objekt, ziel, rahmen);
    }
    return true;
}

void Uebersetzer::BindeJetzt(const Erweiterung& e, const LxAttribut& a, const Wert& objekt, const Ziel& ziel,
                             const Rahmen& rahmen) {
    // Nothing goes to the writer in this method until its last statement, so every early return
    // leaves no half-written SetBinding behind.
    const Ort ort = Verschiebe(a, e.Anfang);
    auto quelle = Quelle(e, a, objekt, rahmen);
    // Against an unknown type no step of the path could be checked, so the binding ends here
    // without a message of its own.
    if (!quelle || quelle->Typ->IstUnbekannt())
        return;
    if (!quelle->Typ->Typ.IsReferenceType())
        return Melde(u"LX0600", ort, Binding, u"Die Quelle einer Bindung ist eine Klasse; ",
                     quelle->Typ->Anzeige(), u" ist ein Werttyp.");
    const Steckbrief& quelltyp = quelle->Typ->OhneFragezeichen();
    auto pfad = LiesPfad(e, a, u"LX0600", Binding);
    if (!pfad)
        return;

    std::vector<std::u16string> zusaetze;
    // Without Mode the steps are built for reading only, and the initializer gets no Mode entry.
    std::u16string_view modus = Modi[0];
    if (const ErwArgument* argument = e.Hole(u"Mode")) {
        modus = Wort(argument->Text, Modi);
        if (modus.empty())
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), 1,
                         u"Mode ist OneWay, TwoWay, OneTime oder OneWayToSource.");
        zusaetze.push_back(Verbinde(u"Mode = global::Tervan.UI.Bindung.BindingMode.", modus));
    }
    if (!quelle->Ausdruck.empty())
        zusaetze.push_back(u"Source = " + quelle->Ausdruck);
    if (!quelle->Stufe.empty())
        zusaetze.push_back(u"AncestorLevel = " + quelle->Stufe);

    // The type the path must deliver. It starts as the property's type, and a converter replaces
    // it with its own source type: with an IValueConverter<int, string> on a string property the
    // path must end in int.
    const Steckbrief* pfadtyp = ziel.Typ;
    std::u16string konverter;
    if (const ErwArgument* argument = e.Hole(u"Converter");
        argument && !LiesKonverter(*argument, a, rahmen, pfadtyp, konverter))
        return;
    // A mode that writes back demands a writable last step, and BaueLetzte reports it when there
    // is none. OneWay and OneTime never ask for a setter.
    const bool schreibt = modus == u"TwoWay" || modus == u"OneWayToSource";
    auto stufen = BaueStufen(*pfad, a, quelltyp, pfadtyp, schreibt ? Schreibt::Ja : Schreibt::Nein, modus);
    if (!stufen || !LiesZusaetze(e, a, ziel, rahmen, zusaetze))
        return;
    // The path expression delivers the converter's source type; wrapped this way it fits the
    // property's type, which is the second type argument of the Binding below.
    if (!konverter.empty())
        stufen->Ausdruck = Verbinde(u"global::Tervan.UI.Bindung.KonverterErweiterung.Mit(", stufen->Ausdruck,
                                    u", ", konverter, u")");

    // The first entry opens the brace and later ones add a comma, as in { Mode = …, Source = … }.
    // Without entries both brace texts stay empty and the constructor call stands alone.
    std::u16string klammer;
    for (const std::u16string& zusatz : zusaetze)
        klammer.append(klammer.empty() ? u" { " : u", ").append(zusatz);
    schreiber_.Zeile({objekt.Ausdruck, u".SetBinding(", ziel.FeldAusdruck,
                      u", new global::Tervan.UI.Bindung.Binding<", quelltyp.Voll, u", ", ziel.Typ->Voll,
                      u">(", stufen->Ausdruck, u")", klammer, klammer.empty() ? u"" : u" }", u");"},
                     ort, a.Wert.size());
}

/// The one path of a binding, empty without one.
std::optional<Uebersetzer::Pfadtext> Uebersetzer::LiesPfad(const Erweiterung& e, const LxAttribut& a,
                                                           std::u16string_view id, size_t laenge) {
    // No result means that a fault was reported. A missing path is no fault and comes back as an
    // empty text, which BaueStufen takes as the source itself.
    const ErwArgument* argument = e.Hole(u"Path");
    // {Binding A, Path=B} counts 1 + 1 and is refused, so below at most one of the two forms is
    // present.
    if (e.Positionen.size() + (argument != nullptr) > 1) {
        Melde(id, Verschiebe(a, e.Anfang), laenge, u"Die Bindung hat höchstens einen Pfad.");
        return std::nullopt;
    }
    if (!e.Positionen.empty())
        argument = &e.Positionen[0];
    if (!argument)
        return Pfadtext{{}, Verschiebe(a, e.Anfang)};
    const Ort ort = Verschiebe(a, argument->Anfang);
    if (argument->Erweiterung) {
        Melde(id, ort, 1, u"Der Pfad ist Text, keine Markup-Erweiterung.");
        return std::nullopt;
    }
    return Pfadtext{Trimme(argument->Text), ort};
}

// What else a binding says --------------------------------------------------------------------

bool Uebersetzer::LiesKonverter(const ErwArgument& argument, const LxAttribut& a, const Rahmen& rahmen,
                                const Steckbrief*& pfadtyp, std::u16string& ausdruck) {
    const Ort ort = Verschiebe(a, argument.Anfang);
    auto falsch = [&](const auto&... text) {
        Melde(u"LX0600", ort, 1, text...);
        return false;
    };
    if (!argument.Erweiterung)
        return falsch(u"Converter braucht {StaticResource …} oder {x:Static …}.");
    // Asked for as a plain object, so that the check for the converter interface is made here,
    // with its own messages.
    auto wert = WertAusErweiterung(*argument.Erweiterung, {a, argument}, *kunde_.Object, rahmen);
    if (!wert)
        return false;
    if (!wert->Typ)
        return falsch(u"Converter darf nicht {x:Null} sein; ohne Converter die Angabe weglassen.");
    auto schnittstelle = KonverterSchnittstelle(*wert->Typ);
    if (!schnittstelle)
        return falsch(wert->Typ->Name(), u" ist kein IValueConverter<TQuelle, TZiel>.");
    const auto typen = schnittstelle.TypeArguments();
    // The converter's result must be exactly the property's type; an implicit conversion isn't
    // considered.
    if (typen[1] != pfadtyp->Typ)
        return falsch(u"Der Konverter liefert ", typen[1].ToDisplayString(), u", die Eigenschaft ist ",
                      pfadtyp->Anzeige(), u".");
    // `pfadtyp` is the caller's own pointer. It and `ausdruck` change only after all checks have
    // passed.
    pfadtyp = &kunde_.Von(typen[0]);
    ausdruck = std::move(wert->Ausdruck);
    return true;
}

INamedTypeSymbol Uebersetzer::KonverterSchnittstelle(const Steckbrief& typ) {
    auto passt = [](const INamedTypeSymbol& t) {
        return t && t.Name() == u"IValueConverter" && t.Arity() == 2 && !t.ContainingType() &&
               t.ContainingNamespace().ToDisplayString() == u"Tervan.UI.Bindung";
    };
    // AllInterfaces doesn't contain the type itself, so a converter typed as the interface is
    // tested first. Of several matching interfaces the first one found counts.
    if (auto selbst = typ.Typ.As<INamedTypeSymbol>(); passt(selbst))
        return selbst;
    for (const INamedTypeSymbol& t : typ.Typ.AllInterfaces())
        if (passt(t))
            return t;
    return {};
}

bool Uebersetzer::LiesZusaetze(const Erweiterung& e, const LxAttribut& a, const Ziel& ziel,
                               const Rahmen& rahmen, std::vector<std::u16string>& zusaetze) {
    // Each name serves twice, as the argument in the markup and as the property set in the
    // generated initializer, so the two spellings must stay the same.
    for (std::u16string_view name :
         std::initializer_list<std::u16string_view>{u"FallbackValue", u"TargetNullValue"}) {
        const ErwArgument* argument = e.Hole(name);
        if (!argument)
            continue;
        std::optional<std::u16string> wert;
        // Both values are built for the type of the property, not for that of the path, even when
        // a converter stands between them.
        if (!argument->Erweiterung)
            wert = Wandle(argument->Text, *ziel.Typ, &ziel, rahmen, Verschiebe(a, argument->Anfang));
        else if (auto gebaut = WertAusErweiterung(*argument->Erweiterung, {a, *argument}, *ziel.Typ, rahmen))
            wert = std::move(gebaut->Ausdruck);
        if (!wert)
            return false;
        zusaetze.push_back(Verbinde(name, u" = ", *wert));
    }
    if (const ErwArgument* argument = e.Hole(u"Validierung")) {
        const std::u16string_view name = Trimme(argument->Text);
        const Ort ort = Verschiebe(a, argument->Anfang);
        // The method is looked up on the class being translated and written as a method of `this`.
        // An empty name still marks one character in the message.
        const IMethodSymbol methode = klasse_.FindeMethode(name, false);
        if (!methode) {
            Melde(u"LX0600", ort, std::max<size_t>(name.size(), 1), u"Die Klasse ", klasse_.Name(),
                  u" hat keine Methode „", name, u"“ für die Validierung.");
            return false;
        }
        Merke(FundArt::Handler, ort, name.size(), name, methode);
        zusaetze.push_back(Verbinde(u"Validierung = this.", SyntaxFacts::Maskiere(name)));
    }
    if (const ErwArgument* argument = e.Hole(u"ValidatesOnExceptions")) {
        // There is no target property here, hence the null; the text is converted as a plain
        // Boolean.
        auto wert = Wandle(argument->Text, *kunde_.Boolean, nullptr, rahmen, Verschiebe(a, argument->Anfang));
        if (!wert)
            return false;
        zusaetze.push_back(u"ValidatesOnExceptions = " + *wert);
    }
    return true;
}

// The cells of a data grid ----------------------------------------------------------------------

void Uebersetzer::BindeZelle(const Erweiterung& e, const LxAttribut& a, const Wert& objekt, const Ziel& ziel,
                             const Rahmen& rahmen) {
    const Ort ort = Verschiebe(a, e.Anfang);
    // A path without a name sits in `Positionen` and isn't seen by this loop; LiesPfad checks it
    // later.
    for (const auto& [name, argument] : e.Benannt)
        if (name != u"Path" && name != u"Mode")
            return Melde(u"LX0600", Verschiebe(a, argument.Anfang), name.size(),
                         u"An einer Zellbindung gelten nur Path und Mode; „", name, u"“ gibt es dort nicht.");
    // The row type takes the place of a source. If it was given but is marked as invalid, the
    // missing type isn't reported on top.
    if (!rahmen.Daten) {
        if (!rahmen.DatenUngueltig)
            Melde(u"LX0600", ort, Binding,
                  u"Die Zellbindung braucht x:DataType (am Spaltenelement oder einem Vorfahren, z. B. dem "
                  u"DataGrid), damit der Pfad beim Bauen geprüft werden kann.");
        return;
    }
    if (!rahmen.Daten->Typ.IsReferenceType())
        return Melde(u"LX0600", ort, Binding, u"Die Zeile einer Zellbindung ist eine Klasse; ",
                     rahmen.Daten->Anzeige(), u" ist ein Werttyp.");
    const Steckbrief& zeile = rahmen.Daten->OhneFragezeichen();
    auto pfad = LiesPfad(e, a, u"LX0600", Binding);
    if (!pfad)
        return;

    const bool istZeile = pfad->Text.empty() || pfad->Text == u".";
    // Unlike BindeJetzt, a cell without Mode writes back if the last step allows it, and otherwise
    // becomes read-only without a fault. The row itself can't be replaced, so it is only read.
    Schreibt schreibt = istZeile ? Schreibt::Nein : Schreibt::WennMoeglich;
    std::u16string_view modus;
    if (const ErwArgument* argument = e.Hole(u"Mode")) {
        const std::u16string_view text = Trimme(argument->Text);
        // Only the first two modes are offered, so OneTime gives an empty word and is refused like
        // a misspelt one.
        modus = Wort(text, std::span(Modi).first(2));
        if (modus.empty())
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), std::max<size_t>(text.size(), 1),
                         u"An einer Zellbindung gilt Mode=OneWay oder Mode=TwoWay.");
        if (istZeile && modus == u"TwoWay")
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), modus.size(),
                         u"Die Zeile selbst lässt sich nicht beschreiben; Mode=TwoWay braucht einen Pfad.");
        schreibt = modus == u"TwoWay" ? Schreibt::Ja : Schreibt::Nein;
    }
    // No target type is passed, so the type at the end of the path becomes the second type
    // argument. Whether the cell may write comes from the finished steps, not from the mode asked
    // for.
    if (auto stufen = BaueStufen(*pfad, a, zeile, nullptr, schreibt, modus))
        Zuweisen(objekt, ziel,
                 Verbinde(u"global::Tervan.UI.Controls.Zellbindung.Aus<", zeile.Voll, u", ",
                          stufen->Typ->Voll, u">(", stufen->Ausdruck,
                          stufen->Schreibt ? u", true)" : u", false)"),
                 ort, a.Wert.size());
}

// Paths ---------------------------------------------------------------------------------------------

/// `zieltyp` is what the end must turn into; without one its own type counts.
std::optional<Uebersetzer::Stufen> Uebersetzer::BaueStufen(const Pfadtext& pfad, const LxAttribut& a,
                                                           const Steckbrief& quelltyp,
                                                           const Steckbrief* zieltyp, Schreibt schreibt,
                                                           std::u16string_view modus) {
    // The source itself is bound with a single identity step, which needs the source type to fit
    // the target. Without a target type it is measured against itself.
    if (pfad.Text.empty() || pfad.Text == u".") {
        const Steckbrief& ziel = zieltyp ? *zieltyp : quelltyp;
        if (!quelltyp.Passt(&ziel)) {
            Melde(u"LX0600", pfad.Ort, std::max<size_t>(pfad.Text.size(), 1), u"Die Quelle ",
                  quelltyp.Anzeige(), u" passt nicht zu ", ziel.Anzeige(), u".");
            return std::nullopt;
        }
        return Stufen{Verbinde(u"global::Tervan.UI.Bindung.BindingPath.Stufe<", quelltyp.Voll, u", ",
                               ziel.Voll, u">(\"\", q => q)"),
                      &ziel};
    }
    constexpr std::u16string_view dann = u"global::Tervan.UI.Bindung.BindingPath.Dann(";
    Stufen stufen;
    std::u16string anfang, kette; // Dann(Dann(first, second), third), written from the middle
    const Steckbrief* typ = &quelltyp;
    for (std::u16string_view name : Teile(pfad.Text, u'.')) {
        Ort ort = pfad.Ort;
        // Columns can be counted on only while the raw text equals the value. For Kunde.Name the
        // second name starts 6 units in, so column 10 becomes 16; otherwise each step is reported
        // at the start of the path.
        if (a.Unveraendert)
            ort.Spalte += static_cast<int32_t>(name.data() - pfad.Text.data());
        const Pfadglied* glied = SucheStufe(name, ort, *typ);
        if (!glied || glied->Typ->IstUnbekannt())
            return std::nullopt;
        // Compares addresses, not texts, so that in A.A only the second A is the last. The names
        // must therefore be views into `pfad.Text`, never copies.
        const bool istLetzte = name.data() + name.size() == pfad.Text.data() + pfad.Text.size();
        if (istLetzte) {
            if (!BaueLetzte(*glied, name, ort, *typ, zieltyp ? *zieltyp : *glied->Typ, schreibt, modus,
                            stufen))
                return std::nullopt;
        } else if (glied->Typ->Typ.IsReferenceType()) {
            // A middle step delivers the type with its question mark, and the next one starts from
            // the same type without it. It is built without a setter, since only the end of a path
            // is written.
            stufen.Ausdruck = Stufe(*glied, name, *typ, glied->Typ->MitFragezeichen(), false);
            typ = &glied->Typ->OhneFragezeichen();
        } else {
            Melde(u"LX0600", ort, name.size(), u"„", name, u"“ ist ein Werttyp (", glied->Typ->Anzeige(),
                  u"); nur die letzte Stufe darf einer sein.");
            return std::nullopt;
        }
        if (kette.empty()) {
            kette = std::move(stufen.Ausdruck);
        } else {
            // For A.B.C the chain grows from a to "a, b)" and "a, b), c)", while one opening is
            // added in front each time, which gives Dann(Dann(a, b), c).
            anfang += dann;
            kette.append(u", ").append(stufen.Ausdruck).append(u")");
        }
    }
    // Type and writability were set by BaueLetzte for the last step; only the expression is
    // replaced by the whole chain.
    stufen.Ausdruck = anfang + kette;
    return stufen;
}

const Pfadglied* Uebersetzer::SucheStufe(std::u16string_view name, Ort ort, const Steckbrief& typ) {
    // Null tells BaueStufen to stop. A step that is found is noted for the language features at
    // once, even if its type is refused afterwards.
    const Pfadglied* glied = typ.SuchePfadglied(name);
    if (glied)
        Merke(FundArt::Pfadstufe, ort, name.size(), name,
              glied->Eigenschaft ? ISymbol(glied->Eigenschaft) : ISymbol(glied->Ziel->Feld));
    else if (typ.IstUnklar())
        ; // it may well have that
    else if (SyntaxFacts::IsValidIdentifier(name))
        Melde(u"LX0600", ort, name.size(), typ.Anzeige(), u" hat keine öffentliche lesbare Eigenschaft „",
              name, u"“.");
    else
        Melde(u"LX0600", ort, std::max<size_t>(name.size(), 1), u"„", name,
              u"“ ist kein Eigenschaftsname (Indexer und Anhängsel gibt es in Pfaden nicht).");
    return glied;
}

/// One step from `typ` to `wert`.
const std::u16string& Uebersetzer::Stufe(const Pfadglied& glied, std::u16string_view name,
                                         const Steckbrief& typ, const Steckbrief& wert, bool schreibt) {
    // Finished texts are kept on the `Pfadglied`, found by the address of the value type and the
    // setter flag. `typ` and `name` aren't compared, so one `Pfadglied` must always be asked with
    // the same two.
    for (const Pfadglied::Stufe& bekannt : glied.Stufen)
        if (bekannt.Wert == &wert && bekannt.Schreibt == schreibt)
            return bekannt.Ausdruck;
    std::u16string ausdruck = u"global::Tervan.UI.Bindung.BindingPath.";
    if (glied.Ziel) {
        // When the types differ, the property's own type is named too, and w => w lets C# convert
        // implicitly, say from int to double. `schreibt` doesn't change this text.
        const bool gleich = glied.Typ->IstGleich(wert);
        ausdruck += Verbinde(u"Eigenschaft<", typ.Voll, u", ", gleich ? u"" : glied.Typ->Voll + u", ",
                             wert.Voll, u">(", glied.Ziel->FeldAusdruck, gleich ? u")" : u", w => w)");
    } else {
        const std::u16string bez = SyntaxFacts::Maskiere(name);
        // A writable Name becomes Stufe<…>("Name", q => q.Name, (q, w) => q.Name = w); a read-only
        // one ends after the first lambda.
        ausdruck += Verbinde(u"Stufe<", typ.Voll, u", ", wert.Voll, u">(", ObjectDisplay::FormatLiteral(name),
                             u", q => q.", bez, schreibt ? Verbinde(u", (q, w) => q.", bez, u" = w)") : u")");
    }
    return glied.Stufen.emplace_back(&wert, schreibt, std::move(ausdruck)).Ausdruck;
}

bool Uebersetzer::BaueLetzte(const Pfadglied& glied, std::u16string_view name, Ort ort, const Steckbrief& typ,
                             const Steckbrief& wert, Schreibt schreibt, std::u16string_view modus,
                             Stufen& stufen) {
    auto falsch = [&](const auto&... text) {
        Melde(u"LX0600", ort, name.size(), text...);
        return false;
    };
    const Steckbrief& eigen = *glied.Typ;
    // Reading must fit in every mode, even in OneWayToSource, which is checked by the same rule.
    if (!eigen.Passt(&wert))
        return falsch(u"„", name, u"“ ist ", eigen.Anzeige(), u" und passt nicht zu ", wert.Anzeige(),
                      u"; dafür braucht es einen Converter.");
    // An int property bound to a double target reads well, but double doesn't fit back into int,
    // so TwoWay fails. A dependency property needs the very same type to be written, while a plain
    // property may rely on the conversion in its setter lambda.
    const bool zurueck = wert.Passt(&eigen), genau = !glied.Ziel || eigen.IstGleich(wert);
    // Only an explicit writing mode turns these obstacles into faults, so `modus` is never empty
    // in the messages.
    if (schreibt == Schreibt::Ja) {
        if (!glied.Beschreibbar)
            return falsch(u"„", name, u"“ ist nicht beschreibbar; Mode=", modus,
                          u" braucht einen öffentlichen Setter.");
        if (!zurueck)
            return falsch(wert.Anzeige(), u" lässt sich nicht zurück nach ", eigen.Anzeige(), u" schreiben.");
        if (!genau)
            return falsch(u"„", name, u"“ ist ", eigen.Anzeige(), u"; Mode=", modus,
                          u" braucht genau diesen Typ an der Eigenschaft.");
    }
    stufen.Typ = &wert;
    // With WennMoeglich the same three conditions decide quietly: if one fails, the step is built
    // without a setter.
    stufen.Schreibt = schreibt != Schreibt::Nein && glied.Beschreibbar && zurueck && genau;
    stufen.Ausdruck = Stufe(glied, name, typ, wert, stufen.Schreibt);
    return true;
}

} // namespace Tervan::UI::Larix
