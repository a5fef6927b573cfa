/*
 * Measures how much of a movement's time has passed, frame by frame: Beginne signs the element up
 * with its window, Anteil turns frame times into 0 to 1, and Beende signs it off.
 */
#include "ui/controls/ansichten/Ablauf.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

bool Ablauf::Moeglich(const UIElement& element) {
    return EingabeVerwaltung::Von(element) && !Animation::Bewegung::GetReduziert(element);
}

void Ablauf::Beginne(Eingabe::ITaktTeilnehmer& element, double dauer) {
    Beende(element);
    eingabe_ = EingabeVerwaltung::Von(dynamic_cast<UIElement&>(element));
    dauer_ = dauer;
    beginn_.reset();
    stillstand_ = 0;
    eingabe_->MeldeAnimation(element);
}

void Ablauf::Beende(Eingabe::ITaktTeilnehmer& element) {
    if (auto* eingabe = std::exchange(eingabe_, nullptr);
        eingabe && EingabeVerwaltung::Von(dynamic_cast<UIElement&>(element)) == eingabe)
        eingabe->EntferneTaktTeilnehmer(element);
}

double Ablauf::Anteil(const UIElement& element, int64_t zeit) {
    constexpr int geduld = 16;
    if (EingabeVerwaltung::Von(element) != eingabe_)
        return 1;
    if (!beginn_) {
        beginn_ = zeit;
        return 0;
    }
    // The clock hasn't moved since the first frame. 16 such frames in a row give 0, the 17th gives
    // 1, so that a movement can't hang.
    if (zeit <= *beginn_)
        return ++stillstand_ > geduld ? 1 : 0;
    stillstand_ = 0;
    return dauer_ > 0 ? std::min(1.0, double(zeit - *beginn_) / dauer_) : 1;
}

} // namespace Tervan::UI::Controls
