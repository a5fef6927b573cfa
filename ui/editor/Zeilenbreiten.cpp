#include "ui/editor/Zeilenbreiten.h"

#include <algorithm>

namespace Tervan::UI::Controls {

int32_t Zeilenbreiten::Miss(const CodeDokument& dokument, int32_t zeile) const {
    const auto text = dokument.Zeile(zeile);
    const auto tab = text.find_last_of(u'\t');
    if (tab == text.npos)
        return int32_t(text.size());
    return Global::Sprachen::SichtSpalte(text, int32_t(tab) + 1, tabSize_) + int32_t(text.size() - tab - 1);
}

void Zeilenbreiten::Baue(const CodeDokument& dokument, int32_t tabSize) {
    tabSize_ = tabSize;
    breiten_.resize(size_t(dokument.Zeilenzahl()));
    for (int32_t i = 0; i < dokument.Zeilenzahl(); i++)
        breiten_[size_t(i)] = Miss(dokument, i);
    groesste_ = -1;
}

void Zeilenbreiten::Folge(const CodeDokument& dokument, const CodeAenderung& aenderung) {
    const Zeilentausch tausch(dokument, aenderung);
    const auto von = breiten_.begin() + tausch.Von;
    if (std::find(von, breiten_.begin() + tausch.AltBis, groesste_) != breiten_.begin() + tausch.AltBis)
        groesste_ = -1;
    if (aenderung.ZeilenDelta > 0)
        breiten_.insert(von, size_t(aenderung.ZeilenDelta), 0);
    else
        breiten_.erase(von, von - aenderung.ZeilenDelta);
    for (int32_t i = tausch.Von; i < tausch.NeuBis; i++) {
        const int32_t breite = breiten_[size_t(i)] = Miss(dokument, i);
        if (groesste_ >= 0)
            groesste_ = std::max(groesste_, breite);
    }
}

void Zeilenbreiten::FolgeUngefaehr(const CodeAenderung& aenderung) {
    breiten_[size_t(aenderung.ErsteZeile)] += aenderung.NeuLaenge - aenderung.AltLaenge;
    groesste_ = -1;
}

void Zeilenbreiten::MissNeu(const CodeDokument& dokument, int32_t zeile) {
    breiten_[size_t(zeile)] = Miss(dokument, zeile);
    groesste_ = -1;
}

int32_t Zeilenbreiten::Groesste() const {
    if (groesste_ < 0)
        groesste_ = *std::ranges::max_element(breiten_);
    return groesste_;
}

} // namespace Tervan::UI::Controls
