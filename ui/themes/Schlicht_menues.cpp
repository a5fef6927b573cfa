#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/stil/Style.h"
#include "ui/text/TextElement.h"
#include "ui/themes/SchlichteStile.h"

namespace Tervan::UI::Themes {

using namespace Controls;

namespace {

Ref<Style> Eintrag() {
    auto stil = Neu<Style>(MenuItem::Klasse())->Setze(Control::PaddingProperty, {8, 5, 8, 5});
    // The pointer takes the focus along, so all these mean the same: here the user is.
    for (const auto* zustand :
         {&UIElement::IsPointerOverProperty, &UIElement::IsFocusedProperty, &MenuItem::IsSubmenuOpenProperty})
        stil->Triggers.Add(Neu<Trigger>()
                               ->Und(*zustand, true)
                               ->Setze(Control::BackgroundProperty, Schlichtes::FlaecheGedrueckt));
    stil->Triggers.Add(Neu<Trigger>()
                           ->Und(UIElement::IsEnabledProperty, false)
                           ->Setze(TextElement::ForegroundProperty, Schlichtes::TextBlass));
    return stil;
}

} // namespace

void Schlichtes::GestalteMenues(Theme& theme) {
    ResourceDictionary& ressourcen = *theme.Ressourcen;
    ressourcen.Setze(Flyout::KlappeFlaeche, *ressourcen.TryGet(Flaeche));
    ressourcen.Setze(Flyout::KlappeRand, *ressourcen.TryGet(Rand));
    ressourcen.Setze(Flyout::KlappeRadius, {4, 4, 4, 4});

    theme.SetzeStil(MenuItem::Klasse(), Eintrag());
    theme.SetzeStil(Menu::Klasse(),
                    Neu<Style>(Menu::Klasse())->Setze(Control::BackgroundProperty, FlaecheUeber));
    theme.SetzeStil(Separator::Klasse(),
                    Neu<Style>(Separator::Klasse())->Setze(Control::BackgroundProperty, RandBlass));
    theme.SetzeStil(ContextMenu::Klasse(), Neu<Style>(ContextMenu::Klasse())
                                               ->Setze(Control::BackgroundProperty, Flyout::KlappeFlaeche)
                                               ->Setze(Control::BorderBrushProperty, Flyout::KlappeRand)
                                               ->Setze(Control::CornerRadiusProperty, Flyout::KlappeRadius)
                                               ->Setze(Control::BorderThicknessProperty, {1, 1, 1, 1})
                                               ->Setze(Control::PaddingProperty, {4, 4, 4, 4})
                                               // Not those of the element that the menu belongs to.
                                               ->Setze(TextElement::ForegroundProperty, Theme::Textfarbe)
                                               ->Setze(TextElement::FontSizeProperty, Theme::Schriftgroesse));
}

} // namespace Tervan::UI::Themes
