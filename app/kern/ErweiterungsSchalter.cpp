#include "app/kern/ErweiterungsSchalter.h"

#include "app/kern/Einstellungen.h"
#include "app/protokoll/Kennung.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/json/JsonForm.h"

namespace Tervan::Studio {

namespace {

constexpr int64_t MaxBytes = 1 << 20;

struct SchalterDatei {
    std::vector<std::u16string> Aus;
    TERVAN_VERBUND(SchalterDatei, Aus)
};

} // namespace

ErweiterungsSchalter::ErweiterungsSchalter(std::u16string datei) : datei_(std::move(datei)) {
    try {
        Lies();
    } catch (const Ausnahme& e) {
        fehler_ = Verbinde(datei_, u": ", e.Nachricht());
    }
}

void ErweiterungsSchalter::Lies() {
    if (ArtVon(datei_) == Dateiart::Fehlt)
        return;
    Lesedatei datei(datei_);
    if (datei.Laenge() > MaxBytes)
        throw InvalidDataException(u"Die Datei ist zu gross.");
    aus_.clear();
    for (std::u16string& id : VonJson<SchalterDatei>(Json::Lies(datei.Lies(datei.Laenge()))).Aus)
        if (IstKennung(id))
            aus_.insert(std::move(id));
}

bool ErweiterungsSchalter::Setze(std::u16string_view id, bool an) {
    if (!IstKennung(id))
        throw ArgumentException(Verbinde(u"„", id, u"“ ist keine gültige Kennung."), u"id");
    if (IstAus(id) != an)
        return false;
    LegeOrdnerAn(Pfad::Ordner(datei_));
    try {
        Lies(); // another studio may have switched something meanwhile
    } catch (const Ausnahme&) {
        LegeBeiseite(datei_);
    }
    fehler_.clear();
    if (an)
        aus_.erase(std::u16string(id));
    else
        aus_.emplace(id);
    std::string text = NachJson(SchalterDatei{{aus_.begin(), aus_.end()}}).Schreibe();
    ErsetzeDatei(datei_, AlsBytes(text));
    return true;
}

} // namespace Tervan::Studio
