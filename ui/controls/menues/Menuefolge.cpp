#include "ui/controls/menues/Menuefolge.h"

namespace Tervan::UI::Controls {

namespace {

bool IstWaehlbar(const MenuItem* eintrag) {
    return eintrag->IsEnabled() && eintrag->Visibility() == Visibility::Visible;
}

bool Fokussiere(MenuItem* eintrag) { return eintrag->Focus(); }

} // namespace

Menuefolge::Menuefolge(const ItemsControl& menue) {
    const int32_t anzahl = menue.AnzeigeAnzahl();
    for (int32_t i = 0; i < anzahl; i++)
        if (auto* eintrag = Als<MenuItem>(menue.ItemContainerGenerator.ContainerFromIndex(i)))
            eintraege_.push_back(eintrag);
}

MenuItem* Menuefolge::Nachbar(const MenuItem& eintrag, int richtung) const {
    const size_t n = eintraege_.size();
    const size_t hier = std::find(begin(), end(), &eintrag) - begin();
    for (size_t schritt = 1; hier < n && schritt < n; schritt++)
        if (auto* nachbar = eintraege_[(hier + (richtung > 0 ? schritt : n - schritt)) % n];
            IstWaehlbar(nachbar))
            return nachbar;
    return nullptr;
}

bool Menuefolge::ZugriffstasteDruecken(char16_t zeichen) const {
    MenuItem *erster = nullptr, *naechster = nullptr;
    int treffer = 0;
    bool nachFokus = false;
    for (MenuItem* eintrag : eintraege_) {
        if (IstWaehlbar(eintrag) && eintrag->HatZugriffstaste(zeichen)) {
            treffer++;
            if (!erster)
                erster = eintrag;
            if (nachFokus && !naechster)
                naechster = eintrag;
        }
        nachFokus |= eintrag->IsFocused();
    }
    if (!erster)
        return false;
    (naechster ? naechster : erster)->Focus();
    if (treffer == 1)
        erster->Betaetige(true);
    return true;
}

bool Menuefolge::FokussiereErsten() const { return std::any_of(begin(), end(), Fokussiere); }
bool Menuefolge::FokussiereLetzten() const {
    return std::any_of(eintraege_.rbegin(), eintraege_.rend(), Fokussiere);
}

void Menuefolge::SchliesseUntermenues(const MenuItem* ausser) const {
    for (MenuItem* eintrag : eintraege_)
        if (eintrag != ausser)
            eintrag->SetIsSubmenuOpen(false);
}

bool Menuefolge::HatOffenes() const {
    return std::any_of(begin(), end(), [](const MenuItem* eintrag) { return eintrag->IsSubmenuOpen(); });
}

} // namespace Tervan::UI::Controls
