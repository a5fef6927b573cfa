#include "ui/controls/rollen/ScrollBar.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

TERVAN_DEFINIERE(ScrollBar, OrientationProperty, .DefaultValue = Layout::Orientation::Vertical,
                 .Changed = &ScrollBar::InvalidateMeasure, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(ScrollBar, ViewportSizeProperty, .Validate = IstLaenge);

void ScrollBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &ScrollBar::Geklickt);
    Thumb::DragStartedEvent.RegisterClassHandler(Klasse(), &ScrollBar::ZugBegonnen);
    Thumb::DragDeltaEvent.RegisterClassHandler(Klasse(), &ScrollBar::Gezogen);
}

void ScrollBar::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Bildlaufleiste);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen |
                             Automation::AutomationAktionen::Blaettern);
}

/// Also over a text.
UI::Eingabe::Cursor* ScrollBar::StandardCursor() const {
    return &Eingabe::Cursor::Von(Eingabe::CursorArt::Arrow);
}

// What the user does ----------------------------------------------------------------------

std::optional<double> ScrollBar::Schritt(const UIElement* knopf) const {
    if (!knopf)
        return std::nullopt;
    if (knopf == GetTemplateChild<UIElement>(u"PART_ZeileZurueck"))
        return -SmallChange();
    if (knopf == GetTemplateChild<UIElement>(u"PART_ZeileVor"))
        return SmallChange();
    const Track* bahn = EigeneBahn();
    if (bahn && knopf == bahn->DecreaseRepeatButton())
        return -LargeChange();
    if (bahn && knopf == bahn->IncreaseRepeatButton())
        return LargeChange();
    return std::nullopt;
}

void ScrollBar::Geklickt(RoutedEventArgs& e) {
    if (const auto schritt = Schritt(e.Source)) {
        e.Handled = true;
        Setze(Value() + *schritt);
    }
}

void ScrollBar::ZugBegonnen(ZiehArgs& e) {
    const Track* bahn = EigeneBahn();
    if (!bahn || e.Source != bahn->Thumb())
        return;
    e.Handled = true;
    anfang_ = Value();
}

void ScrollBar::Gezogen(ZiehArgs& e) {
    const Track* bahn = EigeneBahn();
    if (!bahn || e.Source != bahn->Thumb())
        return;
    e.Handled = true;
    Setze(anfang_ + bahn->WertFuerVerschiebung(e.HorizontalChange, e.VerticalChange));
}

// Its look ----------------------------------------------------------------------------------

namespace {

Ref<Media::Brush> Grifffarbe(const ScrollBar& leiste) {
    static const Ref<Media::Brush> grau = Neu<Media::SolidColorBrush>(Media::Color{255, 0x8A, 0x8A, 0x8A});
    auto* textfarbe = TextElement::GetForeground(leiste);
    return textfarbe ? textfarbe : grau;
}

constexpr double Dicke = 16;

/// One measure of the part is fixed, the other follows the room: its width in bars of that orientation, its
/// height in others.
void Bemesse(VorlagenKontext& kontext, UIElement& teil, Layout::Orientation mitBreite) {
    kontext.Binde(teil, FrameworkElement::WidthProperty, [mitBreite](const ScrollBar& leiste) {
        return leiste.Orientation() == mitBreite ? Dicke : Unbestimmt;
    });
    kontext.Binde(teil, FrameworkElement::HeightProperty, [mitBreite](const ScrollBar& leiste) {
        return leiste.Orientation() == mitBreite ? Unbestimmt : Dicke;
    });
}

/// A button for one line, at the left or upper end, or at the other one.
Ref<UIElement> Zeilenknopf(VorlagenKontext& kontext, std::u16string_view name, Dock links, Dock oben) {
    auto knopf = kontext.Teil(name, ScrollBar::Schaltflaeche());
    Bemesse(kontext, *knopf, Layout::Orientation::Horizontal);
    kontext.Binde(*knopf, DockPanel::DockProperty, [links, oben](const ScrollBar& leiste) {
        return leiste.Orientation() == Layout::Orientation::Horizontal ? links : oben;
    });
    return knopf;
}

} // namespace

Ref<Track> ScrollBar::Bahn(VorlagenKontext& kontext) {
    auto griff = Neu<Thumb>();
    kontext.Binde(*griff, BackgroundProperty, Grifffarbe);
    kontext.Binde(*griff, CornerRadiusProperty, CornerRadiusProperty);

    auto bahn = kontext.Teil(u"PART_Track", Neu<Track>());
    bahn->SetThumb(griff);
    bahn->SetIncreaseRepeatButton(Schaltflaeche());
    bahn->SetDecreaseRepeatButton(Schaltflaeche());
    kontext.Binde(*bahn, Track::OrientationProperty, OrientationProperty);
    Track::FolgeZahlen(kontext, *bahn);
    kontext.Binde(*bahn, Track::ViewportSizeProperty, ViewportSizeProperty);
    return bahn;
}

Ref<RepeatButton> ScrollBar::Schaltflaeche() {
    static const auto vorlage =
        ControlTemplate::Fuer<RepeatButton>([](RepeatButton&, VorlagenKontext& kontext) {
            auto flaeche = Neu<Border>();
            kontext.Binde(*flaeche, Border::BackgroundProperty, BackgroundProperty);
            return flaeche;
        });
    static const Ref<Media::Brush> durchsichtig = Neu<Media::SolidColorBrush>(Media::Color{0, 0, 0, 0});
    auto knopf = Neu<RepeatButton>();
    knopf->SetTemplate(vorlage);
    knopf->SetBackground(durchsichtig);
    knopf->SetFocusable(false);
    knopf->Automation().SetVerborgen(true); // assistive programs set the value
    knopf->SetMinWidth(0);
    knopf->SetMinHeight(0);
    knopf->SetPadding({});
    knopf->SetHorizontalAlignment(UI::HorizontalAlignment::Stretch);
    knopf->SetVerticalAlignment(UI::VerticalAlignment::Stretch);
    return knopf;
}

ControlTemplate* ScrollBar::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ScrollBar>([](ScrollBar&, VorlagenKontext& kontext) {
        auto panel = Neu<DockPanel>();
        kontext.Binde(*panel, Layout::Panel::BackgroundProperty, BackgroundProperty);
        Bemesse(kontext, *panel, Layout::Orientation::Vertical);
        panel->Children.Add(Zeilenknopf(kontext, u"PART_ZeileZurueck", Dock::Left, Dock::Top));
        panel->Children.Add(Zeilenknopf(kontext, u"PART_ZeileVor", Dock::Right, Dock::Bottom));
        panel->Children.Add(Bahn(kontext));
        return panel;
    });
    return vorlage.get();
}

void ScrollBar::OnApplyTemplate() { GetTemplateChild<Track>(u"PART_Track", true); }

} // namespace Tervan::UI::Controls
