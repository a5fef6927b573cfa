/*
 * Checks the syntax of path data such as "M0,0 L1,1 Z" and tells the first fault with its offset;
 * it builds no geometry. Gang moves pos_ forward through an optional fill rule and then command by
 * command, with WerteVon giving the kinds of values each one takes. A step that fails fills Fehler
 * and returns false, which every caller passes on. An empty text is valid, as nothing in it can
 * fail.
 */
#include "larix/dokument/PfadPruefer.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxZeichen = 1'000'000;

/// The values that a command takes, "z" for a number and "f" for a flag; null if there is no such command.
const char* WerteVon(char16_t befehl) {
    // Clears the bit in which lower and upper ASCII letters differ, so relative and absolute
    // commands take the same values.
    switch (befehl & ~0x20) {
    case u'A':
        return "zzzffzz";
    case u'C':
        return "zzzzzz";
    case u'Q':
    case u'S':
        return "zzzz";
    case u'L':
    case u'M':
    case u'T':
        return "zz";
    case u'H':
    case u'V':
        return "z";
    case u'Z':
        return "";
    default:
        return nullptr;
    }
}

/// Every step answers whether it succeeded; the first that doesn't has told why.
class Gang {
public:
    explicit Gang(std::u16string_view text) : text_(text) {}

    bool Pruefe();
    Textfehler Fehler;

private:
    bool PruefeFuellregel();
    bool PruefeBefehl();
    bool PruefeWerte(const char* arten);
    bool PruefeZahl();
    bool PruefeTrenner();

    bool Steht(std::u16string_view zeichen) const {
        return pos_ < text_.size() && zeichen.find(text_[pos_]) != zeichen.npos;
    }
    // The new pos_ is at least 1 and so counts as true.
    bool Nimm(std::u16string_view zeichen) { return Steht(zeichen) && ++pos_; }
    bool StehtZahl() const { return Steht(u"0123456789+-."); }
    size_t NimmZiffern();
    void UeberspringeLeerraum();
    bool Scheitere(size_t stelle, std::u16string text) {
        Fehler = {stelle, std::move(text)};
        return false;
    }

    std::u16string_view text_;
    size_t pos_ = 0;
    // Z needs an open figure, so "M0,0ZZ" fails at the second Z. After Z any command may follow
    // and opens a figure again; only the very first must be M.
    enum { Keine, Offen, Geschlossen } figur_ = Keine;
};

bool Gang::Pruefe() {
    if (text_.size() > MaxZeichen)
        return Scheitere(0,
                         Formatiere(u"Pfad zu lang ({0} Zeichen, erlaubt {1}).", text_.size(), MaxZeichen));
    if (!PruefeFuellregel())
        return false;
    while (pos_ < text_.size()) {
        if (!PruefeBefehl())
            return false;
    }
    return true;
}

bool Gang::PruefeFuellregel() {
    UeberspringeLeerraum();
    if (!Nimm(u"Ff"))
        return true;
    UeberspringeLeerraum();
    if (!Nimm(u"01"))
        return Scheitere(pos_, u"Nach F muss 0 oder 1 stehen.");
    UeberspringeLeerraum();
    return true;
}

bool Gang::PruefeBefehl() {
    std::u16string_view befehl = text_.substr(pos_, IstImPaar(text_, pos_ + 1) ? 2 : 1);
    if ((befehl[0] & ~0x20) < u'A' || (befehl[0] & ~0x20) > u'Z')
        return Scheitere(pos_, Formatiere(u"Befehl erwartet, nicht „{0}“.", befehl));
    pos_++;
    UeberspringeLeerraum();

    const char* werte = WerteVon(befehl[0]);
    if (!werte)
        return Scheitere(pos_, Formatiere(u"Unbekannter Befehl „{0}“.", befehl));
    if (!*werte) {
        if (figur_ != Offen)
            return Scheitere(pos_, u"Z ohne offene Teilfigur.");
        figur_ = Geschlossen;
        return true;
    }
    if (figur_ == Keine && befehl != u"M" && befehl != u"m")
        return Scheitere(pos_, u"Der Pfad muss mit M beginnen.");
    figur_ = Offen;
    // Values may repeat without their letter: "L1,1 2,2" takes two rounds. A round once begun must
    // be complete, so "L1 2 3" fails for want of a fourth number.
    do {
        if (!PruefeWerte(werte))
            return false;
    } while (StehtZahl());
    return true;
}

bool Gang::PruefeWerte(const char* arten) {
    for (; *arten; arten++) {
        // A flag is a single character and needs no separator: in "A5 5 0 0110 10" the "0110"
        // gives the flags 0 and 1 and then the number 10. Scheitere returns false, so it can set
        // the fault within the condition.
        if (*arten == 'z' ? !PruefeZahl()
                          : !Nimm(u"01") && !Scheitere(pos_, u"Bogenflagge 0 oder 1 erwartet."))
            return false;
        if (!PruefeTrenner())
            return false;
    }
    return true;
}

bool Gang::PruefeZahl() {
    size_t anfang = pos_;
    Nimm(u"+-");
    size_t ziffern = NimmZiffern();
    if (Nimm(u"."))
        ziffern += NimmZiffern();
    // One digit on either side of the point is enough: "5." and ".5" are numbers, "." is not. A
    // second point starts a new number, so "1.5.5" reads as 1.5 and .5.
    if (!ziffern)
        return Scheitere(anfang, u"Zahl erwartet.");
    // Without digits behind it, an "e" is no exponent.
    size_t mantisse = pos_;
    if (Nimm(u"eE")) {
        Nimm(u"+-");
        if (!NimmZiffern())
            pos_ = mantisse;
    }
    // Gets only what was scanned above. Whoever widens the scan must make sure that LiesZahl takes
    // the new form, as *zahl is read without a test.
    auto zahl = LiesZahl(text_.substr(anfang, pos_ - anfang), Kultur::Invariant());
    return std::isfinite(*zahl) || Scheitere(anfang, u"Zahl ausserhalb des Bereichs.");
}

bool Gang::PruefeTrenner() {
    UeberspringeLeerraum();
    if (!Nimm(u","))
        return true;
    UeberspringeLeerraum();
    // A comma promises another value even behind a full round: "L1,1,2,2" goes on, while "L1,1,Z"
    // fails at the Z.
    return StehtZahl() || Scheitere(pos_, u"Nach dem Komma fehlt eine Zahl.");
}

size_t Gang::NimmZiffern() {
    size_t anfang = pos_;
    while (Steht(u"0123456789"))
        pos_++;
    return pos_ - anfang;
}

void Gang::UeberspringeLeerraum() {
    while (Steht(u" \t\n\f\r"))
        pos_++;
}

} // namespace

std::optional<Textfehler> PfadPruefer::Pruefe(std::u16string_view text) {
    Gang gang(text);
    return gang.Pruefe() ? std::nullopt : std::optional(std::move(gang.Fehler));
}

} // namespace Tervan::UI::Larix
