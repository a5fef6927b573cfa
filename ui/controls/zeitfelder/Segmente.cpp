/*
 * Splits a pattern into parts and does arithmetic on one part of a DateTime at a time, without
 * keeping state. Lies, Bereich and Setze share one numbering for each kind of part, and Dreh
 * combines them: read, step, wrap at the range, write back. Literal text and weekdays have the
 * range 0 to 0 and leave the time as it is.
 */
#include "ui/controls/zeitfelder/Segmente.h"

namespace Tervan::UI::Controls {

using enum Segmentart;

// The number of letters decides: dd is the day but ddd the weekday, MM a number but MMM a name, yy
// the short year but yyyy the long one.
static Segmentart ArtVon(const MusterTeil& teil) {
    const bool lang = teil.Anzahl > 2;
    switch (teil.Zeichen) {
    case 0:
        return Text;
    case u'd':
        return lang ? Wochentag : Tag;
    case u'M':
        return lang ? MonatName : MonatZahl;
    case u'y':
        return lang ? JahrLang : Jahr;
    case u'H':
        return Stunde;
    case u'h':
        return Stunde12;
    case u'm':
        return Minute;
    case u's':
        return Sekunde;
    default:
        return Tageszeit;
    }
}

std::vector<Segmentteil> Segmente::Zerlege(std::u16string_view muster) {
    std::vector<Segmentteil> segmente;
    MusterTeil teil;
    for (size_t ort = 0; MusterTeil::Naechster(muster, ort, true, teil) && segmente.size() <= Hoechstens;) {
        const Segmentart art = ArtVon(teil);
        const auto stueck = muster.substr(teil.Start, teil.Ende - teil.Start);
        // Neighbouring literals are joined, so they take up one part and count once towards the
        // limit.
        if (art == Text && !segmente.empty() && segmente.back().Art == Text)
            segmente.back().Muster += stueck;
        else
            segmente.push_back({art, std::u16string(stueck), teil.Anzahl});
    }
    return segmente;
}

int32_t Segmente::Lies(Segmentart art, DateTime zeit) {
    switch (art) {
    case Tag:
        return zeit.Tag();
    case MonatZahl:
    case MonatName:
        return zeit.Monat();
    case Jahr:
    case JahrLang:
        return zeit.Jahr();
    case Stunde:
        return zeit.Stunde();
    case Stunde12:
        // Hour 0 gives 11 % 12 + 1 = 12, hour 12 gives 23 % 12 + 1 = 12, and hour 13 gives 24 % 12
        // + 1 = 1.
        return (zeit.Stunde() + 11) % 12 + 1;
    case Minute:
        return zeit.Minute();
    case Sekunde:
        return zeit.Sekunde();
    case Tageszeit:
        return zeit.Stunde() / 12;
    default:
        return 0;
    }
}

Segmente::Grenzen Segmente::Bereich(Segmentart art, DateTime zeit) {
    switch (art) {
    case Tag:
        return {1, DateTime::TageIn(zeit.Jahr(), zeit.Monat())};
    case MonatZahl:
    case MonatName:
    case Stunde12:
        return {1, 12};
    case Jahr:
    case JahrLang:
        return {1, 9999};
    case Stunde:
        return {0, 23};
    case Minute:
    case Sekunde:
        return {0, 59};
    case Tageszeit:
        return {0, 1};
    default:
        return {0, 0};
    }
}

DateTime Segmente::Setze(Segmentart art, DateTime zeit, int32_t wert) {
    const auto [unten, oben] = Bereich(art, zeit);
    // The clamp must come first, as the results of the additions below are dereferenced without a
    // test.
    wert = std::clamp(wert, unten, oben);
    const int32_t stunde = zeit.Stunde();
    auto mitStunde = [&](int32_t neue) { return *zeit.Plus(std::chrono::hours(neue - stunde)); };
    switch (art) {
    case Tag:
        return *zeit.PlusTage(wert - zeit.Tag());
    case MonatZahl:
    case MonatName:
        return *zeit.PlusMonate(wert - zeit.Monat());
    case Jahr:
    case JahrLang:
        return *zeit.PlusMonate((wert - zeit.Jahr()) * 12);
    case Stunde:
        return mitStunde(wert);
    case Stunde12:
        // The half of the day stays: at 15:00, 4 becomes 4 + 12 = 16, and 12 becomes 0 + 12, which
        // is noon.
        return mitStunde(wert % 12 + stunde / 12 * 12);
    case Minute:
        return *zeit.Plus(std::chrono::minutes(wert - zeit.Minute()));
    case Sekunde:
        return *zeit.Plus(std::chrono::seconds(wert - zeit.Sekunde()));
    case Tageszeit:
        return mitStunde(stunde % 12 + wert * 12);
    default:
        return zeit;
    }
}

DateTime Segmente::Dreh(Segmentart art, DateTime zeit, int32_t schritt) {
    if (!IstBearbeitbar(art))
        return zeit;
    const auto [unten, oben] = Bereich(art, zeit);
    int32_t wert = Lies(art, zeit) + schritt;
    // Wrapping doesn't carry into the next part: one step up from 31 January is 1 January. A year
    // at its end stays where it is.
    if (wert < unten || wert > oben) {
        if (IstJahr(art))
            return zeit;
        wert = wert > oben ? unten : oben;
    }
    return Setze(art, zeit, wert);
}

} // namespace Tervan::UI::Controls
