#pragma once

#include "app/host/Angebot.h"
#include "app/protokoll/HostProtokoll.h"
#include "global/jsonrpc/RpcGegenstelle.h"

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
        std::optional<Studio::Angebot> Angebot; ///< once it is active
    };

    Ergebnis Lade(LadenParameter parameter);
    Aufgabe<Ergebnis> Aktiviere(std::u16string id);
    Aufgabe<> StarteServer(std::u16string id, Sprachserver server);
    AufgabenErgebnis Aufgaben(const ListeParameter& parameter) const;
    StartprofilErgebnis Startprofile(const ListeParameter& parameter) const;
    DebugAdapterErgebnis DebugAdapter(const DebugAdapterParameter& parameter) const;
    KinderErgebnis Kinder(const KinderParameter& parameter) const;
    InhaltErgebnis Inhalt(const InhaltParameter& parameter);
    void BeiEreignis(const EreignisParameter& parameter) const;
    void WechsleOrdner(const Wahltext& ordner);

    /// Calls `nimm` with the id and the offer of those that are active and asked for.
    template <typename F>
    void FuerAktive(const Wahltext& id, F nimm) const;
    bool Passt(const std::u16string& braucht) const;

    const Ref<Global::RpcGegenstelle> studio_;
    mutable std::mutex sperre_;
    std::vector<Erweiterung> erweiterungen_;
    std::u16string arbeitsordner_;
    std::map<std::u16string, std::u16string> instanzen_; ///< of views, and which view it is
};

} // namespace Tervan::Studio
