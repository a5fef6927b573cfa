#include "ui/media/schrift/Schriftabgleich.h"

#include <cstdlib>

namespace Tervan::UI::Media {

namespace {

constexpr int AndereSeite = 10'000; // more than any two values differ

/// The nearest value on the better side, and only then the nearest on the other.
int Abstand(int wert, int gewuenscht, bool lieberGroesser) {
    bool besser = wert == gewuenscht || (wert > gewuenscht) == lieberGroesser;
    return std::abs(wert - gewuenscht) + (besser ? 0 : AndereSeite);
}

int Gewichtsabstand(int gewicht, int gewuenscht) {
    // Weights from 400 to 500 look alike. Only when there are none, and no lighter ones, bolder ones serve.
    if (gewuenscht >= 400 && gewuenscht <= 500)
        return gewicht > 500 ? 2 * AndereSeite + gewicht : Abstand(gewicht, gewuenscht, true);
    return Abstand(gewicht, gewuenscht, gewuenscht > 500);
}

} // namespace

Schriftabstand::Schriftabstand(const Schriftmerkmale& schrift, const Schriftwunsch& wunsch)
    : Breite(Abstand(schrift.Breite, wunsch.Breite, wunsch.Breite > 5)),
      Stil(schrift.Kursiv != wunsch.Kursiv), Gewicht(Gewichtsabstand(schrift.Gewicht, wunsch.Gewicht)) {}

} // namespace Tervan::UI::Media
