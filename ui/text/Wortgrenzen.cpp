#include "ui/text/Wortgrenzen.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <algorithm>

namespace Tervan::UI::Controls::Wortgrenzen {
namespace {

constexpr int32_t Fenster = 1025;

int32_t Laenge(std::u16string_view text) { return static_cast<int32_t>(text.size()); }

Zeichenart ArtBei(std::u16string_view text, int32_t ort) {
    auto stelle = static_cast<size_t>(ort);
    return ArtVon(NimmSkalar(text, stelle));
}

/// Behind the character that begins at `ort`, which lies before the end.
int32_t Hinter(std::u16string_view text, int32_t ort, int64_t& schritte) {
    schritte++;
    return ort + static_cast<int32_t>(GraphemLaenge(text, static_cast<size_t>(ort)));
}

/// Nothing joins these two units, whatever stands around them.
bool IstImmerGrenze(char16_t davor, char16_t danach) {
    return davor == u'\n' || ((davor | danach) < 0x300 && davor != u'\r');
}

/// The starts of the last characters before a place. Characters can only be measured forwards, so this
/// begins at the nearest edge that is certain, or where the window does.
class Anfaenge {
public:
    Anfaenge(std::u16string_view text, int32_t ort, int64_t& schritte) {
        int32_t rand = std::max(0, ort - Fenster), i = ort - 1;
        while (i > rand && !IstImmerGrenze(text[i - 1], text[i]))
            i--;
        if (IstImPaar(text, static_cast<size_t>(i)))
            i++;
        for (; i < ort; i = Hinter(text, i, schritte))
            orte_[zahl_++] = i;
    }

    int32_t Zahl() const { return zahl_; }
    int32_t operator[](int32_t i) const { return orte_[i]; }
    int32_t Letzter() const { return orte_[zahl_ - 1]; }

private:
    int32_t orte_[Fenster + 1];
    int32_t zahl_ = 0;
};

/// The start of the run of this kind that ends at `ort`.
int32_t ZurueckSolange(std::u16string_view text, int32_t ort, Zeichenart art, int64_t& schritte) {
    while (ort > 0) {
        Anfaenge davor(text, ort, schritte);
        for (int32_t i = davor.Zahl() - 1; i >= 0; i--) {
            if (ArtBei(text, davor[i]) != art)
                return ort;
            ort = davor[i];
        }
    }
    return ort;
}

int32_t VorSolange(std::u16string_view text, int32_t ort, Zeichenart art, int64_t& schritte) {
    while (ort < Laenge(text) && ArtBei(text, ort) == art)
        ort = Hinter(text, ort, schritte);
    return ort;
}

} // namespace

Zeichenart ArtVon(char32_t c) {
    if (c == U'\n' || c == U'\r')
        return Zeichenart::Zeilenumbruch;
    if (IstWhiteSpace(c))
        return Zeichenart::Leerraum;
    Kategorie kategorie = KategorieVon(c);
    bool imWort = kategorie <= Kategorie::Pc || kategorie == Kategorie::Cf;
    return imWort ? Zeichenart::Wort : Zeichenart::Zeichen;
}

int32_t NaechsteGrenze(std::u16string_view text, int32_t ort) {
    int64_t schritte = 0;
    ort = std::max(ort, 0);
    return ort >= Laenge(text) ? Laenge(text) : Hinter(text, ort, schritte);
}

int32_t VorigeGrenze(std::u16string_view text, int32_t ort, int64_t& schritte) {
    ort = std::min(ort, Laenge(text));
    return ort <= 0 ? 0 : Anfaenge(text, ort, schritte).Letzter();
}

int32_t NaechstesWort(std::u16string_view text, int32_t ort, int64_t& schritte) {
    ort = std::max(ort, 0);
    if (ort >= Laenge(text))
        return Laenge(text);
    Zeichenart art = ArtBei(text, ort);
    if (art == Zeichenart::Zeilenumbruch)
        return Hinter(text, ort, schritte);
    if (art != Zeichenart::Leerraum)
        ort = VorSolange(text, ort, art, schritte);
    return VorSolange(text, ort, Zeichenart::Leerraum, schritte);
}

int32_t VorigesWort(std::u16string_view text, int32_t ort, int64_t& schritte) {
    ort = std::min(ort, Laenge(text));
    int32_t ende = ZurueckSolange(text, ort, Zeichenart::Leerraum, schritte);
    if (ende <= 0)
        return 0;
    int32_t davor = VorigeGrenze(text, ende, schritte);
    Zeichenart art = ArtBei(text, davor);
    if (art == Zeichenart::Zeilenumbruch)
        return ende == ort ? davor : ende;
    return ZurueckSolange(text, ende, art, schritte);
}

Textbereich WortBei(std::u16string_view text, int32_t ort, int64_t& schritte) {
    ort = std::clamp(ort, 0, Laenge(text));
    if (ort < Laenge(text))
        ort = VorigeGrenze(text, ort + 1, schritte);
    if (ort == Laenge(text) || ArtBei(text, ort) == Zeichenart::Zeilenumbruch) {
        if (ort == 0 || ArtVon(text[ort - 1]) == Zeichenart::Zeilenumbruch)
            return {ort, ort}; // an empty line
        ort = VorigeGrenze(text, ort, schritte);
    }
    Zeichenart art = ArtBei(text, ort);
    return {ZurueckSolange(text, ort, art, schritte), VorSolange(text, ort, art, schritte)};
}

} // namespace Tervan::UI::Controls::Wortgrenzen
