#pragma once

#include "global/szenen/Anzeigeliste.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/ImageSource.h"
#include "ui/media/Pen.h"
#include "ui/media/schrift/Schriftbibliothek.h"

#include <functional>

namespace Tervan::UI::Media {

/// Paints the elements of one page, or of a part that is painted into it.
class Seitenlauf {
public:
    Seitenlauf(Size seite, Global::Szenen::Funde& funde, Schriftbibliothek* schriften)
        : seite_(seite), funde_(funde), schriften_(schriften) {}

    void Zeichne(std::span<const Global::Szenen::AnzeigeElement> elemente);
    /// Ends clips that are still open.
    Ref<DrawingList> Schliesse();

private:
    using Stil = Global::Szenen::AnzeigeStil;
    using Umriss = Global::Szenen::Umriss;
    using Verlauf = Global::Szenen::AnzeigeVerlauf;
    using Muster = Global::Szenen::AnzeigeMuster;
    using Element = Global::Szenen::AnzeigeElement;

    void Male(const Stil& stil, const Global::Szenen::AnzeigeForm& form);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeBeschneidung& beschneidung);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeGruppenEnde& ende);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeText& text);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeBild& bild);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeSvg& svg);
    void Male(const Stil& stil, const Global::Szenen::AnzeigeVerlaufsFlaeche& flaeche);

    void MitStil(const Stil& stil, const std::function<void()>& zeichne);
    Matrix Abbildung(const Stil& stil) const;

    Ref<PathGeometry> Geometrie(const Umriss& umriss, const Matrix& m) const;
    Ref<PathGeometry> Pfad(const Umriss& umriss, const Matrix& m) const;
    Rect Rechteck(double x, double y, double w, double h) const;
    void Kachle(const Muster& muster, const Ref<PathGeometry>& umriss);
    Ref<DrawingList> Unterliste(const void* schluessel, std::span<const Element> elemente);

    Ref<Brush> Pinsel(Global::Szenen::AnzeigeFarbe farbe);
    Ref<Brush> Verlaufspinsel(const Verlauf& verlauf);
    Ref<Brush> MacheVerlauf(const Verlauf& verlauf) const;
    Ref<Pen> Stift(const Stil& stil);

    void StandardText(const Global::Szenen::AnzeigeText& text);
    void EingebetteterText(const Global::Szenen::AnzeigeText& text);
    Ref<BitmapSource> Dekodiere(const Bytes& datei);
    static Ref<BitmapSource> Gespiegelt(const BitmapSource& bild);

    void Fund(std::u16string_view text) { ++funde_[std::u16string(text)]; }

    const Size seite_;
    Global::Szenen::Funde& funde_;
    Schriftbibliothek* const schriften_; // may be null
    DrawingContext dc_;
    int offeneSchnitte_ = 0;
    std::unordered_map<uint32_t, Ref<Brush>> pinsel_;          // by colour
    std::unordered_map<const Verlauf*, Ref<Brush>> verlaeufe_; // null where there is nothing to paint
    std::unordered_map<const void*, Ref<DrawingList>> unterlisten_;
    struct Gelesenes {
        Ref<BitmapSource> Bild;
        std::u16string Fund; // why it can't be shown
    };
    std::unordered_map<const uint8_t*, Gelesenes> bilder_;
    int64_t bildpunkte_ = 0;
};

} // namespace Tervan::UI::Media
