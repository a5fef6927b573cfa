#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "app/terminal/TerminalReiter.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/reiter/TabControl.h"

namespace Tervan::Studio::App {

class TerminalFenster final : public Terminals {
    TERVAN_KLASSE(TerminalFenster, Terminals, u"Tervan.Studio.App")

public:
    explicit TerminalFenster(IStudio& studio) : studio_(studio) {}
    void BereiteVor() override;
    bool Fokussiere() override;

    Aufgabe<std::optional<int32_t>> StarteAsync(std::u16string titel, Prozessstart start,
                                                bool mitDebugger) override;
    bool Hoert() const override;
    /// To the front in here comes the program that was debugged last. False if it has no terminal.
    bool WaehleDebuggtes();
    /// The user is in its terminal.
    bool IstImDebuggten() const;

protected:
    void Aufbau() override;
    /// Without a terminal, a click beside the button means this, too, and not the text where one was before.
    bool HitTestCore(UI::Point lokal) override {
        return terminals_.empty() ? Kasten().Contains(lokal) : Terminals::HitTestCore(lokal);
    }

private:
    Prozessstart Shell() const;
    void NeuesTerminal();
    void BeiText(UI::Eingabe::TextInputEventArgs& e);
    void Belebe();
    Aufgabe<> BelebeAsync();
    void FolgeAktivem();
    void Beende(std::vector<Aufgabe<>>& enden);
    Ref<TerminalReiter> Oeffne(std::u16string titel, Prozessstart start, bool vorn = true);
    /// Null when there is none.
    TerminalReiter* Vorderes() const;
    void Schliesse(TerminalReiter& terminal);

    IStudio& studio_;   // owns this
    bool hier_ = false; // the user works here
    const Ref<UI::Controls::TabControl> reiter_ = Neu<UI::Controls::TabControl>();
    const Ref<UI::Controls::Button> oeffner_ = Neu<UI::Controls::Button>(); // while there is no terminal
    std::vector<Ref<TerminalReiter>> terminals_;                            // in the order of their tabs
    Schwach<TerminalReiter> debuggtes_; // whose program began last with a debugger
};

} // namespace Tervan::Studio::App
