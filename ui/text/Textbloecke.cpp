#include "ui/text/Textbloecke.h"

#include <algorithm>

namespace Tervan::UI::Controls {
namespace {

constexpr int32_t Hoechstens = 0x10000, Mindestens = 0x2000;

} // namespace

std::u16string_view Textbloecke::Text() const {
    if (bloecke_.size() == 1)
        return bloecke_[0];
    if (ganzBis_ < Laenge()) {
        ganz_.Kuerze(static_cast<size_t>(ganzBis_));
        ganz_.Reserviere(static_cast<size_t>(Laenge()));
        while (ganzBis_ < Laenge()) {
            ganz_.HaengeAn(StueckAb(ganzBis_));
            ganzBis_ = static_cast<int32_t>(ganz_.size());
        }
    }
    return std::u16string_view(ganz_).substr(0, static_cast<size_t>(Laenge()));
}

std::u16string_view Textbloecke::Teil(int32_t von, int32_t bis, Zeichenfeld& ablage) const {
    auto laenge = static_cast<size_t>(bis - von);
    std::u16string_view stueck = StueckAb(von);
    if (stueck.size() >= laenge)
        return stueck.substr(0, laenge);
    Kopiere(von, bis, ablage);
    return ablage;
}

Zeichenfeld Textbloecke::Kopie(int32_t von, int32_t bis) const {
    Zeichenfeld kopie;
    Kopiere(von, bis, kopie);
    return kopie;
}

void Textbloecke::Kopiere(int32_t von, int32_t bis, Zeichenfeld& ziel) const {
    auto laenge = static_cast<size_t>(bis - von);
    ziel.Kuerze(0);
    ziel.Reserviere(laenge);
    while (ziel.size() < laenge)
        ziel.HaengeAn(StueckAb(von + static_cast<int32_t>(ziel.size())).substr(0, laenge - ziel.size()));
}

std::u16string_view Textbloecke::StueckAb(int32_t ort) const {
    size_t block = BlockBei(ort);
    return std::u16string_view(bloecke_[block]).substr(static_cast<size_t>(ort - anfaenge_[block]));
}

std::u16string_view Textbloecke::StueckVor(int32_t ort) const {
    if (ort == 0)
        return {};
    size_t block = BlockBei(ort - 1);
    return std::u16string_view(bloecke_[block]).substr(0, static_cast<size_t>(ort - anfaenge_[block]));
}

void Textbloecke::Tausche(int32_t von, int32_t bis, std::u16string_view neu) {
    ganzBis_ = std::min(ganzBis_, von);
    if (bis - von == Laenge())
        return Setze(0, bloecke_.size(), neu);
    size_t erster = BlockBei(von), letzter = BlockBei(bis);
    int32_t versatz = static_cast<int32_t>(neu.size()) - (bis - von);
    int32_t groesse = anfaenge_[letzter + 1] - anfaenge_[erster] + versatz;
    bool zuKlein = groesse < Mindestens && bloecke_.size() > 1;
    if (erster == letzter && groesse <= Hoechstens && !zuKlein) {
        size_t ab = static_cast<size_t>(von - anfaenge_[erster]);
        bloecke_[erster].Tausche(ab, ab + static_cast<size_t>(bis - von), neu);
        for (size_t i = erster + 1; i < anfaenge_.size(); i++)
            anfaenge_[i] += versatz;
        return;
    }
    if (zuKlein && letzter + 1 < bloecke_.size())
        letzter++;
    else if (zuKlein && erster > 0)
        erster--;
    Zeichenfeld text;
    text.Reserviere(static_cast<size_t>(anfaenge_[letzter + 1] - anfaenge_[erster] + versatz));
    for (size_t i = erster; anfaenge_[i] < von; i++)
        text.HaengeAn(std::u16string_view(bloecke_[i]).substr(0, static_cast<size_t>(von - anfaenge_[i])));
    text.HaengeAn(neu);
    for (size_t i = BlockBei(bis); i <= letzter; i++)
        text.HaengeAn(
            std::u16string_view(bloecke_[i]).substr(static_cast<size_t>(std::max(0, bis - anfaenge_[i]))));
    Setze(erster, letzter + 1, text);
}

size_t Textbloecke::BlockBei(int32_t ort) const {
    auto hinter = std::upper_bound(anfaenge_.begin() + 1, anfaenge_.end() - 1, ort);
    return static_cast<size_t>(hinter - anfaenge_.begin()) - 1;
}

/// Puts a text in place of some blocks, half full, so that they can grow.
void Textbloecke::Setze(size_t erster, size_t ende, std::u16string_view text) {
    std::vector<Zeichenfeld> neue(1);
    const size_t teil = text.size() > Hoechstens ? Hoechstens / 2 : text.size();
    for (size_t ab = 0; ab < text.size(); ab += teil) {
        if (ab > 0)
            neue.emplace_back();
        neue.back().HaengeAn(text.substr(ab, teil));
    }
    auto hier = bloecke_.erase(bloecke_.begin() + erster, bloecke_.begin() + ende);
    bloecke_.insert(hier, std::make_move_iterator(neue.begin()), std::make_move_iterator(neue.end()));

    anfaenge_.resize(bloecke_.size() + 1);
    for (size_t i = erster; i < bloecke_.size(); i++)
        anfaenge_[i + 1] = anfaenge_[i] + static_cast<int32_t>(bloecke_[i].size());
    if (bloecke_.size() == 1) {
        ganz_ = Zeichenfeld();
        ganzBis_ = 0;
    }
}

} // namespace Tervan::UI::Controls
