#pragma once

#include "ui/controls/andocken/DockContent.h"
#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::UI::Layout {
class StackPanel;
}

namespace Tervan::UI::Controls {

class Border;
class DockAusklappEbene;
class DockAutoHideTab;

/// Tool windows that are hidden at the edges of a manager: only their tabs are seen. A click on one lets the
/// tool window slide out over the layout, until the user does something else.
class DockRand {
public:
    explicit DockRand(DockManager& manager) : manager_(manager) {}

    /// What was hidden together and comes back together.
    struct Versteck {
        std::vector<Ref<DockPane>> Panes;
        Schwach<DockTabGroup> Gruppe; // where it came from
        Schwach<DockPane> Gezeigte;   // slid out last
        double Groesse = 0;           // from the edge inwards
        Layout::Dock Seite = Layout::Dock::Left;
    };
    const std::vector<Versteck>& Verstecke() const { return verstecke_; }
    /// Null for what isn't hidden here.
    Versteck* VersteckVon(const DockContent& inhalt);

    void Verstecke(DockTabGroup& gruppe);
    void StelleWiederHer(DockPane& pane);
    /// Takes one out of its hiding place. It is nowhere then.
    void Entlasse(DockPane& pane);

    /// The one that is slid out, or null.
    DockPane* Ausgefahrene() const { return ausgefahrene_.get(); }
    void FahreAus(DockPane& pane);
    void FahreEin();
    void Geklickt(DockPane& pane);
    /// A press anywhere in the manager.
    void VorDruck(Eingabe::PointerEventArgs& e);

    void HoleTeile();
    void TitelGeaendert() { BaueLeisten(), ZeigeTitel(); }

    // For reading a saved layout
    void Leere();
    void Nimm(Versteck versteck);
    void BaueLeisten();

private:
    Layout::Dock NaechsterRand(const DockTabGroup& gruppe) const;
    void ZeigeTitel();

    DockManager& manager_; // owns this
    std::vector<Versteck> verstecke_;
    std::vector<Ref<DockAutoHideTab>> reiter_;
    Ref<DockPane> ausgefahrene_;

    // Parts of the manager's template.
    Ref<Layout::StackPanel> leisten_[4]; // by the number of their side
    Ref<DockAusklappEbene> ebene_;
    Ref<Border> ausklapper_, platz_;
};

/// The tab of a hidden tool window.
class DockAutoHideTab : public ButtonBase {
    TERVAN_KLASSE(DockAutoHideTab, ButtonBase, u"Tervan.UI.Controls")

public:
    DockAutoHideTab(DockManager& manager, DockPane& pane, Layout::Dock seite);

    /// The tool window is slid out.
    TERVAN_EIGENSCHAFT(bool, IsShown)
    DockPane& Pane() const { return *pane_; }
    Layout::Dock Seite() const { return seite_; }
    void Aktualisiere();
    void OnClick() override;
    /// Slides the tool window out, or in.
    void Klicke();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override { Aktualisiere(); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    const Schwach<DockManager> manager_;
    const Ref<DockPane> pane_;
    const Layout::Dock seite_;
};

/// Lets its child slide in from an edge, over the layout.
class DockAusklappEbene : public Layout::Panel, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(DockAusklappEbene, Panel, u"Tervan.UI.Controls")

public:
    void FahreHeraus(Layout::Dock seite, double groesse);
    bool Takt(int64_t zeit) override;

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// Of the child when it is fully out.
    Rect Platz(Size ebene) const;

    Layout::Dock seite_ = Layout::Dock::Left;
    double groesse_ = 250;
    double fortschritt_ = 1;
    bool laeuft_ = false;
    std::optional<int64_t> start_;
};

} // namespace Tervan::UI::Controls
