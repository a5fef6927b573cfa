#pragma once

#include "global/text/BidiAlgorithm.h"
#include "global/text/ShapedGlyph.h"
#include "ui/media/schrift/TextFormatierer.h"

namespace Tervan::UI::Media {

/// Finds the section of each place in the text. Places must ascend.
class Abschnittsfolge {
public:
    Abschnittsfolge(std::span<const TextAbschnitt> abschnitte, size_t textlaenge)
        : abschnitte_(abschnitte), letzterOrt_(int64_t(textlaenge) - 1), ende_(abschnitte[0].Laenge) {}

    const TextAbschnitt& Bei(int64_t ort) {
        ort = std::min(ort, letzterOrt_);
        while (ort >= ende_ && nummer_ + 1 < abschnitte_.size())
            ende_ += abschnitte_[++nummer_].Laenge;
        return abschnitte_[nummer_];
    }

private:
    std::span<const TextAbschnitt> abschnitte_;
    int64_t letzterOrt_;
    int64_t ende_; // of the section last asked for
    size_t nummer_ = 0;
};

/// One paragraph of a text that is being formatted: its characters, shaped and measured,
/// before they are cut into lines. Places are indexes of characters, not of UTF-16
/// units, and count from the start of the paragraph. Keeps its memory for the next one.
class Absatz {
public:
    /// Characters of one face, section and direction.
    struct Stueck {
        int Ab, Bis;
        const TextAbschnitt* Abschnitt;
        Ref<Media::Schrift> Schrift;
        uint8_t Ebene;
        std::vector<Global::Text::ShapedGlyph> Glyphen;

        bool RechtsNachLinks() const { return Ebene & 1; }
    };

    /// `text` has no line breaks and begins at `ort` of the whole text.
    void Lies(std::u16string_view text, int ort, const TextFormatierer& formatierer,
              Abschnittsfolge& abschnitte);
    /// Lets go of the faces, but not of the memory.
    void Vergiss();

    int Laenge() const { return static_cast<int>(zeichen_.size()); }
    bool RechtsNachLinks() const { return rechtsNachLinks_; }
    std::u32string_view Zeichen() const { return zeichen_; }
    /// Where a character, or the end, lies in the whole text.
    int Ort(int zeichen) const { return ort_ + orte_[size_t(zeichen)]; }
    bool IstGraphemAnfang(int zeichen) const { return anfaenge_[size_t(zeichen)]; }
    double Vorschub(int zeichen) const { return vorschub_[size_t(zeichen)]; }
    /// Those that hold characters of a line, in the order of the text.
    std::span<const Stueck> Stuecke(int ab, int bis) const;

    /// Fills `glyphen` anew with those of a part of a piece.
    void Forme(const Stueck& stueck, int ab, int bis, std::vector<Global::Text::ShapedGlyph>& glyphen) const;

    /// Where a line that begins at `ab` must end to fit.
    int Zeilenende(int ab, double breite);

private:
    void LiesZeichen(std::u16string_view text);
    void BestimmeEbenen(int ebene);
    void BildeStuecke(Schriftbibliothek* bibliothek, Abschnittsfolge& abschnitte);
    void Beginne(int ab, const TextAbschnitt& abschnitt, Ref<Schrift> schrift, uint8_t ebene);
    void Miss();

    int ort_ = 0;
    bool rechtsNachLinks_ = false;
    std::u32string zeichen_;
    std::vector<int> orte_; // in UTF-16 units; one more for the end
    std::vector<uint8_t> anfaenge_;
    std::vector<double> vorschub_;
    std::vector<uint8_t> umbrueche_; // empty until a line is full
    bool hatEbenen_ = false;         // otherwise all of it is on level 0
    std::vector<Global::Text::Zeichenart> arten_;
    Global::Text::BidiLevels ebenen_;
    std::vector<Stueck> stuecke_; // the first `anzahl_`; the others only keep memory
    size_t anzahl_ = 0;
};

} // namespace Tervan::UI::Media
