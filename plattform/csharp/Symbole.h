#pragma once

#include "plattform/csharp/SyntaxTree.h"

#include <variant>

/// What declarations mean: namespaces, types and their members.
///
/// All classes here are handles of one pointer, cheap to copy and to compare. An empty one stands for "none";
/// only its `operator bool`, comparisons and As() may be asked. A handle keeps what it needs of its
/// compilation alive, so it may outlive the compilation itself; texts that are handed out as views live as
/// long as any such handle. The symbols of a compilation belong to one thread at a time.
///
/// Two handles are equal when they mean the same symbol; "?" on reference types makes no difference. Symbols
/// of references are the same in all compilations that were made from one another, those of sources are not.
namespace Tervan::CSharp {

class ISymbol;
class IAssemblySymbol;
class INamespaceSymbol;
class ITypeSymbol;
class INamedTypeSymbol;
class IFieldSymbol;
class IPropertySymbol;
class IEventSymbol;
class IMethodSymbol;
class IParameterSymbol;
struct AttributeData;

// clang-format off
enum class SymbolKind : uint8_t { Assembly, Namespace, NamedType, ArrayType, PointerType, TypeParameter, Field, Property, Event, Method, Parameter };
enum class TypeKind : uint8_t { Error, Class, Struct, Interface, Enum, Delegate, Array, Pointer, TypeParameter };
/// In rising order, with ProtectedAndInternal being "private protected".
enum class Accessibility : uint8_t { Private, ProtectedAndInternal, Protected, Internal, ProtectedOrInternal, Public };
enum class SpecialType : uint8_t {
    None, Object, Void, Boolean, Char, SByte, Byte, Int16, UInt16, Int32, UInt32, Int64, UInt64, Decimal, Single, Double,
    String, IntPtr, UIntPtr, ValueType, Enum, Delegate, MulticastDelegate, Array, NullableT,
};
enum class MethodKind : uint8_t { Ordinary, Constructor, StaticConstructor, Finalizer, Operator, Conversion, Accessor, DelegateInvoke };
enum class RefKind : uint8_t { None, Ref, Out, In };
enum class NullableAnnotation : uint8_t { NotAnnotated, Annotated };
// clang-format on

enum class SymbolDisplayFormat : uint8_t {
    Default,        // for people: "Namespace.Type<A, int?>", "Namespace.Type.Method(int, string)"
    FullyQualified, // for generated sources: "global::Namespace.@class<string?>"
    Hover,          // "public int Namespace.Type.Property { get; set; }", "class Namespace.Type"
};

/// Where a symbol stands in the sources.
struct Location {
    Ref<SyntaxTree> SourceTree;
    TextSpan SourceSpan; // of its name
};

/// The beginning of what this library knows of a symbol.
struct Symboldaten {
    const Objekt* Halter;    // owns this
    const Symboldaten* Kern; // the same without "?"
    SymbolKind Art;
};

class ISymbol {
public:
    ISymbol() noexcept = default;
    explicit ISymbol(const Symboldaten* daten) noexcept : daten_(daten) {
        if (daten_)
            Innen::Halte(daten_->Halter);
    }
    ISymbol(const ISymbol& s) noexcept : ISymbol(s.daten_) {}
    ISymbol(ISymbol&& s) noexcept : daten_(std::exchange(s.daten_, nullptr)) {}
    ISymbol& operator=(ISymbol s) noexcept {
        std::swap(daten_, s.daten_);
        return *this;
    }
    ~ISymbol() {
        if (daten_)
            Innen::Lasse(daten_->Halter);
    }

    explicit operator bool() const { return daten_ != nullptr; }
    friend bool operator==(const ISymbol& a, const ISymbol& b) { return a.Kern() == b.Kern(); }
    size_t GetHashCode() const { return std::hash<const void*>{}(Kern()); }

    SymbolKind Kind() const { return daten_->Art; }
    /// The symbol as one of the classes below, or an empty one when it is something else:
    /// `s.As<IFieldSymbol>()`.
    template <typename T>
    T As() const {
        return *this && T::Ist(Kind()) ? T(daten_) : T();
    }

    std::u16string_view Name() const;    // "List"; of constructors ".ctor", of indexers "this[]"
    std::u16string MetadataName() const; // "List`1"

    INamedTypeSymbol ContainingType() const;
    INamespaceSymbol ContainingNamespace() const;
    IAssemblySymbol ContainingAssembly() const;

    Accessibility DeclaredAccessibility() const;
    bool IsStatic() const;
    bool IsAbstract() const;
    bool IsSealed() const;
    /// Made by the compiler, such as a constructor that nobody wrote.
    bool IsImplicitlyDeclared() const;

    /// In the order in which they stand there. Those of no known class are left out.
    std::vector<AttributeData> GetAttributes() const;
    /// All places in sources; none for symbols of references.
    std::vector<Location> Locations() const;

    std::u16string ToDisplayString(SymbolDisplayFormat format = SymbolDisplayFormat::Default) const;
    /// The shortest text that means a type at this place of the compilation's sources.
    std::u16string ToMinimalDisplayString(const class Compilation& compilation, const SyntaxTree& tree,
                                          int32_t position) const;

    /// "T:N.Type", "M:N.Type.Method(System.Int32)"
    std::u16string GetDocumentationCommentId() const;
    /// `<member name="…">…</member>`, or an empty text.
    std::u16string GetDocumentationCommentXml() const;

    const Symboldaten* Daten() const { return daten_; } // for this library

private:
    const Symboldaten* Kern() const { return daten_ ? daten_->Kern : nullptr; }
    const Symboldaten* daten_ = nullptr;
};

class IAssemblySymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Assembly; }

    /// With the namespaces and types of this assembly alone.
    INamespaceSymbol GlobalNamespace() const;
    /// Whether it opens its internals to the other one (InternalsVisibleTo), or is the same.
    bool GivesAccessTo(const IAssemblySymbol& other) const;
};

class INamespaceSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Namespace; }

    bool IsGlobalNamespace() const;
    std::vector<INamespaceSymbol> GetNamespaceMembers() const;
    /// Top-level types.
    std::vector<INamedTypeSymbol> GetTypeMembers() const;
    std::vector<INamedTypeSymbol> GetTypeMembers(std::u16string_view name) const;
};

class ITypeSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k >= SymbolKind::NamedType && k <= SymbolKind::TypeParameter; }

    CSharp::TypeKind TypeKind() const;
    CSharp::SpecialType SpecialType() const;
    bool IsReferenceType() const; // neither of both for type parameters without constraints
    bool IsValueType() const;

    CSharp::NullableAnnotation NullableAnnotation() const;
    /// The same type with or without "?"; value types stay what they are.
    ITypeSymbol WithNullableAnnotation(CSharp::NullableAnnotation annotation) const;
    /// The T of Nullable<T>; the type itself when it is something else.
    ITypeSymbol OhneNullable() const;
    bool IstNullable() const; // a Nullable<T>

    /// Type arguments are filled in: the base of `class A : B<int>` is B<int>.
    INamedTypeSymbol BaseType() const;
    std::vector<INamedTypeSymbol> Interfaces() const; // those that the declaration names
    std::vector<INamedTypeSymbol> AllInterfaces() const;

    /// In the order in which they are declared, nested types too. Inherited ones are not among them.
    std::vector<ISymbol> GetMembers() const;
    std::vector<ISymbol> GetMembers(std::u16string_view name) const;
    std::vector<INamedTypeSymbol> GetTypeMembers() const;
    std::vector<INamedTypeSymbol> GetTypeMembers(std::u16string_view name) const;

    /// Of arrays and pointers.
    ITypeSymbol ElementType() const;
};

class INamedTypeSymbol : public ITypeSymbol {
public:
    using ITypeSymbol::ITypeSymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::NamedType; }

    int32_t Arity() const;                          // without the type parameters of containing types
    bool IsGenericType() const;                     // also when a containing type is generic
    std::vector<ITypeSymbol> TypeArguments() const; // of a definition its type parameters
    INamedTypeSymbol OriginalDefinition() const;
    /// Of a definition; as many arguments as Arity() says.
    INamedTypeSymbol Construct(const std::vector<ITypeSymbol>& arguments) const;

    /// Also the one that the compiler makes for a class or struct.
    std::vector<IMethodSymbol> InstanceConstructors() const;
    IMethodSymbol DelegateInvokeMethod() const;
    INamedTypeSymbol EnumUnderlyingType() const;

    struct Declaration {
        Ref<SyntaxTree> Tree;
        TypeDeclaration Syntax;
    };
    /// Of types of the compilation's own sources.
    std::vector<Declaration> Declarations() const;
};

class IParameterSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Parameter; }

    ITypeSymbol Type() const;
};

class IMethodSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Method; }

    CSharp::MethodKind MethodKind() const;
    ITypeSymbol ReturnType() const;
    std::vector<IParameterSymbol> Parameters() const;
};

class IFieldSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Field; }

    ITypeSymbol Type() const;
    bool IsConst() const;
    bool HasConstantValue() const;
    struct TypedConstant ConstantValue() const; // also of the members of an enum
};

class IPropertySymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Property; }

    ITypeSymbol Type() const;
    bool IsIndexer() const;
    /// Empty when there is none. Their accessibility is their own.
    IMethodSymbol GetMethod() const;
    IMethodSymbol SetMethod() const;
    bool IsInitOnly() const; // the setter is "init"
};

class IEventSymbol : public ISymbol {
public:
    using ISymbol::ISymbol;
    static bool Ist(SymbolKind k) { return k == SymbolKind::Event; }

    ITypeSymbol Type() const;
};

/// 96 bits, of which so many decimal digits stand behind the point.
struct Dezimalwert {
    uint64_t Niedrig = 0;
    uint32_t Hoch = 0;
    uint8_t Stellen = 0;
    bool Minus = false;
    std::u16string ToString() const;
    bool operator==(const Dezimalwert&) const = default;
};

/// The value of a constant or of an attribute's argument.
struct TypedConstant {
    /// Nothing for null. Signed and unsigned numbers of all sizes, and members of enums, are one of the two
    /// 64-bit ones.
    using Wert = std::variant<std::monostate, bool, char16_t, int64_t, uint64_t, float, double, Dezimalwert,
                              std::u16string, ITypeSymbol, std::vector<TypedConstant>>;
    ITypeSymbol Type;
    Wert Value;

    const std::u16string* Text() const { return std::get_if<std::u16string>(&Value); }
    std::optional<int64_t> Ganzzahl() const; // nothing when it is none or too large
};

struct AttributeData {
    INamedTypeSymbol AttributeClass;
    std::vector<TypedConstant> ConstructorArguments; // also those that the constructor adds by default
    std::vector<std::pair<std::u16string, TypedConstant>> NamedArguments;
};

} // namespace Tervan::CSharp

template <std::derived_from<Tervan::CSharp::ISymbol> T>
struct std::hash<T> {
    size_t operator()(const T& s) const noexcept { return s.GetHashCode(); }
};
