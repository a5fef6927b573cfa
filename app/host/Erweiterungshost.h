#pragma once

#include "app/host/Angebot.h"
#include "app/host/Quellordner.h"
#include "app/protokoll/Ausfuellen.h"
#include "app/protokoll/HostProtokoll.h"
#include "basis/dateien/Ordnerwaechter.h"
#include "basis/prozesse/Prozess.h"
#include "global/jsonrpc/RpcGegenstelle.h"

#include <set>

namespace Tervan::Studio {

/// Answers the studio for all extensions, from what they offer as data.
class Erweiterungshost final : public Objekt {
public:
    explicit Erweiterungshost(Ref<Global::RpcGegenstelle> studio) : studio_(std::move(studio)) {}

    /// Before the connection starts.
    void MeldeAn();
    /// Ends what commands have started.
    void Beende();

private:
    struct Erweiterung {
        ZuLaden Angaben;
        std::shared_ptr<const Studio::Angebot> Angebot; ///< once it is active
    };
    struct Instanz {
        std::u16string Ansicht;
        Fuellwerte Felder; ///< its data, as the user has it
    };

    Ergebnis Lade(LadenParameter parameter);
    Aufgabe<Ergebnis> Aktiviere(std::u16string id);
    enum class Serverwahl : uint8_t { Alle, JeOrdner }; // those that start in another way in each folder
    Aufgabe<> StarteServer(Erweiterung erweiterung, ArbeitsbereichParameter bereich,
                           Serverwahl wahl = Serverwahl::Alle, std::u16string sprache = {});
    void StarteServerNeu(const std::u16string& sprache);
    Aufgabe<> StarteServer(std::u16string id, Sprachserver server, Json einstellungen,
                           std::u16string ausgelassen, bool vertraut);
    void FolgeBauten(const Erweiterung& erweiterung, const ArbeitsbereichParameter& bereich,
                     const std::u16string& ordner, const Quellordner& quellen);
    void FolgeOrdner(const Erweiterung& erweiterung, const ArbeitsbereichParameter& bereich,
                     const std::function<bool()>& istAnders);
    Aufgabe<AufgabenErgebnis> Aufgaben(ListeParameter parameter);
    Aufgabe<StartprofilErgebnis> Startprofile(ListeParameter parameter);
    Aufgabe<DebugAdapterErgebnis> DebugAdapter(DebugAdapterParameter parameter);
    Aufgabe<Ergebnis> FuehreAus(BefehlParameter parameter, CancellationToken abbruch);
    Aufgabe<Ergebnis> Oeffne(std::u16string ansicht);
    Aufgabe<> ReicheWeiter(Ref<Strom> ausgabe, std::u16string kanal) const;
    Aufgabe<Json> FragePid(std::u16string ordner);
    void MeldeOhneDebugInformation(std::u16string_view programm);
    Aufgabe<KinderErgebnis> Kinder(KinderParameter parameter);
    InhaltErgebnis Inhalt(const InhaltParameter& parameter);
    void BeiEingabe(const DatenParameter& parameter);
    void BeiEreignis(const EreignisParameter& parameter);
    Aufgabe<> Rufe(BefehlParameter befehl, Fuellwerte werte);
    void WechsleOrdner(ArbeitsbereichParameter neuer);

    /// One of them or all.
    std::vector<Erweiterung> Aktive(const Wahltext& id = {}) const;
    std::u16string Ordner() const;
    void Notiere(std::u16string_view text) const;
    /// With these values, and with the settings that it names.
    template <typename T>
    Aufgabe<T> Ausgefuellt(T angebot, Fuellwerte werte);
    static Fuellwerte Grundwerte(const Erweiterung& erweiterung, const std::u16string& ordner);

    const Ref<Global::RpcGegenstelle> studio_;
    mutable std::mutex sperre_;
    std::vector<Erweiterung> erweiterungen_;
    ArbeitsbereichParameter bereich_;
    std::shared_ptr<Ordnerwaechter> bauwaechter_, venvwaechter_;
    std::map<std::u16string, Instanz> instanzen_;   ///< of views
    std::vector<Ref<Prozess>> laufende_;            ///< for commands
    std::set<std::u16string> ohneDebugInformation_; ///< which the user knows of
};

} // namespace Tervan::Studio
