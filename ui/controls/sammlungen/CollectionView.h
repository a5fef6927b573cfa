#pragma once

#include "ui/controls/listen/Selector.h"
#include "ui/controls/sammlungen/CollectionViewItem.h"
#include "ui/controls/sammlungen/ItemsLayout.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

class Border;
class ItemsRepeater;

enum class ItemsSelectionMode : uint8_t { None, Single, Multiple };
TERVAN_AUFZAEHLUNG(ItemsSelectionMode, None, Single, Multiple)

/// A list of any length with a header, a footer and groups, where the program decides how everything looks.
class CollectionView : public Control {
    TERVAN_KLASSE(CollectionView, Control, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    CollectionView();

    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ItemTemplate)
    /// With null, one row below the other.
    TERVAN_EIGENSCHAFT(Ref<Controls::ItemsLayout>, ItemsLayout)

    /// The source holds groups, which are sequences themselves.
    TERVAN_EIGENSCHAFT(bool, IsGrouped)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, GroupHeaderTemplate)
    /// Without one, groups have no foot.
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, GroupFooterTemplate)

    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Footer)
    /// Shown in place of the list when that is empty.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, EmptyView)

    TERVAN_EIGENSCHAFT(ItemsSelectionMode, SelectionMode)
    Ref<Objekt> SelectedItem() const { return auswahl_.Erstes(); }
    void SetSelectedItem(const Ref<Objekt>& wert);
    static const RoutedEvent<SelectionChangedEventArgs> SelectionChangedEvent;
    /// Of the rows in sight.
    std::vector<UIElement*> GewaehlteZeilen() const;
    /// Where the keys are; null when that is out of sight.
    UIElement* AktuelleZeile() const;

    /// When no more than so many are left below what is seen, the event asks for further ones, once for each
    /// number of entries. -1: never.
    TERVAN_EIGENSCHAFT(int32_t, RemainingItemsThreshold)
    Ereignis<CollectionView&> RemainingItemsThresholdReached;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class CollectionViewItem;
    static void RichteKlasseEin();
    template <typename F>
    void FuerZeilen(F&& f) const;

    /// Items, and the heads and feet of groups, in one row.
    ItemCollection& Eintraege() const;
    void QuelleGewechselt();
    void GruppierungGewechselt();
    void EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e);
    void VorlageGewechselt();
    void LayoutGewechselt();
    void ModusGewechselt();
    void TeileGeaendert();
    void ZeigeLeeres();
    void PruefeNachladen();

    void AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg);
    void ZeigeAuswahl();
    void Geklickt(const CollectionViewItem& zeile);
    int32_t Tastenziel(Eingabe::Key taste) const;
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Auswahlmodell auswahl_;
    const Ref<Border> kopf_, fuss_, leeres_;
    const Ref<ItemsRepeater> wiederholer_;
    const Ref<Layout::ScrollViewer> rolle_;
    const Ref<Layout::Panel> flaeche_; // with all of them
    int32_t gemeldet_ = -1;            // the number of entries when further ones were last asked for
};

} // namespace Tervan::UI::Controls
