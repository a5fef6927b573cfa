/*
 * Keeps a slider's value, an RGB colour and an HSV colour in step and paints a rail with the
 * colours the slider can reach. Whichever of the three changes first sets the other two while
 * gleicht_ab_ is true; their callbacks then see the flag and neither write back nor raise
 * ColorChanged. The one who began raises the event, after all three agree. Farbbahn holds no
 * colours: it reads them from its slider on each rendering, so a change only has to invalidate it.
 */
#include "ui/controls/farben/ColorSlider.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/controls/farben/Farbthema.h"
#include "ui/controls/farben/Farbvorrat.h"
#include "ui/controls/rollen/RangeBaseAutomationPeer.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Automation::Peers {

class ColorSliderAutomationPeer final : public RangeBaseAutomationPeer, public Provider::IValueProvider {
    TERVAN_KLASSE(ColorSliderAutomationPeer, RangeBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using RangeBaseAutomationPeer::RangeBaseAutomationPeer;

    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Value ? this : RangeBaseAutomationPeer::GetPattern(muster);
    }
    std::u16string ValueText() const override {
        // The peer is made in OnCreateAutomationPeer with a ColorSlider, so the cast holds.
        return static_cast<Controls::ColorSlider&>(Owner()).Wertetext();
    }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(
            u"Der Text des Farbreglers ist nur lesbar; den Wert setzt RangeValue.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Media::GradientStop;

TERVAN_DEFINIERE(ColorSlider, ColorComponentProperty, .Changed = &ColorSlider::KanalGeaendert,
                 .Validate = IstMitglied<Controls::ColorComponent>);
TERVAN_DEFINIERE(ColorSlider, ColorProperty, .DefaultValue = {255, 255, 255, 255},
                 .Changed = &ColorSlider::FarbeGeaendert);
// Both defaults are the same opaque white. They have to agree, as no callback brings them into
// line before the first change.
TERVAN_DEFINIERE(ColorSlider, HsvColorProperty, .DefaultValue = {1, 0, 0, 1},
                 .Changed = &ColorSlider::HsvGeaendert, .Coerce = Farbrechnung::Begrenzt);
TERVAN_DEFINIERE(ColorSlider, IsAlphaMaxForcedProperty, .DefaultValue = true,
                 .Changed = &ColorSlider::ZeichneBahn);
TERVAN_DEFINIERE(ColorSlider, IsSaturationValueMaxForcedProperty, .DefaultValue = true,
                 .Changed = &ColorSlider::ZeichneBahn);

void ColorSlider::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void ColorSlider::Aufbau() {
    Slider::Aufbau();
    // The gradient's direction depends on these two properties of the base class, which have no
    // callback here that would repaint the rail.
    Abonniere(OrientationProperty, Rueckruf<>(this, &ColorSlider::ZeichneBahn));
    Abonniere(IsDirectionReversedProperty, Rueckruf<>(this, &ColorSlider::ZeichneBahn));
    // Gives the slider the range of the initial component, for which no change is reported.
    KanalGeaendert();
}

Ref<Automation::Peers::AutomationPeer> ColorSlider::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ColorSliderAutomationPeer>(*this);
}

// Value and colours -----------------------------------------------------------------------------------------

void ColorSlider::KanalGeaendert() {
    const auto [minimum, maximum] = Farbrechnung::Bereich(ColorComponent());
    // New limits can push the old value to another place. Without the flag, OnValueChanged would
    // take that for a wish of the user and write it into the colour. The limits come before the
    // value, which would otherwise be held to the range of the former component.
    Solange(gleicht_ab_, [&, minimum = minimum, maximum = maximum] {
        SetMinimum(minimum);
        SetMaximum(maximum);
        SetSmallChange(1);
        SetLargeChange(10);
        SetValue(Gelesen());
    });
    ZeichneBahn();
}

void ColorSlider::OnValueChanged(double alt, double neu) {
    // The value is only following here, so the colour stays as it is and just the base class hears
    // of it.
    if (gleicht_ab_)
        return Slider::OnValueChanged(alt, neu);
    const Media::Color vorher = Color();
    const auto [farbe, hsv] = Farbrechnung::Setze(vorher, HsvColor(), ColorComponent(), neu);
    // Both forms come from one calculation and are set together. Without the flag, setting the
    // first would derive the second from it and set the value again.
    Solange(gleicht_ab_, [&, farbe = farbe, hsv = hsv] {
        SetHsvColor(hsv);
        SetColor(farbe);
    });
    Slider::OnValueChanged(alt, neu); // whoever hears of the value finds its colour
    // A new value need not give a new colour: moving the hue of black changes HsvColor only, and
    // then no event is raised.
    if (Color() != vorher)
        ColorChanged(*this, {vorher, Color()});
}

void ColorSlider::FarbeGeaendert(Media::Color alt, Media::Color neu) {
    ZeichneBahn();
    if (gleicht_ab_)
        return; // who began tells
    Solange(gleicht_ab_, [&] {
        // The former HSV colour goes in as well, since a grey or black RGB colour has no hue of
        // its own to tell.
        SetHsvColor(Farbrechnung::Mitgenommen(neu, HsvColor()));
        SetValue(Gelesen());
    });
    ColorChanged(*this, {alt, neu});
}

void ColorSlider::HsvGeaendert(const Media::HsvColor&, const Media::HsvColor& neu) {
    ZeichneBahn();
    if (gleicht_ab_)
        return;
    // Taken before the colour follows, as the event needs the old one. Different HSV colours can
    // give the same RGB colour, hence the comparison below.
    const Media::Color vorher = Color();
    Solange(gleicht_ab_, [&] {
        SetColor(neu.ToColor());
        SetValue(Gelesen());
    });
    if (Color() != vorher)
        ColorChanged(*this, {vorher, Color()});
}

void ColorSlider::ZeichneBahn() {
    // The template may have no such part, or not be applied yet; then there is nothing to repaint.
    if (auto* bahn = GetTemplateChild<Farbbahn>(u"PART_Farbbahn"))
        bahn->InvalidateVisual();
}

std::u16string ColorSlider::Wertetext() const {
    const double wert = Gelesen();
    auto text = [](Standardtext name, double zahl, std::u16string_view einheit = {}) {
        return Verbinde(Standardtexte::Text(name), u" ", int(RundeGerade(zahl)), einheit);
    };
    switch (ColorComponent()) {
    case ColorComponent::Hue:
        return text(Standardtext::Farbton, wert, u"°");
    case ColorComponent::Saturation:
        return text(Standardtext::Saettigung, wert, u" %");
    case ColorComponent::Value:
        return text(Standardtext::Helligkeit, wert, u" %");
    case ColorComponent::Alpha:
        // Alpha runs to 255 but is read out in percent: 128 / 255 * 100 is about 50.2 and gives 50
        // %.
        return text(Standardtext::Deckkraft, wert / 255 * 100, u" %");
    case ColorComponent::Red:
        return text(Standardtext::Rot, wert);
    case ColorComponent::Green:
        return text(Standardtext::Gruen, wert);
    default:
        return text(Standardtext::Blau, wert);
    }
}

// The rail --------------------------------------------------------------------------------------------------

std::pair<Media::Color, Media::Color> ColorSlider::Enden() const {
    Media::Color farbe = Color();
    Media::HsvColor hsv = HsvColor();
    // Works on copies, so the slider's own colour keeps its alpha. Both forms are made opaque, as
    // both go into Setze. For the alpha slider itself this is left out, because alpha is what its
    // rail shows.
    if (IsAlphaMaxForced() && ColorComponent() != ColorComponent::Alpha) {
        farbe.A = 255;
        hsv.A = 1;
    }
    const auto [minimum, maximum] = Farbrechnung::Bereich(ColorComponent());
    return {Farbrechnung::Setze(farbe, hsv, ColorComponent(), minimum).Color,
            Farbrechnung::Setze(farbe, hsv, ColorComponent(), maximum).Color};
}

Rect Farbbahn::Band() const {
    // Centres the rail across its direction and lets it fill the whole length. Lying in a height
    // of 32 with a thickness of 20 it starts at 6; in a height of 12 it starts at 0 and is 12
    // thick.
    const double dicke = Farbthema::Reglerdicke(regler_), breite = ActualWidth(), hoehe = ActualHeight();
    if (regler_.Orientation() == Layout::Orientation::Vertical)
        return {std::max(0.0, (breite - dicke) / 2), 0, std::min(dicke, breite), hoehe};
    return {0, std::max(0.0, (hoehe - dicke) / 2), breite, std::min(dicke, hoehe)};
}

Ref<Media::Brush> Farbbahn::Pinsel(const Rect& band) const {
    std::vector<GradientStop> stufen;
    // Two end colours are enough for every component except the hue, where a straight blend
    // between the ends would miss the hues in between.
    if (regler_.ColorComponent() != ColorComponent::Hue) {
        const auto [anfang, ende] = regler_.Enden();
        stufen = {{0, anfang}, {1, ende}};
    } else if (regler_.IsSaturationValueMaxForced()) {
        stufen = Farbvorrat::Regenbogen();
    } else {
        stufen = Farbvorrat::Regenbogen(regler_.HsvColor().S, regler_.HsvColor().V);
    }
    const bool senkrecht = regler_.Orientation() == Layout::Orientation::Vertical; // then it grows upwards
    // For a standing band of 20 by 200 the gradient runs from (0, 200) to (0, 0), so the minimum
    // is at the bottom; reversing swaps the two points.
    Point anfang{band.X, senkrecht ? band.Bottom() : band.Y},
        ende = senkrecht ? Point{band.X, band.Y} : Point{band.Right(), band.Y};
    if (regler_.IsDirectionReversed())
        std::swap(anfang, ende);
    return Neu<Media::LinearGradientBrush>(std::move(stufen), anfang, ende);
}

void Farbbahn::OnRender(Media::DrawingContext& zeichnung) {
    const Rect band = Band();
    if (band.IsEmpty())
        return;
    // At most half of the shorter side: a band 6 high gets no more than 3, whatever the theme
    // says.
    const double radius = std::min(Themes::Suche(regler_, Farbthema::ReglerRadius).TopLeft,
                                   std::min(band.Width, band.Height) / 2);
    // The chequered ground must come before the gradient, whose transparent end lets it show
    // through. Its squares know nothing of the round corners and are clipped to them; either brush
    // may be missing.
    if (regler_.ColorComponent() == ColorComponent::Alpha) {
        if (const auto grund = Themes::Suche(regler_, Farbthema::Schachbrett1))
            zeichnung.DrawRoundedRectangle(grund, nullptr, band, radius, radius);
        if (const auto felder = Themes::Suche(regler_, Farbthema::Schachbrett2)) {
            zeichnung.PushClip(Media::PathGeometry::RoundedRectangle(band, radius, radius));
            zeichnung.DrawGeometry(felder, nullptr, Farbvorrat::Schachbrett(band, 4));
            zeichnung.Pop();
        }
    }
    zeichnung.DrawRoundedRectangle(Pinsel(band), nullptr, band, radius, radius);
    zeichnung.DrawRoundedRectangle(nullptr, Themes::Stift(Themes::Suche(regler_, Farbthema::Rand), 1), band,
                                   radius, radius);
}

} // namespace Tervan::UI::Controls
