#include "ui/controls/regler/Stepper.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/layout/StackPanel.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

void Stepper::RichteKlasseEin() {
    MaximumProperty.OverrideMetadata(Klasse(), 100);
    SmallChangeProperty.OverrideMetadata(Klasse(), 1);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Stepper::BeiTaste);
}

void Stepper::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Drehfeld);
    auto knoepfe = Neu<Layout::StackPanel>();
    knoepfe->SetOrientation(Layout::Orientation::Horizontal);
    knoepfe->SetSpacing(1);
    knoepfe->FuegeHinzu(weniger_ = Knopf(u"−", -1));
    knoepfe->FuegeHinzu(mehr_ = Knopf(u"+", 1));
    fokus_ = Neu<Border>();
    fokus_->SetBorderThickness({2, 2, 2, 2});
    fokus_->SetCornerRadius({7, 7, 7, 7});
    fokus_->SetMargin({-3, -3, -3, -3});
    fokus_->SetIsHitTestVisible(false);
    fokus_->SetVisibility(Visibility::Hidden);
    fokus_->SetStyle(Stil<Border>({{Border::BorderBrushProperty, Theme::FokusAussen}}));
    auto teile = Neu<Layout::Panel>(); // one behind the other
    teile->SetHorizontalAlignment(HorizontalAlignment::Left);
    teile->FuegeHinzu(knoepfe);
    teile->FuegeHinzu(fokus_);
    TauscheKind(teile_, teile);
    HoereMit();
    SperreAmEnde();
}

Ref<Button> Stepper::Knopf(const char16_t* zeichen, int richtung) {
    auto knopf = Neu<Button>();
    knopf->SetContent(zeichen);
    knopf->SetMinWidth(40);
    knopf->SetFocusable(false);
    knopf->AddHandler(ButtonBase::ClickEvent,
                      [this, richtung](UIElement&, RoutedEventArgs&) { Gehe(richtung); }); // a child of this
    return knopf;
}

void Stepper::SperreAmEnde() {
    if (!mehr_)
        return; // still being made
    weniger_->SetIsEnabled(Value() > Minimum());
    mehr_->SetIsEnabled(Value() < Maximum());
}

void Stepper::OnValueChanged(double alt, double neu) {
    SperreAmEnde();
    RangeBase::OnValueChanged(alt, neu);
}

void Stepper::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    RangeBase::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &MinimumProperty || &eigenschaft == &MaximumProperty)
        SperreAmEnde();
    if (&eigenschaft == &IsFocusVisibleProperty && fokus_)
        fokus_->SetVisibility(IsFocusVisible() ? Visibility::Visible : Visibility::Hidden);
}

void Stepper::BeiTaste(Eingabe::KeyEventArgs& e) {
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const int richtung = taste == Key::Right || taste == Key::Up    ? 1
                         : taste == Key::Left || taste == Key::Down ? -1
                                                                    : 0;
    if (!richtung || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    e.Handled = true;
    Gehe(richtung);
}

} // namespace Tervan::UI::Controls
