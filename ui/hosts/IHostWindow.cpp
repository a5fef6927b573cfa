/*
 * Brings window sizes and insets into a range that can be used, whatever numbers come in.
 */
#include "ui/hosts/IHostWindow.h"

namespace Tervan::UI::Hosts {

namespace {

constexpr double MaxSeite = 100'000;

double Seite(double laenge, double hoechstens) { return std::min(AlsLaenge(laenge), hoechstens); }

Thickness Begrenze(const Thickness& t, double breite, double hoehe) {
    // Left and top are cut first, right and bottom get what remains: 30 and 30 in a width of 40
    // become 30 and 10.
    const double links = Seite(t.Left, breite), oben = Seite(t.Top, hoehe);
    return {links, oben, Seite(t.Right, breite - links), Seite(t.Bottom, hoehe - oben)};
}

} // namespace

Size FensterOptionen::BegrenzteGroesse() const {
    auto seite = [](double laenge, double vorgabe) {
        // Infinity takes the default too, not MaxSeite.
        return std::isfinite(laenge) ? Tervan::Begrenze(laenge, 1.0, MaxSeite) : vorgabe;
    };
    return {seite(Breite, 800), seite(Hoehe, 600)};
}

Einzuege Einzuege::Begrenzt(Size fenster) const {
    const double breite = Seite(fenster.Width, MaxSeite), hoehe = Seite(fenster.Height, MaxSeite);
    return {Begrenze(Sicher, breite, hoehe), Begrenze(Tastatur, breite, hoehe)};
}

} // namespace Tervan::UI::Hosts
