/*
 * Joins two ordinary buttons from a template into one control that takes the focus and the keys
 * itself. A click on a part bubbles up to Geklickt, which turns it into OnClick for the larger
 * part, or opens the Klappe for the arrow. Enter and Space go through LoeseHauptteilAus and the
 * larger part's own click, and so end in OnClick as well. OnApplyTemplate finds the parts by name;
 * without a larger part, LoeseHauptteilAus calls OnClick directly. The peers offer these actions
 * to assistive programs.
 */
#include "ui/controls/klappknoepfe/SplitButton.h"

#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/Grid.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Automation::Peers {

template <typename T, typename... Weitere>
class SplitAutomationPeer
    : public PeerFuer<T, Provider::IInvokeProvider, Provider::IExpandCollapseProvider, Weitere...> {
public:
    using SplitAutomationPeer::PeerFuer::PeerFuer;
    AutomationZustand GetZustand() const override {
        using enum AutomationZustand;
        return SplitAutomationPeer::PeerFuer::GetZustand() | HatPopup |
               (this->Element().IsFlyoutOpen() ? Aufgeklappt : Keiner);
    }
    // Takes the path of the Enter key, so a disabled larger part holds it back as well.
    void Invoke() override { this->Aktives(u"Auslösen").LoeseHauptteilAus(); }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return this->Element().IsFlyoutOpen() ? Automation::ExpandCollapseState::Expanded
                                              : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override {
        T& knopf = this->Aktives(u"Aufklappen");
        knopf.Klappe->Oeffne(knopf.Flyout());
    }
    void Collapse() override { this->Element().Klappe->Schliesse(); }
};

class SplitButtonAutomationPeer final : public SplitAutomationPeer<Controls::SplitButton> {
    TERVAN_KLASSE(SplitButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SplitAutomationPeer::SplitAutomationPeer;
};

class ToggleSplitButtonAutomationPeer final
    : public SplitAutomationPeer<Controls::ToggleSplitButton, Provider::IToggleProvider> {
    TERVAN_KLASSE(ToggleSplitButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SplitAutomationPeer::SplitAutomationPeer;
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Invoke ? nullptr
                                                  : SplitAutomationPeer::GetPattern(muster); // it switches
    }
    Automation::ToggleState ToggleState() const override {
        return Element().IsChecked() ? Automation::ToggleState::On : Automation::ToggleState::Off;
    }
    void Toggle() override {
        auto& knopf = Aktives(u"Umschalten");
        // Sets the property directly: IsCheckedChanged is raised, but OnClick, and with it
        // ClickEvent, is left out.
        knopf.SetIsChecked(!knopf.IsChecked());
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

const RoutedEvent<RoutedEventArgs> SplitButton::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};
TERVAN_DEFINIERE(SplitButton, CommandProperty, .Changed = &SplitButton::ReicheBefehlWeiter);
TERVAN_DEFINIERE(SplitButton, CommandParameterProperty, .Changed = &SplitButton::ReicheBefehlWeiter);
// Coerce checks the owner and throws if another button has the element; Changed closes what is
// open and moves the owner's mark.
TERVAN_DEFINIERE(SplitButton, FlyoutProperty, .Changed = &SplitButton::FlyoutGeaendert,
                 .Coerce = &SplitButton::NimmFlyout);
TERVAN_DEFINIERE(SplitButton, IsFlyoutOpenPropertyKey);
TERVAN_DEFINIERE(ToggleSplitButton, IsCheckedProperty, .Changed = &ToggleSplitButton::IsCheckedGeaendert);

void SplitButton::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &SplitButton::Geklickt);
    KeyDownEvent.RegisterClassHandler(Klasse(), &SplitButton::TasteRunter);
    KeyUpEvent.RegisterClassHandler(Klasse(), &SplitButton::TasteHoch);
    LostFocusEvent.RegisterClassHandler(Klasse(), &SplitButton::FokusVerloren);
}

void SplitButton::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Teilknopf);
    Automation().SetAktionen(Automation::AutomationAktionen::Ausloesen);
}

// Its parts -------------------------------------------------------------------------------

ControlTemplate* SplitButton::StandardVorlage() const {
    using Layout::Grid;
    using Layout::GridLength;
    // Built at the first call and shared by later ones; being static, it keeps the returned raw
    // pointer valid.
    static const auto vorlage =
        ControlTemplate::Fuer<SplitButton>([](SplitButton&, VorlagenKontext& kontext) {
            // OnApplyTemplate looks for exactly this name; under another one the larger part would
            // stay unknown and Geklickt would not answer its clicks.
            auto haupt = kontext.Teil(u"PART_PrimaryButton", Neu<Button>());
            kontext.Binde(*haupt, Button::ContentProperty, ContentProperty);
            kontext.Binde(*haupt, PaddingProperty, PaddingProperty);
            auto trenner = Neu<Border>();
            trenner->SetWidth(1);
            trenner->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 160, 160, 160}));
            auto symbol = Neu<PathIcon>();
            symbol->SetData(Symbole::ChevronUnten());
            symbol->SetWidth(12);
            symbol->SetHeight(12);
            auto pfeil = kontext.Teil(u"PART_SecondaryButton", Neu<Button>());
            pfeil->SetContent(symbol);
            pfeil->SetPadding({6, 0, 6, 0});

            auto raster = Neu<Grid>();
            int32_t spalte = 0;
            for (const Ref<UIElement>& teil :
                 {Ref<UIElement>(haupt), Ref<UIElement>(trenner), Ref<UIElement>(pfeil)}) {
                auto breite = Neu<Layout::ColumnDefinition>();
                breite->SetWidth(spalte == 0 ? GridLength::Star() : GridLength::Auto());
                raster->ColumnDefinitions.Add(breite);
                Grid::SetColumn(*teil, spalte++);
                raster->FuegeHinzu(teil);
            }
            return raster;
        });
    return vorlage.get();
}

void SplitButton::OnApplyTemplate() {
    Klappe->Schliesse();
    hauptteil_ = GetTemplateChild<Button>(u"PART_PrimaryButton");
    pfeilteil_ = GetTemplateChild<Button>(u"PART_SecondaryButton");
    for (Button* teil : {hauptteil_.get(), pfeilteil_.get()})
        if (teil) {
            // The parts must not take the focus: TasteRunter heeds keys whose source is the split
            // button itself, so with a focused part Enter and Space would bypass it.
            teil->SetFocusable(false);
            teil->SetIsTabStop(false);
        }
    if (pfeilteil_) {
        pfeilteil_->Automation().SetName(Standardtexte::Text(Standardtext::WeitereOptionen));
        pfeilteil_->Automation().SetZustand(Automation::AutomationZustand::HatPopup);
    }
    ReicheBefehlWeiter();
}

void SplitButton::ReicheBefehlWeiter() {
    // Before the template there is no part to tell; OnApplyTemplate catches up by calling this
    // again.
    if (!hauptteil_)
        return;
    hauptteil_->SetCommand(Command());
    hauptteil_->SetCommandParameter(CommandParameter());
}

Ref<Automation::Peers::AutomationPeer> SplitButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SplitButtonAutomationPeer>(*this);
}
Ref<Automation::Peers::AutomationPeer> ToggleSplitButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ToggleSplitButtonAutomationPeer>(*this);
}

// What the user does ----------------------------------------------------------------------

void SplitButton::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ContentControl::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty && !IsEnabled())
        Klappe->Schliesse();
}

void SplitButton::OnClick() {
    RoutedEventArgs e(ClickEvent);
    RaiseEvent(e);
}

void ToggleSplitButton::OnClick() {
    SignalArgs::Bereich bereich;
    // Switches first, so that click handlers already read the new IsChecked.
    SetIsChecked(!IsChecked());
    SplitButton::OnClick();
}

// A disabled button does nothing. With a template the part is clicked, and its event comes back
// through Geklickt to OnClick; calling OnClick here too would switch a ToggleSplitButton twice, on
// and off again.
void SplitButton::LoeseHauptteilAus() {
    if (!IsEnabled())
        return;
    if (!hauptteil_)
        OnClick();
    else if (hauptteil_->IsEnabled())
        hauptteil_->OnClick();
}

void SplitButton::Geklickt(RoutedEventArgs& e) {
    // Marked as handled, the inner click is not also taken for a click of its own further out.
    // Clicks from other sources, such as a button in the content, pass untouched.
    if (e.Source == hauptteil_.get()) {
        e.Handled = true;
        OnClick();
    } else if (e.Source == pfeilteil_.get()) {
        e.Handled = true;
        Klappe->Oeffne(Flyout());
    }
}

void SplitButton::TasteRunter(Eingabe::KeyEventArgs& e) {
    // Keys that bubble up from elements within are meant for those elements and not for the
    // button.
    if (e.Source != this)
        return;
    if (DropDownButton::OeffnetKlappe(e)) {
        e.Handled = true;
        return Klappe->Oeffne(Flyout());
    }
    if (e.Modifikatoren != ModifierKeys::None || (e.Key != Key::Enter && e.Key != Key::Space))
        return;
    e.Handled = true;
    // Enter acts on the press, Space on the release. A repeated Space is swallowed without setting
    // leertaste_, so if the key was held before the focus arrived, its release clicks nothing.
    if (e.Key == Key::Enter)
        LoeseHauptteilAus();
    else if (!e.Wiederholung)
        leertaste_ = true;
}

void SplitButton::TasteHoch(Eingabe::KeyEventArgs& e) {
    // The test for Space comes first, so releasing another key leaves leertaste_ as it is. For
    // Space, exchange clears the mark and tells whether the press happened here.
    if (e.Key != Key::Space || !std::exchange(leertaste_, false))
        return;
    e.Handled = true;
    // A cancelled release has still cleared the mark and counts as handled, but it does not click.
    if (!e.Abgebrochen)
        LoeseHauptteilAus();
}

void SplitButton::FokusVerloren(RoutedEventArgs& e) {
    // The event may also come from a child; a held Space is given up when the button itself loses
    // the focus.
    if (e.Source == this)
        leertaste_ = false;
}

} // namespace Tervan::UI::Controls
