#pragma once

#include "app/fenster/Anordnung.h"
#include "app/terminal/TerminalReiter.h"
#include "ui/controls/reiter/TabControl.h"

namespace Tervan::Studio::App {

/// The terminals: a tab for each program that runs or has run.
class TerminalFenster final : public UI::Controls::DockPane, public IFokussierbar {
    TERVAN_KLASSE(TerminalFenster, DockPane, u"Tervan.Studio.App")

public:
    bool Fokussiere() override;

    bool IstLeer() const { return terminals_.empty(); }
    /// Starts a program in a terminal of its own and shows it. Whether it runs, the terminal says.
    Ref<TerminalReiter> Oeffne(std::u16string titel, Prozessstart start);
    Aufgabe<> BeendeAlleAsync();

protected:
    void Aufbau() override;

private:
    void Schliesse(TerminalReiter& terminal);

    const Ref<UI::Controls::TabControl> reiter_ = Neu<UI::Controls::TabControl>();
    std::vector<Ref<TerminalReiter>> terminals_; // in the order of their tabs
};

} // namespace Tervan::Studio::App
