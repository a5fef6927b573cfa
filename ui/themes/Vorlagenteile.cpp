#include "ui/themes/Vorlagenteile.h"

#include "ui/media/Pen.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Themes {

using Controls::Border;
using Controls::Control;
using Controls::VorlagenKontext;

Pinsel Suche(const Control& control, const Farbschluessel& schluessel) {
    auto* wert = control.SucheRessource(schluessel);
    return wert ? static_cast<Media::Brush*>(wert->get()) : nullptr;
}

Ref<Media::Pen> Stift(const Pinsel& pinsel, double dicke) {
    return pinsel ? Neu<Media::Pen>(pinsel, dicke) : nullptr;
}

double Suche(const Control& control, const RessourcenSchluessel<double>& schluessel, double sonst) {
    const auto wert = control.TryFindResource(schluessel);
    return wert && IstEndlich(*wert) && *wert >= 0 ? std::min(*wert, 1000.0) : sonst;
}

const Animation::Uebergang<Pinsel> Blende(std::chrono::milliseconds(83), Animation::Interpolationen::Pinsel);
const Pinsel Durchsichtig = Neu<Media::SolidColorBrush>(Media::Color{0, 255, 255, 255});

// Surfaces ----------------------------------------------------------------------------------

/// The theme's own value where the application has put one that no element can have.
template <typename T, typename F>
static T SucheGueltig(const Control& control, const Mass<T>& mass, F istGueltig) {
    const T wert = Suche(control, mass);
    return std::invoke(istGueltig, wert) ? wert : mass.Wert();
}

Ref<Border> Klappflaeche(VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetBorderThickness({1, 1, 1, 1});
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, [](const Control& c) {
        const auto r = SucheGueltig(c, Masse::KlappRadius, &UI::CornerRadius::IstGueltig);
        auto begrenzt = [](double ecke) { return std::min(ecke, 1000.0); };
        return UI::CornerRadius{begrenzt(r.TopLeft), begrenzt(r.TopRight), begrenzt(r.BottomRight),
                                begrenzt(r.BottomLeft)};
    });
    kontext.Binde(*flaeche, Border::PaddingProperty,
                  [](const Control& c) { return SucheGueltig(c, Masse::KlappAbstand, Border::IstRand); });
    kontext.Binde(*flaeche, Border::BackgroundProperty, Farben::KlappFlaeche);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Farben::KlappRand);
    return flaeche;
}

// The focus ---------------------------------------------------------------------------------

namespace {

UI::CornerRadius Plus(const UI::CornerRadius& r, double d) {
    return {std::max(0.0, r.TopLeft + d), std::max(0.0, r.TopRight + d), std::max(0.0, r.BottomRight + d),
            std::max(0.0, r.BottomLeft + d)};
}
Thickness Rundum(double d) { return {d, d, d, d}; }
double Dicke(const Control& c) { return Suche(c, Theme::FokusDicke, 2); }
double Abstand(const Control& c) { return Suche(c, Masse::FokusAbstand); }

void BaueFokusrahmen(VorlagenKontext& kontext) {
    auto innen = Neu<Border>();
    kontext.Binde(*innen, Border::BorderThicknessProperty,
                  [](const Control& c) { return Rundum(Suche(c, Masse::FokusInnenDicke)); });
    kontext.Binde(*innen, Border::BorderBrushProperty, Farben::FokusInnen);
    kontext.Binde(*innen, Border::CornerRadiusProperty,
                  [](const Control& c) { return Plus(c.CornerRadius(), Abstand(c) - Dicke(c)); });

    auto aussen = kontext.Teil(u"PART_Fokus", Neu<Border>());
    aussen->SetChild(innen);
    kontext.Binde(*aussen, Border::BorderThicknessProperty,
                  [](const Control& c) { return Rundum(Dicke(c)); });
    kontext.Binde(*aussen, FrameworkElement::MarginProperty,
                  [](const Control& c) { return Rundum(-Abstand(c)); });
    kontext.Binde(*aussen, Border::BorderBrushProperty, Farben::FokusAussen);
    kontext.Binde(*aussen, Border::CornerRadiusProperty,
                  [](const Control& c) { return Plus(c.CornerRadius(), Abstand(c)); });
    kontext.Binde(*aussen, Visual::VisibilityProperty,
                  [](const Control& c) { return WennSichtbar(c.IsFocusVisible(), Visibility::Hidden); });
    static_cast<Layout::Panel&>(kontext.Wurzel()).FuegeHinzu(aussen);
}

} // namespace

void ZeigeFokus(VorlagenKontext& kontext) {
    kontext.Spaeter(Control::IsFocusVisibleProperty, BaueFokusrahmen);
}

} // namespace Tervan::UI::Themes
