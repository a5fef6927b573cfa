#pragma once

#include "plattform/csharp/Erklaerungsleser.h"

namespace Tervan::CSharp {

/// Reads the members of types.
class Gliedleser : protected Erklaerungsleser {
protected:
    using Erklaerungsleser::Erklaerungsleser;

    using Gliedart = MemberDeclaration::Art;
    using Liste = std::vector<Gliederklaerung*>;
    /// What stands in front of a member, and where the member goes.
    struct Anfang {
        std::span<const Attributausdruck> Attribute;
        uint32_t Modifikatoren;
        Liste& Glieder;
    };

    /// Of an enum.
    void Wert(Liste& glieder);
    /// Any other one; fields may be several. `typname` is what constructors are called.
    void Glied(std::u16string_view typname, const Anfang& anfang);
    Gliederklaerung* Neu(Gliedart art, const Anfang& anfang);

private:
    void NimmName(Gliederklaerung& g);
    void Anfangswert(Gliederklaerung& g, char16_t oder = 0);
    void Finalisierer(const Anfang& anfang);
    void Konstruktor(const Anfang& anfang);
    void Umwandlung(const Anfang& anfang);
    void Ereignis(const Anfang& anfang);
    void MitTyp(const Typausdruck* typ, const Anfang& anfang);
    void Operator(const Typausdruck* typ, const Anfang& anfang);
    void Felder(Gliederklaerung* g, const Anfang& anfang);

    void Schnittstelle(Gliederklaerung& g);
    void Gliedname(Gliederklaerung& g);
    Token ArgumentendeAb(Token t);
    bool IstOperatorMitSchnittstelle();

    void Methodenrumpf(Gliederklaerung& g);
    void Eigenschaftsrumpf(Gliederklaerung& g);
    void Zugriffe(Gliederklaerung& g);
    bool IstZugriff();
};

} // namespace Tervan::CSharp
