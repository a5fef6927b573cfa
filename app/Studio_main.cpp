#include "app/Startseite.h"
#include "basis/Ausnahme.h"
#include "ui/controls/fenster/TervanApp.h"

#include <cstdio>
#include <cstdlib>

namespace {

class StudioAnwendung : public Tervan::UI::TervanAnwendung {
public:
    Tervan::Ref<Tervan::UI::Controls::Window> ErzeugeHauptfenster() override {
        return Tervan::Studio::ErzeugeStartfenster();
    }
};

} // namespace

int main() {
    using namespace Tervan;
    const auto art = UI::Hostwahl::Aktuell();
    if (art == UI::HostArt::Windows && !std::getenv("DISPLAY")) {
        std::fputs(
            "Tervan Studio braucht einen Bildschirm: Die Umgebungsvariable DISPLAY ist nicht gesetzt.\n"
            "Ohne Fenster startet es mit TERVAN_UI_HOST=headless.\n",
            stderr);
        return 1;
    }
    try {
        StudioAnwendung studio;
        return UI::TervanApp::Starte(studio, art);
    } catch (const std::exception& fehler) {
        std::fprintf(stderr, "Tervan Studio ist gescheitert: %s\n", fehler.what());
        return 1;
    }
}
