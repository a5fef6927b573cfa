/*
 * Turns the path of a binding into a C# expression that leads from the source's type to the value.
 * Lies picks the path's text out of the markup extension; Baue splits it at the dots and looks up
 * each name in the type that the step before led to. Steps before the last go straight to Stufe,
 * the last one through BaueLetzte, which also settles conversion and writing. Faults go to
 * befunde_ and give an empty optional; where a type is unknown or unclear, the result is empty
 * without a report.
 */
#include "larix/uebersetzer/Bindungspfade.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

std::optional<Bindungspfade::Pfadtext> Bindungspfade::Lies(const Erweiterung& e, const LxAttribut& a,
                                                           std::u16string_view id, size_t laenge) {
    const ErwArgument* argument = e.Hole(u"Path");
    // The path may stand as a position or as Path=, so both are counted together: one position and
    // a Path make 2, and so do two positions.
    if (e.Positionen.size() + (argument != nullptr) > 1) {
        befunde_.Melde(id, Befunde::Verschiebe(a, e.Anfang), laenge,
                       u"Die Bindung hat höchstens einen Pfad.");
        return std::nullopt;
    }
    if (!e.Positionen.empty())
        argument = &e.Positionen[0];
    // Having no path isn't an error: Baue takes the empty text for the source itself.
    if (!argument)
        return Pfadtext{{}, Befunde::Verschiebe(a, e.Anfang)};
    if (argument->Erweiterung) {
        befunde_.Melde(id, Befunde::Verschiebe(a, argument->Anfang), 1,
                       u"Der Pfad ist Text, keine Markup-Erweiterung.");
        return std::nullopt;
    }
    // The result holds a view, so the argument's text has to outlive it.
    const std::u16string_view pfad = Trimme(argument->Text);
    return Pfadtext{pfad, Befunde::OrtVon(a, *argument, pfad)};
}

std::optional<Bindungspfade::Stufen> Bindungspfade::Baue(const Pfadtext& pfad, const Steckbrief& quelltyp,
                                                         const Steckbrief* zieltyp, Schreibt schreibt,
                                                         std::u16string_view modus) {
    // There is no property to assign to here, so Schreibt keeps its default, false.
    if (pfad.Text.empty() || pfad.Text == u".") {
        const Steckbrief& ziel = zieltyp ? *zieltyp : quelltyp;
        if (!quelltyp.Passt(&ziel)) {
            // An empty path has no length, so the report covers at least 1 character.
            befunde_.Melde(u"LX0600", pfad.Ort, std::max<size_t>(pfad.Text.size(), 1), u"Die Quelle ",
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
        // The offset of the name is added to the path's column, which needs views into pfad.Text:
        // with the path at column 10, N in "B.N" is at 12.
        const Ort ort{pfad.Ort.Zeile, pfad.Ort.Spalte + static_cast<int32_t>(name.data() - pfad.Text.data())};
        const Pfadglied* glied = SucheStufe(name, ort, *typ);
        if (!glied || glied->Typ->IstUnbekannt())
            return std::nullopt;
        // Compares where the views end and not their text, since a name can occur more than once,
        // as in "B.B".
        const bool istLetzte = name.data() + name.size() == pfad.Text.data() + pfad.Text.size();
        if (istLetzte) {
            if (!BaueLetzte(*glied, name, ort, *typ, zieltyp ? *zieltyp : *glied->Typ, schreibt, modus,
                            stufen))
                return std::nullopt;
        } else if (glied->Typ->Typ.IsReferenceType()) {
            // A value on the way may be null, so the step yields the type with its question mark,
            // while the next lookup goes on without it: Stufe<global::A, global::A?> is followed
            // by a step from global::A. Only the last step can write, hence the false.
            stufen.Ausdruck = Stufe(*glied, name, *typ, glied->Typ->MitFragezeichen(), false);
            typ = &glied->Typ->OhneFragezeichen();
        } else {
            befunde_.Melde(u"LX0600", ort, name.size(), u"„", name, u"“ ist ein Werttyp (",
                           glied->Typ->Anzeige(), u"); nur die letzte Stufe darf einer sein.");
            return std::nullopt;
        }
        // For "B.B.N", kette grows from B to "B, B)" and "B, B), N)" while anfang collects two
        // Dann(, which together make Dann(Dann(B, B), N). A single step gets no Dann.
        if (kette.empty()) {
            // stufen.Ausdruck is a copy of what Stufe keeps in glied, so moving it away leaves
            // that intact.
            kette = std::move(stufen.Ausdruck);
        } else {
            anfang += dann;
            kette.append(u", ").append(stufen.Ausdruck).append(u")");
        }
    }
    stufen.Ausdruck = anfang + kette;
    return stufen;
}

// Records a hit with its symbol; where Eigenschaft is empty, Ziel has to be set, as its field is
// taken instead. A missing name that is a valid identifier gets the first message, and something
// like Zeile[0] the second.
const Pfadglied* Bindungspfade::SucheStufe(std::u16string_view name, Ort ort, const Steckbrief& typ) {
    const Pfadglied* glied = typ.SuchePfadglied(name);
    if (glied)
        befunde_.Merke(FundArt::Pfadstufe, ort, name.size(), name,
                       glied->Eigenschaft ? ISymbol(glied->Eigenschaft) : ISymbol(glied->Ziel->Feld));
    else if (typ.IstUnklar())
        ; // it may well have that
    else if (SyntaxFacts::IsValidIdentifier(name))
        befunde_.Melde(u"LX0600", ort, name.size(), typ.Anzeige(),
                       u" hat keine öffentliche lesbare Eigenschaft „", name, u"“.");
    else
        befunde_.Melde(u"LX0600", ort, std::max<size_t>(name.size(), 1), u"„", name,
                       u"“ ist kein Eigenschaftsname (Indexer und Anhängsel gibt es in Pfaden nicht).");
    return glied;
}

/// One step from `typ` to `wert`.
const std::u16string& Bindungspfade::Stufe(const Pfadglied& glied, std::u16string_view name,
                                           const Steckbrief& typ, const Steckbrief& wert, bool schreibt) {
    // Finished expressions are kept in glied and found by the address of wert and by schreibt.
    // name and typ aren't compared, so a glied has to come with the same two each time.
    for (const Pfadglied::Stufe& bekannt : glied.Stufen)
        if (bekannt.Wert == &wert && bekannt.Schreibt == schreibt)
            return bekannt.Ausdruck;
    std::u16string ausdruck = u"global::Tervan.UI.Bindung.BindingPath.";
    if (glied.Ziel) {
        // A different target type adds a type argument and a lambda that converts: string to
        // object gives Eigenschaft<T, string, object>(field, w => w), equal types just
        // Eigenschaft<T, string>(field).
        const bool gleich = glied.Typ->IstGleich(wert);
        ausdruck += Verbinde(u"Eigenschaft<", typ.Voll, u", ", gleich ? u"" : glied.Typ->Voll + u", ",
                             wert.Voll, u">(", glied.Ziel->FeldAusdruck, gleich ? u")" : u", w => w)");
    } else {
        // A C# keyword can't stand bare in the lambda, whereas the literal keeps the name as the
        // path has it. With schreibt, a string N becomes Stufe<T, string>("N", q => q.N, (q, w) =>
        // q.N = w).
        const std::u16string bez = SyntaxFacts::Maskiere(name);
        ausdruck += Verbinde(u"Stufe<", typ.Voll, u", ", wert.Voll, u">(", ObjectDisplay::FormatLiteral(name),
                             u", q => q.", bez, schreibt ? Verbinde(u", (q, w) => q.", bez, u" = w)") : u")");
    }
    return glied.Stufen.emplace_back(&wert, schreibt, std::move(ausdruck)).Ausdruck;
}

bool Bindungspfade::BaueLetzte(const Pfadglied& glied, std::u16string_view name, Ort ort,
                               const Steckbrief& typ, const Steckbrief& wert, Schreibt schreibt,
                               std::u16string_view modus, Stufen& stufen) {
    auto falsch = [&](const auto&... text) {
        befunde_.Melde(u"LX0600", ort, name.size(), text...);
        return false;
    };
    const Steckbrief& eigen = *glied.Typ;
    if (!eigen.Passt(&wert))
        return falsch(u"„", name, u"“ ist ", eigen.Anzeige(), u" und passt nicht zu ", wert.Anzeige(),
                      u"; dafür braucht es einen Converter.");
    // Reading needs only the way from eigen to wert, writing the way back too. A step over Ziel
    // has a lambda for reading alone, so writing through it needs the same type on both sides.
    const bool zurueck = wert.Passt(&eigen), genau = !glied.Ziel || eigen.IstGleich(wert);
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
    // With Ja the checks above have already ensured the rest. WennMoeglich falls back to reading
    // without a report.
    stufen.Schreibt = schreibt != Schreibt::Nein && glied.Beschreibbar && zurueck && genau;
    stufen.Ausdruck = Stufe(glied, name, typ, wert, stufen.Schreibt);
    return true;
}

} // namespace Tervan::UI::Larix
