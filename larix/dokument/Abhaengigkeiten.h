#pragma once

#include "larix/dokument/Dokument.h"

/// Resource dictionaries in files of their own, and which of them a document needs.
namespace Tervan::UI::Larix {

/// One key of a dictionary. Types are named as the C# project names them.
struct WoerterbuchEintrag {
    std::u16string Name;
    std::u16string Typ;
    std::u16string SchluesselTyp; // of a typed key
    bool SchluesselNullbar = false;
    std::u16string StilZiel;    // of a style or template, its TargetType
    std::u16string Basis;       // of a style, the key it is based on
    bool BasisStatisch = false; // it is based on something that has no key
    TERVAN_VERBUND(WoerterbuchEintrag, Name, Typ, SchluesselTyp, SchluesselNullbar, StilZiel, Basis,
                   BasisStatisch)
};

/// What a dictionary file offers to others.
struct Woerterbuch {
    std::u16string Pfad;
    std::u16string Klasse;
    EquatableArray<WoerterbuchEintrag> Eintraege;
    EquatableArray<std::u16string> Quellen;     // the files that it merges, resolved
    EquatableArray<std::u16string> Unbrauchbar; // keys that other files cannot use
    TERVAN_VERBUND(Woerterbuch, Pfad, Klasse, Eintraege, Quellen, Unbrauchbar)
};

/// All that a translation depends on: equal ones have equal results.
struct Eingabe {
    Larix::Dokument Dokument;
    EquatableArray<Woerterbuch> Woerterbuecher; // by path
    bool Abgeschnitten = false;                 // it refers to more than are taken
    TERVAN_VERBUND(Eingabe, Dokument, Woerterbuecher, Abgeschnitten)
};

class Abhaengigkeiten {
public:
    /// With slashes alone, without "." and, as far as possible, without "..".
    static std::u16string Normalisiere(std::u16string_view pfad);
    /// The path that a reference in a file means; nothing unless it is relative.
    static std::optional<std::u16string> Aufloesen(std::u16string_view vonDatei, std::u16string_view quelle);
    /// The dictionaries that a document uses, directly or through others.
    static Eingabe Waehle(const Dokument& dokument, const EquatableArray<Woerterbuch>& woerterbuecher);
};

} // namespace Tervan::UI::Larix
