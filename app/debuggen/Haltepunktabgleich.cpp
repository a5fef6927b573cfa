#include "app/debuggen/Haltepunktabgleich.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "global/dap/Dap.h"

#include <filesystem>

namespace Tervan::Studio {

using namespace Global::Dap;

namespace {

/// Without links; the path itself if there is no such file.
std::u16string WahrerPfad(const std::u16string& pfad) {
    std::error_code fehler;
    const auto wahrer = std::filesystem::canonical(NachUtf8(pfad), fehler);
    return fehler ? pfad : VonUtf8(wahrer.string());
}

std::optional<int32_t> Zeile(const DapHaltepunkt& punkt) {
    return punkt.Zeile.value_or(0) > 0 ? std::optional(*punkt.Zeile - 1) : std::nullopt;
}

/// As the store keeps them: by line, one for each.
void Ordne(std::vector<Haltepunkt>& punkte) {
    std::ranges::stable_sort(punkte, {}, &Haltepunkt::Zeile);
    const auto rest = std::ranges::unique(punkte, {}, &Haltepunkt::Zeile);
    punkte.erase(rest.begin(), rest.end());
}

} // namespace

// Sending ------------------------------------------------------------------------------------

Aufgabe<> Haltepunktabgleich::Sende(Selbst ich, std::u16string datei, bool kannProtokoll) {
    const auto halt = co_await ich->sperreZumSenden_.Nimm();
    std::vector<std::u16string> dateien{datei};
    if (datei.empty())
        dateien = ich->Dateien();
    for (const std::u16string& eine : dateien)
        if (!co_await SendeDatei(ich, eine, kannProtokoll))
            co_return;
}

/// Those of the store, and those that the adapter has still.
std::vector<std::u16string> Haltepunktabgleich::Dateien() const {
    std::vector<std::u16string> dateien = punkte_->Dateien();
    std::lock_guard halt(sperre_);
    for (const auto& [datei, punkte] : gesendete_)
        if (std::ranges::find(dateien, datei) == dateien.end())
            dateien.push_back(datei);
    return dateien;
}

/// Notes what is to be sent; false if the adapter has it.
bool Haltepunktabgleich::IstNeu(const std::u16string& datei, const std::vector<Haltepunkt>& punkte) {
    std::lock_guard halt(sperre_);
    const auto bisherige = gesendete_.find(datei);
    if (bisherige == gesendete_.end() ? punkte.empty() : bisherige->second == punkte)
        return false;
    gesendete_[datei] = punkte;
    std::erase_if(orte_, [&](const auto& ort) { return ort.second.Datei == datei; });
    return true;
}

/// False when the adapter is gone.
Aufgabe<bool> Haltepunktabgleich::SendeDatei(Selbst ich, std::u16string datei, bool kannProtokoll) {
    if (!ich->gilt_(datei))
        co_return true;
    std::vector<Haltepunkt> punkte = ich->punkte_->InDatei(datei);
    std::erase_if(punkte, [](const Haltepunkt& p) { return !p.Aktiv; });
    if (!ich->IstNeu(datei, punkte))
        co_return true;
    std::vector<Haltepunkt> zurueckgehaltene;
    if (!kannProtokoll) { // the program would stop there
        const auto rest = std::ranges::stable_partition(punkte, [](const auto& p) { return !p.Protokoll; });
        zurueckgehaltene.assign(rest.begin(), rest.end());
        punkte.erase(rest.begin(), rest.end());
    }
    const std::u16string pfad = ich->PfadDesAdapters(datei), wahrer = WahrerPfad(datei);
    Antwort antwort = co_await Setze(ich, pfad, punkte);
    const bool bestaetigt = std::ranges::all_of(antwort.Punkte, &DapHaltepunkt::Bestaetigt);
    if (!antwort.Getrennt && !bestaetigt && pfad != wahrer) {
        const std::vector<Haltepunkt> keine;
        co_await Setze(ich, pfad, keine);
        {
            std::lock_guard halt(ich->sperre_);
            ich->wahrePfade_[datei] = wahrer;
        }
        antwort = co_await Setze(ich, wahrer, punkte);
    }
    if (antwort.Getrennt)
        co_return false;
    ich->Uebernimm(datei, std::move(punkte), antwort, zurueckgehaltene);
    co_return true;
}

Aufgabe<Haltepunktabgleich::Antwort> Haltepunktabgleich::Setze(Selbst ich, std::u16string pfad,
                                                               std::vector<Haltepunkt> punkte) {
    SetBreakpointsArguments argumente{Source{std::u16string(Pfad::Name(pfad)), pfad}, {{}}};
    for (const Haltepunkt& p : punkte)
        argumente.Breakpoints->push_back({p.Zeile + 1, p.Bedingung, p.Trefferzahl, p.Protokoll});
    Antwort antwort;
    std::u16string fehler = u"Der Adapter hat ihn nicht bestätigt.";
    try {
        antwort.Punkte =
            DapLeser::Haltepunkte(co_await ich->adapter_->FrageAsync(u"setBreakpoints", NachJson(argumente)));
    } catch (const DapFehler& e) {
        antwort.Getrennt = e.IstGetrennt();
        fehler = e.Nachricht();
    }
    antwort.Punkte.resize(punkte.size(), {.Meldung = fehler});
    co_return antwort;
}

// What the adapter says ------------------------------------------------------------------------

/// What is said of lines that have moved meanwhile is worth nothing; they are on their way already.
void Haltepunktabgleich::Uebernimm(const std::u16string& datei, std::vector<Haltepunkt> punkte,
                                   const Antwort& antwort, const std::vector<Haltepunkt>& zurueckgehaltene) {
    for (const Haltepunkt& p : zurueckgehaltene)
        punkte_->Bestaetige(datei, p.Zeile, false, {}, u"Dieser Debugger kann nichts protokollieren.");
    const auto jetzige = punkte_->InDatei(datei);
    const auto stehtNoch = [&](const Haltepunkt& p) {
        return std::ranges::find(jetzige, p) != jetzige.end();
    };
    if (!std::ranges::all_of(punkte, stehtNoch))
        return;
    std::vector<int32_t> zeilen;
    {
        std::lock_guard halt(sperre_);
        for (size_t i = 0; i < punkte.size(); i++) {
            zeilen.push_back(punkte[i].Zeile);
            punkte[i].Zeile = Zeile(antwort.Punkte[i]).value_or(punkte[i].Zeile);
            if (antwort.Punkte[i].Id)
                orte_[*antwort.Punkte[i].Id] = {datei, punkte[i].Zeile};
        }
        // Where the adapter put them, they need not be sent again.
        auto& gesendete = gesendete_[datei] = punkte;
        gesendete.insert(gesendete.end(), zurueckgehaltene.begin(), zurueckgehaltene.end());
        Ordne(gesendete);
    }
    for (size_t i = 0; i < punkte.size(); i++) {
        const DapHaltepunkt& urteil = antwort.Punkte[i];
        punkte_->Bestaetige(datei, zeilen[i], urteil.Bestaetigt, Zeile(urteil), urteil.Meldung.value_or(u""));
    }
}

void Haltepunktabgleich::BeiAenderung(const Json& haltepunkt) {
    const auto urteil = DapLeser::Haltepunkt(haltepunkt);
    if (!urteil || !urteil->Id)
        return;
    Ort vorher;
    {
        std::lock_guard halt(sperre_);
        const auto ort = orte_.find(*urteil->Id);
        if (ort == orte_.end())
            return;
        vorher = ort->second;
        if (const auto zeile = Zeile(*urteil)) {
            ort->second.Zeile = *zeile;
            auto& gesendete = gesendete_[vorher.Datei];
            for (Haltepunkt& p : gesendete)
                if (p.Zeile == vorher.Zeile)
                    p.Zeile = *zeile;
            Ordne(gesendete);
        }
    }
    punkte_->Bestaetige(vorher.Datei, vorher.Zeile, urteil->Bestaetigt, Zeile(*urteil),
                        urteil->Meldung.value_or(u""));
}

// Paths --------------------------------------------------------------------------------------------

std::u16string Haltepunktabgleich::PfadDesAdapters(const std::u16string& datei) const {
    std::lock_guard halt(sperre_);
    const auto wahrer = wahrePfade_.find(datei);
    return wahrer == wahrePfade_.end() ? datei : wahrer->second;
}

std::u16string Haltepunktabgleich::PfadDesBenutzers(const std::u16string& pfad) const {
    std::lock_guard halt(sperre_);
    for (const auto& [datei, wahrer] : wahrePfade_)
        if (wahrer == pfad)
            return datei;
    return pfad;
}

} // namespace Tervan::Studio
