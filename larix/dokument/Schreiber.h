#pragma once

#include "larix/dokument/Dokument.h"

namespace Tervan::UI::Larix {

/// What a translation gives.
struct Ausgabe {
    std::u16string Pfad;
    std::u16string Hinweisname; // the name of the generated file
    std::u16string Quelltext;
    EquatableArray<DiagnoseInfo> Diagnosen;
    TERVAN_VERBUND(Ausgabe, Pfad, Hinweisname, Quelltext, Diagnosen)
};

/// Writes C# source line by line and tells the compiler from which place in the
/// markup a line comes.
class Schreiber {
public:
    explicit Schreiber(std::u16string pfad);

    /// A line made of these parts.
    using Teile = std::initializer_list<std::u16string_view>;
    void Zeile(Teile teile);
    void Zeile(Teile teile, Ort ort, size_t laenge);
    const std::u16string& ToString() const { return text_; }
    /// The text, which the writer no longer needs.
    std::u16string Gib() && { return std::move(text_); }
    /// Room for about so many lines with places.
    void Reserviere(size_t zeilen);

    /// In steps of four spaces.
    int32_t Einrueckung = 3;

    const std::u16string& Pfad() const { return pfad_; }
    bool PfadIstSicher() const { return pfadIstSicher_; }
    /// Whether the path can stand in a line of C# between quotes.
    static bool PfadSicher(std::u16string_view pfad);

private:
    std::u16string pfad_;
    bool pfadIstSicher_;
    std::u16string zeilenende_; // of lines that name the path
    std::u16string text_;
};

} // namespace Tervan::UI::Larix
