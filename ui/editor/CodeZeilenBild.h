#pragma once

#include "ui/core/Visual.h"
#include "ui/editor/CodeHinweise.h"
#include "ui/editor/CodeZeilenSatz.h"

#include <array>

namespace Tervan::UI::Controls {

class CodeEditor;

/// The brushes of a code view.
struct Codefarben {
    using Pinsel = Ref<Media::Brush>;
    std::array<Pinsel, 18> Text; // by CodeArt; the first one is the foreground
    Pinsel Nummer, Rand, Auswahl, Treffer, Klammer;
    Pinsel Hinweis, Warnung, Fehler;
    Pinsel Ausfuehrung, Aufrufer;
    static Codefarben Von(const CodeEditor& editor);
    bool operator==(const Codefarben&) const = default;
};

/// Something behind the text of a line, from one place to another.
struct CodeFlaeche {
    enum Art : uint8_t {
        Ausfuehrung,
        Aufrufer,
        Treffer,
        Auswahl,
        Strich,
        Haarstrich,
        Klammer,
        Hinweis,
        Warnung,
        Fehler
    };
    Art Art;
    double Von = 0, Bis = 0; // from the start of the line
    bool operator==(const CodeFlaeche&) const = default;
};

/// All that decides how a row looks.
struct CodeReihe {
    Ref<CodeZeilenSatz> Satz;
    std::shared_ptr<const Codefarben> Farben;
    std::vector<CodeFlaeche> Flaechen;
    double Textanfang = 0; // from the left edge; scrolled, it lies behind the gutter
    double Randbreite = 0; // of the gutter
    double Faltrand = 0;   // the part of it to the right where folds are marked
    Ref<Media::TextLayout> Nummer;
    Ref<Media::TextLayout> Auslassung;    // behind the text of a folded line
    std::optional<CodeSchwere> Schwerste; // of what begins here
    std::vector<CodeMarkenArt> Marken;
    enum class Falte : uint8_t { Keine, Offen, Zu } Falte = Falte::Keine;
    bool operator==(const CodeReihe&) const = default;
};

/// One row of a code view. It draws its line only when something about it has changed.
class CodeZeilenBild final : public Visual {
    TERVAN_KLASSE(CodeZeilenBild, Visual, u"Tervan.UI.Controls")

public:
    static constexpr double Nummernabstand = 12;

    void Zeige(CodeReihe reihe);

protected:
    void OnRender(Media::DrawingContext& ziel) override;
    bool HitTestCore(Point) override { return false; }

private:
    void ZeichneFlaeche(Media::DrawingContext& ziel, const CodeFlaeche& flaeche) const;
    void ZeichneWelle(Media::DrawingContext& ziel, const Ref<Media::Brush>& pinsel, double von,
                      double bis) const;
    void ZeichneAuslassung(Media::DrawingContext& ziel) const;
    void ZeichneMarke(Media::DrawingContext& ziel, CodeMarkenArt art) const;
    void ZeichneFalte(Media::DrawingContext& ziel) const;

    CodeReihe reihe_;
};

} // namespace Tervan::UI::Controls
