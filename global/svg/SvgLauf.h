/*
 * Holds the state of a single pass over one SVG document, from the collected ids to the report of
 * what couldn't be drawn. The constructor prepares ids and styles, Zeichne draws with the same
 * root, and Bericht then moves the report out, so it is taken once at the end. The counters and
 * caches belong to the whole run and aren't reset between elements.
 */
#pragma once

#include "global/svg/SvgFinding.h"
#include "global/svg/SvgGradient.h"
#include "global/svg/SvgShapes.h"
#include "global/svg/SvgStyle.h"
#include "global/szenen/IZeichenflaeche.h"

#include <functional>
#include <set>

namespace Tervan::Global::Svg {

/// Draws one document.
class SvgLauf {
public:
    SvgLauf(const SvgElement& root, Szenen::IZeichenflaeche& flaeche, Grafik::Size sichtbar,
            const SvgLimits& limits);

    void Zeichne(const SvgElement& root);
    SvgConversionReport Bericht() { return std::move(bericht_); }

private:
    /// What comes down from the elements above one.
    struct Umgebung {
        // On the way into Element this is the parent's style; from ZeichneNachName on it is the
        // element's own.
        SvgStyle Stil;
        // The product of the opacities above, without that of Stil.
        double Deckkraft = 1;
        // How many `use` elements enclose this one.
        int32_t UseTiefe = 0;
    };
    struct Textsatz;

    // Elements
    void Kinder(const SvgElement& element, const Umgebung& umgebung);
    void Element(const SvgElement& element, const Umgebung& umgebung);
    void ZeichneNachName(const SvgElement& element, const Umgebung& umgebung);
    void Uebergehe(const SvgElement& element);
    void Verwende(const SvgElement& use, const Umgebung& umgebung);
    void MitRahmen(const SvgElement& element, const SvgStyle& stil, Grafik::Point versatz,
                   const std::function<void()>& zeichne);
    const SvgElement* Schnittpfad(std::u16string_view verweis);
    void Beschneide(const SvgElement& clipPath);

    // Shapes, in SvgLauf_formen.cpp
    void Form(const SvgElement& element, const Umgebung& umgebung);
    void PruefeProzente(const SvgElement& element);
    void Fuelle(const SvgShape& form, const Umgebung& umgebung);
    void Verlaufsfuellung(const SvgShape& form, const Umgebung& umgebung, const SvgGradient& verlauf);
    void Konturiere(const SvgShape& form, const Umgebung& umgebung);
    void Geometrie(const SvgShape& form, const Grafik::Matrix& m = {});
    void Deckkraft(double wert);
    const SvgGradient* Verlauf(const SvgPaint& farbe);
    std::optional<SvgColor> Farbe(const SvgPaint& farbe, std::u16string_view eigenschaft);
    static Szenen::Zahlen Komponenten(const SvgColor& farbe);

    // Texts and pictures, in SvgLauf_texte.cpp
    void Text(const SvgElement& element, const Umgebung& umgebung);
    void Sammle(const SvgElement& element, const Umgebung& umgebung, Textsatz& satz);
    void SetzeText(std::u16string_view quelle, const Umgebung& umgebung, Textsatz& satz);
    void Bild(const SvgElement& element);

    const SvgElement* Ziel(std::u16string_view verweis) const;
    static double Laenge(const SvgElement& element, std::u16string_view name);
    void Fund(std::u16string_view code, std::u16string meldung) {
        bericht_.Add(SvgFindingSeverity::Warning, code, std::move(meldung));
    }
    void Lies(const SvgElement& element);
    void Zaehle(size_t segmente);

    // Not owned; the surface must outlive the run.
    Szenen::IZeichenflaeche& flaeche_;
    const SvgLimits limits_;
    const Grafik::Size sichtbar_;
    // Points into the element tree, which must therefore stay alive and unchanged.
    SvgIds ids_;
    SvgCascade kaskade_;
    SvgConversionReport bericht_;
    std::set<std::u16string_view> aktiveVerweise_; // of the `use` elements that are being drawn
    // Resolved once for each gradient element. Verlauf hands out pointers to the values, which
    // stay valid when the map grows.
    std::unordered_map<const SvgElement*, SvgGradient> verlaeufe_;
    // Decoded once for each image element. An empty entry stands for data that couldn't be read,
    // so that isn't tried again.
    std::unordered_map<const SvgElement*, Bytes> bilder_;
    int32_t elementzahl_ = 0;
    // Both only grow; Zaehle and Lies compare them with the limits.
    int64_t segmente_ = 0, zeichen_ = 0;
};

} // namespace Tervan::Global::Svg
