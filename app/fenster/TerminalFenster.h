#pragma once

#include "app/fenster/Fensterinhalt.h"
#include "app/terminal/TerminalReiter.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::Studio::App {

/// The terminals: one for each program that runs or has run.
class TerminalFenster final : public Fensterinhalt {
    TERVAN_KLASSE(TerminalFenster, Fensterinhalt, u"Tervan.Studio.App")

public:
    TerminalFenster() : Fensterinhalt(u"studio.terminal", u"Terminal") {}
    UI::UIElement& Element() const override { return *rahmen_; }
    bool Fokussiere() override;

    bool IstLeer() const { return reiter_.empty(); }
    /// Starts a program in a terminal of its own and shows it. Whether it runs, the terminal says.
    Ref<TerminalReiter> Neu(std::u16string titel, Prozessstart start);
    Aufgabe<> BeendeAlleAsync();

private:
    const Ref<UI::Controls::ContentControl> rahmen_ = Tervan::Neu<UI::Controls::ContentControl>();
    std::vector<Ref<TerminalReiter>> reiter_;
};

} // namespace Tervan::Studio::App
