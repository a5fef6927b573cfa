#pragma once

#include "ui/controls/leisten/StatusBar.h"

#include <map>

namespace Tervan::Studio::App {

/// The line at the bottom: what has just happened, and entries that stay.
class Statuszeile {
public:
    Statuszeile();
    const Ref<UI::Controls::StatusBar> Leiste = Neu<UI::Controls::StatusBar>();

    /// `nurVorn`: holds only until something else is in front.
    void SetzeZustand(std::u16string_view text, bool nurVorn = false);
    void VornGewechselt();
    /// An empty text removes the entry.
    void Setze(const std::u16string& id, std::u16string_view text);

private:
    /// Nothing to say.
    static constexpr std::u16string_view Bereit = u"Bereit";

    const Ref<UI::Controls::StatusBarItem> zustand_ = Neu<UI::Controls::StatusBarItem>();
    bool nurVorn_ = false; // holds what was said last
    std::map<std::u16string, Ref<UI::Controls::StatusBarItem>> eintraege_;
};

} // namespace Tervan::Studio::App
