#pragma once

#include "basis/speicher/Bytes.h"
#include "global/fonts/GlyphBoundsReader.h"
#include "global/fonts/VariableFont.h"
#include "global/text/ShapedGlyph.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/schrift/Glyphentafel.h"
#include "ui/media/schrift/Schriftfarben.h"
#include "ui/media/schrift/Schriftmerkmale.h"

#include <mutex>

namespace Tervan::UI::Media {

/// Values for the axes of a variable font, such as "wght" 650.
using Achswerte = std::map<Global::Fonts::Tag, double>;

/// A font face that text can be set in. Never changes, and may be used on any thread.
class Schrift final : public IGlyphTypeface {
    TERVAN_KLASSE(Schrift, IGlyphTypeface, u"Tervan.UI.Media")

public:
    /// One face of a font file or a collection. Keeps the bytes. Raises an InvalidDataException for
    /// damaged files and missing faces.
    static Ref<Schrift> Laden(const Bytes& datei, int nummer = 0);
    static bool IstSammlung(std::span<const uint8_t> datei);
    /// The number of faces in a file. Its first bytes are enough.
    static int AnzahlInSammlung(std::span<const uint8_t> datei);

    explicit Schrift(std::shared_ptr<const Global::Fonts::TrueTypeFont> font);

    const Schriftmerkmale& Merkmale() const { return merkmale_; }
    const Global::Fonts::TrueTypeFont& Font() const { return *font_; }

    // Heights in em. The descent is negative below the baseline.

    double Ascent() const { return ascent_; }
    double Descent() const { return descent_; }
    double LineGap() const { return lineGap_; }
    double ZeilenHoehe() const { return ascent_ - descent_ + lineGap_; }

    // Text ----------------------------------------------------------------------

    /// Whether the face shows the character, be it as nothing, with something other than its sign for
    /// missing ones.
    bool KannZeichnen(char32_t zeichen) const {
        int glyphe = (*cmap_.Hole([this] { return &font_->Cmap(); }))[zeichen];
        return glyphe != 0 && (HatTinte(glyphe) || BrauchtKeineTinte(zeichen));
    }
    /// Whether some of its glyphs have colours of their own.
    bool IstFarbig() const { return farben_ != nullptr; }
    /// Fills `glyphen` anew with the glyphs of a text of one direction, from the left. A font whose
    /// tables are damaged gives plain ones.
    void Forme(std::u32string_view text, bool rechtsNachLinks,
               std::vector<Global::Text::ShapedGlyph>& glyphen) const;

    // Variable fonts --------------------------------------------------------------

    /// None for a face that cannot vary.
    const std::vector<Global::Fonts::VariationAxis>& Achsen() const { return achsen_; }
    /// The face with these values; axes not named keep theirs. Gives the same object for the same values.
    Ref<Schrift> Instanz(const Achswerte& werte);
    /// The values that come nearest to these merits.
    Achswerte AchswerteFuer(int gewicht, int breite, bool kursiv) const;

    // Drawing -----------------------------------------------------------------------

    int32_t UnitsPerEm() const override { return font_->UnitsPerEm(); }
    const PathGeometry* TryGetGlyphOutline(int32_t glyphe) override {
        return IstGlyphe(glyphe) ? Umriss(glyphe).get() : nullptr;
    }
    const std::vector<Farbebene>* TryGetFarbebenen(int32_t glyphe) override {
        return farben_ && IstGlyphe(glyphe) ? farben_->Ebenen(glyphe) : nullptr;
    }
    const Farbbild* TryGetFarbbild(int32_t glyphe, double ppem) override {
        return farben_ && IstGlyphe(glyphe) ? farben_->Bild(glyphe, ppem) : nullptr;
    }
    bool IstRahmen(int32_t glyphe) const override;

private:
    template <typename T, typename... Args>
    friend Ref<T> Tervan::Neu(Args&&...);
    Schrift(Schrift& basis, Achswerte werte);

    bool HatTinte(int glyphe) const;
    static bool BrauchtKeineTinte(char32_t zeichen);
    bool IstGlyphe(int32_t glyphe) const { return glyphe >= 0 && glyphe < font_->GlyphCount(); }
    const Ref<PathGeometry>& Umriss(int glyphe) const;
    Ref<PathGeometry> LiesUmriss(int glyphe) const;
    Ref<PathGeometry> NotdefKasten() const;

    std::shared_ptr<const Global::Fonts::TrueTypeFont> font_;
    Schriftmerkmale merkmale_;
    double ascent_, descent_, lineGap_;
    Global::Fonts::GlyphBoundsReader leser_;
    std::vector<Global::Fonts::VariationAxis> achsen_;
    Glyphentafel<Ref<PathGeometry>> umrisse_;
    std::unique_ptr<Schriftfarben> farben_; // most faces have none
    Spaetwert<const Global::Fonts::Cmap*> cmap_;
    enum class Tinte : uint8_t { Unbekannt, Keine, Etwas };
    mutable std::vector<std::atomic<Tinte>> tinte_; // of each glyph

    // Of an instance: what it was made from. The face that it came from keeps it, not the other way round.
    Schwach<Schrift> basis_;
    std::shared_ptr<const Global::Fonts::TrueTypeFont> basisfont_;
    Achswerte werte_;

    std::mutex sperre_;                           // for the instances
    std::map<Achswerte, Ref<Schrift>> instanzen_; // null where that fails
};

} // namespace Tervan::UI::Media
