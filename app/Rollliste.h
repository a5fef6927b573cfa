#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::Studio {

/// Lines of text that can be scrolled and chosen, by wheel, pointer and keys.
class Rollliste : public UI::FrameworkElement {
    TERVAN_KLASSE(Rollliste, FrameworkElement, u"Tervan.Studio")

public:
    explicit Rollliste(std::vector<std::u16string> zeilen) : zeilen_(std::move(zeilen)) {}

    size_t Gewaehlt() const { return gewaehlt_; }
    void Waehle(size_t zeile);

protected:
    void Aufbau() override;
    UI::Size MeasureOverride(UI::Size verfuegbar) override;
    UI::Size ArrangeOverride(UI::Size endgueltig) override;
    void OnRender(UI::Media::DrawingContext& zeichnung) override;

private:
    static void RichteKlasseEin();
    void BeimDruck(UI::Eingabe::PointerEventArgs& e);
    void BeimRad(UI::Eingabe::PointerWheelEventArgs& e);
    void BeiTaste(UI::Eingabe::KeyEventArgs& e);
    void Rolle(double nach);

    static constexpr double Zeilenhoehe = 28;
    const std::vector<std::u16string> zeilen_;
    double versatz_ = 0;
    size_t gewaehlt_ = 0;
};

} // namespace Tervan::Studio
