/*
 * Shows a state text and further entries, kept by id, in one status bar. Both go through `Zeige`,
 * which cuts them to one line and leaves the full text to a tool tip. `nurVorn_` remembers whether
 * the state falls back to `Bereit` at the next `VornGewechselt`.
 */
#include "app/fenster/Statuszeile.h"

#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::Studio::App {

/// One line, however long the message is. All of it shows under the pointer.
static void Zeige(UI::Controls::StatusBarItem& eintrag, std::u16string_view text) {
    constexpr size_t Breite = 160;
    const std::u16string_view zeile = text.substr(0, text.find_first_of(u"\r\n"));
    std::u16string gezeigtes = Anzeigename(Kuerze(zeile, Breite), Breite);
    // This also marks dropped lines: a short first line followed by a second one gets the ellipsis
    // too.
    if (gezeigtes.size() < text.size())
        gezeigtes += u'…';
    eintrag.SetContent(gezeigtes);
    // Items are reused for new texts, so one that is shown in full passes null instead of keeping
    // an earlier tool tip.
    UI::Controls::ToolTipService::SetToolTip(eintrag,
                                             gezeigtes == text ? nullptr : Verpacke(std::u16string(text)));
}

Statuszeile::Statuszeile() {
    zustand_->SetContent(std::u16string(Bereit));
    zustand_->SetSpring(true);
    Leiste->Items().Add(zustand_);
}

void Statuszeile::SetzeZustand(std::u16string_view text, bool nurVorn) {
    nurVorn_ = nurVorn;
    Zeige(*zustand_, text);
    // Falling back to `Bereit` is shown but not announced.
    if (text != Bereit)
        zustand_->Automation().Melde(text, UI::Automation::AutomationLiveSetting::Polite);
}

void Statuszeile::VornGewechselt() {
    if (nurVorn_)
        SetzeZustand(Bereit);
}

void Statuszeile::Setze(const std::u16string& id, std::u16string_view text) {
    auto eintrag = eintraege_.find(id);
    if (text.empty()) {
        if (eintrag == eintraege_.end())
            return;
        // This must come before the erase, which invalidates `eintrag`. An id set again later gets
        // a new item.
        Leiste->Items().Remove(eintrag->second);
        eintraege_.erase(eintrag);
        return;
    }
    if (eintrag == eintraege_.end()) {
        eintrag = eintraege_.emplace(id, Neu<UI::Controls::StatusBarItem>()).first;
        Leiste->Items().Add(eintrag->second);
    }
    Zeige(*eintrag->second, text);
}

} // namespace Tervan::Studio::App
