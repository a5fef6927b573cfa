/*
 * Writes the C# for data bindings: SetBinding calls for properties with a field, and Zellbindung
 * values for the cells of a data grid. ZielBindung sorts the cases and rejects what cannot be
 * bound; then BindeJetzt runs at once, or later if the source is an element that may still follow.
 * BindeJetzt gathers source, path, mode, converter and extras, and writes its line only when all
 * of them have been accepted. BindeZelle takes just Path and Mode and starts its path on the row
 * type.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

namespace {

// Compared exactly, case included, and also printed in the error message. A name added here needs
// code that reads it in BindeJetzt, Quelle or LiesZusaetze, otherwise it would be accepted and
// then ignored.
constexpr std::u16string_view Argumente[] = {
    u"Path",   u"Mode",        u"Converter",      u"FallbackValue", u"TargetNullValue",
    u"Source", u"ElementName", u"RelativeSource", u"Validierung",   u"ValidatesOnExceptions"};
// The order matters: BindeJetzt takes entry 0 as its default, and BindeZelle allows only the first
// two.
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
    // Case is ignored, so "twoway" comes back as "TwoWay", which fits the generated enum member
    // and the later comparisons with ==. The view points into the word list, not into the markup.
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
    const bool istBindung = e.Praefix.empty() && e.Name == u"Binding";
    // Cell bindings go first because they are assigned like ordinary values and need no dependency
    // property field, which the checks further down demand.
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
    // Stops at the first unknown name, before anything is generated or deferred.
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
        // Each of the three null checks counts as 0 or 1, so a sum above 1 means that at least two
        // sources were given, such as Source together with ElementName.
        Melde(u"LX0600", Verschiebe(a, e.Anfang), Binding,
              u"Source, ElementName und RelativeSource schliessen sich aus.");
    } else if (!PruefeFeld(ziel, a.Ort, a.Name.size())) {
        return true;
    } else if (element ||
               (quelle && quelle->Erweiterung && IstX(*quelle->Erweiterung, u"Reference", rahmen))) {
        // The element may follow later.
        (*rahmen.Namen)->Aufgeschoben.push_back([this, &e, &a, objekt, &ziel, &rahmen] {
            // Runs when the Aufgeschoben list is worked off. The object is captured as a copy, but
            // e, a, ziel and rahmen by reference, so they must still exist by then; for e, the
            // storage in erweiterungen_ sees to that.
            BindeJetzt(e, a, objekt, ziel, rahmen);
        });
    } else {
        BindeJetzt(e, a, objekt, ziel, rahmen);
    }
    return true;
}

// Each early return leaves the binding out as a whole, since the only line is written at the very
// end.
void Uebersetzer::BindeJetzt(const Erweiterung& e, const LxAttribut& a, const Wert& objekt, const Ziel& ziel,
                             const Rahmen& rahmen) {
    const Ort ort = Verschiebe(a, e.Anfang);
    auto quelle = Quelle(e, a, objekt, rahmen);
    // An unknown source type ends the work without a message here, because the path could not be
    // checked against it.
    if (!quelle || quelle->Typ->IstUnbekannt())
        return;
    if (!quelle->Typ->Typ.IsReferenceType())
        return Melde(u"LX0600", ort, Binding, u"Die Quelle einer Bindung ist eine Klasse; ",
                     quelle->Typ->Anzeige(), u" ist ein Werttyp.");
    const Steckbrief& quelltyp = quelle->Typ->OhneFragezeichen();
    auto pfad = pfade_.Lies(e, a, u"LX0600", Binding);
    if (!pfad)
        return;

    // Collects the property initialisers that follow the constructor call in braces, in the order
    // in which they are to appear.
    std::vector<std::u16string> zusaetze;
    // Without a Mode argument the checks below work with OneWay, but no Mode is written into the
    // generated code.
    std::u16string_view modus = Modi[0];
    if (const ErwArgument* argument = e.Hole(u"Mode")) {
        modus = Wort(argument->Text, Modi);
        if (modus.empty())
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), 1,
                         u"Mode ist OneWay, TwoWay, OneTime oder OneWayToSource.");
        zusaetze.push_back(Verbinde(u"Mode = global::Tervan.UI.Bindung.BindingMode.", modus));
    }
    // The expression is empty when the source is the x:DataType or an ancestor, and then no Source
    // is written. Only an ancestor brings a Stufe.
    if (!quelle->Ausdruck.empty())
        zusaetze.push_back(u"Source = " + quelle->Ausdruck);
    if (!quelle->Stufe.empty())
        zusaetze.push_back(u"AncestorLevel = " + quelle->Stufe);

    // The type that the path has to deliver. It starts as the property's type, but a converter
    // replaces it with its own input type: with IValueConverter<bool, string> on a string property
    // the path must yield bool.
    const Steckbrief* pfadtyp = ziel.Typ;
    std::u16string konverter;
    if (const ErwArgument* argument = e.Hole(u"Converter");
        argument && !LiesKonverter(*argument, a, rahmen, pfadtyp, konverter))
        return;
    // These two modes write back to the source, so Baue must be told that the path has to be
    // writable.
    const bool schreibt = modus == u"TwoWay" || modus == u"OneWayToSource";
    auto stufen = pfade_.Baue(*pfad, quelltyp, pfadtyp,
                              schreibt ? Bindungspfade::Schreibt::Ja : Bindungspfade::Schreibt::Nein, modus);
    if (!stufen || !LiesZusaetze(e, a, ziel, rahmen, zusaetze))
        return;
    // Wrapped only after the path is built, because the converter works on the finished path
    // expression.
    if (!konverter.empty())
        stufen->Ausdruck = Verbinde(u"global::Tervan.UI.Bindung.KonverterErweiterung.Mit(", stufen->Ausdruck,
                                    u", ", konverter, u")");

    // With Mode and Source this becomes " { Mode = …, Source = …", and the closing brace is added
    // below. With no extras it stays empty and the initialiser is left out.
    std::u16string klammer;
    for (const std::u16string& zusatz : zusaetze)
        klammer.append(klammer.empty() ? u" { " : u", ").append(zusatz);
    schreiber_.Zeile({objekt.Ausdruck, u".SetBinding(", ziel.FeldAusdruck,
                      u", new global::Tervan.UI.Bindung.Binding<", quelltyp.Voll, u", ", ziel.Typ->Voll,
                      u">(", stufen->Ausdruck, u")", klammer, klammer.empty() ? u"" : u" }", u");"},
                     ort, a.Wert.size());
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
    // Read as Object, because the converter's type is not known beforehand; the interface check
    // below settles whether it fits.
    auto wert = WertAusErweiterung(*argument.Erweiterung, {a, argument}, *kunde_.Object, rahmen);
    if (!wert)
        return false;
    if (!wert->Typ)
        return falsch(u"Converter darf nicht {x:Null} sein; ohne Converter die Angabe weglassen.");
    auto schnittstelle = KonverterSchnittstelle(wert->Typ->Typ);
    if (!schnittstelle)
        return falsch(wert->Typ->Name(), u" ist kein IValueConverter<TQuelle, TZiel>.");
    // Entry 0 is what the converter takes and entry 1 what it delivers. The delivered type must
    // equal the property's type; one that would merely convert to it is rejected.
    const auto typen = schnittstelle.TypeArguments();
    if (typen[1] != pfadtyp->Typ)
        return falsch(u"Der Konverter liefert ", typen[1].ToDisplayString(), u", die Eigenschaft ist ",
                      pfadtyp->Anzeige(), u".");
    // Both outputs are set only after the last check, so a failure leaves the caller's path type
    // and expression as they were.
    pfadtyp = &kunde_.Von(typen[0]);
    ausdruck = std::move(wert->Ausdruck);
    return true;
}

INamedTypeSymbol Uebersetzer::KonverterSchnittstelle(const ITypeSymbol& typ) {
    auto passt = [](const INamedTypeSymbol& t) {
        // Matched by name, number of type parameters and namespace. A nested type of the same name
        // does not count.
        return t && t.Name() == u"IValueConverter" && t.Arity() == 2 && !t.ContainingType() &&
               t.ContainingNamespace().ToDisplayString() == u"Tervan.UI.Bindung";
    };
    // A value declared as the interface itself must be tested separately, since AllInterfaces
    // lists only what a type implements or inherits.
    if (auto selbst = typ.As<INamedTypeSymbol>(); passt(selbst))
        return selbst;
    // If a class implements the interface several times, the first match decides, even if another
    // one would fit the property.
    for (const INamedTypeSymbol& t : typ.AllInterfaces())
        if (passt(t))
            return t;
    return {};
}

// Entries are appended as they are read, so after false the list may be half filled and must be
// dropped, as BindeJetzt does by returning.
bool Uebersetzer::LiesZusaetze(const Erweiterung& e, const LxAttribut& a, const Ziel& ziel,
                               const Rahmen& rahmen, std::vector<std::u16string>& zusaetze) {
    for (std::u16string_view name :
         std::initializer_list<std::u16string_view>{u"FallbackValue", u"TargetNullValue"}) {
        const ErwArgument* argument = e.Hole(name);
        if (!argument)
            continue;
        std::optional<std::u16string> wert;
        // Both values are converted to the type of the property, not to the converter's input
        // type, so they must be written as the property takes them.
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
        const Ort ort = OrtVon(a, *argument, name);
        const IMethodSymbol methode = klasse_.FindeMethode(name, false);
        // The method must be found in the class behind the markup, because the generated code
        // refers to it through this.
        if (!methode) {
            Melde(u"LX0600", ort, std::max<size_t>(name.size(), 1), u"Die Klasse ", klasse_.Name(),
                  u" hat keine Methode „", name, u"“ für die Validierung.");
            return false;
        }
        Merke(FundArt::Handler, ort, name.size(), name, methode);
        zusaetze.push_back(Verbinde(u"Validierung = this.", SyntaxFacts::Maskiere(name)));
    }
    if (const ErwArgument* argument = e.Hole(u"ValidatesOnExceptions")) {
        // Describes the binding rather than the property, so it is read as Boolean and without a
        // target.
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
    // Source, converter and the other arguments of a normal binding are refused here, since the
    // row is the only source of a cell.
    for (const auto& [name, argument] : e.Benannt)
        if (name != u"Path" && name != u"Mode")
            return Melde(u"LX0600", Verschiebe(a, argument.Anfang), name.size(),
                         u"An einer Zellbindung gelten nur Path und Mode; „", name, u"“ gibt es dort nicht.");
    if (!rahmen.Daten) {
        // With DatenUngueltig set the binding is dropped without this message, just as Quelle does
        // it.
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
    auto pfad = pfade_.Lies(e, a, u"LX0600", Binding);
    if (!pfad)
        return;

    // An empty path or "." stands for the row object itself. It cannot be assigned to, so writing
    // is ruled out from the start.
    const bool istZeile = pfad->Text.empty() || pfad->Text == u".";
    // WennMoeglich leaves the decision to Baue, whose result says in Schreibt whether the cell can
    // write. An explicit Mode below replaces this with a plain yes or no.
    Bindungspfade::Schreibt schreibt =
        istZeile ? Bindungspfade::Schreibt::Nein : Bindungspfade::Schreibt::WennMoeglich;
    // Stays empty without a Mode argument, unlike in BindeJetzt, which assumes OneWay.
    std::u16string_view modus;
    if (const ErwArgument* argument = e.Hole(u"Mode")) {
        const std::u16string_view text = Trimme(argument->Text);
        modus = Wort(text, std::span(Modi).first(2));
        if (modus.empty())
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), std::max<size_t>(text.size(), 1),
                         u"An einer Zellbindung gilt Mode=OneWay oder Mode=TwoWay.");
        if (istZeile && modus == u"TwoWay")
            return Melde(u"LX0600", Verschiebe(a, argument->Anfang), modus.size(),
                         u"Die Zeile selbst lässt sich nicht beschreiben; Mode=TwoWay braucht einen Pfad.");
        schreibt = modus == u"TwoWay" ? Bindungspfade::Schreibt::Ja : Bindungspfade::Schreibt::Nein;
    }
    // No type is demanded of the path, hence the nullptr; the type it yields becomes the second
    // type argument. A writable string path on Kunde gives Zellbindung.Aus<…Kunde, string>(…,
    // true).
    if (auto stufen = pfade_.Baue(*pfad, zeile, nullptr, schreibt, modus))
        Zuweisen(objekt, ziel,
                 Verbinde(u"global::Tervan.UI.Controls.Zellbindung.Aus<", zeile.Voll, u", ",
                          stufen->Typ->Voll, u">(", stufen->Ausdruck,
                          stufen->Schreibt ? u", true)" : u", false)"),
                 ort, a.Wert.size());
}

} // namespace Tervan::UI::Larix
