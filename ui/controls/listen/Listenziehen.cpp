#include "ui/controls/listen/Listenziehen.h"

#include "ui/controls/datum/Anzeigetext.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Controls {

Ref<IList> Listenziehen::Veraenderbar(Objekt* liste) {
    auto* veraenderbar = Als<IList>(liste);
    return veraenderbar && !veraenderbar->IsReadOnly() ? veraenderbar : nullptr;
}

Ref<IList> Listenziehen::Veraenderbar(const ItemsControl& control) {
    const Ref<IEnumerable> quelle = control.ItemsSource();
    return quelle ? Veraenderbar(quelle.get()) : Veraenderbar(&control.Items());
}

Ref<Eingabe::DataObject> Listenziehen::Daten(const Ref<ListenEintraege>& eintraege) {
    auto daten = Neu<Eingabe::DataObject>();
    daten->SetData(Format, eintraege);
    std::u16string text;
    for (const auto& eintrag : eintraege->Eintraege)
        text +=
            (&eintrag == &eintraege->Eintraege.front() ? u"" : u"\r\n") + Anzeigetext(eintrag.Element.get());
    daten->SetText(text);
    return daten;
}

ListenEintraege* Listenziehen::Eintraege(const Eingabe::DragEventArgs& e, const ItemsControl& ziel) {
    auto* eintraege = e.Daten ? Als<ListenEintraege>(e.Daten->GetData(Format)) : nullptr;
    auto wirdGezogen = [&](const UIElement& zeile) {
        const Ref<Objekt> element = ItemsControl::ElementDesContainers(zeile);
        return std::ranges::any_of(eintraege->Eintraege, [&](const auto& e) { return e.Element == element; });
    };
    for (const auto& element : Aufwaerts<UIElement>(&ziel))
        if (eintraege && ItemsControl::IstContainer(element) && wirdGezogen(element))
            return nullptr;
    return eintraege;
}

int32_t Listenziehen::Stelle(const IList& liste, const Ref<Objekt>& element) {
    for (int32_t i = 0; i < liste.Count(); i++)
        if (liste.Item(i) == element)
            return i;
    return liste.IndexOf(element);
}

/// What was removed from its list meanwhile stays away.
bool Listenziehen::Lege(IList& ziel, int32_t index, const ListenEintraege& eintraege, bool verschieben) {
    std::vector<Ref<Objekt>> gelegte;
    std::vector<std::function<void()>> zurueck;
    auto lege = [&] {
        for (const auto& [element, herkunft] : eintraege.Eintraege) {
            const int32_t stelle = verschieben && herkunft ? Stelle(*herkunft, element) : -1;
            if (stelle < 0 && verschieben && herkunft)
                continue;
            gelegte.push_back(element);
            if (stelle < 0)
                continue;
            const Ref<Objekt> entnommen = herkunft->Item(stelle);
            herkunft->RemoveAt(stelle);
            zurueck.push_back([h = herkunft, stelle, entnommen] { h->Insert(stelle, entnommen); });
            if (herkunft == &ziel && stelle < index)
                index--;
        }
        int32_t ort = std::clamp(index, 0, ziel.Count());
        for (const auto& element : gelegte) {
            ort = std::min(ort, ziel.Count()); // it may throw out what it gets
            ziel.Insert(ort, element);
            zurueck.push_back([&ziel, ort] { ziel.RemoveAt(ort); });
            ort++;
        }
    };
    const bool gelungen = Anwendung::Versuche([&] {
        try {
            lege();
        } catch (...) {
            // The target may refuse an item, but none may be lost.
            Sammler weitere;
            for (auto schritt = zurueck.rbegin(); schritt != zurueck.rend(); ++schritt)
                weitere.Versuche(*schritt);
            throw;
        }
    });
    return gelungen && !gelegte.empty();
}

bool Ziehbeginn::Ueberschritten(Point ort) {
    constexpr double Schwelle = 4;
    if (!start_ || (std::abs(ort.X - start_->X) < Schwelle && std::abs(ort.Y - start_->Y) < Schwelle))
        return false;
    Lasse();
    return true;
}

void Ablagemarke::Zeige(FrameworkElement& ziel, const Rect& lage) {
    auto* ebene = OverlayEbene::FuerNeues(ziel);
    if (!ebene)
        return;
    if (!eintrag_ || eintrag_->Besitzer() != &ziel) {
        Verberge();
        linie_ = Neu<Border>();
        eintrag_ = Neu<OverlayEintrag>(ziel);
        eintrag_->SetIsHitTestVisible(false);
        eintrag_->SetChild(linie_);
    }
    const auto akzent = ziel.TryFindResource(Themes::Farben::Akzent);
    linie_->SetBackground(akzent.value_or(nullptr));
    linie_->SetWidth(std::max(0.0, lage.Width));
    linie_->SetHeight(lage.Height);
    eintrag_->Position = ziel.LokalZuWurzel().Transform({lage.X, lage.Y});
    eintrag_->InvalidateArrange();
    if (!eintrag_->VisualParent())
        ebene->Oeffne(eintrag_);
}

void Ablagemarke::Verberge() {
    if (auto* ebene = eintrag_ ? Als<OverlayEbene>(eintrag_->VisualParent()) : nullptr)
        ebene->Schliesse(*eintrag_);
}

} // namespace Tervan::UI::Controls
