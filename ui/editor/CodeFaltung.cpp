#include "ui/editor/CodeFaltung.h"

#include "ui/core/Anwendung.h"

#include <algorithm>

namespace Tervan::UI::Controls {

// Rows ------------------------------------------------------------------------------------------

void CodeVerborgen::Setze(std::vector<CodeFaltbereich> gefaltete) {
    bereiche_.clear();
    std::ranges::stable_sort(gefaltete, {}, &CodeFaltbereich::ErsteZeile);
    for (auto [erste, letzte] : gefaltete) {
        if (letzte <= erste)
            continue;
        if (!bereiche_.empty() && bereiche_.back().Bis >= erste)
            bereiche_.back().Bis = std::max(bereiche_.back().Bis, letzte);
        else
            bereiche_.push_back({erste + 1, letzte});
    }
}

int32_t CodeVerborgen::Reihen(int32_t zeilen) const {
    int32_t reihen = zeilen;
    for (auto [von, bis] : bereiche_)
        reihen -= std::max(std::min(bis, zeilen - 1) - von + 1, 0);
    return std::max(reihen, 1);
}

int32_t CodeVerborgen::ReiheVon(int32_t zeile) const {
    int32_t reihe = zeile;
    for (auto [von, bis] : bereiche_) {
        if (von > zeile)
            break;
        reihe -= std::min(bis, zeile) - von + 1;
    }
    return reihe;
}

int32_t CodeVerborgen::ZeileVon(int32_t reihe) const {
    int32_t zeile = reihe;
    for (auto [von, bis] : bereiche_) {
        if (von > zeile)
            break;
        zeile += bis - von + 1;
    }
    return zeile;
}

bool CodeVerborgen::Enthaelt(int32_t zeile) const {
    auto b = std::ranges::lower_bound(bereiche_, zeile, {}, &Bereich::Bis);
    return b != bereiche_.end() && b->Von <= zeile;
}

// Folds -----------------------------------------------------------------------------------------

bool CodeFaltung::Kennt(const ICodeSprache* sprache) {
    return dynamic_cast<const Global::Sprachen::ICodeFaltung*>(sprache) != nullptr;
}

void CodeFaltung::Aktualisiere(const CodeDokument& dokument, ICodeSprache* sprache) {
    if (dokument_ == &dokument && sprache_ == sprache && version_ == dokument.Puffer().Version())
        return;
    std::vector<CodeFaltbereich> bereiche;
    auto* faltend = dynamic_cast<const Global::Sprachen::ICodeFaltung*>(sprache);
    if (faltend && !Anwendung::Versuche([&] { faltend->Faltbereiche(dokument.Puffer().Text(), bereiche); }))
        bereiche.clear();
    Uebernimm(dokument, sprache, std::move(bereiche));
}

void CodeFaltung::Uebernimm(const CodeDokument& dokument, ICodeSprache* sprache,
                            std::vector<CodeFaltbereich> bereiche) {
    dokument_ = &dokument;
    sprache_ = sprache;
    version_ = dokument.Puffer().Version();
    bereiche_ = std::move(bereiche);
    std::erase_if(bereiche_, [&](auto& b) {
        return b.ErsteZeile < 0 || b.ErsteZeile >= b.LetzteZeile || b.LetzteZeile >= dokument.Zeilenzahl();
    });
    // Of those with the same first line, the longest stays.
    std::ranges::sort(bereiche_, [](auto& a, auto& b) {
        return a.ErsteZeile != b.ErsteZeile ? a.ErsteZeile < b.ErsteZeile : a.LetzteZeile > b.LetzteZeile;
    });
    auto doppelte = std::ranges::unique(bereiche_, {}, &CodeFaltbereich::ErsteZeile);
    bereiche_.erase(doppelte.begin(), doppelte.end());
    std::erase_if(gefaltete_, [&](int32_t kopf) { return !IstKopf(kopf); });
    Verbirg();
}

void CodeFaltung::Folge(const CodeZeilenVerschiebung& v, int64_t ohneLesenFuer) {
    if (v.Bewegt()) {
        std::set<int32_t> verschobene;
        for (int32_t kopf : gefaltete_) // lines that were removed take their folds along
            if (const int32_t neuer = v.Neue(kopf); neuer >= 0)
                verschobene.insert(neuer);
        gefaltete_ = std::move(verschobene);
    }
    if (ohneLesenFuer < 0 || version_ < 0)
        return;
    version_ = ohneLesenFuer;
    nurVerschoben_ = true;
    if (!v.Bewegt())
        return;
    for (auto& [erste, letzte] : bereiche_)
        for (const auto& s : v.Stellen) {
            erste = s.Neue(erste);
            const int32_t neue = s.Neue(letzte);
            letzte = neue < 0 ? s.AbZeile - 1 : neue;
        }
    std::erase_if(bereiche_, [](auto& b) { return b.ErsteZeile < 0 || b.ErsteZeile >= b.LetzteZeile; });
    std::ranges::sort(bereiche_, {}, &CodeFaltbereich::ErsteZeile);
    std::erase_if(gefaltete_, [&](int32_t kopf) { return !IstKopf(kopf); });
    Verbirg();
}

void CodeFaltung::Vergiss() {
    gefaltete_.clear();
    verborgen_.Setze({});
    version_ = -1;
}

const CodeFaltbereich* CodeFaltung::Finde(int32_t kopf) const {
    auto b = std::ranges::lower_bound(bereiche_, kopf, {}, &CodeFaltbereich::ErsteZeile);
    return b != bereiche_.end() && b->ErsteZeile == kopf ? &*b : nullptr;
}

void CodeFaltung::Verbirg() {
    std::vector<CodeFaltbereich> gefaltete;
    for (int32_t kopf : gefaltete_)
        gefaltete.push_back(*Finde(kopf));
    verborgen_.Setze(std::move(gefaltete));
}

bool CodeFaltung::Falte(int32_t kopf, bool gefaltet) {
    if (!IstKopf(kopf) || IstGefaltet(kopf) == gefaltet)
        return false;
    if (gefaltet)
        gefaltete_.insert(kopf);
    else
        gefaltete_.erase(kopf);
    Verbirg();
    return true;
}

bool CodeFaltung::FalteAlle() {
    if (bereiche_.empty())
        return false;
    const bool alle = gefaltete_.size() == bereiche_.size();
    gefaltete_.clear();
    if (!alle)
        for (auto& b : bereiche_)
            gefaltete_.insert(b.ErsteZeile);
    Verbirg();
    return true;
}

bool CodeFaltung::FalteUm(int32_t zeile) {
    if (IstGefaltet(zeile))
        return Falte(zeile, false);
    for (size_t i = bereiche_.size(); i-- > 0;)
        if (auto [erste, letzte] = bereiche_[i]; erste <= zeile && zeile <= letzte && !IstGefaltet(erste))
            return Falte(erste, true);
    return false;
}

bool CodeFaltung::KlappeAufUm(int32_t zeile) {
    if (!verborgen_.Enthaelt(zeile))
        return false;
    std::erase_if(gefaltete_,
                  [&](int32_t kopf) { return kopf < zeile && zeile <= Finde(kopf)->LetzteZeile; });
    Verbirg();
    return true;
}

} // namespace Tervan::UI::Controls
