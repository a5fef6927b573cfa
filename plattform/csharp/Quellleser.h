#pragma once

#include "plattform/csharp/Gliedleser.h"

namespace Tervan::CSharp {

/// Reads declarations and goes over everything else. Whatever is missing, it goes on with the next thing that
/// it knows.
class Quellleser : Gliedleser {
public:
    Quellleser(Quelldatei& datei, const ParseOptions& optionen) : Gliedleser(datei, optionen), d_(datei) {
        Beginne(0);
    }
    void Datei();

private:
    // Namespaces
    void Rauminhalt(Namensraumerklaerung& raum, bool inKlammern);
    bool IstDateiattribut();
    void Using(std::vector<Usingerklaerung>& usings);
    void Namensraum(const Namensraumerklaerung& aussen);

    // The main program, where it has no class: statements in front of all declarations
    void Anweisung();
    std::optional<Token> LokaleFunktion();

    // Types
    void Typ(const Namensraumerklaerung& raum, std::vector<const Typerklaerung*>& typen);
    const Typerklaerung* LiesTyperklaerung(int32_t start, std::span<const Attributausdruck> attribute,
                                           uint32_t modifikatoren, const Namensraumerklaerung* raum,
                                           const Typerklaerung* aussen);
    TypeKind Typart(Typerklaerung& typ);
    std::span<const Typausdruck* const> Basen();
    void Rumpf(Typerklaerung& typ);
    void TypOderGlied(const Typerklaerung& in, Liste& glieder);

    Quelldatei& d_;
    std::vector<Attributausdruck> attribute_; // of the file
};

} // namespace Tervan::CSharp
