/*
 * Turns a boxed value into the text a person reads. The three date types are first brought to one
 * DateTime, which then runs through the patterns of the current culture's Kalenderformat; other
 * values give their ToString.
 */
#include "ui/controls/datum/Anzeigetext.h"

#include "basis/objekte/Kiste.h"
#include "basis/zahlen/Kultur.h"
#include "ui/controls/datum/Kalenderformat.h"

namespace Tervan::UI::Controls {

std::u16string Anzeigetext(const Objekt* wert) {
    if (!wert)
        return u"";
    const auto* zeitpunkt = Entpacke<DateTime>(wert);
    const auto* tag = Entpacke<DateOnly>(wert);
    const auto* uhrzeit = Entpacke<TimeOnly>(wert);
    if (!zeitpunkt && !tag && !uhrzeit)
        return wert->ToString();
    const auto format = Kalenderformat::Fuer(Kultur::Aktuell().Name);
    const DateTime zeit = zeitpunkt ? *zeitpunkt
                          : tag     ? tag->Datum
                                    : DateTime::Min().Plus(uhrzeit->Uhrzeit).value_or(DateTime::Min());
    // A time of day without seconds is written short, 14:05; one with seconds, like the time of a
    // DateTime, takes the long pattern: 14:00:05.
    const std::u16string& muster = uhrzeit && !zeit.Sekunde() ? (*format)->KurzeZeit : (*format)->LangeZeit;
    if (uhrzeit)
        return format->Formatiere(zeit, muster);
    const std::u16string datum = format->Formatiere(zeit, (*format)->KurzesDatum);
    return tag || zeit == zeit.Datum() ? datum : datum + u' ' + format->Formatiere(zeit, muster);
}

} // namespace Tervan::UI::Controls
