/*
 * Splits a text into finite numbers, one for each call of Naechste. Each call also consumes the
 * separator after its number, so a misplaced comma is noticed there and that number is withheld:
 * "1,,2" yields nothing at all. The first fault stays in fehler_ and ends the reading for good.
 */
#include "ui/media/Zahlenleser.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Media {

std::optional<double> Zahlenleser::Naechste() {
    UeberspringeLeerraum();
    if (!fehler_.empty() || ort_ == text_.size())
        return std::nullopt;
    if (IstKomma()) {
        fehler_ = Verbinde(u"Unerwartetes Komma an Stelle ", Stelle(), u".");
        return std::nullopt;
    }

    size_t anfang = ort_;
    // Takes at least one character, since the end, white space and a comma were ruled out above.
    while (ort_ < text_.size() && !IstKomma() && !IstWhiteSpace(text_[ort_]))
        ort_++;
    auto zahl = LiesZahl(text_.substr(anfang, ort_ - anfang), Kultur::Invariant());
    if (!zahl || !std::isfinite(*zahl)) {
        fehler_ = Verbinde(u"Keine endliche Zahl an Stelle ", anfang + 1, u".");
        return std::nullopt;
    }

    UeberspringeLeerraum();
    if (!IstKomma())
        return zahl;
    ort_++;
    UeberspringeLeerraum();
    if (ort_ == text_.size())
        fehler_ = Verbinde(u"Nach dem Komma an Stelle ", text_.size(), u" fehlt eine Zahl.");
    else if (IstKomma())
        fehler_ = Verbinde(u"Unerwartetes Komma an Stelle ", Stelle(), u".");
    return fehler_.empty() ? zahl : std::nullopt;
}

void Zahlenleser::UeberspringeLeerraum() {
    while (ort_ < text_.size() && IstWhiteSpace(text_[ort_]))
        ort_++;
}

} // namespace Tervan::UI::Media
