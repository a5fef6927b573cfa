#pragma once

#include "ui/controls/reiter/SelectorBarItem.h"
#include "ui/layout/TeileCollection.h"

namespace Tervan::UI::Controls {

class Reiterleiste;

/// A row of names of which one is selected, to switch between a few views:
///
///     auto leiste = Neu<SelectorBar>();
///     leiste->Items.Add(zuletzt);
///     leiste->SelectionChanged += {this, &Seite::Wechsle};
class SelectorBar : public Control {
    TERVAN_KLASSE(SelectorBar, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    SelectorBar();

    Layout::TeileCollection<SelectorBarItem> Items;
    /// Null for none.
    SelectorBarItem* SelectedItem() const { return gewaehlt_.get(); }
    void SetSelectedItem(const Ref<SelectorBarItem>& wert);
    Ereignis<SelectorBar&> SelectionChanged;

    /// For those who show something of their own here: makes the items say just that. -1 for no selected one.
    struct Name {
        std::u16string Text;
        Ref<Media::PathGeometry> Icon;
    };
    void Beschrifte(const std::vector<Name>& namen, int32_t gewaehlter);

protected:
    void Aufbau() override;

private:
    friend class SelectorBarItem;
    static void RichteKlasseEin();
    void EintraegeGeaendert();
    void Waehle(Ref<SelectorBarItem> eintrag);
    void SetzeTabHalt();
    void BeiTaste(Eingabe::KeyEventArgs& e);

    const Ref<Reiterleiste> leiste_;
    const Ref<Layout::Panel> reihe_;
    Ref<SelectorBarItem> gewaehlt_;
};

} // namespace Tervan::UI::Controls
