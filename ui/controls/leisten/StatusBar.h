#pragma once

#include "ui/controls/leisten/Leistenstil.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/layout/Panel.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// A row of fields at the lower edge of a window.
class StatusBar : public ItemsControl {
    TERVAN_KLASSE(StatusBar, ItemsControl, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinHeight=\"24\"")

public:
    static constexpr Leistenstil Trennerstil{u"StatusBar.Separator"};

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override;
    Ref<UIElement> GetContainerForItemOverride() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

/// A field of a status bar.
class StatusBarItem : public ContentControl {
    TERVAN_KLASSE(StatusBarItem, ContentControl, u"Tervan.UI.Controls")

public:
    /// Takes a share of the room that the other fields leave: what follows stands at the right end.
    TERVAN_EIGENSCHAFT(bool, Spring)

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void SpringGeaendert();
};

/// Lays out the fields of a status bar. Where there is too little room, the last ones go first.
class StatusBarPanel : public Layout::Panel {
    TERVAN_KLASSE(StatusBarPanel, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    void Stauche(Size verfuegbar);
};

} // namespace Tervan::UI::Controls
