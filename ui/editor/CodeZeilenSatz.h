#pragma once

#include "global/sprachen/CodeSprache.h"
#include "ui/editor/Codeschrift.h"
#include "ui/media/Brush.h"
#include "ui/media/schrift/TextLayout.h"

#include <span>

namespace Tervan::UI::Media {
class DrawingContext;
}

namespace Tervan::UI::Controls {

/// A line of code with its place: pieces of text, and tabs that reach to the next tab stop. Of a line in a
/// fixed-width font nothing is set before it is drawn, so that a line may be as long as it likes.
class CodeZeilenSatz final : public Objekt {
    TERVAN_KLASSE(CodeZeilenSatz, Objekt, u"Tervan.UI.Controls")

public:
    struct Stueck {
        int32_t Anfang, Laenge;
        double X, Breite;
        enum Art : uint8_t { Tab, Zellen, Gesetzt } Art;
        mutable Ref<Media::TextLayout> Layout = nullptr; // when it is first needed
    };

    /// The sections tell the kinds of the text; what lies between them is plain.
    CodeZeilenSatz(std::u16string_view zeile, std::vector<Global::Sprachen::CodeAbschnitt> abschnitte,
                   std::shared_ptr<const Codeschrift> schrift);

    // These take over what the old one holds.

    /// The same line after a change within it, with the colours that it had.
    CodeZeilenSatz(CodeZeilenSatz& alter, int32_t von, int32_t altLaenge, std::u16string_view neu);
    /// The same line in other colours.
    CodeZeilenSatz(CodeZeilenSatz& alter, std::vector<Global::Sprachen::CodeAbschnitt> abschnitte);

    double Breite() const { return breite_; }
    double Leerbreite() const { return schrift_->BreiteLeer; }
    int32_t Laenge() const { return int32_t(zeile_.size()); }
    std::u16string_view Text() const { return zeile_; }
    std::span<const Global::Sprachen::CodeAbschnitt> Abschnitte() const { return abschnitte_; }

    double CaretX(int32_t index) const;
    /// What some characters cover, from one place to another: several where they run from right to left. The
    /// break behind the line is as wide as a space.
    std::vector<std::pair<double, double>> Strecken(int32_t von, int32_t bis) const;
    /// The place for the caret that is nearest.
    int32_t SpalteBei(double x) const;
    /// The character that is there; the length behind the last one.
    int32_t ZeichenBei(double x) const;

    /// Draws what lies between two edges. The brushes are those of the kinds.
    void Zeichne(Media::DrawingContext& ziel, std::span<const Ref<Media::Brush>> pinsel, Media::Point ort,
                 double links, double rechts) const;

private:
    void Zerlege();
    bool Verschiebe(int32_t von, int32_t altLaenge, std::u16string_view neu);
    std::vector<Stueck>::const_iterator StueckBei(double x) const;
    size_t StueckEnde(size_t von, size_t hoechstens) const;
    size_t AbschnittEnde(size_t von) const;
    Stueck Gemessen(int32_t von, int32_t laenge, double x) const;
    const Media::TextLayout& Layout(const Stueck& stueck) const;
    Ref<Media::TextLayout> Setze(int32_t anfang, int32_t laenge) const;

    std::u16string zeile_;
    std::vector<Global::Sprachen::CodeAbschnitt> abschnitte_;
    const std::shared_ptr<const Codeschrift> schrift_;
    std::vector<Stueck> stuecke_;
    double breite_ = 0;
};

} // namespace Tervan::UI::Controls
