#pragma once

#include "global/grafik/Ellipsenbogen.h"
#include "ui/media/PathBuilder.h"

namespace Tervan::UI::Media {

/// Reads path text: "M0 0 L10 0 10 10 Z" with the commands M L H V C S Q T A Z,
/// in lower case relative to the current point, and an optional fill rule "F0" or
/// "F1" in front. Faults raise a FormatException that names their place.
class PfadLeser {
public:
    explicit PfadLeser(std::u16string_view text) : text_(text) {}
    Ref<PathGeometry> Lies();

private:
    FillRule LiesFuellregel();
    void LiesBefehl();
    void LiesGruppe(char16_t art, bool relativ);
    void Beginne(Point start);
    void LinieNach(Point ziel);
    void FuegeBogen(const Global::Grafik::Ellipsenbogen& bogen);

    Point LiesPunkt(Point bezug);
    double LiesZahl();
    bool LiesFlagge();
    void UeberspringeTrenner();
    void UeberspringeLeerraum();
    bool IstZiffer() const { return ort_ < text_.size() && text_[ort_] >= u'0' && text_[ort_] <= u'9'; }
    bool IstEines(std::u16string_view zeichen) const {
        return ort_ < text_.size() && zeichen.find(text_[ort_]) != zeichen.npos;
    }
    bool BeginntZahl() const { return IstZiffer() || IstEines(u"+-."); }
    [[noreturn]] static void Wirf(std::u16string_view meldung, size_t stelle);

    std::u16string_view text_;
    size_t ort_ = 0;
    PathBuilder pfad_;
    enum { Keine, Offen, Geschlossen } figur_ = Keine;
    Point start_, punkt_; // of the figure; where the next piece begins
    Point kontrolle_;     // the last control point, for curves that go on smoothly …
    char16_t kurve_ = 0;  // … after a curve of this kind, C or Q
};

} // namespace Tervan::UI::Media
