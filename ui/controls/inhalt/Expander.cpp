/*
 * Turns a click on the header, Enter or Space into a change of IsExpanded, from which the rest
 * follows. Pointer, keyboard and automation peer all end in SetIsExpanded; its change handler
 * informs automation and raises Expanded or Collapsed, while bindings in the default template show
 * or hide the content and turn the arrow. Template and input meet in the name PART_Kopfzeile: the
 * template gives it to the header, and BeimDruck looks it up.
 */
#include "ui/controls/inhalt/Expander.h"

#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Automation::Peers {

class ExpanderAutomationPeer final : public PeerFuer<Controls::Expander, Provider::IExpandCollapseProvider> {
    TERVAN_KLASSE(ExpanderAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override { return Element().NameOderKopf(); }

    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Element().IsExpanded() ? Automation::ExpandCollapseState::Expanded
                                      : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { Aktives(u"Aufklappen").SetIsExpanded(true); }
    void Collapse() override { Aktives(u"Zuklappen").SetIsExpanded(false); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Expander, IsExpandedProperty, .Changed = &Expander::IsExpandedGeaendert);
// Pfeil uses the value as an index into its four arrows, so others must not get in.
TERVAN_DEFINIERE(Expander, ExpandDirectionProperty, .Validate = IstMitglied<Controls::ExpandDirection>);
const RoutedEvent<RoutedEventArgs> Expander::ExpandedEvent{Klasse(), u"Expanded", RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> Expander::CollapsedEvent{Klasse(), u"Collapsed", RoutingStrategy::Bubble};

void Expander::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Expander::BeimDruck);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Expander::BeiTaste);
}

void Expander::Aufbau() {
    HeaderedContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

// Both events are raised here and not where input arrives, so a plain SetIsExpanded raises them as
// well.
void Expander::IsExpandedGeaendert(bool, bool neu) {
    Automation::AutomationBeobachtung::Geaendert(this);
    RoutedEventArgs e(neu ? ExpandedEvent : CollapsedEvent);
    RaiseEvent(e);
}

void Expander::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    // Presses on the content bubble up to here, too. They are left unhandled and don't close the
    // expander.
    auto* kopfzeile = GetTemplateChild<UIElement>(u"PART_Kopfzeile");
    if (kopfzeile && !kopfzeile->Enthaelt(e.Source))
        return;
    SchalteUm();
    e.Handled = true;
}

void Expander::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Keys bubble up from focused elements inside, where a space may be meant as text; only those
    // for the expander itself count. Repeats are left out, or a held key would open and close it
    // in turn.
    if (e.Source != this || e.Wiederholung || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (e.Key != Eingabe::Key::Enter && e.Key != Eingabe::Key::Space))
        return;
    SchalteUm();
    e.Handled = true;
}

// Its look ------------------------------------------------------------------------------

namespace {

/// Where the header stands.
Layout::Dock Kopfseite(const Expander& expander) {
    switch (expander.ExpandDirection()) {
    case ExpandDirection::Up:
        return Layout::Dock::Bottom;
    case ExpandDirection::Left:
        return Layout::Dock::Right;
    case ExpandDirection::Right:
        return Layout::Dock::Left;
    default:
        return Layout::Dock::Top;
    }
}

/// Points to where the content will go: out of the header, or back into it.
std::u16string_view Pfeil(const Expander& expander) {
    static constexpr std::u16string_view pfeile[] = {u"▾", u"▴", u"◂", u"▸"}; // one for each direction
    const int richtung = int(expander.ExpandDirection());
    // Texts aren't mirrored with the rest.
    const bool gespiegelt =
        richtung >= int(ExpandDirection::Left) && expander.FlowDirection() == FlowDirection::RightToLeft;
    return pfeile[richtung ^ int(expander.IsExpanded() != gespiegelt)];
}

Ref<UIElement> Kopfzeile(VorlagenKontext& kontext) {
    auto pfeil = Neu<ContentPresenter>();
    pfeil->SetMargin({0, 0, 8, 0});
    pfeil->Automation().SetVerborgen(true); // the expander itself says whether it is open
    kontext.Binde(*pfeil, ContentPresenter::ContentProperty, Pfeil);
    auto panel = Neu<Layout::DockPanel>();
    panel->Children.Add(pfeil);
    panel->Children.Add(HeaderedContentControl::Kopfdarsteller(kontext));

    auto kopfzeile = kontext.Teil(u"PART_Kopfzeile", Neu<Border>());
    kopfzeile->SetBackground(
        Neu<Media::SolidColorBrush>(Media::Color{0, 0, 0, 0})); // takes presses everywhere
    kopfzeile->SetChild(panel);
    kontext.Binde(*kopfzeile, Border::PaddingProperty, Control::PaddingProperty);
    // Bound and not set once, so that the header changes sides when ExpandDirection changes later.
    kontext.Binde(*kopfzeile, Layout::DockPanel::DockProperty, Kopfseite);
    return kopfzeile;
}

} // namespace

ControlTemplate* Expander::StandardVorlage() const {
    // One template serves all expanders, and the static reference keeps it alive for the plain
    // pointer returned. What depends on a single expander therefore has to go through bindings.
    static const auto vorlage = ControlTemplate::Fuer<Expander>([](Expander&, VorlagenKontext& kontext) {
        auto inhalt = Darsteller(kontext);
        kontext.Binde(*inhalt, VisibilityProperty, [](const Expander& expander) {
            // Collapsed and not Hidden, so that the closed content takes no room.
            return expander.IsExpanded() ? Visibility::Visible : Visibility::Collapsed;
        });
        auto panel = Neu<Layout::DockPanel>();
        // The header comes first and takes its edge; the content gets what is left.
        panel->Children.Add(Kopfzeile(kontext));
        panel->Children.Add(inhalt);

        auto rahmen = Border::Fuer(kontext);
        rahmen->SetChild(panel);
        return rahmen;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> Expander::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ExpanderAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
