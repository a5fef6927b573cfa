#pragma once

#include "ui/controls/farben/Farbrechnung.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// Which two parts of the colour the area shows.
enum class ColorSpectrumComponents : uint8_t { SaturationValue, HueSaturation, HueValue };
TERVAN_AUFZAEHLUNG(ColorSpectrumComponents, SaturationValue, HueSaturation, HueValue)

enum class ColorSpectrumShape : uint8_t {
    Box,
    Ring, // always hue and saturation
};
TERVAN_AUFZAEHLUNG(ColorSpectrumShape, Box, Ring)

/// An area of colours, of which the user picks one with the pointer or the arrow keys.
class ColorSpectrum : public Control {
    TERVAN_KLASSE(ColorSpectrum, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ColorChanged)
    TERVAN_ABLAGE(u"Width=\"200\" Height=\"200\"")

public:
    TERVAN_EIGENSCHAFT(Media::Color, Color)
    /// The same colour; keeps its hue while it is black or grey.
    TERVAN_EIGENSCHAFT(Media::HsvColor, HsvColor)
    TERVAN_EIGENSCHAFT(ColorSpectrumComponents, Components)
    TERVAN_EIGENSCHAFT(ColorSpectrumShape, Shape)
    Ereignis<ColorSpectrum&, const ColorChangedEventArgs&> ColorChanged;

    /// The colour as it is read out.
    std::u16string Wertetext() const;
    /// Where a colour stands on an area of that size.
    static Point Lage(const Media::HsvColor& hsv, Size groesse, ColorSpectrumShape form,
                      ColorSpectrumComponents teile);

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    Rect Zeichenbereich() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    void FarbeGeaendert(Media::Color alt, Media::Color neu);
    void HsvGeaendert(const Media::HsvColor& alt, const Media::HsvColor& neu);

    void Setze(Point ort);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    bool IstRing() const { return Shape() == ColorSpectrumShape::Ring; }
    void ZeichneRing(Media::DrawingContext& zeichnung) const;
    void ZeichneKasten(Media::DrawingContext& zeichnung) const;
    void ZeichneGriff(Media::DrawingContext& zeichnung) const;

    Eingabe::Zeigerfang zeiger_{*this};
    bool gleicht_ab_ = false; // one form of the colour is following the other
};

} // namespace Tervan::UI::Controls
