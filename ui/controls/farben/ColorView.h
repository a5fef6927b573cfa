#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/farben/ColorSpectrum.h"
#include "ui/controls/listen/Selector.h"

namespace Tervan::UI::Dienste {
class IPipette;
}

namespace Tervan::UI::Controls {

class ColorSlider;
class EingabeaktionEventArgs;
class RangeBase;
class TextBox;
struct WertGeaendertArgs;
enum class Standardtext : uint8_t;

/// In which parts the colour is shown and typed.
enum class ColorModel : uint8_t { Hsva, Rgba };
TERVAN_AUFZAEHLUNG(ColorModel, Hsva, Rgba)

enum class ColorViewLayout : uint8_t {
    Tabs,
    Stacked, // everything at once
};
TERVAN_AUFZAEHLUNG(ColorViewLayout, Tabs, Stacked)

/// Everything with which a colour can be chosen: an area, sliders, numbers, a palette, and the colours of the
/// screen.
class ColorView : public Control {
    TERVAN_KLASSE(ColorView, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ColorChanged)
    TERVAN_ABLAGE(u"Color=\"#0078D4\"")

public:
    TERVAN_EIGENSCHAFT(Media::Color, Color)
    /// The same colour; keeps its hue while it is black or grey.
    TERVAN_EIGENSCHAFT(Media::HsvColor, HsvColor)
    /// Shown beside the colour, for comparison.
    TERVAN_EIGENSCHAFT(std::optional<Media::Color>, PreviousColor)
    Ereignis<ColorView&, const ColorChangedEventArgs&> ColorChanged;

    /// Otherwise all colours are opaque.
    TERVAN_EIGENSCHAFT(bool, IsAlphaEnabled)
    TERVAN_EIGENSCHAFT(Controls::ColorModel, ColorModel)
    TERVAN_EIGENSCHAFT(Controls::ColorSpectrumComponents, ColorSpectrumComponents)
    TERVAN_EIGENSCHAFT(Controls::ColorSpectrumShape, ColorSpectrumShape)
    TERVAN_EIGENSCHAFT(ColorViewLayout, Layout)
    TERVAN_EIGENSCHAFT(int32_t, PaletteColumnCount)
    const std::vector<Media::Color>& PaletteColors() const { return palette_; }
    /// What exceeds the limit is reported and left out.
    void SetPaletteColors(std::vector<Media::Color> farben);
    static constexpr size_t MaxPalette = 1024;

    TERVAN_EIGENSCHAFT(bool, IsAlphaVisible)
    TERVAN_EIGENSCHAFT(bool, IsColorSpectrumVisible)
    TERVAN_EIGENSCHAFT(bool, IsColorComponentsVisible)
    TERVAN_EIGENSCHAFT(bool, IsColorPaletteVisible)
    TERVAN_EIGENSCHAFT(bool, IsHexInputVisible)
    TERVAN_EIGENSCHAFT(bool, IsColorPreviewVisible)
    TERVAN_EIGENSCHAFT(bool, IsEyedropperVisible)

    /// Has the user pick a colour anywhere on the screen.
    Aufgabe<> WaehleVomBildschirmAsync();
    /// Null where the window has none.
    Dienste::IPipette* Pipettendienst() const;

    // For templates: the parts of the colour in the rows of the numbers, and on the slider beside the area.

    static constexpr size_t Kanalzahl = 4;
    Controls::ColorComponent Kanal(size_t zeile) const;
    Controls::ColorComponent Dritter() const;
    static Standardtext Kanalname(Controls::ColorComponent teil);
    static const char16_t* Reglerteil(size_t zeile);
    static const char16_t* Zahlteil(size_t zeile);
    static const char16_t* Nameteil(size_t zeile);

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    Media::Color Erlaubt(Media::Color farbe) const;
    Media::HsvColor Erlaubtes(const Media::HsvColor& hsv) const;
    void FarbeGeaendert(Media::Color alt, Media::Color neu);
    void HsvGeaendert(const Media::HsvColor& alt, const Media::HsvColor& neu);
    void AlphaGeaendert();
    void Uebernimm(Media::Color farbe, const Media::HsvColor& hsv);

    // What the parts show
    void Verteile();
    void ZeigeVorschau();
    void ZeigeKanaele();
    void ZeigePalette();
    void ModellGeaendert();
    void FlaecheGeaendert();
    void PaletteNeu();
    void WaehleSichtbarenReiter();
    bool IstAktiv(const char16_t* reiter) const;

    // What they tell
    void FlaecheMeldet();
    void ReglerMeldet(RangeBase& bereich, const WertGeaendertArgs&);
    void ZahlMeldet(RangeBase& feld, const WertGeaendertArgs& e);
    void PaletteMeldet(UIElement&, SelectionChangedEventArgs& e);
    void ReiterGewechselt(UIElement&, SelectionChangedEventArgs& e);
    void HexEingegeben(UIElement&, EingabeaktionEventArgs& e);
    void HexVerlassen(UIElement&, RoutedEventArgs& e);
    void LiesHex(TextBox& feld);
    void PipetteGeklickt(UIElement&, RoutedEventArgs& e);

    std::vector<Media::Color> palette_;
    bool gleicht_ab_ = false; // one form of the colour is following the other
    bool verteilt_ = false;   // the parts are being told; what they answer doesn't count
    bool pipetteLaeuft_ = false;
};

} // namespace Tervan::UI::Controls
