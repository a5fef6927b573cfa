/*
 * Gives the navigation view, its entries and the app bar their Fluent look. An entry has three
 * templates, a row for the pane and two forms for a bar, and StandardVorlage picks one by where
 * the entry lies. They share the places for icon and badge and end in Zeile, which adds the
 * background, the corners and the mark of the selection. What depends on the entry is bound
 * through functions that read its state, so the templates themselves hold none and can be shared.
 */
#include "basis/text/Unicode.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/controls/navigation/AppBar.h"
#include "ui/controls/navigation/NavigationView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

// NavigationView and AppBar both take their background from here, so that the two look like one
// surface. A change shows in both.
const Farbe NavigationFlaeche{u"Theme.NavigationFlaeche", 0xFFF3F3F3, 0xFF202020};

// The cast is unchecked. It holds because Zeile is the one place that hands this function on, and
// Zeile is used in templates for NavigationViewItem alone.
bool Gewaehlt(const Control& c) { return static_cast<const NavigationViewItem&>(c).IsSelected(); }

/// In a strip with room for nothing else, how the name begins stands for a missing icon.
Ref<Objekt> Zeichen(const NavigationViewItem& eintrag) {
    const Ref<Objekt> icon = eintrag.Icon(), name = eintrag.Content();
    if (const Ref<Media::PathGeometry> pfad = Als<Media::PathGeometry>(icon))
        return PathIcon::Mit(pfad, 16);
    // An icon of another kind is passed on as it is. Without an icon the result is null, unless
    // the entry is compact and its name is something other than an element.
    if (icon || !eintrag.IsKompakt() || !name || Als<UIElement>(name))
        return icon;
    const std::u16string text = name->ToString();
    // Cuts after the first grapheme and not after the first char16_t, which could split a
    // surrogate pair or lose an accent. "Dokumente" gives "D", an empty name gives null.
    return text.empty() ? nullptr : Verpacke(text.substr(0, GraphemLaenge(text, 0)));
}

Ref<ContentPresenter> Symbolplatz(VorlagenKontext& kontext) {
    auto icon = Neu<ContentPresenter>();
    icon->Automation().SetVerborgen(true); // the entry says its name
    icon->SetHorizontalAlignment(HorizontalAlignment::Center);
    icon->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*icon, ContentPresenter::ContentProperty, Zeichen);
    return icon;
}

// Unlike the icon, the badge is not hidden from automation, since the name of the entry does not
// stand for it.
Ref<ContentPresenter> Markenplatz(VorlagenKontext& kontext) {
    auto marke = Neu<ContentPresenter>();
    marke->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*marke, ContentPresenter::ContentProperty, NavigationViewItem::BadgeProperty);
    return marke;
}

// Puts the content into a border that follows the entry. The brush for a selected entry is the one
// found under AuswahlPinselProperty; the style of the view makes it transparent, so by default the
// mark comes from FluentZeile, which gets Gewaehlt for that.
Ref<UIElement> Zeile(VorlagenKontext& kontext, const Ref<UIElement>& inhalt) {
    auto zeile = Neu<Border>();
    kontext.Binde(*zeile, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*zeile, Border::BackgroundProperty, [](const NavigationViewItem& eintrag) {
        return eintrag.IsSelected() ? Pinsel(eintrag.GetValue(NavigationView::AuswahlPinselProperty))
                                    : nullptr;
    });
    zeile->SetChild(inhalt);
    return FluentZeile(kontext, zeile, {Gewaehlt});
}

} // namespace

// The row in the pane. When the entry is compact, name and arrow vanish and the icon keeps its
// place of 40, so that icons do not move when the pane opens or closes.
Ref<UIElement> NavigationViewItem::Bereichszeile(VorlagenKontext& kontext) {
    auto icon = Neu<Border>();
    icon->SetWidth(40); // as the strip of a narrow pane
    icon->SetChild(Symbolplatz(kontext));
    auto marke = Markenplatz(kontext);
    marke->SetMargin({0, 0, 8, 0});
    auto pfeil = Neu<PathIcon>();
    pfeil->SetWidth(10);
    pfeil->SetHeight(10);
    pfeil->SetMargin({4, 0, 12, 0});
    kontext.Binde(*pfeil, PathIcon::DataProperty, [](const NavigationViewItem& eintrag) {
        return eintrag.IsExpanded() ? Symbole::ChevronOben() : Symbole::ChevronUnten();
    });
    kontext.Binde(*pfeil, VisibilityProperty, [](const NavigationViewItem& eintrag) {
        return WennSichtbar(eintrag.IstGruppe() && !eintrag.IsKompakt());
    });
    auto name = Darsteller(kontext);
    kontext.Binde(*name, VisibilityProperty,
                  [](const NavigationViewItem& eintrag) { return WennSichtbar(!eintrag.IsKompakt()); });

    auto zeile = Neu<DockPanel>();
    // Each level moves the content 16 to the right, so an entry of depth 2 starts at 32. The
    // margin is on the panel inside the border, so the background still fills the whole row.
    kontext.Binde(*zeile, MarginProperty, [](const NavigationViewItem& eintrag) {
        return Thickness{16.0 * eintrag.Tiefe(), 0, 0, 0};
    });
    DockPanel::SetDock(*icon, Dock::Left);
    DockPanel::SetDock(*marke, Dock::Right);
    DockPanel::SetDock(*pfeil, Dock::Right);
    // The order decides the places: the panel deals out its edges child by child. The arrow comes
    // before the badge and gets the outer right edge, and the name comes last and takes what is
    // left.
    zeile->FuegeHinzu(icon);
    zeile->FuegeHinzu(pfeil);
    zeile->FuegeHinzu(marke);
    zeile->FuegeHinzu(name);
    return Zeile(kontext, zeile);
}

// The entry in a bar. At the bottom the name stands under the icon in smaller type, at the top
// beside it.
Ref<UIElement> NavigationViewItem::Leisteneintrag(VorlagenKontext& kontext, bool unten) {
    auto stapel = Neu<Layout::StackPanel>();
    stapel->SetOrientation(unten ? Layout::Orientation::Vertical : Layout::Orientation::Horizontal);
    stapel->SetSpacing(unten ? 2 : 8);
    stapel->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    stapel->SetVerticalAlignment(UI::VerticalAlignment::Center);
    stapel->SetMargin(unten ? Thickness{4, 4, 4, 4} : Thickness{10, 4, 10, 4});
    // Set on the stack and not on the name, so that a letter in place of the icon and the badge
    // inherit the size too.
    if (unten)
        TextElement::SetFontSize(*stapel, 12);
    auto name = Darsteller(kontext);
    if (unten)
        name->SetValue(HorizontalAlignmentProperty, UI::HorizontalAlignment::Center);
    auto zeichen = stapel; // below, the badge stands beside the icon: so all names are in one line
    if (unten) {
        zeichen = Neu<Layout::StackPanel>();
        zeichen->SetOrientation(Layout::Orientation::Horizontal);
        zeichen->SetSpacing(4);
        zeichen->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        stapel->FuegeHinzu(zeichen);
    }
    // At the top, zeichen is stapel itself, and these three calls give icon, name, badge in one
    // line. At the bottom, icon and badge go into the inner row, which was added first and so
    // stands above the name.
    zeichen->FuegeHinzu(Symbolplatz(kontext));
    stapel->FuegeHinzu(name);
    zeichen->FuegeHinzu(Markenplatz(kontext));
    return Zeile(kontext, stapel);
}

// The number behind lage_ is the index: 0 is the row in the pane, 1 the entry with the name beside
// the icon, 2 the one with the name below. Whoever reorders or extends the values of lage_ must
// change this array too, as the index is not checked. The static array owns the templates, so the
// bare pointer stays valid.
ControlTemplate* NavigationViewItem::StandardVorlage() const {
    static const Ref<ControlTemplate> vorlagen[] = {
        ControlTemplate::Fuer<NavigationViewItem>(
            [](NavigationViewItem&, VorlagenKontext& kontext) { return Bereichszeile(kontext); }),
        ControlTemplate::Fuer<NavigationViewItem>(
            [](NavigationViewItem&, VorlagenKontext& kontext) { return Leisteneintrag(kontext, false); }),
        ControlTemplate::Fuer<NavigationViewItem>(
            [](NavigationViewItem&, VorlagenKontext& kontext) { return Leisteneintrag(kontext, true); }),
    };
    return vorlagen[int(lage_)].get();
}

// The minimum height of 40 matches the width of the icon's place, which makes a compact row
// square. Zeile binds the radius set here to its border.
Ref<Style> NavigationViewItem::Aussehen() {
    return Stil<NavigationViewItem>({
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, 40},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> AppBar::Aussehen() {
    return Stil<AppBar>({
        {BackgroundProperty, NavigationFlaeche},
        {GerolltHintergrundProperty, Farben::LeisteFlaeche},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> NavigationView::Aussehen() {
    return Stil<NavigationView>({
        {BackgroundProperty, NavigationFlaeche},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {AuswahlPinselProperty, Durchsichtig}, // the rows show it themselves
    });
}

} // namespace Tervan::UI::Controls
