#pragma once

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

std::u16string ToDisplay(const Daten& symbol, SymbolDisplayFormat format = SymbolDisplayFormat::Default);
/// The word that C# has for a type: "int"; nothing for others.
std::u16string_view Typwort(SpecialType typ);

/// Writes types. What stands before the name of a type can be replaced.
class Typschreiber {
public:
    explicit Typschreiber(std::u16string& aus) : aus_(aus) {}
    virtual ~Typschreiber() = default;
    void Schreibe(const Typ& typ);

protected:
    /// The namespace or type before the name, with its "."
    virtual void Vorsatz(const Typ& typ);
    virtual void Name(std::u16string_view name) { aus_ += name; }
    virtual bool ZeigtFragen() const { return true; }
    void Liste(std::span<const Typ* const> typen);

    std::u16string& aus_;

private:
    void Tupelteile(std::span<const Typ* const> teile);
};

class VollerSchreiber final : public Typschreiber {
public:
    using Typschreiber::Typschreiber;

protected:
    void Vorsatz(const Typ& typ) override;
    void Name(std::u16string_view name) override { aus_ += SyntaxFacts::Maskiere(name); }
};

} // namespace Tervan::CSharp
