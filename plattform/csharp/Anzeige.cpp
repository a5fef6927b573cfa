/*
 * Writes symbols as C# text, in one of several formats. ToDisplay goes by the kind of symbol:
 * assemblies and namespaces give their names at once, types go to a Typschreiber or
 * VollerSchreiber, and the rest goes to a Gliedschreiber, which uses those same writers for the
 * types inside a member. All of them append to one string that the caller owns, so text comes out
 * strictly in the order of the calls. Nested types, type arguments and tuples are written by
 * recursion through Schreibe.
 */
#include "plattform/csharp/Anzeige.h"

#include "plattform/csharp/Operatoren.h"

namespace Tervan::CSharp {

std::u16string_view Typwort(SpecialType typ) {
    switch (typ) {
    case SpecialType::Object:
        return u"object";
    case SpecialType::Void:
        return u"void";
    case SpecialType::Boolean:
        return u"bool";
    case SpecialType::Char:
        return u"char";
    case SpecialType::SByte:
        return u"sbyte";
    case SpecialType::Byte:
        return u"byte";
    case SpecialType::Int16:
        return u"short";
    case SpecialType::UInt16:
        return u"ushort";
    case SpecialType::Int32:
        return u"int";
    case SpecialType::UInt32:
        return u"uint";
    case SpecialType::Int64:
        return u"long";
    case SpecialType::UInt64:
        return u"ulong";
    case SpecialType::Decimal:
        return u"decimal";
    case SpecialType::Single:
        return u"float";
    case SpecialType::Double:
        return u"double";
    case SpecialType::String:
        return u"string";
    default:
        return {};
    }
}

// Types ---------------------------------------------------------------------------

void Typschreiber::Schreibe(const Typ& typ) {
    constexpr size_t Grenze = 100'000; // generic types can hold themselves many times over
    // Looked at on entry only: a type begun below the limit still adds its closing signs, and the
    // text can end a little longer. Beyond it, types are left out without notice.
    if (aus_.size() > Grenze)
        return;
    if (typ.Form == TypeKind::Array) {
        // C# puts the outermost rank first, so ranks are gathered from the outside in, and the
        // innermost element is written before them: an array of int[,] becomes int[][,]. An inner
        // array with a question mark ends the loop, because it has to write its own: int[]?[]. The
        // mark of the outermost one follows at the end of this method.
        const Typ* element = &typ;
        std::u16string raenge;
        while (element->Form == TypeKind::Array && (element == &typ || !element->MitFrage)) {
            raenge += u'[' + std::u16string(element->Rang - 1u, u',') + u']';
            element = element->Element;
        }
        Schreibe(*element);
        aus_ += raenge;
    } else if (typ.Form == TypeKind::Pointer) {
        Schreibe(*typ.Element);
        aus_ += u'*';
    } else if (typ.Spezial == SpecialType::NullableT && !typ.IstDefinition()) {
        Schreibe(*typ.Argumente[0]);
        aus_ += u'?';
    } else if (std::u16string_view wort = Typwort(typ.Spezial); !wort.empty()) {
        aus_ += wort;
    } else if (IstTupel(typ)) {
        aus_ += u'(';
        Tupelteile(typ.Argumente);
        aus_ += u')';
    } else {
        if (typ.Form != TypeKind::TypeParameter && typ.Form != TypeKind::Error)
            Vorsatz(typ);
        Name(typ.Name);
        if (!typ.Argumente.empty()) {
            aus_ += u'<';
            Liste(typ.Argumente);
            aus_ += u'>';
        }
    }
    if (typ.MitFrage && ZeigtFragen())
        aus_ += u'?';
}

// A tuple type holds seven elements at most, and an eighth argument is a tuple with the rest. Its
// arguments continue the same list without brackets of their own: nine elements are written as
// seven, then the two of the eighth argument.
void Typschreiber::Tupelteile(std::span<const Typ* const> teile) {
    Liste(teile.first(std::min<size_t>(teile.size(), 7)));
    if (teile.size() == 8) {
        aus_ += u", ";
        Tupelteile(teile[7]->Argumente);
    }
}

void Typschreiber::Liste(std::span<const Typ* const> typen) {
    for (size_t i = 0; i < typen.size(); i++) {
        if (i)
            aus_ += u", ";
        Schreibe(*typen[i]);
    }
}

void Typschreiber::Vorsatz(const Typ& typ) {
    if (typ.Aussen)
        Schreibe(*typ.Aussen);
    else
        aus_ += typ.Raum->Voll;
    // A type in the global namespace has an empty Voll and gets no dot.
    if (typ.Aussen || !typ.Raum->Voll.empty())
        aus_ += u'.';
}

// An outer type writes its own prefix through Schreibe, so global:: appears once, before the
// outermost type.
void VollerSchreiber::Vorsatz(const Typ& typ) {
    if (typ.Aussen) {
        Schreibe(*typ.Aussen);
        aus_ += u'.';
        return;
    }
    aus_ += u"global::";
    // The parts go through Name one by one, so that each is masked by itself. For "A.B", the first
    // round takes "A" and removes 2 units; the second finds no dot, takes "B" and removes 1, since
    // min keeps it from going past the end.
    for (std::u16string_view rest = typ.Raum->Voll; !rest.empty();) {
        std::u16string_view name = rest.substr(0, rest.find(u'.'));
        rest.remove_prefix(std::min(name.size() + 1, rest.size()));
        Name(name);
        aus_ += u'.';
    }
}

// Members ------------------------------------------------------------------------------

namespace {

// The value of the enumerator is the index, so the words have to stay in the order of
// Accessibility.
std::u16string_view Sichtwort(Accessibility sicht) {
    constexpr std::u16string_view woerter[] = {u"private",  u"private protected",  u"protected",
                                               u"internal", u"protected internal", u"public"};
    return woerter[static_cast<size_t>(sicht)];
}

// The word brings its own blank. Arrays, pointers and type parameters get nothing.
std::u16string_view Typart(const Typ& typ) {
    switch (typ.Form) {
    case TypeKind::Class:
        return u"class ";
    case TypeKind::Struct:
        return u"struct ";
    case TypeKind::Interface:
        return u"interface ";
    case TypeKind::Enum:
        return u"enum ";
    case TypeKind::Delegate:
        return u"delegate ";
    default:
        return {};
    }
}

class Gliedschreiber {
public:
    Gliedschreiber(std::u16string& aus, SymbolDisplayFormat format) : aus_(aus), format_(format) {}

    void Schreibe(const Glied& g) {
        // A parameter asked for by itself has its name in every format, and no containing type
        // before it.
        if (g.Art == SymbolKind::Parameter)
            return Parameter(g, true);
        bool hover = format_ == SymbolDisplayFormat::Hover;
        bool konstruktor =
            g.Methodenart == MethodKind::Constructor || g.Methodenart == MethodKind::StaticConstructor;
        if (hover) {
            (aus_ += Sichtwort(g.Sicht)) += u' ';
            if (g.Art == SymbolKind::Event)
                aus_ += u"event ";
            // Constructors show no type, and a conversion names its target after "operator"
            // instead.
            if (!konstruktor && g.Methodenart != MethodKind::Conversion) {
                aus_ += g.Verweis == RefKind::Ref ? u"ref " : u"";
                Typ(*g.Typ);
                aus_ += u' ';
            }
        }
        // Inside this class, Typ alone means the method, hence the qualified name.
        const auto& in = static_cast<const CSharp::Typ&>(*g.In);
        Typ(in);
        aus_ += u'.';
        // The order matters: special methods are sorted out before the plain name is used. The
        // sign stands before "operator" in a conversion and after it in other operators. An
        // indexer is called "this" unless it has a Schnittstelle; then its own name is written.
        if (konstruktor)
            aus_ += in.Name;
        else if (g.Methodenart == MethodKind::Finalizer)
            (aus_ += u'~') += in.Name;
        else if (std::u16string_view zeichen = Operatorzeichen(g.Name);
                 g.Methodenart == MethodKind::Conversion)
            (aus_ += zeichen) += u" operator ", Typ(*g.Typ);
        else if (g.Methodenart == MethodKind::Operator)
            (aus_ += u"operator ") += zeichen;
        else if (g.Indexer)
            aus_ += g.Schnittstelle ? g.Name : u"this";
        else
            aus_ += format_ == SymbolDisplayFormat::FullyQualified ? SyntaxFacts::Maskiere(g.Name)
                                                                   : std::u16string(g.Name);
        if (g.Art == SymbolKind::Method)
            Signatur(g);
        else if (g.Indexer)
            Parameter(g.Parameter, u'[', u']');
        if (hover && g.Art == SymbolKind::Property)
            Zugriffe(g);
    }

private:
    // Each writer is new but appends to the same string, so the length limit in Schreibe counts
    // the whole member, not one type.
    void Typ(const CSharp::Typ& typ) {
        if (format_ == SymbolDisplayFormat::FullyQualified)
            VollerSchreiber(aus_).Schreibe(typ);
        else
            Typschreiber(aus_).Schreibe(typ);
    }

    // The first type parameter brings the opening bracket, the others a comma: K and V give <K,
    // V>. Without any, no brackets are written.
    void Signatur(const Glied& g) {
        for (size_t i = 0; i < g.Typparameter.size(); i++)
            (aus_ += i ? u", " : u"<") += g.Typparameter[i]->Name;
        if (!g.Typparameter.empty())
            aus_ += u'>';
        Parameter(g.Parameter, u'(', u')');
    }

    void Parameter(std::span<const Glied* const> parameter, char16_t auf, char16_t zu) {
        aus_ += auf;
        for (size_t i = 0; i < parameter.size(); i++) {
            if (i)
                aus_ += u", ";
            Parameter(*parameter[i], format_ == SymbolDisplayFormat::Hover);
        }
        aus_ += zu;
    }

    // One word at most stands before the type, and params goes before any RefKind.
    void Parameter(const Glied& p, bool mitNamen) {
        aus_ += p.Params                    ? u"params "
                : p.Verweis == RefKind::Ref ? u"ref "
                : p.Verweis == RefKind::Out ? u"out "
                : p.Verweis == RefKind::In  ? u"in "
                                            : u"";
        Typ(*p.Typ);
        if (mitNamen)
            (aus_ += u' ') += p.Name;
    }

    // An accessor shows its visibility only where it differs from that of the property: a public
    // one with a private setter ends in { get; private set; }. A missing accessor is skipped.
    void Zugriffe(const Glied& g) {
        aus_ += u" {";
        for (const Glied* z : {g.Get, g.Set})
            if (z) {
                aus_ += u' ';
                if (z->Sicht != g.Sicht)
                    (aus_ += Sichtwort(z->Sicht)) += u' ';
                aus_ += z == g.Get ? u"get;" : g.Init ? u"init;" : u"set;";
            }
        aus_ += u" }";
    }

    std::u16string& aus_;
    SymbolDisplayFormat format_;
};

} // namespace

// Art decides which type the symbol is cast to, so it has to agree with what the object really is.
std::u16string ToDisplay(const Daten& symbol, SymbolDisplayFormat format) {
    std::u16string aus;
    switch (symbol.Art) {
    case SymbolKind::Assembly:
        return std::u16string(symbol.Name);
    case SymbolKind::Namespace: {
        // Either half of the pair may be missing, but not both. The format plays no part here.
        Raumpaar raum = static_cast<const Raumsicht&>(symbol).Raum;
        return std::u16string((raum.Oben ? raum.Oben : raum.Unten)->Voll);
    }
    case SymbolKind::NamedType:
    case SymbolKind::ArrayType:
    case SymbolKind::PointerType:
    case SymbolKind::TypeParameter:
        if (format == SymbolDisplayFormat::FullyQualified) {
            VollerSchreiber(aus).Schreibe(static_cast<const Typ&>(symbol));
        } else {
            if (format == SymbolDisplayFormat::Hover)
                aus += Typart(static_cast<const Typ&>(symbol));
            Typschreiber(aus).Schreibe(static_cast<const Typ&>(symbol));
        }
        return aus;
    default:
        Gliedschreiber(aus, format).Schreibe(static_cast<const Glied&>(symbol));
        return aus;
    }
}

} // namespace Tervan::CSharp
