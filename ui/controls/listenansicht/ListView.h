#pragma once

#include "ui/controls/listen/ListBox.h"
#include "ui/controls/listenansicht/Elementgruppen.h"
#include "ui/controls/listenansicht/Elementwert.h"
#include "ui/controls/listenansicht/ViewBase.h"

#include <unordered_set>

namespace Tervan::UI::Controls {

class GridViewColumnHeaderClickEventArgs;
class GridViewHeaderRowPresenter;
class GridViewRowPresenter;

class ListViewItem : public ListBoxItem {
    TERVAN_KLASSE(ListViewItem, ListBoxItem, u"Tervan.UI.Controls")

public:
    /// Shows an item as the view wants it.
    void Zeige(ViewBase* ansicht, Objekt* element);
    bool HatZellenVon(const Objekt* element) const;

private:
    Ref<GridViewRowPresenter> zeile_; // the cells, once there were columns
};

/// A list box that can show its items in several ways: as rows, in columns, as
/// symbols or tiles; and in groups that can be closed.
class ListView : public ListBox {
    TERVAN_KLASSE(ListView, ListBox, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")

public:
    /// With null, plain rows.
    TERVAN_EIGENSCHAFT(Ref<ViewBase>, View)
    /// Items with equal keys stand together, in the order of the first of each.
    TERVAN_EIGENSCHAFT(Ref<Elementwert>, GroupBy)
    static const RoutedEvent<GridViewColumnHeaderClickEventArgs> ColumnHeaderClickEvent;

    const std::vector<ListViewGruppe>& Gruppen() const { return gruppierte_->Gruppen(); }
    bool IstZugeklappt(const ListViewGruppe& gruppe) const { return zugeklappt_.contains(gruppe.Schluessel); }
    void SchalteGruppe(const ListViewGruppe& gruppe);
    /// The view has changed: shows all rows anew.
    void AnsichtGeaendert();
    GridViewHeaderRowPresenter* Kopf() const { return kopf_.get(); }

protected:
    void OnApplyTemplate() override;
    ControlTemplate* StandardVorlage() const override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return IstGenau<ListViewItem>(item); }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<ListViewItem>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    IList& Anzeige() const override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    std::optional<int32_t> Navigationsziel(Eingabe::Key taste, int32_t fokusIndex, int32_t anzahl) override;

private:
    static void RichteKlasseEin();
    ViewBase* PruefeAnsicht(ViewBase* ansicht);
    void AnsichtGewechselt(ViewBase* alt, ViewBase* neu);
    void GruppierungGeaendert();
    void Gruppiere();
    NotifyCollectionChangedEventArgs InGruppen(const NotifyCollectionChangedEventArgs& e);
    Ref<Objekt> GruppeVon(const Ref<Objekt>& element) const;

    std::unordered_set<Ref<Objekt>, WertHash, WertGleich> zugeklappt_; // keys
    Ref<Elementgruppen> gruppierte_ = Neu<Elementgruppen>();           // empty without GroupBy
    Ref<GridViewHeaderRowPresenter> kopf_;
};

} // namespace Tervan::UI::Controls
