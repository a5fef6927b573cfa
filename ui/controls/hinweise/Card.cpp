#include "ui/controls/hinweise/Card.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Eingabe::Key;

TERVAN_DEFINIERE(Card, HeaderProperty, .Coerce = &Card::NimmTeil);
TERVAN_DEFINIERE(Card, FooterProperty, .Coerce = &Card::NimmTeil);
TERVAN_DEFINIERE(
    Card, ElevationProperty, .DefaultValue = 1,
    .Validate = [](int32_t wert) { return wert >= 0 && wert <= 5; });
TERVAN_DEFINIERE(Card, IsClickableProperty, .Changed = &Card::KlickbarGeaendert);
const RoutedEvent<RoutedEventArgs> Card::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};

void Card::RichteKlasseEin() {
    Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PaddingProperty.OverrideMetadata(Klasse(), {16, 16, 16, 16});
    CornerRadiusProperty.OverrideMetadata(Klasse(), Ecken(8));
    BorderThicknessProperty.OverrideMetadata(Klasse(), {1, 1, 1, 1});
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Card::Gedrueckt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Card::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &Card::FangVerloren);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Card::Taste);
}

void Card::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    Automation().Aktionshandler = [this](Automation::AutomationAktionen) { KlickeWennAktiv(); };
}

// Clicks ------------------------------------------------------------------------------------------

void Card::KlickbarGeaendert() {
    using namespace Automation;
    SetFocusable(IsClickable());
    Automation().SetRolle(IsClickable() ? AutomationRolle::Schaltflaeche : AutomationRolle::Gruppe);
    Automation().SetAktionen(IsClickable() ? AutomationAktionen::Ausloesen : AutomationAktionen::Keine);
}

void Card::OnClick() {
    RoutedEventArgs e(ClickEvent);
    RaiseEvent(e);
}

void Card::KlickeWennAktiv() {
    if (IsEnabled())
        OnClick();
}

void Card::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (IsClickable())
        zeiger_.Nimm(e);
}

void Card::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
    if (Kasten().Contains(e.PositionIn(*this)))
        KlickeWennAktiv();
}

void Card::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

void Card::Taste(Eingabe::KeyEventArgs& e) {
    if (!IsClickable() || e.Source != this || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        e.Wiederholung || (e.Key != Key::Enter && e.Key != Key::Space))
        return;
    e.Handled = true;
    KlickeWennAktiv();
}

// Its look ----------------------------------------------------------------------------------------

namespace {

const Mass<UI::CornerRadius> Radius{u"Theme.KarteRadius", Ecken(8)};

Ref<UIElement> Rand(VorlagenKontext& kontext, const TervanProperty<Ref<Objekt>>& inhalt, Thickness abstand) {
    auto rand = Neu<ContentPresenter>();
    rand->SetMargin(abstand);
    kontext.Binde(*rand, ContentPresenter::ContentProperty, inhalt);
    kontext.Binde(*rand, Visual::VisibilityProperty, [teil = &inhalt](const Card& karte) {
        return WennSichtbar(karte.GetValue(*teil) != nullptr);
    });
    return rand;
}

/// The part of the shadow that the card doesn't cover: its surface lets light through.
Ref<UIElement> Schatten(VorlagenKontext& kontext) {
    auto schatten = Neu<Border>();
    kontext.Binde(*schatten, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*schatten, FrameworkElement::MarginProperty, [](const Card& karte) {
        return Thickness{0, 0, 0, -double(karte.Elevation())};
    });
    kontext.Binde(*schatten, Border::BorderThicknessProperty, [](const Card& karte) {
        return Thickness{0, 0, 0, double(karte.Elevation())};
    });
    kontext.Binde(*schatten, Border::BorderBrushProperty, [](const Card& karte) -> Pinsel {
        return Neu<Media::SolidColorBrush>(Media::Color{uint8_t(14 * karte.Elevation()), 0, 0, 0});
    });
    return schatten;
}

Pinsel Flaeche(const Card& karte) {
    if (karte.IsClickable() && karte.Bedienzustand() == Bedienzustand::Ueber)
        if (const Pinsel ueber = Suche(karte, Farben::FlaecheUeber))
            return ueber;
    return karte.Background();
}

} // namespace

ControlTemplate* Card::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Card>([](Card&, VorlagenKontext& kontext) {
        auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
        kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentProperty);
        kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty, ContentTemplateProperty);
        kontext.Binde(*inhalt, HorizontalAlignmentProperty, HorizontalContentAlignmentProperty);
        auto kopf = Rand(kontext, HeaderProperty, {0, 0, 0, 8});
        TextElement::SetFontWeight(*kopf, 600);
        auto teile = Neu<Layout::StackPanel>();
        teile->FuegeHinzu(kopf);
        teile->FuegeHinzu(inhalt);
        teile->FuegeHinzu(Rand(kontext, FooterProperty, {0, 12, 0, 0}));

        auto flaeche = Neu<Border>();
        flaeche->SetChild(teile);
        kontext.Binde(*flaeche, Border::PaddingProperty, PaddingProperty);
        kontext.Binde(*flaeche, Border::CornerRadiusProperty, CornerRadiusProperty);
        kontext.Binde(*flaeche, Border::BorderThicknessProperty, BorderThicknessProperty);
        kontext.Binde(*flaeche, Border::BorderBrushProperty, BorderBrushProperty);
        kontext.Binde(*flaeche, Border::BackgroundProperty, Flaeche);

        auto wurzel = Neu<Layout::Panel>();
        wurzel->FuegeHinzu(Schatten(kontext));
        wurzel->FuegeHinzu(flaeche);
        ZeigeFokus(kontext);
        return wurzel;
    });
    return vorlage.get();
}

Ref<Style> Card::Aussehen() {
    return Stil<Card>({
        {CornerRadiusProperty, Radius},
        {BackgroundProperty, Farben::Flaeche},
        {BorderBrushProperty, Farben::Rand},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Stretch},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

} // namespace Tervan::UI::Controls
