#pragma once

#include "global/sprachen/Wortliste.h"
#include "global/sprachen/Zeichenmenge.h"

namespace Tervan::Global::Sprachen {

/// How far something reaches in a line: to behind its closing mark, or to the line's end when that is
/// missing.
struct Reichweite {
    size_t Ende;
    bool Zu;
};

/// Scanning that several languages share. All of it stays within the line.
class Lexerhilfe {
public:
    /// To behind the next `schluss`.
    static Reichweite BisEnde(std::u16string_view zeile, size_t ab, std::u16string_view schluss,
                              GrossKlein schreibung = GrossKlein::Zaehlt);
    /// To behind the next `zeichen` without a backslash.
    static Reichweite StringEnde(std::u16string_view zeile, size_t ab, char16_t zeichen);
    /// Whether the line ends with a backslash that nothing in front of it, from `ab` on, takes for itself.
    static bool EndetMitFlucht(std::u16string_view zeile, size_t ab, char16_t flucht = u'\\');
    /// The end of a number, with any of the characters in `endungen` behind it.
    static size_t Zahl(std::u16string_view zeile, size_t ab, std::u16string_view endungen = u"");
    /// Whether `zeichen` is the next thing behind optional space.
    static bool Folgt(std::u16string_view zeile, size_t ab, char16_t zeichen) {
        ab = Laufende(zeile, ab, Zeichen::Leerraum);
        return ab < zeile.size() && zeile[ab] == zeichen;
    }
};

/// Goes through a line from left to right and appends sections.
class Zeilenleser {
public:
    Zeilenleser(std::u16string_view zeile, std::vector<CodeAbschnitt>& abschnitte)
        : zeile_(zeile), abschnitte_(abschnitte) {}

    std::u16string_view Zeile() const { return zeile_; }
    size_t Ort() const { return ort_; }
    bool AmEnde() const { return ort_ == zeile_.size(); }
    /// The character so many places ahead; 0 behind the end.
    char16_t operator[](size_t weiter) const {
        return ort_ + weiter < zeile_.size() ? zeile_[ort_ + weiter] : u'\0';
    }
    bool Steht(std::u16string_view text) const { return zeile_.substr(ort_).starts_with(text); }

    /// Passes over space; false at the end.
    bool Weiter() {
        ort_ = Laufende(zeile_, ort_, Zeichen::Leerraum);
        return !AmEnde();
    }
    /// Goes on without a section.
    void Lasse(size_t zeichen = 1) { ort_ = std::min(ort_ + zeichen, zeile_.size()); }

    /// Appends a section from here to `ende` and goes there.
    void Nimm(CodeArt art, size_t ende) {
        if (ende > ort_)
            abschnitte_.push_back({static_cast<int32_t>(ort_), static_cast<int32_t>(ende - ort_), art});
        ort_ = ende;
    }
    /// The same; answers whether it closed on this line.
    bool Nimm(CodeArt art, Reichweite reichweite) {
        Nimm(art, reichweite.Ende);
        return reichweite.Zu;
    }
    void NimmRest(CodeArt art) { Nimm(art, zeile_.size()); }
    /// One character, a surrogate pair as a whole.
    void NimmZeichen(CodeArt art) { Nimm(art, ort_ + (IstImPaar(zeile_, ort_ + 1) ? 2 : 1)); }
    /// A word of these characters, coloured by the list, else as a call or a name. The first character counts
    /// as one of them.
    CodeArt NimmWort(const Wortliste& liste, int zeichen) {
        size_t ende = Laufende(zeile_, ort_ + 1, zeichen);
        CodeArt art = liste.Art(zeile_.substr(ort_, ende - ort_));
        if (art == CodeArt::Text)
            art = Lexerhilfe::Folgt(zeile_, ende, u'(') ? CodeArt::Funktion : CodeArt::Bezeichner;
        Nimm(art, ende);
        return art;
    }
    /// One arithmetic sign and those behind it, up to a slash that begins a comment or, with `jeder`, any
    /// slash.
    void NimmRechenzeichen(bool jeder);

private:
    std::u16string_view zeile_;
    std::vector<CodeAbschnitt>& abschnitte_;
    size_t ort_ = 0;
};

} // namespace Tervan::Global::Sprachen
