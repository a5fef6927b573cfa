/*
 * Answers what markup asks of C# types: which property, attached property, event or path step a
 * name means, and how a type takes texts. A Typkunde belongs to one compilation and is reached
 * through Zu, which loads the well-known types on first use. It owns a Steckbrief for each type it
 * is asked about, and these refer to each other by plain pointers that stay valid as long as it
 * lives. A Steckbrief searches its symbol and the base types when first asked, then keeps the
 * answer, even a negative one, in mutable caches, so const methods write too.
 */
#include "larix/uebersetzer/Typkunde.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

namespace {

// What follows this prefix is taken as a C# namespace: "using:A.B" is cut after six characters and
// leaves "A.B".
constexpr std::u16string_view Eigen = u"using:";

bool IstOeffentlich(const ISymbol& s) { return s.DeclaredAccessibility() == Accessibility::Public; }

/// The first member of that name which is a T and passes the test.
template <typename T, typename Test>
T Erstes(const ITypeSymbol& typ, std::u16string_view name, Test&& test) {
    // One name can stand for members of several kinds and for overloads. As gives an empty symbol
    // for the wrong kind, so the test sees nothing but a real T, and an overload that fails it
    // doesn't hide a later one.
    for (const ISymbol& s : typ.GetMembers(name))
        if (auto glied = s.As<T>(); glied && test(glied))
            return glied;
    return {};
}

// An init-only property has a setter, but C# lets it be assigned only while the object is being
// initialized, so it counts as not assignable here. So does a public property whose setter isn't
// public.
bool HatSetter(const IPropertySymbol& e) {
    return e.SetMethod() && IstOeffentlich(e.SetMethod()) && !e.IsInitOnly();
}

bool IstRegistriert(const IFieldSymbol& feld) {
    return IstOeffentlich(feld) && feld.IsStatic() && Typkunde::TervanPropertyTyp(feld.Type());
}

/// The type argument of a generic type of this name with one parameter.
ITypeSymbol EinzigesArgument(const ITypeSymbol& typ, std::u16string_view name) {
    // The name is compared without its namespace, which the callers check themselves. The arity of
    // 1 is what makes taking argument 0 valid.
    auto benannt = typ.As<INamedTypeSymbol>();
    if (!benannt || benannt.Name() != name || benannt.Arity() != 1)
        return {};
    return benannt.TypeArguments()[0];
}

// Goes from the special types over enums to a table of names. The constructor passes the type
// without its Nullable, so an int? is a Ganzzahl like an int. Object counts as Text, as a string
// is already an object.
Wertart ArtVon(const ITypeSymbol& typ) {
    switch (typ.SpecialType()) {
    case SpecialType::Object:
    case SpecialType::String:
        return Wertart::Text;
    case SpecialType::Boolean:
        return Wertart::Wahrheitswert;
    case SpecialType::Char:
        return Wertart::Zeichen;
    case SpecialType::SByte:
    case SpecialType::Byte:
    case SpecialType::Int16:
    case SpecialType::UInt16:
    case SpecialType::Int32:
    case SpecialType::UInt32:
    case SpecialType::Int64:
    case SpecialType::UInt64:
        return Wertart::Ganzzahl;
    case SpecialType::Decimal:
    case SpecialType::Single:
    case SpecialType::Double:
        return Wertart::Kommazahl;
    default:
        break;
    }
    if (typ.TypeKind() == TypeKind::Enum)
        return Wertart::Aufzaehlung;
    static const std::unordered_map<std::u16string_view, Wertart> besondere{
        {u"System.Uri", Wertart::Uri},
        {u"System.Type", Wertart::Typname},
        {u"System.TimeSpan", Wertart::Zeitspanne},
        {u"System.DateTime", Wertart::Datum},
        {u"Tervan.UI.Thickness", Wertart::Rand},
        {u"Tervan.UI.CornerRadius", Wertart::Ecken},
        {u"Tervan.UI.Media.Matrix", Wertart::Matrix},
        {u"Tervan.UI.Media.Color", Wertart::Farbe},
        {u"Tervan.UI.Media.Brush", Wertart::Pinsel},
        {u"Tervan.UI.Media.SolidColorBrush", Wertart::Pinsel},
        {u"Tervan.UI.Layout.GridLength", Wertart::Gitterlaenge},
        {u"Tervan.UI.Eingabe.KeyGesture", Wertart::Tasten},
        {u"Tervan.UI.Media.PathGeometry", Wertart::Pfadgeometrie},
        {u"Tervan.UI.Media.PointCollection", Wertart::Punktliste},
        {u"Tervan.UI.Media.DoubleCollection", Wertart::Zahlenliste},
    };
    // The annotation is dropped first because the display name would otherwise end in "?" and miss
    // the table. Names must match exactly: a class derived from a listed one gives Keine, which is
    // why SolidColorBrush stands beside Brush.
    auto art = besondere.find(typ.WithNullableAnnotation(NullableAnnotation::NotAnnotated).ToDisplayString());
    return art == besondere.end() ? Wertart::Keine : art->second;
}

/// "XPropertyKey" or "XKey" beside "XProperty": others cannot set it.
bool HatSchluesselfeld(const IFieldSymbol& feld) {
    // For "WidthProperty" the stem is "Width", and the fields "WidthKey" and "WidthPropertyKey"
    // are looked for in the type that declares the field, not in the one being searched.
    // Accessibility isn't tested, so a private key counts as well.
    constexpr std::u16string_view ende = u"Property";
    std::u16string_view name = feld.Name();
    if (!name.ends_with(ende))
        return false;
    std::u16string stamm(name.substr(0, name.size() - ende.size()));
    for (std::u16string_view schluessel : {u"Key", u"PropertyKey"})
        if (Erstes<IFieldSymbol>(
                feld.ContainingType(), stamm + std::u16string(schluessel),
                [](const IFieldSymbol& f) { return f.Type().Name() == u"TervanPropertyKey"; }))
            return true;
    return false;
}

} // namespace

// Needs Besitzer, which both builders of a Ziel set. A type without a content property has an
// empty name there, which no named member equals, so "Header" alone remains.
bool Ziel::IstPlatz() const { return Name == Besitzer->Inhaltseigenschaft() || Name == u"Header"; }

ISymbol Ziel::Symbol() const {
    // The property comes first, then the registered field. The setter is left for an attached
    // property that has no such field.
    if (Eigenschaft)
        return Eigenschaft;
    return Feld ? ISymbol(Feld) : ISymbol(Setzer);
}

// One type --------------------------------------------------------------------------

Steckbrief::Steckbrief(Typkunde& kunde, const ITypeSymbol& typ)
    : Typ(typ), Voll(typ.ToDisplayString(SymbolDisplayFormat::FullyQualified)),
      Art(ArtVon(typ.OhneNullable())), Sondertyp(typ.OhneNullable().SpecialType()), kunde_(kunde) {}

const Steckbrief* Steckbrief::Basis() const {
    // The outer optional says whether the base has been looked up, the pointer inside whether
    // there is one. A type without a base thus keeps a null and isn't asked again.
    if (!basis_) {
        ITypeSymbol basis = Typ.BaseType();
        basis_ = basis ? &kunde_.Von(basis) : nullptr;
    }
    return *basis_;
}

const Steckbrief& Steckbrief::OhneFragezeichen() const {
    return kunde_.Von(Typ.WithNullableAnnotation(NullableAnnotation::NotAnnotated));
}
const Steckbrief& Steckbrief::MitFragezeichen() const {
    return kunde_.Von(Typ.WithNullableAnnotation(NullableAnnotation::Annotated));
}
const Steckbrief& Steckbrief::OhneNullable() const {
    // Takes the T out of a Nullable<T>, so int? becomes int. The "?" of a reference is a mere
    // annotation and is left to OhneFragezeichen.
    return Typ.IstNullable() ? kunde_.Von(Typ.OhneNullable()) : *this;
}

bool Steckbrief::IstAbleitung(const Steckbrief& basis) const {
    // A type counts as derived from itself. Steps are compared by IstGleich and not by address,
    // since the form with "?" has a Steckbrief of its own. Interfaces aren't on this path, so for
    // them Passt is the question to ask.
    for (const Steckbrief* t = this; t; t = t->Basis())
        if (t->IstGleich(basis))
            return true;
    return false;
}

bool Steckbrief::Passt(const Steckbrief* nach) const {
    // The pointer itself is the answer: null gives false, the same type gives true. Callers can
    // therefore pass a well-known type that the project lacks without testing it first.
    if (!nach || nach == this)
        return nach;
    auto [bekannt, neu] = passt_.try_emplace(nach);
    // An unclear type on either side counts as fitting, because its real bases can't be known and
    // a refusal would rest on a guess.
    if (neu)
        bekannt->second = kunde_.Compilation().ClassifyConversion(Typ, nach->Typ).IsImplicit() ||
                          IstUnklar() || nach->IstUnklar();
    return bekannt->second;
}

bool Steckbrief::IstUnbekannt() const {
    // In a compilation without gaps an error type is simply a wrong name, so it counts as unknown
    // only where the options admit gaps.
    return Typ.TypeKind() == TypeKind::Error && kunde_.Compilation().Options().Lueckenhaft;
}

bool Steckbrief::IstUnklar() const {
    for (const Steckbrief* t = this; t; t = t->Basis())
        if (t->IstUnbekannt())
            return true;
    return false;
}

bool Steckbrief::IstOffen() const {
    if (!offen_) {
        // Types of the project's own assembly are open whatever their accessibility. For others
        // the walk goes outwards and reaches null only if every type on the way is public: a
        // public type inside an internal one stops at the outer one and gives false.
        offen_ = Typ.ContainingAssembly() == kunde_.Compilation().Assembly();
        if (!*offen_) {
            ISymbol aussen = Typ;
            while (aussen && IstOeffentlich(aussen))
                aussen = aussen.ContainingType();
            offen_ = !aussen;
        }
    }
    return *offen_;
}

bool Steckbrief::IstErzeugbar() const {
    if (!erzeugbar_) {
        auto benannt = Typ.As<INamedTypeSymbol>();
        erzeugbar_ = benannt && !Typ.IsAbstract() && !Typ.IsStatic() &&
                     std::ranges::any_of(benannt.InstanceConstructors(), [](const IMethodSymbol& k) {
                         // A constructor counts only if it is public and declares no parameters,
                         // not even optional ones.
                         return IstOeffentlich(k) && k.Parameters().empty();
                     });
    }
    return *erzeugbar_;
}

bool Steckbrief::BindetAussen(std::u16string_view attribut) const {
    const Steckbrief* tabelle = kunde_.Finde(u"Tervan.UI.Controls.DataGrid");
    // DataContext is answered by its name alone, on any type. The table may be null when the
    // project doesn't refer to the framework, hence the test before it is dereferenced.
    return attribut == u"DataContext" || (tabelle && IstAbleitung(*tabelle));
}

const std::u16string& Steckbrief::Inhaltseigenschaft() const {
    if (!inhalt_)
        inhalt_ = Typkunde::Inhaltseigenschaft(Typ);
    return *inhalt_;
}

// Properties and events ---------------------------------------------------------------

const Ziel* Steckbrief::SucheZiel(std::u16string_view name) const {
    // A name that means nothing is kept as a null pointer, so it is searched once too. Each Ziel
    // has its own allocation, and its address stays the same while the map grows. SucheEreignis
    // and SuchePfadglied work the same way.
    auto bekannt = ziele_.find(name);
    if (bekannt == ziele_.end())
        bekannt = ziele_.emplace(name, BaueZiel(name)).first;
    return bekannt->second.get();
}

void Steckbrief::SetzeFeld(Ziel& ziel, const IFieldSymbol& feld) const {
    ziel.Feld = feld;
    ziel.FeldNurLesbar = HatSchluesselfeld(feld);
    // The expression names the type that declares the field, which may be a base type or the text
    // element, and not the type on which the name was searched.
    ziel.FeldAusdruck = kunde_.Von(feld.ContainingType()).Voll + u'.' + SyntaxFacts::Maskiere(feld.Name());
}

std::unique_ptr<Ziel> Steckbrief::BaueZiel(std::u16string_view name) const {
    const std::u16string feldname = std::u16string(name) + u"Property";
    IPropertySymbol eigenschaft;
    IFieldSymbol feld;
    // Property and field are searched independently, each from the most derived type upwards, and
    // the nearest wins. They may come from different levels: a class can redeclare X while
    // XProperty stays in its base. The loop ends as soon as both are found.
    for (ITypeSymbol t = Typ; t && !(eigenschaft && feld); t = t.BaseType()) {
        if (!eigenschaft)
            eigenschaft = Erstes<IPropertySymbol>(
                t, name, [](const auto& e) { return IstOeffentlich(e) && !e.IsStatic(); });
        if (!feld)
            feld = Erstes<IFieldSymbol>(t, feldname, IstRegistriert);
    }
    // Texts share the properties of the text element.
    if (eigenschaft && !feld && kunde_.TextElement)
        feld = Erstes<IFieldSymbol>(kunde_.TextElement->Typ, feldname, [&](const IFieldSymbol& f) {
            // The name alone isn't enough here: the field must hold exactly the property's type,
            // or an unrelated property of the same name would be tied to it.
            return IstRegistriert(f) && Typkunde::TervanPropertyTyp(f.Type()) == eigenschaft.Type();
        });
    if (!eigenschaft && !feld)
        return nullptr;

    auto ziel = std::make_unique<Ziel>();
    ziel->Name = name;
    ziel->Besitzer = this;
    // The property's own type goes before the T of the field. With a field alone, T is the type,
    // and the members filled from the property keep their defaults, so HatSetter stays false.
    ziel->Typ = &kunde_.Von(eigenschaft ? eigenschaft.Type() : Typkunde::TervanPropertyTyp(feld.Type()));
    if (feld)
        SetzeFeld(*ziel, feld);
    if (eigenschaft) {
        ziel->Eigenschaft = eigenschaft;
        ziel->EigenschaftBez = SyntaxFacts::Maskiere(name);
        ziel->HatSetter = HatSetter(eigenschaft);
        // Looked up whether or not there is a setter, since adding to a collection doesn't assign
        // the property.
        ziel->Eintrag = ziel->Typ->SucheEintrag();
    }
    return ziel;
}

const Steckbrief* Steckbrief::SucheEintrag() const {
    // Texts take no entries, and arrays or type parameters aren't named types, so all of these
    // give null.
    if (Typ.SpecialType() == SpecialType::String || Typ.Kind() != SymbolKind::NamedType)
        return nullptr;
    const auto eintrag = [&](const ITypeSymbol& typ) {
        // Exactly one parameter is asked for, so the Add of a dictionary, which takes key and
        // value, doesn't count.
        const auto hinzu = Erstes<IMethodSymbol>(typ, u"Add", [](const IMethodSymbol& m) {
            return IstOeffentlich(m) && !m.IsStatic() && m.Parameters().size() == 1;
        });
        return hinzu ? &kunde_.Von(hinzu.Parameters()[0].Type()) : nullptr;
    };
    for (ITypeSymbol t = Typ; t; t = t.BaseType())
        if (const Steckbrief* typ = eintrag(t))
            return typ;
    // An interface has no base type, so the loop above sees only its own members. IList<T>, for
    // one, inherits its Add from ICollection<T>.
    if (Typ.TypeKind() == TypeKind::Interface)
        for (const INamedTypeSymbol& t : Typ.AllInterfaces())
            if (const Steckbrief* typ = eintrag(t))
                return typ;
    return nullptr;
}

const Ziel* Steckbrief::SucheAngehaengt(std::u16string_view name, const Steckbrief& objekttyp) const {
    auto bekannt = angehaengt_.find(name);
    // The cache holds all candidates for the name whatever the object, and the object's type is
    // applied on each call. The first that fits wins, not the closest: setters in their order from
    // this type up to its bases, then the bare field.
    if (bekannt == angehaengt_.end())
        bekannt = angehaengt_.emplace(name, BaueAngehaengt(name)).first;
    for (const Zuordnung& z : bekannt->second)
        if (!z.Fuer || objekttyp.Passt(z.Fuer))
            return &z.Ziel;
    return nullptr;
}

std::vector<Steckbrief::Zuordnung> Steckbrief::BaueAngehaengt(std::u16string_view name) const {
    std::vector<Zuordnung> alle;
    IFieldSymbol feld;
    for (ITypeSymbol t = Typ; t; t = t.BaseType()) {
        for (const ISymbol& s : t.GetMembers(u"Set" + std::u16string(name))) {
            auto setzer = s.As<IMethodSymbol>();
            if (!setzer || !IstOeffentlich(setzer) || !setzer.IsStatic() || setzer.Parameters().size() != 2)
                continue;
            // This reference holds only until the next emplace_back, which may move the elements.
            // That is why nothing outside the loop body keeps it.
            Zuordnung& z = alle.emplace_back();
            z.Fuer = &kunde_.Von(setzer.Parameters()[0].Type());
            z.Ziel.Typ = &kunde_.Von(setzer.Parameters()[1].Type());
            z.Ziel.Setzer = setzer;
        }
        if (!feld)
            feld = Erstes<IFieldSymbol>(t, std::u16string(name) + u"Property", IstRegistriert);
    }
    // A registered field makes the name usable even without a setter that fits. It stands last so
    // that a setter is preferred, and its Setzer stays empty. A null TervanObject would make it
    // fit any object.
    if (feld) {
        Zuordnung& z = alle.emplace_back();
        z.Fuer = kunde_.TervanObject;
        z.Ziel.Typ = &kunde_.Von(Typkunde::TervanPropertyTyp(feld.Type()));
    }
    // Done after the walk because the field may turn up later than a setter: with SetX in a
    // derived class and XProperty in its base, filling in the field at once would leave that
    // setter without it.
    for (Zuordnung& z : alle) {
        z.Ziel.Name = name;
        z.Ziel.Besitzer = this;
        z.Ziel.Angehaengt = true;
        if (feld)
            SetzeFeld(z.Ziel, feld);
    }
    return alle;
}

const Ereignisziel* Steckbrief::SucheEreignis(std::u16string_view name) const {
    auto bekannt = ereignisse_.find(name);
    if (bekannt == ereignisse_.end())
        bekannt = ereignisse_.emplace(name, BaueEreignis(name)).first;
    return bekannt->second.get();
}

std::unique_ptr<Ereignisziel> Steckbrief::BaueEreignis(std::u16string_view name) const {
    Ereignisziel ziel;
    for (ITypeSymbol t = Typ; t; t = t.BaseType()) {
        if (!ziel.Ereignis)
            ziel.Ereignis = Erstes<IEventSymbol>(
                t, name, [](const auto& e) { return IstOeffentlich(e) && !e.IsStatic(); });
        // The field is found even where no event of that name exists, and the reverse. One of the
        // two is enough for a result.
        if (!ziel.Feld)
            ziel.Feld = Erstes<IFieldSymbol>(t, std::u16string(name) + u"Event", [](const auto& f) {
                return IstOeffentlich(f) && f.IsStatic() && Typkunde::RoutedArgs(f.Type());
            });
    }
    // Expression and argument type come from the field alone. For a plain event both stay empty.
    if (ziel.Feld) {
        ziel.FeldAusdruck =
            kunde_.Von(ziel.Feld.ContainingType()).Voll + u'.' + SyntaxFacts::Maskiere(ziel.Feld.Name());
        ziel.Argumente = kunde_.Von(Typkunde::RoutedArgs(ziel.Feld.Type())).Voll;
    }
    return ziel.Ereignis || ziel.Feld ? std::make_unique<Ereignisziel>(std::move(ziel)) : nullptr;
}

const Pfadglied* Steckbrief::SuchePfadglied(std::u16string_view name) const {
    auto bekannt = pfadglieder_.find(name);
    if (bekannt == pfadglieder_.end())
        bekannt = pfadglieder_.emplace(name, BauePfadglied(name)).first;
    return bekannt->second.get();
}

std::unique_ptr<Pfadglied> Steckbrief::BauePfadglied(std::u16string_view name) const {
    // The getter is tested besides the property, as a public property may have a private one.
    // Indexers are left out because a plain name in a path can't give them an index.
    auto lesbar = [](const IPropertySymbol& e) {
        return !e.IsStatic() && !e.IsIndexer() && IstOeffentlich(e) && e.GetMethod() &&
               IstOeffentlich(e.GetMethod());
    };
    Pfadglied glied;
    for (ITypeSymbol t = Typ; t && !glied.Eigenschaft; t = t.BaseType())
        glied.Eigenschaft = Erstes<IPropertySymbol>(t, name, lesbar);
    if (!glied.Eigenschaft &&
        Typ.TypeKind() != TypeKind::Class) // classes may have them for the interface alone
        for (const INamedTypeSymbol& t : Typ.AllInterfaces())
            if ((glied.Eigenschaft = Erstes<IPropertySymbol>(t, name, lesbar)))
                break;
    // A registered property decides type and writability even if a C# property was found as well:
    // the step has the T of the field and can be written unless a key field guards it. The Ziel
    // belongs to this same Steckbrief and lives as long as the step.
    if (Passt(kunde_.TervanObject))
        if (const Larix::Ziel* ziel = SucheZiel(name); ziel && ziel->Feld)
            glied.Ziel = ziel;
    if (glied.Ziel) {
        glied.Typ = &kunde_.Von(Typkunde::TervanPropertyTyp(glied.Ziel->Feld.Type()));
        glied.Beschreibbar = !glied.Ziel->FeldNurLesbar;
    } else if (glied.Eigenschaft) {
        glied.Typ = &kunde_.Von(glied.Eigenschaft.Type());
        glied.Beschreibbar = HatSetter(glied.Eigenschaft);
    } else {
        return nullptr;
    }
    return std::make_unique<Pfadglied>(std::move(glied));
}

// All types ---------------------------------------------------------------------------

Typkunde& Typkunde::Zu(const CSharp::Compilation& compilation) {
    auto& kunde = compilation.Beiwerk<Typkunde>();
    // The pointer to the compilation doubles as the sign that loading has taken place.
    if (!kunde.compilation_)
        kunde.Lade(compilation);
    return kunde;
}

void Typkunde::Lade(const CSharp::Compilation& compilation) {
    // Has to come first, since Finde reads it on the next line.
    compilation_ = &compilation;
    TervanObject = Finde(u"Tervan.UI.TervanObject");
    Visual = Finde(u"Tervan.UI.Visual");
    UIElement = Finde(u"Tervan.UI.UIElement");
    FrameworkElement = Finde(u"Tervan.UI.FrameworkElement");
    Panel = Finde(u"Tervan.UI.Layout.Panel");
    TextElement = Finde(u"Tervan.UI.Controls.TextElement");
    Run = Finde(u"Tervan.UI.Controls.Run");
    Brush = Finde(u"Tervan.UI.Media.Brush");
    ResourceDictionary = Finde(u"Tervan.UI.ResourceDictionary");
    Object = &Von(compilation.GetSpecialType(SpecialType::Object));
    Boolean = &Von(compilation.GetSpecialType(SpecialType::Boolean));
    String = &Von(compilation.GetSpecialType(SpecialType::String));
    // Their elements are built in any case; what a framework doesn't know fits nowhere in it.
    auto oderObjekt = [this](std::u16string_view name) {
        const Steckbrief* typ = Finde(name);
        return typ ? typ : Object;
    };
    // Object must be set by now, as it replaces a type that isn't found. Thanks to it these four
    // are never null, and HatElemente calls them without a test.
    Style = oderObjekt(u"Tervan.UI.Style");
    ControlTemplate = oderObjekt(u"Tervan.UI.Controls.ControlTemplate");
    DataTemplate = oderObjekt(u"Tervan.UI.Controls.DataTemplate");
    ItemsPanelTemplate = oderObjekt(u"Tervan.UI.Controls.ItemsPanelTemplate");
}

const Steckbrief& Typkunde::Von(const ITypeSymbol& typ) {
    // The key is the symbol's data, and the Steckbrief is held by pointer, so its address never
    // changes. Other caches use that address as a key or keep it, so entries must not be removed
    // or replaced while this object lives.
    std::unique_ptr<Steckbrief>& brief = briefe_[typ.Daten()];
    if (!brief)
        brief = std::make_unique<Steckbrief>(*this, typ);
    return *brief;
}

const Steckbrief* Typkunde::Finde(std::u16string_view metadatenname) {
    auto bekannt = namen_.find(metadatenname);
    if (bekannt == namen_.end()) {
        ITypeSymbol typ = compilation_->GetTypeByMetadataName(metadatenname);
        // A failed lookup is kept as null, so asking again for a missing type costs only a search
        // in the map.
        bekannt = namen_.emplace(metadatenname, typ ? &Von(typ) : nullptr).first;
    }
    return bekannt->second;
}

bool Typkunde::HatElemente(const Steckbrief& typ) {
    // Only classes from the assembly of TervanObject can be ruled out. Without the framework, and
    // for interfaces, structs or types from elsewhere, the answer is true.
    if (!TervanObject || typ.Typ.TypeKind() != TypeKind::Class ||
        typ.Typ.ContainingAssembly() != TervanObject->Typ.ContainingAssembly())
        return true;
    // The question runs downwards: is one of these derived from the type asked about? A base class
    // of Style thus has elements too.
    for (const Steckbrief* eigens : {Style, ControlTemplate, DataTemplate, ItemsPanelTemplate})
        if (eigens->IstAbleitung(typ))
            return true;
    // An abstract class passes if some type directly in one of these namespaces derives from it
    // and can be created. With no such type the answer is false.
    return std::ranges::any_of(HauptNamensraeume, [&](std::u16string_view name) {
        const INamespaceSymbol raum = compilation_->GetNamespace(name);
        return raum && std::ranges::any_of(raum.GetTypeMembers(), [&](const INamedTypeSymbol& t) {
                   return Von(t).IstAbleitung(typ) && Von(t).IstErzeugbar();
               });
    });
}

int64_t Typkunde::Grenze(std::u16string_view typ, std::u16string_view feld, int64_t sonst) {
    // Only an int constant is accepted. If the type, the field or a readable value is missing, the
    // caller's fallback is returned, such as 32 for MaxBasisTiefe without a Style in the project.
    if (const Steckbrief* t = Finde(typ))
        for (const ISymbol& s : t->Typ.GetMembers(feld))
            if (auto konstante = s.As<IFieldSymbol>(); konstante && konstante.HasConstantValue() &&
                                                       konstante.Type().SpecialType() == SpecialType::Int32)
                return konstante.ConstantValue().Ganzzahl().value_or(sonst);
    return sonst;
}

int64_t Typkunde::MaxBasisTiefe() { return Grenze(u"Tervan.UI.Style", u"MaxBasisTiefe", 32); }

bool Typkunde::IstUnbekannt(std::u16string_view uri) const {
    if (!compilation_->Options().Lueckenhaft || !uri.starts_with(Eigen))
        return false;
    // "using:System.IO" gives the name "System.IO" and the top part "System". Without a dot, find
    // returns npos and the top part is the whole name.
    const std::u16string_view name = uri.substr(Eigen.size()), oberster = name.substr(0, name.find(u'.'));
    // Below System and Microsoft the gap alone is enough. Any other namespace must also be absent
    // from the compilation while references are missing.
    return oberster == u"System" || oberster == u"Microsoft" ||
           (compilation_->Options().VerweiseFehlen && !compilation_->GetNamespace(name));
}

bool Typkunde::IstTypNamensraum(std::u16string_view uri) {
    return uri == MarkupNamensraum || uri.starts_with(Eigen);
}

const std::vector<const Steckbrief*>& Typkunde::Kandidaten(std::u16string_view uri,
                                                           std::u16string_view name) {
    // Successive questions often share a namespace, so the last entry is remembered and a hash
    // lookup saved. The pointer stays valid because an unordered_map doesn't move its elements
    // when it grows, and nothing is erased from this one.
    if (!letzte_ || letzte_->first != uri)
        letzte_ = &*kandidaten_.try_emplace(std::u16string(uri)).first;
    Namen& namen = letzte_->second;
    auto bekannt = namen.find(name);
    if (bekannt == namen.end())
        bekannt = namen.emplace(name, SucheTypen(uri, name)).first;
    return bekannt->second;
}

std::vector<const Steckbrief*> Typkunde::SucheTypen(std::u16string_view uri, std::u16string_view name) {
    const auto teile = Teile(name, u'.');
    std::vector<const Steckbrief*> alle;
    // Each part must be a C# identifier, so a metadata name with an arity mark doesn't get through
    // to the lookup.
    if (!IstTypNamensraum(uri) || !std::ranges::all_of(teile, SyntaxFacts::IsValidIdentifier))
        return alle;
    auto suche = [&](std::u16string_view raum) {
        std::u16string voll(raum);
        // Only the first part is looked up in the namespace, the others are types nested in it:
        // "A.B" in N means the type N.A and its member type B, never a namespace N.A. An empty
        // namespace adds no dot and so means the global one.
        ITypeSymbol typ =
            compilation_->GetTypeByMetadataName(voll.append(voll.empty() ? u"" : u".").append(teile[0]));
        for (size_t i = 1; i < teile.size() && typ; i++) {
            auto innere = typ.GetTypeMembers(teile[i]);
            typ = innere.empty() ? ITypeSymbol() : innere[0];
        }
        if (typ)
            alle.push_back(&Von(typ));
    };
    // The markup namespace can yield several types, one for each C# namespace that has the name,
    // in the order of the list. A "using:" namespace yields one at most.
    if (uri == MarkupNamensraum)
        std::ranges::for_each(HauptNamensraeume, suche);
    else
        suche(uri.substr(Eigen.size()));
    return alle;
}

ITypeSymbol Typkunde::TervanPropertyTyp(const ITypeSymbol& typ) {
    ITypeSymbol wert = EinzigesArgument(typ, u"TervanProperty");
    // Being static, this has no loaded types to compare with, so it goes by names: the type must
    // lie in UI within Tervan. Without an argument the namespace stays empty and the result does
    // too.
    INamespaceSymbol raum = wert ? typ.ContainingNamespace() : INamespaceSymbol();
    bool passt = raum && raum.Name() == u"UI" && raum.ContainingNamespace().Name() == u"Tervan";
    return passt ? wert : ITypeSymbol();
}

ITypeSymbol Typkunde::RoutedArgs(const ITypeSymbol& typ) {
    ITypeSymbol argumente = EinzigesArgument(typ, u"RoutedEvent");
    return argumente && typ.ContainingNamespace().Name() == u"Ereignisse" ? argumente : ITypeSymbol();
}

std::u16string Typkunde::Inhaltseigenschaft(const ITypeSymbol& typ) {
    // The nearest attribute wins, so a derived class can replace the content property of its base.
    // The count of arguments is checked before the first is read, and one that holds no text is
    // passed over and the search goes on.
    for (ITypeSymbol t = typ; t; t = t.BaseType())
        for (const AttributeData& a : t.GetAttributes())
            if (a.AttributeClass.Name() == u"ContentPropertyAttribute" &&
                a.ConstructorArguments.size() == 1 &&
                a.AttributeClass.ContainingNamespace().ToDisplayString() == u"Tervan.UI.Markup")
                if (const std::u16string* name = a.ConstructorArguments[0].Text())
                    return *name;
    return {};
}

} // namespace Tervan::UI::Larix
