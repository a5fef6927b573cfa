#include "ui/controls/andocken/DockManager.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Automation::Peers {

class DockAutoHideTabAutomationPeer final
    : public PeerFuer<Controls::DockAutoHideTab, Provider::IExpandCollapseProvider> {
    TERVAN_KLASSE(DockAutoHideTabAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    AutomationZustand GetZustand() const override {
        const auto zustand = PeerFuer::GetZustand();
        return Element().IsShown() ? zustand | AutomationZustand::Aufgeklappt : zustand;
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Element().IsShown() ? Automation::ExpandCollapseState::Expanded
                                   : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override {
        if (auto& reiter = Aktives(u"Aufklappen"); !reiter.IsShown())
            reiter.Klicke();
    }
    void Collapse() override {
        if (auto& reiter = Aktives(u"Zuklappen"); reiter.IsShown())
            reiter.Klicke();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Layout::Dock;

TERVAN_DEFINIERE(
    DockAutoHideTab, IsShownProperty,
    .Changed = [](DockAutoHideTab& reiter) { Automation::AutomationBeobachtung::Geaendert(&reiter); });

DockAutoHideTab::DockAutoHideTab(DockManager& manager, DockPane& pane, Dock seite)
    : manager_(&manager), pane_(&pane), seite_(seite) {}

void DockAutoHideTab::Aufbau() {
    ButtonBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
    Automation().SetAktionen(Automation::AutomationAktionen::AufZuklappen);
}

Ref<Automation::Peers::AutomationPeer> DockAutoHideTab::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DockAutoHideTabAutomationPeer>(*this);
}

void DockAutoHideTab::Aktualisiere() {
    Automation().SetName(pane_->Title());
    if (auto* text = GetTemplateChild<TextBlock>(u"PART_Text"))
        text->SetText(pane_->Title());
}

void DockAutoHideTab::OnClick() {
    SignalArgs::Bereich bereich;
    ButtonBase::OnClick();
    Klicke();
}

void DockAutoHideTab::Klicke() {
    if (const auto manager = manager_.Hole())
        manager->Rand().Geklickt(*pane_);
}

// Sliding out -------------------------------------------------------------------------------

void DockAusklappEbene::FahreHeraus(Dock seite, double groesse) {
    seite_ = seite;
    groesse_ = groesse;
    start_.reset();
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const bool gleitet = eingabe && !Animation::Bewegung::GetReduziert(*this);
    fortschritt_ = gleitet ? 0 : 1;
    InvalidateMeasure();
    if (gleitet && !std::exchange(laeuft_, true))
        eingabe->MeldeAnimation(*this);
}

bool DockAusklappEbene::Takt(int64_t zeit) {
    constexpr double dauer = 150;
    if (!laeuft_)
        return false;
    if (!start_) {
        start_ = zeit;
        return true;
    }
    const double t = Begrenze(double(zeit - *start_) / dauer, 0.0, 1.0);
    fortschritt_ = 1 - std::pow(1 - t, 3);
    laeuft_ = t < 1;
    InvalidateArrange();
    return laeuft_;
}

Rect DockAusklappEbene::Platz(Size ebene) const {
    const double b = std::min(groesse_, ebene.Width), h = std::min(groesse_, ebene.Height);
    switch (seite_) {
    case Dock::Left:
        return {0, 0, b, ebene.Height};
    case Dock::Right:
        return {ebene.Width - b, 0, b, ebene.Height};
    case Dock::Top:
        return {0, 0, ebene.Width, h};
    default:
        return {0, ebene.Height - h, ebene.Width, h};
    }
}

Size DockAusklappEbene::MeasureOverride(Size verfuegbar) {
    const Rect platz = Platz({AlsLaenge(verfuegbar.Width), AlsLaenge(verfuegbar.Height)});
    for (UIElement& kind : Kinder<UIElement>())
        kind.Measure({platz.Width, platz.Height});
    return {};
}

Size DockAusklappEbene::ArrangeOverride(Size endgueltig) {
    Rect platz = Platz(endgueltig);
    const double fehlt = 1 - fortschritt_;
    if (seite_ == Dock::Left || seite_ == Dock::Right)
        platz.X += platz.Width * (seite_ == Dock::Left ? -fehlt : fehlt);
    else
        platz.Y += platz.Height * (seite_ == Dock::Top ? -fehlt : fehlt);
    for (UIElement& kind : Kinder<UIElement>())
        kind.Arrange(platz);
    return endgueltig;
}

} // namespace Tervan::UI::Controls
