/*
 * Holds one colour in two forms, ARGB and HSV, and keeps them in step with each other and with the
 * template parts that show and edit it. What a part reports goes through Uebernimm, which writes
 * both forms, refreshes the parts through Verteile and then raises ColorChanged. A colour set from
 * outside enters through the property callbacks and ends in the same distribution. Two flags break
 * the circles: gleicht_ab_ silences the callback of the form that follows, verteilt_ drops the
 * answers of parts being filled. Parts are looked up by name when needed, and a template may leave
 * them out.
 */
#include "ui/controls/farben/ColorView.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/controls/farben/ColorSlider.h"
#include "ui/controls/farben/Farbfeld.h"
#include "ui/controls/farben/Farbnamen.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/daten/Validation.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

class ColorViewAutomationPeer final : public PeerFuer<Controls::ColorView> {
    TERVAN_KLASSE(ColorViewAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    // A name set on the element wins; without one the peer falls back to the standard text for a
    // colour.
    std::u16string GetName() const override {
        const std::u16string& name = Element().Automation().Name();
        return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::Farbe) : name;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(ColorView, ColorProperty, .DefaultValue = {255, 255, 255, 255},
                 .Changed = &ColorView::FarbeGeaendert, .Coerce = &ColorView::Erlaubt);
// Alpha 1, hue 0, saturation 0 and value 1 is the same opaque white as the default of Color, so
// both forms agree before anything is set.
TERVAN_DEFINIERE(ColorView, HsvColorProperty, .DefaultValue = {1, 0, 0, 1},
                 .Changed = &ColorView::HsvGeaendert, .Coerce = &ColorView::Erlaubtes);
TERVAN_DEFINIERE(ColorView, PreviousColorProperty, .Changed = &ColorView::ZeigeVorschau);
TERVAN_DEFINIERE(ColorView, IsAlphaEnabledProperty, .DefaultValue = true,
                 .Changed = &ColorView::AlphaGeaendert);
TERVAN_DEFINIERE(ColorView, ColorModelProperty, .Changed = &ColorView::ModellGeaendert,
                 .Validate = IstMitglied<Controls::ColorModel>);
TERVAN_DEFINIERE(ColorView, ColorSpectrumComponentsProperty, .Changed = &ColorView::FlaecheGeaendert,
                 .Validate = IstMitglied<Controls::ColorSpectrumComponents>);
TERVAN_DEFINIERE(ColorView, ColorSpectrumShapeProperty, .Changed = &ColorView::FlaecheGeaendert,
                 .Validate = IstMitglied<Controls::ColorSpectrumShape>);
TERVAN_DEFINIERE(ColorView, LayoutProperty, .Changed = &ColorView::VorlageGeaendert,
                 .Validate = IstMitglied<ColorViewLayout>);
TERVAN_DEFINIERE(
    ColorView, PaletteColumnCountProperty, .DefaultValue = 10, .Changed = &ColorView::PaletteNeu,
    .Validate = [](int32_t anzahl) { return anzahl >= 1 && anzahl <= 64; });
TERVAN_DEFINIERE(ColorView, IsAlphaVisibleProperty, .DefaultValue = true);
// Hiding a section may hide the one whose tab is selected, so the three section switches share a
// callback that moves the selection on.
TERVAN_DEFINIERE(ColorView, IsColorSpectrumVisibleProperty, .DefaultValue = true,
                 .Changed = &ColorView::WaehleSichtbarenReiter);
TERVAN_DEFINIERE(ColorView, IsColorComponentsVisibleProperty, .DefaultValue = true,
                 .Changed = &ColorView::WaehleSichtbarenReiter);
TERVAN_DEFINIERE(ColorView, IsColorPaletteVisibleProperty, .DefaultValue = true,
                 .Changed = &ColorView::WaehleSichtbarenReiter);
TERVAN_DEFINIERE(ColorView, IsHexInputVisibleProperty, .DefaultValue = true);
TERVAN_DEFINIERE(ColorView, IsColorPreviewVisibleProperty, .DefaultValue = true);
TERVAN_DEFINIERE(ColorView, IsEyedropperVisibleProperty, .DefaultValue = true);

void ColorView::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // its parts are
}

void ColorView::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    palette_ = Farbpalette::Standard();
}

Ref<Automation::Peers::AutomationPeer> ColorView::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ColorViewAutomationPeer>(*this);
}

// The colour ------------------------------------------------------------------------------------------------

Media::Color ColorView::Erlaubt(Media::Color farbe) const {
    // With alpha switched off, {3, 128, 255, 64} becomes {255, 128, 255, 64} before it is stored.
    if (!IsAlphaEnabled())
        farbe.A = 255;
    return farbe;
}

Media::HsvColor ColorView::Erlaubtes(const Media::HsvColor& hsv) const {
    Media::HsvColor erlaubtes = Farbrechnung::Begrenzt(hsv);
    if (!IsAlphaEnabled())
        erlaubtes.A = 1;
    return erlaubtes;
}

// Runs its body only when Color itself was set from outside. The HSV form is derived with the
// previous one at hand, so that a grey or black keeps the old hue: grey after blue still has hue
// 240.
void ColorView::FarbeGeaendert(Media::Color alt, Media::Color neu) {
    if (gleicht_ab_)
        return; // who began tells
    Solange(gleicht_ab_, [&] { SetHsvColor(Farbrechnung::Mitgenommen(neu, HsvColor())); });
    Verteile();
    ColorChanged(*this, {alt, neu});
}

void ColorView::HsvGeaendert(const Media::HsvColor&, const Media::HsvColor& neu) {
    if (!gleicht_ab_)
        Uebernimm(neu.ToColor(), neu);
}

// Switching alpha off makes both forms opaque in one step, which raises ColorChanged if the colour
// was translucent. Switching it on leaves the colour alone, but the parts must be refreshed
// because the hex text gains its two alpha digits.
void ColorView::AlphaGeaendert() {
    if (!IsAlphaEnabled()) {
        Media::Color farbe = Color();
        Media::HsvColor hsv = HsvColor();
        farbe.A = 255;
        hsv.A = 1;
        return Uebernimm(farbe, hsv);
    }
    Verteile();
}

// The common way in for a colour whose two forms are both known. Writing them together keeps
// either callback from deriving one from the other, which would lose the hue of a grey.
void ColorView::Uebernimm(Media::Color farbe, const Media::HsvColor& hsv) {
    const Media::Color alt = Color();
    const Media::HsvColor neu = hsv; // may be the very one that is written
    Solange(gleicht_ab_, [&] {
        SetHsvColor(neu);
        SetColor(farbe);
    });
    Verteile();
    // Color is read back because coercion may have altered what was passed in. A new hue on white
    // changes only HsvColor, so the parts move but no event is raised.
    if (Color() != alt)
        ColorChanged(*this, {alt, Color()});
}

// Parts of the colour ---------------------------------------------------------------------------------------

ColorComponent ColorView::Kanal(size_t zeile) const {
    using enum ColorComponent;
    // Alpha takes the last row in both models, so only the first three rows change their meaning.
    // The row must be below Kanalzahl, since nothing checks it.
    static constexpr Controls::ColorComponent hsva[] = {Hue, Saturation, Value, Alpha};
    static constexpr Controls::ColorComponent rgba[] = {Red, Green, Blue, Alpha};
    return (ColorModel() == ColorModel::Hsva ? hsva : rgba)[zeile];
}

// Finds the component that the area doesn't cover, for the slider beside it. The default case is
// an area of saturation and value, which leaves the hue.
ColorComponent ColorView::Dritter() const {
    if (ColorSpectrumShape() == ColorSpectrumShape::Ring) // which has the other two
        return ColorComponent::Value;
    switch (ColorSpectrumComponents()) {
    case ColorSpectrumComponents::HueSaturation:
        return ColorComponent::Value;
    case ColorSpectrumComponents::HueValue:
        return ColorComponent::Saturation;
    default:
        return ColorComponent::Hue;
    }
}

Standardtext ColorView::Kanalname(Controls::ColorComponent teil) {
    return Standardtext(int(Standardtext::Farbton) + int(teil)); // both stand in the same order
}

const char16_t* ColorView::Reglerteil(size_t zeile) {
    static constexpr const char16_t* namen[] = {u"PART_Kanal1", u"PART_Kanal2", u"PART_Kanal3",
                                                u"PART_Kanal4"};
    return namen[zeile];
}
const char16_t* ColorView::Zahlteil(size_t zeile) {
    static constexpr const char16_t* namen[] = {u"PART_Zahl1", u"PART_Zahl2", u"PART_Zahl3", u"PART_Zahl4"};
    return namen[zeile];
}
const char16_t* ColorView::Nameteil(size_t zeile) {
    static constexpr const char16_t* namen[] = {u"PART_Name1", u"PART_Name2", u"PART_Name3", u"PART_Name4"};
    return namen[zeile];
}

// What the parts show ---------------------------------------------------------------------------------------

void ColorView::OnApplyTemplate() {
    if (auto* flaeche = GetTemplateChild<ColorSpectrum>(u"PART_Spektrum"))
        flaeche->Abonniere(ColorSpectrum::HsvColorProperty, Rueckruf<>(this, &ColorView::FlaecheMeldet));
    auto verbinde = [this](const char16_t* name) {
        if (auto* regler = GetTemplateChild<ColorSlider>(name))
            regler->ValueChanged += {this, &ColorView::ReglerMeldet};
    };
    verbinde(u"PART_Dritter");
    verbinde(u"PART_AlphaFlaeche");
    for (size_t i = 0; i < Kanalzahl; i++) {
        verbinde(Reglerteil(i));
        if (auto* zahl = GetTemplateChild<RangeBase>(Zahlteil(i)))
            zahl->ValueChanged += {this, &ColorView::ZahlMeldet};
    }
    // Typed text is read when the field's input action fires or the focus leaves, not with each
    // key, so a half-typed value isn't reported as unreadable.
    if (auto* hex = GetTemplateChild<TextBox>(u"PART_Hex")) {
        hex->AddHandler(TextBox::EingabeaktionAusgeloestEvent, {this, &ColorView::HexEingegeben});
        hex->AddHandler(LostFocusEvent, {this, &ColorView::HexVerlassen});
    }
    if (auto* liste = GetTemplateChild<Selector>(u"PART_Palette"))
        liste->AddHandler(Selector::SelectionChangedEvent, {this, &ColorView::PaletteMeldet});
    if (auto* reiter = GetTemplateChild<Selector>(u"PART_Reiter"))
        reiter->AddHandler(Selector::SelectionChangedEvent, {this, &ColorView::ReiterGewechselt});
    if (auto* pipette = GetTemplateChild<ButtonBase>(u"PART_Pipette"))
        pipette->AddHandler(ButtonBase::ClickEvent, {this, &ColorView::PipetteGeklickt});
    // The tab comes first because IstAktiv asks for the selected one. ModellGeaendert then sets
    // names and limits before it distributes the colour, so the numbers are clamped to the right
    // range.
    WaehleSichtbarenReiter();
    ModellGeaendert();
    FlaecheGeaendert();
    PaletteNeu();
}

/// Sections that nobody sees are told when they come into sight.
bool ColorView::IstAktiv(const char16_t* reiter) const {
    // Without a tab bar, all sections count as visible and are refreshed each time.
    auto* leiste = GetTemplateChild<TabControl>(u"PART_Reiter");
    return !leiste || leiste->SelectedItem() == GetTemplateChild<TabItem>(reiter);
}

// A nested call returns at once; the outer round is already filling the parts. The area, its
// sliders and the preview are always told, while the channel and palette sections wait until their
// tab is selected and ReiterGewechselt calls here again.
void ColorView::Verteile() {
    if (verteilt_)
        return;
    Solange(verteilt_, [&] {
        const Media::HsvColor hsv = HsvColor();
        if (auto* flaeche = GetTemplateChild<ColorSpectrum>(u"PART_Spektrum"))
            flaeche->SetHsvColor(hsv);
        for (const char16_t* name : {u"PART_Dritter", u"PART_AlphaFlaeche"})
            if (auto* regler = GetTemplateChild<ColorSlider>(name))
                regler->SetHsvColor(hsv);
        ZeigeVorschau();
        if (IstAktiv(u"PART_ReiterKanaele"))
            ZeigeKanaele();
        if (IstAktiv(u"PART_ReiterPalette"))
            ZeigePalette();
    });
}

void ColorView::ZeigeVorschau() {
    if (auto* vorschau = GetTemplateChild<Farbfeld>(u"PART_Vorschau"))
        vorschau->Zeige(Color(), PreviousColor());
    if (auto* feld = GetTemplateChild<Farbfeld>(u"PART_Farbfeld"))
        feld->Zeige(Color());
}

void ColorView::ZeigeKanaele() {
    for (size_t i = 0; i < Kanalzahl; i++) {
        if (auto* regler = GetTemplateChild<ColorSlider>(Reglerteil(i)))
            regler->SetHsvColor(HsvColor());
        // Lies gets both forms, since a row may show a part of either. For {255, 128, 64, 64} the
        // second row shows 50 for the saturation under Hsva, and 64 for green under Rgba.
        if (auto* zahl = GetTemplateChild<RangeBase>(Zahlteil(i)))
            zahl->SetValue(Begrenze(Farbrechnung::Lies(Color(), HsvColor(), Kanal(i)), zahl->Minimum(),
                                    zahl->Maximum()));
    }
    if (auto* hex = GetTemplateChild<TextBox>(u"PART_Hex")) {
        // The longest text is "#AARRGGBB" with nine characters. There is no room for a terminator
        // and none is needed, as the view takes its length from Hex.
        char16_t text[9];
        const std::u16string_view neu(text, Farbrechnung::Hex(Color(), text, IsAlphaEnabled()));
        if (hex->Text() != neu)
            hex->SetText(std::u16string(neu));
        // The field now shows a valid colour, so an error left by an earlier unreadable text has
        // to go.
        Bindung::Validation::Setze(*hex, std::nullopt);
    }
}

void ColorView::ZeigePalette() {
    auto* liste = GetTemplateChild<Selector>(u"PART_Palette");
    if (!liste)
        return;
    // The match is exact, alpha included, and the first of several equal entries wins. A colour
    // outside the palette gives -1, which clears the selection.
    const auto ort = std::ranges::find(palette_, Color());
    const int32_t index = ort == palette_.end() ? -1 : int32_t(ort - palette_.begin());
    if (liste->SelectedIndex() != index)
        liste->SetSelectedIndex(index);
}

// Limits change under verteilt_ because a number pushed by its new range would otherwise come back
// through ZahlMeldet as if it had been typed, and be read in the new model.
void ColorView::ModellGeaendert() {
    Solange(verteilt_, [&] {
        for (size_t i = 0; i < Kanalzahl; i++) {
            const auto [minimum, maximum] = Farbrechnung::Bereich(Kanal(i));
            const std::u16string name = Standardtexte::Text(Kanalname(Kanal(i)));
            if (auto* regler = GetTemplateChild<ColorSlider>(Reglerteil(i))) {
                regler->SetColorComponent(Kanal(i));
                regler->Automation().SetName(name);
            }
            if (auto* zahl = GetTemplateChild<RangeBase>(Zahlteil(i))) {
                zahl->SetMinimum(minimum);
                zahl->SetMaximum(maximum);
                zahl->Automation().SetName(name);
            }
            if (auto* text = GetTemplateChild<TextBlock>(Nameteil(i)))
                text->SetText(name);
        }
    });
    // Has to stand outside the block above: while verteilt_ is set, Verteile returns without doing
    // anything.
    Verteile();
}

// Shape and components together decide which part is left for the slider, so a change of either
// sets both the area and the slider, including the name that the slider gives to automation.
void ColorView::FlaecheGeaendert() {
    if (auto* flaeche = GetTemplateChild<ColorSpectrum>(u"PART_Spektrum")) {
        flaeche->SetComponents(ColorSpectrumComponents());
        flaeche->SetShape(ColorSpectrumShape());
    }
    if (auto* regler = GetTemplateChild<ColorSlider>(u"PART_Dritter")) {
        regler->SetColorComponent(Dritter());
        regler->Automation().SetName(Standardtexte::Text(Kanalname(Dritter())));
    }
}

// Keeps the first MaxPalette colours and puts them in use before it reports the surplus. The error
// goes to the application instead of being thrown, so the caller carries on with a working
// palette.
void ColorView::SetPaletteColors(std::vector<Media::Color> farben) {
    const bool zuViele = farben.size() > MaxPalette;
    if (zuViele)
        farben.resize(MaxPalette);
    palette_ = std::move(farben);
    PaletteNeu();
    if (zuViele)
        Anwendung::Melde(std::make_exception_ptr(ArgumentException(
            Verbinde(u"Die Palette hat mehr als ", MaxPalette, u" Farben; die weiteren bleiben weg."),
            u"PaletteColors")));
}

// Also runs when the column count changes. Refilling the list can disturb its selection, so this
// happens under verteilt_ and the entry of the current colour is selected again afterwards.
void ColorView::PaletteNeu() {
    if (auto* liste = GetTemplateChild<Farbkachelliste>(u"PART_Palette"))
        Solange(verteilt_, [&] {
            liste->Zeige(palette_, PaletteColumnCount());
            ZeigePalette();
        });
}

void ColorView::WaehleSichtbarenReiter() {
    auto* reiter = GetTemplateChild<TabControl>(u"PART_Reiter");
    if (!reiter)
        return;
    // The order is that of the tabs: area, components, palette. A template with a tab bar has to
    // keep to these three positions.
    const bool sichtbar[] = {IsColorSpectrumVisible(), IsColorComponentsVisible(), IsColorPaletteVisible()};
    const int32_t gewaehlt = reiter->SelectedIndex();
    // A visible selection stays. Otherwise the first visible section is taken; if none is, find
    // yields 3 and the remainder turns that into tab 0.
    if (gewaehlt < 0 || !sichtbar[gewaehlt])
        reiter->SetSelectedIndex(int32_t(std::ranges::find(sichtbar, true) - sichtbar) % 3);
}

// What they tell --------------------------------------------------------------------------------------------

/// Grey and black have a hue, too: the one that they get with more saturation and light.
void ColorView::FlaecheMeldet() {
    auto* flaeche = verteilt_ ? nullptr : GetTemplateChild<ColorSpectrum>(u"PART_Spektrum");
    if (flaeche)
        Uebernimm(flaeche->HsvColor().ToColor(), flaeche->HsvColor());
}

// The cast holds because only OnApplyTemplate attaches this handler, and only to ColorSlider
// parts. Both forms are taken from the slider, so its hue outlasts a value of 0.
void ColorView::ReglerMeldet(RangeBase& bereich, const WertGeaendertArgs&) {
    const auto& regler = static_cast<ColorSlider&>(bereich);
    if (!verteilt_)
        Uebernimm(regler.Color(), regler.HsvColor());
}

// The row is found by comparing the sender with the current parts, so a field of a replaced
// template changes nothing. Under Rgba, 255 in the second row turns {255, 128, 64, 64} into {255,
// 128, 255, 64}.
void ColorView::ZahlMeldet(RangeBase& feld, const WertGeaendertArgs& e) {
    for (size_t i = 0; i < Kanalzahl && !verteilt_; i++)
        if (&feld == GetTemplateChild<RangeBase>(Zahlteil(i))) {
            const auto [farbe, hsv] = Farbrechnung::Setze(Color(), HsvColor(), Kanal(i), e.NeuerWert);
            return Uebernimm(farbe, hsv);
        }
}

void ColorView::PaletteMeldet(UIElement& liste, SelectionChangedEventArgs& e) {
    e.Handled = true; // the tabs around have a selection, too
    // No selection is -1, which becomes a huge size_t and fails the range check below.
    const auto index = size_t(static_cast<Selector&>(liste).SelectedIndex());
    if (!verteilt_ && index < palette_.size())
        Uebernimm(palette_[index], Farbrechnung::Mitgenommen(palette_[index], HsvColor()));
}

void ColorView::ReiterGewechselt(UIElement& reiter, SelectionChangedEventArgs& e) {
    // Selection events of controls inside the tabs can arrive here too; only a change of the tab
    // bar itself brings a new section into sight.
    if (e.Source == &reiter)
        Verteile();
}

void ColorView::HexVerlassen(UIElement& feld, RoutedEventArgs&) { LiesHex(static_cast<TextBox&>(feld)); }
void ColorView::HexEingegeben(UIElement& feld, EingabeaktionEventArgs& e) {
    LiesHex(static_cast<TextBox&>(feld));
    e.Handled = true;
}

/// The field may be one of a template that is going.
void ColorView::LiesHex(TextBox& feld) {
    std::u16string text(Trimme(feld.Text()));
    // " FF0000 " is read as "#FF0000". A word gets the sign as well, so "rot" becomes "#rot" and
    // counts as unreadable.
    if (!text.empty() && !text.starts_with(u'#'))
        text.insert(0, u"#");
    // Anything longer than "#AARRGGBB" is refused before parsing. An unreadable text stays in the
    // field with its error, and the colour stays as it was.
    const auto farbe = text.size() <= 9 ? Media::Color::TryParse(text) : std::nullopt;
    if (!farbe)
        return Bindung::Validation::Setze(feld, Standardtexte::Text(Standardtext::FarbeUnlesbar));
    if (*farbe == Color())
        return Verteile(); // nobody has changed it, and its hue is finer than the text
    Uebernimm(*farbe, Farbrechnung::Mitgenommen(*farbe, HsvColor()));
}

// The eyedropper --------------------------------------------------------------------------------------------

Dienste::IPipette* ColorView::Pipettendienst() const {
    // Null covers three cases: no input manager for this view, no service in it, or a service that
    // can't pick at the moment.
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    auto* dienst = eingabe ? eingabe->Pipette : nullptr;
    return dienst && dienst->KannWaehlen() ? dienst : nullptr;
}

void ColorView::PipetteGeklickt(UIElement&, RoutedEventArgs& e) {
    e.Handled = true;
    (void)WaehleVomBildschirmAsync();
}

/// While the user looks for a colour, the view may go.
Aufgabe<> ColorView::WaehleVomBildschirmAsync() {
    auto* dienst = Pipettendienst();
    // One pick at a time: a second call while the first is waiting ends here without asking the
    // service again.
    if (pipetteLaeuft_ || !dienst)
        co_return;
    // Only a weak reference is held across the wait. After co_await, this may be gone, so the rest
    // works through view.
    const Schwach<ColorView> ich(this);
    auto setze = [](ColorView& view, bool laeuft) {
        view.pipetteLaeuft_ = laeuft;
        if (auto* knopf = view.GetTemplateChild<UIElement>(u"PART_Pipette"))
            knopf->SetIsEnabled(!laeuft);
    };
    setze(*this, true);
    std::optional<Media::Color> farbe;
    std::exception_ptr fehler;
    try {
        const auto wahl = dienst->WaehleAsync({});
        farbe = co_await wahl;
    } catch (...) {
        // The exception is kept rather than handled here, so that the button is enabled again
        // before the error is reported.
        fehler = std::current_exception();
    }
    const Ref<ColorView> view = ich.Hole();
    if (!view)
        co_return;
    setze(*view, false);
    if (fehler)
        Anwendung::Melde(fehler);
    // Empty when the service returned no colour, and also after an error; both leave the colour as
    // it was.
    if (!farbe)
        co_return;
    farbe->A = 255; // the screen has no transparency
    view->Uebernimm(*farbe, Farbrechnung::Mitgenommen(*farbe, view->HsvColor()));
}

} // namespace Tervan::UI::Controls
