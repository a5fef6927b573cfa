#include "ui/text/Textprotokoll.h"

#include <algorithm>

namespace Tervan::UI::Controls {
namespace {

/// Removed text lies back to front in a step that deletes backwards, so that a run of deletions only appends.
void HaengeEntferntesAn(Textschritt& schritt, Zeichenfeld text) {
    if (schritt.Rueckwaerts)
        std::reverse(text.begin(), text.end());
    schritt.EntferntLaenge += static_cast<int32_t>(text.size());
    if (schritt.Texte.size() == 0)
        schritt.Texte = std::move(text); // it can be very long
    else
        schritt.Texte.HaengeAn(text);
}

} // namespace

Zeichenfeld Textschritt::Entfernt() const {
    Zeichenfeld text(std::u16string_view(Texte).substr(0, static_cast<size_t>(EntferntLaenge)));
    if (Rueckwaerts)
        std::reverse(text.begin(), text.end());
    return text;
}

std::u16string_view Textschritt::Eingefuegt() const {
    return std::u16string_view(Texte).substr(static_cast<size_t>(EntferntLaenge));
}

void Textprotokoll::SetzeGrenze(int32_t schritte, size_t einheiten) {
    grenze_ = std::clamp(schritte, 0, 10'000);
    hoechstens_ = einheiten;
    if (Schrittzahl() <= grenze_ && genutzt_ <= hoechstens_)
        return;
    VerwirfWiederholen();
    while (Schrittzahl() > grenze_ || genutzt_ > hoechstens_)
        EntferneAeltesten();
}

void Textprotokoll::Merke(const Textschritt& schritt, Zeichenfeld entfernt, std::u16string_view neu) {
    if (grenze_ == 0)
        return;
    VerwirfWiederholen();
    lauf_ = Schrittlauf::Neu;
    size_t laenge = entfernt.size() + neu.size();
    if (verschmelzbar_ && genutzt_ + laenge <= hoechstens_ && Verschmelze(schritt, entfernt, neu)) {
        genutzt_ += laenge;
        return;
    }
    if (laenge > hoechstens_)
        return Leere();
    while (Schrittzahl() >= grenze_ || genutzt_ + laenge > hoechstens_)
        EntferneAeltesten();
    Textschritt& neuer = schritte_.emplace_back(schritt);
    neuer.Nummer = letzter_ = ++nummern_;
    HaengeEntferntesAn(neuer, std::move(entfernt));
    neuer.Texte.HaengeAn(neu);
    genutzt_ += laenge;
    position_ = Schrittzahl();
    verschmelzbar_ = schritt.Art == AenderungsArt::Eingabe || schritt.Art == AenderungsArt::Loeschen;
}

bool Textprotokoll::Verschmelze(const Textschritt& schritt, Zeichenfeld& entfernt, std::u16string_view neu) {
    if (schritte_.empty() || schritte_.back().Art != schritt.Art)
        return false;
    Textschritt& letzter = schritte_.back();
    if (schritt.Art == AenderungsArt::Eingabe) {
        int32_t ende = letzter.Start + static_cast<int32_t>(letzter.Eingefuegt().size());
        if (entfernt.size() > 0 || schritt.Start != ende)
            return false;
        letzter.Texte.HaengeAn(neu);
        return true;
    }
    int32_t anschluss = schritt.Start + (schritt.Rueckwaerts ? static_cast<int32_t>(entfernt.size()) : 0);
    if (!neu.empty() || !letzter.Eingefuegt().empty() || letzter.Rueckwaerts != schritt.Rueckwaerts ||
        anschluss != letzter.Start)
        return false;
    letzter.Start = schritt.Start;
    HaengeEntferntesAn(letzter, std::move(entfernt));
    return true;
}

void Textprotokoll::Uebergehe(Schrittlauf lauf) {
    lauf_ = lauf;
    letzter_ = -nummern_ - 1;
    verschmelzbar_ = false;
}

void Textprotokoll::Leere() {
    schritte_.clear();
    genutzt_ = 0;
    position_ = letzter_ = 0;
    lauf_ = Schrittlauf::Neu;
    verschmelzbar_ = false;
}

const Textschritt* Textprotokoll::Zurueck() {
    if (position_ == 0)
        return nullptr;
    verschmelzbar_ = false;
    const Textschritt& schritt = schritte_[static_cast<size_t>(--position_)];
    letzter_ = schritt.Nummer;
    lauf_ = Schrittlauf::Zurueck;
    return &schritt;
}

const Textschritt* Textprotokoll::Vor() {
    if (position_ == Schrittzahl())
        return nullptr;
    verschmelzbar_ = false;
    const Textschritt& schritt = schritte_[static_cast<size_t>(position_++)];
    letzter_ = schritt.Nummer;
    lauf_ = Schrittlauf::Wieder;
    return &schritt;
}

int32_t Textprotokoll::Naechster(Schrittlauf lauf) const {
    const int32_t index = lauf == Schrittlauf::Zurueck ? position_ - 1 : position_;
    return index < 0 || index >= Schrittzahl() ? 0 : schritte_[static_cast<size_t>(index)].Nummer;
}

bool Textprotokoll::IstGetan(int32_t nummer) const {
    const auto getane = schritte_.begin() + position_;
    return std::ranges::find(schritte_.begin(), getane, nummer, &Textschritt::Nummer) != getane;
}

void Textprotokoll::VerwirfWiederholen() {
    for (; Schrittzahl() > position_; schritte_.pop_back())
        genutzt_ -= schritte_.back().Texte.size();
}

void Textprotokoll::EntferneAeltesten() {
    genutzt_ -= schritte_.front().Texte.size();
    schritte_.pop_front();
    position_ = std::max(0, position_ - 1);
    verschmelzbar_ = false;
}

} // namespace Tervan::UI::Controls
