#include "ui/text/TextPuffer.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <algorithm>

namespace Tervan::UI::Controls {

std::u16string_view TextPuffer::Teil(int32_t von, int32_t bis, Zeichenfeld& ablage) const {
    von = std::clamp(von, 0, Laenge());
    return text_.Teil(von, std::clamp(bis, von, Laenge()), ablage);
}

void TextPuffer::Waehle(int32_t anker, int32_t caret) {
    anker_ = Ausgerichtet(anker);
    caret_ = Ausgerichtet(caret);
    protokoll_.Unterbrich();
}

// Places --------------------------------------------------------------------

/// Searches in the text around a place, and in twice as much while more of it could change the answer.
template <typename Suche>
Textbereich TextPuffer::ImUmkreis(int32_t ort, Suche suche) const {
    constexpr int32_t Rand = Wortgrenzen::Reichweite;
    ort = std::clamp(ort, 0, Laenge());
    Zeichenfeld ablage;
    for (int32_t weite = 2 * Rand;; weite *= 2) {
        int32_t ab = std::max(0, ort - weite), bis = std::min(Laenge(), ort + weite);
        Textbereich fund = suche(text_.Teil(ab, bis, ablage), ort - ab);
        fund = {fund.Anfang + ab, fund.Ende + ab};
        if ((ab == 0 || fund.Anfang >= ab + Rand) && (bis == Laenge() || fund.Ende <= bis - Rand))
            return fund;
    }
}

int32_t TextPuffer::NaechsteGrenze(int32_t ort) const {
    return ImUmkreis(ort,
                     [](std::u16string_view text, int32_t i) {
                         return Textbereich{i, Wortgrenzen::NaechsteGrenze(text, i)};
                     })
        .Ende;
}

int32_t TextPuffer::VorigeGrenze(int32_t ort) const {
    return ImUmkreis(ort,
                     [this](std::u16string_view text, int32_t i) {
                         return Textbereich{Wortgrenzen::VorigeGrenze(text, i, graphemschritte_), i};
                     })
        .Anfang;
}

int32_t TextPuffer::NaechstesWort(int32_t ort) const {
    return ImUmkreis(ort,
                     [this](std::u16string_view text, int32_t i) {
                         return Textbereich{i, Wortgrenzen::NaechstesWort(text, i, graphemschritte_)};
                     })
        .Ende;
}

int32_t TextPuffer::VorigesWort(int32_t ort) const {
    return ImUmkreis(ort,
                     [this](std::u16string_view text, int32_t i) {
                         return Textbereich{Wortgrenzen::VorigesWort(text, i, graphemschritte_), i};
                     })
        .Anfang;
}

Textbereich TextPuffer::WortBei(int32_t ort) const {
    return ImUmkreis(ort, [this](std::u16string_view text, int32_t i) {
        return Wortgrenzen::WortBei(text, i, graphemschritte_);
    });
}

int32_t TextPuffer::ZeilenAnfang(int32_t ort) const {
    ort = std::clamp(ort, 0, Laenge());
    while (ort > 0) {
        std::u16string_view stueck = text_.StueckVor(ort);
        size_t umbruch = stueck.find_last_of(u"\r\n");
        if (umbruch != stueck.npos)
            return ort - static_cast<int32_t>(stueck.size() - umbruch) + 1;
        ort -= static_cast<int32_t>(stueck.size());
    }
    return 0;
}

int32_t TextPuffer::ZeilenEnde(int32_t ort) const {
    ort = std::clamp(ort, 0, Laenge());
    while (ort < Laenge()) {
        std::u16string_view stueck = text_.StueckAb(ort);
        size_t umbruch = stueck.find_first_of(u"\r\n");
        if (umbruch != stueck.npos)
            return ort + static_cast<int32_t>(umbruch);
        ort += static_cast<int32_t>(stueck.size());
    }
    return ort;
}

int32_t TextPuffer::Ausgerichtet(int32_t ort) const {
    ort = std::clamp(ort, 0, Laenge());
    bool imPaar = ort > 0 && ort < Laenge() && IstTiefeHaelfte(text_[ort]) && IstHoheHaelfte(text_[ort - 1]);
    return ort - imPaar;
}

// Changes -------------------------------------------------------------------

void TextPuffer::SetzeText(std::u16string_view text) {
    protokoll_.Leere();
    anker_ = caret_ = 0;
    Tausche(0, Laenge(), Kuerze(text, HoechsteLaenge));
}

bool TextPuffer::ErsetzeTeil(int32_t von, int32_t bis, std::u16string_view text, AenderungsArt art) {
    von = Ausgerichtet(von);
    bis = std::max(von, Ausgerichtet(bis));
    text = Passend(text, bis - von);
    if (text.empty() && von == bis)
        return false;
    Aendere(von, bis, text, art, false);
    return true;
}

int32_t TextPuffer::ErsetzeOhneProtokoll(int32_t von, int32_t bis, std::u16string_view text,
                                         Schrittlauf lauf) {
    von = Ausgerichtet(von);
    bis = std::max(von, Ausgerichtet(bis));
    Zeichenfeld neu(Passend(text, bis - von));
    protokoll_.Uebergehe(lauf);
    Tausche(von, bis, neu);
    anker_ = caret_ = von + static_cast<int32_t>(neu.size());
    return static_cast<int32_t>(neu.size());
}

bool TextPuffer::LoescheRueckwaerts(bool wort) {
    if (HatAuswahl())
        return Ersetze({}, AenderungsArt::Ersetzen);
    int32_t ziel = wort ? VorigesWort(caret_) : VorigeGrenze(caret_);
    if (ziel == caret_)
        return false;
    Aendere(ziel, caret_, {}, AenderungsArt::Loeschen, true);
    return true;
}

bool TextPuffer::LoescheVorwaerts(bool wort) {
    if (HatAuswahl())
        return Ersetze({}, AenderungsArt::Ersetzen);
    int32_t ziel = wort ? NaechstesWort(caret_) : NaechsteGrenze(caret_);
    if (ziel == caret_)
        return false;
    Aendere(caret_, ziel, {}, AenderungsArt::Loeschen, false);
    return true;
}

std::u16string_view TextPuffer::Passend(std::u16string_view text, int32_t ersetzt) const {
    int32_t grenze = hoechstens_ > 0 ? hoechstens_ : HoechsteLaenge;
    auto raum = static_cast<size_t>(std::max(0, grenze - (Laenge() - ersetzt)));
    if (text.size() <= raum)
        return text;
    size_t ende = 0;
    for (size_t i = 0; i <= raum; i += GraphemLaenge(text, i))
        ende = i;
    return text.substr(0, ende);
}

void TextPuffer::Aendere(int32_t von, int32_t bis, std::u16string_view neu, AenderungsArt art,
                         bool rueckwaerts) {
    Zeichenfeld kopie(neu); // the new text may be a part of the old one
    if (protokoll_.Grenze() > 0)
        protokoll_.Merke({von, anker_, caret_, art, rueckwaerts}, text_.Kopie(von, bis), kopie);
    Tausche(von, bis, kopie);
    // Who heard of the change may have made another one.
    anker_ = caret_ = Ausgerichtet(von + static_cast<int32_t>(kopie.size()));
}

void TextPuffer::Tausche(int32_t von, int32_t bis, std::u16string_view neu) {
    if (Davor)
        Davor(von, bis, neu);
    text_.Tausche(von, bis, neu);
    version_++;
    anker_ = Ausgerichtet(anker_);
    caret_ = Ausgerichtet(caret_);
    Geaendert(von, bis - von, static_cast<int32_t>(neu.size()));
}

// Undo ----------------------------------------------------------------------

// Places in the log can be stale after changes that it doesn't know.

bool TextPuffer::Rueckgaengig() {
    const Textschritt* schritt = protokoll_.Zurueck();
    if (!schritt)
        return false;
    int32_t anker = schritt->AnkerVorher, caret = schritt->CaretVorher;
    int32_t von = Ausgerichtet(schritt->Start);
    int32_t bis = von + static_cast<int32_t>(schritt->Eingefuegt().size());
    Tausche(von, std::min(bis, Laenge()), schritt->Entfernt());
    anker_ = Ausgerichtet(anker);
    caret_ = Ausgerichtet(caret);
    return true;
}

bool TextPuffer::Wiederholen() {
    const Textschritt* schritt = protokoll_.Vor();
    if (!schritt)
        return false;
    Zeichenfeld neu(schritt->Eingefuegt());
    int32_t von = Ausgerichtet(schritt->Start), bis = von + schritt->EntferntLaenge;
    Tausche(von, std::min(bis, Laenge()), neu);
    anker_ = caret_ = Ausgerichtet(von + static_cast<int32_t>(neu.size()));
    return true;
}

} // namespace Tervan::UI::Controls
