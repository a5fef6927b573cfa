#pragma once

#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

class CodeVerborgen;

/// What the keys of a code editor do to whole lines, and how it indents. Each command makes one change of the
/// document, sets the selection, and answers whether there was something to do.
class CodeBefehle {
public:
    CodeBefehle(CodeDokument& dokument, int32_t tabSize, bool insertSpaces)
        : dokument_(dokument), puffer_(dokument.Puffer()), tabSize_(tabSize), leerzeichen_(insertSpaces) {}

    /// Breaks the line and repeats its indentation.
    bool NeueZeile();
    bool Ruecke(bool aus);
    enum class Kommentar : uint8_t { An, Ab, Umschalten };
    /// `marke` makes the rest of a line a comment.
    bool Kommentiere(Kommentar art, std::u16string_view marke);
    bool Verdopple();
    /// Moves the selected lines up (-1) or down (1).
    bool Verschiebe(int richtung, const CodeVerborgen& verborgen);

    /// From the first to the last line of the selection; one that it only reaches the start of doesn't count.
    struct Zeilen {
        int32_t Erste, Letzte;
    };
    Zeilen AuswahlZeilen() const;
    /// The line at an offset with its break.
    Textbereich GanzeZeile(int32_t ort) const;
    /// The start of the line's text, or of the line when `ort` is there already.
    int32_t KlugerAnfang(int32_t ort) const;
    /// What the Tab key inserts at an offset.
    std::u16string Tabulator(int32_t ort) const;
    std::u16string TabulatorAb(int32_t sichtSpalte) const;

private:
    std::u16string Ausgerueckt(std::u16string_view zeile) const;
    template <typename F>
    std::u16string Umgebaut(Zeilen zeilen, F&& baue) const;
    bool HatRaum(int32_t ersetzt, std::u16string_view neu) const;
    bool ErsetzeZeilen(Zeilen zeilen, std::u16string_view neu);

    CodeDokument& dokument_;
    TextPuffer& puffer_;
    const int32_t tabSize_;
    const bool leerzeichen_;
};

/// The tabs and spaces that a line begins with.
size_t Einzug(std::u16string_view zeile);

} // namespace Tervan::UI::Controls
