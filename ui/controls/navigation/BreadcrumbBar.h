#pragma once

#include "ui/core/daten/IList.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class Button;
class PathIcon;

struct BreadcrumbBarItemClickedEventArgs {
    Ref<Objekt> Item;
    int32_t Index;
};

/// The way to where one is, each station a link back. What finds no room at the beginning goes into a menu.
class BreadcrumbBar : public Control {
    TERVAN_KLASSE(BreadcrumbBar, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ItemClicked)

public:
    BreadcrumbBar();

    /// The first thousand stations are shown.
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)
    Ereignis<BreadcrumbBar&, const BreadcrumbBarItemClickedEventArgs&> ItemClicked;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// A button, and the sign behind it, which the last one lacks.
    struct Station {
        Ref<Objekt> Element;
        Ref<Button> Knopf;
        Ref<PathIcon> Trenner;
    };
    static void RichteKlasseEin();
    void QuelleGewechselt(IEnumerable* alt, IEnumerable* neu);
    void QuelleGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) { Baue(); }
    void Baue();
    Station NeueStation(int32_t index);
    void Beschrifte(Button& knopf, std::u16string_view text) const;
    static Ref<PathIcon> NeuerTrenner();
    void Klicke(int32_t index);
    void ZeigeVersteckte();
    void BeiTaste(Eingabe::KeyEventArgs& e);

    std::vector<Station> stationen_;
    const Ref<Button> mehr_; // "…", which stands for those that are hidden
    const Ref<PathIcon> mehrTrenner_;
    size_t versteckt_ = 0; // so many, from the beginning
};

} // namespace Tervan::UI::Controls
