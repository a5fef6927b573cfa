#include "plattform/csharp/Umwandlung.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

using Art = Conversion::Art;

constexpr int MaxTiefe = 30; // of type arguments that are compared

const Typ* OhneNullable(const Typ& typ) {
    return typ.Spezial == SpecialType::NullableT && !typ.IstDefinition() ? typ.Argumente[0] : &typ;
}

bool IstZahl(SpecialType typ) {
    return (typ >= SpecialType::Char && typ <= SpecialType::Double) || typ == SpecialType::IntPtr ||
           typ == SpecialType::UIntPtr;
}

/// Without loss of size; integers also turn into floating numbers.
bool IstZahlenerweiterung(SpecialType von, SpecialType nach) {
    using enum SpecialType;
    auto ist = [&](std::initializer_list<SpecialType> ziele) {
        return std::ranges::find(ziele, nach) != ziele.end();
    };
    switch (von) {
    case SByte:
        return ist({Int16, Int32, Int64, IntPtr, Single, Double, Decimal});
    case Byte:
        return ist({Int16, UInt16, Int32, UInt32, Int64, UInt64, IntPtr, UIntPtr, Single, Double, Decimal});
    case Int16:
        return ist({Int32, Int64, IntPtr, Single, Double, Decimal});
    case UInt16:
        return ist({Int32, UInt32, Int64, UInt64, IntPtr, UIntPtr, Single, Double, Decimal});
    case Char:
        return ist({UInt16, Int32, UInt32, Int64, UInt64, IntPtr, UIntPtr, Single, Double, Decimal});
    case Int32:
        return ist({Int64, IntPtr, Single, Double, Decimal});
    case UInt32:
        return ist({Int64, UInt64, UIntPtr, Single, Double, Decimal});
    case IntPtr:
        return ist({Int64, Single, Double, Decimal});
    case UIntPtr:
        return ist({UInt64, Single, Double, Decimal});
    case Int64:
    case UInt64:
        return ist({Single, Double, Decimal});
    case Single:
        return nach == Double;
    default:
        return false;
    }
}

bool IstVerweisumwandlung(const Typ& von, const Typ& nach, int tiefe);

/// Of the same generic interface or delegate, whose parameters are "in" or "out".
bool IstVariante(const Typ& von, const Typ& nach, int tiefe) {
    if (von.Definition != nach.Definition || !von.Definition ||
        von.Argumente.size() != nach.Argumente.size() || tiefe > MaxTiefe || !Gleich(von.Aussen, nach.Aussen))
        return false;
    for (size_t i = 0; i < von.Argumente.size(); i++) {
        const Typ &a = *von.Argumente[i], &b = *nach.Argumente[i];
        if (Gleich(&a, &b))
            continue;
        auto richtung = von.Definition->Argumente[i]->Richtung;
        bool out = richtung == Typparametererklaerung::Varianz::Out;
        if (richtung == Typparametererklaerung::Varianz::Keine || !IstVerweistyp(a) || !IstVerweistyp(b) ||
            !(out ? IstVerweisumwandlung(a, b, tiefe + 1) : IstVerweisumwandlung(b, a, tiefe + 1)))
            return false;
    }
    return true;
}

bool HatBasis(const Typ& von, const Typ& nach, int tiefe) {
    if (nach.Form == TypeKind::Interface) {
        auto alle = Welt::AlleSchnittstellen(von);
        return std::ranges::any_of(alle, [&](const Typ* s) { return IstVariante(*s, nach, tiefe); });
    }
    for (const Typ* t = Welt::Basis(von); t; t = Welt::Basis(*t))
        if (Gleich(t, &nach))
            return true;
    return false;
}

bool IstVerweisumwandlung(const Typ& von, const Typ& nach, int tiefe) {
    if (Gleich(&von, &nach))
        return true;
    if (!IstVerweistyp(von) || tiefe > MaxTiefe)
        return false;
    if (nach.Spezial == SpecialType::Object)
        return true;
    if (von.Form == TypeKind::Array && nach.Form == TypeKind::Array)
        return von.Rang == nach.Rang && IstVerweistyp(*von.Element) &&
               IstVerweisumwandlung(*von.Element, *nach.Element, tiefe + 1);
    if (von.Form == TypeKind::Array && nach.Form == TypeKind::Interface && nach.Argumente.size() == 1 &&
        IstVerweistyp(*von.Element) && !Gleich(von.Element, nach.Argumente[0]) &&
        IstVerweisumwandlung(*von.Element, *nach.Argumente[0], tiefe + 1))
        return HatBasis(*Welt::Feld(*nach.Argumente[0], von.Rang), nach, tiefe);
    if ((von.Form == TypeKind::Interface || von.Form == TypeKind::Delegate) && IstVariante(von, nach, tiefe))
        return true;
    if (nach.Form == TypeKind::TypeParameter)
        return std::ranges::any_of(Welt::Schnittstellen(von), [&](const Typ* t) { return Gleich(t, &nach); });
    return HatBasis(von, nach, tiefe);
}

bool IstGrundumwandlung(Art art) {
    return art != Art::None && art != Art::Explicit && art != Art::UserDefined;
}

bool IstTupelumwandlung(const Typ& von, const Typ& nach) {
    return IstTupel(von) && IstTupel(nach) &&
           std::ranges::equal(von.Argumente, nach.Argumente,
                              [](const Typ* a, const Typ* b) { return Wandle(*a, *b).IsImplicit(); });
}

Art Grundumwandlung(const Typ& von, const Typ& nach) {
    if (Gleich(&von, &nach))
        return Art::Identity;
    if (IstZahlenerweiterung(von.Spezial, nach.Spezial))
        return Art::Numeric;
    if (const Typ* ziel = OhneNullable(nach); ziel != &nach) {
        const Typ* quelle = OhneNullable(von);
        return Gleich(quelle, ziel) || IstZahlenerweiterung(quelle->Spezial, ziel->Spezial) ||
                       IstTupelumwandlung(*quelle, *ziel)
                   ? Art::Nullable
                   : Art::None;
    }
    if (IstTupelumwandlung(von, nach))
        return Art::Tuple;
    if (IstVerweisumwandlung(von, nach, 0))
        return Art::Reference;
    if (!IstVerweistyp(von) && von.Form != TypeKind::Pointer && von.Form != TypeKind::Interface &&
        (nach.Spezial == SpecialType::Object || HatBasis(*OhneNullable(von), nach, 0)))
        return Art::Boxing;
    return Art::None;
}

/// An operator that one of the two types declares.
bool HatOperator(const Typ& von, const Typ& nach, std::u16string_view name) {
    for (const Typ* in : {&von, &nach})
        for (const Typ* t = in; t; t = Welt::Basis(*t))
            for (const Daten* d : Welt::Glieder(*t, name)) {
                const auto& o = static_cast<const Glied&>(*d);
                if (o.Art == SymbolKind::Method && o.Parameter.size() == 1 &&
                    IstGrundumwandlung(Grundumwandlung(von, *o.Parameter[0]->Typ)) &&
                    IstGrundumwandlung(Grundumwandlung(*o.Typ, nach)))
                    return true;
            }
    return false;
}

bool IstAusdruecklich(const Typ& von, const Typ& nach) {
    const Typ &a = *OhneNullable(von), &b = *OhneNullable(nach);
    auto zahlartig = [](const Typ& t) { return IstZahl(t.Spezial) || t.Form == TypeKind::Enum; };
    if ((zahlartig(a) && zahlartig(b)) || Gleich(&a, &b) || IstGrundumwandlung(Grundumwandlung(nach, von)))
        return true;
    auto offen = [](const Typ& t) {
        return IstVerweistyp(t) && (t.Form == TypeKind::Interface || !t.Versiegelt);
    };
    bool schnittstelle = von.Form == TypeKind::Interface || nach.Form == TypeKind::Interface;
    return schnittstelle && offen(von) && offen(nach);
}

bool IstBekannt(const Typ& typ) {
    const Typ* t = &typ;
    while (t->Element && t->Form != TypeKind::Enum)
        t = t->Element;
    return t->Form != TypeKind::Error && t->Spezial != SpecialType::Void;
}

} // namespace

Conversion Wandle(const Typ& von, const Typ& nach) {
    if (!IstBekannt(von) || !IstBekannt(nach))
        return {};
    Art art = Grundumwandlung(von, nach);
    if (art == Art::None && von.IstDynamisch)
        art = Art::Dynamic;
    if (art == Art::None && HatOperator(von, nach, u"op_Implicit"))
        art = Art::UserDefined;
    if (art == Art::None && (IstAusdruecklich(von, nach) || HatOperator(von, nach, u"op_Explicit")))
        art = Art::Explicit;
    return {art};
}

} // namespace Tervan::CSharp
