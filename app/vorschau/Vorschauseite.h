#pragma once

#include "app/vorschau/Seitenbau.h"
#include "larix/vorschau/VorschauRahmen.h"
#include "ui/controls/fenster/Window.h"
#include "ui/hosts/HeadlessHost.h"

namespace Tervan::UI::Designer {

using Protokoll::VorschauInhalt;
using Protokoll::VorschauKopf;

/// Shows one page in a window that nobody sees, and answers what the language server asks about it. Belongs
/// to a thread with a dispatcher.
class Vorschauseite {
public:
    ~Vorschauseite() { Raeume(); }
    /// Never fails: what goes wrong stands in the answer.
    VorschauInhalt Beantworte(const VorschauKopf& frage, std::span<const uint8_t> nutzlast);

private:
    void Bearbeite(const VorschauKopf& frage, std::span<const uint8_t> nutzlast, VorschauInhalt& antwort);
    void Lade(const VorschauKopf& frage, std::span<const uint8_t> nutzlast);
    void Raeume();
    void Setze(double breite, double hoehe, double skalierung);
    void Gib(const VorschauKopf& eingabe);
    void Beruhige();
    void Male(bool ganz, VorschauInhalt& antwort);

    Visual* Treffer(Visual& v, Point ort) const;
    Protokoll::Glied Beschreibe(const Visual& element) const;
    void Eigenschaften(const VorschauKopf& frage, VorschauKopf& antwort) const;

    Seitenvorrat vorrat_;
    std::unique_ptr<Seitenbau> bau_;
    Ref<Hosts::HeadlessHost> host_;
    Ref<Controls::Window> fenster_;
    Ref<Hosts::HeadlessFenster> schirm_;
    Ref<Raster::PixelFlaeche> gezeigt_; // what the other side has
};

} // namespace Tervan::UI::Designer
