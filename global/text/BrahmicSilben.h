#pragma once

#include "global/text/Normalform.h"
#include "global/text/Silbenleser.h"

/// What the syllables of India's scripts are made of.
namespace Tervan::Global::Text::Brahmic {

/// What a character is in a syllable.
enum Rolle : uint8_t {
    Sonstiges,
    Konsonant,
    /// The consonant that has forms of its own above, below and in front of others.
    Ra,
    /// A consonant that stacks others below it by itself.
    Stapler,
    /// Closes a syllable's consonants without a virama.
    Mittlerer,
    Vokal,
    Platzhalter,
    Kreis,
    Nukta,
    Virama,
    NonJoiner,
    Joiner,
    Vokalzeichen,
    /// A vowel sign that may stand behind the sign of a nasal.
    SpaeterVokal,
    Schlusszeichen,
    Betonung,
    Registerzeichen,
    /// An R that is a character of its own and stands before its consonant.
    Reph,
    Symbol,
};
constexpr uint32_t Menge(auto... rollen) { return ((1u << rollen) | ...); }
constexpr uint32_t Konsonanten = Menge(Konsonant, Ra, Stapler, Mittlerer, Vokal, Platzhalter, Kreis);
constexpr uint32_t Verbinder = Menge(Joiner, NonJoiner);
constexpr uint32_t Vokalzeichenarten = Menge(Vokalzeichen, SpaeterVokal);

/// Where a glyph stands in its syllable, from the left.
enum Lage : uint8_t {
    Anfang,
    WirdReph,
    VokalDavor,
    KonsonantDavor,
    Basis,
    NachBasis,
    Darueber,
    VorUnteren,
    Darunter,
    NachUnteren,
    VorHinteren,
    Dahinter,
    NachHinteren,
    AmSchluss,
    Ende,
};

enum Maske : uint32_t { Rphf = 2, Pref = 4, Blwf = 8, Abvf = 16, Half = 32, Pstf = 64, Init = 128 };

inline bool IstVon(const Zeichenglyphe& glyphe, uint32_t rollen) {
    // What has joined others is no longer what it was.
    return !glyphe.Ist(Zeichenglyphe::IstLigatur) && (rollen >> glyphe.Rolle & 1);
}

Rolle RolleVon(const Zeichen& zeichen);

/// Reads the roles of a text into syllables.
class Leser : public Silbenleser {
public:
    using Silbenleser::Silbenleser;

    /// Behind the syllable that begins at `ab`; `lose` when it lacks a letter to begin with.
    size_t Ende(size_t ab, bool& lose);

private:
    void Zusaetze();
    bool ViramaFolgt();
    bool VokalFolgt();
    void Rest();
    void Schluss();
};

} // namespace Tervan::Global::Text::Brahmic
