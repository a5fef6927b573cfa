#pragma once

#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/editor/CodeZeilenBild.h"

namespace Tervan::UI::Controls {

class CodeEditor;

/// The whole text in small beside a code editor, two pixels for each line. Pressing it scrolls the editor. It
/// stands in the editor's template.
class CodeMinimap final : public FrameworkElement {
    TERVAN_KLASSE(CodeMinimap, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Something may look different, or stand elsewhere.
    void Aktualisiere(CodeEditor& editor);

protected:
    void Aufbau() override;

private:
    class Zeile;
    class Ausschnitt;
    int32_t Kapazitaet() const;
    int32_t Start(const CodeEditor& editor) const;
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void Springe(double y) const;

    std::vector<Ref<Zeile>> zeilen_;
    Ref<Ausschnitt> ausschnitt_; // what the editor shows
    Eingabe::Zeigerfang zeiger_{*this};
    int32_t anfang_ = -1; // the first line when the press began
};

/// Marks at the right edge of the text, as high as their lines stand in the whole text: hits of the search
/// and diagnostics.
class CodeUebersichtsleiste final : public FrameworkElement, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(CodeUebersichtsleiste, FrameworkElement, u"Tervan.UI.Controls")

public:
    void Aktualisiere(CodeEditor& editor);
    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    void OnRender(Media::DrawingContext& ziel) override;
    Rect Zeichenbereich() const override { return streifen_; }

private:
    struct Marke {
        Ref<Media::Brush> Pinsel;
        Rect Ort;
        bool operator==(const Marke&) const = default;
    };
    const std::vector<int32_t>& Trefferzeilen(CodeEditor& editor);

    std::vector<Marke> marken_;
    Rect streifen_; // around them
    std::vector<int32_t> treffer_;
    int64_t version_ = -1; // of the text for which the hits are right
    std::optional<int64_t> seit_;
};

} // namespace Tervan::UI::Controls
