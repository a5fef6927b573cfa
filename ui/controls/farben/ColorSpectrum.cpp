/*
 * Shows two parts of a colour as an area and lets the user pick a point on it. Pointer and keys
 * both change a copy of HsvColor and set it as a whole, so the part that is not shown is kept. The
 * property's callback then makes the RGB colour follow, with gleicht_ab_ stopping the way back,
 * and raises ColorChanged. Lage turns a colour into a place and Setze a place into a colour; they
 * must remain inverse to each other and fit the layers painted, or the thumb leaves the pointer.
 */
#include "ui/controls/farben/ColorSpectrum.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/controls/farben/Farbnamen.h"
#include "ui/controls/farben/Farbthema.h"
#include "ui/controls/farben/Farbvorrat.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"

#include <numbers>

namespace Tervan::UI::Automation::Peers {

class ColorSpectrumAutomationPeer final : public PeerFuer<Controls::ColorSpectrum, Provider::IValueProvider> {
    TERVAN_KLASSE(ColorSpectrumAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    // The text is made afresh from the element on each call, so the peer holds nothing that could
    // grow old.
    std::u16string ValueText() const override { return Element().Wertetext(); }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(
            u"Der Text der Farbfläche ist nur lesbar; die Farbe setzen Zeiger, Tastatur oder Code.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Themes::Suche;
using enum ColorSpectrumComponents;

// This default and that of HsvColor are the same opaque white; no callback aligns them before the
// first change.
TERVAN_DEFINIERE(ColorSpectrum, ColorProperty, .DefaultValue = {255, 255, 255, 255},
                 .Changed = &ColorSpectrum::FarbeGeaendert);
TERVAN_DEFINIERE(ColorSpectrum, HsvColorProperty, .DefaultValue = {1, 0, 0, 1},
                 .Changed = &ColorSpectrum::HsvGeaendert, .Coerce = Farbrechnung::Begrenzt);
TERVAN_DEFINIERE(ColorSpectrum, ComponentsProperty, .Changed = &ColorSpectrum::InvalidateVisual,
                 .Validate = IstMitglied<ColorSpectrumComponents>);
TERVAN_DEFINIERE(ColorSpectrum, ShapeProperty, .Changed = &ColorSpectrum::InvalidateVisual,
                 .Validate = IstMitglied<ColorSpectrumShape>);

void ColorSpectrum::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ColorSpectrum::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &ColorSpectrum::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &ColorSpectrum::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &ColorSpectrum::FangVerloren);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ColorSpectrum::BeiTaste);
}

void ColorSpectrum::Aufbau() {
    Control::Aufbau();
    HoereMit();
    // Lage and Setze count x from the left edge, and the Right key raises the value.
    SetValue(FlowDirectionProperty, FlowDirection::LeftToRight, Vorrang::Theme); // never mirrored
    Automation().SetRolle(Automation::AutomationRolle::Schieberegler);
    Automation().SetName(Standardtexte::Text(Standardtext::Farbflaeche));
}

Ref<Automation::Peers::AutomationPeer> ColorSpectrum::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ColorSpectrumAutomationPeer>(*this);
}

std::u16string ColorSpectrum::Wertetext() const {
    const Media::HsvColor& hsv = HsvColor();
    auto teil = [](Standardtext text, double wert) {
        return Verbinde(Standardtexte::Text(text), u" ", int(RundeGerade(wert)));
    };
    // H 210, S 0.5 and V 0.8 are read as 210, 50 % and 80 %, followed by the name of the colour.
    return Verbinde(teil(Standardtext::Farbton, hsv.H), u", ", teil(Standardtext::Saettigung, hsv.S * 100),
                    u" %, ", teil(Standardtext::Helligkeit, hsv.V * 100), u" %, ",
                    Farbnamen::Name(hsv, Standardtexte::Sprache()));
}

// The two forms of the colour -------------------------------------------------------------------------------

void ColorSpectrum::FarbeGeaendert(Media::Color alt, Media::Color neu) {
    InvalidateVisual();
    if (gleicht_ab_)
        return; // who set the other form tells
    // The former HSV colour is handed over too, because black and grey say nothing about the hue,
    // which would otherwise jump.
    Solange(gleicht_ab_, [&] { SetHsvColor(Farbrechnung::Mitgenommen(neu, HsvColor())); });
    ColorChanged(*this, {alt, neu});
}

void ColorSpectrum::HsvGeaendert(const Media::HsvColor&, const Media::HsvColor& neu) {
    InvalidateVisual();
    if (gleicht_ab_)
        return;
    // Read before SetColor replaces it. If only the hue of a grey has changed, the RGB colour
    // stays equal and no event follows.
    const Media::Color alt = Color();
    Solange(gleicht_ab_, [&] { SetColor(neu.ToColor()); });
    if (Color() != alt)
        ColorChanged(*this, {alt, Color()});
}

// Places ----------------------------------------------------------------------------------------------------

Point ColorSpectrum::Lage(const Media::HsvColor& hsv, Size groesse, ColorSpectrumShape form,
                          ColorSpectrumComponents teile) {
    // The ring counts the hue anticlockwise from the right; the sine is subtracted because y grows
    // downwards. On 200 by 200, H 90 and S 0.5 give (100, 50). In a box showing hue and
    // saturation, H 180 and S 0.25 give (100, 150): the upper edge stands for 1.
    const auto [breite, hoehe] = groesse;
    if (form == ColorSpectrumShape::Ring) {
        const double winkel = hsv.H * std::numbers::pi / 180, r = std::min(breite, hoehe) * 0.5 * hsv.S;
        return {breite / 2 + std::cos(winkel) * r, hoehe / 2 - std::sin(winkel) * r};
    }
    return {(teile == SaturationValue ? hsv.S : hsv.H / 360) * breite,
            (1 - (teile == HueSaturation ? hsv.S : hsv.V)) * hoehe};
}

void ColorSpectrum::Setze(Point ort) {
    const double breite = ActualWidth(), hoehe = ActualHeight();
    // Written as a negation so that a size that is not a number is refused too. An area without
    // extent would mean dividing by zero below.
    if (!(breite > 0 && hoehe > 0) || !ort.IstEndlich())
        return;
    Media::HsvColor hsv = HsvColor();
    if (IstRing()) {
        // The way back from Lage: on 200 by 200 the point (100, 150) has dx 0 and dy -50, so atan2
        // gives -90, which becomes 270, and S is 50 / 100 = 0.5. Outside the ring S stays at 1
        // while the hue goes on following the direction.
        const double r = std::min(breite, hoehe) / 2, dx = ort.X - breite / 2, dy = hoehe / 2 - ort.Y;
        const double grad = std::atan2(dy, dx) * 180 / std::numbers::pi;
        hsv.H = grad < 0 ? grad + 360 : grad;
        hsv.S = std::min(std::hypot(dx, dy) / r, 1.0);
    } else {
        // A captured pointer may be far outside, so both shares are held between 0 and 1. The hue
        // ends just below 360, since a full 360 is the same as 0 and could throw the thumb from
        // the right edge to the left.
        const double x = Begrenze(ort.X / breite, 0.0, 1.0), y = 1 - Begrenze(ort.Y / hoehe, 0.0, 1.0);
        if (Components() == SaturationValue)
            hsv.S = x;
        else
            hsv.H = std::min(x * 360, 359.999);
        (Components() == HueSaturation ? hsv.S : hsv.V) = y;
    }
    SetHsvColor(hsv);
}

// Input -----------------------------------------------------------------------------------------------------

void ColorSpectrum::Gedrueckt(Eingabe::PointerEventArgs& e) {
    // While one pointer is held, a press of another is ignored, so two fingers cannot pull the
    // colour to and fro.
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || zeiger_)
        return;
    e.Handled = true;
    Focus();
    // Without the capture no moves would be followed, so the colour is left alone as well.
    if (zeiger_.Nimm(e))
        Setze(e.PositionIn(*this));
}
void ColorSpectrum::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    Setze(e.PositionIn(*this));
}
void ColorSpectrum::Losgelassen(Eingabe::PointerEventArgs& e) {
    // The release sets no colour; that of the last press or move stands.
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}
void ColorSpectrum::FangVerloren(Eingabe::PointerEventArgs& e) {
    // The capture can end without a release. If it were not let go here, the check in Gedrueckt
    // would go on refusing new presses.
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

void ColorSpectrum::BeiTaste(Eingabe::KeyEventArgs& e) {
    // With any modifier but Control the key stays unhandled and others can use it.
    if ((e.Modifikatoren & ~ModifierKeys::Control) != ModifierKeys::None)
        return;
    const double schritt = e.Modifikatoren == ModifierKeys::Control ? 10 : 1;
    // The ring shows hue and saturation whatever Components says, so it has to be asked first here
    // and for the vertical part.
    const bool waagrechtTon = IstRing() || Components() != SaturationValue;
    Media::HsvColor hsv = HsvColor();
    auto waagrecht = [&](double ton, double saettigung) {
        (waagrechtTon ? hsv.H : hsv.S) = waagrechtTon ? ton : saettigung;
    };
    // Steps in whole percent and drops fractions left by the pointer: 0.504 and one step give
    // 51.4, thus 0.51. Nothing is bounded here: 0.95 and a step of 10 make 1.05, which goes to the
    // Coerce of HsvColorProperty.
    auto gehe = [&](double& teil, double weite) { teil = RundeGerade(teil * 100 + weite) / 100; };
    // Refers into the local copy, so nothing is seen outside before SetHsvColor.
    double& senkrecht = IstRing() || Components() == HueSaturation ? hsv.S : hsv.V;
    switch (e.Key) {
    case Key::Home:
        waagrecht(0, 0);
        break;
    case Key::End:
        // The keys stop at 359, as 360 would be the hue of Home again. For the same reason Right
        // does not go round: 355 and a step of 10 end at 359.
        waagrecht(359, 1);
        break;
    case Key::Left:
    case Key::Right:
        if (const double weite = e.Key == Key::Left ? -schritt : schritt; waagrechtTon)
            hsv.H = Begrenze(hsv.H + weite, 0.0, 359.0);
        else
            gehe(hsv.S, weite);
        break;
    case Key::Up:
        gehe(senkrecht, schritt);
        break;
    case Key::Down:
        gehe(senkrecht, -schritt);
        break;
    default:
        return;
    }
    // Also reached when the colour is already at its limit, so the key counts as handled there
    // too.
    SetHsvColor(hsv);
    e.Handled = true;
}

// Drawing ---------------------------------------------------------------------------------------------------

void ColorSpectrum::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    // The opacity and the focus frame in OnRender depend on these two, which have no callback of
    // their own here.
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &IsFocusVisibleProperty)
        InvalidateVisual();
}

/// The thumb and the frame of the focus reach over the edge.
Rect ColorSpectrum::Zeichenbereich() const {
    // Must cover the widest thumb at a corner: its outer ring has a radius of at most 7 + 8 = 15,
    // and half of a pen 8 thick makes it 19. Raising the limit in ZeichneGriff means raising this
    // one.
    constexpr double rand = 20;
    return {-rand, -rand, ActualWidth() + 2 * rand, ActualHeight() + 2 * rand};
}

void ColorSpectrum::OnRender(Media::DrawingContext& zeichnung) {
    if (!(ActualWidth() > 0 && ActualHeight() > 0))
        return;
    zeichnung.PushOpacity(IsEnabled() ? 1 : Farbthema::DeckkraftAus);
    IstRing() ? ZeichneRing(zeichnung) : ZeichneKasten(zeichnung);
    ZeichneGriff(zeichnung);
    zeichnung.Pop();
    // Comes after the Pop, so the frame is not dimmed along with the area.
    if (IsFocusVisible())
        zeichnung.DrawRoundedRectangle(nullptr, Themes::Stift(Suche(*this, Themes::Farben::FokusAussen), 2),
                                       {-3, -3, ActualWidth() + 6, ActualHeight() + 6}, 4, 4);
}

void ColorSpectrum::ZeichneRing(Media::DrawingContext& zeichnung) const {
    const double r = std::min(ActualWidth(), ActualHeight()) / 2;
    // The shapes are made for a circle of radius 1 around the origin. An area of 300 by 200 scales
    // them by 100 and moves them to (150, 100), the same centre and radius as in Lage.
    zeichnung.PushTransform({r, 0, 0, r, ActualWidth() / 2, ActualHeight() / 2});
    const auto& keile = Farbvorrat::Keile();
    // The index of a wedge serves as its hue in degrees, so number and order of the wedges matter.
    for (size_t i = 0; i < keile.size(); i++)
        zeichnung.DrawGeometry(Farbvorrat::Farbton(double(i)), nullptr, keile[i]);
    zeichnung.DrawGeometry(Farbvorrat::WeissVonDerMitte(), nullptr, Farbvorrat::Kreis());
    // Darkens the finished circle evenly: at V 0.75 a quarter of black lies over it.
    zeichnung.DrawGeometry(Farbvorrat::Abdunkeln(1 - HsvColor().V), nullptr, Farbvorrat::Kreis());
    zeichnung.Pop();
}

void ColorSpectrum::ZeichneKasten(Media::DrawingContext& zeichnung) const {
    const double breite = ActualWidth(), hoehe = ActualHeight();
    const Media::HsvColor& hsv = HsvColor();
    auto fuelle = [&](Farbvorrat::Pinsel pinsel) {
        zeichnung.DrawGeometry(pinsel, nullptr, Farbvorrat::Quadrat());
    };
    const double radius = Suche(*this, Farbthema::FlaechenRadius).TopLeft;
    // The clip is set before the scaling, in real units; within the unit square its corners would
    // be stretched with the area.
    zeichnung.PushClip(Media::PathGeometry::RoundedRectangle({0, 0, breite, hoehe}, radius, radius));
    zeichnung.PushTransform(Media::Matrix::CreateScale(breite, hoehe));
    // The hue lies at the bottom, then white for the saturation, then black for the value. This
    // order matters: red at S 0.5 and V 0.5 becomes (255, 128, 128) and then (128, 64, 64), while
    // black before white would end near (191, 128, 128).
    if (Components() == SaturationValue) {
        fuelle(Farbvorrat::Farbton(hsv.H));
        fuelle(Farbvorrat::WeissNachRechts());
        fuelle(Farbvorrat::SchwarzNachUnten());
    } else if (Components() == HueSaturation) {
        fuelle(Farbvorrat::Farbband());
        fuelle(Farbvorrat::WeissNachUnten());
        fuelle(Farbvorrat::Abdunkeln(1 - hsv.V));
    } else {
        fuelle(Farbvorrat::Farbband());
        fuelle(Farbvorrat::Aufhellen(1 - hsv.S));
        fuelle(Farbvorrat::SchwarzNachUnten());
    }
    zeichnung.Pop();
    zeichnung.Pop();
    zeichnung.DrawRoundedRectangle(nullptr, Themes::Stift(Suche(*this, Farbthema::Rand), 1),
                                   {0.5, 0.5, std::max(breite - 1, 0.0), std::max(hoehe - 1, 0.0)}, radius,
                                   radius);
}

/// Two rings, so that one of them is seen on every colour.
void ColorSpectrum::ZeichneGriff(Media::DrawingContext& zeichnung) const {
    const Media::HsvColor& hsv = HsvColor();
    const double dicke = std::min(std::max(Suche<double>(*this, Farbthema::Ringdicke, 2), 1.0), 8.0);
    const auto weiss = Neu<Media::Pen>(Farbvorrat::Aufhellen(1), dicke);
    const auto schwarz = Neu<Media::Pen>(Farbvorrat::Abdunkeln(1), 1);
    // Light means bright and either pale or between hue 40 and 200: full yellow (H 60) counts,
    // full red (H 0) does not, but red at S 0.3 does. On light colours the thin black ring is the
    // inner one, otherwise the white one.
    const bool hell = hsv.V > 0.6 && (hsv.S < 0.5 || (hsv.H > 40 && hsv.H < 200));
    const Point ort = Lage(hsv, {ActualWidth(), ActualHeight()}, Shape(), Components());
    zeichnung.DrawEllipse(nullptr, hell ? schwarz : weiss, ort, 7, 7);
    // The radius grows by the thickness of the white pen, so the rings lie side by side: at 2,
    // they run at 7 and 9.
    zeichnung.DrawEllipse(nullptr, hell ? weiss : schwarz, ort, 7 + dicke, 7 + dicke);
}

} // namespace Tervan::UI::Controls
