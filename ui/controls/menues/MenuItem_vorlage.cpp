#include "ui/controls/menues/MenuBase.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

namespace {

Visibility WennSichtbar(bool sichtbar) { return sichtbar ? Visibility::Visible : Visibility::Collapsed; }

Ref<FluentGlyphe> Glyphe(VorlagenKontext& kontext, GlyphenForm form, double groesse) {
    auto glyphe = Neu<FluentGlyphe>();
    glyphe->SetForm(form);
    glyphe->SetWidth(groesse);
    glyphe->SetHeight(groesse);
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty,
                  [](const MenuItem& eintrag) { return TextElement::WirksamerVordergrund(eintrag); });
    return glyphe;
}

Ref<UIElement> Tastentext(VorlagenKontext& kontext) {
    auto text = Neu<TextBlock>();
    text->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*text, TextBlock::TextProperty, MenuItem::InputGestureTextProperty);
    kontext.Binde(*text, Visual::VisibilityProperty, [](const MenuItem& eintrag) {
        return WennSichtbar(eintrag.Role() == MenuItemRole::SubmenuItem &&
                            !eintrag.InputGestureText().empty());
    });
    return text;
}

Ref<UIElement> Kopf(VorlagenKontext& kontext) {
    auto kopf = kontext.Teil(u"PART_Kopf", Neu<ContentPresenter>());
    kopf->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*kopf, ContentPresenter::ContentProperty, MenuItem::AnzeigeKopfProperty);
    kontext.Binde(*kopf, ContentPresenter::ContentTemplateProperty, MenuItem::HeaderTemplateProperty);
    return kopf;
}

} // namespace

void MenuItem::Zeile(VorlagenKontext& kontext, Border& zeile, const Ref<UIElement>& haken,
                     const Ref<UIElement>& pfeil) {
    // In a submenu the check mark keeps its room, so that all headers stand below each other.
    kontext.Binde(*haken, VisibilityProperty, [](const MenuItem& eintrag) {
        return eintrag.IsChecked()     ? UI::Visibility::Visible
               : eintrag.IstInLeiste() ? UI::Visibility::Collapsed
                                       : UI::Visibility::Hidden;
    });
    kontext.Binde(*pfeil, VisibilityProperty, [](const MenuItem& eintrag) {
        return WennSichtbar(eintrag.Role() == MenuItemRole::SubmenuHeader);
    });

    auto panel = Neu<DockPanel>();
    auto setze = [&](const Ref<UIElement>& element, Dock seite, const Thickness& rand) {
        DockPanel::SetDock(*element, seite);
        if (auto* mitRand = Als<FrameworkElement>(element))
            mitRand->SetMargin(rand);
        panel->Children.Add(element);
    };
    setze(haken, Dock::Left, {0, 0, 8, 0});
    setze(pfeil, Dock::Right, {16, 0, 0, 0});
    setze(Tastentext(kontext), Dock::Right, {24, 0, 0, 0});
    panel->Children.Add(Kopf(kontext));
    zeile.SetChild(panel);
}

Ref<Popup> MenuItem::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche) {
    flaeche->SetChild(MenuBase::Eintragsrolle(kontext));
    auto popup = kontext.Teil(u"PART_Popup", Neu<Popup>());
    popup->SetChild(flaeche);
    popup->Schrumpft = true;
    popup->SetPlacementTarget(&kontext.Ziel());
    kontext.Binde(*popup, Popup::PlacementProperty, [](const MenuItem& eintrag) {
        return eintrag.Role() == MenuItemRole::TopLevelHeader ? PlacementMode::Bottom : PlacementMode::Right;
    });
    kontext.Binde(*popup, Popup::IsOpenProperty, IsSubmenuOpenProperty);
    return popup;
}

ControlTemplate* MenuItem::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<MenuItem>([](MenuItem&, VorlagenKontext& kontext) {
        auto zeile = Neu<Border>();
        kontext.Binde(*zeile, Border::BackgroundProperty, [](const MenuItem& eintrag) {
            static const Ref<Media::Brush> durchsichtig =
                Neu<Media::SolidColorBrush>(Media::Color{0, 255, 255, 255});
            const Ref<Media::Brush> eigener = eintrag.Background();
            return eigener ? eigener : durchsichtig; // takes presses everywhere
        });
        kontext.Binde(*zeile, Border::PaddingProperty, PaddingProperty);
        Zeile(kontext, *zeile, Glyphe(kontext, GlyphenForm::Haken, 16),
              Glyphe(kontext, GlyphenForm::PfeilRechts, 12));

        auto flaeche = Neu<Border>();
        flaeche->SetPadding({4, 4, 4, 4});
        Flyout::GestalteFlaeche(*flaeche, kontext);
        auto wurzel = Neu<Layout::Grid>();
        wurzel->Children.Add(zeile);
        wurzel->Children.Add(Klappe(kontext, flaeche));
        return wurzel;
    });
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
