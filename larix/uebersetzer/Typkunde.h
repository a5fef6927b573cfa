#pragma once

#include "plattform/csharp/Compilation.h"

/// What markup asks of the types of a C# project. Every answer is found once and kept with the compilation.
namespace Tervan::UI::Larix {

class Typkunde;
class Steckbrief;

/// The C# namespaces in which elements without prefix are searched, in this order.
inline constexpr std::u16string_view HauptNamensraeume[] = {
    u"Tervan.UI",        u"Tervan.UI.Controls", u"Tervan.UI.Layout",
    u"Tervan.UI.Media",  u"Tervan.UI.Bindung",  u"Tervan.UI.Befehle",
    u"Tervan.UI.Themes", u"Tervan.UI.Shapes",   u"Tervan.UI.Eingabe"};

/// How texts become values of a type.
enum class Wertart : uint8_t {
    Keine,
    Text,
    Wahrheitswert,
    Zeichen,
    Ganzzahl,
    Kommazahl,
    Aufzaehlung,
    Uri,
    Typname,
    Zeitspanne,
    Datum,
    Rand,
    Ecken,
    Matrix,
    Farbe,
    Pinsel,
    Gitterlaenge,
    Tasten,
    Pfadgeometrie,
    Punktliste,
    Zahlenliste,
};

/// Makes maps with texts as keys searchable by views.
struct Texthash : std::hash<std::u16string_view> {
    using is_transparent = void;
};
template <typename T>
using Texttafel = std::unordered_map<std::u16string, T, Texthash, std::equal_to<>>;

/// What an attribute, a property element or a setter sets.
struct Ziel {
    std::u16string Name;
    const Steckbrief* Typ = nullptr;      // of the value
    const Steckbrief* Besitzer = nullptr; // on which the member was searched
    CSharp::IPropertySymbol Eigenschaft;
    CSharp::IFieldSymbol Feld;           // the registered property: "XProperty"
    CSharp::IMethodSymbol Setzer;        // of an attached property: "SetX"
    const Steckbrief* Eintrag = nullptr; // what the Add of a collection takes
    bool Angehaengt = false;
    bool HatSetter = false;        // Eigenschaft can be assigned
    bool FeldNurLesbar = false;    // Feld can be set by its owner alone
    std::u16string FeldAusdruck;   // "global::N.Type.XProperty", empty without Feld
    std::u16string EigenschaftBez; // the name as it stands in C#

    /// Whether an element gets its place in the tree by it, which it doesn't as a context menu.
    bool IstPlatz() const;
    /// The symbol that stands for it.
    CSharp::ISymbol Symbol() const;
};

/// An event that an attribute names: a plain one or a routed one, or both.
struct Ereignisziel {
    CSharp::IEventSymbol Ereignis;
    CSharp::IFieldSymbol Feld; // "XEvent"
    std::u16string FeldAusdruck;
    std::u16string Argumente; // their type, for sources
};

/// A step of a binding's path: a registered property, or else one that can be read.
struct Pfadglied {
    CSharp::IPropertySymbol Eigenschaft;
    const Larix::Ziel* Ziel = nullptr; // the registered one
    const Steckbrief* Typ = nullptr;
    bool Beschreibbar = false;

    /// The step in C#, for each type that has been asked of it.
    struct Stufe {
        const Steckbrief* Wert;
        bool Schreibt;
        std::u16string Ausdruck;
    };
    mutable std::vector<Stufe> Stufen;
};

/// A type with what is known of it. Each type has one, and one more for its form with "?".
class Steckbrief {
public:
    Steckbrief(Typkunde& kunde, const CSharp::ITypeSymbol& typ);
    Steckbrief(const Steckbrief&) = delete;

    const CSharp::ITypeSymbol Typ;
    const std::u16string Voll; // as generated sources name it
    const Wertart Art;         // of T for a Nullable<T>
    const CSharp::SpecialType Sondertyp;

    std::u16string_view Name() const { return Typ.Name(); }
    std::u16string Anzeige() const { return Typ.ToDisplayString(); } // as messages name it

    const Steckbrief* Basis() const;
    const Steckbrief& OhneFragezeichen() const; // of references
    const Steckbrief& MitFragezeichen() const;
    const Steckbrief& OhneNullable() const; // T for a Nullable<T>
    /// A value type other than Nullable<T>.
    bool NimmtKeinNull() const { return Typ.IsValueType() && !Typ.IstNullable(); }

    /// The same type, whether with "?" or not.
    bool IstGleich(const Steckbrief& anderer) const { return Typ == anderer.Typ; }
    bool IstAbleitung(const Steckbrief& basis) const;
    /// Whether C# turns it into the other type by itself. False for a type that doesn't exist.
    bool Passt(const Steckbrief* nach) const;

    /// A type that nobody declares here, though a reference that can't be read may do so.
    bool IstUnbekannt() const;
    /// Such a one, or one that inherits what nobody knows.
    bool IstUnklar() const;

    /// Public with all types around it, or of the project itself.
    bool IstOffen() const;
    /// Whether `new T()` compiles.
    bool IstErzeugbar() const;

    const Ziel* SucheZiel(std::u16string_view name) const;
    /// Of an attached property that this type owns, for objects of another one.
    const Ziel* SucheAngehaengt(std::u16string_view name, const Steckbrief& objekttyp) const;
    const Ereignisziel* SucheEreignis(std::u16string_view name) const;
    const Pfadglied* SuchePfadglied(std::u16string_view name) const;
    /// Whether the attribute's binding starts from the data around the element, though that names its own: it
    /// brings them, or belongs to a table, which names its rows.
    bool BindetAussen(std::u16string_view attribut) const;
    /// The property that takes the content of an element; empty without one.
    const std::u16string& Inhaltseigenschaft() const;

    /// Expressions for texts that have become values of this type before; forms repeat them much.
    Texttafel<std::u16string>& Gewandelte() const { return gewandelte_; }

private:
    struct Zuordnung {
        const Steckbrief* Fuer; // null: for all
        Larix::Ziel Ziel;
    };
    std::unique_ptr<Ziel> BaueZiel(std::u16string_view name) const;
    std::vector<Zuordnung> BaueAngehaengt(std::u16string_view name) const;
    std::unique_ptr<Ereignisziel> BaueEreignis(std::u16string_view name) const;
    std::unique_ptr<Pfadglied> BauePfadglied(std::u16string_view name) const;
    const Steckbrief* SucheEintrag() const;
    void SetzeFeld(Ziel& ziel, const CSharp::IFieldSymbol& feld) const;

    Typkunde& kunde_;
    mutable std::optional<const Steckbrief*> basis_;
    mutable std::optional<bool> offen_, erzeugbar_;
    mutable std::optional<std::u16string> inhalt_;
    mutable std::unordered_map<const Steckbrief*, bool> passt_;
    mutable Texttafel<std::u16string> gewandelte_;
    mutable Texttafel<std::unique_ptr<Ziel>> ziele_;
    mutable Texttafel<std::vector<Zuordnung>> angehaengt_;
    mutable Texttafel<std::unique_ptr<Ereignisziel>> ereignisse_;
    mutable Texttafel<std::unique_ptr<Pfadglied>> pfadglieder_;
};

class Typkunde {
public:
    static Typkunde& Zu(const CSharp::Compilation& compilation);

    const CSharp::Compilation& Compilation() const { return *compilation_; }
    const Steckbrief& Von(const CSharp::ITypeSymbol& typ);
    /// By metadata name; null when the compilation has none or several.
    const Steckbrief* Finde(std::u16string_view metadatenname);
    /// The types that a name with dots may mean in the namespace of an element, in the order of search.
    const std::vector<const Steckbrief*>& Kandidaten(std::u16string_view uri, std::u16string_view name);
    /// False for a class of the framework that no element makes, such as pictures.
    bool HatElemente(const Steckbrief& typ);
    /// A limit that the framework declares as a constant.
    int64_t Grenze(std::u16string_view typ, std::u16string_view feld, int64_t sonst);
    int64_t MaxBasisTiefe(); // of styles that are based on each other
    /// Whether a reference that can't be read, or an SDK that isn't here, may declare the types of this
    /// namespace.
    bool IstUnbekannt(std::u16string_view uri) const;
    /// Whether elements can come from this namespace.
    static bool IstTypNamensraum(std::u16string_view uri);

    /// The T of a TervanProperty<T>, or none.
    static CSharp::ITypeSymbol TervanPropertyTyp(const CSharp::ITypeSymbol& typ);
    /// The arguments' type of a RoutedEvent<T>, or none.
    static CSharp::ITypeSymbol RoutedArgs(const CSharp::ITypeSymbol& typ);
    /// The property that takes the content of an element; empty without one.
    static std::u16string Inhaltseigenschaft(const CSharp::ITypeSymbol& typ);

    const Steckbrief *Object, *Boolean, *String, *Style, *ControlTemplate, *DataTemplate, *ItemsPanelTemplate;
    /// Null where the project doesn't refer to the framework.
    const Steckbrief *TervanObject, *Visual, *UIElement, *FrameworkElement, *Panel, *TextElement, *Run,
        *Brush, *ResourceDictionary;

private:
    void Lade(const CSharp::Compilation& compilation);
    std::vector<const Steckbrief*> SucheTypen(std::u16string_view uri, std::u16string_view name);

    const CSharp::Compilation* compilation_ = nullptr;
    std::unordered_map<const CSharp::Symboldaten*, std::unique_ptr<Steckbrief>> briefe_;
    Texttafel<const Steckbrief*> namen_;
    using Namen = Texttafel<std::vector<const Steckbrief*>>;
    Texttafel<Namen> kandidaten_;                              // by namespace, then by name
    std::pair<const std::u16string, Namen>* letzte_ = nullptr; // the namespace that was asked last
};

} // namespace Tervan::UI::Larix
