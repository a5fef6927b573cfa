#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/core/automation/AutomationArten.h"

namespace Tervan::UI {
class UIElement;
}
namespace Tervan::UI::Automation::Peers {
class AutomationPeer;
class UIElementAutomationPeer;
} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Automation {

/// What an element says of itself to assistive programs: `knopf->Automation().SetName(u"Suchen")`. While
/// nobody listens, that costs one allocation and a store.
class AutomationDaten {
public:
    AutomationDaten() = default;
    ~AutomationDaten();

    const std::u16string& Name() const { return name_; }
    const std::u16string& HelpText() const { return hilfe_; }
    AutomationRolle Rolle() const { return rolle_; }
    AutomationZustand Zustand() const { return zustand_; }
    AutomationLiveSetting LiveSetting() const { return live_; }
    AutomationAktionen Aktionen() const { return aktionen_; }
    /// Decoration: assistive programs see neither the element nor what is below it.
    bool Verborgen() const { return verborgen_; }

    void SetName(std::u16string wert) { Setze(name_, std::move(wert)); }
    void SetHelpText(std::u16string wert) { Setze(hilfe_, std::move(wert)); }
    void SetRolle(AutomationRolle wert) { Setze(rolle_, wert); }
    void SetZustand(AutomationZustand wert) { Setze(zustand_, wert); }
    /// Sets or clears the given ones, and leaves the others.
    void SetZustand(AutomationZustand bits, bool an) { SetZustand(an ? zustand_ | bits : zustand_ & ~bits); }
    void SetLiveSetting(AutomationLiveSetting wert);
    void SetAktionen(AutomationAktionen wert) { Setze(aktionen_, wert); }
    void SetVerborgen(bool wert) { Setze(verborgen_, wert); }

    /// Carries out the actions that Aktionen names, for elements without a peer of their own.
    Rueckruf<AutomationAktionen> Aktionshandler;
    /// Raised after each change.
    Ereignis<AutomationDaten&> Geaendert;

    /// Has a text read out.
    void Melde(std::u16string_view text, AutomationLiveSetting dringlichkeit) const;

private:
    friend class UI::UIElement;
    friend class Peers::UIElementAutomationPeer;

    template <typename T>
    void Setze(T& feld, T wert) {
        if (feld == wert)
            return;
        feld = std::move(wert);
        MeldeAenderung();
    }
    void MeldeAenderung();

    UIElement* element_ = nullptr; // owns this
    std::u16string name_;
    std::u16string hilfe_;
    Ref<Peers::AutomationPeer> peer_;
    AutomationZustand zustand_ = AutomationZustand::Keiner;
    AutomationRolle rolle_ = AutomationRolle::Keine;
    AutomationLiveSetting live_ = AutomationLiveSetting::Off;
    AutomationAktionen aktionen_ = AutomationAktionen::Keine;
    bool verborgen_ = false;
};

} // namespace Tervan::UI::Automation
