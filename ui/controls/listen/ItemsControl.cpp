#include "ui/controls/listen/ItemsControl.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/listen/HeaderedItemsControl.h"
#include "ui/controls/listen/VirtualizingPanel.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/StackPanel.h"
#include "ui/vorlagen/ContentControl.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Aktion = NotifyCollectionChangedAction;
using Layout::Panel;

TERVAN_DEFINIERE(
    ItemsControl, CanReorderItemsProperty, .Changed = [](ItemsControl& control, bool, bool neu) {
        control.SetValue(AllowDropProperty, neu, Vorrang::Theme);
    });
TERVAN_DEFINIERE(ItemsControl, ItemsSourceProperty, .Changed = &ItemsControl::QuelleGesetzt,
                 .Coerce = &ItemsControl::PruefeQuelle);
TERVAN_DEFINIERE(ItemsControl, ItemTemplateProperty, .Changed = &ItemsControl::AlleNeu);
TERVAN_DEFINIERE(ItemsControl, ItemContainerStyleProperty, .Changed = &ItemsControl::AlleNeu);
TERVAN_DEFINIERE(ItemsControl, ItemsPanelProperty, .Changed = &ItemsControl::VorlageGeaendert);
TERVAN_DEFINIERE(ItemsControl, HasItemsPropertyKey);

namespace {

/// On the panel with the containers.
const TervanPropertyKey<Schwach<ItemsControl>> ItemsOwnerPropertyKey{
    ItemsControl::Klasse(), u"ItemsOwner", {.Attached = true}};

/// On a container: its item. One that is the item itself can't hold itself; it carries a sign instead.
const TervanPropertyKey<Ref<Objekt>> ElementDesContainersPropertyKey{
    ItemsControl::Klasse(), u"ElementDesContainers", {.Attached = true}};
struct Selbst final : Objekt {
    static const Ref<Objekt>& Zeichen() {
        static const Ref<Objekt> zeichen = Neu<Selbst>();
        return zeichen;
    }
};

/// More containers would take minutes and gigabytes.
constexpr int32_t Deckel = 100'000;
constexpr int MaxWiederholungen = 8;

} // namespace

ItemsControl::ItemsControl() { items_->CollectionChanged += {this, &ItemsControl::ElementeGeaendert}; }

// Items ---------------------------------------------------------------------------------------

/// Refuses before the property changes, so that the same source can be set again.
IEnumerable* ItemsControl::PruefeQuelle(IEnumerable* quelle) {
    items_->PruefeQuelle(quelle);
    return quelle;
}

void ItemsControl::QuelleGesetzt() { items_->SetzeQuelle(ItemsSource()); }

void ItemsControl::ElementeGeaendert(IEnumerable&, const Args& e) {
    SetHasItems(items_->Count() > 0);
    if (&Anzeige() == items_.get())
        FuehreNach(e);
    OnItemsChanged(e);
}

void ItemsControl::MeldeAnzeigeGeaendert(const Args& e) {
    PruefeZugriff();
    FuehreNach(e);
}

int32_t ItemsControl::AnzeigeAnzahl() const {
    return Anwendung::Versuche([&] { return std::max(Anzeige().Count(), 0); }, 0);
}

Ref<Objekt> ItemsControl::LiesElement(int32_t index) const {
    return Anwendung::Versuche([&] { return Anzeige().Item(index); }, nullptr);
}

int32_t ItemsControl::IndexInAnzeige(const Objektgabe& element) const {
    return Anwendung::Versuche([&] { return Anzeige().IndexOf(element); }, -1);
}

// Containers ------------------------------------------------------------------------------------

bool ItemsControl::IsItemItsOwnContainerOverride(Objekt* item) const {
    return Als<UIElement>(item) != nullptr;
}

Ref<UIElement> ItemsControl::GetContainerForItemOverride() { return Neu<ContentPresenter>(); }

Ref<UIElement> ItemsControl::NeuerContainer() {
    Ref<UIElement> container = GetContainerForItemOverride();
    if (!container)
        throw InvalidOperationException(u"GetContainerForItemOverride hat keinen Container geliefert.");
    return container;
}

void ItemsControl::Bereite(UIElement& container, const Ref<Objekt>& element, int32_t index) {
    container.SetValue(ElementDesContainersPropertyKey, element == &container ? Selbst::Zeichen() : element);
    const int32_t vorher = std::exchange(bereiteterIndex_, index);
    Endlich([&] { PrepareContainerForItemOverride(container, element.get()); },
            [&] { bereiteterIndex_ = vorher; });
}

void ItemsControl::Raeume(UIElement& container) {
    const Ref<Objekt> element = ElementDesContainers(container);
    container.ClearValue(ElementDesContainersPropertyKey);
    ClearContainerForItemOverride(container, element.get());
}

void ItemsControl::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    if (&container == item)
        return;
    if (auto* control = Als<ContentControl>(&container)) {
        control->SetContentTemplate(ItemTemplate());
        control->SetContent(item);
    } else if (IstGenau<ContentPresenter>(&container)) {
        auto& presenter = static_cast<ContentPresenter&>(container);
        presenter.SetContentTemplate(ItemTemplate());
        presenter.SetContent(item);
    }
    if (auto* element = Als<FrameworkElement>(&container)) {
        // An element as its own data would hold itself for ever: what the container has, its content
        // inherits.
        if (Als<UIElement>(item))
            element->ClearValue(DataContextProperty);
        else
            element->SetDataContext(item);
        if (auto* stil = ItemContainerStyle())
            element->SetStyle(stil);
    }
}

void ItemsControl::ClearContainerForItemOverride(UIElement& container, Objekt* item) {
    if (&container == item)
        return;
    if (auto* control = Als<ContentControl>(&container))
        control->SetContent(nullptr);
    else if (auto* presenter = Als<ContentPresenter>(&container))
        presenter->SetContent(nullptr);
    else if (auto* eintrag = Als<UIElement>(item) ? Als<HeaderedItemsControl>(&container) : nullptr)
        eintrag->SetHeader(nullptr); // an element goes where the next container is
}

bool ItemsControl::IstContainer(const UIElement& element) {
    return element.HasLocalValue(ElementDesContainersPropertyKey.Property);
}

Ref<Objekt> ItemsControl::ElementDesContainers(const UIElement& container) {
    Objekt* element = container.GetValue(ElementDesContainersPropertyKey.Property);
    return element == Selbst::Zeichen().get() ? const_cast<UIElement*>(&container) : element;
}

ItemsControl* ItemsControl::GetItemsOwner(const Visual& element) {
    return Als<Panel>(&element) ? element.GetValue(ItemsOwnerPropertyKey.Property).Hole().get() : nullptr;
}

ItemsControl* ItemsControl::ItemsControlFromItemContainer(const UIElement& container) {
    auto* eltern = container.VisualParent();
    return eltern ? GetItemsOwner(*eltern) : nullptr;
}

// The host --------------------------------------------------------------------------------------

ControlTemplate* ItemsControl::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ItemsControl>(
        [](ItemsControl&, VorlagenKontext& k) { return ElementPanel(k); });
    return vorlage.get();
}

Ref<UIElement> ItemsControl::ElementPanel(VorlagenKontext& k) {
    auto* control = Als<ItemsControl>(&k.Ziel());
    if (!control)
        throw InvalidOperationException(u"ElementPanel gehört in die Vorlage eines ItemsControl.");
    return control->ErzeugeHost();
}

Ref<UIElement> ItemsControl::ErzeugeHost() {
    LoeseHost();
    const Ref<ItemsPanelTemplate> vorlage = ItemsPanel();
    const Ref<Panel> panel = vorlage ? vorlage->Baue() : Neu<Layout::StackPanel>();
    if (panel->VisualParent() || panel->VisualChildrenCount() > 0)
        throw InvalidOperationException(u"Die Panel-Vorlage muss ein neues, leeres Panel liefern.");
    panel->SetValue(ItemsOwnerPropertyKey, this);
    panel->Angeordnet += {this, &ItemsControl::HostAngeordnet};
    host_ = panel;
    virtuell_ = Als<VirtualizingPanel>(panel);
    hostNeu_ = true;
    FuehreNach({});
    return panel;
}

void ItemsControl::LoeseHost() {
    const Ref<Panel> panel = std::exchange(host_, nullptr);
    if (!panel)
        return;
    auto* virtuell = std::exchange(virtuell_, nullptr);
    Leere(*panel);
    if (virtuell)
        virtuell->HostVerloren();
    panel->Angeordnet -= {this, &ItemsControl::HostAngeordnet};
    panel->ClearValue(ItemsOwnerPropertyKey);
}

Size ItemsControl::MeasureOverride(Size verfuegbar) {
    if (ApplyTemplate() && !hostNeu_)
        LoeseHost(); // the new template has no place for the items
    hostNeu_ = false;
    return Control::MeasureOverride(verfuegbar);
}

Ref<UIElement> ItemsControl::Container(int32_t index) {
    const Ref<Objekt> element = LiesElement(index);
    Ref<UIElement> container = Als<UIElement>(element);
    if (!container || container->VisualParent() || !IsItemItsOwnContainerOverride(element.get()))
        container = NeuerContainer();
    Bereite(*container, element, index);
    return container;
}

void ItemsControl::FuegeContainerEin(Panel& panel, int32_t index) {
    const Ref<UIElement> container = Container(index);
    if (host_ == &panel)
        panel.FuegeEin(index, container);
    else
        Raeume(*container);
}

void ItemsControl::Entnimm(Panel& panel, int32_t index) {
    const Ref<UIElement> container = &panel.Children[index];
    panel.Entferne(container.get());
    if (IstContainer(*container))
        Raeume(*container);
}

void ItemsControl::Leere(Panel& panel) {
    while (panel.Children.Count() > 0)
        Entnimm(panel, panel.Children.Count() - 1);
}

/// For changes that used containers don't take on, such as the end of a style.
void ItemsControl::AlleNeu() {
    if (virtuell_) {
        Leere(*host_);
        virtuell_->HostVerloren();
    }
    FuehreNach({});
}

void ItemsControl::FuelleAlle() {
    const Ref<Panel> panel = host_;
    Leere(*panel);
    // Making a container may change the items, or the host.
    const int32_t ende = std::min(AnzeigeAnzahl(), Deckel);
    for (int32_t i = 0; i < std::min(ende, AnzeigeAnzahl()) && host_ == panel; i++)
        FuegeContainerEin(*panel, i);
    if (const int32_t anzahl = AnzeigeAnzahl(); anzahl > Deckel && !std::exchange(deckelGemeldet_, true))
        Anwendung::MeldeGrenze(Formatiere(
            u"{0} Elemente in einem nicht virtualisierenden Panel: gezeigt werden die ersten {1}. Für "
            u"grosse Listen ein VirtualizingStackPanel als ItemsPanel nehmen.",
            anzahl, Deckel));
}

namespace {

/// Lets go of an element in a row: others may show it before the next layout binds the row anew.
void Entlasse(UIElement& element, UIElement& container) {
    if (&element == &container)
        static_cast<Panel&>(*container.VisualParent()).Entferne(&element);
    else if (auto* presenter = Als<ContentPresenter>(element.VisualParent()))
        presenter->LeereSofort();
}

} // namespace

void ItemsControl::FuehreNach(const Args& e) {
    if (virtuell_) {
        if (e.Action != Aktion::Add) // long lists are filled one by one
            for (UIElement& container : host_->Kinder<UIElement>())
                if (const Ref<Objekt> item = ElementDesContainers(container);
                    Als<UIElement>(item) && IndexInAnzeige(item) < 0)
                    Entlasse(static_cast<UIElement&>(*item), container);
        return virtuell_->OnItemsChanged(e);
    }
    if (!host_)
        return;
    if (std::exchange(fuehrtNach_, true)) {
        nochmal_ = true;
        return;
    }
    Endlich(
        [&] {
            if (!FuehreEinzelnNach(e))
                FuelleAlle();
            for (int runde = 0; std::exchange(nochmal_, false) && host_ && !virtuell_; runde++) {
                if (runde == MaxWiederholungen)
                    return Anwendung::MeldeGrenze(
                        u"Die Elemente ändern sich bei jedem Nachführen der Container "
                        u"erneut; der Rest entfällt.");
                FuelleAlle();
            }
        },
        [&] { fuehrtNach_ = nochmal_ = false; });
}

/// Does to the containers what was done to the items. False when that can't be right, and all must be made
/// anew.
bool ItemsControl::FuehreEinzelnNach(const Args& e) {
    const bool zieht = e.Action == Aktion::Move;
    const Elemente alte = zieht ? e.NewItems : e.Action == Aktion::Add ? Elemente() : e.OldItems;
    const Elemente neue = e.Action == Aktion::Remove ? Elemente() : e.NewItems;
    const int32_t von = e.Action == Aktion::Replace ? e.NewStartingIndex : e.OldStartingIndex;
    const int32_t nach = e.NewStartingIndex;
    if (!e.Passt() || !Stimmt(alte, von, neue, nach))
        return false;

    const Ref<Panel> panel = host_;
    if (zieht) {
        panel->MoveVisualChild(von, nach);
        panel->InvalidateMeasure();
        return true;
    }
    // Who changes the items or the host meanwhile has all containers made anew.
    auto gilt = [&] { return !nochmal_ && host_ == panel; };
    for (size_t i = 0; i < alte.size() && gilt(); i++)
        Entnimm(*panel, von);
    for (size_t i = 0; i < neue.size() && gilt(); i++)
        FuegeContainerEin(*panel, nach + i);
    return true;
}

/// Whether the containers show the items as they are, once these are out and those are in. Sources tell of
/// wrong places, or tell of a change when the next one has happened.
bool ItemsControl::Stimmt(Elemente alte, int32_t von, Elemente neue, int32_t nach) const {
    const int64_t anzahl = AnzeigeAnzahl(), bleiben = int64_t(host_->Children.Count()) - int64_t(alte.size());
    if (anzahl > Deckel || bleiben + int64_t(neue.size()) != anzahl || (!alte.empty() && von > bleiben) ||
        (!neue.empty() && nach > bleiben))
        return false;
    for (size_t i = 0; i < alte.size(); i++)
        if (!Gleich(ElementDesContainers(host_->Children[von + i]), alte[i]))
            return false;
    for (size_t i = 0; i < neue.size(); i++)
        if (!Gleich(LiesElement(nach + i), neue[i]))
            return false;
    return true;
}

void ItemsControl::BringIndexIntoView(int32_t index) {
    PruefeZugriff();
    if (index < 0 || index >= AnzeigeAnzahl())
        return;
    if (virtuell_)
        return virtuell_->BringIndexIntoView(index);
    // Where a new container stands, and those behind it, only the layout knows.
    if (!host_ || host_->IstLayoutOffen())
        ausstehenderIndex_ = index;
    else if (auto* container = Als<FrameworkElement>(ItemContainerGenerator.ContainerFromIndex(index)))
        container->BringIntoView();
}

void ItemsControl::HostAngeordnet() { BringIndexIntoView(std::exchange(ausstehenderIndex_, -1)); }

double ItemsControl::ZeilenHoehe(int32_t index) const {
    if (const double hoehe = virtuell_ ? virtuell_->WirksameZeilenhoehe() : 0; hoehe > 0)
        return hoehe;
    auto* container = ItemContainerGenerator.ContainerFromIndex(index);
    return container ? container->Lage().Height : 0;
}

Layout::ScrollViewer* ItemsControl::Roller() const {
    return host_ ? Als<Layout::ScrollViewer>(host_->VisualParent()) : nullptr;
}

} // namespace Tervan::UI::Controls
