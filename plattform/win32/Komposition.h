#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "plattform/win32/Eingabemethode.h"
#include "plattform/win32/Tastatur.h"

#include <functional>

namespace Tervan::Win32 {

/// Keys on their way through the desktop's input method, and what it makes of them.
class Komposition final : public Quelle {
public:
    /// What it makes of them: messages for the window that writes, and keys that this gets after all.
    struct Abnehmer {
        std::function<void(const MSG& msg, std::u16string text)> Nachricht;
        std::function<void(HWND hwnd, const Eingabemethode::Taste& taste)> Taste;
    };
    Komposition(Tastatur& tastatur, Abnehmer abnehmer)
        : tastatur_(tastatur), abnehmer_(std::move(abnehmer)) {}

    /// Only one window has the keys; the one that writes last decides.
    void Schalte(HWND hwnd, bool an);
    /// Where the caret of the window stands on the screen.
    void SetzeOrt(HWND hwnd, const RECT& ort);
    /// True when the input method has taken the key.
    bool Nimm(const xcb_key_press_event_t& e, bool gedrueckt);

    int Deskriptor() const override {
        return suche_ ? suche_->Fertig.Deskriptor() : Laeuft() ? methode_->Deskriptor() : -1;
    }
    void Lies() override;

private:
    bool Laeuft() const { return methode_ && methode_->Laeuft(); }
    void Suche();
    void BeginneSuche();
    void BeendeSuche();

    Tastatur& tastatur_;
    const Abnehmer abnehmer_;
    std::unique_ptr<Eingabemethode> methode_; // looked for when a text field gets the focus
    struct Suchlauf {
        Warteereignis Fertig{Warteereignis::Bleibend};
        std::unique_ptr<Eingabemethode> Fund;
    };
    std::shared_ptr<Suchlauf> suche_; // as long as it runs, elsewhere
    int64_t gesuchtSeit_ = 0;
    bool nochmals_ = false; // there may be one since it began
    bool komponiert_ = false;
    HWND schreibt_ = nullptr; // whose keys go there first
    RECT ort_{};
};

} // namespace Tervan::Win32
