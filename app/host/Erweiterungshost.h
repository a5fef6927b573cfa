#pragma once

#include "app/host/Angebot.h"
#include "app/host/Quellordner.h"
#include "app/protokoll/Ausfuellen.h"
#include "app/protokoll/HostProtokoll.h"
#include "basis/dateien/Ordnerwaechter.h"
#include "global/jsonrpc/RpcGegenstelle.h"

#include <set>

namespace Tervan::Studio {

/// Answers the studio for all extensions, from what they offer as data.
class Erweiterungshost final : public Objekt {
public:
    explicit Erweiterungshost(Ref<Global::RpcGegenstelle> studio) : studio_(std::move(studio)) {}

    /// Before the connection starts.
    void MeldeAn();

private:
    struct Erweiterung {
        ZuLaden Angaben;
        std::shared_ptr<const Studio::Angebot> Angebot; ///< once it is active
    };

    Ergebnis Lade(LadenParameter parameter);
    Aufgabe<Ergebnis> Aktiviere(std::u16string id);
    Aufgabe<> StarteServer(Erweiterung erweiterung, ArbeitsbereichParameter bereich,
                           bool nurMitSchaltern = false);
    Aufgabe<> StarteServer(std::u16string id, Sprachserver server, std::u16string ausgelassen);
    void FolgeBauten(const ArbeitsbereichParameter& bereich, const std::u16string& ordner,
                     const Quellordner& quellen);
    AufgabenErgebnis Aufgaben(const ListeParameter& parameter) const;
    StartprofilErgebnis Startprofile(const ListeParameter& parameter) const;
    Aufgabe<DebugAdapterErgebnis> DebugAdapter(DebugAdapterParameter parameter);
    Aufgabe<Ergebnis> FuehreAus(BefehlParameter parameter);
    Aufgabe<> ReicheWeiter(Ref<Strom> ausgabe, std::u16string kanal) const;
    Aufgabe<Json> FragePid(std::u16string ordner);
    void MeldeOhneDebugInformation(std::u16string_view programm);
    KinderErgebnis Kinder(const KinderParameter& parameter) const;
    InhaltErgebnis Inhalt(const InhaltParameter& parameter);
    void BeiEreignis(const EreignisParameter& parameter) const;
    void WechsleOrdner(ArbeitsbereichParameter neuer);

    /// Calls `nimm` with those that are active and asked for.
    template <typename F>
    void FuerAktive(const Wahltext& id, F nimm) const;
    std::u16string Ordner() const;
    static Fuellwerte Grundwerte(const Erweiterung& erweiterung, const std::u16string& ordner);

    const Ref<Global::RpcGegenstelle> studio_;
    mutable std::mutex sperre_;
    std::vector<Erweiterung> erweiterungen_;
    ArbeitsbereichParameter bereich_;
    std::shared_ptr<Ordnerwaechter> bauwaechter_;
    std::map<std::u16string, std::u16string> instanzen_; ///< of views, and which view it is
    std::set<std::u16string> ohneDebugInformation_;      ///< which the user knows of
};

} // namespace Tervan::Studio
