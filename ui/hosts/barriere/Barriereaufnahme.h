#pragma once

#include "ui/core/Fensterwurzel.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/hosts/barriere/Peerleser.h"

namespace Tervan::UI::Hosts {

/// Walks the elements of a window and makes a node of each that assistive programs
/// should see. Panels, borders and the like have no role and let their children
/// through.
///
/// Remembers which elements have changed and reads only those again, with all above
/// them: a control often shows its state by the elements inside it. Where a change
/// reaches further, everything is read.
class Barriereaufnahme {
public:
    explicit Barriereaufnahme(Fensterwurzel& wurzel) : wurzel_(wurzel) {}

    void Merke(const Visual& v, Automation::Anlass anlass);
    void MerkeAlles() { allesOffen_ = true; }
    bool HatOffenes() const { return allesOffen_ || !offen_.empty(); }

    /// Brings the nodes up to date. True when all elements were read.
    bool Lies();
    /// The ids of all nodes that are new, other or gone since the last call, in order.
    std::vector<int32_t> NimmGeaenderte();

    struct Eintrag {
        Ref<Automation::Peers::AutomationPeer> Peer;
        std::shared_ptr<const BarriereKnoten> Knoten;
        int Tiefe = 0;    // in the tree of elements
        int64_t Lauf = 0; // the last reading that met it
    };
    /// Null when there is no such node.
    const Eintrag* Finde(int32_t id) const;
    /// The node of the visual, or of the nearest one above it; 0 when there is none.
    int32_t KnotenAb(const Visual* v) const { return KnotenAb(v, 0); }

    int32_t Wurzel() const { return wurzelId_; }
    int32_t Fokus() const { return fokus_; }
    /// The window has more elements or levels than can be told.
    bool IstGekuerzt() const { return gekuerzt_; }

    static constexpr int MaxKnoten = 10'000;
    static constexpr int MaxEbenen = 256;

private:
    using AutomationPeer = Automation::Peers::AutomationPeer;

    int32_t KnotenAb(const Visual* v, int64_t lauf) const;
    int32_t SucheFokus();

    // All
    void LiesAlles();
    void LiesWurzel(std::vector<int32_t> kinder);
    void SammleOverlays();
    void Sammle(Visual& v, int32_t eltern, int tiefe, const Matrix& elternZuFenster);
    void SammleKinder(Visual& v, int32_t eltern, int tiefe, const Matrix& zuFenster);
    void Setze(BarriereKnoten knoten, Ref<AutomationPeer> peer, int tiefe);
    void Verwirf(int32_t id);
    void StreicheKopftext(size_t start, std::u16string_view name);
    void OrdneNachLage(std::span<int32_t> ids) const;

    // Only what was marked
    bool LiesOffene();
    void MerkeDarueber();
    bool LiesTeilbaum(int32_t id);
    bool LiesEinzeln(int32_t id);
    bool LaesstElternWieSieSind(const BarriereKnoten& alt) const;
    bool LiegtInOffenem(int32_t id) const;
    bool TraegtOverlay(const Visual& v) const;
    void SammleIds(int32_t id, std::vector<int32_t>& ids) const;

    Fensterwurzel& wurzel_;
    Peerleser leser_;
    std::unordered_map<int32_t, Eintrag> eintraege_;
    std::unordered_map<int32_t, bool> offen_; // true: with all that is below
    std::vector<int32_t> geaendert_;
    std::vector<int32_t> kinder_; // found so far, of all levels that are being walked
    int64_t lauf_ = 0;
    int anzahl_ = 0;
    int32_t wurzelId_ = 0;
    int32_t fokus_ = 0;
    bool allesOffen_ = true;
    bool gekuerzt_ = false;
};

} // namespace Tervan::UI::Hosts
