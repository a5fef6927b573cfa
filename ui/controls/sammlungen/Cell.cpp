#include "ui/controls/sammlungen/Cell.h"

#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/sammlungen/TableView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

TERVAN_DEFINIERE(Cell, IsEnabledProperty, .DefaultValue = true, .Changed = &Cell::ZeigeNeu);
TERVAN_DEFINIERE(
    Cell, HeightProperty, .DefaultValue = Unbestimmt, .Changed = &Cell::ZeigeNeu,
    .Validate = [](double wert) { return std::isnan(wert) || IstLaenge(wert); });
TERVAN_DEFINIERE(TextCell, TextProperty, .Changed = &TextCell::TextGeaendert);
TERVAN_DEFINIERE(TextCell, DetailProperty, .Changed = &TextCell::TextGeaendert);
TERVAN_DEFINIERE(SwitchCell, TextProperty, .Changed = &SwitchCell::TextGeaendert);
TERVAN_DEFINIERE(SwitchCell, OnProperty, .Changed = &SwitchCell::Geschaltet);
TERVAN_DEFINIERE(ViewCell, ViewProperty);
TERVAN_DEFINIERE(TableSection, TitleProperty);

TableViewRow* Cell::Gastzeile() const { return Als<TableViewRow>(zeile_.Hole().get()); }

void Cell::ZeigeNeu() {
    if (auto* zeile = Gastzeile())
        zeile->Aktualisiere();
}

namespace {

/// A text, and behind it what belongs to it.
Ref<UIElement> Zeile(const Ref<FrameworkElement>& dahinter) {
    auto text = Neu<TextBlock>();
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    dahinter->SetVerticalAlignment(UI::VerticalAlignment::Center);
    dahinter->SetMargin({12, 0, 0, 0});
    DockPanel::SetDock(*dahinter, Dock::Right);
    auto zeile = Neu<DockPanel>();
    zeile->FuegeHinzu(dahinter);
    zeile->FuegeHinzu(text);
    return zeile;
}

template <typename T>
T& Teil(UIElement& zeile, size_t index) {
    return static_cast<T&>(static_cast<DockPanel&>(zeile).Children[index]);
}

} // namespace

Ref<Objekt> TextCell::ZellAnsicht() {
    if (!ansicht_) {
        auto detail = Neu<TextBlock>();
        detail->SetOpacity(0.7);
        ansicht_ = Zeile(detail);
        TextGeaendert();
    }
    return Ref<Objekt>(ansicht_);
}

std::u16string TextCell::Name() const { return Detail().empty() ? Text() : Text() + u", " + Detail(); }

void TextCell::TextGeaendert() {
    if (!ansicht_)
        return;
    auto& detail = Teil<TextBlock>(*ansicht_, 0);
    detail.SetText(Detail());
    detail.SetVisibility(Detail().empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    Teil<TextBlock>(*ansicht_, 1).SetText(Text());
    ZeigeNeu();
}

Ref<Objekt> SwitchCell::ZellAnsicht() {
    if (!ansicht_) {
        auto schalter = Neu<ToggleSwitch>();
        schalter->SetFocusable(false); // the row has the focus, and its keys switch
        schalter->AddHandler(ButtonBase::ClickEvent, [this](UIElement& knopf, RoutedEventArgs&) {
            SetOn(static_cast<ToggleSwitch&>(knopf).IsChecked() == true);
        });
        ansicht_ = Zeile(schalter);
        TextGeaendert();
        Teil<ToggleSwitch>(*ansicht_, 0).SetIsChecked(On());
    }
    return Ref<Objekt>(ansicht_);
}

void SwitchCell::TextGeaendert() {
    if (!ansicht_)
        return;
    Teil<TextBlock>(*ansicht_, 1).SetText(Text());
    Teil<ToggleSwitch>(*ansicht_, 0).Automation().SetName(Text());
    ZeigeNeu();
}

void SwitchCell::Geschaltet() {
    if (ansicht_)
        Teil<ToggleSwitch>(*ansicht_, 0).SetIsChecked(On());
    OnChanged(*this);
}

} // namespace Tervan::UI::Controls
