#pragma once

#include "ui/controls/andocken/DockContentCollection.h"
#include "ui/controls/andocken/DockTabHeader.h"

namespace Tervan::UI::Controls {

class DockFloatingWindow;
class DockTabStrip;

/// A leaf of a docking layout: contents one behind the other, with a tab each. Documents have their tabs
/// above them; tool windows below, and a title bar.
class DockTabGroup : public Control {
    TERVAN_KLASSE(DockTabGroup, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Contents)
    TERVAN_ABLAGE(u"IsDocumentGroup=\"True\"")

public:
    TERVAN_EIGENSCHAFT(bool, IsDocumentGroup)
    TERVAN_EIGENSCHAFT(Ref<DockContent>, SelectedContent)
    // Set by the manager: one of the contents is the active one; the group stands in a floating window.
    TERVAN_EIGENSCHAFT(bool, IsActive)
    TERVAN_EIGENSCHAFT(bool, IsFloating)
    TERVAN_EIGENSCHAFT(bool, IsInNativeWindow)

    DockContentCollection Contents{*this};
    /// Another content is selected, or its title or the group's activity has changed.
    Ereignis<DockTabGroup&> WahlGeaendert;

    /// Makes it the first tab, and selects it.
    void NachVorn(DockContent& inhalt);
    /// Selects it, and makes it the manager's active content.
    void Aktiviere(DockContent& inhalt);
    /// The same, and the user goes on there.
    void Betritt(DockContent& inhalt);

    // For the docking classes ---------------------------------------------------------------

    DockFloatingWindow* Fenster() const { return fenster_.Hole().get(); }
    void SetFenster(DockFloatingWindow* fenster) { fenster_ = fenster; }
    /// Where the tabs stand; null when the template has no place for them.
    FrameworkElement* Reiterleiste() const;
    DockTabStrip* Reiter() const { return reiter_; }
    const std::vector<Ref<DockTabHeader>>& Koepfe() const { return koepfe_; }
    void Geaendert(DockContent* hinzu, DockContent* entfernt, int32_t index);
    void TitelGeaendert(DockContent& inhalt);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    void Synchronisiere();
    void ArtGeaendert();
    void Gewaehlt();
    void ZeigeInhalt();
    void MeldeWahl() { WahlGeaendert(*this); }

    void TitelSchliessen(UIElement&, RoutedEventArgs&);
    void PinGeklickt(UIElement&, RoutedEventArgs&);
    void UeberlaufGeklickt(UIElement&, RoutedEventArgs&);
    void ZeigeUeberlauf(bool ueberlauf);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Taste(Eingabe::KeyEventArgs& e);
    bool TasteAmReiter(Eingabe::KeyEventArgs& e);
    void Blaettere(bool rueckwaerts);

    std::vector<Ref<DockTabHeader>> koepfe_; // one for each content
    Schwach<DockFloatingWindow> fenster_;
    DockTabStrip* reiter_ = nullptr; // in the template
};

} // namespace Tervan::UI::Controls
