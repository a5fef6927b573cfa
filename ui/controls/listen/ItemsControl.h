#pragma once

#include "ui/controls/listen/ItemCollection.h"
#include "ui/controls/listen/ItemContainerGenerator.h"
#include "ui/controls/listen/ItemsPanelTemplate.h"
#include "ui/vorlagen/Control.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Layout {
class ScrollViewer;
}

namespace Tervan::UI::Controls {

class VirtualizingPanel;

/// Shows any number of items: lists, menus, tool bars, trees.
///
///     auto liste = Neu<ItemsControl>();
///     liste->Items().Add(u"Apfel");
///     liste->Items().Add(Neu<Button>());
///
/// Each item stands in a container, an element that the control makes for it; an
/// item that is an element is its own. The containers stand in a panel, which the
/// control's template places with ElementPanel.
class ItemsControl : public Control {
    TERVAN_KLASSE(ItemsControl, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    ItemsControl();

    ItemCollection& Items() const { return *items_; }
    TERVAN_LESBARE_EIGENSCHAFT(bool, HasItems)
    /// Shown in place of the control's own items, which must have been removed before.
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)

    /// Shows items that are no elements.
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ItemTemplate)
    TERVAN_EIGENSCHAFT(Ref<UI::Style>, ItemContainerStyle)
    /// With null, a vertical stack.
    TERVAN_EIGENSCHAFT(Ref<ItemsPanelTemplate>, ItemsPanel)
    /// The user may drag items to other places.
    TERVAN_EIGENSCHAFT(bool, CanReorderItems)

    const Controls::ItemContainerGenerator ItemContainerGenerator{*this};
    void BringIndexIntoView(int32_t index);

    /// For templates: the panel with the containers.
    static Ref<UIElement> ElementPanel(VorlagenKontext& k);
    /// The control whose containers a panel holds, or null.
    static ItemsControl* GetItemsOwner(const Visual& element);
    static ItemsControl* ItemsControlFromItemContainer(const UIElement& container);
    /// Whether an element shows an item at present.
    static bool IstContainer(const UIElement& element);
    /// Calls `f` for every element that shows an item at present.
    template <typename F>
    void FuerContainer(F&& f) const {
        if (host_)
            for (UIElement& kind : host_->Kinder<UIElement>())
                if (IstContainer(kind))
                    f(kind);
    }
    /// The item that a container shows.
    static Ref<Objekt> ElementDesContainers(const UIElement& container);

    // For panels that are hosts: the items as they are displayed ------------------------------

    int32_t AnzeigeAnzahl() const;
    Ref<Objekt> LiesElement(int32_t index) const;
    int32_t IndexInAnzeige(const Objektgabe& element) const;
    /// Of the row of an item, as far as it is known; else 0.
    double ZeilenHoehe(int32_t index) const;
    /// The panel with the containers, or null.
    Layout::Panel* Host() const { return host_.get(); }
    /// The view in which the panel with the containers scrolls, or null.
    Layout::ScrollViewer* Roller() const;

    bool IstEigenerContainer(const Ref<Objekt>& element) const {
        return IsItemItsOwnContainerOverride(element.get());
    }
    Ref<UIElement> NeuerContainer();
    /// Has a container show an item.
    void Bereite(UIElement& container, const Ref<Objekt>& element, int32_t index);
    void Raeume(UIElement& container);

protected:
    // What kinds of items controls decide -------------------------------------------------------

    virtual bool IsItemItsOwnContainerOverride(Objekt* item) const;
    virtual Ref<UIElement> GetContainerForItemOverride();
    /// The index of the item is BereiteterIndex().
    virtual void PrepareContainerForItemOverride(UIElement& container, Objekt* item);
    virtual void ClearContainerForItemOverride(UIElement& container, Objekt* item);
    int32_t BereiteterIndex() const { return bereiteterIndex_; }

    /// What is displayed, where that is not the items as they are but a sorted or grouped view of them. Its
    /// changes are reported with MeldeAnzeigeGeaendert.
    virtual IList& Anzeige() const { return *items_; }
    void MeldeAnzeigeGeaendert(const NotifyCollectionChangedEventArgs& e);
    /// The items have changed, and the containers with them.
    virtual void OnItemsChanged(const NotifyCollectionChangedEventArgs&) {}

    Size MeasureOverride(Size verfuegbar) override;
    ControlTemplate* StandardVorlage() const override;

private:
    friend class Controls::ItemContainerGenerator;
    using Args = NotifyCollectionChangedEventArgs;
    using Elemente = std::span<const Ref<Objekt>>;

    void QuelleGesetzt();
    IEnumerable* PruefeQuelle(IEnumerable* quelle);
    void ElementeGeaendert(IEnumerable&, const Args& e);

    Ref<UIElement> ErzeugeHost();
    void LoeseHost();
    void HostAngeordnet();
    void AlleNeu();
    void FuehreNach(const Args& e);
    bool FuehreEinzelnNach(const Args& e);
    bool Stimmt(Elemente alte, int32_t von, Elemente neue, int32_t nach) const;
    void FuelleAlle();
    Ref<UIElement> Container(int32_t index);
    void FuegeContainerEin(Layout::Panel& panel, int32_t index);
    void Entnimm(Layout::Panel& panel, int32_t index);
    void Leere(Layout::Panel& panel);

    const Ref<ItemCollection> items_ = Neu<ItemCollection>();
    Ref<Layout::Panel> host_;
    VirtualizingPanel* virtuell_ = nullptr; // the host, if it is one
    int32_t bereiteterIndex_ = -1;
    int32_t ausstehenderIndex_ = -1; // to be brought into view after the layout
    bool hostNeu_ = false;           // made since the last measure
    bool fuehrtNach_ = false;        // containers are being made; who changes the items meanwhile …
    bool nochmal_ = false;           // … has them made again
    bool deckelGemeldet_ = false;
};

} // namespace Tervan::UI::Controls
