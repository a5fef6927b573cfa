#pragma once

#include "ui/controls/fenster/Window.h"

namespace Tervan::UI {

enum class HostArt : uint8_t { Windows, Linux, MacOS, Browser, Android, IOS, Headless };
TERVAN_AUFZAEHLUNG(HostArt, Windows, Linux, MacOS, Browser, Android, IOS, Headless)

/// An application: says what is to be done at the start and makes the main window.
class TervanAnwendung {
public:
    virtual ~TervanAnwendung() = default;
    virtual void BeimStart(Hosts::ITervanHost&) {}
    virtual Ref<Controls::Window> ErzeugeHauptfenster() = 0;
};

struct Hostwahl {
    /// The window host, unless the variable TERVAN_UI_HOST says "headless".
    static HostArt Aktuell();
    static HostArt Waehle(std::optional<std::u16string_view> wert);
};

class TervanApp {
public:
    /// Runs the application until its last window is closed. The exit code.
    static int Starte(TervanAnwendung& anwendung, HostArt art);
};

} // namespace Tervan::UI
