#pragma once

#include "ui/layout/DefinitionBase.h"

namespace Tervan::UI::Layout {

/// Some neighbouring tracks.
struct Spurbereich {
    int32_t Anfang = 0, Anzahl = 1;
};

/// The rows or the columns of a grid while it is laid out.
///
/// Without an end to the room along the axis there are no shares of it: then
/// star tracks size to their content, as automatic ones do.
class GridAchse {
public:
    /// Begins a measure pass. A grid without definitions has one star track.
    template <typename T>
    void Bereite(const DefinitionCollection<T>& definitionen, bool unendlich) {
        unendlich_ = unendlich;
        spuren_.clear();
        for (const auto& definition : definitionen)
            spuren_.emplace_back(*definition);
        if (spuren_.empty())
            spuren_.emplace_back();
    }
    /// Tells the definitions where their tracks lie.
    template <typename T>
    void Schreibe(const DefinitionCollection<T>& definitionen) const {
        size_t i = 0;
        for (const auto& definition : definitionen)
            Schreibe(*definition, i++);
    }

    /// The part that exists of what a child asks for.
    Spurbereich Begrenze(int32_t anfang, int32_t anzahl) const;

    bool HatStern(Spurbereich bereich) const;
    bool HatAutomatische(Spurbereich bereich) const;
    /// The room for measuring a child: where the tracks grow with it, as much as they may.
    double Platz(Spurbereich bereich) const;
    double Summe(Spurbereich bereich) const;
    double Offset(int32_t spur) const { return spuren_[spur].Offset; }

    /// Makes room for content of a size. Fixed tracks and shares don't grow; a single share notes what its
    /// content needs.
    void Erweitere(Spurbereich bereich, double groesse);
    /// The same for what lies over several tracks of which some are shares: these note what is missing.
    void NotiereWunsch(Spurbereich bereich, double groesse);
    /// Shares out what the other tracks leave of the room. Without an end to it, nothing is shared out.
    void Verteile(double verfuegbar);
    /// What the grid wants: shares count as what their content needs.
    double SchliesseMessenAb();
    void Ordne(double endgueltig);

private:
    struct Spur {
        Spur() = default;
        explicit Spur(const DefinitionBase& definition);
        GridUnitType Einheit = GridUnitType::Star;
        double Wert = 1, Min = 0, Max = Unendlich;
        double Groesse = 0;
        double Sternwunsch = 0; // what the content of a share needs
        double Untergrenze = 0; // for shares
        double Offset = 0;
        bool Fest = false; // while shares are shared out: the size is settled
    };
    void Schreibe(DefinitionBase& definition, size_t spur) const;
    bool WieAuto(const Spur& spur) const;
    std::span<const Spur> Spuren(Spurbereich b) const { return {&spuren_[b.Anfang], size_t(b.Anzahl)}; }
    std::span<Spur> Spuren(Spurbereich b) { return {&spuren_[b.Anfang], size_t(b.Anzahl)}; }
    static double Wunsch(const Spur& spur);
    void VerteileAnteile(double verfuegbar);
    bool VerteileRunde(double verfuegbar);

    std::vector<Spur> spuren_;
    bool unendlich_ = false;
};

} // namespace Tervan::UI::Layout
