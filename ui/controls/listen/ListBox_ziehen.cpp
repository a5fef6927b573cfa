#include "ui/controls/listen/ListBox.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::DragDropEffects;

ListBoxItem* ListBox::ZeileVon(Visual* ort) const {
    for (; ort && ort != this; ort = ort->VisualParent())
        if (auto* zeile = Als<ListBoxItem>(ort);
            zeile && ItemContainerGenerator.IndexFromContainer(*zeile) >= 0)
            return zeile;
    return nullptr;
}

void ListBox::VorDruck(Eingabe::PointerEventArgs& e) {
    if (CanReorderItems() && e.GeaenderteTaste == Eingabe::ZeigerTasten::Links && ZeileVon(e.Source))
        ziehbeginn_.Druecke(e.PositionIn(*this));
}

void ListBox::BeiBewegung(Eingabe::PointerEventArgs& e) {
    if (!ziehbeginn_.Ueberschritten(e.PositionIn(*this)) || !CanReorderItems())
        return;
    klickAusstehend_ = -1;
    const Ref<IList> herkunft = Listenziehen::Veraenderbar(*this);
    std::vector<ListenEintraege::Eintrag> eintraege;
    for (int32_t i = 0; i < AnzeigeAnzahl() && eintraege.size() < Listenziehen::MaxEintraege; i++)
        if (const Ref<Objekt> element = LiesElement(i); element && Auswahl.IstGewaehlt(element))
            eintraege.push_back({element, herkunft});
    if (!eintraege.empty())
        Eingabe::DragDrop::DoDragDrop(*this,
                                      Listenziehen::Daten(Neu<ListenEintraege>(*this, std::move(eintraege))),
                                      DragDropEffects::Copy | DragDropEffects::Move);
}

void ListBox::VorLoslassen(Eingabe::PointerEventArgs&) {
    ziehbeginn_.Lasse();
    if (const int32_t index = std::exchange(klickAusstehend_, -1); index >= 0)
        Auswahl.Klicke(index, Eingabe::ModifierKeys::None);
}

/// Between which rows a drop goes: the index among those displayed, and where the gap is.
std::pair<int32_t, double> ListBox::Einfuegestelle(const Eingabe::DragEventArgs& e) const {
    const double y = e.GetPosition(*this).Y;
    int32_t vor = INT32_MAX, letzte = -1;
    double oben = 0, unten = 0;
    FuerContainer([&](UIElement& zeile) {
        const int32_t index = ItemContainerGenerator.IndexFromContainer(zeile);
        const double anfang = y - e.GetPosition(zeile).Y, hoehe = zeile.Lage().Height;
        if (index >= 0 && index < vor && y < anfang + hoehe / 2) {
            vor = index;
            oben = anfang;
        }
        if (index > letzte) {
            letzte = index;
            unten = anfang + hoehe;
        }
    });
    if (vor < INT32_MAX)
        return {vor, oben};
    return letzte < 0 ? std::pair(AnzeigeAnzahl(), 0.0) : std::pair(letzte + 1, unten);
}

void ListBox::BeimZiehen(Eingabe::DragEventArgs& e) {
    e.Handled = true;
    const auto* eintraege = Listenziehen::Eintraege(e);
    if (!eintraege || !Listenziehen::Veraenderbar(*this)) {
        e.Wirkung = DragDropEffects::None;
        return ablagemarke_.Verberge();
    }
    ablagemarke_.Zeige(*this, 0, Einfuegestelle(e).second, ActualWidth(), 2);
    if (eintraege->Quelle == this)
        e.Wirkung = e.Erlaubt & DragDropEffects::Move;
}

void ListBox::BeimAblegen(Eingabe::DragEventArgs& e) {
    ablagemarke_.Verberge();
    const Ref<ListenEintraege> eintraege = Listenziehen::Eintraege(e);
    const Ref<IList> ziel = Listenziehen::Veraenderbar(*this);
    if (!eintraege || !ziel)
        return;
    // The list may be displayed in another order: the items go in front of the one that they were dropped on.
    int32_t index = Einfuegestelle(e).first;
    const bool amEnde = index >= AnzeigeAnzahl();
    if (&Anzeige() != &Items() && AnzeigeAnzahl() > 0)
        index = Listenziehen::Stelle(*ziel, LiesElement(amEnde ? AnzeigeAnzahl() - 1 : index)) + amEnde;
    const bool verschieben = eintraege->Quelle == this || e.Wirkung == DragDropEffects::Move;
    if (!Listenziehen::Lege(*ziel, index, *eintraege, verschieben))
        return;
    e.Wirkung = verschieben ? DragDropEffects::Move : DragDropEffects::Copy;
    e.Handled = true;
    Auswahl.Leere();
    for (const auto& eintrag : eintraege->Eintraege)
        if (IndexInAnzeige(eintrag.Element) >= 0) // others were removed meanwhile
            Auswahl.Fuege(eintrag.Element);
    Auswahl.SetzeAktuell(IndexInAnzeige(Auswahl.Erstes()));
    BringIndexIntoView(Auswahl.Aktuell());
}

} // namespace Tervan::UI::Controls
