#pragma once

#include "ui/controls/farben/Farbrechnung.h"
#include "ui/controls/regler/Slider.h"

namespace Tervan::UI::Controls {

class Farbbahn;

/// A slider for one part of a colour, on a rail that shows what would come of it.
class ColorSlider : public Slider {
    TERVAN_KLASSE(ColorSlider, Slider, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ColorChanged)

public:
    /// Decides between what the value can be.
    TERVAN_EIGENSCHAFT(Controls::ColorComponent, ColorComponent)
    TERVAN_EIGENSCHAFT(Media::Color, Color)
    /// The same colour; keeps its hue while it is black or grey.
    TERVAN_EIGENSCHAFT(Media::HsvColor, HsvColor)
    /// The rail shows opaque colours, whatever the alpha is.
    TERVAN_EIGENSCHAFT(bool, IsAlphaMaxForced)
    /// The rail of the hue shows full colours, whatever saturation and value are.
    TERVAN_EIGENSCHAFT(bool, IsSaturationValueMaxForced)
    Ereignis<ColorSlider&, const ColorChangedEventArgs&> ColorChanged;

    /// The colours at both ends of the rail, that of the minimum first.
    std::pair<Media::Color, Media::Color> Enden() const;
    /// The value as it is read out.
    std::u16string Wertetext() const;

protected:
    void Aufbau() override;
    void OnValueChanged(double alt, double neu) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void KanalGeaendert();
    void FarbeGeaendert(Media::Color alt, Media::Color neu);
    void HsvGeaendert(const Media::HsvColor& alt, const Media::HsvColor& neu);
    void ZeichneBahn();
    double Gelesen() const { return Farbrechnung::Lies(Color(), HsvColor(), ColorComponent()); }

    bool gleicht_ab_ = false; // value and colours are following each other
};

/// The rail of a colour slider. Presses go through it to the track.
class Farbbahn final : public FrameworkElement {
    TERVAN_KLASSE(Farbbahn, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit Farbbahn(ColorSlider& regler) : regler_(regler) {}

    /// Where the colours are, in own coordinates.
    Rect Band() const;

protected:
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point) override { return false; }

private:
    Ref<Media::Brush> Pinsel(const Rect& band) const;

    ColorSlider& regler_; // in whose template this stands
};

} // namespace Tervan::UI::Controls
