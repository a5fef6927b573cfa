#pragma once

#include "ui/controls/baeume/Baumdaten.h"

#include <unordered_map>
#include <unordered_set>

namespace Tervan {
class SynchronizationContext;
}

namespace Tervan::UI::Controls {

/// The expanded part of a tree as a list of rows, from the top down. Knows which
/// nodes are expanded and follows the lists of their children.
class Baumzeilen final : public IList {
    TERVAN_KLASSE(Baumzeilen, IList, u"Tervan.UI.Controls")

public:
    ~Baumzeilen() override;

    struct Zeile {
        Ref<Objekt> Knoten;
        int32_t Tiefe; // 0 for roots
    };
    /// What a refresh has done: rows went and others came, all at one index.
    struct Ersatz {
        int32_t Ab = 0, Weg = 0, Dazu = 0;
        std::vector<Ref<Objekt>> Alte = {}; // the nodes of the rows that went
    };

    // The nodes as a list, for the items control

    int32_t Count() const override { return int32_t(zeilen_.size()); }
    Ref<Objekt> Item(int32_t index) const override { return An(index).Knoten; }
    int32_t IndexOf(const Objektgabe& knoten) const override;

    const Zeile& An(int32_t index) const;
    /// By identity, not by value; -1 when the node has no row.
    int32_t IndexVon(const Objekt* knoten) const;
    /// The row of the parent, or -1, and which of its children a row is, from 0 on. For rows near each other
    /// it is quick, however many there are.
    struct Platz {
        int32_t Eltern = -1, Stelle = 0;
    };
    Platz PlatzVon(int32_t index) const;
    int32_t ElternZeile(int32_t index) const { return PlatzVon(index).Eltern; }
    /// Behind everything below the row.
    int32_t Ende(int32_t index) const;

    // The data. Failures that the application takes count as "none" and "no".

    const Ref<Baumdaten>& Baum() const { return baum_; }
    int32_t AnzahlKinder(Objekt* knoten) const;
    Ref<Objekt> Kind(Objekt* knoten, int32_t index) const;
    bool IstAufgeklappt(const Ref<Objekt>& knoten) const;
    /// False when the data refused and nothing has changed. The rows follow with Aktualisiere.
    bool SchreibeAufgeklappt(const Ref<Objekt>& knoten, bool wert);
    /// The data are being told of an expanded node; what they report of it now is no news.
    bool SchreibtAufgeklappt() const { return schreibt_; }

    // What becomes of the rows

    void SetzeBaum(Ref<Baumdaten> baum) { baum_ = std::move(baum); }
    /// Reports changes of the children from now on, until the row goes. Those of open nodes are.
    void Beobachte(const Ref<Objekt>& knoten);
    /// Forgets which nodes are expanded, as far as the data don't know.
    void VergissOffene();
    Ersatz BaueNeu(const IList& wurzeln);
    /// Reads what is below a node again.
    Ersatz Aktualisiere(const Ref<Objekt>& knoten);
    /// Does to the rows what was done to the children of an expanded node, or with null to the roots. Nothing
    /// when that can't be right, and they must be read again.
    std::optional<Ersatz> Folge(const Ref<Objekt>& eltern, const IList& kinder,
                                const NotifyCollectionChangedEventArgs& e);
    /// Whether children stand below the row just when its node is expanded. A change of which nobody told
    /// leaves rows that are wrong.
    bool Stimmt(int32_t index) const;

    /// The children of a node have changed, on this list's thread.
    Ereignis<const Ref<Objekt>& /*knoten*/, const IList& /*kinder*/, const NotifyCollectionChangedEventArgs&>
        KinderGeaendert;

    static constexpr int32_t Deckel = 50'000'000;
    static constexpr int32_t MaxTiefe = 1024;

private:
    class Abo;
    using Knotenmenge = std::unordered_set<Ref<Objekt>>;

    void Sammle(const Ref<Objekt>& knoten, int32_t tiefe, std::vector<Zeile>& ziel);
    bool IstVoll(const std::vector<Zeile>& ziel);
    void Vergiss(const Ref<Objekt>& knoten);
    Ersatz Tausche(int32_t ab, int32_t bis, std::vector<Zeile> neue);

    std::vector<Zeile> zeilen_;
    struct Merker {
        int32_t Zeile = -1;
        Platz Wo;
    };
    mutable std::vector<Merker> gemerkte_; // the row last asked for, of each depth
    Ref<Baumdaten> baum_;
    Knotenmenge offene_; // of which the data don't know that
    std::unordered_map<Ref<Objekt>, Ref<Abo>> abos_;
    std::shared_ptr<SynchronizationContext> heimweg_; // for lists that report on another thread
    bool schreibt_ = false;
    bool deckelGemeldet_ = false;
};

} // namespace Tervan::UI::Controls
