#include "app/fenster/TerminalFenster.h"

#include "app/fenster/Nebenbei.h"

namespace Tervan::Studio::App {

bool TerminalFenster::Fokussiere() { return reiter_.empty() || reiter_.back()->Ansicht().Focus(); }

Ref<TerminalReiter> TerminalFenster::Neu(std::u16string titel, Prozessstart start) {
    auto reiter = reiter_.emplace_back(Tervan::Neu<TerminalReiter>(std::move(titel)));
    rahmen_->SetContent(Ref<Objekt>(&reiter->Ansicht()));
    Nebenbei(reiter->Starte(std::move(start)));
    return reiter;
}

Aufgabe<> TerminalFenster::BeendeAlleAsync() {
    std::vector<Aufgabe<>> enden;
    for (const auto& reiter : reiter_)
        enden.push_back(reiter->BeendeAsync());
    for (const auto& ende : enden)
        co_await ende;
}

} // namespace Tervan::Studio::App
