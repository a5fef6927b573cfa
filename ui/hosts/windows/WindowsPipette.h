#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "plattform/win32/Win32.h"
#include "ui/media/Color.h"

namespace Tervan::UI::Hosts::Windows {

/// Takes the next click, wherever it goes, for a look at the colour under it. No
/// program gets that click. Only one window picks at a time.
class WindowsPipette final : public Objekt {
    TERVAN_KLASSE(WindowsPipette, Objekt, u"Tervan.UI.Hosts.Windows")

public:
    using Farbwahl = std::optional<Media::Color>;

    WindowsPipette() = default;
    ~WindowsPipette() override { Loese(); }

    /// The right button ends it without a colour.
    Aufgabe<Farbwahl> WaehleAsync(CancellationToken abbruch);
    /// Ends it without a colour; false when there was nothing to end.
    bool Abbrechen();
    /// The window closes: nobody waits for the release of the button either.
    void Dispose();

private:
    bool Waehlt() const { return wahl_ && !wahl_->HoleAufgabe().IstFertig(); }
    void Maus(uint32_t message, Win32::POINT ort);
    void Loese();
    void LoeseUnbenutzten();

    static inline WindowsPipette* hakende_ = nullptr;

    std::optional<Aufgabenquelle<Farbwahl>> wahl_;
    uint32_t ausstehend_ = 0; // the release that belongs to the last click
};

} // namespace Tervan::UI::Hosts::Windows
