#include "ui/hosts/barriere/BarriereStand.h"

namespace Tervan::UI::Hosts {

using Automation::AutomationRolle;

namespace {

const BarriereKnoten* AlsTabelle(const BarriereKnoten* knoten) {
    return knoten && knoten->Rolle == AutomationRolle::Tabelle ? knoten : nullptr;
}

} // namespace

const BarriereKnoten& BarriereStand::KnotenBei(Media::Point punkt) const {
    constexpr int MaxEbenen = 256;
    const BarriereKnoten* hier = &Wurzelknoten();
    for (int i = 0; i < MaxEbenen; i++) {
        const BarriereKnoten* tiefer = nullptr;
        for (size_t k = hier->Kinder.size(); k-- > 0 && !tiefer;)
            if (auto* kind = Knoten(hier->Kinder[k]); kind && kind->Rechteck.Contains(punkt))
                tiefer = kind;
        if (!tiefer)
            break;
        hier = tiefer;
    }
    return *hier;
}

// Changes -----------------------------------------------------------------------------------

namespace {

void VergleicheKnoten(const BarriereKnoten& alt, const BarriereKnoten& neu,
                      std::vector<BarriereEreignis>& ereignisse) {
    if (alt.Kinder != neu.Kinder)
        ereignisse.push_back({BarriereEreignisArt::KinderGeaendert, neu.Id});
    const BarriereEigenschaft anders = neu.Unterschiede(alt) & ~BarriereEigenschaft::Rechteck;
    if (anders == BarriereEigenschaft::Keine)
        return;
    ereignisse.push_back({BarriereEreignisArt::EigenschaftGeaendert, neu.Id, anders});
    const bool spricht =
        (anders & (BarriereEigenschaft::Name | BarriereEigenschaft::Wert)) != BarriereEigenschaft::Keine;
    if (spricht && neu.Live != Automation::AutomationLiveSetting::Off)
        ereignisse.push_back({BarriereEreignisArt::LiveGeaendert, neu.Id, anders,
                              neu.Wert.empty() ? neu.Name : neu.Wert, neu.Live});
}

} // namespace

std::vector<BarriereEreignis> BarriereStand::EreignisseSeit(const BarriereStand& alt,
                                                            std::span<const int32_t> geaenderte) const {
    constexpr size_t hoechstens = 64;
    std::vector<BarriereEreignis> ereignisse;
    for (int32_t id : geaenderte)
        if (auto* vorher = alt.Knoten(id); vorher && !Knoten(id) && Knoten(vorher->Eltern))
            ereignisse.push_back({BarriereEreignisArt::Entfernt, id});
    for (int32_t id : geaenderte)
        if (auto* vorher = alt.Knoten(id), *jetzt = Knoten(id); vorher && jetzt)
            VergleicheKnoten(*vorher, *jetzt, ereignisse);
    if (Fokus != alt.Fokus && Fokus != 0)
        ereignisse.push_back({BarriereEreignisArt::FokusGeaendert, Fokus});
    if (ereignisse.size() > hoechstens)
        ereignisse.assign(1, {BarriereEreignisArt::Neuaufbau, Wurzel});
    return ereignisse;
}

// Tables ------------------------------------------------------------------------------------

const BarriereKnoten* BarriereTabelle::TabelleVon(const BarriereStand& stand, const BarriereKnoten& knoten) {
    switch (knoten.Rolle) {
    case AutomationRolle::Tabelle:
        return &knoten;
    case AutomationRolle::Tabellenzelle:
        return AlsTabelle(stand.Knoten(knoten.Gitter));
    case AutomationRolle::Tabellenzeile:
    case AutomationRolle::Spaltenkopf:
        return AlsTabelle(stand.Knoten(knoten.Eltern));
    default:
        return nullptr;
    }
}

int BarriereTabelle::Koepfe(const BarriereStand& stand, const BarriereKnoten& tabelle,
                            std::vector<const BarriereKnoten*>& ziel) {
    const size_t vorher = ziel.size();
    for (int32_t id : tabelle.Kinder)
        if (auto* kind = stand.Knoten(id); kind && kind->Rolle == AutomationRolle::Spaltenkopf)
            ziel.push_back(kind);
    return int(ziel.size() - vorher);
}

const BarriereKnoten* BarriereTabelle::Kopf(const BarriereStand& stand, const BarriereKnoten& zelle) {
    if (zelle.Rolle != AutomationRolle::Tabellenzelle)
        return nullptr;
    auto* tabelle = TabelleVon(stand, zelle);
    return tabelle ? KopfDerSpalte(stand, *tabelle, zelle.Spalte) : nullptr;
}

const BarriereKnoten* BarriereTabelle::KopfDerSpalte(const BarriereStand& stand,
                                                     const BarriereKnoten& tabelle, int32_t spalte) {
    if (spalte < 0)
        return nullptr;
    std::vector<const BarriereKnoten*> koepfe;
    Koepfe(stand, tabelle, koepfe);
    for (auto* kopf : koepfe)
        if (kopf->PositionImSatz - 1 == spalte)
            return kopf;
    return nullptr;
}

} // namespace Tervan::UI::Hosts
