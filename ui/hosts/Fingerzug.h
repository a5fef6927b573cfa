#pragma once

#include "ui/hosts/HeadlessHost.h"

namespace Tervan::UI::Hosts {

/// For tests: a finger goes from one point to another, where Lasse lifts it. In how many milliseconds decides
/// whether it flings what it holds.
class Fingerzug {
public:
    Fingerzug(HeadlessFenster& fenster, Point von, Point nach, int64_t dauer = 2000) : fenster_(fenster) {
        constexpr int schritte = 10;
        fenster.Zeigerart = Eingabe::ZeigerArt::Touch;
        fenster.Bilder();
        fenster.Druecke(von);
        for (int i = 1; i <= schritte; i++) {
            fenster.Bild(fenster.Zeit() + dauer / schritte);
            const double t = double(i) / schritte;
            fenster.Bewege({von.X + (nach.X - von.X) * t, von.Y + (nach.Y - von.Y) * t});
        }
        ort_ = nach;
    }
    void Lasse() { fenster_.Lasse(ort_); }

private:
    HeadlessFenster& fenster_;
    Point ort_;
};

} // namespace Tervan::UI::Hosts
