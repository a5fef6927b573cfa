#pragma once

#include "global/sprachen/Codehilfen.h"
#include "ui/editor/CodeHinweise.h"

#include <set>

namespace Tervan::UI::Controls {

using Global::Sprachen::CodeFaltbereich;

/// Which lines stand in which rows while some are hidden. A hidden line belongs to the row above it.
class CodeVerborgen {
public:
    /// Hides all lines of these ranges but the first ones.
    void Setze(std::vector<CodeFaltbereich> gefaltete);
    int32_t Reihen(int32_t zeilen) const;
    int32_t ReiheVon(int32_t zeile) const;
    int32_t ZeileVon(int32_t reihe) const;
    bool Enthaelt(int32_t zeile) const;
    bool IstLeer() const { return bereiche_.empty(); }

private:
    struct Bereich {
        int32_t Von, Bis;
    };
    std::vector<Bereich> bereiche_; // apart from each other
};

/// What can be folded in a text, and what is.
class CodeFaltung {
public:
    static bool Kennt(const ICodeSprache* sprache);

    /// Reads the ranges anew where text or language have changed. All questions below are about that state.
    void Aktualisiere(const CodeDokument& dokument, ICodeSprache* sprache);
    /// What somebody has read from the text as it is.
    void Uebernimm(const CodeDokument& dokument, ICodeSprache* sprache,
                   std::vector<CodeFaltbereich> bereiche);
    /// Folded lines stay with their text. With a version of the text, so does all that can be folded, and is
    /// not read anew for that version.
    void Folge(const CodeZeilenVerschiebung& verschiebung, int64_t ohneLesenFuer = -1);
    /// Whether it should be read by now. Answers yes once.
    bool WillLesen() { return std::exchange(nurVerschoben_, false); }
    void Vergiss();

    const CodeVerborgen& Verborgen() const { return verborgen_; }
    bool IstKopf(int32_t zeile) const { return Finde(zeile) != nullptr; }
    bool IstGefaltet(int32_t zeile) const { return gefaltete_.contains(zeile); }

    // All of these answer whether something has changed.
    bool Falte(int32_t kopf, bool gefaltet);
    bool FalteAlle();
    /// Unfolds what begins at a line, or folds the innermost range around it.
    bool FalteUm(int32_t zeile);
    bool KlappeAufUm(int32_t zeile);

private:
    const CodeFaltbereich* Finde(int32_t kopf) const;
    void Verbirg();

    std::vector<CodeFaltbereich> bereiche_; // by their first lines, which differ
    std::set<int32_t> gefaltete_;           // the first lines of folded ranges
    CodeVerborgen verborgen_;
    // For what the ranges were read.
    const CodeDokument* dokument_ = nullptr;
    const ICodeSprache* sprache_ = nullptr;
    int64_t version_ = -1;
    bool nurVerschoben_ = false;
};

} // namespace Tervan::UI::Controls
