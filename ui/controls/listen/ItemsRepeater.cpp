#include "ui/controls/listen/ItemsRepeater.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listen/VirtualizingPanel.h"
#include "ui/core/Anwendung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(ItemsRepeater, ItemsSourceProperty, .Changed = &ItemsRepeater::QuelleGesetzt);
TERVAN_DEFINIERE(ItemsRepeater, ItemTemplateProperty, .Changed = &ItemsRepeater::VorlageGeaendert);
TERVAN_DEFINIERE(ItemsRepeater, LayoutProperty, .Changed = &ItemsRepeater::LayoutGewechselt);
TERVAN_DEFINIERE(
    ItemsRepeater, CacheLengthProperty, .DefaultValue = 1, .Changed = &ItemsRepeater::InvalidateMeasure,
    .Validate = [](double wert) { return wert >= 0 && wert <= 10; });

void ItemsRepeater::Aufbau() {
    Panel::Aufbau();
    items_->CollectionChanged += {this, &ItemsRepeater::ElementeGeaendert};
    stapel_->Geaendert += {this, &ItemsRepeater::LayoutGeaendert};
}

// What changes ---------------------------------------------------------------------------------------

const VirtualizingLayout& ItemsRepeater::GeltendesLayout() const {
    auto* eigenes = Layout();
    return eigenes ? *eigenes : *stapel_;
}

void ItemsRepeater::LayoutGewechselt(VirtualizingLayout* alt, VirtualizingLayout* neu) {
    if (alt)
        alt->Geaendert -= {this, &ItemsRepeater::LayoutGeaendert};
    if (neu)
        neu->Geaendert += {this, &ItemsRepeater::LayoutGeaendert};
    LayoutGeaendert();
}

void ItemsRepeater::LayoutGeaendert() {
    zustand_ = nullptr;
    InvalidateMeasure();
}

void ItemsRepeater::VorlageGeaendert() {
    if (zustand_)
        GeltendesLayout().ElementeGeaendert(*zustand_, -1);
    GibAlle(realisierte_);
    BeschneideVorrat(0);
    InvalidateMeasure();
}

void ItemsRepeater::ElementeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
    using enum NotifyCollectionChangedAction;
    nochmal_ = true;
    const int32_t index = e.Action == Reset  ? -1
                          : e.Action == Add  ? e.NewStartingIndex
                          : e.Action == Move ? std::min(e.NewStartingIndex, e.OldStartingIndex)
                                             : e.OldStartingIndex;
    if (zustand_)
        GeltendesLayout().ElementeGeaendert(*zustand_, index);
    // The elements go along with their items: the user may be typing in one.
    std::vector<Ref<UIElement>> weg, verschobene;
    for (Eintraege* eintraege : {&realisierte_, &naechste_})
        for (const auto& [vorher, eintrag] : std::exchange(*eintraege, {}))
            if (const int32_t ort = Danach(e, vorher); Zeigt(*eintrag.Element, ort)) {
                eintraege->emplace(ort, eintrag);
                if (ort != vorher)
                    verschobene.push_back(eintrag.Element);
            } else {
                weg.push_back(eintrag.Element);
            }
    for (const auto& element : weg)
        Gib(element);
    for (const auto& element : verschobene)
        MeldeNeuenIndex(*element);
    InvalidateMeasure();
}

// Scrolling ------------------------------------------------------------------------------------------

void ItemsRepeater::SetOffset(Point offset) {
    PruefeZugriff();
    ausstehenderIndex_ = -1;
    auto begrenze = [](double neu, double alt, double ganz, double fenster) {
        return std::isnan(neu) ? alt : Begrenze(neu, 0.0, std::max(0.0, ganz - fenster));
    };
    const Point neu = GeltendesLayout().IstWaagrecht()
                          ? Point{begrenze(offset.X, versatz_.X, ausdehnung_.Width, fenster_.Width), 0}
                          : Point{0, begrenze(offset.Y, versatz_.Y, ausdehnung_.Height, fenster_.Height)};
    if (neu == versatz_)
        return;
    versatz_ = neu;
    InvalidateMeasure();
}

void ItemsRepeater::BringIndexIntoView(int32_t index) {
    PruefeZugriff();
    if (index < 0 || index >= items_->Count())
        return;
    ausstehenderIndex_ = index;
    InvalidateMeasure();
}

namespace {

/// Shows an item that is no element. Items may be presenters themselves, so these have a class of their own.
class Halter final : public ContentPresenter {
    TERVAN_KLASSE(Halter, ContentPresenter, u"Tervan.UI.Controls")
};

} // namespace

// Elements ---------------------------------------------------------------------------------------------

int32_t ItemsRepeater::GetElementIndex(const UIElement& element) const {
    for (const Eintraege* eintraege : {&realisierte_, &naechste_})
        for (const auto& [index, eintrag] : *eintraege)
            if (eintrag.Element == &element)
                return index;
    return -1;
}

void ItemsRepeater::MeldeNeuenIndex(UIElement& element) {
    if (GetElementIndex(element) < 0)
        return; // a handler has changed the items again
    ElementClearing(*this, element);
    if (const int32_t index = GetElementIndex(element); index >= 0)
        ElementPrepared(*this, element, index);
}

/// The one that has the keyboard; -1 for none.
int32_t ItemsRepeater::Fokusindex() const {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const Visual* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    while (fokus && fokus->VisualParent() != this)
        fokus = fokus->VisualParent();
    return fokus ? GetElementIndex(static_cast<const UIElement&>(*fokus)) : -1;
}

bool ItemsRepeater::Zeigt(const UIElement& element, int32_t index) const {
    if (index < 0 || index >= items_->Count())
        return false;
    const Ref<Objekt> item = items_->Item(index);
    const auto* halter = Als<Halter>(&element);
    return item == &element || (halter && Gleich<Ref<Objekt>>(halter->Content(), item));
}

Ref<UIElement> ItemsRepeater::Realisiere(int32_t index) {
    const auto gibtEs = [&] { return index < items_->Count(); }; // a handler may remove items meanwhile
    const Ref<Objekt> element =
        gibtEs() ? Anwendung::Versuche([&] { return items_->Item(index); }, nullptr) : nullptr;
    Ref<UIElement> eigenes = Als<UIElement>(element);
    const bool stehtWoanders = eigenes && eigenes->VisualParent() && eigenes->VisualParent() != this;
    if (stehtWoanders)
        eigenes = nullptr; // and its place here stays empty
    if (!eigenes) {
        Ref<ContentPresenter> halter;
        if (vorrat_.empty()) {
            halter = Neu<Halter>();
        } else {
            halter = std::move(vorrat_.back());
            vorrat_.pop_back();
        }
        halter->SetContentTemplate(stehtWoanders ? nullptr : ItemTemplate());
        halter->SetContent(stehtWoanders ? nullptr : element);
        halter->SetDataContext(Als<UIElement>(element) ? nullptr : element.get());
        eigenes = halter;
    }
    if (!eigenes->VisualParent())
        FuegeHinzu(eigenes);
    eigenes->SetVisibility(UI::Visibility::Visible);
    if (gibtEs())
        ElementPrepared(*this, *eigenes, index);
    return eigenes;
}

void ItemsRepeater::Gib(const Ref<UIElement>& element) {
    ElementClearing(*this, *element);
    if (element->VisualParent() != this)
        return; // an item's own element that somebody else shows by now
    auto* halter = Als<Halter>(element);
    if (!halter) {
        Entferne(element.get());
        return;
    }
    halter->SetContent(nullptr);
    halter->SetVisibility(UI::Visibility::Collapsed);
    vorrat_.push_back(halter);
}

void ItemsRepeater::GibAlle(Eintraege& eintraege) {
    for (const auto& [index, eintrag] : std::exchange(eintraege, {}))
        Gib(eintrag.Element);
}

void ItemsRepeater::BeschneideVorrat(size_t max) {
    while (vorrat_.size() > max) {
        const Ref<ContentPresenter> weg = std::move(vorrat_.back());
        vorrat_.pop_back();
        Entferne(weg.get());
    }
}

// Layout -----------------------------------------------------------------------------------------------

Size ItemsRepeater::MissElement(int32_t index, Size platz) {
    auto ort = naechste_.find(index);
    if (ort == naechste_.end()) {
        const auto alte = realisierte_.extract(index);
        Ref<UIElement> bisheriges = alte ? alte.mapped().Element : nullptr;
        if (bisheriges && bisheriges->VisualParent() != this) // somebody else shows it by now
            Gib(std::exchange(bisheriges, nullptr));
        ort = naechste_.emplace(index, Eintrag{bisheriges ? bisheriges : Realisiere(index), {}}).first;
    }
    const Ref<UIElement> element = ort->second.Element;
    element->Measure(platz);
    return element->DesiredSize();
}

void ItemsRepeater::PlatziereElement(int32_t index, const Rect& platz) {
    if (!naechste_.contains(index))
        MissElement(index, {platz.Width, platz.Height});
    if (const auto ort = naechste_.find(index); ort != naechste_.end()) // unless the items have just changed
        ort->second.Platz = platz;
}

Size ItemsRepeater::MeasureOverride(Size verfuegbar) {
    constexpr int MaxLaeufe = 8; // three are nearly always enough
    constexpr size_t MaxVorrat = 16;
    const Ref<VirtualizingLayout> layout = const_cast<VirtualizingLayout*>(&GeltendesLayout());
    if (!zustand_)
        zustand_ = layout->ErzeugeZustand();
    LayoutKontext kontext(*this);
    const Ref<Objekt> zustand = zustand_;
    kontext.Zustand = zustand.get();
    kontext.Waagrecht = layout->IstWaagrecht();
    kontext.ZeigeIndex = std::exchange(ausstehenderIndex_, -1);
    kontext.Quer = kontext.Waagrecht ? verfuegbar.Height : verfuegbar.Width;
    kontext.Fenster = kontext.Waagrecht ? verfuegbar.Width : verfuegbar.Height;
    kontext.Vorrat = std::isfinite(kontext.Fenster) ? CacheLength() * kontext.Fenster / 2 : 0;
    kontext.Versatz = kontext.Waagrecht ? versatz_.X : versatz_.Y;
    for (int i = 0; i < MaxLaeufe; i++) {
        nochmal_ = false;
        kontext.Anzahl = items_->Count();
        kontext.Fokusindex = Fokusindex();
        kontext.ZeigeIndex = std::min(kontext.ZeigeIndex, kontext.Anzahl - 1);
        const double vorher = kontext.Versatz;
        Endlich([&] { layout->Miss(kontext); },
                [&] {
                    GibAlle(realisierte_);
                    realisierte_.swap(naechste_);
                });
        for (auto ort = realisierte_.begin(); ort != realisierte_.end();) {
            const Eintrag eintrag = ort->second;
            if (eintrag.Platz) {
                ++ort;
                continue;
            }
            ort = realisierte_.erase(ort); // only measured
            Gib(eintrag.Element);
        }
        if (!nochmal_ && !kontext.Nochmal && std::abs(kontext.Versatz - vorher) < 0.5)
            break;
    }
    BeschneideVorrat(MaxVorrat);
    std::vector<UIElement*> folge;
    for (const auto& [index, eintrag] : realisierte_)
        folge.push_back(eintrag.Element.get());
    OrdneKinder(*this, folge);
    const Size ganz{kontext.Breite, kontext.Laenge};
    versatz_ = kontext.Waagrecht ? Point{kontext.Versatz, 0} : Point{0, kontext.Versatz};
    ausdehnung_ = kontext.Waagrecht ? Size{ganz.Height, ganz.Width} : ganz;
    fenster_ = verfuegbar;
    return {std::min(verfuegbar.Width, ausdehnung_.Width), std::min(verfuegbar.Height, ausdehnung_.Height)};
}

Size ItemsRepeater::ArrangeOverride(Size endgueltig) {
    for (const auto& [index, eintrag] : Eintraege(realisierte_))
        if (eintrag.Element->VisualParent() == this)
            eintrag.Element->Arrange({eintrag.Platz->X - versatz_.X, eintrag.Platz->Y - versatz_.Y,
                                      eintrag.Platz->Width, eintrag.Platz->Height});
    return endgueltig;
}

} // namespace Tervan::UI::Controls
