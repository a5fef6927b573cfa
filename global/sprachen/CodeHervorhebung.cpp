#include "global/sprachen/CodeHervorhebung.h"

#include <algorithm>
#include <limits>

namespace Tervan::Global::Sprachen {
namespace {

constexpr int32_t Nie = std::numeric_limits<int32_t>::max();
constexpr size_t HoechsteFarbzahl = 500'000;

/// Drops what a language may not give: overlaps, empty sections, what leaves the line.
void Pruefe(std::vector<CodeAbschnitt>& abschnitte, size_t ab, size_t laenge) {
    int64_t ende = 0;
    auto rest =
        std::remove_if(abschnitte.begin() + static_cast<ptrdiff_t>(ab), abschnitte.end(), [&](auto& a) {
            int64_t bis = int64_t{a.Anfang} + a.Laenge;
            if (a.Anfang < ende || a.Laenge <= 0 || bis > static_cast<int64_t>(laenge))
                return true;
            ende = bis;
            return false;
        });
    abschnitte.erase(rest, abschnitte.end());
}

} // namespace

void CodeHervorhebung::Setze(Ref<ICodeSprache> sprache, int32_t zeilenzahl) {
    sprache_ = std::move(sprache);
    zustaende_.assign(static_cast<size_t>(std::max(zeilenzahl, 1)), 0);
    gueltig_ = 1;
    grenze_ = Nie;
}

// States --------------------------------------------------------------------

void CodeHervorhebung::Geaendert(const CodeAenderung& aenderung, const CodeStellen& stellen,
                                 int32_t letzteZeile) {
    VerschiebeFarben(stellen);
    auto zahl = static_cast<int32_t>(zustaende_.size());
    int32_t erste = std::clamp(aenderung.ErsteZeile, 0, zahl - 1), delta = aenderung.ZeilenDelta;
    auto verschoben = [&](int32_t zeile) { return zeile > erste ? zeile + delta : zeile; };
    // Behind the change the old states stay, as a yardstick. It is good from where they were read in one go.
    if (gueltig_ == zahl)
        grenze_ = letzteZeile + 1;
    else if (grenze_ != Nie)
        grenze_ = std::max({letzteZeile + 1, verschoben(grenze_), verschoben(gueltig_)});

    auto hinter = zustaende_.begin() + erste + 1;
    if (delta > 0)
        zustaende_.insert(hinter, static_cast<size_t>(delta), 0);
    else
        zustaende_.erase(hinter, hinter + std::min(-delta, zahl - 1 - erste));
    gueltig_ = std::min(erste + 1, gueltig_);
}

int32_t CodeHervorhebung::ZustandVor(const ICodeZeilen& text, int32_t zeile) {
    if (!sprache_)
        return 0;
    auto zahl = static_cast<int32_t>(zustaende_.size());
    zeile = std::clamp(zeile, 0, zahl - 1);
    while (zeile >= gueltig_) {
        vorrat_.clear();
        int32_t neu =
            Zerlege(text.Zeile(gueltig_ - 1), zustaende_[static_cast<size_t>(gueltig_ - 1)], vorrat_);
        int32_t& alt = zustaende_[static_cast<size_t>(gueltig_)];
        bool eingeholt = gueltig_ >= grenze_ && alt == neu;
        alt = neu;
        gueltig_ = eingeholt ? zahl : gueltig_ + 1;
    }
    return zustaende_[static_cast<size_t>(zeile)];
}

int32_t CodeHervorhebung::Zerlege(std::u16string_view zeile, int32_t zustand,
                                  std::vector<CodeAbschnitt>& ziel) {
    size_t vorher = ziel.size();
    try {
        int32_t danach = sprache_->Zerlege(zeile, zustand, ziel);
        Pruefe(ziel, vorher, zeile.size());
        return danach;
    } catch (...) {
        if (!melder_ || !melder_(std::current_exception()))
            throw;
        ziel.resize(vorher);
        return zustand;
    }
}

// Sections ------------------------------------------------------------------

void CodeHervorhebung::Abschnitte(const ICodeZeilen& text, int32_t zeile, std::vector<CodeAbschnitt>& ziel) {
    ziel.clear();
    NimmFarben(text, zeile, ziel);
    if (!sprache_)
        return;
    int32_t zustand = ZustandVor(text, zeile);
    if (ziel.empty()) {
        Zerlege(text.Zeile(zeile), zustand, ziel);
        return;
    }
    // The lexer fills what the server left free.
    eigene_.clear();
    Zerlege(text.Zeile(zeile), zustand, eigene_);
    size_t farben = ziel.size(), naechste = 0;
    for (auto [ab, laenge, art] : eigene_) {
        int32_t ende = ab + laenge;
        while (naechste < farben && ziel[naechste].Anfang + ziel[naechste].Laenge <= ab)
            naechste++;
        for (size_t i = naechste; i < farben && ziel[i].Anfang < ende; i++) {
            if (ab < ziel[i].Anfang)
                ziel.push_back({ab, ziel[i].Anfang - ab, art});
            ab = ziel[i].Anfang + ziel[i].Laenge;
        }
        if (ab < ende)
            ziel.push_back({ab, ende - ab, art});
    }
    std::ranges::sort(ziel, {}, &CodeAbschnitt::Anfang);
}

void CodeHervorhebung::NimmFarben(const ICodeZeilen& text, int32_t zeile,
                                  std::vector<CodeAbschnitt>& ziel) const {
    if (farben_.empty())
        return;
    int32_t anfang = text.Anfang(zeile), ende = anfang + static_cast<int32_t>(text.Zeile(zeile).size());
    auto farbe = std::ranges::upper_bound(farben_, anfang, {}, [](auto& f) { return f.Anfang + f.Laenge; });
    for (; farbe != farben_.end() && farbe->Anfang < ende; ++farbe) {
        int32_t ab = std::max(farbe->Anfang, anfang), bis = std::min(farbe->Anfang + farbe->Laenge, ende);
        if (ab < bis)
            ziel.push_back({ab - anfang, bis - ab, farbe->Art});
    }
}

std::u16string CodeHervorhebung::Farbschluessel(const ICodeZeilen& text, int32_t zeile) const {
    std::vector<CodeAbschnitt> farben;
    NimmFarben(text, zeile, farben);
    std::string schluessel;
    for (auto& [anfang, laenge, art] : farben)
        schluessel += std::to_string(anfang) + "," + std::to_string(laenge) + "," +
                      std::to_string(static_cast<int>(art)) + ";";
    return {schluessel.begin(), schluessel.end()};
}

// The server's colours ------------------------------------------------------

void CodeHervorhebung::SetzeFarben(std::span<const CodeFarbAbschnitt> farben, int32_t textlaenge) {
    std::vector<CodeFarbAbschnitt> geordnet(farben.begin(), farben.end());
    std::ranges::stable_sort(geordnet, {}, &CodeFarbAbschnitt::Anfang);
    farben_.clear();
    int32_t bisher = 0;
    for (auto& [anfang, laenge, art] : geordnet) {
        int32_t ab = std::clamp(anfang, 0, textlaenge);
        auto bis =
            static_cast<int32_t>(std::clamp<int64_t>(int64_t{anfang} + std::max(laenge, 0), ab, textlaenge));
        if (ab == bis || ab < bisher)
            continue;
        farben_.push_back({ab, bis - ab, art});
        bisher = bis;
        if (farben_.size() == HoechsteFarbzahl)
            break;
    }
}

/// What the change touches falls away, and so does a name that it may have made longer.
void CodeHervorhebung::VerschiebeFarben(const CodeStellen& stellen) {
    auto stelle = stellen.begin();
    auto ab = std::ranges::lower_bound(farben_, stelle->Von, {}, [](auto& f) { return f.Anfang + f.Laenge; });
    auto ziel = ab;
    int32_t versatz = 0; // behind all places that lie in front of the colour
    for (; ab != farben_.end(); ++ab) {
        for (; stelle != stellen.end(); ++stelle) {
            int32_t bis = stelle->Von + stelle->AltLaenge;
            if (ab->Anfang < bis || (ab->Anfang == bis && stelle->AltLaenge == 0))
                break;
            versatz = stelle->Versatz + stelle->NeuLaenge - stelle->AltLaenge;
        }
        int32_t ende = ab->Anfang + ab->Laenge;
        if (stelle == stellen.end() || ende < stelle->Von || (ende == stelle->Von && stelle->AltLaenge > 0)) {
            *ziel = *ab;
            (ziel++)->Anfang += versatz;
        }
    }
    farben_.erase(ziel, farben_.end());
}

} // namespace Tervan::Global::Sprachen
