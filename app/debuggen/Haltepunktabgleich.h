#pragma once

#include "app/debuggen/Haltepunkte.h"
#include "basis/aufgaben/Aufgabensperre.h"
#include "global/dap/DapGegenstelle.h"
#include "global/dap/DapLeser.h"

namespace Tervan::Studio {

/// How the lines of all files have moved since a program began to be made from them. Any thread may ask.
class Zeilenverlaeufe final : public Objekt {
public:
    explicit Zeilenverlaeufe(Ref<Haltepunkte> punkte) : punkte_(std::move(punkte)) {}
    Zeilenverlauf Von(const std::u16string& datei) const;

protected:
    void Aufbau() override { punkte_->Verschoben += {this, &Zeilenverlaeufe::Folge}; }

private:
    void Folge(const std::u16string& datei, const Zeilenschritt& schritt);

    const Ref<Haltepunkte> punkte_;
    mutable std::mutex sperre_;
    std::map<std::u16string, Zeilenverlauf> verlaeufe_;
};

/// Keeps the breakpoints of one adapter like those of the store, and tells the store what the adapter says of
/// them. Any thread may call.
class Haltepunktabgleich final : public Objekt {
public:
    using Dateifilter = std::function<bool(const std::u16string& datei)>;

    /// Without `verlaeufe`, the program is made from the files as they are now. `ohneHalt` is why breakpoints
    /// may do nothing; adapters often keep that to themselves.
    Haltepunktabgleich(Ref<Haltepunkte> punkte, Ref<Global::Dap::DapGegenstelle> adapter, Dateifilter gilt,
                       Ref<Zeilenverlaeufe> verlaeufe, std::u16string ohneHalt)
        : punkte_(std::move(punkte)), adapter_(std::move(adapter)), gilt_(std::move(gilt)),
          ohneHalt_(std::move(ohneHalt)),
          verlaeufe_(verlaeufe ? std::move(verlaeufe) : Neu<Zeilenverlaeufe>(punkte_)) {}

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
    /// Where a line stands that the program was made from.
    int32_t ZeileDesBenutzers(std::u16string_view pfad, int32_t zeile) const;

private:
    using Selbst = Ref<Haltepunktabgleich>;
    struct Antwort {
        std::vector<Global::Dap::DapHaltepunkt> Punkte; // one for each that was sent
        bool Getrennt = false;
    };
    struct Ort {
        std::u16string Datei;
        int32_t Zeile;
    };

    static Aufgabe<> Sende(Selbst ich, std::u16string datei, bool kannProtokoll);
    static Aufgabe<bool> SendeDatei(Selbst ich, std::u16string datei, bool kannProtokoll);
    static Aufgabe<Antwort> Setze(Selbst ich, std::u16string pfad, std::vector<Haltepunkt> punkte);
    std::vector<std::u16string> Dateien() const;
    std::vector<Haltepunkt> Laufende(const std::u16string& datei);
    bool IstNeu(const std::u16string& datei, const std::vector<Haltepunkt>& punkte);
    void Uebernimm(const std::u16string& datei, std::vector<Haltepunkt> punkte, const Antwort& antwort,
                   const std::vector<Haltepunkt>& zurueckgehaltene);
    int32_t NeueZeile(const Ort& ort, const Global::Dap::DapHaltepunkt& urteil) const;
    void Bestaetige(const std::u16string& datei, int32_t zeile, bool bestaetigt, std::optional<int32_t> neue,
                    std::u16string meldung);
    std::u16string NimmNamen(const std::u16string& datei, const std::vector<Haltepunkt>& punkte);

    const Ref<Haltepunkte> punkte_;
    const Ref<Global::Dap::DapGegenstelle> adapter_;
    const Dateifilter gilt_;
    const std::u16string ohneHalt_;
    const Ref<Zeilenverlaeufe> verlaeufe_;
    Aufgabensperre sperreZumSenden_;

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    // On the lines of the text that runs, which the user may have changed since.
    std::map<std::u16string, std::vector<Haltepunkt>> gesendete_;
    std::map<int32_t, Ort> orte_; // by the adapter's ids
    struct Name {
        std::u16string DesBenutzers, DesAdapters;
    };
    std::map<std::u16string, Name> namen_; // of files with breakpoints
};

} // namespace Tervan::Studio
