#pragma once

#include "basis/text/Zeichenfeld.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/text/Wortgrenzen.h"

#include <functional>

namespace Tervan::UI::Controls {

/// The text of a field in lines. Each paragraph is a layout of its own, so that a change sets only those anew
/// that it touches, and looks at no others. Places are UTF-16 indexes of the whole text.
class Feldsatz {
public:
    struct Form {
        Ref<Media::Schrift> Schrift;
        double Groesse = 0;
        Ref<Media::Schriftbibliothek> Bibliothek;
        bool RechtsNachLinks = false;
        double Breite = 0; // at which lines are wrapped
        bool operator==(const Form&) const = default;
    };
    /// Reads a part of the text as it is shown.
    using Leser = std::function<std::u16string_view(int32_t von, int32_t bis, Zeichenfeld& ablage)>;
    explicit Feldsatz(Leser lies) : lies_(std::move(lies)) {}

    /// To be told of every change, as soon as the new text can be read.
    void Geaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge);
    /// All of it looks different.
    void Verwirf();
    /// Sets what has changed. The rest can be asked only after this.
    void Setze(const Form& form);
    /// Puts the lines into a place of that width, which is no less than Breite().
    void RichteAus(double platz, Media::TextAusrichtung ausrichtung) {
        platz_ = platz;
        ausrichtung_ = ausrichtung;
    }

    double Breite() const { return breite_; }
    double Hoehe() const { return hoehe_; }

    /// The place of the caret in front of a character, without width, as high as its line.
    Media::Rect Caret(int32_t index) const;
    /// The nearest place for the caret, and the character under a point, as in a TextLayout.
    int32_t IndexBei(Media::Point ort) const;
    int32_t ZeichenBei(Media::Point ort) const;
    bool IstRechtsNachLinks(int32_t index) const;
    /// The first and the last place for the caret in the line of a character, in the order of the text.
    Textbereich ZeileVon(int32_t index) const;

    /// A paragraph, and where it begins in the text and below the first line.
    struct Absatz {
        int32_t Start = 0;
        double Oberkante = 0, Breite = 0;
        Ref<Media::TextLayout> Layout; // aligned when somebody asks for it
    };
    /// Those that stand at least partly between two heights.
    std::span<const Absatz> Zwischen(double oben, double unten) const;
    /// The text of the lines that do.
    Textbereich TextZwischen(double oben, double unten) const;
    /// What a selection covers of them.
    static void Auswahl(std::span<const Absatz> absaetze, int32_t von, int32_t bis,
                        std::vector<Media::Rect>& ziel);

private:
    size_t AbsatzBei(int32_t index) const;
    size_t AbsatzAuf(double y) const;
    Textbereich ZeileAuf(double y) const;
    int32_t EndeVon(size_t absatz) const;
    const Absatz& Ausgerichtet(size_t absatz) const;
    void SetzeOffene();

    const Leser lies_;
    mutable std::vector<Absatz> absaetze_{1};
    int32_t laenge_ = 0;
    size_t offenAb_ = 0, offenBis_ = 1; // all without a layout lie there
    Form form_;
    double breite_ = 0, hoehe_ = 0;
    double platz_ = 0;
    Media::TextAusrichtung ausrichtung_ = Media::TextAusrichtung::Links;
};

} // namespace Tervan::UI::Controls
