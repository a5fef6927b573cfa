#pragma once

#include "ui/controls/listen/ItemCollection.h"
#include "ui/controls/listen/VirtualizingLayout.h"
#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/layout/Panel.h"
#include "ui/vorlagen/DataTemplate.h"

#include <map>

namespace Tervan::UI::Controls {

class ContentPresenter;

/// Shows items without a template of its own, containers or selection: just an
/// element for each item in sight, where a layout wants it. Scrolls inside a scroll
/// viewer.
class ItemsRepeater : public Layout::Panel, public Layout::IScrollInhalt {
    TERVAN_KLASSE(ItemsRepeater, Layout::Panel, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)
    TERVAN_STANDARDEREIGNIS(ElementPrepared)

public:
    ItemCollection& Items() const { return *items_; }
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ItemTemplate)
    /// With null, a vertical stack.
    TERVAN_EIGENSCHAFT(Ref<VirtualizingLayout>, Layout)
    /// How far beyond the view elements exist, in lengths of the view, half of it on each side.
    TERVAN_EIGENSCHAFT(double, CacheLength)

    /// An element whose index changes is cleared and prepared again.
    Ereignis<ItemsRepeater&, UIElement&, int32_t /*index*/> ElementPrepared;
    Ereignis<ItemsRepeater&, UIElement&> ElementClearing;

    /// -1 for an element that shows no item at present.
    int32_t GetElementIndex(const UIElement& element) const;
    void BringIndexIntoView(int32_t index);

    Size ExtentSize() const override { return ausdehnung_; }
    Point Offset() const override { return versatz_; }
    void SetOffset(Point offset) override;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    friend class LayoutKontext;
    struct Eintrag {
        Ref<UIElement> Element;
        std::optional<Rect> Platz; // in the content
    };
    using Eintraege = std::map<int32_t, Eintrag>;

    const VirtualizingLayout& GeltendesLayout() const;
    void LayoutGewechselt(VirtualizingLayout* alt, VirtualizingLayout* neu);
    void LayoutGeaendert();
    void QuelleGesetzt() { items_->SetzeQuelle(ItemsSource()); }
    void VorlageGeaendert();
    void ElementeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e);

    Size MissElement(int32_t index, Size platz);
    void PlatziereElement(int32_t index, const Rect& platz);
    bool Zeigt(const UIElement& element, int32_t index) const;
    void MeldeNeuenIndex(UIElement& element);
    int32_t Fokusindex() const;
    Ref<UIElement> Realisiere(int32_t index);
    void Gib(const Ref<UIElement>& element);
    void GibAlle(Eintraege& eintraege);
    void BeschneideVorrat(size_t max);

    const Ref<ItemCollection> items_ = Neu<ItemCollection>();
    const Ref<VirtualizingLayout> stapel_ = Neu<StackLayout>();
    Ref<Objekt> zustand_;              // what the layout remembers; null: nothing yet
    Eintraege realisierte_, naechste_; // the elements that exist, and those of the measure in progress
    std::vector<Ref<ContentPresenter>> vorrat_; // hidden, to be used again
    Point versatz_;
    Size fenster_, ausdehnung_;
    int32_t ausstehenderIndex_ = -1; // to be shown by the next measure
    bool nochmal_ = false;           // the items have changed while they were measured
};

} // namespace Tervan::UI::Controls
