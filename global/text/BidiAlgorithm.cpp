#include "global/text/BidiAlgorithm.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace Tervan::Global::Text {

using enum BidiClass;

namespace {

constexpr int HoechsteEbene = 125;
constexpr size_t OffeneKlammern = 63;

/// A set of classes, for quick tests.
template <typename... K>
constexpr uint32_t Menge(K... klassen) {
    return (0u | ... | (1u << int(klassen)));
}
constexpr bool In(uint32_t menge, BidiClass klasse) { return menge >> int(klasse) & 1; }

constexpr uint32_t Isolate = Menge(LRI, RLI, FSI);
constexpr uint32_t Einbettungen = Menge(LRE, LRO, RLE, RLO);
/// Without a part in the order of the others.
constexpr uint32_t Entfernt = Einbettungen | Menge(PDF, BN);
constexpr uint32_t Neutral = Isolate | Menge(PDI, B, S, WS, ON);
/// A left-to-right paragraph without any of these stays on level 0 throughout.
constexpr uint32_t Bewegend = Isolate | Einbettungen | Menge(R, AL, AN);

constexpr BidiClass Richtung(int ebene) { return ebene & 1 ? R : L; }
/// For neutrals and brackets numbers count as right-to-left.
constexpr BidiClass Starke(BidiClass klasse) {
    return klasse == L ? L : In(Menge(R, EN, AN), klasse) ? R : ON;
}

/// The level that the first character with a direction gives; those in isolates don't count.
template <typename T, typename F>
int ErsteStarke(const T& text, F&& klasseVon) {
    int tiefe = 0;
    for (auto zeichen : text) {
        BidiClass klasse = klasseVon(zeichen);
        if (In(Isolate, klasse))
            tiefe++;
        else if (klasse == PDI)
            tiefe -= tiefe > 0;
        else if (tiefe == 0 && In(Menge(L, R, AL), klasse))
            return klasse != L;
    }
    return 0;
}

} // namespace

// Levels -------------------------------------------------------------------------------

int BidiLevels::Resolve(std::u32string_view text, std::span<const Zeichenart> arten, int direction) {
    auto klasseVon = [](Zeichenart art) { return art.Richtung(); };
    text_ = text;
    arten_ = arten;
    absatz_ = direction == 0 || direction == 1 ? direction : ErsteStarke(arten, klasseVon);
    uint32_t vorhanden = 0;
    for (auto art : arten)
        vorhanden |= Menge(art.Richtung());
    ebenen_.assign(arten.size(), static_cast<uint8_t>(absatz_));
    if (absatz_ == 0 && !(vorhanden & Bewegend))
        return 0;

    klassen_.resize(arten.size());
    std::transform(arten.begin(), arten.end(), klassen_.begin(), klasseVon);
    if (vorhanden & Isolate)
        FindeIsolate();
    BestimmeEinbettung();
    FindeLaeufe();
    LoeseFolgen();
    SetzeEnden();
    return absatz_;
}

/// Pairs isolates with their ends. An isolate that takes its direction from its first strong
/// character becomes one with that direction.
void BidiLevels::FindeIsolate() {
    int laenge = static_cast<int>(klassen_.size());
    isolatende_.assign(klassen_.size(), -1);
    stapel_.clear();
    for (int i = 0; i < laenge; i++) {
        auto klasse = klassen_[i];
        if (In(Isolate, klasse)) {
            isolatende_[i] = laenge;
            stapel_.push_back(i);
        } else if (klasse == B) {
            stapel_.clear();
        } else if (!stapel_.empty() && klasse == PDI) {
            isolatende_[stapel_.back()] = i;
            stapel_.pop_back();
        } else if (!stapel_.empty() && klassen_[stapel_.back()] == FSI && In(Menge(L, R, AL), klasse)) {
            klassen_[stapel_.back()] = klasse == L ? LRI : RLI;
        }
    }
}

/// Levels from the explicit controls, and the classes that overrides give.
void BidiLevels::BestimmeEinbettung() {
    struct Stufe {
        uint8_t Ebene;
        BidiClass Zwang; // ON: none
        bool IstIsolat;
    };
    std::array<Stufe, HoechsteEbene + 2> stufen;
    stufen[0] = {static_cast<uint8_t>(absatz_), ON, false};
    size_t oben = 0;
    int isolateZuviel = 0, einbettungenZuviel = 0, isolate = 0;

    auto oeffne = [&](bool rechts, BidiClass zwang, bool isolat) {
        int ebene = stufen[oben].Ebene;
        ebene += (ebene & 1) == int(rechts) ? 2 : 1;
        if (ebene > HoechsteEbene || isolateZuviel > 0 || einbettungenZuviel > 0)
            return false;
        stufen[++oben] = {static_cast<uint8_t>(ebene), zwang, isolat};
        return true;
    };
    for (size_t i = 0; i < klassen_.size(); i++) {
        auto klasse = klassen_[i];
        if (In(Einbettungen, klasse)) {
            bool rechts = klasse == RLE || klasse == RLO;
            if (!oeffne(rechts, klasse == RLO ? R : klasse == LRO ? L : ON, false) && isolateZuviel == 0)
                einbettungenZuviel++;
        } else if (klasse == PDF) {
            if (isolateZuviel == 0 && einbettungenZuviel > 0)
                einbettungenZuviel--;
            else if (isolateZuviel == 0 && !stufen[oben].IstIsolat && oben > 0)
                oben--;
        } else if (klasse == B) {
            oben = 0;
            isolateZuviel = einbettungenZuviel = isolate = 0;
        } else if (klasse == PDI) {
            if (isolateZuviel > 0) {
                isolateZuviel--;
            } else if (isolate > 0) {
                while (!stufen[oben].IstIsolat)
                    oben--;
                oben--;
                einbettungenZuviel = 0;
                isolate--;
            }
        }
        ebenen_[i] = stufen[oben].Ebene;
        if (stufen[oben].Zwang != ON && !In(Entfernt | Menge(B), klasse))
            klassen_[i] = stufen[oben].Zwang;
        if (In(Isolate, klasse))
            oeffne(klasse == RLI, ON, true) ? isolate++ : isolateZuviel++;
    }
}

/// Removed characters neither end a run nor start one: an isolate and the text behind its end
/// belong together even if such a character stands next to the isolate's start.
void BidiLevels::FindeLaeufe() {
    stellen_.clear();
    laeufe_.clear();
    for (size_t i = 0; i < arten_.size(); i++) {
        if (In(Entfernt, arten_[i].Richtung()))
            continue;
        int n = static_cast<int>(stellen_.size());
        if (laeufe_.empty() || laeufe_.back().Ebene != ebenen_[i])
            laeufe_.push_back({n, n, ebenen_[i]});
        laeufe_.back().Ende = n + 1;
        stellen_.push_back(static_cast<int>(i));
    }
}

// Sequences of runs that isolates interrupt ------------------------------------------------

void BidiLevels::LoeseFolgen() {
    erledigt_.assign(laeufe_.size(), false);
    for (size_t erster = 0; erster < laeufe_.size(); erster++) {
        if (erledigt_[erster])
            continue;
        size_t letzter = SammleFolge(erster);
        bool offen = In(Isolate, arten_[folge_.back()].Richtung());
        int davor = erster > 0 ? laeufe_[erster - 1].Ebene : absatz_;
        int danach = !offen && letzter + 1 < laeufe_.size() ? laeufe_[letzter + 1].Ebene : absatz_;
        auto anfang = Richtung(std::max<int>(davor, laeufe_[erster].Ebene));
        auto ende = Richtung(std::max<int>(danach, laeufe_[letzter].Ebene));

        LoeseSchwache(anfang);
        LoeseZahlen(anfang);
        LoeseKlammern(anfang);
        LoeseNeutrale(anfang, ende);
    }
}

/// Puts the run and those that continue it behind isolates into `folge_`; returns the last of them.
size_t BidiLevels::SammleFolge(size_t lauf) {
    folge_.clear();
    for (;;) {
        erledigt_[lauf] = true;
        folge_.insert(folge_.end(), stellen_.begin() + laeufe_[lauf].Anfang,
                      stellen_.begin() + laeufe_[lauf].Ende);
        int letzte = folge_.back();
        if (!In(Isolate, arten_[letzte].Richtung()) || isolatende_[letzte] >= static_cast<int>(arten_.size()))
            break;
        auto weiter = std::upper_bound(laeufe_.begin(), laeufe_.end(), isolatende_[letzte],
                                       [&](int ort, const Lauf& l) { return ort < stellen_[l.Anfang]; });
        size_t naechster = static_cast<size_t>(weiter - laeufe_.begin()) - 1;
        if (erledigt_[naechster])
            break;
        lauf = naechster;
    }
    art_.resize(folge_.size());
    std::transform(folge_.begin(), folge_.end(), art_.begin(), [&](int ort) { return klassen_[ort]; });
    return lauf;
}

/// Marks take the class of what they stand on, numbers behind Arabic letters become Arabic (W1 to W3).
void BidiLevels::LoeseSchwache(BidiClass anfang) {
    auto vorige = anfang, starke = anfang;
    for (auto& klasse : art_) {
        if (klasse == NSM)
            klasse = In(Isolate | Menge(PDI), vorige) ? ON : vorige;
        vorige = klasse;
        if (In(Menge(L, R, AL), klasse))
            starke = klasse;
        if (klasse == EN && starke == AL)
            klasse = AN;
        else if (klasse == AL)
            klasse = R;
    }
}

/// Separators and signs join the numbers that they belong to; numbers join left-to-right text (W4 to W7).
void BidiLevels::LoeseZahlen(BidiClass anfang) {
    // `zahl`: the previous character if it is a number by itself, not a sign that joined one.
    auto zahl = ON, vorige = ON, starke = anfang;
    for (size_t i = 0; i < art_.size(); i++) {
        auto klasse = art_[i];
        bool zeichen = klasse == ET;
        if (klasse == ES || klasse == CS) {
            bool verbindet =
                i + 1 < art_.size() && art_[i + 1] == zahl && (zahl == EN || (zahl == AN && klasse == CS));
            klasse = verbindet ? zahl : ON;
        } else if (klasse == ET && vorige != EN) {
            size_t ende = i;
            while (ende < art_.size() && art_[ende] == ET)
                ende++;
            klasse = ende < art_.size() && art_[ende] == EN ? EN : ON;
            std::fill(art_.begin() + i, art_.begin() + ende, klasse);
        } else if (klasse == ET) {
            klasse = EN;
        }
        vorige = klasse;
        zahl = zeichen ? ON : klasse;
        if (klasse == L || klasse == R)
            starke = klasse;
        art_[i] = klasse == EN && starke == L ? L : klasse;
    }
}

// Brackets and neutrals ----------------------------------------------------------------------

void BidiLevels::FindeKlammern() {
    struct Offen {
        char32_t Zu;
        int Ort;
    };
    std::array<Offen, OffeneKlammern> offen;
    size_t tiefe = 0;
    // These two pairs are canonically the same.
    auto kanonisch = [](char32_t c) { return c == 0x3008 ? 0x2329 : c == 0x3009 ? 0x232A : c; };

    paare_.clear();
    for (size_t i = 0; i < art_.size(); i++) {
        auto art = arten_[folge_[i]];
        if (art_[i] != ON || !(art.IstOeffnend() || art.IstSchliessend()))
            continue;
        char32_t klammer = kanonisch(text_[folge_[i]]);
        if (art.IstOeffnend()) {
            if (tiefe == offen.size())
                break;
            offen[tiefe++] = {Spiegelbild(klammer), static_cast<int>(i)};
            continue;
        }
        for (size_t t = tiefe; t-- > 0;)
            if (offen[t].Zu == klammer) {
                paare_.push_back({offen[t].Ort, static_cast<int>(i)});
                tiefe = t;
                break;
            }
    }
    std::sort(paare_.begin(), paare_.end(), [](auto& a, auto& b) { return a.Auf < b.Auf; });
}

/// Both brackets of a pair take the direction of what they hold (N0).
void BidiLevels::LoeseKlammern(BidiClass anfang) {
    FindeKlammern();
    auto eigene = Richtung(ebenen_[folge_.front()]);
    for (auto [auf, zu] : paare_) {
        bool andere = false, gleiche = false;
        for (int i = auf + 1; i < zu && !gleiche; i++) {
            auto starke = Starke(art_[i]);
            gleiche = starke == eigene;
            andere |= starke != ON;
        }
        if (!andere)
            continue;
        auto klasse = eigene;
        if (!gleiche) {
            int i = auf;
            while (i > 0 && Starke(art_[i - 1]) == ON)
                i--;
            // Either the direction inside, which is then that of the text before, or our own.
            klasse = i > 0 ? Starke(art_[i - 1]) : anfang;
        }
        SetzeKlammer(auf, klasse);
        SetzeKlammer(zu, klasse);
    }
}

void BidiLevels::SetzeKlammer(int ort, BidiClass klasse) {
    do
        art_[ort++] = klasse;
    while (ort < static_cast<int>(art_.size()) && arten_[folge_[ort]].Richtung() == NSM);
}

/// What is still neutral goes with its neighbours if they agree, else with the embedding; then the
/// classes become levels (N1, N2, I1, I2).
void BidiLevels::LoeseNeutrale(BidiClass anfang, BidiClass ende) {
    auto davor = anfang;
    for (size_t i = 0; i < art_.size();) {
        size_t bis = i;
        while (bis < art_.size() && In(Neutral, art_[bis]))
            bis++;
        auto danach = bis < art_.size() ? Starke(art_[bis]) : ende;
        for (; i < bis; i++)
            art_[i] = davor == danach ? davor : Richtung(ebenen_[folge_[i]]);
        if (i < art_.size())
            davor = Starke(art_[i++]);
    }
    for (size_t i = 0; i < art_.size(); i++) {
        auto& ebene = ebenen_[folge_[i]];
        if (ebene & 1)
            ebene += art_[i] != R;
        else
            ebene += art_[i] == L ? 0 : art_[i] == R ? 1 : 2;
    }
}

/// Removed characters follow the one before them; white space at the end of the line or in front of
/// a tab stands on the level of the paragraph (L1).
void BidiLevels::SetzeEnden() {
    auto vorige = static_cast<uint8_t>(absatz_);
    for (size_t i = 0; i < arten_.size(); i++) {
        if (In(Entfernt, arten_[i].Richtung()))
            ebenen_[i] = vorige;
        vorige = ebenen_[i];
    }
    bool amEnde = true;
    for (size_t i = arten_.size(); i-- > 0;) {
        auto klasse = arten_[i].Richtung();
        amEnde = In(Menge(S, B), klasse) || (amEnde && In(Entfernt | Isolate | Menge(WS, PDI), klasse));
        if (amEnde)
            ebenen_[i] = static_cast<uint8_t>(absatz_);
    }
}

// The line -------------------------------------------------------------------------------------

BidiResult BidiAlgorithm::Resolve(std::u32string_view codepoints, int direction) {
    std::vector<Zeichenart> arten;
    Zeichenart::Lies(codepoints, arten);
    BidiLevels ebenen;
    BidiResult ergebnis;
    ergebnis.ParagraphLevel = ebenen.Resolve(codepoints, arten, direction);
    ergebnis.Levels = ebenen.Levels();
    Reorder(ergebnis.Levels, ergebnis.VisualOrder);
    return ergebnis;
}

int BidiAlgorithm::ParagraphLevel(std::u32string_view codepoints) {
    return ErsteStarke(codepoints, BidiClassTable::Of);
}

void BidiAlgorithm::Reorder(std::span<const uint8_t> levels, std::vector<int>& order) {
    order.resize(levels.size());
    std::iota(order.begin(), order.end(), 0);
    int hoechste = 0, tiefsteUngerade = HoechsteEbene + 2;
    for (int ebene : levels) {
        hoechste = std::max(hoechste, ebene);
        if (ebene & 1)
            tiefsteUngerade = std::min(tiefsteUngerade, ebene);
    }
    for (int ebene = hoechste; ebene >= tiefsteUngerade; ebene--) {
        auto tiefer = [&](int stueck) { return levels[stueck] < ebene; };
        for (auto ab = order.begin(); ab != order.end();) {
            ab = std::find_if_not(ab, order.end(), tiefer);
            auto bis = std::find_if(ab, order.end(), tiefer);
            std::reverse(ab, bis);
            ab = bis;
        }
    }
}

} // namespace Tervan::Global::Text
