/*
 * Keeps a tab for each terminal. The list of terminals and the tab items run in parallel, so an
 * index into one fits the other, and Oeffne and Schliesse must change both.
 */
#include "app/fenster/TerminalFenster.h"

#include "app/fenster/Nebenbei.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

void TerminalFenster::Aufbau() {
    DockPane::Aufbau();
    SetId(u"studio.terminal");
    SetTitle(u"Terminal");
    reiter_->SetPadding({});
    SetContent(Ref<Objekt>(reiter_));
}

bool TerminalFenster::Fokussiere() {
    const int32_t index = reiter_->SelectedIndex();
    // With no tab selected there is nothing to focus, which counts as success.
    return index < 0 || terminals_[size_t(index)]->Ansicht().Focus();
}

/// The middle button on its tab ends a terminal.
Ref<TerminalReiter> TerminalFenster::Oeffne(std::u16string titel, Prozessstart start) {
    const auto terminal = terminals_.emplace_back(Neu<TerminalReiter>(std::move(titel)));
    auto kopf = Neu<TabItem>();
    kopf->SetHeader(terminal->Kopf());
    kopf->SetContent(Ref<Objekt>(&terminal->Ansicht()));
    terminal->KopfGeaendert += [k = kopf.get(), t = terminal.get()] { k->SetHeader(t->Kopf()); };
    kopf->AddHandler(PointerReleasedEvent,
                     [this, t = terminal.get()](UIElement&, UI::Eingabe::PointerEventArgs& e) {
                         if (e.GeaenderteTaste == UI::Eingabe::ZeigerTasten::Mitte)
                             Schliesse(*t);
                         else
                             Fokussiere();
                     });
    reiter_->Items().Add(kopf);
    reiter_->SetSelectedIndex(int32_t(terminals_.size()) - 1);
    // Not awaited: the caller gets the terminal without waiting for the start to finish.
    Nebenbei(terminal->Starte(std::move(start)));
    return terminal;
}

void TerminalFenster::Schliesse(TerminalReiter& terminal) {
    const auto ort = std::ranges::find_if(terminals_, [&](const auto& t) { return t == &terminal; });
    // A terminal that is no longer listed has been closed already; a second call does nothing.
    if (ort == terminals_.end())
        return;
    // Keeps the terminal alive when its entry is erased below.
    const Ref<TerminalReiter> halt = *ort;
    Nebenbei(halt->BeendeAsync());
    // Taken before the erase, which makes the iterator invalid.
    const int32_t index = int32_t(ort - terminals_.begin());
    terminals_.erase(ort);
    reiter_->Items().RemoveAt(index);
}

Aufgabe<> TerminalFenster::BeendeAlleAsync() {
    // All endings are begun before the first is awaited, so they overlap, and the list isn't
    // walked any more while waiting, when a tab may be closed.
    std::vector<Aufgabe<>> enden;
    for (const auto& terminal : terminals_)
        enden.push_back(terminal->BeendeAsync());
    for (const auto& ende : enden)
        co_await ende;
}

} // namespace Tervan::Studio::App
