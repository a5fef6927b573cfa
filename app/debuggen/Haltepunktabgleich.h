#pragma once

#include "app/debuggen/Haltepunkte.h"
#include "basis/aufgaben/Aufgabensperre.h"
#include "global/dap/DapGegenstelle.h"
#include "global/dap/DapLeser.h"

namespace Tervan::Studio {

/// Keeps the breakpoints of one adapter like those of the store, and tells the store what the adapter says of
/// them. Any thread may call.
class Haltepunktabgleich final : public Objekt {
public:
    using Dateifilter = std::function<bool(const std::u16string& datei)>;

    Haltepunktabgleich(Ref<Haltepunkte> punkte, Ref<Global::Dap::DapGegenstelle> adapter, Dateifilter gilt)
        : punkte_(std::move(punkte)), adapter_(std::move(adapter)), gilt_(std::move(gilt)) {}

    /// What has changed since the last time: of one file, or of all for an empty text.
    Aufgabe<> SendeAsync(std::u16string datei, bool kannProtokoll) {
        return Sende(this, std::move(datei), kannProtokoll);
    }
    /// Ends when nothing is on its way.
    Aufgabe<Aufgabensperre::Halt> WarteAsync() { return sperreZumSenden_.Nimm(); }

    /// The adapter has changed its mind about one.
    void BeiAenderung(const Json& haltepunkt);

    /// Adapters may know a file by another path than the user.
    std::u16string PfadDesBenutzers(const std::u16string& pfad) const;

private:
    using Selbst = Ref<Haltepunktabgleich>;
    struct Antwort {
        std::vector<Global::Dap::DapHaltepunkt> Punkte; // one for each that was sent
        bool Getrennt = false;
    };

    static Aufgabe<> Sende(Selbst ich, std::u16string datei, bool kannProtokoll);
    static Aufgabe<bool> SendeDatei(Selbst ich, std::u16string datei, bool kannProtokoll);
    static Aufgabe<Antwort> Setze(Selbst ich, std::u16string pfad, std::vector<Haltepunkt> punkte);
    std::vector<std::u16string> Dateien() const;
    bool IstNeu(const std::u16string& datei, const std::vector<Haltepunkt>& punkte);
    std::u16string PfadDesAdapters(const std::u16string& datei) const;
    void Uebernimm(const std::u16string& datei, std::vector<Haltepunkt> punkte, const Antwort& antwort,
                   const std::vector<Haltepunkt>& zurueckgehaltene);

    const Ref<Haltepunkte> punkte_;
    const Ref<Global::Dap::DapGegenstelle> adapter_;
    const Dateifilter gilt_;
    Aufgabensperre sperreZumSenden_;

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    std::map<std::u16string, std::vector<Haltepunkt>> gesendete_; // by file, on the adapter's lines
    struct Ort {
        std::u16string Datei;
        int32_t Zeile;
    };
    std::map<int32_t, Ort> orte_;                         // by the adapter's ids
    std::map<std::u16string, std::u16string> wahrePfade_; // of files that were opened through links
};

} // namespace Tervan::Studio
