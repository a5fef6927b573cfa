/*
 * Gives characters their roles and cuts a row of roles into syllables by fixed patterns. Ende
 * takes an opening letter from its start position and leaves the signs behind it to Rest, which
 * ends with Schluss. The helpers share one reading position: they take what fits and go back where
 * a longer pattern fails, so the order of the calls decides which of them gets a joiner.
 */
#include "global/text/BrahmicSilben.h"

namespace Tervan::Global::Text::Brahmic {

Rolle RolleVon(const Zeichen& zeichen) {
    // These code points are settled before the general property is asked: 0x930, for instance,
    // would otherwise be a plain consonant and could not become a reph before a vowel.
    switch (zeichen.Wert) {
    case 0x930:
    case 0x9B0:
    case 0x9F0:
    case 0xA30:
    case 0xAB0:
    case 0xB30:
    case 0xBB0:
    case 0xC30:
    case 0xCB0:
    case 0xD30:
        return Ra;
    case 0x953:
    case 0x954:
        return Schlusszeichen;
    case 0xA40:
        return SpaeterVokal;
    case 0xA72:
    case 0xA73:
    case 0x1CF5:
    case 0x1CF6:
        return Konsonant;
    case 0x25CC:
        return Kreis;
    case 0xA0:
    case 0xD7:
    case 0x2010:
    case 0x2011:
    case 0x2012:
    case 0x2013:
    case 0x2014:
        return Platzhalter;
    }
    using enum Silbenrolle;
    switch (zeichen.Art.Rolle()) {
    case Consonant:
    case Consonant_Dead:
    case Consonant_Head_Letter:
    case Consonant_Initial_Postfixed:
        return Konsonant;
    case Consonant_With_Stacker:
        return Stapler;
    case Consonant_Final:
    case Consonant_Medial:
    case Consonant_Subjoined:
    case Consonant_Succeeding_Repha:
        return Mittlerer;
    case Consonant_Preceding_Repha:
        return Reph;
    case Vowel:
    case Vowel_Independent:
        return Vokal;
    case Consonant_Placeholder:
    case Number:
    case Number_Joiner:
    case Brahmi_Joining_Number:
        return Platzhalter;
    case Silbenrolle::Nukta:
    case Tone_Mark:
        // The using enum hides the equal names of this namespace, hence the qualifier.
        return Brahmic::Nukta;
    case Silbenrolle::Virama:
    case Invisible_Stacker:
        return Brahmic::Virama;
    case Non_Joiner:
        return NonJoiner;
    case Silbenrolle::Joiner:
        return Brahmic::Joiner;
    case Consonant_Killer:
    case Pure_Killer:
    case Vowel_Dependent:
        return Vokalzeichen;
    case Bindu:
    case Visarga:
    case Gemination_Mark:
    case Syllable_Modifier:
        return Schlusszeichen;
    case Cantillation_Mark:
        return Betonung;
    case Register_Shifter:
        return Registerzeichen;
    case Avagraha:
        return Symbol;
    default:
        return Sonstiges;
    }
}

size_t Leser::Ende(size_t ab, bool& lose) {
    lose = false;
    Gehe(ab);
    if (Nimm(Menge(Symbol))) {
        Nimm(Menge(Nukta));
        Schluss();
        return Ort();
    }
    bool reph = Nimm(Menge(Reph));
    // Before a consonant, Rest joins Ra and virama by itself. Before a vowel it would not: Ra,
    // virama, vowel would end at ab + 2, whereas the jump here lets the vowel follow and the
    // syllable end at ab + 3.
    if (!reph && Ist(Menge(Ra)) && Ist(Menge(Virama), 1) && Ist(Menge(Vokal, Kreis), 2)) {
        Gehe(ab + 2);
        reph = true;
    }
    if (!reph || Ist(Menge(Konsonant, Ra)))
        reph = Nimm(Menge(Stapler)) || reph;
    if (Nimm(Menge(Konsonant, Ra))) {
        Nimm(Menge(Joiner));
        Zusaetze();
    } else if (Nimm(Menge(Vokal))) {
        Zusaetze();
        const size_t davor = Ort();
        Rest();
        if (Ort() == davor) // before a sign, the joiner belongs to that
            Nimm(Menge(Joiner));
        return Ort();
    } else if (Nimm(Menge(Platzhalter, Kreis))) {
        Zusaetze();
    } else {
        Zusaetze();
        lose = true;
    }
    Rest();
    if (Ort() > ab)
        return Ort();
    // Nothing fitted, as with Sonstiges: one character is passed over, so that the result always
    // lies behind ab.
    lose = false;
    return ab + 1;
}

void Leser::Zusaetze() {
    if (Ist(Menge(NonJoiner)) && Ist(Menge(Registerzeichen), 1))
        Gehe(Ort() + 2);
    else
        Nimm(Menge(Registerzeichen));
    if (Nimm(Menge(Nukta)))
        Nimm(Menge(Nukta));
}

bool Leser::ViramaFolgt() {
    size_t davor = Ort();
    Nimm(Verbinder);
    if (!Nimm(Menge(Virama))) {
        Gehe(davor);
        return false;
    }
    if (Nimm(Menge(Joiner)))
        Nimm(Menge(Nukta));
    return true;
}

bool Leser::VokalFolgt() {
    size_t davor = Ort();
    while (Nimm(Verbinder)) {
    }
    // A closing sign counts here only with a SpaeterVokal behind it; otherwise it is given back
    // for Schluss to read.
    if (!Nimm(Menge(Vokalzeichen)) && !Nimm(Menge(SpaeterVokal)) &&
        !(Nimm(Menge(Schlusszeichen)) && Nimm(Menge(SpaeterVokal)))) {
        Gehe(davor);
        return false;
    }
    Nimm(Menge(Nukta));
    Nimm(Menge(Virama));
    return true;
}

void Leser::Rest() {
    while (true) {
        size_t davor = Ort();
        if (!ViramaFolgt())
            break;
        if (!Nimm(Menge(Konsonant, Ra))) {
            // The virama is given back and read again below, where a non-joiner may follow it.
            // Thus consonant, virama, non-joiner, consonant ends after three characters, and the
            // last consonant begins a syllable of its own.
            Gehe(davor);
            break;
        }
        Nimm(Menge(Joiner));
        Zusaetze();
    }
    Nimm(Menge(Mittlerer));
    if (ViramaFolgt())
        Nimm(Menge(NonJoiner));
    else
        while (VokalFolgt()) {
        }
    Schluss();
}

void Leser::Schluss() {
    size_t davor = Ort();
    Nimm(Verbinder);
    if (Nimm(Menge(Schlusszeichen))) {
        Nimm(Menge(Schlusszeichen));
        Nimm(Menge(NonJoiner));
    } else {
        Gehe(davor);
    }
    while (Nimm(Menge(Betonung))) {
    }
}

} // namespace Tervan::Global::Text::Brahmic
