#pragma once

#include "ui/layout/Richtung.h"

namespace Tervan::UI::Layout {

/// Puts elements one behind the other, and goes on in a new line when one is full.
class Zeilenfluss {
public:
    struct Zeile {
        std::vector<UIElement*> Kinder;
        double Stelle = 0; // across the lines
        double Laenge = 0, Dicke = 0;
    };
    /// `fertig` is called for each line as soon as its thickness is known.
    Zeilenfluss(Richtung richtung, double grenze, std::function<void(const Zeile&)> fertig = {},
                double abstand = 0)
        : richtung_(richtung), grenze_(grenze), abstand_(abstand), fertig_(std::move(fertig)) {}

    /// An element that is longer than a line has one for itself.
    void Nimm(UIElement& kind) {
        const auto [entlang, quer] = richtung_.Teile(kind.DesiredSize());
        if (zeile_.Laenge > 0 && zeile_.Laenge + abstand_ + entlang > grenze_) {
            BeendeZeile();
            zeile_.Stelle = Endliche(zeile_.Stelle + abstand_);
        }
        const double luecke = zeile_.Kinder.empty() ? 0 : abstand_;
        zeile_.Kinder.push_back(&kind);
        zeile_.Laenge = Endliche(zeile_.Laenge + luecke + entlang);
        zeile_.Dicke = Max(zeile_.Dicke, quer);
    }
    void BeendeZeile() {
        if (fertig_)
            fertig_(zeile_);
        laengste_ = Max(laengste_, zeile_.Laenge);
        zeile_.Stelle = Endliche(zeile_.Stelle + zeile_.Dicke);
        zeile_.Laenge = zeile_.Dicke = 0;
        zeile_.Kinder.clear();
    }
    /// Ends the last line and tells how much room all of them take.
    Size Beende() {
        BeendeZeile();
        return richtung_.Groesse({laengste_, zeile_.Stelle});
    }

private:
    Richtung richtung_;
    double grenze_, abstand_, laengste_ = 0;
    Zeile zeile_;
    std::function<void(const Zeile&)> fertig_;
};

} // namespace Tervan::UI::Layout
