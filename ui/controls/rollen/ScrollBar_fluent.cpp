#include "ui/controls/rollen/ScrollBar.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

const Farbe LeisteGriff{u"Theme.LeisteGriff", 0x72000000, 0x8BFFFFFF};
const Mass<double> Leistendicke{u"Theme.Leistendicke", 12};
const Mass<double> Griffdicke{u"Theme.Griffdicke", 6}, GriffdickeUeber{u"Theme.GriffdickeUeber", 8};
const Mass<UI::CornerRadius> GriffRadius{u"Theme.GriffRadius", {3, 3, 3, 3}};

bool IstSenkrecht(const ScrollBar& leiste) { return leiste.Orientation() == Layout::Orientation::Vertical; }
/// The pointer is over a bar that has something to scroll.
bool IstOffen(const ScrollBar& leiste) { return leiste.IsPointerOver() && leiste.IsEnabled(); }
double Dicke(const ScrollBar& leiste) { return Suche(leiste, Leistendicke); }
double Breite(const ScrollBar& leiste) { return IstSenkrecht(leiste) ? Dicke(leiste) : Unbestimmt; }
double Hoehe(const ScrollBar& leiste) { return IstSenkrecht(leiste) ? Unbestimmt : Dicke(leiste); }

/// The thumb is slim until the pointer comes.
Thickness Griffrand(const ScrollBar& leiste) {
    const double griff = leiste.IsPointerOver() ? Suche(leiste, GriffdickeUeber) : Suche(leiste, Griffdicke);
    const double rand = std::max(0.0, (Dicke(leiste) - griff) / 2);
    return IstSenkrecht(leiste) ? Thickness{rand, 0, rand, 0} : Thickness{0, rand, 0, rand};
}

/// It can be taken beside what is seen of it, too, as far as the bar is wide.
ControlTemplate* Griffvorlage() {
    static const auto vorlage = ControlTemplate::Fuer<Thumb>([](Thumb&, VorlagenKontext& kontext) {
        auto griff = Neu<Border>();
        kontext.Binde(*griff, Border::BackgroundProperty, Control::BackgroundProperty);
        kontext.Binde(*griff, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
        kontext.Binde(*griff, FrameworkElement::MarginProperty, Control::PaddingProperty);
        auto flaeche = Neu<Border>();
        flaeche->SetBackground(Durchsichtig);
        flaeche->SetChild(griff);
        return flaeche;
    });
    return vorlage.get();
}

/// An arrow at one end, for a line at a time.
Ref<UIElement> Pfeil(VorlagenKontext& kontext, bool vor) {
    auto glyphe = Neu<FluentGlyphe>();
    kontext.Binde(*glyphe, FrameworkElement::WidthProperty, Dicke);
    kontext.Binde(*glyphe, FrameworkElement::HeightProperty, Dicke);
    kontext.Binde(*glyphe, FluentGlyphe::FormProperty, [vor](const ScrollBar& leiste) {
        return IstSenkrecht(leiste) ? vor ? GlyphenForm::PfeilUnten : GlyphenForm::PfeilOben
               : vor                ? GlyphenForm::PfeilRechts
                                    : GlyphenForm::PfeilLinks;
    });
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty, Farben::TextSekundaer);

    static const auto nurInhalt =
        ControlTemplate::Fuer<ContentControl>([](ContentControl&, VorlagenKontext& k) {
            auto flaeche = Neu<Border>();
            k.Binde(*flaeche, Border::BackgroundProperty, Control::BackgroundProperty);
            flaeche->SetChild(ContentControl::Darsteller(k));
            return flaeche;
        });
    auto knopf = kontext.Teil(vor ? u"PART_ZeileVor" : u"PART_ZeileZurueck", ScrollBar::Schaltflaeche());
    knopf->SetTemplate(nurInhalt);
    knopf->SetContent(glyphe);
    kontext.Binde(*knopf, Visual::VisibilityProperty,
                  [](const ScrollBar& leiste) { return WennSichtbar(IstOffen(leiste), Visibility::Hidden); });
    kontext.Binde(*knopf, FrameworkElement::WidthProperty, Breite);
    kontext.Binde(*knopf, FrameworkElement::HeightProperty, Hoehe);
    kontext.Binde(*knopf, DockPanel::DockProperty, [vor](const ScrollBar& leiste) {
        return IstSenkrecht(leiste) ? vor ? Dock::Bottom : Dock::Top : vor ? Dock::Right : Dock::Left;
    });
    return knopf;
}

Ref<UIElement> Leiste(ScrollBar&, VorlagenKontext& kontext) {
    auto bahn = ScrollBar::Bahn(kontext);
    bahn->Thumb()->SetTemplate(Griffvorlage());
    kontext.Binde(*bahn->Thumb(), Control::PaddingProperty, Griffrand);
    kontext.Binde(*bahn, Visual::VisibilityProperty, [](const ScrollBar& leiste) {
        return WennSichtbar(leiste.IsEnabled(), Visibility::Hidden);
    });

    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(Pfeil(kontext, false));
    teile->FuegeHinzu(Pfeil(kontext, true));
    teile->FuegeHinzu(bahn);

    auto wurzel = Neu<Border>();
    wurzel->SetChild(teile);
    kontext.Binde(
        *wurzel, Border::BackgroundProperty,
        [](const ScrollBar& leiste) {
            return IstOffen(leiste) ? Suche(leiste, Farben::LeisteFlaeche) : nullptr;
        },
        Blende);
    kontext.Binde(*wurzel, Border::CornerRadiusProperty,
                  [](const ScrollBar& leiste) { return Ecken(Dicke(leiste) / 2); });
    kontext.Binde(*wurzel, FrameworkElement::WidthProperty, Breite);
    kontext.Binde(*wurzel, FrameworkElement::HeightProperty, Hoehe);
    return wurzel;
}

} // namespace

Ref<Style> ScrollBar::Aussehen() {
    return Stil<ScrollBar>({
        {TemplateProperty, ControlTemplate::Fuer<ScrollBar>(Leiste)},
        {TextElement::ForegroundProperty, LeisteGriff},
        {CornerRadiusProperty, GriffRadius},
    });
}

} // namespace Tervan::UI::Controls
