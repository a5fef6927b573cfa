#pragma once

#include "plattform/csharp/Syntaxleser.h"

namespace Tervan::CSharp {

/// Reads what declarations of types and members are made of.
class Erklaerungsleser : protected Syntaxleser {
protected:
    Erklaerungsleser(Quelldatei& datei, const ParseOptions& optionen)
        : Syntaxleser({datei.Text, datei.Direktiven}, datei.Speicher, &datei.Fehler),
          records_(optionen.LanguageVersion >= 90) {}

    /// What is no declaration: a statement of the main program, or something half written.
    void Unbekanntes();
    bool IstTyperklaerung(const Token& t);

    /// All that stand here, one behind the other.
    std::span<const Attributausdruck> Attribute();
    uint32_t Modifikatoren();
    /// 0 for other words.
    static uint32_t AlsModifikator(Wort wort);
    std::span<const Typparametererklaerung> Typparameter();
    std::span<const Grenzerklaerung> Grenzen();
    std::span<const Parametererklaerung> Parameter(char16_t zu);

private:
    static bool IstGliedende(const Token& t);
    bool IstTupelVor(Token t);
    void Grenze(Grenzerklaerung& g, std::vector<const Typausdruck*>& typen);
    Parametererklaerung EinParameter();

    const bool records_;
};

} // namespace Tervan::CSharp
