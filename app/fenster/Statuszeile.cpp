#include "app/fenster/Statuszeile.h"

#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::Studio::App {

Statuszeile::Statuszeile() {
    zustand_->SetContent(std::u16string(Bereit));
    zustand_->SetSpring(true);
    Leiste->Items().Add(zustand_);
}

void Statuszeile::SetzeZustand(std::u16string_view text) {
    zustand_->SetContent(std::u16string(text));
    if (text != Bereit)
        zustand_->Automation().Melde(text, UI::Automation::AutomationLiveSetting::Polite);
}

void Statuszeile::Setze(const std::u16string& id, std::u16string_view text) {
    auto eintrag = eintraege_.find(id);
    if (text.empty()) {
        if (eintrag == eintraege_.end())
            return;
        Leiste->Items().Remove(eintrag->second);
        eintraege_.erase(eintrag);
        return;
    }
    if (eintrag == eintraege_.end()) {
        eintrag = eintraege_.emplace(id, Neu<UI::Controls::StatusBarItem>()).first;
        Leiste->Items().Add(eintrag->second);
    }
    eintrag->second->SetContent(std::u16string(text));
}

} // namespace Tervan::Studio::App
