#pragma once

#include "ui/controls/navigation/Page.h"

namespace Tervan::UI::Controls {

class Border;
class SelectorBar;

enum class TabbedPageBarPlacement : uint8_t {
    Auto, // at the bottom where there is little room, within reach of the thumb
    Top,
    Bottom,
};
TERVAN_AUFZAEHLUNG(TabbedPageBarPlacement, Auto, Top, Bottom)

/// Pages that stand beside each other; the user chooses one by its name.
class TabbedPage : public Control {
    TERVAN_KLASSE(TabbedPage, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Children)
    TERVAN_STANDARDEREIGNIS(CurrentPageChanged)

public:
    TabbedPage();

    TERVAN_EIGENSCHAFT(TabbedPageBarPlacement, BarPlacement)
    Layout::TeileCollection<ContentPage> Children;
    ContentPage* CurrentPage() const { return aktuelle_.get(); }
    void SetCurrentPage(const Ref<ContentPage>& value);
    Ereignis<TabbedPage&> CurrentPageChanged;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    void Baue();
    void ReiterGewaehlt(SelectorBar&);

    const Ref<SelectorBar> leiste_;
    const Ref<Border> leistenflaeche_, inhalt_;
    Ref<ContentPage> aktuelle_;
    bool amBoden_ = false;
    bool baut_ = false; // the bar is filled, and nobody has chosen anything
};

} // namespace Tervan::UI::Controls
