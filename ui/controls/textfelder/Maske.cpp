/*
 * Reads a mask pattern into a row of places and edits what is typed into them. A place with Art 0
 * holds a fixed sign; the others take input and are empty while Zeichen is 0. Ziel finds the place
 * for a character and Pruefe decides whether it fits; FuegeEin, Schreibe, Entferne and Ersetze
 * build on these. Insertion and replacement work on a copy that is taken over only on success, so
 * a refused text changes nothing.
 */
#include "ui/controls/textfelder/Maske.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

namespace Tervan::UI::Controls {
namespace {

constexpr std::u16string_view Eingaben = u"09#L?Aa&C";

/// The sign alone, without the number beside it.
std::u16string Waehrungszeichen(const Kultur& kultur) {
    // Takes the sign out of a pattern with n for the number: "n €" becomes "€".
    std::u16string zeichen(kultur.Waehrung);
    std::erase_if(zeichen, [](char16_t c) { return c == u'n' || IstWhiteSpace(c); });
    return zeichen;
}

std::u16string Zeichen(char16_t c, const Kultur& kultur) {
    switch (c) {
    case u'.':
        return std::u16string(kultur.Dezimal);
    case u',':
        return std::u16string(kultur.Gruppe);
    case u'/':
        return kultur.Name.starts_with(u"de") ? u"." : u"/";
    case u'$':
        return Waehrungszeichen(kultur);
    default:
        return {c};
    }
}

} // namespace

std::optional<Maske> Maske::Lies(std::u16string_view text, const Kultur& kultur, const Regeln& regeln) {
    Maske maske(regeln);
    Schreibung form = Schreibung::WieGetippt;
    for (size_t i = 0; i < text.size(); i++) {
        const char16_t c = text[i];
        if (c == u'\\') {
            // A backslash with nothing behind it makes the whole mask invalid; otherwise the next
            // character is fixed, even if it is a mask sign like 0.
            if (++i == text.size())
                return {};
            maske.stellen_.push_back({0, text[i]});
        } else if (c == u'<' || c == u'>' || c == u'|') {
            // These take up no place and hold until the next of them: ">L<L" has two places, the
            // first in capitals, the second in small letters.
            form = c == u'<' ? Schreibung::Klein : c == u'>' ? Schreibung::Gross : Schreibung::WieGetippt;
        } else if (Eingaben.find(c) != Eingaben.npos) {
            maske.stellen_.push_back({c, 0, form});
        } else {
            // Separators and currency signs of a culture can be longer than one character, and
            // each character gets a place of its own.
            for (char16_t zeichen : Zeichen(c, kultur))
                maske.stellen_.push_back({0, zeichen});
        }
    }
    // A mask without any place for input is refused, and so is an empty one.
    return maske.Eingabestelle(0) < 0 ? std::nullopt : std::optional(std::move(maske));
}

bool Maske::IstEingabezeichen(char16_t c) {
    const Kategorie art = KategorieVon(c);
    // A place holds one UTF-16 unit, so halves of surrogate pairs are refused along with control
    // and unassigned characters.
    return art != Kategorie::Cc && art != Kategorie::Cs && art != Kategorie::Cn;
}

int32_t Maske::Eingabestelle(int32_t ab) const {
    for (int32_t i = std::max(ab, 0); i < Laenge(); i++)
        if (stellen_[size_t(i)].Art)
            return i;
    return -1;
}

std::u16string Maske::Text(int32_t von, int32_t laenge, Teile teile) const {
    std::u16string text;
    // Counted from von as given, even if negative: -2 with length 5 reads places 0 to 2.
    const int32_t bis = std::min(Laenge(), von + std::max(laenge, 0));
    size_t ende = 0; // empty places behind the last sign are left out
    for (int32_t i = std::max(von, 0); i < bis; i++) {
        const Stelle& stelle = stellen_[size_t(i)];
        if (!stelle.Art && !(teile & MitMaske))
            continue;
        if (stelle.Zeichen) {
            text += stelle.Zeichen;
        } else if (teile & MitPlatzhaltern) {
            text += Regel.Platzhalter;
        } else {
            // A space keeps later signs in their column but does not move ende: 1, empty, 2, empty
            // gives "1 2".
            text += u' ';
            continue;
        }
        ende = text.size();
    }
    text.resize(ende);
    return text;
}

// Changes -------------------------------------------------------------------------------------------

Maskenhinweis Maske::Pruefe(char16_t c, const Stelle& stelle) const {
    using enum Maskenhinweis;
    // The order matters, as the first rule broken decides the hint; these three come before what
    // the place itself asks for.
    if (!IstEingabezeichen(c))
        return ZeichenUngueltig;
    if (Regel.NurAscii && c > 126)
        return NurAscii;
    if (c == Regel.Platzhalter && !Regel.PlatzhalterErlaubt)
        return PlatzhalterUngueltig;
    const bool ziffer = IstZiffer(c), buchstabe = IstBuchstabe(c), leer = c == u' ';
    switch (stelle.Art) {
    case u'0':
        return ziffer ? Erfolg : ZifferErwartet;
    case u'9':
        return ziffer || leer ? Erfolg : ZifferErwartet;
    case u'#':
        return ziffer || leer || c == u'+' || c == u'-' ? Erfolg : VorzeichenOderZifferErwartet;
    case u'L':
        return buchstabe ? Erfolg : BuchstabeErwartet;
    case u'?':
        return buchstabe || leer ? Erfolg : BuchstabeErwartet;
    case u'A':
        return buchstabe || ziffer ? Erfolg : BuchstabeOderZifferErwartet;
    case u'a':
        return buchstabe || ziffer || leer ? Erfolg : BuchstabeOderZifferErwartet;
    default:
        return Erfolg;
    }
}

void Maske::Setze(int32_t ort, char16_t zeichen) {
    Stelle& stelle = stellen_[size_t(ort)];
    // The case belongs to the place, so a character that moves to another place is converted
    // again.
    stelle.Zeichen = stelle.Form == Schreibung::Gross   ? NachGross(zeichen)
                     : stelle.Form == Schreibung::Klein ? NachKlein(zeichen)
                                                        : zeichen;
}

bool Maske::Leert(char16_t c) const {
    return (c == Regel.Platzhalter && Regel.PlatzhalterLeert) || (c == u' ' && Regel.LeerzeichenLeert);
}

Maske::Ergebnis Maske::Ziel(char16_t zeichen, int32_t ort, bool& uebersprungen) const {
    if (ort < 0)
        return {Maskenhinweis::OrtAusserhalb, ort};
    // Typing the fixed sign that stands at the caret just steps over it. In "00-00" a "-" at 2
    // stays at 2, while a 5 there goes on to place 3.
    uebersprungen = ort < Laenge() && !stellen_[size_t(ort)].Art && Regel.Ueberspringe &&
                    stellen_[size_t(ort)].Zeichen == zeichen;
    if (uebersprungen)
        return {Maskenhinweis::Erfolg, ort};
    const int32_t ziel = Eingabestelle(ort);
    if (ziel < 0)
        return {Maskenhinweis::KeinPlatz, Laenge()};
    // A sign that empties a place is not checked against it, so it works on a place for digits
    // too.
    return {Leert(zeichen) ? Maskenhinweis::Erfolg : Pruefe(zeichen, stellen_[size_t(ziel)]), ziel};
}

/// Makes room at a place: what stands there moves on, up to the next empty place.
Maskenhinweis Maske::Schiebe(int32_t ort) {
    char16_t zeichen = std::exchange(stellen_[size_t(ort)].Zeichen, u'\0');
    // Each character pushes out the next until an empty place takes the last one. On failure some
    // have already moved, so the caller has to work on a copy.
    while (zeichen) {
        ort = Eingabestelle(ort + 1);
        if (ort < 0)
            return Maskenhinweis::KeinPlatz;
        if (const auto hinweis = Pruefe(zeichen, stellen_[size_t(ort)]); hinweis != Maskenhinweis::Erfolg)
            return hinweis;
        const char16_t naechstes = stellen_[size_t(ort)].Zeichen;
        Setze(ort, zeichen);
        zeichen = naechstes;
    }
    return Maskenhinweis::Erfolg;
}

void Maske::Leere() {
    for (Stelle& stelle : stellen_)
        if (stelle.Art)
            stelle.Zeichen = 0;
}

Maske::Ergebnis Maske::FuegeEin(std::u16string_view text, int32_t ort) {
    Maske neue = *this;
    Ergebnis ergebnis{Maskenhinweis::Erfolg, ort};
    for (char16_t zeichen : text) {
        bool uebersprungen = false;
        ergebnis = neue.Ziel(zeichen, ort, uebersprungen);
        if (!ergebnis)
            return ergebnis;
        ort = ergebnis.Ort + 1;
        if (uebersprungen)
            continue;
        // Room is made for an emptying sign as well, which then leaves a gap.
        if (const auto hinweis = neue.Schiebe(ergebnis.Ort); hinweis != Maskenhinweis::Erfolg)
            return {hinweis, ergebnis.Ort};
        if (!Leert(zeichen))
            neue.Setze(ergebnis.Ort, zeichen);
    }
    *this = std::move(neue);
    return ergebnis;
}

Maske::Ergebnis Maske::Schreibe(char16_t zeichen, int32_t ort) {
    bool uebersprungen = false;
    const Ergebnis ergebnis = Ziel(zeichen, ort, uebersprungen);
    if (ergebnis && !uebersprungen) {
        // Unlike FuegeEin this overwrites one place and moves nothing.
        stellen_[size_t(ergebnis.Ort)].Zeichen = 0;
        if (!Leert(zeichen))
            Setze(ergebnis.Ort, zeichen);
    }
    return ergebnis;
}

Maske::Ergebnis Maske::Entferne(int32_t von, int32_t bis) {
    // bis is itself removed, so it has to be a valid place.
    if (von < 0 || bis >= Laenge())
        return {Maskenhinweis::OrtAusserhalb, von < 0 ? von : bis};
    // This happens in the mask itself and remains even if the rest cannot move up.
    for (int32_t i = von; i <= bis; i++)
        if (stellen_[size_t(i)].Art)
            stellen_[size_t(i)].Zeichen = 0;
    Maske neue = *this;
    int32_t ziel = Eingabestelle(von);
    // Source and target advance together over the input places. Removing the first of 1, 2, 3 in
    // "000" moves 2 to place 0 and 3 to place 1, and leaves place 2 empty.
    for (int32_t i = Eingabestelle(bis + 1); i >= 0;
         i = Eingabestelle(i + 1), ziel = Eingabestelle(ziel + 1)) {
        const char16_t zeichen = std::exchange(neue.stellen_[size_t(i)].Zeichen, u'\0');
        // One misfit stops the whole move: in "0L" the letter cannot follow a removed digit. The
        // removal still counts as a success.
        if (zeichen && Pruefe(zeichen, stellen_[size_t(ziel)]) != Maskenhinweis::Erfolg)
            return {Maskenhinweis::Erfolg, von}; // they stay where they are
        neue.stellen_[size_t(ziel)].Zeichen = 0;
        if (zeichen)
            neue.Setze(ziel, zeichen);
    }
    *this = std::move(neue);
    return {Maskenhinweis::Erfolg, von};
}

Maske::Ergebnis Maske::Ersetze(std::u16string_view text, int32_t von, int32_t bis) {
    // Both steps share this copy, so if the new text is refused, the removed characters are still
    // there.
    Maske neue = *this;
    if (const Ergebnis ergebnis = neue.Entferne(von, bis); !ergebnis)
        return ergebnis;
    const Ergebnis ergebnis = neue.FuegeEin(text, von);
    if (ergebnis)
        *this = std::move(neue);
    return ergebnis;
}

} // namespace Tervan::UI::Controls
