/*
 * Keeps the set of switched-off extensions as a JSON file, with choices not yet written held apart
 * from what was last read. Saving reads the file again, applies just those choices and replaces
 * it, so what another studio saved in between survives. The mutex guards the memory shared with
 * the save function; a lock between studios covers the file.
 */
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
        stand_->Aus = Lies(datei_);
    } catch (const Ausnahme& e) {
        fehler_ = Verbinde(datei_, u": ", e.Nachricht());
    }
}

ErweiterungsSchalter::Kennungen ErweiterungsSchalter::Lies(const std::u16string& pfad) {
    if (ArtVon(pfad) == Dateiart::Fehlt)
        return {};
    Lesedatei datei(pfad);
    if (datei.Laenge() > MaxBytes)
        throw InvalidDataException(u"Die Datei ist zu gross.");
    Kennungen aus;
    // Entries that aren't valid ids are dropped here, and are therefore gone from the file after
    // the next save.
    for (std::u16string& id : VonJson<SchalterDatei>(Json::Lies(datei.Lies(datei.Laenge()))).Aus)
        if (IstKennung(id))
            aus.insert(std::move(id));
    return aus;
}

bool ErweiterungsSchalter::IstAus(std::u16string_view id) const {
    const std::lock_guard halt(stand_->Sperre);
    const auto wahl = stand_->Gesetzte.find(id);
    // An unwritten choice outranks the file. It stores "on", hence the negation.
    return wahl == stand_->Gesetzte.end() ? stand_->Aus.contains(id) : !wahl->second;
}

bool ErweiterungsSchalter::Setze(std::u16string_view id, bool an) {
    if (!IstKennung(id))
        throw ArgumentException(Verbinde(u"„", id, u"“ ist keine gültige Kennung."), u"id");
    // IstAus takes the lock itself, so it must be called before the lock below: std::mutex can't
    // be locked twice by one thread.
    if (IstAus(id) != an)
        return false;
    const std::lock_guard halt(stand_->Sperre);
    stand_->Gesetzte.insert_or_assign(std::u16string(id), an);
    return true;
}

std::function<void()> ErweiterungsSchalter::Speicherung() const {
    // Captures the shared state and not this, so it may run after the object is gone.
    return [datei = datei_, stand = stand_] { Speichere(datei, *stand); };
}

void ErweiterungsSchalter::Speichere(const std::u16string& datei, Stand& stand) {
    // Held to the end of the function, so reading, merging and replacing form one step.
    const Deskriptor andere = WarteAufAndereStudios();
    LegeOrdnerAn(Pfad::Ordner(datei));
    Kennungen aus;
    try {
        aus = Lies(datei); // another studio may have switched something meanwhile
    } catch (const Ausnahme&) {
        LegeBeiseite(datei);
    }
    std::unique_lock halt(stand.Sperre);
    const auto gesetzte = stand.Gesetzte;
    // Released while writing, so IstAus and Setze needn't wait for the disk.
    halt.unlock();
    for (const auto& [id, an] : gesetzte)
        if (an)
            aus.erase(id);
        else
            aus.insert(id);
    std::string text = NachJson(SchalterDatei{{aus.begin(), aus.end()}}).Schreibe();
    ErsetzeDatei(datei, AlsBytes(text));
    halt.lock();
    stand.Aus = std::move(aus);
    // If "a" was copied as off and switched on during the write, the pairs differ and the new
    // choice stays for the next save.
    std::erase_if(stand.Gesetzte, [&](const auto& wahl) { // the others were chosen since
        return std::ranges::find(gesetzte, wahl) != gesetzte.end();
    });
}

} // namespace Tervan::Studio
