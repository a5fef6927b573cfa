/*
 * Finds the event that a double click on an element stands for and drafts a C# handler for it as a
 * text edit. Ereignis yields the event's name and parameters, HandlerName a method name,
 * Erklaerung the part of the class to write into; Methode takes all three and returns the edit
 * with the cursor's place. Vorhanden looks up a method that is already there. The functions share
 * no state.
 */
#include "larix/server/vorschau/Doppelklick.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "larix/server/vorschau/Ablage.h"
#include "larix/uebersetzer/Typkunde.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;

namespace {

// Highest number that HandlerName appends while it looks for a free name.
constexpr int MaxVersuche = 1000;

std::u16string Standardereignis(ITypeSymbol typ) {
    // Goes from the type up through its bases, so the nearest class with a usable attribute wins.
    // Empty if none has one.
    for (; typ; typ = typ.BaseType()) {
        const std::u16string* name = nullptr;
        const auto attribute = typ.GetAttributes();
        for (const AttributeData& a : attribute)
            if (a.AttributeClass.ToDisplayString() == u"System.ComponentModel.DefaultEventAttribute" &&
                a.ConstructorArguments.size() == 1 && a.ConstructorArguments[0].Text())
                name = a.ConstructorArguments[0].Text();
        if (name)
            return *name;
    }
    return {};
}

// Members of any kind count, inherited ones too, so that a new handler does not hide something
// from a base.
bool Belegt(ITypeSymbol klasse, std::u16string_view name) {
    for (; klasse; klasse = klasse.BaseType())
        if (!klasse.GetMembers(name).empty())
            return true;
    return false;
}

} // namespace

std::optional<PrimaeresEreignis> Doppelklick::Ereignis(const Compilation& kompilation,
                                                       const ITypeSymbol& typ) {
    const std::u16string name = Standardereignis(typ);
    // An empty name starts with a null type, which skips the loop. Otherwise the search begins at
    // the type itself, as the event may be declared in another class than the attribute.
    for (ITypeSymbol t = name.empty() ? ITypeSymbol() : typ; t; t = t.BaseType()) {
        for (const ISymbol& glied : t.GetMembers(name)) {
            const auto ereignis = glied.As<IEventSymbol>();
            const auto delegat = ereignis ? ereignis.Type().As<INamedTypeSymbol>() : INamedTypeSymbol();
            const auto aufruf = delegat ? delegat.DelegateInvokeMethod() : IMethodSymbol();
            if (!aufruf || ereignis.IsStatic() || ereignis.DeclaredAccessibility() != Accessibility::Public)
                continue;
            PrimaeresEreignis gefunden{name, {}};
            for (const IParameterSymbol& p : aufruf.Parameters())
                gefunden.Parameter.emplace_back(p.Type(), p.Name());
            return gefunden;
        }
        // Without a usable event in this class, a public static field will do: for "Click" that is
        // "ClickEvent", if RoutedArgs finds argument types in its type. The handler then gets
        // (object sender, … e).
        for (const ISymbol& glied : t.GetMembers(name + u"Event"))
            if (const auto feld = glied.As<IFieldSymbol>();
                feld && feld.IsStatic() && feld.DeclaredAccessibility() == Accessibility::Public)
                if (const ITypeSymbol argumente = Typkunde::RoutedArgs(feld.Type()))
                    return PrimaeresEreignis{
                        name,
                        {{kompilation.GetSpecialType(SpecialType::Object), u"sender"}, {argumente, u"e"}}};
    }
    return std::nullopt;
}

std::u16string Doppelklick::HandlerName(std::u16string_view basis, std::u16string_view ereignis,
                                        const INamedTypeSymbol& klasse,
                                        const std::vector<std::u16string>& vergeben) {
    const std::u16string stamm = Verbinde(basis, u"_", ereignis);
    std::u16string name = stamm;
    // With "Knopf" and "Click" the candidates are Knopf_Click, Knopf_Click_2, Knopf_Click_3 and so
    // on.
    for (int i = 2;
         i <= MaxVersuche && (std::ranges::find(vergeben, name) != vergeben.end() || Belegt(klasse, name));
         i++)
        name = Verbinde(stamm, u"_", i);
    return name;
}

std::optional<INamedTypeSymbol::Declaration>
Doppelklick::Erklaerung(const INamedTypeSymbol& klasse, const Projektstand& stand, std::u16string_view pfad) {
    // For "Seite.larix" these are "Seite.larix.cs" and "Seite.cs"; the former is preferred.
    const std::u16string daneben = std::u16string(pfad) + u".cs",
                         ohneEndung = Verbinde(pfad.substr(0, pfad.rfind(u'.')), u".cs");
    std::optional<INamedTypeSymbol::Declaration> erste;
    for (const auto& erklaerung : klasse.Declarations()) {
        const std::u16string& datei = erklaerung.Tree->FilePath();
        // Methode dereferences CloseBrace, so a part without one must not be returned.
        if (!stand.Baeume.contains(datei) || !erklaerung.Syntax.CloseBrace)
            continue;
        if (Gleich(datei, daneben, GrossKlein::Egal))
            return erklaerung;
        // "Seite.cs" displaces an earlier find, but no other file displaces "Seite.cs".
        if (!erste || Gleich(datei, ohneEndung, GrossKlein::Egal))
            erste = erklaerung;
    }
    return erste;
}

std::optional<Lsp::Location> Doppelklick::Vorhanden(const INamedTypeSymbol& klasse, std::u16string_view name,
                                                    const Projektstand& stand) {
    // Unlike Belegt this leaves out the bases, and it takes only places in files that the project
    // state holds.
    for (const ISymbol& glied : klasse.GetMembers(name))
        if (glied.As<IMethodSymbol>())
            for (const Location& ort : glied.Locations())
                if (stand.Baeume.contains(ort.SourceTree->FilePath())) {
                    const LinePositionSpan s = ort.SourceTree->GetLineSpan(ort.SourceSpan);
                    return Lsp::Location{Dateiuri::Von(ort.SourceTree->FilePath()),
                                         {{s.StartLine, s.StartColumn}, {s.EndLine, s.EndColumn}}};
                }
    return std::nullopt;
}

Doppelklick::NeueMethode Doppelklick::Methode(const Compilation& kompilation,
                                              const INamedTypeSymbol::Declaration& klasse,
                                              std::u16string_view name, const PrimaeresEreignis& ereignis,
                                              int32_t tabSize, bool insertSpaces) {
    const std::u16string& text = klasse.Tree->Text();
    // A single CRLF anywhere in the file is enough to make the new lines end in CRLF.
    const std::u16string nl = text.find(u"\r\n") != text.npos ? u"\r\n" : u"\n";
    const std::u16string einheit = Ablage::Einheit(tabSize, insertSpaces);
    const std::u16string aussen(Ablage::Einzug(text, size_t(klasse.Syntax.Span.Start)));
    const auto& glieder = klasse.Syntax.Members;
    // The first member sets the indentation; an empty class gets its own plus one unit.
    const std::u16string innen = glieder.empty()
                                     ? aussen + einheit
                                     : std::u16string(Ablage::Einzug(text, size_t(glieder[0].Span.Start)));

    const int32_t klammer = *klasse.Syntax.CloseBrace;
    std::u16string parameter;
    for (const auto& [typ, bezeichner] : ereignis.Parameter)
        parameter += Verbinde(parameter.empty() ? u"" : u", ",
                              typ.ToMinimalDisplayString(kompilation, *klasse.Tree, klammer), u" ",
                              SyntaxFacts::Maskiere(bezeichner));

    // Steps back over blanks to learn whether the closing brace stands first on its line. If so,
    // the method goes in at the line's start and the brace keeps its indentation.
    size_t zeile = size_t(klammer);
    while (zeile > 0 && (text[zeile - 1] == u' ' || text[zeile - 1] == u'\t'))
        zeile--;
    const bool amAnfang = zeile == 0 || text[zeile - 1] == u'\n' || text[zeile - 1] == u'\r';
    std::u16string neu = amAnfang ? u"" : nl;
    // Leaves an empty line between the last member and the new method.
    if (!glieder.empty())
        neu += nl;
    neu +=
        Verbinde(innen, u"private void ", name, u"(", parameter, u")", nl, innen, u"{", nl, innen, einheit);
    const size_t cursor = neu.size();
    // A brace that shared its line with other text moves to a new one and needs the outer
    // indentation.
    neu += Verbinde(nl, innen, u"}", nl, amAnfang ? u"" : std::u16string_view(aussen));

    const size_t ort = amAnfang ? zeile : size_t(klammer);
    const Lsp::Position stelle = Schnappschuss(text, 0, 0).Position(ort);
    std::u16string danach = text;
    danach.insert(ort, neu);
    return {{{stelle, stelle}, std::move(neu)},
            Schnappschuss(std::move(danach), 0, 0).Position(ort + cursor)};
}

} // namespace Tervan::UI::Larix::Sprachserver
