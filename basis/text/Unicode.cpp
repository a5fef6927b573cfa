/*
 * Looks up properties of characters in tables and finds where a grapheme cluster ends.
 * GraphemLaengeNachRegeln reads scalar values from the start of a cluster and asks Graphemregeln
 * about each next one: first Haengt, which only looks at the state, then Nimm, which takes the
 * character into it.
 */
#include "basis/text/Unicode.h"

#include "basis/text/Text.h"
#include "basis/text/Unicodedaten.h"

namespace Tervan {

// The low five bits hold the category, enough for its 30 values; the bit above them is
// White_Space.
Kategorie KategorieVon(char32_t c) { return static_cast<Kategorie>(Merkmale[c] & 31); }

bool IstWhiteSpace(char32_t c) { return Merkmale[c] & 32; }

char32_t NachGross(char32_t c) {
    if (c < 0x80)
        return c - (c >= U'a' && c <= U'z' ? 32 : 0);
    // The tables give a distance to add, not the character itself: ÿ is U+00FF and its upper case
    // U+0178, so the distance is 0x79. Characters without another case need a distance of 0.
    return c + schreibwege[Schreibungen[c]].gross;
}

char32_t NachKlein(char32_t c) {
    if (c < 0x80)
        return c + (c >= U'A' && c <= U'Z' ? 32 : 0);
    return c + schreibwege[Schreibungen[c]].klein;
}

namespace {

/// What the rules must remember of the cluster's characters so far.
class Graphemregeln {
public:
    explicit Graphemregeln(Graphem erstes) { Nimm(erstes); }

    bool Haengt(Graphem naechstes) const {
        using enum Graphem;
        // The order of the tests matters: CR is a control too, so LF has to be let through before
        // controls cut on both sides.
        if (letztes_ == CR)
            return naechstes == LF;
        if (IstSteuerung(letztes_) || IstSteuerung(naechstes))
            return false;
        if (letztes_ == Vorsatz)
            return true;
        switch (naechstes) {
        case Anhang:
        case Trenner:
        case Virama:
        case Verbinder:
        case Beizeichen:
            return true;
        case L:
        case LV:
        case LVT:
            return letztes_ == L;
        case V:
            return letztes_ == L || letztes_ == V || letztes_ == LV;
        case T:
            return letztes_ == V || letztes_ == T || letztes_ == LV || letztes_ == LVT;
        case Flagge:
            return halbeFlagge_;
        case Bild:
            return bild_ && letztes_ == Verbinder;
        case Konsonant:
            return silbe_ == Silbe::Verbunden;
        default:
            return false;
        }
    }

    void Nimm(Graphem g) {
        using enum Graphem;
        // Flags pair off: of four indicators the second hangs and clears this, so the third starts
        // a new cluster.
        halbeFlagge_ = g == Flagge && !halbeFlagge_;
        // Reads letztes_ as it was before this character, so letztes_ may be set only at the end.
        // After a joiner only another picture keeps this true; two joiners in a row break the
        // chain.
        bild_ = g == Bild || (bild_ && letztes_ != Verbinder &&
                              (g == Anhang || g == Trenner || g == Virama || g == Verbinder));
        if (g == Konsonant)
            silbe_ = Silbe::Konsonant;
        else if (g == Virama && silbe_ != Silbe::Keine)
            silbe_ = Silbe::Verbunden;
        else if (g != Anhang && g != Verbinder)
            silbe_ = Silbe::Keine;
        letztes_ = g;
    }

private:
    static bool IstSteuerung(Graphem g) {
        return g == Graphem::Steuerung || g == Graphem::CR || g == Graphem::LF;
    }

    enum class Silbe : uint8_t { Keine, Konsonant, Verbunden };

    Graphem letztes_ = Graphem::Sonst;
    bool halbeFlagge_ = false;   // one regional indicator that waits for its second
    bool bild_ = false;          // a picture and nothing but its attachments since
    Silbe silbe_ = Silbe::Keine; // an Indic consonant, and whether a virama ties the next one to it
};

} // namespace

size_t GraphemLaengeNachRegeln(std::u16string_view text, size_t ort) {
    size_t ende = ort;
    Graphemregeln regeln{static_cast<Graphem>(Grapheme[NimmSkalar(text, ende)])};
    while (ende < text.size()) {
        size_t weiter = ende;
        auto naechstes = static_cast<Graphem>(Grapheme[NimmSkalar(text, weiter)]);
        if (!regeln.Haengt(naechstes))
            break;
        regeln.Nimm(naechstes);
        // Moves only once the character is accepted, so the one that breaks off stays outside the
        // length.
        ende = weiter;
    }
    return ende - ort;
}

} // namespace Tervan
