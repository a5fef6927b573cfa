#include "app/fenster/Erscheinung.h"

#include "app/kern/Einstellungen.h"
#include "ui/controls/fenster/Window.h"
#include "ui/themes/Fluent.h"

namespace Tervan::Studio::App {

constexpr std::u16string_view Thema = u"studio.thema";

void Erscheinung::Aufbau() {
    studio_.Biete({.Id = u"studio.thema.umschalten"}, this, &Erscheinung::SchalteUm);
    studio_.Einstellung().Geaendert += [this](const std::u16string&) {
        if (FolgeEinstellung())
            Setze();
    };
}

bool Erscheinung::SollDunkel() const {
    const auto thema = studio_.Einstellung().LiesText(Thema);
    return thema == u"system" ? system_ && system_->Dunkel : thema != u"hell";
}

/// Only when that says something else: the user may have chosen another one than the folder has. Whether it
/// changes anything.
bool Erscheinung::FolgeEinstellung() {
    const bool soll = SollDunkel();
    return std::exchange(soll_, soll) != soll && std::exchange(dunkel_, soll) != soll;
}

void Erscheinung::Waehle() {
    FolgeEinstellung();
    Setze();
}

void Erscheinung::Folge(const UI::Hosts::SystemDarstellung& system) {
    system_ = system;
    Waehle();
}

void Erscheinung::SchalteUm() {
    const bool dunkel = !dunkel_;
    studio_.Einstellung().Setze(std::u16string(Thema), dunkel ? u"dunkel" : u"hell");
    if (std::exchange(dunkel_, dunkel) != dunkel) // the folder has a theme of its own
        Setze();
    studio_.SpeichereEinstellungen();
}

void Erscheinung::Setze() {
    studio_.Fenster()->SetTheme(
        UI::Themes::Fluent::Erzeuge(dunkel_, system_ ? std::optional(system_->Akzent) : std::nullopt,
                                    system_ ? std::u16string_view(system_->Systemschrift) : u""));
}

} // namespace Tervan::Studio::App
