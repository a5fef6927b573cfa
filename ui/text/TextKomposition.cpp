#include "ui/text/TextKomposition.h"

#include "basis/fehler/Solange.h"

namespace Tervan::UI::Controls {

void TextKomposition::Beginne() {
    bereich_ = {puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()};
    anker_ = puffer_.Anker();
    caret_ = puffer_.Caret();
    Zeichenfeld ablage;
    ersetzt_ = Zeichenfeld(puffer_.Teil(bereich_.Anfang, bereich_.Ende, ablage));
    version_ = puffer_.Version();
}

int32_t TextKomposition::Schreibe(std::u16string_view text, Schrittlauf lauf) {
    int32_t laenge = 0;
    Solange(schreibt_,
            [&] { laenge = puffer_.ErsetzeOhneProtokoll(bereich_.Anfang, bereich_.Ende, text, lauf); });
    return laenge;
}

void TextKomposition::Aendere(std::u16string_view text, int32_t cursor) {
    if (!Laeuft())
        Beginne();
    const int32_t laenge = Schreibe(text, Schrittlauf::Neu);
    bereich_.Ende = bereich_.Anfang + laenge;
    version_ = puffer_.Version();
    int32_t ort = bereich_.Anfang + std::clamp(cursor, 0, laenge);
    puffer_.Waehle(ort, ort);
}

std::u16string TextKomposition::Beende() {
    if (!Laeuft())
        return {};
    Zeichenfeld ablage;
    std::u16string text(puffer_.Teil(bereich_.Anfang, bereich_.Ende, ablage));
    // What stood there before has room again, even if the field may hold less by now.
    const int32_t hoechstens = puffer_.MaxLength();
    puffer_.SetMaxLength(0);
    Endlich([&] { Schreibe(ersetzt_, Schrittlauf::Zurueck); }, [&] { puffer_.SetMaxLength(hoechstens); });
    puffer_.Waehle(anker_, caret_);
    Vergiss();
    return text;
}

void TextKomposition::Vergiss() {
    version_ = -1;
    ersetzt_ = Zeichenfeld();
}

} // namespace Tervan::UI::Controls
