#pragma once

#include "larix/dokument/EquatableArray.h"

/// What stands in a Larix text, each thing with its place. Documents never
/// change and may be shared between threads.
namespace Tervan::UI::Larix {

/// A place as editors count: from 1, in UTF-16 units. Lines also end at U+0085,
/// U+2028 and U+2029.
struct Ort {
    int32_t Zeile = 1;
    int32_t Spalte = 1;
    static const Ort Anfang;
    TERVAN_VERBUND(Ort, Zeile, Spalte)
};
inline constexpr Ort Ort::Anfang{};

/// What is wrong at a place. How grave it is follows from the Id.
struct DiagnoseInfo {
    std::u16string Id;
    Larix::Ort Ort;
    int32_t Laenge = 1;
    std::u16string Text;
    TERVAN_VERBUND(DiagnoseInfo, Id, Ort, Laenge, Text)
};

/// The declaration of a namespace; `xmlns` alone has no prefix.
struct LxNamensraum {
    std::u16string_view Praefix;
    std::u16string_view Uri;
    TERVAN_VERBUND(LxNamensraum, Praefix, Uri)
};

struct LxAttribut {
    std::u16string_view Ns; // empty without a prefix
    std::u16string_view Name;
    std::u16string_view Wert;
    Larix::Ort Ort;
    Larix::Ort WertOrt; // behind the opening quote
    /// The value stands in the text just so, in one line: a place in it is WertOrt plus the offset.
    bool Unveraendert = false;
    std::u16string_view Roh; // else how it is written, with entities and line breaks
    TERVAN_VERBUND(LxAttribut, Ns, Name, Wert, Ort, WertOrt, Unveraendert, Roh)
};

/// An element or a text. Property elements keep their whole name: "Grid.RowDefinitions".
struct LxKnoten {
    std::u16string_view Ns;
    std::u16string_view Name;
    Larix::Ort Ort; // of the name, or of the text
    EquatableArray<LxAttribut> Attribute;
    EquatableArray<LxNamensraum> Namensraeume;
    EquatableArray<LxKnoten> Kinder;
    std::optional<std::u16string_view> Text;

    bool IstText() const { return Text.has_value(); }
    /// Null without one.
    const LxAttribut* Attribut(std::u16string_view ns, std::u16string_view name) const {
        for (const LxAttribut& a : Attribute)
            if (a.Ns == ns && a.Name == name)
                return &a;
        return nullptr;
    }
    TERVAN_VERBUND(LxKnoten, Ns, Name, Ort, Attribute, Namensraeume, Kinder, Text)
};

/// Has either a root or a diagnosis. All names and values of the tree lie in the
/// document: who keeps one of them keeps a copy of the document, which is cheap.
struct Dokument {
    std::u16string Pfad;
    std::optional<LxKnoten> Wurzel;
    EquatableArray<DiagnoseInfo> Diagnosen;
    std::shared_ptr<const void> Texte;
    TERVAN_VERBUND(Dokument, Pfad, Wurzel, Diagnosen)
};

} // namespace Tervan::UI::Larix
