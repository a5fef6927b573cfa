#pragma once

#include "larix/uebersetzer/Typkunde.h"

namespace Tervan::UI::Larix {

/// The C# class that a page becomes: what the user has written of it, and what it inherits.
class Codeklasse {
public:
    explicit Codeklasse(const CSharp::Compilation& compilation) : compilation_(compilation) {}

    /// As x:Class names it. The text has to live as long as this.
    void Nenne(std::u16string_view voll);
    void SetzeBasis(const Steckbrief* basis) { basis_ = basis; }

    std::u16string_view Namensraum() const { return namensraum_; }
    std::u16string_view Name() const { return name_; }
    /// Empty when the user has written nothing.
    const CSharp::INamedTypeSymbol& Eigene() const { return eigene_; }
    const Steckbrief* Basis() const { return basis_; }

    /// A handler for an event, say: its own, or one that it inherits.
    CSharp::IMethodSymbol FindeMethode(std::u16string_view name, bool statisch) const;
    /// Whether a new field can't have this name.
    bool HatMitglied(std::u16string_view name) const;
    /// Whether the class of its resource keys can't have a field with this name.
    bool HatSchluesselmitglied(std::u16string_view name) const;
    /// One without parameters that the user has written.
    bool HatKonstruktor() const;
    bool KannNutzen(const Steckbrief& typ) const;

private:
    bool IstVonBasisSichtbar(const CSharp::ISymbol& symbol) const;

    const CSharp::Compilation& compilation_;
    std::u16string_view namensraum_, name_;
    CSharp::INamedTypeSymbol eigene_;
    const Steckbrief* basis_ = nullptr;
};

} // namespace Tervan::UI::Larix
