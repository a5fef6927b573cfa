#include "ui/controls/listen/ListBox.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::DragDropEffects;

ListBoxItem* ListBox::ZeileVon(Visual* ort) const {
    for (auto& zeile : Aufwaerts<ListBoxItem>(ort, this))
        if (ItemContainerGenerator.IndexFromContainer(zeile) >= 0)
            return &zeile;
    return nullptr;
}

void ListBox::BeiBewegung(Eingabe::PointerEventArgs& e) {
    if (!ziehbeginn_.Ueberschritten(e.PositionIn(*this)) || !CanReorderItems())
        return;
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
    if (ziehbeginn_.Lasse() >= 0) // by now the row may stand elsewhere
        Auswahl.Klicke(Auswahl.Aktuell(), Eingabe::ModifierKeys::None);
}

/// Between which rows a drop goes: the index among those displayed, and the line that shows the gap.
std::pair<int32_t, Rect> ListBox::Einfuegestelle(const Eingabe::DragEventArgs& e) const {
    constexpr double Linie = 2;
    const Point hier = e.GetPosition(*this);
    double links = Unendlich, rechts = -Unendlich;
    FuerContainer([&](UIElement& zeile) {
        links = std::min(links, zeile.Lage().X);
        rechts = std::max(rechts, zeile.Lage().X);
    });
    const bool raster = links < rechts; // they stand beside each other, and so are the gaps
    int32_t vor = INT32_MAX, letzte = -1;
    Rect davor, danach{0, -Linie / 2, ActualWidth(), Linie};
    FuerContainer([&](UIElement& zeile) {
        const int32_t index = ItemContainerGenerator.IndexFromContainer(zeile);
        const Point drin = e.GetPosition(zeile), ecke = hier - drin;
        const double breite = zeile.Lage().Width, hoehe = zeile.Lage().Height;
        auto luecke = [&](double dahinter) {
            return raster ? Rect{ecke.X + dahinter * breite - Linie / 2, ecke.Y, Linie, hoehe}
                          : Rect{0, ecke.Y + dahinter * hoehe - Linie / 2, ActualWidth(), Linie};
        };
        const bool kommtErst =
            raster ? drin.Y < 0 || (drin.Y < hoehe && drin.X < breite / 2) : drin.Y < hoehe / 2;
        if (index >= 0 && index < vor && kommtErst) {
            vor = index;
            davor = luecke(0);
        }
        if (index > letzte) {
            letzte = index;
            danach = luecke(1);
        }
    });
    if (vor < INT32_MAX)
        return {vor, davor};
    return {letzte < 0 ? AnzeigeAnzahl() : letzte + 1, danach};
}

void ListBox::BeimZiehen(Eingabe::DragEventArgs& e) {
    e.Handled = true;
    const auto* eintraege = Listenziehen::Eintraege(e, *this);
    if (!eintraege || !Listenziehen::Veraenderbar(*this)) {
        e.Wirkung = DragDropEffects::None;
        return ablagemarke_.Verberge();
    }
    ablagemarke_.Zeige(*this, Einfuegestelle(e).second);
    if (auto* roller = Roller())
        roller->RolleBeimZiehen(e.GetPosition(*roller));
    if (eintraege->Quelle == this)
        e.Wirkung = e.Erlaubt & DragDropEffects::Move;
}

void ListBox::BeimVerlassen(Eingabe::DragEventArgs&) {
    ablagemarke_.Verberge();
    if (auto* roller = Roller())
        roller->RolleBeimZiehen(std::nullopt);
}

void ListBox::BeimAblegen(Eingabe::DragEventArgs& e) {
    BeimVerlassen(e);
    const Ref<ListenEintraege> eintraege = Listenziehen::Eintraege(e, *this);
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
