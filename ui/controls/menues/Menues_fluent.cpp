#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Mass<Thickness> MenueAbstand{u"Theme.MenueAbstand", {11, 5, 11, 6}};

/// An entry of the menu bar whose menu is open.
bool IstOffenerKopf(const MenuItem& eintrag) {
    return eintrag.IsSubmenuOpen() && eintrag.Role() == MenuItemRole::TopLevelHeader;
}

Pinsel Fuellung(const MenuItem& eintrag) {
    if (!eintrag.IsEnabled())
        return Durchsichtig;
    if (IstOffenerKopf(eintrag))
        return Suche(eintrag, Farben::ZeileGewaehltUeber);
    if (eintrag.IsFocused())
        return Suche(eintrag, Farben::ZeileFokus);
    return eintrag.IsPointerOver() || eintrag.IsSubmenuOpen() ? Suche(eintrag, Farben::ZeileUeber)
                                                              : Durchsichtig;
}

Pinsel Schrift(const MenuItem& eintrag) {
    if (!eintrag.IsEnabled())
        return Suche(eintrag, Farben::TextAus);
    if (IstOffenerKopf(eintrag))
        return Suche(eintrag, Farben::ZeileGewaehltText);
    return Suche(eintrag, eintrag.IsFocused() ? Farben::ZeileFokusText : Farben::TextPrimaer);
}

Pinsel Nebenschrift(const Control& control) { return Suche(control, Farben::TextSekundaer); }

Thickness Zeilenrand(const MenuItem& eintrag) {
    return eintrag.Role() <= MenuItemRole::TopLevelHeader ? Thickness{2, 0, 2, 0} : Thickness{4, 2, 4, 2};
}

template <typename F>
Ref<UIElement> Glyphe(VorlagenKontext& kontext, GlyphenForm form, double groesse, F farbe) {
    auto glyphe = Neu<FluentGlyphe>();
    glyphe->SetForm(form);
    glyphe->SetWidth(groesse);
    glyphe->SetHeight(groesse);
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty, farbe);
    return glyphe;
}

Ref<UIElement> Menueeintrag(MenuItem&, VorlagenKontext& kontext) {
    auto zeile = Neu<Border>();
    MenuItem::Zeile(kontext, *zeile, Glyphe(kontext, GlyphenForm::Haken, 16, Schrift),
                    Glyphe(kontext, GlyphenForm::PfeilRechts, 12, Nebenschrift));
    kontext.Binde(*zeile, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*zeile, Border::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*zeile, FrameworkElement::MarginProperty, Zeilenrand);
    kontext.Binde(*zeile, Border::BackgroundProperty, Fuellung, Blende);

    auto& teile = static_cast<Layout::Panel&>(*zeile->Child());
    kontext.Binde(teile, TextElement::ForegroundProperty, Schrift);
    kontext.Binde(teile.Children[2], TextElement::ForegroundProperty, Nebenschrift); // the keys

    auto flaeche = Klappflaeche(kontext);
    flaeche->SetMinWidth(120);
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(zeile);
    wurzel->FuegeHinzu(MenuItem::Klappe(kontext, flaeche));
    return wurzel;
}

} // namespace

Ref<Style> MenuItem::Aussehen() {
    return Stil<MenuItem>({
        {TemplateProperty, ControlTemplate::Fuer<MenuItem>(Menueeintrag)},
        {PaddingProperty, MenueAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> Menu::Aussehen() {
    return Stil<Menu>({
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {PaddingProperty, {4, 2, 4, 2}},
    });
}

Ref<Style> ContextMenu::Aussehen() {
    return Stil<ContextMenu>({
        {BackgroundProperty, Farben::KlappFlaeche},
        {BorderBrushProperty, Farben::KlappRand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Masse::KlappRadius},
        {PaddingProperty, Masse::KlappAbstand},
        {MinWidthProperty, 120},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> Separator::Aussehen() {
    return Stil<Separator>({
        {BackgroundProperty, Farben::Trennlinie},
        {PaddingProperty, {0, 2, 0, 2}},
    });
}

} // namespace Tervan::UI::Controls
